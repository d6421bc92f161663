/*
 * Records payments, tickets and loyalty entries. Each kind deals with repeats by its id: a payment
 * keeps the one its caller passes, a ticket takes that of its order, a loyalty entry that of its
 * key. Only payments are journaled here.
 */
import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type { Fidelite, Paiement, Ticket } from "@/core/data/documents/ventes";
import { ecrireDocument, estConflit, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { ecrireActe, ecrireUneFois, sansVides } from "../ecriture";

export type ChampsPaiement = Omit<Paiement, "_id" | "_rev" | "type" | "creeLe" | "appareil">;

/** Client named in the journal; `motif` is why a payment over the credit limit was approved. */
export interface ClientJournal {
  nom: string;
  motif?: string;
}

export async function enregistrerPaiement(
  paiement: ChampsPaiement,
  client?: ClientJournal,
  id = `paiement:${nouvelId()}`,
): Promise<Paiement> {
  // `_id` and `type` come after the spread, so nothing in `paiement` can replace them.
  const { document, nouveau } = await ecrireActe<Paiement>({
    ...sansVides(paiement),
    _id: id,
    type: "paiement",
  });
  if (nouveau) await journaliserApres(paiement.caissierId, ...entreeJournal(paiement, client));
  return document;
}

function entreeJournal({ montant, mode, prepaye }: ChampsPaiement, client?: ClientJournal): [string, string] {
  const somme = formaterMontant(montant);
  const nom = client?.nom ?? "";
  // Tested before the mode: a payment from the client's credit is labelled as such whatever its
  // mode. The reason for passing the limit appears only with "ardoise".
  if (prepaye) return ["paiement", `${somme} (${traduire("crédit du client")}) · ${nom}`];
  if (mode !== "ardoise") return ["paiement", `${somme} (${mode})`];
  return ["ardoise", `${somme} · ${nom}${client?.motif ? ` — Plafond dépassé : ${client.motif}` : ""}`];
}

/** A bill group has one ticket: when another device or an earlier try wrote it, that one is returned. */
export async function ecrireTicket(ticket: Omit<ADocument<Ticket>, "_id" | "type">): Promise<Ticket> {
  // One ticket per order follows from this id: a second write conflicts, and the stored ticket is
  // given back even if its content differs from `ticket`.
  const _id = `ticket:${ticket.commandeId}`;
  try {
    return (await ecrireDocument(baseOperations, { ...ticket, _id, type: "ticket" })) as unknown as Ticket;
  } catch (erreur) {
    if (!estConflit(erreur)) throw erreur;
    return (await baseOperations.get(_id)) as unknown as Ticket;
  }
}

export async function enregistrerFidelite(ecriture: Omit<ADocument<Fidelite>, "_id" | "type">, cle: string) {
  await ecrireUneFois<Fidelite>({ ...ecriture, _id: `fidelite:${cle}`, type: "fidelite" });
}
