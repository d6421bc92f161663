/*
 * Works out which screens a person can open and which one they reach first. Each path in `ECRANS`
 * carries its conditions, `ecranPermis` tests them against a role and the settings, and
 * `ecransOuverts` keeps the paths that pass, then appends the added stations. `ecranAccueil` picks
 * one from that result: the preferred screen if it is open, else the first open one, else
 * `AUCUN_ACCES`. The order of `ECRANS` is therefore behaviour, not layout.
 */
import type { Role } from "@/core/data/documents/catalogue";
import { estResponsable } from "@/core/data/documents/roles";
import { type Reglages, reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { aDroit } from "./droits";
import { estStationStandard, peutOuvrirStation } from "./stationsPreparation";
import type { Droit } from "./tables/groupesDroits";
import { moduleInclus } from "./tables/modules";

/** What a screen asks of the person and of the establishment. */
interface Conditions {
  /** One right of the list is enough. */
  droit: Droit | readonly Droit[];
  module?: string;
  secteurs?: readonly string[];
  si?: (role: string, modules: readonly string[]) => boolean;
}

/** Where those land whose role opens no screen. */
export const AUCUN_ACCES = "/aucun-acces";

export const ROUTE_STATION = "/station/";

/** Every screen of the navigation; people land on the first one that is open to them. */
const ECRANS = {
  "/salle": { droit: "commande.prendre", module: "restauration" },
  "/temps": { droit: "temps.gerer", module: "temps" },
  "/agenda": { droit: "agenda.gerer", module: "agenda" },
  "/hebergement": { droit: "hebergement.gerer", module: "hebergement" },
  "/atelier": { droit: "atelier.gerer", module: "atelier" },
  "/evenements": { droit: "evenements.gerer", module: "evenements" },
  "/vente": { droit: "commande.prendre", module: "epicerie" },
  "/station/bar": { droit: "station.bar", module: "restauration" },
  "/station/cuisine": { droit: "station.cuisine", module: "restauration" },
  "/caisse": { droit: "caisse.session" },
  "/soiree": { droit: "rapports.soiree" },
  "/rapports": { droit: "rapports.voir" },
  "/comptabilite": { droit: ["comptabilite.voir", "comptabilite.cloture"] },
  "/clients": { droit: "clients.voir" },
  "/stock": { droit: "stock.voir" },
  "/personnel": { droit: "personnel.gerer" },
  "/admin": { droit: "admin" },
  "/demandes": { droit: ["achats.demander", "stock.commande"] },
  "/reservations": { droit: "clients.gerer", module: "restauration" },
  "/entree": { droit: "commande.encaisser", module: "restauration", secteurs: ["loisirs"] },
  "/devis": {
    droit: "commande.prendre",
    // With only `restauration` switched on, a `serveur` is refused here although the right is
    // held; with `epicerie`, the right is enough.
    si: (role, modules) => modules.includes("epicerie") || estResponsable(role),
  },
  "/disponibilites": { droit: "commande.prendre", module: "restauration" },
  "/achats": { droit: "stock.voir" },
  "/tableau": { droit: "rapports.voir" },
} as const satisfies Readonly<Record<string, Conditions>>;

export type CheminEcran = keyof typeof ECRANS;

/**
 * String keys keep the order in which they are written, so this list carries the landing order of
 * the table.
 */
const CHEMINS = Object.keys(ECRANS) as CheminEcran[];

type ReglagesEcrans = Pick<Reglages, "modules" | "secteur">;

/**
 * For a station path this tests the right and the module only; the limit set by a member's own
 * stations is added in `ecransOuverts`.
 */
export function ecranPermis(
  chemin: CheminEcran,
  role: string,
  { modules, secteur }: ReglagesEcrans,
  detient = (droit: Droit) => aDroit(role, droit),
): boolean {
  const { droit, module, secteurs, si }: Conditions = ECRANS[chemin];
  // All four tests must pass, and a condition left out passes. `flat` turns a single right or a
  // list into one array, so "/demandes" opens with either of its two rights. "/entree" stays shut
  // in sector "restauration" even with its right and module, because it asks for "loisirs".
  return (
    moduleInclus(modules, module) &&
    [droit].flat().some(detient) &&
    (!secteurs || secteurs.includes(secteur)) &&
    (!si || si(role, modules))
  );
}

/** The stations that the establishment added, where it has any, beside those that have a screen of their own. */
export const stationsAjoutees = ({ modules, postes }: Pick<Reglages, "modules" | "postes">) =>
  modules.includes("restauration") ? postes.filter(({ id }) => !estStationStandard(id)) : [];

interface Personne {
  role: string;
  detient?: (droit: Droit) => boolean;
  stationsMembre?: readonly string[];
}

/** What a person may open, where they would rather land first. */
export function ecransOuverts(
  { role, detient = (droit) => aDroit(role, droit), stationsMembre }: Personne,
  reglages: Pick<Reglages, "modules" | "secteur" | "postes">,
): string[] {
  const sOuvre = (id: string) =>
    peutOuvrirStation(id, { role, ajoutes: reglages.postes, detient, stationsMembre });
  // Standard stations must pass both tests: "/station/bar" loses its nine-character prefix and
  // "bar" goes to `sOuvre`. Added stations have no entry in the table, so they come last.
  return [
    ...CHEMINS.filter(
      (chemin) =>
        ecranPermis(chemin, role, reglages, detient) &&
        (!chemin.startsWith(ROUTE_STATION) || sOuvre(chemin.slice(ROUTE_STATION.length))),
    ),
    ...stationsAjoutees(reglages).flatMap(({ id }) => (sOuvre(id) ? ROUTE_STATION + id : [])),
  ];
}

const ECRAN_ACCUEIL_ROLE: Readonly<Record<Role, string>> = {
  proprietaire: "/salle",
  gerant: "/salle",
  caissier: "/salle",
  serveur: "/salle",
  comptable: "/comptabilite",
  barman: "/station/bar",
  cuisinier: "/station/cuisine",
};

/** Where a person of this role, working at these stations, is sent "home". */
export function ecranAccueil(role: string, stationsMembre: readonly string[] = []): string {
  const ouverts = ecransOuverts({ role, stationsMembre }, reglagesEtablissement());
  const prefere = ECRAN_ACCUEIL_ROLE[role as Role];
  // A member's own stations win over the role's screen, in the order they were given: a `barman`
  // with ["grill", "bar"], both open, goes to "/station/grill".
  if (!estResponsable(role) && prefere?.startsWith(ROUTE_STATION)) {
    const sien = stationsMembre.map((id) => ROUTE_STATION + id).find((vers) => ouverts.includes(vers));
    if (sien) return sien;
  }
  // A role outside the table has no preferred screen, so it falls through to the first open one.
  return (ouverts.includes(prefere) ? prefere : ouverts[0]) ?? AUCUN_ACCES;
}
