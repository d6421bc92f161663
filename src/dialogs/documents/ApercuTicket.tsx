import { useEffect, useRef, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { STYLE_TICKET_80MM, ticketEnHtml } from "@/devices/tickets/ticketEnHtml";
import { classes } from "@/ui/theme/classes";

const FEUILLE = `<!doctype html><html lang="fr"><head><meta charset="utf-8"><style>${STYLE_TICKET_80MM}
html { background: #fff; }
body { margin: 0 auto; padding: 16px 0 22px; }</style></head><body></body></html>`;

interface Proprietes {
  blocs: readonly BlocTicket[];
  className?: string;
}

/** A ticket as it leaves the printer. */
export function ApercuTicket({ blocs, className }: Proprietes) {
  const cadre = useRef<HTMLIFrameElement>(null);
  const [feuille, setFeuille] = useState<HTMLElement>();
  const [hauteur, setHauteur] = useState(480);

  // Written into the frame rather than loaded again: the preview follows what is typed without a flash.
  useEffect(() => {
    if (feuille) feuille.innerHTML = ticketEnHtml(blocs);
  }, [feuille, blocs]);

  useEffect(() => {
    if (!feuille) return;
    const observateur = new ResizeObserver(() => setHauteur(feuille.offsetHeight));
    observateur.observe(feuille);
    return () => observateur.disconnect();
  }, [feuille]);

  return (
    <iframe
      ref={cadre}
      title={traduire("Aperçu du ticket")}
      srcDoc={FEUILLE}
      // Its texts are ours, and still nothing in it runs.
      sandbox="allow-same-origin"
      tabIndex={-1}
      onLoad={() => setFeuille(cadre.current?.contentDocument?.body)}
      className={classes(
        "pointer-events-none block w-77.5 max-w-full rounded-sm bg-white shadow-flottant",
        className,
      )}
      style={{ height: hauteur, colorScheme: "light" }}
    />
  );
}
