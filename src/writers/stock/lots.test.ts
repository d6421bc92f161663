/*
 * Takes one medicine through reception, sale, losses, a cancelled sale and a transfer, and checks
 * which lots each step notes. One lot is long expired and the other far from it, so the order in
 * which lots are taken shows in the result. The steps build on each other, and charger reloads the
 * local state from which the lots are chosen.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type { PartLot } from "@/core/data/documents/commun";
import type { LigneMouvement, Mouvement, TransfertStock } from "@/core/data/documents/stock";
import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { lotsEnStock } from "@/domain/stock/lotsEnStock";
import { annulerLigne, envoyerLignes } from "../orders/lignes";
import { enregistrerMouvementStock, receptionnerTransfert } from "./mouvements";

appareilNeuf();

const AWA = "utilisateur:awa";
const articleId = "article:doliprane";
const nommer = (lots: readonly PartLot[] = []) => lots.map(({ lot = "?", qte }) => `${lot} ${qte}`);
const enRayon = async () => {
  await charger();
  return nommer(lotsEnStock(donneesLocales.getState()));
};

test("whatever leaves the shelf or comes back notes its lots", async () => {
  // An early creation date puts the reception after it, so that the stock level counts the goods.
  const creeLe = "2020-01-01T00:00:00.000Z";
  const fiche = { _id: articleId, type: "article", nom: "Doliprane", perissable: true, actif: true, cout: 1 };
  await baseCatalogue.put({ ...fiche, creeLe } as never);
  const recus = [
    { articleId, quantite: 5, lot: "VIEUX", peremption: "2021-01-01" as const },
    { articleId, quantite: 5, lot: "NEUF", peremption: "2099-01-01" as const },
  ];
  await enregistrerMouvementStock({ nature: "reception", lignes: recus }, AWA, tirerId("mouvement"));
  expect(await enRayon()).toEqual(["VIEUX 5", "NEUF 5"]);

  const composition = [{ articleId, quantite: 1 }];
  const article = { produitId: "p", nom: "Doliprane", prix: 500, qte: 2, station: "bar", composition };
  // Two products of one unit each take 2 from NEUF. VIEUX is first on the shelf but expired, so a
  // sale passes it by.
  const [ligne] = await envoyerLignes({ _id: "commande:1", tableId: "comptoir" }, [article], {
    parId: AWA,
    prefixe: "ligne:1",
  });
  expect(nommer(ligne?.lots)).toEqual(["NEUF 2"]);
  await charger();

  const perdre = (motif: Mouvement["motif"], champs: Partial<LigneMouvement> = {}, cle = nouvelId()) =>
    enregistrerMouvementStock(
      { nature: "perte", motif, lignes: [{ articleId, quantite: 1, ...champs }] },
      AWA,
      `mouvement:${cle}`,
    );
  const pris = async (perte: Promise<Mouvement>) => nommer((await perte).lignes[0]?.lots);
  // A thief takes what is on sale, hence NEUF; a loss through expiry starts with the expired lot.
  expect(await pris(perdre("vol"))).toEqual(["NEUF 1"]);
  expect(await pris(perdre("peremption"))).toEqual(["VIEUX 1"]);
  // Without a named lot the motive "autre" would start with VIEUX; naming NEUF overrides that
  // order.
  const duLot = { articleId, lot: "NEUF", peremption: "2099-01-01", qte: 1 } as const;
  expect(await pris(perdre("autre", { lots: [duLot] }))).toEqual(["NEUF 1"]);
  await charger();
  const cle = nouvelId();
  // VIEUX has 4 left after the expiry loss, so these 3 units all come from it and leave 1.
  const premiere = await perdre("autre", { quantite: 3 }, cle);
  await charger();
  // A second press finds the first, which has changed the shelf.
  expect(await perdre("autre", { quantite: 3 }, cle)).toMatchObject(premiere);

  const decision = { motif: "" as never, parId: AWA, valideParId: AWA } as const;
  // The cancelled sale gives back its 2 units to the lot they came from, NEUF.
  await annulerLigne(ligne as Ligne, { ...decision, misDeCote: true }, tirerId("annulation"));
  const lots = [{ articleId, lot: "AKWA", peremption: "2098-01-01", qte: 3 }];
  const transfert = {
    _id: "transfert_stock:1",
    numero: "T",
    depuis: { nom: "Akwa" },
    lignes: [{ articleId, lots }],
  };
  // Three units were sent but two were counted on arrival, so AKWA enters with 2.
  await receptionnerTransfert(
    transfert as unknown as TransfertStock,
    [{ articleId, quantite: 2 }],
    undefined,
    AWA,
  );
  // VIEUX: 5 − 1 − 3 = 1. NEUF: 5 − 2 sold − 1 stolen − 1 named + 2 returned = 3.
  expect(await enRayon()).toEqual(["VIEUX 1", "AKWA 2", "NEUF 3"]);
});
