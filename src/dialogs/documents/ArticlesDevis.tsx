/*
 * Edits the lines of a quote or of another sale to come: name, quality, quantity, price and
 * amount. The form is the only owner of the lines; each row receives its own and writes back by
 * key into the form's current list. Adding is left to the search field above, which reports the
 * key of a free line so that the new row can take the focus. Rows are memoized, which works as
 * long as the untouched lines keep their identity from one change to the next.
 */
import { X } from "lucide-react";
import { memo, type ReactNode, useEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { contextePrix } from "@/dialogs/articles/contextePrix";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import {
  changerQuantite,
  type LigneDevisSaisie,
  type LignesSaisies,
  ligneIncomplete,
} from "@/domain/documents/devisSaisi";
import { articleSerie } from "@/domain/orders/vendreArticle";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import type { Formulaire } from "@/ui/forms/formulaire";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { AjoutArticleDevis } from "./AjoutArticleDevis";
import { tarifClient } from "./ChampClientConnu";

interface Proprietes {
  /**
   * Shared by the search field and the rows, which read the lines and the client's level of prices
   * from it.
   */
  de: Formulaire<LignesSaisies>;
}

/** Qualities of a part, by what is stored. */
type Qualites = Readonly<Record<string, string>>;

/**
 * `qualites` should be the same object from one render to the next, and `remarque` is best a plain
 * text: a new object or element at each render makes every row draw again.
 */
interface ProprietesArticles extends Proprietes {
  /** Those that a line can be of. */
  qualites?: Qualites;
  /** How many of a product are added at once. */
  quantite?: (produit: Produit) => number;
  /** What there is to say of a line, below it. */
  remarque?: (ligne: LigneDevisSaisie) => ReactNode;
}

/** The lines of what is to be sold later. */
export function ArticlesDevis({ de, qualites, quantite, remarque }: ProprietesArticles) {
  const lignes = useValeurs(de, (valeurs) => valeurs.lignes);
  // Reduced to a boolean, so that another message on the same error does not draw the list again.
  const refuse = useStore(de.etat, ({ erreurs }) => !!erreurs.lignes);
  // Key of the last free line added, compared with each row's key to find the new one.
  const [libre, setLibre] = useState("");
  const liste = useRef<HTMLUListElement>(null);
  // Starts at the count on opening, so a quote that already has lines does not scroll by itself.
  const nombre = useRef(lignes.length);
  useEffect(() => {
    // Only growth scrolls. The count is stored after a removal too: going from 3 lines to 2 and
    // back to 3 shows the last line again.
    if (lignes.length > nombre.current) liste.current?.lastElementChild?.scrollIntoView({ block: "nearest" });
    nombre.current = lignes.length;
  }, [lignes.length]);
  // A refusal shows where it can be mended: on the search field when there is no line at all,
  // otherwise on the incomplete rows.
  return (
    <SectionFormulaire titre={traduire("Articles")} className="@container gap-1!">
      <AjoutArticleDevis de={de} refuse={refuse && !lignes.length} quantite={quantite} onLibre={setLibre} />
      {lignes.length ? (
        <ul ref={liste} className="divide-y divide-trait">
          {lignes.map((ligne) => (
            <LigneDevis
              key={ligne.cle}
              remarque={remarque?.(ligne)}
              de={de}
              ligne={ligne}
              qualites={qualites}
              neuve={ligne.cle === libre}
              refusee={refuse && ligneIncomplete(ligne)}
            />
          ))}
        </ul>
      ) : (
        <p className={classes("text-petit", refuse ? "text-danger" : "text-encre-3")}>
          {traduire("Cherchez les articles du catalogue, ou ajoutez une ligne libre (livraison, pose).")}
        </p>
      )}
    </SectionFormulaire>
  );
}

/** Nobody buys half a device. */
function estNumerote(produitId = ""): boolean {
  // Read without subscribing, at each drawing of a row. A free line has no product id, and the
  // empty default finds nothing, so its quantity keeps its decimals, as does that of a product no
  // longer in the list.
  const { produits, articles } = donneesLocales.getState();
  const produit = indexerParId(produits).get(produitId);
  return !!produit && !!articleSerie(produit, articles);
}

interface ProprietesLigne extends Proprietes {
  ligne: LigneDevisSaisie;
  /**
   * Without them, the row has no choice of quality.
   */
  qualites: Qualites | undefined;
  remarque: ReactNode;
  /** Just added with words of its own: they come next, or their price. */
  neuve: boolean;
  /**
   * The form was refused and this line is among the incomplete ones; the row then marks an empty
   * name or a missing quantity.
   */
  refusee: boolean;
}

/** Drawn again alone: a quote may have sixty of them. */
const LigneDevis = memo(({ de, ligne, qualites, remarque, neuve, refusee }: ProprietesLigne) => {
  const { cle, produitId, nom, prix, qte } = ligne;
  // Fixed at mount, when autofocus acts. A free line made from searched words, such as
  // "Livraison", sends the focus to its price; one made by the button has no name yet and sends it
  // to the designation.
  const [nommee] = useState(!!nom);
  // Called without a line, it removes this one: with keys a, b, c, the empty array in place of b
  // leaves a and c. The list is read from the form at that moment, because a memoized row may have
  // been drawn before other lines changed. The others are returned as they are, which spares their
  // rows a new drawing.
  const changer = (changee?: LigneDevisSaisie) => {
    const { lignes } = de.etat.getState().valeurs;
    de.changer({ lignes: lignes.flatMap((une) => (une.cle === cle ? (changee ?? []) : une)) });
  };
  // The remove button is drawn twice, beside the name and at the end of the row, and the width of
  // the container hides one of them. A missing quantity counts as 0 in the amount, while the field
  // stays empty. A new quantity goes through `changerQuantite` with the client's level, whereas a
  // typed price replaces the old one directly.
  return (
    <li
      data-refuse={refusee ? "" : undefined}
      className="grid scroll-mt-20 scroll-mb-2 grid-cols-[5rem_minmax(0,9rem)_minmax(0,1fr)] items-center gap-x-2 gap-y-1 py-2 @lg:grid-cols-[minmax(0,1fr)_5rem_9.5rem_6.5rem_2.5rem]"
    >
      <div className="col-span-3 flex min-w-0 items-center gap-x-2 @lg:col-span-1 @lg:flex-wrap">
        {produitId ? (
          <span className="min-w-0 flex-1 text-petit font-medium wrap-anywhere">{nom}</span>
        ) : (
          <SaisieTexte
            aria-label={traduire("Désignation")}
            aria-invalid={(refusee && !nom.trim()) || undefined}
            autoFocus={neuve && !nommee}
            placeholder={traduire("Ex. : Livraison sur chantier")}
            valeur={nom}
            onChange={(texte) => changer({ ...ligne, nom: texte })}
            className="flex-1"
          />
        )}
        {qualites && (
          <ListeDeroulante
            aria-label={traduire("Qualité de {nom}", { nom })}
            value={ligne.qualite ?? ""}
            onChange={({ target }) => changer({ ...ligne, qualite: target.value || undefined })}
            className="w-32 shrink-0"
          >
            <option value="">{traduire("Qualité¦pièce")}</option>
            {Object.entries(qualites).map(([cle, libelle]) => (
              <option key={cle} value={cle}>
                {libelle}
              </option>
            ))}
          </ListeDeroulante>
        )}
        <BoutonRetirer nom={nom} onClick={() => changer()} className="@lg:hidden" />
      </div>
      <SaisieDecimale
        aria-label={traduire("Quantité de {nom}", { nom })}
        aria-invalid={(refusee && !qte) || undefined}
        valeur={qte}
        decimales={estNumerote(produitId) ? 0 : undefined}
        onFocus={({ target }) => target.select()}
        onChange={(saisie) =>
          changer(changerQuantite(ligne, saisie, contextePrix(), tarifClient(de.etat.getState().valeurs)))
        }
      />
      <SaisieSomme
        aria-label={traduire("Prix de {nom}", { nom })}
        autoFocus={neuve && nommee}
        valeur={prix}
        onFocus={({ target }) => target.select()}
        onChange={(saisi) => changer({ ...ligne, prix: saisi })}
      />
      <span className="chiffres text-right text-petit font-semibold">
        {formaterMontant(montantLigne({ prix, qte: qte ?? 0 }))}
      </span>
      <BoutonRetirer nom={nom} onClick={() => changer()} className="@max-lg:hidden" />
      {remarque && <p className="col-span-full text-xs text-encre-3">{remarque}</p>}
    </li>
  );
});

interface ProprietesRetirer {
  nom: string;
  onClick: () => void;
  className: string;
}

/**
 * The name goes into the label, to tell apart the buttons of different lines.
 */
const BoutonRetirer = ({ nom, ...reste }: ProprietesRetirer) => (
  <BoutonIcone icone={X} libelle={traduire("Retirer {nom}", { nom })} {...reste} />
);
