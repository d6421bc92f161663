import { niveauDroit } from "@/core/access/droits";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { bilanSession, sessionOuverte } from "@/domain/till/bilanSession";

/** The till that the person may hand cash from. */
export const caisseDe = (donnees: Collections, utilisateur: Utilisateur | null): Session | undefined =>
  utilisateur ? sessionOuverte(donnees, utilisateur._id) : undefined;

interface Sortie {
  montant: number;
  utilisateur: Utilisateur | null;
  /** Said to whoever needs a manager for it. */
  demanderGerant: string;
}

/** Why a sum can't leave the person's drawer. */
export function refusEspeces(
  donnees: Collections,
  { montant, utilisateur, demanderGerant }: Sortie,
): string | undefined {
  const session = caisseDe(donnees, utilisateur);
  if (!session) return traduire("Ouvrez votre caisse.");
  if (niveauDroit(utilisateur?.role, "caisse.sortie") !== "oui") return demanderGerant;
  if (montant > bilanSession(donnees, session).attendues)
    return traduire("Le tiroir ne contient pas assez d’espèces.");
}
