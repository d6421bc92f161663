import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { marquerReimpression } from "@/devices/tickets/ticketBonStation";
import {
  bonsAttendus,
  bonsNonImprimes,
  garderBons,
  oublierBons,
  signalerNonImprimes,
} from "./bonsNonImprimes";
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

const imprimerPages = (table: string, bons: Bons, pilote?: string): void =>
  imprimerTicketHtml(
    traduire("Fiches de préparation · {table}", { table }),
    ticketsEnHtml(bons.map(({ blocs }) => blocs)),
    pilote,
  );

/** Prints one after the other; gives those that the printer did not take, and why. */
async function imprimerALaSuite(
  imprimante: Imprimante,
  bons: Bons,
): Promise<{ restants: Bons; erreur?: unknown }> {
  for (const [rang, bon] of bons.entries()) {
    try {
      await imprimerBlocs(imprimante, bon.blocs);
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
    if (!impressionDirecte(imprimante)) return ajouterPages(piloteWindows(imprimante) ?? "", groupe);
    const envoyes = auto ? garderBons(table, groupe) : groupe;
    const { restants, erreur } = await imprimerALaSuite(imprimante, envoyes);
    if (!restants.length) return;
    if (!auto) {
      signalerRepliNavigateur(erreur);
      return ajouterPages("", restants);
    }
    signalerNonImprimes(restants);
    signalerEchecImpression(erreur, () => {
      oublierBons(restants);
      imprimerPages(table, restants);
    });
  };
  await Promise.all([...repartirParImprimante(imprimantes, bons, repli)].map(traiter));
  for (const [pilote, autres] of pages) imprimerPages(table, autres, pilote || undefined);
}

/** Somebody asks for what no printer took. It may have come out all the same: the cook is told. */
export function imprimerBonsManques(): Promise<void> {
  const gardes = bonsNonImprimes.getState();
  oublierBons(gardes);
  const bons = bonsAttendus(gardes, maintenantServeur());
  return imprimerBonsStations(
    [...new Set(bons.map(({ table }) => table))].join(", "),
    bons.map(({ poste, blocs }) => ({ poste, blocs: marquerReimpression(blocs) })),
  );
}
