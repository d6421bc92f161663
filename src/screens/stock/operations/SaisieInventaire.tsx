/*
 * Shows a stocktake: a table of articles whose counts are typed or confirmed one by one, then
 * saved together. The articles and their levels are taken once, at opening, and stay fixed while
 * sales go on; the counts live apart, in the form's comptes. The cells of a row and the progress
 * line in the footer read that record themselves, and Compte is the cell that writes to it. Saving
 * passes each count through compteAJour first, then writes the lines as one inventory.
 */
import { Check, ClipboardCheck, SearchX } from "lucide-react";
import { type KeyboardEvent, useMemo, useState } from "react";
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import type { LigneInventaire } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantSigne } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { joindre, sansAccents } from "@/core/settings/textes";
import { filtreCategorie } from "@/domain/catalogue/categories";
import { enConditionnements, uniteAccordee } from "@/domain/stock/unites";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/etatFormulaire";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { enregistrerInventaire } from "@/writers/stock/inventaires";
import { FiltreCategorie } from "../list/FiltreCategorie";
import { ecartsInventaire } from "../log/journalStock";
import { EcartCompte } from "../log/PanneauxJournal";
import { type ArticleACompter, articlesACompter } from "./articlesACompter";
import { compteAJour, compterArticle, ligneComptee } from "./compterArticle";

/**
 * An article has an entry only once it is counted. A missing key means that it is still to do,
 * which is not the same as a count of 0.
 */
interface Comptes {
  /** By article. */
  comptes: Readonly<Record<string, LigneInventaire>>;
}

const cle = ({ etat }: ArticleACompter) => etat.article._id;
const titreGroupe = ({ groupe }: ArticleACompter) => groupe.libelle;

