import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { FactureFournisseur, ReglementFournisseur } from "@/core/data/documents/stock";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { sansVides } from "../ecriture";
import { type Champs, creerFiche } from "../fiches";
import { documentMouvementCaisse, entreeMouvementCaisse } from "../sales/caisse";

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

/** Paid in cash from an open till, the money leaves the drawer in the same write. */
export async function reglerFournisseur(
  reglement: ChampsReglementFournisseur,
  parId: string,
  caisse: { sessionId: string; valideParId: string } | undefined,
  cle: string,
) {
  const { fournisseur, montant, mode } = reglement;
  const sortie =
    mode === "especes" && caisse
      ? ({
          sessionId: caisse.sessionId,
          sens: "sortie",
          nature: "achat",
          montant,
          motif: traduire("Règlement {fournisseur}", { fournisseur }),
          parId,
        } as const)
      : undefined;
  const mouvement = sortie && documentMouvementCaisse(sortie, caisse!.valideParId, `mouvement_caisse:${cle}`);
  const document: ADocument<ReglementFournisseur> = sansVides({
    ...reglement,
    _id: `reglement_fournisseur:${cle}`,
    type: "reglement_fournisseur",
    mouvementCaisseId: mouvement?._id,
    parId,
  });
  await ecrireDocuments(
    mouvement ? [mouvement, document] : [document],
    ...(sortie ? [entreeMouvementCaisse(sortie)] : []),
    entree(parId, "achat.reglement", `${fournisseur} · ${formaterMontant(montant)}`),
  );
  return document;
}
