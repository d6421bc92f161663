/*
 * Checks the day's summary together with its neighbours: the hourly slots, the articles sold and
 * the recap of a station. Documents are placed by a number of hours after the start of a 24-hour
 * day, with some just outside it to test the bounds. Most expected amounts are small sums that can
 * be redone by hand, chosen so that rounding, cancelled lines or missing products would show.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { nomAvecMesure, texteQuantiteArticle } from "@/domain/catalogue/articleCompte";
import { recapStation } from "@/domain/service/recapStation";
import { articlesVendus } from "./articlesVendus";
import { resumeJournee } from "./resumeJournee";
import { fenetreTranches, tranchesHoraires } from "./tranchesHoraires";

const [DEBUT, FIN] = ["2027-03-12T05:00:00.000Z", "2027-03-13T05:00:00.000Z"];
/**
 * Takes hours since `DEBUT`, not clock hours. Fractions and negative values work: `le(-0.001)` is
 * 3.6 seconds before the day.
 */
const le = (heure: number) => new Date(Date.parse(DEBUT) + heure * 3_600_000).toISOString();
const creeLe = le(4);

test("a day counts what was paid from its first instant to the next day's, tabs included and returns taken off", () => {
  const { chiffreAffaires, additions, panierMoyen, modes, prepaye, ardoises, avances, retours } =
    resumeJournee(
      listesEssai({
        paiements: [
          { creeLe: le(-0.001), commandeId: "veille", montant: 9_999, mode: "especes" },
          { creeLe: DEBUT, commandeId: "a", montant: 3_000, mode: "especes" },
          { creeLe, commandeId: "a", montant: 500, mode: "cheque" },
          { creeLe, commandeId: "b", montant: 2_000, mode: "ardoise" },
          { creeLe, commandeId: "b", montant: 800, mode: "ardoise", prepaye: true },
          { creeLe: FIN, commandeId: "lendemain", montant: 9_999, mode: "especes" },
        ],
        reglements: [
          { creeLe, montant: 1_500, mode: "momo" },
          { creeLe, montant: 10_000, mode: "momo", nature: "prepaiement" },
        ],
        retours: [{ creeLe, montant: 299 }],
      }),
      DEBUT,
      FIN,
    );
  // Sales are 3000 + 500 + 2000 + 800 - 299 = 6001, over the two bills "a" and "b"; the average of
  // 3000.5 is rounded to 3001. The 1500 that settles a tab isn't added, as the sale on the tab is
  // already counted, and neither is the advance. A payment exactly at `DEBUT` counts, one exactly
  // at `FIN` doesn't.
  expect({ chiffreAffaires, additions, panierMoyen, prepaye, ardoises, avances, retours }).toEqual({
    chiffreAffaires: 6_001,
    additions: 2,
    panierMoyen: 3_001,
    prepaye: 800,
    ardoises: { accordees: 2_000, reglees: 1_500 },
    avances: 10_000,
    retours: { nombre: 1, montant: 299 },
  });
  // The tab row leaves out the prepaid 800, and mobile money stays at 0 because settlements aren't
  // sales. The return isn't taken off any mode.
  expect(modes.map(({ mode, montant }) => [mode, montant])).toEqual([
    ["especes", 3_000],
    ["momo", 0],
    ["carte", 0],
    ["cheque", 500],
    ["ardoise", 2_000],
  ]);
});

