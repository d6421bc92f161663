/*
 * Builds partial lines and states for tests, both deriving the line's id from the same key, so
 * that a state finds its line.
 */
import type { Ligne } from "@/core/data/documents/ventes";

/** For tests: an instant, the lines and the steps of one day in a kitchen. */
export const a = (heure: string) => `2025-03-10T${heure}:00.000Z`;

/**
 * Limits as they stand at 13:00, since `pretes` lies the ten minutes of `debutsService` before it.
 */
export const DEBUTS = { historique: "2025-03-05T00:00:00.000Z", journee: a("08:00"), pretes: a("12:50") };

export const ligneEssai = (cle: string, heure: string, champs: Partial<Ligne> = {}): Partial<Ligne> => ({
  _id: `ligne:${cle}`,
  commandeId: "commande:1",
  tableId: "table:1",
  produitId: `produit:${cle}`,
  nom: cle,
  qte: 1,
  station: "cuisine",
  parId: "utilisateur:awa",
  creeLe: a(heure),
  ...champs,
});

export const etatEssai = (
  cle: string,
  statut: "preparation" | "prete" | "servie",
  heure: string,
  par = "p",
) => ({
  ligneId: `ligne:${cle}`,
  statut,
  parId: `utilisateur:${par}` as const,
  creeLe: a(heure),
});
