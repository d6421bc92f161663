import type { Accord } from "@/core/access/droits";
import { traduire } from "@/core/i18n/traduire";
import { FenetreMotif, type ProprietesMotif } from "@/dialogs/approval/FenetreMotif";
import { Montant } from "@/ui/blocks/Montant";
import type { Tiroir } from "@/writers/till/caisse";
import { AvecCaisse } from "./AvecCaisse";
import { bougerEspeces, type Especes, refusEspeces } from "./especes";

interface Proprietes extends Especes, Omit<ProprietesMotif, "accord" | keyof Especes | "onValide"> {
  /** The right over the drawer unless told. */
  accord?: Accord;
  /** Why the till must be open. */
  sansCaisse?: string;
  /** Writes the movement under its id, and closes the window. */
  enregistrer: (motif: string, tiroir: Tiroir) => Promise<unknown>;
}

/** Cash handed out or taken in under a reason: from an open till, approved by whoever may, never more than there is. */
export function FenetreEspeces({
  sens = "sortie",
  id,
  sessionId,
  insuffisant,
  accord = `caisse.${sens}`,
  sansCaisse,
  verifier,
  enregistrer,
  ...fenetre
}: Proprietes) {
  const especes = { sens, montant: fenetre.montant, id, sessionId, insuffisant, verifier };
  const formulaire = (
    <FenetreMotif
      {...fenetre}
      accord={accord}
      verifier={() => refusEspeces(especes)}
      onValide={(motif, valideParId) =>
        bougerEspeces(especes, valideParId, (tiroir) => enregistrer(motif, tiroir))
      }
    />
  );
  if (sessionId) return formulaire;
  return (
    <AvecCaisse titre={fenetre.titre} description={sansCaisse} onFermer={fenetre.onFermer}>
      {() => formulaire}
    </AvecCaisse>
  );
}

/** What somebody is due, where nobody types it. */
export const ARemettre = ({ montant }: { montant: number }) => (
  <p className="flex items-baseline justify-between gap-3 rounded-xl bg-surface-2 px-4 py-3">
    <span className="text-encre-2">{traduire("À remettre en espèces")}</span>
    <Montant valeur={montant} className="text-3xl leading-8 font-bold" />
  </p>
);
