import { estPosteStandard } from "@/core/access/postesPreparation";
import { traduire } from "@/core/i18n/traduire";
import { ticketBonPoste } from "@/devices/tickets/ticketBonPoste";
import type { BonPreparation } from "@/domain/service/bonsParPoste";
import { imprimerBonsPostes } from "./imprimerBonsPostes";

export interface OptionsFiches {
  /** Label of the table or the counter record. */
  table: string;
  /** Who took the order, and their job title. */
  serveur: string;
  fonction?: string;
  nomPoste: (station: string) => string;
  reimpression?: boolean;
}

/**
 * One slip for each station. Without anyone asking, only the stations with a printer of their own get theirs;
 * `force` and a reprint fall back on the receipt printer, then on the print window.
 */
export function imprimerFichesPreparation(
  bons: readonly BonPreparation[],
  { table, serveur, fonction, nomPoste, reimpression = false }: OptionsFiches,
  force = false,
): Promise<void> {
  const demandee = force || reimpression;
  const fiches = bons.map(({ station, articles, depuis }) => ({
    poste: station,
    blocs: ticketBonPoste({
      station: estPosteStandard(station) ? station : nomPoste(station),
      table,
      serveur,
      fonction,
      envoyeLe: depuis,
      lignes: articles,
      reimpression,
    }),
  }));
  return imprimerBonsPostes(
    traduire("Fiches de préparation · {table}", { table }),
    fiches,
    demandee,
    !demandee,
  );
}
