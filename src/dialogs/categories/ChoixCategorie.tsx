/*
 * Lets a form choose the category of an article in two lists, main category then sub-category, and
 * make a missing one without leaving the form. The form holds a single `categorieId`, from which
 * both lists are worked out. While a category is being made, that value is empty and a name field
 * takes the place of one list; creating or cancelling puts a value back. Categories just made are
 * kept here until the store has them, so that they can be chosen at once.
 */
import { Check, Tags, X } from "lucide-react";
import { type KeyboardEvent, useState } from "react";
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { cleNom } from "@/core/settings/textes";
import { arbreCategories, categoriePrincipale, cheminCategorie } from "@/domain/catalogue/categories";
import { exemple, motsDuMetier } from "@/domain/settings/motsMetier";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixStation } from "@/ui/forms/ChoixStation";
import type { Formulaire } from "@/ui/forms/formulaire";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { vaEnregistrer } from "@/ui/forms/vaEnregistrer";
import { FichesEcrites } from "@/writers/catalogue/fichesEcrites";
import { enregistrerCategorieGestion } from "@/writers/catalogue/gestionCatalogue";
import { FenetreCategories } from "./GestionCategories";

/**
 * Value of the list entry that starts a creation. The lists compare it with what was picked before
 * taking that for an id, so no category may have this id.
 */
const NOUVELLE = "+";

/**
 * As much of a new category as the lists and `station` need before the store holds it.
 */
type CategorieCreee = Pick<Categorie, "_id" | "nom" | "station" | "parentId">;

/**
 * Held by `ChoixLibre` and not by the name field, because the choice of a station, shown elsewhere
 * in the form, changes it too.
 */
interface Creation {
  /**
   * As typed, spaces included; it is trimmed only for use.
   */
  nom: string;
  station: string;
  /** Of a new sub-category. */
  parentId?: string;
  /** What was chosen before: nothing is while the new one has no name, so that no article is filed there by mistake. */
  avant: string;
}

/** The categories, with those made here that the store doesn't hold yet. */
function useCategoriesConnues(creees: readonly CategorieCreee[]): readonly Categorie[] {
  const { categories } = useListes();
  // Once the store has the same id, its own record takes over, so a category never shows twice.
  // With nothing left to wait for, the array of the store is returned as it is.
  const attendues = creees.filter(({ _id }) => !categories.some((connue) => connue._id === _id));
  return attendues.length ? [...categories, ...(attendues as Categorie[])] : categories;
}

/** `categorieId`: a main category or one of its own; empty for none. */
type Proprietes = { de: Formulaire<{ categorieId: string }> };

/** Where an article is filed. A size or a colour stands with its model, and is moved from there. */
export function ChoixCategorie({ de, variante }: Proprietes & Pick<Partial<Produit>, "variante">) {
  const { modeles, categories } = useListes();
  const modele = indexerParId(modeles).get(variante?.modeleId ?? "");
  // An article without a variant, or whose model isn't found, is filed freely.
  if (!modele) return <ChoixLibre de={de} />;
  return (
    <Champ
      libelle={traduire("Catégorie")}
      aide={traduire("Elle se change sur la fiche du modèle « {modele} ».", { modele: modele.nom })}
    >
      <SaisieTexte valeur={cheminCategorie(categories, modele.categorieId)} onChange={() => {}} disabled />
    </Champ>
  );
}

