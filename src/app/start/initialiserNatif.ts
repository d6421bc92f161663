/*
 * Adapts the page to a native host: links and windows that lead outside are handed to the host,
 * and output, bar colours, update checks and, on Windows, the local server's follower are started.
 * Clicks and window.open are separate ways out, so each is intercepted on its own.
 */
import { estNatif, plateformeCourante } from "@/core/device/poste";
import { chargerPontNatif, colorerBarres, ouvrirLienExterne } from "@/devices/hosts/pontNatif";
import { demarrerVerificationMiseAJour } from "@/devices/hosts/verifierMiseAJour";
import { brancherPontSortie } from "@/devices/output/hote";
import { suivreTheme } from "@/ui/theme/theme";

/** Addresses that a host opens outside the application, which would otherwise leave its page. */
const MOTIF_LIEN_EXTERNE = /^(https?|tel|mailto|whatsapp|sms):/i;

function surClic(evenement: MouseEvent) {
  const cible = evenement.target instanceof Element ? evenement.target : null;
  const lien = cible?.closest<HTMLAnchorElement | HTMLAreaElement>("a[href], area[href]");
  if (!lien || lien.hasAttribute("download") || !MOTIF_LIEN_EXTERNE.test(lien.href)) return;
  // `href` is already resolved, so an inner link such as /stock can match the pattern too; its
  // origin tells it apart. A tel: or mailto: address has the opaque origin "null" and goes out.
  if (new URL(lien.href).origin === location.origin && lien.target !== "_blank") return;
  evenement.preventDefault();
  ouvrirLienExterne(lien.href);
}

function detournerFenetres() {
  // Taken before the replacement below, which would otherwise call itself.
  const ouvrir = window.open.bind(window);
  window.open = (adresse, ...reste) => {
    const texte = String(adresse ?? "");
    if (!MOTIF_LIEN_EXTERNE.test(texte)) return ouvrir(adresse, ...reste);
    ouvrirLienExterne(texte);
    return null;
  };
}

/** What the application owes the host around it. Nothing in a browser. */
export function initialiserNatif(): void {
  if (!estNatif()) return;
  window.addEventListener("click", surClic, { capture: true });
  detournerFenetres();
  brancherPontSortie(chargerPontNatif);
  suivreTheme(colorerBarres);
  chargerPontNatif()
    .then((pont) => pont?.ecranAllume(true))
    .catch(() => {});
  demarrerVerificationMiseAJour();
  if (plateformeCourante() === "windows")
    import("@/devices/hosts/suivreServeurLocal")
      .then(({ suivreServeurLocal }) => suivreServeurLocal())
      .catch(() => {});
}
