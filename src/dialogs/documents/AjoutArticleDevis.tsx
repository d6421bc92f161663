/*
 * Search field through which articles enter a quote, from the catalogue, from a barcode reader or
 * as a free line. What is typed goes through a deferred value to the list of proposals, while
 * Enter works on the text it receives, so a fast scan does not depend on a list still catching up.
 * Each way of adding ends in a change of the form's lines and an emptied field. Prices and the
 * client's level are read from the form at that moment, not kept from an earlier render.
 */
import { Plus } from "lucide-react";
import { type KeyboardEvent, useDeferredValue, useEffect, useRef, useState } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import { nouvelId } from "@/core/data/ecrireDocument";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { sansAccents } from "@/core/settings/textes";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import { contextePrix } from "@/dialogs/articles/contextePrix";
import { refuserCode } from "@/dialogs/articles/refusArticles";
import { chercherProduits, produitsActifs } from "@/domain/catalogue/rayons";
import { ajouterProduit, type LignesSaisies, ligneLibre, prixCatalogue } from "@/domain/documents/devisSaisi";
import { chercherCodeBarre } from "@/domain/offers/prix";
import { Bouton } from "@/ui/blocks/Bouton";
import type { Formulaire } from "@/ui/forms/formulaire";
import { codeLu } from "@/ui/forms/lecteurCodesBarres";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { classes } from "@/ui/theme/classes";
import { tarifClient } from "./ChampClientConnu";

const PROPOSES = 20;
const ID_RECHERCHE = "article-devis";

/**
 * Does nothing when the field is not on the page.
 */
export const allerAuxArticles = (): void => document.getElementById(ID_RECHERCHE)?.focus();

/** What a reader types, and nobody calls an article. */
const CODE_BARRES = /^\d{6,}$/;

/** Enter takes the first: the tiles before the nails for tiles. */
function proposer(actifs: readonly Produit[], texte: string): readonly Produit[] {
  // Names that begin with the text come first, then the other matches in the order of the search.
  // With matches A, B, C where only B begins with the text, the result is B, A, C: the Set keeps
  // the first place of a duplicate.
  const debut = sansAccents(texte);
  if (!debut) return [];
  const trouves = chercherProduits(actifs, texte);
  const premiers = trouves.filter(({ nom }) => sansAccents(nom).startsWith(debut));
  return [...new Set([...premiers, ...trouves])].slice(0, PROPOSES);
}

interface Proprietes {
  de: Formulaire<LignesSaisies>;
  /** The quote has no article yet, and needs one. */
  refuse: boolean;
  /**
   * How many one press adds, 1 by default; a scanned unit that has its own quantity overrides it.
   */
  quantite?: (produit: Produit) => number;
  /**
   * Receives the key of a free line just before that line joins the form.
   */
  onLibre: (cle: string) => void;
}

