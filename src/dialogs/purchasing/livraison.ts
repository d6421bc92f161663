/*
 * Turns a delivery form into what gets stored, and an order into form lines. An order's remaining
 * quantities pass through lignesDuBon and ligneDeLivraison to become editable lines; lignesRecues
 * and emballagesRendus later read the typed lines and packaging back as quantities. Articles and
 * last costs come from the local data at the moment of each call.
 */
import type { ConsommationArticle } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { traduirePluriel } from "@/core/i18n/traduire";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import type { EtatBonCommande } from "@/domain/stock/commandesEnCours";
import type { EmballageRecu } from "@/domain/stock/emballages";
import { stockCourant } from "@/domain/stock/niveaux";
import {
  type LigneRecue,
  type LigneSaisie,
  ligneReceptionInitiale,
  lireLigneReception,
} from "@/domain/stock/reception";

/** What the form of a delivery holds. */
export interface Livraison {
  fournisseur: string;
  /** Number of the delivery note. */
  reference: string;
  lignes: readonly LigneSaisie[];
  /** Packaging handed back, where somebody typed it: else as many as came. */
  rendus: Readonly<Record<string, number | null>>;
}

export const compterArticles = (lignes: readonly unknown[]): string =>
  traduirePluriel(lignes.length, "{n} article", "{n} articles");

const trouverArticle = (id: string) => indexerParId(donneesLocales.getState().articles).get(id);

/**
 * Without an articleId it gives a line whose article is still undefined. Each call draws a new id,
 * so two lines for the same article stay distinct.
 */
export function ligneDeLivraison(
  articleId = "",
  commande?: { quantite: number; cout: number | undefined },
): LigneSaisie {
  const dernier = stockCourant(donneesLocales.getState()).get(articleId)?.cout;
  return ligneReceptionInitiale(nouvelId(), trouverArticle(articleId), dernier, commande);
}

/** What an order still waits for, at its prices. */
export const lignesDuBon = ({ bon, reste }: Pick<EtatBonCommande, "bon" | "reste">): LigneSaisie[] =>
  [...reste].flatMap(([articleId, quantite]) =>
    quantite > TOLERANCE_QUANTITE
      ? ligneDeLivraison(articleId, {
          quantite,
          cout: bon.lignes.find((ligne) => ligne.articleId === articleId)?.cout,
        })
      : [],
  );

/**
 * A line that lireLigneReception can't read yields nothing and is dropped, so the result may be
 * shorter than the form.
 */
export const lignesRecues = (lignes: readonly LigneSaisie[]): LigneRecue[] =>
  lignes.flatMap((ligne) => lireLigneReception(ligne, trouverArticle(ligne.articleId)) ?? []);

/**
 * A typed entry wins even when it was cleared: with 6 received, no entry gives 6, an entry of 4
 * gives 4, and null gives 0, which the filter then removes.
 */
export const emballagesRendus = (
  recus: ReadonlyMap<string, EmballageRecu>,
  rendus: Livraison["rendus"],
): ConsommationArticle[] =>
  [...recus]
    .map(([articleId, { recus: venus }]) => ({
      articleId,
      quantite: arrondiQuantite((articleId in rendus ? rendus[articleId] : venus) ?? 0),
    }))
    .filter(({ quantite }) => quantite > 0);
