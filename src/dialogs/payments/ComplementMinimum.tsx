/*
 * Offers to add one line to the bill for what a table still lacks to reach its minimum. The
 * shortfall is derived from the collections on each render, so once the line is written and the
 * data reread, the offer follows the new figures. The write goes through modifier, shared with the
 * rest of the payment window.
 */
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { STATION_MINIMUM } from "@/domain/orders/etatsLignes";
import { minimumAddition, produitMinimum } from "@/domain/orders/minimumTable";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { envoyerLignes } from "@/writers/orders/lignes";
import type { EtatEncaissement } from "./useEncaissement";

/** What the table ordered is below its minimum: the difference is added to the bill. */
export function ComplementMinimum(encaissement: EtatEncaissement) {
  const { donnees, vue, paiement, modifiee, modifier } = encaissement;
  const { commandeId, versement, caissier } = vue.encaissement;
  // Kept in state so that a retry after a failed write sends the same prefix. A new one is drawn
  // only after both the write and the reread have succeeded.
  const [prefixe, setPrefixe] = useState(() => tirerId("ligne"));
  const { tableId, minimum, consomme, manque: complement } = minimumAddition(donnees, commandeId);
  // Nothing is offered when no amount is missing, nor during a versement.
  if (!complement || versement) return null;

  const ajouter = async () => {
    // The whole shortfall is the price of a single unit: a minimum of 10000 with 7500 consumed
    // would give one line at 2500.
    const article = {
      produitId: produitMinimum(tableId),
      nom: traduire("Complément minimum de consommation"),
      prix: complement,
      qte: 1,
      station: STATION_MINIMUM,
    };
    await envoyerLignes({ _id: commandeId, tableId }, [article], {
      parId: caissier._id,
      prefixe,
    });
    await relireDonnees();
    setPrefixe(tirerId("ligne"));
  };

  return (
    <Encart ton="alerte" className="items-center">
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2">
        <span className="chiffres">
          {traduire("Minimum de consommation de la table : {minimum} ; consommé : {net}.", {
            minimum: montantDansPhrase(minimum),
            net: montantDansPhrase(consomme),
          })}
        </span>
        <Bouton taille="sm" chargement={modifiee} disabled={paiement.fige} onClick={() => modifier(ajouter)}>
          {traduire("Ajouter le complément")} · {montantDansPhrase(complement)}
        </Bouton>
      </div>
    </Encart>
  );
}
