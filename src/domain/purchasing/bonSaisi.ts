import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import type { Jour, JourSaisi } from "@/core/data/documents/formes";
import type { BonCommande } from "@/core/data/documents/stock";
import { traduire } from "@/core/i18n/traduire";
import { decalerJour } from "@/core/settings/jours";
import { ficheNommee } from "../catalogue/nomFournisseur";
import { chiffrerLigne, type LigneAchat } from "./lignesAchat";

/** A purchase order as the form holds it. */
export interface BonSaisi {
  /** A name: many are bought from somebody without a record. */
  fournisseur: string;
  /** Wished day, or empty. */
  livraison: JourSaisi;
  note: string;
  lignes: readonly LigneAchat[];
}

type Articles = ReadonlyMap<string, Article>;

export interface LigneCommandee {
  articleId: string;
  /** In units. */
  quantite: number;
  cout?: number;
  /** What it should come to, whole. */
  total: number;
}

/** What a line orders; nothing while its article or its quantity is missing. */
export function lireLigneBon(ligne: LigneAchat, article: Article | undefined): LigneCommandee | undefined {
  const { articleId } = ligne;
  const { quantite, cout, total } = chiffrerLigne(ligne, article);
  if (!articleId || !(quantite > 0)) return undefined;
  return { articleId, quantite, ...(cout > 0 && { cout }), total };
}

export const lignesCommandees = (lignes: readonly LigneAchat[], articles: Articles): LigneCommandee[] =>
  lignes.flatMap((ligne) => lireLigneBon(ligne, articles.get(ligne.articleId)) ?? []);

/** The supplier on record that a name stands for, while they are in use. */
export function fournisseurNomme(fournisseurs: readonly Fournisseur[], nom: string): Fournisseur | undefined {
  const fiche = ficheNommee(fournisseurs, nom);
  return fiche?.actif ? fiche : undefined;
}

/** When goods ordered today may come: tomorrow at the earliest. */
export const livraisonProposee = (aujourdhui: Jour, fournisseur: Fournisseur | undefined): JourSaisi =>
  decalerJour(aujourdhui, Math.max(1, fournisseur?.delai ?? 1));

export function refusBon({ fournisseur, livraison, lignes }: BonSaisi, articles: Articles, aujourdhui: Jour) {
  const choisis = lignes.flatMap(({ articleId }) => articleId || []);
  return {
    fournisseur: !fournisseur.trim() && traduire("Indiquez le fournisseur."),
    livraison: livraison !== "" && livraison < aujourdhui && traduire("Ce jour est passé."),
    lignes:
      (new Set(choisis).size < choisis.length &&
        traduire("Un article apparaît deux fois : regroupez les quantités sur une seule ligne.")) ||
      (!lignesCommandees(lignes, articles).length && traduire("Indiquez les articles et leur quantité.")),
  };
}

/** What is stored of the form. */
export function champsBon(saisi: BonSaisi, articles: Articles, fournisseurs: readonly Fournisseur[]) {
  const connu = fournisseurNomme(fournisseurs, saisi.fournisseur);
  return {
    fournisseurId: connu?._id,
    fournisseur: connu?.nom ?? saisi.fournisseur.trim(),
    telephone: connu?.telephone,
    lignes: lignesCommandees(saisi.lignes, articles).map(({ total, ...ligne }) => ligne),
    livraison: saisi.livraison || undefined,
    note: saisi.note,
  } satisfies Partial<BonCommande>;
}
