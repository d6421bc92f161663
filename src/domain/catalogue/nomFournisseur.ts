import type { Fournisseur } from "@/core/data/documents/catalogue";
import { indexer, indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { cleNom } from "@/core/settings/textes";

/** Whom a document names. Many are bought from without a record. */
interface Tiers {
  fournisseur?: string;
  fournisseurId?: string;
}

/** As their record calls them now, else as somebody typed it. */
export const nomActuel = (
  fournisseurs: readonly Fournisseur[],
  { fournisseur = "", fournisseurId = "" }: Tiers,
): string => indexerParId(fournisseurs).get(fournisseurId)?.nom ?? fournisseur.trim();

const cleFiche = ({ nom }: Fournisseur) => cleNom(nom);

/** The record that a name stands for, however it was typed. */
export const ficheNommee = (
  fournisseurs: readonly Fournisseur[],
  nom: string | undefined,
): Fournisseur | undefined => indexer(fournisseurs, cleFiche).get(cleNom(nom))?.[0];

export const fournisseurExiste = (nom: string): string =>
  traduire("Le fournisseur « {nom} » existe déjà.", { nom });

/** Two records of one name would share one account. `id`: the record that is to have it. */
export const refusNomFournisseur = (
  fournisseurs: readonly Fournisseur[],
  nom: string,
  id: string | undefined,
): string | undefined => {
  const connu = ficheNommee(fournisseurs, nom);
  return connu && connu._id !== id ? fournisseurExiste(connu.nom) : undefined;
};
