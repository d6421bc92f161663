/*
 * Shows the tree of categories with what each one holds, and is the starting point for adding,
 * editing and ordering them. It can be used in place or wrapped in a side panel. The list doesn't
 * open any window itself: it passes a category, or the beginnings of a new one, up to a single
 * state that opens the edit form. Contents are computed for the whole tree at once and looked up
 * by id for each row, while the arrows write a new order directly.
 */
import { ArrowDown, ArrowUp, CornerDownRight, Plus, Tags } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Categorie } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { signalerEchec } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { compterArticles } from "@/core/settings/nombres";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { arbreCategories } from "@/domain/catalogue/categories";
import { motsDuMetier } from "@/domain/settings/motsMetier";
import { type ContenuCategorie, contenuCategories } from "@/domain/stock/contenuCategories";
import { stockCourant } from "@/domain/stock/niveaux";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { classes } from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";
import { deplacerGestion } from "@/writers/catalogue/gestionCatalogue";
import { type CategorieSaisie, FenetreSaisieCategorie } from "./FenetreSaisieCategorie";
import { StationsPreparation } from "./StationsPreparation";

/** The categories in a side panel, over the screen that needed one. */
export function FenetreCategories({ onFermer }: { onFermer: () => void }) {
  const { modules } = useReglagesCourants();
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={Tags}
      titre={traduire("Catégories et sous-catégories")}
      description={
        modules.includes("restauration")
          ? traduire(
              "Chaque produit est rangé à un seul endroit ; la caisse, le stock et les rapports suivent ce classement. Le poste indique où les articles sont préparés.",
            )
          : traduire(
              "Chaque produit est rangé à un seul endroit ; la caisse, le stock et les rapports suivent ce classement.",
            )
      }
      onFermer={onFermer}
    >
      <GestionCategories />
    </Fenetre>
  );
}

/** Makes, arranges, merges and removes the categories, and the stations that prepare them. */
export function GestionCategories() {
  const { modules } = useReglagesCourants();
  // Undefined keeps the form closed. A value without `_id` opens it for a new category, and a
  // record from the list opens it for editing.
  const [ouverte, setOuverte] = useState<CategorieSaisie>();
  // A category made with the top button starts on the bar station, whereas one added from a row
  // takes the station of its parent.
  return (
    <div className="flex flex-col gap-5">
      <div className="flex flex-col gap-3">
        <Bouton icone={Plus} onClick={() => setOuverte({ nom: "", station: "bar" })}>
          {traduire("Nouvelle catégorie")}
        </Bouton>
        <ListeCategories onOuvrir={setOuverte} />
      </div>
      {modules.includes("restauration") && <StationsPreparation />}
      {ouverte && <FenetreSaisieCategorie categorie={ouverte} onFermer={() => setOuverte(undefined)} />}
    </div>
  );
}

