/*
 * Describes what the establishment is made of: users, products, stock articles, suppliers, price
 * rules, rooms and tables. Larger records are put together from small shapes, some of them
 * exported for other documents, and the types are inferred from the shapes so that both change
 * together. Records name each other by id, and definitions.ts gives each document its list and
 * order. Shapes just describe, save the one for room prices, which converts an older form as it
 * reads.
 */
import { consommationArticle } from "./commun";
import {
  anciennes,
  anciennesInstants,
  booleen,
  choix,
  choixOuvert,
  documentDe,
  duree,
  enService,
  type Forme,
  facultatif,
  jour,
  liste,
  nombre,
  nombreJusqua,
  objet,
  parmi,
  personne,
  raison,
  type TypeDe,
  texte,
  texteLong,
  vrai,
} from "./formes";

export const role = choixOuvert(
  "proprietaire",
  "gerant",
  "caissier",
  "serveur",
  "barman",
  "cuisinier",
  "comptable",
);
export type Role = TypeDe<typeof role>;

/**
 * Gives its own _id the personne shape, the one that parId and caissierId have, so that an id and
 * the references to it are of one kind. noterVersions passes over this list: a change to a user
 * doesn't show ahead of the database as one to a product does.
 */
export const utilisateur = documentDe("utilisateur", {
  _id: personne,
  nom: texte,
  role: role,
  sel: texte,
  pinHash: texte,
  actif: enService,
  fonction: facultatif(texte),
  postes: facultatif(liste(texte)),
});
export interface Utilisateur extends TypeDe<typeof utilisateur> {}

export const categorie = documentDe("categorie", {
  nom: texte,
  /** `bar`, `cuisine` or the id of an added preparation station. */
  station: texte,
  ordre: nombre,
  parentId: facultatif(texte),
});
export interface Categorie extends TypeDe<typeof categorie> {}

const choixOption = objet({
  id: texte,
  nom: texte,
  supplement: nombre,
  /** Product served with this choice. */
  produitId: facultatif(texte),
});
export interface ChoixOption extends TypeDe<typeof choixOption> {}

const groupeOptions = objet({
  id: texte,
  nom: texte,
  min: nombre,
  max: nombre,
  choix: liste(choixOption),
});
export interface GroupeOptions extends TypeDe<typeof groupeOptions> {}

/**
 * prixGros of a product has the last two values as its keys. "detail" has no entry there.
 */
export const niveau = choix("detail", "demiGros", "gros");
export type Niveau = TypeDe<typeof niveau>;

const palierPrix = objet({
  prix: nombre,
  /** Quantity from which the tier applies to anybody. */
  aPartirDe: facultatif(nombre),
});
export interface PalierPrix extends TypeDe<typeof palierPrix> {}

const uniteVente = objet({
  id: texte,
  nom: texte,
  quantite: nombre,
  prix: nombre,
  codeBarre: facultatif(texte),
});
export interface UniteVente extends TypeDe<typeof uniteVente> {}

const donneesSante = objet({
  dci: facultatif(texte),
  dosage: facultatif(texte),
  forme: facultatif(texte),
  liste: facultatif(choix("liste1", "liste2", "stupefiant")),
});
export interface DonneesSante extends TypeDe<typeof donneesSante> {}

export const mesure = choix("kg", "m", "m2", "l");
export type Mesure = TypeDe<typeof mesure>;

/**
 * Name, price and category are asked of every product, while what belongs to one trade, such as
 * sante, duree or parc, is optional. One type thus serves them all, and code that reads such a
 * field has to expect it missing.
 */
