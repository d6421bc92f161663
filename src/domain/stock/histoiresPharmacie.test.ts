/*
 * Plays random pharmacy stories and checks the stock calculations against a simulated shelf. One
 * seed drives the clock and the draws; the acts move boxes in `rayon` and append the matching
 * documents to `ecrits`. A sale reads only the documents its own till has received, while the
 * other acts read everything and are followed by an exchange between the tills. The shelf is then
 * rebuilt from the documents that a retention window keeps, and has to show the same sellable
 * count and the same labelled boxes as `rayon`.
 */
import { expect, it } from "vitest";
import { COLLECTION_PAR_TYPE, COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { PartLot } from "@/core/data/documents/commun";
import type { TypeOperation } from "@/core/data/documents/definitions";
import { tirageEssai } from "@/core/data/listesEssai";
import { decalerJour, JOUR_MS, jourIso } from "@/core/settings/jours";
import { dansFenetre } from "@/replication/dansFenetre";
import { fenetreConservation } from "@/replication/fenetreConservation";
import { estRappele, etiquetteLot, ordreLots, quantitesBloquees, seVend } from "./lots";
import { lotsComptes, lotsEnStock, servirLots } from "./lotsEnStock";
import { stockCourant } from "./niveaux";
import { lotsRendus } from "./retoursStock";

const articleId = "article:doliprane";
const article = {
  _id: articleId,
  creeLe: "2027-01-01T08:00:00.000Z",
  actif: true,
  perissable: true,
  cout: 1,
};

interface Document {
  _id: string;
  type: TypeOperation;
  creeLe: string;
}
/** One box on the shelf, whatever the documents say. */
type Boite = Omit<PartLot, "qte">;
interface Sortie {
  vente: Document & { lots: PartLot[] };
  /**
   * The boxes still with the buyer: `rapporter` removes from this list what it puts back on the
   * shelf, so no box returns twice.
   */
  boites: Boite[];
  /**
   * Drawn at the sale: such boxes come back all at once through a cancellation, the others through
   * one or more returns.
   */
  misDeCote: boolean;
}

/**
 * Counts by label. A box has no `qte` and counts for one, so three boxes of a lot and one part
 * with `qte` 3 give the same record and can be compared.
 */
const compter = (lots: readonly (Boite & { qte?: number })[]) => {
  const comptes: Record<string, number> = {};
  for (const { qte = 1, ...boite } of lots)
    comptes[etiquetteLot(boite)] = (comptes[etiquetteLot(boite)] ?? 0) + qte;
  return comptes;
};

/**
 * Some weeks of a pharmacy whose two tills often sell out of touch: what is on its shelf is what devices that keep some days
 * of history make of its documents.
 */
function vivre(graine: number) {
  const tirer = tirageEssai(graine);
  let instant = Date.parse(article.creeLe);
  const ecrits: Document[] = [];
  const postes = [new Set<Document>(), new Set<Document>()] as const;
  const sorties: Sortie[] = [];
  let rayon: Boite[] = [];

  // The collections as seen by whoever holds the documents that `garder` accepts. Each list is
  // copied to add a document: the spread is shallow, so a push would alter the shared arrays of
  // `COLLECTIONS_VIDES` and leak into the next reading.
  const lire = (garder: (document: Document) => boolean): Collections => {
    const listes: Record<string, unknown> = { ...COLLECTIONS_VIDES, articles: [article] };
    for (const document of ecrits.filter(garder)) {
      const nom = COLLECTION_PAR_TYPE[document.type];
      listes[nom] = [...(listes[nom] as Document[]), document];
    }
    return listes as unknown as Collections;
  };
  const aujourdhui = () => jourIso(instant);
  const estVendable = (boite: Boite) => seVend(boite, aujourdhui(), lire(() => true).rappelsLots);
  // Total stock less what sits in expired or recalled lots. Unlabelled boxes count here, although
  // `lotsEnStock` leaves them out.
  const vendable = (donnees: Collections) => {
    const bloquees = quantitesBloquees(lotsEnStock(donnees), aujourdhui(), donnees.rappelsLots);
    return (stockCourant(donnees).get(articleId)?.quantite ?? 0) - (bloquees.get(articleId) ?? 0);
  };
  // Documents are only appended, so the length of `ecrits` gives a unique id. Without `poste`,
  // neither till knows the document until the next `synchroniser`.
  const ecrire = <D extends object>(type: TypeOperation, champs: D, poste?: Set<Document>) => {
    const creeLe = new Date(instant).toISOString();
    const document = { _id: `${type}:${ecrits.length}`, type, creeLe, ...champs };
    ecrits.push(document);
    poste?.add(document);
    return document;
  };
  /** People take what expires first; `ecartees`: what can't be sold before that, or after. */
  const prendre = (nombre: number, ecartees?: "avant" | "apres"): Boite[] => {
    const triees = [...rayon].sort(ordreLots);
    const vendables = triees.filter(estVendable);
    const autres = triees.filter((boite) => !vendables.includes(boite));
    const ordre = { avant: [...autres, ...vendables], apres: [...vendables, ...autres] };
    const prises = (ecartees ? ordre[ecartees] : vendables).slice(0, nombre);
    // Boxes are compared by identity, so taking one leaves its twins of the same lot on the shelf.
    rayon = rayon.filter((boite) => !prises.includes(boite));
    return prises;
  };

  const vendre = (poste: Set<Document>) => {
    const donnees = lire((document) => poste.has(document));
    // The till limits the sale to what it believes is sellable. The other till may have emptied
    // the shelf meanwhile, so `prendre` can give fewer boxes, and the sale records the number
    // really taken.
    const boites = prendre(Math.min(1 + tirer(4), vendable(donnees)));
    if (!boites.length) return;
    const conso = [{ articleId, quantite: boites.length }];
    // The lots come from what this till knows, not from the boxes in hand, so the two can differ
    // when the other till has sold from the same lot.
    const lots = servirLots(donnees, aujourdhui())(conso);
    const vente = ecrire("ligne", { qte: boites.length, conso, lots }, poste);
    // Of the last box of a lot, sold by both tills, no device can tell what comes back.
    const bienNotee = JSON.stringify(compter(lots)) === JSON.stringify(compter(boites));
    if (bienNotee) sorties.push({ vente, boites, misDeCote: !tirer(4) });
  };
  const recevoir = (sansEtiquette = false) => {
    const quantite = 1 + tirer(10);
    const boite: Boite = {
      articleId,
      ...(!sansEtiquette && tirer(4) && { lot: `L${tirer(9)}` }),
      ...(!sansEtiquette && tirer(5) && { peremption: decalerJour(aujourdhui(), 3 + tirer(20)) }),
    };
    // One separate object for each box: sharing a single object would make the identity tests in
    // `prendre` and `retirerLot` remove the whole delivery at once.
    rayon.push(...Array.from({ length: quantite }, () => ({ ...boite })));
    // A delivery is written in one of two shapes, with the label on the line itself or in a list
    // of lots with quantities. Both must lead to the same stock.
    const [nature, lots] = tirer(2)
      ? (["reception", boite] as const)
      : (["arrivee", { lots: [{ ...boite, qte: quantite }] }] as const);
    ecrire("mouvement", { nature, lignes: [{ ...lots, articleId, quantite }] });
  };
  const perdre = (boites: readonly Boite[], lots: PartLot[]) =>
    boites.length &&
    ecrire("mouvement", { nature: "perte", lignes: [{ articleId, quantite: boites.length, lots }] });
  const ecarter = (donnees: Collections) => {
    const ecartees = tirer(2) ? "apres" : "avant";
    const bloquees = rayon.filter((boite) => !estVendable(boite)).length;
    // With "avant", all the blocked boxes leave first: 3 blocked and a draw of 2 take 5 boxes, the
    // last 2 of them sellable. With "apres", blocked boxes go only once the sellable ones run out.
    const boites = prendre(tirer(3) + (ecartees === "avant" ? bloquees : 0), ecartees);
    perdre(boites, servirLots(donnees, aujourdhui())([{ articleId, quantite: boites.length }], ecartees));
  };
  const retirerLot = (donnees: Collections) => {
    const [lot] = lotsEnStock(donnees);
    const siennes = lot ? rayon.filter((boite) => etiquetteLot(boite) === etiquetteLot(lot)) : [];
    rayon = rayon.filter((boite) => !siennes.includes(boite));
    if (lot) perdre(siennes, [{ ...lot, qte: siennes.length }]);
  };
  const rapporter = (donnees: Collections) => {
    const { vente, boites, misDeCote } = sorties[tirer(sorties.length)] ?? {};
    if (!vente || !boites?.length) return;
    // A sale put aside comes back whole; otherwise at least one box returns and the rest may
    // follow later.
    const quantite = misDeCote ? boites.length : 1 + tirer(boites.length);
    const conso = [{ articleId, quantite }];
    const { rappelsLots: rappels, retours } = donnees;
    const rang = (boite: Boite) => Number(!estRappele(boite, rappels));
    // In a partial return the recalled boxes come first, then the first to expire. The boxes put
    // back here have to match the lots written on the return, or the next check fails.
    boites.sort((a, b) => rang(a) - rang(b) || ordreLots(a, b));
    rayon.push(...boites.splice(0, quantite));
    if (misDeCote) ecrire("annulation", { ligneId: vente._id, conso, lots: vente.lots });
    else {
      // Earlier returns of the same sale are passed along, so that a second return doesn't claim
      // lots already given back.
      const avant = retours.filter(({ lignes }) => lignes[0]?.ligneId === vente._id);
      const lots = lotsRendus(conso, [vente as never], { avant, rappels });
      ecrire("retour", { lignes: [{ ligneId: vente._id, qte: quantite }], conso, lots });
    }
  };
  const rappeler = () => {
    const { lot } = rayon[tirer(rayon.length)] ?? {};
    // The recall is written with another case and a leading space, " l3" for "L3", and must still
    // block the lot.
    if (lot && !tirer(3)) ecrire("rappel_lot", { articleId, lot: ` ${lot.toLowerCase()}` });
  };
  const inventorier = (donnees: Collections) => {
    // Some have vanished.
    prendre(tirer(3));
    // `donnees` was read before the boxes vanished, so `theorique` is the level expected by the
    // documents while `compte` is what is left.
    const etat = stockCourant(donnees).get(articleId)!;
    const lots = lotsComptes(etat, rayon.length, donnees, aujourdhui());
    ecrire("inventaire", { lignes: [{ articleId, compte: rayon.length, theorique: etat.quantite, lots }] });
  };

  const synchroniser = () => {
    for (const poste of postes) for (const document of ecrits) poste.add(document);
  };
  /** What devices that keep so many days see of the shelf. */
  const verifier = (...durees: readonly number[]) => {
    // Boxes with neither lot nor date are dropped, as `lotsEnStock` drops them; they are still
    // checked through the sellable count.
    const etiquetees = rayon.filter(({ lot, peremption }) => lot || peremption);
    const vrai = { vendable: rayon.filter(estVendable).length, lots: compter(etiquetees) };
    const { articles, inventaires } = lire(() => true);
    for (const jours of durees) {
      const fenetre = fenetreConservation({ maintenant: instant, jours, articles, inventaires });
      const donnees = lire((document) => dansFenetre(document, fenetre!));
      const vu = { vendable: vendable(donnees), lots: compter(lotsEnStock(donnees)) };
      expect(vu, `story ${graine}, ${jours} days, after ${ecrits.length} documents`).toEqual(vrai);
    }
  };
  // `recevoir` is wrapped because each act is called with the collections: passed directly, it
  // would take them for a true `sansEtiquette` and never label a delivery. Listed twice, it is
  // drawn twice as often.
  const actes = [() => recevoir(), () => recevoir(), ecarter, retirerLot, rapporter, rappeler, inventorier];
  instant += 1_000;
  recevoir(true);
  synchroniser();
  for (let rang = 0; rang < 80; rang++) {
    // With draws from 0 to 4, a step lasts from half a day down to a sixth, so 80 steps cover
    // about 13 to 40 days.
    instant += JOUR_MS / (2 + tirer(5));
    if (tirer(3)) vendre(postes[tirer(2)] as Set<Document>);
    else {
      actes[tirer(actes.length)]?.(lire(() => true));
      synchroniser();
      verifier(400);
    }
  }
  // The 7-day window is shorter than any story and must drop old documents without changing the
  // result; 400 days keeps the whole story.
  verifier(7, 30, 400);
}

it("finds on the shelf what is there, however long a device remembers", () => {
  for (let graine = 1; graine <= 50; graine++) vivre(graine);
});
