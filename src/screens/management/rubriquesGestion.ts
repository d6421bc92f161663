/*
 * Defines the tabs of the management screen and works out which ones a person finds. GROUPES holds
 * their order, words and conditions, CONTENUS their lazy loaders, and the id joins the two.
 * rubriquesGestion goes through the groups, drops the tabs that have no loader, whose module is
 * off or which are kept for the owner, and returns the rest with a final label and a loader. It
 * loads no tab and counts nothing: the loaders and the compte functions are passed on for the
 * caller to run.
 */
import {
  BadgePercent,
  BookOpen,
  Gamepad2,
  KeyRound,
  LayoutDashboard,
  LayoutGrid,
  Printer,
  ScrollText,
  Store,
  Ticket,
  Users,
} from "lucide-react";
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import type { Collections } from "@/core/data/documents/collections";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { regleEtablissement } from "@/domain/staff/equipe";
import type { ChargeurEcran } from "@/ui/blocks/EcranDiffere";
import type { Icone } from "@/ui/theme/classes";
import { ICONES_MODULES } from "@/ui/theme/icones";

/** What every tab is given. */
export interface ProprietesRubrique {
  /** What the address asks the tab to start at once, such as `ajouter`. */
  demarrer?: string;
  aller: (rubrique: string, action?: string) => void;
  /** Whether the person finds another tab. */
  trouve: (rubrique: string) => boolean;
}

type ChargeurRubrique = ChargeurEcran<ProprietesRubrique>;

/**
 * A tab as it is declared, before the establishment is known. Leaving out module or proprietaire
 * means that the condition doesn't apply, and leaving out compte means that the tab has no number
 * to show.
 */
interface DefinitionRubrique {
  id: string;
  /**
   * A function when the word depends on the sector; rubriquesGestion calls it, so its callers only
   * get strings.
   */
  libelle: string | ((secteur: string) => string);
  description: string;
  icone: Icone;
  module?: string;
  /** For the owner alone on a paired device. */
  proprietaire?: boolean;
  compte?: (listes: Collections) => number;
}

/**
 * The tabs that are written, each loaded when it is first opened:
 * `id: () => import("./…/OngletX").then((m) => m.OngletX)`. A tab without a line isn't shown.
 */
const CONTENUS: Readonly<Record<string, ChargeurRubrique | undefined>> = {
  apercu: () => import("./ApercuGestion").then((m) => m.ApercuGestion),
  // preparerMenu runs once the module has arrived and before the component is handed over, so it
  // comes ahead of the first render. The other loaders only pick their component out of the
  // module.
  menu: () =>
    import("../catalogue/OngletMenu").then((m) => {
      m.preparerMenu();
      return m.OngletMenu;
    }),
  promotions: () => import("../customers/offers/OngletPromotions").then((m) => m.OngletPromotions),
  forfaits: () => import("../customers/offers/OngletForfaits").then((m) => m.OngletForfaits),
  salle: () => import("./spaces/OngletSalle").then((m) => m.OngletSalle),
  chambres: () => import("./spaces/OngletChambres").then((m) => m.OngletChambres),
  jeux: () => import("./spaces/OngletJeux").then((m) => m.OngletJeux),
  salles: () => import("./spaces/OngletSalles").then((m) => m.OngletSalles),
  agenda: () => import("./spaces/OngletAgenda").then((m) => m.OngletAgenda),
  equipe: () => import("./team/OngletEquipe").then((m) => m.OngletEquipe),
  acces: () => import("./team/DroitsParRole").then((m) => m.DroitsParRole),
  journal: () => import("./OngletJournal").then((m) => m.OngletJournal),
  etablissement: () => import("./establishment/FicheEtablissement").then((m) => m.FicheEtablissement),
  materiel: () => import("./hardware/OngletMateriel").then((m) => m.OngletMateriel),
};

/**
 * An entry without actif counts as inactive: [{ actif: true }, {}, { actif: false }] gives 1.
 */
const actifs = (liste: readonly { actif?: boolean }[]) => liste.filter(({ actif }) => actif).length;

/**
 * Takes the kinds first and returns the counting function for compte. ressources("personne",
 * "poste") adds up the active resources of both kinds. In the inner function, ressources is the
 * list from the collections and hides the name of this helper.
 */
const ressources =
  (...genres: string[]) =>
  ({ ressources }: Collections) =>
    actifs(ressources.filter(({ genre }) => genres.includes(genre)));

/**
 * The order here is the order on screen, for groups and tabs alike. Each id needs a line of the
 * same name in CONTENUS, or the tab is silently left out. The texts given to traduire directly are
 * fixed when the module loads, unlike the labels written as functions.
 */
