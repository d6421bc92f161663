import { auteurNomFonction, libelleFonction } from "@/core/access/libellesRoles";
import { estStationStandard, nomStationPreparation } from "@/core/access/stationsPreparation";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { signalerEchec } from "@/core/device/notifications";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { ecrireCle, garderBientot, lireCle, lireJson } from "@/core/device/stockage";
import { CLES_TRAVAIL } from "@/core/device/travail";
import { traduire } from "@/core/i18n/traduire";
import { minutesDepuis } from "@/core/settings/fuseaux";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { proposerBons } from "@/devices/output/bonsNonImprimes";
import { imprimerBonsStations } from "@/devices/output/imprimerBonsStations";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import type { BlocTicket } from "@/devices/tickets/blocTicket";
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
  try {
    await changerEtatsLignes(
      aAvancer.map(({ _id }) => _id),
      etape,
      utilisateur._id,
    );
  } catch (echec) {
    signalerEchec(echec);
    throw echec;
  }
  await relireDonnees();
}

/** Name of a station as the templates of its tickets take it. */
const libelleTicket = (station: string): string =>
  estStationStandard(station) ? station : nomStationPreparation(station, reglagesEtablissement().postes);

const blocsBon = (station: string, bon: Omit<ContenuBonStation, "station">) =>
  ticketBonStation({ ...bon, station: libelleTicket(station) });

const blocsBonStation = (station: string, bon: BonStation) => {
  const { table, serveur, creeLe: envoyeLe } = bon;
  const fonction = libelleFonction(bon);
  return blocsBon(station, { table, serveur, fonction, envoyeLe, lignes: lignesAFaire(bon) });
};

const imprimerBon = (station: string, blocs: readonly BlocTicket[]): Promise<void> =>
  imprimerTicket(traduire("Bon"), blocs, { poste: station });

export const imprimerBonStation = (station: string, bon: BonStation): Promise<void> =>
  imprimerBon(station, blocsBonStation(station, bon));

/** Sooner, a slip that another tablet has begun may not have printed yet where the paper is. */
const MINUTES_BON_TARDIF = 10;
const HEURES_BON_PERIME = 12;

/** After an hour without network, what others have been making meanwhile must not be made again. */
function aFaireEncore({ creeLe, commenceLe }: BonStation): boolean {
  const age = minutesDepuis(creeLe, maintenantServeur());
  return commenceLe ? age < MINUTES_BON_TARDIF : age < HEURES_BON_PERIME * 60;
}

/** Those that come while the station's screen is open, where this device prints them by itself. */
export function imprimerArrives(station: string, bons: readonly BonStation[]): void {
  if (!reglagesMateriel.getState().bonsAuto) return;
  for (const bon of bons.filter(aFaireEncore)) {
    const blocs = blocsBonStation(station, bon);
    void imprimerBonsStations(bon.table, [{ poste: station, blocs }], { auto: true, repli: true });
  }
}

type BonsVus = Readonly<Record<string, readonly string[]>>;

/** Notes what a station shows; gives what came since this device last showed it, nothing on one that never did. */
export function noterBonsVus(station: string, bons: readonly BonStation[]): readonly BonStation[] {
  const vus = (lireJson(lireCle(CLES_TRAVAIL.bonsVus)) ?? {}) as BonsVus;
  const connus = vus[station];
  const cles = bons.map(({ cle }) => cle);
  garderBientot(CLES_TRAVAIL.bonsVus, JSON.stringify({ ...vus, [station]: cles }));
  return connus ? bons.filter(({ cle }) => !connus.includes(cle)) : [];
}

/** Those that came while the device was off: nobody has printed them here, and some may be made by now. */
export function proposerManques(station: string, bons: readonly BonStation[]): void {
  if (!reglagesMateriel.getState().bonsAuto) return;
  for (const bon of bons.filter(aFaireEncore))
    proposerBons(bon.table, [{ poste: station, blocs: blocsBonStation(station, bon) }]);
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
  return imprimerBon(
    station,
    blocsBon(station, { table, serveur, fonction, envoyeLe, lignes, reimpression: true }),
  );
};

const CLE_SON = "mavek_son_station";

export const sonStationActive = (): boolean => lireCle(CLE_SON) !== "non";
export const garderSonStation = (actif: boolean): void => ecrireCle(CLE_SON, actif ? "oui" : "non");
