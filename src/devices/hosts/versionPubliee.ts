import { createStore } from "zustand/vanilla";
import { adresseApi } from "@/core/device/poste";

/** `version.json`, published beside the packages that it names. */
export interface VersionPubliee {
  version: string;
  android?: string;
  windows?: string;
  /** Digest of each package, which the host checks. */
  empreintes?: { android?: string; windows?: string };
}

export interface OffreMiseAJour {
  version: string;
  /** The host holds the package and installs it on request; otherwise it is there to download. */
  prete: boolean;
  action: () => void;
}

/** Hook: the update that the bell offers. */
export const offreMiseAJour = createStore<OffreMiseAJour | undefined>()(() => undefined);

/** An offer that says the same as the current one leaves it in place. */
export function definirOffreMiseAJour(nouvelle?: OffreMiseAJour): void {
  const actuelle = offreMiseAJour.getState();
  if (actuelle?.version === nouvelle?.version && actuelle?.prete === nouvelle?.prete) return;
  offreMiseAJour.setState(nouvelle, true);
}

export const lienTelechargement = (fichier: string): string =>
  `${adresseApi()}/telechargements/${encodeURIComponent(fichier)}`;

/** Nothing when there is no news to be had. */
export async function lireVersionPubliee(): Promise<VersionPubliee | undefined> {
  try {
    const reponse = await fetch(lienTelechargement("version.json"), { cache: "no-store" });
    const lu = reponse.ok ? ((await reponse.json()) as VersionPubliee | null) : undefined;
    return typeof lu?.version === "string" ? lu : undefined;
  } catch {
    return undefined;
  }
}

const morceaux = (version: string): number[] =>
  version
    .split(/[.-]/)
    .slice(0, 3)
    .map((morceau) => Number(morceau) || 0);

/** Only the first three numbers count: `1.0.0-2` is no newer than `1.0`. */
export function versionPlusRecente(a: string, b: string): boolean {
  const [deA, deB] = [morceaux(a), morceaux(b)];
  const ecart = [0, 1, 2].map((i) => (deA[i] ?? 0) - (deB[i] ?? 0)).find((difference) => difference !== 0);
  return (ecart ?? 0) > 0;
}
