import type { Attente, EtapeRdv, FinAttente, Rdv } from "@/core/data/documents/reservations";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { ecrireUneFois } from "../ecriture";
import { type Champs, creerFiche, etapeUnique, modifierFiche } from "../fiches";

export function creerRdv(champs: Champs<Rdv>, parId: string, id?: string): Promise<Rdv> {
  const detail = `${champs.client.nom} · ${champs.prestations.map((prestation) => prestation.nom).join(", ")}`;
  return creerFiche<Rdv>("rdv", champs, parId, "rdv.creation", detail, id);
}

export async function modifierRdv(rdvId: string, champs: Champs<Rdv, "commandeId">, parId: string) {
  await modifierFiche("rdv_modif", { ...champs, rdvId }, parId);
  await journaliserApres(parId, "rdv.modification", champs.client.nom);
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

export function ajouterAttente(champs: Champs<Attente>, parId: string, id?: string): Promise<Attente> {
  return creerFiche<Attente>("attente", champs, parId, "attente.arrivee", champs.client.nom, id);
}

export async function terminerAttente(
  attenteId: string,
  issue: FinAttente["issue"],
  parId: string,
  rdvId?: string,
) {
  await ecrireUneFois<FinAttente>({
    _id: `attente_fin:${attenteId}`,
    type: "attente_fin",
    attenteId,
    issue,
    ...(rdvId && { rdvId }),
    parId,
  });
  await journaliserApres(parId, `attente.${issue}`, attenteId);
}
