/*
 * Writes workshop jobs and game sessions. A job or a session is created once; its later changes
 * and steps are stored as documents of their own that carry its id. A session is created along
 * with the order that bills it.
 */
import type { EtapeSeance, EtapeTravail, Seance, Travail } from "@/core/data/documents/atelier";
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { type Champs, creerFiche, etapeRepetee, modifierFiche } from "../fiches";
import { entreeOuverture, preparerCommande } from "../orders/commandes";

export function creerTravail(champs: Champs<Travail>, parId: string, id: IdDe<"travail">): Promise<Travail> {
  const detail = `${champs.numero} · ${champs.objet} · ${champs.client.nom}`;
  return creerFiche("travail", champs, parId, "travail.creation", detail, id);
}

/**
 * `travailId` comes after the spread, so a field of that name in `champs` can't point the change
 * at another job.
 */
export async function modifierTravail(travailId: string, champs: Champs<Travail, "numero">, parId: string) {
  const recit = entree(parId, "travail.modification", champs.objet);
  await modifierFiche("travail_modif", { ...champs, travailId }, parId, recit);
}

export async function etapeTravail(
  travailId: string,
  etape: string,
  parId: string,
  champs: Pick<EtapeTravail, "commandeId">,
  cle: string,
) {
  // A `vente` step is stored like the others but adds no journal entry here.
  const recit = etape === "vente" ? [] : [entree(parId, `travail.${etape}`, travailId)];
  await etapeRepetee("travail_etape", travailId, etape, { ...champs, travailId }, parId, cle, ...recit);
}

/** A game begins with the order that it will be billed on. `cle` ends their ids. */
export async function demarrerSeance(
  { posteId, client, forfait }: Pick<Seance, "posteId" | "client" | "forfait">,
  nomJeu: string,
  parId: string,
  cle: string,
): Promise<ADocument<Seance>> {
  // Order and session share `cle`: with "a1" they become `commande:a1` and `seance:a1`, so a call
  // repeated with the same key aims at the same two ids.
  const commande = preparerCommande(TABLE_COMPTOIR, parId, 1, `commande:${cle}`);
  // A missing or blank name gives an empty value, and the field is then left out of the session.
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
  await ecrireDocuments([commande, seance], entreeOuverture(commande), entree(parId, "seance.debut", nomJeu));
  return seance;
}

export async function etapeSeance(
  seanceId: string,
  etape: EtapeSeance["etape"],
  parId: string,
  champs: Pick<EtapeSeance, "posteId" | "minutes" | "facturees" | "montant">,
  detail: string,
  cle: string,
) {
  // Steps other than an end or a change of post are stored without a journal entry.
  const racontee = etape === "fin" || etape === "changement";
  const recit = racontee ? [entree(parId, `seance.${etape}`, detail)] : [];
  await etapeRepetee("seance_etape", seanceId, etape, { ...champs, seanceId }, parId, cle, ...recit);
}
