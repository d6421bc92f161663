/*
 * Turns a quote, its seller, the establishment's settings and the product list into a document
 * model, then into HTML shown as an A4 page.
 */
import { useMemo } from "react";
import { useListes } from "@/core/data/useListes";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { rendreDocumentHtml } from "@/devices/pages/rendreDocumentHtml";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import { type ContenuDevis, modeleDevis } from "@/domain/documents/modeleDevis";
import { ApercuPage } from "@/ui/blocks/ApercuPage";

interface Proprietes {
  /** Keep the same object while nothing of it changes. */
  devis: ContenuDevis;
  vendeur: string;
}

export function ApercuDevis({ devis, vendeur }: Proprietes) {
  const emetteur = useReglagesCourants();
  const { produits } = useListes();
  // Computed again when one of the four inputs changes identity, hence the need for a stable
  // devis: an equal but new object would render the whole document again.
  const corps = useMemo(
    () => rendreDocumentHtml(modeleDevis({ emetteur, devis, vendeur, produits })),
    [devis, vendeur, emetteur, produits],
  );
  return <ApercuPage style={STYLE_DOCUMENT_A4} corps={corps} className="sticky top-0 self-start" />;
}
