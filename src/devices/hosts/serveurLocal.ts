import { lirePoste, plateformeCourante } from "@/core/device/poste";
import { definirServeurLocalHeberge, type SanteRelais } from "@/core/device/relais";
import { traduire } from "@/core/i18n/traduire";
import { appelerHote } from "./commandesHote";

/** What the running local server reports about itself. */
export type SanteServeurLocal = SanteRelais;

/** The local server of this PC as the Windows host sees it. */
export interface EtatServeurLocal {
  /** The host keeps it running. */
  actif: boolean;
  installe: boolean;
  /** Absent while it doesn't answer. */
  local?: SanteServeurLocal;
  /** `relance` while the host waits to start it again. */
  processus?: string;
  /** Seconds. */
  relanceDans?: number;
  erreur?: ErreurServeurLocal;
  demarrageWindows?: boolean;
  version?: string;
}

export interface EtatPareFeu {
  /** `bloque`: the other devices can't reach this PC. `a-confirmer`: Windows will ask at the first access. */
  etat?: string;
  reseauPublic?: boolean;
}

/** The value with which a host command fails. */
export type ErreurServeurLocal = string | Error | { code?: string; detail?: string };

/** It has no establishment yet, or serves another one than this device's. */
export const aAssocier = (local: SanteServeurLocal | undefined): boolean =>
  !local?.appaire || (!!local.etablissement && local.etablissement.id !== lirePoste()?.etablissement.id);

export const serveurLocalPossible = (): boolean => plateformeCourante() === "windows";

export const etatServeurLocal = () => appelerHote<EtatServeurLocal>("serveur_local_etat");
export const pareFeuServeurLocal = () => appelerHote<EtatPareFeu>("serveur_local_pare_feu");
/** Windows asks the person in front of the PC. */
export const autoriserPareFeu = () => appelerHote("serveur_local_autoriser_pare_feu");
export const activerServeurLocal = (plateforme: string) =>
  appelerHote<EtatServeurLocal>("serveur_local_activer", { plateforme });
export const appairerServeurLocal = (code: string) => appelerHote("serveur_local_appairer", { code });

/** Bytes received, and to receive. */
export type SuivreTelechargement = (recu: number, total: number) => void;

export async function installerServeurLocal(
  plateforme: string,
  suivre?: SuivreTelechargement,
): Promise<void> {
  const cesser = globalThis.hoteMavek?.ecouter?.("serveur-local-progression", (charge) => {
    const { recu, total } = charge as { recu: number; total: number };
    suivre?.(recu, total);
  });
  try {
    await appelerHote("serveur_local_installer", { plateforme });
  } finally {
    cesser?.();
  }
}

/** Its data stay on the PC. */
export async function desactiverServeurLocal(): Promise<void> {
  await appelerHote("serveur_local_desactiver");
  definirServeurLocalHeberge(false);
}

/** What went wrong, in words. */
export function messageServeurLocal(erreur: unknown): string {
  if (typeof erreur === "string" && erreur) return erreur;
  if (erreur instanceof Error && erreur.message) return erreur.message;
  const { code, detail } = (erreur || {}) as { code?: string; detail?: string };
  switch (code) {
    case "hors-ligne":
      return traduire(
        "Pas de connexion Internet. La première activation télécharge le serveur local depuis la plateforme : réessayez quand Internet revient.",
      );
    case "telechargement":
      return traduire(
        "Le serveur local n’est pas encore disponible au téléchargement ({detail}). Réessayez plus tard.",
        { detail: detail ?? "" },
      );
    case "paquet-invalide":
      return traduire("Le fichier téléchargé est incomplet ou abîmé. Réessayez.");
    case "paquet-absent":
      return traduire(
        "Le serveur local n’est pas encore téléchargé sur ce PC. Une connexion Internet est nécessaire la première fois.",
      );
    case "port-occupe":
      return traduire(
        "Le port 7000 de ce PC est déjà utilisé par un autre programme. Fermez-le ou redémarrez le PC, puis réessayez.",
      );
    case "demarrage":
    case "injoignable":
      return traduire("Le serveur local ne démarre pas. Réessayez ; si cela continue, redémarrez le PC.");
    case "refuse":
      return detail
        ? traduire("Le serveur local refuse : {detail}", { detail: traduire(detail) })
        : traduire("Le serveur local n’a pas pu être associé à l’établissement. Réessayez.");
    case "pare-feu":
    case "pare-feu-refuse":
      return traduire("Le pare-feu de Windows n’a pas été modifié.");
    case "disque":
      return traduire("Écriture impossible sur ce PC ({detail}).", { detail: detail ?? "" });
    default:
      return traduire("Le serveur local ne répond pas comme prévu ({detail}).", {
        detail: detail || code || "?",
      });
  }
}
