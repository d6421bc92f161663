import type { Collections } from "@/core/data/documents/collections";
import type { ADocument } from "@/core/data/documents/commun";
import type { Ligne } from "@/core/data/documents/ventes";
import { ecrireDocuments } from "@/core/data/ecrireDocument";
import { enFrancais } from "@/core/i18n/traduire";
import { idLigneRang } from "@/domain/orders/construireLignes";
import { idRetrait } from "@/domain/orders/etatsLignes";
import { complementsEnTrop } from "@/domain/orders/minimumTable";
import { preparerAnnulation } from "./lignes";

/**
 * What guests have ordered since takes the place of what was added to reach the minimum of their table. Ids follow from the
 * line: devices that hear of it together write it once.
 */
export async function reduireComplements(donnees: Collections): Promise<void> {
  for (const { ligne, reste } of complementsEnTrop(donnees)) {
    const { _rev, creeLe, appareil, ...meme } = ligne;
    const { parId = "" } = ligne;
    const decision = { motif: enFrancais("Consommé depuis"), parId, valideParId: parId };
    const moindre = { ...meme, _id: idLigneRang(ligne._id, 0), prix: reste } as ADocument<Ligne>;
    await ecrireDocuments([
      { ...preparerAnnulation(ligne, decision, idRetrait(ligne._id)), remplacee: true },
      ...(reste ? [moindre] : []),
    ]);
  }
}
