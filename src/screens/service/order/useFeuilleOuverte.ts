import { useLayoutEffect, useRef } from "react";
import { useNavigate } from "react-router";
import { sessionUtilisateur, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { routeTable } from "@/domain/orders/routesSalle";
import {
  type BrouillonGarde,
  brouillonGarde,
  garderBrouillon,
  oublierBrouillon,
  parametresAddition,
  proposerReprise,
} from "./brouillonsGardes";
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
    const actuel = (): BrouillonGarde => {
      const { brouillon: articles, pour: commandeId, repris } = etatCommande.getState();
      const { libelle: table, nouvelle } = derniere.current;
      return { tableId, table, commandeId, nouvelle, parId, articles, repris };
    };
    // A new counter sale brings its list to its record, and a bill that moves to its new table.
    if (etatCommande.getState().tableId !== tableId) {
      const garde = brouillonGarde({ tableId, parId });
      reinitialiserCommande(
        tableId,
        garde && { brouillon: garde.articles, pour: garde.commandeId, repris: garde.repris },
      );
      if (garde) void naviguer(routeTable(tableId, parametresAddition(garde)), { replace: true });
    }
    const surMasquage = () => {
      if (document.visibilityState === "hidden") garderBrouillon(actuel());
    };
    document.addEventListener("visibilitychange", surMasquage);
    return () => {
      document.removeEventListener("visibilitychange", surMasquage);
      if (etatCommande.getState().tableId !== tableId) return;
      quitter(actuel(), naviguer);
    };
  }, [tableId]);

  useLayoutEffect(() => {
    derniere.current = affichee;
    // An empty list is for whatever bill shows.
    const { brouillon, enEnvoi, pour } = etatCommande.getState();
    const montree = affichee.commande?._id;
    if (!brouillon.length && !enEnvoi.length && pour !== montree) etatCommande.setState({ pour: montree });
  });
}

function quitter(garde: BrouillonGarde, naviguer: Parameters<typeof proposerReprise>[1]): void {
  reinitialiserCommande();
  if (sessionUtilisateur.getState().utilisateur?._id !== garde.parId) {
    garderBrouillon(garde);
    return;
  }
  oublierBrouillon(garde);
  if (garde.articles.length) proposerReprise(garde, naviguer);
}
