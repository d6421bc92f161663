/*
 * Records supplier invoices and the payments made to suppliers, each with its journal entry. A
 * payment takes its id from the caller's key and is looked up before anything is built, so a retry
 * must reuse the key. Modes other than cash write the payment alone; cash also builds a drawer
 * movement, and the payment keeps its id.
 */
import type { IdDe } from "@/core/data/documents/commun";
import type { FactureFournisseur, ReglementFournisseur } from "@/core/data/documents/stock";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { ecrireActe, lireOperation, sansVides } from "../ecriture";
import { type Champs, creerFiche } from "../fiches";
import { type ChampsMouvementCaisse, documentMouvementCaisse, entreeMouvementCaisse } from "../sales/caisse";

export type ChampsFacture = Champs<FactureFournisseur>;

export function enregistrerFactureFournisseur(
  facture: ChampsFacture,
  parId: string,
  id: IdDe<"facture_fournisseur">,
): Promise<FactureFournisseur> {
  const { fournisseur, montant, numero } = facture;
  const detail = joindre(fournisseur, formaterMontant(montant), numero);
  return creerFiche("facture_fournisseur", facture, parId, "achat.facture", detail, id);
}

export type ChampsReglementFournisseur = Pick<
  ReglementFournisseur,
  "fournisseur" | "montant" | "mode" | "reference"
>;

/** Cash leaves an open drawer in the same write. A second try finds what the first one recorded. */
export async function reglerFournisseur(
  reglement: ChampsReglementFournisseur,
  parId: string,
  caisse: { sessionId: string; valideParId: string } | undefined,
  cle: string,
): Promise<ChampsReglementFournisseur> {
  const { fournisseur, montant, mode } = reglement;
  const _id = `reglement_fournisseur:${cle}` as const;
  const deja = await lireOperation<ReglementFournisseur>(_id);
  // What was recorded wins over the arguments: if 10,000 by bank is stored under this key, a retry
  // with 8,000 in cash returns the 10,000.
  if (deja) return deja;
  const document = { ...reglement, _id, type: "reglement_fournisseur" as const, parId };
  const recit = entree(parId, "achat.reglement", joindre(fournisseur, formaterMontant(montant)));
  if (mode !== "especes") return ecrireActe(sansVides(document), recit);

  // Checked before any write, so a refused cash payment leaves neither a payment nor a movement
  // behind.
  if (!caisse) throw new Error(traduire("Ouvrez votre caisse pour payer en espèces."));
  const sortie: ChampsMouvementCaisse = {
    sessionId: caisse.sessionId,
    sens: "sortie",
    nature: "achat",
    montant,
    motif: traduire("Règlement {fournisseur}", { fournisseur }),
    parId,
  };
  // The movement shares the payment's key: key "1" gives mouvement_caisse:1 beside
  // reglement_fournisseur:1. Its id is thus known before the write, and the payment can refer to
  // it.
  const mouvement = documentMouvementCaisse(sortie, caisse.valideParId, `mouvement_caisse:${cle}`);
  const paye = sansVides({ ...document, mouvementCaisseId: mouvement._id });
  // Both documents and both journal entries go in one call, so that the drawer and the supplier's
  // account tell the same story.
  await ecrireDocuments([mouvement, paye], entreeMouvementCaisse(sortie), recit);
  return paye;
}