function ListeCategories({ onOuvrir }: { onOuvrir: (categorie: CategorieSaisie) => void }) {
  const { categories, produits } = useListes();
  // Subscribes to the local data through `stockCourant`, so the stock values in the rows follow
  // its changes.
  const stock = useStore(donneesLocales, stockCourant);
  // The first two example names of the trade, used in the message shown when there is no category.
  const [une, autre] = motsDuMetier(useReglagesCourants().secteur).categories;
  const contenus = contenuCategories(categories, produits, stock);
  const arbre = arbreCategories(categories);
  // `pas` is -1 to go up and 1 to go down. Failures are caught here, which is why the click
  // handlers can drop the promise.
  const deplacer = (id: string, pas: -1 | 1) =>
    deplacerGestion("categorie", id, pas, auteurCourant()).catch(signalerEchec);
  if (!arbre.length)
    return (
      <EtatVide
        icone={Tags}
        titre={traduire("Aucune catégorie")}
        description={traduire("Créez une première catégorie, par exemple « {une} » ou « {autre} ».", {
          une,
          autre,
        })}
      />
    );
  return (
    <ul className="carte divide-y divide-trait">
      {arbre.map(({ categorie, niveau }) => {
        // A row moves among its sisters, not among its neighbours on screen. Level 0 skips the
        // parent test, as main categories may hold either no parent or an empty string, which
        // would not compare equal. With A, A1, A2, B in the tree, the sisters of A1 are A1 and A2,
        // and those of B are A and B.
        const soeurs = arbre.filter(
          (autre) => autre.niveau === niveau && (!niveau || autre.categorie.parentId === categorie.parentId),
        );
        // Not `disabled`: a button pressed up to the end would lose the focus.
        const premiere = soeurs[0]?.categorie === categorie;
        // The comparison is by identity, which works because `soeurs` holds the very objects of
        // `arbre`. A category without sisters is both first and last, so neither arrow moves it.
        const derniere = soeurs.at(-1)?.categorie === categorie;
        const { _id, nom, station } = categorie;
        // `aria-disabled` doesn't stop a click, so the handlers test `premiere` and `derniere`
        // again before they move anything. The button that adds a sub-category is shown on level 0
        // alone.
        return (
          <li key={_id} className={classes("flex items-center gap-1 py-1 pr-2", niveau ? "pl-7" : "pl-2")}>
            <button
              type="button"
              onClick={() => onOuvrir(categorie)}
              className="flex min-h-12 min-w-0 flex-1 items-center gap-2 rounded-lg px-2 py-1 text-left hover:bg-surface-2"
            >
              {niveau === 1 && <CornerDownRight className="size-4 shrink-0 text-encre-3" />}
              <span className="sr-only">{traduire("Modifier")}</span>
              <DetailCategorie categorie={categorie} contenu={contenus.get(_id)} />
            </button>
            {niveau === 0 && (
              <BoutonIcone
                icone={Plus}
                libelle={traduire("Ajouter une sous-catégorie à {nom}", { nom })}
                onClick={() => onOuvrir({ nom: "", station, parentId: _id })}
              />
            )}
            <BoutonIcone
              icone={ArrowUp}
              libelle={traduire("Monter {nom}", { nom })}
              aria-disabled={premiere}
              onClick={() => premiere || void deplacer(_id, -1)}
            />
            <BoutonIcone
              icone={ArrowDown}
              libelle={traduire("Descendre {nom}", { nom })}
              aria-disabled={derniere}
              onClick={() => derniere || void deplacer(_id, 1)}
            />
          </li>
        );
      })}
    </ul>
  );
}

/**
 * `directs` counts what is filed in the category itself and `dessous` what lies in its
 * sub-categories. With 0 and 4 the text speaks of the sub-categories alone; with 3 and 2 it gives
 * 5 articles, of which 2 below; with 3 and 0 it is the plain count.
 */
function compterContenu({ directs, dessous }: ContenuCategorie): string {
  if (dessous && !directs)
    return traduirePluriel(
      dessous,
      "{n} article dans ses sous-catégories",
      "{n} articles dans ses sous-catégories",
    );
  // Both counts are at least 1 here, so the total is 2 or more and no singular is needed.
  if (dessous)
    return traduire("{n} articles, dont {sous} dans ses sous-catégories", {
      n: directs + dessous,
      sous: dessous,
    });
  return compterArticles(directs);
}

function DetailCategorie({ categorie, contenu }: { categorie: Categorie; contenu?: ContenuCategorie }) {
  const { modules } = useReglagesCourants();
  const role = useRole();
  // A category without computed contents falls back to zeros, which hides both the sub-category
  // count and the stock value.
  const { sousCategories = 0, valeur = 0 } = contenu ?? {};
  // Parts that don't apply are passed to `joindre` as false or undefined. The stock value needs to
  // be above zero and the role to be one that sees costs; for others the row looks the same minus
  // that part.
  return (
    <span className="min-w-0">
      <span className="block font-medium wrap-anywhere">{categorie.nom}</span>
      <span className="flex flex-wrap gap-x-1.5 text-xs leading-4.5 text-encre-3">
        {modules.includes("restauration") && <NomStation id={categorie.station} />}
        <span>
          {joindre(
            contenu && compterContenu(contenu),
            sousCategories > 0 &&
              traduirePluriel(sousCategories, "{n} sous-catégorie", "{n} sous-catégories"),
            valeur > 0 &&
              voitCouts(role) &&
              traduire("stock {valeur}", { valeur: montantDansPhrase(valeur) }),
          )}
        </span>
      </span>
    </span>
  );
}
