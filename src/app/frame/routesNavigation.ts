/*
 * Holds the table of main screens, works out which of them a person gets as links, and puts the
 * state of replication into words. The table gives order, label, icon and loader; liensNavigation
 * filters it by the rights and settings passed in, then inserts the stations that the
 * establishment added. The second half is independent of the first: libelleSynchro picks one label
 * from the replication state, where special cases such as a full memory or missing history come
 * before the plain label of the connection. Labels are translated once, when the module loads.
 */
import {
  Calculator,
  CalendarClock,
  ChartColumn,
  ClipboardPen,
  FileText,
  HandCoins,
  IdCard,
  LayoutDashboard,
  LayoutGrid,
  ListChecks,
  MoonStar,
  Package,
  Settings,
  Ticket,
  Truck,
  Users,
} from "lucide-react";
import { type CheminEcran, ecransOuverts, ROUTE_STATION, stationsAjoutees } from "@/core/access/ecrans";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import type { EtatReplication, EtatSync } from "@/replication/etatReplication";
import type { ChargeurEcran } from "@/ui/blocks/EcranDiffere";
import type { Icone } from "@/ui/theme/classes";
import { ICONES_MODULES, ICONES_SECTEURS } from "@/ui/theme/icones";
import { iconeStation } from "@/ui/theme/NomStation";

interface Ecran {
  /** Its path. */
  vers: string;
  /** Its code, loaded when it is first opened. */
  ecran: ChargeurEcran;
}

/**
 * What a menu or a search needs to show a link. It has no loader, which lets stations added by the
 * establishment be links although they have no entry in the table.
 */
export interface LienNavigation {
  vers: string;
  libelle: string;
  icone: Icone;
  /** A screen that is opened from this one, under the same conditions. */
  ouvre?: Ecran;
}

/**
 * Narrowing vers to CheminEcran makes the compiler refuse a path that the access rules don't know.
 */
type EntreeNavigation = LienNavigation & Ecran & { vers: CheminEcran };

/** One screen for all stations. */
export const ecranStation: ChargeurEcran = () =>
  import("@/screens/service/stations/EcranStation").then((m) => m.EcranStation);

