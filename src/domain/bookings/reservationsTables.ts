import { filtreStable } from "@/core/data/ajouts";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { cleId } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import type { EtapeReservation, Reservation } from "@/core/data/documents/reservations";
import type { Commande, Reglement } from "@/core/data/documents/ventes";
import {
  dernierChangement,
  indexer,
  indexerParId,
  memoriser,
  sommeMontants,
  trierParDate,
} from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { enMs, formaterJour, heureLocaleVersIso, type Instant } from "@/core/settings/fuseaux";
import { comparerTextes } from "@/core/settings/textes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { commandeParId, groupeCommandes, tableDeCommande } from "@/domain/orders/commandes";
import { nomTable } from "@/domain/orders/libellesCommandes";
import { creditPrepaye } from "@/domain/payments/modesPaiement";

export type ChampsReservation = Pick<
  Reservation,
  "client" | "debut" | "couverts" | "tables" | "acompte" | "note"
>;

export type StatutReservation = "prevue" | EtapeReservation["etape"];
export type SortAcompte = NonNullable<EtapeReservation["acompte"]>;

/** A reservation as its changes and steps leave it. */
export interface VueReservation extends ChampsReservation, Pick<Reservation, "_id" | "creeLe" | "parId"> {
  statut: StatutReservation;
  /** Deposit received, and what of it was given back. */
  verse: number;
  rendu: number;
  /** Where the party sits. */
  tableId?: string;
  sortAcompte?: SortAcompte;
  etapes: Partial<Record<EtapeReservation["etape"], EtapeReservation>>;
}

export const STATUTS_RESERVATION = {
  prevue: { libelle: traduire("Prévue"), ton: "laiton" },
  confirmee: { libelle: traduire("Confirmée"), ton: "info" },
  arrivee: { libelle: traduire("Arrivée¦statut"), ton: "succes" },
  absente: { libelle: traduire("Absente"), ton: "danger" },
  annulee: { libelle: traduire("Annulée¦réservation"), ton: "neutre" },
} as const satisfies Record<StatutReservation, { libelle: string; ton: string }>;

const champsReservation = ({
  client,
  debut,
  couverts,
  tables,
  acompte,
  note,
}: ChampsReservation): ChampsReservation => ({
  client,
  debut,
  couverts,
  tables,
  acompte,
  ...(note && { note }),
});

type DeReservation<D> = D & { reservationId: string };
const acomptesVerses = filtreStable(
  (r: Reglement): r is DeReservation<Reglement> => r.nature === "acompte" && !!r.reservationId,
);
const acomptesRendus = filtreStable(
  (m: MouvementCaisse): m is DeReservation<MouvementCaisse> =>
    m.nature === "remboursement" && !!m.reservationId,
);

/** Whatever the order in which devices wrote the steps. */
const FINALES = ["annulee", "absente", "arrivee", "confirmee"] as const;

interface FaitsReservations {
  reservations: Collections["reservations"];
  modifs: Collections["reservationModifs"];
  suites: Collections["reservationEtapes"];
  verses: readonly DeReservation<Reglement>[];
  rendus: readonly DeReservation<MouvementCaisse>[];
}

const plierReservations = memoriser(
  ({ reservations, modifs, suites, verses, rendus }: FaitsReservations): readonly VueReservation[] => {
    const modifsDe = indexer(modifs, "reservationId");
    const suitesDe = indexer(suites, "reservationId");
    const versesPour = indexer(verses, "reservationId");
    const rendusPour = indexer(rendus, "reservationId");
    return (
      reservations
        .map((base): VueReservation => {
          const { _id, creeLe, parId } = base;
          const etapes: VueReservation["etapes"] = Object.fromEntries(
            (suitesDe.get(_id) ?? []).map((suite) => [suite.etape, suite]),
          );
          const sortAcompte = etapes.annulee?.acompte ?? etapes.absente?.acompte;
          const tableId = etapes.arrivee?.tableId;
          return {
            ...champsReservation(dernierChangement(modifsDe.get(_id)) ?? base),
            _id,
            creeLe,
            parId,
            etapes,
            statut: FINALES.find((etape) => etapes[etape]) ?? "prevue",
            verse: sommeMontants(versesPour.get(_id) ?? []),
            rendu: sommeMontants(rendusPour.get(_id) ?? []),
            ...(tableId && { tableId }),
            ...(sortAcompte && { sortAcompte }),
          };
        })
        // One without a time stands on no day, and would stop the floor plan of every device.
        .filter(({ debut }) => !Number.isNaN(Date.parse(debut)))
        .sort((a, b) => comparerTextes(a.debut, b.debut) || parCreation(a, b))
    );
  },
);

