/*
 * Lays out the key figures of one article as tiles, all taken from a single valued line. The level
 * is shown to everybody, while worth and margins depend on the role's right to see costs. Price
 * and margin tiles also need a product that sells the article. The tiles compute only roundings
 * and the potential profit, and take the rest from the line.
 */
import { voitCouts } from "@/core/access/roles";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { ETATS_STOCK, qualiteMarge } from "@/domain/stock/marges";
import { enConditionnements, quantiteAvecUnite, quantiteEnStock, uniteAccordee } from "@/domain/stock/unites";
import type { LigneValeur } from "@/domain/stock/valorisation";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Indicateur } from "@/ui/blocks/Indicateur";
import { GrandChiffre } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";
import { JaugeStock } from "../list/JaugeStock";

interface Proprietes {
  ligne: LigneValeur;
  role: string | undefined;
}

/** What there is of an article, what it is worth, and what it sells for. */
export function ChiffresArticle({ ligne, role }: Proprietes) {
  const { article, produit } = ligne;
  // One flag guards both the value and the margins. Without it, the second tile tells whether
  // selling at zero stock is blocked, which reveals no cost.
  const couts = voitCouts(role);
  return (
    <div className="grid grid-cols-2 gap-3">
      <Niveau {...ligne} />
      {couts ? (
        <Valeur {...ligne} />
      ) : (
        <Indicateur
          libelle={traduire("Vente sans stock")}
          valeur={article.bloquer ? traduire("Bloquée à zéro") : traduire("Autorisée")}
        />
      )}
      {produit && (
        <Indicateur
          libelle={traduire("Prix de vente")}
          valeur={formaterMontant(produit.prix)}
          detail={traduire("À la caisse : {nom}", { nom: produit.nom })}
        />
      )}
      {produit && couts && <Marges {...ligne} />}
    </div>
  );
}

/**
 * The wide tile that spans both columns. Label and tone come from the status, and only the
 * sold-out status turns the figure red.
 */
function Niveau({ etat, article }: LigneValeur) {
  const { quantite, statut } = etat;
  const { libelle, ton } = ETATS_STOCK[statut];
  // The same quantity told in packs. The line under the figure is left out when this gives nothing
  // to show.
  const lot = enConditionnements(quantite, article.conditionnement);
  return (
    <CadreCarte className="col-span-2 flex flex-wrap items-center gap-x-6 gap-y-3 p-4">
      <div className="min-w-32 flex-1">
        <span className="text-petit text-encre-2">{traduire("En stock")}</span>
        <GrandChiffre
          valeur={quantiteEnStock(etat)}
          taille="3xl"
          className={classes("leading-9", statut === "epuise" && "text-danger")}
        />
        {lot && <span className="text-petit text-encre-3">{traduire("soit {lot}", { lot })}</span>}
      </div>
      <div className="min-w-40 flex-1">
        <Pastille ton={ton} point>
          {libelle}
        </Pastille>
        <JaugeStock etat={etat} className="mt-2.5 mb-1.5" />
        <span className="text-xs text-encre-3">
          {traduire("Seuil d'alerte : {quantite}", {
            quantite: quantiteAvecUnite(article.seuil, article.unite),
          })}
        </span>
      </div>
    </CadreCarte>
  );
}

/**
 * What the stock is worth, with the average cost beneath. An average of 0 is read as a purchase
 * price that isn't known.
 */
function Valeur({ etat: { valeur, cout, coutMoyen }, article }: LigneValeur) {
  // Rounded before they are compared, so the last purchase shows only if it would read
  // differently. An average of 249.6 and a last price of 250.3 both read 250, and the second is
  // left out.
  const [moyen, dernier] = [Math.round(coutMoyen), Math.round(cout)];
  return (
    <Indicateur
      accent
      libelle={article.consigne ? traduire("Valeur des consignes") : traduire("Valeur du stock")}
      valeur={formaterMontant(valeur)}
      detail={joindre(
        coutMoyen
          ? traduire("Coût moyen : {prix} par {unite}", {
              prix: formaterMontant(moyen),
              unite: uniteAccordee(article.unite, 1),
            })
          : traduire("Prix d'achat inconnu"),
        cout > 0 &&
          dernier !== moyen &&
          traduire("Dernier achat : {prix}", { prix: formaterMontant(dernier) }),
      )}
    />
  );
}

/**
 * Margin on one unit, and on all that is in stock. With no margin, the figures become dashes and
 * the first tile says that the purchase price is unknown.
 */
function Marges({ etat: { quantite }, article, marge }: LigneValeur) {
  const faible = marge && qualiteMarge(marge.taux) === "faible";
  // The potential profit multiplies the exact margin and rounds last: 12.4 over 10 units gives
  // 124, where rounding first would give 120. At zero stock or below it shows a dash, since there
  // is nothing left to sell.
  return (
    <>
      <Indicateur
        libelle={traduire("Marge par {unite}", { unite: uniteAccordee(article.unite, 1) })}
        valeur={
          marge ? (
            <span className={marge.montant < 0 ? "text-danger" : undefined}>
              {formaterMontant(Math.round(marge.montant))}
            </span>
          ) : (
            "—"
          )
        }
        detail={
          marge
            ? traduire("{n} % du prix hors taxe", { n: formaterNombre(Math.round(marge.taux * 100)) })
            : traduire("Prix d'achat inconnu")
        }
      />
      <Indicateur
        libelle={traduire("Bénéfice potentiel")}
        valeur={marge && quantite > 0 ? formaterMontant(Math.round(marge.montant * quantite)) : "—"}
        detail={
          marge &&
          (faible ? traduire("Marge faible : revoir le prix ?") : traduire("Si tout le stock est vendu"))
        }
      />
    </>
  );
}
