import { expect, test } from "vitest";
import { CHARGEURS_CATALOGUES, chargerCatalogues } from "./catalogues";
import { definirLangue, traduire } from "./traduire";

const trous = (texte: string) => [...new Set(texte.split("¦", 1)[0]?.match(/\{\w+\}/g))].sort().join(" ");

test("the catalogues agree with each other and with their keys", async () => {
  const fautes: string[] = [];
  const espaces = new Map<string, Map<string, string>>();
  const connus = new Map<string, string>();
  for (const [chemin, charger] of Object.entries(CHARGEURS_CATALOGUES)) {
    const [langue = "", fichier = ""] = chemin.split("/").slice(-2);
    const { default: textes, gabarits = {} } = await charger();
    const cles = JSON.stringify([Object.keys(textes), Object.keys(gabarits)], null, 1);
    espaces.set(fichier, (espaces.get(fichier) ?? new Map()).set(langue, cles));
    for (const [cle, texte] of [...Object.entries(textes), ...Object.entries(gabarits)]) {
      const faute = (quoi: string) => fautes.push(`${langue}/${fichier} ${JSON.stringify(cle)}: ${quoi}`);
      if (!texte.trim()) faute("empty");
      if (texte.includes("¦")) faute("shows its hint");
      if (trous(texte) !== trous(cle)) faute(`other placeholders in ${JSON.stringify(texte)}`);
    }
    for (const [cle, texte] of Object.entries(textes)) {
      const autre = connus.get(`${langue} ${cle}`);
      if (autre !== undefined && autre !== texte)
        fautes.push(
          `${langue}/${fichier} ${JSON.stringify(cle)}: also translated as ${JSON.stringify(autre)}`,
        );
      connus.set(`${langue} ${cle}`, texte);
    }
  }
  for (const [fichier, langues] of espaces)
    if (langues.size !== 3 || new Set(langues.values()).size !== 1)
      fautes.push(`${fichier}: not the same texts in the same order in every language`);
  expect(fautes).toEqual([]);
  expect(espaces.size).toBe(43);
});

test("nothing is merged when one catalogue is missing", async () => {
  const [premier = "", dernier = ""] = Object.keys(CHARGEURS_CATALOGUES).filter((c) => c.includes("/pt/"));
  const original = CHARGEURS_CATALOGUES[dernier];
  definirLangue("pt");
  CHARGEURS_CATALOGUES[premier] = async () => ({ default: { "Essai de chargement": "Ensaio" } });
  CHARGEURS_CATALOGUES[dernier] = () => Promise.reject(new Error("404"));
  await expect(chargerCatalogues()).rejects.toThrow("404");
  expect(traduire("Essai de chargement")).toBe("Essai de chargement");
  CHARGEURS_CATALOGUES[dernier] = original!;
  await chargerCatalogues();
  expect(traduire("Essai de chargement")).toBe("Ensaio");
});
