import type { FenetreParmi, Suite, TableFenetres } from "@/ui/blocks/FenetreOuverte";

interface Ouvertures {
  travail: { travailId: string };
  /** Several objects whose labels bear this code. */
  memeNumero: { code: string };
  /** Without a job: a new one. */
  saisie: { travailId?: string };
  /** `acompte`: only a part of it, before the object is collected. */
  encaissement: { travailId: string; commandeId: string; acompte?: boolean };
  /** Given back as it came. */
  rendre: { travailId: string };
  lavage: object;
  /** Who washes. */
  laveur: { travailId: string };
  partLaveur: { laveurId: string };
}

export type FenetreAtelier = FenetreParmi<Ouvertures>;
export type SuiteAtelier = Suite<FenetreAtelier>;

export const FICHES = ["travail"] as const;

export const FENETRES: TableFenetres<Ouvertures> = {
  travail: () => import("./FenetreTravail").then((m) => m.FenetreTravail),
  memeNumero: () => import("./FenetreMemeNumero").then((m) => m.FenetreMemeNumero),
  saisie: () => import("./FenetreSaisieTravail").then((m) => m.FenetreSaisieTravail),
  encaissement: () => import("./FenetreEncaisserTravail").then((m) => m.FenetreEncaisserTravail),
  rendre: () => import("./FenetreRendreObjet").then((m) => m.FenetreRendreObjet),
  lavage: () => import("./washes/FenetreSaisieLavage").then((m) => m.FenetreSaisieLavage),
  laveur: () => import("./washes/FenetreLaveur").then((m) => m.FenetreLaveur),
  partLaveur: () => import("./washes/FenetrePartLaveur").then((m) => m.FenetrePartLaveur),
};
