import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import {
  indexer,
  indexerParId,
  memoriser,
  memoriserListes,
  sommeChamp,
  sommeDe,
  sommeMontants,
} from "@/core/data/listes";
import { creerJourDe, type Journees } from "@/core/settings/fuseaux";
import { decalerJour, JOUR_MS, listeJours, type Periode } from "@/core/settings/jours";
import { valeurAchats } from "@/domain/purchasing/achatsRecus";
import { estConsigne } from "@/domain/stock/emballages";
import {
  coutLe,
  coutSorties,
  type EtatStockArticle,
  type EtatsStock,
  stockCourant,
  vaManquer,
} from "@/domain/stock/niveaux";
import { consoRevenue } from "@/domain/stock/retoursStock";
import { type Vendu, type VentesJour, ventesDuJour, ventesTickets } from "./ventesParJour";
import { venteRendue } from "./venteTicket";

export interface ChiffresJour {
  jour: Jour;
  /** Returns deducted, like the two that follow. */
  ventes: number;
  /** Without VAT. */
  ht: number;
  cout: number;
  benefice: number;
  tickets: number;
  /** Part of the sales put on clients' tabs. */
  credit: number;
  /**
   * Paid on bills, less what was given back: what tills and reports of the day tell. It parts from the sales where a
   * bill is paid over several days, as stays and layaways are, since these count with their ticket.
   */
  regle: number;
  achats: number;
  fournisseursPayes: number;
}

const AUCUN: readonly never[] = [];

const coutVentes = ({ sorties }: Vendu, etats: EtatsStock): number =>
  sommeDe([...sorties], ([articleId, siennes]) => coutSorties(etats.get(articleId), siennes));

type Datation = { creeLe: string };

/** The key of the documents of a day, the same function for the same days. */
const parJournee = memoriser(
  (jourDe: (instant: string) => Jour) =>
    ({ creeLe }: Datation) =>
      jourDe(creeLe),
);

interface Contexte {
  /** Business day of an instant. */
  jourDe: (instant: string) => Jour;
  etats: EtatsStock;
  /** VAT rate in percent, 0 without VAT. */
  taux: number;
}

/** What each day sold, earned and bought. `avant`, an instant, ends the last of them early. */
function chiffresParJour(
  donnees: Collections,
  jours: readonly Jour[],
  { jourDe, etats, taux }: Contexte,
  avant?: string,
): ChiffresJour[] {
  const journee = parJournee(jourDe);
  const articles = indexerParId(donnees.articles);
  const annulations = indexer(donnees.annulations, "ligneId");
  const cout = (articleId: string, instant: string) => coutLe(etats.get(articleId), instant);
  return jours.map((jour, rang) => {
    const coupe = rang === jours.length - 1 ? avant : undefined;
    const duJour = <D extends Datation>(liste: readonly D[]): readonly D[] => {
      const documents = indexer(liste, journee).get(jour) ?? AUCUN;
      return coupe ? documents.filter(({ creeLe }) => creeLe < coupe) : documents;
    };
    const tickets = duJour(donnees.tickets);
    const vendu: VentesJour = coupe ? ventesTickets(donnees, tickets) : ventesDuJour(donnees, jour, tickets);
    const retours = duJour(donnees.retours);
    const rendues = retours.map((retour) => venteRendue(donnees, retour, taux));
    const ht = vendu.ht - sommeDe(rendues, (rendue) => rendue.ht);
    const coutVendu =
      coutVentes(vendu, etats) -
      sommeDe(retours, (retour) =>
        sommeDe(
          consoRevenue(retour, annulations, donnees),
          ({ articleId, quantite }) => quantite * cout(articleId, retour.creeLe),
        ),
      );
    return {
      jour,
      ventes: vendu.ventes - sommeDe(rendues, ({ ventes }) => ventes),
      ht,
      cout: Math.round(coutVendu),
      benefice: ht - Math.round(coutVendu),
      tickets: vendu.tickets,
      credit: vendu.credit,
      regle: sommeMontants(duJour(donnees.paiements)) - sommeMontants(retours),
      achats: sommeDe(duJour(donnees.mouvements), (mouvement) => valeurAchats(mouvement, articles, cout)),
      fournisseursPayes: sommeMontants(duJour(donnees.reglementsFournisseurs)),
    };
  });
}

export interface MeilleurClient {
  clientId: string;
  ventes: number;
  benefice: number;
  tickets: number;
}

const MEILLEURS = 8;

