/*
 * Renders an A4 document as HTML and sends it to print with its own style, without waiting for the
 * outcome.
 */
import { rendreDocumentHtml } from "@/devices/pages/rendreDocumentHtml";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import type { DocumentA4 } from "@/domain/documents/documentA4";
import { imprimerPageHtml } from "./imprimerPageHtml";

export const imprimerDocument = (papier: DocumentA4): void =>
  imprimerPageHtml(papier.nomFichier, STYLE_DOCUMENT_A4, rendreDocumentHtml(papier));
