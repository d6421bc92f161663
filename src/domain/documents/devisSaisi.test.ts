/*
 * Checks the form of a quote from typing to storage: line prices, the client looked up for a name,
 * the refusals and the stored fields. The cases share one article, a pricing context without
 * promotions and a first line built by ajouterProduit, so the expected prices trace back to the
 * same catalogue. Form values are made by laying a few fields over an empty form. Results are
 * often spread back over the form before the next call, because reprendreClient returns a part of
 * it and needs the client before to tell filled details from typed ones.
 */
import { describe, expect, it } from "vitest";
import type { Produit } from "@/core/data/documents/catalogue";
import type { ClientDeCompte } from "@/domain/customers/comptesClients";
import type { Devis } from "./devis";
import {
  ajouterProduit,
  champsDevis,
  changerQuantite,
  type DevisSaisi,
  type LigneDevisSaisie,
  ligneLibre,
  refusDevis,
  reprendreClient,
  valeursDevis,
} from "./devisSaisi";

/**
 * One unit costs 5000, ten or more cost 4800 each, and a client whose tarif is "gros" pays 4500
 * whatever the quantity.
 */
const ciment = {
  _id: "produit:ciment",
  nom: "Ciment",
  prix: 5000,
  prixGros: { demiGros: { prix: 4800, aPartirDe: 10 }, gros: { prix: 4500 } },
} as unknown as Produit;
const contexte = { produits: [ciment], promotions: [], categories: [], instant: 0, fuseau: "UTC" };
const client = (champs: Partial<ClientDeCompte>) =>
  ({ _id: "client:1", nom: "Awa", telephone: "677", ...champs }) as ClientDeCompte;

/**
 * A form opened without a quote: no lines, empty texts and a validity of 15 days. The key maker is
 * never called, as there is no line to give a key to.
 */
const vide = valeursDevis(undefined, () => "");
const saisir = (champs: Partial<DevisSaisi>): DevisSaisi => ({ ...vide, ...champs });
const ligne = ajouterProduit([], ciment, { quantite: 1, cle: "a" }, contexte)[0] as LigneDevisSaisie;

describe("the price of a line", () => {
  // Feeds each quantity to the line the previous one left, as typing does. An undefined or 0
  // stands for the emptied field.
  const taper = (depart: LigneDevisSaisie, ...quantites: (number | undefined)[]) =>
    quantites.reduce((tapee, qte) => changerQuantite(tapee, qte, contexte), depart);

  it("follows the quantity, also through an emptied field", () => {
    expect(taper(ligne, 12)).toMatchObject({ qte: 12, prix: 4800 });
    // Emptying the field leaves qtePrix at 12, so 4800 is still recognised as the catalogue's
    // price for 12 and becomes 5000 for 2.
    expect(taper(ligne, 12, undefined, 2)).toMatchObject({ qte: 2, prix: 5000 });
    expect(taper(ligne, 12, 0, 2)).toMatchObject({ qte: 2, prix: 5000 });
  });

  it("stays once it was typed, or when the catalogue has none", () => {
    // 4900 isn't the catalogue's price for the one unit it was held for, so it counts as typed and
    // no later quantity moves it.
    expect(taper({ ...ligne, prix: 4900 }, 12, 1).prix).toBe(4900);
    expect(taper({ ...ligneLibre(" Pose ", "b"), prix: 700 }, 3)).toMatchObject({ nom: "Pose", prix: 700 });
    // The article isn't in the catalogue, so no price is found and the line keeps its 5000.
    expect(taper({ ...ligne, produitId: "produit:disparu" }, 12).prix).toBe(5000);
  });

  it("is that of all the units of an article added again", () => {
    // 9 and 1 make 10, which reaches the wholesale step: the line under key "a" is repriced to
    // 4800 and no line "b" appears.
    const [longue, ...autres] = ajouterProduit(
      [{ ...ligne, qte: 9, qtePrix: 9 }],
      ciment,
      { quantite: 1, cle: "b" },
      contexte,
    );
    expect([longue, autres]).toMatchObject([{ cle: "a", qte: 10, prix: 4800 }, []]);
  });
});

