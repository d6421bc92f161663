/*
 * Holds the choices offered for an establishment's history, time zone and currency, and asks the
 * platform's Intl about zones. Translated labels are computed once, when the module is loaded, so
 * the language must be set before that; a later change needs the page to load again.
 */
import { localeCourante, traduire } from "@/core/i18n/traduire";
import { DEVISES } from "./devises";

/** Hour at which business days end. */
export const FIN_JOURNEE_DEFAUT = 6;

/** Days of operations kept on each device; 0 keeps everything. */
export const HISTORIQUE_DEFAUT = 30;
/**
 * 0 comes last because it keeps the most: the list can't be sorted or compared as plain numbers.
 */
export const CHOIX_HISTORIQUE: readonly number[] = [7, 14, 30, 60, 90, 180, 365, 0];

/**
 * Each id is an IANA zone name, as Intl expects in `timeZone`. Offsets are not written here, since
 * some of these zones change their clocks.
 */
export const FUSEAUX: readonly { id: string; libelle: string }[] = [
  { id: "Africa/Douala", libelle: "Douala, Yaoundé" },
  { id: "Africa/Libreville", libelle: "Libreville" },
  { id: "Africa/Brazzaville", libelle: "Brazzaville" },
  { id: "Africa/Kinshasa", libelle: "Kinshasa" },
  { id: "Africa/Bangui", libelle: "Bangui" },
  { id: "Africa/Ndjamena", libelle: "N'Djamena" },
  { id: "Africa/Malabo", libelle: "Malabo" },
  { id: "Africa/Lagos", libelle: "Lagos" },
  { id: "Africa/Abidjan", libelle: "Abidjan" },
  { id: "Africa/Dakar", libelle: "Dakar" },
  { id: "Africa/Bamako", libelle: "Bamako" },
  { id: "Africa/Ouagadougou", libelle: "Ouagadougou" },
  { id: "Africa/Niamey", libelle: "Niamey" },
  { id: "Africa/Lome", libelle: "Lomé" },
  { id: "Africa/Porto-Novo", libelle: "Cotonou, Porto-Novo" },
  { id: "Africa/Conakry", libelle: "Conakry" },
  { id: "Africa/Bissau", libelle: "Bissau" },
  { id: "Africa/Luanda", libelle: "Luanda" },
  { id: "Africa/Maputo", libelle: "Maputo" },
  { id: "Africa/Casablanca", libelle: "Casablanca" },
  { id: "Africa/Tunis", libelle: "Tunis" },
  { id: "Africa/Accra", libelle: "Accra" },
  { id: "Africa/Nairobi", libelle: "Nairobi" },
  { id: "Europe/Paris", libelle: "Paris" },
  { id: "Europe/London", libelle: traduire("Londres") },
  { id: "Europe/Zurich", libelle: traduire("Zurich, Genève") },
  { id: "Asia/Dubai", libelle: traduire("Dubaï, Abou Dabi") },
  { id: "Asia/Riyadh", libelle: traduire("Riyad, Djeddah") },
  { id: "America/Toronto", libelle: "Montréal, Toronto" },
  { id: "America/New_York", libelle: "New York" },
];

const PAYS_DEVISE: Record<string, string> = {
  XAF: traduire("Cameroun, Gabon, Congo, Tchad, Centrafrique, Guinée équatoriale"),
  XOF: traduire("Côte d'Ivoire, Sénégal, Mali, Burkina Faso, Niger, Togo, Bénin, Guinée-Bissau"),
};

/**
 * Keeps the order of DEVISES. A currency without an entry in PAYS_DEVISE gets no `pays` property
 * at all, since spreading undefined adds nothing.
 */
export const DEVISES_PROPOSEES: readonly { id: string; libelle: string; pays?: string }[] = DEVISES.map(
  ({ code, nom }) => ({ id: code, libelle: nom, ...(PAYS_DEVISE[code] && { pays: PAYS_DEVISE[code] }) }),
);

/** Time zone of the device. */
function fuseauSysteme(): string {
  try {
    // An empty answer from the platform ends in the same fallback as an exception.
    return new Intl.DateTimeFormat().resolvedOptions().timeZone || "Africa/Douala";
  } catch {
    return "Africa/Douala";
  }
}

/** The zone, or the device's own in place of one that the platform doesn't know: no screen could write a time in it. */
export function fuseauConnu(fuseau = ""): string {
  try {
    // Built only for its check: the constructor throws a RangeError when it doesn't know the zone.
    new Intl.DateTimeFormat("fr", { timeZone: fuseau });
    return fuseau;
  } catch {
    return fuseauSysteme();
  }
}

/** Present offset of a zone, as `UTC+1`; empty for a zone that the platform doesn't know. */
export function libelleDecalageFuseau(fuseau: string): string {
  try {
    // Without a date the present moment is formatted, so Paris gives +1 in winter and +2 in
    // summer. The prefix follows the locale: UTC in French, GMT in English.
    const morceaux = new Intl.DateTimeFormat(localeCourante(), {
      timeZone: fuseau,
      timeZoneName: "shortOffset",
    }).formatToParts();
    return morceaux.find(({ type }) => type === "timeZoneName")?.value ?? "";
  } catch {
    return "";
  }
}
