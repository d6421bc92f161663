import { auteurNomFonction, libelleFonction } from "@/core/access/libellesRoles";
import { estStationStandard, nomStationPreparation } from "@/core/access/stationsPreparation";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { signalerEchec } from "@/core/device/notifications";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerBonsStations } from "@/devices/output/imprimerBonsStations";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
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

function imprimerBon(station: string, bon: Omit<ContenuBonStation, "station">, auto = false): Promise<void> {
  const blocs = ticketBonStation({ ...bon, station: libelleTicket(station) });
  return auto
    ? imprimerBonsStations(bon.table, [{ poste: station, blocs }], { auto, repli: true })
    : imprimerTicket(traduire("Bon"), blocs, { poste: station });
}

export const imprimerBonStation = (station: string, bon: BonStation, auto = false): Promise<void> => {
  const { table, serveur, creeLe: envoyeLe } = bon;
  const fonction = libelleFonction(bon);
  return imprimerBon(station, { table, serveur, fonction, envoyeLe, lignes: lignesAFaire(bon) }, auto);
};

export const reimprimerBon = (station: string, bon: BonHistorique, table: string): Promise<void> => {
  const donnees = donneesLocales.getState();
  const { nom: serveur, fonction } = auteurNomFonction(donnees, bon.parId);
  const lignes = bon.lignes
    .filter(({ statut }) => statut !== "annulee")
    .map(({ parentId = "", ...ligne }) => ({
      ...ligne,
      pour: indexerParId(donnees.lignes).get(parentId)?.nom,
    }));
  return imprimerBon(station, {
    table,
    serveur,
    fonction,
    envoyeLe: bon.envoyeLe,
    lignes,
    reimpression: true,
  });
};

const CLE_SON = "mavek_son_station";

export const sonStationActive = (): boolean => lireCle(CLE_SON) !== "non";
export const garderSonStation = (actif: boolean): void => ecrireCle(CLE_SON, actif ? "oui" : "non");
