/*
 * Builds a payment request that settles an order in cash, from which a test changes just the
 * fields it cares about.
 */
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { etatAddition } from "@/domain/orders/calculEncaissement";
import type { Encaissement } from "./enregistrerEncaissement";

/** For tests: all that a bill still owes, in cash, but for what is chosen otherwise. */
export function encaissementEssai(
  commandeId: string,
  caissier: Utilisateur,
  choix: Partial<Encaissement> = {},
): Encaissement {
  // The order must be in the store by now. Both reste and montant take this figure, so a choix
  // that changes one leaves the other as it was.
  const { reste } = etatAddition(donneesLocales.getState(), commandeId);
  const session = { _id: "session:1", type: "session", caissierId: caissier._id, fondInitial: 0 } as Session;
  return {
    commandeId,
    caissier,
    session,
    reste,
    montant: reste,
    facon: "montant",
    articles: [],
    moyen: { id: "especes", mode: "especes", actif: true },
    reference: "",
    banque: "",
    remis: 0,
    rendu: 0,
    insuffisant: false,
    ...choix,
  };
}
