import type { BlocClient } from "@/core/data/documents/commun";
import { memoriser } from "@/core/data/listes";
import { memeNom, replierAccents, sansAccents } from "@/core/settings/textes";
import { normaliserCarte } from "@/domain/payments/cartesClient";
import type { ClientDeCompte, ComptesClients } from "./comptesClients";

const chiffres = (texte = "") => texte.replace(/\D/g, "");

type ClientCherche = Pick<ClientDeCompte, "nom" | "telephone" | "contact" | "email" | "niu" | "carte">;

/** What a search compares of each client, made once for all keys typed. */
const reperes = new WeakMap<ClientCherche, { textes: string; carte?: string; numero: string }>();

function reperesClient(client: ClientCherche) {
  let connus = reperes.get(client);
  if (!connus) {
    const { nom, contact, email, niu, carte, telephone } = client;
    connus = {
      textes: replierAccents([nom, contact, email, niu].filter(Boolean).join("\n")),
      carte: carte && normaliserCarte(carte),
      numero: chiffres(telephone),
    };
    reperes.set(client, connus);
  }
  return connus;
}

/** What is typed to find clients: by card, name, contact, e-mail, tax identifier or part of the phone. */
const lireRecherche = memoriser((recherche: string) => {
  const numero = chiffres(recherche);
  return {
    cherche: sansAccents(recherche),
    carte: normaliserCarte(recherche),
    numero: numero.length >= 3 ? numero : undefined,
  };
});

export function clientCorrespond(client: ClientCherche, recherche: string): boolean {
  const { cherche, carte, numero } = lireRecherche(recherche);
  if (!cherche) return true;
  const connus = reperesClient(client);
  return (
    connus.carte === carte ||
    connus.textes.includes(cherche) ||
    (numero !== undefined && connus.numero.includes(numero))
  );
}

/** The digits that tell two numbers apart whether or not the country code was typed; none for too short a number. */
export function finTelephone(telephone: string | undefined): string {
  const numero = chiffres(telephone);
  return numero.length < 6 ? "" : numero.slice(-9);
}

/** Another active client with the same phone, whatever its country code. */
export function clientMemeTelephone(
  comptes: ComptesClients,
  telephone: string,
  saufId?: string,
): ClientDeCompte | undefined {
  const fin = finTelephone(telephone);
  if (!fin) return;
  for (const { client } of comptes.values())
    if (client.actif && client._id !== saufId && finTelephone(client.telephone) === fin) return client;
}

/** Digits, with a plus sign in front or without; none is right. */
export const telephoneValide = (texte: string): boolean => /^(\+?\d{6,15})?$/.test(texte);

/** A trimmed address in lower case; an empty one is right. */
export const emailValide = (email: string): boolean => !email || /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(email);

/** A tax identifier in capitals; an empty one is right. */
export const niuValide = (niu: string): boolean => !niu || /^[A-Z0-9]{5,20}$/.test(niu);

/**
 * Whom a booking is for, as it is typed: their account is that of the active client of this name, if need be the one with
 * this phone. `ancien`: whose account it was, when nobody has the name any more.
 */
export function blocClientSaisi(
  comptes: ComptesClients,
  { nom, telephone }: { nom: string; telephone: string },
  ancien?: BlocClient,
): BlocClient {
  const homonymes = [...comptes.values()].filter(({ client }) => client.actif && memeNom(client.nom, nom));
  const sien =
    homonymes.find(({ client }) => finTelephone(client.telephone) === finTelephone(telephone)) ??
    homonymes[0];
  const clientId = sien?.client._id ?? ancien?.clientId;
  return { nom: nom.trim(), ...(telephone && { telephone }), ...(clientId && { clientId }) };
}
