/*
 * Previews a price change in a table, with the old and new price of each product and a tick to
 * include it. The change comes from the Formulaire, while the caller owns the set of products left
 * out and gets a new one through onEcarter. Nothing is saved here.
 */
import { TrendingUp } from "lucide-react";
import { useDeferredValue, useMemo } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import {
  appliquerChangementPrix,
  type ChangementPrix,
  changementPrixValide,
} from "@/domain/catalogue/changementPrix";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import type { Formulaire } from "@/ui/forms/formulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { classes } from "@/ui/theme/classes";
import type { SaisiePrix } from "./ChampsPrix";

const cleProduit = ({ _id }: Produit) => _id;

/** New prices are worked out for the rows in sight alone. */
function colonnesPrix(changement: ChangementPrix, ecartes: ReadonlySet<string>): readonly Colonne<Produit>[] {
  const valide = changementPrixValide(changement);
  // Both price columns use this, so the old price is struck through exactly when the new one
  // differs. While the change isn't valid, or for a product left out, it returns the current
  // price.
  const nouveau = ({ _id, prix }: Produit) =>
    valide && !ecartes.has(_id) ? appliquerChangementPrix(prix, changement) : prix;
  return [
    {
      cle: "nom",
      titre: traduire("Article"),
      cellule: ({ _id, nom }) => <span className={ecartes.has(_id) ? "text-encre-3" : undefined}>{nom}</span>,
    },
    {
      cle: "avant",
      titre: traduire("Prix actuel"),
      cellule: (produit) => (
        <Montant
          valeur={produit.prix}
          className={classes("text-encre-3", nouveau(produit) !== produit.prix && "line-through")}
        />
      ),
      droite: true,
      largeur: 8,
      carte: "sousTitre",
    },
    {
      cle: "apres",
      titre: traduire("Nouveau prix"),
      cellule: (produit) => (
        <Montant
          valeur={nouveau(produit)}
          className={ecartes.has(produit._id) ? "text-encre-3" : "font-semibold"}
        />
      ),
      droite: true,
      largeur: 8,
      carte: "valeur",
    },
  ];
}

/**
 * Turns ticked into left out and back. With products A, B and C and B left out, the ticks are A
 * and C; unticking C hands back A, and the result is B and C. Ids that aren't in produits never
 * enter the result.
 */
const sauf = (produits: readonly Produit[], cles: ReadonlySet<string>): ReadonlySet<string> =>
  new Set(produits.flatMap(({ _id }) => (cles.has(_id) ? [] : _id)));

interface Proprietes {
  de: Formulaire<SaisiePrix>;
  produits: readonly Produit[];
  ecartes: ReadonlySet<string>;
  onEcarter: (ecartes: ReadonlySet<string>) => void;
}

/** Every product with its price before and after; those that aren't ticked keep theirs. */
export function ApercuPrix({ de, produits, ecartes, onEcarter }: Proprietes) {
  // React may render the table a little later with the older values, which keeps typing in the
  // fields quick when the list is long.
  const changement = useDeferredValue(useValeurs(de, (valeurs) => valeurs));
  const colonnes = useMemo(() => colonnesPrix(changement, ecartes), [changement, ecartes]);
  const coches = useMemo(() => sauf(produits, ecartes), [produits, ecartes]);
  return (
    <div className="-mx-5 border-t border-trait sm:-mx-6">
      <Tableau
        libelle={traduire("Articles")}
        colonnes={colonnes}
        lignes={produits}
        cle={cleProduit}
        choix={{ cles: coches, onChange: (cles) => onEcarter(sauf(produits, cles)) }}
        vide={<EtatVide icone={TrendingUp} titre={traduire("Aucun article")} />}
      />
    </div>
  );
}
