/*
 * Creates or changes a product in a side panel. One form is shared by all the sections, which read
 * and write its values directly, so a choice in one section can change a label or a field in
 * another. The modules and the trade of the business decide which fields appear and in which order
 * the sections come. On submit the entry is checked against the local catalogue, then written,
 * then announced, and the panel closes only after the write has succeeded.
 */
import { Tag } from "lucide-react";
import { useStore } from "zustand";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { BoutonTaillesCouleurs } from "@/dialogs/articles/BoutonTaillesCouleurs";
import { ChampCodeBarres, ZoneLecteur } from "@/dialogs/articles/ChampCodeBarres";
import { ChampMarque } from "@/dialogs/articles/ChampMarque";
import { ChoixPhotoArticle } from "@/dialogs/articles/VignetteArticle";
import { ChoixCategorie } from "@/dialogs/categories/ChoixCategorie";
import { type SaisieProduit, saisieDeProduit, verifierProduit } from "@/domain/catalogue/produitSaisi";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { Suite } from "@/ui/blocks/FenetreOuverte";
import { CorpsIndexe } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import type { FenetreMenu } from "../fenetres";
import { ChampDuree, ChampGarantie, ChampParc, FicheMedicament } from "./ChampsProduitSecteur";
import { ChampsVente, libellePrix } from "./ChampsVente";
import { enregistrerProduitSaisi } from "./enregistrerProduitSaisi";
import { SectionOptions } from "./SectionOptions";
import { SectionSuiviStock } from "./SectionSuiviStock";

/**
 * Each id serves twice, for the index and for the section it leads to, so both must take it from
 * here.
 */
const SECTIONS = {
  article: { id: "produit-article", libelle: traduire("Article") },
  stock: { id: "produit-stock", libelle: traduire("Stock") },
  options: { id: "produit-options", libelle: traduire("Options") },
  vente: { id: "produit-vente", libelle: traduire("À la caisse") },
};
/**
 * Follows the order declared above, which is the order of the body when the house serves meals.
 * The other list follows the body without meals, where the options come last. Moving a section
 * means changing the matching list too.
 */
const INDEX = Object.values(SECTIONS);
/** Few shops ask anything. */
const INDEX_BOUTIQUE = [SECTIONS.article, SECTIONS.stock, SECTIONS.vente, SECTIONS.options];

interface Proprietes extends Suite<FenetreMenu> {
  /** The one to change, or what a new one starts with. */
  produit: Partial<Produit>;
}

export function FenetreSaisieProduit({ produit, onFermer, ouvrir }: Proprietes) {
  const { modules, secteur } = useReglagesCourants();
  // Shop and restaurant are separate modules, tested one by one: nothing here stops both from
  // being on, or neither.
  const boutique = modules.includes("epicerie");
  const formulaire = useFormulaire({
    depart: () => saisieDeProduit(produit),
    // The entry is compared with the products as they stand at that moment, read straight from the
    // store. A new product has no id yet, so it gets one from fichesSaisies under the same key
    // that the save uses.
    verifier: (saisie, cle) =>
      verifierProduit(
        { ...saisie, _id: saisie._id ?? fichesSaisies(cle).id("produits") },
        donneesLocales.getState().produits,
        boutique,
      ),
    enregistrer: async (saisie, cle, avant) => {
      // The notice uses the name and price that the writer returns, not the typed ones. If the
      // writing fails, neither the notice nor the closing below is reached, and the entry stays on
      // screen.
      const { nom, prix } = await enregistrerProduitSaisi(saisie, avant, fichesSaisies(cle));
      notifier(saisie._id ? traduire("Article modifié") : traduire("Article ajouté"), {
        detail: joindre(
          nom,
          formaterMontant(prix),
          estRelieServeur() && traduire("mis à jour sur tous les postes"),
        ),
      });
      onFermer();
    },
  });
  const { article, stock, options, vente } = SECTIONS;
  const menu = modules.includes("restauration");
  // Built once and placed at one of two spots in the body: before the sale section when the house
  // serves meals, after it otherwise.
  const sectionOptions = (
    <SectionFormulaire
      id={options.id}
      titre={traduire("Options à la commande")}
      description={
        menu
          ? traduire("Cuisson, accompagnement, service… proposés au serveur à chaque commande.")
          : traduire("Ce qui est demandé au client à chaque vente de cet article.")
      }
    >
      <SectionOptions de={formulaire} menu={menu} />
    </SectionFormulaire>
  );
  // Sizes and colours are offered only for a new product in the fashion trade. That button opens
  // another window and hands over nothing but the starting category, not what has been typed
  // since.
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      icone={Tag}
      titre={produit._id ? traduire("Modifier l'article") : traduire("Nouvel article")}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire} className="">
        <CorpsIndexe sections={menu ? INDEX : INDEX_BOUTIQUE}>
          <ZoneLecteur de={formulaire}>
            <SectionFormulaire
              id={article.id}
              titre={article.libelle}
              actions={
                secteur === "mode" &&
                !produit._id && (
                  <BoutonTaillesCouleurs
                    onClick={() => ouvrir({ genre: "modele", categorieId: produit.categorieId })}
                  />
                )
              }
            >
              <ChampsArticle
                de={formulaire}
                variante={produit.variante}
                modules={modules}
                secteur={secteur}
              />
            </SectionFormulaire>
            <SectionFormulaire id={stock.id} titre={stock.libelle}>
              <SectionSuiviStock de={formulaire} menu={menu} />
            </SectionFormulaire>
            {menu && sectionOptions}
            <SectionFormulaire id={vente.id} titre={vente.libelle}>
              <ChampCodeBarres de={formulaire} />
              <ChampsVente de={formulaire} boutique={boutique} />
            </SectionFormulaire>
            {!menu && sectionOptions}
          </ZoneLecteur>
        </CorpsIndexe>
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesArticle extends Pick<Partial<Produit>, "variante"> {
  de: Formulaire<SaisieProduit>;
  modules: readonly string[];
  secteur: string;
}

