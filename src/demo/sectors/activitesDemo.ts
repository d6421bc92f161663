/** What several trades have in common: the customers of the counter, small expenses, broken goods, the bank. */

import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Produit, Ressource } from "@/core/data/documents/catalogue";
import type { MotifPerte, Mouvement } from "@/core/data/documents/stock";
import type { ArticleCommande, Client, CommandeClient, LigneDevis } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { appareilsDevis, articlesDevis } from "@/domain/documents/venteDevis";
import { numeroCommandeClient, numeroMiseDeCote } from "@/domain/orders/commandesClients";
import { entreeCommandeClient } from "@/writers/orders/commandes";
import { entreeMouvementStock } from "@/writers/stock/mouvements";
import { entreeMouvementTresorerie } from "@/writers/till/tresorerie";
import type { Chronique } from "../chronique";
import { tirerEntier, tirerParmi, tirerPondere } from "../generateurAleatoire";
import { idDe, type Metier } from "../metier";
import { PREMIER_JOUR } from "../recit";
import { clientConnu } from "./passantsDemo";

/** The instants of a day's sales, spread over the opening hours. */
function momentsVentes(chronique: Chronique, jour: number, nombre: number): string[] {
  const [ouverture, fermeture] = chronique.catalogue.metier.activite.horaires;
  // Splits the opening time into equal slots, keeping 40 minutes free in all. A garage open from
  // 420 to 1,050 with 12 sales gets slots of 590 / 12, about 49 minutes. With no sales the
  // division gives Infinity, which is never used because the array is empty.
  const pas = (fermeture - ouverture - 40) / nombre;
  // Each sale falls in the first nine tenths of its own slot, so the instants come out in
  // ascending order with a gap between them.
  return Array.from({ length: nombre }, (_, i) =>
    chronique.instant(jour, ouverture + 12 + (i + chronique.tirer() * 0.9) * pas),
  );
}

/** The week turns with the installation, not with the calendar, so that the story is the same whatever the day. */
export const nombreVentes = ({ catalogue }: Chronique, jour: number): number =>
  catalogue.metier.activite.ventes[jour % 7] ?? 0;

/** Fourteen days of customers, and the morning of the installation. */
export function ventesComptoir(chronique: Chronique): void {
  // Goes from the oldest day to day 0. The times are drawn here, but each sale is a callback, so
  // stock and tabs are read when it runs and not while the loop is planning.
  for (let jour = PREMIER_JOUR; jour >= 0; jour--)
    for (const le of momentsVentes(chronique, jour, nombreVentes(chronique, jour)))
      chronique.prevoir(le, () => servirClient(chronique, le));
}

function servirClient(chronique: Chronique, le: string) {
  const { tirer } = chronique;
  // About three sales in ten go to a known customer. The customer is chosen before the basket
  // because their tarif affects the quantities.
  const client = tirer() < 0.3 ? chronique.client(clientConnu(chronique)) : undefined;
  const articles = remplirPanier(chronique, le, client);
  const montant = sommeDe(articles, montantLigne);
  const compte = client && chronique.compte(client._id);
  // The new bill counts towards the ceiling: with 42,000 owed and a ceiling of 50,000, a basket of
  // 9,000 is refused. The draw comes last and happens only if the tab has room, so changing a
  // ceiling also shifts the later random draws. At most 18% of sales, 0.3 × 0.6, go on a tab.
  const surArdoise = client && compte && compte.du + montant <= client.plafond && tirer() < 0.6;
  const reglement = surArdoise
    ? ({ mode: "ardoise", clientId: client._id } as const)
    : chronique.modeHabituel();
  // A known customer is recorded as fidele even when paying at once; for a passer-by the field is
  // undefined.
  chronique.vendre(le, articles, { ...reglement, fidele: client?._id });
}

const estPersonne = ({ genre }: Ressource) => genre === "personne";

export function remplirPanier(chronique: Chronique, le: string, client?: Client): ArticleCommande[] {
  const { tirer, catalogue } = chronique;
  const { habitudes, produits, metier } = catalogue;
  // The smallest purchase, used when the wanted quantity isn't in stock: one piece, or 0.25 of a
  // product sold by weight.
  const unSeul = (produit: Produit) =>
    chronique.article(produit, le, produit.parPoids ? { poids: 0.25 } : {});
  // The weight of a product in the draw. It drops to 0 when not even one unit can be supplied, or
  // when no selling habit is known, so that the draw favours what can really be sold.
  const vente = (produit: Produit) =>
    chronique.enRayon(le, { composition: produit.composition, qte: 1 })
      ? (habitudes.get(produit._id)?.vente ?? 0)
      : 0;
  // A set, so a product drawn twice gives one line; three draws may leave a basket of two.
  const choisis = new Set<Produit>();
  for (let n = tirerEntier(tirer, 1, metier.activite.panier); n > 0; n--)
    choisis.add(tirerPondere(tirer, produits, vente));
  return [...choisis].map((produit) => {
    const voulu = prendre(chronique, produit, le, client?.tarif);
    return chronique.enRayon(le, voulu) ? voulu : unSeul(produit);
  });
}

