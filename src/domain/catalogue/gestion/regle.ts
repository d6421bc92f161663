import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import { DEFINITIONS, type TypeCatalogue } from "@/core/data/documents/definitions";
import type { IdPersonne } from "@/core/data/documents/formes";
import { indexerParId } from "@/core/data/listes";
import { localeCourante, traduire } from "@/core/i18n/traduire";
import { FIN_JOURNEE_DEFAUT, fuseauConnu } from "@/core/settings/choixEtablissement";
import { resoudreDevise } from "@/core/settings/devises";
import { creerJourDe, jourDansFuseau } from "@/core/settings/fuseaux";
import { formaterMontantDevise } from "@/core/settings/montants";
import { nomsIdentiques } from "@/core/settings/textes";
import type { MomentReglage } from "@/core/settings/valeursDatees";

/** What describes the establishment: all that a change of it may read. */
export type Catalogue = Collections;

export interface Contexte {
  parId: IdPersonne;
  /** Instant and device that stamp new records. */
  maintenant: string;
  appareil: string;
  nouvelId: () => string;
}

/** What a change comes to. Nothing is written when it has no record and no fact. */
export interface Decision<R> {
  /** New and changed records of the catalogue, each whole. */
  fiches: readonly DocumentBase[];
  retiree?: DocumentBase;
  /** Documents of the operations database. */
  faits?: readonly DocumentBase[];
  journal?: { action: string; detail: string };
  reponse: R;
}

/**
 * A change of the catalogue, from the records as they stand. Whoever keeps the catalogue writes what it decides: this
 * device in the demonstration, the server otherwise. A request may come from anywhere: only the fields that the record
 * knows are taken. A field that is absent stays as it is where the record is changed by parts; null removes it.
 */
export type Regle<C, R> = (catalogue: Catalogue, demande: C, contexte: Contexte) => Decision<R>;

/** A change that can't be made, and why, in words for the person who asked for it. */
export class RefusGestion extends Error {
  constructor(
    message: string,
    readonly motif: "refus" | "introuvable" = "refus",
  ) {
    super(message);
    this.name = "RefusGestion";
  }
}

/**
 * What a rule makes of a request, with every record in the shape of its type: what comes from elsewhere may hold
 * anything, and would reach all devices.
 */
export function appliquerRegle<C, R>(
  regle: Regle<C, R>,
  catalogue: Catalogue,
  demande: C,
  contexte: Contexte,
): Decision<R> {
  const decision = regle(catalogue, demande, contexte);
  const fiches = decision.fiches.map((fiche) => {
    const lue = DEFINITIONS[fiche.type as TypeCatalogue].forme.lire(fiche);
    if (!lue) throw new RefusGestion(traduire("Il manque une information, ou elle n’est pas lisible."));
    return sansNuls<DocumentBase>(lue);
  });
  return { ...decision, fiches };
}

/** A record as a form hands it over: without an id it is new. */
export type Fiche<D extends { _id: string }> = Omit<
  D,
  "_id" | "_rev" | "type" | "creeLe" | "appareil" | "actif"
> & { _id?: string; actif?: boolean };

/** Without the fields that null or undefined empties. */
export const sansNuls = <T extends object>(champs: T): T =>
  Object.fromEntries(
    Object.entries(champs).filter(([, valeur]) => valeur !== undefined && valeur !== null),
  ) as T;

/** A group or a list that holds nothing is not stored. */
export const rempli = <T extends object>(groupe: T | null | undefined): T | undefined =>
  groupe && Object.keys(groupe).length ? groupe : undefined;

/** These fields of a request; one that it lacks comes as undefined, which removes it from the record. */
export const choisir = <T extends object, C extends keyof T>(demande: T, champs: readonly C[]) =>
  Object.fromEntries(champs.map((champ) => [champ, demande[champ]])) as Pick<T, C>;

/** These fields of a request, as far as it carries them: the others stay as they are in the record. */
export const choisirPresents = <T extends object, C extends keyof T>(demande: T, champs: readonly C[]) =>
  choisir(
    demande,
    champs.filter((champ) => demande[champ] !== undefined),
  ) as Partial<Pick<T, C>>;

export const nouvelle = <D extends DocumentBase>(
  type: D["type"],
  champs: Partial<D>,
  { maintenant, appareil, nouvelId }: Contexte,
): D =>
  ({
    _id: `${type}:${nouvelId()}`,
    type,
    ...sansNuls(champs),
    creeLe: maintenant,
    appareil,
  }) as unknown as D;

export const changee = <D extends DocumentBase>(fiche: D, champs: Partial<D>): D =>
  sansNuls({ ...fiche, ...champs });

