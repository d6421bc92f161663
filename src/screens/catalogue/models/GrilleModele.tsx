/*
 * Draws the size by colour table of a model, in which a cell either puts a variant on sale or
 * takes the number of pieces received. The chosen tab is local state passed to each cell, while
 * the edits go into the shared Formulaire: horsVente lists the variants left out and recues holds
 * quantities by variant key. Products already saved for the model are matched to the cells so that
 * their stock can be shown. Once pieces are entered, questions about where they came from appear
 * below the table.
 */
import { Check } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import type { Modele } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { usePasseComplet } from "@/core/data/passeConnu";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { PastilleCouleur } from "@/dialogs/articles/PastilleCouleur";
import { SaisieFournisseur } from "@/dialogs/purchasing/SaisieFournisseur";
import { cleVariante, grilleVariantes, nomVariante } from "@/domain/catalogue/variantes";
import { piecesRecues, type SaisieModele, variantesDuModele } from "@/domain/stock/modeleSaisi";
import { portionsDisponibles, stockCourant } from "@/domain/stock/niveaux";
import { Onglets } from "@/ui/blocks/Onglets";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";

type Vue = "variantes" | "quantites";

interface Proprietes {
  de: Formulaire<SaisieModele>;
  modele: Modele | undefined;
}

/** Each size in each colour: what is sold, and the pieces that have come. */
export function GrilleModele({ de, modele }: Proprietes) {
  // Either list may be empty. Sizes alone give a table without a heading row and with one cell in
  // each row; colours alone give a row without a heading cell.
  const tailles = useValeurs(de, (saisie) => saisie.tailles);
  const couleurs = useValeurs(de, (saisie) => saisie.couleurs);
  const { produits } = useListes();
  const [vue, setVue] = useState<Vue>("variantes");
  // This return has to stay below the hooks, which React needs in the same number at each render.
  // The component stays mounted while it shows nothing, so the chosen tab is still there when a
  // size or colour is added.
  if (!tailles.length && !couleurs.length) return null;
  // grilleVariantes takes a plain array, so the keys of the map are dropped here and the products
  // are paired with their cells again by that function.
  const existants = [...variantesDuModele(produits, modele?._id).values()];
  return (
    <SectionFormulaire titre={traduire("Grille")}>
      <Onglets
        libelle={traduire("Grille")}
        valeur={vue}
        onChange={setVue}
        options={[
          { id: "variantes", libelle: traduire("Variantes en vente") },
          { id: "quantites", libelle: traduire("Quantités reçues") },
        ]}
      />
      <ChampDe
        de={de}
        nom="horsVente"
        groupe
        libelle={
          vue === "variantes"
            ? traduire("Touchez une case pour retirer ou remettre une variante.")
            : traduire("Pièces reçues pour chaque variante : elles entrent en stock à l’enregistrement.")
        }
      >
        {() => (
          <div className="carte w-fit max-w-full overflow-x-auto p-2">
            <table className="border-separate border-spacing-1 text-petit">
              {couleurs.length > 0 && (
                <thead>
                  <tr>
                    {tailles.length > 0 && <td />}
                    {couleurs.map((couleur) => (
                      <th key={couleur} scope="col" className="px-1 pb-1 text-xs font-medium">
                        <span className="flex items-center justify-center gap-1.5">
                          <PastilleCouleur couleur={couleur} className="size-3.5" />
                          {couleur}
                        </span>
                      </th>
                    ))}
                  </tr>
                </thead>
              )}
              <tbody>
                {grilleVariantes({ tailles: [...tailles], couleurs: [...couleurs] }, existants).map(
                  (rangee) => (
                    <tr key={rangee[0]?.taille ?? ""}>
                      {rangee[0]?.taille && (
                        <th scope="row" className="sticky left-0 bg-surface px-2 text-left font-medium">
                          {rangee[0].taille}
                        </th>
                      )}
                      {rangee.map(({ taille, couleur, produit }) => (
                        <td key={couleur ?? ""}>
                          <CaseGrilleVariante
                            de={de}
                            vue={vue}
                            taille={taille}
                            couleur={couleur}
                            composition={produit?.composition}
                          />
                        </td>
                      ))}
                    </tr>
                  ),
                )}
              </tbody>
            </table>
          </div>
        )}
      </ChampDe>
      <Provenance de={de} nouveau={!modele} />
    </SectionFormulaire>
  );
}

