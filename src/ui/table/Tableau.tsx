import { X } from "lucide-react";
import {
  type FormEvent,
  Fragment,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useMemo,
  useRef,
  useState,
} from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { hautDans } from "@/ui/blocks/defilement";
import { arranger, type Tri, trier } from "./arranger";
import { type Colonne, colonnesPourLargeur } from "./colonnes";
import { ChoixTri, EnteteTableau, estTriable } from "./EnteteTableau";
import { CellulesTotaux, LigneTableau, TitreGroupe } from "./LigneTableau";
import { type Outils, OutilsTableau } from "./OutilsTableau";
import { type ChoixTenu, useChoix } from "./useChoix";
import { estControle, rangDe, useClavier } from "./useClavier";
import { type Cadre, RESERVE, taillerem, useCadre, useRangsVisibles } from "./useRangsVisibles";

interface Proprietes<T> {
  /** Accessible name. */
  libelle: string;
  /** The same array from one drawing to the next (made outside the component, or by `useMemo`): a new one draws and sorts all rows again. */
  colonnes: readonly Colonne<T>[];
  lignes: readonly T[];
  cle: (ligne: T) => string;
  /** What a press on a row, or Enter, does. */
  onOuvrir?: (ligne: T) => void;
  /** Title of the group that a row belongs to. Rows stand in groups in the order in which these first appear. */
  groupe?: (ligne: T) => string;
  /** Search, filters and actions above the rows; they stay when no row is found. */
  outils?: Outils;
  /** For an owner that needs the order itself, for an export; else the table keeps it. */
  tri?: Tri | undefined;
  onTri?: (tri: Tri | undefined) => void;
  /** Buttons for the rows that were chosen; with them, every row has a box to tick. */
  actions?: (choisies: readonly T[], terminer: () => void) => ReactNode;
  /** For an owner that has its own use for the ticked rows, in place of `actions`. */
  choix?: ChoixTenu;
  /** What stands in place of a table without rows: an `EtatVide`. */
  vide: ReactNode;
  /** The rows are on their way. */
  chargement?: boolean;
}

/** Width of the boxes to tick, in rem. */
const LARGEUR_CASES = 3;
/** Fewer rows are soon read through: a phone offers no order for them, unless the list has other tools. */
const PEU = 50;
const HAUTEUR_LIGNE = 2.75;
const HAUTEUR_CARTE = 4.5;

/**
 * Rows of data, as many as there are: only those on the screen exist. It scrolls with the screen or the panel it stands
 * in, its heading stays in sight, and where its columns don't fit its rows become cards. Inside a card, give this one
 * `overflow-clip`: with `overflow-hidden` the heading would scroll away.
 */
export function Tableau<T>(proprietes: Proprietes<T>) {
  const { colonnes, lignes, vide, chargement, outils, tri: triImpose } = proprietes;
  const [triPropre, setTriPropre] = useState<Tri>();
  const { onTri = setTriPropre } = proprietes;
  const tri = proprietes.onTri ? triImpose : triPropre;
  const triable = colonnes.filter(estTriable).length > 1;
  const rangees = lignes.length ? <Lignes {...proprietes} tri={tri} onTri={onTri} /> : vide;
  return (
    <>
      {outils && (
        <OutilsTableau
          {...outils}
          tri={triable && <ChoixTri colonnes={colonnes} tri={tri} onTri={onTri} />}
        />
      )}
      {chargement ? <LignesAttendues /> : rangees}
    </>
  );
}

const LignesAttendues = () => (
  <div role="status" aria-label={traduire("Chargement…")} className="animate-pulse divide-y divide-trait">
    {[38, 55, 44, 32, 50, 40].map((largeur) => (
      <div key={largeur} className="flex h-11 items-center justify-between gap-4 px-4">
        <div className="h-3 rounded-full bg-surface-3" style={{ width: `${largeur}%` }} />
        <div className="h-3 w-16 rounded-full bg-surface-3" />
      </div>
    ))}
  </div>
);

type ProprietesLignes<T> = Proprietes<T> & Required<Pick<Proprietes<T>, "onTri">>;

