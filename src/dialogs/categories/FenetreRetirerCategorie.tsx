/*
 * Removes a category through one of three windows, chosen from what the lists say about it. With
 * nothing in it, a confirmation deletes it; with a reason against removal, that reason is shown
 * with no action offered; otherwise a form asks for the category to merge into. The merge is tried
 * out in the form's check before it is written, and its product series is shown while it runs.
 * Both successful ways end with a notification, then `onRetiree`.
 */
import { Trash2 } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { messageErreur, notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { cheminCategorie, ciblesFusion } from "@/domain/catalogue/categories";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, ResumeRefus } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { fusionnerCategorie, prevoirFusion, refusRetrait } from "@/writers/catalogue/fusionnerCategorie";
import { supprimerCategorieGestion } from "@/writers/catalogue/gestionCatalogue";
import type { Serie } from "@/writers/serie";
import { SuiviSerie } from "../articles/SuiviSerie";

interface Proprietes {
  categorie: Categorie;
  onFermer: () => void;
  /**
   * Called once the category is gone, whereas `onFermer` is for leaving without removal. A caller
   * that shows the category itself has to close on this one.
   */
  onRetiree: () => void;
}

/** An empty category goes at once; another one hands what it holds to the one it merges into. */
export function FenetreRetirerCategorie(proprietes: Proprietes) {
  const { categorie, onFermer } = proprietes;
  const donnees = useListes();
  const { _id, nom } = categorie;
  // Looks one level down, at products and at sub-categories. A single sub-category, even without
  // products, makes the category not empty and sends it to the merge.
  const vide =
    !donnees.produits.some(({ categorieId }) => categorieId === _id) &&
    !donnees.categories.some(({ parentId }) => parentId === _id);
  if (vide) return <SupprimerVide {...proprietes} />;
  // Asked after the empty case, so an empty category goes to its confirmation without this test.
  // The result is the text to show, or something falsy when merging may be offered.
  const refus = refusRetrait(donnees, categorie);
  if (!refus) return <Fusionner {...proprietes} />;
  return (
    <Fenetre
      icone={Trash2}
      danger
      titre={traduire("Fusionner ou supprimer {nom}", { nom })}
      onFermer={onFermer}
      pied={<Bouton onClick={onFermer}>{traduire("Fermer")}</Bouton>}
    >
      <Encart ton="danger">{refus}</Encart>
    </Fenetre>
  );
}

function SupprimerVide({ categorie: { _id, nom }, onFermer, onRetiree }: Proprietes) {
  // The order counts: if the deletion is rejected, neither the notification nor `onRetiree` runs,
  // and the error goes back to the confirmation window through `agir`.
  const supprimer = async () => {
    await supprimerCategorieGestion(_id, auteurCourant());
    notifier(traduire("Catégorie supprimée"), { detail: nom });
    onRetiree();
  };
  return (
    <FenetreConfirmation
      icone={Trash2}
      danger
      titre={traduire("Supprimer {nom}", { nom })}
      description={traduire("« {nom} » est vide : elle peut être supprimée.", { nom })}
      confirmer={traduire("Supprimer")}
      agir={supprimer}
      onFermer={onFermer}
    />
  );
}

function Fusionner({ categorie: { _id, nom }, onFermer, onRetiree }: Proprietes) {
  const listes = useListes();
  const { categories } = listes;
  // Stays undefined until the merge hands over its series, so the destination field remains on
  // screen during the first moments of a submit.
  const [serie, setSerie] = useState<Serie<Produit>>();
  const formulaire = useFormulaire({
    bref: true,
    depart: () => ({ versId: "" }),
    // Needs the whole lists and not just the categories, as the trial merge takes them all.
    verifier: ({ versId }) => ({ versId: refusFusion(listes, _id, versId) }),
    enregistrer: async ({ versId }) => {
      const vers = cheminCategorie(categories, versId);
      // `setSerie` is passed as the callback through which the writer gives its series, for the
      // progress view and for stopping. A rejection here skips the notification and `onRetiree`,
      // so the window stays open.
      await fusionnerCategorie(_id, versId, auteurCourant(), setSerie);
      notifier(traduire("Catégories fusionnées"), { detail: `${nom} → ${vers}` });
      onRetiree();
    },
  });
  const occupe = useStore(formulaire.etat, (etat) => etat.occupe);
  // Carries its own leading comma because it is set right after « ses produits »: with children
  // the sentence reads « ses produits, ses sous-catégories et ses promotions », without them « ses
  // produits et ses promotions ».
  const sous = categories.some(({ parentId }) => parentId === _id) ? traduire(", ses sous-catégories") : "";
  // During the merge, the cancel button is disabled and closing the window asks the series to
  // stop. The submit button sits in the footer, outside the form, and is tied to it by
  // `formulaire.id`.
  return (
    <Fenetre
      icone={Trash2}
      danger
      titre={traduire("Fusionner ou supprimer {nom}", { nom })}
      description={traduire(
        "Avant de supprimer « {nom} », ses produits{sous} et ses promotions passent dans la catégorie choisie.",
        { nom, sous },
      )}
      onFermer={occupe ? () => serie?.arreter() : onFermer}
      retenue={occupe}
      pied={
        <>
          <ResumeRefus de={formulaire} />
          <BoutonQuitter disabled={occupe} onClick={onFermer} />
          <Bouton variante="destructif" type="submit" form={formulaire.id} chargement={occupe}>
            {traduire("Fusionner et supprimer")}
          </Bouton>
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        {occupe && serie ? (
          <SuiviSerie serie={serie} nom={(produit) => produit.nom} />
        ) : (
          <ChampDe de={formulaire} nom="versId" libelle={traduire("Fusionner dans")}>
            {(champ) => (
              <SaisieListe {...champ}>
                <option value="">{traduire("Choisir…")}</option>
                {ciblesFusion(categories, _id).map((cible) => (
                  <option key={cible._id} value={cible._id}>
                    {cheminCategorie(categories, cible._id)}
                  </option>
                ))}
              </SaisieListe>
            )}
          </ChampDe>
        )}
      </CadreFormulaire>
    </Fenetre>
  );
}

/** Its sub-categories that would go too may have to stay. */
function refusFusion(listes: Parameters<typeof prevoirFusion>[0], id: string, versId: string) {
  // Tested first, so that an untouched field gets a plain request to choose and the trial merge
  // doesn't run without a target.
  if (!versId) return traduire("Choisissez une catégorie.");
  try {
    // Called for its exception alone; the forecast it returns is dropped here.
    prevoirFusion(listes, id, versId);
    // `false` is how the form's check says that a field has no error.
    return false;
  } catch (refus) {
    // The reason thrown becomes the message under the destination field, before anything is
    // written.
    return messageErreur(refus);
  }
}
