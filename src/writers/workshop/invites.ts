import type { IdPersonne, Jour } from "@/core/data/documents/formes";
import { ecrireDocuments, entree, nomAppareil } from "@/core/data/ecrireDocument";
import { joindre } from "@/core/settings/textes";
import { type InviteLu, idInvite } from "@/domain/workshop/entrees";
import { ecrireUneFois } from "../ecriture";

/** Gives those who were on the list already: one that comes again, or from another device, adds nobody twice. */
export async function ajouterInvites(
  liste: string,
  jour: Jour,
  invites: readonly InviteLu[],
  parId: IdPersonne,
): Promise<readonly InviteLu[]> {
  const idDe = ({ nom }: InviteLu) => idInvite(jour, liste, nom);
  const uniques = new Map(invites.map((invite) => [idDe(invite), invite] as const).reverse());
  const ecrits = await ecrireDocuments(
    [...uniques].map(([_id, invite]) => ({
      ...invite,
      _id,
      type: "invite",
      liste: liste.trim(),
      jour,
      parId,
    })),
    entree(parId, "invites.ajout", joindre(liste.trim(), String(uniques.size))),
  );
  const ajoutes = new Set<string>(ecrits.map(({ _id }) => _id));
  return invites.filter((invite) => !ajoutes.delete(idDe(invite)));
}

/**
 * Lets in `nombre` people of a party, of whom `dejaEntres` were in: a second press for the same people counts once, parts
 * of a party let in at two doors add up.
 */
export const arriveeInvite = (inviteId: string, nombre: number, dejaEntres: number, parId: IdPersonne) =>
  ecrireUneFois({
    _id: `invite_arrivee:${inviteId}:${nomAppareil()}:${dejaEntres}`,
    type: "invite_arrivee",
    inviteId,
    nombre,
    parId,
  });
