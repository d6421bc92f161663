import { nomUtilisateur } from "@/core/access/roles";
import type { Role } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriserListes } from "@/core/data/listes";
import { type Instant, minutesDepuis } from "@/core/settings/fuseaux";
import { comparerTextes } from "@/core/settings/textes";
import { commandePrincipale, estCloturee } from "@/domain/orders/commandes";
import { emporterDeCommande } from "@/domain/orders/emporter";
import { type EtatLigne, etatLigne, jalonsPreparation, sePrepare } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { cleBon } from "./bonsParStation";
import { type DebutsService, type LigneEnCours, lignesEnCours } from "./lignesEnCours";
import { RETARD_PREPARATION_MINUTES } from "./quarts";

const ALERTE_PREPARATION_MINUTES = RETARD_PREPARATION_MINUTES / 2;
/** Somebody probably forgot to end a shift that lasts so long. */
export const ALERTE_SERVICE_HEURES = 14;

export interface LigneBonStation extends Ligne {
  statut: EtatLigne;
  /** The bottle or the menu that it goes with. */
  pour?: string;
}

/** What one station has to make of one send: lines served already are gone, cancelled ones stay. */
export interface BonStation {
  cle: string;
  table: string;
  emporter: boolean;
  /** Who sent it. */
  serveur: string;
  /** Their own job title. */
  fonction?: string;
  role: Role | "";
  /** Waiter of the bill, when somebody else sent it. */
  tableDe?: string;
  creeLe: string;
  commenceLe?: string;
  /** Id of who began it. */
  commencePar?: string;
  preteLe?: string;
  /** Its guests have paid: no open bill shows it any more. */
  reglee: boolean;
  lignes: LigneBonStation[];
}

const seFait = ({ statut }: Pick<LigneBonStation, "statut">) =>
  statut === "envoyee" || statut === "preparation";

/** A ticket with something left to make. */
const estActif = ({ lignes }: Pick<BonStation, "lignes">): boolean => lignes.some(seFait);

export const estEnPreparation = ({ lignes }: Pick<BonStation, "lignes">): boolean =>
  lignes.some(({ statut }) => statut === "preparation");

export const lignesAFaire = ({ lignes }: Pick<BonStation, "lignes">): LigneBonStation[] =>
  lignes.filter(({ statut }) => statut !== "annulee");

function construireBon(donnees: Collections, premiere: Ligne): BonStation {
  const { commandeId, creeLe, station, parId } = premiere;
  const toutes = indexerParId(donnees.lignes);
  const membre = indexerParId(donnees.utilisateurs).get(parId ?? "");
  const serveurId = indexerParId(donnees.commandes).get(commandeId)?.serveurId;
  const emporter = emporterDeCommande(donnees, commandeId);
  const lignes = (indexer(donnees.lignes, "commandeId").get(commandeId) ?? []).flatMap(
    (ligne): LigneBonStation[] => {
      if (ligne.creeLe !== creeLe || ligne.station !== station || !sePrepare(ligne)) return [];
      const statut = etatLigne(donnees, ligne._id);
      const pour = toutes.get(ligne.parentId ?? "")?.nom;
      return statut === "servie" ? [] : [{ ...ligne, statut, ...(pour && { pour }) }];
    },
  );
  const { debut, prete } = jalonsPreparation(donnees, lignes);
  return {
    cle: cleBon(premiere),
    table: libelleTableCommande(donnees, commandePrincipale(donnees, commandeId)),
    emporter: emporter !== undefined && emporter.mode !== "comptoir",
    serveur: nomUtilisateur(donnees, parId),
    fonction: membre?.fonction,
    role: membre?.role ?? "",
    ...(serveurId && serveurId !== parId && { tableDe: nomUtilisateur(donnees, serveurId) }),
    creeLe,
    commenceLe: debut?.creeLe,
    commencePar: debut?.parId,
    preteLe: prete?.creeLe,
    reglee: estCloturee(donnees, commandeId),
    lignes,
  };
}

const construireBons = memoriserListes(
  (donnees, enCours: readonly LigneEnCours[], station: string): readonly BonStation[] => {
    const premieres = new Map<string, Ligne>();
    for (const { ligne } of enCours)
      if (ligne.station === station && !premieres.has(cleBon(ligne))) premieres.set(cleBon(ligne), ligne);
    return [...premieres.values()].map((premiere) => construireBon(donnees, premiere));
  },
);

/**
 * Tickets of a station that are still to be made or to be served, the oldest send first. A ticket of which everything
 * was cancelled is gone.
 */
export const bonsEnCours = (
  donnees: Collections,
  station: string,
  debuts: DebutsService,
): readonly BonStation[] => construireBons(donnees, lignesEnCours(donnees, debuts), station);

export interface ResumeBons {
  /** Still to be made, the oldest send first. */
  actifs: BonStation[];
  nouveaux: BonStation[];
  preparation: BonStation[];
  /** Waiting for the waiter, the one that waits longest first. */
  prets: BonStation[];
  /** Age of the oldest one to be made. */
  attenteMax: number;
}

export const instantPret = ({ preteLe, creeLe }: BonStation): string => preteLe ?? creeLe;

export function resumeBons(bons: readonly BonStation[], maintenant: Instant): ResumeBons {
  const actifs = bons.filter(estActif);
  return {
    actifs,
    nouveaux: actifs.filter((bon) => !estEnPreparation(bon)),
    preparation: actifs.filter(estEnPreparation),
    prets: bons
      .filter((bon) => !estActif(bon))
      .sort((a, b) => comparerTextes(instantPret(a), instantPret(b))),
    attenteMax: Math.max(0, ...actifs.map(({ creeLe }) => minutesDepuis(creeLe, maintenant))),
  };
}

export type TonAge = "normal" | "alerte" | "danger";

export const tonAgeBon = (minutes: number): TonAge =>
  minutes >= RETARD_PREPARATION_MINUTES
    ? "danger"
    : minutes >= ALERTE_PREPARATION_MINUTES
      ? "alerte"
      : "normal";
