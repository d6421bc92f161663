/*
 * Works out where each serial number stands by replaying the stock movements, sales and returns
 * that mention it. Documents become dated facts, which are sorted and applied one by one to a
 * state per normalised number; the resulting registry is what the checks, the search and the stock
 * lists read. Nothing here writes a status back to a document, so a cancelled sale simply drops
 * out of the next replay. Callers get the registry from `etatNumerosSerie` and pass it on to the
 * other functions.
 */
import { filtreStable } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { Mouvement } from "@/core/data/documents/stock";
import type { Ligne, Retour } from "@/core/data/documents/ventes";
import { memoriser } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { plusMois } from "@/core/settings/jours";
import { comparerTextes } from "@/core/settings/textes";
import { entreEnStock } from "./natures";
import type { EtatStockArticle } from "./suiviArticle";

/**
 * The keys define `StatutSerie`. A status added here also reaches `verifierSerieVente`, which
 * returns whatever isn't `stock` as the reason of a refusal, so `RefusConnu` must list it too.
 */
export const ETATS_NUMERO_SERIE = {
  stock: { libelle: traduire("En stock"), ton: "succes" },
  vendu: { libelle: traduire("Vendu"), ton: "info" },
  sorti: { libelle: traduire("Sorti du stock"), ton: "neutre" },
} as const;

export type StatutSerie = keyof typeof ETATS_NUMERO_SERIE;

/** Order of what happens to a number at one instant. */
export const ORDRE_EVENEMENTS_SERIE = { reception: 0, vente: 1, retour: 2, perte: 3 } as const;

export interface EvenementSerie {
  /**
   * Sorted as text, so all instants must be written in the same format.
   */
  le: string;
  quoi: keyof typeof ORDRE_EVENEMENTS_SERIE;
  /** Supplier, product sold, credit note or reason of the exit. */
  detail?: string;
  commandeId?: string;
  /**
   * Set on returns only; false means that the device came back without going to the shelves.
   */
  remisEnStock?: boolean;
}

export interface VenteSerie {
  le: string;
  ligneId: string;
  commandeId: string;
  nom: string;
  /** Months. */
  garantie?: number;
}

export interface EtatNumeroSerie {
  /**
   * In its normalised writing, the same as its key in the registry.
   */
  numero: string;
  /**
   * Taken from the first fact known, then from each later reception.
   */
  articleId: string;
  statut: StatutSerie;
  /** Oldest first. */
  historique: EvenementSerie[];
  /**
   * Instant of the latest reception; absent as long as none was replayed, which `vendueAvant`
   * relies on.
   */
  recuLe?: string;
  fournisseur?: string;
  cout?: number;
  /** The current sale, while the number is sold. */
  vente?: VenteSerie;
}

/**
 * Keys are normalised: a typed number must go through `normaliserSerie` before it is looked up.
 */
export type RegistreSeries = ReadonlyMap<string, EtatNumeroSerie>;

/**
 * "ab 1" and "AB1" give the same key. Inner spaces go too, not just those at the ends.
 */
export const normaliserSerie = (numero: string): string => numero.replace(/\s/g, "").toUpperCase();

/** Distinct numbers of a typed text, separated by spaces, commas or semicolons. */
export const listeSeries = (texte: string): string[] => [
  ...new Set(
    texte
      .split(/[\s,;]+/)
      .map(normaliserSerie)
      .filter(Boolean),
  ),
];

/** A typed text with one number more, unless it stands there already. */
export const ajouterNumero = (series: string, numero: string): string =>
  listeSeries(`${series} ${numero}`).join("\n");

/** Devices that leave the stock, with the numbers typed so far: their quantity follows until somebody types another. */
export function avecNumeros<S extends { quantite: number | undefined; series: string }>(
  sortie: S,
  series: string,
): S {
  // The quantity is taken as following when it equals the count of numbers before the change. With
  // A1 and a quantity of 1, adding B2 gives 2; with A1 and a quantity of 5, it stays 5.
  const suit = (sortie.quantite ?? 0) === listeSeries(sortie.series).length;
  return { ...sortie, series, ...(suit && { quantite: listeSeries(series).length || undefined }) };
}

