/*
 * Lists purchase orders in a table and draws the badge that shows an order's status. The columns
 * depend on two switches: whether the caller has already fixed the supplier, and whether the
 * current role sees costs. Each row is an order wrapped with its computed state, so the cells need
 * nothing beyond the row, and a click hands the order's id back to the caller.
 */
import { type ReactNode, useMemo } from "react";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { dateCourte, dateCourteCloture } from "@/core/settings/fuseaux";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { type EtatBonCommande, STATUTS_BON_COMMANDE } from "@/domain/purchasing/bonsCommande";
import { Pastille } from "@/ui/blocks/Pastille";
import { type Colonne, sansTri } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { colonneFournisseur } from "../colonneFournisseur";

export const PastilleBonCommande = ({ statut, retard }: Pick<EtatBonCommande, "statut" | "retard">) => (
  <span className="inline-flex flex-wrap gap-1.5">
    <Pastille point ton={STATUTS_BON_COMMANDE[statut].ton}>
      {STATUTS_BON_COMMANDE[statut].libelle}
    </Pastille>
    {retard && <Pastille ton="danger">{traduire("En retard")}</Pastille>}
  </span>
);

const FOURNISSEUR: Colonne<EtatBonCommande> = {
  ...colonneFournisseur,
  // The shared supplier column works on the order itself, while a row here wraps it, so both the
  // cell and the sort unwrap `bon` first.
  cellule: ({ bon }) => colonneFournisseur.cellule(bon),
  tri: ({ bon }) => bon.fournisseur,
};

const MONTANT: Colonne<EtatBonCommande> = {
  cle: "montant",
  titre: traduire("Montant"),
  // A total of 0 is passed on as null, so the table receives "no amount" rather than a figure of
  // zero.
  montant: ({ montant }) => montant || null,
  largeur: 8,
  carte: "valeur",
};

const colonnesBons = (avecFournisseur: boolean, couts: boolean): readonly Colonne<EtatBonCommande>[] => [
  {
    cle: "numero",
    titre: traduire("Bon de commande"),
    cellule: ({ bon }) => (
      <span className="chiffres block py-1">
        {bon.numero}
        <span className="block text-xs font-normal text-encre-3">
          {joindre(dateCourte(jourLocal(bon.creeLe)), compterArticles(bon.lignes.length))}
        </span>
      </span>
    ),
    // The cell leads with the number, yet sorting follows the moment of creation.
    tri: ({ bon }) => bon.creeLe,
    largeur: 12,
    carte: avecFournisseur ? "sousTitre" : "titre",
  },
  ...(avecFournisseur ? [FOURNISSEUR] : []),
  {
    cle: "livraison",
    titre: traduire("Livraison"),
    // The expected day is optional; when it is missing the date formatter is not called.
    cellule: ({ bon }) => bon.livraison && dateCourteCloture(bon.livraison),
    tri: ({ bon }) => bon.livraison,
    largeur: 8,
  },
  ...(couts ? [MONTANT] : []),
  {
    cle: "statut",
    titre: traduire("Statut"),
    cellule: (etat) => <PastilleBonCommande {...etat} />,
    // Sorts on the label that is shown, not on the internal status key.
    tri: ({ statut }) => STATUTS_BON_COMMANDE[statut].libelle,
    largeur: 13,
  },
];

const cle = ({ bon }: EtatBonCommande) => bon._id;

interface Proprietes {
  bons: readonly EtatBonCommande[];
  /** They are all of one supplier, whose name is known. */
  duFournisseur?: boolean;
  onOuvrir: (bonId: string) => void;
  vide: ReactNode;
}

export function TableauBons({ bons, duFournisseur = false, onOuvrir, vide }: Proprietes) {
  const couts = voitCouts(useRole());
  const colonnes = useMemo(() => {
    // Leaving the supplier out also changes the number's role on a card: it becomes the title,
    // where it is the subtitle when a supplier column stands beside it.
    const toutes = colonnesBons(!duFournisseur, couts);
    return duFournisseur ? sansTri(toutes) : toutes;
  }, [duFournisseur, couts]);
  return (
    <Tableau
      libelle={traduire("Bons de commande")}
      colonnes={colonnes}
      lignes={bons}
      cle={cle}
      onOuvrir={({ bon }) => onOuvrir(bon._id)}
      vide={vide}
    />
  );
}
