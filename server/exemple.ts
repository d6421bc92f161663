/** The establishment that a new server starts with. */

import { randomBytes } from "node:crypto";
import type { DocumentCouch } from "./baseDocuments";
import { hacherPin, type Plateforme } from "./plateforme";

/** Staff of the example, with the PINs that the start command prints. */
export const EQUIPE = [
  { id: "awa", nom: "Awa Mbarga", role: "proprietaire", pin: "258025" },
  { id: "joel", nom: "Joël Etoundi", role: "gerant", pin: "417300" },
  { id: "mireille", nom: "Mireille Ngo", role: "caissier", pin: "963014" },
  { id: "idriss", nom: "Idriss Bello", role: "serveur", pin: "705128" },
  { id: "carine", nom: "Carine Fotso", role: "barman", pin: "380461" },
];

/**
 * A position in these lists becomes part of an id and sets the order of the categories, so an
 * entry added in the middle changes the ids of those after it.
 */
const CARTE: [string, "bar" | "cuisine", [string, number][]][] = [
  [
    "Plats",
    "cuisine",
    [
      ["Ndolé aux crevettes", 4500],
      ["Poulet DG", 5000],
      ["Poisson braisé", 6000],
      ["Eru et water-fufu", 3500],
    ],
  ],
  [
    "Accompagnements",
    "cuisine",
    [
      ["Plantain frit", 1000],
      ["Bâton de manioc", 500],
      ["Riz parfumé", 1000],
    ],
  ],
  [
    "Boissons",
    "bar",
    [
      ["Eau minérale 1,5 l", 1000],
      ["Jus de gingembre", 1000],
      ["Soda 33 cl", 700],
      ["Bière blonde 65 cl", 1200],
    ],
  ],
];

/**
 * Gathers the whole catalogue in memory and hands it over in one call at the end, with one
 * creation time for every document.
 */
export function creerExemple(plateforme: Plateforme) {
  const creeLe = plateforme.heure();
  const documents: DocumentCouch[] = [];
  // Returns the id it builds, so that a product can name the category added just before it.
  // `creeLe` and `appareil` come after the given fields and win over them.
  const ajouter = (type: string, cle: string, champs: Record<string, unknown>) => {
    documents.push({ _id: `${type}:${cle}`, type, ...champs, creeLe, appareil: "serveur" });
    return `${type}:${cle}`;
  };
  ajouter("parametres", "etablissement", {
    nom: "Le Palmier",
    ville: "Douala",
    secteur: "restauration",
    modules: ["restauration"],
    parametres: { pays: "CM", fuseau: "Africa/Douala", devise: "XAF", finJournee: 6, historique: 30 },
  });
  for (const { id, nom, role, pin } of EQUIPE) {
    // A salt for each person gives two equal PINs different hashes; the document holds the salt
    // and the hash, not the PIN.
    const sel = randomBytes(16).toString("hex");
    ajouter("utilisateur", id, { nom, role, sel, pinHash: hacherPin(pin, sel), actif: true });
  }
  // Ids follow the positions from 0: "Riz parfumé", third of the second category, is
  // `produit:p1-2` in `categorie:c1`.
  for (const [ordre, [nom, station, produits]] of CARTE.entries()) {
    const categorieId = ajouter("categorie", `c${ordre}`, { nom, station, ordre });
    for (const [i, [produit, prix]] of produits.entries())
      ajouter("produit", `p${ordre}-${i}`, { nom: produit, prix, categorieId, actif: true });
  }
  // Tables 3, 6, 9 and 12 get 2 places, the others 4; 9 to 12 stand on the terrace.
  for (let n = 1; n <= 12; n++)
    ajouter("table", `t${n}`, {
      nom: String(n),
      zone: n <= 8 ? "Salle" : "Terrasse",
      places: n % 3 ? 4 : 2,
      actif: true,
      ordre: n - 1,
    });
  return plateforme.creerEtablissement({ adresse: "le-palmier" }, documents);
}