/** 15 digits whose last one checks the others. */
export function imeiValide(texte: string): boolean {
  const chiffres = texte.replace(/\s/g, "");
  if (!/^\d{15}$/.test(chiffres)) return false;
  let somme = 0;
  for (let rang = 0; rang < 15; rang++) {
    // From the right, every second digit is doubled, and a result above 9 loses 9, which equals
    // adding its two digits: 8 gives 16, then 7. The total must be a multiple of 10.
    const chiffre = Number(chiffres[14 - rang]) * (rang % 2 ? 2 : 1);
    somme += chiffre > 9 ? chiffre - 9 : chiffre;
  }
  return somme % 10 === 0;
}

interface Fait extends EvenementSerie {
  numero: string;
  articleId: string;
  cout?: number;
  vente?: VenteSerie;
}

/**
 * One fact per number, so a line without numbers gives none. Whatever doesn't enter the stock is
 * told as `perte`, a return to the supplier included.
 */
function faitsMouvement(mouvement: Mouvement): Fait[] {
  const { nature, creeLe: le, lignes, fournisseur, motif } = mouvement;
  const entree = entreEnStock(mouvement);
  // A return to a supplier who isn't named falls back on the reason.
  const detail = entree || (nature === "retourFournisseur" && fournisseur) ? fournisseur : motif;
  return lignes.flatMap(({ articleId, cout, series = [] }) =>
    series.map((numero) => ({
      le,
      quoi: entree ? ("reception" as const) : ("perte" as const),
      numero,
      articleId,
      ...(detail && { detail }),
      ...(entree && cout !== undefined && { cout }),
    })),
  );
}

function faitsVente({ _id, creeLe: le, commandeId, nom, garantie, series = [] }: Ligne): Fait[] {
  // The numbers of one line share this object. A warranty of 0 is left out, like a missing one.
  const vente = { le, ligneId: _id, commandeId, nom, ...(garantie && { garantie }) };
  return series.map(({ numero, articleId }) => ({
    le,
    quoi: "vente",
    numero,
    articleId,
    detail: nom,
    commandeId,
    vente,
  }));
}

/**
 * The return's own number becomes the detail, while `numero` in each fact is that of the device.
 */
const faitsRetour = ({ creeLe: le, numero: detail, conso, series = [] }: Retour): Fait[] =>
  series.map(({ numero, articleId }) => ({
    le,
    quoi: "retour",
    numero,
    articleId,
    detail,
    remisEnStock: Boolean(conso?.length),
  }));

/** A device is often sold before its delivery is entered, or by a till whose clock is late. */
const RETARD_RECEPTION_MAX_MS = 24 * 60 * 60_000;
/**
 * True for a number sold but not yet received, when the reception comes less than 24 hours after
 * the sale: sold at 09:00 and received at 10:00, it stays sold. Received three days later, it
 * counts as bought back.
 */
const vendueAvant = ({ recuLe, vente }: EtatNumeroSerie, reception: string): boolean =>
  !recuLe && !!vente && Date.parse(reception) - Date.parse(vente.le) < RETARD_RECEPTION_MAX_MS;

/** What a number becomes once the fact is known; its history aside. */
function suite(etat: EtatNumeroSerie, { quoi, le, articleId, detail, cout, vente, remisEnStock }: Fait) {
  if (quoi === "perte") {
    etat.statut = "sorti";
  } else if (quoi === "vente") {
    etat.statut = "vendu";
    etat.vente = vente;
  } else {
    // A return always ends the sale; a reception does so unless it is merely the late entry of the
    // device sold.
    if (quoi === "retour" || !vendueAvant(etat, le)) {
      // Without its sale the number has no warranty left either, as `etatGarantieSerie` reads it
      // from there.
      delete etat.vente;
      etat.statut = quoi === "reception" || remisEnStock ? "stock" : "sorti";
    }
    // Done even when the sale is kept, so that the supplier becomes known. It must follow the test
    // above, which needs `recuLe` as it was before this reception. A supplier or cost missing from
    // the new reception erases the former one.
    if (quoi === "reception") Object.assign(etat, { articleId, recuLe: le, fournisseur: detail, cout });
  }
}

