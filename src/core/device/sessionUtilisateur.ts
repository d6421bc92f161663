import { createStore } from "zustand/vanilla";
import type { Utilisateur } from "@/core/data/documents/catalogue";

interface Session {
  /** The person's document as it stands. */
  utilisateur: Utilisateur | null;
  /** Token of the management session that the server opened for this person. */
  jetonGestion: string | null;
}

export const sessionUtilisateur = createStore<Session>()(() => ({ utilisateur: null, jetonGestion: null }));

export function connecter(utilisateur: Utilisateur): void {
  sessionUtilisateur.setState({ utilisateur, jetonGestion: null });
}

export function deconnecter(): void {
  sessionUtilisateur.setState({ utilisateur: null, jetonGestion: null });
}

export function definirJetonGestion(jetonGestion: string | null): void {
  sessionUtilisateur.setState({ jetonGestion });
}

/**
 * To call each time the members' documents have changed: the session takes over the signed-in person's role,
 * stations and title, and ends when the person is gone or no longer active.
 */
export function actualiserSession(utilisateurs: readonly Utilisateur[]): void {
  const { utilisateur } = sessionUtilisateur.getState();
  if (!utilisateur) return;
  const actuel = utilisateurs.find(({ _id }) => _id === utilisateur._id);
  if (!actuel?.actif) deconnecter();
  else if (actuel !== utilisateur) sessionUtilisateur.setState({ utilisateur: actuel });
}
