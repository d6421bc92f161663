/*
 * Decides which kind of ticket an establishment prints and which words close it. `reglagesTicket`
 * completes the stored settings with a model, taken from the business sector when none was chosen.
 * `messageTicket` takes that completed form, so it can look up the closing words without handling
 * a missing model. The labels and messages are translated once, as the module loads.
 */
import type { ReglagesTicket } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";

/** Business model of a ticket: what a restaurant, a shop or a salon tells its customers. */
export type ModeleTicket = NonNullable<ReglagesTicket["modele"]>;

/**
 * The Record type requires an entry here and in MERCI_PAR_MODELE for a model added to the
 * settings.
 */
export const MODELES_TICKET: Readonly<Record<ModeleTicket, { libelle: string; description: string }>> = {
  restaurant: {
    libelle: traduire("Restaurant et bar"),
    description: traduire("Table, serveur, pourboire suggéré, service non compris."),
  },
  commerce: {
    libelle: traduire("Boutique et supérette"),
    description: traduire("Prix unitaires, économies réalisées, conditions d’échange."),
  },
  services: {
    libelle: traduire("Salon, spa et services"),
    description: traduire("La personne de chaque prestation, un mot attentionné."),
  },
};

export const MERCI_PAR_MODELE: Readonly<Record<ModeleTicket, string>> = {
  restaurant: traduire("Merci de votre visite, à très bientôt !"),
  commerce: traduire("Merci pour vos achats, à bientôt !"),
  services: traduire("Merci de votre confiance, prenez soin de vous !"),
};

/** One-tap choices for the usual message. */
export const MESSAGES_MOMENT: readonly string[] = [
  traduire("Merci et à bientôt !"),
  traduire("Ravis de vous revoir !"),
  traduire("Bon week-end !"),
  traduire("Joyeux Noël !"),
  traduire("Bonne et heureuse année !"),
  traduire("Bonne fête !"),
  traduire("Bon appétit !"),
  traduire("Prenez soin de vous !"),
];

/**
 * A sector missing from this table gets the shop model, as does an undefined one.
 */
const MODELES_SECTEURS: Readonly<Record<string, ModeleTicket>> = {
  restauration: "restaurant",
  hotellerie: "restaurant",
  loisirs: "restaurant",
  evenementiel: "restaurant",
  beaute: "services",
  services: "services",
  auto: "services",
};

export const modeleTicketParSecteur = (secteur: string | undefined): ModeleTicket =>
  MODELES_SECTEURS[secteur ?? ""] ?? "commerce";

export type ReglagesTicketResolus = ReglagesTicket & { modele: ModeleTicket };

/**
 * `modele` comes after the spread, so an undefined one in the stored settings can't overwrite the
 * default.
 */
export const reglagesTicket = (
  ticket: ReglagesTicket | undefined,
  secteur: string | undefined,
): ReglagesTicketResolus => ({ ...ticket, modele: ticket?.modele ?? modeleTicketParSecteur(secteur) });

/** Closing message of a ticket printed on a day of the establishment. */
export function messageTicket(
  { message, messageMoment, modele }: ReglagesTicketResolus,
  aujourdhui: string,
): string {
  // Compared as text, so both days need the same year-first form. The last day still counts.
  if (messageMoment && messageMoment.jusquau >= aujourdhui) return messageMoment.texte;
  // `||` and not `??`: an emptied message also falls back to the model's thanks.
  return message || MERCI_PAR_MODELE[modele];
}
