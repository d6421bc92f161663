/*
 * Sums up the stock in a band of figures whose content depends on the role. Those who may see
 * costs get the value of the stock, its value at sale and the possible profit; the others get
 * plain counts with no money in them. Both end with the same figure of what to restock, which
 * opens the list. The totals are worked out once from the lines and shared by these parts.
 */
import { Banknote, Layers, Package, PackageX, Tags, TrendingUp } from "lucide-react";
import { memo, useMemo } from "react";
import { voitCouts } from "@/core/access/roles";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { type LigneValeur, totauxValeurStock } from "@/domain/stock/valorisation";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { classes } from "@/ui/theme/classes";
import type { Classement } from "./list/listeArticles";

interface Proprietes {
  /**
   * Decides between amounts and counts; nothing else here depends on it.
   */
  role: string | undefined;
  /** At cost. */
  valeur: number;
  /**
   * One for each article: their number is shown as the articles followed.
   */
  lignes: readonly LigneValeur[];
  classer: Classement;
  /** VAT, in percent. */
  taux: number;
  onVoir: () => void;
}

export const ChiffresStock = memo(function ChiffresStock({
  role,
  valeur,
  lignes,
  classer,
  taux,
  onVoir,
}: Proprietes) {
  // Computed for either role, as the counts below need it too.
  const totaux = useMemo(() => totauxValeurStock(lignes, taux), [lignes, taux]);
  // Low and out are added for the main figure and told apart in its detail: 4 low and 2 out show
  // 6. A single article out is enough for the danger border, which comes before the warning one.
  // With both at 0 the detail says that everything is above the threshold.
  const { bas, epuises } = totaux;
  return (
    <BandeauChiffres libelle={traduire("Chiffres du stock")}>
      {voitCouts(role) ? (
        <Valeurs valeur={valeur} {...totaux} />
      ) : (
        <Comptes {...{ lignes, classer, epuises }} />
      )}
      <Indicateur
        libelle={traduire("À réapprovisionner")}
        onOuvrir={onVoir}
        valeur={formaterEntier(bas + epuises)}
        detail={
          joindre(
            bas > 0 && traduirePluriel(bas, "{n} stock bas", "{n} stocks bas"),
            epuises > 0 && traduirePluriel(epuises, "{n} épuisé", "{n} épuisés"),
          ) || traduire("Tout est au-dessus du seuil")
        }
        icone={PackageX}
        className={classes(
          // A phone shows two or three figures: what runs out is one of them.
          "hover:bg-surface-2 max-sm:plie:order-first",
          epuises > 0 ? "border-danger/50" : bas > 0 && "border-alerte/50",
        )}
      />
    </BandeauChiffres>
  );
});

/**
 * The rate here comes from the totals and is the average margin as a fraction, not the VAT
 * percentage the parent receives under the same name: 0.254 is shown as 25 %. It can be null, and
 * the margin is then left out. Articles without a purchase price are mentioned only when there are
 * some; with neither, a plain explanation takes their place.
 */
function Valeurs({
  valeur,
  valeurVente,
  benefice,
  taux,
  sansCout,
}: ReturnType<typeof totauxValeurStock> & Pick<Proprietes, "valeur">) {
  return (
    <>
      <Indicateur
        accent
        libelle={traduire("Valeur du stock")}
        valeur={formaterMontant(valeur)}
        detail={traduire("Au coût moyen d’achat")}
        icone={Package}
      />
      <Indicateur
        libelle={traduire("Valeur à la vente")}
        valeur={formaterMontant(valeurVente)}
        detail={traduire("Au prix de vente actuel")}
        icone={Banknote}
      />
      <Indicateur
        libelle={traduire("Bénéfice potentiel")}
        valeur={formaterMontant(benefice)}
        detail={
          joindre(
            taux !== null && traduire("Marge moyenne {n} %", { n: Math.round(taux * 100) }),
            sansCout > 0 && traduire("{n} sans prix d’achat", { n: sansCout }),
          ) || traduire("Ventes du stock, coût déduit")
        }
        icone={TrendingUp}
      />
    </>
  );
}

function Comptes({ lignes, classer, epuises }: Pick<Proprietes, "lignes" | "classer"> & { epuises: number }) {
  // Counts main categories, not subcategories. The Set keeps each one once: two articles in
  // different subcategories of one main category and a third filed directly in another give 2.
  const principales = new Set(
    lignes.map(({ article }) => {
      const { principaleId, cle } = classer(article);
      // An article whose class names no main category counts under its own key.
      return principaleId ?? cle;
    }),
  );
  return (
    <>
      <Indicateur
        accent
        libelle={traduire("Articles suivis")}
        valeur={formaterEntier(lignes.length)}
        icone={Package}
      />
      <Indicateur libelle={traduire("Catégories")} valeur={formaterEntier(principales.size)} icone={Layers} />
      <Indicateur
        libelle={traduire("Épuisés")}
        valeur={formaterEntier(epuises)}
        detail={traduire("À réapprovisionner")}
        icone={Tags}
      />
    </>
  );
}
