/*
 * Offers the two moves that a table's bill can make, to another table or together with another
 * bill, and runs the window of each. A press copies the bill, its table and its label into one
 * state value, along with a fresh id, and the windows read that copy instead of the props.
 * Confirming waits for the write and then closes the window; a move also takes the shared order
 * state and the address to the target table.
 */
import { ArrowRightLeft, Merge } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import type { Table } from "@/core/data/documents/catalogue";
import type { IdDe } from "@/core/data/documents/commun";
import type { Commande } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { estCloturee } from "@/domain/orders/commandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { Bouton } from "@/ui/blocks/Bouton";
import { FenetreReunirAddition } from "../floor/FenetresAdditions";
import { reunirAdditions } from "./actionsAddition";
import { type AdditionAffichee, etatCommande } from "./etatCommande";
import { confirmerDeplacementTable, FenetreDeplacerTable } from "./FenetreDeplacerTable";

/** The bill as it was when the window opened: it may leave the screen before the window does. */
interface Ouverture {
  fenetre: "deplacer" | "reunir";
  commande: Commande;
  table: Table;
  libelle: string;
  /**
   * Drawn as the window opens, not at confirmation: confirming twice from the same window hands
   * over the same id.
   */
  id: IdDe<"transfert">;
}

/** Moves the bill of a table to another one, or brings another bill into it. */
export function BoutonsTable({ feuille, commande, libelle }: AdditionAffichee) {
  const naviguer = useNavigate();
  const [ouverte, setOuverte] = useState<Ouverture>();
  const fermer = () => setOuverte(undefined);
  const { table } = feuille;
  // False while there is no bill. The selector gives a plain boolean, so the store redraws the
  // buttons only when the answer flips.
  const cloturee = useStore(donneesLocales, (donnees) => !!commande && estCloturee(donnees, commande._id));
  const ouvrir = (fenetre: Ouverture["fenetre"]) =>
    table && commande && setOuverte({ fenetre, commande, table, libelle, id: tirerId("transfert") });

  // Takes the bill from the opening, whose names hide the props: those may already show another
  // bill or none. If the write rejects, nothing after it runs, so the window stays open and the
  // address keeps its table.
  const deplacer = async ({ commande, libelle, id }: Ouverture, cible: Table) => {
    await confirmerDeplacementTable(commande, libelle, cible, id);
    fermer();
    // What is still to be sent goes with its customers.
    etatCommande.setState({ tableId: cible._id });
    // Replaces the history entry, so that going back does not land on the table the bill has left.
    await naviguer(routeTable(cible._id, { addition: commande._id }), { replace: true });
  };
  return (
    <>
      {table && commande && (
        <>
          <Bouton icone={ArrowRightLeft} onClick={() => ouvrir("deplacer")}>
            {traduire("Déplacer")}
          </Bouton>
          {!cloturee && (
            <Bouton icone={Merge} onClick={() => ouvrir("reunir")}>
              {traduire("Réunir")}
            </Bouton>
          )}
        </>
      )}
      {ouverte?.fenetre === "deplacer" && (
        <FenetreDeplacerTable
          tableActuelle={{ _id: ouverte.table._id, nom: ouverte.libelle }}
          onConfirmer={(cible) => deplacer(ouverte, cible)}
          onFermer={fermer}
        />
      )}
      {ouverte?.fenetre === "reunir" && (
        <FenetreReunirAddition
          commande={ouverte.commande}
          nom={ouverte.libelle}
          onConfirmer={async (choisie) => {
            await reunirAdditions(choisie, ouverte.commande, ouverte.libelle);
            fermer();
          }}
          onFermer={fermer}
        />
      )}
    </>
  );
}
