import { useListes } from "@/core/data/useListes";
import { lignesVersees } from "@/domain/orders/totauxCommande";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Montant } from "@/ui/blocks/Montant";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  commandeId: string | undefined;
  /** What its client owes on their account too. */
  paye: number;
}

/** What was paid of a bill, and what was only put on credit. */
export const LignesVersees = ({ commandeId = "", paye }: Proprietes) =>
  lignesVersees(useListes(), commandeId, paye).map(({ libelle, montant, acquis }) => (
    <LigneInfo
      key={libelle}
      libelle={libelle}
      valeur={
        <Montant
          valeur={montant}
          className={classes("font-semibold", acquis && montant > 0 && "text-succes")}
        />
      }
    />
  ));
