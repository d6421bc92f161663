/*
 * Prints a sample receipt on one printer so that its settings can be judged on paper.
 * lignesTicketEssai builds the blocks from a demonstration sale, and imprimerTicketEssai sends
 * them as they are to a printer with direct printing, or turns them into an HTML page for the
 * others. Both roads start from the same blocks, so the content is the same.
 */
import { messageErreur, notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { imprimerBlocs } from "@/devices/output/fileImpression";
import { type Imprimante, impressionDirecte } from "@/devices/output/imprimantes";
import { imprimerTicketHtml } from "@/devices/output/imprimerPageHtml";
import {
  type BlocTicket,
  blocCentre,
  blocLigne,
  blocTexte,
  blocTitre,
  SEPARATEUR_TICKET,
} from "@/devices/tickets/blocTicket";
import { TABLES_CARACTERES } from "@/devices/tickets/caracteres";
import { blocArticles } from "@/devices/tickets/enteteTicket";
import { ticketEnHtml } from "@/devices/tickets/ticketEnHtml";
import { venteDemo } from "../establishment/ticketDemo";
import { nomImprimante } from "./connexionsImprimante";

/** Accents, alignment and bold: what goes wrong with a new printer. */
export function lignesTicketEssai(reglages: Reglages, imprimante: Imprimante): BlocTicket[] {
  const { lignes, net } = venteDemo(reglages);
  // The label of the character table is printed at the foot, so the paper itself tells which table
  // produced the accents above. An unknown id gives an empty label.
  const table = TABLES_CARACTERES.find(({ id }) => id === imprimante.table)?.libelle ?? "";
  return [
    blocTitre(reglages.nom.toUpperCase()),
    blocCentre(traduire("Ticket d'essai")),
    blocCentre(nomImprimante(imprimante)),
    SEPARATEUR_TICKET,
    blocTexte(traduire("Accents : é è ê à â ç ô û ï « Merci »")),
    ...blocArticles(lignes),
    blocLigne(traduire("TOTAL TTC"), formaterMontant(net), true),
    SEPARATEUR_TICKET,
    blocCentre(traduire("Papier {largeur} mm · {table}", { largeur: imprimante.largeur, table })),
  ];
}

/** Never fails: a notice tells how it ended. */
export async function imprimerTicketEssai(reglages: Reglages, imprimante: Imprimante): Promise<void> {
  const blocs = lignesTicketEssai(reglages, imprimante);
  const { type, adresse } = imprimante;
  // Only the "windows" type has an address to pass on as the printer of the page; for the others
  // it stays undefined.
  if (!impressionDirecte(imprimante)) {
    const pilote = type === "windows" ? adresse : undefined;
    await imprimerTicketHtml(traduire("Ticket d'essai"), ticketEnHtml(blocs), pilote);
    return;
  }
  try {
    await imprimerBlocs(imprimante, blocs);
    notifier(traduire("Ticket d’essai envoyé"), { detail: nomImprimante(imprimante) });
  } catch (erreur) {
    notifier(traduire("L'imprimante ne répond pas"), { ton: "erreur", detail: messageErreur(erreur) });
  }
}
