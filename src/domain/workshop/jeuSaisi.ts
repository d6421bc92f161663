/*
 * Turns a game's record into flat form values and back into a price record, with a check in
 * between. jeuSaisi fills what is missing with 0, an empty text or a default, refusJeu returns
 * messages keyed by field, and tarifSaisi leaves out what the form holds as nothing. tarifSaisi
 * checks nothing itself, so refusJeu has to be asked before its result is kept.
 */
import type { Ressource, TarifTemps } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { minutesHoraire } from "@/core/settings/fuseaux";
import { refusNomRessource } from "@/domain/bookings/ressources";

export type DureeVendue = NonNullable<TarifTemps["forfaits"]>[number];

/** A game as its form holds it: 0 and an empty text are nothing. */
export interface JeuSaisi {
  nom: string;
  famille: string;
  heure: number;
  minimum: number;
  arrondi: number;
  soir: number;
  debutSoir: string;
  forfaits: readonly DureeVendue[];
  actif: boolean;
}

export const DUREES_VENDUES_MAX = 8;
const MINIMUM_MAX = 600;
const [DUREE_MIN, DUREE_MAX] = [5, 24 * 60];

/**
 * A missing step becomes 1, not 0, and a game without the flag counts as active.
 */
export const jeuSaisi = (jeu: Partial<Ressource> = {}): JeuSaisi => ({
  nom: jeu.nom ?? "",
  famille: jeu.famille ?? "",
  heure: jeu.tarifTemps?.heure ?? 0,
  minimum: jeu.tarifTemps?.minimum ?? 0,
  arrondi: jeu.tarifTemps?.arrondi ?? 1,
  soir: jeu.tarifTemps?.soir?.heure ?? 0,
  debutSoir: jeu.tarifTemps?.soir?.a ?? "",
  forfaits: jeu.tarifTemps?.forfaits ?? [],
  actif: jeu.actif ?? true,
});

/** What is wrong with it, by field. */
export function refusJeu(
  { nom, famille, heure, minimum, soir, debutSoir, forfaits }: JeuSaisi,
  ressources: readonly Ressource[],
  _id: string | undefined,
): Partial<Record<keyof JeuSaisi, string>> {
  // Their range is tested first, then duplicates: 30, 60, 30 makes a Set of 2 for 3 entries, so
  // the second price for 30 minutes is refused.
  const durees = forfaits.map(({ minutes }) => minutes);
  // A check that passes leaves a falsy value, which the filter drops: an empty object means that
  // nothing is refused.
  return Object.fromEntries(
    Object.entries({
      nom: refusNomRessource(ressources, { _id, nom }),
      famille: !famille.trim() && traduire("Indiquez la famille du jeu : billard, console…"),
      heure: heure <= 0 && traduire("Indiquez le prix de l’heure."),
      minimum:
        minimum > MINIMUM_MAX && traduire("La durée minimale va jusqu’à {n} minutes.", { n: MINIMUM_MAX }),
      soir: !soir && debutSoir && traduire("Indiquez le prix du soir."),
      debutSoir:
        soir > 0 &&
        minutesHoraire(debutSoir) === null &&
        traduire("Indiquez à partir de quelle heure le prix du soir s’applique."),
      forfaits: durees.some((minutes) => minutes < DUREE_MIN || minutes > DUREE_MAX)
        ? traduire("Une durée vendue d’avance va de 5 minutes à 24 heures.")
        : new Set(durees).size < durees.length
          ? traduire("Deux prix sont donnés pour la même durée.")
          : forfaits.some(({ prix }) => prix <= 0) && traduire("Indiquez le prix de chaque durée."),
    }).filter(([, refus]) => refus),
  );
}

/**
 * A minimum of 0 and a step of 1 leave no key at all. Durations are sorted on a copy, as the
 * form's list is read-only.
 */
export const tarifSaisi = ({ heure, minimum, arrondi, soir, debutSoir, forfaits }: JeuSaisi): TarifTemps => ({
  heure,
  ...(minimum > 0 && { minimum }),
  ...(arrondi > 1 && { arrondi }),
  ...(soir > 0 && { soir: { a: debutSoir, heure: soir } }),
  ...(forfaits.length > 0 && { forfaits: [...forfaits].sort((a, b) => a.minutes - b.minutes) }),
});
