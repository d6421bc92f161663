import { estEntiere, retouches } from "@/core/data/acquis";
import type { Base } from "@/core/data/bases";
import { type DocumentBase, typeId } from "@/core/data/documents/commun";
import type { Ticket } from "@/core/data/documents/ventes";
import { ecrireDocuments, nomAppareil } from "@/core/data/ecrireDocument";
import { lireVersions } from "@/core/data/versionsEcartees";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { resumer } from "@/core/settings/resumer";
import { ticketEvince } from "@/domain/payments/ticketDeCommande";
import { estRetabli, preparerRecus, rapatrier } from "./rapatrier";

async function garderNumero(sienne: DocumentBase, dite: DocumentBase): Promise<void> {
  const [ticket, autre] = [sienne, dite] as unknown as [Ticket, Ticket];
  if (typeId(sienne._id) === "ticket" && ticket.numero !== autre.numero)
    await ecrireDocuments([ticketEvince(ticket)]);
}

/**
 * Of operations that the central server refuses, puts its own version in the place of one that tells the same thing
 * otherwise: the disk of this device had lost what it had sent, or somebody else has made it up. Gives the others.
 */
export async function suivreCentrale(
  locale: Base,
  centrale: Base,
  ids: readonly string[],
): Promise<string[]> {
  const restent = new Set(ids);
  const avis = new Set<string>();
  const dites = new Map(
    (await lireVersions(centrale, { keys: [...ids] })).map((versions) => [versions[0]?._id, versions]),
  );
  for (const siennes of await lireVersions(locale, { keys: [...ids] })) {
    const id = siennes[0]?._id ?? "";
    const versions = dites.get(id) ?? [];
    const revs = versions.flatMap(({ _rev }) => _rev ?? []);
    const ecarts = siennes.flatMap((sienne) => {
      const { _rev: rev = "" } = sienne;
      // This device had forgotten it, and wrote it again on top of its deletion.
      const refaite = !estEntiere(sienne) && !estRetabli(rev);
      const dite = versions.find((version) => refaite || retouches(version, sienne).length);
      return revs.includes(rev) || (!dite && estRetabli(rev)) ? [] : { sienne, rev, dite };
    });
    if (!ecarts.every(({ dite }) => dite)) continue;
    await locale.bulkDocs(await preparerRecus(locale, centrale, [{ id, revs }]), { new_edits: false });
    for (const { sienne, rev, dite } of ecarts) {
      if (dite && sienne.appareil === nomAppareil()) await garderNumero(sienne, dite);
      await locale.remove(id, rev);
      const quoi = dite && sienne.appareil === nomAppareil() ? resumer(dite) : "";
      if (quoi) avis.add(traduire("Déjà enregistré : {quoi}", { quoi }));
    }
    await rapatrier(locale, centrale, [id]);
    restent.delete(id);
  }
  for (const dit of avis) notifier(dit, { ton: "info" });
  return [...restent];
}
