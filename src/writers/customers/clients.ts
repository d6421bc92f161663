import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Campagne, Client, FicheClient, Reglement } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { formaterMontant } from "@/core/settings/formats";
import { couper } from "@/core/settings/textes";
import { ecrireActe, ecrireUneFois, sansVides } from "../ecriture";
import { type Champs, creerFiche, modifierFiche } from "../fiches";

export type ChampsClient = Champs<Client>;

export const creerClient = (client: ChampsClient, parId: IdPersonne, id: IdDe<"client">): Promise<Client> =>
  creerFiche("client", client, entree(parId, "client.creation", client.nom), id);

type ChampsFiche = ChampsClient & Pick<FicheClient, "sansAccords">;

/** The whole record replaces the previous one: a detail that was emptied disappears. */
async function modifierFicheClient(
  clientId: string,
  fiche: ChampsFiche & { actif: boolean },
  parId: IdPersonne,
) {
  const action = fiche.actif ? "client.modification" : "client.archivage";
  await modifierFiche("fiche_client", { ...fiche, clientId }, parId, entree(parId, action, fiche.nom));
}

/** Creates the client, or changes the one whose id is given; returns its id. */
export async function enregistrerClient(
  { sansAccords, ...fiche }: ChampsFiche,
  clientId: string | undefined,
  parId: IdPersonne,
  id: IdDe<"client">,
) {
  if (!clientId) return (await creerClient(fiche, parId, id))._id;
  await modifierFicheClient(clientId, { ...fiche, sansAccords, actif: fiche.actif ?? true }, parId);
  return clientId;
}

export type ChampsReglement = Omit<Reglement, "_id" | "_rev" | "type" | "creeLe" | "appareil">;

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
  const nom = couper(campagne.nom.trim(), 80);
  const fiche = { ...campagne, nom, message: couper(campagne.message.trim(), 1000) };
  const detail = `${nom} · ${campagne.clientIds.length}`;
  return creerFiche("campagne", fiche, entree(parId, "campagne.creation", detail), id);
}

export async function enregistrerEnvoiCampagne(campagneId: string, clientId: string, parId: IdPersonne) {
  await ecrireUneFois({
    _id: `campagne_envoi:${campagneId}:${clientId}`,
    type: "campagne_envoi",
    campagneId,
    clientId,
    parId,
  });
}
