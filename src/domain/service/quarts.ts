import type { FinQuart, Quart } from "@/core/data/documents/atelier";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { comparerFrancais, parCreation } from "@/core/data/documents/ordres";
import type { Etat, Ligne } from "@/core/data/documents/ventes";
import { indexer, indexerParId, sommeDe } from "@/core/data/listes";
import { minutesEntre, plusTardif } from "@/core/settings/fuseaux";
import { partEgale } from "@/core/settings/nombres";
import { comparerTextes } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { cleBon } from "./bonsParStation";

/** End of the period of a shift that goes on. */
const FIN_OUVERTE = "9999-12-31T23:59:59.999Z";
/** A send that took longer is late. */
export const RETARD_PREPARATION_MINUTES = 20;
/** A cadence over less time says nothing. */
const MINUTES_MIN_CADENCE = 15;

export interface IndexLignes {
  parId: ReadonlyMap<string, Ligne>;
  sousLignes: ReadonlyMap<string, readonly Ligne[]>;
}

const indexLignes = (lignes: Collections["lignes"]): IndexLignes => ({
  parId: indexerParId(lignes),
  sousLignes: indexer(lignes, "parentId"),
});

/** Each component of a composed menu is worth an equal share of its price. */
function montantLignePreparee(ligne: Ligne, { parId, sousLignes }: IndexLignes): number {
  if (!ligne.parentId) return montantLigne(ligne);
  const menu = parId.get(ligne.parentId);
  if (!menu?.formule) return 0;
  const servies = sousLignes.get(menu._id) ?? [ligne];
  return partEgale(montantLigne(menu), servies.length, servies.indexOf(ligne));
}

export interface StatistiquesPreparation {
  articles: number;
  /** Sends: the lines of one order sent together. */
  bons: number;
  montant: number;
  /** From the send to its last line ready. */
  minutesMoyennes: number;
  retards: number;
  top: { nom: string; qte: number; montant: number }[];
}

export interface PeriodePreparation {
  debut: string;
  fin: string;
  parId?: IdPersonne;
  station?: string;
}

/** A period then reads its own hours alone, not the states of a whole month. */
const heurePrete = ({ statut, creeLe }: Etat) => (statut === "prete" ? heureDe(creeLe) : undefined);
const heureDe = (instant: string) => instant.slice(0, 13);

interface LignePrete {
  etat: Etat;
  ligne: Ligne;
}

/** Lines marked ready in a period, with the state that says so. */
function lignesPretes({ lignes, etats }: Collections, periode: PeriodePreparation): LignePrete[] {
  const { debut, fin, parId, station } = periode;
  const toutes = indexerParId(lignes);
  const pretes: LignePrete[] = [];
  for (const [heure, marques] of indexer(etats, heurePrete)) {
    if (heure < heureDe(debut) || heure > heureDe(fin)) continue;
    for (const etat of marques) {
      if (etat.creeLe < debut || etat.creeLe >= fin || (parId !== undefined && etat.parId !== parId))
        continue;
      const ligne = toutes.get(etat.ligneId);
      if (ligne && (station === undefined || ligne.station === station)) pretes.push({ etat, ligne });
    }
  }
  return pretes;
}

export const statistiquesPreparation = (
  donnees: Collections,
  periode: PeriodePreparation,
): StatistiquesPreparation => resumer(lignesPretes(donnees, periode), indexLignes(donnees.lignes));

function resumer(pretes: readonly LignePrete[], index: IndexLignes): StatistiquesPreparation {
  const envois = new Map<string, { envoi: string; prete: string }>();
  const parNom = new Map<string, { nom: string; qte: number; montant: number }>();
  for (const { etat, ligne } of pretes) {
    const { nom, qte, creeLe } = ligne;
    const article = parNom.get(nom) ?? { nom, qte: 0, montant: 0 };
    article.qte += qte;
    article.montant += montantLignePreparee(ligne, index);
    parNom.set(nom, article);
    const cle = cleBon(ligne);
    const prete = plusTardif(envois.get(cle)?.prete, etat.creeLe);
    envois.set(cle, { envoi: creeLe, prete });
  }
  const top = [...parNom.values()].sort(
    (a, b) => b.qte - a.qte || b.montant - a.montant || comparerFrancais(a.nom, b.nom),
  );
  const durees = [...envois.values()].map(({ envoi, prete }) => minutesEntre(envoi, prete));
  return {
    articles: sommeDe(top, ({ qte }) => qte),
    bons: durees.length,
    montant: sommeDe(top, ({ montant }) => montant),
    minutesMoyennes: durees.length ? Math.round(sommeDe(durees, (duree) => duree) / durees.length) : 0,
    retards: durees.filter((duree) => duree > RETARD_PREPARATION_MINUTES).length,
    top,
  };
}

const finDuQuart = ({ finsQuarts }: Collections, quartId: string): FinQuart | undefined =>
  indexer(finsQuarts, "quartId").get(quartId)?.[0];

