import type { LigneTravail, ModifTravail } from "@/core/data/documents/atelier";
import type { Jour, JourSaisi } from "@/core/data/documents/formes";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { ajouterMinutes, heureLocaleVersIso, jourDansFuseau } from "@/core/settings/fuseaux";
import { rangSuivant } from "@/core/settings/numeros";
import { memeNom } from "@/core/settings/textes";
import { sansNuls } from "@/domain/catalogue/gestion/regle";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import {
  type ClientSaisi,
  type LigneDevisSaisie,
  ligneIncomplete,
  lignesDevis,
} from "@/domain/documents/devisSaisi";
import { arrondi25 } from "./tarifsJeux";
import { type EtatTravail, ligneExpress, normaliserReference } from "./travaux";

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
  garantieJours: number;
  note: string;
  mesures: string;
  annee: string;
  chassis: string;
  km: number;
  carburant: string;
  rappelMotif: string;
  rappelLe: JourSaisi;
  rappelKm: number;
}

/** "Taille : 82" for each measure, one a line. */
const ecrireMesures = (mesures: Readonly<Record<string, string>> = {}): string =>
  Object.entries(mesures)
    .map(([nom, valeur]) => `${nom} : ${valeur}`)
    .join("\n");

const lireMesures = (texte: string): Record<string, string> | undefined => {
  const lues = texte.split("\n").flatMap((ligne) => {
    const [, nom, valeur] = /^\s*(.+?)\s*[:=]?\s+(\S+)\s*$/.exec(ligne) ?? [];
    return nom && valeur ? [[nom, valeur] as const] : [];
  });
  return lues.length ? Object.fromEntries(lues) : undefined;
};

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

export const refusTravail = ({
  nom,
  objet,
  probleme,
  lignes,
}: TravailSaisi): { [Nom in keyof TravailSaisi]?: string | false } => ({
  nom: !nom.trim() && traduire("Indiquez le nom du client."),
  objet: !objet.trim() && traduire("Indiquez l’objet confié."),
  probleme: !probleme.trim() && traduire("Indiquez le travail demandé."),
  lignes: lignes.some(ligneIncomplete) && traduire("la désignation et la quantité de chaque ligne"),
});

const plein = (texte: string): string | undefined => texte.trim() || undefined;

/** What is stored of the form. */
export function champsTravail(saisi: TravailSaisi, fuseau: string) {
  const { nom, connu, telephone, annee, chassis, km, carburant, rappelLe, rappelKm } = saisi;
  const vehicule = sansNuls({
    annee: plein(annee),
    chassis: plein(chassis)?.toUpperCase(),
    km: km || undefined,
    carburant: plein(carburant),
  });
  const lignes: LigneTravail[] = lignesDevis(saisi.lignes);
  return {
    client: sansNuls({
      nom: nom.trim(),
      telephone: plein(telephone),
      clientId: memeNom(connu.nom, nom) ? connu.clientId : undefined,
    }),
    objet: saisi.objet.trim(),
    reference: plein(saisi.reference)?.toUpperCase(),
    probleme: saisi.probleme.trim(),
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

export const numeroTravail = (
  travaux: readonly Pick<EtatTravail, "numero" | "lavage">[],
  lavage = false,
): string => {
  const siens = travaux.filter((travail) => !!travail.lavage === lavage).map(({ numero }) => numero);
  return `${lavage ? "L" : "OT"}-${String(rangSuivant(siens)).padStart(4, "0")}`;
};

/** Half of the other lines more, for a job wanted at once; a second press takes it away. */
export function basculerExpress(
  lignes: readonly LigneDevisSaisie[],
  cle: string,
): readonly LigneDevisSaisie[] {
  const autres = lignes.filter((ligne) => !ligneExpress(lireLigne(ligne)));
  if (autres.length < lignes.length) return autres;
  const prix = arrondi25(sommeDe(lignesDevis(lignes), montantLigne) / 2);
  return [...lignes, { cle, nom: traduire("Supplément express"), prix, qte: 1, qtePrix: 1, express: true }];
}

const lireLigne = ({ qte = 0, ...ligne }: LigneDevisSaisie): LigneTravail => ({ ...ligne, qte });

export interface PassagesReference {
  /** The latest one. */
  dernier: EtatTravail;
  nombre: number;
  /** A repair of it that is still under warranty, and until when. */
  garantie?: { numero: string; jusquau: Jour };
}

/** Earlier jobs on the vehicle or device of a plate or a number. */
export function passagesReference(
  travaux: readonly EtatTravail[],
  reference: string,
  aujourdhui: Jour,
  fuseau: string,
): PassagesReference | undefined {
  const cle = normaliserReference(reference);
  const siens = cle ? travaux.filter((travail) => normaliserReference(travail.reference ?? "") === cle) : [];
  const [dernier] = siens;
  if (!dernier) return undefined;
  const garanties = siens.flatMap(({ numero, garantieJours, retireLe }) => {
    if (!garantieJours || !retireLe) return [];
    const jusquau = jourDansFuseau(ajouterMinutes(retireLe, garantieJours * 1_440), fuseau);
    return jusquau >= aujourdhui ? [{ numero, jusquau }] : [];
  });
  return { dernier, nombre: siens.length, ...(garanties[0] && { garantie: garanties[0] }) };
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
export function rappelsAFaire(
  travaux: readonly EtatTravail[],
  rappeles: { has(travailId: string): boolean },
  maintenant: string,
): readonly EtatTravail[] {
  const limite = ajouterMinutes(maintenant, RAPPEL_JOURS * 1_440);
  const derniers = new Map<string, string>();
  for (const { reference = "", creeLe } of travaux) {
    const cle = normaliserReference(reference);
    if ((derniers.get(cle) ?? "") < creeLe) derniers.set(cle, creeLe);
  }
  return travaux
    .filter(
      ({ _id, retireLe, rappel, reference = "", creeLe }) =>
        retireLe &&
        rappel?.le &&
        rappel.le <= limite &&
        !rappeles.has(_id) &&
        (!reference || derniers.get(normaliserReference(reference)) === creeLe),
    )
    .sort((a, b) => ((a.rappel?.le ?? "") < (b.rappel?.le ?? "") ? -1 : 1));
}
