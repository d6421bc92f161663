/*
 * Works out what games brought on one calendar day, in the time zone given. Sessions count on the
 * day they ended, money on the day its ticket was created, so the two figures may concern
 * different games.
 */
import type { Collections } from "@/core/data/documents/collections";
import { indexer, memoriserListes, sommeDe } from "@/core/data/listes";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { lignesVendues } from "@/domain/orders/lignesVendues";
import { seancesJeux } from "./jeux";
import { vendDuTemps } from "./tarifsJeux";

export interface TotauxJeux {
  /** Games that ended. */
  seances: number;
  /** Time that tickets sold, their discounts taken off. */
  montant: number;
}

const ticketsDuTemps = (donnees: Collections) => {
  const lignes = indexer(donnees.lignes, "commandeId");
  // Duplicates are left out so that no sale counts twice; one line of time in one of its orders is
  // enough to keep a ticket.
  return donnees.tickets.filter(
    ({ doublonDe, commandes }) => !doublonDe && commandes.some((id) => lignes.get(id)?.some(vendDuTemps)),
  );
};

/** What games brought on a calendar day. */
export const totauxJeuxDuJour = memoriserListes((donnees, jour: string, fuseau: string): TotauxJeux => {
  const duJour = (instant: string) => jourDansFuseau(instant, fuseau) === jour;
  return {
    seances: seancesJeux(donnees).filter(({ fin }) => fin && duJour(fin.le)).length,
    montant: sommeDe(ticketsDuTemps(donnees), (ticket) => {
      if (!ticket.brut || !duJour(ticket.creeLe)) return 0;
      const temps = sommeDe(lignesVendues(donnees, ticket).filter(vendDuTemps), montantLigne);
      // The ticket's discount is spread in proportion: 3000 of time on a ticket of 10000 gross and
      // 9000 net counts for 2700.
      return Math.round((temps * ticket.net) / ticket.brut);
    }),
  };
});
