/** What suppliers deliver, bill and take back, and what is on order. */

import type { Fournisseur } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import type {
  BonCommande,
  EnvoiBonCommande,
  FactureFournisseur,
  LigneBonCommande,
  LigneMouvement,
  Mouvement,
  ReglementFournisseur,
} from "@/core/data/documents/stock";
import type { Ligne } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { indexer, sommeDe } from "@/core/data/listes";
import { decalerJour } from "@/core/settings/jours";
import { NOTE_STOCK_INITIAL } from "@/domain/stock/stockInitial";
import { entreeBonCommande } from "@/writers/purchasing/bonsCommande";
import { entreeFacture, entreeReglementFournisseur } from "@/writers/purchasing/comptesFournisseurs";
import { entreeMouvementStock } from "@/writers/stock/mouvements";
import type { Chronique } from "./chronique";

/** Minute of the UTC day at which suppliers deliver. */
export const MINUTE_LIVRAISON = 425;

/** The two days on which each supplier delivers, the first of them; the others follow a day or two before. */
export const JOURS_LIVRAISON = [12, 5] as const;

/**
 * Spreading the undefined that comes back without a supplier adds no field.
 */
const tiers = (fournisseur: Fournisseur | undefined) =>
  fournisseur && { fournisseurId: fournisseur._id, fournisseur: fournisseur.nom };

/** An order sent to its supplier, or still being written. */
function commander(
  chronique: Chronique,
  le: string,
  { _id: fournisseurId, nom: fournisseur, telephone }: Fournisseur,
  lignes: readonly LigneBonCommande[],
  livraison: Jour,
  envoye = true,
): BonCommande {
  const parId = chronique.gerant;
  const cle = chronique.cle();
  // Derived from the key, so the same key gives the same mark. The result lies between 4,096 and
  // 65,535, which is always four hexadecimal digits: demo-1 gives 12,015, written 2EEF.
  const marque = ((Number(cle.slice("demo-".length)) * 7_919) % 61_440) + 4_096;
  const numero = `BC-${le.slice(2, 10).replaceAll("-", "")}-${marque.toString(16).toUpperCase()}`;
  const champs = { fournisseurId, fournisseur, telephone, lignes: [...lignes], livraison, numero };
  // Noted as a draft even when it is sent: the sending is a document of its own, added below under
  // the order's id two minutes later.
  const bon = chronique.noter<BonCommande>("bon", cle, le, { ...champs, brouillon: true, parId });
  chronique.journal(le, entreeBonCommande(bon, parId));
  if (envoye) {
    const envoi = chronique.apres(le, 120);
    chronique.noter<EnvoiBonCommande>("bon_envoi", bon._id, envoi, {
      bonId: bon._id,
      canal: "whatsapp",
      parId,
    });
    chronique.journal(envoi, entree(parId, "stock.commande_envoyee", numero));
  }
  return bon;
}

/** What had been ordered: of the first supplier, one price has risen since, then goods are missing. */
function lignesCommandees(
  chronique: Chronique,
  le: string,
  lignes: readonly LigneMouvement[],
  fournisseur: Fournisseur,
): LigneBonCommande[] {
  const valeur = ({ quantite, cout = 0 }: LigneMouvement) => quantite * cout;
  // The line worth the most is the only one whose order differs from the delivery. The copy keeps
  // `sort` from reordering the caller's lines.
  const principale = [...lignes].sort((a, b) => valeur(b) - valeur(a))[0];
  const { fournisseurs, stocks } = chronique.catalogue;
  // For the first supplier, `hausse` holds on the first day of `JOURS_LIVRAISON` and `manque` on
  // the second. For the others both are undefined, and the order matches the delivery.
  const [hausse, manque] =
    fournisseur === fournisseurs[0] ? JOURS_LIVRAISON.map((jour) => le.startsWith(chronique.jour(jour))) : [];
  return lignes.map((ligne) => {
    const { articleId, quantite, cout = 0 } = ligne;
    if (ligne !== principale) return { articleId, quantite, cout };
    const article = stocks.find((stock) => stock.article._id === articleId)?.article;
    const paquet = article?.conditionnement?.quantite ?? 1;
    // The shortage is a fifth of the delivery, rounded up to whole packs: for 24 delivered in
    // packs of 12, 36 were ordered. The former price is 6% lower, rounded down to a multiple of 5:
    // 600 now was 560 then.
    return {
      articleId,
      quantite: manque ? quantite + Math.ceil(quantite / 5 / paquet) * paquet : quantite,
      cout: hausse ? Math.floor((cout * 0.94) / 5) * 5 : cout,
    };
  });
}

