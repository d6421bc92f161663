import type { Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { encaissementsParCompte, lignesComptesSession } from "@/domain/till/encaissementsParCompte";

/** Accounts that a session follows by their balance, under the establishment's means and fees. */
export function comptesSession(
  donnees: Collections,
  session: Session,
  clotures: Readonly<Record<string, number | null | undefined>>,
) {
  const { tresorerie } = reglagesEtablissement();
  const moyens = moyensPaiement(tresorerie);
  const encaissements = encaissementsParCompte(donnees, session._id, moyens);
  const lignes = lignesComptesSession(session, { encaissements, clotures }, moyens, tresorerie.frais);
  return { encaissements, lignes };
}
