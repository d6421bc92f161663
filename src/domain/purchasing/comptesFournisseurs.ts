import type { Jour } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import type { FactureFournisseur, Mouvement, ReglementFournisseur } from "@/core/data/documents/stock";
import { indexer, memoriserListes, sommeDe } from "@/core/data/listes";
import { decalerJour } from "@/core/settings/jours";
import { cleNom, memeNom } from "@/core/settings/textes";
import {
  type CompteDettes,
  type DetteSuivie,
  dettesFournisseurs,
  duTotal,
  totalAnciennete,
} from "@/domain/payments/dettes";
import { nomActuel } from "../catalogue/nomFournisseur";
import { type FactureDue, facturesDues } from "./facturesDues";
import { retoursFournisseurs } from "./retoursFournisseurs";

type FactureNommee = FactureFournisseur & Pick<FactureDue, "doubles">;
export type CompteFournisseur = CompteDettes<FactureNommee>;
export type FactureDuFournisseur = DetteSuivie<FactureNommee>;

/** What is owed to each supplier on the day `aujourdhui`. The credit for goods sent back counts like a payment. */
export const comptesFournisseurs = memoriserListes((donnees, aujourdhui: Jour): CompteFournisseur[] => {
  const { fournisseurs, reglementsFournisseurs } = donnees;
  const nommer = <D extends { fournisseur: string }>(document: D): D => ({
    ...document,
    fournisseur: nomActuel(fournisseurs, document),
  });
  const avoirs = retoursFournisseurs(donnees).flatMap(({ avoir, fournisseur }) =>
    avoir > 0 ? { montant: avoir, fournisseur } : [],
  );
  const factures = facturesDues(donnees).map(({ facture, doubles }) => ({ ...nommer(facture), doubles }));
  const paiements = [...reglementsFournisseurs.map(nommer), ...avoirs];
  return dettesFournisseurs(factures, paiements, aujourdhui);
});

const nomCompte = ({ fournisseur }: CompteFournisseur) => cleNom(fournisseur);

/** The account of a supplier, however the name was typed. */
export const compteDe = (
  comptes: readonly CompteFournisseur[],
  fournisseur: string,
): CompteFournisseur | undefined => indexer(comptes, nomCompte).get(cleNom(fournisseur))?.[0];

/** The invoice of that number, when the supplier already has one. */
export const factureNumerotee = (
  compte: CompteFournisseur | undefined,
  numero: string,
): FactureDuFournisseur | undefined =>
  numero.trim() ? compte?.factures.find((facture) => memeNom(facture.numero, numero)) : undefined;

/** Past their due date, under the name of their supplier's account. */
export const facturesEchues = (comptes: readonly CompteFournisseur[]): FactureDuFournisseur[] =>
  comptes.flatMap(({ fournisseur, factures }) =>
    factures.flatMap((facture) => (facture.retard > 0 ? { ...facture, fournisseur } : [])),
  );

/** What all suppliers are owed together; an advance to one doesn't lessen the others' due. */
export function chiffresComptes(comptes: readonly CompteFournisseur[], aujourdhui: Jour) {
  const semaine = decalerJour(aujourdhui, 7);
  const bientot = comptes.flatMap(({ factures }) =>
    factures.filter(({ echeance = "" }) => echeance >= aujourdhui && echeance <= semaine),
  );
  return {
    du: duTotal(comptes),
    fournisseurs: comptes.filter(({ du }) => du > 0).length,
    enRetard: sommeDe(comptes, ({ enRetard }) => enRetard),
    echues: facturesEchues(comptes).length,
    semaine: sommeDe(bientot, ({ reste }) => reste),
    anciennete: totalAnciennete(comptes),
  };
}

/** What a supplier was paid and what was sent back to them, newest first. */
export const reglementsEtRetours = memoriserListes(
  (donnees, fournisseur: string): readonly (ReglementFournisseur | Mouvement)[] =>
    [...donnees.reglementsFournisseurs, ...retoursFournisseurs(donnees).map(({ mouvement }) => mouvement)]
      .filter((ecriture) => memeNom(nomActuel(donnees.fournisseurs, ecriture), fournisseur))
      .sort((a, b) => parCreation(b, a)),
);
