/** Rooms of a hotel: their rates, and what a new one needs. */

import type { Passage, Ressource, TarifsChambre } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import type { FicheRessource } from "../catalogue/gestion/lieux";
import { refusNomRessource } from "./ressources";

/** Lengths of a stay without a night. */
export const HEURES_PASSAGE: readonly number[] = Array.from({ length: 12 }, (_, rang) => rang + 1);

const parHeures = (passages: readonly Passage[]): Passage[] =>
  [...passages].sort((a, b) => a.heures - b.heures);

/** Hour passes of a room, the shortest first. */
export const tarifsPassage = ({ tarifs }: Pick<Ressource, "tarifs">): Passage[] =>
  parHeures(tarifs?.passages ?? []);

/** What the form of a room holds; 0 and the empty text stand for nothing. */
export interface ChambreSaisie {
  nom: string;
  /** A numbered series, from `nom` to `jusqua`. */
  serie: boolean;
  jusqua: string;
  typeChambre: string;
  capacite: number | undefined;
  nuit: number;
  semaine: number;
  mois: number;
  passages: readonly Passage[];
  /** The other rooms of the category take over the hour passes. */
  memesPassages: boolean;
  horsService: string;
  actif: boolean;
}

/** A new room is most often like those that are there: same category, same rates. */
export const chambreSaisie = (chambre: Partial<Ressource>): ChambreSaisie => ({
  nom: chambre.nom ?? "",
  serie: false,
  jusqua: "",
  typeChambre: chambre.typeChambre ?? "",
  capacite: chambre.capacite,
  nuit: chambre.tarifs?.nuit ?? 0,
  semaine: chambre.tarifs?.semaine ?? 0,
  mois: chambre.tarifs?.mois ?? 0,
  passages: tarifsPassage(chambre),
  memesPassages: false,
  horsService: chambre.horsService ?? "",
  actif: chambre.actif ?? true,
});

const SERIE_MAX = 100;

/** The rooms that a form stands for: one, or a series without gaps; none while its bounds make no series. */
export function nomsChambres({
  nom,
  serie,
  jusqua,
}: Pick<ChambreSaisie, "nom" | "serie" | "jusqua">): string[] {
  const propre = nom.trim();
  if (!serie) return propre ? [propre] : [];
  if (!/^\d+$/.test(propre) || !/^\d+$/.test(jusqua)) return [];
  const premier = Number(propre);
  const nombre = Number(jusqua) - premier + 1;
  if (nombre < 2 || nombre > SERIE_MAX) return [];
  return Array.from({ length: nombre }, (_, rang) => String(premier + rang));
}

/** What is wrong, by field. `tentee`: whether an unfinished save has already asked for the room of that name. */
export function refusChambre(
  saisie: ChambreSaisie,
  ressources: readonly Pick<Ressource, "_id" | "nom">[],
  { _id, tentee }: { _id: string | undefined; tentee: (nom: string) => boolean },
): { [C in keyof ChambreSaisie]?: string | false | undefined } {
  const noms = nomsChambres(saisie);
  const refusNom = () =>
    noms
      .filter((nom) => !tentee(nom))
      .map((nom) => refusNomRessource(ressources, { _id, nom }))
      .find(Boolean);
  const heures = new Set(saisie.passages.map((passage) => passage.heures));
  return {
    nom: saisie.nom.trim() ? refusNom() : traduire("Indiquez un nom."),
    jusqua:
      saisie.serie &&
      !noms.length &&
      traduire("Une série compte de 2 à 100 chambres : par exemple de 101 à 110."),
    nuit: !saisie.nuit && traduire("Indiquez le prix de la nuit."),
    passages:
      (saisie.passages.some(({ prix }) => !prix) && traduire("Indiquez le prix de chaque passage.")) ||
      (heures.size < saisie.passages.length && traduire("Deux passages ont la même durée.")),
  };
}

/** A room as it is saved; null removes what it had. */
export function ficheChambre(saisie: ChambreSaisie, existante: boolean): Omit<FicheRessource, "nom"> {
  const { nuit, semaine, mois, passages, capacite = null } = saisie;
  return {
    genre: "chambre",
    capacite,
    typeChambre: saisie.typeChambre.trim() || null,
    tarifs: {
      nuit,
      ...(passages.length && { passages: parHeures(passages) }),
      ...(semaine && { semaine }),
      ...(mois && { mois }),
    },
    ...(existante && { actif: saisie.actif, horsService: saisie.horsService.trim() || null }),
  };
}

/** The rates of another room once it has taken over these hour passes. */
export function avecPassages(
  { tarifs }: Pick<Ressource, "tarifs">,
  { nuit, passages }: Pick<ChambreSaisie, "nuit" | "passages">,
): TarifsChambre {
  return { ...(tarifs ?? { nuit }), passages: parHeures(passages) };
}

/** The other rooms of a category, whose name is taken as it is written. */
export const autresDeCategorie = (
  ressources: readonly Ressource[],
  { _id, typeChambre }: { _id: string | undefined; typeChambre: string },
): Ressource[] =>
  ressources.filter(
    (autre) =>
      autre.genre === "chambre" &&
      autre._id !== _id &&
      !!typeChambre.trim() &&
      autre.typeChambre === typeChambre.trim(),
  );