/** Compares the shelves with the levels, while the shop goes on selling. */
export function SaisieInventaire({ onFermer }: { onFermer: () => void }) {
  // Decides whether amounts of money appear in the notification, the gap column and the footer.
  const couts = useStore(sessionUtilisateur, ({ utilisateur }) => voitCouts(utilisateur?.role));
  // The levels shown are those of the opening, which a press on "conforme" confirms.
  const [ouverture] = useState(() => ({
    le: horodatage(),
    articles: articlesACompter(donneesLocales.getState()),
  }));
  const { articles } = ouverture;
  const formulaire = useFormulaire<Comptes>({
    depart: () => ({ comptes: {} }),
    // Counting part of the shop is accepted; only an empty record is refused. A count of 0 passes,
    // since keys are tested and not quantities.
    verifier: ({ comptes }) => ({
      comptes: !Object.keys(comptes).length && traduire("Comptez au moins un article."),
    }),
    enregistrer: async ({ comptes }, id) => {
      const lignes = Object.values(comptes).map(compteAJour);
      // The document's id comes from the form's own, so another try under the same id aims at the
      // same inventory.
      await enregistrerInventaire({ lignes }, auteurCourant(), `inventaire:${id}`);
      // Worked out from the lines just written, so the message agrees with them even where
      // compteAJour changed a line after the footer showed it.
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
  const [filtre, setFiltre] = useState("toutes");
  // Filters the rows shown and nothing else: counts of articles that the search hides stay in the
  // form and are saved with the others.
  const visibles = useMemo(() => {
    const cherche = sansAccents(recherche);
    return articles.filter(
      ({ groupe, texte }) => filtreCategorie(groupe, filtre) && (!cherche || texte.includes(cherche)),
    );
  }, [articles, recherche, filtre]);
  // Group headings appear just in the full list; a category or a search gives a flat one.
  const enGroupes = filtre === "toutes" && !recherche.trim();
  // No count is among the dependencies. The cells subscribe by themselves, so typing does not
  // rebuild the columns.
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
          placeholder={traduire("Rechercher un article")}
          className="flex-[1_1_14rem]"
        />
        <FiltreCategorie
          valeur={filtre}
          onChange={setFiltre}
          groupes={articles.map(({ groupe }) => groupe)}
          className="flex-[1_1_12rem]"
        />
      </div>
      <CadreFormulaire de={formulaire} className="[&_tr:has([data-compte])]:bg-laiton/6">
        <Tableau
          libelle={traduire("Inventaire")}
          colonnes={colonnes}
          lignes={visibles}
          cle={cle}
          groupe={enGroupes ? titreGroupe : undefined}
          vide={<EtatVide icone={SearchX} titre={traduire("Aucun article à compter")} />}
        />
      </CadreFormulaire>
    </Fenetre>
  );
}

/** Enter leads to the next article of the shelf. */
function descendre(evenement: KeyboardEvent<HTMLInputElement>) {
  if (evenement.key !== "Enter") return;
  // Enter in a form's field can submit it by default, which would save the inventory half done.
  evenement.preventDefault();
  const champ = evenement.currentTarget;
  // Read from the page at each press, so the order is that of the rows now shown. On the last
  // field the index runs past the end, suivant is undefined and the focus stays put.
  const champs = [...(champ.closest("tbody")?.querySelectorAll("input") ?? [])];
  const suivant = champs[champs.indexOf(champ) + 1];
  suivant?.focus();
  // Selected so that typing replaces a count already there.
  suivant?.select();
}

const colonnesComptage = (
  de: Formulaire<Comptes>,
  ouvertLe: string,
  couts: boolean,
): readonly Colonne<ArticleACompter>[] => [
  {
    cle: "article",
    titre: traduire("Article"),
    cellule: ({ etat: { article } }) => {
      const { nom, unite, conditionnement } = article;
      return (
        <>
          {nom}
          <span className="block text-xs font-normal text-encre-3">
            {joindre(
              uniteAccordee(unite, 2),
              conditionnement &&
                traduire("{lot} de {n}", {
                  lot: uniteAccordee(conditionnement.nom, 1),
                  n: conditionnement.quantite,
                }),
            )}
          </span>
        </>
      );
    },
  },
  {
    cle: "theorique",
    titre: traduire("Théorique"),
    cellule: (ligne) => <Theorique de={de} ligne={ligne} />,
    droite: true,
    largeur: 9,
  },
  {
    cle: "compte",
    titre: traduire("Compté"),
    cellule: (ligne) => <Compte de={de} ligne={ligne} ouvertLe={ouvertLe} />,
    droite: true,
    largeur: 12,
    carte: "valeur",
  },
  {
    cle: "ecart",
    titre: traduire("Écart"),
    cellule: (ligne) => <Ecart de={de} ligne={ligne} couts={couts} />,
    droite: true,
    largeur: 8,
  },
];

interface ProprietesCellule {
  de: Formulaire<Comptes>;
  ligne: ArticleACompter;
}

/**
 * Undefined as long as the article has no count. Each cell picks the entry of its own article.
 */
const useCompte = ({ de, ligne }: ProprietesCellule) =>
  useValeurs(de, ({ comptes }) => comptes[ligne.etat.article._id]);

function Theorique(cellule: ProprietesCellule) {
  const { article, quantite } = cellule.ligne.etat;
  // Once counted, the row shows the level stored with the count instead of the one at opening:
  // opened at 10 and counted against 8, it shows 8.
  const theorique = useCompte(cellule)?.theorique ?? quantite;
  const lots = enConditionnements(theorique, article.conditionnement);
  return (
    <>
      {formaterNombre(theorique)}
      {lots && <span className="block text-xs font-normal text-encre-3">{lots}</span>}
    </>
  );
}

/**
 * Offers two ways to count. Typing goes through compterArticle, which gets no level from here,
 * whereas the check button passes the row's own level with the time of opening. A level of -2 is
 * confirmed as 0, as a shelf cannot hold less than nothing.
 */
function Compte({ ouvertLe, ...cellule }: ProprietesCellule & { ouvertLe: string }) {
  const { de, ligne } = cellule;
  const { article, quantite } = ligne.etat;
  const compte = useCompte(cellule);
  const noter = (trouve: LigneInventaire | undefined) => {
    // Reads the form at the time of the press, not the values of the last render. The old entry is
    // taken out rather than set to undefined, because the footer and the check count entries: from
    // {A, B}, clearing A leaves {B} and one counted article.
    const { [article._id]: _ancien, ...autres } = de.etat.getState().valeurs.comptes;
    de.changer({ comptes: trouve ? { ...autres, [article._id]: trouve } : autres });
  };
  const { nom } = article;
  return (
    <span className="flex items-center justify-end gap-1" data-compte={compte && ""}>
      <SaisieDecimale
        aria-label={traduire("Quantité comptée de {nom}", { nom })}
        placeholder="—"
        enterKeyHint="next"
        valeur={compte?.compte}
        onKeyDown={descendre}
        onChange={(tapee) => noter(compterArticle(article._id, tapee))}
        className="w-28 text-right"
      />
      <BoutonIcone
        icone={Check}
        libelle={traduire("{nom} : conforme au théorique", { nom })}
        onClick={() => noter(ligneComptee(ligne.etat, Math.max(0, quantite), ouvertLe))}
      />
    </span>
  );
}

function Ecart({ couts, ...cellule }: ProprietesCellule & { couts: boolean }) {
  const compte = useCompte(cellule);
  // A dash marks an article not yet counted, so that it is not mistaken for a gap of 0.
  return compte ? <EcartCompte ligne={compte} couts={couts} /> : <span className="text-encre-3">—</span>;
}

interface ProprietesAvancement {
  de: Formulaire<Comptes>;
  total: number;
  couts: boolean;
}

function Avancement({ de, total, couts }: ProprietesAvancement) {
  const comptes = useValeurs(de, (valeurs) => valeurs.comptes);
  // Includes the counted articles that the filter hides. As total is the full list of the opening,
  // 12 counted of 80 stays 12 / 80 whatever is searched.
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
