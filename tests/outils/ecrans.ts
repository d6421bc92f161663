import type { Page } from "playwright-core";
import { ecransGardes } from "@/app/start/TableRoutes";
import { ecranPermis, ROUTE_STATION } from "@/core/access/ecrans";
import { SECTEURS, type Secteur } from "@/core/access/tables/secteurs";
import { idDe } from "@/demo/metier";
import { aller } from "./page";

/** Of every screen. */
const CHEMINS = [...ecransGardes.map(({ vers }) => vers), `${ROUTE_STATION}:station`];

/** What stands for each variable part of a path in the demonstrations. */
const EXEMPLES: Readonly<Record<string, string | undefined>> = {
  tableId: idDe("table", "Terrasse 1"),
  station: "bar",
};

export const adresse = (chemin: string): string =>
  chemin.replace(/:(\w+)/g, (_, nom: string) => {
    const exemple = EXEMPLES[nom];
    if (!exemple) throw new Error(`${chemin}: give an example of "${nom}".`);
    return encodeURIComponent(exemple);
  });

/** Whether the owner of a business of this sector has the screen. */
function aEcran({ id, modules }: Secteur, chemin: string): boolean {
  const garde = ecransGardes.find(({ vers }) => vers === chemin);
  return !garde || ecranPermis(garde.comme, "proprietaire", { modules: [...modules], secteur: id });
}

/**
 * The screens that each trade shows: a restaurant its table and those that have the most tabs there, and of the others
 * whoever has the fewest so far takes the next. Few trades hold them all: each demonstration takes its time.
 */
export function ecransParSecteur(): ReadonlyMap<string, readonly string[]> {
  const parSecteur = new Map([["Restauration et boissons", ["/stock", "/rapports", "/table/:tableId"]]]);
  const vus = (nom: string) => parSecteur.get(nom) ?? [];
  const autres = CHEMINS.filter((chemin) => ![...parSecteur.values()].flat().includes(chemin))
    .map((chemin) => ({ chemin, noms: SECTEURS.filter((un) => aEcran(un, chemin)).map(({ nom }) => nom) }))
    .sort((a, b) => a.noms.length - b.noms.length);
  for (const { chemin, noms } of autres) {
    const [nom = noms[0]] = noms
      .filter((un) => parSecteur.has(un))
      .sort((a, b) => vus(a).length - vus(b).length);
    if (!nom) throw new Error(`${chemin}: no sector opens it.`);
    parSecteur.set(nom, [...vus(nom), chemin]);
  }
  return parSecteur;
}

/** Until the screen has taken the place of the one before, with its title and its first figures. */
export async function ouvrirEcran(page: Page, chemin: string): Promise<void> {
  const corps = page.getByRole("main");
  if (!page.url().endsWith(`#${chemin}`)) {
    await corps
      .locator("h1")
      .evaluateAll((titres) => titres.map((titre) => titre.setAttribute("data-avant", "")));
    await aller(page, `#${chemin}`);
  }
  await corps.locator("h1:not([data-avant])").waitFor({ state: "attached" });
  await corps.filter({ hasText: /\d/ }).waitFor();
}
