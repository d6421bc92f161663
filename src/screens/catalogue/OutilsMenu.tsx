import { Ellipsis, Percent, Plus, Printer, Shirt, Tags, Upload } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import type { FenetreMenu } from "./fenetres";

interface ProprietesOutils {
  /** Where new articles go; empty for none. */
  categorieId: string;
  onOuvrir: (fenetre: FenetreMenu) => void;
}

/** A new article, and what changes more than one: a line of buttons, or a menu where it would push the list down. */
export function OutilsMenu({ categorieId, onOuvrir }: ProprietesOutils) {
  const { produits } = useListes();
  const { modules } = useReglagesCourants();
  const inactif = !produits.length;
  const outils: ActionMenu[] = [
    { libelle: traduire("Catégories"), icone: Tags, agir: () => onOuvrir({ genre: "categories" }) },
    {
      libelle: traduire("Modifier les prix"),
      icone: Percent,
      inactif,
      agir: () => onOuvrir({ genre: "prix" }),
    },
    { libelle: traduire("Importer"), icone: Upload, agir: () => onOuvrir({ genre: "importer" }) },
  ];
  if (modules.includes("epicerie"))
    outils.push(
      {
        libelle: traduire("Étiquettes de prix"),
        icone: Printer,
        inactif,
        agir: () => onOuvrir({ genre: "etiquettes" }),
      },
      {
        libelle: traduire("Tailles et couleurs"),
        icone: Shirt,
        agir: () => onOuvrir({ genre: "modele", categorieId }),
      },
    );
  const creer = () => onOuvrir({ genre: "produit", produit: { categorieId } });
  return (
    <>
      <MenuActions
        libelle={traduire("Autres actions")}
        icone={Ellipsis}
        actions={outils}
        className="hidden serre:block"
      />
      <Bouton variante="principal" icone={Plus} onClick={creer} className="max-sm:hidden">
        {traduire("Nouvel article")}
      </Bouton>
      <BoutonIcone
        variante="principal"
        icone={Plus}
        libelle={traduire("Nouvel article")}
        onClick={creer}
        className="size-11 sm:hidden"
      />
      <div className="flex basis-full flex-wrap gap-2 serre:hidden">
        {outils.map(({ libelle, icone, inactif, agir }) => (
          <Bouton key={libelle} icone={icone} disabled={inactif} onClick={agir}>
            {libelle}
          </Bouton>
        ))}
      </div>
    </>
  );
}