/** The main navigation in its order, with the screens that it opens, guarded by the same conditions. */
export const routesNavigation: readonly EntreeNavigation[] = [
  {
    vers: "/tableau",
    // The import sits inside a function, so nothing is fetched while the table is built. Its path
    // is written out in each entry because bundlers need a literal to split the screen into its
    // own chunk; then picks the named export.
    ecran: () => import("@/screens/reports/dashboard/EcranTableauDeBord").then((m) => m.EcranTableauDeBord),
    libelle: traduire("Tableau de bord"),
    icone: LayoutDashboard,
  },
  {
    vers: "/hebergement",
    ecran: () => import("@/screens/bookings/stays/EcranChambres").then((m) => m.EcranChambres),
    libelle: traduire("Chambres"),
    icone: ICONES_MODULES.hebergement,
  },
  {
    vers: "/atelier",
    ecran: () => import("@/screens/workshop/repairs/EcranAtelier").then((m) => m.EcranAtelier),
    libelle: traduire("Atelier"),
    icone: ICONES_MODULES.atelier,
  },
  {
    vers: "/temps",
    ecran: () => import("@/screens/workshop/games/EcranJeux").then((m) => m.EcranJeux),
    libelle: traduire("Jeux"),
    icone: ICONES_MODULES.temps,
  },
  {
    vers: "/entree",
    ecran: () => import("@/screens/workshop/entrance/EcranEntree").then((m) => m.EcranEntree),
    libelle: traduire("Entrée"),
    icone: Ticket,
  },
  {
    vers: "/devis",
    ecran: () => import("@/screens/documents/EcranDevis").then((m) => m.EcranDevis),
    libelle: traduire("Devis¦liste"),
    icone: FileText,
  },
  {
    vers: "/agenda",
    ecran: () => import("@/screens/bookings/agenda/EcranAgenda").then((m) => m.EcranAgenda),
    libelle: traduire("Agenda"),
    icone: ICONES_MODULES.agenda,
  },
  {
    vers: "/evenements",
    ecran: () => import("@/screens/bookings/events/EcranEvenements").then((m) => m.EcranEvenements),
    libelle: traduire("Événements"),
    icone: ICONES_MODULES.evenements,
  },
  {
    vers: "/vente",
    ecran: () => import("@/screens/sale/counter/EcranVente").then((m) => m.EcranVente),
    libelle: traduire("Vente"),
    icone: ICONES_SECTEURS.commerce,
  },
  {
    vers: "/salle",
    ecran: () => import("@/screens/service/floor/EcranPlanSalle").then((m) => m.EcranPlanSalle),
    ouvre: {
      vers: "/table/:tableId",
      // A table is reached from the floor plan and has no link of its own. Being nested here, it
      // needs no separate right: whoever has "/salle" has it too.
      ecran: () => import("@/screens/service/order/EcranTable").then((m) => m.EcranTable),
    },
    libelle: traduire("Salle"),
    icone: LayoutGrid,
  },
  {
    vers: "/reservations",
    ecran: () => import("@/screens/service/reservations/EcranReservations").then((m) => m.EcranReservations),
    libelle: traduire("Réservations"),
    icone: CalendarClock,
  },
  {
    vers: "/disponibilites",
    ecran: () => import("@/screens/service/stations/StockStation").then((m) => m.PageDisponibilites),
    libelle: traduire("Disponibilités"),
    icone: ListChecks,
  },
  {
    vers: "/station/bar",
    ecran: ecranStation,
    libelle: traduire("Bar"),
    icone: iconeStation("bar", []),
  },
  {
    vers: "/station/cuisine",
    ecran: ecranStation,
    libelle: traduire("Cuisine"),
    icone: iconeStation("cuisine", []),
  },
  {
    vers: "/caisse",
    ecran: () => import("@/screens/sale/till/EcranCaisse").then((m) => m.EcranCaisse),
    libelle: traduire("Caisse"),
    icone: HandCoins,
  },
  {
    vers: "/soiree",
    ecran: () => import("@/screens/reports/evening/EcranRapportCloture").then((m) => m.EcranRapportCloture),
    libelle: traduire("Clôture"),
    icone: MoonStar,
  },
  {
    vers: "/clients",
    ecran: () => import("@/screens/customers/EcranClients").then((m) => m.EcranClients),
    libelle: traduire("Clients"),
    icone: Users,
  },
  {
    vers: "/stock",
    ecran: () => import("@/screens/stock/EcranStock").then((m) => m.EcranStock),
    libelle: traduire("Stock"),
    icone: Package,
  },
  {
    vers: "/achats",
    ecran: () => import("@/screens/purchasing/EcranAchats").then((m) => m.EcranAchats),
    libelle: traduire("Achats"),
    icone: Truck,
  },
  {
    vers: "/demandes",
    ecran: () => import("@/screens/purchasing/requests/EcranDemandes").then((m) => m.EcranDemandes),
    libelle: traduire("Demandes"),
    icone: ClipboardPen,
  },
  {
    vers: "/rapports",
    ecran: () => import("@/screens/reports/EcranRapports").then((m) => m.EcranRapports),
    libelle: traduire("Rapports"),
    icone: ChartColumn,
  },
  {
    vers: "/comptabilite",
    ecran: () => import("@/screens/accounting/EcranComptabilite").then((m) => m.EcranComptabilite),
    libelle: traduire("Comptabilité"),
    icone: Calculator,
  },
  {
    vers: "/personnel",
    ecran: () => import("@/screens/staff/EcranPersonnel").then((m) => m.EcranPersonnel),
    libelle: traduire("Personnel"),
    icone: IdCard,
  },
  {
    vers: "/admin",
    ecran: () => import("@/screens/management/EcranGestion").then((m) => m.EcranGestion),
    libelle: traduire("Gestion"),
    icone: Settings,
  },
];

