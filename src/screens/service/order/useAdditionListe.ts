import { useEffect, useRef } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { indexer, plusRecent } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { additionsTable } from "@/domain/orders/additionsEnCours";
import { commandePrincipale, tableDeCommande } from "@/domain/orders/commandes";
import { sortAddition } from "@/domain/orders/feuilleCommande";
import { libelleTableCommande, nomCommande } from "@/domain/orders/libellesCommandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { parametresAddition } from "./commandesGardees";
import { type AdditionAffichee, type EtatCommande, etatCommande } from "./etatCommande";

type Affichee = Pick<AdditionAffichee, "feuille" | "commande">;

/** Bill of the list in hand; nothing while there is none, or while it is being sent. */
const additionListe = ({ panier, enRoute, pour = "" }: EtatCommande): string | undefined =>
  panier.length && !enRoute ? pour : undefined;

/** Shows a bill with the list in hand, which is for it from now on. */
export function usePorterListe(): (commandeId: string) => unknown {
  const naviguer = useNavigate();
  return (commandeId) => {
    const tableId = tableDeCommande(donneesLocales.getState(), commandeId);
    etatCommande.setState({ tableId, pour: commandeId });
    return naviguer(routeTable(tableId, { addition: commandeId }), { replace: true });
  };
}

/** This device did it: whoever sits before it knows. */
function deplaceeIci({ transferts, fusions }: Collections, commandeId: string): boolean {
  const faits: readonly DocumentBase[] = [
    ...(indexer(transferts, "commandeId").get(commandeId) ?? []),
    ...(indexer(fusions, "commandeId").get(commandeId) ?? []),
  ];
  return plusRecent(faits)?.appareil === nomAppareil();
}

const annoncerDepart = (donnees: Collections, titre: string, commandeId: string, onOuvrir?: () => void) =>
  notifier(traduire("Addition déplacée"), {
    ton: "info",
    detail: `${titre} → ${libelleTableCommande(donnees, commandeId)}`,
    action: onOuvrir && { libelle: traduire("Ouvrir"), onClick: onOuvrir },
  });

/** Says where the bill on the screen went, when another device settled it, moved it or joined it to another one. */
function useDepartAddition({ feuille, commande }: Affichee, donnees: Collections): void {
  const naviguer = useNavigate();
  const { tableId, titre } = feuille;
  const montree = useRef({ tableId, id: commande?._id });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each bill that leaves
  useEffect(() => {
    const { tableId: table, id } = montree.current;
    montree.current = { tableId, id: commande?._id };
    if (!id || table !== tableId || additionListe(etatCommande.getState()) !== undefined) return;
    // Still to be paid here: the screen was just opened, or shows another bill of the table.
    if (additionsTable(donnees, tableId).some(({ _id }) => _id === id)) return;
    const principale = commandePrincipale(donnees, id);
    const actuelle = tableDeCommande(donnees, principale);
    const partie = principale !== id || actuelle !== tableId;
    const [cloture] = indexer(donnees.clotures, "commandeId").get(principale) ?? [];
    // An open payment says it itself.
    if (cloture && cloture.appareil !== nomAppareil() && etatCommande.getState().aEncaisser !== id)
      notifier(traduire("Cette vente a déjà été réglée sur un autre appareil."), {
        ton: "info",
        detail: titre,
      });
    else if (partie && !cloture && !deplaceeIci(donnees, id))
      annoncerDepart(donnees, titre, principale, () =>
        naviguer(routeTable(actuelle, { addition: principale })),
      );
  }, [tableId, commande?._id]);
}

/** Keeps the list with its bill whatever other devices do to it. True when the waiter has to choose another one. */
export function useAdditionListe({ feuille, commande }: Affichee, donnees: Collections): boolean {
  const naviguer = useNavigate();
  const porter = usePorterListe();
  useDepartAddition({ feuille, commande }, donnees);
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
      if (!deplaceeIci(donnees, pour)) annoncerDepart(donnees, titre, pour);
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
