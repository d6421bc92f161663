/*
 * Works out how far back this device keeps documents, and which older ones stay all the same. The
 * lists are read from the local store, then a dated window is drawn from the settings, the clock,
 * the stock and the last report. If there is no dated window, the result is undefined and means
 * that everything is kept. Otherwise each stage feeds the next: the orders set aside, then the
 * bookings, some of which stay because of those orders, and last the links, which are worked out
 * from the window with both in it.
 */
import { menerEnDouceur } from "@/core/data/cadence";
import type { Collections } from "@/core/data/documents/collections";
import type { FenetreConservation, MisesDeCote } from "@/core/data/documents/gardes";
import type { EtapeRdv, EtapeSejour } from "@/core/data/documents/reservations";
import { indexer } from "@/core/data/listes";
import { lireListes } from "@/core/data/magasin";
import { maintenantServeur } from "@/core/device/horloge";
import { lirePoste } from "@/core/device/poste";
import { HISTORIQUE_DEFAUT } from "@/core/settings/choixEtablissement";
import { commandesAGarder, examinerAdditions } from "@/domain/orders/commandesAGarder";
import { commandesMisesDeCote, fenetreBalles, fenetreConservation } from "./fenetreConservation";
import { debutComptes, debutMoisPrecedent, liensConserves } from "./liensConserves";

/** Retention window of this device as its databases stand; nothing when it keeps everything. */
export async function lireFenetre(jours?: number) {
  const donnees = await lireListes();
  await menerEnDouceur(examinerAdditions(donnees));
  // The clock is read after both waits, so the window is dated from the moment it is calculated
  // and not from the call. An undefined jours falls back on the settings in fenetreDatee.
  return { donnees, fenetre: fenetreDesDonnees(donnees, maintenantServeur(), jours) };
}

/**
 * The first settings record wins, then what the paired device was given, then the default. Since
 * ?? passes over null and undefined alone, a history of 0 days counts as a choice and is not
 * replaced.
 */
const joursConserves = ({ parametres }: Collections): number =>
  parametres[0]?.parametres?.historique ??
  lirePoste()?.etablissement.parametres?.historique ??
  HISTORIQUE_DEFAUT;

/**
 * Typing both sets with this union makes the compiler refuse a step that neither kind of booking
 * knows, while their exported type still lets any string be looked up.
 */
type Etape = EtapeSejour["etape"] | EtapeRdv["etape"];
/** Steps by which somebody is there, and those after which nobody is any more. */
export const ARRIVEES: ReadonlySet<string> = new Set<Etape>(["arrivee", "arrive"]);
export const DEPARTS: ReadonlySet<string> = new Set<Etape>(["depart", "annule", "absent"]);

