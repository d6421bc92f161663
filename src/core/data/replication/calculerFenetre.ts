/*
 * Works out from the device's own lists how far back it keeps its history, and which older
 * documents it has to keep all the same. lireFenetre reads the lists and hands them to
 * fenetreDesDonnees, which takes a window by date and then widens it with unpaid orders,
 * deliveries to come, merged orders and the bookings of people still present. Each step builds on
 * the ones before, so their order matters.
 */
import { maintenantServeur } from "@/core/device/horloge";
import { lirePoste } from "@/core/device/poste";
import { HISTORIQUE_DEFAUT } from "@/core/settings/choixEtablissement";
import { commandesAGarder, examinerAdditions } from "@/domain/orders/commandesAGarder";
import { menerEnDouceur } from "../cadence";
import type { Collections } from "../documents/collections";
import type { FenetreConservation } from "../documents/gardes";
import type { EtapeRdv, EtapeSejour } from "../documents/reservations";
import { indexer } from "../listes";
import { lireListes } from "../magasin";
import { commandesMisesDeCote, fenetreBalles, fenetreConservation } from "./fenetreConservation";
import { debutComptes, debutMoisPrecedent, liensConserves } from "./liensConserves";

/** Retention window of this device as its databases stand; nothing when it keeps everything. */
export async function lireFenetre(jours?: number) {
  const donnees = await lireListes();
  await menerEnDouceur(examinerAdditions(donnees));
  // Without jours, the default parameter takes the number of days from the settings; a number
  // given here wins over them.
  return { donnees, fenetre: fenetreDesDonnees(donnees, maintenantServeur(), jours) };
}

/**
 * The synchronised setting comes first, then the one stored at pairing. Only a missing value falls
 * through: 0 counts as a choice.
 */
const joursConserves = ({ parametres }: Collections): number =>
  parametres[0]?.parametres?.historique ??
  lirePoste()?.etablissement.parametres?.historique ??
  HISTORIQUE_DEFAUT;

type Etape = EtapeSejour["etape"] | EtapeRdv["etape"];
/** Steps by which somebody is there, and those after which nobody is any more. */
export const ARRIVEES: ReadonlySet<string> = new Set<Etape>(["arrivee", "arrive"]);
export const DEPARTS: ReadonlySet<string> = new Set<Etape>(["depart", "annule", "absent"]);

/** Orders merged into one of the given orders, at any depth. */
function commandesFondues(fusions: Collections["fusions"], commandes: readonly string[]): string[] {
  const parCible = indexer(fusions, "dansCommandeId");
  // A Set also visits what is added during its loop, and that gives the depth: with C merged into
  // B and B into A, [A] returns [B, C]. Orders already seen are skipped, so a circle of merges
  // ends.
  const vues = new Set(commandes);
  const fondues: string[] = [];
  for (const cible of vues)
    for (const { commandeId } of parCible.get(cible) ?? [])
      if (!vues.has(commandeId)) {
        vues.add(commandeId);
        fondues.push(commandeId);
      }
  return fondues;
}

/** Bookings of whoever was received and never seen off. */
function* presents({ sejourEtapes, rdvs, rdvEtapes, clotures }: Collections): Generator<string> {
  // One departure step outweighs any arrival, whatever their order.
  const estLa = (etapes: readonly { etape: string }[]) =>
    etapes.some(({ etape }) => ARRIVEES.has(etape)) && !etapes.some(({ etape }) => DEPARTS.has(etape));
  for (const [sejourId, siennes] of indexer(sejourEtapes, "sejourId")) if (estLa(siennes)) yield sejourId;
  const closes = indexer(clotures, "commandeId");
  const visites = indexer(rdvEtapes, "rdvId");
  for (const { _id, commandeId } of rdvs) {
    const siennes = visites.get(_id) ?? [];
    // A visit is also over once its bill is closed, be it the booking's own or that of one of its
    // steps. A stay isn't: only a departure step ends it.
    const payee = [{ commandeId }, ...siennes].some((une) => une.commandeId && closes.has(une.commandeId));
    if (!payee && estLa(siennes)) yield _id;
  }
}

