/*
 * Creates or changes an article of the stock through one form, whose values all the field groups
 * below read and write. The returnable switch decides which group shows: a few fields for
 * packaging, or the full set for goods, with lots, packaging links and an alert threshold. Saving
 * goes through enregistrerArticleStock, then notifies, reports the saved record and closes. An
 * existing article also shows its follow-up fields and the products that consume it.
 */
import { Package } from "lucide-react";
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import type { Article } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriserListes } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { exemple, motsDuMetier } from "@/domain/settings/motsMetier";
import { type SaisieArticle, saisieDArticle, verifierArticle } from "@/domain/stock/articleSaisi";
import { estConsigne } from "@/domain/stock/emballages";
import { stockCourant } from "@/domain/stock/niveaux";
import { Encart } from "@/ui/blocks/Encart";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import {
  ChampActif,
  ChampBloquer,
  ChampCout,
  ChampFournisseur,
  ChampPerissable,
  ChampQuantiteArticle,
  ChampSerie,
  ChampsLot,
  ChampUnite,
} from "./ChampsArticleStock";
import { enregistrerArticleStock } from "./enregistrerArticleStock";

interface Proprietes {
  /** The one to change; none for a new one. */
  article?: Article;
  /** What a new one starts with. */
  initiale?: Partial<SaisieArticle>;
  /** It is being delivered: its first stock comes with the delivery. */
  livre?: boolean;
  onFermer: () => void;
  onEnregistre?: (article: Pick<Article, "_id" | "nom" | "unite">) => void;
}

/** What the establishment buys and counts. A new article can be counted at once. */
export function FenetreSaisieArticle({ article, initiale, livre, onFermer, onEnregistre }: Proprietes) {
  // The presence of article tells a change from a creation throughout: it picks the titles, the
  // notification, the focus on the name and whether a first stock can be typed.
  const formulaire = useFormulaire({
    // The stock is read once with getState, not followed: this read does not make the window
    // render again when a sale moves the stock while someone is typing.
    depart: () =>
      saisieDArticle(article, stockCourant(donneesLocales.getState()).get(article?._id ?? ""), initiale),
    verifier: verifierArticle,
    // If the writing fails, the await throws and nothing after it runs: no notification, no call
    // to the parent, and the window is not closed from here.
    enregistrer: async (saisie, cle, avant) => {
      // avant and cle come from the form. The key is passed on as it is and also gives the records
      // in ecrites, so both always belong to the same attempt.
      const contexte = { article, avant, ecrites: fichesSaisies(cle), cle };
      const { fiche, enStock } = await enregistrerArticleStock(saisie, contexte);
      notifier(article ? traduire("Article de stock modifié") : traduire("Article de stock créé"), {
        detail: joindre(fiche.nom, enStock),
      });
      // Called before closing, so the parent receives the record while the window is still open.
      onEnregistre?.(fiche);
      onFermer();
    },
  });
  // Followed live, as it swaps whole groups of fields. The switch passes only consigne to the
  // form: nothing here clears what was typed in the fields that it hides. The first stock is asked
  // for in either group only when the article is new and not being delivered, since a delivery
  // brings its own.
  const consigne = useValeurs(formulaire, (valeurs) => valeurs.consigne);
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="lg"
      icone={Package}
      titre={article ? traduire("Modifier l'article de stock") : traduire("Nouvel article de stock")}
      description={traduire(
        "Ce que vous achetez et comptez : bouteille, canette, kilo… Les produits du menu le consomment à chaque vente.",
      )}
      onFermer={onFermer}
      action={article ? traduire("Enregistrer") : traduire("Créer l'article")}
    >
      <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom")}>
        {(champ) => <SaisieTexte {...champ} maxLength={60} autoFocus={!article} />}
      </ChampDe>
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampFamille de={formulaire} />
        <ChampUnite de={formulaire} />
      </div>
      <InterrupteurAide
        titre={traduire("Emballage consigné")}
        aide={traduire(
          "Bouteille vide ou casier : son stock compte les emballages à rendre, sa valeur est la consigne.",
        )}
        actif={consigne}
        onChange={(actif) => formulaire.changer({ consigne: actif })}
      />
      {consigne ? (
        <ChampsEmballage de={formulaire} aCompter={!article && !livre} />
      ) : (
        <ChampsMarchandise de={formulaire} article={article} aCompter={!article && !livre} />
      )}
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampFournisseur de={formulaire} />
        <ChampDe
          de={formulaire}
          nom="couverture"
          libelle={traduire("Jours de ventes à couvrir")}
          aide={traduire("Chaque commande suggérée vise ce nombre de jours, plus le délai de livraison.")}
        >
          {(champ) => <SaisieDecimale {...champ} decimales={0} max={99} />}
        </ChampDe>
      </div>
      {!consigne && (
        <>
          <ChampPerissable de={formulaire} />
          <ChampSerie de={formulaire} />
          <ChampBloquer de={formulaire} />
        </>
      )}
      {article && <SuiviArticle de={formulaire} article={article} />}
    </FenetreFormulaire>
  );
}

