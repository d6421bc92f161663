/*
 * Lets the user tick products of one category and move them to another, one write per product. The
 * products come from the shared lists, while the ticks live outside the form as ids and are
 * matched against those lists on each render. The form itself holds just the destination, yet its
 * check also covers the ticks. On submit, a series is built, put in state so its progress can
 * replace the fields, then run to its end and read for refusals. Closing the window or a run
 * without refusal empties the ticks.
 */
import { FolderInput, PackageOpen } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { useStore } from "zustand";
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { cheminCategorie } from "@/domain/catalogue/categories";
import { rechercheMedicament } from "@/domain/catalogue/medicaments";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { useEtatGarde } from "@/ui/forms/useEtatGarde";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { changerProduitGestion } from "@/writers/catalogue/gestionCatalogue";
import { creerSerie, type Serie } from "@/writers/serie";
import { SuiviSerie } from "../articles/SuiviSerie";
import { OptionsCategories } from "./OptionsCategories";

const COLONNES: readonly Colonne<Produit>[] = [
  { cle: "nom", titre: traduire("Article"), cellule: ({ nom }) => nom },
  { cle: "marque", titre: traduire("Marque"), cellule: ({ marque }) => marque, carte: "sousTitre" },
];
/**
 * Keeps the name column alone, so the name has to stay first in `COLONNES`.
 */
const SANS_MARQUE = COLONNES.slice(0, 1);
const cleProduit = ({ _id }: Produit) => _id;

/**
 * Hands the series back before it is run: the caller starts it with `mener`, which leaves time to
 * put it on screen. The change sent for a product holds its category and no other field.
 */
const ranger = (produits: readonly Produit[], categorieId: string, parId: IdPersonne): Serie<Produit> =>
  creerSerie(produits, (produit) => changerProduitGestion(produit, { categorieId }, parId));

interface Saisie {
  /**
   * An empty string means no category is chosen yet, which the check refuses.
   */
  versId: string;
  /** Only for what is wrong with the ticked products. */
  produits?: undefined;
}

interface Proprietes {
  depuis: Categorie;
  onFermer: () => void;
}

