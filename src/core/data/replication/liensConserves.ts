import { debutJourUtc, JOUR_MS } from "@/core/settings/jours";
import type { Collections } from "../documents/collections";
import type { FenetreConservation } from "../documents/gardes";
import { indexer } from "../listes";
import { dansFenetre } from "./dansFenetre";

const STATUTS = ["preparation", "prete", "servie"];
const ETAPES_EMPORTER = ["prete", "depart", "remis", "annule"];

/** First day of the previous month; a day early at the turn of the month, wherever the establishment lies. */
export function debutMoisPrecedent(maintenant: number): string {
  const hier = new Date(maintenant - JOUR_MS);
  return new Date(Date.UTC(hier.getUTCFullYear(), hier.getUTCMonth() - 1, 1)).toISOString();
}

/** Instant from which the balances of the bank and Mobile Money accounts are computed, when they have a start. */
export function debutComptes(parametres: Collections["parametres"]): string | undefined {
  const soldes = Object.values(parametres[0]?.tresorerie?.soldes ?? {});
  const [premier] = soldes.flatMap((solde) => solde?.le ?? []).sort();
  return premier && debutJourUtc(Date.parse(premier) - JOUR_MS);
}

/** Orders older than the window that still wait for their payment. */
export function commandesEnSouffrance(donnees: Collections, historique: string): string[] {
  const { commandes, lignes, annulations, clotures } = donnees;
  const closes = indexer(clotures, "commandeId");
  const annulees = indexer(annulations, "ligneId");
  const parCommande = indexer(lignes, "commandeId");
  return commandes
    .filter(({ _id, creeLe }) => creeLe < historique && !closes.has(_id))
    .filter(({ _id }) => parCommande.get(_id)?.some((ligne) => !annulees.has(ligne._id)))
    .map(({ _id }) => _id);
}

/** Tills opened before the window and still open in it: the money expected in them follows from all that they took. */
export function caissesACompter({ sessions, fermetures }: Collections, historique: string): string[] {
  const fermees = new Set(
    fermetures.filter(({ creeLe }) => creeLe < historique).map(({ sessionId }) => sessionId),
  );
  return sessions.filter(({ _id, creeLe }) => creeLe < historique && !fermees.has(_id)).map(({ _id }) => _id);
}

type Lien = (donnees: Collections, fenetre: FenetreConservation) => Iterable<string>;

const idsDe = (documents: readonly { _id: string }[]): string[] => documents.map(({ _id }) => _id);

/** The lines that packages were sold on or paid, and what closed, cancelled or gave them back. */
const forfaits: Lien = ({ lignes, remises, annulations, retours }, { historique }) => {
  const vendus = lignes.filter(({ forfait }) => forfait);
  const utilises = remises.flatMap(({ forfait }) => forfait?.lignes ?? []);
  const concernees = new Set([...idsDe(vendus), ...utilises.map(({ ligneId }) => ligneId)]);
  return [
    ...concernees,
    ...vendus.filter(({ creeLe }) => creeLe < historique).map(({ commandeId }) => `cloture:${commandeId}`),
    ...idsDe(annulations.filter(({ ligneId }) => concernees.has(ligneId))),
    ...idsDe(retours.filter((retour) => retour.lignes.some(({ ligneId }) => concernees.has(ligneId)))),
  ];
};

/** The points of a discount are spent only once its order is closed. */
const cloturesRemises: Lien = ({ remises }, fenetre) =>
  remises
    .filter((remise) => remise.creeLe < fenetre.historique && dansFenetre(remise, fenetre))
    .map(({ commandeId }) => `cloture:${commandeId}`);

const caissesOuvertes: Lien = (donnees, { historique }) => {
  const caisses = new Set(caissesACompter(donnees, historique));
  const passes = [...donnees.paiements, ...donnees.retours, ...donnees.mouvementsCaisse];
  return idsDe(passes.filter(({ sessionId = "" }) => caisses.has(sessionId)));
};

interface Suite {
  _id: string;
  depart?: string;
}

/** Bookings kept, with every change and step of theirs. */
const reservations: Lien = (donnees, fenetre) => {
  const suivre = <S extends Suite>(
    premiers: readonly Suite[],
    suites: readonly S[],
    base: (suite: S) => string,
  ) => {
    const gardees = new Set<string>([
      ...idsDe(premiers.filter((premier) => dansFenetre(premier, fenetre))),
      ...suites.filter(({ depart }) => depart && fenetre.mois && depart >= fenetre.mois).map(base),
    ]);
    return [...gardees, ...idsDe(suites.filter((suite) => gardees.has(base(suite))))];
  };
  return [
    ...suivre(donnees.rdvs, [...donnees.rdvModifs, ...donnees.rdvEtapes], (s) => s.rdvId),
    ...suivre(
      donnees.reservations,
      [...donnees.reservationModifs, ...donnees.reservationEtapes],
      (s) => s.reservationId,
    ),
    ...suivre(donnees.sejours, [...donnees.sejourModifs, ...donnees.sejourEtapes], (s) => s.sejourId),
  ];
};

/** Steps of open orders, which don't name their order. */
const etapesOuvertes: Lien = ({ lignes, envoisCaisse }, { historique, misesDeCote }) => {
  const ouvertes = new Set(misesDeCote?.ouvertes);
  const attendu = ({ commandeId, creeLe }: { commandeId: string; creeLe: string }) =>
    ouvertes.has(commandeId) && creeLe < historique;
  return [
    ...idsDe(lignes.filter(attendu)).flatMap((id) => STATUTS.map((statut) => `etat:${id}:${statut}`)),
    ...(misesDeCote?.fiches ?? []).flatMap((id) =>
      ETAPES_EMPORTER.map((etape) => `suivi_emporter:${id}:${etape}`),
    ),
    ...idsDe(envoisCaisse.filter(attendu)).map((id) => `envoi_caisse_fin:${id}`),
  ];
};

/** Without it, a room made up long ago would wait for it again. */
const dernierMenage: Lien = ({ menages }) => derniersPar(menages, ({ chambreId }) => chambreId);

/** The last visit of each client. */
const dernierTicket: Lien = ({ tickets }) => derniersPar(tickets, ({ client }) => client?.id);

/** The latest document of each key. */
function derniersPar<D extends { _id: string; creeLe: string }>(
  documents: readonly D[],
  cle: (document: D) => string | undefined,
): string[] {
  const derniers = new Map<string, D>();
  for (const document of documents) {
    const sienne = cle(document);
    if (sienne && document.creeLe >= (derniers.get(sienne)?.creeLe ?? "")) derniers.set(sienne, document);
  }
  return idsDe([...derniers.values()]);
}

const LIENS: readonly Lien[] = [
  forfaits,
  cloturesRemises,
  caissesOuvertes,
  reservations,
  etapesOuvertes,
  dernierMenage,
  dernierTicket,
];

/**
 * Ids of documents older than the window that must stay all the same, because something kept can't be read without
 * them, which no rule of their own type can tell. Those that can be named unseen may be missing on the device.
 */
export const liensConserves = (donnees: Collections, fenetre: FenetreConservation): Set<string> =>
  new Set(LIENS.flatMap((lien) => [...lien(donnees, fenetre)]));
