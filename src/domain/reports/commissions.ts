import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Ressource } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import {
  creeEntre,
  grouper,
  indexer,
  indexerParId,
  memoriser,
  memoriserListes,
  quantitesParLigne,
  sommeChamp,
  sommeDe,
  sommeMontants,
} from "@/core/data/listes";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { arrondiQuantite } from "@/core/settings/nombres";
import { valeurLe } from "@/core/settings/valeursDatees";
import { additionPayee } from "@/domain/orders/additionPayee";
import { commandePrincipale, produitAcompteConserve } from "@/domain/orders/commandes";
import { lignesActives, lignesGroupe } from "@/domain/orders/etatsLignes";
import { prixPart } from "@/domain/orders/prixPayes";

interface Total {
  nombre: number;
  montant: number;
}

export interface CommissionPersonne {
  personne: Ressource;
  /** Percentages at the end of the period. */
  taux: Ressource["commission"];
  prestations: Total;
  /** Sold with their services. */
  produits: Total;
  commission: number;
  /** Of the period alone: `reste` may be below 0. */
  pourboires: { recus: number; remis: number; reste: number };
  aPayer: number;
}

interface Vente extends Total {
  creeLe: string;
  commandeId: string;
  personneId: string | undefined;
  prestation: boolean;
}

/** Kept when the visit was cancelled. When its client came after all, a discount has it pay for the visit. */
const acompteConserve = ({ produitId }: Ligne): boolean => produitId === produitAcompteConserve;

/** What a bill brought to the people who worked for it: what its customers paid, and what sessions of packages had cost. */
function ventesAddition(
  donnees: Collections,
  commandeId: string,
  rendues: ReadonlyMap<string, number>,
): Vente[] {
  const lignes = lignesActives(donnees, commandeId).filter(
    (ligne) => !ligne.parentId && !acompteConserve(ligne),
  );
  if (!lignes.some(({ intervenantId }) => intervenantId)) return [];
  const parCommande = grouper(lignes, (ligne) => ligne.commandeId);
  /** Whoever worked alone for an order has sold its products too, but not what the orders that joined it hold. */
  const seul = (id: string) => {
    const [intervenant, ...autres] = new Set(
      parCommande.get(id)?.flatMap(({ intervenantId }) => intervenantId ?? []),
    );
    return autres.length ? undefined : intervenant;
  };
  const { cout, ecrites } = additionPayee(donnees, commandeId);
  const seances = grouper(
    ecrites.flatMap(({ forfait }) => forfait?.lignes ?? []),
    ({ ligneId }) => ligneId,
  );
  const produits = indexerParId(donnees.produits);
  return (
    lignes
      // A package earns with each of its sessions, not with its sale as well.
      .filter(({ forfait }) => !forfait)
      .map((ligne) => {
        const { _id, creeLe, commandeId: vendueAvec, produitId, qte, intervenantId } = ligne;
        const { prestation = !!produits.get(produitId)?.duree } = ligne;
        const rendue = rendues.get(_id) ?? 0;
        const gardee = Math.max(0, arrondiQuantite(qte - rendue));
        const siennes = seances.get(_id) ?? [];
        const prises = sommeChamp(siennes, "qte");
        const valeurSeances = sommeDe(siennes, (seance) => seance.valeur * seance.qte);
        const paye = cout(ligne);
        return {
          creeLe,
          commandeId: vendueAvec,
          personneId: intervenantId ?? (prestation ? undefined : seul(vendueAvec)),
          prestation,
          nombre: gardee,
          montant:
            paye.montant -
            prixPart(paye, rendue) +
            (prises && Math.round((valeurSeances * Math.min(gardee, prises)) / prises)),
        };
      })
  );
}

/** What bills brought, by their lines: a sale changes one of thousands, and each of these lists may change any. */
const ventesParAddition = memoriser(
  (
    ..._listes: [
      Collections["annulations"],
      Collections["remises"],
      Collections["retours"],
      Collections["produits"],
    ]
  ) => new WeakMap<readonly Ligne[], readonly Vente[]>(),
);

