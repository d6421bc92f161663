/*
 * Writes customers, their settlements and the campaigns sent to them. A change to a customer is a
 * document of its own that carries the full record and points to the client, so the id returned to
 * callers stays that of the first record. Settlements can be repeated under one id, and sendings
 * have an id derived from what they link.
 */
import type { Campagne, Client, EnvoiCampagne, Reglement } from "@/core/data/documents/ventes";
import { journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { formaterMontant } from "@/core/settings/formats";
import { ecrireActe, ecrireUneFois, sansVides } from "../ecriture";
import { type Champs, creerFiche, modifierFiche } from "../fiches";

export type ChampsClient = Champs<Client>;

export const creerClient = (client: ChampsClient, parId: string, id?: string): Promise<Client> =>
  creerFiche<Client>("client", client, parId, "client.creation", client.nom, id);

/** The whole record replaces the previous one: a detail that was emptied disappears. */
export async function modifierFicheClient(
  clientId: string,
  fiche: ChampsClient & { actif: boolean },
  parId: string,
) {
  await modifierFiche("fiche_client", { ...fiche, clientId }, parId);
  // `actif` alone picks the action: `false` is told as archiving even if other details changed
  // with it.
  await journaliserApres(parId, fiche.actif ? "client.modification" : "client.archivage", fiche.nom);
}

/** Creates the client, or changes the one whose id is given; returns its id. */
export async function enregistrerClient(fiche: ChampsClient, clientId: string | undefined, parId: string) {
  if (!clientId) return (await creerClient(fiche, parId))._id;
  // An absent `actif` counts as true. An explicit `false` is kept, since `??` replaces only null
  // and undefined.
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
  // A repeat under an id already stored returns that settlement without a second journal entry.
  if (nouveau) {
    const action = reglement.nature ? `client.${reglement.nature}` : "ardoise.reglement";
    const detail = `${formaterMontant(reglement.montant)} (${reglement.mode}) · ${nomClient}`;
    await journaliserApres(reglement.caissierId, action, detail);
  }
  return document;
}

export function creerCampagne(
  campagne: { nom: string; message: string; segment: string; clientIds: string[] },
  parId: string,
): Promise<Campagne> {
  // Trimmed before it is cut, so that leading spaces don't use up the 80 characters.
  const nom = campagne.nom.trim().slice(0, 80);
  const fiche = { ...campagne, nom, message: campagne.message.trim().slice(0, 1000) };
  // The journal tells how many clients are aimed at, not who: `Promo · 3` for three.
  const detail = `${nom} · ${campagne.clientIds.length}`;
  return creerFiche<Campagne>("campagne", fiche, parId, "campagne.creation", detail);
}

export async function enregistrerEnvoiCampagne(campagneId: string, clientId: string, parId: string) {
  // The id joins campaign and client, so one client has at most one sending per campaign.
  await ecrireUneFois<EnvoiCampagne>({
    _id: `campagne_envoi:${campagneId}:${clientId}`,
    type: "campagne_envoi",
    campagneId,
    clientId,
    parId,
  });
}
