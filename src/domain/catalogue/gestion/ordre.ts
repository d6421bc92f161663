import type { Categorie, Ressource, Table } from "@/core/data/documents/catalogue";
import { arbreCategories } from "../categories";
import { type Catalogue, changee, type Regle } from "./regle";

/** The lists that people put in order, by the kind that the request names, and their name in the journal. */
const LISTES = {
  categorie: { liste: "categories", nom: "Catégories du menu" },
  table: { liste: "tables", nom: "Plan de salle" },
  ressource: { liste: "ressources", nom: "Agenda" },
} as const satisfies Record<string, { liste: keyof Catalogue; nom: string }>;

export type GenreOrdonne = keyof typeof LISTES;

type Ordonnee = Categorie | Table | Ressource;

export const fichesOrdonnees = (catalogue: Catalogue, genre: GenreOrdonne): readonly Ordonnee[] =>
  catalogue[LISTES[genre].liste];

export const prochainOrdre = (fiches: readonly { ordre: number }[]): number =>
  fiches.reduce((plusHaut, { ordre }) => Math.max(plusHaut, ordre), -1) + 1;

/** Gives each record its place in the list; a record missing from the list keeps its own. */
export const ordonner: Regle<{ genre: GenreOrdonne; ids: readonly string[] }, object> = (
  catalogue,
  { genre, ids },
) => {
  const places = new Map(ids.map((id, place) => [id, place]));
  const deplacees = fichesOrdonnees(catalogue, genre).flatMap((fiche) => {
    const ordre = places.get(fiche._id) ?? fiche.ordre;
    return ordre === fiche.ordre ? [] : [changee<Ordonnee>(fiche, { ordre })];
  });
  return {
    fiches: deplacees,
    journal: deplacees.length ? { action: "catalogue.ordre", detail: LISTES[genre].nom } : undefined,
    reponse: {},
  };
};

/** Among whom a record moves: its sister categories, the tables of its zone, the resources of its kind. */
const rang = (fiche: Ordonnee): string | undefined => {
  if (fiche.type === "categorie") return fiche.parentId || undefined;
  return fiche.type === "table" ? fiche.zone : fiche.genre;
};

/**
 * The ids of a whole list, from their present order, once a record has changed places with the one before (-1) or after
 * it (1) among its own; the order as it is when there is none.
 */
export function deplacer(
  fiches: readonly Ordonnee[],
  ordre: readonly string[],
  id: string,
  pas: -1 | 1,
): readonly string[] {
  const parId = new Map(fiches.map((fiche) => [fiche._id, fiche]));
  const fiche = parId.get(id);
  if (!fiche) return ordre;
  const siens = ordre.filter((autre) => {
    const voisine = parId.get(autre);
    return voisine && rang(voisine) === rang(fiche);
  });
  const voisin = siens[siens.indexOf(id) + pas];
  if (!voisin) return ordre;
  const echange = ordre.map((autre) => (autre === id ? voisin : autre === voisin ? id : autre));
  if (fiche.type !== "categorie") return echange;
  const categories = echange.flatMap((autre) => (parId.get(autre) as Categorie | undefined) ?? []);
  return arbreCategories(categories).map(({ categorie }) => categorie._id);
}