/**
 * Chooses how much of a product is bought. Products sold by weight leave early with a poids; the
 * others get a quantity, and perhaps a sales unit and a member of staff.
 */
function prendre(
  chronique: Chronique,
  produit: Produit,
  le: string,
  tarif: Client["tarif"],
): ArticleCommande {
  const { tirer, catalogue } = chronique;
  const parVente = catalogue.habitudes.get(produit._id)?.parVente ?? 1;
  if (produit.parPoids) {
    // A product with a mesure is sold in whole units, one without in quarters. For a parVente of 3
    // in litres the draw goes up to 12 litres; for a parVente of 1 without mesure it goes up to 4
    // quarters, so 1.
    const poids = arrondiQuantite(tirerEntier(tirer, 1, parVente * 4) / (produit.mesure ? 1 : 4));
    return chronique.article(produit, le, { poids });
  }
  // A customer with a tarif takes the first sales unit whenever the product has one; others do so
  // about 15% of the time. No number is drawn when there is a tarif.
  const unite = tarif || tirer() < 0.15 ? produit.unitesVente?.[0]?.nom : undefined;
  // One sales unit is enough, since it already stands for a larger quantity. Without one, a tarif
  // triples the draw: 5 pieces become 15.
  const qte = unite ? 1 : tirerEntier(tirer, 1, parVente) * (tarif ? 3 : 1);
  // Only products with a duree are given to someone, and an empty list leaves the line without a
  // name instead of drawing from nothing.
  const intervenants = produit.duree ? catalogue.ressources.filter(estPersonne) : [];
  const intervenantId = intervenants.length ? tirerParmi(tirer, intervenants)._id : undefined;
  return chronique.article(produit, le, { qte, tarif, unite, intervenantId });
}

/** Tabs settled at the end of the week, in whole notes. */
export function reglementsArdoises(chronique: Chronique): void {
  // Settles twice, a week ago and two days ago; customers follow one another at 13-minute
  // intervals.
  for (const jour of [7, 2])
    for (const [i, { cle }] of chronique.catalogue.metier.clients.entries())
      chronique.prevoir(chronique.instant(jour, 700 + i * 13), (le) => {
        const { _id, assureur } = chronique.client(cle);
        // The position in the list decides: odd ones pay the whole tab, even ones half, rounded
        // down to 500. A debt of 27,300 gives 27,000 or 13,500, so a payment never exceeds what is
        // owed. Reordering the customers changes who pays what.
        const montant = Math.floor((chronique.compte(_id).du * (i % 2 ? 1 : 0.5)) / 500) * 500;
        // A tab too small to give 500 is left alone, as are customers with an assureur.
        if (montant > 0 && !assureur) chronique.regler(le, _id, montant, i % 2 ? "momo" : "especes");
      });
}

/** Cash taken out of the drawer for the house, and a bag of change brought back. */
export function depensesCaisse(
  chronique: Chronique,
  depenses: readonly (readonly [jour: number, montant: number, motif: string])[],
): void {
  for (const [jour, montant, motif] of depenses)
    chronique.prevoir(chronique.instant(jour, 790), (le) =>
      chronique.mouvementCaisse(le, { sens: "sortie", nature: "depense", montant, motif }, true),
    );
  chronique.prevoir(chronique.instant(9, 785), (le) =>
    chronique.mouvementCaisse(le, {
      sens: "entree",
      nature: "appoint",
      montant: 20_000,
      motif: "Monnaie rapportée de la banque",
    }),
  );
  // What the drawer holds beyond its float goes to the safe, in whole notes.
  for (const jour of [10, 3])
    chronique.prevoir(chronique.instant(jour, 960), (le) => {
      // Read inside the callback so that the sales played before this moment count. With 97,500 in
      // the drawer and a float of 60,000, the surplus is 37,500 and 30,000 goes to the safe. Below
      // the float the amount is negative, and the test under it stops the movement.
      const surplus = chronique.especesTiroir() - chronique.catalogue.metier.activite.fond;
      const montant = Math.floor(surplus / 10_000) * 10_000;
      const motif = "Remise au coffre";
      if (montant > 0)
        chronique.mouvementCaisse(le, { sens: "sortie", nature: "depot", montant, motif }, true);
    });
}

/**
 * Names are turned into article ids, so they must match the catalogue exactly. The quantity is
 * given as a positive number; nature says that it is a loss.
 */
export function pertesStock(
  chronique: Chronique,
  pertes: readonly (readonly [jour: number, article: string, quantite: number, motif: MotifPerte])[],
): void {
  for (const [jour, nom, quantite, motif] of pertes)
    chronique.prevoir(chronique.instant(jour, 830), (le) => {
      const lignes = [{ articleId: idDe("article", nom), quantite }];
      const parId = chronique.gerant;
      const perte = { nature: "perte", lignes, motif } as const;
      chronique.noter<Mouvement>("mouvement", chronique.cle(), le, { ...perte, parId });
      chronique.journal(le, entreeMouvementStock(perte, [nom], parId));
    });
}

