import { auteurNomFonction, libelleFonction } from "@/core/access/libellesRoles";
import { estStationStandard, nomStationPreparation } from "@/core/access/stationsPreparation";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";
import { minutesDepuis } from "@/core/settings/fuseaux";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { prendreBons } from "@/devices/output/bonsImprimes";
import { proposerBons } from "@/devices/output/bonsNonImprimes";
import { imprimerBonsStations } from "@/devices/output/imprimerBonsStations";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { type ContenuBonStation, ticketBonStation } from "@/devices/tickets/ticketBonStation";
import { etatLigne, RANG_ETATS } from "@/domain/orders/etatsLignes";
import { type BonStation, lignesAFaire } from "@/domain/service/bonsEnCours";
import type { BonHistorique } from "@/domain/service/bonsStation";
import { changerEtatsLignes } from "@/writers/orders/lignes";

/** `servie` is said by the waiter, and by the station where the guests have paid and left no bill to say it on. */
export type EtapeBon = "preparation" | "prete" | "servie";

/** What another tablet did since the card was drawn counts: nothing goes back, nor is made after it was cancelled. */
export async function avancerBon({ lignes }: BonStation, etape: EtapeBon): Promise<void> {
  const { utilisateur } = sessionUtilisateur.getState();
  if (!utilisateur) return;
  const donnees = donneesLocales.getState();
  const aAvancer = lignes.filter(({ _id }) => {
    const etat = etatLigne(donnees, _id);
    return etat === "envoyee" || (etat !== "annulee" && RANG_ETATS[etat] < RANG_ETATS[etape]);
  });
  const ids = aAvancer.map(({ _id }) => _id);
  await changerEtatsLignes(ids, etape, utilisateur._id);
  await relireDonnees();
}

/** Name of a station as the templates of its tickets take it. */
const libelleTicket = (station: string): string =>
  estStationStandard(station) ? station : nomStationPreparation(station, reglagesEtablissement().postes);

const contenuBon = (station: string, bon: BonStation): ContenuBonStation => {
  const { table, serveur, creeLe: envoyeLe } = bon;
  const lignes = lignesAFaire(bon).map(({ _id, nom, qte, options, note, pour }) => ({
    _id,
    nom,
    qte,
    options,
    note,
    pour,
  }));
  return {
    station: libelleTicket(station),
    table,
    serveur,
    fonction: libelleFonction(bon),
    envoyeLe,
    lignes,
  };
};

const imprimerBon = (station: string, bon: ContenuBonStation): Promise<void> =>
  imprimerTicket(traduire("Bon"), ticketBonStation(bon), { poste: station });

export const imprimerBonStation = (station: string, bon: BonStation): Promise<void> =>
  imprimerBon(station, contenuBon(station, bon));

/** Sooner, a slip that another tablet has begun may not have printed yet where the paper is. */
const MINUTES_BON_TARDIF = 10;
const HEURES_BON_PERIME = 12;

/** After an hour without network, what others have been making meanwhile must not be made again. */
function aFaireEncore({ creeLe, commenceLe }: BonStation): boolean {
  const age = minutesDepuis(creeLe, maintenantServeur());
  return commenceLe ? age < MINUTES_BON_TARDIF : age < HEURES_BON_PERIME * 60;
}

/**
 * What this device prints by itself of the slips that a station shows: each that comes. Of those that came while the
 * device was off some may be made by now: when the screen opens, the bell offers them.
 */
export async function imprimerNouveaux(
  station: string,
  bons: readonly BonStation[],
  ouvre: boolean,
): Promise<void> {
  if (!reglagesMateriel.getState().bonsAuto) return;
  const nouveaux = await prendreBons(
    bons.map((bon) => ({ station, cle: bon.cle, bon })),
    station,
  );
  for (const { bon } of nouveaux) {
    if (!aFaireEncore(bon)) continue;
    const fiches = [{ poste: station, contenu: contenuBon(station, bon) }];
    if (ouvre) proposerBons(bon.table, fiches);
    else void imprimerBonsStations(bon.table, fiches, { auto: true, repli: true });
  }
}

export const reimprimerBon = (station: string, bon: BonHistorique, table: string): Promise<void> => {
  const donnees = donneesLocales.getState();
  const { nom: serveur, fonction } = auteurNomFonction(donnees, bon.parId);
  const lignes = bon.lignes
    .filter(({ statut }) => statut !== "annulee")
    .map(({ parentId = "", ...ligne }) => ({
      ...ligne,
      pour: indexerParId(donnees.lignes).get(parentId)?.nom,
    }));
  const { envoyeLe } = bon;
  return imprimerBon(station, {
    station: libelleTicket(station),
    table,
    serveur,
    fonction,
    envoyeLe,
    lignes,
    reimpression: true,
  });
};

const CLE_SON = "mavek_son_station";

export const sonStationActive = (): boolean => lireCle(CLE_SON) !== "non";
export const garderSonStation = (actif: boolean): void => ecrireCle(CLE_SON, actif ? "oui" : "non");
