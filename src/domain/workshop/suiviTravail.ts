/*
 * Holds the rules of a job's status: its texts, its column on the board, the steps that may follow
 * and the order of urgency. The depot flag, which estDepot can tell from the sector, picks between
 * the tables for repairs and those for deposits. Labels are translated once, when the module
 * loads, so a language chosen later doesn't reach them.
 */
import { traduire } from "@/core/i18n/traduire";
import type { EtatTravail, StatutTravail } from "./travaux";

/** Sectors in which things are left to be cleaned, altered or made; elsewhere they are repaired. */
export const estDepot = (secteur: string): boolean => secteur === "services" || secteur === "mode";

/** Of its badge. */
export const TONS_STATUT_TRAVAIL = {
  recu: "neutre",
  diagnostic: "info",
  devis: "laiton",
  accepte: "info",
  refuse: "danger",
  attentePiece: "alerte",
  enCours: "info",
  essayage: "laiton",
  pret: "succes",
  retire: "neutre",
  abandonne: "danger",
} as const satisfies Record<StatutTravail, string>;

/**
 * No step leads back to "recu", so it has no button text, and the lists of next steps can't name
 * it.
 */
type Libelles = Record<Exclude<StatutTravail, "recu">, string>;

const ACTIONS: Libelles = {
  diagnostic: traduire("Diagnostic en cours"),
  devis: traduire("Devis envoyé"),
  accepte: traduire("Accord du client"),
  refuse: traduire("Refus du client"),
  attentePiece: traduire("Attente de pièce"),
  enCours: traduire("En réparation"),
  essayage: traduire("Essayage"),
  pret: traduire("Prêt"),
  retire: traduire("Retrait par le client"),
  abandonne: traduire("Abandonné"),
};

/**
 * The spread has to come first, so that the entries after it replace the repair wording.
 */
const ACTIONS_DEPOT: Libelles = {
  ...ACTIONS,
  diagnostic: traduire("Examen"),
  attentePiece: traduire("Attente de fourniture"),
  enCours: traduire("En cours"),
};

/** What the buttons say that lead a job on. */
export const libellesActionsTravail = (depot: boolean): Libelles => (depot ? ACTIONS_DEPOT : ACTIONS);

/**
 * Only states that read differently from the button leading to them, such as "Accepté" after
 * "Accord du client", and "recu", which has no button.
 */
const ETATS: Partial<Record<StatutTravail, string>> = {
  recu: traduire("Reçu¦travail"),
  accepte: traduire("Accepté"),
  refuse: traduire("Devis refusé"),
  retire: traduire("Retiré"),
};

/**
 * The cast holds because "recu", the one status without an action, is found in ETATS first;
 * without that entry the label would be undefined.
 */
export const libelleStatutTravail = (statut: StatutTravail, depot: boolean): string =>
  ETATS[statut] ?? libellesActionsTravail(depot)[statut as keyof Libelles];

export const TITRES_COLONNES_ATELIER = {
  recus: traduire("Reçus"),
  devis: traduire("Devis en attente"),
  atelier: traduire("En atelier"),
  prets: traduire("Prêts, à retirer"),
} as const;
export type ColonneAtelier = keyof typeof TITRES_COLONNES_ATELIER;

/**
 * A refused job stands beside the finished ones, as its object can be collected too. Those without
 * a column leave the board.
 */
const COLONNES: Record<StatutTravail, ColonneAtelier | undefined> = {
  recu: "recus",
  diagnostic: "recus",
  devis: "devis",
  accepte: "atelier",
  attentePiece: "atelier",
  enCours: "atelier",
  essayage: "atelier",
  pret: "prets",
  refuse: "prets",
  abandonne: undefined,
  retire: undefined,
};

export const colonneTravail = ({ statut }: Pick<EtatTravail, "statut">): ColonneAtelier | undefined =>
  COLONNES[statut];

type Suites = Record<StatutTravail, readonly (keyof Libelles)[]>;

/**
 * The order counts, as the first entry is taken for the usual step. An abandoned job can still be
 * collected, and a collected one leads nowhere. No repair leads to "essayage", but it has its own
 * steps so that every status finds a list.
 */
const SUITES: Suites = {
  recu: ["diagnostic", "devis", "accepte", "enCours", "retire"],
  diagnostic: ["devis", "accepte", "enCours", "retire"],
  devis: ["accepte", "refuse", "abandonne"],
  accepte: ["enCours", "attentePiece", "refuse"],
  attentePiece: ["enCours", "refuse"],
  enCours: ["pret", "attentePiece", "devis"],
  essayage: ["pret", "enCours"],
  pret: ["retire", "enCours", "abandonne"],
  refuse: ["retire", "devis", "abandonne"],
  abandonne: ["retire"],
  retire: [],
};

/** Where it differs: most deposits begin at once, without a quote. */
const SUITES_DEPOT: Suites = {
  ...SUITES,
  recu: ["enCours", "pret", "diagnostic", "devis", "accepte", "retire"],
  enCours: ["pret", "essayage", "attentePiece", "devis"],
};

/** What may come next, the usual one first. */
export const suitesTravail = (statut: StatutTravail, depot: boolean): readonly (keyof Libelles)[] =>
  (depot ? SUITES_DEPOT : SUITES)[statut];

type Rang = Pick<EtatTravail, "promisLe" | "creeLe">;

/** What was promised first comes first, then what came first. */
export const parUrgence = (a: Rang, b: Rang): number => {
  // A job without a promised date gets "9999", which sorts after the dated ones; such jobs then
  // follow their creation. The comparison is one of texts, so it gives the order of time only for
  // dates written year first.
  const [x, y] = [a, b].map(({ promisLe = "9999", creeLe }) => `${promisLe} ${creeLe}`) as [string, string];
  return x < y ? -1 : x > y ? 1 : 0;
};

/** Words that a sector uses for what is brought. */
export function motsDepot(secteur: string) {
  if (secteur === "auto")
    return {
      objet: traduire("Véhicule"),
      reference: traduire("Immatriculation"),
      travaux: [
        traduire("Vidange"),
        traduire("Freins"),
        traduire("Électricité¦atelier"),
        traduire("Climatisation"),
      ],
    };
  // Deposits have no reference to ask for; callers have to expect undefined here.
  if (estDepot(secteur))
    return {
      objet: traduire("Objet déposé"),
      reference: undefined,
      travaux: [traduire("Nettoyage"), traduire("Repassage"), traduire("Retouche"), traduire("Confection")],
    };
  // Any other sector gets the words for repairing devices.
  return {
    objet: traduire("Appareil¦réparation"),
    reference: traduire("IMEI ou n° de série"),
    travaux: [
      traduire("Écran cassé"),
      traduire("Batterie"),
      traduire("Ne charge plus"),
      traduire("Ne s’allume plus"),
    ],
  };
}