describe("the client found for a name", () => {
  // One line at the catalogue's price, one with a typed price, and one of its own words that no
  // catalogue can price.
  const lignes = [ligne, { ...ligne, cle: "b", prix: 4900 }, { ...ligneLibre("Pose", "c"), prix: 700 }];
  const prixDe = (saisi: Partial<DevisSaisi>) => saisi.lignes?.map(({ prix }) => prix);
  const grossiste = client({ _id: "client:2", tarif: "gros", telephone: "699", niu: "M02" });

  it("brings their details, which leave with them, and leaves typed ones", () => {
    const avec = saisir({ nom: "Awa", adresse: "Marché" });
    const rempli = { ...avec, ...reprendreClient(avec, grossiste, undefined, contexte) };
    expect(rempli).toMatchObject({ telephone: "699", niu: "M02", adresse: "Marché" });
    // The phone still equals that of the client before, so it is replaced. The new client has no
    // niu, so "M02" is emptied rather than left with the wrong person.
    expect(reprendreClient(rempli, client({}), grossiste, contexte)).toMatchObject({
      telephone: "677",
      niu: "",
      adresse: "Marché",
      connu: { nom: "Awa", clientId: "client:1" },
    });
    expect(reprendreClient({ ...rempli, telephone: "655" }, undefined, grossiste, contexte)).toMatchObject({
      telephone: "655",
      niu: "",
      connu: { nom: "Awa" },
    });
  });

  it("sets every price of the catalogue to their level, which the next client doesn't keep", () => {
    const aGros = { ...vide, ...reprendreClient(saisir({ lignes }), grossiste, undefined, contexte) };
    // A client with a level overrides even the typed 4900. The free line has no catalogue price
    // and stays at 700.
    expect(prixDe(aGros)).toEqual([4500, 4500, 700]);
    // 4500 is what the client before paid, so it follows the new client back to 5000. Without
    // passing that client, it would pass for a typed price.
    expect(prixDe(reprendreClient(aGros, client({}), grossiste, contexte))).toEqual([5000, 5000, 700]);
    expect(prixDe(reprendreClient(saisir({ lignes }), client({}), undefined, contexte))).toEqual([
      5000, 4900, 700,
    ]);
    // The key must be absent, not undefined: the result is spread over the form and would
    // otherwise wipe its lines.
    expect(reprendreClient(aGros, undefined, grossiste, contexte)).not.toHaveProperty("lignes");
  });
});

it.each<[string, Partial<DevisSaisi>, object]>([
  ["nothing", {}, { nom: "Indiquez le nom du client.", lignes: "au moins un article" }],
  [
    "a line without a quantity",
    { nom: "Awa", lignes: [{ ...ligne, qte: 0 }] },
    { lignes: expect.any(String) },
  ],
  ["a line without a name", { nom: "Awa", lignes: [ligneLibre(" ", "")] }, { lignes: expect.any(String) }],
  ["a discount of all", { nom: "Awa", lignes: [ligne], remise: 5000 }, {}],
  [
    "a discount of more",
    { nom: "Awa", lignes: [ligne], remise: 5001 },
    { remise: "La remise dépasse le total des articles (5000)." },
  ],
])("with %s, a quote says what it lacks", (_, champs, attendu) => {
  // Fields that pass hold false, so they are dropped before comparing. A discount of 5000 on 5000
  // passes; 5001 doesn't.
  const refus = Object.entries(refusDevis(saisir(champs), String)).filter(([, texte]) => texte);
  expect(Object.fromEntries(refus)).toEqual(attendu);
});

it("stores what was filled, and takes it up again to be changed", () => {
  const saisi = saisir({
    nom: " Awa ",
    connu: { nom: "AWA", clientId: "client:1" },
    niu: "m01",
    entreprise: "  ",
    lignes: [ligne],
    validiteJours: undefined,
    objet: "Villa",
  });
  const champs = champsDevis(saisi);
  // The trip through JSON drops undefined keys, as the discount of 0 becomes. The emptied validity
  // is stored as 1 day.
  expect(JSON.parse(JSON.stringify(champs))).toEqual({
    client: { nom: "Awa", clientId: "client:1", niu: "M01" },
    objet: "Villa",
    lignes: [{ produitId: "produit:ciment", nom: "Ciment", prix: 5000, qte: 1 }],
    validiteJours: 1,
  });
  // Checked before JSON can hide anything: the client object itself must not carry undefined keys.
  expect(Object.keys(champs.client)).toEqual(["nom", "clientId", "niu"]);
  expect(champsDevis(valeursDevis(champs as unknown as Devis, () => "a"))).toEqual(champs);
  // The found client belongs to the name that was looked for. Once the name differs by more than
  // case, the link is not stored.
  expect(champsDevis({ ...saisi, nom: "Awa Ndiaye" }).client).not.toHaveProperty("clientId");
});
