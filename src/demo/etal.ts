/*
 * Turns products of the catalogue into lines of an order, and keeps count of what is left on the
 * shelves today. `article` picks one of three ways to price: by weight, by sale unit, or by the
 * best price with options, promotions and serial numbers. `enRayon` tells whether such a line can
 * be supplied, and `sortir` takes the consumption of written lines off the same `#restes`. Both
 * treat moments before this morning apart, so `sortir` has to follow a sale of today before the
 * next `enRayon` can take it into account.
 */
import type { Article, Produit } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande, Ligne } from "@/core/data/documents/ventes";
import { formaterQuantiteMesure, montantPese, tarifMesure, uniteMesure } from "@/domain/catalogue/mesures";
import { type ChoixFaits, compositionMultipliee, optionsChoisies } from "@/domain/catalogue/options";
import { meilleurPrix, type PalierGros } from "@/domain/offers/prix";
import { imeiValide } from "@/domain/stock/series";
import { tirerParmi } from "./generateurAleatoire";
import { idDe } from "./metier";
import { Recit } from "./recit";

/**
 * `poids` goes before `unite`, and either one leaves `tarif` and `choix` unread.
 */
interface Detail {
  qte?: number;
  tarif?: PalierGros;
  /** Kilograms, metres, litres: what the scale or the seller entered. */
  poids?: number;
  /** Name of a sale unit of the product. */
  unite?: string;
  choix?: ChoixFaits;
  intervenantId?: string;
  autoriseParId?: IdPersonne;
}

/** What the establishment sells, at the price that held at each moment. */
export class Etal extends Recit {
  /** Stock of each article this morning, less what was sold since. */
  readonly #restes = new Map(this.catalogue.stocks.map(({ article, reste }) => [article._id, reste]));
  #series = 0;
  /**
   * Moments are compared with it as text, which holds as long as they share one ISO format.
   */
  readonly #ceMatin = this.instant(0, 0);

  produit(nom: string): Produit {
    const id = idDe("produit", nom);
    const trouve = this.catalogue.produits.find(({ _id }) => _id === id);
    if (!trouve) throw new Error(`The demonstration sells no "${nom}".`);
    return trouve;
  }

  /** An IMEI of the range kept for tests, or a number of the maker's. */
  numeroSerie({ serie }: Pick<Article, "serie">): string {
    // 7919 shares no factor with 1,000,000, so no number comes back within a million draws: the
    // first is 007919, the second 015838, and the 127th wraps round to 005713.
    const rang = String((++this.#series * 7919) % 1_000_000).padStart(6, "0");
    if (serie !== "imei") return `SN4-${rang}`;
    const chiffres = `00101234${rang}`;
    // The last digit of an IMEI is a check digit, so the ten candidates are tried until one
    // passes.
    const cle = Array.from({ length: 10 }, (_, i) => `${chiffres}${i}`).find(imeiValide);
    return cle ?? chiffres;
  }

  station({ categorieId }: Produit): string {
    return this.catalogue.categories.find(({ _id }) => _id === categorieId)?.station ?? "bar";
  }

  /** A product as the sale writes it, at the price that held then. */
  article(produit: Produit | string, le: string, detail: Detail = {}): ArticleCommande {
    const p = typeof produit === "string" ? this.produit(produit) : produit;
    const { qte = 1, tarif, poids, unite, choix, intervenantId, autoriseParId } = detail;
    const { _id: produitId, nom, composition, garantieMois, formule } = p;
    const communs = { produitId, nom, qte, station: this.station(p), composition };
    const personnes = { ...(intervenantId && { intervenantId }), ...(autoriseParId && { autoriseParId }) };
    // A weight of 0 counts as none. This way returns early, without promotion, options, serial
    // number or warranty.
    if (poids)
      return {
        ...communs,
        ...personnes,
        nom: `${nom} · ${formaterQuantiteMesure(poids, uniteMesure(p))}`,
        prix: montantPese(p.prix, poids),
        poids,
        mesure: tarifMesure(p, p.prix),
      };
    // Without `unite`, or with a name the product doesn't have, no lot is found and the ordinary
    // price applies. For a lot, `qte` counts lots, so the composition is multiplied by the lot's
    // size.
    const lot = p.unitesVente?.find((une) => une.nom === unite);
    if (lot)
      return {
        ...communs,
        ...personnes,
        nom: `${nom} · ${lot.nom}`,
        prix: lot.prix,
        composition: compositionMultipliee(composition, lot.quantite),
        unite: { nom: lot.nom, quantite: lot.quantite },
      };
    const { promotions, categories, parametres } = this.catalogue;
    const prix = meilleurPrix(p, qte, {
      niveauClient: tarif,
      instant: le,
      fuseau: parametres.parametres?.fuseau ?? "Africa/Douala",
      promotions,
      categories,
    });
    const { options, supplement, servis } = optionsChoisies(p, choix ?? this.#choixHabituels(p));
    // Only the first article of the composition decides whether the line carries a serial number;
    // a product without composition finds none.
    const suivi = this.catalogue.stocks.find(
      ({ article }) => article._id === composition?.[0]?.articleId,
    )?.article;
    const series = suivi?.serie && [{ articleId: suivi._id, numero: this.numeroSerie(suivi) }];
    // The order of the spreads matters: `prix` comes first so that the price with supplement
    // replaces its own. A product of 1,000 on promotion at 800, with a supplement of 200, is
    // written at 1,000 with a normal price of 1,200.
    return {
      ...communs,
      ...personnes,
      ...prix,
      prix: prix.prix + supplement,
      ...(prix.promotion && { promotion: { ...prix.promotion, prixNormal: p.prix + supplement } }),
      ...(options.length && { options }),
      ...(formule && { formule }),
      ...(series && { series }),
      ...(garantieMois && { garantie: garantieMois }),
      servis: servis.map(({ produitId = "" }) => {
        const servi = this.catalogue.produits.find(({ _id }) => _id === produitId) as Produit;
        const { _id, nom, composition } = servi;
        return { produitId: _id, nom, station: this.station(servi), composition };
      }),
    };
  }

  /** One choice of each group that asks for one. */
  #choixHabituels({ options = [] }: Produit): ChoixFaits {
    // Groups with a minimum of 0 are left without a choice.
    const demandes = options.filter(({ min }) => min > 0);
    return Object.fromEntries(demandes.map(({ id, choix }) => [id, [tirerParmi(this.tirer, choix).id]]));
  }

  /** The past was supplied with what it sold; today, the shelves hold what they hold. */
  enRayon(
    le: string,
    { composition = [], poids, qte }: Pick<ArticleCommande, "composition" | "poids" | "qte">,
  ): boolean {
    // A product without composition is available at any time, since there is nothing to run short
    // of. An article without a known stock counts as 0.
    return (
      le < this.#ceMatin ||
      composition.every(({ articleId, quantite }) => {
        // The weight takes the place of the quantity: 2 per kilogram and 1.5 kg need 3.
        return (this.#restes.get(articleId) ?? 0) >= quantite * (poids ?? qte);
      })
    );
  }

  sortir(le: string, lignes: readonly Ligne[]): void {
    // The counts start from this morning's stock, so earlier sales must not be taken off them.
    if (le < this.#ceMatin) return;
    // Lines without `conso` take nothing. There is no floor here: a count can go below zero, and
    // `enRayon` then refuses whatever needs that article.
    for (const { articleId, quantite } of lignes.flatMap(({ conso = [] }) => conso))
      this.#restes.set(articleId, (this.#restes.get(articleId) ?? 0) - quantite);
  }
}
