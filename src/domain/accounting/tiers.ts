import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { memoriser, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { cleNom } from "@/core/settings/textes";
import { nomActuel } from "@/domain/catalogue/nomFournisseur";
import { comptesClients } from "@/domain/customers/comptesClients";
import { registreReceptions } from "@/domain/purchasing/receptions";
import type { Compte } from "./comptes";

/** Whom goods that came without a supplier are owed to; French in every language, as a key. */
export const SANS_FOURNISSEUR = "Achats sans fournisseur";

/**
 * Suppliers as the entries know them: by the name that was first typed, which stays when their record gets another one.
 * `noms` tells how they are called now.
 */
export const fournisseursComptables = memoriser((donnees: Collections, aujourdhui: Jour) => {
  const { fournisseurs, facturesFournisseurs, reglementsFournisseurs, mouvements, mouvementsCaisse } =
    donnees;
  const receptions = new Map(
    registreReceptions(donnees, aujourdhui).map(({ mouvement, fournisseur }) => [mouvement._id, fournisseur]),
  );
  const parNom = new Map<string, string>();
  const noms = new Map<string, string>([[SANS_FOURNISSEUR, traduire("Achats sans fournisseur")]]);
  const especes = mouvementsCaisse.filter(({ fournisseur }) => fournisseur);
  for (const document of trierParDate([
    ...facturesFournisseurs,
    ...reglementsFournisseurs,
    ...mouvements,
    ...especes,
  ])) {
    const nom = receptions.get(document._id) || nomActuel(fournisseurs, document);
    const cle = cleNom(nom);
    if (!cle || parNom.has(cle)) continue;
    const premier = document.fournisseur?.trim() || nom;
    let id = premier;
    for (let rang = 2; noms.has(id); rang++) id = `${premier} ${rang}`;
    parNom.set(cle, id);
    noms.set(id, nom);
  }
  return { noms, de: (nom: string) => parNom.get(cleNom(nom)) ?? nom };
});

const estClient = (tiers: string) => tiers.startsWith("client:");

/** How a client, a supplier or another establishment is called today. */
export function nommerTiers(donnees: Collections, aujourdhui: Jour): (tiers: string) => string {
  const clients = comptesClients(donnees);
  const { noms } = fournisseursComptables(donnees, aujourdhui);
  return (tiers) =>
    estClient(tiers) ? (clients.get(tiers)?.client.nom ?? traduire("Client")) : (noms.get(tiers) ?? tiers);
}

const lettresEtChiffres = (texte: string) =>
  texte
    .normalize("NFD")
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, "");

/** Another establishment may have the name of a supplier. */
const cleTiers = (compte: Compte, tiers: string) => (compte === "181" ? `181 ${tiers}` : tiers);

function codeSimple(compte: Compte, tiers: string): string {
  if (estClient(tiers)) return `CL${tiers.slice(7, 15).toUpperCase()}`;
  return `${compte === "181" ? "ET" : "FR"}${lettresEtChiffres(tiers).slice(0, 12)}`;
}

/**
 * Gives the code of each third party in the accountant's books. Made of the first letters of a name, two may fall
 * together: the second then gets a number. They are given in the order of the first documents, which no device forgets, so
 * that everybody keeps theirs from one export to the next.
 */
export function codesAuxiliaires(donnees: Collections, aujourdhui: Jour) {
  const codes = new Map<string, string>();
  const pris = new Set<string>();
  const coder = (compte: Compte, tiers: string): string => {
    const cle = cleTiers(compte, tiers);
    const connu = codes.get(cle);
    if (connu) return connu;
    const code = codeSimple(compte, tiers);
    let libre = code;
    for (let rang = 2; pris.has(libre); rang++) libre = `${code}${rang}`;
    pris.add(libre);
    codes.set(cle, libre);
    return libre;
  };
  for (const { _id } of donnees.clients) coder("411", _id);
  for (const nom of fournisseursComptables(donnees, aujourdhui).noms.keys()) coder("401", nom);
  for (const { etablissement } of donnees.mouvements) if (etablissement) coder("181", etablissement.nom);
  return coder;
}
