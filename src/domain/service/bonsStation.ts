/*
 * Rebuilds the tickets that one station received and sums them up. `bonsStation` picks the
 * station's order lines since an instant, groups them by ticket key and has `bonHistorique` turn
 * each group into one record, whose status is that of its least advanced line still standing.
 * `bilanBons` takes those records and derives counts and a mean preparation time from them.
 * Nothing is stored here: status and times are worked out from the collections at each call.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ligne } from "@/core/data/documents/ventes";
import { grouper, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { minutesEntre } from "@/core/settings/fuseaux";
import { comparerTextes } from "@/core/settings/textes";
import { type EtatLigne, etatLigne, jalonsPreparation, RANG_ETATS } from "@/domain/orders/etatsLignes";
import { cleBon } from "./bonsParStation";
import { quantiteArticles } from "./envoisCaisse";

export const BONS_PAR_PAGE_HISTORIQUE = 40;

/**
 * The ranks double as indexes into `STATUTS_PAR_RANG`, so both must keep the same order. A
 * cancelled line has no rank, since it must not hold its ticket back.
 */
const rangStatutLigne: Readonly<Record<Exclude<EtatLigne, "annulee">, number>> = {
  envoyee: 0,
  ...RANG_ETATS,
};

export type StatutBonStation = "envoye" | "preparation" | "prete" | "servie" | "annulee";

/**
 * `satisfies` demands an entry for each status, while `as const` keeps each `ton` a literal type
 * for whoever reads it.
 */
export const STATUTS_BON_STATION = {
  envoye: { libelle: traduire("Nouveau"), ton: "info" },
  preparation: { libelle: traduire("En préparation"), ton: "laiton" },
  prete: { libelle: traduire("Prêt¦ticket"), ton: "succes" },
  servie: { libelle: traduire("Servi¦ticket"), ton: "neutre" },
  annulee: { libelle: traduire("Annulé¦ticket"), ton: "danger" },
} as const satisfies Record<StatutBonStation, { libelle: string; ton: string }>;

export interface BonHistorique {
  cle: string;
  commandeId: string;
  tableId: string;
  envoyeLe: string;
  /** Who sent it. */
  parId?: IdPersonne;
  lignes: (Pick<Ligne, "_id" | "nom" | "qte" | "options" | "note" | "parentId"> & { statut: EtatLigne })[];
  /** That of its least advanced line. */
  statut: StatutBonStation;
  commenceLe?: string;
  preteLe?: string;
  preparePar?: string;
  servieLe?: string;
  /** From the send to its last line ready. */
  minutesPreparation?: number;
}

const STATUTS_PAR_RANG: readonly StatutBonStation[] = ["envoye", "preparation", "prete", "servie"];

function bonHistorique(donnees: Collections, cle: string, siennes: readonly Ligne[]): BonHistorique {
  // The group must not be empty: its first line gives the ticket its order, table, sender and time
  // of sending.
  const { commandeId, tableId, creeLe: envoyeLe, parId } = siennes[0] as Ligne;
  const lignes = siennes.map(({ _id, nom, qte, options, note, parentId }) => {
    return { _id, nom, qte, options, note, parentId, statut: etatLigne(donnees, _id) };
  });
  const bon = { cle, commandeId, tableId, envoyeLe, parId, lignes };
  const rangs = lignes.flatMap(({ statut }) => (statut === "annulee" ? [] : rangStatutLigne[statut]));
  // With each line cancelled there is no rank to compare, so the ticket is cancelled and carries
  // no preparation times.
  if (!rangs.length) return { ...bon, statut: "annulee" };

  // The slowest line decides: ranks 3 and 1 give 1, hence "preparation", even though one line is
  // already served.
  const rang = Math.min(...rangs);
  const gardees = lignes.filter(({ statut }) => statut !== "annulee");
  // Cancelled lines are left out of the milestones too. The ready and served times are then kept
  // back until the lowest rank reaches that stage, so a half-ready ticket shows no `preteLe` and
  // no duration.
  const { debut, prete, servie } = jalonsPreparation(donnees, gardees);
  return {
    ...bon,
    statut: STATUTS_PAR_RANG[rang] ?? "envoye",
    commenceLe: debut?.creeLe,
    preparePar: prete?.parId,
    ...(prete &&
      rang >= rangStatutLigne.prete && {
        preteLe: prete.creeLe,
        minutesPreparation: Math.round(minutesEntre(envoyeLe, prete.creeLe)),
      }),
    ...(servie && rang >= rangStatutLigne.servie && { servieLe: servie.creeLe }),
  };
}

/** Every ticket that a station got since an instant, whatever became of it, the newest first. */
export function bonsStation(
  donnees: Collections,
  station: string,
  debut: string,
  exclure: (ligne: Ligne) => boolean = () => false,
): BonHistorique[] {
  // Instants are compared as texts, which works while they share one ISO format. A line created
  // exactly at `debut` is included.
  const recues = donnees.lignes.filter(
    (ligne) => ligne.creeLe >= debut && ligne.station === station && !ligne.formule && !exclure(ligne),
  );
  return [...grouper(recues, cleBon)]
    .map(([cle, lignes]) => bonHistorique(donnees, cle, lignes))
    .sort((a, b) => comparerTextes(b.envoyeLe, a.envoyeLe));
}

export interface BilanBons {
  bons: number;
  servis: number;
  annules: number;
  articles: number;
  /** None while no ticket is ready. */
  minutesMoyennes?: number;
}

export function bilanBons(bons: readonly BonHistorique[]): BilanBons {
  const compter = (voulu: StatutBonStation) => bons.filter(({ statut }) => statut === voulu).length;
  // `??` drops tickets without a duration but keeps a duration of 0, which counts in the mean: 10
  // and 15 minutes give 12.5, rounded to 13.
  const durees = bons.flatMap(({ minutesPreparation }) => minutesPreparation ?? []);
  // Cancelled tickets count in `bons` and `annules`, but cancelled lines add nothing to
  // `articles`.
  return {
    bons: bons.length,
    servis: compter("servie"),
    annules: compter("annulee"),
    articles: quantiteArticles(
      bons.flatMap(({ lignes }) => lignes.filter(({ statut }) => statut !== "annulee")),
    ),
    ...(durees.length && {
      minutesMoyennes: Math.round(sommeDe(durees, (duree) => duree) / durees.length),
    }),
  };
}
