/*
 * Turns a conservation window into the conditions that a remote database filters its documents by.
 * `selecteurReplication` joins fixed rules, date bounds and the lists from `selecteursParListe`
 * under one `$or`, so a document that fails one alternative can still come through another. The
 * bounds are compared as text, which follows time only while they are written in the same format
 * as the documents' dates.
 */
import { JOUR_MS } from "@/core/settings/jours";
import {
  avecSuites,
  debutJourUtc,
  type FenetreConservation,
  TYPES_DEPUIS_Z,
  TYPES_TOUJOURS_GARDES,
} from "./fenetreConservation";

/** A condition in the selector language of the replication protocol. */
export type Selecteur = Record<string, unknown>;

/**
 * Asks only that the field be present, whatever its value.
 */
const existe = { $exists: true };

/** Layaways. */
export const SELECTEUR_MISES_DE_COTE: Selecteur = { type: "commande_client", echeance: existe };
/** Appointments with a deposit. */
export const SELECTEUR_RDV_AVEC_COMMANDE: Selecteur = { type: "rdv", commandeId: existe };

/**
 * Counted back from the instant given, not from today: a caller that passes 1 February gets steps
 * from about a year before that day, which keeps the selector steady.
 */
const JOURS_SEJOURS = 365;

/** Steps of the stays of the past year, which tell the orders of stays. */
export const selecteurEtapesSejour = (maintenant: number): Selecteur => ({
  type: "sejour_etape",
  depart: { $gte: debutJourUtc(maintenant - JOURS_SEJOURS * JOUR_MS) },
});

/** Alternatives that name documents one by one. */
export function selecteursParListe({ bases, balles, misesDeCote }: FenetreConservation) {
  // A window without layaways gives empty lists, and their alternatives are then left out. For
  // `balles`, the lines are limited to its products, but cancellations and returns since `depuis`
  // come for every product, as that condition names none.
  const { toutes = [], ouvertes = [], fiches = [] } = misesDeCote ?? {};
  return {
    bases: bases ? [{ _id: { $in: bases } }] : [],
    suite: [
      ...(balles?.produits.length
        ? [
            { type: "ligne", produitId: { $in: balles.produits }, creeLe: { $gte: balles.depuis } },
            { type: { $in: ["annulation", "retour"] }, creeLe: { $gte: balles.depuis } },
          ]
        : []),
      ...(toutes.length ? [{ type: "cloture", commandeId: { $in: toutes } }] : []),
      ...(ouvertes.length
        ? [
            { commandeId: { $in: ouvertes } },
            { _id: { $in: ouvertes } },
            { type: "suivi_emporter", emporterId: { $in: fiches } },
          ]
        : []),
    ] as Selecteur[],
  };
}

/** What the device asks of the operations database: the documents that `dansFenetre` keeps. */
export function selecteurReplication(fenetre: FenetreConservation): { $or: Selecteur[] } {
  // Bookings are also tested on their own `debut` or `depart`: with a window from 1 June, one made
  // in March for 10 June is missed by `creeLe` but caught by `debut`. Without `z`, its alternative
  // disappears.
  const { historique, stock, z } = fenetre;
  const { bases, suite } = selecteursParListe(fenetre);
  return {
    $or: [
      { creeLe: { $gte: historique } },
      { type: { $in: [...TYPES_TOUJOURS_GARDES] } },
      { type: "paiement", mode: "ardoise" },
      { type: "retour", mode: "avoir" },
      { type: "mouvement_caisse", nature: { $in: ["remboursement", "avance"] } },
      { type: { $in: ["ligne", "retour"] }, conso: existe, creeLe: { $gte: stock } },
      { type: "annulation", creeLe: { $gte: stock } },
      ...(z ? [{ type: { $in: [...TYPES_DEPUIS_Z] }, creeLe: { $gte: z } }] : []),
      { type: { $in: ["ligne", "annulation", "retour"] }, series: existe },
      { type: "ticket", lignes: { $elemMatch: { series: existe } } },
      SELECTEUR_MISES_DE_COTE,
      SELECTEUR_RDV_AVEC_COMMANDE,
      ...bases,
      { type: { $in: avecSuites("rdv") }, debut: { $gte: historique } },
      { type: { $in: avecSuites("reservation") }, debut: { $gte: historique } },
      { type: { $in: avecSuites("sejour") }, depart: { $gte: historique } },
      ...suite,
    ],
  };
}
