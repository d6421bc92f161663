/*
 * Checks the tools that watch over translations: lireTextes, which finds the French texts in
 * source code, then fautesTextes and doutesTextes, which judge a catalogue. Small catalogues are
 * built in memory by one helper. Most cases expect a list with exactly one message, so a rule that
 * fires twice, or a second rule that fires as well, fails the test too.
 */
import { expect, test } from "vitest";
import type { Espaces, Traductions } from "./catalogues";
import { lireTextes } from "./textesSource";
import { doutesTextes, fautesTextes } from "./verifierTextes";

test("every French text passed to the translation calls is found, with its line", () => {
  const source = `
const é = traduire("Payé");
const titre = <p title={traduire(ouvert ? "Fermer" : \`Ouvrir\`)}>{traduirePluriel(n, "{n} vente", '{n} ventes')}</p>;
// traduire("en commentaire")
traduire(message ?? "Échec", { nom: traduire("Bar") });
throw new ErreurApi(0, "hors_ligne", "Injoignable");
traduire(variable); autre("Ailleurs"); traduire("Payé");
enFrancais("Sur la chambre {chambre}", { chambre }); traduire(\`Reste \${n}\`);`;
  const { textes, stockes, pluriels, sansLitteral } = lireTextes("essai.tsx", source);
  expect([...textes]).toEqual([
    ["Payé", 2],
    ["Fermer", 3],
    ["Ouvrir", 3],
    ["{n} vente", 3],
    ["{n} ventes", 3],
    ["Échec", 5],
    ["Bar", 5],
    ["Injoignable", 6],
  ]);
  expect([...stockes]).toEqual([["Sur la chambre {chambre}", 8]]);
  expect(pluriels).toEqual([["{n} vente", "{n} ventes"]]);
  expect(sansLitteral).toEqual([7, 8]);
});

/**
 * The single space is called caisse, a name that a message expected further down repeats.
 */
const catalogue = (textes: Record<string, Traductions>): Espaces =>
  new Map([["caisse", new Map(Object.entries(textes))]]);

test.each<[string, string, Partial<Traductions>, string]>([
  ["Reste {montant}", "other placeholders", { en: "{somme} left" }, "{montant}"],
  ["Payé¦ticket", "shows its hint", { es: "Pagado¦ticket" }, ""],
  ["Payé", "empty", { pt: " " }, ""],
  ["Payé", "an invisible character", { pt: "Pa\u00adgo" }, ""],
])("a translation that can't be shown is refused: %s, %s", (cle, faute, fautive, trou) => {
  // trou is the placeholder that the French text asks for. The right translations must pass first,
  // so the fault found next can only come from the one replaced by fautive.
  const juste = { en: `Paid ${trou}`, es: `Pagado ${trou}`, pt: `Pago ${trou}` };
  expect(fautesTextes(catalogue({ [cle]: juste }))).toEqual([]);
  expect(fautesTextes(catalogue({ [cle]: { ...juste, ...fautive } }))).toEqual([
    expect.stringContaining(faute),
  ]);
});

test("one French text has one translation, whichever catalogue holds it", () => {
  const espaces = catalogue({ Payé: { en: "Paid", es: "Pagado", pt: "Pago" } });
  // Spanish and Portuguese agree in both spaces, so only the English pair is told.
  espaces.set("stock", new Map([["Payé", { en: "Settled", es: "Pagado", pt: "Pago" }]]));
  expect(fautesTextes(espaces)).toEqual([expect.stringContaining('caisse says "Paid"')]);
});

test.each<[string, Traductions, string]>([
  ["Payé ?", { en: "Paid?", es: "Pagado?", pt: "Pago?" }, "a question without ¿"],
  ["Nom : {nom}", { en: "Name : {nom}", es: "Nombre: {nom}", pt: "Nome: {nom}" }, "a space before"],
  ["Un fournisseur", { en: "A vendor", es: "Un proveedor", pt: "Um fornecedor" }, "fournisseur"],
  ["Tout est payé.", { en: "All is paid", es: "Todo está pagado.", pt: "Está tudo pago." }, "ends otherwise"],
  [
    "Dans Gestion › Matériel.",
    { en: "In Management › Hardware.", es: "En Gestión › Equipos.", pt: "Em Gestão › Equipamento." },
    'the screen says "Periféricos"',
  ],
])("what looks wrong is told: %s", (cle, traductions, doute) => {
  // Joins every case, but matters for the last: its Spanish says "Equipos" where the screen named
  // Matériel says "Periféricos". It must raise no doubt of its own, or the other cases would get
  // two messages.
  const ecran = { Matériel: { en: "Hardware", es: "Periféricos", pt: "Equipamento" } };
  expect(doutesTextes(catalogue({ ...ecran, [cle]: traductions }))).toEqual([expect.stringContaining(doute)]);
});
