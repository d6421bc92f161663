import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type { Campagne, Client, EnvoiCampagne, FicheClient, Reglement } from "@/core/data/documents/ventes";
import { ecrireDocument, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { formaterMontant } from "@/core/settings/formats";
import { ecrireActe, ecrireUneFois, sansVides } from "../ecriture";

export type ChampsClient = Omit<Client, "_id" | "_rev" | "type" | "creeLe" | "appareil" | "parId">;

export async function creerClient(
  client: ChampsClient,
  parId: string,
  id = `client:${nouvelId()}`,
): Promise<Client> {
  const { document, nouveau } = await ecrireActe<Client>({
    ...sansVides(client),
    _id: id,
    type: "client",
    parId,
  });
  if (nouveau) await journaliserApres(parId, "client.creation", client.nom);
  return document;
}

/** The whole record replaces the previous one: a detail that was emptied disappears. */
export async function modifierFicheClient(
  clientId: string,
  fiche: ChampsClient & { actif: boolean },
  parId: string,
) {
  const document: ADocument<FicheClient> = {
    ...sansVides(fiche),
    _id: `fiche_client:${nouvelId()}`,
    type: "fiche_client",
    clientId,
    parId,
  };
  await ecrireDocument(baseOperations, document);
  await journaliserApres(parId, fiche.actif ? "client.modification" : "client.archivage", fiche.nom);
}

/** Creates the client, or changes the one whose id is given; returns its id. */
export async function enregistrerClient(fiche: ChampsClient, clientId: string | undefined, parId: string) {
  if (!clientId) return (await creerClient(fiche, parId))._id;
  await modifierFicheClient(clientId, { ...fiche, actif: fiche.actif ?? true }, parId);
  return clientId;
}

export type ChampsReglement = Omit<Reglement, "_id" | "_rev" | "type" | "creeLe" | "appareil">;

export async function enregistrerReglement(
  reglement: ChampsReglement,
  nomClient: string,
  id = `reglement:${nouvelId()}`,
): Promise<Reglement> {
  const { document, nouveau } = await ecrireActe<Reglement>({
    ...sansVides(reglement),
    _id: id,
    type: "reglement",
  });
  if (nouveau) {
    const action = reglement.nature ? `client.${reglement.nature}` : "ardoise.reglement";
    const detail = `${formaterMontant(reglement.montant)} (${reglement.mode}) · ${nomClient}`;
    await journaliserApres(reglement.caissierId, action, detail);
  }
  return document;
}

export async function creerCampagne(
  campagne: { nom: string; message: string; segment: string; clientIds: readonly string[] },
  parId: string,
) {
  const nom = campagne.nom.trim().slice(0, 80);
  const { document } = await ecrireActe<Campagne>({
    ...campagne,
    _id: `campagne:${nouvelId()}`,
    type: "campagne",
    nom,
    message: campagne.message.trim().slice(0, 1000),
    parId,
  } as ADocument<Campagne>);
  await journaliserApres(parId, "campagne.creation", `${nom} · ${campagne.clientIds.length}`);
  return document;
}

export async function enregistrerEnvoiCampagne(campagneId: string, clientId: string, parId: string) {
  await ecrireUneFois<EnvoiCampagne>({
    _id: `campagne_envoi:${campagneId}:${clientId}`,
    type: "campagne_envoi",
    campagneId,
    clientId,
    parId,
  });
}
