import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type { ArriveeInvite, EtapeEvenement, Evenement, Invite } from "@/core/data/documents/reservations";
import { ecrireDocument, ecrireDocuments, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { type Champs, creerFiche, etapeUnique, modifierFiche } from "../fiches";

export function creerEvenement(champs: Champs<Evenement>, parId: string, id?: string): Promise<Evenement> {
  const detail = `${champs.numero} · ${champs.titre}`;
  return creerFiche<Evenement>("evenement", champs, parId, "evenement.creation", detail, id);
}

export async function modifierEvenement(
  evenementId: string,
  champs: Champs<Evenement, "numero">,
  parId: string,
) {
  await modifierFiche("evenement_modif", { ...champs, evenementId }, parId);
  await journaliserApres(parId, "evenement.modification", champs.titre);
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
) {
  await ecrireDocuments(
    baseOperations,
    invites.map(({ nom, nombre }) => ({
      _id: `invite:${nouvelId()}`,
      type: "invite",
      nom,
      nombre,
      liste,
      jour,
      parId,
    })),
  );
  await journaliserApres(parId, "invites.ajout", `${liste} · ${invites.length}`);
}

/** A party may arrive in several times. */
export async function arriveeInvite(inviteId: string, nombre: number, parId: string) {
  const arrivee: ADocument<ArriveeInvite> = {
    _id: `invite_arrivee:${inviteId}:${nouvelId()}`,
    type: "invite_arrivee",
    inviteId,
    nombre,
    parId,
  };
  await ecrireDocument(baseOperations, arrivee);
}
