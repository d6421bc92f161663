/*
 * Draws the card of articles that run low, from figures already worked out by its caller. The
 * count drives the subtitle, the link and the choice between the list and the empty state, while
 * each row looks up only its picture and its labels.
 */
import { Package } from "lucide-react";
import { useDroit } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { VignetteArticle } from "@/dialogs/articles/VignetteArticle";
import type { StockSuivi } from "@/domain/reports/tableauDeBord";
import { ETATS_STOCK, produitUnitaireDeArticle } from "@/domain/stock/marges";
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Pastille } from "@/ui/blocks/Pastille";

/**
 * aSurveiller is the full count and premiers the entries to draw. They are separate values: the
 * heading gives the first, even where the list is shorter.
 */
export function CarteStockASurveiller({ aSurveiller, premiers }: StockSuivi) {
  // Governs the link to the stock screen only; the card and its rows are shown without this right.
  const voitStock = useDroit("stock.voir");
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={Package}
        titre={traduire("Stock à surveiller")}
        sousTitre={
          aSurveiller
            ? traduirePluriel(
                aSurveiller,
                "{n} article à réapprovisionner",
                "{n} articles à réapprovisionner",
              )
            : traduire("Niveaux au-dessus des seuils d’alerte")
        }
        actions={
          voitStock &&
          aSurveiller > 0 && <LienBouton to="/stock?filtre=alerte">{traduire("Voir tout")}</LienBouton>
        }
      />
      {aSurveiller === 0 ? (
        <EtatVide
          icone={Package}
          titre={traduire("Tout est en stock")}
          description={traduire("Aucun article sous son seuil d’alerte.")}
        />
      ) : (
        <ul className="divide-y divide-trait px-4">
          {premiers.map((etat) => (
            <ArticleASurveiller key={etat.article._id} etat={etat} />
          ))}
        </ul>
      )}
    </CadreCarte>
  );
}

/**
 * One row: picture, name, what is left and a badge for the state.
 */
function ArticleASurveiller({ etat: { article, quantite, statut } }: { etat: EtatStockArticle }) {
  // The photo belongs to a product, not to the article, so it is looked up in the products through
  // the article's identifier. When none is found, the picture is drawn from the name and the
  // family.
  const { produits } = useListes();
  const { _id, nom, famille, unite, seuil } = article;
  // Written with the article's own unit, like the threshold beside it, so that both can be
  // compared at a glance. With no threshold, or one of 0, this text stands alone.
  const reste = quantiteAvecUnite(quantite, unite);
  // Wording and colour come from one table indexed by statut, so a new state needs its entry
  // there.
  const { libelle, ton } = ETATS_STOCK[statut];
  return (
    <li className="flex items-center gap-3 py-2.5">
      <VignetteArticle
        nom={nom}
        photo={produitUnitaireDeArticle(_id, produits)?.photo}
        teinteDe={famille}
        categorie={famille}
      />
      <div className="min-w-0 flex-1">
        <p className="text-sm font-medium wrap-anywhere">{nom}</p>
        <p className="text-xs text-encre-3">
          {seuil
            ? traduire("{quantite} · seuil {seuil}", {
                quantite: reste,
                seuil: quantiteAvecUnite(seuil, unite),
              })
            : reste}
        </p>
      </div>
      <Pastille ton={ton} point>
        {libelle}
      </Pastille>
    </li>
  );
}