const GROUPES: readonly { titre?: string; rubriques: readonly DefinitionRubrique[] }[] = [
  {
    rubriques: [
      {
        id: "apercu",
        libelle: traduire("Vue d’ensemble"),
        description: traduire("L’établissement en un coup d’œil"),
        icone: LayoutDashboard,
      },
    ],
  },
  {
    titre: traduire("Catalogue"),
    rubriques: [
      {
        id: "menu",
        libelle: (secteur) => vocabulaireSecteur(secteur).carte,
        description: traduire("Articles, catégories, prix, compositions et options"),
        icone: BookOpen,
        // Counts all the products, inactive ones included, whereas promotions and packages count
        // only the active ones.
        compte: ({ produits }) => produits.length,
      },
      {
        id: "promotions",
        libelle: traduire("Promotions"),
        description: traduire("Happy hour, offres datées et programme de fidélité"),
        icone: BadgePercent,
        compte: ({ promotions }) => actifs(promotions),
      },
      {
        id: "forfaits",
        libelle: traduire("Forfaits"),
        description: traduire("Séances payées d’avance, valables un temps donné"),
        icone: Ticket,
        module: "agenda",
        // This tab sits in the catalogue but follows the "agenda" module, so it disappears
        // together with the appointments.
        compte: ({ forfaits }) => actifs(forfaits),
      },
    ],
  },
  {
    titre: traduire("Espaces"),
    rubriques: [
      {
        id: "salle",
        libelle: traduire("Plan de salle"),
        description: traduire("Zones et tables de la salle, à leur place"),
        icone: LayoutGrid,
        module: "restauration",
        compte: ({ tables }) => tables.length,
      },
      {
        id: "chambres",
        libelle: traduire("Chambres"),
        description: traduire("Chambres, catégories et tarifs des nuitées"),
        icone: ICONES_MODULES.hebergement,
        module: "hebergement",
        compte: ressources("chambre"),
      },
      {
        id: "jeux",
        libelle: traduire("Jeux"),
        description: traduire("Postes de jeu et tarifs à la durée"),
        icone: Gamepad2,
        module: "temps",
        compte: ressources("jeu"),
      },
      {
        id: "salles",
        libelle: traduire("Salles"),
        description: traduire("Salles de réception, capacités et tarifs"),
        icone: ICONES_MODULES.evenements,
        module: "evenements",
        compte: ressources("salle"),
      },
      {
        id: "agenda",
        libelle: traduire("Agenda"),
        description: traduire("Personnes et postes qui reçoivent les rendez-vous"),
        icone: ICONES_MODULES.agenda,
        module: "agenda",
        compte: ressources("personne", "poste"),
      },
    ],
  },
  {
    titre: traduire("Équipe"),
    rubriques: [
      {
        id: "equipe",
        libelle: traduire("Équipe"),
        description: traduire("Membres, rôles, fonctions et codes de connexion"),
        icone: Users,
        compte: ({ utilisateurs }) => utilisateurs.length,
      },
      {
        id: "acces",
        libelle: traduire("Accès"),
        description: traduire("Ce que chaque rôle peut faire, et ce qui demande le code d’un gérant"),
        icone: KeyRound,
        proprietaire: true,
      },
      {
        id: "journal",
        libelle: traduire("Journal d'activité"),
        description: traduire("Qui a fait quoi, quand et sur quel appareil"),
        icone: ScrollText,
      },
    ],
  },
  {
    titre: traduire("Établissement"),
    rubriques: [
      {
        id: "etablissement",
        libelle: traduire("Établissement"),
        description: traduire("Activité, encaissement, tickets et documents, journée, carte en ligne"),
        icone: Store,
        proprietaire: true,
      },
      {
        id: "materiel",
        libelle: traduire("Matériel"),
        description: traduire("Imprimantes et lecteur de codes-barres de ce poste"),
        icone: Printer,
      },
    ],
  },
];

/**
 * A tab ready to show: the label is now a string and the loader is certain to exist, since tabs
 * without one have been dropped.
 */
export interface Rubrique extends Omit<DefinitionRubrique, "libelle"> {
  libelle: string;
  charger: ChargeurRubrique;
}

export interface GroupeRubriques {
  titre?: string;
  rubriques: Rubrique[];
}

/** The tabs that somebody finds, group by group. */
export function rubriquesGestion(
  role: string | undefined,
  { modules, secteur }: Pick<Reglages, "modules" | "secteur">,
  contenus = CONTENUS,
): GroupeRubriques[] {
  // Groups left without a tab are removed, so no title stands over an empty list. With only the
  // "epicerie" module, "Espaces" goes away because each of its five tabs asks for another module.
  return GROUPES.map(({ titre, rubriques }) => ({
    titre,
    rubriques: rubriques.flatMap((rubrique) => {
      const { id, libelle, module, proprietaire } = rubrique;
      const charger = contenus[id];
      // Returning an empty array makes flatMap drop the tab, which filters and converts in a
      // single pass.
      if (!charger || (module && !modules.includes(module))) return [];
      // The pairing state is read at each call, so a list worked out before the device was paired
      // must be worked out again afterwards.
      if (proprietaire && !regleEtablissement(role, estRelieServeur())) return [];
      // The spread comes first so that the resolved label replaces the declared one; placed last,
      // it would bring the function back.
      return { ...rubrique, charger, libelle: typeof libelle === "string" ? libelle : libelle(secteur) };
    }),
  })).filter(({ rubriques }) => rubriques.length);
}
