/*
 * Declares the rights that can be set, grouped for display, and the level each role starts with.
 * `GROUPES` is the single source: the type `Reglable`, the list `DROITS_REGLABLES` and the full
 * set `TOUS_DROITS` are all derived from it. A right added there reaches the type, the list, the
 * owner and the manager at once, whereas the other roles don't hold it until `DROITS_PAR_ROLE`
 * names it for them.
 */
import type { Role } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";

/** `gerant`: allowed once an owner or a manager has typed their code. */
export type Niveau = "oui" | "gerant";

/**
 * `Id` carries the exact text of the id through the type, which is what lets `Reglable` become a
 * union of known ids instead of plain `string`.
 */
interface DroitReglable<Id extends string = string> {
  id: Id;
  libelle: string;
  /** The level `gerant` may be chosen. */
  accord: boolean;
}

interface GroupeDroits {
  titre: string;
  /** The group shows only with this module. */
  module?: string;
  /**
   * Here the ids are plain strings again, so this shape suits display; code that needs the exact
   * ids goes through `GROUPES`.
   */
  droits: readonly DroitReglable[];
}

/**
 * Captures the id as a literal type and leaves `accord` false unless it is passed: "ligne.annuler"
 * passes true, "commande.prendre" doesn't and so has no `gerant` level to choose.
 */
const droit = <const Id extends string>(id: Id, libelle: string, accord = false): DroitReglable<Id> => ({
  id,
  libelle,
  accord,
});

/**
 * `satisfies` checks the shape of each group without widening it. Annotating the constant as
 * `GroupeDroits[]` instead would turn the ids into `string`, and a misspelt right would then
 * compile everywhere `Droit` is used.
 */
const GROUPES = [
  {
    titre: traduire("Ventes et commandes"),
    droits: [
      droit("commande.prendre", traduire("Prendre les commandes")),
      droit("commande.envoyer", traduire("Envoyer en préparation (sinon, la commande passe par la caisse)")),
      droit("commande.encaisser", traduire("Encaisser les ventes")),
      droit("ligne.annuler", traduire("Annuler un article"), true),
      droit("remise.appliquer", traduire("Accorder une remise"), true),
    ],
  },
  {
    titre: traduire("Caisse"),
    droits: [
      droit("caisse.session", traduire("Ouvrir et clôturer sa caisse")),
      droit("caisse.entree", traduire("Entrée d'espèces"), true),
      droit("caisse.sortie", traduire("Sortie d'espèces"), true),
      droit("retour.effectuer", traduire("Retours et avoirs"), true),
    ],
  },
  {
    titre: traduire("Bar et cuisine"),
    module: "restauration",
    droits: [
      droit("station.bar", traduire("Écran du bar")),
      droit("station.cuisine", traduire("Écran de la cuisine")),
      droit("produit.rupture", traduire("Signaler une rupture")),
    ],
  },
  {
    titre: traduire("Stock"),
    droits: [
      droit("stock.voir", traduire("Voir le stock")),
      droit("stock.mouvement", traduire("Réceptions et pertes")),
      droit("stock.inventaire", traduire("Inventaires")),
      droit("stock.commande", traduire("Bons de commande, et validation des demandes du personnel")),
      droit("achats.demander", traduire("Demander des achats et des dépenses au gérant")),
    ],
  },
  {
    titre: traduire("Clients"),
    droits: [
      droit("clients.voir", traduire("Voir les clients et les ardoises")),
      droit("clients.gerer", traduire("Créer des clients, mettre sur ardoise, encaisser les règlements")),
    ],
  },
  {
    titre: traduire("Agenda"),
    module: "agenda",
    droits: [droit("agenda.gerer", traduire("Prendre, déplacer et annuler les rendez-vous"))],
  },
  {
    titre: traduire("Salles et événements"),
    module: "evenements",
    droits: [
      droit("evenements.gerer", traduire("Devis, options, réservations et versements des événements")),
    ],
  },
  {
    titre: traduire("Chambres et nuitées"),
    module: "hebergement",
    droits: [droit("hebergement.gerer", traduire("Réservations, arrivées, départs et notes des séjours"))],
  },
  {
    titre: traduire("Atelier et réparations"),
    module: "atelier",
    droits: [droit("atelier.gerer", traduire("Dépôts, devis, suivi et retraits de l’atelier"))],
  },
  {
    titre: traduire("Location au temps"),
    module: "temps",
    droits: [droit("temps.gerer", traduire("Démarrer, arrêter et encaisser les séances de jeu"))],
  },
  {
    titre: traduire("Personnel"),
    droits: [droit("personnel.gerer", traduire("Fiches, présences, congés, planning et paie du personnel"))],
  },
  {
    titre: traduire("Rapports"),
    droits: [
      droit(
        "rapports.soiree",
        traduire("Rapport de clôture : ventes, encaissements, impayés, réductions et dépenses"),
      ),
      droit("rapports.voir", traduire("Rapports et suivi des caisses en direct")),
      droit("rapports.cloture", traduire("Clôturer la journée (rapport Z)")),
      droit("comptabilite.voir", traduire("Comptabilité : écritures, balance, résultat et bilan")),
      droit(
        "comptabilite.cloture",
        traduire("Clôturer les journées : argent reçu par canal, écarts et mouvements justifiés"),
      ),
    ],
  },
] as const satisfies readonly GroupeDroits[];

