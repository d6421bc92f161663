import { type ChargeurEcran, EcranDiffere, usePrechargement } from "@/ui/blocks/EcranDiffere";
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

const CHARGEURS = Object.values(FENETRES);

/** The one window that is open over the screen. */
export function FenetreOuverte({ fenetre, ouvrir }: Proprietes) {
  usePrechargement(CHARGEURS);
  if (!fenetre) return null;
  const { genre, ...avec } = fenetre;
  const charger = FENETRES[genre] as ChargeurEcran<SuiteFenetre>;
  // Each client has a card of their own.
  const cle = "clientId" in fenetre ? fenetre.clientId : genre;
  const suite = { onFermer: () => ouvrir(retourDe(fenetre)), ouvrir };
  return <EcranDiffere key={cle} charger={charger} avec={{ ...avec, ...suite }} />;
}
