/*
 * Builds the four columns of the table in which a stock count is entered: article, expected level,
 * counted quantity and gap. The form holds one record of counted lines keyed by article id, and
 * the last three cells of a row read their article's entry from it. Typing a quantity or pressing
 * the check button makes a line with the helpers of compterArticle and puts it in that record,
 * from which the expected level and the gap of the row then follow.
 */
import { Check } from "lucide-react";
import type { KeyboardEvent } from "react";
import type { LigneInventaire } from "@/core/data/documents/stock";
import { traduire } from "@/core/i18n/traduire";
import { formaterNombre } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { SaisieQuantiteStock } from "@/dialogs/articles/SaisieQuantiteStock";
import { enConditionnements, uniteAccordee } from "@/domain/stock/unites";
import type { LigneValeur } from "@/domain/stock/valorisation";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import type { Formulaire } from "@/ui/forms/formulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { Colonne } from "@/ui/table/colonnes";
import { EcartCompte } from "../log/FenetresJournal";
import { compterArticle, ligneComptee } from "./compterArticle";

/**
 * An article without an entry has not been counted yet, which differs from an entry whose count is
 * 0.
 */
export interface Comptes {
  /** By article. */
  comptes: Readonly<Record<string, LigneInventaire>>;
}

/** Enter leads from the search to the articles found, down the shelf, and back to the search. */
export function descendre(evenement: KeyboardEvent) {
  if (evenement.key !== "Enter") return;
  evenement.preventDefault();
  const { currentTarget: champ } = evenement;
  // The fields are looked up at each press, so rows that the search has added or removed since are
  // taken into account. Outside a dialog the list is empty, the index becomes NaN and nothing
  // receives the focus.
  const champs = [...(champ.closest("[role=dialog]")?.querySelectorAll("input") ?? [])];
  // The remainder closes the loop: with 4 fields, the last one has index 3, and (3 + 1) % 4 gives
  // 0, the first field.
  const suivant = champs[(champs.indexOf(champ as HTMLInputElement) + 1) % champs.length];
  suivant?.focus();
  suivant?.select();
}

export const colonnesComptage = (
  de: Formulaire<Comptes>,
  ouvertLe: string,
  couts: boolean,
): readonly Colonne<LigneValeur>[] => [
  {
    cle: "article",
    titre: traduire("Article"),
    cellule: ({ etat: { article } }) => {
      const { nom, unite, conditionnement } = article;
      return (
        <>
          {nom}
          <span className="block text-xs font-normal text-encre-3">
            {joindre(
              uniteAccordee(unite, 2),
              conditionnement &&
                traduire("{lot} de {n}", {
                  lot: uniteAccordee(conditionnement.nom, 1),
                  n: conditionnement.quantite,
                }),
            )}
          </span>
        </>
      );
    },
  },
  {
    cle: "theorique",
    titre: traduire("Théorique"),
    cellule: (ligne) => <Theorique de={de} ligne={ligne} />,
    droite: true,
    largeur: 9,
  },
  {
    cle: "compte",
    titre: traduire("Compté"),
    cellule: (ligne) => <Compte de={de} ligne={ligne} ouvertLe={ouvertLe} />,
    droite: true,
    largeur: 18,
    carte: "valeur",
  },
  {
    cle: "ecart",
    titre: traduire("Écart"),
    cellule: (ligne) => <Ecart de={de} ligne={ligne} couts={couts} />,
    droite: true,
    largeur: 8,
  },
];

interface ProprietesCellule {
  de: Formulaire<Comptes>;
  ligne: LigneValeur;
}

const useCompte = ({ de, ligne }: ProprietesCellule) =>
  useValeurs(de, ({ comptes }) => comptes[ligne.etat.article._id]);

function Theorique(cellule: ProprietesCellule) {
  const { article, quantite } = cellule.ligne.etat;
  // Once the article is counted, the level kept in its line wins over the current one, so that a
  // later sale doesn't shift the figure the count is compared with.
  const theorique = useCompte(cellule)?.theorique ?? quantite;
  const lots = enConditionnements(theorique, article.conditionnement);
  return (
    <>
      {formaterNombre(theorique)}
      {lots && <span className="block text-xs font-normal text-encre-3">{lots}</span>}
    </>
  );
}

/**
 * The two ways of counting date the line differently. A typed quantity goes through
 * compterArticle, which takes the level and the time of the keystroke; the check button takes the
 * level of the row, dated ouvertLe. A negative level can't be found on a shelf: at -2, the button
 * records 0 counted against -2 expected.
 */
function Compte({ ouvertLe, ...cellule }: ProprietesCellule & { ouvertLe: string }) {
  const { de, ligne } = cellule;
  const { article, quantite } = ligne.etat;
  const compte = useCompte(cellule);
  const noter = (trouve: LigneInventaire | undefined) => {
    // Read from the store at the moment of the change, not from the last render, so the counts of
    // other rows are kept. Without a new line, as when the field is emptied, the article goes back
    // to not counted.
    const { [article._id]: _ancien, ...autres } = de.etat.getState().valeurs.comptes;
    de.changer({ comptes: trouve ? { ...autres, [article._id]: trouve } : autres });
  };
  const { nom } = article;
  return (
    <span className="flex items-center justify-end gap-1" data-compte={compte && ""}>
      <span className="min-w-0 max-sm:w-32 sm:flex-1">
        <SaisieQuantiteStock
          colonne
          article={article}
          aria-label={traduire("Quantité comptée de {nom}", { nom })}
          placeholder="—"
          enterKeyHint="next"
          valeur={compte?.compte}
          onKeyDown={descendre}
          onChange={(tapee) => noter(compterArticle(article._id, tapee))}
          className="text-right"
        />
      </span>
      <BoutonIcone
        icone={Check}
        libelle={traduire("{nom} : conforme au théorique", { nom })}
        onClick={() => noter(ligneComptee(ligne.etat, Math.max(0, quantite), ouvertLe))}
      />
    </span>
  );
}

function Ecart({ couts, ...cellule }: ProprietesCellule & { couts: boolean }) {
  const compte = useCompte(cellule);
  return compte ? <EcartCompte ligne={compte} couts={couts} /> : <span className="text-encre-3">—</span>;
}
