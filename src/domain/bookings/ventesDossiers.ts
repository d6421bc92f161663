/** What the order of an appointment, an event or a stay holds, and what it should. */

import type { Collections } from "@/core/data/documents/collections";
import { cleId, type DocumentBase, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Inventaire, Mouvement } from "@/core/data/documents/stock";
import type { ArticleCommande, Ligne, Ticket } from "@/core/data/documents/ventes";
import {
  indexer,
  indexerParId,
  memoriser,
  quantitesParLigne,
  sommeDe,
  sommeMontants,
} from "@/core/data/listes";
import { empreinte } from "@/core/device/empreinte";
import type { TexteStocke } from "@/core/i18n/traduire";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { compositionMultipliee } from "@/domain/catalogue/options";
import {
  commandeParId,
  estCloturee,
  groupeCommandes,
  produitAcompteConserve,
} from "@/domain/orders/commandes";
import { ticketsTenus } from "@/domain/orders/compteAddition";
import { idLigneRang } from "@/domain/orders/construireLignes";
import { PRODUIT_TAXE_SEJOUR } from "@/domain/orders/contenuTicket";
import { cleArticle, idRetrait, lignesActives } from "@/domain/orders/etatsLignes";
import { lignesVendues } from "@/domain/orders/lignesVendues";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import type { Dossier, GenreDossier } from "./dossiers";

/** What a booking expects of its order. */
export interface VenteAttendue {
  commandeId: string;
  articles: readonly ArticleCommande[];
  /** The document that has the last word on them: its author answers for the lines that change. */
  parole: Pick<DocumentBase, "_id" | "parId"> & { valideParId?: IdPersonne | undefined };
  /** Said of the lines that others replace. */
  motif: TexteStocke;
  /** When the visit, the event or the job began: goods leave the shelf from then on. Before, nothing does. */
  servieDepuis: string | undefined;
  /** Agreed with the articles, once for the order. */
  remise?: { montant: number; motif: TexteStocke };
  /** Cancelled elsewhere while the client came: what was kept of the deposit pays for the visit. */
  reprise?: boolean;
  /** The only products that the booking answers for, when its order takes others. */
  siens?: (produitId: string) => boolean;
}

/** What brings an order in line. */
export interface EcartVente {
  aOuvrir: boolean;
  retirees: readonly Ligne[];
  ajouts: readonly { article: ArticleCommande; prefixe: IdDe<"ligne">; rang: number }[];
  /** Lines written before the visit, whose goods leave the shelf now. */
  sorties: readonly { article: ArticleCommande; ligne: Ligne }[];
  /** Deposits kept as sales, to be taken off what is due. */
  repris: readonly Ligne[];
}

const cleParole = (id: string): string => id.slice(id.lastIndexOf(":") + 1, id.lastIndexOf(":") + 9);

/** Lines that a session of a package or a payment names. */
function lignesReglees({ remises, paiements }: Collections, commandes: readonly string[]): Set<string> {
  const deCommandes = <D extends { commandeId: string }>(liste: readonly D[]) =>
    commandes.flatMap((id) => indexer(liste, "commandeId").get(id) ?? []);
  const nommees = [
    ...deCommandes(remises).flatMap(({ forfait, lot }) => (forfait ?? lot)?.lignes ?? []),
    ...deCommandes(paiements).flatMap(({ articles = [] }) => articles),
  ];
  return new Set(nommees.map(({ ligneId }) => ligneId));
}

const prefixeLignes = (commandeId: string): `ligne:${string}:` => `ligne:${cleId(commandeId)}:`;

/** Tells the lines of an order that were written for its booking. */
const deDossier =
  ({ commandeId, siens = () => true }: VenteAttendue) =>
  ({ _id, parentId, produitId }: Ligne): boolean =>
    !parentId && _id.startsWith(prefixeLignes(commandeId)) && siens(produitId);

