/*
 * Records customers, changes to their sheets, payments of their debts, and campaigns with their
 * sendings. Ids come from the caller, except for a sending, whose id is made from what it links. A
 * change to a customer is a document of its own pointing at the customer, which is left as it was.
 * Apart from sendings, each act is handed over together with its journal entry.
 */
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Campagne, Client, Reglement } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { identiques } from "@/core/data/identiques";
import { formaterMontant } from "@/core/settings/formats";
import { couper } from "@/core/settings/textes";
import { ecrireActe, ecrireUneFois, sansVides } from "../ecriture";
import { type Champs, creerFiche, modifierFiche } from "../fiches";

export type ChampsClient = Champs<Client>;

export const creerClient = (client: ChampsClient, parId: IdPersonne, id: IdDe<"client">): Promise<Client> =>
  creerFiche("client", client, entree(parId, "client.creation", client.nom), id);

/** The sheet as it reads now, and what was changed of it: a detail that was emptied disappears. */
export async function modifierClient(
  avant: ChampsClient & { _id: string },
  fiche: ChampsClient,
  parId: IdPersonne,
  id: IdDe<"fiche_client">,
): Promise<void> {
  // A sheet that doesn't say is active; only an explicit false is journaled as archiving.
  const { actif = true } = fiche;
  const apres = { ...fiche, actif, clientId: avant._id };
  // Only keys present in the sheet are compared, so clientId is never listed. If just the phone
  // goes from "1" to "2", modifies is ["telephone"]; a field passed as undefined counts as changed
  // if it had a value.
  const champs = Object.keys({ ...fiche, actif }) as (keyof ChampsClient)[];
  const modifies = champs.filter((champ) => !identiques(apres[champ], avant[champ]));
  const recit = entree(parId, actif ? "client.modification" : "client.archivage", fiche.nom);
  await modifierFiche("fiche_client", { ...apres, modifies }, { parId, id }, recit);
}

export type ChampsReglement = Omit<Reglement, "_id" | "_rev" | "type" | "creeLe" | "appareil">;

/**
 * A payment without a nature settles a debt; otherwise the nature becomes part of the journaled
 * action.
 */
export const entreeReglement = (
  { nature, montant, mode, caissierId }: Pick<Reglement, "nature" | "montant" | "mode" | "caissierId">,
  nomClient: string,
) =>
  entree(
    caissierId,
    nature ? `client.${nature}` : "ardoise.reglement",
    `${formaterMontant(montant)} (${mode}) · ${nomClient}`,
  );

export async function enregistrerReglement(
  reglement: ChampsReglement,
  nomClient: string,
  id: IdDe<"reglement">,
): Promise<Reglement> {
  return ecrireActe(
    { ...sansVides(reglement), _id: id, type: "reglement" },
    entreeReglement(reglement, nomClient),
  );
}

export function creerCampagne(
  campagne: { nom: string; message: string; segment: string; clientIds: string[] },
  parId: IdPersonne,
  id: IdDe<"campagne">,
): Promise<Campagne> {
  // Trimmed before the cut, so outer spaces don't use up the 80 characters.
  const nom = couper(campagne.nom.trim(), 80);
  const fiche = { ...campagne, nom, message: couper(campagne.message.trim(), 1000) };
  const detail = `${nom} · ${campagne.clientIds.length}`;
  return creerFiche("campagne", fiche, entree(parId, "campagne.creation", detail), id);
}

/**
 * One document per campaign and customer: the same pair leads to the same id, so a repeated
 * sending isn't recorded twice.
 */
export async function enregistrerEnvoiCampagne(campagneId: string, clientId: string, parId: IdPersonne) {
  await ecrireUneFois({
    _id: `campagne_envoi:${campagneId}:${clientId}`,
    type: "campagne_envoi",
    campagneId,
    clientId,
    parId,
  });
}