export function fenetreDesDonnees(
  donnees: Collections,
  maintenant: number,
  jours = joursConserves(donnees),
): FenetreConservation | undefined {
  const misesDeCote = commandesMisesDeCote(donnees.commandesClients, donnees.clotures, [
    ...donnees.rdvs,
    ...donnees.evenementEtapes,
    ...donnees.sejourEtapes,
    ...donnees.travailEtapes,
  ]);
  // dernierZ leaves out reports dated after maintenant, and is undefined when there is none.
  const fenetre = fenetreConservation({
    maintenant,
    jours,
    articles: donnees.articles,
    inventaires: donnees.inventaires,
    misesDeCote,
    balles: fenetreBalles(donnees.balles, donnees.finsBalles, donnees.produits, donnees.categories),
    dernierZ: donnees.rapportsZ
      .flatMap(({ creeLe }) => (Date.parse(creeLe) <= maintenant ? creeLe : []))
      .sort()
      .at(-1),
  });
  if (!fenetre) return undefined;
  fenetre.mois = debutMoisPrecedent(maintenant);
  fenetre.comptes = debutComptes(donnees.parametres);

  // Needs the limits of the window, so it can't come before it.
  const enSouffrance = new Set(commandesAGarder(donnees, fenetre.historique, fenetre.z));
  misesDeCote.ouvertes.push(...enSouffrance);
  for (const { _id, tableId } of donnees.commandes)
    if (enSouffrance.has(_id) && tableId.startsWith("emporter:")) {
      misesDeCote.ouvertes.push(tableId);
      misesDeCote.fiches.push(tableId);
    }
  // A delivery may be paid weeks before its day.
  for (const { _id, commandeId, creeLe, heure = "" } of donnees.commandesClients) {
    // Ordered 60 days ago for tomorrow, with a history of 30 days: too old by creation, still to
    // come by its hour. Without an hour, "" sorts before any date and nothing is held.
    const aVenir = creeLe < fenetre.historique && heure >= fenetre.historique;
    if (aVenir) {
      misesDeCote.toutes.push(commandeId);
      misesDeCote.ouvertes.push(commandeId);
    }
    if (aVenir || enSouffrance.has(commandeId)) misesDeCote.fiches.push(_id);
  }
  // Comes after all additions to ouvertes, or orders merged into a late addition would be lost.
  const fondues = commandesFondues(donnees.fusions, misesDeCote.ouvertes);
  misesDeCote.ouvertes.push(...fondues);
  misesDeCote.toutes.push(...fondues);

  const bases = new Set<string>();
  // A booking moved into the window is kept, even if its first date lies before it.
  const deplacer = (date: string | undefined, base: string) => {
    if (date && date >= fenetre.historique) bases.add(base);
  };
  for (const s of [...donnees.sejourModifs, ...donnees.sejourEtapes]) deplacer(s.depart, s.sejourId);
  for (const s of [...donnees.reservationModifs, ...donnees.reservationEtapes])
    deplacer(s.debut, s.reservationId);
  for (const s of [...donnees.rdvModifs, ...donnees.rdvEtapes]) deplacer(s.debut, s.rdvId);
  // Whoever is still there, or still owes, has a booking, however long ago it was to end.
  const dues = new Set(misesDeCote.ouvertes);
  // dues includes merged orders, so a stay whose bill went into another unpaid one is kept too.
  for (const { commandeId, sejourId } of donnees.sejourEtapes)
    if (commandeId && dues.has(commandeId)) bases.add(sejourId);
  for (const { commandeId, rdvId } of donnees.rdvEtapes)
    if (commandeId && dues.has(commandeId)) bases.add(rdvId);
  for (const id of presents(donnees)) bases.add(id);
  if (bases.size) fenetre.bases = [...bases];

  // Last, because it is given the window with mois, comptes and bases already set.
  fenetre.liens = liensConserves(donnees, fenetre);
  return fenetre;
}
