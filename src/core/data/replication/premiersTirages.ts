import { maintenantServeur } from "@/core/device/horloge";
import { type Base, baseOperations } from "../bases";
import type { FenetreConservation, Selecteur } from "../documents/gardes";
import { charger, donneesLocales } from "../magasin";
import { caissesACompter, debutComptes, debutMoisPrecedent } from "./liensConserves";
import { idsDistants, parLots } from "./rapatrier";
import { repliquer } from "./repliquer";
import { selecteurEtapesSejour, selecteursGardes, selecteursParListe } from "./selecteurReplication";

/**
 * What stays whatever the window, and what the window is computed from. The dates move with the month only: with every
 * new selector the remote's whole feed is read again.
 */
export function selecteurPremierTirage(
  maintenant: number,
  comptes: string | undefined,
): { $or: Selecteur[] } {
  const mois = debutMoisPrecedent(maintenant);
  return {
    $or: [
      ...selecteursGardes({ mois, comptes }),
      { type: "fusion" },
      selecteurEtapesSejour(Date.parse(mois)),
    ],
  };
}

export async function premierTirage(distante: Base): Promise<void> {
  const selector = selecteurPremierTirage(
    maintenantServeur(),
    debutComptes(donneesLocales.getState().parametres),
  );
  await repliquer(distante, baseOperations, { selector, batch_size: 500 });
}

/** Orders older than the window that the remote knows and that nobody closed. */
async function commandesOuvertesDistantes(distante: Base, historique: string): Promise<string[]> {
  const closes = new Set<string>();
  const ouvertes = new Set<string>();
  const selecteur = { type: { $in: ["commande", "cloture"] }, creeLe: { $lt: historique } };
  for await (const ids of idsDistants(distante, selecteur))
    for (const id of ids) {
      const commande = id.startsWith("cloture:") ? id.slice("cloture:".length) : undefined;
      if (!commande) {
        if (!closes.delete(id)) ouvertes.add(id);
      } else if (!ouvertes.delete(commande)) closes.add(commande);
    }
  return [...ouvertes];
}

/**
 * For a device that starts, or that keeps more than before: everything older than the window that goes with what it
 * keeps. Later such documents are already there when they leave the window.
 */
export async function tirerLiens(distante: Base, fenetre: FenetreConservation): Promise<void> {
  const ouvertes = await commandesOuvertesDistantes(distante, fenetre.historique);
  const dues = { type: "commande_client", heure: { $gte: fenetre.historique } };
  await tirer(distante, [...selecteursParListe(fenetre), dues]);
  await charger();
  const donnees = donneesLocales.getState();
  for (const { commandeId, heure = "" } of donnees.commandesClients)
    if (heure >= fenetre.historique) ouvertes.push(commandeId);

  const anciens = (documents: readonly { _id: string; creeLe: string }[]) =>
    documents.filter(({ creeLe }) => creeLe < fenetre.historique).map(({ _id }) => _id);
  const forfaits = donnees.lignes.filter(({ forfait }) => forfait);
  const utilises = donnees.remises.flatMap(
    ({ forfait }) => forfait?.lignes.map(({ ligneId }) => ligneId) ?? [],
  );
  const suites: [string, string[], string[]][] = [
    ["commandeId", [], ouvertes],
    ["_id", [], ouvertes],
    ["ligneId", ["annulation"], [...forfaits.map(({ _id }) => _id), ...utilises]],
    ["commandeId", ["retour"], forfaits.map(({ commandeId }) => commandeId)],
    ["rdvId", ["rdv_modif", "rdv_etape"], anciens(donnees.rdvs)],
    ["reservationId", ["reservation_modif", "reservation_etape"], anciens(donnees.reservations)],
    ["sessionId", ["paiement", "retour", "mouvement_caisse"], caissesACompter(donnees, fenetre.historique)],
    ["sejourId", ["sejour_modif", "sejour_etape"], anciens(donnees.sejours)],
  ];
  for (const [champ, types, concernes] of suites)
    for (const lot of parLots(concernes, 1_000))
      await tirer(distante, [{ ...(types.length && { type: { $in: types } }), [champ]: { $in: lot } }]);
}

async function tirer(distante: Base, alternatives: Selecteur[]): Promise<void> {
  if (!alternatives.length) return;
  await repliquer(distante, baseOperations, {
    selector: { $or: alternatives },
    checkpoint: false,
    batch_size: 500,
  });
}
