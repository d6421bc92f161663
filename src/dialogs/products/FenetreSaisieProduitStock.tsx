/*
 * Shows one form for a product and the stock behind it, whether it creates both, starts to follow
 * the stock of an existing product, or changes an article already followed. The records found from
 * the ids decide which of the three it is, and with it the texts and the sections shown. The form
 * object made by `useFormulaire` is handed down to the fields, which read their values from it and
 * write back to it. On submission the entry is checked, then written, and only then are the user
 * and the caller told and the window closed.
 */
import { PackagePlus, Settings2 } from "lucide-react";
import { Link, useNavigate } from "react-router";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { BoutonTaillesCouleurs } from "@/dialogs/articles/BoutonTaillesCouleurs";
import { ChampCodeBarres, ZoneLecteur } from "@/dialogs/articles/ChampCodeBarres";
import { ChampMarque } from "@/dialogs/articles/ChampMarque";
import {
  ChampActif,
  ChampBloquer,
  ChampFournisseur,
  ChampPerissable,
  ChampQuantiteArticle,
  ChampSerie,
  ChampsLot,
  ChampUnite,
} from "@/dialogs/articles/ChampsArticleStock";
import { ChoixPhotoArticle } from "@/dialogs/articles/VignetteArticle";
import { ChoixCategorie } from "@/dialogs/categories/ChoixCategorie";
import { secteurDeBar } from "@/domain/stock/articleSaisi";
import { ETATS_STOCK, produitUnitaireDeArticle } from "@/domain/stock/marges";
import { type EtatStockArticle, stockCourant } from "@/domain/stock/niveaux";
import { quantiteEnStock } from "@/domain/stock/unites";
import { Bouton } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import {
  enregistrerProduitStock,
  type SaisieProduitStock,
  saisieDeProduitStock,
  verifierProduitStock,
} from "./produitStock";
import { SectionDiluants } from "./SectionDiluants";
import { ChampPrixVente, SectionPrixMarge } from "./SectionPrixMarge";

interface Proprietes {
  /** A stock article to change with the product that sells it. */
  articleId?: string;
  /** A product whose stock isn't followed yet. */
  produitId?: string;
  /** Of a new product. */
  categorieId?: string;
  onFermer: () => void;
  /** The person wants an article that isn't sold as it is. */
  onAutreType?: () => void;
  /**
   * Receives the id of the article shown. Without this callback the stock line has no button to
   * adjust.
   */
  onAjuster?: (articleId: string) => void;
  /**
   * Used only when an article exists: a new product, or one not followed yet, has no advanced
   * settings to open.
   */
  onReglages?: (articleId: string) => void;
  /**
   * Called once the write has succeeded, just before `onFermer`. For a new article it is how the
   * caller learns the id.
   */
  onEnregistre?: (articleId: string) => void;
  /** It is being delivered: its first stock comes with the delivery. */
  livre?: boolean;
}

/**
 * The texts of the three states of the form. `titre` is a function in each of them so that the
 * window can call it the same way, though only `suivi` uses the name.
 */
const TEXTES = {
  nouveau: {
    titre: () => traduire("Nouveau produit"),
    bouton: traduire("Créer le produit"),
    fait: traduire("Produit créé"),
  },
  suivi: {
    titre: (nom: string) => traduire("Suivre le stock de {nom}", { nom }),
    bouton: traduire("Suivre le stock"),
    fait: traduire("Stock suivi"),
  },
  modification: {
    titre: () => traduire("Modifier le produit"),
    bouton: traduire("Enregistrer"),
    fait: traduire("Produit modifié"),
  },
};

/** The records that the form works on, as they stand. */
function useFiches({ articleId, produitId }: Pick<Proprietes, "articleId" | "produitId">) {
  // `articleId` wins: the product is then the one that `produitUnitaireDeArticle` finds for the
  // article, and `produitId` is ignored. Both records come from the current lists, so they follow
  // changes made while the window is open.
  const { articles, produits } = useListes();
  return {
    article: articleId ? indexerParId(articles).get(articleId) : undefined,
    produit: articleId
      ? produitUnitaireDeArticle(articleId, produits)
      : indexerParId(produits).get(produitId ?? ""),
  };
}

/**
 * Offered for a new product in the `mode` sector, and only to a role with the `admin` right, as it
 * leads to the administration page. The hook stands before the early return because React needs
 * the same hooks at each render.
 */
function VersModele() {
  const naviguer = useNavigate();
  if (!aDroit(utilisateurCourant().role, "admin")) return null;
  return <BoutonTaillesCouleurs onClick={() => naviguer("/admin?onglet=menu&action=modele")} />;
}

