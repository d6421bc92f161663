/*
 * Gathers the facts about one quote from several places into a single dated list. Its changes and
 * steps are looked up in the collections by the quote's id, while the ticket and the delivery
 * notes of its sale are handed in by the caller. Each becomes a fact of the same shape, and the
 * order comes from a final sort by date, not from the order of gathering.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { EtapeDevis, Livraison, Ticket } from "@/core/data/documents/ventes";
import { indexer, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import type { Devis } from "./devis";
import { texteQuantites } from "./livraisons";

/**
 * The satisfies clause makes a new step without a label and tone fail to compile. The literals
 * kept by "as const" let the tone fit FaitDevis.
 */
const ETAPES = {
  envoye: { libelle: traduire("Envoyé au client"), ton: "info" },
  accepte: { libelle: traduire("Accepté par le client"), ton: "succes" },
  refuse: { libelle: traduire("Refusé"), ton: "danger" },
  vente: { libelle: traduire("Vente ouverte"), ton: "laiton" },
} as const satisfies Record<EtapeDevis["etape"], object>;

export interface FaitDevis {
  /**
   * The sort key of the history, so each kind of fact must bring its own.
   */
  creeLe: string;
  libelle: string;
  detail: string;
  ton: "neutre" | "info" | "succes" | "danger" | "laiton";
}

interface SuiteVente {
  ticket?: Ticket;
  /** Of its sale. */
  bons: readonly Livraison[];
}

/** What happened to a quote, from the last fact to its creation. */
export function historiqueDevis(
  donnees: Collections,
  { _id, creeLe, parId }: Pick<Devis, "_id" | "creeLe" | "parId">,
  { ticket, bons }: SuiteVente,
  formater: (montant: number) => string,
): FaitDevis[] {
  // Facts made by someone in the quote's own records show the name; the sale and its notes show an
  // amount or quantities instead.
  const auteur = (id: string | undefined) => nomUtilisateur(donnees, id);
  const faits: FaitDevis[] = [
    { creeLe, libelle: traduire("Devis créé"), detail: auteur(parId), ton: "neutre" },
  ];
  // A quote that was never changed has no entry in the index, hence the empty list.
  for (const modif of indexer(donnees.modifsDevis, "proformaId").get(_id) ?? [])
    faits.push({
      creeLe: modif.creeLe,
      libelle: traduire("Devis modifié"),
      detail: auteur(modif.parId),
      ton: "neutre",
    });
  // The spread supplies both label and tone of the step.
  for (const etape of indexer(donnees.etapesDevis, "proformaId").get(_id) ?? [])
    faits.push({ creeLe: etape.creeLe, ...ETAPES[etape.etape], detail: auteur(etape.parId) });
  // Absent while the quote hasn't led to a ticket.
  if (ticket)
    faits.push({
      creeLe: ticket.creeLe,
      libelle: traduire("Vendu · ticket {numero}", { numero: ticket.numero }),
      detail: formater(ticket.net),
      ton: "succes",
    });
  for (const bon of bons)
    faits.push({
      creeLe: bon.creeLe,
      libelle: traduire("Bon de livraison {numero}", { numero: bon.numero }),
      detail: texteQuantites(bon.lignes, "qte"),
      ton: "info",
    });
  // Sorted oldest first, then reversed; the list is a fresh one, so no collection is touched.
  return trierParDate(faits).reverse();
}
