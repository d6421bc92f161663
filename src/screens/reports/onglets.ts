import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import type { Devise } from "@/core/settings/devises";
import { pointsAControler, pointsVigilance } from "@/domain/reports/vigilance";
import { sessionsOuvertes } from "@/domain/till/bilanSession";
import { type OngletEcran, ongletsVisibles } from "@/ui/blocks/ongletsEcran";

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

interface ContexteOnglets {
  donnees: Collections;
  journee: JourneeVue;
  monnaie: Devise;
}

interface OngletRapport extends OngletEcran<ContexteOnglets, ProprietesOnglet> {
  /** Under the title, for a tab that isn't about one day. */
  horsJournee?: string;
}

const ONGLETS: readonly OngletRapport[] = [
  {
    id: "journee",
    libelle: traduire("Journée"),
    charger: () => import("./day/OngletJournee").then((m) => m.OngletJournee),
  },
  {
    id: "vigilance",
    libelle: traduire("Vigilance"),
    compte: ({ donnees, monnaie, journee: { debut, fin, gardeDepuis } }) =>
      pointsAControler(pointsVigilance(donnees, debut, fin, monnaie, gardeDepuis)).length || undefined,
    charger: () => import("./vigilance/OngletVigilance").then((m) => m.OngletVigilance),
  },
  {
    id: "caisses",
    libelle: traduire("Caisses"),
    compte: ({ donnees }) => sessionsOuvertes(donnees).length || undefined,
    charger: () => import("./tills/OngletCaisses").then((m) => m.OngletCaisses),
  },
  {
    id: "tresorerie",
    libelle: traduire("Trésorerie"),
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
];

export const CHARGEURS = ONGLETS.map(({ charger }) => charger);

export const ongletsRapports = (contexte: ContexteOnglets) => ongletsVisibles(ONGLETS, contexte);