/** A product that is bought and sold as it is, with its stock: one form for both. */
export function FenetreSaisieProduitStock(proprietes: Proprietes) {
  const { categorieId, onFermer, onAutreType, onAjuster, onReglages, onEnregistre, livre } = proprietes;
  const { article, produit } = useFiches(proprietes);
  const { secteur } = useReglagesCourants();
  // Looked up by the article's id. While there is no state for it, the form leaves out the line
  // that shows the stock.
  const etat = useStore(donneesLocales, (donnees) => stockCourant(donnees).get(article?._id ?? ""));
  // The article is tested first because a followed product usually has both records: article and
  // product give `modification`, a product alone `suivi`, neither of them `nouveau`.
  const { titre, bouton, fait } = TEXTES[article ? "modification" : produit ? "suivi" : "nouveau"];
  const formulaire = useFormulaire({
    // The proposed category serves only when there is no product; an existing one is passed whole
    // and brings its own.
    depart: () => saisieDeProduitStock(article, etat, produit ?? { categorieId }, secteur),
    // The products are read from the store at the moment of the check, not from the last render. A
    // product that doesn't exist yet is checked under the id that `fichesSaisies` gives for this
    // `cle`; the same key goes to the write below, so both steps speak of the same record.
    verifier: (saisie, cle) =>
      verifierProduitStock(
        saisie,
        donneesLocales.getState().produits,
        produit?._id ?? fichesSaisies(cle).id("produits"),
      ),
    // The order matters: if the write fails, the await throws and nothing after it runs, so there
    // is no message of success, `onEnregistre` isn't called and the window isn't closed from here.
    enregistrer: async (saisie, cle, avant) => {
      const contexte = { article, produit, secteur, avant, ecrites: fichesSaisies(cle), cle };
      const { fiche, enStock } = await enregistrerProduitStock(saisie, contexte);
      // The detail is made of what was written, not of the records from before: the name of the
      // saved record, the price typed and the stock that the write returned.
      notifier(fait, { detail: joindre(fiche.nom, formaterMontant(saisie.prix), enStock) });
      onEnregistre?.(fiche._id);
      onFermer();
    },
  });
  // What shows depends on the records. The choice of type needs a new product and an
  // `onAutreType`. The first stock is asked only when there is no article and nothing is being
  // delivered, since a delivery brings its own quantity. The switches for an active article and
  // for sale appear only once the article exists.
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="xl"
      icone={PackagePlus}
      titre={titre(produit?.nom ?? "")}
      description={
        article
          ? article.nom
          : traduire("Le produit apparaît aussitôt à la caisse ; chaque vente retire une unité du stock.")
      }
      onFermer={onFermer}
      action={bouton}
      className=""
    >
      <ZoneLecteur de={formulaire}>
        {!article && !produit && onAutreType && <TypeArticle onAutreType={onAutreType} />}
        <SectionFormulaire
          titre={traduire("Produit")}
          actions={secteur === "mode" && !article && !produit && <VersModele />}
        >
          <ChampsProduit
            de={formulaire}
            produit={produit}
            secteur={secteur}
            nouveau={!article}
            aCompter={!article && !livre}
          />
        </SectionFormulaire>
        <SectionPrixMarge de={formulaire} articleId={article?._id} />
        {secteurDeBar(secteur) && (
          <SectionFormulaire titre={traduire("Diluants")}>
            <SectionDiluants de={formulaire} produit={produit} />
          </SectionFormulaire>
        )}
        <SectionFormulaire
          titre={traduire("Stock")}
          actions={
            article &&
            onReglages && (
              <Bouton
                taille="sm"
                variante="fantome"
                icone={Settings2}
                onClick={() => onReglages(article._id)}
              >
                {traduire("Réglages avancés")}
              </Bouton>
            )
          }
        >
          {etat && <EnStock etat={etat} onAjuster={onAjuster} />}
          <ChampsStock de={formulaire} secteur={secteur} />
          {article && (
            <>
              <ChampActif de={formulaire} article={article} />
              <EnVente de={formulaire} />
            </>
          )}
        </SectionFormulaire>
        <p className="text-petit text-encre-3">
          {traduire("Prix de gros, packs, options et disponibilité se règlent dans")}{" "}
          <Link to="/admin?onglet=menu" className="font-medium text-laiton underline">
            {traduire("Gestion › {rubrique}", { rubrique: vocabulaireSecteur(secteur).carte })}
          </Link>
        </p>
      </ZoneLecteur>
    </FenetreFormulaire>
  );
}

/**
 * The choice stays on `vendu` whatever is pressed: this window handles no other type, and it is
 * for the caller to put another one in its place.
 */
const TypeArticle = ({ onAutreType }: { onAutreType: () => void }) => (
  <GroupeChoix
    libelle={traduire("Type d’article")}
    valeur="vendu"
    onChoisir={(type) => {
      // Pressing `vendu` again changes nothing, as it is the type already being typed.
      if (type === "autre") onAutreType();
    }}
    options={[
      {
        id: "vendu",
        libelle: traduire("Produit vendu"),
        detail: traduire("Acheté puis revendu tel quel"),
      },
      {
        id: "autre",
        libelle: traduire("Ingrédient ou fourniture"),
        detail: traduire("Consommé par d’autres articles"),
      },
    ]}
    className="mb-5 grid-cols-1 sm:grid-cols-2"
  />
);

