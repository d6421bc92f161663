/*
 * Builds the text of a purchase order that its supplier is to read: a heading, one bullet per
 * ordered line, the note and a closing request.
 */
import type { Article } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import type { BonCommande } from "@/core/data/documents/stock";
import { traduire } from "@/core/i18n/traduire";
import { formaterJour } from "@/core/settings/fuseaux";
import { texteQuantiteLot } from "../stock/unites";

export const jourLivraison = (jour: Jour): string =>
  formaterJour(jour, { weekday: "long", day: "numeric", month: "long" });

interface Emetteur {
  nom: string;
  ville?: string;
}

/** What the supplier reads in WhatsApp, where stars make bold. */
export function messageBonCommande(
  { numero, livraison, lignes, note }: BonCommande,
  articles: ReadonlyMap<string, Article>,
  { nom, ville }: Emetteur,
): string {
  // An article that the map doesn't hold keeps its bullet, under a general word instead of its
  // name.
  const commandees = lignes.map(({ articleId, quantite }) => {
    const article = articles.get(articleId);
    return `• ${texteQuantiteLot(quantite, article)} — ${article?.nom ?? traduire("Article")}`;
  });
  const entete = [
    `*${traduire("Bon de commande {numero}", { numero })}*`,
    [nom, ville].filter(Boolean).join(" — "),
    livraison && traduire("Livraison souhaitée : {date}", { date: jourLivraison(livraison) }),
  ];
  const paragraphes = [entete, commandees, [note], [traduire("Merci de confirmer la commande.")]];
  // Empty texts go first, then empty paragraphs: without a date or a note, no stray blank line is
  // left.
  return paragraphes
    .map((textes) => textes.filter(Boolean).join("\n"))
    .filter(Boolean)
    .join("\n\n");
}
