/*
 * Builds the entries of the alert bell from what the caller hands in: navigation links, counts,
 * replication state and a few optional sources. Small builders word the entries for
 * synchronisation, versions and stations, and `alertesCloche` sets them among its own in one fixed
 * order, then drops those that don't apply. Several entries depend on the person's links, so that
 * nobody is sent to a screen missing from their navigation.
 */
import {
  BellRing,
  CloudAlert,
  CloudDownload,
  CloudOff,
  ConciergeBell,
  HandCoins,
  HardDrive,
  IdCard,
  PackageMinus,
  Printer,
  QrCode,
  Router,
  Server,
} from "lucide-react";
import { aDroit } from "@/core/access/droits";
import { ROUTE_STATION } from "@/core/access/ecrans";
import { VERSION_APPLICATION } from "@/core/device/poste";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import type { AvisServeurLocal } from "@/devices/hosts/avisServeurLocal";
import type { OffreMiseAJour } from "@/devices/hosts/versionPubliee";
import type { EtatReplication } from "@/replication/etatReplication";
import type { AlerteCloche } from "./ClocheAlertes";
import type { Compteurs } from "./compteursNavigation";
import { type LienNavigation, libelleSynchro, relaisSansInternet } from "./routesNavigation";

/** What the table service follows for the person who is signed in. */
interface SuiviSalle {
  /** Their orders that are ready to serve. */
  prets: readonly { table: string }[];
  /** Orders that customers sent from their table. */
  demandes?: readonly { table: string }[];
  /**
   * Tables that are calling; they open the same view as the customers' orders.
   */
  appels?: readonly { table: string }[];
}

/**
 * Only the first four are required. An optional source that is absent simply yields no entry.
 */
interface SourcesAlertes {
  role: string;
  liens: readonly LienNavigation[];
  compteurs: Compteurs;
  replication: EtatReplication;
  /** Absent where no table is served. */
  salle?: SuiviSalle;
  /** Deposits given back here or sold here, while another device did the opposite. */
  contredits?: readonly string[];
  /** Sessions of packages that two devices have taken, each with what the client owes for it. */
  seancesEnTrop?: readonly { clientId: string; texte: string }[];
  /** Preparation slips that no printer took, and what prints them. */
  bons?: { manques: readonly { table: string }[]; imprimer: () => void };
  offre?: OffreMiseAJour;
  avis?: AvisServeurLocal;
  windows?: boolean;
}

/**
 * Names each table once, in the order first met: orders for tables 4, 4 and 7 give "4, 7". The
 * titles count the orders themselves, so they may say 3 beside two tables.
 */
const tables = (liste: readonly { table: string }[]): string =>
  [...new Set(liste.map(({ table }) => table))].join(", ");

/**
 * Gives one entry at most, under one key, so the order of the tests decides which state wins. A
 * device that is both "isole" and `incomplet` gets the warning tone, since that test comes before
 * the one for missing data. The words come from `libelleSynchro`; only the icon and the tone are
 * chosen here.
 */
function alerteSynchro(replication: SourcesAlertes["replication"]): AlerteCloche | undefined {
  const { texte: titre, aide: detail } = libelleSynchro(replication);
  const commun = { cle: "sync", titre, detail };
  if (replication.pleine) return { ...commun, icone: HardDrive, ton: "danger" };
  if (replication.sync === "erreur") return { ...commun, icone: CloudAlert, ton: "danger" };
  if (replication.sync === "hors-ligne" || replication.sync === "isole")
    return { ...commun, icone: CloudOff, ton: "alerte" };
  if (replication.incomplet) return { ...commun, icone: CloudDownload, ton: "info" };
  if (relaisSansInternet(replication)) return { ...commun, icone: Router, ton: "info" };
  // Nothing to report: a replication that works doesn't show in the bell.
  return undefined;
}

/**
 * The bar and the kitchen have sentences of their own. Any other station is named by its link's
 * label, after a colon because that name is free text: "4 bons en attente : Chicha".
 */
function titreStation(vers: string, poste: string, n: number): string {
  if (vers === "/station/bar")
    return traduirePluriel(n, "{n} bon en attente au bar", "{n} bons en attente au bar");
  if (vers === "/station/cuisine")
    return traduirePluriel(n, "{n} bon en attente en cuisine", "{n} bons en attente en cuisine");
  return traduirePluriel(n, "{n} bon en attente : {poste}", "{n} bons en attente : {poste}", { poste });
}

/**
 * The same `action` serves both cases; only the words change with `prete`. On Windows the detail
 * also warns that the till closes and starts again.
 */
function alerteVersion({ version, prete, action }: OffreMiseAJour, windows?: boolean): AlerteCloche {
  const actuelle = { version: VERSION_APPLICATION };
  // `as const` keeps "laiton" as a literal type, which a spread into an entry needs to match the
  // tones allowed.
  const commun = { cle: "version", icone: CloudDownload, ton: "laiton", action } as const;
  if (!prete)
    return {
      ...commun,
      titre: traduire("Nouvelle version {version} de Mavek POS", { version }),
      detail: traduire("Téléchargez-la ici. Cet appareil a la version {version}.", actuelle),
    };
  return {
    ...commun,
    titre: traduire("Mavek POS {version} est prête", { version }),
    detail: windows
      ? traduire(
          "Cliquez pour l’installer maintenant : la caisse se ferme et se relance, en une minute environ. Sinon, elle s’installe au prochain lancement.",
        )
      : traduire("Touchez pour l’installer. Cet appareil a la version {version}.", actuelle),
  };
}

