import type { Collections } from "@/core/data/documents/collections";
import type { Mouvement } from "@/core/data/documents/stock";
import { grouper, indexerParId, memoriser, sommeChamp } from "@/core/data/listes";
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
 * goods cover what came on their day and, before that, what is still owed. Gives the part of each delivery that stays owed
 * and the part of each payment that settles older ones.
 */
export const achatsComptant = memoriser((donnees: Collections, contexte: Contexte) => {
  const { jourDe, tresorerie } = contexte;
  const regles = new Set(donnees.reglementsFournisseurs.map(({ mouvementCaisseId }) => mouvementCaisseId));
  const passages = [
    ...receptionsComptables(donnees, contexte)
      .filter(({ fournisseur }) => !fournisseur)
      .map(({ mouvement, jour, valeur }) => ({ id: mouvement._id, jour, recu: valeur, paye: 0 })),
    ...donnees.mouvementsCaisse
      .filter(({ _id, sens, nature }) => sens === "sortie" && nature === "achat" && !regles.has(_id))
      .map(({ _id: id, creeLe, montant: paye }) => ({ id, jour: jourDe(creeLe), recu: 0, paye })),
    ...donnees.mouvementsTresorerie
      .filter((un) => un.nature === "depense" && compteDepense(un, { tresorerie, jour: un.jour }) === "601")
      .map(({ _id: id, jour, montant: paye }) => ({ id, jour, recu: 0, paye })),
  ];
  const parts = new Map<string, number>();
  let du = 0;
  for (const [, duJour] of [...grouper(passages, ({ jour }) => jour)].sort(([a], [b]) =>
    comparerTextes(a, b),
  )) {
    let argent = sommeChamp(duJour, "paye");
    let apure = Math.min(du, argent);
    argent -= apure;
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
