/*
 * Turns key presses into actions of the counter sale, through a single keydown listener on the
 * document that lives as long as the component using the hook. The conditions in the table read
 * the stores when a key is pressed, so the listener needn't be set again when the sale changes. A
 * listed key runs its action if its condition allows; the question mark and Escape are handled
 * apart, because what they do depends on where the focus is.
 */
import { useLayoutEffect } from "react";
import type { Droit } from "@/core/access/tables/groupesDroits";
import { donneesLocales } from "@/core/data/donneesLocales";
import { fenetreDuDessus } from "@/ui/blocks/modale";
import { estChampSaisie } from "@/ui/forms/lecteurCodesBarres";
import { ouvrirRemise } from "./actionsPanier";
import { paniersEnAttente } from "./attente";
import { encaisserVente } from "./encaisserVente";
import { chiffresEnCours, etatVente, type FenetreSansSujet, niveauVendeur, ouvrirFenetre } from "./etatVente";
import { ID_RECHERCHE } from "./focaliserRecherche";
import { mettreEnAttente } from "./PaniersEnAttente";

const ouvrir = (genre: FenetreSansSujet) => () => ouvrirFenetre({ genre });

const champRecherche = () => document.getElementById(ID_RECHERCHE) as HTMLInputElement | null;

const libre = () => !etatVente.getState().occupe;

/**
 * Zero left to pay blocks the key, so an empty cart can't open a discount or a payment.
 */
const aPayer = (droit: Droit) => libre() && !!niveauVendeur(droit) && chiffresEnCours().totaux.reste > 0;

/** What each function key does, and when it may. */
const TOUCHES: Readonly<Record<string, { quand?: () => boolean; faire: () => unknown }>> = {
  F1: { faire: ouvrir("aide") },
  F2: {
    faire: () => {
      // Selecting after the focus lets the next scan or typing replace the old text instead of
      // adding to it.
      champRecherche()?.focus();
      champRecherche()?.select();
    },
  },
  F3: { faire: ouvrir("client") },
  F4: { quand: () => aPayer("remise.appliquer"), faire: () => ouvrirRemise() },
  F6: { quand: () => libre() && chiffresEnCours().nombre > 0, faire: mettreEnAttente },
  F7: {
    quand: () => {
      const { commandeId, derniereSoldee } = etatVente.getState();
      return paniersEnAttente(donneesLocales.getState(), commandeId, derniereSoldee).length > 0;
    },
    faire: ouvrir("enAttente"),
  },
  F8: { quand: () => !!niveauVendeur("retour.effectuer"), faire: ouvrir("choixRetour") },
  F9: { quand: () => aPayer("commande.encaisser"), faire: encaisserVente },
};

function toucher(evenement: KeyboardEvent): void {
  // With a window on top, even the browser's own use of the key is left as it is.
  if (evenement.defaultPrevented || fenetreDuDessus()) return;
  const { key, target } = evenement;
  const touche = TOUCHES[key];
  if (touche) {
    // The browser's own use of the key would take the seller out of the sale, even when there is nothing to do.
    evenement.preventDefault();
    // A key without a condition gives undefined here and so acts; a condition that gives false
    // still blocks, which `||` would not do.
    if (touche.quand?.() ?? true) touche.faire();
  } else if (key === "?" && !estChampSaisie(target)) {
    evenement.preventDefault();
    ouvrirFenetre({ genre: "aide" });
  } else if (key === "Escape" && target === champRecherche() && etatVente.getState().recherche) {
    // Without text in the search, Escape falls through untouched.
    evenement.preventDefault();
    etatVente.setState({ recherche: "" });
  }
}

export function useRaccourcisVente(): void {
  useLayoutEffect(() => {
    // `toucher` belongs to the module, so the cleanup removes the very function that was added.
    document.addEventListener("keydown", toucher);
    return () => document.removeEventListener("keydown", toucher);
  }, []);
}
