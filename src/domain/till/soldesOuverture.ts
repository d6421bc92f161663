import type { Collections } from "@/core/data/documents/collections";
import { memoriser, memoriserListes, trierParDate } from "@/core/data/listes";
import { soldesDeclares, soldesOuvertureSession } from "@/domain/payments/canaux";
import { fermetureDe } from "./bilanSession";

export interface SoldeDeclare {
  montant: number;
  /** Instant of the closing that declared it. */
  le: string;
}

/** Balance of each account as the latest closing that declared it left it. */
export const derniersSoldes = memoriser((fermetures: Collections["fermetures"]) => {
  const derniers = new Map<string, SoldeDeclare>();
  for (const fermeture of trierParDate(fermetures))
    for (const [cle, montant] of Object.entries(soldesDeclares(fermeture)))
      derniers.set(cle, { montant, le: fermeture.creeLe });
  return derniers;
});

/** Accounts that an open till follows already, each with that till's cashier: one till at a time answers for a balance. */
export const comptesSuivisAilleurs = memoriserListes((listes): ReadonlyMap<string, string> => {
  const caissiers = new Map<string, string>();
  for (const session of listes.sessions) {
    if (fermetureDe(listes, session._id)) continue;
    for (const cle of Object.keys(soldesOuvertureSession(session)))
      if (!caissiers.has(cle)) caissiers.set(cle, session.caissierId);
  }
  return caissiers;
});