/** Shifts that go on, at one station when it is given. */
export const quartsOuverts = (donnees: Collections, station?: string): Quart[] =>
  donnees.quarts.filter(
    (quart) => !finDuQuart(donnees, quart._id) && (station === undefined || quart.station === station),
  );

export const quartOuvert = (donnees: Collections, personneId: string, station: string): Quart | undefined =>
  quartsOuverts(donnees, station).findLast(({ parId }) => parId === personneId);

/** Figures that a shift keeps once it is closed, whatever arrives later. */
export const bilanFigeQuart = ({
  articles,
  bons,
  montant,
  minutesMoyennes,
  retards,
}: Omit<StatistiquesPreparation, "top">): Omit<StatistiquesPreparation, "top"> => ({
  articles,
  bons,
  montant,
  minutesMoyennes,
  retards,
});

export interface BilanQuart extends StatistiquesPreparation {
  quart: Quart;
  fin?: FinQuart;
  jusqua: string;
  dureeMinutes: number;
  /** Articles per hour. */
  cadence: number;
}

const cadenceDe = (articles: number, minutes: number): number =>
  minutes >= MINUTES_MIN_CADENCE ? Math.round((articles * 60) / minutes) : 0;

export function bilanQuart(donnees: Collections, quart: Quart, maintenant: string): BilanQuart {
  const fin = finDuQuart(donnees, quart._id);
  const jusqua = fin?.creeLe ?? maintenant;
  const statistiques = {
    ...statistiquesPreparation(donnees, {
      debut: quart.creeLe,
      fin: fin?.creeLe ?? FIN_OUVERTE,
      parId: quart.parId,
      station: quart.station,
    }),
    ...fin?.bilan,
  };
  const dureeMinutes = Math.round(minutesEntre(quart.creeLe, jusqua));
  return {
    ...statistiques,
    quart,
    ...(fin && { fin }),
    jusqua,
    dureeMinutes,
    cadence: cadenceDe(statistiques.articles, dureeMinutes),
  };
}

/** Shifts begun in [debut, fin[, and on request every shift that goes on: these first, then the newest. */
function quartsPeriode(donnees: Collections, debut: string, fin: string, avecOuverts = false): Quart[] {
  const ouvert = ({ _id }: Quart) => !finDuQuart(donnees, _id);
  return donnees.quarts
    .filter((quart) => (quart.creeLe >= debut && quart.creeLe < fin) || (avecOuverts && ouvert(quart)))
    .sort((a, b) => Number(ouvert(b)) - Number(ouvert(a)) || parCreation(b, a));
}

export interface StatistiquesStation extends StatistiquesPreparation {
  parId: IdPersonne;
  station: string;
  services: BilanQuart[];
  minutesService: number;
  cadence: number;
}

interface Tranche {
  debut: string;
  fin: string;
  maintenant: string;
  avecOuverts?: boolean;
}

/** What each person prepared at each station, with or without having taken a shift. */
export function statistiquesStations(
  donnees: Collections,
  { debut, fin, maintenant, avecOuverts = false }: Tranche,
): StatistiquesStation[] {
  const stations = new Map<string, { parId: IdPersonne; station: string; services: BilanQuart[] }>();
  const stationDe = (parId: IdPersonne, station: string) => {
    const cle = JSON.stringify([parId, station]);
    const sienne = stations.get(cle) ?? { parId, station, services: [] };
    stations.set(cle, sienne);
    return sienne;
  };
  for (const quart of quartsPeriode(donnees, debut, fin, avecOuverts))
    stationDe(quart.parId ?? "", quart.station).services.push(bilanQuart(donnees, quart, maintenant));
  for (const { etat, ligne } of lignesPretes(donnees, { debut, fin }))
    stationDe(etat.parId ?? "", ligne.station);

  return [...stations.values()]
    .map(({ parId, station, services }) => {
      // A shift begun before the period and still open brings what it prepared then.
      const depuis = [debut, ...services.map(({ quart }) => quart.creeLe)].sort()[0] ?? debut;
      const statistiques = statistiquesPreparation(donnees, { debut: depuis, fin, parId, station });
      const minutesService = sommeDe(services, ({ dureeMinutes }) => dureeMinutes);
      const cadence = cadenceDe(statistiques.articles, minutesService);
      return { ...statistiques, parId, station, services, minutesService, cadence };
    })
    .sort(
      (a, b) =>
        comparerTextes(a.station, b.station) || b.articles - a.articles || comparerTextes(a.parId, b.parId),
    );
}

/** Minutes from a send to its last article ready, over all the sends of some rows. */
export function tempsMoyenBons(
  stations: readonly Pick<StatistiquesPreparation, "bons" | "minutesMoyennes">[],
): number {
  const bons = sommeDe(stations, (station) => station.bons);
  return bons ? Math.round(sommeDe(stations, (station) => station.minutesMoyennes * station.bons) / bons) : 0;
}
