/**
 * Appointments, events, stays and jobs of the workshop: a first record, then changes and steps that several devices may
 * write while they are out of touch. All of them are read by the rules that stand here.
 */

import type { Collections } from "@/core/data/documents/collections";
import { cleId, type DocumentBase, type IdDe, typeId } from "@/core/data/documents/commun";
import type { Documents } from "@/core/data/documents/definitions";
import { indexer, indexerParId, memoriserListes, memoriserParDocument } from "@/core/data/listes";
import { comparerTextes } from "@/core/settings/textes";

export type GenreDossier = "rdv" | "evenement" | "sejour" | "travail";
export type IdDossier = IdDe<GenreDossier>;

type Modif<G extends GenreDossier> = Documents[`${G}_modif`];
type Etape<G extends GenreDossier> = Documents[`${G}_etape`];

/** What can be changed of a booking. */
export type ChampsDossier<G extends GenreDossier> = Omit<
  Modif<G>,
  keyof DocumentBase | `${G}Id` | "modifies" | "valideParId" | "decideLe"
>;

interface Genre<G extends GenreDossier> {
  bases: keyof Collections;
  modifs: keyof Collections;
  etapes: keyof Collections;
  /** The steps that name the order of the booking, the first one to be believed. */
  ventes: readonly Etape<G>["etape"][];
  /** What each field is decided with: the latest word on one of them holds for all that bear the same name. */
  champs: Record<keyof ChampsDossier<G>, string>;
}

const GENRES = {
  rdv: {
    bases: "rdvs",
    modifs: "rdvModifs",
    etapes: "rdvEtapes",
    ventes: ["arrive"],
    champs: {
      client: "client",
      prestations: "prestations",
      debut: "moment",
      ressourceId: "moment",
      posteId: "moment",
      note: "note",
    },
  },
  evenement: {
    bases: "evenements",
    modifs: "evenementModifs",
    etapes: "evenementEtapes",
    ventes: ["confirme"],
    champs: {
      titre: "titre",
      nature: "titre",
      client: "client",
      salleId: "salle",
      lieu: "salle",
      debut: "salle",
      fin: "salle",
      montage: "salle",
      demontage: "salle",
      invites: "invites",
      lignes: "devis",
      remise: "devis",
      echeancier: "devis",
      caution: "caution",
      optionJusquau: "option",
      note: "note",
    },
  },
  sejour: {
    bases: "sejours",
    modifs: "sejourModifs",
    etapes: "sejourEtapes",
    ventes: ["acompte", "arrivee"],
    champs: {
      chambreId: "chambre",
      client: "client",
      arrivee: "duree",
      depart: "duree",
      formule: "duree",
      prix: "duree",
      heures: "duree",
      retenu: "duree",
      personnes: "personnes",
      source: "source",
      note: "note",
      voyageur: "voyageur",
    },
  },
  travail: {
    bases: "travaux",
    modifs: "travailModifs",
    etapes: "travailEtapes",
    ventes: ["vente"],
    champs: {
      lavage: "objet",
      client: "client",
      objet: "objet",
      reference: "objet",
      vehicule: "objet",
      probleme: "probleme",
      lignes: "devis",
      express: "devis",
      technicienId: "technicien",
      promisLe: "promis",
      emplacement: "emplacement",
      etat: "etat",
      accessoires: "accessoires",
      code: "code",
      mesures: "mesures",
      garantieJours: "garantie",
      rappel: "rappel",
      note: "note",
    },
  },
} as const satisfies { [G in GenreDossier]: Genre<G> };

/** Where all that is said of bookings stands. */
export const LISTES_DOSSIERS = Object.values(GENRES).flatMap(({ bases, modifs, etapes }) => [
  bases,
  modifs,
  etapes,
]);

/** A booking with all that was said of it since. */
export interface Dossier<G extends GenreDossier> {
  base: Documents[G];
  modifs: readonly Modif<G>[];
  etapes: readonly Etape<G>[];
}

const AUCUN: readonly never[] = [];

interface Parole extends Pick<DocumentBase, "_id" | "creeLe"> {
  decideLe?: string | undefined;
}

/** Whoever knew of an earlier word has the later one, whatever the clock of their device says. */
export const instantParole = ({ creeLe, decideLe = creeLe }: Parole): string => decideLe;

/** Changes until an instant, the latest first. */
const dernieres = <G extends GenreDossier>(modifs: readonly Modif<G>[], jusqua = "9"): Modif<G>[] =>
  modifs
    .filter((modif) => instantParole(modif) <= jusqua)
    .sort((a, b) => comparerTextes(instantParole(b), instantParole(a)));

/**
 * The fields of a booking as its changes leave them; `jusqua`, the instant of the step that ended it: what another device
 * changed after it came too late.
 */
export function champsDossier<G extends GenreDossier>(
  genre: G,
  { base, modifs }: Pick<Dossier<G>, "base" | "modifs">,
  jusqua?: string,
): ChampsDossier<G> {
  const groupes: Record<string, string> = GENRES[genre].champs;
  const paroles = new Map<string | undefined, object>();
  for (const modif of dernieres(modifs, jusqua))
    for (const champ of modif.modifies ?? Object.keys(groupes))
      if (!paroles.has(groupes[champ])) paroles.set(groupes[champ], modif);
  const valeurs = Object.entries(groupes).flatMap(([champ, groupe]) => {
    const valeur = ((paroles.get(groupe) ?? base) as Record<string, unknown>)[champ];
    return valeur === undefined ? [] : [[champ, valeur]];
  });
  return Object.fromEntries(valeurs) as ChampsDossier<G>;
}

