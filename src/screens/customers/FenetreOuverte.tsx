import { type ChargeurEcran, EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { FENETRES, type FenetreClients, type SuiteFenetre } from "./fenetres";

/** The window that comes back when one is closed: the card of the client who was being changed. */
const retourDe = (fenetre: FenetreClients): FenetreClients | undefined =>
  fenetre.genre === "formulaire" && fenetre.clientId
    ? { genre: "fiche", clientId: fenetre.clientId }
    : undefined;

interface Proprietes {
  fenetre: FenetreClients | undefined;
  ouvrir: (fenetre: FenetreClients | undefined) => void;
}

/** The one window that is open over the screen. */
export function FenetreOuverte({ fenetre, ouvrir }: Proprietes) {
  if (!fenetre) return null;
  const { genre, ...avec } = fenetre;
  const charger = FENETRES[genre] as ChargeurEcran<SuiteFenetre> | undefined;
  // Each client has a card of their own.
  const cle = "clientId" in fenetre ? fenetre.clientId : genre;
  return (
    charger && (
      <EcranDiffere
        key={cle}
        charger={charger}
        avec={{ ...avec, onFermer: () => ouvrir(retourDe(fenetre)), ouvrir }}
      />
    )
  );
}
