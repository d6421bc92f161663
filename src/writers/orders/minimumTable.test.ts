import "@/core/data/navigateurEssai";
import { beforeEach, expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import { tirerId } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import { minimumAddition, produitMinimum } from "@/domain/orders/minimumTable";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { fusionnerCommandes, ouvrirCommande } from "./commandes";
import { envoyerLignes } from "./lignes";
import { reduireComplements } from "./minimumTable";
import { accorderRemise } from "./remises";

const AWA = "utilisateur:awa";

appareilNeuf();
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
  const ajouter = (prix: number, vers = commande, produitId = "produit:champagne") =>
    envoyerLignes(
      vers,
      [{ produitId, nom: "", prix, qte: 1, station: produitId.startsWith("minimum") ? "minimum" : "bar" }],
      { parId: AWA, prefixe: tirerId("ligne") },
    );
  const compte = async () => {
    await reduireComplements(await lireListes());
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
  expect(await compte()).toEqual({ consomme: 60_000, manque: 0, net: 90_000 });
  await ajouter(15_000);
  expect(await compte()).toEqual({ consomme: 75_000, manque: 0, net: 90_000 });

  // Paid together, each table has its own minimum.
  await ajouter(30_000, voisine);
  await ajouter(20_000, voisine, produitMinimum("table:2"));
  await fusionnerCommandes(voisine._id, commande._id, AWA, "");
  expect(await compte()).toEqual({ consomme: 105_000, manque: 0, net: 140_000 });
  await ajouter(50_000);
  expect(await compte()).toEqual({ consomme: 155_000, manque: 0, net: 145_000 });
});
