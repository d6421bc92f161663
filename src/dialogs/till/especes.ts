/** Cash that enters or leaves a drawer without a sale: whether it can, and from which till it is written. */

import type { MouvementCaisse, Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";
import {
  bilanSession,
  sessionOuverte,
  sessionsOuvertes,
  verifierMouvementCaisse,
} from "@/domain/till/bilanSession";
import type { Tiroir } from "@/writers/till/caisse";

export interface Especes {
  /** "sortie" unless told. */
  sens?: MouvementCaisse["sens"];
  /** Nothing moves with 0. */
  montant: number;
  /** Drawn when the window opened, or made from what is paid: an earlier try may have written it. */
  id: IdDe<"mouvement_caisse">;
  /** A colleague's drawer; one's own unless told. */
  sessionId?: string;
  /** Says that the drawer holds less. */
  insuffisant?: (attendues: number) => string;
  /** What else forbids it. */
  verifier?: () => string | undefined;
}

const caisseDe = (donnees: Collections, sessionId?: string): Session | undefined =>
  sessionId
    ? sessionsOuvertes(donnees).find(({ _id }) => _id === sessionId)
    : sessionOuverte(donnees, auteurCourant());

interface Refus {
  sansCaisse?: string;
  insuffisant?: (attendues: number) => string;
}

/** Why this till can't give that much cash, or nothing. */
export function refusTiroir(
  donnees: Collections,
  session: Session | undefined,
  montant: number,
  { sansCaisse, insuffisant }: Refus,
): string | undefined {
  if (!session) return sansCaisse ?? traduire("Ouvrez votre caisse.");
  const { attendues } = bilanSession(donnees, session);
  if (montant <= attendues) return;
  return insuffisant?.(attendues) ?? traduire("Le tiroir ne contient pas assez d’espèces.");
}

/** Why the cash can't move now, or nothing. */
export function refusEspeces({
  sens = "sortie",
  montant,
  id,
  sessionId,
  insuffisant,
  verifier,
}: Especes): string | undefined {
  const donnees = donneesLocales.getState();
  // What has moved already is the writer's to tell.
  if (indexerParId(donnees.mouvementsCaisse).has(id)) return;
  const propre = verifier?.();
  if (propre || !montant) return propre;
  const refus = verifierMouvementCaisse(montant, deviseEtablissement());
  if (refus === "montant") return traduire("Indiquez le montant.");
  if (refus === "trop") return traduire("Montant trop élevé : vérifiez la saisie.");
  const sorti = sens === "sortie" ? montant : 0;
  return refusTiroir(donnees, caisseDe(donnees, sessionId), sorti, { insuffisant });
}

/** Writes it from the till that is open now. It is checked again: the drawer may have paid while a manager was fetched. */
export async function bougerEspeces<T>(
  especes: Especes,
  valideParId: IdPersonne,
  ecrire: (tiroir: Tiroir) => Promise<T>,
): Promise<T> {
  const refus = refusEspeces(especes);
  if (refus) throw new Error(refus);
  const sessionId = caisseDe(donneesLocales.getState(), especes.sessionId)?._id ?? "";
  return ecrire({ sessionId, parId: auteurCourant(), valideParId });
}
