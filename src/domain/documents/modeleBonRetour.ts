/*
 * Turns a return to a supplier into the content of an A4 note to sign. The goods, date and reason
 * come from the stock movement inside the return, while the number, supplier name and credit come
 * from the return itself. The article map just adds names and units, so a return can still be
 * printed once an article is gone from it.
 */
import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontantDevise } from "@/core/settings/montants";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import type { RetourFournisseur } from "@/domain/purchasing/retoursFournisseurs";
import { quantiteOuNombre } from "@/domain/stock/unites";
import {
  blocEmetteur,
  blocFournisseur,
  type DocumentA4,
  designation,
  habillageDocument,
  infoDate,
} from "./documentA4";

interface BonRetour {
  emetteur: Reglages;
  retour: RetourFournisseur;
  articles: ReadonlyMap<string, Article>;
  /** The supplier's record, for those that have one. */
  fournisseur: Fournisseur | undefined;
  /** For those who may see what articles cost. */
  avecAvoir: boolean;
}

/** The A4 note that a supplier signs for the goods that they take back. */
export function modeleBonRetour(bon: BonRetour): DocumentA4 {
  const { emetteur, retour, articles, fournisseur, avecAvoir } = bon;
  // The credit is printed when avecAvoir is true and avoir is above 0; otherwise totaux is left
  // out altogether, not shown as 0.
  const { numero, mouvement, avoir } = retour;
  // The note becomes the reason on the paper; without one, its line is filtered out and the
  // acknowledgement stands alone.
  const { creeLe, lignes, note } = mouvement;
  return {
    nomFichier: traduire("Bon de retour {numero}", { numero }),
    emetteur: blocEmetteur(emetteur),
    ...habillageDocument(emetteur, 0),
    titre: traduire("BON DE RETOUR"),
    numero,
    infos: [infoDate(creeLe, emetteur)],
    client: blocFournisseur({ ...fournisseur, nom: retour.fournisseur }, emetteur),
    colonnes: [{ libelle: traduire("Désignation") }, { libelle: traduire("Quantité rendue"), droite: true }],
    lignes: lignes.map(({ articleId, quantite, series }) => {
      // It may be undefined: the name then falls back to a general word, and quantiteOuNombre gets
      // no unit to write.
      const article = articles.get(articleId);
      const nom = designation(article?.nom ?? traduire("Article"), series);
      return { cellules: [nom, quantiteOuNombre(quantite, article)] };
    }),
    ...(avecAvoir &&
      avoir > 0 && {
        totaux: [
          {
            libelle: traduire("Avoir accordé"),
            valeur: formaterMontantDevise(avoir, emetteur.monnaie),
            net: true,
          },
        ],
      }),
    mentions: [
      note && traduire("Motif : {motif}", { motif: note }),
      traduire("Marchandise rendue au fournisseur, qui en accuse réception."),
    ]
      .filter(Boolean)
      .join("\n"),
    signatures: [
      traduire("Pour {etablissement}", { etablissement: emetteur.nom }),
      traduire("Reçu par le fournisseur (nom, date et signature)"),
    ],
  };
}
