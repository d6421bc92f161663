/*
 * Shows the form that creates or edits a garment model and, on save, offers price labels for the
 * pieces received. One Formulaire, started from saisieDeModele and checked by verifierModele,
 * holds what is typed; the fields, the grid and the price list all get it as de and read or change
 * it there. Saving runs the writer, turns the variants it returns into labels, notifies and then
 * closes the window. Whether modele is given decides the wording, the focus and the sale switch.
 */
import { Shirt } from "lucide-react";
import { useState } from "react";
import type { Modele } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import type { VarianteEnregistree } from "@/core/device/apiGestion";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { formatEtiquettesChoisi } from "@/devices/pages/etiquettes";
import { type EtiquettePrix, imprimerEtiquettesPrix } from "@/devices/pages/etiquettesPrix";
import { ChoixCategorie } from "@/dialogs/categories/ChoixCategorie";
import { cleVariante } from "@/domain/catalogue/variantes";
import {
  piecesRecues,
  type SaisieModele,
  saisieDeModele,
  variantesSaisies,
  verifierModele,
} from "@/domain/stock/modeleSaisi";
import { stockCourant } from "@/domain/stock/niveaux";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieMontant, SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistreurModele } from "@/writers/catalogue/enregistrerModele";
import { ChoixCouleurs, ChoixTailles } from "./ChoixTaillesCouleurs";
import { GrilleModele } from "./GrilleModele";
import { PrixVariantes } from "./PrixVariantes";

const compterVariantes = (n: number) => traduirePluriel(n, "{n} variante", "{n} variantes");
/**
 * Gives false for 0 rather than a text, so that joindre gets a part with nothing to say.
 */
const compterPieces = (n: number) => n > 0 && traduirePluriel(n, "{n} pièce reçue", "{n} pièces reçues");

interface Proprietes {
  /** The one to change; none for a new one. */
  modele?: Modele;
  /** Where a new one is filed unless another category is chosen. */
  categorieId?: string;
  onFermer: () => void;
}

/** A garment or a shoe in sizes and colours: one article for each, with its own stock and barcode. */
export function FenetreSaisieModele({ modele, categorieId, onFermer }: Proprietes) {
  // The initialiser makes the writer on mount and useState keeps that one for later renders.
  // Called in the body, enregistreurModele would make a new one each time. A modele passed in
  // later doesn't reach it.
  const [enregistrer] = useState(() => enregistreurModele(modele));
  const formulaire = useFormulaire<SaisieModele>({
    // One snapshot of the local data feeds both the model's values and its stock levels, so the
    // two can't come from different moments.
    depart: () => {
      const donnees = donneesLocales.getState();
      return saisieDeModele(modele, categorieId, donnees, stockCourant(donnees));
    },
    verifier: verifierModele,
    // The order matters: a failed write throws at the await, so no success message goes out and
    // onFermer isn't called. Labels can only be made afterwards, because they take their barcodes
    // from the variants that the writer returns.
    enregistrer: async (saisie, cle, avant) => {
      const variantes = await enregistrer(saisie, avant, cle, auteurCourant());
      const etiquettes = etiquettesRecues(saisie, variantes);
      notifier(modele ? traduire("Modèle modifié") : traduire("Modèle créé"), {
        detail: joindre(
          saisie.nom.trim(),
          saisie.actif
            ? traduirePluriel(variantes.length, "{n} variante en vente", "{n} variantes en vente")
            : traduire("retiré de la vente"),
          compterPieces(etiquettes.length),
        ),
        action: etiquettes.length
          ? {
              libelle: traduirePluriel(
                etiquettes.length,
                "Imprimer {n} étiquette",
                "Imprimer {n} étiquettes",
              ),
              // The labels are fixed by the save, but the format is read at the click, so a format
              // chosen in between is the one used.
              onClick: () => imprimerEtiquettesPrix(etiquettes, formatEtiquettesChoisi()),
            }
          : undefined,
      });
      onFermer();
    },
  });
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={Shirt}
      titre={modele ? traduire("Modifier le modèle") : traduire("Nouveau modèle en tailles et couleurs")}
      description={traduire(
        "Un article par taille et par couleur, chacun avec son stock et son code-barres.",
      )}
      onFermer={onFermer}
      pied={
        <>
          <Resume de={formulaire} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} className="max-sm:grow">
            {modele ? traduire("Enregistrer") : traduire("Créer le modèle")}
          </PiedFormulaire>
        </>
      }
    >
      <CadreFormulaire de={formulaire} className="">
        <SectionFormulaire titre={traduire("Modèle")}>
          <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom du modèle")}>
            {(champ) => (
              <SaisieTexte
                {...champ}
                maxLength={60}
                autoFocus={!modele}
                placeholder={traduire("Ex. : Robe Ankara")}
              />
            )}
          </ChampDe>
          <ChoixCategorie de={formulaire} />
          <ChampsPrix de={formulaire} />
          {modele && <EnVente de={formulaire} />}
        </SectionFormulaire>
        <SectionFormulaire titre={traduire("Tailles")}>
          <ChoixTailles de={formulaire} />
        </SectionFormulaire>
        <SectionFormulaire titre={traduire("Couleurs")}>
          <ChoixCouleurs de={formulaire} />
        </SectionFormulaire>
        <GrilleModele de={formulaire} modele={modele} />
        <PrixVariantes de={formulaire} modele={modele} />
      </CadreFormulaire>
    </Fenetre>
  );
}

