import type { Collections } from "@/core/data/documents/collections";
import type { Mois } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";

/** What an insurer owes for one purchase of a person it covers, or gets back for a return. */
export interface LigneBordereau {
  date: string;
  ticket?: string;
  assure: string;
  carte?: string;
  employeur?: string;
  base: number;
  /** Percent. 0, as the base, for a return whose purchase has left the device. */
  taux: number;
  part: number;
}

/**
 * Statement of one insurer for a month `YYYY-MM`, by calendar day in the zone. What came back is taken off its purchase,
 * or has a line of its own when that was claimed with an earlier month.
 */
export function lignesBordereauTiersPayant(
  { paiements, tickets, retours }: Collections,
  assureurId: string,
  mois: Mois,
  fuseau: string,
): LigneBordereau[] {
  const duMois = ({ creeLe }: { creeLe: string }) => jourDansFuseau(creeLe, fuseau).startsWith(mois);
  const lignes: LigneBordereau[] = [];
  const achats = new Map<string, LigneBordereau>();
  for (const paiement of paiements) {
    const { mode, clientId, tiersPayant, creeLe: date, commandeId, montant: part } = paiement;
    if (mode !== "ardoise" || clientId !== assureurId || !tiersPayant) continue;
    const { numero: ticket } = ticketDeCommande(tickets, commandeId).ticket ?? {};
    const achat = { date, ticket, ...tiersPayant, part };
    achats.set(commandeId, achat);
    if (duMois(paiement)) lignes.push(achat);
  }
  for (const retour of retours) {
    const { mode, clientId, commandeId, commandes = [commandeId], numero, montant } = retour;
    if (mode !== "avoir" || clientId !== assureurId || !duMois(retour)) continue;
    const avoir = traduire("Avoir {numero}", { numero });
    const achat = commandes.flatMap((id) => achats.get(id) ?? [])[0];
    const base = achat?.taux ? Math.round((montant * 100) / achat.taux) : 0;
    if (achat && lignes.includes(achat)) {
      achat.ticket = joindre(achat.ticket, avoir);
      achat.base -= base;
      achat.part -= montant;
    } else
      lignes.push({
        ...(achat ?? { assure: "", taux: 0 }),
        date: retour.creeLe,
        ticket: joindre(retour.ticketNumero, avoir),
        base: -base,
        part: -montant,
      });
  }
  return lignes.sort((a, b) => comparerTextes(a.date, b.date));
}
