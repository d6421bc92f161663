/*
 * Holds sample categories, petty purchases, small expenses and jobs for each trade that is a key
 * of `MOTS`. `motsDuMetier` looks up a trade's entry and falls back on `COMMERCE`, and `exemple`
 * joins a list of words into one placeholder, so the order in an array is the order shown. Terms
 * and lists that several trades share are declared once above the table. All of it is built as the
 * module loads, so the strings that `traduire` gives are fixed from then on.
 */
import { enFrancais, type TexteStocke, traduire } from "@/core/i18n/traduire";

/** What people of a trade say where something is to be typed: proposed or given as an example, never stored by itself. */
interface MotsMetier {
  /** Categories of what is sold. */
  categories: readonly [string, string, ...string[]];
  /** Small things bought with cash of the drawer. */
  achats: readonly TexteStocke[];
  /** Small expenses paid with it. */
  depenses: readonly TexteStocke[];
  /** Jobs of the team, beside the roles at the till. */
  emplois: readonly string[];
}

/**
 * Purchases and expenses go through `enFrancais`, as their lists are typed `TexteStocke`, while
 * categories and jobs are plain strings from `traduire`. A new term has to use the function of the
 * list that it joins.
 */
const transport = enFrancais("Transport");
const electricite = enFrancais("Crédit d’électricité");
const courses = enFrancais("Courses au marché");
const glace = enFrancais("Glace");
const sachets = enFrancais("Sachets et emballages");
const entretien = enFrancais("Produits d’entretien");
const papier = enFrancais("Rouleaux de tickets");
const piecesDetachees = enFrancais("Petites pièces");
/**
 * Jobs named by several trades share one constant, so a wording changed here changes in each of
 * them. A job that a single trade has is written in place.
 */
const caissier = traduire("Caissier principal");
const magasinier = traduire("Magasinier");
const livreur = traduire("Livreur");
const accueil = traduire("Agent d’accueil");
const securite = traduire("Agent de sécurité");
const salle = traduire("Responsable de salle");
const cuisinier = traduire("Cuisinier");
const conseiller = traduire("Conseiller de vente");
const technicien = traduire("Technicien");
const couturier = traduire("Couturier");

/**
 * Gas takes the place of the Internet plan that `BOUTIQUE` has. Several entries point to this same
 * array, so sorting or changing it in place would alter them all.
 */
const CUISINE = [transport, enFrancais("Gaz"), electricite];
const BOUTIQUE = [transport, electricite, enFrancais("Forfait Internet")];

/**
 * Used twice: as `restauration`, and spread into `loisirs`, which replaces just `emplois`. A
 * change to the categories, purchases or expenses here therefore reaches both trades.
 */
const RESTAURANT: MotsMetier = {
  categories: [traduire("Bières"), traduire("Plats"), traduire("Grillades")],
  achats: [glace, enFrancais("Citrons et condiments"), courses],
  depenses: CUISINE,
  emplois: [traduire("Chef de rang"), salle, cuisinier, caissier, magasinier, livreur],
};

/**
 * Also what an unlisted trade gets from `motsDuMetier`, so its words have to suit more than one
 * kind of shop.
 */
const COMMERCE: MotsMetier = {
  categories: [traduire("Épicerie"), traduire("Boissons"), traduire("Hygiène")],
  achats: [sachets, papier, entretien],
  depenses: BOUTIQUE,
  emplois: [traduire("Chef de rayon"), caissier, magasinier, livreur, securite],
};

/**
 * The keys are typed as plain `string`, so the compiler neither asks for an entry for each trade
 * nor notices a misspelt key: such a trade simply ends up with the words of `COMMERCE`.
 */
const MOTS: Readonly<Record<string, MotsMetier>> = {
  restauration: RESTAURANT,
  commerce: COMMERCE,
  mode: {
    categories: [traduire("Robes"), traduire("Chaussures"), traduire("Accessoires")],
    achats: [sachets, enFrancais("Cintres"), entretien],
    depenses: BOUTIQUE,
    emplois: [conseiller, couturier, caissier, magasinier, livreur],
  },
  beaute: {
    categories: [traduire("Coiffure"), traduire("Soins du visage"), traduire("Onglerie")],
    achats: [enFrancais("Mèches"), enFrancais("Serviettes"), entretien],
    depenses: BOUTIQUE,
    emplois: [traduire("Coiffeuse"), traduire("Esthéticienne"), traduire("Barbier"), accueil],
  },
  evenementiel: {
    categories: [traduire("Location de salle"), traduire("Matériel loué"), traduire("Boissons")],
    achats: [glace, enFrancais("Décoration"), entretien],
    depenses: CUISINE,
    emplois: [salle, traduire("Décorateur"), cuisinier, accueil, securite],
  },
  hotellerie: {
    categories: [traduire("Boissons"), traduire("Petit-déjeuner"), traduire("Blanchisserie")],
    achats: [courses, entretien, glace],
    depenses: CUISINE,
    emplois: [traduire("Réceptionniste"), traduire("Agent d’étage"), cuisinier, securite],
  },
  sante: {
    categories: [traduire("Douleur et fièvre"), traduire("Paludisme"), traduire("Bébé et maman")],
    achats: [sachets, papier, entretien],
    depenses: BOUTIQUE,
    emplois: [traduire("Pharmacien assistant"), traduire("Préparateur"), caissier, magasinier],
  },
  electronique: {
    categories: [traduire("Téléphones"), traduire("Accessoires"), traduire("Réparations")],
    achats: [piecesDetachees, sachets, papier],
    depenses: BOUTIQUE,
    emplois: [technicien, conseiller, caissier, magasinier],
  },
  auto: {
    categories: [traduire("Pièces détachées"), traduire("Pneus"), traduire("Entretien")],
    achats: [piecesDetachees, enFrancais("Savon et chiffons"), enFrancais("Carburant")],
    depenses: BOUTIQUE,
    emplois: [traduire("Mécanicien"), traduire("Électricien auto"), traduire("Laveur"), magasinier],
  },
  services: {
    categories: [traduire("Impression"), traduire("Pressing"), traduire("Couture")],
    achats: [enFrancais("Encre et papier"), enFrancais("Fil et boutons"), enFrancais("Lessive")],
    depenses: BOUTIQUE,
    emplois: [accueil, couturier, technicien, livreur],
  },
  loisirs: {
    ...RESTAURANT,
    emplois: [salle, traduire("DJ"), cuisinier, caissier, securite],
  },
  batiment: {
    categories: [traduire("Ciment et fer"), traduire("Plomberie"), traduire("Électricité")],
    achats: [enFrancais("Corde et bâches"), papier, entretien],
    depenses: BOUTIQUE,
    emplois: [magasinier, traduire("Manutentionnaire"), conseiller, caissier, livreur],
  },
};

/**
 * Callers need no check of their own, as an unlisted trade gives undefined and `??` replaces it.
 * The entry returned is the shared one, not a copy.
 */
export const motsDuMetier = (secteur: string): MotsMetier => MOTS[secteur] ?? COMMERCE;

/** What a field shows while nothing is typed. */
export const exemple = (mots: readonly string[]): string =>
  traduire("Ex. : {exemples}", { exemples: mots.join(", ") });
