import type { FicheEmploye } from "@/core/data/documents/personnel";
import { formaterTelephone } from "@/core/settings/telephones";

/** The phone or the account that a salary is sent to, as people read it. */
export const numeroVersement = ({ paiement }: Pick<FicheEmploye, "paiement">): string | undefined =>
  paiement?.numero && paiement.mode === "momo" ? formaterTelephone(paiement.numero) : paiement?.numero;