/** Who bought most over some days; what they brought back since isn't deducted. */
function meilleursClients(
  donnees: Collections,
  jours: readonly Jour[],
  { jourDe, etats }: Contexte,
): MeilleurClient[] {
  const parJour = indexer(donnees.tickets, parJournee(jourDe));
  const clients = new Map<string, MeilleurClient>();
  for (const jour of jours)
    for (const [clientId, vendu] of ventesDuJour(donnees, jour, parJour.get(jour) ?? AUCUN).clients) {
      const client = clients.get(clientId) ?? { clientId, ventes: 0, benefice: 0, tickets: 0 };
      client.ventes += vendu.ventes;
      client.benefice += vendu.ht - coutVentes(vendu, etats);
      client.tickets += vendu.tickets;
      clients.set(clientId, client);
    }
  return [...clients.values()]
    .sort((a, b) => b.ventes - a.ventes)
    .slice(0, MEILLEURS)
    .map((client) => ({ ...client, benefice: Math.round(client.benefice) }));
}

const TOTALISES = ["ventes", "ht", "benefice", "achats", "tickets", "regle"] as const;
export type TotauxPeriode = Record<(typeof TOTALISES)[number], number>;

const totaliser = (jours: readonly ChiffresJour[]): TotauxPeriode =>
  Object.fromEntries(TOTALISES.map((champ) => [champ, sommeChamp(jours, champ)])) as TotauxPeriode;

/** The business day of instants, as one function for as long as the establishment keeps its hours. */
const calendrier = memoriser(creerJourDe);

export interface ActivitePeriode {
  jours: readonly ChiffresJour[];
  totaux: TotauxPeriode;
  /**
   * As many days just before, when this device still has them all. While the last day of the period goes on, the one that
   * it is compared with stops at the same hour.
   */
  precedente?: { jours: readonly ChiffresJour[]; totaux: TotauxPeriode };
  clients: readonly MeilleurClient[];
}

interface PeriodeVoulue {
  du: Periode["du"];
  au: Periode["au"];
  premier: string | undefined;
  maintenant: number;
  taux: number;
}

/** The days of a period that this device has, from `premier` on, beside those before. */
export const activitePeriode = memoriserListes(
  (
    donnees,
    { du, au, premier, maintenant, taux }: PeriodeVoulue,
    { finJournee, anciennesFins, fuseau }: Journees,
  ): ActivitePeriode => {
    const etats = stockCourant(donnees);
    const jourDe = calendrier({ finJournee, anciennesFins, fuseau });
    const contexte = { jourDe, taux, etats };
    const voulus = listeJours(du, au);
    const gardes = premier ? voulus.filter((jour) => jour >= premier) : voulus;
    const jours = chiffresParJour(donnees, gardes, contexte);
    const activite = {
      jours,
      totaux: totaliser(jours),
      clients: meilleursClients(donnees, gardes, contexte),
    };

    const debut = decalerJour(du, -voulus.length);
    if (premier && debut < premier) return activite;
    const enCours = voulus.at(-1) === jourDe(new Date(maintenant).toISOString());
    const memeHeure = new Date(maintenant - voulus.length * JOUR_MS).toISOString();
    const avant = chiffresParJour(
      donnees,
      listeJours(debut, decalerJour(du, -1)),
      contexte,
      enCours ? memeHeure : undefined,
    );
    return { ...activite, precedente: { jours: avant, totaux: totaliser(avant) } };
  },
);

export interface StockSuivi {
  /** Articles whose level is followed. */
  suivis: number;
  /** Those of them that run out. */
  aSurveiller: number;
  premiers: readonly EtatStockArticle[];
}

const ORDRE_STATUTS = { epuise: 0, bas: 1, ok: 2, aCompter: 3 } as const;

const remplissage = ({ quantite, article: { seuil = 0 } }: EtatStockArticle): number =>
  seuil > 0 ? quantite / seuil : quantite;

/** Sold out first, then the emptiest, then what sells most. */
const parUrgence = (a: EtatStockArticle, b: EtatStockArticle): number =>
  ORDRE_STATUTS[a.statut] - ORDRE_STATUTS[b.statut] || remplissage(a) - remplissage(b) || b.ventes - a.ventes;

const PREMIERS = 6;

/** What runs out, returnable packaging aside. Thousands of articles may: only those that are shown get in order. */
export const stockASurveiller = memoriser((etats: EtatsStock): StockSuivi => {
  let [suivis, aSurveiller] = [0, 0];
  const premiers: EtatStockArticle[] = [];
  for (const etat of etats.values()) {
    if (!etat.article.actif || estConsigne(etat.article)) continue;
    suivis++;
    if (!vaManquer(etat)) continue;
    aSurveiller++;
    const dernier = premiers[PREMIERS - 1];
    if (dernier && parUrgence(etat, dernier) >= 0) continue;
    const rang = premiers.findIndex((autre) => parUrgence(etat, autre) < 0);
    premiers.splice(rang < 0 ? premiers.length : rang, 0, etat);
    premiers.length = Math.min(premiers.length, PREMIERS);
  }
  return { suivis, aSurveiller, premiers };
});
