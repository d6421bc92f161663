import { compilerGabarits } from "./gabarits";
import { ajouterCatalogue, type Langue, langueCourante } from "./traduire";

interface Catalogue {
  default: Record<string, string>;
  gabarits?: Record<string, string>;
}

/** Keyed `/src/locales/<language>/<namespace>.ts`, in the order of the namespaces' names. */
export const CHARGEURS_CATALOGUES = import.meta.glob<Catalogue>("/src/locales/*/*.ts");

/** Fails as a whole when one catalogue is missing: half a translation would mix two languages on a screen. */
export async function chargerCatalogues(langue: Langue = langueCourante()): Promise<void> {
  if (langue === "fr") return;
  const catalogues = await Promise.all(
    Object.entries(CHARGEURS_CATALOGUES)
      .filter(([chemin]) => chemin.startsWith(`/src/locales/${langue}/`))
      .map(([, charger]) => charger()),
  );
  for (const { default: textes, gabarits } of catalogues) {
    ajouterCatalogue(langue, textes);
    if (gabarits) compilerGabarits(langue, gabarits);
  }
}
