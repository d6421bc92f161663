import { baseOperations } from "@/core/data/bases";
import type { Audit } from "@/core/data/documents/caisse";
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { Fidelite, Paiement, Ticket } from "@/core/data/documents/ventes";
import {
  ecrireDocument,
  ecrireDocuments,
  entree,
  estConflit,
  type Operation,
} from "@/core/data/ecrireDocument";
import type { TexteStocke } from "@/core/i18n/traduire";
import { enFrancais } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dejaEcrits, ecrireUneFois, sansVides } from "../ecriture";

export type ChampsPaiement = Omit<Paiement, "_id" | "_rev" | "type" | "creeLe" | "appareil">;

/** Client named in the journal; `motif` is why a payment over the credit limit was approved. */
export interface ClientJournal {
  nom: string;
  motif?: TexteStocke;
}

/**
 * The payments that one press records, in one write with what came along: all of it or none. When an earlier press had left some under
 * these ids, they are the payment, whatever is asked this time.
 */
export async function enregistrerPaiements(
  paiements: readonly (ChampsPaiement & { _id: IdDe<"paiement"> })[],
  ids: readonly string[],
  client?: ClientJournal,
  avec: readonly ADocument<Operation>[] = [],
): Promise<Paiement[]> {
  const deja = await dejaEcrits<Paiement>(ids);
  if (deja.length) return deja;
  const ecrits = await ecrireDocuments([
    ...paiements.map((paiement) => ({ ...sansVides(paiement), type: "paiement" as const })),
    ...paiements.map((paiement) => entreePaiement(paiement, client)),
    ...avec,
  ]);
  return ecrits.filter((ecrit): ecrit is Paiement => ecrit.type === "paiement");
}

export function entreePaiement(
  { montant, mode, prepaye, caissierId }: ChampsPaiement,
  client?: ClientJournal,
): ADocument<Audit> {
  const somme = formaterMontant(montant);
  const nom = client?.nom ?? "";
  if (prepaye)
    return entree(
      caissierId,
      "paiement",
      enFrancais("{montant} (crédit du client) · {client}", { montant: somme, client: nom }),
    );
  if (mode !== "ardoise") return entree(caissierId, "paiement", `${somme} (${mode})`);
  const depassement = client?.motif ? ` — Plafond dépassé : ${client.motif}` : "";
  return entree(caissierId, "ardoise", `${somme} · ${nom}${depassement}`);
}

/** A bill group has one ticket, and one more each time that it is paid again after it was settled. */
export const idTicket = (principale: string, rang = 1): IdDe<"ticket"> =>
  rang > 1 ? `ticket:${principale}:${rang}` : `ticket:${principale}`;

/** When another device or an earlier try wrote the ticket, that one is returned. */
export async function ecrireTicket(
  ticket: Omit<ADocument<Ticket>, "_id" | "type">,
  _id = idTicket(ticket.commandeId),
): Promise<Ticket> {
  try {
    return await ecrireDocument(baseOperations, { ...ticket, _id, type: "ticket" });
  } catch (erreur) {
    if (!estConflit(erreur)) throw erreur;
    return (await baseOperations.get(_id)) as unknown as Ticket;
  }
}

export async function enregistrerFidelite(ecriture: Omit<ADocument<Fidelite>, "_id" | "type">, cle: string) {
  await ecrireUneFois({ ...ecriture, _id: `fidelite:${cle}`, type: "fidelite" });
}
