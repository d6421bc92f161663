/*
 * Turns a supplier order into the content of an A4 page, with or without prices. One flag, worked
 * out first from the reader's rights and the known costs, decides the number of columns, the cells
 * of each row and the total, so these three must keep following it. Articles are looked up by id
 * just for their name, unit and packaging; quantities and costs come from the order itself.
 */
import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import type { BonCommande } from "@/core/data/documents/stock";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontantDevise } from "@/core/settings/montants";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { jourLivraison } from "@/domain/purchasing/messageBon";
import { lotsEntiers, texteQuantiteLot } from "@/domain/stock/unites";
import {
  blocEmetteur,
  blocFournisseur,
  colonnesDocument,
  type DocumentA4,
  habillageDocument,
  infoDate,
} from "./documentA4";

interface PapierBonCommande {
  emetteur: Reglages;
  bon: BonCommande;
  articles: ReadonlyMap<string, Article>;
  /** The supplier's record, for those that have one. */
  fournisseur: Fournisseur | undefined;
  /** The one that the order goes to. */
  telephone: string | undefined;
  /** For those who may see what articles cost. */
  avecPrix: boolean;
}

/** The A4 order that a supplier receives. */
export function modeleBonCommande(commande: PapierBonCommande): DocumentA4 {
  const { emetteur, bon, articles, fournisseur, telephone, avecPrix } = commande;
  const { numero, creeLe, livraison, lignes, note } = bon;
  const montant = (somme: number) => formaterMontantDevise(somme, emetteur.monnaie);
  // One known cost is enough to open the price columns, and a cost of 0 counts as known. With
  // none, the paper keeps its first two columns.
  const prix = avecPrix && lignes.some(({ cout }) => cout !== undefined);
  // Each row is rounded before adding, so 2.5 at 333 adds 833. Rows without a cost add 0, and a
  // total of 0 isn't printed.
  const prevu = prix ? sommeDe(lignes, ({ quantite, cout = 0 }) => Math.round(quantite * cout)) : 0;
  const infos = [infoDate(creeLe, emetteur)];
  if (livraison) infos.push(traduire("Livraison souhaitée : {date}", { date: jourLivraison(livraison) }));
  return {
    nomFichier: traduire("Bon de commande {numero}", { numero }),
    emetteur: blocEmetteur(emetteur),
    ...habillageDocument(emetteur, 0),
    titre: traduire("BON DE COMMANDE"),
    numero,
    infos,
    client: blocFournisseur({ ...fournisseur, nom: bon.fournisseur, telephone }, emetteur),
    colonnes: colonnesDocument().slice(0, prix ? 4 : 2),
    lignes: lignes.map(({ articleId, quantite, cout }) => {
      const article = articles.get(articleId);
      const cellules = [article?.nom ?? traduire("Article"), texteQuantiteLot(quantite, article)];
      // Two dashes keep the row at four cells, in line with the columns.
      if (prix && cout === undefined) cellules.push("—", "—");
      if (prix && cout !== undefined) {
        // The price is per pack just when the quantity fills whole packs; otherwise lot is
        // undefined and the factor below is 1, which leaves the price per unit.
        const lot = lotsEntiers(quantite, article) ? article?.conditionnement : undefined;
        const unitaire = montant(cout * (lot?.quantite ?? 1));
        cellules.push(lot ? `${unitaire} / ${lot.nom}` : unitaire, montant(quantite * cout));
      }
      return { cellules };
    }),
    ...(prevu > 0 && { totaux: [{ libelle: traduire("Total prévu"), valeur: montant(prevu), net: true }] }),
    mentions: [note, traduire("Merci de confirmer la commande, les quantités et la date de livraison.")]
      .filter(Boolean)
      .join("\n"),
    signatures: [
      traduire("Pour {etablissement}", { etablissement: emetteur.nom }),
      traduire("Le fournisseur (bon pour accord)"),
    ],
  };
}
