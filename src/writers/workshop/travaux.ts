import type { EtapeTravail, Travail } from "@/core/data/documents/atelier";
import type { IdDe } from "@/core/data/documents/commun";
import { entree } from "@/core/data/ecrireDocument";
import { type Champs, creerFiche, etapeRepetee, modifierFiche } from "../fiches";

export function creerTravail(champs: Champs<Travail>, parId: string, id: IdDe<"travail">): Promise<Travail> {
  const detail = `${champs.numero} · ${champs.objet} · ${champs.client.nom}`;
  return creerFiche("travail", champs, parId, "travail.creation", detail, id);
}

export async function modifierTravail(travailId: string, champs: Champs<Travail, "numero">, parId: string) {
  const recit = entree(parId, "travail.modification", champs.objet);
  await modifierFiche("travail_modif", { ...champs, travailId }, parId, recit);
}

export async function etapeTravail(
  travailId: string,
  etape: string,
  parId: string,
  champs: Pick<EtapeTravail, "commandeId">,
  cle: string,
) {
  const recit = etape === "vente" ? [] : [entree(parId, `travail.${etape}`, travailId)];
  await etapeRepetee("travail_etape", travailId, etape, { ...champs, travailId }, parId, cle, ...recit);
}
