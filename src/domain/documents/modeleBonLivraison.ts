/*
 * Lays out one delivery note as an A4 page, with what was ordered, what left with this load and
 * what remains. The quantities come from lignesBonLivraison, which counts this note and those of
 * its sale written no later, so printing an old note again doesn't mix in later loads. The caller
 * must therefore pass the notes of the same sale, and no others.
 */
import type { Livraison } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { blocClient, blocEmetteur, type DocumentA4, habillageDocument, infoDate } from "./documentA4";
import { lignesBonLivraison, quantiteLigne } from "./livraisons";

/** The A4 paper that goes with a load and comes back signed. `bons`: all those of its sale. */
export function modeleBonLivraison(
  emetteur: Reglages,
  bon: Livraison,
  bons: readonly Livraison[],
): DocumentA4 {
  const { numero, creeLe, ticket, client, transport, note } = bon;
  const infos = [infoDate(creeLe, emetteur)];
  if (ticket) infos.push(traduire("Vente : ticket {numero}", { numero: ticket }));
  return {
    nomFichier: traduire("Bon de livraison {numero}", { numero }),
    emetteur: blocEmetteur(emetteur),
    ...habillageDocument(emetteur, 0),
    titre: traduire("BON DE LIVRAISON"),
    numero,
    infos,
    ...(client && { client: blocClient(client, emetteur) }),
    colonnes: [
      { libelle: traduire("Désignation") },
      { libelle: traduire("Commandé"), droite: true },
      { libelle: traduire("Livré ce jour"), droite: true },
      { libelle: traduire("Reste à livrer"), droite: true },
    ],
    lignes: lignesBonLivraison(bon, bons).map((ligne) => {
      // With 10 sold, 4 in an earlier note and 3 in this one, the row reads 10, 3 and 3.
      const { nom, vendu, livre, reste } = ligne;
      const [commande, parti] = [vendu, livre].map((qte) => quantiteLigne(qte, ligne)) as [string, string];
      // A row that has none of this load but still waits is kept, with 0 delivered. Index 2 points
      // at the delivered quantity.
      return { cellules: [nom, commande, parti, reste ? quantiteLigne(reste, ligne) : "—"], gras: [2] };
    }),
    mentions: [
      transport && traduire("Transport : {transport}", { transport }),
      note,
      traduire("Marchandises reçues en bon état et conformes, sauf réserves écrites ci-dessous."),
    ]
      .filter(Boolean)
      .join("\n"),
    signatures: [traduire("Livré par"), traduire("Reçu par (nom, date et signature)")],
  };
}
