import { useLayoutEffect, useRef } from "react";
import { useSearchParams } from "react-router";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import {
  type BrouillonGarde,
  brouillonGarde,
  garderBrouillon,
  oublierBrouillon,
  proposerReprise,
  rechercheAddition,
} from "./brouillonsGardes";
import { type AdditionAffichee, etatCommande, preneur, reinitialiserCommande } from "./etatCommande";

/**
 * Gives the sheet a list of its own. One left unsent is offered again: at once to whoever goes elsewhere, and on the
 * sheet itself to a waiter whom the idle lock signed out, or whose phone closed the application.
 */
export function useFeuilleOuverte(affichee: AdditionAffichee): void {
  const { tableId } = affichee.feuille;
  const [, changerAdresse] = useSearchParams();
  const derniere = useRef(affichee);
  useLayoutEffect(() => {
    derniere.current = affichee;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: the list follows the sheet, not the address
  useLayoutEffect(() => {
    const { _id: parId } = preneur();
    const actuel = (): BrouillonGarde => {
      const { brouillon: articles, repris } = etatCommande.getState();
      const { libelle: table } = derniere.current;
      return { tableId, table, recherche: rechercheAddition(derniere.current), parId, articles, repris };
    };
    // A new counter sale brings its list to its record.
    if (etatCommande.getState().tableId !== tableId) {
      const garde = brouillonGarde({ tableId, parId });
      reinitialiserCommande(tableId, garde && { brouillon: garde.articles, repris: garde.repris });
      if (garde?.recherche) changerAdresse(garde.recherche, { replace: true });
    }
    const surMasquage = () => {
      if (document.visibilityState === "hidden") garderBrouillon(actuel());
    };
    document.addEventListener("visibilitychange", surMasquage);
    return () => {
      document.removeEventListener("visibilitychange", surMasquage);
      if (etatCommande.getState().tableId !== tableId) return;
      quitter(actuel());
    };
  }, [tableId]);
}

function quitter(garde: BrouillonGarde): void {
  reinitialiserCommande();
  if (sessionUtilisateur.getState().utilisateur?._id !== garde.parId) {
    garderBrouillon(garde);
    return;
  }
  oublierBrouillon(garde);
  if (garde.articles.length) proposerReprise(garde);
}
