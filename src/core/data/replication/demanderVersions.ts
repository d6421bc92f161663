import { sansTarder } from "@/core/device/appelServeur";
import { lirePoste } from "@/core/device/poste";
import { noterVersions } from "../dernieresVersions";
import type { DocumentBase } from "../documents/commun";
import { relireDonnees } from "../donneesLocales";
import { indexerParId } from "../indexer";
import { lireDocument } from "../lireDocument";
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
