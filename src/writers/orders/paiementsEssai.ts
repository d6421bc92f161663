import type { IdDe } from "@/core/data/documents/commun";
import type { Paiement } from "@/core/data/documents/ventes";
import { type ChampsPaiement, type ClientJournal, enregistrerPaiements } from "./paiements";

/** One payment of a bill, without the window that takes it. */
export async function enregistrerPaiement(
  paiement: ChampsPaiement,
  client: ClientJournal | undefined,
  id: IdDe<"paiement">,
): Promise<Paiement> {
  const [ecrit] = await enregistrerPaiements([{ ...paiement, _id: id }], [id], client);
  return ecrit as Paiement;
}
