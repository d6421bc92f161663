import type { IdDe } from "@/core/data/documents/commun";
import type { EtapeEvenement, Evenement, Invite } from "@/core/data/documents/reservations";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { ecrireUneFois } from "../ecriture";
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

export async function ajouterInvites(
  liste: string,
  jour: string,
  invites: readonly Pick<Invite, "nom" | "nombre">[],
  parId: string,
  cle: string,
) {
  await ecrireDocuments(
    invites.map(({ nom, nombre }, rang) => ({
      _id: `invite:${cle}:${rang}`,
      type: "invite",
      nom,
      nombre,
      liste,
      jour,
      parId,
    })),
    entree(parId, "invites.ajout", `${liste} · ${invites.length}`),
  );
}

/** A party may arrive in several times. */
export async function arriveeInvite(inviteId: string, nombre: number, parId: string, cle: string) {
  await ecrireUneFois({
    _id: `invite_arrivee:${inviteId}:${cle}`,
    type: "invite_arrivee",
    inviteId,
    nombre,
    parId,
  });
}
