/*
 * Shows a file as a thumbnail that opens it when pressed, with an optional button to remove it. A
 * single address from useAdresseFichier serves both the picture and the opening, so the thumbnail
 * stays disabled until that address exists.
 */
import { FileText, X } from "lucide-react";
import { messageErreur, notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { chargerPontNatif } from "@/devices/hosts/pontNatif";
import { estPdf } from "@/domain/staff/fichiersEmploye";
import { type SourceFichier, useAdresseFichier } from "./useAdresseFichier";

/** In a tab of its own, or with whatever the system has for such files. */
async function ouvrirFichier(adresse: string, nom: string): Promise<void> {
  // The click handler discards the promise, so a failure has to be caught here; otherwise the
  // person would see nothing happen.
  try {
    // The native bridge takes the content itself, so the file is fetched back from its address as
    // a blob. Without a bridge, the browser opens the address directly.
    const pont = await chargerPontNatif();
    if (pont) await pont.ouvrir(nom, await (await fetch(adresse)).blob());
    else window.open(adresse, "_blank", "noopener");
  } catch (erreur) {
    notifier(traduire("Ouverture impossible"), { ton: "erreur", detail: messageErreur(erreur) });
  }
}

interface Proprietes {
  source: SourceFichier;
  nom: string;
  mime: string;
  /**
   * Leaving it out hides the remove button. The component itself deletes nothing: the caller
   * decides what removal means.
   */
  onRetirer?: () => void;
}

/** A file that a press opens. */
export function VignetteFichier({ source, nom, mime, onRetirer }: Proprietes) {
  const adresse = useAdresseFichier(source);
  // A PDF gets its icon at once, whereas a picture leaves the frame empty until its address is
  // ready.
  const pdf = estPdf(mime);
  return (
    <div className="relative min-w-0">
      <button
        type="button"
        title={traduire("Ouvrir {nom}", { nom })}
        disabled={!adresse}
        onClick={() => adresse && void ouvrirFichier(adresse, nom)}
        className="block w-full text-left"
      >
        <span className="grid aspect-4/3 place-items-center overflow-hidden rounded-lg border border-trait bg-surface-2 text-encre-3">
          {pdf && <FileText className="size-8" />}
          {!pdf && adresse && <img src={adresse} alt="" className="size-full object-cover" />}
        </span>
        <span className="mt-1 block truncate text-xs text-encre-3">{joindre(pdf && "PDF", nom)}</span>
      </button>
      {onRetirer && (
        <button
          type="button"
          aria-label={traduire("Retirer {nom}", { nom })}
          onClick={onRetirer}
          className="absolute top-1 right-1 grid size-8 place-items-center rounded-full border border-trait bg-surface text-encre-2 shadow-carte hover:text-danger"
        >
          <X className="size-4" />
        </button>
      )}
    </div>
  );
}
