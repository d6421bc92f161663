/*
 * Runs a stocktake over the active articles. Opening the window takes one snapshot of the lines,
 * their order and their groups, and search and filter then choose among those lines. Counts gather
 * in the form, separate from the snapshot, so hiding a row does not lose what was entered for it.
 * On saving, each count passes through compteAJour, and the resulting lines are both recorded and
 * summed up in the message. The footer follows the form and shows the progress meanwhile.
 */
import { ClipboardCheck, SearchX } from "lucide-react";
import { useMemo, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantSigne } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { filtreEnVigueur } from "@/domain/catalogue/categories";
import { classementArticleStock } from "@/domain/stock/marges";
import { stockCourant } from "@/domain/stock/niveaux";
import { type LigneValeur, valoriserStock } from "@/domain/stock/valorisation";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { pointeurFin } from "@/ui/forms/pointeurFin";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { Tableau } from "@/ui/table/Tableau";
import { enregistrerInventaire } from "@/writers/stock/inventaires";
import { FiltreCategorie } from "../list/FiltreCategorie";
import { chercherArticles, ranger } from "../list/listeArticles";
import { ecartsInventaire } from "../log/journalStock";
import { type Comptes, colonnesComptage, descendre } from "./colonnesComptage";
import { compteAJour } from "./compterArticle";

/**
 * Defined outside the component so that the table gets the same function at each render.
 */
const cle = ({ article }: LigneValeur) => article._id;

/** The active articles as one walks along the shelves, with their levels of this moment. */
function ouvrirInventaire() {
  // A single read of the store feeds the levels, the products and the ranking, so they belong to
  // the same moment.
  const donnees = donneesLocales.getState();
  const classer = classementArticleStock(donnees);
  const taux = tauxTva(reglagesEtablissement());
  const toutes = valoriserStock(stockCourant(donnees).values(), donnees.produits, taux);
  // Filtering after ranger keeps its order. The groups below are taken from these lines one by
  // one, in the same order, and may repeat.
  const lignes = ranger(toutes, donnees, classer).filter(({ article }) => article.actif);
  return {
    le: horodatage(),
    lignes,
    classer,
    groupes: lignes.map(({ article }) => classer(article)),
    titreGroupe: ({ article }: LigneValeur) => classer(article).libelle,
  };
}

interface Proprietes {
  /** Where the count begins. */
  categorie?: string;
  /**
   * Called on cancelling and after a successful save; a failed save leaves the window open.
   */
  onFermer: () => void;
}

