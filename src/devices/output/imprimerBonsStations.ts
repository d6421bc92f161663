import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { ticketBonStation } from "@/devices/tickets/ticketBonStation";
import { etatLigne } from "@/domain/orders/etatsLignes";
import { attendus, garderBons, oublierBons, reprendreBons, signalerNonImprimes } from "./bonsNonImprimes";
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

type Bons = readonly BonAImprimer[];

/** A slip that a station waits for stays on the bell until a printer has taken it, or somebody has seen it. */
async function imprimerPages(table: string, bons: Bons, pilote?: string): Promise<void> {
  if (!pilote) signalerNonImprimes(bons);
  const prise = await imprimerTicketHtml(
    traduire("Fiches de préparation · {table}", { table }),
    ticketsEnHtml(bons.map(({ contenu }) => ticketBonStation(contenu))),
    pilote,
  );
  if (pilote) return prise ? oublierBons(bons) : signalerNonImprimes(bons);
  const attendues = attendus(bons);
  if (attendues.length)
    notifier(traduire("Les fiches de préparation sont-elles sorties ?"), {
      ton: "info",
      detail: table,
      action: { libelle: traduire("Oui, sorties"), onClick: () => oublierBons(attendues) },
    });
}

/** Prints one after the other; gives those that the printer did not take, and why. */
async function imprimerALaSuite(
  imprimante: Imprimante,
  bons: Bons,
): Promise<{ restants: Bons; erreur?: unknown }> {
  for (const [rang, bon] of bons.entries()) {
    try {
      await imprimerBlocs(imprimante, ticketBonStation(bon.contenu));
      oublierBons([bon]);
    } catch (erreur) {
      return { restants: bons.slice(rang), erreur };
    }
  }
  return { restants: [] };
}

interface OptionsBons {
  /** Printed without anyone asking. */
  auto?: boolean;
  /** The receipt printer, then the print window, stand in for a station without one; else its slip is left out. */
  repli?: boolean;
}

/** Prints each slip on the printer of its station. */
export async function imprimerBonsStations(
  table: string,
  bons: Bons,
  { auto = false, repli = !auto }: OptionsBons = {},
): Promise<void> {
  const { imprimantes } = reglagesMateriel.getState();
  /** Slips for the print window, by the Windows driver that takes them; "" for the dialog. */
  const pages = new Map<string, Bons>();
  const ajouterPages = (pilote: string, autres: Bons) =>
    pages.set(pilote, [...(pages.get(pilote) ?? []), ...autres]);

  const traiter = async ([id, groupe]: [string, BonAImprimer[]]) => {
    const imprimante = imprimantes.find((candidate) => candidate.id === id);
    if (!imprimante) {
      if (repli) ajouterPages("", groupe);
      return;
    }
    const pilote = piloteWindows(imprimante);
    const direct = impressionDirecte(imprimante);
    const envoyes = auto && (direct || pilote) ? garderBons(table, groupe) : groupe;
    if (!direct) return ajouterPages(pilote ?? "", envoyes);
    const { restants, erreur } = await imprimerALaSuite(imprimante, envoyes);
    if (!restants.length) return;
    if (!auto) {
      signalerRepliNavigateur(erreur);
      return ajouterPages("", restants);
    }
    signalerNonImprimes(restants);
    signalerEchecImpression(erreur, () => void imprimerPages(table, restants));
  };
  await Promise.all([...repartirParImprimante(imprimantes, bons, repli)].map(traiter));
  for (const [pilote, autres] of pages) void imprimerPages(table, autres, pilote || undefined);
}

/** Somebody asks for what no printer took. It may have come out all the same: the cook is told. */
export function imprimerBonsManques(): Promise<void> {
  const donnees = donneesLocales.getState();
  const bons = reprendreBons((ligneId) => {
    const etat = etatLigne(donnees, ligneId);
    return etat !== "annulee" && etat !== "servie";
  });
  return imprimerBonsStations([...new Set(bons.map(({ table }) => table))].join(", "), bons);
}
