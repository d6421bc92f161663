/*
 * Makes database writes fail from a chosen rank on and looks at what is left. Acts that span
 * several documents must leave all of them or none, and catalogue changes cut off half-way must
 * leave no article without its product. The last test covers a write based on an outdated
 * revision, which has to be reported as a conflict.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { type Base, baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import type { Produit } from "@/core/data/documents/catalogue";
import { nouvelId } from "@/core/data/ecrireDocument";
import type { RemiseLot } from "@/domain/offers/promosLot";
import {
  enregistrerModeleGestion,
  enregistrerProduitGestion,
  suivreDepuisMenuGestion,
} from "./catalogue/gestionCatalogue";
import { ecrireEnLot } from "./ecriture";
import { cloturerCommandes, creerEmporter, ouvertureCommande, ouvertureComptoir } from "./orders/commandes";
import { envoyerLignes } from "./orders/lignes";
import { reglerFournisseur } from "./purchasing/comptesFournisseurs";
import { envoyerCommandeCaisse } from "./service/envoisCaisse";
import { mouvementConsigne } from "./stock/mouvements";
import { demarrerSeance } from "./workshop/seances";

const AWA = "utilisateur:awa" as const;

// The products below are filed under the first category, and the last test moves one to the
// second.
appareilNeuf("categorie:1", "categorie:2");

/**
 * Takes the type from the prefix of each id. `allDocs` sorts by id, so the expected lists below
 * are in alphabetical order; audit entries are left out.
 */
const types = async (base: Base) =>
  (await base.allDocs()).rows.map(({ id }) => id.split(":")[0]).filter((type) => type !== "audit");

type Ecrire = (requete: unknown, options: unknown, fin: (erreur: Error | null) => void) => void;

/** From the write of that rank on, nothing reaches the disk any more: the tab was closed, or it is full. */
function couper(base: Base, rang: number) {
  const interne = base as unknown as { _bulkDocs: Ecrire };
  // Taken before the spy is in place; read afterwards, it would be the replacement, which would
  // then call itself.
  const ecrire = interne._bulkDocs.bind(base);
  let ecritures = 0;
  // Ranks start at 1: with `rang` at 2 the first write goes through and the later ones fail, with
  // 1 none does. The error goes to the callback, as a real failure of the database would.
  vi.spyOn(interne, "_bulkDocs").mockImplementation((requete, options, fin) =>
    ++ecritures < rang ? ecrire(requete, options, fin) : fin(new Error("Plus de place")),
  );
}

const lot: RemiseLot = {
  promotion: { _id: "promotion:1", nom: "3 pour", remise: { type: "lot", quantite: 3, prix: 1_800 } },
  lots: 1,
  montant: 150,
  lignes: [{ ligneId: "ligne:1", qte: 3 }],
};
const lignes = [{ articleId: "article:casier", quantite: 1 }];
const eau = { produitId: "produit:eau", nom: "Eau", prix: 400, qte: 1, station: "bar" };
const robe = { nom: "Chemise", categorieId: "categorie:1", tailles: ["M"], couleurs: [], prix: 8_000 };