/** Moves ticked products of a category into another one. */
export function FenetreRangerProduits({ depuis, onFermer }: Proprietes) {
  const { categories, produits } = useListes();
  // The key carries the category's id, so ticks belong to one category. They are ids and not
  // products, because the product objects are replaced when the lists change.
  const [tenus, cocher] = useEtatGarde<readonly string[]>(`ranger ${depuis._id}`, () => []);
  const coches = useMemo(() => new Set(tenus), [tenus]);
  const [serie, setSerie] = useState<Serie<Produit>>();
  // Products filed directly here; those of its sub-categories have another `categorieId`. A
  // category with no entry in the index counts as empty.
  const siens = indexer(produits, "categorieId").get(depuis._id) ?? [];
  // A variant follows its model and can't be ticked by itself. With 10 products of which 3 are
  // variants, the table gets 7 rows and the note below it says 3.
  const rangeables = useMemo(() => siens.filter(({ variante }) => !variante), [siens]);
  // Ticks are filtered through the present list, so an id whose product has left the category
  // counts for nothing. After a partial failure, a new try therefore leaves out the products the
  // lists already show elsewhere.
  const choisis = rangeables.filter(({ _id }) => coches.has(_id));

  const formulaire = useFormulaire<Saisie>({
    bref: true,
    // Proposes the first sub-category found, since sorting a parent's products into its children
    // needs no further choice then. Without children the field starts empty.
    depart: () => ({ versId: categories.find(({ parentId }) => parentId === depuis._id)?._id ?? "" }),
    // A falsy value means the field is fine. `produits` is no input of the form: it is declared in
    // `Saisie` just so that this message has a key to sit under.
    verifier: ({ versId }) => ({
      versId: !versId && traduire("Choisissez une catégorie."),
      produits: !choisis.length && traduire("Cochez au moins un produit."),
    }),
    enregistrer: async ({ versId }) => {
      const enCours = ranger(choisis, versId, auteurCourant());
      // Has to come before `mener`: set afterwards, the progress view and the stop on closing
      // would have no series to work with during the run.
      setSerie(enCours);
      await enCours.mener();
      // Read from the series' own store once the run has ended, as the values of this render date
      // from before it.
      const { faits, refuses } = enCours.etat.getState();
      const [refuse] = refuses;
      // One refusal is enough to fail the submit, with the first reason as its message. The ticks
      // and the window stay, and nothing here moves back the products already done.
      if (refuse) throw new Error(refuse.motif);
      cocher([]);
      notifier(traduirePluriel(faits, "{n} produit rangé", "{n} produits rangés"), {
        detail: cheminCategorie(categories, versId),
      });
    },
  });
  const occupe = useStore(formulaire.etat, (etat) => etat.occupe);
  // Ticks are emptied on leaving, so that the window doesn't reopen with an old selection.
  const fermer = () => {
    cocher([]);
    onFermer();
  };
  // While the form is busy, asking to close stops the series and leaves the window open. The
  // progress view needs both `occupe` and `serie`: the form is busy before the first series
  // exists, and an ended series stays in state afterwards.
  return (
    <Fenetre
      taille="xl"
      stable
      icone={FolderInput}
      titre={traduire("Ranger les produits de {nom}", { nom: cheminCategorie(categories, depuis._id) })}
      description={traduire(
        "Cochez les produits, choisissez où les ranger : la caisse, le stock et les rapports suivent aussitôt.",
      )}
      onFermer={occupe ? () => serie?.arreter() : fermer}
      retenue={occupe}
      pied={
        <PiedFormulaire de={formulaire} onAnnuler={fermer} retour={traduire("Fermer")}>
          {choisis.length
            ? traduirePluriel(choisis.length, "Ranger {n} produit", "Ranger {n} produits")
            : traduire("Ranger les produits cochés")}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire}>
        {occupe && serie ? (
          <SuiviSerie serie={serie} nom={({ nom }) => nom} />
        ) : (
          <>
            <ChampDe de={formulaire} nom="versId" libelle={traduire("Ranger dans")}>
              {(champ) => (
                <SaisieListe {...champ}>
                  {!champ.valeur && <option value="">{traduire("Choisir…")}</option>}
                  <OptionsCategories sauf={depuis._id} />
                </SaisieListe>
              )}
            </ChampDe>
            <ProduitsACocher produits={rangeables} coches={coches} onCocher={(choix) => cocher([...choix])} />
            <NoteVariantes n={siens.length - rangeables.length} />
          </>
        )}
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesProduits {
  produits: readonly Produit[];
  coches: ReadonlySet<string>;
  /**
   * Receives the whole new set, not the difference: the parent replaces its ticks with it.
   */
  onCocher: (coches: ReadonlySet<string>) => void;
}

/** What a search hides stays ticked. */
function ProduitsACocher({ produits, coches, onCocher }: ProprietesProduits) {
  const [recherche, setRecherche] = useState("");
  // The field shows each keystroke at once, while the filter follows with the deferred text, so a
  // long list doesn't slow down typing.
  const appliquee = useDeferredValue(recherche);
  const trouves = useMemo(() => produits.filter(rechercheMedicament(appliquee)), [produits, appliquee]);
  // The brand column and the empty message look at `produits`, not at `trouves`. Columns thus
  // don't come and go during a search, and a search without result reads differently from a
  // category without products.
  return (
    <div>
      <ChampRecherche
        valeur={recherche}
        onChange={setRecherche}
        placeholder={traduire("Nom ou marque")}
        className="mb-3"
      />
      <div className="-mx-5 border-t border-trait sm:-mx-6">
        <Tableau
          libelle={traduire("Produits")}
          colonnes={produits.some(({ marque }) => marque) ? COLONNES : SANS_MARQUE}
          lignes={trouves}
          cle={cleProduit}
          choix={{ cles: coches, onChange: onCocher }}
          vide={
            <EtatVide
              icone={PackageOpen}
              titre={
                produits.length
                  ? traduire("Aucun article trouvé")
                  : traduire("Aucun produit directement dans cette catégorie.")
              }
            />
          }
        />
      </div>
    </div>
  );
}

/**
 * The comparison matters: `n &&` would print a 0 on screen when there are no variants.
 */
const NoteVariantes = ({ n }: { n: number }) =>
  n > 0 && (
    <p className="text-xs text-encre-3">
      {traduirePluriel(
        n,
        "{n} variante de modèle (tailles et couleurs) se range avec son modèle.",
        "{n} variantes de modèles (tailles et couleurs) se rangent avec leur modèle.",
      )}
    </p>
  );