/**
 * The same array under its wider type, so that `module` can be read on any group; in the literal
 * type, groups without a module don't have that property.
 */
export const GROUPES_DROITS: readonly GroupeDroits[] = GROUPES;

/**
 * Walks the type from any group to any of its rights to its id, giving the union of all ids in the
 * table.
 */
type Reglable = (typeof GROUPES)[number]["droits"][number]["id"];

/** `admin`, the management screen, belongs to owners and managers and can't be given. */
export type Droit = Reglable | "admin";

/**
 * Keeps the order of the groups and of the rights inside them. "admin" isn't in it, since it has
 * no line in `GROUPES`.
 */
export const DROITS_REGLABLES: readonly Reglable[] = GROUPES.flatMap(({ droits }) =>
  droits.map(({ id }) => id),
);

/**
 * `proprietaire` is the one role of `DROITS_PAR_ROLE` that is left out; `gerant` is in, although
 * it starts with the same full set.
 */
export const ROLES_REGLABLES: readonly Role[] = [
  "gerant",
  "caissier",
  "serveur",
  "comptable",
  "barman",
  "cuisinier",
];

/**
 * Each right has three states: "oui", "gerant", or no key at all, which means not held. `Partial`
 * makes the third one possible, so a lookup must expect undefined.
 */
export type DroitsRole = Readonly<Partial<Record<Droit, Niveau>>>;

/**
 * "admin" has to be appended by hand because `DROITS_REGLABLES` lacks it. The owner and the
 * manager share this one object, so changing it in place for one would change it for the other; a
 * role's altered rights need a new object.
 */
const TOUS_DROITS: DroitsRole = Object.fromEntries(
  [...DROITS_REGLABLES, "admin"].map((id) => [id, "oui" as const]),
);

/** Rights of each role before the owner's changes; a right that is absent is not held. */
export const DROITS_PAR_ROLE: Readonly<Record<Role, DroitsRole>> = {
  proprietaire: TOUS_DROITS,
  gerant: TOUS_DROITS,
  caissier: {
    "commande.prendre": "oui",
    "commande.envoyer": "oui",
    "commande.encaisser": "oui",
    "ligne.annuler": "gerant",
    "remise.appliquer": "gerant",
    "caisse.session": "oui",
    "caisse.entree": "oui",
    "caisse.sortie": "gerant",
    "retour.effectuer": "gerant",
    "clients.voir": "oui",
    "clients.gerer": "oui",
    "agenda.gerer": "oui",
    "evenements.gerer": "oui",
    "hebergement.gerer": "oui",
    "atelier.gerer": "oui",
    "temps.gerer": "oui",
    "rapports.soiree": "oui",
  },
  serveur: {
    "commande.prendre": "oui",
    "commande.envoyer": "oui",
    "agenda.gerer": "oui",
    "hebergement.gerer": "oui",
    "atelier.gerer": "oui",
    "temps.gerer": "oui",
  },
  comptable: {
    "commande.envoyer": "oui",
    "stock.voir": "oui",
    "stock.mouvement": "oui",
    "clients.voir": "oui",
    "rapports.soiree": "oui",
    "rapports.voir": "oui",
    "comptabilite.voir": "oui",
    "comptabilite.cloture": "oui",
  },
  barman: {
    "commande.envoyer": "oui",
    "station.bar": "oui",
    "produit.rupture": "oui",
    "stock.voir": "oui",
    "stock.mouvement": "oui",
    "achats.demander": "oui",
  },
  cuisinier: {
    "commande.envoyer": "oui",
    "station.cuisine": "oui",
    "produit.rupture": "oui",
    "stock.voir": "oui",
    "stock.mouvement": "oui",
    "achats.demander": "oui",
  },
};
