/*
 * Decides which documents of the operations database stay on a device. `commandesMisesDeCote` and
 * `fenetreBalles` gather exceptions that hang on ids, `fenetreConservation` joins them to the date
 * limits, and `dansFenetre` tests one document against the result. A document goes only if no rule
 * keeps it. Limits are UTC instants in ISO form, so that comparing them as text orders them by
 * time.
 */
import { JOUR_MS } from "@/core/settings/jours";
import type { Collections } from "../documents/collections";
import type { DocumentBase } from "../documents/commun";
import { dateLigneInventaire } from "../listes";

/** Kept whatever their age. */
export const TYPES_TOUJOURS_GARDES: readonly string[] = [
  "client",
  "fiche_client",
  "reglement",
  "fidelite",
  "rapport_z",
  "mouvement",
  "inventaire",
  "cout_article",
  "bon",
  "bon_cloture",
  "bon_modif",
  "bon_envoi",
  "rupture",
  "balle",
  "balle_fin",
  "evenement",
  "evenement_modif",
  "evenement_etape",
  "rappel_lot",
  "travail",
  "travail_modif",
  "travail_etape",
  "proforma",
  "proforma_modif",
  "proforma_etape",
  "livraison",
  "facture_fournisseur",
  "reglement_fournisseur",
  "employe",
  "employe_modif",
  "pointage",
  "absence",
  "absence_annulation",
  "retard",
  "retard_annulation",
  "avance_salaire",
  "avance_salaire_annulation",
  "planning",
  "reglages_personnel",
  "paie",
  "paie_annulation",
  "paie_reglement",
  "cloture_journee",
  "mouvement_tresorerie",
  "session",
  "fermeture",
  "transfert_stock",
  "document_employe",
  "document_employe_retrait",
  "demande_achat",
  "demande_achat_decision",
  "demande_achat_bon",
];

/** Kept from a week before the last Z report, because the next one reads them. */
export const TYPES_DEPUIS_Z: readonly string[] = [
  "paiement",
  "reglement",
  "remise",
  "annulation",
  "ligne",
  "ticket",
  "mouvement_caisse",
  "retour",
];

export interface MisesDeCote {
  /** Orders of layaways, bookings and jobs. */
  toutes: string[];
  /** Those not closed yet, kept with all their documents. */
  ouvertes: string[];
  /** Records whose steps are kept: open layaways. */
  fiches: string[];
}

/** What stays on the device. Instants are compared as text. */
export interface FenetreConservation {
  /** Everything from here on. */
  historique: string;
  /** What moves stock, from here on. */
  stock: string;
  misesDeCote?: MisesDeCote;
  /** Sales of the products of open bales. */
  balles?: { produits: string[]; depuis: string };
  /**
   * Set only when it lies before `historique`, which otherwise keeps these documents already.
   */
  z?: string;
  /** Bookings moved into the window. */
  bases?: string[];
  /** Single documents that something kept can't do without; some may still be missing here. */
  liens?: ReadonlySet<string>;
}

/** Start of the UTC day of an instant in ms. */
export const debutJourUtc = (instant: number): string =>
  new Date(Math.floor(instant / JOUR_MS) * JOUR_MS).toISOString();

/**
 * Returns undefined when `jours` is zero, negative or not a number: there is no window then.
 * `historique` falls on the start of a UTC day, so it stays put until the next one: at day 100.6
 * with 30 days, it is the start of day 70.
 */
export function fenetreConservation(
  maintenant: number,
  jours: number,
  articles: Collections["articles"],
  inventaires: Collections["inventaires"],
  misesDeCote?: MisesDeCote,
  balles?: FenetreConservation["balles"],
  dernierZ?: string,
): FenetreConservation | undefined {
  if (!(jours > 0)) return undefined;
  const historique = debutJourUtc(maintenant - jours * JOUR_MS);
  const comptages = new Map<string, string>();
  for (const inventaire of inventaires)
    for (const ligne of inventaire.lignes) {
      const date = dateLigneInventaire(inventaire, ligne);
      if (date > (comptages.get(ligne.articleId) ?? "")) comptages.set(ligne.articleId, date);
    }
  // `stock` must reach back, for each active article, to the later of its creation and its last
  // count. With `historique` on day 70, an article created on day 5 and counted on day 40 moves
  // `stock` to day 40; one never counted moves it to day 5. It only moves back, so it is never
  // later than `historique`.
  let stock = historique;
  for (const { _id, actif, creeLe } of articles) {
    // Only an explicit false leaves an article out; without the field it counts as active.
    if (actif === false) continue;
    const compte = comptages.get(_id) ?? "";
    if (creeLe < stock && compte < stock) stock = [creeLe, compte].sort()[1] as string;
  }
  // A Z report at noon on day 50 gives the start of day 43.
  const z = dernierZ && debutJourUtc(Date.parse(dernierZ) - 7 * JOUR_MS);
  return {
    historique,
    stock,
    ...(misesDeCote && { misesDeCote }),
    ...(balles && { balles }),
    ...(z && z < historique && { z }),
  };
}

