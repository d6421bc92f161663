/*
 * Builds the actions that add or change articles and lays them out around the list according to
 * sector, modules and screen width. Each action is a label, an icon and a function that passes an
 * opening to `ouvrir`, so nothing here shows a window itself. The same builders serve the toolbar
 * and the view of an empty catalogue.
 */
import { Percent, Plus, Printer, Shirt, Tags, Upload } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { marquesProduits } from "@/domain/catalogue/lignesMenu";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { classes } from "@/ui/theme/classes";
import { useEcranLarge } from "@/ui/theme/ecranLarge";
import type { FenetreMenu } from "./fenetres";

type Ouvrir = (fenetre: FenetreMenu) => void;

/**
 * With a category given, the new article starts in it; the empty catalogue view gives none.
 */
export const nouvelArticle = (ouvrir: Ouvrir, categorieId?: string): ActionMenu => ({
  libelle: traduire("Nouvel article"),
  icone: Plus,
  agir: () => ouvrir({ genre: "produit", produit: { categorieId } }),
});

const importer = (ouvrir: Ouvrir): ActionMenu => ({
  libelle: traduire("Importer"),
  icone: Upload,
  agir: () => ouvrir({ genre: "importer" }),
});

const taillesCouleurs = (ouvrir: Ouvrir, categorieId?: string): ActionMenu => ({
  libelle: traduire("Tailles et couleurs"),
  icone: Shirt,
  agir: () => ouvrir({ genre: "modele", categorieId }),
});

/** What enters many articles at once. */
export const ajoutsGroupes = (secteur: string, ouvrir: Ouvrir, categorieId?: string): ActionMenu[] => [
  importer(ouvrir),
  ...(secteur === "mode" ? [taillesCouleurs(ouvrir, categorieId)] : []),
];

interface ProprietesOutils {
  /** Where new articles go; empty for none. */
  categorieId: string;
  onOuvrir: Ouvrir;
}

/** A new article, and what changes more than one: on a computer the ways to enter many stand beside it. */
export function OutilsMenu({ categorieId, onOuvrir }: ProprietesOutils) {
  const { produits } = useListes();
  const { modules, secteur } = useReglagesCourants();
  const large = useEcranLarge();
  // Without products there is no price to change and no label to print, so those two actions stay
  // visible but disabled.
  const inactif = !produits.length;
  const ajouts = ajoutsGroupes(secteur, onOuvrir, categorieId);
  // The "more" menu. On a wide screen the grouped ways in have their own buttons, so they join
  // this menu only on a narrow one and never appear twice.
  const autres: ActionMenu[] = [
    { libelle: traduire("Catégories"), icone: Tags, agir: () => onOuvrir({ genre: "categories" }) },
    {
      libelle: traduire("Modifier les prix"),
      icone: Percent,
      inactif,
      agir: () => onOuvrir({ genre: "prix" }),
    },
    ...(large ? [] : ajouts),
  ];
  if (modules.includes("epicerie")) {
    autres.push({
      libelle: traduire("Étiquettes de prix"),
      icone: Printer,
      inactif,
      agir: () => onOuvrir({ genre: "etiquettes" }),
    });
    // For the "mode" sector `ajoutsGroupes` has already supplied this action, hence the test:
    // without it, a fashion shop would see it twice.
    if (secteur !== "mode") autres.push(taillesCouleurs(onOuvrir, categorieId));
  }
  // One action drawn as two buttons, of which the style shows one: the icon alone below the `sm`
  // width, the label from there on.
  const { libelle, icone, agir } = nouvelArticle(onOuvrir, categorieId);
  return (
    <>
      {large && ajouts.map((ajout) => <BoutonAjout key={ajout.libelle} {...ajout} />)}
      <MenuActions actions={autres} />
      <Bouton variante="principal" icone={icone} onClick={agir} className="max-sm:hidden">
        {libelle}
      </Bouton>
      <BoutonIcone
        variante="principal"
        icone={icone}
        libelle={libelle}
        onClick={agir}
        className="size-11 sm:hidden"
      />
    </>
  );
}

/** It says what it is for where the line has room, beside the search and the filters. */
function BoutonAjout({ libelle, icone, agir }: ActionMenu) {
  // As soon as one product has a brand, the filters gain a second list and take more room. The
  // labelled button is then left out and the icon serves at every width; otherwise the label takes
  // over from `xl` up.
  const serre = marquesProduits(useListes().produits).length > 0;
  return (
    <>
      {!serre && (
        <Bouton icone={icone} onClick={agir} className="max-xl:hidden">
          {libelle}
        </Bouton>
      )}
      <BoutonIcone
        variante="secondaire"
        icone={icone}
        libelle={libelle}
        onClick={agir}
        className={classes("size-11", !serre && "xl:hidden")}
      />
    </>
  );
}
