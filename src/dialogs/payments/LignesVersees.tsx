import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { misSurArdoise } from "@/domain/orders/totauxCommande";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Montant } from "@/ui/blocks/Montant";

interface Proprietes {
  commandeId: string | undefined;
  /** What its client owes on their account too. */
  paye: number;
}

/** What was paid of a bill, and what was only put on credit. */
export function LignesVersees({ commandeId, paye }: Proprietes) {
  const ardoise = Math.min(paye, misSurArdoise(useListes(), commandeId ?? ""));
  return (
    <>
      {(paye > ardoise || !ardoise) && (
        <LigneInfo
          libelle={traduire("Versé")}
          valeur={<Montant valeur={paye - ardoise} className="font-semibold text-succes" />}
        />
      )}
      {ardoise > 0 && (
        <LigneInfo
          libelle={traduire("Mis sur ardoise")}
          valeur={<Montant valeur={ardoise} className="font-semibold" />}
        />
      )}
    </>
  );
}
