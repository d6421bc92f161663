/*
 * Plays two pulls through one Retenue, the second beginning while the first is still being
 * written. Both ends are mocks: put records the notes in order, and bulkDocs hangs until ecrit is
 * called. This shows which note goes out with which documents.
 */
import "@/core/data/navigateurEssai";
import { EventEmitter } from "node:events";
import { expect, it, vi } from "vitest";
import type { Base } from "@/core/data/bases";
import type { Repere } from "./reperes";
import { Retenue } from "./retenir";

it("no progress is noted past what is still held back, though a cut falls into the writing", async () => {
  const notes: unknown[] = [];
  const put = async (note: object) => notes.push(note);
  let ecrit = () => {};
  const bulkDocs = vi.fn(
    () =>
      new Promise<void>((suite) => {
        ecrit = suite;
      }),
  );
  const retenue = new Retenue({ put } as unknown as Base, { put, bulkDocs } as unknown as Base);
  const arriver = async (rang: number) => {
    const copie = new EventEmitter();
    const fin = new Promise<void>((suite, echec) => retenue.suivre(copie as never, suite, echec));
    await retenue.cible.bulkDocs({ docs: [{ _id: `ligne:${rang}`, _rev: "1-a" }] } as never);
    await retenue.cible.put({ _id: "_local/n", last_seq: rang } as Repere);
    return { copie, fin };
  };
  const premiere = await arriver(1);
  premiere.copie.emit("paused");
  const seconde = await arriver(2);
  ecrit();
  // Note 2 has replaced note 1 in the waiting map, but the write under way took its own list
  // before. The first fin never settles, as only the current copy is told; hence the look at the
  // notes.
  await vi.waitFor(() => expect(notes).toEqual([{ _id: "_local/n", last_seq: 1 }]));

  seconde.copie.emit("paused");
  await vi.waitFor(() => expect(bulkDocs).toHaveBeenCalledTimes(2));
  ecrit();
  await seconde.fin;
  expect(notes.at(-1)).toEqual({ _id: "_local/n", last_seq: 2 });
  expect(bulkDocs).toHaveBeenLastCalledWith([{ _id: "ligne:2", _rev: "1-a" }], { new_edits: false });
});
