/*
 * Lists returns to suppliers and opens the note of the one that is picked. It serves both the list
 * of all suppliers and the window of a single one, through duFournisseur. That flag and the right
 * to see costs decide the columns; the rows are shown as the caller gives them, and the caller
 * also supplies what appears when there are none.
 */
import { type ReactNode, useMemo } from "react";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { dateCourte } from "@/core/settings/fuseaux";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import type { RetourFournisseur } from "@/domain/purchasing/retoursFournisseurs";
import { Montant } from "@/ui/blocks/Montant";
import { type Colonne, sansTri } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { colonneFournisseur } from "../colonneFournisseur";
import type { SuiteFenetre } from "../fenetres";

/**
 * Kept apart because it joins the columns only for those who may see costs.
 */
const AVOIR: Colonne<RetourFournisseur> = {
  cle: "avoir",
  titre: traduire("Avoir¦fournisseur"),
  cellule: ({ avoir }) =>
    avoir > 0 ? (
      <Montant valeur={avoir} />
    ) : (
      <span className="font-normal text-encre-3">{traduire("sans avoir")}</span>
    ),
  // Sorts on the number and not on the text shown, so returns without credit gather at 0.
  tri: ({ avoir }) => avoir,
  droite: true,
  largeur: 8,
  carte: "valeur",
};

/**
 * For one supplier the name column is dropped, and the return number then becomes the title of the
 * card layout. Otherwise the number steps down to subtitle.
 */
const colonnesRetours = (duFournisseur: boolean, couts: boolean): readonly Colonne<RetourFournisseur>[] => [
  {
    cle: "numero",
    titre: traduire("Bon de retour"),
    cellule: ({ numero, mouvement }) => (
      <span className="chiffres block py-1">
        {numero}
        <span className="block text-xs font-normal text-encre-3">
          {joindre(dateCourte(jourLocal(mouvement.creeLe)), compterArticles(mouvement.lignes.length))}
        </span>
      </span>
    ),
    // The cell shows the number, but the order is that of creation, so it does not depend on how
    // the numbers are written.
    tri: ({ mouvement }) => mouvement.creeLe,
    largeur: 12,
    carte: duFournisseur ? "titre" : "sousTitre",
  },
  ...(duFournisseur ? [] : [colonneFournisseur]),
  {
    cle: "motif",
    titre: traduire("Motif"),
    // A return without a note leaves the cell empty; a long one is cut after two lines.
    cellule: ({ mouvement: { note } }) => note && <span className="line-clamp-2 wrap-anywhere">{note}</span>,
    carte: "sousTitre",
  },
  ...(couts ? [AVOIR] : []),
];

/**
 * The movement id identifies the row, and it is also the retourId that opens the note. Defined
 * outside the component, the function keeps the same identity across renders.
 */
const cle = ({ mouvement }: RetourFournisseur) => mouvement._id;

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  retours: readonly RetourFournisseur[];
  /** They are all of one supplier, whose name is known. */
  duFournisseur?: boolean;
  vide: ReactNode;
}

export function TableauRetours({ retours, duFournisseur = false, ouvrir, vide }: Proprietes) {
  const couts = voitCouts(useRole());
  // The columns are rebuilt only when one of the two flags changes, not each time the returns do.
  const colonnes = useMemo(() => {
    const toutes = colonnesRetours(duFournisseur, couts);
    return duFournisseur ? sansTri(toutes) : toutes;
  }, [duFournisseur, couts]);
  return (
    <Tableau
      libelle={traduire("Retours aux fournisseurs")}
      colonnes={colonnes}
      lignes={retours}
      cle={cle}
      onOuvrir={({ mouvement }) => ouvrir({ genre: "bonRetour", retourId: mouvement._id })}
      vide={vide}
    />
  );
}