/** Families of the stock, with the categories of what is sold. */
const propositionsFamilles = memoriserListes(({ articles, categories }) =>
  [...new Set([...articles.map(({ famille }) => famille), ...categories.map(({ nom }) => nom)])]
    .filter(Boolean)
    .sort(comparerFrancais)
    .map((libelle) => ({ id: libelle, libelle })),
);

const ChampFamille = ({ de }: { de: Formulaire<SaisieArticle> }) => {
  // The families of the articles and the names of the categories go through a Set, so a name used
  // by both is proposed once. Only exact duplicates merge: "Boissons" and "boissons" would stay
  // two proposals. Empty names are dropped before sorting.
  const propositions = propositionsFamilles(useListes());
  // The trade of the establishment only changes the example shown in the empty field, not the
  // proposals.
  const { categories } = motsDuMetier(useReglagesCourants().secteur);
  return (
    <ChampDe
      de={de}
      nom="famille"
      libelle={traduire("Famille")}
      aide={traduire("Pour ranger le stock et les inventaires.")}
    >
      {(champ) => (
        <SaisieProposee
          {...champ}
          propositions={propositions}
          maxLength={40}
          placeholder={exemple(categories)}
        />
      )}
    </ChampDe>
  );
};

/**
 * Shared by the two groups that replace each other, for packaging and for goods.
 */
interface ProprietesChamps {
  de: Formulaire<SaisieArticle>;
  /** Its first stock is typed here. */
  aCompter: boolean;
}

/**
 * Uses the same ChampCout and the same "stock" value as ChampsMarchandise, under other labels: for
 * packaging, the cost is the value of the deposit. A change to either field therefore has to suit
 * both groups.
 */
const ChampsEmballage = ({ de, aCompter }: ProprietesChamps) => (
  <div className="grid gap-4 sm:grid-cols-2">
    <ChampCout
      de={de}
      libelle={(unite) => traduire("Valeur de la consigne par {unite}", { unite })}
      aide={traduire(
        "Payée au fournisseur pour un emballage non rendu, encaissée auprès d’un client qui l’emporte.",
      )}
    />
    {aCompter && (
      <ChampQuantiteArticle
        de={de}
        nom="stock"
        libelle={traduire("Emballages en stock")}
        aide={traduire(
          "Bouteilles vides en attente de retour ; pour les casiers, tous ceux présents, pleins ou vides.",
        )}
      />
    )}
  </div>
);

/**
 * The bottle can be linked to any goods, the crate only to goods bought by lot. Each of the two
 * fields may render nothing, so their grid is hidden when empty; without that it would still take
 * up a gap in the form.
 */
