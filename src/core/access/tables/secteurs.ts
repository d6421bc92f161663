/*
 * Describes the lines of business an establishment can belong to: the modules each one switches
 * on, the words it uses and the features it announces. `SECTEURS` holds the table and a Map over
 * it serves the lookups by id. A stored value goes through `secteurResolu` first, which always
 * ends on an id of the table; `secteurParId` and `vocabulaireSecteur` count on that step having
 * been done. Modules are checked against their own table, both to guess a missing sector and to
 * tell whether a sector can be offered.
 */
import { traduire } from "@/core/i18n/traduire";
import { moduleParId, modulesValides } from "./modules";

/**
 * One row of `SECTEURS`. The screens depend on `id` and `modules`; the texts beside them are for
 * display and decide nothing in the access rules.
 */
export interface Secteur {
  /**
   * Stored in the settings and compared as text elsewhere: the "/entree" screen asks for "loisirs"
   * by this id. Renaming one sends establishments that stored the old id to the guess in
   * `secteurResolu`, which may give them another sector and other words.
   */
  id: string;
  nom: string;
  /**
   * A ready sentence of examples, translated as a whole rather than as a list of words.
   */
  exemples: string;
  /** Modules that choosing the sector switches on. */
  modules: readonly string[];
  /** The sector's words for the people who serve, and for the catalogue. */
  vocabulaire: { serveur: string; descriptionServeur: string; carte: string };
  /**
   * Texts only: adding a line here switches nothing on, since the modules and the rights decide
   * what opens. A feature that depends on a module therefore needs that module in `modules` as
   * well.
   */
  inclus: readonly string[];
  /**
   * May be empty, as for "restauration" and "commerce". `secteurDisponible` doesn't look at it, so
   * a sector with entries here can still be available.
   */
  bientot: readonly string[];
}

/**
 * Spread at the head of `inclus` in six sectors: commerce, mode, sante, electronique, auto and
 * batiment. An edit here changes all six. The other sectors write out their own lines, even where
 * the wording is the same, as with the loyalty line of "restauration", so those have to be edited
 * separately.
 */
const FONCTIONS_COMMUNES: readonly string[] = [
  traduire("Vente au comptoir et lecteur de codes-barres"),
  traduire("Stock, réceptions et inventaires"),
  traduire("Clients et ardoises"),
  traduire("Fidélité des clients"),
  traduire("Cartes prépayées et campagnes WhatsApp"),
];

/**
 * Each `traduire` call runs once, while the module loads, and the table keeps the string it
 * returned. Module ids aren't checked by the compiler: one that is absent from `MODULES` would
 * make its sector unavailable in `secteurDisponible`. The word given for `serveur` changes the
 * label alone; the role keeps its id and its rights, so a "Vendeur" in "commerce" and a
 * "Mécanicien" in "auto" both hold what `DROITS_PAR_ROLE` grants to `serveur`, before any change
 * by the owner.
 */