/** The same text for the same values, in whatever order their fields stand. */
const enTexte = (valeur: unknown): string =>
  JSON.stringify(valeur, (_, contenu) =>
    contenu && typeof contenu === "object" && !Array.isArray(contenu)
      ? Object.fromEntries(Object.entries(contenu).sort(([a], [b]) => comparerTextes(a, b)))
      : contenu,
  ) ?? "";

/** The names of the fields that somebody changed, from what they had before their eyes to what they saved. */
export function champsModifies<G extends GenreDossier>(
  genre: G,
  avant: ChampsDossier<G>,
  apres: ChampsDossier<G>,
): string[] {
  const noms = Object.keys(GENRES[genre].champs) as (keyof ChampsDossier<G>)[];
  return noms.filter((nom) => enTexte(avant[nom]) !== enTexte(apres[nom])) as string[];
}

/** The document that last spoke of one of these fields. */
export const derniereParole = <G extends GenreDossier>(
  { base, modifs }: Dossier<G>,
  champs: readonly (keyof ChampsDossier<G>)[],
  jusqua?: string,
): Documents[G] | Modif<G> =>
  dernieres<G>(modifs, jusqua).find(
    ({ modifies }) => !modifies || champs.some((champ) => modifies.includes(champ as string)),
  ) ?? base;

export const genreDossier = (id: IdDossier): GenreDossier => typeId(id) as GenreDossier;

function listesDe<G extends GenreDossier>(genre: G, donnees: Collections) {
  const { bases, modifs, etapes } = GENRES[genre];
  const lien = `${genre}Id`;
  return {
    bases: donnees[bases] as unknown as readonly Documents[G][],
    modifs: indexer(donnees[modifs] as unknown as readonly Modif<G>[], lien as keyof Modif<G>),
    etapes: indexer(donnees[etapes] as unknown as readonly Etape<G>[], lien as keyof Etape<G>),
  };
}

/** One booking. `ajouts`: documents that are about to be written, read as if they were. */
export function lireDossier<G extends GenreDossier>(
  donnees: Collections,
  id: IdDe<G>,
  ajouts: readonly Pick<DocumentBase, "_id" | "type" | "creeLe">[] = AUCUN,
): Dossier<G> | undefined {
  const genre = genreDossier(id) as G;
  const { bases, modifs, etapes } = listesDe(genre, donnees);
  const deType = <D extends { _id: string }>(type: string, connus: readonly D[] = AUCUN) => [
    ...connus,
    ...(ajouts.filter(
      (un) => un.type === type && !connus.some(({ _id }) => _id === un._id),
    ) as unknown as D[]),
  ];
  const base = indexerParId(bases).get(id) ?? deType<Documents[G]>(genre)[0];
  return (
    base && {
      base,
      modifs: deType(`${genre}_modif`, modifs.get(id as never)),
      etapes: deType(`${genre}_etape`, etapes.get(id as never)),
    }
  );
}

/** A selector of all bookings of a kind, each worked out again only when something was said of it. */
export function plierDossiers<G extends GenreDossier, V>(
  genre: G,
  plier: (dossier: Dossier<G>) => V,
): (donnees: Collections) => readonly V[] {
  const plierUn = memoriserParDocument(
    (
      base: Documents[G],
      modifs: readonly Modif<G>[] | undefined = AUCUN,
      etapes: readonly Etape<G>[] | undefined = AUCUN,
    ) => plier({ base, modifs, etapes }),
  );
  return memoriserListes((donnees) => {
    const { bases, modifs, etapes } = listesDe(genre, donnees);
    return bases.map((base) => plierUn(base, modifs.get(base._id as never), etapes.get(base._id as never)));
  });
}

/** The order that holds what a booking comes to, once it has one. */
export function commandeDossier<G extends GenreDossier>(
  genre: G,
  { base, etapes }: Dossier<G>,
): string | undefined {
  for (const nom of GENRES[genre].ventes) {
    const commandeId = etapes.find(({ etape }) => etape === nom)?.commandeId;
    if (commandeId) return commandeId;
  }
  return "commandeId" in base ? base.commandeId : undefined;
}

/** The id of the order that a booking opens: devices out of touch open the same one. */
export const idCommandeDossier = (id: IdDossier): IdDe<"commande"> => `commande:${cleId(id)}`;

/** The booking that an order belongs to. */
export function dossierDeCommande(donnees: Collections, commandeId: string): IdDossier | undefined {
  const { rdvs, rdvEtapes, evenementEtapes, sejourEtapes, travailEtapes } = donnees;
  return (indexer(rdvEtapes, "commandeId").get(commandeId)?.[0]?.rdvId ??
    indexer(rdvs, "commandeId").get(commandeId)?.[0]?._id ??
    indexer(evenementEtapes, "commandeId").get(commandeId)?.[0]?.evenementId ??
    indexer(sejourEtapes, "commandeId").get(commandeId)?.[0]?.sejourId ??
    indexer(travailEtapes, "commandeId").get(commandeId)?.[0]?.travailId) as IdDossier | undefined;
}
