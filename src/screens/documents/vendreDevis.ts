import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { type Devis, ventesAbandonnees } from "@/domain/documents/devis";
import { type AccordsDevis, articlesDevis } from "@/domain/documents/venteDevis";
import { ouvrirVenteDevis } from "@/writers/documents/devis";

/** Opens the sale of a quote, and gives its order once the till can show it. `valideParId` approves its discount. */
export async function vendreDevis(
  devis: Devis,
  accords: AccordsDevis,
  valideParId: IdPersonne,
): Promise<string> {
  const donnees = donneesLocales.getState();
  const articles = articlesDevis(devis.lignes, donnees, accords);
  const abandonnees = ventesAbandonnees(donnees, devis._id);
  const vente = { devis, articles, valideParId, abandonnees };
  const commandeId = await ouvrirVenteDevis(vente, auteurCourant());
  await relireDonnees();
  return commandeId;
}