function ventesAdditions(donnees: Collections, additions: Iterable<string>): Vente[] {
  const { annulations, remises, retours, produits } = donnees;
  const connues = ventesParAddition(annulations, remises, retours, produits);
  const rendues = quantitesParLigne(retours.flatMap(({ lignes }) => lignes));
  return [...additions].flatMap((commandeId) => {
    const lignes = lignesGroupe(donnees, commandeId);
    const ventes = connues.get(lignes) ?? ventesAddition(donnees, commandeId, rendues);
    connues.set(lignes, ventes);
    return ventes;
  });
}

const totalVentes = (ventes: readonly Vente[]): Total => ({
  nombre: arrondiQuantite(sommeChamp(ventes, "nombre")),
  montant: sommeMontants(ventes),
});

function bilanPourboires(mouvements: readonly MouvementCaisse[] = []) {
  const pourboires = mouvements.filter(({ nature }) => nature === "pourboire");
  const recus = sommeMontants(pourboires.filter(({ sens }) => sens === "entree"));
  const remis = sommeMontants(pourboires.filter(({ sens }) => sens === "sortie"));
  return { recus, remis, reste: recus - remis };
}

/** Tips that customers left for a person and that nobody handed them yet. */
export const pourboiresDus = (
  mouvementsCaisse: Collections["mouvementsCaisse"],
  personneId: string,
): number => bilanPourboires(indexer(mouvementsCaisse, "intervenantId").get(personneId)).reste;

/** What was sold with the deposit of an appointment is earned on the day of the visit; never, when the client didn't come. */
function momentDuTravail({ rdvs, rdvEtapes }: Collections) {
  const acomptes = indexer(rdvs, "commandeId");
  const arrivees = indexer(rdvEtapes, "commandeId");
  return ({ creeLe, commandeId }: Pick<Ligne, "creeLe" | "commandeId">): string => {
    const arrivee = arrivees.get(commandeId)?.[0]?.creeLe ?? (acomptes.has(commandeId) ? "" : creeLe);
    return arrivee && creeLe > arrivee ? creeLe : arrivee;
  };
}

/** What each person of the agenda earned in [debut, fin[, at the rates of each day. */
export const commissionsPeriode = memoriserListes(
  (donnees, debut: string, fin: string, fuseau: string): readonly CommissionPersonne[] => {
    const dansPeriode = creeEntre(debut, fin);
    const gagneeLe = momentDuTravail(donnees);
    const dues = donnees.lignes.filter((ligne) => dansPeriode({ creeLe: gagneeLe(ligne) }));
    const additions = new Set(dues.map(({ commandeId }) => commandePrincipale(donnees, commandeId)));
    const ventes = ventesAdditions(donnees, additions).filter((vente) =>
      dansPeriode({ creeLe: gagneeLe(vente) }),
    );
    const parPersonne = grouper(ventes, ({ personneId }) => personneId);
    return donnees.ressources
      .filter(({ genre }) => genre === "personne")
      .map((personne) => {
        const siennes = parPersonne.get(personne._id) ?? [];
        const prestations = totalVentes(siennes.filter(({ prestation }) => prestation));
        const produits = totalVentes(siennes.filter(({ prestation }) => !prestation));
        const tauxLe = (instant: string | number) =>
          personne.commission && valeurLe(personne.commission, jourDansFuseau(instant, fuseau));
        const centiemes = sommeDe(siennes, (vente) => {
          const taux = tauxLe(gagneeLe(vente));
          return vente.montant * ((vente.prestation ? taux?.prestations : taux?.produits) ?? 0);
        });
        const commission = Math.round(centiemes / 100);
        const mouvements = indexer(donnees.mouvementsCaisse, "intervenantId").get(personne._id);
        const pourboires = bilanPourboires(mouvements?.filter(dansPeriode));
        const aPayer = commission + Math.max(0, pourboires.reste);
        const taux = tauxLe(Date.parse(fin) - 1);
        return { personne, taux, prestations, produits, commission, pourboires, aPayer };
      });
  },
);
