import { defilantDe } from "./defilement";
import { estParuApres, suivreDeplacements, vientDeBouger } from "./deplacements";

/** Nobody sees what comes up under their finger, and decides to press it, in less, in ms. */
const REACTION = 500;
/** Presses that follow each other faster go on meaning what the first one did, in ms. */
export const DOUBLE_APPUI = 400;
/** A hand that presses one spot again comes down at most this far from it, in px. */
const ECART_DOIGT = 24;
/** Whoever comes back to a spot later has looked, in ms. */
const OUBLI = 10_000;

/** A window, and what lies around it and closes it. */
const FENETRE = '[role="dialog"], .bg-voile';

/** A second press would only undo what the first one did. */
const BASCULES = '[role="switch"], [aria-pressed], [aria-expanded], input[type="checkbox"]';

/** What a press works. Amounts and counts change with each press, but a button that says other words is another one. */
interface Vise {
  controle: Element | null;
  mots: string;
}

function viser(cible: EventTarget | null): Vise {
  if (!(cible instanceof Element)) return { controle: null, mots: "" };
  const controle =
    cible.closest("label")?.control ??
    cible.closest("button, a, input, select, textarea, [role], [tabindex]") ??
    cible;
  if (!controle.matches("button, a")) return { controle, mots: "" };
  const textes = [...controle.childNodes].map((noeud) => (noeud instanceof Text ? noeud.data : ""));
  const mots = [controle.ariaLabel, ...textes].join(" ").replace(/[^\p{L}]+/gu, " ");
  return { controle, mots };
}

const memeVise = (un: Vise, autre: Vise | undefined): boolean =>
  un.controle === autre?.controle && un.mots === autre.mots;

/** Where a finger or the mouse has just pressed. */
interface Endroit {
  x: number;
  y: number;
  instant: number;
  /** Works as often as it is pressed. */
  presse?: Vise;
  /** What stands there, and since when, unless it stood there before. */
  montre: Vise;
  depuis?: number;
  /** How long that takes no press. */
  attente: number;
  /** The last press came too early. */
  enTrop?: boolean;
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
  endroit.presse = undefined;
  endroit.depuis = Number.POSITIVE_INFINITY;
  endroit.attente = duree;
}

function regarder(ici: Endroit): void {
  const vu = viser(document.elementFromPoint(ici.x, ici.y));
  if (!memeVise(vu, ici.montre)) {
    ici.montre = vu;
    // A slow device still has to draw it: the next look tells when it showed.
    ici.depuis = Number.POSITIVE_INFINITY;
  } else if (ici.depuis === Number.POSITIVE_INFINITY) ici.depuis = performance.now();
}

/** Whoever scrolls to something asks for it. A list that has become shorter scrolls by itself, to its end. */
function aDefile({ defilant, haut }: Endroit, vers: Element | null): boolean {
  if (!defilant?.contains(vers) || defilant.scrollTop === haut) return false;
  return defilant.scrollTop + defilant.clientHeight < defilant.scrollHeight - 1;
}

/** Whether a press there means what stood there before, or would undo what the last one did. */
function estDeTrop(ici: Endroit, vise: Vise, instant: number): boolean {
  regarder(ici);
  const rafale = instant - ici.instant < DOUBLE_APPUI;
  if (ici.depuis === undefined || memeVise(vise, ici.presse))
    return rafale && !!vise.controle?.matches(BASCULES);
  // The keyboard that a field brings up scrolls it away from the second half of a double tap.
  if (!rafale && aDefile(ici, vise.controle)) return false;
  return instant < ici.depuis + ici.attente || (!!ici.enTrop && rafale);
}

/** The longer nothing happens, the more seldom. */
function veiller(ici: Endroit): void {
  if (ici !== endroit) return;
  regarder(ici);
  const age = performance.now() - ici.instant;
  if (age > OUBLI) endroit = undefined;
  else setTimeout(() => requestAnimationFrame(() => veiller(ici)), age / 50);
}

/**
 * Nobody presses what they haven't seen. Many people press everything twice, and again when nothing happens yet: where they
 * have just pressed, only what stood there counts, and what comes up at that very spot (a window, another screen, the next
 * row) takes a press once there was time to see it. Whatever stands beside it works at once, unless it came while the page
 * kept a later press waiting; a key, a scan or a scroll ends the watch. Nor does a finger press what has just moved by itself.
 */
export function garderDoubleAppui(): void {
  /** When the last finger came down: what it decided to press is older than that. */
  let descente = 0;
  const poser = ({ timeStamp }: Event) => {
    descente = timeStamp;
  };
  /** The last press that counted, key or scroll. */
  let geste = 0;
  /** The last press on what nobody had seen yet: until it pauses, the hand goes on as the screen was at `vu`. */
  let aveugle = Number.NEGATIVE_INFINITY;
  let vu = 0;
  const estAveugle = ({ controle }: Vise, pose: number): boolean => {
    if (pose - aveugle < REACTION) return estParuApres(controle, vu);
    // Whoever presses nothing in a window that has just opened, or beside it, meant what it hides.
    const dansLeVide = !!controle?.matches(FENETRE);
    vu = dansLeVide ? pose - REACTION : pose;
    // A hand that knows the way is ahead of a slow device, but not by more.
    return (dansLeVide || pose - geste > REACTION) && estParuApres(controle, vu);
  };
  const toucher = (evenement: MouseEvent) => {
    const { detail, clientX: x, clientY: y, target } = evenement;
    // From the keyboard, or from a script.
    if (!detail) return;
    // A page that was busy hears of several fingers before it hears what each of them pressed.
    const pose = Math.min(descente, evenement.timeStamp);
    const vise = viser(target);
    const ici = endroit && Math.hypot(x - endroit.x, y - endroit.y) < ECART_DOIGT ? endroit : undefined;
    const deTrop = ici && estDeTrop(ici, vise, pose);
    if (deTrop) Object.assign(ici, { instant: pose, enTrop: true });
    // The second half of a double tap falls beside a button that is busy with the first.
    const nonVu = !ici && estAveugle(vise, pose);
    if (nonVu) aveugle = pose;
    const auDoigt = evenement instanceof PointerEvent && evenement.pointerType === "touch";
    if (deTrop || nonVu || (auDoigt && vise.controle && vientDeBouger(vise.controle, pose))) {
      evenement.preventDefault();
      evenement.stopImmediatePropagation();
      return;
    }
    geste = pose;
    const montre = viser(document.elementFromPoint(x, y));
    const defilant = vise.controle instanceof HTMLElement ? defilantDe(vise.controle) : null;
    endroit = {
      x,
      y,
      instant: pose,
      presse: vise,
      montre,
      attente: REACTION,
      defilant,
      haut: defilant?.scrollTop,
    };
    veiller(endroit);
  };
  const oublier = ({ timeStamp }: Event) => {
    endroit = undefined;
    geste = timeStamp;
    aveugle = Number.NEGATIVE_INFINITY;
  };
  suivreDeplacements();
  window.addEventListener("pointerdown", poser, { capture: true, passive: true });
  window.addEventListener("click", toucher, { capture: true });
  // A finger that begins to scroll cancels its press; whoever goes back has asked for what was there.
  for (const autre of ["keydown", "beforeinput", "wheel", "pointercancel", "popstate"])
    window.addEventListener(autre, oublier, { capture: true, passive: true });
}
