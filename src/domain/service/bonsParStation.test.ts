/*
 * Checks how lines become one slip per station, and how the author of an order is named on it. The
 * first test passes plain lines with their states already set, so it needs no lists; the second
 * needs users only.
 */
import { expect, test } from "vitest";
import { auteurNomFonction } from "@/core/access/libellesRoles";
import { listesEssai } from "@/core/data/listesEssai";
import { bonsParStation, datesEnvoiLignes, type LigneDeBon } from "./bonsParStation";

/**
 * Own fields come last and so override the defaults, including the 19:00 send time.
 */
const ligne = (_id: string, station: string, champs: Partial<LigneDeBon> = {}): LigneDeBon => ({
  _id,
  type: "ligne",
  commandeId: "c",
  tableId: "t",
  produitId: _id,
  nom: _id,
  prix: 0,
  qte: 1,
  creeLe: "2025-03-10T19:00:00.000Z",
  station,
  ...champs,
});
const TARD = "2025-03-10T20:00:00.000Z";

test("each station gets what it has to prepare, with what it goes with", () => {
  // Dessert is written first but sent last, to show that time decides and not the place in the
  // list.
  const lignes = [
    ligne("dessert", "glacier", { creeLe: TARD }),
    ligne("menu", "cuisine", { formule: true }),
    ligne("poulet", "cuisine", { parentId: "menu", note: "bien cuit" }),
    ligne("soda", "bar", { parentId: "menu", qte: 2 }),
    ligne("cafe", "bar", { creeLe: TARD }),
    ligne("servi", "bar", { statut: "servie" }),
    ligne("annule", "cuisine", { statut: "annulee" }),
    ligne("course", "bar", { produitId: "frais:livraison" }),
    ligne("chicha", "ancien"),
  ];
  // The menu itself, the served and cancelled lines and the delivery fee make no article. "ancien"
  // isn't in the given order, so its slip comes last instead of being lost.
  const bons = bonsParStation(lignes, ["bar", "cuisine", "glacier"]);
  expect(
    bons.map(({ station, articles }) => [station, articles.map(({ _id, ...article }) => article)]),
  ).toEqual([
    [
      "bar",
      [
        { nom: "soda", qte: 2, pour: "menu" },
        { nom: "cafe", qte: 1 },
      ],
    ],
    ["cuisine", [{ nom: "poulet", qte: 1, note: "bien cuit", pour: "menu" }]],
    ["glacier", [{ nom: "dessert", qte: 1 }]],
    ["ancien", [{ nom: "chicha", qte: 1 }]],
  ]);
  // The third argument limits the slips to the stations named, whatever the order lists.
  expect(bonsParStation(lignes, ["bar", "cuisine"], ["cuisine"]).map(({ station }) => station)).toEqual([
    "cuisine",
  ]);
  // The latest send comes first.
  expect(datesEnvoiLignes(lignes)[0]).toBe(TARD);
});

test("a slip names who took the order by their own title, else by their role", () => {
  const donnees = listesEssai({
    utilisateurs: [
      { _id: "utilisateur:1", nom: "Awa", role: "caissier", fonction: " Cheffe de rang " },
      { _id: "utilisateur:2", nom: "Joël", role: "gerant", fonction: " " },
    ],
  });
  // Spaces around a title are trimmed, and a title of spaces alone gives way to the role. An
  // unknown id still gets a name, with an empty title.
  expect(
    ["utilisateur:1", "utilisateur:2", "utilisateur:3"].map((id) => auteurNomFonction(donnees, id)),
  ).toEqual([
    { nom: "Awa", fonction: "Cheffe de rang" },
    { nom: "Joël", fonction: "Gérant" },
    { nom: "Inconnu", fonction: "" },
  ]);
});
