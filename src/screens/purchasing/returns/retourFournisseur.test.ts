/*
 * Checks that a return whose write fails can be tried again with the same cle, without taking the
 * goods out twice. It runs once with the failed write leaving nothing behind and once with the
 * movement already stored, then expects the same final stock and a single journal entry.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import type { RetourSaisi } from "@/domain/purchasing/retoursFournisseurs";
import { stockCourant } from "@/domain/stock/niveaux";
import { journal, panneEcriture } from "@/writers/baseEssai";
import { enregistrerReception } from "@/writers/purchasing/receptions";
import { rendreAuFournisseur, verifierRetourFournisseur } from "./retourFournisseur";

appareilNeuf();

const AWA = "utilisateur:awa" as const;
const articleId = "article:ciment";

/**
 * Reloads the store before reading. This matters beyond the figure itself: the next check looks
 * for the first try's movement in that same store.
 */
async function enStock() {
  await donneesLocales.getState().charger();
  return stockCourant(donneesLocales.getState()).get(articleId)?.quantite;
}

test.each([false, true])(
  "all that was left goes back once, though the first try broke off (written: %s)",
  async (ecrit) => {
    await baseCatalogue.put({
      _id: articleId,
      type: "article",
      nom: "Ciment",
      unite: "sac",
      actif: true,
      cout: 0,
      creeLe: "2020-01-01T00:00:00.000Z",
    } as never);
    // The cost of 4 500 comes from this delivery, as the article itself is created with a cost of
    // 0.
    await enregistrerReception({ lignes: [{ articleId, quantite: 5, cout: 4500 }] }, [], AWA, nouvelId());
    expect(await enStock()).toBe(5);

    const cle = nouvelId();
    const retour: RetourSaisi = {
      fournisseur: "Quincaillerie",
      lignes: [{ cle: "1", articleId, quantite: 5, series: "" }],
      avoir: undefined,
      motif: "",
    };
    expect(Object.values(verifierRetourFournisseur(retour, cle)).some(Boolean)).toBe(false);
    panneEcriture("Disque plein", "mouvement", ecrit);
    await expect(rendreAuFournisseur(retour, AWA, cle)).rejects.toThrow("Disque plein");
    // If the movement was stored before the error, the 5 bags are already gone; otherwise all 5
    // remain.
    expect(await enStock()).toBe(ecrit ? 0 : 5);

    // With the stock at 0, this passes only because the movement of this cle is already known.
    expect(Object.values(verifierRetourFournisseur(retour, cle)).some(Boolean)).toBe(false);
    // The credit was left undefined, so it is worked out: 5 × 4 500 = 22 500.
    expect(await rendreAuFournisseur(retour, AWA, cle)).toMatchObject({ avoir: 22_500 });
    expect(await enStock()).toBe(0);
    // The first entry, from before the return, is skipped. The exact list proves that the retry
    // added no second line.
    expect((await journal()).slice(1)).toEqual([
      "stock.retourFournisseur | 5 × Ciment · Quincaillerie · avoir 22 500 F",
    ]);
    // A new cle has no movement behind it, so the ordinary rule applies: 5 asked for, 0 left.
    expect(verifierRetourFournisseur(retour, nouvelId()).lignes).toBe(
      "La quantité ne peut dépasser le stock.",
    );
  },
);
