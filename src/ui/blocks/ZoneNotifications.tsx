import { X } from "lucide-react";
import { type ReactNode, type RefObject, useEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { useStore } from "zustand";
import { type Notification, notificationsEnCours, retirer } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { sansCoupure } from "@/core/settings/formats";
import { classes, TONS_NOTIFICATION } from "@/ui/theme/classes";

/**
 * The toasts, above windows and panels. The application draws it once. They stand over the header, where nobody reads or
 * presses while working, one at a time: what went wrong first, then the latest.
 */
export function ZoneNotifications() {
  const liste = useStore(notificationsEnCours, (etat) => etat.liste);
  /** Notices up to this one are all shown. */
  const [deplies, setDeplies] = useState(0);
  const rangees = [...liste]
    .reverse()
    .sort((a, b) => Number(b.ton === "erreur") - Number(a.ton === "erreur"));
  const visibles = rangees.filter(({ id }, rang) => rang === 0 || id <= deplies);
  const caches = rangees.length - visibles.length;
  return createPortal(
    <div
      aria-live="polite"
      className="zone-avis pointer-events-none fixed z-60 flex flex-col items-center gap-2"
    >
      {visibles.map((notification, rang) => (
        <Bulle key={notification.id} notification={notification}>
          {rang === 0 && caches > 0 && (
            <button
              type="button"
              aria-label={traduirePluriel(caches, "Voir {n} autre avis", "Voir {n} autres avis")}
              onClick={(evenement) => {
                evenement.stopPropagation();
                setDeplies(Math.max(...liste.map(({ id }) => id)));
              }}
              className="-my-1 h-10 min-w-10 shrink-0 rounded-lg text-petit font-semibold text-encre-3 hover:text-encre"
            >
              +{caches}
            </button>
          )}
        </Bulle>
      ))}
    </div>,
    document.body,
  );
}

const CONTROLES = "button, a[href], input, select, textarea, label, [role]";

/** Where there is only a mouse, it always shows what it is about to press: it reaches through the text of a notice. */
const TRAVERSE_PAR_SOURIS = "[@media(hover:hover)_and_(not_(any-pointer:coarse))]:pointer-events-none";

/** True while the mouse is over the text of a notice that hides a control there: the notice then lets it be seen. */
function useCedeLaPlace(refBulle: RefObject<HTMLElement | null>, actif: boolean): boolean {
  const [cede, setCede] = useState(false);
  useEffect(() => {
    if (!actif) return;
    const suivre = ({ pointerType, clientX: x, clientY: y }: PointerEvent) => {
      const bulle = refBulle.current;
      if (!bulle || pointerType !== "mouse") return;
      const { left, right, top, bottom } = bulle.getBoundingClientRect();
      const pile = x >= left && x <= right && y >= top && y <= bottom ? document.elementsFromPoint(x, y) : [];
      const surSonBouton = bulle.contains(pile[0]?.closest("button, a") ?? null);
      const dessous = pile.find((element) => !bulle.contains(element));
      setCede(!surSonBouton && !!dessous?.closest(CONTROLES));
    };
    window.addEventListener("pointermove", suivre);
    return () => window.removeEventListener("pointermove", suivre);
  }, [refBulle, actif]);
  return cede;
}

interface ProprietesBulle {
  notification: Notification;
  children: ReactNode;
}

function Bulle({ notification: { id, ton, titre, detail, action, lien }, children }: ProprietesBulle) {
  const { icone: Symbole, couleur } = TONS_NOTIFICATION[ton];
  const refBulle = useRef<HTMLDivElement>(null);
  // What went wrong stays readable, whatever it hides.
  const cede = useCedeLaPlace(refBulle, ton !== "erreur");
  const fermer = () => retirer(id);
  /** On a phone it keeps to two lines, over the header alone, until it is touched: what went wrong is read at once. */
  const [entiere, setEntiere] = useState(ton === "erreur");
  const texte = useRef<HTMLDivElement>(null);
  const toucher = () => {
    const { scrollHeight = 0, clientHeight = 0 } = texte.current ?? {};
    if (!entiere && (scrollHeight > clientHeight || (action && lien))) setEntiere(true);
    else if (!action && !lien) fermer();
  };
  return (
    // A finger sends it away from what it hides, unless something to press would go with it.
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard has the button
    <div
      ref={refBulle}
      role="status"
      onClick={toucher}
      className={classes(
        "flex w-full animate-monter items-center gap-3 rounded-xl border border-trait bg-surface py-1.5 pr-2 pl-3.5 text-encre shadow-flottant transition-opacity duration-150 [&_:is(a,button)]:pointer-events-auto",
        cede ? "opacity-15" : "pointer-events-auto",
        ton !== "erreur" && TRAVERSE_PAR_SOURIS,
        !entiere && "max-sm:h-13 max-sm:gap-2",
      )}
    >
      <Symbole className={classes("size-5 shrink-0", couleur)} />
      {/* Beside the text where there is room: the notice must leave a phone its screen. */}
      <div
        className={classes(
          "flex min-w-0 flex-1 flex-wrap items-center gap-x-2 text-sm",
          !entiere && "max-sm:flex-nowrap",
        )}
      >
        <div
          ref={texte}
          className={classes(
            "flex-[1_1_9rem]",
            !entiere && "max-sm:line-clamp-2 max-sm:leading-4.5 max-sm:*:inline",
          )}
        >
          <p className="font-medium wrap-anywhere">{titre}</p>
          {detail && (
            <p
              className={classes(
                "mt-0.5 text-petit leading-4.5 wrap-anywhere text-encre-3",
                !entiere && "max-sm:before:content-['_·_']",
              )}
            >
              {sansCoupure(detail)}
            </p>
          )}
        </div>
        {(action || lien) && (
          <div
            className={classes(
              "-mb-1 -ml-2 flex flex-wrap sm:-mt-1",
              !entiere && "max-sm:m-0 max-sm:max-w-1/2 max-sm:shrink-0 max-sm:flex-nowrap",
            )}
          >
            {action && (
              <button
                type="button"
                onClick={() => {
                  fermer();
                  action.onClick();
                }}
                className="min-h-10 rounded-lg px-2 py-1 text-left leading-4.5 font-semibold text-laiton hover:underline"
              >
                {action.libelle}
              </button>
            )}
            {lien && (
              <a
                href={lien.href}
                target="_blank"
                rel="noreferrer noopener"
                onClick={fermer}
                className={classes(
                  "flex min-h-10 items-center rounded-lg px-2 leading-4.5 font-semibold text-succes hover:underline",
                  !entiere && action && "max-sm:hidden",
                )}
              >
                {lien.libelle}
              </a>
            )}
          </div>
        )}
      </div>
      {children}
      <button
        type="button"
        aria-label={traduire("Fermer")}
        onClick={fermer}
        className="-my-2 grid size-10 shrink-0 place-items-center rounded-lg text-encre-3 hover:text-encre"
      >
        <X className="size-4" />
      </button>
    </div>
  );
}