export const SECTEURS: readonly Secteur[] = [
  {
    id: "restauration",
    nom: traduire("Restauration et boissons"),
    exemples: traduire("Restaurant, bar, snack, fast-food, café, boulangerie, lounge"),
    modules: ["restauration"],
    vocabulaire: {
      serveur: traduire("Serveur"),
      descriptionServeur: traduire("Prise de commande en salle"),
      carte: traduire("Menu et prix"),
    },
    inclus: [
      traduire("Plan de salle, commandes et additions"),
      traduire("Écrans du bar et de la cuisine"),
      traduire("Options, menus composés, ardoises"),
      traduire("Commandes à emporter et livraison"),
      traduire("Emballages consignés"),
      traduire("Happy hour et promotions"),
      traduire("Carte en ligne par QR code"),
      traduire("Commande à table par QR code"),
      traduire("Fidélité des clients"),
      traduire("Rapports et tickets sur WhatsApp"),
      traduire("Réservations de tables avec acompte"),
      traduire("Cartes prépayées et campagnes WhatsApp"),
    ],
    bientot: [],
  },
  {
    id: "commerce",
    nom: traduire("Alimentation et commerce"),
    exemples: traduire("Supérette, alimentation, boutique, magasin général"),
    modules: ["epicerie"],
    vocabulaire: {
      serveur: traduire("Vendeur"),
      descriptionServeur: traduire("Vente au comptoir"),
      carte: traduire("Articles et prix"),
    },
    inclus: [
      ...FONCTIONS_COMMUNES,
      traduire("Vente au poids et étiquettes de prix"),
      traduire("Prix de gros et paliers de quantité"),
      traduire("Packs et cartons avec code-barres"),
      traduire("Promotions datées"),
      traduire("Emballages consignés"),
      traduire("Retours et avoirs"),
      traduire("Commandes WhatsApp"),
      traduire("Transferts entre boutiques"),
    ],
    bientot: [],
  },
  {
    id: "mode",
    nom: traduire("Mode et habillement"),
    exemples: traduire("Vêtements, chaussures, accessoires, friperie"),
    modules: ["epicerie"],
    vocabulaire: {
      serveur: traduire("Vendeur"),
      descriptionServeur: traduire("Conseil et vente"),
      carte: traduire("Articles et prix"),
    },
    inclus: [
      ...FONCTIONS_COMMUNES,
      traduire("Tailles et couleurs : grille, stock et code-barres par variante"),
      traduire("Étiquettes en rouleau ou planche A4"),
      traduire("Mise de côté avec acompte, versements et relances"),
      traduire("Friperie : prix libre, coût et bénéfice de chaque balle"),
      traduire("Échanges et avoirs"),
      traduire("Transferts entre boutiques"),
      traduire("Couture sur mesure avec la fonction Atelier : mesures, essayages, acomptes"),
    ],
    bientot: [traduire("Fiche cliente : tailles et nouveautés par WhatsApp")],
  },
  {
    id: "beaute",
    nom: traduire("Spa et beauté"),
    exemples: traduire("Salon de coiffure, barber shop, institut de beauté, spa, onglerie"),
    modules: ["agenda", "epicerie"],
    vocabulaire: {
      serveur: traduire("Praticienne"),
      descriptionServeur: traduire("Soins et prestations"),
      carte: traduire("Prestations et prix"),
    },
    inclus: [
      traduire("Agenda des praticiennes et des cabines"),
      traduire("Rendez-vous, confirmations et rappels WhatsApp"),
      traduire("File d’attente sans rendez-vous"),
      traduire("Commissions et pourboires"),
      traduire("Acomptes contre les absences"),
      traduire("Encaissement des prestations et des produits"),
      traduire("Stock des produits"),
      traduire("Clients, ardoises et fidélité"),
      traduire("Cartes prépayées et campagnes WhatsApp"),
      traduire("Forfaits de séances : par prestation ou au choix, avec une durée de validité"),
    ],
    bientot: [traduire("Réservation en ligne")],
  },
  {
    id: "evenementiel",
    nom: traduire("Salles et événements"),
    exemples: traduire("Salle de fête, espace événementiel, location de salle ou de matériel"),
    modules: ["evenements", "epicerie"],
    vocabulaire: {
      serveur: traduire("Hôtesse"),
      descriptionServeur: traduire("Accueil et service des invités"),
      carte: traduire("Prestations et prix"),
    },
    inclus: [
      traduire("Calendrier des salles, montage et démontage compris"),
      traduire("Options provisoires qui expirent"),
      traduire("Devis à partir des forfaits et du matériel"),
      traduire("Échéancier des versements, reçus et rappels WhatsApp"),
      traduire("Annulation avec acompte conservé ou rendu"),
      traduire("Caution et état des lieux"),
      traduire("Fiche de l’événement pour l’équipe"),
      traduire("Consommations du jour J sur la note"),
      traduire("Contrat de location à signer"),
      traduire("Matériel loué par date (chaises, bâches, vaisselle)"),
    ],
    bientot: [
      traduire("Sortie et retour du matériel, casse facturée"),
      traduire("Paiement des versements par lien Mobile Money"),
    ],
  },
  {
    id: "hotellerie",
    nom: traduire("Hôtellerie et hébergement"),
    exemples: traduire("Hôtel, motel, auberge, résidence meublée, chambres"),
    modules: ["hebergement", "epicerie"],
    vocabulaire: {
      serveur: traduire("Réceptionniste"),
      descriptionServeur: traduire("Accueil des clients"),
      carte: traduire("Articles et prix"),
    },
    inclus: [
      traduire("Plan des chambres et réservations"),
      traduire("Arrivées, départs et nuitées"),
      traduire("Note du séjour (bar, restaurant)"),
      traduire("Tarifs à la nuit, au passage, à la semaine, au mois"),
      traduire("Chambres à faire et hors service"),
      traduire("Registre des voyageurs (fiche de police)"),
      traduire("Taxe de séjour"),
      traduire("Rapport de nuit : occupation, prix moyen"),
    ],
    bientot: [traduire("Synchronisation des calendriers Airbnb et Booking")],
  },
  {
    id: "sante",
    nom: traduire("Pharmacie et santé"),
    exemples: traduire("Pharmacie, parapharmacie, produits de santé"),
    modules: ["epicerie"],
    vocabulaire: {
      serveur: traduire("Préparateur"),
      descriptionServeur: traduire("Conseil et délivrance"),
      carte: traduire("Produits et prix"),
    },
    inclus: [
      ...FONCTIONS_COMMUNES,
      traduire("Lots et dates de péremption"),
      traduire("Fiche du médicament : DCI, forme, dosage, liste"),
      traduire("Recherche par DCI et génériques proposés"),
      traduire("Ordonnancier, validation du pharmacien"),
      traduire("Vente à la plaquette ou au comprimé"),
      traduire("Tiers payant : part assureur et bordereau"),
      traduire("Lots : périmés et rappelés bloqués, acheteurs d’un lot"),
    ],
    bientot: [traduire("Registre des stupéfiants"), traduire("Commandes aux grossistes (Laborex, Ubipharm)")],
  },
  {
    id: "electronique",
    nom: traduire("Électronique et mobile"),
    exemples: traduire("Téléphones, accessoires, informatique, réparation"),
    modules: ["epicerie", "atelier"],
    vocabulaire: {
      serveur: traduire("Vendeur"),
      descriptionServeur: traduire("Vente et conseil"),
      carte: traduire("Articles et prix"),
    },
    inclus: [
      ...FONCTIONS_COMMUNES,
      traduire("IMEI et numéros de série : réception, vente, ticket, retours"),
      traduire("Garantie des appareils vendus"),
      traduire("Suivi des réparations : dépôt, devis, attente de pièce, prêt, retrait"),
      traduire("Statut envoyé par WhatsApp"),
      traduire("Garantie des réparations"),
    ],
    bientot: [traduire("Reprise d’appareils"), traduire("Vente à crédit")],
  },
  {
    id: "auto",
    nom: traduire("Auto et moto"),
    exemples: traduire("Garage, pièces détachées, lavage auto, pneus, moto"),
    modules: ["epicerie", "atelier"],
    vocabulaire: {
      serveur: traduire("Mécanicien"),
      descriptionServeur: traduire("Atelier et vente de pièces"),
      carte: traduire("Pièces et prestations"),
    },
    inclus: [
      ...FONCTIONS_COMMUNES,
      traduire("Ordres de réparation : devis, pièces sorties du stock, retrait"),
      traduire("Véhicules : kilométrage, carburant, châssis, passages de la plaque"),
      traduire("Pièces d’origine, adaptables ou d’occasion"),
      traduire("Rappels d’entretien sur WhatsApp"),
      traduire("Lavage à la file : formules, laveurs, part du jour"),
      traduire("Comptes flotte : véhicules et relevé du mois"),
    ],
    bientot: [traduire("Inspection en photos")],
  },
  {
    id: "services",
    nom: traduire("Services professionnels"),
    exemples: traduire("Imprimerie, photocopie, pressing, couture, services divers"),
    modules: ["epicerie", "atelier"],
    vocabulaire: {
      serveur: traduire("Agent"),
      descriptionServeur: traduire("Accueil et prestations"),
      carte: traduire("Prestations et prix"),
    },
    inclus: [
      traduire("Encaissement des prestations"),
      traduire("Clients et ardoises"),
      traduire("Stock des fournitures"),
      traduire("Tickets de dépôt et de retrait"),
      traduire("Étiquettes des pièces à scanner, emplacement de rangement"),
      traduire("Express, tarif dégressif à la quantité"),
      traduire("Avis « prêt » et solde sur WhatsApp"),
      traduire("Mesures et essayages (couture)"),
      traduire("Comptes entreprises : relevé mensuel"),
    ],
    bientot: [traduire("Prix au kilo (pressing)")],
  },
  {
    id: "loisirs",
    nom: traduire("Divertissement et loisirs"),
    exemples: traduire("Boîte de nuit, billard, gaming, parc de loisirs"),
    modules: ["restauration", "temps"],
    vocabulaire: {
      serveur: traduire("Serveur"),
      descriptionServeur: traduire("Service en salle"),
      carte: traduire("Menu et prix"),
    },
    inclus: [
      traduire("Tables, bar et bouteilles"),
      traduire("Additions partagées"),
      traduire("Clients et ardoises"),
      traduire("Location au temps : billard, consoles, terrains"),
      traduire("Minuteur qui survit aux coupures, pause, changement de jeu"),
      traduire("Durées vendues d’avance, prix du soir"),
      traduire("Minimum de consommation des tables VIP"),
      traduire("Bouteilles validées par un responsable"),
      traduire("Entrées et listes d’invités"),
    ],
    bientot: [traduire("Forfaits d’heures prépayés"), traduire("Tournois")],
  },
  {
    id: "batiment",
    nom: traduire("Bâtiment et quincaillerie"),
    exemples: traduire("Quincaillerie, matériaux de construction, plomberie, électricité"),
    modules: ["epicerie"],
    vocabulaire: {
      serveur: traduire("Vendeur"),
      descriptionServeur: traduire("Vente au comptoir"),
      carte: traduire("Articles et prix"),
    },
    inclus: [
      ...FONCTIONS_COMMUNES,
      traduire("Ardoises des clients professionnels"),
      traduire("Devis et factures proforma A4 (identifiant fiscal, RCCM), transformés en vente"),
      traduire("Factures A4 des ventes, montant en lettres"),
      traduire("Bons de livraison et enlèvements en plusieurs fois"),
      traduire("Ventes au mètre, au m², au litre"),
      traduire("Prix modifiés en masse"),
    ],
    bientot: [traduire("Comptes par chantier")],
  },
];

