import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Paiement } from "@/core/data/documents/ventes";
import { indexer, sommeDe, sommeMontants, trierParDate } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { type AdditionPayee, additionPayee } from "./additionPayee";
import { groupeCommandes } from "./commandes";
import type { CompteAddition } from "./compteAddition";
import { lignesActives } from "./etatsLignes";
import { type Cout, prixPart, repartir } from "./prixPayes";
import { surplusAssureurs } from "./surplusAssureurs";
import { type TotauxCommande, totauxCommande } from "./totauxCommande";

/** Units of a line that nobody paid for yet, and what they still cost: what is served with a menu costs nothing by itself. */
export interface ArticleAPayer extends Cout {
  ligne: Ligne;
}

/** How a bill stands for somebody who is taking its payments. */
export interface EtatAddition extends TotauxCommande, Pick<CompteAddition, "aVendre"> {
  /** Orders of the bill, the main one first. */
  groupe: readonly string[];
  /** Oldest first. */
  paiements: readonly Paiement[];
  lignes: readonly Ligne[];
  aPayer: readonly ArticleAPayer[];
  /** Some of its lines are still being written. */
  enRoute: boolean;
}

/** Articles of a bill that are still being written, and what it comes to with them. */
export interface LignesEnRoute {
  lignes: readonly Ligne[];
  totaux: TotauxCommande;
}

/** Who pays by articles pays them once, and an insurer bears its part of each one that was left. */
function articlesAPayer(
  lignes: readonly Ligne[],
  cout: AdditionPayee["cout"],
  paiements: readonly Paiement[],
  surplus: ReturnType<typeof surplusAssureurs>,
): ArticleAPayer[] {
  const restes = lignes.map((ligne) => ({ ligne, ...cout(ligne) }));
  const parLigne = new Map(restes.map((reste) => [reste.ligne._id, reste]));
  for (const { _id, articles = [], tiersPayant, montant } of paiements) {
    for (const { ligneId, qte } of articles) {
      const reste = parLigne.get(ligneId);
      if (!reste) continue;
      reste.montant -= prixPart(reste, qte);
      reste.qte = arrondiQuantite(reste.qte - qte);
    }
    if (!tiersPayant) continue;
    const enTrop = surplus.find(({ paiement }) => paiement._id === _id)?.montant ?? 0;
    const parts = repartir(
      montant - enTrop,
      restes.map((reste) => reste.montant),
    );
    for (const [i, part] of parts.entries()) (restes[i] as ArticleAPayer).montant -= part;
  }
  return restes.filter(({ qte, montant }) => qte > 0 && montant > 0);
}

/**
 * `ecrits`: payments just recorded, which count even while the store doesn't show them yet. `enRoute`: articles that
 * count in the same way.
 */
export function etatAddition(
  donnees: Collections,
  commandeId: string,
  ecrits: readonly Paiement[] = [],
  enRoute?: LignesEnRoute,
): EtatAddition {
  const groupe = groupeCommandes(donnees, commandeId);
  const parCommande = indexer(donnees.paiements, "commandeId");
  const connus = groupe.flatMap((id) => parCommande.get(id) ?? []);
  const nouveaux = ecrits.filter(({ _id }) => !connus.some((paiement) => paiement._id === _id));
  const paiements = trierParDate([...connus, ...nouveaux]);
  const connues = lignesActives(donnees, commandeId);
  const attendues = enRoute?.lignes.filter(({ _id }) => !connues.some((ligne) => ligne._id === _id)) ?? [];
  const lignes = attendues.length ? [...connues, ...attendues] : connues;
  const ecrite = totauxCommande(donnees, commandeId);
  const totaux = enRoute && attendues.length ? enRoute.totaux : ecrite;
  const paye = totaux.paye + sommeMontants(nouveaux);
  const { cout } = additionPayee(donnees, commandeId, attendues);
  return {
    ...totaux,
    paye,
    reste: Math.max(0, totaux.net - paye),
    aVendre: ecrite.aVendre + totaux.net - ecrite.net,
    groupe,
    paiements,
    lignes,
    aPayer: articlesAPayer(lignes, cout, paiements, surplusAssureurs(donnees, groupe, cout)),
    enRoute: attendues.length > 0,
  };
}

