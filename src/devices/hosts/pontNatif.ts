import { messageErreur, notifier } from "@/core/device/notifications";
import { plateformeCourante } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import type { PontSortie } from "@/devices/output/hote";
import type { TypeImprimante } from "@/devices/output/imprimantes";

export interface AppareilTrouve {
  adresse: string;
  nom: string;
}

export interface PaquetMiseAJour {
  version: string;
  /** Address of the server that publishes it. */
  plateforme: string;
  fichier: string;
  /** The host refuses a package whose digest is another one, or that comes without. */
  empreinte: string | undefined;
}

/** What the application asks of the host around its page, the same on Windows and on Android. */
export interface PontNatif extends PontSortie {
  plateforme: "android" | "windows";
  imprimantes: (genre: TypeImprimante) => Promise<AppareilTrouve[]>;
  chercherReseau: () => Promise<AppareilTrouve[]>;
  /** With the application that the system has for files of this type. */
  ouvrir: (nom: string, fichier: Blob) => Promise<void>;
  ouvrirLien: (adresse: string) => Promise<void>;
  ecranAllume: (oui: boolean) => Promise<void>;
  /** The bars of the system follow the page. */
  barres: (couleur: string, clair: boolean) => Promise<void>;

  /** The update that the host holds ready; `demarrageWindows` when Windows itself started the application. */
  miseAJourPrete?: () => Promise<{ version: string; demarrageWindows?: boolean } | null>;
  /** The version that is now ready; nothing when none is to be offered. */
  preparerMiseAJour?: (paquet: PaquetMiseAJour) => Promise<string | null>;
  /** On Windows the application closes and starts again. */
  installerMiseAJour?: (options: { auLancement: boolean }) => Promise<void>;
}

async function charger(): Promise<PontNatif | null> {
  const plateforme = plateformeCourante();
  if (plateforme === "windows") return (await import("./pontWindows")).pontWindows();
  if (plateforme === "android") return (await import("./pontAndroid")).pontAndroid();
  return null;
}

let pont: Promise<PontNatif | null> | undefined;

/** One bridge for the run; none in a browser. */
export function chargerPontNatif(): Promise<PontNatif | null> {
  pont ??= charger().catch((echec) => {
    // Its code couldn't be read this time: nothing would print for the rest of the day.
    pont = undefined;
    throw echec;
  });
  return pont;
}

/** Nothing happens in a browser, whose links open by themselves. */
export function ouvrirLienExterne(adresse: string): void {
  chargerPontNatif()
    .then((natif) => natif?.ouvrirLien(adresse))
    .catch((erreur) =>
      notifier(traduire("Lien impossible à ouvrir"), { ton: "erreur", detail: messageErreur(erreur) }),
    );
}

export function colorerBarres(couleur: string, clair: boolean): void {
  chargerPontNatif()
    .then((natif) => natif?.barres(couleur, clair))
    .catch(() => {});
}
