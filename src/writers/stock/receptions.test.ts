/*
 * Breaks off the write of a delivery, tries it again with the same key, then reads back the stock
 * movements and the journal. Whether or not the first try reached the database, one delivery and
 * one return of empties must remain.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Mouvement } from "@/core/data/documents/stock";
import { nouvelId } from "@/core/data/ecrireDocument";
import { journal, lire, panneEcriture } from "../baseEssai";
import { enregistrerReception } from "./mouvements";

appareilNeuf();

test.each([false, true])(
  "a delivery whose write broke off is recorded once, with its empties (written: %s)",
  async (ecrit) => {
    // Drawn once, outside the closure, so that both tries pass the same key.
    const cle = nouvelId();
    const recevoir = () =>
      enregistrerReception(
        { lignes: [{ articleId: "article:biere", quantite: 48, cout: 300 }], fournisseur: "Brasseries" },
        [{ articleId: "article:vide", quantite: 40 }],
        "utilisateur:awa",
        cle,
      );
    // With `ecrit` true the failure comes after the documents are stored, so the second try has to
    // find them instead of adding to them.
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