/**
 * Has to be an id of `SECTEURS`, because `secteurResolu` returns it without looking it up. It goes
 * with the default module: an establishment with nothing stored gets table service and this sector
 * together.
 */
const SECTEUR_DEFAUT = "restauration";

/**
 * Built once from the table and shared by `secteurParId` and `secteurResolu`. Ids must be unique:
 * with a duplicate, the later row would replace the earlier one here, while both would still stand
 * in `SECTEURS`. A Map also answers for its own entries only, so a stored word such as
 * "constructor" isn't mistaken for a sector, as it could be with a plain object.
 */
const secteurs = new Map(SECTEURS.map((secteur) => [secteur.id, secteur]));

/** Expects a sector of the table, which the resolved settings always give. */
export const secteurParId = (id: string): Secteur => secteurs.get(id) as Secteur;

/**
 * Needs an id that has been resolved. For one outside the table the lookup gives undefined, and
 * reading `vocabulaire` from it throws. The labels of the `serveur` role come through here at each
 * read, so they follow the current sector.
 */
export const vocabulaireSecteur = (id: string): Secteur["vocabulaire"] => secteurParId(id).vocabulaire;

/**
 * A sector is available when all its modules are known and marked `disponible`. For "electronique"
 * both "epicerie" and "atelier" are looked up, and one failure is enough to refuse it. An unknown
 * module gives undefined, which counts as a refusal. An empty list passes, since there is nothing
 * to fail. Only `modules` is read, so any object that has such a list can be tested.
 */
export const secteurDisponible = ({ modules }: Pick<Secteur, "modules">): boolean =>
  modules.every((id) => moduleParId(id)?.disponible);

/** A stored sector outside the table is guessed from the first module. */
export function secteurResolu(secteur?: string | null, modules?: readonly string[] | null): string {
  // A known sector wins whatever the modules say: "mode" stored beside ["restauration"] stays
  // "mode". Null, undefined, an empty string and an unknown id all go on to the guess.
  if (secteur && secteurs.has(secteur)) return secteur;
  // `modulesValides` never returns an empty list, so there is always a first module to read. With
  // ["x", "epicerie"] the unknown "x" is dropped and the answer is "commerce". With ["agenda",
  // "epicerie"] the first is "agenda", so the answer is the default, "restauration": the order of
  // the stored list matters, and a later "epicerie" doesn't count. Several sectors start with
  // "epicerie", and "commerce" stands for them all, as the modules alone can't tell them apart.
  return modulesValides(modules)[0] === "epicerie" ? "commerce" : SECTEUR_DEFAUT;
}
