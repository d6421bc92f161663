/*
 * Turns one entry of a client's account into its translated wording, chosen by the nature of the
 * entry and then, for a settlement, by what was settled. Only a sale on the tab reads the
 * collections, to name the table of its order.
 */
import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import type { EcritureCompteClient } from "./comptesClients";

/** Label of an order whose table is unknown. */
const TABLE_INCONNUE = "?";

/** Wording of an entry of a client's account, on the screen and on paper. */
export function libelleEcritureClient(donnees: Collections, ecriture: EcritureCompteClient): string {
  // No default case: under strict null checks, a nature added to the entries without a wording
  // here stops compiling.
  switch (ecriture.nature) {
    case "ardoise": {
      const { prepaye, commandeId } = ecriture.paiement;
      const table = libelleTableCommande(donnees, commandeId);
      // Only the start is compared, so a label with more after the `?` also drops the table.
      if (table.startsWith(TABLE_INCONNUE))
        return prepaye ? traduire("Payé avec son crédit") : traduire("Vente");
      return prepaye
        ? traduire("Payé avec son crédit · {table}", { table })
        : traduire("Vente · {table}", { table });
    }
    case "remboursement":
      return traduire("Rendu au client · espèces");
    case "avoir": {
      const { numero, ticketNumero: ticket } = ecriture.retour;
      return traduire("Avoir {numero} · ticket {ticket}", { numero, ticket });
    }
    case "reglement": {
      const mode = LIBELLES_MODES[ecriture.reglement.mode];
      const { nature } = ecriture.reglement;
      // Any nature other than these two ends as a plain settlement.
      if (nature === "prepaiement") return traduire("Carte chargée · {mode}", { mode });
      if (nature === "acompte") return traduire("Acompte de réservation · {mode}", { mode });
      return traduire("Règlement · {mode}", { mode });
    }
  }
}
