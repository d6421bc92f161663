/*
 * Records what suppliers bill and what they are paid. An invoice for a delivery takes its id from
 * that delivery, while other invoices and the payments rely on the caller's key, which must stay
 * the same from one try to the next. A cash payment also prepares a drawer movement, and the two
 * are handed over together to be written.
 */
import { cleId } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { FactureFournisseur, ReglementFournisseur } from "@/core/data/documents/stock";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { avecFiche } from "../catalogue/ficheFournisseur";
import { ecrireActe, ecrireUneFois, lireOperation, retrouverActe } from "../ecriture";
import type { Champs } from "../fiches";
import { ecrireAvecEspeces, preparerEspeces, type Tiroir } from "../till/caisse";

export const entreeFacture = (
  { fournisseur, montant, numero }: Pick<FactureFournisseur, "fournisseur" | "montant" | "numero">,
  parId: IdPersonne,
) => entree(parId, "achat.facture", joindre(fournisseur, formaterMontant(montant), numero));

/** A delivery is billed once, on whichever device: its invoice takes its id from it. */
export async function enregistrerFactureFournisseur(
  facture: Champs<FactureFournisseur>,
  parId: IdPersonne,
  cle: string,
): Promise<FactureFournisseur> {
  const { montant, receptionId } = facture;
  const _id = `facture_fournisseur:${receptionId ? cleId(receptionId) : cle}` as const;
  const document = avecFiche({ ...facture, _id, type: "facture_fournisseur" as const, parId });
  const recit = entreeFacture(facture, parId);
  // Without a delivery, only the key tells a second try from another invoice, and `ecrireActe`
  // deals with it.
  if (!receptionId) return ecrireActe(document, recit);
  const [ecrite] = await ecrireDocuments([document], recit);
  // Nothing comes back from the write when the delivery already has its invoice, so the stored one
  // is read instead.
  const facturee = (ecrite ?? (await lireOperation(_id))) as FactureFournisseur;
  // Only the amount is compared. With 10,000 stored, entering 10,000 again returns the first
  // invoice, and entering 9,000 fails with the 10,000 in the message.
  if (facturee.montant !== montant)
    throw new Error(
      traduire("Cette livraison a déjà sa facture : {montant}.", {
        montant: montantDansPhrase(facturee.montant),
      }),
    );
  return facturee;
}

/** The supplier billed several deliveries on one paper: this one no longer waits for its own. */
export async function rattacherReception(
  receptionId: string,
  { _id: factureId, fournisseur, numero }: Pick<FactureFournisseur, "_id" | "fournisseur" | "numero">,
  parId: IdPersonne,
): Promise<void> {
  // The id comes from the delivery, so it is attached to one invoice at most; a later attempt
  // passes without an error and changes nothing.
  const _id = `reception_facturee:${cleId(receptionId)}` as const;
  // Filed under the same action as an invoice, but without an amount, since the paper's total was
  // already journaled with the invoice itself.
  const recit = entree(parId, "achat.facture", joindre(fournisseur, numero, "livraison comprise"));
  await ecrireUneFois({ _id, type: "reception_facturee", receptionId, factureId, parId }, recit);
}

export type ChampsReglementFournisseur = Pick<
  ReglementFournisseur,
  "fournisseur" | "montant" | "mode" | "operateur" | "reference"
>;

export const entreeReglementFournisseur = (
  { fournisseur, montant }: Pick<ReglementFournisseur, "fournisseur" | "montant">,
  parId: IdPersonne,
) => entree(parId, "achat.reglement", joindre(fournisseur, formaterMontant(montant)));

/** Cash leaves an open drawer in the same write. A second try finds what the first one recorded. */
export async function reglerFournisseur(
  reglement: ChampsReglementFournisseur,
  parId: IdPersonne,
  caisse: Omit<Tiroir, "parId"> | undefined,
  cle: string,
): Promise<ChampsReglementFournisseur> {
  const { fournisseur, montant, mode } = reglement;
  const _id = `reglement_fournisseur:${cle}` as const;
  const document = avecFiche({ ...reglement, _id, type: "reglement_fournisseur" as const, parId });
  // Looked up before the mode and the till are checked: a second try gets its recorded payment
  // back even if the drawer has been closed since.
  const deja = await retrouverActe([document]);
  if (deja) return deja;
  const recit = entreeReglementFournisseur(reglement, parId);
  // Other modes stop here, and whatever till was passed is ignored.
  if (mode !== "especes") return ecrireActe(document, recit);

  if (!caisse) throw new Error(traduire("Ouvrez votre caisse pour payer en espèces."));
  // The reason is stored with the movement, so it is put in French whatever the language on
  // screen; the error above is only shown, so it is translated.
  const motif = enFrancais("Règlement {fournisseur}", { fournisseur });
  // Both documents share the key, so the settlement can name its movement before either is
  // written, and a second try aims at the same pair.
  const mouvementCaisseId = `mouvement_caisse:${cle}` as const;
  const paye = { ...document, mouvementCaisseId };
  const especes = preparerEspeces(
    { ...caisse, parId, sens: "sortie", nature: "achat", montant, motif },
    mouvementCaisseId,
  );
  await ecrireAvecEspeces(paye, especes, recit);
  return paye;
}
