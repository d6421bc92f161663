/*
 * Turns a stored job into the flat values of its form and back, and derives the express
 * supplement, the warranty and the service reminders. A form is filled by travailSaisi, checked by
 * refusTravail, then trimmed by champsTravail, which leaves undefined what was not filled in. The
 * express functions work on the form's lines and return a list without altering the one they are
 * given. Warranty and reminders take the first job of a list as the latest, so they need lists
 * ordered newest first.
 */
import type { LigneTravail, ModifTravail } from "@/core/data/documents/atelier";
import type { Jour, JourSaisi } from "@/core/data/documents/formes";
import { indexer, memoriserListes, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { ajouterMinutes, heureLocaleVersIso, jourDansFuseau } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import { numeroPapier } from "@/core/settings/numeros";
import { comparerTextes, couper, memeNom, plein } from "@/core/settings/textes";
import { sansNuls } from "@/domain/catalogue/gestion/regle";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import {
  type ClientSaisi,
  type LigneDevisSaisie,
  ligneIncomplete,
  lignesDevis,
} from "@/domain/documents/devisSaisi";
import { arrondi25 } from "./tarifsJeux";
import {
  type EtatTravail,
  ligneExpress,
  normaliserReference,
  travauxEtat,
  travauxParReference,
} from "./travaux";

/** A job as its form holds it: an empty text or 0 is nothing. */
export interface TravailSaisi extends ClientSaisi {
  objet: string;
  reference: string;
  probleme: string;
  etat: string;
  accessoires: string;
  code: string;
  technicienId: string;
  promisLe: JourSaisi;
  emplacement: string;
  /**
   * Counted from the day the job is collected, not from the day it is created.
   */
  garantieJours: number;
  note: string;
  /**
   * One measure a line, as ecrireMesures writes them and lireMesures reads them back.
   */
  mesures: string;
  annee: string;
  chassis: string;
  km: number;
  carburant: string;
  /**
   * Kept only along with a day or a mileage; left empty, it becomes "Entretien".
   */
  rappelMotif: string;
  /**
   * A local day here, but an instant at local noon once stored.
   */
  rappelLe: JourSaisi;
  rappelKm: number;
}

/** "Taille : 82" for each measure, one a line. */
const ecrireMesures = (mesures: Readonly<Record<string, string>> = {}): string =>
  Object.entries(mesures)
    .map(([nom, valeur]) => (valeur ? `${nom} : ${valeur}` : nom))
    .join("\n");

/** Whatever way they are written: "Taille : 82", "Tour de cou 38 cm", "Manches longues". */
const MESURES = [/^([^:=]+?)\s*[:=]\s*(.+)$/, /^(\D+?)\s*(\d.*)$/, /^(.+)\s(\S+)$/];

const lireMesures = (texte: string): Record<string, string> | undefined => {
  const lues = texte.split("\n").flatMap((saisie) => {
    const ligne = saisie.trim();
    // The first form that matches wins, so their order matters: "Tour 2 : 40" must be split at its
    // colon before the digit form can cut it at the 2. When none matches, as for "Ample", the
    // whole line is the name and the value is empty.
    const [, nom = ligne, valeur = ""] = MESURES.map((forme) => forme.exec(ligne)).find(Boolean) ?? [];
    return ligne ? [[nom, valeur] as const] : [];
  });
  // A name written twice keeps its last value.
  return lues.length ? Object.fromEntries(lues) : undefined;
};

/**
 * Without a job it gives an empty form. Each line gets a fresh key from cle, and connu remembers
 * the name that goes with the client's id, which champsTravail needs to notice that another name
 * was typed.
 */
export function travailSaisi(
  travail: EtatTravail | undefined,
  cle: () => string,
  fuseau: string,
): TravailSaisi {
  const { client, vehicule, rappel, lignes = [] } = travail ?? {};
  const nom = client?.nom ?? "";
  return {
    nom,
    connu: { nom, ...(client?.clientId && { clientId: client.clientId }) },
    telephone: client?.telephone ?? "",
    lignes: lignes.map((ligne) => ({ ...ligne, cle: cle(), qtePrix: ligne.qte })),
    objet: travail?.objet ?? "",
    reference: travail?.reference ?? "",
    probleme: travail?.probleme ?? "",
    etat: travail?.etat ?? "",
    accessoires: travail?.accessoires ?? "",
    code: travail?.code ?? "",
    technicienId: travail?.technicienId ?? "",
    promisLe: travail?.promisLe ?? "",
    emplacement: travail?.emplacement ?? "",
    garantieJours: travail?.garantieJours ?? 0,
    note: travail?.note ?? "",
    mesures: ecrireMesures(travail?.mesures),
    annee: vehicule?.annee ?? "",
    chassis: vehicule?.chassis ?? "",
    km: vehicule?.km ?? 0,
    carburant: vehicule?.carburant ?? "",
    rappelMotif: rappel?.motif ?? "",
    rappelLe: rappel?.le ? jourDansFuseau(rappel.le, fuseau) : "",
    rappelKm: rappel?.km ?? 0,
  };
}

/** Its lines tell it, when nothing else does. */
const travailDemande = ({ probleme, lignes }: Pick<TravailSaisi, "probleme" | "lignes">): string =>
  probleme.trim() ||
  couper(lignes.flatMap((ligne) => (estExpress(ligne) ? [] : ligne.nom.trim() || [])).join(", "), 200);

/**
 * A text refuses the field, false lets it pass. Spaces alone count as empty, and the work asked
 * for may come from the names of the lines instead of its own field.
 */
export const refusTravail = ({
  nom,
  objet,
  probleme,
  lignes,
}: TravailSaisi): { [Nom in keyof TravailSaisi]?: string | false } => ({
  nom: !nom.trim() && traduire("Indiquez le nom du client."),
  objet: !objet.trim() && traduire("Indiquez l’objet confié."),
  probleme: !travailDemande({ probleme, lignes }) && traduire("Indiquez le travail demandé."),
  lignes: lignes.some(ligneIncomplete) && traduire("la désignation et la quantité de chaque ligne"),
});

/** What is stored of the form. */
export function champsTravail(saisi: TravailSaisi, fuseau: string) {
  const { nom, connu, telephone, annee, chassis, km, carburant, rappelLe, rappelKm } = saisi;
  // Built apart so that a vehicle with nothing filled in can be stored as undefined rather than as
  // an empty object.
  const vehicule = sansNuls({
    annee: plein(annee),
    chassis: plein(chassis)?.toUpperCase(),
    km: km || undefined,
    carburant: plein(carburant),
  });
  // Converted once, as the express flag below must be read from the very lines that are stored.
  const lignes: LigneTravail[] = lignesDevis(saisi.lignes);
  // The client's id is kept only while the name still matches the known one; otherwise the job
  // would stay tied to the former client. A reminder needs a day or a mileage, a reason alone is
  // dropped. Its day is stored at local noon, which travailSaisi turns back into the same day.
  return {
    client: sansNuls({
      nom: nom.trim(),
      telephone: plein(telephone),
      clientId: memeNom(connu.nom, nom) ? connu.clientId : undefined,
    }),
    objet: saisi.objet.trim(),
    reference: plein(saisi.reference)?.toUpperCase(),
    probleme: travailDemande(saisi),
    etat: plein(saisi.etat),
    accessoires: plein(saisi.accessoires),
    code: plein(saisi.code),
    technicienId: plein(saisi.technicienId),
    lignes,
    promisLe: saisi.promisLe || undefined,
    express: lignes.some(ligneExpress) || undefined,
    emplacement: plein(saisi.emplacement),
    garantieJours: saisi.garantieJours || undefined,
    note: plein(saisi.note),
    mesures: lireMesures(saisi.mesures),
    vehicule: Object.keys(vehicule).length ? vehicule : undefined,
    rappel:
      rappelLe || rappelKm
        ? sansNuls({
            motif: plein(saisi.rappelMotif) ?? traduire("Entretien"),
            le: rappelLe ? heureLocaleVersIso(rappelLe, "12:00", fuseau) : undefined,
            km: rappelKm || undefined,
          })
        : undefined,
  } satisfies Omit<ModifTravail, "_id" | "type" | "creeLe" | "appareil" | "travailId">;
}

/**
 * Washes and other jobs are numbered apart, each from the jobs of its own kind. The double
 * negation is needed because lavage may be undefined, which would not equal false.
 */
export const numeroTravail = (
  travaux: readonly Pick<EtatTravail, "numero" | "lavage">[],
  lavage = false,
): string =>
  numeroPapier(
    lavage ? "L" : "OT",
    travaux.filter((travail) => !!travail.lavage === lavage),
  );

/**
 * Goes through lireLigne because ligneExpress expects a stored line, whose quantity is set.
 */
const estExpress = (ligne: LigneDevisSaisie): boolean => ligneExpress(lireLigne(ligne));

/** Half as much again as the other lines. */
const prixExpress = (lignes: readonly LigneDevisSaisie[]): number =>
  arrondi25(sommeDe(lignesDevis(lignes.filter((ligne) => !estExpress(ligne))), montantLigne) / 2);

/** For a job wanted at once; a second press takes it away. */
export function basculerExpress(
  lignes: readonly LigneDevisSaisie[],
  cle: string,
): readonly LigneDevisSaisie[] {
  const autres = lignes.filter((ligne) => !estExpress(ligne));
  // A shorter list means that a supplement was there: the press removes it, and cle goes unused.
  if (autres.length < lignes.length) return autres;
  const nom = traduire("Supplément express");
  // The price comes from the other lines as they are now: a single line of 1000 gives a supplement
  // of 500. Later changes reach it through suivreExpress.
  return [...lignes, { cle, nom, prix: prixExpress(lignes), qte: 1, qtePrix: 1, express: true }];
}

/** The supplement follows what changes on the other lines, unless its price was typed. */
export function suivreExpress(
  avant: readonly LigneDevisSaisie[],
  apres: readonly LigneDevisSaisie[],
): readonly LigneDevisSaisie[] {
  const [ancien, nouveau] = [avant.find(estExpress), apres.find(estExpress)];
  const prix = prixExpress(apres);
  // The price is left alone when there is no supplement, when it has just been added or typed, or
  // when it already differed from the computed one. With 1000 and its supplement of 500, adding a
  // line of 5000 passes these tests and gives 3000.
  if (!nouveau || nouveau.prix !== ancien?.prix || nouveau.prix !== prixExpress(avant)) return apres;
  // The same list is handed back when nothing changes; otherwise only the supplement is copied,
  // found by identity.
  return prix === nouveau.prix
    ? apres
    : apres.map((ligne) => (ligne === nouveau ? { ...ligne, prix } : ligne));
}

/**
 * A quantity not filled in reads as 0; the rest is kept, as ligneExpress looks at the flag, the
 * product and the name.
 */
const lireLigne = ({ qte = 0, ...ligne }: LigneDevisSaisie): LigneTravail => ({ ...ligne, qte });

/** The latest repair that is still under warranty, and until when. */
export function garantieEnCours(
  travaux: readonly EtatTravail[],
  aujourdhui: Jour,
  fuseau: string,
): { numero: string; jusquau: Jour } | undefined {
  const garanties = travaux.flatMap(({ numero, garantieJours, retireLe }) => {
    if (!garantieJours || !retireLe) return [];
    // 1440 minutes make a day: 120 days from 10 February 2024 at 17:00 UTC end on 9 June, and that
    // last day is still covered.
    const jusquau = jourDansFuseau(ajouterMinutes(retireLe, garantieJours * 1_440), fuseau);
    return jusquau >= aujourdhui ? [{ numero, jusquau }] : [];
  });
  // The first one left is the latest only if the caller's list is newest first, as the groups of
  // travauxParReference are.
  return garanties[0];
}

/** Fills what is still empty from an earlier job on the same vehicle or device. */
export const reprendrePassage = (
  saisi: TravailSaisi,
  { client, objet, vehicule }: EtatTravail,
): Partial<TravailSaisi> => ({
  ...(!saisi.nom.trim() && {
    nom: client.nom,
    connu: { nom: client.nom, ...(client.clientId && { clientId: client.clientId }) },
    telephone: client.telephone ?? "",
  }),
  ...(!saisi.objet.trim() && { objet }),
  ...(!saisi.annee && vehicule?.annee && { annee: vehicule.annee }),
  ...(!saisi.chassis && vehicule?.chassis && { chassis: vehicule.chassis }),
});

const RAPPEL_JOURS = 7;

/** Clients whose next service is near, or past, and who haven't been told nor come since. */
export const rappelsAFaire = memoriserListes((donnees, aujourdhui: Jour): readonly EtatTravail[] => {
  // The bound is excluded and one day further, because an instant is compared with a bare day as
  // text: "2024-06-17T11:00" sorts after "2024-06-17". On 10 June the bound is 18 June, so a
  // service due on the 17th is included.
  const limite = decalerJour(aujourdhui, RAPPEL_JOURS + 1);
  const etapes = indexer(donnees.travailEtapes, "travailId");
  // Whether no later job exists for the same reference. Washes are not in those groups, so they
  // don't count as a return; a job without a reference is its own latest.
  const dernier = ({ _id, reference = "" }: EtatTravail) =>
    (travauxParReference(donnees).get(normaliserReference(reference))?.[0]?._id ?? _id) === _id;
  // There is no lower bound, so a service that is past stays listed, the oldest first, until a
  // reminder step is written or a newer job comes in.
  return travauxEtat(donnees)
    .filter(({ retireLe, rappel }) => retireLe && rappel?.le && rappel.le < limite)
    .filter(
      (travail) => dernier(travail) && !etapes.get(travail._id)?.some(({ etape }) => etape === "rappel"),
    )
    .sort((a, b) => comparerTextes(a.rappel?.le ?? "", b.rappel?.le ?? ""));
});
