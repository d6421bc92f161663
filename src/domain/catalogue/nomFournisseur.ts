import type { Fournisseur } from "@/core/data/documents/catalogue";
import { indexer, indexerParId } from "@/core/data/listes";
import { cleFournisseur } from "@/core/settings/textes";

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

const cleNom = ({ nom }: Fournisseur) => cleFournisseur(nom);

/** The record that a name stands for, however it was typed. */
export const ficheNommee = (
  fournisseurs: readonly Fournisseur[],
  nom: string | undefined,
): Fournisseur | undefined => indexer(fournisseurs, cleNom).get(cleFournisseur(nom))?.[0];
