import type { EtapeSejour, Menage, Sejour } from "@/core/data/documents/reservations";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { type Champs, creerFiche, etapeUnique, modifierFiche } from "../fiches";

export function creerSejour(champs: Champs<Sejour>, parId: string, id?: string): Promise<Sejour> {
  const detail = `${champs.numero} · ${champs.client.nom}`;
  return creerFiche<Sejour>("sejour", champs, parId, "sejour.creation", detail, id);
}

export async function modifierSejour(sejourId: string, champs: Champs<Sejour, "numero">, parId: string) {
  await modifierFiche("sejour_modif", { ...champs, sejourId }, parId);
  await journaliserApres(parId, "sejour.modification", champs.client.nom);
}

export function etapeSejour(
  sejourId: string,
  etape: EtapeSejour["etape"],
  depart: string,
  parId: string,
  commandeId?: string,
) {
  return etapeUnique("sejour_etape", sejourId, etape, { sejourId, depart, commandeId }, parId, "sejour");
}

export function enregistrerMenage(chambreId: string, nomChambre: string, parId: string): Promise<Menage> {
  return creerFiche<Menage>("menage", { chambreId }, parId, "menage", nomChambre);
}