const rejouer = memoriser(
  (
    mouvements: readonly Mouvement[],
    lignes: readonly Ligne[],
    annulations: Collections["annulations"],
    retours: readonly Retour[],
  ): RegistreSeries => {
    const annulees = new Set(annulations.map(({ ligneId }) => ligneId));
    // Sorted by instant, then by kind of event: a number received and sold at the same instant
    // ends as sold. The sort is stable, so equal facts keep the order of their documents.
    const faits = [
      ...mouvements.flatMap(faitsMouvement),
      ...lignes.filter(({ _id }) => !annulees.has(_id)).flatMap(faitsVente),
      ...retours.flatMap(faitsRetour),
    ].sort(
      (a, b) => comparerTextes(a.le, b.le) || ORDRE_EVENEMENTS_SERIE[a.quoi] - ORDRE_EVENEMENTS_SERIE[b.quoi],
    );
    const registre = new Map<string, EtatNumeroSerie>();
    for (const fait of faits) {
      // Normalised before the lookup, otherwise two writings of one number would live two separate
      // lives.
      const numero = normaliserSerie(fait.numero);
      let etat = registre.get(numero);
      if (!etat) {
        // The status is provisional: `suite` sets the real one just below, whatever the first fact
        // is.
        etat = { numero, articleId: fait.articleId, statut: "stock", historique: [] };
        registre.set(numero, etat);
      }
      const { le, quoi, detail, commandeId, remisEnStock } = fait;
      etat.historique.push({
        le,
        quoi,
        ...(detail && { detail }),
        ...(commandeId && { commandeId }),
        ...(remisEnStock !== undefined && { remisEnStock }),
      });
      suite(etat, fait);
    }
    return registre;
  },
);

const avecSeries = {
  mouvements: filtreStable((m: Mouvement): m is Mouvement => m.lignes.some((l) => l.series?.length)),
  lignes: filtreStable((l: Ligne): l is Ligne => Boolean(l.series?.length)),
  retours: filtreStable((r: Retour): r is Retour => Boolean(r.series?.length)),
};
/**
 * One shared array, so that calls with nothing to pass hand over the same reference instead of a
 * new one.
 */
const AUCUN: readonly never[] = [];

/** State of every serial number, by normalised number: a selector of the store. */
export function etatNumerosSerie(donnees: Collections): RegistreSeries {
  // When no line bears a number, cancellations can't change the result and are replaced by the
  // empty list.
  const lignes = avecSeries.lignes(donnees.lignes);
  return rejouer(
    avecSeries.mouvements(donnees.mouvements),
    lignes,
    lignes.length ? donnees.annulations : AUCUN,
    avecSeries.retours(donnees.retours ?? AUCUN),
  );
}

type Refus = "vide" | "imei" | "panier";
/**
 * These refusals come from the registry and carry the state found, unlike those above, decided on
 * the typed text.
 */
type RefusConnu = "article" | "vendu" | "sorti";
export type VerdictSerie =
  | { statut: "refus"; motif: Refus }
  | { statut: "refus"; motif: RefusConnu; etat: EtatNumeroSerie }
  | { statut: "inconnu" }
  | { statut: "ok"; etat: EtatNumeroSerie };

/**
 * `numero` must already be normalised; the numbers typed before need not be.
 */
const dejaSaisi = (numero: string, saisis: readonly string[]) =>
  saisis.some((saisi) => normaliserSerie(saisi) === numero);

