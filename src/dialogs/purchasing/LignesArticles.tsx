import { Plus } from "lucide-react";
import { Fragment, type ReactNode, useRef } from "react";
import { flushSync } from "react-dom";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { articleStockLu } from "@/dialogs/articles/articleStockLu";
import { ajouterPieces } from "@/domain/stock/lignesScannees";
import { Bouton } from "@/ui/blocks/Bouton";
import { useCodesLus } from "@/ui/forms/lecteurCodesBarres";

export interface ProprietesLigne<Ligne> {
  ligne: Ligne;
  onChange: (ligne: Ligne) => void;
  /** None for the only line. */
  onRetirer?: () => void;
}

interface LigneArticle {
  cle: string;
  /** Empty until one is chosen. */
  articleId: string;
  quantite?: number;
}

interface Proprietes<Ligne> {
  lignes: readonly Ligne[];
  onChange: (lignes: readonly Ligne[]) => void;
  nouvelle: (articleId?: string) => Ligne;
  /** The quantities are those expected: a code leads to its line, and adds nothing. */
  prevues?: boolean;
  /** For devices that leave: the line of one whose number was read. */
  avecNumero?: (ligne: Ligne, numero: string) => Ligne;
  /** Beside the button that adds a line: what adds one of its own. */
  ajout?: (ajouter: (articleId: string) => void) => ReactNode;
  /** The `li` of a line. */
  children: (proprietes: ProprietesLigne<Ligne>) => ReactNode;
  className?: string;
}

/** What is received, sent or ordered: one article a line. A code that is read adds a piece to its line, or opens it. */
export function LignesArticles<Ligne extends LigneArticle>({
  lignes,
  onChange,
  nouvelle,
  prevues = false,
  avecNumero,
  ajout,
  children,
  className = "flex flex-col gap-3",
}: Proprietes<Ligne>) {
  const liste = useRef<HTMLUListElement>(null);

  const libre = lignes.findIndex(({ articleId }) => !articleId);
  const rangLibre = libre < 0 ? lignes.length : libre;
  const creer = (articleId: string): Ligne => ({
    ...nouvelle(articleId),
    cle: lignes[libre]?.cle ?? nouvelId(),
  });
  /** Its quantity, or the numbers of its devices, are what comes next. */
  const poser = (rang: number, ligne: Ligne) => {
    flushSync(() => onChange([...lignes.slice(0, rang), ligne, ...lignes.slice(rang + 1)]));
    const champ = liste.current?.children[rang]?.querySelector<HTMLInputElement>(
      '[inputmode="decimal"], [data-code-barres]',
    );
    champ?.focus();
    champ?.select();
  };

  const lire = (code: string) => {
    const lu = articleStockLu(code, !!avecNumero);
    if (!lu) return;
    const presente = lignes.findIndex(({ articleId }) => articleId === lu.articleId);
    const ligne = lignes[presente] ?? creer(lu.articleId);
    const compter = () =>
      prevues && presente >= 0
        ? ligne
        : ajouterPieces(
            ligne,
            indexerParId(donneesLocales.getState().articles).get(lu.articleId),
            lu.quantite,
          );
    poser(
      presente < 0 ? rangLibre : presente,
      lu.numero && avecNumero ? avecNumero(ligne, lu.numero) : compter(),
    );
  };
  useCodesLus(lire, liste);

  return (
    <>
      <ul ref={liste} className={className}>
        {lignes.map((ligne) => (
          <Fragment key={ligne.cle}>
            {children({
              ligne,
              onChange: (changee) => onChange(lignes.map((une) => (une === ligne ? changee : une))),
              onRetirer:
                lignes.length > 1 ? () => onChange(lignes.filter((une) => une !== ligne)) : undefined,
            })}
          </Fragment>
        ))}
      </ul>
      <div className="mt-3 flex flex-wrap gap-2">
        <Bouton icone={Plus} onClick={() => onChange([...lignes, nouvelle()])}>
          {traduire("Ajouter un article")}
        </Bouton>
        {ajout?.((articleId) => poser(rangLibre, creer(articleId)))}
      </div>
    </>
  );
}