test("what was sold is ranked by article, category and author, each line rounded as on its ticket", () => {
  const ligne = (_id: string, produitId: string, prix: number, qte: number, champs = {}) => ({
    _id,
    creeLe,
    produitId,
    nom: produitId,
    prix,
    qte,
    parId: "utilisateur:awa" as const,
    ...champs,
  });
  // The line "annulee" is cancelled twice, with the later cancellation written first, and its
  // component "servie" is cancelled too.
  const resume = resumeJournee(
    listesEssai({
      categories: [
        { _id: "boissons", nom: "Boissons" },
        { _id: "bieres", nom: "Bières", parentId: "boissons" },
      ],
      produits: [
        { _id: "33", categorieId: "bieres" },
        { _id: "coca", categorieId: "boissons" },
        { _id: "tissu", categorieId: "disparue" },
      ],
      lignes: [
        // Cut at the counter, then sold from a quote.
        ligne("l1", "tissu", 500, 1, { poids: 1.5, mesure: { unite: "m", prix: 333 } as const }),
        ligne("l2", "tissu", 333, 1.5, {
          parId: "utilisateur:paul" as const,
          mesure: { unite: "m", prix: 333 } as const,
        }),
        ligne("l3", "33", 600, 4, { promotion: { id: "happy", nom: "Happy hour", prixNormal: 800 } }),
        ligne("l4", "coca", 500, 3),
        ligne("l5", "coca", 0, 2, { diluant: true }),
        ligne("annulee", "33", 800, 9),
        ligne("servie", "coca", 0, 9, { parentId: "annulee" }),
        { ...ligne("hier", "33", 800, 9), creeLe: le(-1) },
      ],
      annulations: [
        { creeLe: le(7), ligneId: "annulee", motif: "Erreur, d'une autre caisse" },
        { creeLe: le(6), ligneId: "annulee", motif: "Erreur" },
        { creeLe: le(6), ligneId: "servie", motif: "Erreur" },
      ],
      remises: [
        { creeLe: le(5), montant: 200, motif: "Geste" },
        { creeLe: le(5.5), montant: 500, motif: "Forfait 12", forfait: {} as never },
        {
          creeLe,
          montant: 300,
          lot: { promotionId: "lot", nom: "3 pour 2", lots: 1, lignes: [{ ligneId: "l4", qte: 3 }] },
        },
      ],
    }),
    DEBUT,
    FIN,
  );
  // Tissu was sold once as a piece cut to 1.5 m for 500, and once as 1.5 × 333 = 499.5, rounded to
  // 500: 3 m for 1000. The cancelled 9 and those of the day before don't count, and mixers keep a
  // row of their own.
  expect(
    resume.produits.map(({ cle, total, ...vendu }) => [cle, texteQuantiteArticle(vendu), total]),
  ).toEqual([
    ["33", "4", 2_400],
    ["coca", "3", 1_500],
    ["tissu", "3 m", 1_000],
    ["coca#", "2", 0],
  ]);
  // What was sold directly in a parent category gets its own detail row, so the details add up to
  // the total: 2400 + 1500 = 3900. Tissu points to a category that doesn't exist and goes under
  // "Sans catégorie".
  expect(resume.categories).toEqual([
    {
      id: "boissons",
      nom: "Boissons",
      total: 3_900,
      detail: [
        { id: "bieres", nom: "Bières", total: 2_400 },
        { id: "boissons", nom: "Directement dans Boissons", total: 1_500 },
      ],
    },
    { id: "", nom: "Sans catégorie", total: 1_000, detail: [] },
  ]);
  // Awa has 500 + 2400 + 1500 = 4400; the mixers add nothing.
  expect(resume.vendeurs).toEqual([
    { id: "utilisateur:awa", total: 4_400 },
    { id: "utilisateur:paul", total: 500 },
  ]);
  // Happy hour gave up (800 - 600) × 4 = 800. For the lot, the discount is taken off its sales:
  // 1500 - 300 = 1200.
  expect(resume.promotions).toEqual([
    { id: "happy", nom: "Happy hour", qte: 4, ventes: 2_400, reduction: 800 },
    { id: "lot", nom: "3 pour 2", qte: 3, ventes: 1_200, reduction: 300 },
  ]);
  const { remises, forfaits, operationsSensibles } = resume;
  // Discounts are 200 + 500, with the 500 of the package also given apart, while the 300 of the
  // lot counts as a promotion. The two cancellations of one line give a single sensitive
  // operation, the earlier one, and that of the component gives none.
  expect([remises, forfaits, operationsSensibles.map(({ motif }) => motif)]).toEqual([
    700,
    500,
    ["Geste", "Forfait 12", "Erreur"],
  ]);
});

