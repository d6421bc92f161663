import { BookOpen, SearchX } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { arbreCategories, cheminCategorie } from "@/domain/catalogue/categories";
import {
  type FiltreMenu,
  filtrerMenu,
  type LigneMenu,
  lignesMenu,
  marquesProduits,
} from "@/domain/catalogue/lignesMenu";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { ListeDeroulante } from "@/ui/forms/Champ";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { Tableau } from "@/ui/table/Tableau";
import { colonnesMenu } from "./colonnesMenu";

const cleLigne = ({ cle }: LigneMenu) => cle;
const rayonLigne = ({ rayon }: LigneMenu) => rayon;

/** All that the establishment sells, by category. */
export function OngletMenu() {
  const { categories, produits, modeles } = useListes("categories", "produits", "modeles");
  const { modules } = useReglagesCourants();
  const [filtre, setFiltre] = useState<FiltreMenu>({ categorieId: "", marque: "", recherche: "" });
  // Keys show at once, however long the list takes to follow.
  const applique = useDeferredValue(filtre);
  const lignes = useMemo(
    () => filtrerMenu(lignesMenu(categories, produits, modeles), categories, applique),
    [categories, produits, modeles, applique],
  );
  const colonnes = useMemo(() => colonnesMenu(modules), [modules]);

  return (
    <CadreCarte className="overflow-clip">
      <BarreFiltres filtre={filtre} onChange={setFiltre} />
      <Tableau
        libelle={traduire("Articles")}
        colonnes={colonnes}
        lignes={lignes}
        cle={cleLigne}
        groupe={rayonLigne}
        vide={
          categories.length ? (
            <EtatVide
              icone={SearchX}
              titre={traduire("Aucun article trouvé")}
              description={traduire("Modifiez la recherche ou la catégorie.")}
            />
          ) : (
            <EtatVide
              icone={BookOpen}
              titre={traduire("Commencez par créer une catégorie")}
              description={traduire(
                "Les articles du menu sont rangés par catégorie, par exemple « Bières », « Cocktails » ou « Grillades ».",
              )}
            />
          )
        }
      />
    </CadreCarte>
  );
}

interface ProprietesFiltres {
  filtre: FiltreMenu;
  onChange: (filtre: FiltreMenu) => void;
}

function BarreFiltres({ filtre, onChange }: ProprietesFiltres) {
  const { categories, produits } = useListes("categories", "produits");
  const marques = marquesProduits(produits);
  return (
    <div className="flex flex-wrap gap-2 border-b border-trait p-3">
      <ChampRecherche
        valeur={filtre.recherche}
        onChange={(recherche) => onChange({ ...filtre, recherche })}
        placeholder={traduire("Rechercher un article")}
        className="grow basis-56"
      />
      <ListeDeroulante
        aria-label={traduire("Catégorie")}
        value={filtre.categorieId}
        onChange={({ target }) => onChange({ ...filtre, categorieId: target.value })}
        className="grow basis-40 sm:max-w-64"
      >
        <option value="">{traduire("Toutes les catégories")}</option>
        {arbreCategories(categories).map(({ categorie: { _id } }) => (
          <option key={_id} value={_id}>
            {cheminCategorie(categories, _id)}
          </option>
        ))}
      </ListeDeroulante>
      {marques.length > 0 && (
        <ListeDeroulante
          aria-label={traduire("Marque")}
          value={filtre.marque}
          onChange={({ target }) => onChange({ ...filtre, marque: target.value })}
          className="grow basis-40 sm:max-w-56"
        >
          <option value="">{traduire("Toutes les marques")}</option>
          {marques.map((marque) => (
            <option key={marque}>{marque}</option>
          ))}
        </ListeDeroulante>
      )}
    </div>
  );
}
