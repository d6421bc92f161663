import type { Collections } from "@/core/data/documents/collections";
import { indexer, sommeChamp, sommeDe, sommeMontants, trierParDate } from "@/core/data/listes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { reprisDesVentes } from "@/domain/orders/compteAddition";
import type { ArticleVendu } from "./articlesVendus";
import type { Libelles } from "./libellesRapport";
import type { Fait } from "./lignesRapport";

export interface RetourRapport extends Fait {
  ticket: string;
  motif: string;
  par: string;
}

/** How the articles that were ordered come to what the tickets of a period sold, and that to what stayed sold. */
export interface VentesRapport {
  tickets: number;
  commande: number;
  /** With `commande`, they add up to `vendu`. */
  ecarts: readonly { libelle: string; montant: number }[];
  vendu: number;
  /** Articles that came back, whenever they were sold; neither deposits nor what was paid too much. */
  retours: readonly RetourRapport[];
  rendu: number;
  net: number;
}

/** What was ordered and that no ticket has sold yet. */
function commandeSansTicket(
  { lignes, annulations, tickets }: Collections,
  dansPeriode: (document: { creeLe: string }) => boolean,
): number {
  const vendues = new Set(tickets.flatMap(({ commandes }) => commandes));
  const annulees = indexer(annulations, "ligneId");
  return sommeDe(lignes, (ligne) =>
    vendues.has(ligne.commandeId) || !dansPeriode(ligne) || annulees.has(ligne._id) ? 0 : montantLigne(ligne),
  );
}

export function ventesRapport(
  donnees: Collections,
  dansPeriode: (document: { creeLe: string }) => boolean,
  articles: readonly ArticleVendu[],
  { personne }: Pick<Libelles, "personne">,
): VentesRapport {
  const tickets = donnees.tickets.filter(dansPeriode).filter(({ doublonDe }) => !doublonDe);
  const vendu = sommeChamp(tickets, "net");
  const remises = sommeDe(tickets, ({ brut, net }) => net - brut);
  const commande = sommeChamp(articles, "total");
  const ouvertes = commandeSansTicket(donnees, dansPeriode);
  const ecarts = [
    { libelle: traduire("Remises"), montant: remises },
    { libelle: traduire("Ventes encore ouvertes"), montant: -ouvertes },
    {
      libelle: traduire("Commandé ou réglé un autre jour"),
      montant: vendu - remises - commande + ouvertes,
    },
  ].filter(({ montant }) => montant);

  const repris = reprisDesVentes(donnees);
  const retours = trierParDate(donnees.retours.filter(dansPeriode)).flatMap(
    ({ _id, creeLe, ticketNumero: ticket, motif, parId }) => {
      const montant = repris.get(_id);
      return montant ? { creeLe, montant, ticket, motif: traduireStocke(motif), par: personne(parId) } : [];
    },
  );
  const rendu = sommeMontants(retours);
  return { tickets: tickets.length, commande, ecarts, vendu, retours, rendu, net: vendu - rendu };
}
