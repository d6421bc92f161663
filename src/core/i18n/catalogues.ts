import { compilerGabarits } from "./gabarits";
import { ajouterCatalogue, langueCourante } from "./traduire";

interface Catalogue {
  textes: Record<string, string>;
  gabarits?: Record<string, string>;
}

/**
 * Keyed `/src/locales/<language>/<namespace>.json`, in the order of the namespaces' names. The build splits them: `debut`
 * is what the first screen says, `suite` the rest with the templates.
 */
export const CHARGEURS_CATALOGUES = {
  debut: import.meta.glob<Catalogue>("/src/locales/*/*.json", { query: "?debut", import: "default" }),
  suite: import.meta.glob<Catalogue>("/src/locales/*/*.json", { query: "?suite", import: "default" }),
};

/** Fails as a whole when one catalogue is missing: half a translation would mix two languages on a screen. */
export async function chargerCatalogues(part: keyof typeof CHARGEURS_CATALOGUES): Promise<void> {
  const langue = langueCourante();
  if (langue === "fr") return;
  const catalogues = await Promise.all(
    Object.entries(CHARGEURS_CATALOGUES[part])
      .filter(([chemin]) => chemin.startsWith(`/src/locales/${langue}/`))
      .map(([, charger]) => charger()),
  );
  for (const { textes, gabarits } of catalogues) {
    ajouterCatalogue(langue, textes);
    if (gabarits) compilerGabarits(langue, gabarits);
  }
}
