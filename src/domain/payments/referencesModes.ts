import type { ModeEncaissement } from "@/core/data/documents/commun";
import { traduire } from "@/core/i18n/traduire";

/** Field in which the cashier types the reference that a payment leaves outside the till. */
export const REFERENCES_MODES: Readonly<
  Record<Exclude<ModeEncaissement, "especes">, { libelle: string; exemple: string; manque: string }>
> = {
  momo: {
    libelle: traduire("Référence de la transaction"),
    exemple: traduire("Référence reçue par SMS"),
    manque: traduire("Saisissez la référence de la transaction Mobile Money."),
  },
  carte: {
    libelle: traduire("N° d'autorisation du terminal"),
    exemple: traduire("Imprimé sur le ticket du terminal"),
    manque: traduire("Saisissez le numéro d'autorisation du terminal de paiement."),
  },
  virement: {
    libelle: traduire("Référence du virement"),
    exemple: traduire("Indiquée sur l’avis de virement"),
    manque: traduire("Saisissez la référence du virement."),
  },
  cheque: {
    libelle: traduire("N° du chèque"),
    exemple: traduire("Inscrit en bas du chèque"),
    manque: traduire("Saisissez le numéro du chèque."),
  },
};
