/*
 * Edits or creates one category in a form: its name, its place under a parent and, for
 * restaurants, the station that prepares it. The presence of an id decides between the two cases
 * and sets the titles, the button and the success message. An existing category also gets two
 * actions that reach beyond it, moving its products and removing it, each in a window of its own.
 * Saving closes the form after the write succeeds, and a removal closes it as well.
 */
import { FolderInput, Tag, Trash2 } from "lucide-react";
import { useState } from "react";
import type { Categorie } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { parentsPossibles } from "@/domain/catalogue/categories";
import { exemple, motsDuMetier } from "@/domain/settings/motsMetier";
import { Bouton } from "@/ui/blocks/Bouton";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixStation } from "@/ui/forms/ChoixStation";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import { enregistrerCategorieGestion } from "@/writers/catalogue/gestionCatalogue";
import { FenetreRangerProduits } from "./FenetreRangerProduits";
import { FenetreRetirerCategorie } from "./FenetreRetirerCategorie";

/** Without an id it is a new one. */
export type CategorieSaisie = Pick<Categorie, "nom" | "station" | "parentId"> & { _id?: string };

/**
 * A main category may have no `parentId`; it becomes the empty string, which is the value of the «
 * Catégorie principale » option. The id is left out, as it is not something the user enters.
 */
const saisieDe = ({ nom, station, parentId = "" }: CategorieSaisie) => ({ nom, station, parentId });

interface Proprietes {
  categorie: CategorieSaisie;
  onFermer: () => void;
}

export function FenetreSaisieCategorie({ categorie, onFermer }: Proprietes) {
  const { _id } = categorie;
  const { categories } = useListes();
  const { modules, secteur } = useReglagesCourants();
  const formulaire = useFormulaire({
    depart: () => saisieDe(categorie),
    // Spaces alone are refused: the name is tested trimmed, as it is saved.
    verifier: ({ nom }) => ({ nom: !nom.trim() && traduire("Indiquez un nom.") }),
    enregistrer: async (saisie, cle, avant) => {
      // Shapes both the entry and the earlier values, so the writer gets two records built alike,
      // with trimmed names. For a new category `_id` is undefined.
      const decrire = ({ nom, station, parentId }: typeof saisie) => ({
        _id,
        nom: nom.trim(),
        station,
        parentId,
      });
      // The message below uses the name and parent that the write returns rather than those typed.
      const { nom, parentId } = await fichesSaisies(cle).ecrire(
        "categories",
        decrire(saisie),
        enregistrerCategorieGestion,
        { avant: decrire(avant) },
      );
      notifier(titreSucces(_id, parentId), { detail: nom });
      // Reached after a successful write; a rejection leaves the window open with the entry in it.
      onFermer();
    },
  });
  // Follows the field and not the opening value: choosing a parent turns « Nouvelle catégorie »
  // into « Nouvelle sous-catégorie » at once, along with the button, the label and the example.
  const sousCategorie = useValeurs(formulaire, ({ parentId }) => !!parentId);
  // For a new category the id is undefined, so there is none to leave out. With no possible parent
  // the field is not shown, and `parentId` keeps its opening value.
  const parents = parentsPossibles(categories, _id);
  // An existing category is titled with its saved name, which doesn't move while the user types.
  // Without the restaurant module the station field is hidden, but the station the form opened
  // with is still saved.
  return (
    <FenetreFormulaire
      de={formulaire}
      icone={Tag}
      titre={
        _id
          ? categorie.nom
          : sousCategorie
            ? traduire("Nouvelle sous-catégorie")
            : traduire("Nouvelle catégorie")
      }
      onFermer={onFermer}
      action={
        _id
          ? traduire("Enregistrer")
          : sousCategorie
            ? traduire("Ajouter la sous-catégorie")
            : traduire("Ajouter la catégorie")
      }
    >
      <ChampDe
        de={formulaire}
        nom="nom"
        libelle={sousCategorie ? traduire("Nom de la sous-catégorie") : traduire("Nom de la catégorie")}
      >
        {(champ) => (
          <SaisieTexte
            {...champ}
            maxLength={40}
            autoFocus
            placeholder={
              sousCategorie ? traduire("Ex. : Robes, Jus, Ciment") : exemple(motsDuMetier(secteur).categories)
            }
          />
        )}
      </ChampDe>
      {parents.length > 0 && (
        <ChampDe de={formulaire} nom="parentId" libelle={traduire("Place")}>
          {(champ) => (
            <SaisieListe {...champ}>
              <option value="">{traduire("Catégorie principale")}</option>
              {parents.map((parent) => (
                <option key={parent._id} value={parent._id}>
                  {traduire("Sous-catégorie de {nom}", { nom: parent.nom })}
                </option>
              ))}
            </SaisieListe>
          )}
        </ChampDe>
      )}
      {modules.includes("restauration") && (
        <ChampDe de={formulaire} nom="station" libelle={traduire("Préparée")} groupe>
          {(champ) => <ChoixStation {...champ} />}
        </ChampDe>
      )}
      {_id && <ActionsCategorie id={_id} onRetiree={onFermer} />}
    </FenetreFormulaire>
  );
}

const titreSucces = (id: string | undefined, parentId: string): string => {
  // The id is tested before the parent: an existing category placed under another one reads «
  // Catégorie modifiée », not « Sous-catégorie ajoutée ».
  if (id) return traduire("Catégorie modifiée");
  return parentId ? traduire("Sous-catégorie ajoutée") : traduire("Catégorie ajoutée");
};

/** What concerns more than the category itself. */
function ActionsCategorie({ id, onRetiree }: { id: string; onRetiree: () => void }) {
  const { categories, produits } = useListes();
  // One state for both windows, so at most one of them is open.
  const [ouverte, setOuverte] = useState<"ranger" | "retirer">();
  const fermer = () => setOuverte(undefined);
  // The form holds a few fields of the category, while the windows need the full record, so it is
  // looked up again by id.
  const categorie = categories.find(({ _id }) => _id === id);
  // Once the category has left the lists, the buttons and any window opened from them disappear.
  if (!categorie) return null;
  const { nom } = categorie;
  return (
    <div className="flex flex-wrap gap-2 border-t border-trait pt-5 *:grow">
      <Bouton
        icone={FolderInput}
        aria-label={traduire("Ranger les produits de {nom}", { nom })}
        disabled={!produits.some(({ categorieId }) => categorieId === id)}
        onClick={() => setOuverte("ranger")}
      >
        {traduire("Ranger les produits")}
      </Bouton>
      <Bouton
        variante="danger"
        icone={Trash2}
        aria-label={traduire("Fusionner ou supprimer {nom}", { nom })}
        onClick={() => setOuverte("retirer")}
      >
        {traduire("Fusionner ou supprimer")}
      </Bouton>
      {ouverte === "ranger" && <FenetreRangerProduits depuis={categorie} onFermer={fermer} />}
      {ouverte === "retirer" && (
        <FenetreRetirerCategorie categorie={categorie} onFermer={fermer} onRetiree={onRetiree} />
      )}
    </div>
  );
}