/** Orders merged into one of the given orders, at any depth. */
function commandesFondues(fusions: Collections["fusions"], commandes: readonly string[]): string[] {
  // Walking a Set also visits what is added on the way, which is how deeper merges are reached.
  // With B merged into A and C into B, the orders [A] give [B, C]. The given orders are not
  // returned, and since an order enters vues once, a circle of merges ends.
  const parCible = indexer(fusions, "dansCommandeId");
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

/**
 * The order of the steps plays no part: a single departure outweighs every arrival, even one noted
 * after it. A booking without steps counts as not there.
 */
const estLa = (etapes: readonly { etape: string }[]): boolean =>
  etapes.some(({ etape }) => ARRIVEES.has(etape)) && !etapes.some(({ etape }) => DEPARTS.has(etape));

/** Bookings of whoever was received and never seen off. */
function* presents({ sejourEtapes, rdvs, rdvEtapes, clotures }: Collections): Generator<string> {
  for (const [sejourId, siennes] of indexer(sejourEtapes, "sejourId")) if (estLa(siennes)) yield sejourId;
  const closes = indexer(clotures, "commandeId");
  const visites = indexer(rdvEtapes, "rdvId");
  for (const { _id, commandeId } of rdvs) {
    const siennes = visites.get(_id) ?? [];
    // An appointment can name an order on its own record or on any of its steps. A closure for one
    // of them is enough to treat the visit as paid and leave it out, even when no departure was
    // noted.
    const payee = [{ commandeId }, ...siennes].some((une) => une.commandeId && closes.has(une.commandeId));
    if (!payee && estLa(siennes)) yield _id;
  }
}

/** Orders of stays and events that nobody has ended: paid or not, whoever changes or ends them reads the whole bill again. */
const commandesEnCours = ({ sejourEtapes, evenementEtapes }: Collections): string[] =>
  [
    ...[...indexer(sejourEtapes, "sejourId").values()].filter(estLa),
    ...[...indexer(evenementEtapes, "evenementId").values()].filter(
      (etapes) => !etapes.some(({ etape }) => etape === "termine" || etape === "annule"),
    ),
  ].flatMap((etapes) => etapes.flatMap(({ commandeId }) => commandeId ?? []));

/** From when on this device keeps what; nothing when it keeps everything. */
export function fenetreDatee(
  donnees: Collections,
  maintenant: number,
  jours = joursConserves(donnees),
): FenetreConservation | undefined {
  const { articles, inventaires, rapportsZ, balles, finsBalles, produits, categories, parametres } = donnees;
  // Reports dated after the present moment, or with a date that can't be parsed, are passed over,
  // so a report from a clock running ahead can't move the window. The dates are sorted as text and
  // the last one is taken; without a report dernierZ is undefined.
  const datee = fenetreConservation({
    maintenant,
    jours,
    articles,
    inventaires,
    balles: fenetreBalles(balles, finsBalles, produits, categories),
    dernierZ: rapportsZ
      .flatMap(({ creeLe }) => (Date.parse(creeLe) <= maintenant ? creeLe : []))
      .sort()
      .at(-1),
  });
  // Undefined has to go through as it is: callers read it as "keep everything", not as an empty
  // window.
  if (!datee) return undefined;
  const [mois, comptes] = [debutMoisPrecedent(maintenant), debutComptes(parametres)];
  return { ...datee, mois, comptes, achats: true };
}

/** Orders older than the window that stay, and the records of those to take away or to deliver. */
function commandesGardees(donnees: Collections, { historique, z }: FenetreConservation): MisesDeCote {
  const { commandes, commandesClients, clotures, fusions } = donnees;
  const reservees = commandesMisesDeCote(commandesClients, clotures, [
    ...donnees.rdvs,
    ...donnees.evenementEtapes,
    ...donnees.sejourEtapes,
    ...donnees.travailEtapes,
  ]);
  const enSouffrance = new Set(commandesAGarder(donnees, historique, z));
  const aEmporter = commandes.flatMap(({ _id, tableId }) =>
    enSouffrance.has(_id) && tableId.startsWith("emporter:") ? tableId : [],
  );
  // A delivery may be paid weeks before its day.
  const aVenir = new Set(
    commandesClients.flatMap(({ commandeId, creeLe, heure = "" }) =>
      creeLe < historique && heure >= historique ? commandeId : [],
    ),
  );
  // Table ids of takeaway orders stand here beside order ids, and an id may come up several times.
  // That does no harm where the list is used below, as both commandesFondues and dossiersGardes
  // turn it into a Set.
  const ouvertes = [
    ...reservees.ouvertes,
    ...enSouffrance,
    ...aEmporter,
    ...aVenir,
    ...commandesEnCours(donnees),
  ];
  // Merges are followed from the complete list of open orders, so this has to come after it. What
  // was joined to a kept bill then stays with it.
  const fondues = commandesFondues(fusions, ouvertes);
  // With historique at "2027-04-01", an order created on "2027-03-10" for "2027-04-05" is in
  // aVenir, so its customer record stays. Had it been due on "2027-03-20", it would stay only if
  // enSouffrance held it.
  const fiches = commandesClients.flatMap(({ _id, commandeId }) =>
    aVenir.has(commandeId) || enSouffrance.has(commandeId) ? _id : [],
  );
  return {
    toutes: [...reservees.toutes, ...aVenir, ...fondues],
    ouvertes: [...ouvertes, ...fondues],
    fiches: [...reservees.fiches, ...aEmporter, ...fiches],
  };
}

/** Bookings moved into the window, and those of whoever is still there, or still owes, however long ago they were to end. */
function dossiersGardes(donnees: Collections, historique: string, ouvertes: readonly string[]): string[] {
  const { sejourModifs, sejourEtapes, reservationModifs, reservationEtapes, rdvModifs, rdvEtapes } = donnees;
  const dues = new Set(ouvertes);
  // One reason is enough: a date inside the window, or an order that is still open. With
  // historique at "2027-04-01", a stay whose departure was moved to "2027-04-03" is kept, and so
  // is one that ended in January if its order is in dues.
  const reste = (date = "", commandeId = "") => date >= historique || dues.has(commandeId);
  return [
    ...new Set([
      ...sejourModifs.flatMap(({ depart, sejourId }) => (reste(depart) ? sejourId : [])),
      ...sejourEtapes.flatMap(({ depart, commandeId, sejourId }) =>
        reste(depart, commandeId) ? sejourId : [],
      ),
      ...[...reservationModifs, ...reservationEtapes].flatMap(({ debut, reservationId }) =>
        reste(debut) ? reservationId : [],
      ),
      ...rdvModifs.flatMap(({ debut, rdvId }) => (reste(debut) ? rdvId : [])),
      ...rdvEtapes.flatMap(({ debut, commandeId, rdvId }) => (reste(debut, commandeId) ? rdvId : [])),
      ...presents(donnees),
    ]),
  ];
}

export function fenetreDesDonnees(
  donnees: Collections,
  maintenant: number,
  jours?: number,
): FenetreConservation | undefined {
  const datee = fenetreDatee(donnees, maintenant, jours);
  if (!datee) return undefined;
  const misesDeCote = commandesGardees(donnees, datee);
  const bases = dossiersGardes(donnees, datee.historique, misesDeCote.ouvertes);
  // When no booking is kept, length is 0 and spreading it adds nothing, so bases is absent instead
  // of being an empty list.
  const fenetre = { ...datee, misesDeCote, ...(bases.length && { bases }) };
  return { ...fenetre, liens: liensConserves(donnees, fenetre) };
}
