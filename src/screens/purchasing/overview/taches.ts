/*
 * Translates the purchasing summary and the urgent shortages into one flat list of tasks. Each
 * group of records is mapped to tasks that hold their own text, icon, tone and destination, so the
 * view can draw and open them without knowing where they came from. The position of a group in the
 * list sets its priority, and rights remove whole groups.
 */
import { CalendarClock, FilePen, PackageX, ReceiptText, TriangleAlert, Truck } from "lucide-react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { dateCourte, dateCourteCloture } from "@/core/settings/fuseaux";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import type { PropositionReappro } from "@/domain/purchasing/analyseStock";
import type { ApercuAchats } from "@/domain/purchasing/apercuAchats";
import type { Icone, Ton } from "@/ui/theme/classes";
import { type FenetreAchats, factureDeReception } from "../fenetres";

/**
 * One row of the list. The type of `ouvre` tells the destinations apart: a string names a tab, an
 * object describes a window, so a window must not be given as a plain string.
 */
export interface Tache {
  ton: Exclude<Ton, "neutre">;
  icone: Icone;
  texte: string;
  detail: string;
  /** A window, or a tab of the screen. */
  ouvre: FenetreAchats | string;
}

/** Invoices and deliveries that are listed: the figures count them all. */
const MONTREES = 5;
/**
 * How many articles a shortage task names before it ends with an ellipsis.
 */
const NOMS_CITES = 3;

/**
 * Sums up all shortages in one task, or none for an empty list, so the caller can spread the
 * result. Four articles give a count of 4 and three names followed by "…"; exactly three give the
 * names alone. Names follow the order of the suggestions received.
 */
function manques(urgentes: readonly PropositionReappro[]): Tache[] {
  if (!urgentes.length) return [];
  const noms = urgentes.slice(0, NOMS_CITES).map(({ analyse }) => analyse.etat.article.nom);
  return [
    {
      ton: "danger",
      icone: PackageX,
      texte: traduirePluriel(
        urgentes.length,
        "{n} article en rupture avant la prochaine livraison",
        "{n} articles en rupture avant la prochaine livraison",
      ),
      detail: noms.join(", ") + (urgentes.length > NOMS_CITES ? "…" : ""),
      ouvre: "commandes",
    },
  ];
}

interface Droits {
  /** Sees what is owed. */
  couts: boolean;
  /** Enters the invoices of suppliers. */
  facture: boolean;
}

/** What is left to do for the purchases, the most pressing first. */
export function tachesAchats(
  { retards, duJour, brouillons, aFacturer, echues }: ApercuAchats,
  urgentes: readonly PropositionReappro[],
  { couts, facture }: Droits,
): Tache[] {
  // Spreading keeps the groups in the order written here, and the records in the order of the
  // summary within each group. Late orders, today's deliveries and drafts are listed in full. A
  // missing right swaps the invoice list for an empty one before the cut, so no task comes of it.
  // Otherwise the cut keeps the first five: of seven overdue invoices, two are left out here. The
  // two invoice rights are tested separately, so a person may see overdue invoices without being
  // asked to enter new ones.
  return [
    ...retards.map(
      ({ bon: { _id, numero, fournisseur, livraison } }): Tache => ({
        ton: "danger",
        icone: TriangleAlert,
        texte: traduire("Livraison en retard : {fournisseur}", { fournisseur }),
        detail: traduire("Bon {numero} · attendu le {date}", {
          numero,
          date: livraison ? dateCourteCloture(livraison) : "",
        }),
        ouvre: { genre: "bon", bonId: _id },
      }),
    ),
    ...duJour.map(
      ({ bon: { _id, numero, fournisseur } }): Tache => ({
        ton: "info",
        icone: Truck,
        texte: traduire("Livraison attendue aujourd’hui : {fournisseur}", { fournisseur }),
        detail: traduire("Bon {numero} · à réceptionner à l’arrivée", { numero }),
        ouvre: { genre: "bon", bonId: _id },
      }),
    ),
    ...brouillons.map(
      ({ bon: { _id, numero, fournisseur, lignes } }): Tache => ({
        ton: "alerte",
        icone: FilePen,
        texte: traduire("Brouillon à envoyer : {fournisseur}", { fournisseur }),
        detail: joindre(traduire("Bon {numero}", { numero }), compterArticles(lignes.length)),
        ouvre: { genre: "bon", bonId: _id },
      }),
    ),
    ...manques(urgentes),
    ...(facture ? aFacturer : []).slice(0, MONTREES).map(
      (reception): Tache => ({
        ton: "alerte",
        icone: ReceiptText,
        texte: traduire("Facture à saisir : {fournisseur}", { fournisseur: reception.fournisseur }),
        detail: traduire("Réception du {date} · {montant}", {
          date: dateCourte(jourLocal(reception.mouvement.creeLe)),
          montant: montantDansPhrase(reception.valeur),
        }),
        ouvre: factureDeReception(reception),
      }),
    ),
    ...(couts ? echues : []).slice(0, MONTREES).map(
      ({ fournisseur, reste, retard }): Tache => ({
        ton: "danger",
        icone: CalendarClock,
        texte: traduire("Facture échue : {fournisseur}", { fournisseur }),
        detail: traduire("{montant} · échue depuis {n} j", { montant: montantDansPhrase(reste), n: retard }),
        ouvre: "factures",
      }),
    ),
  ];
}
