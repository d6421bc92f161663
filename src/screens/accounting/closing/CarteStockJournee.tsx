/*
 * Draws the stock card of one business day: a band of amounts at cost, a warning about items below
 * zero and a table of movements per item. Two moments meet here. The flow in `stock` and the
 * amounts in `valeurs` belong to the day, while the levels come from the current lists, so the
 * warning and the last column speak of now. `couts` decides whether amounts at cost appear, in the
 * band as well as under each item name. When no item is followed, one sentence replaces everything
 * below the header.
 */
import { Package } from "lucide-react";
import { type ReactNode, useMemo } from "react";
import type { ClotureJournee } from "@/core/data/documents/caisse";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEcart, formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { compterArticles, formaterNombre } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { tonEcart } from "@/dialogs/till/BilanCaisse";
import type { FluxArticle, FluxStock } from "@/domain/stock/fluxStock";
import { type EtatsStock, stockCourant } from "@/domain/stock/niveaux";
import { MOTIFS_PERTE, uniteAccordee } from "@/domain/stock/unites";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { DebutListe } from "@/ui/blocks/DebutListe";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  stock: FluxStock;
  /** As the closing froze them. */
  valeurs: ClotureJournee["stock"];
  /** The person sees what the stock costs. */
  couts: boolean;
}

const ARTICLES_MONTRES = 8;
/**
 * The warning joins at most this many names: with 7 negative items it lists 5 and adds an
 * ellipsis, with exactly 5 it adds nothing.
 */
const NOMS_MONTRES = 5;
const COULEURS = { succes: undefined, alerte: "text-alerte", danger: "text-danger" } as const;
/**
 * A gap whose tone is `succes` maps to no class, so it keeps the colour of the surrounding text.
 */
const couleurEcart = (ecart: number) => COULEURS[tonEcart(ecart)];

/** What the day took from the stock and brought to it. */
export function CarteStockJournee({ stock, valeurs, couts }: Proprietes) {
  // The columns below are memoized on this map, so they are rebuilt whenever another map object
  // comes back.
  const etats = stockCourant(useListes());
  // Inactive items and those marked `consigne` do not count as followed. If nothing else is left
  // the table is not drawn, even when `stock.articles` holds rows.
  const suivis = [...etats.values()].filter(({ article }) => article.actif && !article.consigne);
  // Tests the present quantity, not the one of the day, so looking at an older day still warns
  // about items that are negative now. An item at exactly 0 is left out.
  const negatifs = suivis.filter(({ quantite }) => quantite < 0).map(({ article }) => article.nom);
  const colonnes = useMemo(() => colonnesDe(etats, couts), [etats, couts]);
  return (
    <CadreCarte className="overflow-clip">
      <EnteteCarte
        icone={Package}
        titre={traduire("Stock de la journée")}
        sousTitre={
          couts &&
          (valeurs
            ? traduire("Valeurs au coût, figées à la clôture")
            : traduire("Consommé par les ventes, reçu, pertes et inventaires, au coût"))
        }
      />
      {suivis.length === 0 ? (
        <p className="px-4 py-3 text-petit text-encre-3">
          {traduire("Le stock n’est pas suivi dans cet établissement : rien à vérifier.")}
        </p>
      ) : (
        <>
          {couts && <ValeursStock stock={stock} valeurs={valeurs ?? stock.valeurs} />}
          {negatifs.length > 0 && (
            <Encart ton="alerte" className="m-4">
              {traduire(
                "Stock négatif en ce moment : {articles}. Des ventes ont dépassé le stock enregistré : réception oubliée, ou composition à vérifier.",
                {
                  articles:
                    negatifs.slice(0, NOMS_MONTRES).join(", ") + (negatifs.length > NOMS_MONTRES ? "…" : ""),
                },
              )}
            </Encart>
          )}
          <DebutListe
            elements={stock.articles}
            nombre={ARTICLES_MONTRES}
            voirTout={traduirePluriel(stock.articles.length, "Voir l’article", "Voir les {n} articles")}
          >
            {(montres) => (
              <Tableau
                libelle={traduire("Stock de la journée")}
                colonnes={colonnes}
                lignes={montres}
                cle={cle}
                vide={
                  <p className="px-4 py-3 text-petit text-encre-3">
                    {traduire("Aucun mouvement de stock suivi ce jour-là.")}
                  </p>
                }
              />
            )}
          </DebutListe>
        </>
      )}
    </CadreCarte>
  );
}

/**
 * The four amounts come from `valeurs`, which the card fills with the frozen figures when the
 * closing has them and with those of the flow otherwise. The details under them (number of items
 * sold, loss reasons, number of inventories) come from `stock` in both cases.
 */