/** A main category, then one of its own if wanted. Either can be made on the spot. */
function ChoixLibre({ de }: Proprietes) {
  const valeur = useValeurs(de, ({ categorieId }) => categorieId);
  const onChange = (categorieId: string) => de.changer({ categorieId });
  // Only grows: those that the store has received are left out by `useCategoriesConnues`.
  const [creees, setCreees] = useState<readonly CategorieCreee[]>([]);
  const [creation, setCreation] = useState<Creation>();
  const [gestion, setGestion] = useState(false);
  const categories = useCategoriesConnues(creees);
  const { modules } = useReglagesCourants();
  // While a sub-category is being made the form's value is empty, so the main category comes from
  // the creation; without this, the first list would lose its choice.
  const principale = creation?.parentId ?? categoriePrincipale(categories, valeur);
  const filles = categories.filter(({ parentId }) => parentId === principale);
  // A sub-category starts with the station of its main category; "bar" stands in when that one has
  // none or isn't found.
  const station = (id: string) => categories.find(({ _id }) => _id === id)?.station || "bar";
  // Any choice ends a creation under way, so the name field gives its place back to the list.
  const choisir = (categorieId: string) => {
    setCreation(undefined);
    onChange(categorieId);
  };
  // Starts a creation. If one is already under way, its `avant` is carried over, because the
  // form's value is empty by then. For example, with A chosen, asking for a new sub-category and
  // then for a new main one still goes back to A on cancel.
  const creer = (nouvelle: Pick<Creation, "station" | "parentId">) => {
    setCreation({ ...nouvelle, nom: "", avant: creation?.avant ?? valeur });
    onChange("");
  };

  // One field for both cases: it is shown in place of the first list without a `parentId`, and of
  // the second with one.
  const saisie = creation && (
    <SaisieCategorie
      creation={creation}
      categories={categories}
      onChange={setCreation}
      onAnnuler={() => choisir(creation.avant)}
      onEnregistrer={de.valider}
      onCreee={(categorie) => {
        // Added along with the choice, so that the lists have an entry for the new id even if the
        // store doesn't hold it yet.
        setCreees([...creees, categorie]);
        choisir(categorie._id);
      }}
    />
  );
  // In the second list the empty entry stands for the main category itself: picking it files the
  // article under `principale`. That list is disabled while the form has no value, since there is
  // nothing to file under. "Choisir…" is offered only while `principale` matches no known
  // category.
  return (
    <div className="flex flex-col gap-3">
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampDe
          de={de}
          nom="categorieId"
          libelle={traduire("Catégorie")}
          groupe={!!creation && !creation.parentId}
        >
          {() =>
            saisie && !creation.parentId ? (
              saisie
            ) : (
              <ListeDeroulante
                value={principale}
                onChange={({ target }) =>
                  target.value === NOUVELLE ? creer({ station: "bar" }) : choisir(target.value)
                }
              >
                {!categories.some(({ _id }) => _id === principale) && (
                  <option value={principale}>{traduire("Choisir…")}</option>
                )}
                {arbreCategories(categories).map(
                  ({ categorie: { _id, nom }, niveau }) =>
                    niveau === 0 && (
                      <option key={_id} value={_id}>
                        {nom}
                      </option>
                    ),
                )}
                <option value={NOUVELLE}>{traduire("+ Nouvelle catégorie…")}</option>
              </ListeDeroulante>
            )
          }
        </ChampDe>
        <Champ
          libelle={traduire("Sous-catégorie")}
          aide={
            creation?.parentId
              ? traduire("Dans {categorie}.", { categorie: cheminCategorie(categories, principale) })
              : traduire("Facultative.")
          }
          groupe={!!creation?.parentId}
        >
          {saisie && creation.parentId ? (
            saisie
          ) : (
            <ListeDeroulante
              value={valeur === principale ? "" : valeur}
              disabled={!valeur}
              onChange={({ target }) =>
                target.value === NOUVELLE
                  ? creer({ station: station(principale), parentId: principale })
                  : choisir(target.value || principale)
              }
            >
              <option value="">
                {filles.length ? traduire("Aucune") : traduire("Aucune pour l’instant")}
              </option>
              {filles.map(({ _id, nom }) => (
                <option key={_id} value={_id}>
                  {nom}
                </option>
              ))}
              <option value={NOUVELLE}>{traduire("+ Nouvelle sous-catégorie…")}</option>
            </ListeDeroulante>
          )}
        </Champ>
      </div>
      {creation && !creation.parentId && modules.includes("restauration") && (
        <Champ libelle={traduire("Préparée")} groupe>
          <ChoixStation
            valeur={creation.station}
            onChange={(station) => setCreation({ ...creation, station })}
          />
        </Champ>
      )}
      <div className="flex flex-wrap items-center justify-between gap-x-4">
        <p className="text-xs text-encre-3">
          {!creation &&
            valeur !== principale &&
            traduire("Rangé dans {chemin}", { chemin: cheminCategorie(categories, valeur) })}
        </p>
        <Bouton variante="fantome" icone={Tags} onClick={() => setGestion(true)}>
          {traduire("Gérer les catégories")}
        </Bouton>
      </div>
      {gestion && <FenetreCategories onFermer={() => setGestion(false)} />}
    </div>
  );
}