export function commandesMisesDeCote(
  commandesClients: readonly { _id: string; commandeId: string; echeance?: string }[],
  clotures: readonly { commandeId: string }[],
  lies: readonly { commandeId?: string }[],
): MisesDeCote {
  const closes = new Set(clotures.map(({ commandeId }) => commandeId));
  const reservees = commandesClients.filter(({ echeance }) => echeance);
  const toutes = [...reservees, ...lies].flatMap(({ commandeId }) => commandeId || []);
  return {
    toutes,
    ouvertes: toutes.filter((id) => !closes.has(id)),
    fiches: reservees.filter(({ commandeId }) => !closes.has(commandeId)).map(({ _id }) => _id),
  };
}

/**
 * Returns undefined when no bale is open. The oldest open one sets a single start for the products
 * of all: with bales created on days 10 and 20, sales from day 10 on are kept for both categories.
 */
export function fenetreBalles(
  balles: readonly { _id: string; categorieId: string; creeLe: string }[],
  fins: readonly { balleId: string }[],
  produits: readonly { _id: string; categorieId: string }[],
): FenetreConservation["balles"] {
  const finies = new Set(fins.map(({ balleId }) => balleId));
  const ouvertes = balles.filter(({ _id }) => !finies.has(_id));
  if (!ouvertes.length) return undefined;
  const categories = new Set(ouvertes.map(({ categorieId }) => categorieId));
  return {
    produits: produits.filter(({ categorieId }) => categories.has(categorieId)).map(({ _id }) => _id),
    depuis: ouvertes.map(({ creeLe }) => creeLe).sort()[0] as string,
  };
}

/**
 * Sets are kept by the identity of the list, so a list must not change once it has been asked
 * about: its set would go on giving the old answer. The weak keys let the sets of old windows go
 * with their lists.
 */
const ensembles = new WeakMap<readonly string[], ReadonlySet<string>>();

/** Membership of a long list, asked for each document of the database. */
function contient(liste: readonly string[] | undefined, valeur: string | undefined): boolean {
  if (!liste || !valeur) return false;
  let ensemble = ensembles.get(liste);
  if (!ensemble) {
    ensemble = new Set(liste);
    ensembles.set(liste, ensemble);
  }
  return ensemble.has(valeur);
}

const toujours = new Set(TYPES_TOUJOURS_GARDES);
const depuisZ = new Set(TYPES_DEPUIS_Z);
/** A booking, its changes and its steps. */
export const avecSuites = (type: string): string[] => [type, `${type}_modif`, `${type}_etape`];
const rendezVous = new Set([...avecSuites("rdv"), ...avecSuites("reservation")]);
const sejours = new Set(avecSuites("sejour"));

/** The fields that decide, each on some types only. */
export interface DocumentDate extends Partial<DocumentBase> {
  _id: string;
  series?: unknown;
  lignes?: unknown;
  echeance?: string;
  commandeId?: string;
  debut?: string;
  depart?: string;
  emporterId?: string;
  produitId?: string;
  mode?: string;
  nature?: string;
  conso?: unknown;
}

/** Whether a document of the operations database stays on the device. */
export function dansFenetre(document: DocumentDate, fenetre: FenetreConservation): boolean {
  const { _id, type = "", creeLe, commandeId } = document;
  const { historique, misesDeCote, balles, z } = fenetre;
  // A document without `creeLe` can't be dated, so it stays.
  if (!creeLe || creeLe >= historique || toujours.has(type) || fenetre.liens?.has(_id)) return true;
  if (z && creeLe >= z && depuisZ.has(type)) return true;
  if (contient(fenetre.bases, _id)) return true;
  // The order itself carries the id as `_id`, its other documents as `commandeId`.
  if (contient(misesDeCote?.ouvertes, commandeId) || contient(misesDeCote?.ouvertes, _id)) return true;
  // What counts is when it takes place: with `historique` on day 70, a booking made on day 10 for
  // day 80 stays.
  if (document.debut && document.debut >= historique && rendezVous.has(type)) return true;
  if (document.depart && document.depart >= historique && sejours.has(type)) return true;
  const vendu = type === "ligne" || type === "annulation" || type === "retour";
  if (vendu && document.series) return true;
  // Only lines are checked against the products; cancellations and returns since the oldest open
  // bale all stay.
  if (vendu && balles && creeLe >= balles.depuis)
    if (type !== "ligne" || contient(balles.produits, document.produitId)) return true;
  switch (type) {
    case "ticket":
      return ((document.lignes ?? []) as { series?: unknown }[]).some(({ series }) => series);
    case "commande_client":
      return !!document.echeance;
    case "rdv":
      return !!commandeId;
    // This uses `toutes`, since a closed order is no longer in `ouvertes`. Without its closure,
    // `commandesMisesDeCote` would take the order for open again.
    case "cloture":
      return contient(misesDeCote?.toutes, commandeId);
    case "suivi_emporter":
      return contient(misesDeCote?.fiches, document.emporterId);
    case "paiement":
      return document.mode === "ardoise";
    case "mouvement_caisse":
      return document.nature === "remboursement" || document.nature === "avance";
    case "retour":
      return document.mode === "avoir" || (!!document.conso && creeLe >= fenetre.stock);
    case "ligne":
      return !!document.conso && creeLe >= fenetre.stock;
    // From `stock` on a cancellation stays in any case, whereas a line or a return needs `conso`
    // for this rule.
    case "annulation":
      return creeLe >= fenetre.stock;
  }
  return false;
}
