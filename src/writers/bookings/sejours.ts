import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { EtapeSejour, Menage, Sejour } from "@/core/data/documents/reservations";
import { entree, estConflit } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import type { SejourPresent } from "@/domain/bookings/sejoursPresents";

import { type Champs, creerFiche, etapeUnique, modifierFiche } from "../fiches";
import { estReglee, fusionnerCommandes } from "../orders/commandes";

export function creerSejour(champs: Champs<Sejour>, parId: string, id: IdDe<"sejour">): Promise<Sejour> {
  const detail = `${champs.numero} · ${champs.client.nom}`;
  return creerFiche("sejour", champs, parId, "sejour.creation", detail, id);
}

export async function modifierSejour(sejourId: string, champs: Champs<Sejour, "numero">, parId: string) {
  const recit = entree(parId, "sejour.modification", champs.client.nom);
  await modifierFiche("sejour_modif", { ...champs, sejourId }, parId, recit);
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

export function enregistrerMenage(
  chambreId: string,
  nomChambre: string,
  parId: string,
  id: IdDe<"menage">,
): Promise<Menage> {
  return creerFiche("menage", { chambreId }, parId, "menage", nomChambre, id);
}

/** The order joins the bill of a guest, and is paid with it. Another till may have settled one of the two a moment ago. */
export async function porterSurLaChambre(
  donnees: Collections,
  commandeId: string,
  sejour: SejourPresent,
  parId: string,
): Promise<void> {
  const { chambre, client } = sejour;
  const dejaFait = () =>
    new Error(traduire("Une de ces additions vient d’être réglée ou réunie à une autre."));
  for (const id of [commandeId, sejour.commandeId]) if (await estReglee(donnees, id)) throw dejaFait();
  const detail = traduire("Sur la chambre {chambre} · {client}", { chambre, client: client.nom });
  await fusionnerCommandes(commandeId, sejour.commandeId, parId, detail).catch((echec) => {
    throw estConflit(echec) ? dejaFait() : echec;
  });
}