/** One label for each piece. */
const etiquettesRecues = (
  { nom, prix, prixPropres, recues }: SaisieModele,
  variantes: readonly VarianteEnregistree[],
): EtiquettePrix[] =>
  variantes.flatMap(({ taille, couleur, codeBarre }) => {
    const cle = cleVariante(taille, couleur);
    // A price of its own wins unless it is missing or 0. With prix at 5000, an entry of 6000 in
    // prixPropres puts 6000 on the label; without an entry it says 5000.
    const etiquette = {
      nom: nom.trim(),
      detail: joindre(taille, couleur) || undefined,
      prix: prixPropres[cle] || prix,
      codeBarre,
    };
    // Three pieces give an array of 3, and a variant without an entry gives an empty one that
    // flatMap drops, so the length of the result is also the number of pieces announced. fill
    // repeats one object, so changing a label would change its copies.
    return Array<EtiquettePrix>(recues[cle] ?? 0).fill(etiquette);
  });

/**
 * The threshold counts whole pieces of one variant, not of the model: 5 on a model with 6 variants
 * means 5 for each of them.
 */
const ChampsPrix = ({ de }: { de: Formulaire<SaisieModele> }) => (
  <div className="grid grid-cols-2 gap-4 sm:grid-cols-3">
    <ChampDe
      de={de}
      nom="prix"
      libelle={traduire("Prix de vente")}
      aide={traduire("Le même pour toutes les variantes ; modifiable variante par variante plus bas.")}
      className="max-sm:col-span-2"
    >
      {(champ) => <SaisieSomme {...champ} />}
    </ChampDe>
    <ChampDe de={de} nom="cout" libelle={traduire("Prix d’achat")} aide={traduire("Facultatif")}>
      {(champ) => <SaisieMontant {...champ} suffixe="" placeholder="" />}
    </ChampDe>
    <ChampDe
      de={de}
      nom="seuil"
      libelle={traduire("Alerte à partir de")}
      aide={traduire("pièces par variante")}
    >
      {(champ) => <SaisieDecimale {...champ} decimales={0} max={9_999} />}
    </ChampDe>
  </div>
);

/**
 * Calling the hook inside a prop is allowed here because it still runs at each render of this
 * component, in the same order.
 */
const EnVente = ({ de }: { de: Formulaire<SaisieModele> }) => (
  <InterrupteurAide
    titre={traduire("Disponible à la vente")}
    aide={traduire("Masqué, le modèle n’apparaît plus à la caisse, dans aucune taille ni couleur.")}
    actif={useValeurs(de, ({ actif }) => actif)}
    onChange={(actif) => de.changer({ actif })}
  />
);

function Resume({ de }: { de: Formulaire<SaisieModele> }) {
  // Selecting the finished text gives a plain string, which compares equal when an edit, say of
  // the name, changes neither count.
  const texte = useValeurs(de, (saisie) => {
    const { length } = variantesSaisies(saisie);
    return joindre(length > 0 && compterVariantes(length), compterPieces(piecesRecues(saisie)));
  });
  return <span className="mr-auto text-petit text-encre-2 empty:hidden max-sm:w-full">{texte}</span>;
}
