import { estStationStandard } from "@/core/access/stationsPreparation";
import type { BonPreparation } from "@/domain/service/bonsParStation";
import { prendreBons } from "./bonsImprimes";
import { imprimerBonsStations } from "./imprimerBonsStations";

export interface OptionsFiches {
  /** Label of the table or the counter record. */
  table: string;
  /** Who took the order, and their job title. */
  serveur: string;
  fonction?: string;
  nomStation: (station: string) => string;
  reimpression?: boolean;
}

/**
 * One slip for each station. Without anyone asking, only the stations with a printer of their own get theirs;
 * `force` and a reprint fall back on the receipt printer, then on the print window.
 */
export async function imprimerFichesPreparation(
  bons: readonly BonPreparation[],
  { table, serveur, fonction, nomStation, reimpression = false }: OptionsFiches,
  force = false,
): Promise<void> {
  const auto = !(force || reimpression);
  const nouveaux = reimpression ? bons : await prendreBons(bons);
  const fiches = (auto ? nouveaux : bons).map(({ station, articles, depuis }) => ({
    poste: station,
    contenu: {
      station: estStationStandard(station) ? station : nomStation(station),
      table,
      serveur,
      fonction,
      envoyeLe: depuis,
      lignes: articles,
      reimpression,
    },
  }));
  return imprimerBonsStations(table, fiches, { auto });
}
