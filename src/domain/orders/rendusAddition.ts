import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Retour } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { cleArticle, idRetrait } from "./etatsLignes";
import { renduPourArticles, renduSansArticle } from "./retours";

type Listes = Pick<Collections, "retours" | "lignes" | "annulations">;

const AUCUN: readonly never[] = [];
const parUnite = (ligne: Ligne) => cleArticle({ ...ligne, qte: 1 });

/**
 * What was given back for articles that the orders of a bill still hold, each of them once: two tills out of touch may have
 * taken the same one back, and other devices cancelled it. One that a booking took off, not knowing that it was sold, may
 * stand there again under another id: then it came back from there.
 */
function pourArticles(
  { lignes, annulations }: Listes,
  commandes: readonly string[],
  retours: readonly Retour[],
) {
  const annulees = indexer(annulations, "ligneId");
  const connues = indexerParId(lignes);
  const tenues = commandes
    .flatMap((id) => indexer(lignes, "commandeId").get(id) ?? AUCUN)
    .filter(({ _id }) => !annulees.has(_id))
    .map((ligne) => ({ ligne, reste: ligne.qte }));
  const rendues = retours
    .flatMap((retour) => retour.lignes)
    .filter((ligne) => connues.has(ligne.ligneId) && !renduSansArticle({ lignes: [ligne] }))
    .map((ligne) => ({ ligne, reste: ligne.qte }));
  const retiree = (id: string) => annulees.get(id)?.every(({ _id }) => _id === idRetrait(id));
  const memes: readonly ((rendue: Ligne, tenue: Ligne) => boolean)[] = [
    (rendue, tenue) => rendue._id === tenue._id,
    (rendue, tenue) => !!retiree(rendue._id) && parUnite(rendue) === parUnite(tenue),
  ];
  for (const meme of memes)
    for (const rendue of rendues)
      for (const tenue of tenues) {
        if (!rendue.reste || !tenue.reste) continue;
        if (!meme(connues.get(rendue.ligne.ligneId) as Ligne, tenue.ligne)) continue;
        const suivie = Math.min(rendue.reste, tenue.reste);
        rendue.reste -= suivie;
        tenue.reste -= suivie;
      }
  const pourRien = sommeDe(rendues, ({ ligne, reste }) => montantLigne({ ...ligne, qte: reste }));
  return Math.max(0, sommeDe(retours, renduPourArticles) - pourRien);
}

/** What was given back of a bill: for articles that still stand there, and for none. */
export function rendusAddition(donnees: Listes, commandes: readonly string[]) {
  const parCommande = indexer(donnees.retours, "commandeId");
  const retours = commandes.flatMap((id) => parCommande.get(id) ?? AUCUN);
  if (!retours.length) return { articles: 0, sansArticle: 0 };
  const articles = pourArticles(donnees, commandes, retours);
  return { articles, sansArticle: sommeDe(retours, ({ montant }) => montant) - articles };
}
