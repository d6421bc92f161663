/*
 * Builds the text that lists the addresses, codes and PINs of the first establishment, drawing its
 * pairing codes from the platform on the way.
 */
import { EQUIPE } from "./exemple";
import type { Serveur } from "./serveur";

const POSTES = ["Caisse", "Tablette 1", "Tablette 2"];

/** What a person needs to try the application, which they open at `adresse`. */
export function presenter({ plateforme }: Serveur, adresse: string): string {
  const [etablissement] = plateforme.etat.etablissements;
  if (!etablissement) throw new Error("The data folder holds no establishment.");
  // Each call makes and saves three new codes, one per name, because a code serves once; codes
  // from earlier calls remain until used.
  const codes = POSTES.map((nom) => plateforme.creerCode(etablissement.id, nom));
  return [
    `Address           ${adresse}`,
    `Establishment     ${plateforme.fiche(etablissement.id).nom}`,
    `Pairing codes     ${codes.join("   ")}`,
    `Staff access      ${adresse}/${etablissement.adresse}  code ${etablissement.code}`,
    `Guests at table 5 ${adresse}/menu.html?t=table:t5`,
    `PINs              ${EQUIPE.map(({ nom, role, pin }) => `${nom} (${role}) ${pin}`).join(", ")}`,
  ].join("\n");
}
