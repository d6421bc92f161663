import { passeComplet } from "@/core/data/passeConnu";
import { enMoinsDe } from "@/core/device/enMoinsDe";
import { lirePoste } from "@/core/device/poste";
import { adressesRelais, trouverRelais } from "@/core/device/relais";
import { noterRelais } from "./attenteReseau";
import { baseDistante } from "./baseDistante";
import { finDuFil } from "./fil";

type Trouve = Awaited<ReturnType<typeof trouverRelais>>;

/** A local server that is itself just starting lacks a part of what happened. */
export const estEnRetard = (trouve: Trouve): boolean => trouve?.sante.plateforme?.liaison === "demarrage";

const PATIENCE = 5_000;

const centraleRepond = (): Promise<boolean> =>
  enMoinsDe(PATIENCE, finDuFil(baseDistante(lirePoste()?.bases.operations ?? "")), () => new Error()).then(
    () => true,
    () => false,
  );

/**
 * The local server to replicate with; nothing for the central one, which is asked in place of one that is behind. While it
 * doesn't answer, that one serves whoever knows the past.
 */
export async function trouverSource(): Promise<Trouve> {
  const trouve = adressesRelais().length ? await trouverRelais() : null;
  const source = estEnRetard(trouve) && (!passeComplet() || (await centraleRepond())) ? null : trouve;
  noterRelais(source?.sante ?? null);
  return source;
}
