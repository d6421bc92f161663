import type { IdDe } from "@/core/data/documents/commun";
import type { Attente, EtapeRdv, FinAttente, Rdv } from "@/core/data/documents/reservations";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { type Champs, creerFiche, etapeUnique, modifierFiche } from "../fiches";

export function creerRdv(champs: Champs<Rdv>, parId: string, id: IdDe<"rdv">): Promise<Rdv> {
  const detail = `${champs.client.nom} · ${champs.prestations.map((prestation) => prestation.nom).join(", ")}`;
  return creerFiche("rdv", champs, parId, "rdv.creation", detail, id);
}

export async function modifierRdv(rdvId: string, champs: Champs<Rdv, "commandeId">, parId: string) {
  const recit = entree(parId, "rdv.modification", champs.client.nom);
  await modifierFiche("rdv_modif", { ...champs, rdvId }, parId, recit);
}

export function etapeRdv(
  rdvId: string,
  etape: EtapeRdv["etape"],
  debut: string,
  parId: string,
  commandeId?: string,
) {
  return etapeUnique("rdv_etape", rdvId, etape, { rdvId, debut, commandeId }, parId, "rdv");
}

export function ajouterAttente(
  champs: Champs<Attente>,
  parId: string,
  id: IdDe<"attente">,
): Promise<Attente> {
  return creerFiche("attente", champs, parId, "attente.arrivee", champs.client.nom, id);
}

export async function terminerAttente(
  attenteId: string,
  issue: FinAttente["issue"],
  parId: string,
  rdvId?: string,
) {
  await ecrireDocuments([
    {
      _id: `attente_fin:${attenteId}`,
      type: "attente_fin",
      attenteId,
      issue,
      ...(rdvId && { rdvId }),
      parId,
    },
    entree(parId, `attente.${issue}`, attenteId),
  ]);
}
