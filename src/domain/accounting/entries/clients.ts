/*
 * Tells what clients pay to settle a tab or in advance: each fact becomes one entry that debits
 * the account where the money went and credits the client on 411.
 */
import type { Reglement } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { FAITS_ARGENT } from "@/domain/till/faitsArgent";
import { argentPasse, ecrire, type Fait } from "../ecriture";

const LIBELLES: Readonly<Record<NonNullable<Reglement["nature"]>, string>> = {
  prepaiement: traduire("Carte prépayée chargée"),
  acompte: traduire("Acompte de réservation"),
};

export const libelleReglementClient = ({ nature }: Pick<Reglement, "nature">): string =>
  nature ? LIBELLES[nature] : traduire("Règlement d'ardoise");

/** Tabs that were settled, and what clients paid in advance. */
export const reglementsClients: Fait = function* (donnees, contexte) {
  for (const fait of FAITS_ARGENT.reglements(donnees, contexte)) {
    const { id, source } = fait;
    const { postes, ...entete } = argentPasse([fait]);
    const libelle = libelleReglementClient(source);
    // 5 000 paid by momo debit 552 and credit 411, where ventes had debited what the client left
    // on the tab.
    yield* ecrire({ ...entete, id, piece: source.reference, libelle }, postes, ["411", source.clientId]);
  }
};
