import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { marquerReimpression } from "@/devices/tickets/ticketBonStation";
import {
  fichesAttendues,
  fichesNonImprimees,
  garderFiches,
  oublierFiches,
  signalerNonImprimees,
} from "./fichesNonImprimees";
import { imprimerBlocs } from "./fileImpression";
import { type BonAImprimer, impressionDirecte, repartirParImprimante } from "./imprimantes";
import { imprimerTicketHtml } from "./imprimerPageHtml";
import {
  piloteWindows,
  signalerEchecImpression,
  signalerRepliNavigateur,
  ticketsEnHtml,
} from "./imprimerTicket";
import { reglagesMateriel } from "./reglagesMateriel";

type Bons = readonly BonAImprimer[];

/**
 * Prints each slip on the printer of its station. Asked for, the receipt printer, then the print window, stand in for a
 * station without one. `auto`: nobody asked, and such a station is left out.
 */
export async function imprimerBonsStations(table: string, bons: Bons, auto = false): Promise<void> {
  const { imprimantes } = reglagesMateriel.getState();
  const imprimerPages = (pages: Bons, pilote?: string) =>
    imprimerTicketHtml(
      traduire("Fiches de préparation · {table}", { table }),
      ticketsEnHtml(pages.map(({ blocs }) => blocs)),
      pilote || undefined,
    );
  /** Slips for the print window, by the Windows driver that takes them; "" for the dialog. */
  const pages = new Map<string, Bons>();
  const ajouterPages = (pilote: string, fiches: Bons) =>
    pages.set(pilote, [...(pages.get(pilote) ?? []), ...fiches]);

  const traiter = async ([id, groupe]: [string, BonAImprimer[]]) => {
    const imprimante = imprimantes.find((candidate) => candidate.id === id);
    if (!imprimante) return auto || ajouterPages("", groupe);
    if (!impressionDirecte(imprimante)) return ajouterPages(piloteWindows(imprimante) ?? "", groupe);
    const fiches: Bons = auto ? garderFiches(table, groupe) : groupe;
    for (const [rang, fiche] of fiches.entries()) {
      try {
        await imprimerBlocs(imprimante, fiche.blocs);
        if (auto) oublierFiches([fiche]);
      } catch (erreur) {
        const restantes = fiches.slice(rang);
        if (auto) {
          signalerNonImprimees(restantes);
          return signalerEchecImpression(erreur, () => {
            oublierFiches(restantes);
            imprimerPages(restantes);
          });
        }
        signalerRepliNavigateur(erreur);
        return ajouterPages("", restantes);
      }
    }
  };
  await Promise.all([...repartirParImprimante(imprimantes, bons, !auto)].map(traiter));
  for (const [pilote, fiches] of pages) imprimerPages(fiches, pilote);
}

/** Somebody asks for what no printer took. It may have come out all the same: the cook is told. */
export function imprimerFichesManquees(): Promise<void> {
  const gardees = fichesNonImprimees.getState();
  oublierFiches(gardees);
  const fiches = fichesAttendues(gardees, maintenantServeur());
  const tables = new Set(fiches.map(({ table }) => table));
  return imprimerBonsStations(
    [...tables].join(", "),
    fiches.map(({ poste, blocs }) => ({ poste, blocs: marquerReimpression(blocs) })),
  );
}