/** Goods come in against their order, are billed, then paid in two halves by whoever gives the time to. */
export function receptionner(
  chronique: Chronique,
  le: string,
  lignes: LigneMouvement[],
  fournisseur: Fournisseur | undefined,
) {
  const parId = chronique.gerant;
  const jour = chronique.jourDe(le);
  // The order goes back by the supplier's delay, less seven hours: with a delay of 2 days it is
  // written 41 hours before the delivery.
  const bon =
    fournisseur &&
    commander(
      chronique,
      chronique.apres(le, (7 - 24 * fournisseur.delai) * 3_600),
      fournisseur,
      lignesCommandees(chronique, le, lignes, fournisseur),
      jour,
    );
  // The delivery, its bill and the final payment share this key under different types. The order
  // has already taken its own.
  const cle = chronique.cle();
  // Last five digits of the delivery's time in minutes; the bill below reuses them after FA.
  const numero = `BL-${String(Date.parse(le) / 60_000).slice(-5)}`;
  const reception = chronique.noter<Mouvement>("mouvement", cle, le, {
    nature: "reception",
    lignes,
    ...tiers(fournisseur),
    reference: fournisseur && numero,
    bonId: bon?._id,
    note: fournisseur ? undefined : NOTE_STOCK_INITIAL,
    parId,
  });
  chronique.journal(le, entreeMouvementStock(reception, [], parId));
  // Goods without a supplier are the initial stock: no order came before them, and no bill or
  // payment follows.
  if (!fournisseur) return;
  // Each line is rounded before the sum, so the bill is a whole amount.
  const montant = sommeDe(lignes, ({ quantite, cout = 0 }) => Math.round(quantite * cout));
  const { nom, delaiPaiement = 0 } = fournisseur;
  const facture = chronique.apres(le, 300);
  const due = chronique.noter<FactureFournisseur>("facture_fournisseur", cle, facture, {
    fournisseurId: fournisseur._id,
    fournisseur: nom,
    date: jour,
    montant,
    numero: numero.replace("BL", "FA"),
    echeance: delaiPaiement ? decalerJour(jour, delaiPaiement) : undefined,
    receptionId: reception._id,
    parId,
  });
  chronique.journal(facture, entreeFacture(due, parId));
  // Half the bill to the nearest 500: 87,300 gives 43,500 now and 43,800 later. Without a payment
  // delay it is 0, which `payer` skips, and the whole sum is paid at once.
  const moitie = delaiPaiement ? Math.round(montant / 1_000) * 500 : 0;
  // The suffix gives this payment a key other than the final one's. The 900 extra seconds matter
  // when there is no delay: the payment then still comes after the bill, which is noted 300
  // seconds after the delivery.
  payer(chronique, fournisseur, moitie, chronique.apres(le, JOURS_ACOMPTE * 86_400 + 900), `${cle}-acompte`);
  payer(chronique, fournisseur, montant - moitie, chronique.apres(le, delaiPaiement * 86_400 + 900), cle);
}

const JOURS_ACOMPTE = 6;

function payer(
  chronique: Chronique,
  { _id: fournisseurId, nom: fournisseur }: Fournisseur,
  montant: number,
  le: string,
  cle: string,
) {
  // A payment that would fall after the chronicle's present isn't noted, which leaves that part of
  // the bill unpaid.
  if (!montant || Date.parse(le) > chronique.maintenant) return;
  const parId = chronique.gerant;
  // Exactly 100,000 still goes through `momo`; the reference prefix below follows the mode.
  const mode = montant > 100_000 ? "banque" : "momo";
  chronique.noter<ReglementFournisseur>("reglement_fournisseur", cle, le, {
    fournisseurId,
    fournisseur,
    montant,
    mode,
    reference: `${mode === "banque" ? "VIR" : "MP"}-${String(Date.parse(le) / 60_000).slice(-5)}`,
    parId,
  });
  chronique.journal(le, entreeReglementFournisseur({ fournisseur, montant }, parId));
}

