import { noterVersions } from "@/core/data/dernieresVersions";
import type { DocumentBase } from "@/core/data/documents/commun";
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/indexer";
import { lireDocument } from "@/core/data/lireDocument";
import { sansTarder } from "@/core/device/appelServeur";
import { lirePoste } from "@/core/device/poste";
import { baseDistante } from "./baseDistante";
import { demander } from "./entendreServeur";

type Connue = DocumentBase | Pick<DocumentBase, "_id">;

/**
 * Brings records that are about to be changed up to date, given as this device knows them: what others have just changed
 * of them may be on its way from the central server. Without an answer they stay as they are.
 */
export async function demanderVersions(connues: readonly Connue[]): Promise<void> {
  const poste = lirePoste();
  if (!poste || !connues.length) return relireDonnees();
  const parId = indexerParId(connues as readonly DocumentBase[]);
  const demandes = demander(baseDistante(poste.bases.catalogue), [...parId.keys()], parId);
  const recues = await sansTarder(demandes).catch(() => []);
  const nouvelles = recues.filter((fiche) => fiche !== parId.get(fiche._id) && lireDocument(fiche));
  noterVersions(nouvelles.map((fiche) => ({ fiche, dementie: parId.get(fiche._id)?._rev })));
}
