import { maintenantServeur } from "@/core/device/horloge";
import { lireJson } from "@/core/device/stockage";
import { changerValeurCommune } from "@/core/device/valeurCommune";

/** By then nobody prints it by itself any more. */
const MEMOIRE_MS = 24 * 3_600_000;

interface Imprimes {
  /** Whose screen has stood open on this device. */
  ecrans?: readonly string[];
  /** When this device took each slip. */
  bons?: Readonly<Record<string, number>>;
}

/** Of the send that a slip is for. */
export interface BonAPrendre {
  station: string;
  cle: string;
}

/** Spares the disk what this window knows already. */
const connus = new Set<string>();

/**
 * Of these slips, those that this device hasn't printed yet, whichever of its windows asks; from now on they count as
 * printed. `ecran`: the station whose screen shows them; the first time, what stands there was made from another one.
 */
export async function prendreBons<B extends BonAPrendre>(bons: readonly B[], ecran?: string): Promise<B[]> {
  const cleDe = ({ station, cle }: B) => `${station} ${cle}`;
  const inconnus = bons.filter((bon) => !connus.has(cleDe(bon)));
  if (!inconnus.length && (!ecran || connus.has(ecran))) return [];
  for (const cle of [...inconnus.map(cleDe), ecran ?? []].flat()) connus.add(cle);
  let pris = inconnus;
  const prendre = (ancien: string | undefined) => {
    const { ecrans = [], bons: imprimes = {} } = (lireJson(ancien) ?? {}) as Imprimes;
    const instant = maintenantServeur();
    const gardes = Object.entries(imprimes).filter(([, le]) => instant - le < MEMOIRE_MS);
    const premiere = ecran !== undefined && !ecrans.includes(ecran);
    pris = premiere ? [] : inconnus.filter((bon) => !Object.hasOwn(imprimes, cleDe(bon)));
    return JSON.stringify({
      ecrans: premiere ? [...ecrans, ecran] : ecrans,
      bons: Object.fromEntries([...gardes, ...inconnus.map((bon) => [cleDe(bon), instant])]),
    } satisfies Imprimes);
  };
  // On a disk that stores nothing more, a slip comes out twice rather than never.
  await changerValeurCommune("bons_imprimes", prendre).catch(() => {});
  return pris;
}
