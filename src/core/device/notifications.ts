import { createStore } from "zustand/vanilla";
import { traduire } from "../i18n/traduire";

export type TonNotification = "succes" | "erreur" | "info";

export interface OptionsNotification {
  ton?: TonNotification;
  detail?: string;
  action?: { libelle: string; onClick: () => void };
  /** Opens outside the application. */
  lien?: { libelle: string; href: string };
}

export interface Notification extends OptionsNotification {
  id: number;
  ton: TonNotification;
  titre: string;
}

const MAX_NOTIFICATIONS = 3;
const DUREE = 3_800;
/** Time to read and to reach the button. */
const DUREE_AVEC_ACTION = 8_000;

export const notificationsEnCours = createStore<{ liste: Notification[] }>()(() => ({ liste: [] }));

let dernierId = 0;

function afficher(titre: string, options: OptionsNotification): number {
  const id = ++dernierId;
  notificationsEnCours.setState(({ liste }) => ({
    liste: [...liste.slice(1 - MAX_NOTIFICATIONS), { ...options, ton: options.ton ?? "succes", id, titre }],
  }));
  setTimeout(() => retirer(id), options.action || options.lien ? DUREE_AVEC_ACTION : DUREE);
  return id;
}

export function notifier(titre: string, options: OptionsNotification = {}): void {
  afficher(titre, options);
}

/** The person gave up what they had asked for: there is nothing to tell them. */
export class ActionAnnulee extends Error {
  constructor() {
    super(traduire("Action annulée."));
    this.name = "ActionAnnulee";
  }
}

/** Message of whatever was thrown. */
export const messageErreur = (erreur: unknown): string =>
  erreur instanceof Error ? erreur.message : String(erreur);

/** What a window tells of its own failure; nothing when the person gave up. */
export const texteEchec = (echec: unknown): string =>
  echec instanceof ActionAnnulee ? "" : messageErreur(echec) || traduire("Échec de l'enregistrement");

/** What was asked for is not stored; the message says why. Gives the notice, to be withdrawn once it is no longer true. */
export function signalerEchec(
  echec: unknown,
  titre: string = traduire("Échec de l'enregistrement"),
): number | undefined {
  if (echec instanceof ActionAnnulee) return undefined;
  return afficher(titre, { ton: "erreur", detail: messageErreur(echec) });
}

/** Makes room for what comes next; what went wrong stays, and what can still be printed or sent, with its change. */
export const oublierReussites = (): void =>
  notificationsEnCours.setState(({ liste }) => ({
    liste: liste.filter(({ ton, action, lien }) => ton === "erreur" || action || lien),
  }));

export function retirer(id: number): void {
  const { liste } = notificationsEnCours.getState();
  if (liste.some((n) => n.id === id)) {
    notificationsEnCours.setState({ liste: liste.filter((n) => n.id !== id) });
  }
}
