import type { TypeImprimante } from "./imprimantes";

/** What printing and saving ask of the native host around the page. */
export interface PontSortie {
  /** Done once the printer has taken the bytes. */
  envoyer: (
    genre: TypeImprimante,
    adresse: string,
    octets: Uint8Array,
    options: { vitesse?: number },
  ) => Promise<unknown>;
  /** Without the name of a Windows printer, through the print dialog. */
  imprimerHtml: (page: string, titre: string, imprimante?: string) => Promise<unknown>;
  /** Gives the path when the host tells where it saved the file. */
  enregistrer: (nom: string, fichier: Blob) => Promise<string | null | undefined>;
}

type ChargeurPont = () => Promise<PontSortie | null | undefined>;

let charger: ChargeurPont = async () => undefined;

/**
 * Called once at start inside a native host. The bridges stand above printing, which they use when the host can't
 * print by itself.
 */
export function brancherPontSortie(chargeur: ChargeurPont): void {
  charger = chargeur;
}

/** Nothing in a browser: callers then use the page's own means. */
export const pontSortie = (): ReturnType<ChargeurPont> => charger();
