/** What runs before the application: it imports nothing that translates its texts when it loads. */

import { attendreAvantImport } from "@/core/device/fichiersApplication";
import { ecrireCle, lireCle, rendreCles } from "@/core/device/stockage";
import { chargerCatalogues } from "@/core/i18n/catalogues";
import { CLE_LANGUE, estLangue, type Langue, traduire } from "@/core/i18n/traduire";

const CLE_RECHARGEMENT = "mavek_rechargement_demarrage";

/** The language in the address wins for this page; a device that is not paired also keeps it. */
export function langueDemarrage(): Langue {
  const demandee = new URLSearchParams(location.search).get("langue");
  if (estLangue(demandee)) {
    if (!lireCle("mavek_poste")) ecrireCle(CLE_LANGUE, demandee);
    return demandee;
  }
  const gardee = lireCle(CLE_LANGUE);
  return estLangue(gardee) ? gardee : "fr";
}

function dejaRecharge(): boolean {
  try {
    return sessionStorage.getItem(CLE_RECHARGEMENT) === "1";
  } catch {
    return false;
  }
}

/** Tells whether the mark could be kept: without it the page would reload for ever. */
function marquerRechargement(): boolean {
  try {
    sessionStorage.setItem(CLE_RECHARGEMENT, "1");
    return true;
  } catch {
    return false;
  }
}

function oublierRechargement() {
  try {
    sessionStorage.removeItem(CLE_RECHARGEMENT);
  } catch {
    // Nothing was kept either.
  }
}

/** Stands alone: the screen framework is among what could not be loaded. */
function montrerEchec() {
  const bloc = document.createElement("div");
  bloc.style.cssText =
    "max-width:26rem;margin:20vh auto 0;padding:0 1.5rem;text-align:center;font:16px/1.5 system-ui";
  const texte = document.createElement("p");
  texte.textContent = traduire("L’application n’a pas pu se charger. Vérifiez la connexion, puis réessayez.");
  const bouton = document.createElement("button");
  bouton.type = "button";
  bouton.textContent = traduire("Réessayer");
  bouton.style.cssText =
    "margin-top:1.25rem;min-height:44px;padding:0 1.25rem;border:0;border-radius:8px;background:#a16207;color:#fff;font:600 15px system-ui;cursor:pointer";
  bouton.addEventListener("click", () => {
    oublierRechargement();
    location.reload();
  });
  bloc.append(texte, bouton);
  (document.getElementById("root") ?? document.body).replaceChildren(bloc);
}

/** `DEV` also holds for what tests build. */
const estConstruite = import.meta.env.MODE === "production";

/** Comes once, beside what is opened first; without it the texts stay French, until the next one asks again. */
function attendreSuite(): Promise<unknown> {
  // The catalogues are imports too, and wait for nothing.
  attendreAvantImport();
  const suite = chargerCatalogues("suite").catch(() => attendreAvantImport(attendreSuite));
  attendreAvantImport(() => suite);
  return suite;
}

/**
 * Modules translate their tables as they load: the application's files come beside the texts of its first screen, and
 * run after them. A failed start reloads the page once.
 */
export async function demarrerAvecRepli(chargerPrincipal: () => Promise<unknown>): Promise<void> {
  const debut = chargerCatalogues("debut").then(
    () => attendreSuite,
    () => undefined,
  );
  // Only the build lets imports wait, and only there are the texts apart.
  await Promise.all([rendreCles(), !estConstruite && debut.then((suite) => suite?.())]);
  attendreAvantImport(() => debut);
  const principal = chargerPrincipal();
  void debut.then(attendreAvantImport);
  try {
    await principal;
    oublierRechargement();
  } catch (erreur) {
    console.error(erreur);
    if (!dejaRecharge() && marquerRechargement()) location.reload();
    else montrerEchec();
  }
}
