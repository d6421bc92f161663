/*
 * Plays the sending of a transfer against a pretend server that keeps what it was sent and can
 * fail in two ways. Replication is a separate step that the test triggers by copying the server's
 * list into the local state, which lets it look at the time between a lost answer and the arrival
 * of the document.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import type { Mouvement } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ErreurApi, erreurHorsLigne } from "@/core/device/appelServeur";
import { EnvoiTransfert } from "./envoiTransfert";

/** Writes a transfer at each request, and answers as the test wants it. */
const serveur = vi.hoisted(() => ({ envois: [] as object[], echec: undefined as Error | undefined }));
vi.mock("@/core/device/apiGestion", () => ({
  apiGestion: {
    transfererStock: async ({ lignes }: { lignes: object[] }) => {
      // A failure with a non-zero status is thrown before the transfer is kept, as a refusal; one
      // without it is thrown after, as an answer lost on the way back.
      if (serveur.echec && "status" in serveur.echec && serveur.echec.status) throw serveur.echec;
      const numero = `TR-${serveur.envois.length + 1}`;
      const etablissement = { nom: "Bonapriso" };
      serveur.envois.push({ _id: numero, nature: "envoi", reference: numero, lignes, etablissement });
      if (serveur.echec) throw serveur.echec;
      return { numero, crees: [] };
    },
  },
}));
const repliquer = () => donneesLocales.setState({ mouvements: [...serveur.envois] as Mouvement[] });

const transfert = (quantite: number) => ({
  vers: { id: "e2", nom: "Bonapriso" },
  lignes: [{ articleId: "article:riz", quantite }],
});

test("goods whose transfer got no answer don't leave twice, and an earlier transfer of the same is another one", async () => {
  expect(await new EnvoiTransfert().envoyer(transfert(5))).toMatchObject({ numero: "TR-1" });
  repliquer();

  const envoi = new EnvoiTransfert();
  serveur.echec = erreurHorsLigne();
  await expect(envoi.envoyer(transfert(5))).rejects.toThrow("Serveur injoignable");
  serveur.echec = undefined;
  expect(envoi.estIncertain(transfert(5))).toBe(true);
  repliquer();
  // TR-2 has now been replicated and matches 5 units, so that doubt is lifted. Nothing matches 6
  // units, which stay uncertain.
  expect([envoi.estIncertain(transfert(5)), envoi.estIncertain(transfert(6))]).toEqual([false, true]);
  expect(await envoi.envoyer(transfert(5))).toMatchObject({ numero: "TR-2" });
  // TR-1 and TR-2 only: the last sending of 5 units found TR-2 locally and made no request.
  expect(serveur.envois).toHaveLength(2);

  const refuse = new EnvoiTransfert();
  serveur.echec = new ErreurApi(404, "introuvable", "Établissement introuvable.");
  await expect(refuse.envoyer(transfert(5))).rejects.toThrow("introuvable");
  // A 404 is an answer, so the goods surely did not leave and no doubt remains.
  expect(refuse.estIncertain(transfert(5))).toBe(false);
});