/** The rows come once it is known how wide they are and what they scroll in: thousands aren't placed twice. */
function Lignes<T>(proprietes: ProprietesLignes<T>) {
  const ref = useRef<HTMLDivElement>(null);
  const cadre = useCadre(ref);
  return (
    <div ref={ref} className="min-w-0">
      {cadre && <LignesPlacees {...proprietes} cadre={cadre} />}
    </div>
  );
}

function LignesPlacees<T>({
  libelle,
  colonnes: toutesColonnes,
  lignes,
  cle,
  onOuvrir,
  groupe,
  tri,
  onTri,
  outils,
  actions,
  choix: choixTenu,
  cadre,
}: ProprietesLignes<T> & { cadre: Cadre }) {
  const aCases = !!(actions || choixTenu);
  const refCorps = useRef<HTMLTableSectionElement>(null);

  const largeur = cadre.largeur - (aCases ? LARGEUR_CASES : 0);
  const tenues = useMemo(() => colonnesPourLargeur(toutesColonnes, largeur), [toutesColonnes, largeur]);
  const colonnes = tenues ?? toutesColonnes;
  const enCarte = !tenues;

  const rangees = useMemo(() => {
    const colonne = toutesColonnes.find((c) => c.cle === tri?.cle && estTriable(c));
    const valeur = colonne?.tri ?? colonne?.montant;
    return arranger(lignes, groupe, valeur && ((liste) => trier(liste, valeur, tri?.decroissant)));
  }, [lignes, groupe, toutesColonnes, tri]);
  const [memesCles] = useState(garderMemes);
  const cles = useMemo(
    () => memesCles(rangees.map((r) => (r.groupe === undefined ? cle(r.ligne) : `groupe ${r.groupe}`))),
    [memesCles, rangees, cle],
  );
  const { choix, choisies, basculer, terminer, basculerToutes } = useChoix(lignes, rangees, cle, choixTenu);
  const { rangActif, deplacer, suivreFocus } = useClavier(refCorps, cles);
  const { rangs, apres, mesurer } = useRangsVisibles({
    cadre,
    cles,
    hauteur: (enCarte ? HAUTEUR_CARTE : HAUTEUR_LIGNE) * taillerem(),
    garde: rangActif,
  });

  const ouvrir = (rang: number) => {
    const rangee = rangees[rang];
    if (rangee && rangee.groupe === undefined) onOuvrir?.(rangee.ligne);
  };
  const presser = ({ currentTarget, target }: MouseEvent) => {
    const rang = rangDe(currentTarget, target);
    // A text that was just selected is meant to be copied.
    if (rang !== undefined && !estControle(target) && !getSelection()?.toString()) ouvrir(rang);
  };
  const taper = (evenement: KeyboardEvent) => {
    const { key, currentTarget, target, ctrlKey, altKey, metaKey, shiftKey } = evenement;
    const rang = rangDe(currentTarget, target);
    if (rang === undefined || evenement.defaultPrevented || ctrlKey || altKey || metaKey) return;
    if ((target as Element).matches("input:not([type=checkbox]), select, textarea")) return;
    if (!deplacer(evenement, Math.max(1, rangs.length - 2 * RESERVE))) {
      if (estControle(target)) return;
      if (key === "Enter" && onOuvrir) ouvrir(rang);
      else if (key === " " && aCases) basculer(rang, shiftKey);
      else return;
    }
    evenement.preventDefault();
  };
  const cocher = ({ currentTarget, target, nativeEvent }: FormEvent) => {
    const rang = rangDe(currentTarget, target);
    if (rang !== undefined && (target as Element).matches("[data-choix]"))
      basculer(rang, nativeEvent instanceof MouseEvent && nativeEvent.shiftKey);
  };

  const nombreCellules = enCarte ? 1 : colonnes.length + (aCases ? 1 : 0);
  const avant = aCases ? 1 : 0;
  return (
    <>
      <table
        // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: its rows take the focus and follow the arrows
        role="grid"
        aria-label={libelle}
        aria-rowcount={rangees.length + 1}
        aria-multiselectable={aCases || undefined}
        className="w-full table-fixed border-separate border-spacing-0 text-petit"
      >
        {!enCarte && (
          <colgroup>
            {aCases && <col style={{ width: `${LARGEUR_CASES}rem` }} />}
            {colonnes.map(({ cle: colonne, largeur: sienne }) => (
              <col key={colonne} style={sienne ? { width: `${sienne}rem` } : undefined} />
            ))}
          </colgroup>
        )}
        <EnteteTableau
          colonnes={colonnes}
          enCarte={enCarte}
          sansTri={!!outils || lignes.length < PEU}
          tri={tri}
          onTri={(suivant) => {
            onTri(suivant);
            // What now comes first is looked for at the top.
            if (cadre.defilant && hautDans(cadre.element, cadre.defilant) < 0)
              cadre.element.scrollIntoView({ behavior: "instant" });
          }}
          toutes={
            // A single card has its own box.
            ((aCases && (!enCarte || lignes.length > 1)) || undefined) && {
              cochee: choisies.length === lignes.length,
              partielle: choisies.length > 0 && choisies.length < lignes.length,
              onChange: basculerToutes,
            }
          }
        />
        <tbody ref={refCorps} onClick={presser} onKeyDown={taper} onFocus={suivreFocus} onChange={cocher}>
          {rangs.map(({ rang, avant: hauteur }) => {
            const rangee = rangees[rang];
            return (
              rangee && (
                <Fragment key={cles[rang]}>
                  <Espace hauteur={hauteur} cellules={nombreCellules} />
                  {rangee.groupe === undefined ? (
                    <LigneTableau
                      ligne={rangee.ligne}
                      colonnes={colonnes}
                      enCarte={enCarte}
                      rang={rang}
                      active={rang === rangActif}
                      pressable={!!onOuvrir}
                      choisie={(aCases || undefined) && choix.has(cles[rang] ?? "")}
                      mesurer={mesurer}
                    />
                  ) : (
                    <tr
                      ref={mesurer}
                      data-index={rang}
                      aria-rowindex={rang + 2}
                      tabIndex={rang === rangActif ? 0 : -1}
                      className="h-11 scroll-mt-12 scroll-mb-14 bg-surface-2 font-semibold -outline-offset-2"
                    >
                      <CellulesTotaux
                        titre={<TitreGroupe groupe={rangee.groupe} nombre={rangee.lignes.length} />}
                        lignes={rangee.lignes}
                        colonnes={colonnes}
                        enCarte={enCarte}
                        avant={avant}
                      />
                    </tr>
                  )}
                </Fragment>
              )
            );
          })}
          <Espace hauteur={apres} cellules={nombreCellules} />
        </tbody>
        {toutesColonnes.some(({ total }) => total) && (
          <tfoot>
            <tr className="h-11 font-semibold *:sticky *:bottom-0 *:z-10 *:border-t *:bg-surface">
              <CellulesTotaux
                titre={traduire("Total")}
                lignes={lignes}
                colonnes={colonnes}
                enCarte={enCarte}
                avant={avant}
              />
            </tr>
          </tfoot>
        )}
      </table>
      {actions && choisies.length > 0 && (
        <div
          role="toolbar"
          aria-label={traduire("Lignes sélectionnées")}
          className="sticky bottom-2 z-20 m-2 flex flex-wrap items-center gap-2 rounded-xl border border-trait-fort bg-surface px-3 py-2 shadow-flottant"
        >
          <span role="status" className="mr-auto pl-1 text-petit font-medium">
            {traduirePluriel(choisies.length, "{n} ligne sélectionnée", "{n} lignes sélectionnées")}
          </span>
          {actions(choisies, terminer)}
          <BoutonIcone icone={X} libelle={traduire("Ne rien sélectionner")} onClick={terminer} />
        </div>
      )}
    </>
  );
}

/** Gives the list of before while it reads the same: rows that only say something else keep their places. */
function garderMemes(): (textes: readonly string[]) => readonly string[] {
  let connus: readonly string[] = [];
  return (textes) => {
    const memes = connus.length === textes.length && connus.every((texte, rang) => texte === textes[rang]);
    if (!memes) connus = textes;
    return connus;
  };
}

/** Stands for the rows that aren't drawn. */
const Espace = ({ hauteur, cellules }: { hauteur: number; cellules: number }) =>
  hauteur > 0 && (
    // biome-ignore lint/a11y/noAriaHiddenOnFocusable: an empty row takes no focus
    <tr aria-hidden="true">
      <td colSpan={cellules} style={{ height: hauteur, padding: 0 }} />
    </tr>
  );
