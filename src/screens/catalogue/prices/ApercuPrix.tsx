import { TrendingUp } from "lucide-react";
import { useDeferredValue, useMemo } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { appliquerChangementPrix, changementPrixValide } from "@/domain/catalogue/changementPrix";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import type { Formulaire } from "@/ui/forms/etatFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import type { SaisiePrix } from "./ChampsPrix";

interface Ligne {
  produit: Produit;
  /** What it will be sold for. */
  prix: number;
  ecarte: boolean;
}

const COLONNES: readonly Colonne<Ligne>[] = [
  {
    cle: "nom",
    titre: traduire("Article"),
    cellule: ({ produit, ecarte }) => (
      <span className={ecarte ? "text-encre-3" : undefined}>{produit.nom}</span>
    ),
  },
  {
    cle: "avant",
    titre: traduire("Prix actuel"),
    cellule: ({ produit, prix }) =>
      prix === produit.prix ? null : <Montant valeur={produit.prix} className="text-encre-3 line-through" />,
    droite: true,
    largeur: 8,
    carte: "sousTitre",
  },
  {
    cle: "apres",
    titre: traduire("Nouveau prix"),
    cellule: ({ prix, ecarte }) => (
      <Montant valeur={prix} className={ecarte ? "text-encre-3" : "font-semibold"} />
    ),
    droite: true,
    largeur: 8,
    carte: "valeur",
  },
];

const cleLigne = ({ produit }: Ligne) => produit._id;

interface ProprietesApercu {
  de: Formulaire<SaisiePrix>;
  produits: readonly Produit[];
  ecartes: ReadonlySet<string>;
  onEcarter: (ecartes: ReadonlySet<string>) => void;
}

export function ApercuPrix({ de, produits, ecartes, onEcarter }: ProprietesApercu) {
  const changement = useDeferredValue(useValeurs(de, (valeurs) => valeurs));
  const lignes = useMemo(() => {
    const valide = changementPrixValide(changement);
    return produits.map((produit): Ligne => {
      const ecarte = ecartes.has(produit._id);
      const prix = valide && !ecarte ? appliquerChangementPrix(produit.prix, changement) : produit.prix;
      return { produit, prix, ecarte };
    });
  }, [produits, ecartes, changement]);
  const coches = useMemo(
    () => new Set(produits.flatMap(({ _id }) => (ecartes.has(_id) ? [] : _id))),
    [produits, ecartes],
  );
  return (
    <div className="-mx-5 border-t border-trait sm:-mx-6">
      <Tableau
        libelle={traduire("Articles")}
        colonnes={COLONNES}
        lignes={lignes}
        cle={cleLigne}
        choix={{
          cles: coches,
          onChange: (cles) => onEcarter(new Set(produits.flatMap(({ _id }) => (cles.has(_id) ? [] : _id)))),
        }}
        vide={<EtatVide icone={TrendingUp} titre={traduire("Aucun article")} />}
      />
    </div>
  );
}
