import { sansAccents } from "@/core/settings/textes";
import type { ClientDeCompte, ComptesClients } from "./comptesClients";

const chiffres = (texte = "") => texte.replace(/\D/g, "");

/** Whether a client answers a search, by card, name, contact, e-mail, tax identifier or part of the phone. */
export function clientCorrespond(
  client: Pick<ClientDeCompte, "nom" | "telephone" | "contact" | "email" | "niu" | "carte">,
  recherche: string,
): boolean {
  const cherche = sansAccents(recherche);
  if (!cherche) return true;
  const { carte, nom, contact, email, niu, telephone } = client;
  if (carte && sansAccents(carte) === cherche) return true;
  if ([nom, contact, email, niu].some((texte) => texte && sansAccents(texte).includes(cherche))) return true;
  const numero = chiffres(recherche);
  return numero.length >= 3 && chiffres(telephone).includes(numero);
}

/** Another active client with the same phone, whatever its country code. */
export function clientMemeTelephone(
  comptes: ComptesClients,
  telephone: string,
  saufId?: string,
): ClientDeCompte | undefined {
  const numero = chiffres(telephone);
  if (numero.length < 6) return;
  for (const { client } of comptes.values())
    if (client.actif && client._id !== saufId && client.telephone)
      if (chiffres(client.telephone).slice(-9) === numero.slice(-9)) return client;
}

/** A trimmed address in lower case; an empty one is right. */
export const emailValide = (email: string): boolean => !email || /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(email);

/** A tax identifier in capitals; an empty one is right. */
export const niuValide = (niu: string): boolean => !niu || /^[A-Z0-9]{5,20}$/.test(niu);
