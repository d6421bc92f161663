import { chiffresInternationaux, ecrireTelephone, numeroInternational } from "./numerosTelephone";
import { reglagesEtablissement } from "./reglagesEtablissement";

/** The phones of `numerosTelephone`, for an establishment's own country. */
export const normaliserTelephone = (texte: string, pays = reglagesEtablissement().pays): string | null =>
  numeroInternational(texte, pays);

export const telephoneInternational = (telephone: string): string =>
  chiffresInternationaux(telephone, reglagesEtablissement().pays);

/** As a field holds it. */
export const telephoneDeChamp = (telephone: string): string =>
  ecrireTelephone(telephone, reglagesEtablissement().pays);

/** Never broken over two lines. */
export const formaterTelephone = (telephone: string): string =>
  telephoneDeChamp(telephone).replaceAll(" ", "\u00a0");

/** What is stored of a typed phone: digits, and the plus sign in front. */
export const nettoyerTelephone = (texte: string): string => texte.trim().replace(/(?!^\+)\D/g, "");

function adresseWhatsApp(numero: string, texte: string): string {
  // A note cut in the middle of an emoji would make no address at all.
  const entier = texte.replace(/\p{Surrogate}/gu, "");
  return `https://wa.me/${numero}${entier && `?text=${encodeURIComponent(entier)}`}`;
}

/** Link that opens a chat with the text ready to send; undefined without a usable number. */
export function lienWhatsApp(telephone: string | undefined, texte = ""): string | undefined {
  const numero = telephone && normaliserTelephone(telephone);
  return numero ? adresseWhatsApp(numero, texte) : undefined;
}

/** The same; without a usable number the user picks the contact. */
export const lienWhatsAppLibre = (telephone: string | undefined, texte: string): string =>
  lienWhatsApp(telephone, texte) ?? adresseWhatsApp("", texte);
