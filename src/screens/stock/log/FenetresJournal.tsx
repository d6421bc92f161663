/*
 * Shows one entry of the stock journal in a side panel: a movement with its quantities, or a count
 * with what was expected, what was found and the gap. Both windows read the lists and the right to
 * see costs through one hook, then describe their columns to the same table of lines. Amounts of
 * money are drawn only for those who see costs. The lines keep just the id of an article, so names
 * and units are looked up in the current list.
 */
import { ArrowDownUp, ClipboardCheck } from "lucide-react";
import { useMemo } from "react";
import { nomUtilisateur, voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Inventaire, LigneInventaire, LigneMouvement, Mouvement } from "@/core/data/documents/stock";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { MOUVEMENTS_EMBALLAGE } from "@/domain/stock/emballages";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";
import { type Rangee, TableauLignes } from "@/ui/table/TableauLignes";
import { classes } from "@/ui/theme/classes";
import { dateHeureMouvement, titreInventaire } from "./colonnesJournal";
import { autrePartie, ecartCompte, motifPerte, nomArticle, numeroBon, quantiteSignee } from "./journalStock";

/**
 * Calls hooks itself, so it has to be called unconditionally at the top of a component.
 */
function useSources() {
  const couts = voitCouts(useRole());
  return { couts, ...useListes() };
}

/**
 * Whatever is neither a reception nor a loss takes its title from MOUVEMENTS_EMBALLAGE, so a new
 * nature needs an entry there or a branch here.
 */
function titreMouvement(mouvement: Mouvement): string {
  const { nature } = mouvement;
  if (nature === "reception") return traduire("Réception");
  if (nature === "perte") return traduire("Sortie : {motif}", { motif: motifPerte(mouvement).toLowerCase() });
  return MOUVEMENTS_EMBALLAGE[nature].libelle;
}

export function FenetreMouvement({ mouvement, onFermer }: { mouvement: Mouvement; onFermer: () => void }) {
  const { couts, articles, utilisateurs } = useSources();
  const { creeLe, parId, lignes, note, nature } = mouvement;
  const reference = numeroBon(mouvement);
  const colonnes = useMemo((): readonly Colonne<Rangee<LigneMouvement>>[] => {
    // An article that is gone has no unit any more: the quantity is then shown with an empty one,
    // beside the name nomArticle gives in its place.
    const unite = ({ articleId }: LigneMouvement) => indexerParId(articles).get(articleId)?.unite ?? "";
    return [
      {
        cle: "article",
        titre: traduire("Article"),
        // The lot and the serial numbers are both optional; they share the small second line under
        // the name.
        cellule: ({ ligne: { articleId, lot, series } }) => (
          <>
            {nomArticle(articles, articleId)}
            <span className="chiffres block text-xs font-normal wrap-anywhere text-encre-3">
              {joindre(lot && traduire("lot {lot}", { lot }), series?.join(", "))}
            </span>
          </>
        ),
      },
      {
        cle: "quantite",
        titre: traduire("Quantité"),
        // The cost is the one kept on the line, for one unit, rounded for display: 333.4 shows as
        // 333. A line without a cost shows none rather than the current cost of the article, while
        // a cost of 0 is shown, since only undefined is ruled out.
        cellule: ({ ligne }) => (
          <>
            {quantiteAvecUnite(ligne.quantite, unite(ligne))}
            {couts && ligne.cout !== undefined && (
              <span className="block text-xs font-normal text-encre-3">
                {formaterMontant(Math.round(ligne.cout))} / {uniteAccordee(unite(ligne), 1)}
              </span>
            )}
          </>
        ),
        droite: true,
        largeur: 11,
        carte: "valeur",
      },
    ];
  }, [articles, couts]);
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={ArrowDownUp}
      danger={nature === "perte"}
      titre={titreMouvement(mouvement)}
      description={joindre(
        dateHeureMouvement(creeLe),
        nomUtilisateur({ utilisateurs }, parId),
        autrePartie(mouvement),
        reference && traduire("bon n° {reference}", { reference }),
      )}
      onFermer={onFermer}
      classeCorps=""
    >
      <TableauLignes colonnes={colonnes} lignes={lignes} />
      {note && <p className="m-4 rounded-lg bg-surface-2 px-3 py-2.5 text-petit wrap-anywhere">{note}</p>}
    </Fenetre>
  );
}

/**
 * The expected quantities and costs come from the count itself, so the window shows the gaps as
 * they were recorded, whatever the stock has become since.
 */
export function FenetreComptage({ inventaire, onFermer }: { inventaire: Inventaire; onFermer: () => void }) {
  const { couts, articles, utilisateurs } = useSources();
  const { creeLe, parId, lignes } = inventaire;
  const colonnes = useMemo(
    (): readonly Colonne<Rangee<LigneInventaire>>[] => [
      {
        cle: "article",
        titre: traduire("Article"),
        cellule: ({ ligne }) => nomArticle(articles, ligne.articleId),
      },
      {
        cle: "theorique",
        titre: traduire("Théorique"),
        cellule: ({ ligne }) => formaterNombre(ligne.theorique),
        droite: true,
        largeur: 7,
      },
      {
        cle: "compte",
        titre: traduire("Compté"),
        cellule: ({ ligne }) => formaterNombre(ligne.compte),
        droite: true,
        largeur: 7,
      },
      {
        cle: "ecart",
        titre: traduire("Écart"),
        cellule: ({ ligne }) => <EcartCompte ligne={ligne} couts={couts} />,
        // The cell is an element, which has no order of its own; the signed gap gives one, with −3
        // below 0 and 0 below 2.
        tri: ({ ligne }) => ecartCompte(ligne),
        droite: true,
        largeur: 8,
        carte: "valeur",
      },
    ],
    [articles, couts],
  );
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      icone={ClipboardCheck}
      titre={titreInventaire(inventaire)}
      description={joindre(dateHeureMouvement(creeLe), nomUtilisateur({ utilisateurs }, parId))}
      onFermer={onFermer}
      classeCorps=""
    >
      <TableauLignes colonnes={colonnes} lignes={lignes} />
    </Fenetre>
  );
}

/**
 * The quantity shown is the rounded gap, but the amount starts from the raw difference and is
 * rounded once, after the cost is applied: 12 counted for 10 expected at 150 gives +300. A gap
 * that rounds to 0 has no colour and no amount, and neither does a line without a cost show one.
 */
export function EcartCompte({ ligne, couts }: { ligne: LigneInventaire; couts: boolean }) {
  const ecart = ecartCompte(ligne);
  return (
    <span className={classes(ecart < 0 && "text-danger", ecart > 0 && "text-succes")}>
      {quantiteSignee(ecart)}
      {couts && ecart !== 0 && ligne.cout > 0 && (
        <Montant
          valeur={Math.round((ligne.compte - ligne.theorique) * ligne.cout)}
          signe
          className="block text-xs font-normal"
        />
      )}
    </span>
  );
}
