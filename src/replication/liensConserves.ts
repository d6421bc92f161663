import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { FenetreConservation } from "@/core/data/documents/gardes";
import type { Menage } from "@/core/data/documents/reservations";
import { etapeEmporter, statutPreparation, type Ticket } from "@/core/data/documents/ventes";
import { quantitesParLigne } from "@/core/data/listes";
import { debutJourUtc, JOUR_MS } from "@/core/settings/jours";
import { soldesDeclares } from "@/domain/till/faitsArgent";
import { dansFenetre } from "./dansFenetre";

/** First day of the previous month; a day early at the turn of the month, wherever the establishment lies. */
export function debutMoisPrecedent(maintenant: number): string {
  const hier = new Date(maintenant - JOUR_MS);
  return new Date(Date.UTC(hier.getUTCFullYear(), hier.getUTCMonth() - 1, 1)).toISOString();
}

/** Instant from which the balances of the bank and Mobile Money accounts are computed, when they have a start. */
export function debutComptes(parametres: Collections["parametres"]): string | undefined {
  const tresorerie = parametres[0]?.tresorerie ?? {};
  const soldes = (["banque", "momo"] as const).flatMap((compte) => soldesDeclares(tresorerie, compte));
  const [premier] = soldes.map(({ le }) => le).sort();
  return premier && debutJourUtc(Date.parse(premier) - JOUR_MS);
}

/** Tills opened before the window and still open in it: the money expected in them follows from all that they took. */
function caissesACompter({ sessions, fermetures }: Collections, historique: string): string[] {
  const fermees = new Set(
    fermetures.filter(({ creeLe }) => creeLe < historique).map(({ sessionId }) => sessionId),
  );
  return sessions.filter(({ _id, creeLe }) => creeLe < historique && !fermees.has(_id)).map(({ _id }) => _id);
}

/** Documents of these types, of all without them, whose field names one of these ids. */
export interface Suite {
  types?: readonly string[];
  champ: string;
  concernes: readonly string[];
}

/** The latest document of a type for each of these keys. */
export interface Derniers {
  type: string;
  champ: string;
  cleDe: (document: DocumentBase) => string | undefined;
  cles: readonly string[];
}

/** Documents older than the window that stay because something kept can't be read without them. */
interface Lien {
  /** Their ids, as the device holds them; those that can be named unseen may be missing there. */
  gardes: (donnees: Collections, fenetre: FenetreConservation) => Iterable<string>;
  /** What a device that starts asks the remote for, once it holds what these go with. */
  suites?: (donnees: Collections, fenetre: FenetreConservation) => readonly Suite[];
  derniers?: (donnees: Collections) => Derniers;
}

const idsDe = (documents: readonly { _id: string }[]): string[] => documents.map(({ _id }) => _id);

/** The lines that packages were sold on or paid, and what closed, cancelled or gave them back. */
const forfaits: Lien = {
  gardes: ({ lignes, remises, annulations, retours }, { historique }) => {
    const vendus = lignes.filter(({ forfait }) => forfait);
    const utilises = remises.flatMap(({ forfait }) => forfait?.lignes ?? []);
    const concernees = new Set([...idsDe(vendus), ...utilises.map(({ ligneId }) => ligneId)]);
    return [
      ...concernees,
      ...vendus.filter(({ creeLe }) => creeLe < historique).map(({ commandeId }) => `cloture:${commandeId}`),
      ...idsDe(annulations.filter(({ ligneId }) => concernees.has(ligneId))),
      ...idsDe(retours.filter((retour) => retour.lignes.some(({ ligneId }) => concernees.has(ligneId)))),
    ];
  },
  suites: ({ lignes, remises }) => {
    const vendus = lignes.filter(({ forfait }) => forfait);
    const utilises = remises.flatMap(({ forfait }) => forfait?.lignes ?? []);
    const concernees = [...idsDe(vendus), ...utilises.map(({ ligneId }) => ligneId)];
    const commandes = vendus.map(({ commandeId }) => commandeId);
    return [
      { types: ["annulation"], champ: "ligneId", concernes: concernees },
      { types: ["retour"], champ: "commandeId", concernes: commandes },
    ];
  },
};

/** What a delivery note names and no note has loaded whole yet. */
function lignesALivrer({ livraisons }: Collections) {
  const livrees = quantitesParLigne(livraisons.flatMap(({ lignes }) => lignes));
  return livraisons.flatMap(({ commandeId, vendues }) =>
    vendues.flatMap(({ ligneId, qte }) => ((livrees.get(ligneId) ?? 0) < qte ? { commandeId, ligneId } : [])),
  );
}

/** Without what cancelled or gave them back, they would wait for a delivery again. */
const livraisons: Lien = {
  gardes: (donnees) => {
    const attendues = new Set(lignesALivrer(donnees).map(({ ligneId }) => ligneId));
    return [
      ...idsDe(donnees.annulations.filter(({ ligneId }) => attendues.has(ligneId))),
      ...idsDe(donnees.retours.filter(({ lignes }) => lignes.some(({ ligneId }) => attendues.has(ligneId)))),
    ];
  },
  suites: (donnees) => {
    const attendues = lignesALivrer(donnees);
    const uniques = (champ: "commandeId" | "ligneId") => [...new Set(attendues.map((une) => une[champ]))];
    return [
      { types: ["annulation"], champ: "ligneId", concernes: uniques("ligneId") },
      { types: ["retour"], champ: "commandeId", concernes: uniques("commandeId") },
    ];
  },
};

/** The points of a discount are spent only once its order is closed. */
const cloturesRemises: Lien = {
  gardes: ({ remises }, fenetre) =>
    remises
      .filter((remise) => remise.creeLe < fenetre.historique && dansFenetre(remise, fenetre))
      .map(({ commandeId }) => `cloture:${commandeId}`),
};

