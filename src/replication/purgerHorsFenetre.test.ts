/*
 * Checks what the purge takes from a device: old documents go only if their type is known and the
 * server holds each revision the device has. Each test pairs a device, writes documents, copies
 * them to the server and purges with a window that starts in March 2025. The copy has to come
 * before the purge, which leaves whatever the server lacks.
 */
import "@/core/data/navigateurEssai";
import { expect, it, vi } from "vitest";
import { baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import { enregistrerPoste } from "@/core/device/poste";
import { demarrerServeur } from "../../server/serveur";
import { baseDistante } from "./baseDistante";
import { purgerHorsFenetre } from "./purgerHorsFenetre";
import { repliquer } from "./repliquer";

/** A paired device, with the server's database and what it is served from. */
async function appairer() {
  const serveur = await demarrerServeur();
  const { id } = serveur.plateforme.etat.etablissements[0]!;
  const poste = serveur.plateforme.creerPoste(id, "Caisse", serveur.adresse);
  enregistrerPoste({ api: serveur.adresse, ...poste } as never);
  ouvrirBases();
  return { serveur, id, distante: baseDistante(`${id}_operations`) };
}

it("deletes what can't be read too, and leaves what a later version will know", async () => {
  const { serveur, distante } = await appairer();
  const creeLe = "2025-01-10";
  await baseOperations.bulkDocs([
    { _id: "ligne:illisible", type: "ligne", creeLe, qte: "deux" },
    { _id: "utilisateur:intrus", type: "utilisateur", creeLe },
    { _id: "contrat:1", type: "contrat_de_demain", creeLe },
  ] as never[]);
  await repliquer(baseOperations, distante);
  // The line with an unreadable quantity and the user count, the contract doesn't: its type has no
  // definition here, so nobody can tell how long it must stay.
  expect(await purgerHorsFenetre({ historique: "2025-03-01", stock: "2025-03-01" }, distante)).toBe(2);
  expect((await baseOperations.allDocs()).rows.map((row) => row.id)).toEqual(["contrat:1"]);
  await detruireBases();
  await serveur.arreter();
});

it("deletes an old document only when the server holds what this device wrote, not only its namesake", async () => {
  const { serveur, id, distante } = await appairer();
  const fenetre = { historique: "2025-03-01", stock: "2025-03-01" };
  const ticket = { _id: "ticket:commande:1", type: "ticket", creeLe: "2025-01-10" };
  await baseOperations.bulkDocs([
    { ...ticket, appareil: "ici", numero: "ICI-1" },
    { _id: "ticket:commande:2", type: "ticket", creeLe: "2025-03-02" },
  ] as never[]);
  // Same id, other content: the server now knows the ticket's id but not the revision that this
  // device wrote.
  serveur.plateforme.operations(id).recevoir([{ ...ticket, _rev: "1-fff", appareil: "la", numero: "LA-1" }]);

  expect(await purgerHorsFenetre(fenetre, distante)).toBe(0);
  await repliquer(baseOperations, distante);
  await repliquer(distante, baseOperations);
  // One document, though the device may now hold two revisions of it: the purge deletes the winner
  // and its conflicts, or the other would come back to life. The second ticket, of 2 March, is
  // inside the window.
  expect(await purgerHorsFenetre(fenetre, distante)).toBe(1);
  expect((await baseOperations.allDocs()).rows.map((row) => row.id)).toEqual(["ticket:commande:2"]);
  // The purge deletes on the device only.
  expect(serveur.plateforme.operations(id).ids()).toHaveLength(2);
  await serveur.arreter();
});

it("leaves no old bill open, wherever it is cut, nor one whose order the server lacks", async () => {
  const { serveur, distante } = await appairer();
  const creeLe = "2025-01-10";
  const additions = Array.from({ length: 150 }, (_, n) => `commande:${n}`);
  await baseOperations.bulkDocs(
    additions.flatMap((commandeId) => [
      { _id: commandeId, type: "commande", creeLe },
      { _id: `ligne:${commandeId}`, type: "ligne", commandeId, creeLe },
      { _id: `cloture:${commandeId}`, type: "cloture", commandeId, creeLe },
    ]) as never[],
  );
  const ouvertes = async () => {
    const ids = new Set((await baseOperations.allDocs()).rows.map((row) => row.id));
    // An order still here without its closing would show as an open bill.
    return additions.filter((une) => ids.has(une) && !ids.has(`cloture:${une}`));
  };
  // The server takes the line and the closing of order 7 but not the order itself.
  serveur.refuserDocuments(({ _id }) => (_id === "commande:7" ? "Refusé." : undefined));
  await repliquer(baseOperations, distante);
  const fenetre = { historique: "2025-03-01", stock: "2025-03-01" };

  const ecrire = baseOperations.bulkDocs.bind(baseOperations) as (...args: unknown[]) => Promise<never>;
  for (let coupure = 1; coupure < 4; coupure++) {
    let reste = coupure;
    vi.spyOn(baseOperations, "bulkDocs").mockImplementation((async (...args: unknown[]) => {
      // With coupure at 1, the first batch is deleted and the second call throws. The 450
      // documents need at least three batches of 200, so that cut falls in the middle of the
      // purge.
      if (!reste--) throw new Error("The page was closed.");
      return ecrire(...args);
    }) as never);
    // The cut is expected to fail the purge; what counts is the state it leaves.
    await purgerHorsFenetre(fenetre, distante).catch(() => {});
    vi.restoreAllMocks();
    expect(await ouvertes()).toEqual([]);
  }
  await purgerHorsFenetre(fenetre, distante);
  // The order stays because the server lacks it, and its closing because it names an order that
  // stays.
  expect((await baseOperations.allDocs()).rows.map((row) => row.id)).toEqual([
    "cloture:commande:7",
    "commande:7",
  ]);
  await detruireBases();
  await serveur.arreter();
});
