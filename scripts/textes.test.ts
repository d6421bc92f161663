import { expect, test } from "vitest";
import { textesDe } from "./textes";

test("every French text passed to the translation calls is found, with its line", () => {
  const source = `
const é = traduire("Payé");
const titre = <p title={traduire(ouvert ? "Fermer" : \`Ouvrir\`)}>{traduirePluriel(n, "{n} vente", '{n} ventes')}</p>;
// traduire("en commentaire")
traduire(message ?? "Échec", { nom: traduire("Bar") });
throw new ErreurApi(0, "hors_ligne", "Injoignable");
traduire(variable); autre("Ailleurs"); traduire("Payé");`;
  expect([...textesDe("essai.tsx", source)]).toEqual([
    ["Payé", 2],
    ["Fermer", 3],
    ["Ouvrir", 3],
    ["{n} vente", 3],
    ["{n} ventes", 3],
    ["Échec", 5],
    ["Bar", 5],
    ["Injoignable", 6],
  ]);
});
