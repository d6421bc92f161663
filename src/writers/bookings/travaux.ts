import { baseOperations } from "@/core/data/bases";
import type { EtapeSeance, EtapeTravail, Seance, Travail } from "@/core/data/documents/atelier";
import type { ADocument } from "@/core/data/documents/commun";
import { ecrireDocuments, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { type Champs, creerFiche, etapeRepetee, modifierFiche } from "../fiches";
import { journaliserOuverture, preparerCommande } from "../sales/commandes";

export function creerTravail(champs: Champs<Travail>, parId: string, id?: string): Promise<Travail> {
  const detail = `${champs.numero} · ${champs.objet} · ${champs.client.nom}`;
  return creerFiche<Travail>("travail", champs, parId, "travail.creation", detail, id);
}

export async function modifierTravail(travailId: string, champs: Champs<Travail, "numero">, parId: string) {
  await modifierFiche("travail_modif", { ...champs, travailId }, parId);
  await journaliserApres(parId, "travail.modification", champs.objet);
}

export async function etapeTravail(
  travailId: string,
  etape: string,
  parId: string,
  champs: Pick<EtapeTravail, "commandeId"> = {},
) {
  await etapeRepetee("travail_etape", travailId, etape, { ...champs, travailId }, parId);
  if (etape !== "vente") await journaliserApres(parId, `travail.${etape}`, travailId);
}

/** A game begins with the order that it will be billed on. `cle` ends their ids, for whoever may have to try again. */
export async function demarrerSeance(
  { posteId, client, forfait }: Pick<Seance, "posteId" | "client" | "forfait">,
  nomJeu: string,
  parId: string,
  cle: string = nouvelId(),
): Promise<ADocument<Seance>> {
  const commande = preparerCommande(TABLE_COMPTOIR, parId, 1, `commande:${cle}`);
  const nom = client?.trim();
  const seance: ADocument<Seance> = {
    _id: `seance:${cle}`,
    type: "seance",
    posteId,
    commandeId: commande._id,
    ...(nom && { client: nom }),
    ...(forfait && { forfait }),
    parId,
  };
  const ecrits = await ecrireDocuments(baseOperations, [commande, seance]);
  if (ecrits.length) {
    await journaliserOuverture(commande);
    await journaliserApres(parId, "seance.debut", nomJeu);
  }
  return seance;
}

export async function etapeSeance(
  seanceId: string,
  etape: EtapeSeance["etape"],
  parId: string,
  champs: Pick<EtapeSeance, "posteId" | "minutes" | "facturees" | "montant"> = {},
  detail = "",
) {
  await etapeRepetee("seance_etape", seanceId, etape, { ...champs, seanceId }, parId);
  if (etape === "fin" || etape === "changement") await journaliserApres(parId, `seance.${etape}`, detail);
}
