import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { minutesEntre } from "@/core/settings/durees";
import { plusTardif } from "@/core/settings/journeeCommerciale";
import { comparerTextes } from "@/core/settings/textes";
import { type EtatLigne, etatLigne, type ListesEtats, RANG_ETATS } from "@/domain/orders/etatsLignes";
import { cleBon } from "./bonsParPoste";
import { quantiteArticles } from "./envoisCaisse";

export const BONS_PAR_PAGE_HISTORIQUE = 40;

export const rangStatutLigne: Readonly<Record<Exclude<EtatLigne, "annulee">, number>> = {
  envoyee: 0,
  ...RANG_ETATS,
};

export type StatutBon = "envoye" | "preparation" | "prete" | "servie" | "annulee";

export const statutsBonPreparation = {
  envoye: { libelle: traduire("Nouveau"), ton: "info" },
  preparation: { libelle: traduire("En préparation"), ton: "laiton" },
  prete: { libelle: traduire("Prêt¦ticket"), ton: "succes" },
  servie: { libelle: traduire("Servi¦ticket"), ton: "neutre" },
  annulee: { libelle: traduire("Annulé¦ticket"), ton: "danger" },
} as const satisfies Record<StatutBon, { libelle: string; ton: string }>;

export interface BonHistorique {
  cle: string;
  commandeId: string;
  tableId: string;
  envoyeLe: string;
  /** Who sent it. */
  parId?: string;
  lignes: (Pick<Ligne, "_id" | "nom" | "qte" | "options" | "note" | "parentId"> & { statut: EtatLigne })[];
  /** That of its least advanced line. */
  statut: StatutBon;
  commenceLe?: string;
  preteLe?: string;
  preparePar?: string;
  servieLe?: string;
  /** From the send to its last line ready. */
  minutesPreparation?: number;
}

const STATUTS_PAR_RANG: readonly StatutBon[] = ["envoye", "preparation", "prete", "servie"];

function conclureBon(bon: BonHistorique): BonHistorique {
  const rangs = bon.lignes.flatMap(({ statut }) => (statut === "annulee" ? [] : rangStatutLigne[statut]));
  const { preteLe, servieLe, ...reste } = bon;
  if (!rangs.length) return { ...reste, statut: "annulee" };
  const rang = Math.min(...rangs);
  return {
    ...reste,
    statut: STATUTS_PAR_RANG[rang] ?? "envoye",
    ...(preteLe &&
      rang >= rangStatutLigne.prete && {
        preteLe,
        minutesPreparation: Math.round(minutesEntre(bon.envoyeLe, preteLe)),
      }),
    ...(servieLe && rang >= rangStatutLigne.servie && { servieLe }),
  };
}

/** Every ticket that a station got since an instant, whatever became of it, the newest first. */
export function bonsStation(
  donnees: Pick<Collections, "lignes"> & ListesEtats,
  station: string,
  debut: string,
  exclure: (ligne: Ligne) => boolean = () => false,
): BonHistorique[] {
  const parLigne = indexer(donnees.etats, "ligneId");
  const bons = new Map<string, BonHistorique>();
  for (const ligne of donnees.lignes) {
    if (ligne.creeLe < debut || ligne.station !== station || ligne.formule || exclure(ligne)) continue;
    const { _id, nom, qte, options, note, parentId, commandeId, tableId, creeLe, parId } = ligne;
    const cle = cleBon(ligne);
    let bon = bons.get(cle);
    if (!bon) {
      bon = { cle, commandeId, tableId, envoyeLe: creeLe, parId, lignes: [], statut: "envoye" };
      bons.set(cle, bon);
    }
    const statut = etatLigne(donnees, _id);
    bon.lignes.push({ _id, nom, qte, options, note, parentId, statut });
    if (statut === "annulee") continue;
    for (const etat of parLigne.get(_id) ?? []) {
      if (etat.statut === "preparation" && !(bon.commenceLe && bon.commenceLe <= etat.creeLe))
        bon.commenceLe = etat.creeLe;
      if (etat.statut === "servie") bon.servieLe = plusTardif(bon.servieLe, etat.creeLe);
      if (etat.statut !== "prete" || (bon.preteLe && bon.preteLe > etat.creeLe)) continue;
      bon.preteLe = etat.creeLe;
      bon.preparePar = etat.parId;
    }
  }
  return [...bons.values()].map(conclureBon).sort((a, b) => comparerTextes(b.envoyeLe, a.envoyeLe));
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
  const compter = (voulu: StatutBon) => bons.filter(({ statut }) => statut === voulu).length;
  const durees = bons.flatMap(({ minutesPreparation }) => minutesPreparation ?? []);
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