export type FaconMontant = "montant" | "articles" | "personnes";

export interface SaisieEncaissement {
  facon: FaconMontant;
  especes: boolean;
  montant?: number;
  /** Cash that the customer hands over. */
  remis?: number;
  pourboire?: number;
  /** Chosen quantity by line. */
  quantites: Readonly<Record<string, number>>;
  personnes: number;
  partsReglees: number;
}

export interface CalculEncaissement {
  /** What the cashier asks for. */
  base: number;
  /** What is cashed: less than asked when the customer hands over less. */
  montant: number;
  partsRestantes: number;
  part: number;
  /** Cash handed over beyond the amount. */
  excedent: number;
  /** Change to give back, the tip kept aside. */
  rendu: number;
  pourboire: number;
  /** The cash handed over is cashed and the rest waits for another means. */
  partiel: boolean;
  /** The cash handed over doesn't pay the chosen articles, or the share. */
  insuffisant: boolean;
}

/** `avecPourboire`: the bill names staff who may be tipped. */
export function calculerEncaissement(
  saisie: SaisieEncaissement,
  { reste, aPayer }: Pick<EtatAddition, "reste" | "aPayer">,
  avecPourboire = false,
): CalculEncaissement {
  const { facon, especes, quantites } = saisie;
  const partsRestantes = Math.max(1, saisie.personnes - saisie.partsReglees);
  const part = Math.ceil(reste / partsRestantes);
  const articles = sommeDe(aPayer, (article) => prixPart(article, quantites[article.ligne._id] ?? 0));
  const base = { montant: saisie.montant ?? 0, articles: Math.min(reste, articles), personnes: part }[facon];

  const remis = especes ? (saisie.remis ?? 0) : 0;
  const partiel = facon === "montant" && remis > 0 && remis < base;
  const montant = partiel ? remis : base;
  // A tip belongs to the payment that settles the bill.
  const pourboire = avecPourboire && montant > 0 && montant >= reste ? (saisie.pourboire ?? 0) : 0;
  const excedent = Math.max(0, remis - montant);
  return {
    base,
    montant,
    partsRestantes,
    part,
    excedent,
    rendu: Math.max(0, excedent - pourboire),
    pourboire,
    partiel,
    insuffisant: especes && facon !== "montant" && saisie.remis !== undefined && remis < montant,
  };
}

/** Lines chosen in part or in full, as the payment keeps them. */
export const articlesRegles = (
  aPayer: EtatAddition["aPayer"],
  quantites: SaisieEncaissement["quantites"],
): { ligneId: string; qte: number }[] =>
  aPayer.flatMap(({ ligne, qte }) => {
    const choisie = Math.min(qte, quantites[ligne._id] ?? 0);
    return choisie > 0 ? [{ ligneId: ligne._id, qte: choisie }] : [];
  });

const CHIFFRES_MAX = 10;

/** A key of the numeric pad, `null` to erase: it types whole units and leaves the sub-unit as it is. */
export function taperMontant(
  montant: number | undefined,
  touche: string | null,
  decimales: number,
): number | undefined {
  const facteur = 10 ** decimales;
  const sousUnite = (montant ?? 0) % facteur;
  const unites = String(Math.floor((montant ?? 0) / facteur));
  const composer = (chiffres: string, reste: number) =>
    Number(chiffres.slice(0, CHIFFRES_MAX)) * facteur + reste || undefined;
  if (touche !== null) return composer((unites + touche).replace(/^0+/, ""), sousUnite);
  return sousUnite ? composer(unites, 0) : composer(unites.slice(0, -1), 0);
}