export const produit = documentDe("produit", {
  nom: texte,
  prix: nombre,
  categorieId: texte,
  actif: enService,
  composition: facultatif(liste(consommationArticle)),
  options: facultatif(liste(groupeOptions)),
  /** A composed menu: its served choices are sub-lines. */
  formule: facultatif(booleen),
  codeBarre: facultatif(texte),
  parPoids: facultatif(booleen),
  mesure: facultatif(mesure),
  prixLibre: facultatif(booleen),
  prixGros: facultatif(objet({ demiGros: facultatif(palierPrix), gros: facultatif(palierPrix) })),
  unitesVente: facultatif(liste(uniteVente)),
  duree: facultatif(duree),
  parc: facultatif(nombre),
  sante: facultatif(donneesSante),
  garantieMois: facultatif(nombre),
  validation: facultatif(vrai),
  photo: facultatif(texteLong),
  marque: facultatif(texte),
  diluant: facultatif(objet({ liqueurs: liste(texte), aPart: facultatif(nombre) })),
  diluantsCompris: facultatif(nombre),
  variante: facultatif(objet({ modeleId: texte, taille: facultatif(texte), couleur: facultatif(texte) })),
});
export interface Produit extends TypeDe<typeof produit> {}

/**
 * The packaging stands in two places: in conditionnement for the pack that is bought, and in
 * emballageId for the drink itself. avant repeats the shape of the latter, so a change to one has
 * to be made to the other.
 */
export const article = documentDe("article", {
  nom: texte,
  famille: texte,
  unite: texte,
  conditionnement: facultatif(objet({ nom: texte, quantite: nombre, emballageId: facultatif(texte) })),
  seuil: nombre,
  cout: nombre,
  bloquer: booleen,
  fournisseurId: facultatif(texte),
  couverture: facultatif(nombre),
  perissable: facultatif(booleen),
  /** A returnable packaging (crate, empty bottle). */
  consigne: facultatif(vrai),
  /** The bottle that a drink comes in, and those that it came in before, each until an instant, or a day included. */
  emballageId: facultatif(texte),
  avant: anciennesInstants({ emballageId: facultatif(texte) }),
  serie: facultatif(choix("imei", "serie")),
  actif: enService,
});
export interface Article extends TypeDe<typeof article> {}

export const fournisseur = documentDe("fournisseur", {
  nom: texte,
  telephone: texte,
  /** Days. */
  delai: nombre,
  note: raison,
  delaiPaiement: facultatif(nombre),
  contact: facultatif(texte),
  adresse: facultatif(texte),
  email: facultatif(texte),
  niu: facultatif(texte),
  paiement: facultatif(texte),
  actif: enService,
});
export interface Fournisseur extends TypeDe<typeof fournisseur> {}

/**
 * type tells the three forms apart, and TypeScript narrows on it: { type: "lot", quantite: 3,
 * prix: 1000 } has no valeur, and the other two have neither quantite nor prix. Code has to test
 * type before it reads the amounts.
 */
export const remisePromotion = parmi(
  objet({ type: choix("pourcentage"), valeur: nombre }),
  objet({ type: choix("montant"), valeur: nombre }),
  objet({ type: choix("lot"), quantite: nombre, prix: nombre }),
);
export type RemisePromotion = TypeDe<typeof remisePromotion>;

/**
 * Two kinds of bounds stand side by side: debut and fin are text, du and au are days. Each of the
 * four may be missing, so a promotion can be open at either end.
 */
export const promotion = documentDe("promotion", {
  nom: texte,
  actif: enService,
  /** Weekdays, 0 = Sunday; empty: every day. */
  jours: liste(nombre),
  debut: facultatif(texte),
  fin: facultatif(texte),
  du: facultatif(jour),
  au: facultatif(jour),
  categories: liste(texte),
  produits: liste(texte),
  remise: remisePromotion,
});
export interface Promotion extends TypeDe<typeof promotion> {}

/**
 * The bound of 1,000 is on the count alone, whatever the unit.
 */
export const validite = objet({ nombre: nombreJusqua(1_000), unite: choix("jour", "semaine", "mois", "an") });
export interface Validite extends TypeDe<typeof validite> {}

/**
 * A number of sessions can stand on each service or on the package as a whole. Both are optional,
 * and the shape ties neither to formule.
 */
