import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { sessionsOuvertes } from "@/domain/till/bilanSession";
import type { ChargeurEcran } from "@/ui/blocks/EcranDiffere";

/** The business day that is looked at, from its first instant to the first one after it. */
export interface JourneeVue {
  jour: string;
  debut: string;
  fin: string;
  /** It is the one in progress. */
  enCours: boolean;
  /** First instant whose operations this device still has; undefined when it keeps them all. */
  gardeDepuis: string | undefined;
}

export interface ProprietesOnglet extends JourneeVue {
  /** Opens another tab. */
  aller: (onglet: string) => void;
}

export interface OngletRapport {
  id: string;
  libelle: string;
  /** For whom it is, when not for everybody. */
  si?: (donnees: Collections, reglages: Reglages) => boolean;
  /** Shown on the tab when above 0. */
  compte?: (donnees: Collections, journee: JourneeVue) => number;
  /** Under the title, for a tab that isn't about one day. */
  horsJournee?: string;
  charger: ChargeurEcran<ProprietesOnglet>;
}

/** Each is loaded when it is first opened. */
export const ONGLETS_RAPPORTS: readonly OngletRapport[] = [
  {
    id: "journee",
    libelle: traduire("Journée"),
    charger: () => import("./day/OngletJournee").then((m) => m.OngletJournee),
  },
  {
    id: "caisses",
    libelle: traduire("Caisses"),
    compte: (donnees) => sessionsOuvertes(donnees).length,
    charger: () => import("./tills/OngletCaisses").then((m) => m.OngletCaisses),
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
];
