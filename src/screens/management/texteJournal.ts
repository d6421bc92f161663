import type { Audit } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { LIBELLES_MODES } from "@/domain/payments/libellesModes";

/** Amounts that were written before the currency was known, as "1500 F"; the tail of "12 500 F" is none. */
const MONTANTS_BRUTS = /(?<!\d|\d[\s.,])(\d+) F(?!\w)/g;
const enDevise = (texte: string) =>
  texte.replace(MONTANTS_BRUTS, (_, montant) => formaterMontant(Number(montant)));

/** "1500 F (momo) · Awa": the amount and the mode of a payment, then whatever follows. */
const PAIEMENT = /^(.+?) \((\w+)\)( · .*)?$/s;

/** What a writer noted in French, in the language and the currency of the screen. */
export function texteJournal(detail: string, action?: string): string {
  if (!detail) return "";
  if (action === "paiement" || action === "ardoise.reglement") {
    const [, montant = "", mode = "", suite = ""] = PAIEMENT.exec(detail) ?? [];
    if (Object.hasOwn(LIBELLES_MODES, mode))
      return `${enDevise(montant)} · ${LIBELLES_MODES[mode as keyof typeof LIBELLES_MODES]}${suite}`;
  }
  return enDevise(traduire(detail)).replace(" — ", " · ");
}

export function detailEvenementJournal(
  { tables, produits }: Pick<Collections, "tables" | "produits">,
  { action, detail = "" }: Pick<Audit, "action" | "detail">,
): string {
  if (action === "commande.ouverture") {
    const [id = "", ...suite] = detail.split(" · ");
    const table = indexerParId(tables).get(id)?.nom ?? (id === TABLE_COMPTOIR ? traduire("Comptoir") : id);
    return texteJournal([table, ...suite].join(" · "));
  }
  if (action === "produit.rupture" || action === "produit.disponible")
    return indexerParId(produits).get(detail)?.nom ?? detail;
  return texteJournal(detail, action);
}