/** What a person may open, in the order of the navigation; stations that the establishment added follow the kitchen. */
export function liensNavigation(
  { role, stationsMembre }: { role: string; stationsMembre?: readonly string[] },
  reglages: Pick<Reglages, "modules" | "secteur" | "postes">,
): LienNavigation[] {
  // A new set, so the deletion below leaves the result of ecransOuverts untouched.
  const ouverts = new Set(ecransOuverts({ role, stationsMembre }, reglages));
  // The stock screen tells the same, and more.
  if (ouverts.has("/stock")) ouverts.delete("/disponibilites");
  // filter keeps the order of the table, on which the positions computed below depend. The links
  // are the table's own objects, not copies, so they mustn't be changed.
  const liens: LienNavigation[] = routesNavigation.filter(({ vers }) => ouverts.has(vers));
  // flatMap filters and maps in one step: an empty array drops a station that this person may not
  // open. The path is built from ROUTE_STATION and the id, and must equal the one in ouverts to be
  // kept.
  const ajoutees = stationsAjoutees(reglages).flatMap(({ id, nom }) => {
    const vers = ROUTE_STATION + id;
    return ouverts.has(vers) ? { vers, libelle: nom, icone: iconeStation(id, reglages.postes) } : [];
  });
  // Gives -1 for a link that the person doesn't have. It looks only at the links from the table,
  // before the added stations go in.
  const rang = (vers: string) => liens.findIndex((lien) => lien.vers === vers);
  const cuisine = rang("/station/cuisine");
  // Without the kitchen, the added stations follow the bar or the floor, whichever comes later.
  // With sale, floor, bar and till, the ranks are 2 and 1, so they go in at 3, before the till.
  // With neither, apres is -1.
  const apres = cuisine >= 0 ? cuisine : Math.max(rang("/station/bar"), rang("/salle"));
  // The + 1 puts them after the link found. It also covers -1: the first slice is then empty, and
  // the added stations open the list.
  return [...liens.slice(0, apres + 1), ...ajoutees, ...liens.slice(apres + 1)];
}

/**
 * What is shown for one state: a short text, the colour of its dot and a longer explanation.
 */
export interface LibelleSynchro {
  texte: string;
  /** Class that colours the dot. */
  point: string;
  aide: string;
}

/**
 * The Record type asks for an entry for each EtatSync, so a new state doesn't compile until it has
 * a label here. These are the plain labels, used when no special case of libelleSynchro applies.
 */
const etatsSynchro: Readonly<Record<EtatSync, LibelleSynchro>> = {
  local: {
    texte: traduire("Mode local"),
    point: "bg-encre-3",
    aide: traduire("Cet appareil fonctionne seul (aucun serveur configuré)."),
  },
  connecte: {
    texte: traduire("Synchronisé"),
    point: "bg-succes",
    aide: traduire("Tous les appareils sont à jour."),
  },
  relais: {
    texte: traduire("Relais local"),
    point: "bg-succes",
    aide: traduire(
      "Synchronisé par le relais de la salle : les appareils s’échangent les commandes même sans Internet.",
    ),
  },
  isole: {
    texte: traduire("Loin du Wi-Fi"),
    point: "bg-alerte",
    aide: traduire(
      "Internet est coupé dans l’établissement : les autres appareils ne reçoivent rien de celui-ci. Revenez au Wi-Fi de l’établissement.",
    ),
  },
  "hors-ligne": {
    texte: traduire("Hors ligne"),
    point: "bg-alerte",
    aide: traduire("Les opérations sont enregistrées et seront envoyées au retour du réseau."),
  },
  erreur: {
    texte: traduire("Erreur de synchro"),
    point: "bg-danger",
    aide: traduire("La synchronisation a échoué. Vérifiez le serveur."),
  },
};

/**
 * Takes the place of the "relais" entry while the relay itself is cut off from the platform:
 * devices in the room still exchange orders, but nothing leaves the building.
 */