/** Money that moves outside the tills. */
export function tresorerieDemo(chronique: Chronique): void {
  const mouvements: [number, Partial<MouvementTresorerie> & { montant: number; motif: string }][] = [
    [
      10,
      { nature: "virement", de: "especes", vers: "banque", montant: 40_000, motif: "Versement du coffre" },
    ],
    [8, { nature: "depense", de: "banque", montant: 42_500, motif: "Facture d’électricité" }],
    [5, { nature: "frais", de: "banque", montant: 3_500, motif: "Frais de tenue de compte" }],
  ];
  // Written at once and not planned with prevoir, since the amounts are fixed and depend on no
  // balance.
  for (const [jour, mouvement] of mouvements) {
    const le = chronique.instant(jour, 655);
    const parId = chronique.gerant;
    chronique.noter<MouvementTresorerie>("mouvement_tresorerie", chronique.cle(), le, {
      jour: chronique.jour(jour),
      le,
      ...mouvement,
      parId,
    });
    chronique.journal(le, entreeMouvementTresorerie(mouvement, parId));
  }
}

export interface SecteurDemo {
  metier: Metier;
  /** What happens beside the sales of the till. */
  raconter?: (chronique: Chronique) => void;
}

/**
 * client is a key of the sector's customers, and the keys of articles are product names.
 */
interface MiseDeCote {
  client: string;
  /** Minutes or days before the installation. */
  minutes?: number;
  jour?: number;
  articles: Readonly<Record<string, number>>;
  mode?: CommandeClient["mode"];
  adresse?: string;
  note?: string;
  /** A layaway: days left to pay it, and what was paid at once. */
  echeance?: number;
  acompte?: number;
}

/** A cart set aside for a customer, to be collected, delivered or paid by instalments. */
export function mettreDeCote(chronique: Chronique, mise: MiseDeCote): void {
  const { client, minutes = 0, jour, articles, mode = "retrait", adresse, note, echeance, acompte } = mise;
  // A jour wins over minutes. Day 0 counts as not given, so a cart of today must use minutes.
  const quand = jour ? chronique.instant(jour, 900) : chronique.ilYA(minutes);
  chronique.prevoir(quand, (le) => {
    // The key is built from the customer alone, so two carts for the same customer would share it.
    const cle = `cote-${client}`;
    const contenu = Object.entries(articles).map(([nom, qte]) => chronique.article(nom, le, { qte }));
    const commande = chronique.commander(le, { cle, articles: contenu });
    const fiches = chronique.listes().commandesClients;
    // The presence of echeance, not its value, makes a layaway: 0 still counts as one, due on the
    // day of the installation. The number is worked out before the new record is added to the
    // list.
    const numero =
      echeance === undefined
        ? numeroCommandeClient(fiches, chronique.instant(0, 300))
        : numeroMiseDeCote(fiches);
    const { nom, telephone } = chronique.client(client);
    // The record takes the id of its order, which ties the two together. It is dated after the
    // order and before the advance payment, so the story stays in sequence.
    const fiche = chronique.noter<CommandeClient>(
      "commande_client",
      commande.commande._id,
      chronique.apres(le, 30),
      {
        commandeId: commande.commande._id,
        numero,
        mode,
        client: { nom, telephone, ...(adresse && { adresse }) },
        echeance: echeance === undefined ? undefined : chronique.jour(-echeance),
        note,
        parId: chronique.caissier,
      },
    );
    chronique.journal(le, entreeCommandeClient({ ...fiche, parId: chronique.caissier }));
    if (acompte)
      chronique.encaisser(commande, chronique.apres(le, 60), { mode: "especes", montant: acompte });
  });
}

/** Lines of a quote, a job or an event, from the products' names. */
export const lignesNommees = (
  chronique: Chronique,
  quantites: Readonly<Record<string, number>>,
): LigneDevis[] =>
  Object.entries(quantites).map(([nom, qte]) => {
    const { _id: produitId, prix } = chronique.produit(nom);
    return { produitId, nom, prix, qte };
  });

/** The articles that a quote becomes once it is sold, devices with their numbers. */
export function articlesDuDevis(chronique: Chronique, lignes: readonly LigneDevis[]): ArticleCommande[] {
  const { produits, categories, stocks } = chronique.catalogue;
  const articles = stocks.map(({ article }) => article);
  const catalogue = { ...COLLECTIONS_VIDES, produits, categories, articles };
  const appareils = appareilsDevis(lignes, catalogue);
  // One serial number per device, in the order of appareils, which articlesDevis receives as a
  // plain list without ids.
  const numeros = appareils.map(({ article }) => chronique.numeroSerie(article));
  return articlesDevis(lignes, catalogue, { numeros });
}
