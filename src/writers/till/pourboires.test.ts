/*
 * Hands out tips after the till has changed behind the window, either through another payment or
 * through an earlier try of the same one. The store is filled by hand before each call, because
 * `remettrePourboires` reads from it what is due, whereas the results are checked in the database.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { listesEssai } from "@/core/data/listesEssai";
import { lire } from "../baseEssai";
import { remettrePourboires } from "./pourboires";

appareilNeuf();

test("tips are handed out once, whatever another till did behind the open window", async () => {
  const remise = {
    personne: { _id: "ressource:aminata", nom: "Aminata" },
    montant: 5_000,
    motif: "Pourboires du jour",
  };
  const tiroir = {
    sessionId: "session:1",
    parId: "utilisateur:awa",
    valideParId: "utilisateur:paul",
  } as const;
  const pourboire = { nature: "pourboire", intervenantId: "ressource:aminata" } as const;
  const recu = { ...pourboire, sens: "entree", montant: 5_000 } as const;
  const charger = (mouvementsCaisse: Parameters<typeof listesEssai>[0]["mouvementsCaisse"]) =>
    donneesLocales.setState({ mouvementsCaisse: listesEssai({ mouvementsCaisse }).mouvementsCaisse });

  // 5 000 came in and 2 000 went out, so 3 000 is due: a request for 5 000 gives undefined and
  // writes nothing.
  charger([recu, { ...pourboire, sens: "sortie", montant: 2_000 }]);
  const refus = await remettrePourboires(remise, tiroir, tirerId("mouvement_caisse"));
  expect([refus, await lire("mouvement_caisse")]).toEqual([undefined, []]);

  charger([recu]);
  const id = tirerId("mouvement_caisse");
  await remettrePourboires(remise, tiroir, id);
  // Stored, but its window didn't learn of it: the second press finds it.
  charger([recu, { ...pourboire, _id: id, sens: "sortie", montant: 5_000 }]);
  // Counted in, that movement would leave nothing due. It is left out by its id, so 5 000 is due
  // again and the stored document comes back.
  expect(await remettrePourboires(remise, tiroir, id)).toMatchObject({ _id: id });
  expect(await lire<MouvementCaisse>("mouvement_caisse")).toMatchObject([
    {
      ...pourboire,
      sens: "sortie",
      montant: 5_000,
      motif: "Pourboires du jour · Aminata",
      valideParId: "utilisateur:paul" as const,
    },
  ]);
});