/** A line that a booking expects, with the id that it has when it is written now. */
interface Attendu {
  article: ArticleCommande;
  rang: number;
  prefixe: IdDe<"ligne">;
  id: string;
}

function lignesAttendues(
  { annulations }: Collections,
  { commandeId, articles, parole }: VenteAttendue,
): readonly Attendu[] {
  const annulees = indexer(annulations, "ligneId");
  // Taken off by this rule on a device that didn't know all yet, it is written anew; by somebody, it stays away.
  const retiree = (id: string) => annulees.get(id)?.every(({ _id }) => _id === idRetrait(id));
  return articles.map((article, rang) => {
    // Written in one instant, lines stand in the order of their ids: that of the booking.
    const place =
      `${prefixeLignes(commandeId)}${cleParole(parole._id)}:${String(rang + 1).padStart(3, "0")}` as const;
    for (let essai = 0; ; essai++) {
      const prefixe = `${place}${empreinte(`${cleArticle(article)}|${essai}`)}` as const;
      const id = idLigneRang(prefixe, rang);
      if (!retiree(id)) return { article, rang, prefixe, id };
    }
  });
}

/** The line that stands for each expected one: itself, one that sells the same, or one that was paid by itself. */
function apparier(
  attendus: readonly Attendu[],
  lignes: readonly Ligne[],
  reglees: ReadonlySet<string>,
): ReadonlyMap<Attendu, Ligne> {
  const restantes = new Set(lignes);
  const tenues = new Map<Attendu, Ligne>();
  const pareilles: readonly ((attendu: Attendu, ligne: Ligne) => boolean)[] = [
    ({ id }, { _id }) => _id === id,
    ({ article }, ligne) => cleArticle(ligne) === cleArticle(article),
    ({ article }, { _id, produitId }) => produitId === article.produitId && reglees.has(_id),
  ];
  for (const pareille of pareilles)
    for (const attendu of attendus) {
      const ligne = tenues.has(attendu) ? undefined : [...restantes].find((une) => pareille(attendu, une));
      if (!ligne) continue;
      tenues.set(attendu, ligne);
      restantes.delete(ligne);
    }
  return tenues;
}

const premiersComptes = memoriser(
  (articles: Collections["articles"], ...faits: readonly (readonly (Inventaire | Mouvement)[])[]) => {
    const premiers = new Map<string, string>();
    for (const { creeLe, lignes } of faits.flat())
      for (const { articleId } of lignes)
        if (creeLe < (premiers.get(articleId) ?? "9")) premiers.set(articleId, creeLe);
    for (const { _id, creeLe } of articles) if (!premiers.has(_id)) premiers.set(_id, creeLe);
    return premiers;
  },
);

/** Since when the stock of an article is followed. */
const premierCompte = ({ articles, inventaires, mouvements }: Collections, articleId: string) =>
  premiersComptes(articles, inventaires, mouvements).get(articleId);

/** Deposits kept as sales by whoever cancelled a visit that took place. */
function acomptesConserves(donnees: Collections, attendue: VenteAttendue): readonly Ligne[] {
  const { commandeId } = attendue;
  const retours = indexer(donnees.retours, "commandeId").get(commandeId) ?? [];
  const rendues = quantitesParLigne(retours.flatMap((retour) => retour.lignes));
  const sienne = deDossier(attendue);
  return lignesActives(donnees, commandeId).filter(
    (ligne) => ligne.produitId === produitAcompteConserve && !sienne(ligne) && !rendues.has(ligne._id),
  );
}

/**
 * What an order lacks, and what it holds too much, to sell what its booking expects. Only the lines written for the booking
 * are looked at: what the counter added stays, and what it took off stays away until the articles change. Devices out of
 * touch come to the same lines, each under one id.
 */
