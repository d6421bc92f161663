import { expect, test } from "vitest";
import type { Ligne } from "@/core/data/documents/ventes";
import { listesEssai } from "@/core/data/listesEssai";
import { etatLigne } from "@/domain/orders/etatsLignes";
import { avancementParPoste, pretsAServir } from "./avancement";

const a = (heure: string) => `2025-03-10T${heure}:00.000Z`;
const ligne = (cle: string, heure: string, champs: Partial<Ligne> = {}): Partial<Ligne> => ({
  _id: `ligne:${cle}`,
  commandeId: "commande:1",
  tableId: "table:1",
  nom: cle,
  qte: 1,
  station: "cuisine",
  parId: "utilisateur:awa",
  creeLe: a(heure),
  ...champs,
});
const etat = (cle: string, statut: "preparation" | "prete" | "servie", heure: string, parId = "p") => ({
  ligneId: `ligne:${cle}`,
  statut,
  parId,
  creeLe: a(heure),
});

test("what is ready is grouped by send for who took it or serves its bill", () => {
  const pretes = ["poulet", "eau1", "eau2", "menu", "comptoir", "ancienne", "eric", "close", "autre"];
  const donnees = listesEssai({
    tables: [{ _id: "table:1", nom: "T1" }],
    commandes: [
      { _id: "commande:1", tableId: "table:1", serveurId: "utilisateur:awa" },
      { _id: "commande:2", tableId: "table:1", serveurId: "utilisateur:eric", numero: 2 },
      { _id: "commande:3", tableId: "table:1", serveurId: "utilisateur:awa" },
    ],
    clotures: [{ commandeId: "commande:3" }],
    lignes: [
      ligne("ancienne", "08:00"),
      ligne("poulet", "12:00"),
      ligne("eau1", "12:00", { nom: "Eau", qte: 2 }),
      ligne("eau2", "12:00", { nom: "Eau" }),
      ligne("menu", "12:00", { formule: true }),
      ligne("frites", "12:00"),
      ligne("comptoir", "12:00", { tableId: "comptoir" }),
      ligne("eric", "12:10", { parId: "utilisateur:eric" }),
      ligne("close", "12:20", { commandeId: "commande:3" }),
      ligne("autre", "12:20", { commandeId: "commande:2", parId: "utilisateur:eric" }),
    ],
    etats: [...pretes.map((cle) => etat(cle, "prete", "12:30")), etat("frites", "preparation", "12:30")],
  });
  expect(pretsAServir(donnees, "utilisateur:awa", a("09:00"))).toEqual([
    { cle: `commande:1|${a("12:00")}`, tableId: "table:1", table: "T1 · n° 1", articles: "1 poulet, 3 Eau" },
    { cle: `commande:1|${a("12:10")}`, tableId: "table:1", table: "T1 · n° 1", articles: "1 eric" },
  ]);
  expect(pretsAServir(donnees, undefined, "")).toEqual([]);
});

test("each station tells how far it is, since when and by whom", () => {
  const donnees = listesEssai({
    lignes: [
      ligne("menu", "12:00", { formule: true }),
      ligne("poulet", "12:00", { parentId: "ligne:menu" }),
      ligne("frites", "12:10"),
      ligne("riz", "12:05"),
      ligne("eau", "12:00", { station: "bar" }),
      ligne("jus", "12:20", { station: "bar" }),
      ligne("pizza", "12:00", { station: "four" }),
      ligne("annulee", "12:00", { station: "four" }),
      ligne("chicha", "12:00", { station: "terrasse" }),
    ],
    annulations: [{ ligneId: "ligne:annulee" }],
    etats: [
      etat("poulet", "preparation", "12:01", "paul"),
      etat("poulet", "prete", "12:15", "paul"),
      etat("frites", "preparation", "12:14", "grace"),
      etat("riz", "preparation", "12:12", "paul"),
      etat("eau", "prete", "12:02"),
      etat("eau", "servie", "12:04", "awa"),
      etat("jus", "prete", "12:25"),
      etat("pizza", "prete", "12:30"),
      etat("pizza", "servie", "12:31"),
    ],
  });
  const lignes = donnees.lignes.map((une) => ({ ...une, statut: etatLigne(donnees, une._id) }));
  const postes = avancementParPoste(lignes, donnees.etats, ["bar", "cuisine"]);
  expect(postes.map(({ articles, ...poste }) => poste)).toEqual([
    { station: "bar", etape: "prete", envoyeLe: a("12:00"), preteLe: a("12:25"), par: ["p"] },
    {
      station: "cuisine",
      etape: "preparation",
      envoyeLe: a("12:05"),
      prisLe: a("12:12"),
      par: ["paul", "grace"],
    },
    { station: "four", etape: "servie", envoyeLe: a("12:00"), preteLe: a("12:30"), par: ["p"] },
    { station: "terrasse", etape: "attente", envoyeLe: a("12:00"), par: [] },
  ]);
  expect(postes[1]?.articles.map(({ nom, pour }) => [nom, pour])).toEqual([
    ["poulet", "menu"],
    ["riz", undefined],
    ["frites", undefined],
  ]);
});
