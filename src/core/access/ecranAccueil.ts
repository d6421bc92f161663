/*
 * Chooses the screen where a person lands, from their role, their stations and the establishment's
 * settings. ecranAccueil first keeps the screens that module, right and station allow, then
 * prefers the person's own station, then the role's usual screen, then the first one left. The
 * order of ECRANS therefore decides the fallback, and ouvreUnEcran uses the same list to tell
 * whether a set of rights opens anything.
 */
import type { Role } from "@/core/data/documents/catalogue";
import { estResponsable } from "@/core/data/documents/roles";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { aDroit } from "./droits";
import { peutOuvrirStation } from "./stationsPreparation";
import type { Droit } from "./tables/groupesDroits";
import { moduleInclus } from "./tables/modules";

export interface Ecran {
  vers: string;
  droit: Droit;
  /**
   * Left out when the screen depends on the right alone.
   */
  module?: string;
}

/** Where those land whose role opens no screen. */
export const AUCUN_ACCES = "/aucun-acces";

/** Screens that a person can land on, the preferred ones first. */
const ECRANS: readonly Ecran[] = [
  { vers: "/salle", droit: "commande.prendre", module: "restauration" },
  { vers: "/temps", droit: "temps.gerer", module: "temps" },
  { vers: "/agenda", droit: "agenda.gerer", module: "agenda" },
  { vers: "/hebergement", droit: "hebergement.gerer", module: "hebergement" },
  { vers: "/atelier", droit: "atelier.gerer", module: "atelier" },
  { vers: "/evenements", droit: "evenements.gerer", module: "evenements" },
  { vers: "/vente", droit: "commande.prendre", module: "epicerie" },
  { vers: "/station/bar", droit: "station.bar", module: "restauration" },
  { vers: "/station/cuisine", droit: "station.cuisine", module: "restauration" },
  { vers: "/caisse", droit: "caisse.session" },
  { vers: "/soiree", droit: "rapports.soiree" },
  { vers: "/rapports", droit: "rapports.voir" },
  { vers: "/comptabilite", droit: "comptabilite.voir" },
  { vers: "/comptabilite", droit: "comptabilite.cloture" },
  { vers: "/clients", droit: "clients.voir" },
  { vers: "/stock", droit: "stock.voir" },
  { vers: "/personnel", droit: "personnel.gerer" },
  { vers: "/admin", droit: "admin" },
];

/**
 * A preference, not a permission: it is used only when the screen is open, and an owner without
 * the restaurant module lands elsewhere.
 */
const ECRAN_ACCUEIL_ROLE: Readonly<Record<Role, string>> = {
  proprietaire: "/salle",
  gerant: "/salle",
  caissier: "/salle",
  serveur: "/salle",
  comptable: "/comptabilite",
  barman: "/station/bar",
  cuisinier: "/station/cuisine",
};

/** Whether people who hold these rights can do anything once they are signed in. */
export const ouvreUnEcran = (detient: (droit: Droit) => boolean, modules: readonly string[]): boolean =>
  ECRANS.some(({ droit, module }) => moduleInclus(modules, module) && detient(droit));

const STATION = "/station/";

/** Where a person of this role, working at these stations, is sent "home". */
export function ecranAccueil(role: string, stations: readonly string[] = []): string {
  // Read at each call with no subscription, so a component that shows the result must follow the
  // settings itself, as useAccueil does.
  const { modules, postes: ajoutes } = reglagesEtablissement();
  const peutOuvrir = (id: string) =>
    peutOuvrirStation(id, {
      role,
      ajoutes,
      detient: (droit) => aDroit(role, droit),
      stationsMembre: stations,
    });
  // Holding station.bar is not enough for /station/bar: a barman assigned to chicha has the right,
  // yet peutOuvrir refuses "bar".
  const ouverts = ECRANS.filter(
    ({ vers, droit, module }) =>
      moduleInclus(modules, module) &&
      aDroit(role, droit) &&
      (!vers.startsWith(STATION) || peutOuvrir(vers.slice(STATION.length))),
  );
  const prefere = ECRAN_ACCUEIL_ROLE[role as Role];
  // Added stations are not in ECRANS, so this branch is what sends a barman at chicha to
  // /station/chicha. It returns without consulting `ouverts`, hence its own check of the module.
  if (!estResponsable(role) && prefere?.startsWith(STATION) && modules.includes("restauration")) {
    const sien = stations.find(peutOuvrir);
    if (sien) return STATION + sien;
  }
  // A cook whose station.cuisine was withdrawn has no preferred screen left and gets the first
  // open one, /stock.
  return (ouverts.find(({ vers }) => vers === prefere) ?? ouverts[0])?.vers ?? AUCUN_ACCES;
}