const SECTEURS_GARANTIE = ["electronique", "auto", "batiment"];

function ChampsArticle({ de, variante, modules, secteur }: ProprietesArticle) {
  // The last test keeps the field for a product that already has a warranty, whatever the trade.
  // It reads the initial state and not the current one: a product stored with 12 months keeps its
  // field while the user clears it, where a test on the current value would make the input vanish
  // under the cursor.
  const garantie =
    modules.includes("atelier") ||
    SECTEURS_GARANTIE.includes(secteur) ||
    !!de.etat.getInitialState().valeurs.garantieMois;
  // The price label is computed from the whole entry, so it changes as soon as the way of selling
  // does. The name takes the focus only for a new product. The useValeurs calls inside this markup
  // are hooks and must run at each render, so they can't move under one of the conditions.
  return (
    <>
      <Photo de={de} />
      <ChampDe de={de} nom="nom" libelle={traduire("Nom")}>
        {(champ) => <SaisieTexte {...champ} autoFocus={!de.etat.getInitialState().valeurs._id} />}
      </ChampDe>
      <ChampDe de={de} nom="prix" libelle={useValeurs(de, libellePrix)}>
        {(champ) => <SaisieSomme {...champ} />}
      </ChampDe>
      {modules.includes("agenda") && <ChampDuree de={de} />}
      {secteur === "sante" && <FicheMedicament de={de} />}
      {modules.includes("evenements") && <ChampParc de={de} />}
      {garantie && <ChampGarantie de={de} />}
      <Categorie de={de} variante={variante} restauration={modules.includes("restauration")} />
      <ChampMarque de={de} aide={traduire("Facultative : filtre de la liste, recherche à la caisse.")} />
      <InterrupteurAide
        titre={traduire("Disponible à la vente")}
        aide={traduire("Un article masqué n'apparaît plus dans la prise de commande.")}
        actif={useValeurs(de, ({ actif }) => actif)}
        onChange={(actif) => de.changer({ actif })}
      />
      <InterrupteurAide
        titre={traduire("Code d’un responsable à la commande")}
        aide={traduire(
          "Articles chers ou sensibles : un responsable valide chaque commande ; le journal la garde.",
        )}
        actif={useValeurs(de, ({ validation }) => validation)}
        onChange={(validation) => de.changer({ validation })}
      />
    </>
  );
}

/**
 * Subscribes on its own to the name, the photo and the category, so the picture follows the typing
 * without ChampsArticle having to listen to the name.
 */
const Photo = ({ de }: { de: Formulaire<SaisieProduit> }) => (
  <ChoixPhotoArticle
    nom={useValeurs(de, ({ nom }) => nom)}
    photo={useValeurs(de, ({ photo }) => photo)}
    teinteDe={useValeurs(de, ({ categorieId }) => categorieId)}
    onChange={(photo) => de.changer({ photo })}
  />
);

interface ProprietesCategorie extends Pick<ProprietesArticle, "de" | "variante"> {
  restauration: boolean;
}

function Categorie({ de, variante, restauration }: ProprietesCategorie) {
  const categorieId = useValeurs(de, (valeurs) => valeurs.categorieId);
  // The selector returns the category itself and not the index built on the way, so a change
  // elsewhere in the store causes no new render through it. An id that matches no category gives
  // undefined, and the line about the station is left out.
  const categorie = useStore(donneesLocales, ({ categories }) => indexerParId(categories).get(categorieId));
  const { nom } = useStationsCourantes();
  // The station shown is the one of the category, and a category without one falls back to the
  // bar.
  return (
    <div>
      <ChoixCategorie de={de} variante={variante} />
      {restauration && categorie && (
        <p className="mt-1.5 text-xs text-encre-3">
          {traduire("Préparé : {poste} (poste de la catégorie).", { poste: nom(categorie.station || "bar") })}
        </p>
      )}
    </div>
  );
}