/** Goods found damaged the day after their delivery go back against a credit. */
export function rendreMarchandise(chronique: Chronique) {
  const { stocks, fournisseurs } = chronique.catalogue;
  // The costliest article of the first supplier with at least 10 left, neither a returnable
  // container nor tracked by series. `filter` makes a new array, so sorting leaves the catalogue's
  // order alone.
  const rendu = stocks
    .filter(({ article, reste }) => !article.consigne && !article.serie && reste >= 10)
    .sort((a, b) => (b.article.cout ?? 0) - (a.article.cout ?? 0))
    .find(({ article }) => article.fournisseurId === fournisseurs[0]?._id);
  if (!rendu) return;
  const { _id: articleId, nom, cout = 0 } = rendu.article;
  const _fournisseur = fournisseurs[0]?.nom;
  const [, derniere] = JOURS_LIVRAISON;
  // Days are counted backwards, so one less than the last delivery's is the day after it. The key
  // is taken inside the callback, when the return is actually noted.
  chronique.prevoir(chronique.instant(derniere - 1, 600), (le) => {
    const parId = chronique.gerant;
    const note = "Abîmé pendant le transport";
    const retour = chronique.noter<Mouvement>("mouvement", chronique.cle(), le, {
      nature: "retourFournisseur",
      lignes: [{ articleId, quantite: 2 }],
      ...tiers(fournisseurs[0]),
      avoir: Math.round(2 * cout),
      note,
      reference: note,
      parId,
    });
    chronique.journal(le, entreeMouvementStock(retour, [nom], parId));
  });
}

/** The supplier takes back the empty bottles that sales have left since the last time. */
export function rendreVides(chronique: Chronique, jour: number, depuis: string) {
  const { stocks, fournisseurs } = chronique.catalogue;
  const le = chronique.instant(jour, MINUTE_LIVRAISON + 20);
  const lignes = stocks.flatMap(({ article: { _id: articleId, consigne } }) => {
    if (!consigne) return [];
    // The full articles that come in this container: selling them is what leaves empties.
    const pleines = new Set(
      stocks.filter((s) => s.article.emballageId === articleId).map((s) => s.article._id),
    );
    // The start is included and the end isn't, so a sale at the very limit counts once if the next
    // call starts where this one ends.
    const vides = chronique.documents.flatMap((document) =>
      document.type === "ligne" && document.creeLe >= depuis && document.creeLe < le
        ? ((document as Ligne).conso ?? []).filter((conso) => pleines.has(conso.articleId))
        : [],
    );
    // Only whole dozens go back: 31 empties give 24, and fewer than 12 give no line.
    const quantite = Math.floor(sommeDe(vides, (conso) => conso.quantite) / 12) * 12;
    return quantite ? [{ articleId, quantite }] : [];
  });
  if (!lignes.length) return;
  const parId = chronique.gerant;
  const rendu = chronique.noter<Mouvement>("mouvement", chronique.cle(), le, {
    nature: "rendu",
    lignes,
    ...tiers(fournisseurs[0]),
    parId,
  });
  const noms = lignes.map(
    ({ articleId }) => stocks.find(({ article }) => article._id === articleId)?.article.nom ?? "",
  );
  chronique.journal(le, entreeMouvementStock(rendu, noms, parId));
}

/** What runs low is on order: one order sent, one still being written. */
export function commanderFournisseur(chronique: Chronique) {
  const { stocks, fournisseurs } = chronique.catalogue;
  // Stock exactly at its threshold already counts as low. Containers are left out, since they come
  // back through sales.
  const bas = stocks.filter(({ article, reste }) => reste <= article.seuil && !article.consigne);
  const parFournisseur = indexer(bas, ({ article }) => article.fournisseurId);
  // At most two suppliers, in the catalogue's order, among those with something running low.
  const commandes = fournisseurs.filter(({ _id }) => parFournisseur.has(_id)).slice(0, 2);
  for (const [i, fournisseur] of commandes.entries()) {
    const lignes = (parFournisseur.get(fournisseur._id) ?? []).map(({ article }) => ({
      articleId: article._id,
      quantite: (article.conditionnement?.quantite ?? 6) * 2,
      cout: article.cout,
    }));
    // Smaller numbers are later days: with a delay of 2, the first order is expected on day -1,
    // two days after it was written on day 1. The second is expected one day later than its own
    // delay, and only the first is sent.
    const livraison = chronique.jour(1 - fournisseur.delai - i);
    commander(chronique, chronique.instant(1, 560 + i * 45), fournisseur, lignes, livraison, i === 0);
  }
}