function ChampsMarchandise({ de, article, aCompter }: ProprietesChamps & { article?: Article }) {
  // Followed live, so the crate field comes and goes as the lot setting changes.
  const parLot = useValeurs(de, (valeurs) => valeurs.parLot);
  return (
    <>
      <ChampsLot de={de} />
      <div className="grid gap-4 empty:hidden sm:grid-cols-2">
        <ChampEmballage
          de={de}
          nom="emballageId"
          article={article}
          libelle={traduire("Bouteille consignée")}
          aide={traduire("Chaque unité vendue laisse cet emballage vide.")}
          aucun={traduire("Aucune")}
        />
        {parLot && (
          <ChampEmballage
            de={de}
            nom="casierId"
            article={article}
            libelle={traduire("Casier consigné")}
            aide={traduire("Arrive avec chaque lot et repart au fournisseur.")}
            aucun={traduire("Aucun¦casier")}
          />
        )}
      </div>
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampQuantiteArticle
          de={de}
          nom="seuil"
          libelle={traduire("Seuil d'alerte")}
          aide={traduire("En dessous, l'article passe en « stock bas ».")}
        />
        <ChampCout
          de={de}
          libelle={(unite) => traduire("Prix d'achat par {unite}", { unite })}
          aide={
            article
              ? traduire(
                  "Coût moyen des achats. Modifié, il vaut à partir de maintenant ; les prochaines réceptions feront la moyenne avec lui.",
                )
              : traduire("Remplacé par le prix de chaque réception.")
          }
        />
        {aCompter && (
          <ChampQuantiteArticle
            de={de}
            nom="stock"
            libelle={traduire("Stock actuel")}
            aide={traduire(
              "Quantité en réserve aujourd'hui ; laissez vide pour la saisir lors d'un inventaire.",
            )}
          />
        )}
      </div>
    </>
  );
}

interface ProprietesEmballage {
  de: Formulaire<SaisieArticle>;
  /**
   * Serves both as the name of the field and as the key that reads its starting value, so it must
   * be a value of the form that holds the id of an article.
   */
  nom: "emballageId" | "casierId";
  /**
   * Has to be passed even when undefined, so that a caller cannot forget the article to leave out
   * of the list.
   */
  article: Article | undefined;
  libelle: string;
  aide: string;
  /**
   * Label of the empty option, which stands for no packaging.
   */
  aucun: string;
}

/** Nothing shows while there is no returnable packaging to choose. */
function ChampEmballage({ de, nom, article, aucun, ...reste }: ProprietesEmballage) {
  const { articles } = useListes();
  // The value the form opened with, not the current one: packaging that was linked at the start
  // stays on offer even after another has been picked.
  const sien = de.etat.getInitialState().valeurs[nom];
  // Keeps returnable articles, except the one being edited, which cannot be its own packaging.
  // Inactive ones are left out, save the one already linked: if crate A was linked and then
  // deactivated, it is still listed, as the select would otherwise have no option for its value.
  const emballages = articles.filter(
    (autre) => estConsigne(autre) && autre._id !== article?._id && (autre.actif || autre._id === sien),
  );
  // With an empty list the whole field goes, label and help included, which is what lets the
  // surrounding grid collapse.
  if (!emballages.length) return null;
  return (
    <ChampDe de={de} nom={nom} {...reste}>
      {(champ) => (
        <SaisieListe {...champ}>
          <option value="">{aucun}</option>
          {emballages.map((emballage) => (
            <option key={emballage._id} value={emballage._id}>
              {emballage.nom}
            </option>
          ))}
        </SaisieListe>
      )}
    </ChampDe>
  );
}

/**
 * Rendered only for an existing article, since it needs an id to find the products that use it.
 */
function SuiviArticle({ de, article }: { de: Formulaire<SaisieArticle>; article: Article }) {
  const { produits } = useListes();
  const { secteur } = useReglagesCourants();
  // A product counts as soon as one line of its composition names this article; one without a
  // composition gets an empty list and never matches. The names only inform: quantities are
  // changed in the product, and the trade gives the name of the section to go to.
  const noms = produits
    .filter(({ composition = [] }) => composition.some(({ articleId }) => articleId === article._id))
    .map(({ nom }) => nom);
  return (
    <>
      <ChampActif de={de} article={article} />
      {noms.length > 0 && (
        <Encart>
          {traduire(
            "Consommé par : {produits}. La quantité par vente se règle dans la fiche du produit (Gestion › {rubrique}).",
            { produits: noms.join(", "), rubrique: vocabulaireSecteur(secteur).carte },
          )}
        </Encart>
      )}
    </>
  );
}
