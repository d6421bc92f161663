import { createStore } from "zustand/vanilla";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { estResponsable } from "@/core/data/documents/roles";

interface Session {
  /** The person's document as it stands. */
  utilisateur: Utilisateur | null;
  /** Token of the management session that the server opened for this person. */
  jetonGestion: string | null;
}

export const sessionUtilisateur = createStore<Session>()(() => ({ utilisateur: null, jetonGestion: null }));

/** Only for what nobody reaches without signing in. */
export const utilisateurCourant = (): Utilisateur => sessionUtilisateur.getState().utilisateur as Utilisateur;

/** Who signs what is written now. */
export const auteurCourant = (): IdPersonne => sessionUtilisateur.getState().utilisateur?._id ?? "";

/** Digest of the code that opened the session. */
let codeSession: string | undefined;

export function connecter(utilisateur: Utilisateur): void {
  codeSession = utilisateur.pinHash;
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
 * stations and title, and ends when the person is gone or no longer active. Whoever becomes an owner or a manager with
 * another code than the one they came in with has to type it.
 */
export function actualiserSession(utilisateurs: readonly Utilisateur[]): void {
  const { utilisateur } = sessionUtilisateur.getState();
  if (!utilisateur) return;
  const actuel = utilisateurs.find(({ _id }) => _id === utilisateur._id);
  const promu = estResponsable(actuel?.role) && !estResponsable(utilisateur.role);
  if (!actuel?.actif || (promu && actuel.pinHash !== codeSession)) deconnecter();
  else if (actuel !== utilisateur) sessionUtilisateur.setState({ utilisateur: actuel });
}
