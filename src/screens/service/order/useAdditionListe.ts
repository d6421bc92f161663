import { useEffect } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { tableDeCommande } from "@/domain/orders/commandes";
import { routeTable, sortAddition } from "@/domain/orders/feuilleCommande";
import { libelleTableCommande, nomCommande } from "@/domain/orders/libellesCommandes";
import { parametresAddition } from "./brouillonsGardes";
import { type AdditionAffichee, type EtatCommande, etatCommande } from "./etatCommande";

/** Bill of the list in hand; nothing while there is none, or while it is being sent. */
const additionListe = ({ brouillon, enEnvoi, pour = "" }: EtatCommande): string | undefined =>
  brouillon.length && !enEnvoi.length ? pour : undefined;

/** Shows a bill with the list in hand, which is for it from now on. */
export function usePorterListe(): (commandeId: string) => unknown {
  const naviguer = useNavigate();
  return (commandeId) => {
    const tableId = tableDeCommande(donneesLocales.getState(), commandeId);
    etatCommande.setState({ tableId, pour: commandeId });
    return naviguer(routeTable(tableId, { addition: commandeId }), { replace: true });
  };
}

/** Keeps the list with its bill whatever other devices do to it. True when the waiter has to choose another one. */
export function useAdditionListe({ feuille, commande }: AdditionAffichee, donnees: Collections): boolean {
  const naviguer = useNavigate();
  const porter = usePorterListe();
  const { tableId, table, titre } = feuille;
  const pour = useStore(etatCommande, additionListe);
  const sort =
    table && pour !== undefined
      ? sortAddition(donnees, tableId, pour || undefined, commande?._id)
      : "affichee";
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each thing that happens to the bill
  useEffect(() => {
    if (!pour) return;
    if (sort === "deplacee") {
      notifier(traduire("Addition déplacée"), {
        ton: "info",
        detail: `${titre} → ${libelleTableCommande(donnees, pour)}`,
      });
      porter(pour);
    } else if (sort === "sansObjet") {
      const nom = nomCommande(donnees, pour) ?? "";
      etatCommande.setState({ pour: undefined });
      naviguer(routeTable(tableId, commande || nom ? parametresAddition({ nouvelle: nom }) : {}), {
        replace: true,
      });
    }
  }, [sort, pour]);
  return sort === "aChoisir";
}
