import { useLayoutEffect, useRef } from "react";
import { useNavigate } from "react-router";
import { sessionUtilisateur, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { routeTable } from "@/domain/orders/routesSalle";
import {
  type CommandeGardee,
  commandeGardee,
  garderCommande,
  oublierCommande,
  parametresAddition,
  proposerReprise,
} from "./commandesGardees";
import { abriterCommande } from "./envoyerCommande";
import { type AdditionAffichee, etatCommande, reinitialiserCommande } from "./etatCommande";

/**
 * Gives the sheet a list of its own. One left unsent is offered again: at once to whoever goes elsewhere, and on the
 * sheet itself to a waiter whom the idle lock signed out, or whose phone closed the application.
 */
export function useFeuilleOuverte(affichee: AdditionAffichee): void {
  const { tableId } = affichee.feuille;
  const naviguer = useNavigate();
  const derniere = useRef(affichee);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the list follows the sheet, not the address
  useLayoutEffect(() => {
    const { _id: parId } = utilisateurCourant();
    const actuel = (): CommandeGardee => {
      const { panier: articles, pour: commandeId, repris } = etatCommande.getState();
      const { libelle: table, nouvelle } = derniere.current;
      return { tableId, table, commandeId, nouvelle, parId, articles, repris };
    };
    // A new counter sale brings its list to its record, and a bill that moves to its new table.
    if (etatCommande.getState().tableId !== tableId) {
      const garde = commandeGardee({ tableId, parId });
      reinitialiserCommande(
        tableId,
        garde && { panier: garde.articles, pour: garde.commandeId, repris: garde.repris },
      );
      if (garde) void naviguer(routeTable(tableId, parametresAddition(garde)), { replace: true });
    }
    const surMasquage = () => {
      if (document.visibilityState === "hidden") void garderCommande(actuel());
    };
    document.addEventListener("visibilitychange", surMasquage);
    const lever = abriterCommande(actuel);
    return () => {
      lever();
      document.removeEventListener("visibilitychange", surMasquage);
      if (etatCommande.getState().tableId !== tableId) return;
      quitter(actuel(), naviguer);
    };
  }, [tableId]);

  useLayoutEffect(() => {
    derniere.current = affichee;
    // An empty list is for whatever bill shows.
    const { panier, enRoute, pour } = etatCommande.getState();
    const montree = affichee.commande?._id;
    if (!panier.length && !enRoute && pour !== montree) etatCommande.setState({ pour: montree });
  });
}

function quitter(garde: CommandeGardee, naviguer: Parameters<typeof proposerReprise>[1]): void {
  reinitialiserCommande();
  if (sessionUtilisateur.getState().utilisateur?._id !== garde.parId) {
    void garderCommande(garde);
    return;
  }
  oublierCommande(garde);
  if (garde.articles.length) proposerReprise(garde, naviguer);
}
