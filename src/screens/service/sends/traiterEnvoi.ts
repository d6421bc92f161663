/*
 * Carries out the till's decision on a waiter's send and prints the slips that preparation needs.
 * A validation sorts the articles by what is still available, writes, prints the returned lines
 * and reports what was left out; a refusal writes and is remembered on this side in case another
 * till had validated first. Both reread the local data last. The printing step is shared with the
 * acceptance of guests' orders.
 */
import { auteurNomFonction } from "@/core/access/libellesRoles";
import { stationsPreparation } from "@/core/access/stationsPreparation";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel, traduireStocke } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerFichesPreparation } from "@/devices/output/imprimerFichesPreparation";
import { stationsAvecImprimante } from "@/devices/output/reglagesMateriel";
import { bonsParStation } from "@/domain/service/bonsParStation";
import { type EnvoiEnAttente, quantiteArticles, trierArticlesEnvoi } from "@/domain/service/envoisCaisse";
import { refuserEnvoiCaisse, validerEnvoiCaisse } from "@/writers/service/envoisCaisse";
import { refusDonnes } from "../refusMemorises";

/** Slips of the stations that have a printer on this device. The others follow their screen. */
export function imprimerFiches(
  { table, parId }: Pick<EnvoiEnAttente, "table" | "parId">,
  lignes: readonly Ligne[],
): void {
  const imprimes = stationsAvecImprimante();
  const stations = stationsPreparation(reglagesEtablissement().postes);
  // Receives all station ids as well as those with a printer, so that lines can be divided among
  // stations while slips are made for the printers here.
  const bons = bonsParStation(
    lignes,
    stations.map(({ id }) => id),
    imprimes,
  );
  // No slip to print is a normal case, for instance on a device without a printer, and ends the
  // work before the author is looked up.
  if (!bons.length) return;
  const { nom: serveur, fonction } = auteurNomFonction(donneesLocales.getState(), parId);
  // Falls back to the id itself when the settings no longer hold the station, so a slip still has
  // a heading.
  const nomStation = (station: string) => stations.find(({ id }) => id === station)?.nom ?? station;
  // Started without waiting, so callers go on to their notice and reread while the slips print.
  void imprimerFichesPreparation(bons, { table, serveur, fonction, nomStation });
}

/** Sends to preparation what did not run out meanwhile. */
export async function validerEnvoi(envoi: EnvoiEnAttente, caissierId: IdPersonne): Promise<void> {
  const donnees = donneesLocales.getState();
  // Availability is judged at the moment of validation and by the server's time, since an article
  // may have run out after the waiter sent it. Both halves go to the write, so it knows what was
  // removed as well as what was kept.
  const { gardes, retires } = trierArticlesEnvoi(donnees, envoi, maintenantServeur());
  const lignes = await validerEnvoiCaisse(donnees, envoi, {
    gardes,
    retires,
    libelle: envoi.table,
    caissierId,
  });
  // The send itself supplies table and parId, so the slip names the waiter who took the order, not
  // the cashier who validated it.
  imprimerFiches(envoi, lignes);
  // Counts what was kept: if one of 4 single articles ran out, the notice says 3 sent and names
  // the missing one after "sans".
  const n = quantiteArticles(gardes);
  notifier(traduire("Commande validée"), {
    detail: joindre(
      envoi.table,
      traduirePluriel(n, "{n} article envoyé en préparation", "{n} articles envoyés en préparation"),
      retires.length > 0 && traduire("sans : {liste}", { liste: retires.join(", ") }),
    ),
  });
  await relireDonnees();
}

export async function refuserEnvoi(
  envoi: EnvoiEnAttente,
  motif: string,
  caissierId: IdPersonne,
): Promise<void> {
  // Awaited first: if the write fails, the refusal is neither remembered nor announced.
  await refuserEnvoiCaisse(donneesLocales.getState(), envoi, { motif, libelle: envoi.table, caissierId });
  // Stored before the reread, so that useRefusDementis already knows the id when fresh lists
  // arrive and can tell the cashier if the order was validated elsewhere.
  refusDonnes.ajouter(envoi._id);
  notifier(traduire("Commande refusée"), { detail: `${envoi.table} · ${traduireStocke(motif.trim())}` });
  await relireDonnees();
}