test("the VAT of a day has the rate of its tickets, whatever it is today", () => {
  const taux = (...tickets: object[]) =>
    resumeJournee(listesEssai({ tickets: tickets.map((ticket) => ({ creeLe, ...ticket })) }), DEBUT, FIN)
      .tauxTva;
  // A ticket without VAT gives a rate of 0, but a day without tickets gives undefined.
  expect([taux({ tva: { taux: 10 } }), taux({}), taux()]).toEqual([10, 0, undefined]);
});

test("packs, weights and single pieces are one row, under the name and in the unit of their article", () => {
  const ligne = (produitId: string, nom: string, champs = {}) => ({
    _id: nom,
    commandeId: "a",
    creeLe,
    produitId,
    nom,
    prix: 500,
    qte: 1,
    station: "bar",
    ...champs,
  });
  // One pack counts as six pieces, while `prix` remains the price of the whole pack.
  const pack = { unite: { nom: "Pack de 6", quantite: 6 } };
  const donnees = listesEssai({
    produits: [
      { _id: "eau", nom: "Eau 1,5 L" },
      { _id: "riz", nom: "Riz", parPoids: true },
    ],
    lignes: [
      ligne("eau", "Eau · Pack de 6", { ...pack, prix: 2_200 }),
      ligne("eau", "Eau"),
      ligne("riz", "Riz · 1,250 kg", { poids: 1.25 }),
      ligne("riz", "Riz · 500 g", { poids: 0.5 }),
      ligne("parti", "Jus · Pack de 6", pack),
    ],
  });
  // Water is 6 + 1 = 7 pieces for 2200 + 500. Rice is 1.25 + 0.5 = 1.75 kg for 500 + 500, the
  // price being that of each weighed bag. "parti" has no product, so its name is that of the line
  // without the pack.
  const attendus = [
    ["Eau 1,5 L", 7, 2_700],
    ["Riz (kg)", 1.75, 1_000],
    ["Jus", 6, 500],
  ];
  // The three functions must give the same rows in the same order, so a change in how one of them
  // groups articles shows here.
  for (const articles of [
    resumeJournee(donnees, DEBUT, FIN).produits,
    articlesVendus(
      donnees,
      () => true,
      () => "",
    ),
    recapStation(donnees, "bar", { debut: DEBUT, fin: FIN }, []).articles,
  ])
    expect(articles.map((article) => [nomAvecMesure(article), article.qte, article.total])).toEqual(attendus);
});

// The window keeps at least eight slots and moves back inside the day at its ends: 0.5 h gives 0
// to 7, and 23.9 h gives 16 to 23. Payments further apart get one slot of margin on each side, so
// 3 h and 17 h give 2 to 18.
test.each([
  { heures: [], fenetre: [] },
  { heures: [0.5], fenetre: [0, 7] },
  { heures: [23.9], fenetre: [16, 23] },
  { heures: [10], fenetre: [6, 13] },
  { heures: [3, 17], fenetre: [2, 18] },
])("payments at $heures h of the day are drawn over the slots $fenetre", ({ heures, fenetre }) => {
  const paiements = heures.map((heure) => ({ creeLe: le(heure), montant: 100 }));
  const tranches = tranchesHoraires(paiements, DEBUT, 6);
  const dessinees = fenetreTranches(tranches);
  // With no payment both sides come down to 0, which avoids comparing slots that don't exist.
  expect(dessinees.length && [dessinees[0], dessinees.at(-1)]).toEqual(
    fenetre.length && fenetre.map((rang) => tranches[rang]),
  );
  // Slots bear clock hours and the day starts at 6, so a payment at 23.9 h is in slot (6 + 23) %
  // 24 = 5.
  expect(tranches.filter(({ nb }) => nb).map(({ h }) => h)).toEqual(
    heures.map((heure) => (6 + Math.floor(heure)) % 24),
  );
});