const caissesOuvertes: Lien = {
  gardes: (donnees, { historique }) => {
    const caisses = new Set(caissesACompter(donnees, historique));
    const passes = [...donnees.paiements, ...donnees.retours, ...donnees.mouvementsCaisse];
    return idsDe(passes.filter(({ sessionId = "" }) => caisses.has(sessionId)));
  },
  suites: (donnees, { historique }) => [
    {
      types: ["paiement", "retour", "mouvement_caisse"],
      champ: "sessionId",
      concernes: caissesACompter(donnees, historique),
    },
  ],
};

type SuiteReservation<C extends string> = { _id: string; depart?: string } & Readonly<Record<C, string>>;

/** Bookings kept, with every change and step of theirs. */
function reservations<C extends string>(
  champ: C,
  types: readonly string[],
  lire: (donnees: Collections) => readonly [readonly DocumentBase[], readonly SuiteReservation<C>[]],
): Lien {
  const base = (suite: SuiteReservation<C>) => suite[champ];
  return {
    gardes: (donnees, fenetre) => {
      const [premiers, suites] = lire(donnees);
      const gardees = new Set<string>([
        ...idsDe(premiers.filter((premier) => dansFenetre(premier, fenetre))),
        ...suites.filter(({ depart }) => depart && fenetre.mois && depart >= fenetre.mois).map(base),
      ]);
      return [...gardees, ...idsDe(suites.filter((suite) => gardees.has(base(suite))))];
    },
    suites: (donnees, { historique }) => {
      const [premiers] = lire(donnees);
      return [{ types, champ, concernes: idsDe(premiers.filter(({ creeLe }) => creeLe < historique)) }];
    },
  };
}

/** Steps of open orders, which don't name their order. */
const etapesOuvertes: Lien = {
  gardes: ({ lignes, envoisCaisse }, { historique, misesDeCote }) => {
    const ouvertes = new Set(misesDeCote?.ouvertes);
    const attendu = ({ commandeId, creeLe }: { commandeId: string; creeLe: string }) =>
      ouvertes.has(commandeId) && creeLe < historique;
    return [
      ...idsDe(lignes.filter(attendu)).flatMap((id) =>
        statutPreparation.valeurs.map((statut) => `etat:${id}:${statut}`),
      ),
      ...(misesDeCote?.fiches ?? []).flatMap((id) =>
        etapeEmporter.valeurs.map((etape) => `suivi_emporter:${id}:${etape}`),
      ),
      ...idsDe(envoisCaisse.filter(attendu)).map((id) => `envoi_caisse_fin:${id}`),
    ];
  },
};

/** The latest document of each key. */
export function derniersPar<D extends { _id: string; creeLe: string }>(
  documents: readonly D[],
  cle: (document: D) => string | undefined,
): ReadonlyMap<string, D> {
  const derniers = new Map<string, D>();
  for (const document of documents) {
    const sienne = cle(document);
    if (sienne && document.creeLe >= (derniers.get(sienne)?.creeLe ?? "")) derniers.set(sienne, document);
  }
  return derniers;
}

function dernierDeChaque<D extends DocumentBase>(
  type: string,
  champ: string,
  cleDe: (document: D) => string | undefined,
  lire: (donnees: Collections) => readonly [documents: readonly D[], concernes: readonly { _id: string }[]],
): Lien {
  return {
    gardes: (donnees) => idsDe([...derniersPar(lire(donnees)[0], cleDe).values()]),
    derniers: (donnees) => {
      const [documents, concernes] = lire(donnees);
      const connus = derniersPar(documents, cleDe);
      const cles = idsDe(concernes).filter((id) => !connus.has(id));
      return { type, champ, cleDe: cleDe as Derniers["cleDe"], cles };
    },
  };
}

/** Read by the purge and by the first pull alike: an old device and a new one hold the same. */
const LIENS: readonly Lien[] = [
  forfaits,
  livraisons,
  cloturesRemises,
  caissesOuvertes,
  reservations("rdvId", ["rdv_modif", "rdv_etape"], (d) => [d.rdvs, [...d.rdvModifs, ...d.rdvEtapes]]),
  reservations("reservationId", ["reservation_modif", "reservation_etape"], (d) => [
    d.reservations,
    [...d.reservationModifs, ...d.reservationEtapes],
  ]),
  reservations("sejourId", ["sejour_modif", "sejour_etape"], (d) => [
    d.sejours,
    [...d.sejourModifs, ...d.sejourEtapes],
  ]),
  etapesOuvertes,
  // Without it, a room made up long ago would wait for it again.
  dernierDeChaque<Menage>(
    "menage",
    "chambreId",
    ({ chambreId }) => chambreId,
    ({ menages, ressources }) => [menages, ressources.filter(({ genre }) => genre === "chambre")],
  ),
  // The last visit of each client.
  dernierDeChaque<Ticket>(
    "ticket",
    "client.id",
    ({ client }) => client?.id,
    ({ tickets, clients }) => [tickets, clients],
  ),
];

export const liensConserves = (donnees: Collections, fenetre: FenetreConservation): Set<string> =>
  new Set(LIENS.flatMap(({ gardes }) => [...gardes(donnees, fenetre)]));

export const suitesDesLiens = (donnees: Collections, fenetre: FenetreConservation): readonly Suite[] =>
  LIENS.flatMap(({ suites }) => suites?.(donnees, fenetre) ?? []);

export const derniersCherches = (donnees: Collections): readonly Derniers[] =>
  LIENS.flatMap(({ derniers }) => derniers?.(donnees) ?? []);
