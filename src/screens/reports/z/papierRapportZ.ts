/*
 * Builds the ticket of a Z report once for two outputs, the printer and a WhatsApp link, so that
 * both carry the same content.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { RapportZ } from "@/core/data/documents/caisse";
import { donneesLocales } from "@/core/data/donneesLocales";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketEnTexte } from "@/devices/tickets/ticketEnTexte";
import { ticketRapportZ } from "@/devices/tickets/ticketRapportCloture";
import { numeroZ } from "@/domain/till/rapportZ";

/**
 * Settings and users are read from their stores at the call, not through hooks, so this also works
 * in event handlers.
 */
const blocs = (rapport: RapportZ, duplicata = false) =>
  ticketRapportZ(
    rapport,
    reglagesEtablissement(),
    (id) => nomUtilisateur(donneesLocales.getState(), id),
    duplicata,
  );

/**
 * Printing counts as a duplicate unless told otherwise, whereas the link relies on the false
 * default of blocs.
 */
export const imprimerRapportZ = (rapport: RapportZ, duplicata = true): Promise<void> =>
  imprimerTicket(numeroZ(rapport.numero), blocs(rapport, duplicata));

/** Addressed to the number that the establishment gave for its reports, else to a contact to be picked. */
export const lienRapportZ = (rapport: RapportZ): string =>
  lienWhatsAppLibre(reglagesEtablissement().whatsapp, ticketEnTexte(blocs(rapport)));
