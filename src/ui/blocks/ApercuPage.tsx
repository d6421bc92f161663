import { ChevronLeft, ChevronRight, ZoomIn, ZoomOut } from "lucide-react";
import { type UIEvent, useEffect, useLayoutEffect, useRef, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { classes } from "@/ui/theme/classes";
import { BoutonIcone } from "./Bouton";
import { type FormatPage, formatPage, styleEcran } from "./formatPage";

interface Proprietes {
  /** The same style and body as for the printer: the pages break at the same places. */
  style: string;
  corps: string;
  /** Accessible name. */
  libelle?: string;
  className?: string;
}

const ZOOMS = [1, 1.5, 2, 3];
const VIDE =
  '<!doctype html><html lang="fr"><head><meta charset="utf-8"><style></style></head><body></body></html>';

/** An HTML page of ours as the printer will lay it on paper, sheet beside sheet. */
export function ApercuPage({
  style,
  corps,
  libelle = traduire("Aperçu du document"),
  className,
}: Proprietes) {
  const bande = useRef<HTMLDivElement>(null);
  const cadre = useRef<HTMLIFrameElement>(null);
  const [pret, setPret] = useState(false);
  const [largeur, setLargeur] = useState(0);
  const [pages, setPages] = useState(1);
  const [page, setPage] = useState(0);
  const [zoom, setZoom] = useState(0);
  const format = formatPage(style);
  const echelle = Math.min(1, largeur / format.largeur) * (ZOOMS[zoom] ?? 1);
  const pas = (format.largeur + format.ecart) * echelle;

  useLayoutEffect(() => {
    const element = bande.current;
    if (!element) return;
    const observateur = new ResizeObserver(() => setLargeur(element.clientWidth));
    observateur.observe(element);
    return () => observateur.disconnect();
  }, []);

  // Written into the frame rather than loaded again: the preview follows what is typed without a flash.
  useEffect(() => {
    const contenu = cadre.current?.contentDocument;
    const feuille = contenu?.querySelector("style");
    if (!pret || !contenu || !feuille) return;
    const lue = formatPage(style);
    const compter = () => {
      const nombre = nombrePages(contenu, lue);
      repeterPied(contenu, lue, nombre);
      setPages(nombre);
    };
    const disposer = () => {
      contenu.body.innerHTML = corps;
      reserverPied(contenu, lue);
      repeterEntetes(contenu);
      compter();
    };
    const regles = style + styleEcran(lue);
    // The same again would load its letters anew, and the text jump at each key.
    if (feuille.textContent !== regles) feuille.textContent = regles;
    disposer();
    contenu.fonts.addEventListener("loadingdone", disposer);
    contenu.addEventListener("load", compter, true);
    return () => {
      contenu.fonts.removeEventListener("loadingdone", disposer);
      contenu.removeEventListener("load", compter, true);
    };
  }, [pret, style, corps]);

  const aller = (vers: number) => bande.current?.scrollTo({ left: vers * pas, behavior: "smooth" });
  const suivre = ({ currentTarget }: UIEvent<HTMLElement>) =>
    setPage(Math.min(pages - 1, Math.round(currentTarget.scrollLeft / pas)));
  return (
    <section aria-label={libelle} className={classes("min-w-0", className)}>
      <div className="flex items-center justify-end gap-1">
        {pages > 1 && (
          <div className="mr-auto flex items-center">
            <BoutonIcone
              icone={ChevronLeft}
              libelle={traduire("Page précédente")}
              disabled={page === 0}
              onClick={() => aller(page - 1)}
            />
            <span role="status" className="chiffres px-1 text-petit text-encre-2">
              {traduire("Page {n} sur {total}", { n: page + 1, total: pages })}
            </span>
            <BoutonIcone
              icone={ChevronRight}
              libelle={traduire("Page suivante")}
              disabled={page >= pages - 1}
              onClick={() => aller(page + 1)}
            />
          </div>
        )}
        <BoutonIcone
          icone={ZoomOut}
          libelle={traduire("Réduire¦zoom")}
          disabled={zoom === 0}
          onClick={() => setZoom(zoom - 1)}
        />
        <BoutonIcone
          icone={ZoomIn}
          libelle={traduire("Agrandir")}
          disabled={zoom === ZOOMS.length - 1}
          onClick={() => setZoom(zoom + 1)}
        />
      </div>
      <div
        ref={bande}
        onScroll={suivre}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard moves the sheets too
        tabIndex={0}
        role="group"
        aria-label={traduire("Feuilles")}
        className="mt-1 overflow-x-auto rounded-lg"
      >
        <div
          className="relative"
          style={{ width: pages * pas - format.ecart * echelle, height: format.hauteur * echelle }}
        >
          {Array.from({ length: pages }, (_, rang) => (
            <span
              key={rang}
              className="absolute inset-y-0 bg-white ring-1 ring-trait ring-inset"
              style={{ left: rang * pas, width: format.largeur * echelle }}
            />
          ))}
          <iframe
            ref={cadre}
            title={libelle}
            srcDoc={VIDE}
            // Its texts are ours, and still nothing in it runs.
            sandbox="allow-same-origin"
            tabIndex={-1}
            onLoad={() => setPret(true)}
            className="pointer-events-none absolute top-0 left-0 origin-top-left border-0"
            style={{
              width: pages * (format.largeur + format.ecart),
              height: format.hauteur,
              transform: `scale(${echelle})`,
              colorScheme: "light",
            }}
          />
        </div>
      </div>
    </section>
  );
}

/** Paper repeats the heading of a table on each sheet; columns don't. */
function repeterEntetes(contenu: Document) {
  for (const { tHead: entete, tBodies } of contenu.querySelectorAll("table")) {
    if (!entete) continue;
    let feuille = entete.getBoundingClientRect().left;
    for (const rangee of [...tBodies].flatMap(({ rows }) => [...rows])) {
      const { left } = rangee.getBoundingClientRect();
      if (left > feuille + 1) {
        const reprise = [...entete.rows].map((ligne) => ligne.cloneNode(true) as HTMLTableRowElement);
        if (reprise[0]) reprise[0].style.breakBefore = "column";
        rangee.before(...reprise);
      }
      feuille = left;
    }
  }
}

/** Paper keeps the room of a table's foot on each sheet; columns don't. */
function reserverPied(contenu: Document, { hauteur, marges: [haut, , bas] }: FormatPage) {
  const place = contenu.querySelector<HTMLElement>("body > table > tfoot");
  // A foot that falls between two columns would count the rest of the first one.
  contenu.body.style.columns = "auto";
  const reserve = place?.offsetHeight ?? 0;
  contenu.body.style.columns = "";
  place?.remove();
  contenu.body.style.height = `${hauteur - haut - bas - reserve}px`;
}

/** Paper shows the footer of the page on each sheet. */
function repeterPied(contenu: Document, { largeur, ecart, marges }: FormatPage, pages: number) {
  const [pied, ...anciens] = contenu.querySelectorAll<HTMLElement>("body > footer");
  for (const ancien of anciens) ancien.remove();
  if (!pied) return;
  const [, droite, bas, gauche] = marges;
  for (let page = 0; page < pages; page++) {
    const feuille = page ? (pied.cloneNode(true) as HTMLElement) : pied;
    feuille.style.cssText += `;left:${gauche + page * (largeur + ecart)}px;right:auto;bottom:${bas}px;width:${largeur - gauche - droite}px`;
    if (page) contenu.body.append(feuille);
  }
}

/** The text flows from sheet to sheet as columns do: its width tells their number. */
const nombrePages = ({ documentElement }: Document, { largeur, ecart }: FormatPage): number =>
  Math.max(1, Math.ceil(documentElement.scrollWidth / (largeur + ecart)));
