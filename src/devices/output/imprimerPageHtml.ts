import { messageErreur, notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { echapperHtmlImpression, STYLE_TICKET_80MM } from "@/devices/tickets/ticketEnHtml";
import { pontSortie } from "./hote";

/** Time for the frame to lay its page out. */
const AVANT_IMPRESSION_MS = 100;
/**
 * Some views read the page after the print dialog has closed. On Android it opens later, and reads the page again for
 * each printer that is tried.
 */
const apresImpression = (): number => (/Android/.test(navigator.userAgent) ? 120_000 : 1_000);

/** Prints a complete page through a hidden frame and the print dialog; most browsers wait until it is closed. */
export async function imprimerDansCadre(page: string): Promise<void> {
  const origine = document.activeElement;
  const cadre = document.createElement("iframe");
  cadre.style.cssText = "position:fixed;right:0;bottom:0;width:0;height:0;border:0";
  cadre.setAttribute("aria-hidden", "true");
  document.body.append(cadre);
  // Never null once the frame is in the page.
  const fenetre = cadre.contentWindow!;
  fenetre.document.open();
  fenetre.document.write(page);
  fenetre.document.close();
  fenetre.focus();
  await new Promise((suite) => setTimeout(suite, AVANT_IMPRESSION_MS));
  await Promise.all([...fenetre.document.fonts].map((police) => police.load()));
  fenetre.print();
  // The frame keeps what is typed as long as it has the focus: the next scan would be lost.
  if (document.activeElement === cadre) {
    cadre.blur();
    window.focus();
    if (origine instanceof HTMLElement) origine.focus({ preventScroll: true });
  }
  setTimeout(() => cadre.remove(), apresImpression());
}

async function imprimerPage(page: string, titre: string, imprimante?: string): Promise<void> {
  const pont = await pontSortie();
  if (pont) await pont.imprimerHtml(page, titre, imprimante);
  else await imprimerDansCadre(page);
}

/** Returns at once. `corps` is HTML whose texts are escaped; `imprimante` the name of a Windows printer. */
export const imprimerPageHtml = (titre: string, style: string, corps: string, imprimante?: string): void =>
  void confierPage(titre, style, corps, imprimante);

/** Never fails: tells whether the page was taken, not whether paper came out. */
async function confierPage(
  titre: string,
  style: string,
  corps: string,
  imprimante?: string,
): Promise<boolean> {
  const page = `<!doctype html><html><head><meta charset="utf-8"><title>${echapperHtmlImpression(titre)}</title><style>${style}</style></head><body>${corps}</body></html>`;
  try {
    await imprimerPage(page, titre, imprimante);
    return true;
  } catch (erreur) {
    notifier(traduire("L'impression n'a pas abouti"), { ton: "erreur", detail: messageErreur(erreur) });
    return false;
  }
}

export const imprimerTicketHtml = (titre: string, corps: string, imprimante?: string): Promise<boolean> =>
  confierPage(titre, STYLE_TICKET_80MM, corps, imprimante);
