/*
 * Edits the expense categories, the payment fees and the opening balances, and merges the edits
 * into settings that may have moved meanwhile. valeursTresorerie fills the form, with today as the
 * date of a balance that has none, and verifierTresorerie checks it. changerTresorerie and
 * changerMoyens take the values before and after the edit and return a function to be run on the
 * latest settings, so the comparison is made against what is stored at the time of the write.
 */
import type { Jour } from "@/core/data/documents/formes";
import type { MoyenPaiement, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { couper } from "@/core/settings/textes";
import { rempli, sansNuls } from "@/domain/catalogue/gestion/regle";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import type { CompteSuivi } from "@/domain/till/faitsArgent";
import type { Erreurs } from "@/ui/forms/formulaire";

export interface ValeursTresorerie {
  categories: readonly string[];
  /** Percent. */
  fraisMomo: number | undefined;
  fraisCarte: number | undefined;
  banque: number | undefined;
  banqueLe: Jour;
  momo: number | undefined;
  momoLe: Jour;
}

const FRAIS_MAX = 10;
const CATEGORIES_MAX = 30;
export const LONGUEUR_CATEGORIE = 40;

export function valeursTresorerie(
  { categories = [], frais, soldes }: ReglagesTresorerie,
  aujourdhui: Jour,
): ValeursTresorerie {
  // A fee of zero is shown as an empty field, whereas a balance of zero stays, because an account
  // can really hold nothing.
  return {
    categories,
    fraisMomo: frais?.momo || undefined,
    fraisCarte: frais?.carte || undefined,
    banque: soldes?.banque?.montant,
    banqueLe: soldes?.banque?.le ?? aujourdhui,
    momo: soldes?.momo?.montant,
    momoLe: soldes?.momo?.le ?? aujourdhui,
  };
}

/**
 * An empty fee counts as 0 and passes; 10 passes and 10.5 is refused.
 */
const fraisRefuses = (frais = 0) => frais > FRAIS_MAX && traduire("De 0 à 10 %.");

export const verifierTresorerie = ({
  fraisMomo,
  fraisCarte,
  banque,
  banqueLe,
  momo,
  momoLe,
}: ValeursTresorerie) =>
  ({
    fraisMomo: fraisRefuses(fraisMomo),
    fraisCarte: fraisRefuses(fraisCarte),
    banqueLe: banque !== undefined && !banqueLe && traduire("Choisissez une date."),
    momoLe: momo !== undefined && !momoLe && traduire("Choisissez une date."),
  }) satisfies Erreurs<ValeursTresorerie>;

/** The list with one more category, unless it is there already, or the list is full. */
export function ajouterCategorie(categories: readonly string[], saisie: string): readonly string[] {
  // The second trim is needed because the cut can fall just after a space between two words.
  const nouvelle = couper(saisie.trim(), LONGUEUR_CATEGORIE).trim();
  const connue = categories.some((categorie) => categorie.toLowerCase() === nouvelle.toLowerCase());
  // When nothing is added, the very same array comes back, not a copy. Letter case is ignored in
  // the comparison, so "Transport" and "transport" are one category.
  return nouvelle && !connue && categories.length < CATEGORIES_MAX ? [...categories, nouvelle] : categories;
}

/**
 * Typed for today, a balance is what the account shows now. What is stored, or typed for an earlier day, is what it held
 * when that day opened.
 */
export function estSoldeDuMoment(
  compte: CompteSuivi,
  valeurs: ValeursTresorerie,
  avant: ValeursTresorerie,
  aujourdhui: Jour,
): boolean {
  const [montant, le] = [valeurs[compte], valeurs[`${compte}Le`]];
  // An amount already there with the same date is intact. A stored 50 000 dated today stays an
  // opening balance; retyped as 60 000, it becomes what the account shows now.
  const intact = montant !== undefined && montant === avant[compte] && le === avant[`${compte}Le`];
  return le === aujourdhui && !intact;
}

/**
 * The test on undefined keeps a balance of 0, while a fee of 0 is dropped like an empty one.
 */
const fraisEtSoldes = (valeurs: ValeursTresorerie): ReglagesTresorerie => {
  const { fraisMomo, fraisCarte, banque, banqueLe, momo, momoLe } = valeurs;
  return {
    frais: sansNuls({ momo: fraisMomo || undefined, carte: fraisCarte || undefined }),
    soldes: sansNuls({
      banque: banque === undefined ? undefined : { montant: banque, le: banqueLe },
      momo: momo === undefined ? undefined : { montant: momo, le: momoLe },
    }),
  };
};

/** Lays over the latest settings what was changed here; categories added on two devices both stay. */
export const changerTresorerie =
  (avant: ValeursTresorerie, apres: ValeursTresorerie) =>
  (actuelle: ReglagesTresorerie): ReglagesTresorerie => {
    const presentes = actuelle.categories ?? [];
    // Of the latest list, this keeps what the form still has and what it never saw. With A, B
    // before, A, C after and A, B, D stored by now, B goes as it was removed here and D stays,
    // which gives A, D and then C.
    const gardees = presentes.filter((un) => apres.categories.includes(un) || !avant.categories.includes(un));
    const ajoutees = apres.categories.filter((un) => !avant.categories.includes(un));
    return {
      ...reporter(fraisEtSoldes(avant), fraisEtSoldes(apres))(actuelle),
      categories: rempli(ajoutees.reduce(ajouterCategorie, gardees) as string[]),
    };
  };

/**
 * Keying by id lets reporter compare the means one by one rather than as a whole list. A blank
 * name becomes undefined.
 */
const parId = (moyens: readonly MoyenPaiement[]) =>
  Object.fromEntries(
    moyens.map(({ nom, ...moyen }) => [moyen.id, { ...moyen, nom: nom?.trim() || undefined }]),
  );

/** The same for the means of payment: each on its own, and their order when it was changed here. */
export const changerMoyens =
  (avant: readonly MoyenPaiement[], apres: readonly MoyenPaiement[]) =>
  (actuelle: ReglagesTresorerie): ReglagesTresorerie => {
    const actuels = moyensPaiement(actuelle);
    const moyens = reporter(parId(avant), parId(apres))(parId(actuels));
    // Lists the ids of one side that the other side has too, in order. An addition or a removal
    // thus does not pass for a new order: a, b, c against a, c, d gives "a,c" both ways.
    const ordre = (liste: readonly MoyenPaiement[], autre: readonly MoyenPaiement[]) =>
      liste.flatMap(({ id }) => (autre.some((moyen) => moyen.id === id) ? id : [])).join();
    const range = ordre(avant, apres) === ordre(apres, avant) ? actuels : apres;
    // The chosen order comes first, then the means it does not know, such as one added on another
    // device. The set keeps the first place of an id that occurs twice.
    const ids = new Set([...range.map(({ id }) => id), ...Object.keys(moyens)]);
    // An id still in the order but no longer among the merged means is skipped, which is how a
    // removal takes effect.
    return { ...actuelle, moyens: [...ids].flatMap((id) => moyens[id] ?? []) };
  };