interface ProprietesProduit {
  de: Formulaire<SaisieProduitStock>;
  produit: Produit | undefined;
  secteur: string;
  /**
   * True whenever there is no article, so also for an existing product whose stock starts to be
   * followed. It only decides whether the name takes the focus.
   */
  nouveau: boolean;
  /** Its first stock is typed here. */
  aCompter: boolean;
}

/**
 * The `useValeurs` calls inside the props are hooks. They run at each render because nothing
 * around them is conditional; putting the photo behind a condition would mean moving them above
 * the JSX first.
 */
const ChampsProduit = ({ de, produit, secteur, nouveau, aCompter }: ProprietesProduit) => (
  <>
    <ChoixPhotoArticle
      nom={useValeurs(de, ({ nom }) => nom)}
      photo={useValeurs(de, ({ photo }) => photo)}
      teinteDe={useValeurs(de, ({ categorieId }) => categorieId)}
      onChange={(photo) => de.changer({ photo })}
    />
    <ChampDe de={de} nom="nom" libelle={traduire("Nom")}>
      {(champ) => (
        <SaisieTexte
          {...champ}
          maxLength={60}
          autoFocus={nouveau}
          placeholder={
            secteurDeBar(secteur) ? traduire("Ex. : Castel 65 cl") : traduire("Ex. : Lait en poudre 400 g")
          }
        />
      )}
    </ChampDe>
    <div className="grid gap-4 sm:grid-cols-2">
      <ChampPrixVente de={de} />
      {aCompter && (
        <ChampQuantiteArticle
          de={de}
          nom="stock"
          libelle={traduire("Stock de départ")}
          aide={traduire("Quantité en réserve aujourd’hui ; vide : à compter plus tard.")}
        />
      )}
    </div>
    <ChoixCategorie de={de} variante={produit?.variante} />
    <ChampMarque de={de} aide={traduire("Facultative ; les marques déjà saisies sont proposées.")} />
    <ChampCodeBarres de={de} />
  </>
);

/**
 * A component of its own, so that its hook belongs to it: the window shows it only for an existing
 * article, and calling `useValeurs` there under that condition would break the order of hooks.
 */
const EnVente = ({ de }: { de: Formulaire<SaisieProduitStock> }) => (
  <InterrupteurAide
    titre={traduire("Disponible à la vente")}
    aide={traduire("Un article masqué n'apparaît plus dans la prise de commande.")}
    actif={useValeurs(de, ({ enVente }) => enVente)}
    onChange={(enVente) => de.changer({ enVente })}
  />
);

interface ProprietesEnStock {
  etat: EtatStockArticle;
  onAjuster: ((articleId: string) => void) | undefined;
}

/**
 * Only shows the state it is given: the quantity goes through `quantiteEnStock`, and `statut`
 * picks both the tone and the label from `ETATS_STOCK`, so each status needs an entry there.
 * Nothing here is part of the form: a correction leaves through `onAjuster`, with the article's
 * id.
 */
const EnStock = ({ etat, onAjuster }: ProprietesEnStock) => (
  <div className="flex flex-wrap items-center gap-3 rounded-xl bg-surface-2 px-3.5 py-3">
    <span className="mr-auto">
      <span className="block text-xs text-encre-3">{traduire("En stock")}</span>
      <span className="chiffres font-semibold">{quantiteEnStock(etat)}</span>
    </span>
    <Pastille ton={ETATS_STOCK[etat.statut].ton} point>
      {ETATS_STOCK[etat.statut].libelle}
    </Pastille>
    {onAjuster && (
      <Bouton taille="sm" onClick={() => onAjuster(etat.article._id)}>
        {traduire("Ajuster")}
      </Bouton>
    )}
  </div>
);

interface ProprietesStock {
  de: Formulaire<SaisieProduitStock>;
  secteur: string;
}

/**
 * The serial field shows in the `electronique` sector, and elsewhere only while `serie` is on. The
 * hook must stay to the left of `||`: on the right it would be skipped whenever the sector
 * matches, and a change of sector would alter the number of hooks between two renders.
 */
const ChampsStock = ({ de, secteur }: ProprietesStock) => (
  <>
    <div className="grid gap-4 sm:grid-cols-2">
      <ChampUnite de={de} />
      <ChampQuantiteArticle
        de={de}
        nom="seuil"
        libelle={traduire("Seuil d'alerte")}
        aide={traduire("En dessous : « stock bas », signalé partout.")}
      />
      <ChampFournisseur de={de} />
    </div>
    <ChampBloquer de={de} vendu />
    <ChampsLot de={de} />
    <ChampPerissable de={de} />
    {(useValeurs(de, ({ serie }) => serie) || secteur === "electronique") && <ChampSerie de={de} />}
  </>
);