/** Whether a number may be sold as a unit of the article; `inconnu`: never received, the seller decides. */
export function verifierSerieVente(
  saisie: string,
  { articleId, exigeImei }: { articleId: string; exigeImei: boolean },
  registre: RegistreSeries,
  dejaVendus: readonly string[],
): VerdictSerie {
  const numero = normaliserSerie(saisie);
  if (!numero) return { statut: "refus", motif: "vide" };
  if (exigeImei && !imeiValide(numero)) return { statut: "refus", motif: "imei" };
  if (dejaSaisi(numero, dejaVendus)) return { statut: "refus", motif: "panier" };
  const etat = registre.get(numero);
  if (!etat) return { statut: "inconnu" };
  // Compared before the status: a sold number of another article is refused for its article.
  if (etat.articleId !== articleId) return { statut: "refus", motif: "article", etat };
  if (etat.statut !== "stock") return { statut: "refus", motif: etat.statut, etat };
  return { statut: "ok", etat };
}

export function verifierSerieReception(
  saisie: string,
  exigeImei: boolean,
  registre: RegistreSeries,
  dejaRecus: readonly string[],
): "vide" | "imei" | "doublon" | "stock" | "ok" {
  const numero = normaliserSerie(saisie);
  if (!numero) return "vide";
  if (exigeImei && !imeiValide(numero)) return "imei";
  if (dejaSaisi(numero, dejaRecus)) return "doublon";
  // Only a number still in stock is refused; one sold or gone may be received again.
  return registre.get(numero)?.statut === "stock" ? "stock" : "ok";
}

/** Numbers of an article in stock, oldest reception first. */
export const seriesEnStock = (registre: RegistreSeries, articleId: string): EtatNumeroSerie[] =>
  [...registre.values()]
    .filter((etat) => etat.articleId === articleId && etat.statut === "stock")
    .sort((a, b) => comparerTextes(a.recuLe ?? "", b.recuLe ?? ""));

/** The exact number first, then those that end with the text, then those that hold it. */
export function rechercherSerie(registre: RegistreSeries, texte: string, maximum = 30): EtatNumeroSerie[] {
  const cherche = normaliserSerie(texte);
  // Counted without spaces; shorter texts find nothing.
  if (cherche.length < 3) return [];
  const rang = ({ numero }: EtatNumeroSerie) => (numero === cherche ? 0 : numero.endsWith(cherche) ? 1 : 2);
  // Within a rank, numbers keep the order of the registry. The cut comes after the sort, so the
  // closest matches survive it.
  return [...registre.values()]
    .filter(({ numero }) => numero.includes(cherche))
    .sort((a, b) => rang(a) - rang(b))
    .slice(0, maximum);
}

/** Units in stock whose number is not known. */
export const unitesSansSerie = (quantite: number, nombreEnStock: number): number =>
  Math.max(0, Math.round(quantite) - nombreEnStock);

/** The first of some numbers that can't leave the stock. Devices counted before their numbers were kept may bear any. */
export function numeroAbsent(
  { article, quantite }: Pick<EtatStockArticle, "article" | "quantite">,
  numeros: readonly string[],
  registre: RegistreSeries,
): string | undefined {
  // The numbers received as argument are compared as they stand, so they must be normalised
  // beforehand.
  const presents = new Set(seriesEnStock(registre, article._id).map(({ numero }) => numero));
  let inconnus = unitesSansSerie(quantite, presents.size);
  // With 5 units and 3 known numbers, 2 unknown numbers pass and the third is returned. A number
  // in the registry but not in stock for this article is returned at once, and those present use
  // up none of the allowance.
  return numeros.find((numero) => !presents.has(numero) && (registre.has(numero) || inconnus-- <= 0));
}

export interface GarantieSerie {
  /** Last day covered. */
  fin: Jour;
  active: boolean;
}

export function etatGarantieSerie(
  { vente }: Pick<EtatNumeroSerie, "vente">,
  aujourdhui: string,
  fuseau: string,
): GarantieSerie | undefined {
  if (!vente?.garantie) return;
  // The instant is first turned into a day of the given time zone: a sale at 23:30 UTC already
  // belongs to the next day in Africa/Douala, which moves the end by a day.
  const fin = plusMois(jourDansFuseau(vente.le, fuseau), vente.garantie);
  return { fin, active: fin >= aujourdhui };
}
