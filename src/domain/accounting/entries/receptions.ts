import type { MouvementCaisse, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { Mouvement } from "@/core/data/documents/stock";
import { grouper, indexerParId, memoriser, sommeChamp, sommesPar } from "@/core/data/listes";
import { comparerTextes } from "@/core/settings/textes";
import { valeurAchats } from "@/domain/purchasing/achatsRecus";
import { registreReceptions } from "@/domain/purchasing/receptions";
import { compteDepense } from "../comptesDepenses";
import type { Contexte } from "../ecriture";

export interface ReceptionComptable {
  mouvement: Mouvement;
  jour: string;
  /** Empty when nobody knows. */
  fournisseur: string;
  valeur: number;
  facturee: boolean;
}

/** Goods that came in, oldest first. */
export const receptionsComptables = memoriser(
  (donnees: Collections, contexte: Contexte): readonly ReceptionComptable[] => {
    const articles = indexerParId(donnees.articles);
    return registreReceptions(donnees, contexte.aujourdhui)
      .map(({ mouvement, fournisseur, facture }) => ({
        mouvement,
        fournisseur,
        facturee: !!facture,
        jour: contexte.jourDe(mouvement.creeLe),
        valeur: valeurAchats(mouvement, articles, contexte.cout),
      }))
      .reverse();
  },
);

/**
 * Goods without a supplier are mostly paid at once, and written twice: as money that left and as a delivery. Payments for
 * goods cover what came on their day and, before that, what is still owed; an expense at the till that counts as a purchase
 * covers its day alone, as devices forget it. Gives the part of each delivery that stays owed and the part of each payment
 * that settles older ones.
 */
export const achatsComptant = memoriser((donnees: Collections, contexte: Contexte) => {
  const { jourDe, tresorerie } = contexte;
  const compteAchat = (depense: MouvementCaisse | MouvementTresorerie, jour: Jour) =>
    depense.nature === "depense" && compteDepense(depense, { tresorerie, jour }) === "601";
  const comptant = sommesPar(
    donnees.mouvementsCaisse.filter((mouvement) => compteAchat(mouvement, jourDe(mouvement.creeLe))),
    ({ creeLe }): string => jourDe(creeLe),
    ({ montant }) => montant,
  );
  const regles = new Set(donnees.reglementsFournisseurs.map(({ mouvementCaisseId }) => mouvementCaisseId));
  const passages = [
    ...receptionsComptables(donnees, contexte)
      .filter(({ fournisseur }) => !fournisseur)
      .map(({ mouvement, jour, valeur }) => ({ id: mouvement._id, jour, recu: valeur, paye: 0 })),
    ...donnees.mouvementsCaisse
      .filter(({ _id, sens, nature }) => sens === "sortie" && nature === "achat" && !regles.has(_id))
      .map(({ _id: id, creeLe, montant: paye }) => ({ id, jour: jourDe(creeLe), recu: 0, paye })),
    ...donnees.mouvementsTresorerie
      .filter((mouvement) => compteAchat(mouvement, mouvement.jour))
      .map(({ _id: id, jour, montant: paye }) => ({ id, jour, recu: 0, paye })),
  ];
  const parts = new Map<string, number>();
  let du = 0;
  for (const [jour, duJour] of [...grouper(passages, ({ jour }) => jour)].sort(([a], [b]) =>
    comparerTextes(a, b),
  )) {
    let argent = sommeChamp(duJour, "paye");
    let apure = Math.min(du, argent);
    argent += (comptant.get(jour) ?? 0) - apure;
    du -= apure;
    for (const { id, recu, paye } of duJour) {
      const part = recu ? recu - Math.min(argent, recu) : Math.min(apure, paye);
      parts.set(id, part);
      if (recu) {
        argent -= recu - part;
        du += part;
      } else apure -= part;
    }
  }
  return parts;
});
