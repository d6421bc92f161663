/*
 * Draws a modal dialog through a portal and guards what was typed in it. Content registers its
 * entry state through `ContexteSaisie`; a request to leave consults those states and, if one is
 * `true`, holds the requested action behind `QuestionAbandon`, which is itself a `Fenetre`. The
 * close button goes straight to that check, while the veil and the callback given to `useModale`
 * pass a stricter one first. The open state belongs to the owner: closing here means calling
 * `onFermer`.
 */
import { PencilLine, X } from "lucide-react";
import { type ReactNode, useEffect, useId, useMemo, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { traduire } from "@/core/i18n/traduire";
import { sansCoupure } from "@/core/settings/formats";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import {
  classes,
  type Icone,
  LARGEURS_FENETRE,
  LARGEURS_PANNEAU,
  type TailleFenetre,
} from "@/ui/theme/classes";
import { Bouton, BoutonIcone } from "./Bouton";
import { ContexteFinDeLigne } from "./LigneOnglets";
import { useModale } from "./modale";
import { ContexteSaisie, type SaisieEnCours } from "./saisieEnCours";

interface ProprietesFenetre {
  /**
   * A plain string is clamped to six lines by `Extrait`; any other node is drawn as given and must
   * limit itself.
   */
  titre: ReactNode;
  description?: ReactNode;
  icone?: Icone;
  /** Shown in place of the icon by a side panel: a photo, initials. */
  vignette?: ReactNode;
  /** The owner removes the window; it never closes itself. */
  onFermer: () => void;
  /** Something is under way: Escape and a press outside do nothing, and only the close button asks to close. */
  retenue?: boolean;
  /** Tells whether closing would lose something typed, for a window without a `CadreFormulaire`, which tells it too. */
  saisie?: SaisieEnCours;
  children?: ReactNode;
  /** Usually the buttons. */
  pied?: ReactNode;
  /**
   * Looked up in `LARGEURS_PANNEAU` or `LARGEURS_FENETRE` according to `forme`.
   */
  taille?: TailleFenetre;
  danger?: boolean;
  forme?: "fenetre" | "panneau";
  /** Keeps its height whatever it shows, so that what is under the finger stays there. */
  stable?: boolean;
  /** Classes of the body, in place of its usual padding. */
  classeCorps?: string;
}

/** A name that never ends leaves the window its room. */
const Extrait = ({ children }: { children: string }) => (
  <span className="line-clamp-6">{sansCoupure(children)}</span>
);

/** The modal container of the application: a box in the middle or a panel at the right, a sheet on phones. */
export function Fenetre({
  titre,
  description,
  icone: Symbole,
  vignette,
  onFermer,
  retenue = false,
  saisie,
  children,
  pied,
  taille = "md",
  danger = false,
  forme = "fenetre",
  stable = false,
  classeCorps = "px-5 py-4 sm:px-6 sm:py-5",
}: ProprietesFenetre) {
  const idTitre = useId();
  const refFenetre = useRef<HTMLDivElement>(null);
  // One `Map` for the life of the window, changed in place without a render. That is enough
  // because it is read only when somebody asks to leave. Each key tells the state of an entry,
  // each value makes that entry forget what it holds.
  const [saisies] = useState(() => new Map<SaisieEnCours, (() => void) | undefined>());
  // The action that waits for the answer rather than a flag; undefined means that no question
  // shows.
  const [question, setQuestion] = useState<() => void>();
  // Asks the `saisie` prop and the registered entries at the moment of the call. The comparison is
  // strict: `contient(true)` is not met by "ecrite", nor the reverse.
  const contient = (etat: ReturnType<SaisieEnCours>) =>
    saisie?.() === etat || [...saisies.keys()].some((enCours) => enCours() === etat);
  // The state holds a function, and React would run a bare `suite` as an updater; the extra arrow
  // makes it store `suite` instead.
  const quitter = (suite: () => void) => (contient(true) ? setQuestion(() => suite) : suite());
  const fermer = () => quitter(onFermer);
  const derniere = useRef(quitter);
  // Without a dependency list this runs after each render, as `quitter` closes over the current
  // `saisie` prop.
  useEffect(() => {
    derniere.current = quitter;
  });
  // Keeps one identity across renders, so that a redraw of the window alone doesn't redraw what
  // reads the context. `quitter` therefore goes through the ref to reach the newest version.
  const contexte = useMemo(
    () => ({
      idTitre,
      // The returned function takes the entry out again and must be called when the entry goes
      // away, or its state still counts at closing. Registering the same function twice keeps one
      // entry, with the later `abandonner`.
      suivre: (autre: SaisieEnCours, abandonner?: () => void) => {
        saisies.set(autre, abandonner);
        return () => saisies.delete(autre);
      },
      quitter: (suite: () => void) => derniere.current(suite),
    }),
    [idTitre, saisies],
  );
  // With an entry at `true` and no `retenue`, this goes on to `fermer`, which asks. With one at
  // "ecrite" it does nothing, whereas the close button calls `fermer` directly and closes without
  // a question unless another entry is `true`.
  const renoncer = () => {
    if (!retenue && !contient("ecrite")) fermer();
  };
  useModale(refFenetre, renoncer);

  const panneau = forme === "panneau";
  // Under `document.body` no ancestor's overflow cuts the window, while React context still
  // reaches it from where it was rendered.
  return createPortal(
    <div
      className={classes(
        "fixed inset-0 z-50 flex items-end justify-center",
        panneau ? "sm:items-stretch sm:justify-end" : "sm:items-center sm:p-4 bas:p-2",
      )}
    >
      <div
        aria-hidden="true"
        onClick={renoncer}
        className={classes("absolute inset-0 animate-fondu bg-voile", panneau && "opacity-60")}
      />
      <div
        ref={refFenetre}
        role="dialog"
        aria-modal="true"
        aria-labelledby={idTitre}
        data-panneau={panneau ? taille : undefined}
        tabIndex={-1}
        className={classes(
          "relative flex w-full animate-feuille flex-col overflow-clip rounded-t-2xl bg-surface text-encre shadow-flottant outline-none",
          panneau
            ? `h-[92dvh] sm:h-full sm:animate-volet sm:rounded-none ${LARGEURS_PANNEAU[taille]}`
            : `max-h-[92dvh] bas:max-h-full sm:animate-monter sm:rounded-2xl ${LARGEURS_FENETRE[taille]}`,
          stable && "h-[92dvh] sm:h-176 bas:h-full",
        )}
      >
        <div className="flex items-start gap-3 px-5 py-4 sm:px-6 bas:py-2">
          {panneau && vignette
            ? vignette
            : Symbole && <TuileIcone icone={Symbole} ton={danger ? "danger" : "laiton"} />}
          <div className="min-w-0 flex-1 self-center">
            <h2 id={idTitre} className="text-lg leading-6 font-semibold wrap-anywhere">
              {typeof titre === "string" ? <Extrait>{titre}</Extrait> : titre}
            </h2>
            {description && (
              <div className="text-petit leading-5 wrap-anywhere text-encre-3">
                {typeof description === "string" ? <Extrait>{description}</Extrait> : description}
              </div>
            )}
          </div>
          <BoutonIcone icone={X} libelle={traduire("Fermer")} onClick={fermer} className="-mr-2" />
        </div>
        {children && (
          <div
            className={classes(
              "min-h-0 flex-1 overflow-y-auto overscroll-contain border-t border-trait",
              classeCorps,
            )}
          >
            <ContexteSaisie value={contexte}>
              <ContexteFinDeLigne value={null}>{children}</ContexteFinDeLigne>
            </ContexteSaisie>
          </div>
        )}
        {pied && (
          <div className="mt-auto flex flex-wrap items-center justify-end gap-2 border-t border-trait px-5 py-3.5 pb-[max(0.875rem,env(safe-area-inset-bottom))] empty:hidden max-sm:*:grow sm:px-6 bas:py-2">
            <ContexteSaisie value={contexte}>{pied}</ContexteSaisie>
          </div>
        )}
        {question && (
          <QuestionAbandon
            onRester={() => setQuestion(undefined)}
            onAbandonner={() => {
              // Clears the state first, so the question is gone even if the action leaves this
              // window open; `question` below still holds the function from this render.
              setQuestion(undefined);
              // Entries forget their content before the action runs. One registered without
              // `abandonner` is passed over, and the `saisie` prop has no such function to call.
              for (const abandonner of saisies.values()) abandonner?.();
              question();
            }}
          />
        )}
      </div>
    </div>,
    document.body,
  );
}

interface ProprietesQuestion {
  /**
   * Also serves as the question's own `onFermer`, so dismissing it counts as staying and loses
   * nothing.
   */
  onRester: () => void;
  onAbandonner: () => void;
}

/** Before something typed is lost. */
export const QuestionAbandon = ({ onRester, onAbandonner }: ProprietesQuestion) => (
  <Fenetre
    titre={traduire("Fermer sans enregistrer ?")}
    description={traduire("Ce que vous avez saisi sera perdu.")}
    icone={PencilLine}
    danger
    onFermer={onRester}
    pied={
      <>
        <Bouton variante="danger" onClick={onAbandonner}>
          {traduire("Fermer sans enregistrer")}
        </Bouton>
        <Bouton variante="principal" autoFocus onClick={onRester}>
          {traduire("Continuer la saisie")}
        </Bouton>
      </>
    }
  />
);
