/*
 * Looks for a newer published version, has the native host prepare it, and puts the result on
 * offer as a ready installation or as a download link. A check first asks the host what is already
 * prepared, then compares that, or else the running version, with the manifest. The offer's action
 * leads back to lancerInstallationMiseAJour, which puts the cart away before it hands over to the
 * host. Two module variables link successive checks: whether one has already run on this page, and
 * the single pending retry.
 */
import { notifier, signalerEchec } from "@/core/device/notifications";
import { adresseApi, plateformeCourante, VERSION_APPLICATION } from "@/core/device/poste";
import { mettreALAbri } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { chargerPontNatif, ouvrirLienExterne } from "./pontNatif";
import {
  definirOffreMiseAJour,
  lienTelechargement,
  lireVersionPubliee,
  versionPlusRecente,
} from "./versionPubliee";

export const DELAI_VERIFICATION_MISE_A_JOUR = 6 * 3_600_000;
export const DELAI_NOUVEL_ESSAI_MISE_A_JOUR = 30 * 60_000;

/**
 * Starts again as true whenever the page loads, which is why estRechargement has to rule out
 * reloads.
 */
let premiereVerificationMiseAJour = true;
let minuterieNouvelEssaiMiseAJour: ReturnType<typeof setTimeout> | undefined;

/** After a change of language, or a start that failed: nobody has just opened the till. */
const estRechargement = () =>
  (performance.getEntriesByType("navigation") as PerformanceNavigationTiming[]).some(
    ({ type }) => type === "reload",
  );

/**
 * A rejection can be anything. Null becomes an empty object, and a plain string simply has none of
 * these fields, so reading them doesn't throw.
 */
const lireEchec = (echec: unknown) => (echec ?? {}) as { code?: string; detail?: string; message?: string };

const pontOuRien = () => chargerPontNatif().catch(() => null);

/** One check. Whatever fails is silent: there will be another. */
export async function verifierMiseAJour(): Promise<void> {
  const plateforme = plateformeCourante();
  if (plateforme === "web") return;
  // Read and cleared before the first await, so an overlapping check can't count as the launch
  // too.
  const lancement = premiereVerificationMiseAJour && !estRechargement();
  premiereVerificationMiseAJour = false;
  // This check does the pending retry's work.
  clearTimeout(minuterieNouvelEssaiMiseAJour);

  const pont = await pontOuRien();
  // When the host lacks this operation, the optional chain skips the catch as well and gives
  // undefined.
  const dejaPrete = await pont?.miseAJourPrete?.().catch(() => null);
  let prete = dejaPrete?.version;
  // A till that Windows starts by itself has nobody in front of it to consent.
  if (prete && lancement && plateforme === "windows" && !dejaPrete?.demarrageWindows)
    void lancerInstallationMiseAJour(prete, true);

  const publiee = await lireVersionPubliee();
  const fichier = publiee?.[plateforme];
  let aTelecharger: string | undefined;
  // With 1.2.0 already prepared, a published 1.2.0 isn't prepared again, even if 1.1.0 is running.
  if (publiee && fichier && versionPlusRecente(publiee.version, prete ?? VERSION_APPLICATION)) {
    try {
      // Thrown inside the try on purpose: such a host ends up with the download link.
      if (!pont?.preparerMiseAJour) throw new Error("This host prepares no update.");
      const preparee = await pont.preparerMiseAJour({
        version: publiee.version,
        plateforme: adresseApi(),
        fichier,
        empreinte: publiee.empreintes?.[plateforme],
      });
      // An empty answer is the host declining. The current offer goes, and no early retry is set.
      if (!preparee) return definirOffreMiseAJour();
      prete = preparee;
    } catch (echec) {
      // What isn't what was published must not be installed by hand either.
      if (lireEchec(echec).code === "paquet-invalide") definirOffreMiseAJour();
      else aTelecharger = lienTelechargement(fichier);
      // Another check may have set its own timer during the awaits above; without this, two
      // retries would be pending.
      clearTimeout(minuterieNouvelEssaiMiseAJour);
      minuterieNouvelEssaiMiseAJour = setTimeout(verifierMiseAJour, DELAI_NOUVEL_ESSAI_MISE_A_JOUR);
    }
  }

  // What is ready comes before a download: if 1.1.0 is prepared and 1.2.0 fails, 1.1.0 is what
  // gets offered.
  if (prete) {
    const version = prete;
    definirOffreMiseAJour({
      version,
      prete: true,
      action: () => void lancerInstallationMiseAJour(version),
    });
  } else if (publiee && aTelecharger) {
    const lien = aTelecharger;
    definirOffreMiseAJour({
      version: publiee.version,
      prete: false,
      action: () => ouvrirLienExterne(lien),
    });
  }
}

/** Called once, by a native host's start. */
export function demarrerVerificationMiseAJour(): void {
  void verifierMiseAJour();
  // A second call would add a second interval.
  setInterval(verifierMiseAJour, DELAI_VERIFICATION_MISE_A_JOUR);
}

/** The offer stays in the bell whatever comes of it. */
export async function lancerInstallationMiseAJour(version: string, auLancement = false): Promise<void> {
  const pont = await pontOuRien();
  if (!pont?.installerMiseAJour) return;
  try {
    // The till is about to close, whatever is in its cart.
    if (!auLancement) await mettreALAbri();
  } catch (echec) {
    // The installer closes the till, so a cart that couldn't be put away stops everything here.
    return void signalerEchec(echec, traduire("Mise à jour non installée"));
  }
  if (plateformeCourante() === "windows")
    notifier(traduire("Installation de Mavek POS {version}", { version }), {
      ton: "info",
      detail: traduire(
        "Acceptez la demande de Windows : la caisse se ferme et se relance d’elle-même, en une minute environ.",
      ),
    });
  try {
    await pont.installerMiseAJour({ auLancement });
  } catch (echec) {
    const { code, detail, message } = lireEchec(echec);
    // Ends without any notice, unlike the other failures.
    if (code === "essais") return;
    if (code === "refuse")
      notifier(traduire("Mise à jour reportée"), {
        ton: "info",
        detail: traduire("Elle reste proposée dans la cloche."),
      });
    else
      notifier(traduire("Mise à jour non installée"), {
        ton: "erreur",
        detail: detail || message || String(echec),
      });
  }
}