/** One press, one scan or Enter adds an article; the field stays ready for the next one. */
export function AjoutArticleDevis({ de, refuse, quantite = () => 1, onLibre }: Proprietes) {
  const { produits } = useListes();
  const actifs = produitsActifs(produits);
  const [recherche, setRecherche] = useState("");
  // Lags behind the typing when the search is slow, so that the field itself stays quick.
  const cherche = useDeferredValue(recherche);
  const trouves = proposer(actifs, cherche);
  const liste = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // A phone shows it below the field only when the form moves up.
    if (cherche) liste.current?.scrollIntoView({ block: "nearest" });
  }, [cherche]);
  // Read when needed: the client or the lines may have changed in the form without this component
  // being drawn again.
  const saisi = () => de.etat.getState().valeurs;

  // Price for a quantity of 1 at the client's level, or the product's own price when the catalogue
  // rules give none.
  const prixUnite = ({ _id: produitId, prix }: Produit) =>
    prixCatalogue({ produitId }, 1, contextePrix(), tarifClient(saisi())) ?? prix;
  // An undefined `nombre` takes the default, which is how a scan without a unit quantity still
  // adds the usual number.
  const ajouter = (produit: Produit, nombre = quantite(produit)) => {
    const { lignes } = saisi();
    de.changer({
      lignes: ajouterProduit(
        lignes,
        produit,
        { quantite: nombre, cle: nouvelId(), tarif: tarifClient(saisi()) },
        contextePrix(),
      ),
    });
    setRecherche("");
  };
  // The key is announced before the line exists, so that the line finds itself marked as new when
  // it mounts. Autofocus acts only at that moment; a later mark would leave the focus in the
  // search field.
  const ajouterLibre = (nom: string) => {
    const cle = nouvelId();
    onLibre(cle);
    de.changer({ lignes: [...saisi().lignes, ligneLibre(nom, cle)] });
    setRecherche("");
  };
  // The order matters: an exact barcode wins over a name, a name over a refusal. A code of six
  // digits or more that matches nothing is refused and erased, since it would make a senseless
  // line, while one of five digits, like any other words, becomes a free line. Blank text does
  // nothing.
  const valider = (texte: string) => {
    const code = codeLu(texte.trim());
    const scanne = chercherCodeBarre(actifs, code);
    const [premier] = proposer(actifs, texte);
    if (scanne) {
      bipLecteur("ok");
      ajouter(scanne.produit, scanne.unite?.quantite);
    } else if (premier) ajouter(premier);
    else if (CODE_BARRES.test(code)) {
      bipLecteur("erreur");
      refuserCode(code);
      setRecherche("");
    } else if (texte.trim()) ajouterLibre(texte);
  };
  return (
    <div
      data-refuse={refuse ? "" : undefined}
      className="sticky -top-4 z-10 sm:-top-5 -mx-5 flex flex-col gap-2 bg-surface px-5 py-2 sm:-mx-6 sm:px-6"
    >
      <div className="flex gap-2">
        <ChampRecherche
          id={ID_RECHERCHE}
          valeur={recherche}
          onChange={setRecherche}
          placeholder={traduire("Article du catalogue")}
          onEntree={valider}
          // Enter is for the article, not for the whole quote.
          onTouche={(evenement: KeyboardEvent) => {
            if (evenement.key === "Enter") evenement.preventDefault();
          }}
          className="flex-1"
        />
        <Bouton icone={Plus} onClick={() => ajouterLibre("")}>
          {traduire("Ligne libre")}
        </Bouton>
      </div>
      {cherche.trim() && (
        // biome-ignore lint/a11y/noStaticElementInteractions: the field keeps the focus, and a phone its keyboard
        <div
          ref={liste}
          onMouseDown={(evenement) => evenement.preventDefault()}
          className="max-h-[36dvh] overflow-y-auto overscroll-contain rounded-xl border border-trait p-1"
        >
          {trouves.map((produit, rang) => (
            <Choix
              key={produit._id}
              premier={rang === 0}
              nom={produit.nom}
              detail={formaterMontant(prixUnite(produit))}
              onClick={() => ajouter(produit)}
            />
          ))}
          <Choix
            premier={!trouves.length}
            nom={traduire("« {texte} » en ligne libre", { texte: cherche.trim() })}
            onClick={() => ajouterLibre(cherche)}
          />
          <p className="px-3 py-1.5 text-xs text-encre-3">
            {trouves.length
              ? traduire("Entrée ajoute le premier article.")
              : traduire("Aucun article du catalogue : Entrée l’ajoute en ligne libre.")}
          </p>
        </div>
      )}
    </div>
  );
}

interface ProprietesChoix {
  /** What Enter takes. */
  premier: boolean;
  nom: string;
  /**
   * The price of an article; absent for the free line.
   */
  detail?: string;
  onClick: () => void;
}

/**
 * Serves both the articles and the free line that closes the list. Exactly one carries the mark of
 * Enter: the first article, or the free line when nothing was found.
 */
const Choix = ({ premier, nom, detail, onClick }: ProprietesChoix) => (
  <button
    type="button"
    onClick={onClick}
    className={classes(
      "flex min-h-11 w-full items-center gap-3 rounded-lg px-3 py-1.5 text-left text-petit hover:bg-surface-2 focus-visible:-outline-offset-2",
      premier && "bg-surface-2",
    )}
  >
    <span className="min-w-0 flex-1 font-medium wrap-anywhere">{nom}</span>
    {detail && <span className="chiffres text-encre-2">{detail}</span>}
  </button>
);
