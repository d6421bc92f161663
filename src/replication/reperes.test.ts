/*
 * Drives reperesDifferes with a hand-made remote whose writes hang until the test answers them. As
 * a replication would, noter reads the note for its revision and then puts the next one. Each
 * repondre lets the oldest waiting write through, so a test decides what is still under way when
 * it looks.
 */
import { expect, it } from "vitest";
import { reperesDifferes } from "./reperes";

const ID = "_local/copie";

/** A remote that holds one note, and answers only when it is let. */
function distanteEssai() {
  const note = { last_seq: 0, rev: 0 };
  const attentes: (() => void)[] = [];
  const distante = {
    async get() {
      if (!note.rev) throw Object.assign(new Error("missing"), { status: 404 });
      return { _id: ID, _rev: `0-${note.rev}`, last_seq: note.last_seq };
    },
    async put({ _rev, last_seq }: { _rev?: string; last_seq: number }) {
      await new Promise<void>((suite) => attentes.push(suite));
      // As in CouchDB, a write has to name the current revision; one made from an outdated note
      // fails with 409.
      if ((_rev ?? "0-0") !== `0-${note.rev}`) throw Object.assign(new Error("conflict"), { status: 409 });
      Object.assign(note, { last_seq, rev: note.rev + 1 });
      return { ok: true, id: ID, rev: `0-${note.rev}` };
    },
  };
  const souffler = () => new Promise((suite) => setImmediate(suite));
  const repondre = async () => {
    // This turn lets a put reach the queue, the one after the answer lets its follow-up run.
    await souffler();
    attentes.shift()?.();
    await souffler();
  };
  const reperes = reperesDifferes(distante as never);
  const noter = async (last_seq: number) => {
    const { _rev } = (await reperes.get(ID).catch(() => ({}))) as { _rev?: string };
    return reperes.put({ _id: ID, _rev, last_seq } as never);
  };
  return { note, reperes, noter, repondre, enAttente: () => attentes.length };
}

it("waits for the first note alone, and lets the newest of the later ones follow", async () => {
  const { note, noter, repondre, enAttente } = distanteEssai();
  const premiere = noter(10);
  await repondre();
  await premiere;
  expect(note.last_seq).toBe(10);
  for (const sequence of [20, 30, 40]) await noter(sequence);
  // 20 is on its way, and 40 took the place of 30 before that could leave: two answers are enough.
  expect([note.last_seq, enAttente()]).toEqual([10, 1]);
  await repondre();
  await repondre();
  expect([note.last_seq, enAttente()]).toEqual([40, 0]);
});

it("asks the remote again after a conflict or a failure", async () => {
  const { note, reperes, noter, repondre } = distanteEssai();
  const premiere = noter(10);
  await repondre();
  await premiere;
  // Another window of the same device has gone further.
  Object.assign(note, { last_seq: 50, rev: 7 });
  // It still carries revision 0-1, which the remote at 0-7 refuses. The put has resolved by then,
  // so the conflict shows only in the known note being dropped.
  await noter(20);
  await repondre();
  expect(await reperes.get(ID)).toMatchObject({ last_seq: 50, _rev: "0-7" });

  const suivante = noter(60);
  await repondre();
  await suivante;
  // The server comes back from a copy of yesterday.
  Object.assign(note, { last_seq: 5, rev: 2 });
  reperes.oublier();
  expect(await reperes.get(ID)).toMatchObject({ last_seq: 5 });
});
