import type { IdDe } from "@/core/data/documents/commun";
import type { EtapeEvenement, Evenement } from "@/core/data/documents/reservations";
import { entree } from "@/core/data/ecrireDocument";
import { type Champs, creerFiche, etapeUnique, modifierFiche } from "../fiches";

export function creerEvenement(
  champs: Champs<Evenement>,
  parId: string,
  id: IdDe<"evenement">,
): Promise<Evenement> {
  const detail = `${champs.numero} · ${champs.titre}`;
  return creerFiche("evenement", champs, parId, "evenement.creation", detail, id);
}

export async function modifierEvenement(
  evenementId: string,
  champs: Champs<Evenement, "numero">,
  parId: string,
) {
  const recit = entree(parId, "evenement.modification", champs.titre);
  await modifierFiche("evenement_modif", { ...champs, evenementId }, parId, recit);
}

export function etapeEvenement(
  evenementId: string,
  etape: EtapeEvenement["etape"],
  debut: string,
  parId: string,
  commandeId?: string,
  champs: Pick<EtapeEvenement, "montant" | "retenue" | "motif"> = {},
) {
  const fiche = { ...champs, evenementId, debut, commandeId };
  return etapeUnique("evenement_etape", evenementId, etape, fiche, parId, "evenement");
}
