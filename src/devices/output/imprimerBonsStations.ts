import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { imprimerBlocs } from "./fileImpression";
import { type BonAImprimer, type Imprimante, impressionDirecte, repartirParImprimante } from "./imprimantes";
import { imprimerTicketHtml } from "./imprimerPageHtml";
import {
  piloteWindows,
  signalerEchecImpression,
  signalerRepliNavigateur,
  ticketsEnHtml,
} from "./imprimerTicket";
import { reglagesMateriel } from "./reglagesMateriel";

type Tickets = BlocTicket[][];

/** Prints one after the other; gives those that the printer did not take, and why. */
async function imprimerALaSuite(
  imprimante: Imprimante,
  tickets: Tickets,
): Promise<{ restants: Tickets; erreur?: unknown }> {
  for (const [rang, blocs] of tickets.entries()) {
    try {
      await imprimerBlocs(imprimante, blocs);
    } catch (erreur) {
      return { restants: tickets.slice(rang), erreur };
    }
  }
  return { restants: [] };
}

/**
 * Prints each slip on the printer of its station. `repli`: the receipt printer, then the print window, stand in for a
 * station without one; else its slip is left out. `auto`: printed without anyone asking.
 */
export async function imprimerBonsStations(
  titre: string,
  bons: readonly BonAImprimer[],
  repli = true,
  auto = false,
): Promise<void> {
  const { imprimantes } = reglagesMateriel.getState();
  /** Tickets for the print window, by the Windows driver that takes them; "" for the dialog. */
  const pages = new Map<string, Tickets>();
  const ajouterPage = (pilote: string, tickets: Tickets) =>
    pages.set(pilote, [...(pages.get(pilote) ?? []), ...tickets]);

  const traiter = async ([id, groupe]: [string, BonAImprimer[]]) => {
    const imprimante = imprimantes.find((candidate) => candidate.id === id);
    const tickets = groupe.map(({ blocs }) => blocs);
    if (!imprimante) {
      if (repli) ajouterPage("", tickets);
      return;
    }
    if (!impressionDirecte(imprimante)) return ajouterPage(piloteWindows(imprimante) ?? "", tickets);
    const { restants, erreur } = await imprimerALaSuite(imprimante, tickets);
    if (!restants.length) return;
    if (auto) return signalerEchecImpression(erreur, titre, ticketsEnHtml(restants));
    signalerRepliNavigateur(erreur);
    ajouterPage("", restants);
  };
  await Promise.all([...repartirParImprimante(imprimantes, bons, repli)].map(traiter));
  for (const [pilote, tickets] of pages)
    imprimerTicketHtml(titre, ticketsEnHtml(tickets), pilote || undefined);
}
