/*
 * Checks that a table's minimum-spend complement shrinks as guests order, returns when an article
 * is withdrawn, and leaves payments already made intact. Tests write orders, lines, discounts and
 * payments through the real writers, run suivreComplements on a fresh reading of the lists, then
 * compare totals from another reading. Seeded tables supply the minimums, so the expected figures
 * depend on them.
 */
import "@/core/data/navigateurEssai";
import { beforeEach, expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type { Ligne, Paiement } from "@/core/data/documents/ventes";
import { tirerId } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import { minimumAddition, produitMinimum } from "@/domain/orders/minimumTable";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { cloturerAvecTicket } from "./cloturerAvecTicket";
import { fusionnerCommandes, ouvrirCommande } from "./commandes";
import { annulerLigne, envoyerLignes } from "./lignes";
import { suivreComplements } from "./minimumTable";
import { enregistrerPaiement } from "./paiementsEssai";
import { accorderRemise } from "./remises";

const AWA = "utilisateur:awa";

appareilNeuf();
// Gives table:1 a minimum of 100,000 and table:2 one of 50,000; the sums below start from these.
beforeEach(() =>
  baseCatalogue.bulkDocs(
    [100_000, 50_000].map((minimum, rang) => ({
      _id: `table:${rang + 1}`,
      type: "table",
      creeLe: "2025",
      nom: `VIP ${rang + 1}`,
      zone: "VIP",
      places: 8,
      actif: true,
      minimum,
    })) as never[],
  ),
);

test("what guests order takes the place of the complement, and a discount is theirs", async () => {
  const ouvrir = (tableId: string) => ouvrirCommande(tableId, AWA, 1, tirerId("commande"));
  const [commande, voisine] = [await ouvrir("table:1"), await ouvrir("table:2")];
  // A new prefix per call gives every article its own line id; under a reused prefix, rank 0 would
  // produce the same id again.
  const ajouter = (prix: number, vers = commande, produitId = "produit:champagne") =>
    envoyerLignes(
      vers,
      [{ produitId, nom: "", prix, qte: 1, station: produitId.startsWith("minimum") ? "minimum" : "bar" }],
      { parId: AWA, prefixe: tirerId("ligne") },
    );
  const retirer = (ligne: Ligne) =>
    annulerLigne(ligne, { motif: "Bouchonné", parId: AWA, valideParId: AWA }, tirerId("annulation"));
  const compte = async () => {
    // The lists are read again afterwards, because this pass may write withdrawals and new
    // complement lines that the first reading lacks.
    await suivreComplements(await lireListes());
    const donnees = await lireListes();
    const { consomme, manque } = minimumAddition(donnees, commande._id);
    return { consomme, manque, net: totauxCommande(donnees, commande._id).net };
  };

  await ajouter(60_000);
  expect(await compte()).toEqual({ consomme: 60_000, manque: 40_000, net: 60_000 });
  await accorderRemise(
    { commandeId: commande._id, montant: 10_000, motif: "Fidèle", parId: AWA, valideParId: AWA },
    tirerId("remise"),
  );
  await ajouter(40_000, commande, produitMinimum("table:1"));
  // The 10,000 discount lowers the net but not what counts as consumed: 60,000 + 40,000 - 10,000 =
  // 90,000.
  expect(await compte()).toEqual({ consomme: 60_000, manque: 0, net: 90_000 });
  // With 15,000 more, the complement drops to 25,000 and the net stays at 90,000. With 50,000
  // more, consumption reaches 110,000, no complement is left and the net is 100,000.
  for (const prix of [15_000, 50_000]) {
    const [champagne] = await ajouter(prix);
    expect(await compte()).toEqual({
      consomme: 60_000 + prix,
      manque: 0,
      net: Math.max(100_000, 60_000 + prix) - 10_000,
    });
    // It comes back with the bottle that had taken its place, and never beyond what was agreed.
    await retirer(champagne!);
    expect(await compte()).toEqual({ consomme: 60_000, manque: 0, net: 90_000 });
  }
  await ajouter(15_000);
  expect(await compte()).toEqual({ consomme: 75_000, manque: 0, net: 90_000 });

  // Paid together, each table has its own minimum.
  await ajouter(30_000, voisine);
  await ajouter(20_000, voisine, produitMinimum("table:2"));
  await fusionnerCommandes(voisine._id, commande._id, AWA, "");
  // The minimums add up to 150,000: 105,000 consumed plus 45,000 of complements, less the 10,000
  // discount, makes 140,000.
  expect(await compte()).toEqual({ consomme: 105_000, manque: 0, net: 140_000 });
  // Consumption of 155,000 now exceeds the joint 150,000, so only the discount comes off: 145,000.
  await ajouter(50_000);
  expect(await compte()).toEqual({ consomme: 155_000, manque: 0, net: 145_000 });
});

/** A table that asks 50,000 for itself, whose guests order and pay. */
async function attabler() {
  const commande = await ouvrirCommande("table:2", AWA, 1, tirerId("commande"));
  const ajouter = (prix: number, produitId = "produit:biere") =>
    envoyerLignes(
      commande,
      [{ produitId, nom: "", prix, qte: 1, station: produitId.startsWith("minimum") ? "minimum" : "bar" }],
      { parId: AWA, prefixe: tirerId("ligne") },
    );
  // Without `articles` the payment names no line; with them it settles the given lines.
  const payer = (montant: number, articles?: Paiement["articles"]) => {
    const paiement = { commandeId: commande._id, montant, caissierId: AWA, sessionId: "s" } as const;
    return enregistrerPaiement({ ...paiement, mode: "especes", articles }, undefined, tirerId("paiement"));
  };
  return { commande, ajouter, payer };
}

test("a complement that a guest has paid by itself stays, whatever the others order", async () => {
  const { commande, ajouter, payer } = await attabler();
  await ajouter(20_000);
  const [complement] = await ajouter(30_000, produitMinimum("table:2"));
  await payer(30_000, [{ ligneId: complement!._id, qte: 1 }]);
  await ajouter(10_000);
  await suivreComplements(await lireListes());
  // Consumption of 30,000 would need only 20,000 of complement, but the paid 30,000 line stays
  // whole, so the net is 60,000 and 30,000 is still due.
  expect(totauxCommande(await lireListes(), commande._id)).toMatchObject({ net: 60_000, reste: 30_000 });
});

test("a settled bill owes nothing for what a waiter out of touch had served within the minimum", async () => {
  const { commande, ajouter, payer } = await attabler();
  await ajouter(2_000);
  await ajouter(48_000, produitMinimum("table:2"));
  await payer(50_000);
  await cloturerAvecTicket(await lireListes(), commande._id, AWA);
  // Servings add up across the rounds: 7,000 consumed is still within the 50,000 paid, then 67,000
  // leaves 17,000 due. The second pass in each round must not change the result of the first.
  for (const [servi, reste] of [
    [5_000, 0],
    [60_000, 17_000],
  ] as const) {
    await ajouter(servi);
    await suivreComplements(await lireListes());
    await suivreComplements(await lireListes());
    expect(totauxCommande(await lireListes(), commande._id)).toMatchObject({ reste, enTrop: 0 });
  }
  // An owner who asks less from now on gives nothing back of it.
  await baseCatalogue.put({ ...((await baseCatalogue.get("table:2")) as object), minimum: 10_000 } as never);
  await suivreComplements(await lireListes());
  expect(totauxCommande(await lireListes(), commande._id)).toMatchObject({ reste: 17_000, enTrop: 0 });
});
