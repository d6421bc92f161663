import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { ModePaiement } from "@/core/data/documents/commun";
import { parCreation } from "@/core/data/documents/ordres";
import type { Commande, Paiement, Reglement, Retour } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriserListes } from "@/core/data/listes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { tableDeCommande } from "@/domain/orders/commandes";
import { estEmporter } from "@/domain/orders/emporter";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { type AdditionTropPayee, additionsTropPayees } from "@/domain/orders/tropPercu";
import { type BilanSession, libelleMouvementCaisse } from "./bilanSession";

/** A bill that still holds money to collect. */
export interface AdditionOuverte {
  commande: Commande;
  nom: string;
  serveur: string;
  reste: number;
}

/** Bills of the floor plan and take-away orders that aren't paid, oldest first, as a selector of the store. */
export const additionsOuvertes = memoriserListes((donnees): readonly AdditionOuverte[] => {
  const tables = indexerParId(donnees.tables);
  return additionsEnCours(donnees).flatMap((commande) => {
    const table = tableDeCommande(donnees, commande._id);
    if (!tables.has(table) && !estEmporter(table)) return [];
    if (!lignesActives(donnees, commande._id).length) return [];
    const { reste } = totauxCommande(donnees, commande._id);
    if (reste <= 0) return [];
    const serveur = indexerParId(donnees.utilisateurs).get(commande.serveurId)?.nom ?? "";
    return { commande, nom: libelleTableCommande(donnees, commande._id), serveur, reste };
  });
});

/** Bills paid beyond their total by payments of a session, as a selector of the store. */
export const tropPercusSession = memoriserListes((donnees, sessionId: string): readonly AdditionTropPayee[] =>
  additionsTropPayees(donnees, indexer(donnees.paiements, "sessionId").get(sessionId) ?? []),
);

/** One entry of the list of what went through a till. */
export interface TransactionCaisse {
  cle: string;
  creeLe: string;
  /** What it was for. */
  libelle: string;
  mode: ModePaiement;
  /** Name of the payment means, when it isn't its mode's. */
  moyen?: string;
  /** Money that came or left without a sale. */
  sens?: "entree" | "sortie";
  reference: string;
  montant: number;
  /** The operator has confirmed the Mobile Money payment. */
  confirme: boolean;
  /** What a reprint prints. */
  document: Paiement | Reglement | Retour | MouvementCaisse;
}

export const MAX_TRANSACTIONS = 50;

/** The latest payments, settlements, refunds and cash movements of a session, newest first. */
export function transactionsCaisse(
  donnees: Collections,
  { session, mouvements }: Pick<BilanSession, "session" | "mouvements">,
  nomClient: (id: string | undefined) => string,
): TransactionCaisse[] {
  const deLaSession = <D extends { sessionId?: string }>(liste: readonly D[]) =>
    indexer(liste, "sessionId").get(session._id) ?? [];
  return [
    ...deLaSession(donnees.paiements),
    ...deLaSession(donnees.reglements),
    ...deLaSession(donnees.retours),
    ...mouvements,
  ]
    .sort((a, b) => parCreation(b, a))
    .slice(0, MAX_TRANSACTIONS)
    .map((document) => ({
      ...presenter(donnees, document, nomClient),
      cle: document._id,
      creeLe: document.creeLe,
      montant: document.montant,
      document,
    }));
}

type Presentation = Omit<TransactionCaisse, "cle" | "creeLe" | "montant" | "document">;

function presenter(
  donnees: Collections,
  document: TransactionCaisse["document"],
  nomClient: (id: string | undefined) => string,
): Presentation {
  switch (document.type) {
    case "paiement": {
      const { mode, libelle: moyen, clientId, reference = "", momo } = document;
      return {
        libelle: libelleTableCommande(donnees, document.commandeId),
        mode,
        moyen,
        reference: mode === "ardoise" ? nomClient(clientId) : reference,
        confirme: !!momo,
      };
    }
    case "reglement": {
      const { mode, clientId, reference = "", momo } = document;
      const libelle = traduire("Ardoise · {client}", { client: nomClient(clientId) });
      return { libelle, mode, reference, confirme: !!momo };
    }
    case "retour": {
      const { mode, ticketNumero, numero, motif } = document;
      return {
        libelle: traduire("Retour · {numero}", { numero: ticketNumero }),
        // A credit note never names a till.
        mode: mode === "avoir" ? "ardoise" : mode,
        sens: "sortie",
        reference: `${numero} · ${traduireStocke(motif)}`,
        confirme: false,
      };
    }
    case "mouvement_caisse": {
      const { sens, motif } = document;
      return {
        libelle: sens === "entree" ? traduire("Entrée d'espèces") : traduire("Sortie d'espèces"),
        mode: "especes",
        sens,
        reference: `${libelleMouvementCaisse(document)} · ${traduireStocke(motif)}`,
        confirme: false,
      };
    }
  }
}
