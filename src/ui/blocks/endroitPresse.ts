import { defilantDe } from "./defilement";
import { DOUBLE_APPUI, ECART_DOIGT, OUBLI, REACTION } from "./delaisMain";

/** A second press would only undo what the first one did. */
const BASCULES = '[role="switch"], [aria-pressed], [aria-expanded], input[type="checkbox"]';

/** What a press works. Amounts and counts change with each press, but a button that says other words is another one. */
export interface Vise {
  controle: Element | null;
  mots: string;
}

const RIEN: Vise = { controle: null, mots: "" };

export function viser(cible: EventTarget | null): Vise {
  if (!(cible instanceof Element)) return RIEN;
  const controle =
    cible.closest("label")?.control ??
    cible.closest("button, a, input, select, textarea, [role], [tabindex]") ??
    cible;
  if (!controle.matches("button, a")) return { controle, mots: "" };
  const textes = [...controle.childNodes].map((noeud) => (noeud instanceof Text ? noeud.data : ""));
  const mots = [controle.ariaLabel, ...textes].join(" ").replace(/[^\p{L}]+/gu, " ");
  return { controle, mots };
}

const memeVise = (un: Vise, autre: Vise): boolean => un.controle === autre.controle && un.mots === autre.mots;

/** A press by finger or mouse. */
export interface Appui {
  x: number;
  y: number;
  /** When the finger came down. */
  instant: number;
  vise: Vise;
}

/** What comes up somewhere can't be read before it is drawn. */
const PAS_DESSINE = Number.POSITIVE_INFINITY;

/** Where the last press fell. What it worked goes on working as often as it is pressed. */
interface Endroit extends Appui {
  /** What stands there now. */
  montre: Vise;
  /** From when on somebody can have read what it shows, and how long that takes. */
  luDes: number;
  lecture: number;
  /** What it scrolls in, and how far that was. */
  defilant: HTMLElement | null;
  haut?: number;
}

let endroit: Endroit | undefined;

/**
 * What was just pressed is done. Whatever stands there next, the same button included, is for something else: it takes no
 * press for `duree` ms.
 */
export function laisserLire(duree = REACTION): void {
  if (!endroit) return;
  endroit.vise = RIEN;
  endroit.luDes = PAS_DESSINE;
  endroit.lecture = duree;
}

function regarder(ici: Endroit): void {
  const montre = viser(document.elementFromPoint(ici.x, ici.y));
  if (!memeVise(montre, ici.montre)) {
    ici.montre = montre;
    ici.luDes = PAS_DESSINE;
  } else if (ici.luDes === PAS_DESSINE) ici.luDes = performance.now() + ici.lecture;
}

/** The longer nothing happens, the more seldom. */
function veiller(ici: Endroit): void {
  if (ici !== endroit) return;
  regarder(ici);
  const age = performance.now() - ici.instant;
  if (age > OUBLI) endroit = undefined;
  else setTimeout(() => requestAnimationFrame(() => veiller(ici)), age / 50);
}

export function retenirEndroit(appui: Appui): void {
  const { controle } = appui.vise;
  const montre = viser(document.elementFromPoint(appui.x, appui.y));
  const defilant = controle instanceof HTMLElement ? defilantDe(controle) : null;
  endroit = { ...appui, montre, luDes: 0, lecture: REACTION, defilant, haut: defilant?.scrollTop };
  veiller(endroit);
}

export function oublierEndroit(): void {
  endroit = undefined;
}

/** Whoever scrolls to something asks for it. A list that has become shorter scrolls by itself, to its end. */
function aDefile({ defilant, haut }: Endroit, vers: Element | null): boolean {
  if (!defilant?.contains(vers) || defilant.scrollTop === haut) return false;
  return defilant.scrollTop + defilant.clientHeight < defilant.scrollHeight - 1;
}

/**
 * Whether a press means what stood there as the last one was made, or would undo what that did. Unknown for one that falls
 * elsewhere.
 */
export function estDeTrop({ x, y, vise, instant }: Appui): boolean | undefined {
  const ici = endroit;
  if (!ici || Math.hypot(x - ici.x, y - ici.y) >= ECART_DOIGT) return undefined;
  regarder(ici);
  const rafale = instant - ici.instant < DOUBLE_APPUI;
  const deTrop =
    (rafale && !!vise.controle?.matches(BASCULES)) ||
    (!memeVise(vise, ici.vise) &&
      instant < ici.luDes &&
      // The keyboard that a field brings up scrolls it away from the second half of a double tap.
      (rafale || !aDefile(ici, vise.controle)));
  if (deTrop) {
    ici.instant = instant;
    ici.luDes = Math.max(ici.luDes, instant + DOUBLE_APPUI);
  }
  return deTrop;
}
