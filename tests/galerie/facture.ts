/*
 * Builds the HTML of a sample invoice of any length: it makes the rows, adds them up, and passes
 * issuer, ticket and client through the invoice model to the HTML renderer.
 */
import type { Ticket } from "@/core/data/documents/ventes";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { rendreDocumentHtml } from "@/devices/pages/rendreDocumentHtml";
import { modeleFacture } from "@/domain/documents/modeleFacture";

/**
 * Rows cycle through a short name, one long enough to wrap, and one with letters beyond the usual
 * Latin set.
 */
const NOMS = [
  "Fer à béton 12 mm",
  "Ciment 42,5, sac de 50 kg, livré sur le chantier avec son déchargement",
  "Ŋkɔŋ ɛwɔ",
];

/** An invoice with as many rows as one wants. */
export function corpsFacture(nombre: number): string {
  const reglages = reglagesEtablissement();
  const lignes = Array.from({ length: nombre }, (_, rang) => ({
    nom: NOMS[rang % NOMS.length]!,
    qte: rang + 1,
    prix: 4500,
  }));
  // Three rows give 4500 + 9000 + 13500 = 27000; no rows give 0. With no discount, net equals this
  // sum and the single payment covers it.
  const brut = lignes.reduce((somme, { qte, prix }) => somme + qte * prix, 0);
  return rendreDocumentHtml(
    modeleFacture({
      emetteur: {
        ...reglages,
        nom: "Quincaillerie du Wouri",
        documents: { remerciement: "Merci de votre confiance", siteWeb: "www.exemple.cm" },
      },
      ticket: {
        numero: "C1-000123",
        creeLe: "2027-01-01T10:00:00Z",
        lignes,
        brut,
        remise: 0,
        net: brut,
        paiements: [{ mode: "especes", montant: brut }],
      } as unknown as Ticket,
      client: { nom: "Awa Ndiaye" },
    }),
  );
}
