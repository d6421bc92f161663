/*
 * Declares the tabs of the reports screen and works out which of them a given context shows. Each
 * entry describes itself: `charger` fetches its component on demand, an optional `si` decides
 * whether it applies, and an optional `compte` gives a number to show with it. `ongletsRapports`
 * hands this table and the context to the shared tab logic, so a new tab only needs an entry here.
 */
import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { pointsAControler, pointsVigilance } from "@/domain/reports/vigilance";
import { quartsOuverts } from "@/domain/service/quarts";
import { sessionsOuvertes } from "@/domain/till/bilanSession";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";
import type { JourneeChoisie, ProprietesOnglet } from "./proprietesOnglet";

interface ContexteOnglets {
  donnees: Collections;
  journee: JourneeChoisie;
  reglages: Reglages;
}

interface OngletRapport extends OngletEcran<ContexteOnglets, ProprietesOnglet> {
  /** Under the title, for a tab that isn't about one day. */
  horsJournee?: string;
  /** It knows what to leave out of a day whose operations are gone. */
  joursPerdus?: true;
}

const ONGLETS: readonly OngletRapport[] = [
  {
    id: "journee",
    libelle: traduire("Journée"),
    // The dynamic import keeps the code of a tab out of the first load. It picks a named export,
    // so renaming the component means changing this line too.
    charger: () => import("./day/OngletJournee").then((m) => m.OngletJournee),
  },
  {
    id: "vigilance",
    libelle: traduire("Vigilance"),
    // Limited to the chosen day, and only to the points left to check. `|| undefined` turns 0 into
    // no count at all.
    compte: ({ donnees, reglages: { monnaie }, journee: { debut, fin, gardeDepuis } }) =>
      pointsAControler(pointsVigilance(donnees, { debut, fin, gardeDepuis }, monnaie)).length || undefined,
    charger: () => import("./vigilance/OngletVigilance").then((m) => m.OngletVigilance),
  },
  {
    id: "caisses",
    libelle: traduire("Caisses"),
    joursPerdus: true,
    // Counts open sessions over all the data it is given, without the bounds of the chosen day.
    compte: ({ donnees }) => sessionsOuvertes(donnees).length || undefined,
    charger: () => import("./tills/OngletCaisses").then((m) => m.OngletCaisses),
  },
  {
    id: "tresorerie",
    libelle: traduire("Trésorerie"),
    joursPerdus: true,
    charger: () => import("./treasury/OngletTresorerie").then((m) => m.OngletTresorerie),
  },
  {
    id: "tickets",
    libelle: traduire("Tickets"),
    charger: () => import("./tickets/OngletTickets").then((m) => m.OngletTickets),
  },
  {
    id: "z",
    libelle: traduire("Rapports Z"),
    horsJournee: traduire("Clôtures numérotées de la caisse, à conserver pour la comptabilité"),
    charger: () => import("./z/OngletRapportsZ").then((m) => m.OngletRapportsZ),
  },
  {
    id: "commissions",
    libelle: traduire("Commissions"),
    horsJournee: traduire("Ce que chaque personne a gagné, et les pourboires à lui remettre"),
    si: ({ reglages }) => reglages.modules.includes("agenda"),
    charger: () => import("./commissions/OngletCommissions").then((m) => m.OngletCommissions),
  },
  {
    id: "production",
    libelle: traduire("Bar et cuisine"),
    // Recorded shifts are enough to keep the tab, so switching the module off doesn't hide past
    // work.
    si: ({ donnees, reglages }) => reglages.modules.includes("restauration") || donnees.quarts.length > 0,
    compte: ({ donnees }) => quartsOuverts(donnees).length || undefined,
    charger: () => import("./production/OngletProduction").then((m) => m.OngletProduction),
  },
  {
    id: "ordonnancier",
    libelle: traduire("Ordonnancier"),
    horsJournee: traduire("Médicaments des listes I et II et stupéfiants, à leur délivrance"),
    // Same principle as for production: prescriptions already recorded stay reachable when the
    // sector changes.
    si: ({ donnees, reglages }) => reglages.secteur === "sante" || donnees.ordonnances.length > 0,
    charger: () => import("./prescriptions/OngletOrdonnancier").then((m) => m.OngletOrdonnancier),
  },
];

export const ongletsRapports = (contexte: ContexteOnglets) => ongletsVisibles(ONGLETS, contexte);