test.each<[string, () => Promise<unknown>, string[]]>([
  [
    "a bill and its first articles",
    () =>
      envoyerLignes(
        { _id: "commande:1", tableId: "table:1" },
        [eau],
        { parId: AWA, prefixe: "ligne:1" },
        ouvertureCommande({ tableId: "table:1", numero: 2, nom: "Chemise bleue", parId: AWA }, "commande:1"),
      ),
    ["commande", "commande_nom", "ligne"],
  ],
  [
    "a counter sale and what it sends to the till",
    () =>
      envoyerCommandeCaisse(
        { _id: "commande:1", tableId: "emporter:1" },
        [eau],
        { id: `envoi_caisse:${nouvelId()}`, libelle: "Comptoir 001", parId: AWA },
        ouvertureComptoir("001", AWA, "1"),
      ),
    ["commande", "emporter", "envoi_caisse"],
  ],
  [
    "a delivery, its order and its fee",
    () => creerEmporter({ mode: "livraison", numero: "001", client: { nom: "" } }, 500, AWA, nouvelId()),
    ["commande", "emporter", "ligne"],
  ],
  [
    "a game and its order",
    () =>
      demarrerSeance(
        { jeu: { _id: "ressource:billard", nom: "Billard" }, forfait: { minutes: 60, prix: 2_500 } },
        AWA,
        nouvelId(),
      ),
    ["commande", "ligne", "seance"],
  ],
  [
    "the closing of a bill and its offers",
    () => cloturerCommandes(["commande:1", "commande:2"], AWA, [lot]),
    ["cloture", "cloture", "remise"],
  ],
  [
    "a deposit and its crates",
    () =>
      mouvementConsigne(
        { sens: "entree", lignes, montant: 500 },
        { sessionId: "session:1", parId: AWA, valideParId: AWA },
        nouvelId(),
      ),
    ["mouvement", "mouvement_caisse"],
  ],
  [
    "a supplier paid from the drawer",
    () =>
      reglerFournisseur(
        { fournisseur: "Dépôt", montant: 900, mode: "especes" },
        AWA,
        {
          sessionId: "session:1",
          valideParId: AWA,
        },
        nouvelId(),
      ),
    ["mouvement_caisse", "reglement_fournisseur"],
  ],
])("%s are written together or not at all", async (_, ecrire, attendus) => {
  // At ranks 3 and 2 at least one write goes through, so the whole act must be there; at rank 1
  // nothing may be. An act split over two writes would show up at rank 2 with only a part of its
  // documents.
  for (let rang = 3; rang > 0; rang--) {
    couper(baseOperations, rang);
    // The act may succeed or fail depending on the rank; only what is stored counts.
    await ecrire().catch(() => {});
    vi.restoreAllMocks();
    // The rank is part of the compared value, so that a failing assertion tells which round it
    // belongs to.
    expect([rang, await types(baseOperations)]).toEqual([rang, rang > 1 ? attendus : []]);
    // Each rank starts from empty databases, or documents of the round before would be counted
    // again.
    await detruireBases();
    ouvrirBases();
  }
});

test("a failure half-way leaves no stock article behind, whose name would refuse the second try", async () => {
  const { id } = await enregistrerProduitGestion({ ...robe, nom: "Savon", actif: true }, AWA);
  const suivi = { produitId: id, unite: "pièce", seuil: 1, cout: 100 };
  for (const ecrire of [
    () => enregistrerModeleGestion({ ...robe, variantes: [{ taille: "M" }] }, AWA),
    () => suivreDepuisMenuGestion([suivi], AWA),
  ]) {
    // Only the first catalogue write goes through, so what remains shows which documents were
    // written together.
    couper(baseCatalogue, 2);
    await ecrire().catch(() => {});
    vi.restoreAllMocks();
  }
  const presents = (await types(baseCatalogue)).filter((type) => type !== "categorie");
  // One product is the soap created above. The model brings itself, a product and an article for
  // its single variant, and following the soap in stock brings the other article.
  expect(presents).toEqual(["article", "article", "modele", "produit", "produit"]);
});

test("a change that another one overtook is reported, not dropped", async () => {
  const { id } = await enregistrerProduitGestion({ ...robe, actif: true }, AWA);
  // Read before the price changes, so it still carries the older revision when it is written
  // below.
  const range: Produit = { ...(await baseCatalogue.get<Produit>(id)), categorieId: "categorie:2" };
  await enregistrerProduitGestion({ ...robe, _id: id, prix: 9_000, actif: true }, AWA);
  // A bulk write reports a conflict in the result of the document concerned and doesn't fail as a
  // whole, so `ecrireEnLot` has to turn it into a rejection.
  await expect(ecrireEnLot([range], baseCatalogue)).rejects.toMatchObject({
    status: 409,
  });
});
