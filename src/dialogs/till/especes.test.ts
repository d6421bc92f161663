/*
 * Runs refusEspeces on the local store, first with no session, then with one opened on a float of
 * 500. The steps share one session id and depend on their order.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import { ouvrirSession } from "@/writers/till/caisse";
import { type Especes, refusEspeces } from "./especes";

appareilNeuf();

test("a drawer gives what it holds, and takes what is brought", async () => {
  const sessionId = tirerId("session");
  const id = tirerId("mouvement_caisse");
  const refus = (montant: number, champs?: Partial<Especes>) =>
    refusEspeces({ montant, id, sessionId, insuffisant: (attendues) => `${attendues} F`, ...champs });
  // No open session has this id yet, so the refusal comes before a balance is worked out.
  expect(refus(100)).toBe("Ouvrez votre caisse.");
  await ouvrirSession("utilisateur:awa", 500, {}, sessionId);
  // refusEspeces looks for sessions in the store, so the lists are read into it first.
  donneesLocales.setState(await lireListes());
  // The whole 500 may leave, 501 is one too many, and 0 returns before the drawer is looked at.
  expect([500, 501, 0].map((montant) => refus(montant))).toEqual([undefined, "500 F", undefined]);
  // Cash brought in counts as 0 leaving, so 501 passes.
  expect(refus(501, { sens: "entree" })).toBeUndefined();
  expect(refus(501, { insuffisant: undefined })).toBe("Le tiroir ne contient pas assez d’espèces.");
});