export function ecartVente<G extends GenreDossier>(
  donnees: Collections,
  { base, modifs, etapes }: Dossier<G>,
  attendue: VenteAttendue,
): EcartVente {
  const { commandeId, servieDepuis, reprise } = attendue;
  const actives = lignesActives(donnees, commandeId);
  const siennes = actives.filter(deDossier(attendue));
  const reglees = lignesReglees(donnees, groupeCommandes(donnees, commandeId));
  const attendus = lignesAttendues(donnees, attendue);
  const tenues = apparier(attendus, siennes, reglees);

  const prefixe = prefixeLignes(commandeId);
  const connues = indexerParId(donnees.lignes);
  const annulees = indexer(donnees.annulations, "ligneId");
  const gardees = new Set(tenues.values());
  /** Another device may have sent the lines of a change before the change itself. */
  const paroles = new Set([base, ...modifs, ...etapes].map(({ _id }) => cleParole(_id)));
  const comprise = ({ _id }: Ligne) => {
    const [cle = "", ...suite] = _id.slice(prefixe.length).split(":");
    return !suite.length || paroles.has(cle);
  };
  const enTrop = siennes.filter((ligne) => !gardees.has(ligne) && !reglees.has(ligne._id) && comprise(ligne));
  /** Goods that left the shelf for a line taken off elsewhere. */
  const orphelines = actives.filter(
    ({ parentId }) => parentId?.startsWith(prefixe) && annulees.has(parentId),
  );
  const sortir = ([{ article }, ligne]: readonly [Attendu, Ligne]) => {
    if (!servieDepuis || ligne.conso || connues.has(idLigneRang(ligne._id, 0))) return [];
    // What was counted since holds no more of what had left the shelf by then.
    const composition = article.composition?.filter(
      ({ articleId }) => (premierCompte(donnees, articleId) ?? "") <= servieDepuis,
    );
    return composition?.length ? { article: { ...article, composition }, ligne } : [];
  };
  return {
    aOuvrir: !commandeParId(donnees, commandeId),
    retirees: [...enTrop, ...orphelines],
    ajouts: attendus.filter((attendu) => !tenues.has(attendu) && !connues.has(attendu.id)),
    sorties: [...tenues].flatMap(sortir),
    repris: reprise ? acomptesConserves(donnees, attendue) : [],
  };
}

/** A line as the article that it sold, with the goods that left the shelf for it, then or on the day. */
function articleVendu(donnees: Collections, { conso = [], ...ligne }: Ligne): ArticleCommande {
  const { produitId, nom, prix, qte, station, intervenantId } = ligne;
  const servies = indexer(donnees.lignes, "parentId").get(ligne._id) ?? [];
  const sorties = [...conso, ...servies.flatMap((servie) => servie.conso ?? [])];
  // A ticket may have sold only a part of the line, whose goods are those of all of it.
  const entiere = indexerParId(donnees.lignes).get(ligne._id)?.qte ?? qte;
  return {
    produitId,
    nom,
    prix,
    qte,
    station,
    ...(intervenantId && { intervenantId }),
    ...(sorties.length && { composition: compositionMultipliee(sorties, 1 / entiere) }),
  };
}

/** What tickets sold of a booking, each article once: one that another device had cancelled may have been sold again. */
function lignesTenues(donnees: Collections, attendue: VenteAttendue, tickets: readonly Ticket[]): Ligne[] {
  const annulees = indexer(donnees.annulations, "ligneId");
  const vendues = tickets.flatMap((ticket) => lignesVendues(donnees, ticket)).filter(deDossier(attendue));
  const suivantes = vendues.filter(({ _id }) => !annulees.has(_id));
  return vendues.filter((ligne) => {
    const annulation = annulees.get(ligne._id)?.[0];
    const suivante = suivantes.findIndex(
      (une) => annulation && une.creeLe > annulation.creeLe && cleArticle(une) === cleArticle(ligne),
    );
    if (suivante >= 0) suivantes.splice(suivante, 1);
    return suivante < 0;
  });
}

