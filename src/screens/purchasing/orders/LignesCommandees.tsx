/*
 * Lays out the lines of an order as a table that sets the ordered quantity against what was
 * delivered and what remains. The lines come from the order itself, while delivered and remaining
 * quantities are looked up by article id in the maps of its state. An article that no longer
 * exists keeps its row under a replacement name.
 */
import { useMemo } from "react";
import type { Article } from "@/core/data/documents/catalogue";
import type { LigneBonCommande } from "@/core/data/documents/stock";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterNombre, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { bonAttendu, type EtatBonCommande } from "@/domain/purchasing/bonsCommande";
import { texteQuantiteLot, uniteAccordee } from "@/domain/stock/unites";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

type Articles = ReadonlyMap<string, Article>;

const colonnesLignes = (
  etat: EtatBonCommande,
  articles: Articles,
  couts: boolean,
): readonly Colonne<LigneBonCommande>[] => [
  {
    cle: "article",
    titre: traduire("Article"),
    // A missing or zero cost shows nothing. Others are rounded to a whole number for display, so
    // 1250.4 reads as 1250; the unit is added if the article is still on record.
    cellule: ({ articleId, cout }) => {
      const article = articles.get(articleId);
      return (
        <span className="block py-1 wrap-anywhere">
          {article?.nom ?? traduire("Article supprimé")}
          {couts && !!cout && (
            <span className="chiffres block text-xs font-normal text-encre-3">
              {formaterMontant(Math.round(cout))}
              {article && ` / ${uniteAccordee(article.unite, 1)}`}
            </span>
          )}
        </span>
      );
    },
  },
  {
    cle: "commande",
    titre: traduire("Commandé"),
    cellule: ({ articleId, quantite }) => texteQuantiteLot(quantite, articles.get(articleId)),
    droite: true,
    largeur: 12,
  },
  {
    cle: "livre",
    titre: traduire("Livré¦quantité"),
    // An article absent from the map has had no delivery and reads 0, without the colour that
    // marks a receipt.
    cellule: ({ articleId }) => {
      const recu = etat.recu.get(articleId) ?? 0;
      return <span className={recu > 0 ? "text-succes" : undefined}>{formaterNombre(recu)}</span>;
    },
    droite: true,
    largeur: 5,
  },
  {
    cle: "reste",
    titre: traduire("À livrer"),
    // Remainders within the tolerance leave the cell empty, so the residue of decimal arithmetic
    // doesn't look like a missing delivery. Above it the figure is always shown, but coloured as
    // an alert only while the order is still awaited.
    cellule: ({ articleId }) => {
      const reste = etat.reste.get(articleId) ?? 0;
      return (
        reste > TOLERANCE_QUANTITE && (
          <span className={bonAttendu(etat) ? "text-alerte" : undefined}>{formaterNombre(reste)}</span>
        )
      );
    },
    droite: true,
    largeur: 5.5,
  },
];

/**
 * Unique as long as an order has one line for an article; the delivered and remaining maps rest on
 * the same id.
 */
const cle = ({ articleId }: LigneBonCommande) => articleId;

interface Proprietes {
  etat: EtatBonCommande;
  articles: Articles;
  couts: boolean;
}

export function LignesCommandees({ etat, articles, couts }: Proprietes) {
  // Keeps the same column array between renders until the state, the articles or the cost right
  // change.
  const colonnes = useMemo(() => colonnesLignes(etat, articles, couts), [etat, articles, couts]);
  return (
    <Tableau
      libelle={traduire("Articles")}
      colonnes={colonnes}
      lignes={etat.bon.lignes}
      cle={cle}
      vide={null}
    />
  );
}