interface ProprietesSaisie {
  creation: Creation;
  categories: readonly Categorie[];
  onChange: (creation: Creation) => void;
  onAnnuler: () => void;
  /** Saves the form around: it waits for the category. */
  onEnregistrer: () => Promise<void>;
  /**
   * Also called with a category that existed already, when the name typed is its own.
   */
  onCreee: (categorie: CategorieCreee) => void;
}

function SaisieCategorie({
  creation,
  categories,
  onChange,
  onAnnuler,
  onEnregistrer,
  onCreee,
}: ProprietesSaisie) {
  const { occupe, erreur, confirmer } = useConfirmation();
  const { secteur } = useReglagesCourants();
  // Made once and kept between renders, so that a second try after a failure goes through the same
  // object as the first.
  const [ecrites] = useState(() => new FichesEcrites());
  const { parentId, station } = creation;
  const nom = creation.nom.trim();

  // Chooses the category of that name if there is one, or writes a new one. `onCreee` comes after
  // the write: if that fails, the field stays open with its name.
  const creer = async () => {
    // Names are compared only under the same parent, so two main categories can each have a
    // "Divers". An empty `parentId` counts as none, or main categories stored that way would be
    // missed.
    const soeurs = categories.filter((categorie) => (categorie.parentId || undefined) === parentId);
    const connue = soeurs.find((categorie) => cleNom(categorie.nom) === cleNom(nom));
    if (connue) return onCreee(connue);
    const fiche = { nom, station, parentId };
    onCreee(await ecrites.ecrire("categories", fiche, enregistrerCategorieGestion));
  };
  const toucher = (evenement: KeyboardEvent) => {
    // Enter without a name creates nothing, but the key is still stopped below, so it doesn't
    // submit the form with an empty category.
    if (evenement.key === "Enter" && nom) void confirmer(creer);
    else if (evenement.key === "Escape") onAnnuler();
    if (evenement.key !== "Enter" && evenement.key !== "Escape") return;
    // Neither the form nor the window around takes the key.
    evenement.preventDefault();
    evenement.stopPropagation();
  };
  // Leaving the field in order to save creates the category first, then saves the form. The order
  // matters: `creer` puts the new id in the form through `onCreee`, and if it fails,
  // `onEnregistrer` isn't called, so the article isn't saved without its category.
  return (
    <>
      <span className="flex gap-1">
        <SaisieTexte
          valeur={creation.nom}
          onChange={(saisi) => onChange({ ...creation, nom: saisi })}
          onKeyDown={toucher}
          onBlur={(evenement) =>
            nom && vaEnregistrer(evenement) && void confirmer(() => creer().then(onEnregistrer))
          }
          maxLength={40}
          autoFocus
          aria-label={parentId ? traduire("Nom de la sous-catégorie") : traduire("Nom de la catégorie")}
          placeholder={
            parentId ? traduire("Ex. : Robes, Jus, Ciment") : exemple(motsDuMetier(secteur).categories)
          }
          className="min-w-0 flex-1"
        />
        <BoutonIcone
          icone={Check}
          variante="secondaire"
          libelle={traduire("Créer")}
          disabled={!nom || occupe}
          onClick={() => void confirmer(creer)}
        />
        <BoutonIcone icone={X} libelle={traduire("Annuler")} onClick={onAnnuler} />
      </span>
      <Refus className="mt-1.5">{erreur}</Refus>
    </>
  );
}