function ValeursStock({ stock, valeurs }: { stock: FluxStock; valeurs: FluxStock["valeurs"] }) {
  const { articles, pertesParMotif, inventaires } = stock;
  // Counts items, not units: one item sold 12 times adds 1, and an item that was only received or
  // lost adds nothing.
  const vendus = articles.filter(({ vendu }) => vendu > 0).length;
  // Sorting works in place, so the pairs are copied first and the prop keeps its order. The
  // costliest reason comes first: losses of 500 and 2,000 are listed as 2,000, then 500.
  const motifs = [...pertesParMotif].sort(([, a], [, b]) => b - a);
  return (
    <BandeauChiffres
      libelle={traduire("Stock de la journée")}
      className="p-4 serre:rounded-none serre:border-0 serre:border-b serre:px-0 serre:shadow-none"
    >
      <Indicateur
        libelle={traduire("Consommé par les ventes")}
        valeur={formaterMontant(valeurs.vendu)}
        detail={compterArticles(vendus)}
      />
      <Indicateur
        libelle={traduire("Reçu")}
        valeur={formaterMontant(valeurs.recu)}
        detail={traduire("Réceptions et transferts")}
      />
      <Indicateur
        libelle={traduire("Pertes déclarées")}
        valeur={
          <span className={classes(valeurs.pertes > 0 && "text-alerte")}>
            {formaterMontant(valeurs.pertes)}
          </span>
        }
        detail={
          joindre(
            ...motifs.map(([motif, valeur]) => `${MOTIFS_PERTE[motif]} ${montantDansPhrase(valeur)}`),
          ) || traduire("Aucune")
        }
      />
      <Indicateur
        libelle={traduire("Écart d’inventaire")}
        valeur={
          <span className={couleurEcart(valeurs.ecartInventaire)}>
            {formaterEcart(valeurs.ecartInventaire)}
          </span>
        }
        detail={
          inventaires
            ? traduirePluriel(inventaires, "{n} inventaire ce jour", "{n} inventaires ce jour")
            : traduire("Pas d’inventaire ce jour")
        }
      />
    </BandeauChiffres>
  );
}

/**
 * The item id identifies the row, which requires that an item appears at most once in the list.
 */
const cle = ({ article }: FluxArticle) => article._id;

/**
 * Zero gives an empty cell, so that the columns where something moved stand out. A negative
 * quantity is still printed.
 */
const quantite = (valeur: number) => (valeur ? formaterNombre(valeur) : null);

/**
 * The cells read `etats` and `couts` through their closure, not from the row. Anything else they
 * come to depend on must also join the dependencies of the memo that calls this function.
 */
const colonnesDe = (etats: EtatsStock, couts: boolean): readonly Colonne<FluxArticle>[] => {
  // Gives the quantity columns one shape, right-aligned and equally wide, so that only the name,
  // the title and the cell differ.
  const nombre = (
    nom: string,
    titre: string,
    cellule: (flux: FluxArticle) => ReactNode,
  ): Colonne<FluxArticle> => ({ cle: nom, titre, cellule, droite: true, largeur: 6 });
  return [
    {
      cle: "article",
      titre: traduire("Article"),
      // The unit is put in its form for 1, since it names how the item is counted and does not
      // follow a quantity. The cost of what was sold joins it only when `couts` is true.
      cellule: ({ article, valeurVendue }) => (
        <>
          {article.nom}
          <span className="block text-xs font-normal text-encre-3">
            {joindre(uniteAccordee(article.unite, 1), couts && formaterMontant(valeurVendue))}
          </span>
        </>
      ),
    },
    nombre("vendu", traduire("Vendu"), ({ vendu }) => quantite(vendu)),
    nombre("recu", traduire("Reçu"), ({ recu }) => quantite(recu)),
    nombre("pertes", traduire("Pertes"), ({ pertes }) =>
      pertes > 0 ? <span className="text-alerte">{formaterNombre(pertes)}</span> : quantite(pertes),
    ),
    nombre("inventaire", traduire("Inventaire"), ({ ecartInventaire: ecart }) => {
      // Undefined and 0 mean different things: without a gap the cell stays empty, while a gap of
      // 0 says that the count matched the stock.
      if (ecart === undefined) return null;
      if (ecart === 0) return traduire("Juste");
      // The sign is written by hand, so the number is made absolute first: a gap of -3 shows one
      // minus sign followed by 3.
      return (
        <span className={couleurEcart(ecart)}>
          {ecart > 0 ? "+" : "−"} {formaterNombre(Math.abs(ecart))}
        </span>
      );
    }),
    nombre("stock", traduire("Stock actuel"), ({ article }) => {
      // The level is looked up by item id in the current states, because the row only knows the
      // movements of the day. An item without a state gets an empty cell, not a 0.
      const etat = etats.get(article._id);
      if (!etat) return null;
      // The order matters: an item at -2 whose status is also `bas` takes the danger style, and
      // the low-stock colour is reached only from 0 upwards.
      const couleur =
        (etat.quantite < 0 && "font-semibold text-danger") || (etat.statut === "bas" && "text-alerte");
      return <span className={classes(couleur)}>{formaterNombre(etat.quantite)}</span>;
    }),
  ];
};
