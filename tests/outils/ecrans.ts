import type { Page } from "playwright-core";
import { ecranPermis, ROUTE_STATION } from "@/app/frame/routesNavigation";
import { ecransGardes } from "@/app/start/TableRoutes";
import type { Secteur } from "@/core/access/tables/secteurs";
import { idDe } from "@/demo/metier";
import { aller } from "./page";

/** Of every screen. */
export const CHEMINS = [...ecransGardes.map(({ vers }) => vers), `${ROUTE_STATION}:station`];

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
export function aEcran({ id, modules }: Secteur, chemin: string): boolean {
  const conditions = ecransGardes.find((garde) => garde.vers === chemin);
  return !conditions || ecranPermis(conditions, "proprietaire", { modules: [...modules], secteur: id });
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