/** Every reservation of the establishment, by the time reserved. */
export const vueReservations = (donnees: Collections): readonly VueReservation[] =>
  plierReservations({
    reservations: donnees.reservations,
    modifs: donnees.reservationModifs,
    suites: donnees.reservationEtapes,
    verses: acomptesVerses(donnees.reglements),
    rendus: acomptesRendus(donnees.mouvementsCaisse),
  });

/** The party is still to come. */
export const reservationActive = ({ statut }: Pick<VueReservation, "statut">): boolean =>
  statut === "prevue" || statut === "confirmee";

/** Why a reservation takes no change and no deposit any more: another device may have ended it meanwhile. */
export function refusReservation(donnees: Collections, id: string): string | undefined {
  const reservation = vueReservations(donnees).find(({ _id }) => _id === id);
  if (!reservation || reservationActive(reservation)) return;
  return traduire("Cette réservation a changé entre-temps : {statut}.", {
    statut: STATUTS_RESERVATION[reservation.statut].libelle.toLowerCase(),
  });
}

const jourComplet = (jour: Jour) => /^\d{4}-\d\d-\d\d$/.test(jour);
const heureComplete = (heure: string) => /^\d\d:\d\d$/.test(heure);

/** The instant of a day and a time as they are typed; nothing while one of them is incomplete. */
export const debutReservation = (jour: Jour, heure: string, fuseau: string): string | undefined =>
  jourComplet(jour) && heureComplete(heure) ? heureLocaleVersIso(jour, heure, fuseau) : undefined;

export interface SaisieReservation {
  nom: string;
  /** Cleaned. */
  telephone: string;
  jour: Jour;
  heure: string;
  couverts: number;
  acompte: number;
}

export const COUVERTS_MAXIMUM = 500;

/** What is wrong, by field. */
export function verifierReservation({ nom, telephone, jour, heure, couverts, acompte }: SaisieReservation) {
  return {
    nom: !nom.trim() && traduire("Indiquez le nom du client."),
    telephone:
      acompte > 0 &&
      !telephone.trim() &&
      traduire("Un acompte demande le téléphone du client (reçu, rappel, remboursement)."),
    jour: !jourComplet(jour) && traduire("Choisissez le jour et l’heure."),
    heure: !heureComplete(heure) && traduire("Choisissez le jour et l’heure."),
    couverts:
      !(Number.isInteger(couverts) && couverts >= 1 && couverts <= COUVERTS_MAXIMUM) &&
      traduire("Nombre de personnes : de 1 à 500."),
    acompte: !(Number.isInteger(acompte) && acompte >= 0) && traduire("Acompte invalide."),
  };
}

const MINUTE_MS = 60_000;
/** Minutes that a party is taken to keep its table. */
const DUREE_TABLE = 150;
/** Minutes after which a party is late. */
const RETARD = 30;
/** Minutes before it comes, from which its table shows it. */
const ANNONCE = 60;
/** What a party orders, it orders within that time of its arrival; it may settle it days later, with its room. */
const DUREE_PRESENCE_MS = 12 * 60 * MINUTE_MS;

/** Other parties still to come that would need one of the tables at that time. */
export const conflitsReservation = (
  reservations: readonly VueReservation[],
  tables: readonly string[],
  debut: string,
  saufId?: string,
): VueReservation[] =>
  reservations.filter(
    (autre) =>
      autre._id !== saufId &&
      reservationActive(autre) &&
      autre.tables.some((table) => tables.includes(table)) &&
      Math.abs(enMs(autre.debut) - enMs(debut)) < DUREE_TABLE * MINUTE_MS,
  );

export const reservationEnRetard = (reservation: VueReservation, maintenant: Instant): boolean =>
  reservationActive(reservation) && enMs(reservation.debut) + RETARD * MINUTE_MS < enMs(maintenant);

/** The next party that each table waits for. */
export const reservationsParTable = memoriser(
  (reservations: readonly VueReservation[], maintenant: number): ReadonlyMap<string, VueReservation> => {
    const parTable = new Map<string, VueReservation>();
    for (const reservation of reservations) {
      const attente = (enMs(reservation.debut) - maintenant) / MINUTE_MS;
      if (!reservationActive(reservation) || attente > ANNONCE || attente < -RETARD) continue;
      for (const table of reservation.tables) if (!parTable.has(table)) parTable.set(table, reservation);
    }
    return parTable;
  },
);

const arriveeDe = ({ etapes }: VueReservation): string => etapes.arrivee?.creeLe ?? "";

/** Where an order was at an instant. */
function tableA(donnees: Collections, commandeId: string, instant: string): string {
  const transferts = trierParDate(indexer(donnees.transferts, "commandeId").get(commandeId) ?? []);
  const suivant = transferts.find(({ creeLe }) => creeLe > instant);
  return suivant?.deTableId ?? tableDeCommande(donnees, commandeId);
}