const RELAIS_SANS_INTERNET: LibelleSynchro = {
  texte: traduire("Relais · sans Internet"),
  point: "bg-info",
  aide: traduire(
    "Internet est coupé dans l’établissement : les appareils s’échangent les commandes par le relais. Tout partira vers la plateforme au retour d’Internet.",
  ),
};

/**
 * Shown whatever the connection is, since libelleSynchro tests it first.
 */
const MEMOIRE_PLEINE: LibelleSynchro = {
  texte: traduire("Mémoire pleine"),
  point: "bg-danger",
  aide: traduire("La mémoire de cet appareil est pleine. Libérez de la place, puis réessayez."),
};

/** On a paired device, until the server has answered or been given up. */
const CONNEXION: LibelleSynchro = {
  texte: traduire("Connexion…"),
  point: "bg-info",
  aide: traduire("Les opérations sont enregistrées et seront envoyées dès que le serveur répond."),
};

/** Until the whole past is here. */
const SYNCHRONISATION: LibelleSynchro = {
  texte: traduire("Synchronisation…"),
  point: "bg-info",
  aide: traduire(
    "L’historique arrive encore sur cet appareil. Vous pouvez travailler : les niveaux de stock et les chiffres des jours passés viennent ensuite.",
  ),
};
/**
 * Keeps the text of SYNCHRONISATION, so that only the colour and the explanation change when the
 * network drops before the history is complete.
 */
const SYNCHRONISATION_COUPEE: LibelleSynchro = {
  ...SYNCHRONISATION,
  point: "bg-alerte",
  aide: traduire(
    "Le réseau est coupé, et l’historique n’est pas complet sur cet appareil. Les opérations sont enregistrées et seront envoyées au retour du réseau.",
  ),
};

/** Until what others did meanwhile is here too. */
const RETOUR: LibelleSynchro = {
  ...SYNCHRONISATION,
  aide: traduire(
    "Ce que les autres appareils ont fait entre-temps arrive sur celui-ci. Vous pouvez travailler.",
  ),
};

/**
 * If the relay or its platform is absent from the state, the comparison is with undefined and
 * gives false. An unknown link thus counts as not cut, and jointServeur then takes the relay as
 * reaching the server.
 */
export const relaisSansInternet = ({ sync, relais }: EtatReplication): boolean =>
  sync === "relais" && relais?.plateforme?.liaison === "hors-ligne";

/** Whether what this device writes reaches the central server now. */
export const jointServeur = (etat: EtatReplication): boolean =>
  etat.sync === "connecte" || etat.sync === "isole" || (etat.sync === "relais" && !relaisSansInternet(etat));

/**
 * The first case that applies wins, so the order of the tests is the order of importance. Moving
 * one changes what is shown when several are true at once.
 */
export function libelleSynchro(etat: EtatReplication): LibelleSynchro {
  if (etat.pleine) return MEMOIRE_PLEINE;
  // An error and "isole" keep their own labels even with an incomplete history, because those ask
  // the person to do something. Any other state shows the history as arriving, or as interrupted:
  // incomplet with "hors-ligne" gives SYNCHRONISATION_COUPEE, in the warning colour.
  if (etat.incomplet && etat.sync !== "erreur" && etat.sync !== "isole")
    return etat.sync === "hors-ligne" ? SYNCHRONISATION_COUPEE : SYNCHRONISATION;
  // Catching up is only announced while there is a connection to catch up through. It comes before
  // the test of the relay, so a late device on a relay without Internet shows RETOUR first and
  // RELAIS_SANS_INTERNET once it is no longer late.
  if (etat.enRetard && (etat.sync === "connecte" || etat.sync === "relais")) return RETOUR;
  if (relaisSansInternet(etat)) return RELAIS_SANS_INTERNET;
  // "local" has two meanings: on a device tied to a server it is the time before the first answer,
  // shown as connecting; on any other it is the normal way of working. The remaining states are
  // looked up directly.
  return etat.sync === "local" && estRelieServeur() ? CONNEXION : etatsSynchro[etat.sync];
}