/** What was on the shelf before the shop was set up is no purchase to pay. */
function Provenance({ de, nouveau }: Pick<Proprietes, "de"> & { nouveau: boolean }) {
  // The comparison matters for the JSX below: React prints a bare 0 on the left of && but shows
  // nothing for false.
  const recues = useValeurs(de, piecesRecues) > 0;
  // The supplier is asked for only when the pieces are a purchase. An existing model isn't offered
  // the choice of origin, so there the field depends on the provenance that its form values
  // already hold.
  const achetees = useValeurs(de, ({ provenance }) => provenance === "achat");
  return (
    recues && (
      <>
        {nouveau && <ChoixProvenance de={de} />}
        {achetees && (
          <ChampDe
            de={de}
            nom="fournisseur"
            libelle={traduire("Fournisseur")}
            aide={traduire("Facultatif : sa facture se note ensuite dans Achats.")}
          >
            {(champ) => <SaisieFournisseur {...champ} />}
          </ChampDe>
        )}
      </>
    )
  );
}

function ChoixProvenance({ de }: Pick<Proprietes, "de">) {
  return (
    <ChampDe groupe de={de} nom="provenance" libelle={traduire("D’où viennent ces pièces ?")}>
      {({ valeur, onChange }) => (
        <GroupeChoix
          libelle={traduire("D’où viennent ces pièces ?")}
          valeur={valeur}
          onChoisir={onChange}
          options={[
            {
              id: "rayon",
              libelle: traduire("Déjà en rayon"),
              detail: traduire("Stock de départ : rien à payer."),
            },
            {
              id: "achat",
              libelle: traduire("Achetées maintenant"),
              detail: traduire("Une livraison, à payer au fournisseur."),
            },
          ]}
          className="grid-cols-1 sm:grid-cols-2"
        />
      )}
    </ChampDe>
  );
}

interface ProprietesCase {
  de: Formulaire<SaisieModele>;
  vue: Vue;
  taille?: string;
  couleur?: string;
  /** Of the product that it is sold as, if there is one. */
  composition?: Parameters<typeof portionsDisponibles>[0]["composition"];
}

function CaseGrilleVariante({ de, vue, taille, couleur, composition }: ProprietesCase) {
  const cle = cleVariante(taille, couleur);
  // The name is for screen readers. It follows the name field as it is typed, with a general word
  // while that is blank, so that no cell is left without a label.
  const nom = useValeurs(de, (saisie) =>
    nomVariante(saisie.nom.trim() || traduire("Modèle"), taille, couleur),
  );
  // The form stores what is not sold, so a combination that appears with a new size or colour is
  // on sale until someone takes it out.
  const vendue = useValeurs(de, ({ horsVente }) => !horsVente.includes(cle));
  // Taking a variant off sale changes horsVente alone. Its quantity stays in recues, hidden behind
  // a disabled field, and shows again if the variant is put back.
  const recue = useValeurs(de, ({ recues }) => recues[cle]);
  const stock = useStore(donneesLocales, stockCourant);
  const complet = usePasseComplet();
  // All hooks are above this branch because the same cell is kept when the tab changes, and a hook
  // below it would run in one view only. The change handler copies recues from the current state,
  // not from the render, since the whole record is replaced and an older copy would undo the
  // entries of other cells.
  if (vue === "quantites")
    return (
      <SaisieDecimale
        aria-label={traduire("{nom} reçus", { nom })}
        valeur={vendue ? recue : undefined}
        onChange={(quantite) =>
          de.changer({ recues: { ...de.etat.getState().valeurs.recues, [cle]: quantite } })
        }
        decimales={0}
        max={99_999}
        disabled={!vendue}
        placeholder={vendue ? "0" : "—"}
        className="w-18 text-center sm:w-22"
      />
    );
  // Stays undefined for a variant that isn't sold, or until usePasseComplet says yes, and then no
  // figure is shown. The test in the JSX is against undefined and not for truth, so that a real
  // count of 0 still reads as 0 in stock.
  const pieces = vendue && complet ? portionsDisponibles({ composition }, stock)?.portions : undefined;
  const basculer = () => {
    // The list is read at the click because all cells share it. With two keys in it, a click on a
    // sold variant makes three, and a second click filters that key out again, back to two.
    const { horsVente } = de.etat.getState().valeurs;
    de.changer({ horsVente: vendue ? [...horsVente, cle] : horsVente.filter((autre) => autre !== cle) });
  };
  return (
    <button
      type="button"
      aria-pressed={vendue}
      onClick={basculer}
      className="choix relative flex h-11 w-18 flex-col items-center justify-center leading-4 sm:w-22"
    >
      <span className="sr-only">{nom}</span>
      {vendue ? <Check className="size-4" /> : <span aria-hidden="true">—</span>}
      {pieces !== undefined && (
        <span className="chiffres text-2xs font-normal">{traduire("{n} en stock", { n: pieces })}</span>
      )}
    </button>
  );
}