/** The record that a request names: nothing for a new one, a refusal when it was deleted meanwhile. */
export function retrouver<D extends DocumentBase>(
  fiches: readonly D[],
  id: string | undefined,
): D | undefined {
  if (!id) return undefined;
  return exiger(fiches, id);
}

export function exiger<D extends DocumentBase>(fiches: readonly D[], id: string): D {
  const fiche = indexerParId(fiches).get(id);
  if (fiche) return fiche;
  throw new RefusGestion(traduire("Cette fiche n’existe plus : quelqu’un l’a supprimée."), "introuvable");
}

/** What is put into a category that was deleted meanwhile would stand nowhere. */
export function exigerCategorie(
  { categories }: Catalogue,
  { categorieId }: Rangee,
  ancienne: Rangee | undefined,
): void {
  if (categorieId && categorieId !== ancienne?.categorieId && !indexerParId(categories).has(categorieId))
    throw new RefusGestion(
      traduire("La catégorie choisie n’existe plus : quelqu’un l’a supprimée. Choisissez-en une autre."),
    );
}

type Rangee = Pick<Produit, "categorieId">;
type Nommee = DocumentBase & { nom: string };

/** Refuses a name that another record of the list has, case and accents apart. */
export function refuserDoublon<D extends Nommee>(
  fiches: readonly D[],
  { _id, nom }: { _id?: string; nom: string },
  message: (nom: string, autre: D) => string,
): void {
  if (!nom) throw new RefusGestion(traduire("Indiquez un nom."));
  const autre = fiches.find((une) => une._id !== _id && nomsIdentiques(une.nom, nom));
  if (autre) throw new RefusGestion(message(nom, autre));
}

export const nomDemande = ({ nom }: { nom?: unknown }): string => String(nom ?? "").trim();

/** The save of a record whose name is its own: the stored one with its new fields, or a new one that is in use. */
export function enregistrerFiche<D extends Nommee & { actif: boolean }>(
  {
    type,
    fiches,
    doublon,
  }: { type: D["type"]; fiches: readonly D[]; doublon: (nom: string, autre: D) => string },
  { _id, actif }: { _id?: string; actif?: boolean },
  champs: Partial<D> & { nom: string },
  contexte: Contexte,
): Decision<{ id: string }> {
  const ancienne = retrouver(fiches, _id);
  refuserDoublon(fiches, { _id, nom: champs.nom }, doublon);
  const etat = { actif: actif ?? ancienne?.actif ?? true } as Partial<D>;
  const fiche = ancienne
    ? changee(ancienne, { ...champs, ...etat })
    : nouvelle<D>(type, { ...champs, ...etat }, contexte);
  return {
    fiches: [fiche],
    journal: { action: `${type}.${ancienne ? "modification" : "creation"}`, detail: champs.nom },
    reponse: { id: fiche._id },
  };
}

/** The removal of a record; one that is gone already needs none. */
export const supprimerFiche =
  <L extends keyof Catalogue>(liste: L): Regle<{ id: string }, object> =>
  (catalogue, { id }) => {
    const fiche = indexerParId(catalogue[liste] as readonly Nommee[]).get(id);
    if (!fiche) return { fiches: [], reponse: {} };
    return {
      fiches: [],
      retiree: fiche,
      journal: { action: `${fiche.type}.suppression`, detail: fiche.nom },
      reponse: {},
    };
  };

/** The business day of a change, or that of the calendar, with the last day whose money was counted. */
export function momentReglage(
  { parametres: [reglages], cloturesJournee }: Catalogue,
  { maintenant }: Contexte,
  jours: "journees" | "calendrier" = "journees",
): MomentReglage {
  const { finJournee = FIN_JOURNEE_DEFAUT, avant: anciennesFins, fuseau } = reglages?.parametres ?? {};
  const journees = { finJournee, anciennesFins, fuseau: fuseauConnu(fuseau) };
  const aujourdhui =
    jours === "calendrier" ? jourDansFuseau(maintenant, journees.fuseau) : creerJourDe(journees)(maintenant);
  const closes = cloturesJournee.flatMap(({ jour }) => (jour <= aujourdhui ? jour : []));
  return { aujourdhui, clos: closes.sort().at(-1) };
}

/** An amount as the journal writes it, in the establishment's currency. */
export function montantJournal({ parametres: [reglages] }: Catalogue, montant: number): string {
  const { devise = "XAF", formatDevise } = reglages?.parametres ?? {};
  return formaterMontantDevise(montant, resoudreDevise(devise, formatDevise), localeCourante());
}
