/*
 * Turns the closing balances given by the caller into lines per account, beside what the session
 * took in on each, so that both come from one reading of the settings.
 */
import type { Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { jourCommercial } from "@/core/settings/dates";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { valeurLe } from "@/core/settings/valeursDatees";
import { encaissementsParCompte, lignesComptesSession } from "@/domain/till/encaissementsParCompte";

/** Accounts that a session follows by their balance, under the establishment's means and the fees of its day. */
export function comptesSession(
  donnees: Collections,
  session: Session,
  clotures: Readonly<Record<string, number | null | undefined>>,
) {
  const { tresorerie } = reglagesEtablissement();
  const moyens = moyensPaiement(tresorerie);
  const encaissements = encaissementsParCompte(donnees, session._id, moyens);
  // The opening day decides: a till opened on Monday and closed after the change of business day
  // keeps Monday's fees. Settings without fees count as an empty table.
  const frais = valeurLe(tresorerie.frais ?? {}, jourCommercial(session.creeLe));
  const lignes = lignesComptesSession(session, { encaissements, clotures }, moyens, frais);
  return { encaissements, lignes };
}
