/*
 * Assembles the side panel of one article from live local data. The level is looked up by id,
 * valued against the products and the tax rates, and the resulting line is handed down to the
 * figures, the calculation and the footer. The history and packaging parts receive just the
 * article and fetch their own lists. Buttons don't change data here: they ask the caller, through
 * ouvrir, for another window.
 */
import { PackagePlus, Pencil, SlidersHorizontal } from "lucide-react";
import type { ReactNode } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { tauxTva, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { VignetteArticle } from "@/dialogs/articles/VignetteArticle";
import { stockCourant } from "@/domain/stock/niveaux";
import { uniteAccordee } from "@/domain/stock/unites";
import { type LigneValeur, valoriserArticle } from "@/domain/stock/valorisation";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { SuiteFenetre } from "../fenetres";
import { CalculStock } from "./CalculStock";
import { ChiffresArticle } from "./ChiffresArticle";
import { HistoriqueArticle } from "./HistoriqueArticle";
import { EmballagesArticle, UtilisationsArticle } from "./LiensArticle";

/** Everything about one article: how much there is and why, what it earns, and what happened to it. */
export function FenetreArticle({ articleId, onFermer, ouvrir }: SuiteFenetre & { articleId: string }) {
  const role = useRole();
  // The selector returns this article's entry alone, so the store triggers a new render when that
  // entry changes, not at each change of the data.
  const etat = useStore(donneesLocales, (donnees) => stockCourant(donnees).get(articleId));
  const produits = useStore(donneesLocales, (donnees) => donnees.produits);
  const taux = tauxTva(useReglagesCourants());
  // The id may have no stock entry, in which case nothing is drawn. This return must stay below
  // the hooks, as React needs them called in the same order at each render.
  if (!etat) return null;
  const ligne = valoriserArticle(etat, produits, taux);
  // These are two different links: produit is the one that sells the article, and utilisations are
  // the products listed as drawing on it. The picture comes from the first, or else from the first
  // of the others that has one.
  const { article, produit, utilisations } = ligne;
  const { nom, famille, unite, conditionnement, actif } = article;
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      titre={nom}
      description={joindre(
        famille,
        traduire("compté en {unite}", { unite: uniteAccordee(unite, 2) }),
        conditionnement &&
          traduire("{lot} de {n}", {
            lot: uniteAccordee(conditionnement.nom, 1),
            n: conditionnement.quantite,
          }),
        !actif && traduire("archivé"),
      )}
      vignette={
        <VignetteArticle
          nom={nom}
          photo={produit?.photo ?? utilisations.find(({ photo }) => photo)?.photo}
          teinteDe={famille}
          className="size-11 rounded-lg"
        />
      }
      onFermer={onFermer}
      pied={<Actions ligne={ligne} role={role} ouvrir={ouvrir} />}
    >
      <div className="flex flex-col gap-6">
        <ChiffresArticle ligne={ligne} role={role} />
        <Section titre={traduire("Calcul du stock")}>
          <CalculStock etat={ligne.etat} />
        </Section>
        <EmballagesArticle article={article} />
        {utilisations.length > 0 && (
          <Section titre={traduire("Retiré du stock par")}>
            <UtilisationsArticle article={article} produits={utilisations} />
          </Section>
        )}
        <Section titre={traduire("Historique")}>
          <HistoriqueArticle article={article} />
        </Section>
      </div>
    </Fenetre>
  );
}

const Section = ({ titre, children }: { titre: string; children: ReactNode }) => (
  <section>
    <h3 className="mb-2 text-titre font-semibold">{titre}</h3>
    {children}
  </section>
);

/**
 * Borrows the type of ouvrir from the window's own properties, so that both accept the same
 * requests.
 */
interface ProprietesActions extends Pick<SuiteFenetre, "ouvrir"> {
  ligne: LigneValeur;
  role: string | undefined;
}

/**
 * The footer buttons, each shown according to rights and to whether the article is active. Editing
 * ignores the active state, so an administrator can still open an archived article's form.
 */
function Actions({ ligne: { article, produit }, role, ouvrir }: ProprietesActions) {
  const articleId = article._id;
  // An article tied to a product is edited through the product's form, any other through its own.
  const formulaire = produit ? "produit" : "modifier";
  const recoit = article.actif && aDroit(role, "stock.mouvement");
  // The right to count is enough to adjust, but not to receive. With "stock.inventaire" alone, the
  // adjust button opens in "comptage" mode and the reception button is absent. With
  // "stock.mouvement", it opens in "entree" mode and both show. An archived article has neither.
  const ajuste = recoit || (article.actif && aDroit(role, "stock.inventaire"));
  return (
    <>
      {aDroit(role, "admin") && (
        <Bouton icone={Pencil} onClick={() => ouvrir({ genre: formulaire, articleId })}>
          {traduire("Modifier")}
        </Bouton>
      )}
      {ajuste && (
        <Bouton
          icone={SlidersHorizontal}
          onClick={() => ouvrir({ genre: "ajuster", articleId, mode: recoit ? "entree" : "comptage" })}
        >
          {traduire("Ajuster le stock")}
        </Bouton>
      )}
      {recoit && (
        <Bouton
          variante="principal"
          icone={PackagePlus}
          onClick={() => ouvrir({ genre: "reception", articleId })}
        >
          {traduire("Réception")}
        </Bouton>
      )}
    </>
  );
}
