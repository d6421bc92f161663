import type { Collections } from "@/core/data/documents/collections";
import type { Mois } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { comparerTextes } from "@/core/settings/textes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";

/** What an insurer owes for one purchase of a person it covers, or gets back for a return. */
export interface LigneBordereau {
  date: string;
  ticket?: string;
  assure: string;
  carte?: string;
  employeur?: string;
  base: number;
  /** Percent. */
  taux: number;
  part: number;
}

/** Statement of one insurer for a month `YYYY-MM`, by calendar day in the zone. */
export function lignesBordereauTiersPayant(
  { paiements, tickets, retours }: Collections,
  assureurId: string,
  mois: Mois,
  fuseau: string,
): LigneBordereau[] {
  const duMois = ({ creeLe }: { creeLe: string }) => jourDansFuseau(creeLe, fuseau).startsWith(mois);
  const lignes: LigneBordereau[] = [];
  for (const paiement of paiements) {
    const { mode, clientId, tiersPayant, creeLe: date, commandeId, montant: part } = paiement;
    if (mode !== "ardoise" || clientId !== assureurId || !tiersPayant || !duMois(paiement)) continue;
    lignes.push({ date, ticket: ticketDeCommande(tickets, commandeId).ticket?.numero, ...tiersPayant, part });
  }
  for (const retour of retours) {
    if (retour.mode !== "avoir" || retour.clientId !== assureurId || !duMois(retour)) continue;
    lignes.push({
      date: retour.creeLe,
      ticket: retour.ticketNumero,
      assure: traduire("Avoir {numero}", { numero: retour.numero }),
      base: 0,
      taux: 0,
      part: -retour.montant,
    });
  }
  return lignes.sort((a, b) => comparerTextes(a.date, b.date));
}