/** Whether a bill of a table was settled, or left it, between two instants: others may sit there since. */
function tableQuittee(donnees: Collections, tableId: string, debut: string, fin: string): boolean {
  const entre = ({ creeLe }: { creeLe: string }) => creeLe > debut && creeLe <= fin;
  const etaitLa = ({ commandeId, creeLe }: { commandeId: string; creeLe: string }) =>
    tableA(donnees, commandeId, creeLe) === tableId;
  return (
    donnees.transferts.some((depart) => entre(depart) && depart.deTableId === tableId) ||
    donnees.clotures.some((cloture) => entre(cloture) && etaitLa(cloture)) ||
    donnees.fusions.some(
      (fusion) =>
        entre(fusion) && etaitLa(fusion) && tableA(donnees, fusion.dansCommandeId, fusion.creeLe) !== tableId,
    )
  );
}

/** The party that an order was opened for, wherever its bill went since. */
function reservationCommande(
  donnees: Collections,
  installees: readonly VueReservation[],
  { _id, creeLe }: Commande,
): VueReservation | undefined {
  // It may be served a while before somebody notes that it came.
  const limite = new Date(enMs(creeLe) + RETARD * MINUTE_MS).toISOString();
  const plusTot = new Date(enMs(creeLe) - DUREE_PRESENCE_MS).toISOString();
  const possibles = installees.filter((reservation) => {
    const { tableId = "" } = reservation;
    const arrivee = arriveeDe(reservation);
    return (
      arrivee >= plusTot &&
      arrivee <= limite &&
      tableA(donnees, _id, arrivee > creeLe ? arrivee : creeLe) === tableId &&
      !tableQuittee(donnees, tableId, arrivee, creeLe)
    );
  });
  return possibles.find((reservation) => arriveeDe(reservation) <= creeLe) ?? possibles[0];
}

/**
 * The reservation of the party that a bill is for, also after it changed tables or joined another bill: the one that left a
 * deposit, when there are several.
 */
export function reservationAddition(donnees: Collections, commandeId: string): VueReservation | undefined {
  const installees = vueReservations(donnees)
    .filter(({ statut }) => statut === "arrivee")
    .sort((a, b) => comparerTextes(arriveeDe(b), arriveeDe(a)));
  if (!installees.length) return;
  const siennes = groupeCommandes(donnees, commandeId).flatMap((id) => {
    const commande = commandeParId(donnees, id);
    return (commande && reservationCommande(donnees, installees, commande)) ?? [];
  });
  return siennes.find(({ verse, rendu }) => verse > rendu) ?? siennes[0];
}

/** Line that sells a deposit kept: no product has this id. */
export const PRODUIT_ACOMPTE_RESERVATION = "acompte:reservation";

/** The payment and the refund that can settle a deposit, each once on whichever device. */
export const idsReglementAcompte = (reservationId: string) =>
  ({
    conserve: `paiement:acompte-${cleId(reservationId)}`,
    rendu: `mouvement_caisse:${reservationId}`,
  }) as const;

/** Deposit still to collect. */
export const acompteRestant = ({ acompte, verse }: Pick<VueReservation, "acompte" | "verse">): number =>
  Math.max(0, acompte - verse);

/** What is left of a deposit to keep or to give back: a client may have spent it since. */
export function acompteARegler(donnees: Collections, reservation: VueReservation): number {
  const { _id, client, verse, rendu } = reservation;
  const conserve = indexerParId(donnees.paiements).get(idsReglementAcompte(_id).conserve)?.montant ?? 0;
  const credit = client.clientId ? creditPrepaye(comptesClients(donnees).get(client.clientId)) : 0;
  return Math.max(0, Math.min(verse - rendu - conserve, credit));
}

/** Notice that earns the money back. */
const PREAVIS_MS = 24 * 60 * MINUTE_MS;

/** The rule of the house, which the person may overrule. */
export const sortAcompteAnnulation = (
  { debut }: Pick<VueReservation, "debut">,
  etape: "absente" | "annulee",
  maintenant: Instant,
): SortAcompte =>
  etape === "annulee" && enMs(debut) - enMs(maintenant) >= PREAVIS_MS ? "rendu" : "conserve";

/** "samedi 14 juin" */
export const dateReservation = (jour: Jour): string =>
  formaterJour(jour, { weekday: "long", day: "numeric", month: "long" });

export const nomsTables = ({ tables }: Collections, ids: readonly string[], nommer = nomTable): string =>
  ids.map((id) => nommer(indexerParId(tables).get(id)?.nom ?? "?")).join(", ");
