/*
 * Shows one line of articles that leave the stock, with the level in stock, a quantity and, for
 * articles with serial numbers, a text field for these. It is generic over the line, so a caller's
 * own fields survive each edit, which copies the line and passes it to onChange. Typed numbers and
 * scanned ones both go through avecNumeros, by the field and by avecNumero, so that the line is
 * updated in the same way.
 */
import { Trash2 } from "lucide-react";
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { ChoixArticleStock } from "@/dialogs/articles/ChoixArticleStock";
import { stockCourant } from "@/domain/stock/niveaux";
import { ajouterNumero, avecNumeros } from "@/domain/stock/series";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Champ, SaisieLongue } from "@/ui/forms/Champ";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import type { ProprietesLigne } from "./LignesArticles";

/**
 * The least a line must have to be shown here. Callers may extend it, and get their own type back.
 */
interface Sortie {
  articleId: string;
  /**
   * Undefined is allowed, for a line whose quantity isn't filled in.
   */
  quantite: number | undefined;
  /** Numbers of the devices that leave, as typed or scanned. */
  series: string;
}

/** With one device more, unless it was read before. */
export const avecNumero = <Ligne extends Sortie>(ligne: Ligne, numero: string): Ligne =>
  avecNumeros(ligne, ajouterNumero(ligne.series, numero));

/**
 * A refusal takes the place of the stock level, in the danger colour, and like it appears only
 * once the article is found in the current stock. Without onRetirer the button that removes the
 * line is disabled.
 */
interface Proprietes<Ligne> extends ProprietesLigne<Ligne> {
  /** Those that may leave. Keep the same array. */
  articles: readonly Article[];
  libelleArticle?: string;
  libelleQuantite: string;
  libelleNumeros: string;
  /** What the empty field of the numbers asks for. */
  numerosAttendus: string;
  /** Why so many can't leave. */
  refus?: string | false;
}

/** An article that leaves the stock, beside what there is of it. */
export function LigneSortieStock<Ligne extends Sortie>({
  ligne,
  articles,
  libelleArticle,
  libelleQuantite,
  libelleNumeros,
  numerosAttendus,
  refus,
  onChange,
  onRetirer,
}: Proprietes<Ligne>) {
  // Undefined while the id has no entry in the stock: the level, the unit and the field for
  // numbers are then left out, and only the choice of article and the quantity remain.
  const etat = useStore(donneesLocales, (donnees) => stockCourant(donnees).get(ligne.articleId));
  // Shown after the quantity in the form for a count of 2, whatever is typed, so the suffix
  // doesn't change during entry.
  const unite = etat?.article.unite;
  return (
    <li className="flex flex-wrap items-start gap-2">
      <div className="min-w-0 flex-[1_1_14rem]">
        <ChoixArticleStock
          articles={articles}
          libelle={libelleArticle}
          valeur={ligne.articleId}
          onChange={(articleId) => onChange({ ...ligne, articleId })}
        />
        {etat && (
          <span className={`mt-1 block text-xs ${refus ? "text-danger" : "text-encre-3"}`}>
            {refus ||
              traduire("En stock : {quantite}", {
                quantite: quantiteAvecUnite(etat.quantite, etat.article.unite),
              })}
          </span>
        )}
      </div>
      <SaisieDecimale
        aria-label={libelleQuantite}
        placeholder="0"
        valeur={ligne.quantite}
        onChange={(quantite) => onChange({ ...ligne, quantite })}
        suffixe={unite && uniteAccordee(unite, 2)}
        className="flex-[1_1_8rem]"
      />
      <BoutonIcone
        icone={Trash2}
        libelle={traduire("Retirer la ligne")}
        disabled={!onRetirer}
        onClick={onRetirer}
      />
      {etat?.article.serie && (
        <Champ libelle={libelleNumeros} className="basis-full">
          <SaisieLongue
            rows={2}
            data-code-barres=""
            placeholder={numerosAttendus}
            valeur={ligne.series}
            onChange={(series) => onChange(avecNumeros(ligne, series))}
          />
        </Champ>
      )}
    </li>
  );
}