/** Compares the shelves with the levels, while the shop goes on selling. */
export function FenetreInventaire({ categorie = "toutes", onFermer }: Proprietes) {
  const couts = voitCouts(useRole());
  // The levels shown are those of the opening, which a press on "conforme" confirms.
  const [ouverture] = useState(ouvrirInventaire);
  // These come from the opening and stay the same objects as long as the window lives, so sales
  // made meanwhile neither move nor remove a row under the person counting.
  const { lignes: articles, classer, groupes, titreGroupe } = ouverture;
  // An article missing from comptes has not been counted, which differs from one counted at 0. The
  // form therefore starts empty and asks for at least one key, whatever its value.
  const formulaire = useFormulaire<Comptes>({
    depart: () => ({ comptes: {} }),
    verifier: ({ comptes }) => ({
      comptes: !Object.keys(comptes).length && traduire("Comptez au moins un article."),
    }),
    // The id given by the form goes into the key of the record, so saving again with the same id
    // names the same inventory.
    enregistrer: async ({ comptes }, id) => {
      // Applied when saving and not when typing, since levels may have moved between the count of
      // the first shelf and the last.
      const lignes = Object.values(comptes).map(compteAJour);
      await enregistrerInventaire({ lignes }, auteurCourant(), `inventaire:${id}`);
      // Calculated from the very lines that were recorded, so the message agrees with them even if
      // the footer showed something else just before.
      const { nombre, valeur } = ecartsInventaire({ lignes });
      notifier(traduire("Inventaire enregistré"), {
        detail: joindre(
          traduirePluriel(lignes.length, "{n} article compté", "{n} articles comptés"),
          traduirePluriel(nombre, "{n} écart", "{n} écarts"),
          couts && valeur !== 0 && montantSigne(valeur),
        ),
      });
      onFermer();
    },
  });

  const [recherche, setRecherche] = useState("");
  // The starting category is checked against the groups present through filtreEnVigueur; the
  // initial function runs once, so later changes are the user's own.
  const [filtre, setFiltre] = useState(() => filtreEnVigueur(groupes, categorie));
  // Recomputed when the search or the filter changes, not at each count typed, as the other two
  // inputs come from the snapshot.
  const visibles = useMemo(
    () => chercherArticles(articles, recherche, filtre, classer),
    [articles, recherche, filtre, classer],
  );
  const liste = useRef<HTMLDivElement>(null);
  // A code leads to the quantity of its article.
  useCodesLus((code) => {
    // The filter is lifted because the article read may sit in another category. flushSync draws
    // the narrowed table first; otherwise the first input found could belong to a row about to
    // vanish.
    flushSync(() => {
      setFiltre("toutes");
      setRecherche(code);
    });
    // Finds the first quantity field of the narrowed list, or nothing if no row matches, in which
    // case the focus stays put.
    const champ = liste.current?.querySelector("input");
    champ?.focus();
    champ?.select();
  }, liste);
  // Group titles appear for the complete list alone. A search made of spaces is trimmed to nothing
  // and still counts as no search.
  const enGroupes = filtre === "toutes" && !recherche.trim();
  // The columns keep their identity while one types, since the form, the opening and the right to
  // see costs are their sole inputs.
  const colonnes = useMemo(
    () => colonnesComptage(formulaire, ouverture.le, couts),
    [formulaire, ouverture, couts],
  );

  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={ClipboardCheck}
      titre={traduire("Inventaire")}
      description={traduire(
        "Comptez le stock réel. Les articles comptés repartent de la quantité saisie ; les autres ne changent pas.",
      )}
      onFermer={onFermer}
      classeCorps=""
      pied={
        <>
          <Avancement de={formulaire} total={articles.length} couts={couts} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} className="">
            {traduire("Valider l'inventaire")}
          </PiedFormulaire>
        </>
      }
    >
      <div className="flex flex-wrap gap-2 px-4 py-3">
        <ChampRecherche
          valeur={recherche}
          onChange={setRecherche}
          onTouche={descendre}
          autoFocus={pointeurFin()}
          placeholder={traduire("Rechercher un article")}
          className="flex-[1_1_11rem]"
        />
        <FiltreCategorie valeur={filtre} onChange={setFiltre} groupes={groupes} className="flex-[1_1_8rem]" />
      </div>
      <CadreFormulaire de={formulaire} className="[&_tr:has([data-compte])]:bg-laiton/6">
        <div ref={liste}>
          <Tableau
            libelle={traduire("Inventaire")}
            colonnes={colonnes}
            lignes={visibles}
            cle={cle}
            groupe={enGroupes ? titreGroupe : undefined}
            vide={<EtatVide icone={SearchX} titre={traduire("Aucun article à compter")} />}
          />
        </div>
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesAvancement {
  de: Formulaire<Comptes>;
  /**
   * Number of articles in the snapshot, not of the rows that search and filter leave visible.
   */
  total: number;
  couts: boolean;
}

/**
 * With 12 articles counted out of 80 it reads 12 / 80, then the gaps. It sums the counts as the
 * form holds them, before compteAJour, so its figures may differ slightly from those of the final
 * message. The value is left out when it is 0 or when costs are hidden.
 */
function Avancement({ de, total, couts }: ProprietesAvancement) {
  const comptes = useValeurs(de, (valeurs) => valeurs.comptes);
  const lignes = Object.values(comptes);
  const { nombre, valeur } = ecartsInventaire({ lignes });
  return (
    <p role="status" className="chiffres mr-auto text-petit text-encre-2">
      {formaterNombre(lignes.length)} /{" "}
      {traduirePluriel(lignes.length, "{total} compté", "{total} comptés", { total: formaterNombre(total) })}
      {lignes.length > 0 && ` · ${traduirePluriel(nombre, "{n} écart", "{n} écarts")}`}
      {couts && valeur !== 0 && (
        <>
          {" ("}
          <Montant valeur={valeur} signe className={valeur < 0 ? "text-danger" : "text-succes"} />)
        </>
      )}
    </p>
  );
}
