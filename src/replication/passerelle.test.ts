/*
 * Copies operations both ways between a device and a real server while one chosen request per
 * round gets a meaningless answer, and checks that both sides still end with every document. Each
 * round adds one document on either side, arms one answer, starts both copies afresh, waits until
 * the answer was used and then compares the counts. Rounds share the same databases, so the counts
 * add up.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, it, vi } from "vitest";
import { baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import { oublierJetonPoste } from "@/core/device/appelServeur";
import { enregistrerPoste } from "@/core/device/poste";
import { demarrerServeur } from "../../server/serveur";
import { baseDistante } from "./baseDistante";
import { Envoi, envoyerEnContinu } from "./envoi";
import { repliquerEnContinu } from "./repliquer";

afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** What boxes, proxies and public networks say to anything. */
const REPONSES = [
  () => Response.json({}),
  () => Response.json(null),
  () => Response.json({ ok: true }),
  () => Response.json({ results: [], rows: [] }),
  () => new Response("<html>Wi-Fi</html>"),
  () => new Response(null, { status: 204 }),
  () => new Response("<html>Blocked</html>", { status: 403 }),
  () => Response.json({ error: "not_found" }, { status: 404 }),
];

it.each(["/jeton", "_local/", "_changes", "_bulk_get", "_revs_diff", "_bulk_docs"])(
  "loses nothing either way when something in between answers %s with nonsense",
  async (demande) => {
    const serveur = await demarrerServeur();
    const id = serveur.plateforme.etat.etablissements[0]!.id;
    const la = serveur.plateforme.operations(id);
    const poste = serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse);
    await enregistrerPoste({ api: serveur.adresse, ...poste } as never);
    ouvrirBases();
    // Waits between attempts run on the false clock and cost no real time; Date is not in the list
    // and stays real.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
    const reseau = fetch;
    let prochaine: (() => Response) | undefined;
    vi.stubGlobal("fetch", async (adresse: string, options: RequestInit = {}) => {
      // Disarmed once used, so the first matching request gets the nonsense and the next attempt
      // reaches the server.
      if (!prochaine || !adresse.includes(demande)) return reseau(adresse, options);
      const reponse = prochaine();
      prochaine = undefined;
      return reponse;
    });
    const distante = baseDistante(`${id}_operations`);
    const copier = () => [
      envoyerEnContinu(new Envoi(baseOperations, distante), baseOperations, () => {}),
      repliquerEnContinu(distante, baseOperations, {}),
    ];
    const plusTard = () => vi.advanceTimersByTimeAsync(5_000);
    for (const [n, reponse] of REPONSES.entries()) {
      la.ecrire([{ _id: `ligne:la-${n}`, type: "ligne" }]);
      await baseOperations.put({ _id: `ligne:ici-${n}`, type: "ligne" });
      // With no token kept, the copies have to ask for one again; otherwise the /jeton case could
      // wait in vain for its request.
      oublierJetonPoste();
      prochaine = reponse;
      // As after each change of network.
      const copies = copier();
      // Until the answer has been used, equal counts would prove nothing about it.
      await expect.poll(() => plusTard().then(() => prochaine)).toBeUndefined();
      const presents = async () => {
        await plusTard();
        return [la.ids().length, (await baseOperations.allDocs()).rows.length];
      };
      // After round n each side has written n + 1 documents and must hold the other's too: 2 in
      // round 0, 16 in round 7.
      await expect.poll(presents).toEqual([2 * n + 2, 2 * n + 2]);
      // Stopped before the next round, or older copies would run beside the new ones and could
      // take its answer.
      for (const arreter of copies) arreter();
    }
    await detruireBases();
    await serveur.arreter();
  },
);
