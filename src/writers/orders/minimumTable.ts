import type { Collections } from "@/core/data/documents/collections";
import type { ADocument } from "@/core/data/documents/commun";
import type { Ligne } from "@/core/data/documents/ventes";
import { ecrireDocuments } from "@/core/data/ecrireDocument";
import { enFrancais } from "@/core/i18n/traduire";
import { idRetrait } from "@/domain/orders/etatsLignes";
import { complementsChanges } from "@/domain/orders/minimumTable";
import { preparerAnnulation } from "./lignes";

/**
 * What guests have ordered since takes the place of what was added to reach the minimum of their table, until they give it
 * back. Ids follow from the line: devices that hear of it together write it once.
 */
export async function suivreComplements(donnees: Collections): Promise<void> {
  for (const { ligne, retiree, suivante } of complementsChanges(donnees)) {
    const { _rev, creeLe, appareil, ...meme } = ligne;
    const { parId = "" } = ligne;
    const motif =
      suivante.prix < ligne.prix
        ? enFrancais("Consommé depuis")
        : enFrancais("Complément minimum de consommation");
    const decision = { motif, parId, valideParId: parId };
    const retrait = {
      ...preparerAnnulation(ligne, decision, idRetrait(ligne._id)),
      remplacee: true as const,
    };
    await ecrireDocuments([
      ...(retiree ? [] : [retrait]),
      ...(suivante.prix ? [{ ...meme, ...suivante } as ADocument<Ligne>] : []),
    ]);
  }
}