export const forfait = documentDe("forfait", {
  nom: texte,
  prix: nombre,
  formule: choix("seances", "choix"),
  prestations: liste(objet({ produitId: texte, seances: facultatif(nombre) })),
  seances: facultatif(nombre),
  validite: facultatif(validite),
  actif: enService,
});
export interface Forfait extends TypeDe<typeof forfait> {}

/**
 * This list has no order in definitions.ts and so goes by id, where products go by name.
 */
export const modele = documentDe("modele", {
  nom: texte,
  categorieId: texte,
  tailles: liste(texte),
  couleurs: liste(texte),
  actif: enService,
  /** Of a model that is off sale: the pairs that stay so when it comes back. */
  horsVente: facultatif(liste(texte)),
});
export interface Modele extends TypeDe<typeof modele> {}

/** What an hour on a game costs. */
export const tarifTemps = objet({
  heure: nombre,
  /** Minutes billed at least. */
  minimum: facultatif(nombre),
  /** Minutes by which time is billed. */
  arrondi: facultatif(nombre),
  /** Another price from the time `a`, `HH:MM`, until the morning. */
  soir: facultatif(objet({ a: texte, heure: nombre })),
  /** Time sold ahead. */
  forfaits: facultatif(liste(objet({ minutes: nombre, prix: nombre }))),
});
export interface TarifTemps extends TypeDe<typeof tarifTemps> {}

/** A stay without a night. */
const passage = objet({ heures: nombreJusqua(24), prix: nombre });
export interface Passage extends TypeDe<typeof passage> {}

const tarifsListes = objet({
  nuit: facultatif(nombre),
  semaine: facultatif(nombre),
  mois: facultatif(nombre),
  passages: facultatif(liste(passage)),
});
/**
 * Taken from the current form alone: code that reads a room sees passages, and the older passage
 * stays a matter of the reader below.
 */
export interface TarifsChambre extends TypeDe<typeof tarifsListes> {}

/** Older rooms hold a single hour pass. */
const tarifsChambre: Forme<TarifsChambre> = {
  // Runs on the raw value, before its shape is checked, hence the cast. Taking null or undefined
  // apart would throw, so it needs a value that is there.
  lire: (valeur) => {
    // passage is taken out under another name, so that tarifs holds the rest without it and the
    // old key doesn't reach the new form.
    const { passage: seul, ...tarifs } = valeur as TarifsChambre & { passage?: Passage };
    // { nuit: 9000, passage: p } is read as { passages: [p], nuit: 9000 }. tarifs is spread last,
    // so a list that is already there wins over the single pass. Without a passage the value goes
    // on untouched.
    return tarifsListes.lire(seul ? { passages: [seul], ...tarifs } : valeur);
  },
};

/** Percentages. */
const COMMISSION = { prestations: facultatif(nombre), produits: facultatif(nombre) };

/**
 * One type serves people, posts, rooms and games, and genre tells which; what suits only some of
 * them is optional. COMMISSION is used for the current rates and for the former ones in avant, so
 * a rate added to it exists in both.
 */
export const ressource = documentDe("ressource", {
  nom: texte,
  genre: choix("personne", "poste", "salle", "chambre", "jeu"),
  ordre: nombre,
  actif: enService,
  commission: facultatif(objet({ ...COMMISSION, avant: anciennes(COMMISSION) })),
  capacite: facultatif(nombre),
  typeChambre: facultatif(texte),
  tarifs: facultatif(tarifsChambre),
  /** Why the room can't be let. */
  horsService: facultatif(texte),
  famille: facultatif(texte),
  tarifTemps: facultatif(tarifTemps),
});
export interface Ressource extends TypeDe<typeof ressource> {}

export const table = documentDe("table", {
  nom: texte,
  zone: texte,
  places: nombre,
  actif: enService,
  ordre: nombre,
  /** Minimum spend. */
  minimum: facultatif(nombre),
});
export interface Table extends TypeDe<typeof table> {}