/**
 * What a booking still expects of an order that has its ticket; nothing while they agree. Devices that didn't know of it may
 * have changed the booking: what they only added is owed, but what was sold isn't replaced by something else.
 */
export function venteReglee(donnees: Collections, attendue: VenteAttendue): VenteAttendue | undefined {
  const { commandeId, reprise } = attendue;
  const tickets = ticketsTenus(donnees, groupeCommandes(donnees, commandeId));
  if (!tickets.length) return attendue;
  const annulees = indexer(donnees.annulations, "ligneId");
  const vendues = lignesTenues(donnees, attendue, tickets);
  const enPlus = [...attendue.articles];
  const remplacee = vendues.some((ligne) => {
    const rang = enPlus.findIndex((article) => cleArticle(article) === cleArticle(ligne));
    if (rang >= 0) enPlus.splice(rang, 1);
    return rang < 0;
  });
  const tenues = vendues.every(({ _id }) => !annulees.has(_id));
  // Nobody adds the tourist tax: it follows the settings, and whoever left before owes none.
  const ajoutee = !remplacee && enPlus.some(({ produitId }) => produitId !== PRODUIT_TAXE_SEJOUR);
  if (!reprise && !ajoutee && tenues && !totauxCommande(donnees, commandeId).aVendre) return undefined;
  return remplacee
    ? { ...attendue, articles: vendues.map((ligne) => articleVendu(donnees, ligne)) }
    : attendue;
}

/** By how much a change lowers what is due, before discounts; below 0, it raises it. */
export const baisseVente = ({ retirees, ajouts }: EcartVente): number =>
  sommeDe(retirees, montantLigne) - sommeDe(ajouts, ({ article }) => montantLigne(article));

/**
 * Whether a line that is taken off goes on in what the booking still sells: at its price at least, but for the tourist tax,
 * which only follows the stay.
 */
export const estSuivie = ({ articles }: VenteAttendue, ligne: Ligne): boolean =>
  articles.some(
    (article) =>
      article.produitId === ligne.produitId &&
      (ligne.produitId === PRODUIT_TAXE_SEJOUR || montantLigne(article) >= montantLigne(ligne)),
  );

export interface ComptesDossier {
  total: number;
  paye: number;
  reste: number;
  /** Paid beyond the total, to be given back. */
  tropPercu: number;
}

/** What the last step of a booking tells of its payments: not what was paid too much, which goes back. */
export const soldeDossier = ({ paye, tropPercu }: ComptesDossier): number => paye - tropPercu;

/**
 * What a booking comes to and what was paid of it, as its order says. `convenu`: its price until it has an order; `solde`:
 * all that was paid, as its last step tells when the order has left the device.
 */
export function comptesDossier(
  donnees: Collections,
  commandeId: string | undefined,
  convenu: number,
  solde?: number,
): ComptesDossier {
  if (commandeId && commandeParId(donnees, commandeId)) {
    const { net: total, paye, reste, enTrop: tropPercu } = totauxCommande(donnees, commandeId);
    return { total, paye, reste, tropPercu };
  }
  // Its last step may be missing, when the power went as it ended.
  const paye = solde ?? (commandeId && estCloturee(donnees, commandeId) ? convenu : 0);
  const total = solde ?? convenu;
  return { total, paye, reste: total - paye, tropPercu: 0 };
}

/**
 * Cash that the security deposit of an event brought into drawers, and took out of them. Two devices out of touch may each
 * have received it, or given it back: both movements are true.
 */
export function mouvementsCaution({ mouvementsCaisse }: Collections, evenementId: string) {
  const siens = indexer(mouvementsCaisse, "evenementId").get(evenementId) ?? [];
  const somme = (sens: "entree" | "sortie") => sommeMontants(siens.filter((un) => un.sens === sens));
  return { recu: somme("entree"), rendu: somme("sortie") };
}
