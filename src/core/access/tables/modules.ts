/*
 * Lists the modules an establishment can switch on and answers what follows from a chosen set.
 * `modulesValides` cleans a stored list, `rolesDesModules` turns modules into the roles on offer,
 * and `moduleInclus` tests a single requirement. Ids are plain strings, so every lookup has to
 * cope with an unknown one.
 */
import type { Role } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";

export interface Module {
  id: string;
  nom: string;
  description: string;
  /**
   * Read by `secteurDisponible`: one module set to false makes each sector that lists it
   * unavailable.
   */
  disponible: boolean;
  /** Roles that the module brings beside the base roles. */
  roles: readonly Role[];
}

export const MODULES: readonly Module[] = [
  {
    id: "restauration",
    nom: traduire("Service à table"),
    description: traduire("Salle et tables, commandes, écrans du bar et de la cuisine, additions partagées."),
    disponible: true,
    roles: ["serveur", "barman", "cuisinier"],
  },
  {
    id: "epicerie",
    nom: traduire("Vente au comptoir"),
    description: traduire(
      "Vente rapide par code-barres, vente au poids, paniers en attente, étiquettes de prix.",
    ),
    disponible: true,
    roles: ["serveur"],
  },
  {
    id: "agenda",
    nom: traduire("Rendez-vous et réservations"),
    description: traduire(
      "Agenda du personnel et des cabines, rendez-vous, rappels WhatsApp, encaissement des prestations.",
    ),
    disponible: true,
    roles: ["serveur"],
  },
  {
    id: "evenements",
    nom: traduire("Salles et événements"),
    description: traduire(
      "Calendrier des salles, options, devis, échéancier des versements, caution, fiche de l’événement.",
    ),
    disponible: true,
    roles: ["serveur"],
  },
  {
    id: "hebergement",
    nom: traduire("Chambres et nuitées"),
    description: traduire("Plan des chambres, arrivées et départs, nuitées et note du séjour."),
    disponible: true,
    roles: ["serveur"],
  },
  {
    id: "atelier",
    nom: traduire("Atelier et réparations"),
    description: traduire("Ordres de travail, dépôts et retraits, suivi jusqu’à la livraison."),
    disponible: true,
    roles: ["serveur"],
  },
  {
    id: "temps",
    nom: traduire("Location au temps"),
    description: traduire("Billards, consoles, terrains : chronomètre par poste et facturation à la durée."),
    disponible: true,
    roles: ["serveur"],
  },
];

const MODULES_DEFAUT: readonly string[] = ["restauration"];

/** Offered whatever the modules. */
const ROLES_DE_BASE: readonly Role[] = ["proprietaire", "gerant", "caissier", "comptable"];

/** Order of every list of roles. */
const ORDRE_ROLES: readonly Role[] = [
  "proprietaire",
  "gerant",
  "caissier",
  "serveur",
  "comptable",
  "barman",
  "cuisinier",
];

/**
 * Gives undefined for an unknown id, which `modulesValides` relies on to filter.
 */
export const moduleParId = (id: string): Module | undefined => MODULES.find((module) => module.id === id);

/** The known modules of a stored list, each once; table service when there is none. */
export function modulesValides(modules?: readonly string[] | null): string[] {
  // A Set built from null or undefined is empty, so a missing list needs no test of its own.
  // Stored order is kept: ["epicerie", "x", "epicerie"] gives ["epicerie"].
  const valides = [...new Set(modules)].filter(moduleParId);
  // The default is copied, so a caller that changes its result leaves the constant intact.
  return valides.length ? valides : [...MODULES_DEFAUT];
}

/**
 * ["epicerie"] gives proprietaire, gerant, caissier, serveur, comptable: the base roles plus the
 * one the module brings. Unknown modules add nothing.
 */
export function rolesDesModules(modules: readonly string[]): Role[] {
  const roles = new Set([...ROLES_DE_BASE, ...modules.flatMap((id) => moduleParId(id)?.roles ?? [])]);
  // Filtering the ordered list both sorts and limits the result, so a role missing from
  // `ORDRE_ROLES` would never be offered.
  return ORDRE_ROLES.filter((role) => roles.has(role));
}

/** What asks for no module is always there. */
export const moduleInclus = (modules: readonly string[], module?: string): boolean =>
  !module || modules.includes(module);
