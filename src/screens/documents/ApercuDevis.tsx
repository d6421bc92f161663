import { useMemo } from "react";
import { type Reglages, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone } from "@/core/settings/telephones";
import { rendreDocumentHtml } from "@/devices/pages/rendreDocumentHtml";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import type { DocumentA4 } from "@/domain/documents/documentA4";
import { type ContenuDevis, modeleProforma } from "@/domain/documents/modeleProforma";
import { ApercuPage } from "@/ui/blocks/ApercuPage";

export function papierDevis(devis: ContenuDevis, vendeur: string, emetteur: Reglages): DocumentA4 {
  const { telephone, ...client } = devis.client;
  const joignable = { ...client, ...(telephone && { telephone: formaterTelephone(telephone) }) };
  return modeleProforma({ emetteur, devis: { ...devis, client: joignable }, vendeur });
}

interface Proprietes {
  /** Keep the same object while nothing of it changes. */
  devis: ContenuDevis;
  vendeur: string;
}

export function ApercuDevis({ devis, vendeur }: Proprietes) {
  const emetteur = useReglagesCourants();
  const corps = useMemo(
    () => rendreDocumentHtml(papierDevis(devis, vendeur, emetteur)),
    [devis, vendeur, emetteur],
  );
  return <ApercuPage style={STYLE_DOCUMENT_A4} corps={corps} className="sticky top-0 self-start" />;
}