/**
 * Goes through the links and not through the counts: a station where something waits stays silent
 * for a person whose navigation doesn't lead there. The entries keep the order of the navigation.
 */
function alertesStations(liens: readonly LienNavigation[], compteurs: Compteurs): AlerteCloche[] {
  // Added stations aren't in this table, and their path serves as key.
  const cles: Record<string, string> = { "/station/bar": "bar", "/station/cuisine": "cuisine" };
  return liens.flatMap(({ vers, libelle, icone }) => {
    // Paths outside the stations count 0 here, so the counts of "/salle" and "/stock" can't come
    // out as preparation slips.
    const n = vers.startsWith(ROUTE_STATION) ? (compteurs[vers] ?? 0) : 0;
    return n > 0
      ? { cle: cles[vers] ?? vers, icone, ton: "info", titre: titreStation(vers, libelle, n), vers }
      : [];
  });
}

/** What needs somebody's attention on this device, in the order of the bell. */
export function alertesCloche(sources: SourcesAlertes): AlerteCloche[] {
  const { role, liens, compteurs, replication, contredits = [], offre, avis, windows } = sources;
  const { seancesEnTrop = [], bons } = sources;
  // Where no table is served, the three lists are empty and their entries fall away by themselves.
  const { prets = [], demandes = [], appels = [] } = sources.salle ?? {};
  // Holds back customers' orders, calls and the count of ready items for those without the room in
  // their navigation. `prets` isn't tested against it, being already limited to the orders of the
  // person signed in.
  const salleOuverte = liens.some(({ vers }) => vers === "/salle");
  // Not to be confused with `prets`: `pretes` counts ready items for the whole room, `prets` one
  // person's ready orders. A path without a count is undefined here, hence the zeros.
  const [pretes = 0, stock = 0] = [compteurs["/salle"], compteurs["/stock"]];
  // The order of this array is the order of the bell. Each condition leaves either an entry or an
  // empty value: an empty list of slips leaves 0, an absent source undefined, a failed test false.
  const alertes: (AlerteCloche | false | 0 | undefined)[] = [
    bons?.manques.length && {
      cle: "bons",
      icone: Printer,
      ton: "danger",
      titre: traduirePluriel(
        bons.manques.length,
        "{n} fiche de préparation à imprimer",
        "{n} fiches de préparation à imprimer",
      ),
      detail: tables(bons.manques),
      action: bons.imprimer,
    },
    alerteSynchro(replication),
    contredits.length > 0 &&
      liens.some(({ vers }) => vers === "/caisse") && {
        cle: "acomptes",
        icone: HandCoins,
        ton: "danger",
        titre: traduire("Acompte rendu que le client doit encore"),
        detail: contredits.join(" "),
        vers: "/caisse",
      },
    seancesEnTrop[0] &&
      liens.some(({ vers }) => vers === "/clients") && {
        cle: "seances",
        icone: IdCard,
        ton: "danger",
        titre: traduire("Séance de forfait prise deux fois"),
        detail: seancesEnTrop.map(({ texte }) => texte).join(" "),
        vers: `/clients?client=${encodeURIComponent(seancesEnTrop[0].clientId)}`,
      },
    prets.length > 0 && {
      cle: "prets",
      icone: BellRing,
      ton: "succes",
      titre: traduirePluriel(prets.length, "{n} commande prête pour vous", "{n} commandes prêtes pour vous"),
      detail: tables(prets),
      vers: "/salle",
    },
    stock > 0 &&
      aDroit(role, "stock.voir") && {
        cle: "stock",
        icone: PackageMinus,
        ton: "alerte",
        titre: traduirePluriel(stock, "{n} article à réapprovisionner", "{n} articles à réapprovisionner"),
        detail: traduire("Sous leur seuil d’alerte ou épuisés."),
        vers: "/stock?filtre=alerte",
      },
    salleOuverte &&
      demandes.length > 0 && {
        cle: "qr",
        icone: QrCode,
        ton: "info",
        titre: traduirePluriel(
          demandes.length,
          "{n} commande de client à valider",
          "{n} commandes de clients à valider",
        ),
        detail: traduire("Envoyées depuis les tables par QR code."),
        vers: "/salle?demandes=1",
      },
    salleOuverte &&
      appels.length > 0 && {
        cle: "appels",
        icone: ConciergeBell,
        ton: "alerte",
        titre: traduirePluriel(appels.length, "{n} table appelle", "{n} tables appellent"),
        detail: tables(appels),
        vers: "/salle?demandes=1",
      },
    salleOuverte &&
      pretes > 0 && {
        cle: "pretes",
        icone: BellRing,
        ton: "succes",
        titre: traduirePluriel(pretes, "{n} article prêt à servir", "{n} articles prêts à servir"),
        detail: traduire("Aux tables et à emporter."),
        vers: "/salle",
      },
    ...alertesStations(liens, compteurs),
    offre && alerteVersion(offre, windows),
    avis && { cle: "serveur-local", icone: Server, ton: "alerte", ...avis },
  ];
  // Removes those empty values, and with them their types, so that only entries are returned.
  return alertes.filter((alerte) => !!alerte);
}
