import { messageErreur, notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { ticketEnHtml } from "@/devices/tickets/ticketEnHtml";
import { imprimerBlocs } from "./fileImpression";
import { type Imprimante, impressionDirecte } from "./imprimantes";
import { imprimerTicketHtml } from "./imprimerPageHtml";
import { imprimanteCourante } from "./reglagesMateriel";

/** Several tickets on one page, each on a sheet of its own. */
export const ticketsEnHtml = (tickets: readonly (readonly BlocTicket[])[]): string =>
  tickets.map(ticketEnHtml).join('<div style="break-after:page"></div>');

/** Name in Windows of a printer that gets pages through its driver. */
export const piloteWindows = (imprimante: Imprimante | undefined): string | undefined =>
  imprimante?.type === "windows" && imprimante.langage === "pilote" ? imprimante.adresse : undefined;

/** Nobody asked for this print at this moment, so no print window opens by itself: the notice offers it. */
export const signalerEchecImpression = (erreur: unknown, imprimerAutrement: () => void): void =>
  notifier(traduire("L'imprimante ne répond pas"), {
    ton: "erreur",
    detail: messageErreur(erreur),
    action: { libelle: traduire("Imprimer autrement"), onClick: imprimerAutrement },
  });

/** The print window follows. */
export const signalerRepliNavigateur = (erreur: unknown): void =>
  notifier(traduire("L'imprimante ne répond pas"), {
    ton: "erreur",
    detail: traduire("{erreur} Impression par le navigateur.", { erreur: messageErreur(erreur) }),
  });

export interface OptionsImpression {
  /** Station whose slip this is; the receipt printer stands in for a station without one. */
  poste?: string;
  /** Printed without anyone asking. */
  auto?: boolean;
}

/** Paper that comes sooner needs no word. */
const AVIS_LENTEUR_MS = 1_500;

/** Tickets that somebody asked for, and that their printer hasn't taken yet. */
const demandes = new Map<string, Promise<void>>();

/**
 * Never fails: a printer that does not answer gives a notice. A sale has no reason to wait for it. Whoever presses again
 * while it is slow gets one ticket, not two.
 */
export function imprimerTicket(
  titre: string,
  blocs: readonly BlocTicket[],
  options: OptionsImpression = {},
): Promise<void> {
  if (options.auto) return imprimer(titre, blocs, options);
  const cle = JSON.stringify([titre, blocs, options]);
  const enCours = demandes.get(cle);
  if (enCours) return enCours;
  const avis = setTimeout(() => notifier(traduire("Impression en cours…"), { ton: "info" }), AVIS_LENTEUR_MS);
  const demande = imprimer(titre, blocs, options).finally(() => {
    clearTimeout(avis);
    demandes.delete(cle);
  });
  demandes.set(cle, demande);
  return demande;
}

async function imprimer(
  titre: string,
  blocs: readonly BlocTicket[],
  { poste, auto }: OptionsImpression,
): Promise<void> {
  const imprimante = imprimanteCourante({ poste, repli: true });
  const imprimerPage = (pilote?: string) => imprimerTicketHtml(titre, ticketEnHtml(blocs), pilote);
  if (imprimante && impressionDirecte(imprimante)) {
    try {
      return await imprimerBlocs(imprimante, blocs);
    } catch (erreur) {
      if (auto) return signalerEchecImpression(erreur, () => imprimerPage());
      signalerRepliNavigateur(erreur);
    }
  }
  imprimerPage(piloteWindows(imprimante));
}
