/*
 * Checks how the activity journal is written, searched and summed up, and how the overview counts
 * the state of the menu. The entries hold plain text with raw amounts, codes and ids, and the
 * tests fix what a reader sees instead. Small hand-made lists stand in for the database, and the
 * settings and language are put back after each test.
 */
import "@/core/data/navigateurEssai";
import { afterEach, describe, expect, it } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { ajouterCatalogue, definirLangue } from "@/core/i18n/traduire";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import { etatCarte } from "@/dialogs/setup/etatCarte";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { activiteRecente } from "./ApercuGestion";
import { chercherJournal } from "./OngletJournal";
import { detailEvenementJournal, texteJournal } from "./texteJournal";

// Some tests switch the currency or the language, which are shared by the whole module; left in
// place, they would change the French texts expected by the next ones.
afterEach(() => {
  reglerEssai();
  definirLangue("fr");
});

/**
 * The ids used below point to these records. "table:partie" and "produit:parti" are absent on
 * purpose, to show that an id without a record is left as it is.
 */
const LISTES = {
  tables: [{ _id: "table:t1", nom: "Terrasse 1" }],
  produits: [{ _id: "produit:p1", nom: "Poulet braisé" }],
  sejours: [{ _id: "sejour:1", numero: "R-0001", client: { nom: "Ngo" } }],
  travaux: [{ _id: "travail:1", objet: "Écran cassé" }],
  utilisateurs: [{ _id: "utilisateur:awa" as const, nom: "Awa", role: "gerant" as const }],
};

describe("the details of the journal", () => {
  // The action decides how the detail is read: "(carte)" is a means of payment in a settlement but
  // part of the name in "table.creation". An unknown means such as "troc" keeps its brackets,
  // while the amount beside it is still formatted.
  it.each([
    ["12500 F (momo) · Awa", "paiement", "12 500 F · Mobile Money · Awa"],
    ["12 500 F (carte)", "ardoise.reglement", "12 500 F · Carte"],
    ["12500 F (troc)", "paiement", "12 500 F (troc)"],
    ["30000 F (especes) · Awa", "client.prepaiement", "30 000 F · Espèces · Awa"],
    ["Awa (caissier)", "utilisateur.role", "Awa · Caissier"],
    ["Étal (carte)", "table.creation", "Étal (carte)"],
    ["12 500 F — Fidélité", "remise", "12 500 F · Fidélité"],
    ["Riz : 900 F → 1250 F", "produit.modification", "Riz : 900 F → 1 250 F"],
    ["", "connexion", ""],
  ])("'%s' of %s", (detail, action, attendu) => {
    expect(texteJournal(detail, action)).toBe(attendu);
  });

  it("tell the reason of an act in the language of the reader", () => {
    ajouterCatalogue("en", { Retraite: "Retirement", Échange: "Exchange" });
    definirLangue("en");
    expect(texteJournal("Awa · Retraite", "personnel.sortie")).toBe("Awa · Retirement");
    // Only the end is compared, so the way English writes the amount doesn't matter here.
    expect(texteJournal("A-1 · P1-2 · 900 F · Échange", "retour")).toMatch(/ · Exchange$/);
    expect(texteJournal("Échange · Retraite", "table.creation")).toBe("Échange · Retraite");
  });

  it("write the amounts of another currency as that one does", () => {
    // The number in the detail counts the smallest unit of the currency: with two decimals, 150000
    // becomes 1 500,00, and the "F" of the stored text gives way to "Kz".
    reglerEssai({ parametres: { devise: "AOA" } });
    expect(texteJournal("150000 F (especes)", "paiement")).toBe("1 500,00 Kz · Espèces");
  });

  it.each([
    ["commande.ouverture", "table:t1 · n° 2", "Terrasse 1 · n° 2"],
    ["commande.ouverture", "comptoir", "Comptoir"],
    ["commande.ouverture", "table:partie", "table:partie"],
    ["produit.rupture", "produit:p1", "Poulet braisé"],
    ["produit.disponible", "produit:parti", "produit:parti"],
    ["sejour.arrivee", "sejour:1", "R-0001 · Ngo"],
    ["travail.pret", "travail:1", "Écran cassé"],
    ["caisse.sortie", "1500 F · Gaz : 2 bouteilles", "1 500 F · Gaz : 2 bouteilles"],
  ])("%s: '%s' is named", (action, detail, attendu) => {
    expect(detailEvenementJournal(listesEssai(LISTES), { action, detail })).toBe(attendu);
  });
});

describe("the list of the journal", () => {
  // Ranks 0 to 290 are cash withdrawals and 291 to 309 are sign-ins, so the 19 newest entries are
  // all sign-ins.
  const audits = Array.from({ length: 310 }, (_, rang) => ({
    action: rang > 290 ? "connexion" : "caisse.sortie",
    detail: `${rang} · Gaz`,
    parId: "utilisateur:awa" as const,
  }));
  const listes = listesEssai({ ...LISTES, audits });
  const details = (filtre: string) => chercherJournal(listes, filtre).map(({ detail }) => detail);

  it("shows the newest first, and finds the oldest, with or without accents", () => {
    expect(details("")).toHaveLength(310);
    expect(details("")[0]).toBe("309 · Gaz");
    // Case, outer spaces and accents are ignored on both sides. Rank 9 alone is expected, though
    // "19 · Gaz" and "109 · Gaz" also contain "9 · Gaz".
    expect(details(" SORTIE D'ESPECES 9 · gâz awa ")).toEqual(["9 · Gaz"]);
    expect(details("sortie d'espèces 310 · gaz")).toEqual([]);
  });

  it("leaves the sign-ins out of the overview, however many there are", () => {
    expect(activiteRecente(listes.audits).map(({ detail }) => detail)).toEqual(
      [290, 289, 288, 287, 286, 285].map((rang) => `${rang} · Gaz`),
    );
  });
});

it("the overview counts once an article that is both flagged and out of stock", () => {
  const composition = [{ articleId: "article:poulet", quantite: 1 }];
  const donnees = listesEssai({
    articles: [{ _id: "article:poulet", actif: true, unite: "piece", seuil: 0, cout: 0 }],
    inventaires: [{ lignes: [{ articleId: "article:poulet", compte: 0, theorique: 0, cout: 0 }] }],
    ruptures: [{ produitId: "produit:1" }],
    produits: [
      { _id: "produit:1", actif: true, composition, photo: "data:image/png;base64,AA==" },
      { _id: "produit:2", actif: true, composition },
      { _id: "produit:3", actif: true },
      { _id: "produit:4", actif: false, composition },
    ],
  });
  // Products 1 to 3 are active. Product 1 is flagged and its article is counted at 0, yet it adds
  // one; product 2 lacks the same article, which makes 2 unavailable. Products 2 and 3 have no
  // photo, and the inactive product 4 counts nowhere.
  expect(etatCarte(donnees.produits, donnees.ruptures, calculerStock(donnees))).toEqual({
    actifs: 3,
    indisponibles: 2,
    sansPhoto: 2,
  });
});
