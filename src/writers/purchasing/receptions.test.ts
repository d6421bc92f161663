/*
 * Checks that goods enter the stock once even when their receipt is written several times. One
 * test repeats a delivery under the same key after a failed write; the other receives one transfer
 * on two devices that replicate afterwards. Both look at the stored movements, not only at what
 * the calls return.
 */
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf, ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import type { Mouvement, TransfertStock } from "@/core/data/documents/stock";
import { nouvelId } from "@/core/data/ecrireDocument";
import { transfertsAttendus } from "@/domain/stock/transferts";
import { journal, lire, panneEcriture } from "../baseEssai";
import { receptionnerTransfert } from "../stock/mouvements";
import { enregistrerReception } from "./receptions";

appareilNeuf();

// With `false` the write fails before anything is stored, with `true` after it: the retry has to
// complete the one and recognise the other.
test.each([false, true])(
  "a delivery whose write broke off is recorded once, with its empties (written: %s)",
  async (ecrit) => {
    // Drawn once, outside `recevoir`, so that both tries aim at the same ids. A key drawn inside
    // would turn the second try into another delivery.
    const cle = nouvelId();
    const recevoir = () =>
      enregistrerReception(
        { lignes: [{ articleId: "article:biere", quantite: 48, cout: 300 }], fournisseur: "Brasseries" },
        [{ articleId: "article:vide", quantite: 40 }],
        "utilisateur:awa",
        cle,
      );
    panneEcriture("Disque plein", "mouvement", ecrit);
    await expect(recevoir()).rejects.toThrow("Disque plein");
    await recevoir();
    const mouvements = await lire<Mouvement>("mouvement");
    expect(
      mouvements.map(({ nature, lignes, fournisseur }) => [nature, lignes[0]?.quantite, fournisseur]),
    ).toEqual([
      ["reception", 48, "Brasseries"],
      ["rendu", 40, "Brasseries"],
    ]);
    expect(await journal()).toEqual([
      "stock.reception | 1 article · Brasseries",
      "stock.rendu | 40 × article:vide · Brasseries",
    ]);
  },
);

test("a transfer received on two devices out of touch enters the stock once", async () => {
  const transfert: TransfertStock = {
    _id: "transfert_stock:abc",
    type: "transfert_stock",
    creeLe: "2027-03-12T08:00:00.000Z",
    numero: "TR-1",
    depuis: { nom: "Dépôt d’Akwa" },
    lignes: [{ articleId: "article:riz", nom: "Riz", quantite: 10, cout: 400 }],
  };
  const recevoir = (appareil: "terrasse" | "caisse", quantite: number) => {
    ouvrirAppareil(appareil);
    const lignes = [{ articleId: "article:riz", quantite, cout: 400 }];
    return receptionnerTransfert(transfert, lignes, undefined, "utilisateur:awa");
  };
  // Neither device knows of the other's receipt yet, so both accept it, with different quantities,
  // 10 and 9.
  expect([await recevoir("terrasse", 10), await recevoir("caisse", 9)]).toEqual([true, true]);
  await repliquerAppareils();
  // Once replicated, the receipt is known: a further one is turned down with `false`, not with an
  // error.
  expect(await recevoir("terrasse", 8)).toBe(false);
  const arrivees: Mouvement[][] = [];
  for (const appareil of ["terrasse", "caisse"] as const) {
    ouvrirAppareil(appareil);
    arrivees.push(await lire<Mouvement>("mouvement"));
  }
  // Both receipts have become one movement, the same on each device. Which quantity prevailed
  // isn't checked.
  expect(arrivees[0]).toHaveLength(1);
  expect(arrivees[1]).toEqual(arrivees[0]);
  expect(arrivees[0]?.[0]).toMatchObject({ etablissement: { nom: "Dépôt d’Akwa" }, reference: "TR-1" });
  expect(
    transfertsAttendus({ ...COLLECTIONS_VIDES, transfertsStock: [transfert], mouvements: arrivees[0]! }),
  ).toEqual([]);
  await viderAppareils();
});
