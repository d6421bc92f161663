import type { Ligne, Remise } from "@/core/data/documents/ventes";
import { sommeChamp, sommeDe, sommeMontants } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { montantLigne } from "@/domain/catalogue/montantLigne";

/** Shares of an amount in proportion to some values: they add up to it, and none is above its value. */
export function repartir(montant: number, valeurs: readonly number[]): number[] {
  let total = sommeDe(valeurs, (valeur) => Math.max(0, valeur));
  let reste = Math.max(0, Math.min(montant, total));
  return valeurs.map((valeur) => {
    if (valeur <= 0 || reste <= 0) return 0;
    const part = Math.round((reste * valeur) / total);
    total -= valeur;
    reste -= part;
    return part;
  });
}

/** Some units, and what they cost together. */
export interface Cout {
  qte: number;
  montant: number;
}

/** What some of the units cost, after others: successive parts add up to the whole. */
export function prixPart({ qte, montant }: Cout, unites: number, deja = 0): number {
  const jusqua = (nombre: number) => (nombre >= qte ? montant : Math.round((montant * nombre) / qte));
  return jusqua(deja + unites) - jusqua(deja);
}

type Unites = readonly { ligneId: string; qte: number }[];

/** What a discount takes off: a sum, or a part that follows what it is for down, never above what was granted. */
export interface PartRemise extends Pick<Remise, "montant" | "taux" | "lignes"> {}

/** A discount as it bears on the lines of a bill. */
export interface RemisePortee<L> extends PartRemise {
  lot?: { lignes: Unites } | undefined;
  forfait?: { lignes: Unites } | undefined;
  /** The lines that a discount on the whole bill is for; without it, all of them. */
  vise?: (ligne: L) => boolean;
}

export interface PrixPayes<R> {
  /** What money pays of each line: the units that no session of a package covers. */
  lignes: ReadonlyMap<string, Cout>;
  /** What each discount takes off, by line. */
  remises: ReadonlyMap<R, ReadonlyMap<string, number>>;
}

/** Units of a line that have the same discounts. */
interface Tranche<L> extends Cout {
  ligne: L;
  avantage?: "lot" | "seance";
}

/**
 * What each line of a bill costs its client. Multi-buys lower the prices of their own articles, then come the discounts given
 * on an article, then sessions of packages pay all that is left of their units, and discounts on the whole bill are spread
 * over the rest. `remises`: oldest first.
 */
export function prixPayes<L extends Pick<Ligne, "_id" | "prix" | "qte">, R extends RemisePortee<L>>(
  lignes: readonly L[],
  remises: readonly R[],
): PrixPayes<R> {
  const tranches = new Map<string, Tranche<L>[]>(
    lignes.map((ligne) => [ligne._id, [{ ligne, qte: ligne.qte, montant: montantLigne(ligne) }]]),
  );
  const prises = new Map<R, ReadonlyMap<string, number>>();

  /** Sets apart units that get an advantage, first those that have none. */
  const detacher = (unites: Unites, avantage: "lot" | "seance"): Tranche<L>[] =>
    unites.flatMap(({ ligneId, qte }) => {
      const siennes = tranches.get(ligneId) ?? [];
      const libres = siennes.filter((une) => !une.avantage);
      const enLot = avantage === "seance" ? siennes.filter((une) => une.avantage === "lot") : [];
      let reste = qte;
      return [...libres, ...enLot].flatMap((tranche) => {
        if (reste <= 0) return [];
        if (tranche.qte > reste) {
          const montant = prixPart(tranche, reste);
          siennes.push({
            ...tranche,
            qte: arrondiQuantite(tranche.qte - reste),
            montant: tranche.montant - montant,
          });
          Object.assign(tranche, { qte: reste, montant });
        }
        reste = arrondiQuantite(reste - tranche.qte);
        return Object.assign(tranche, { avantage });
      });
    });

  const baisser = (remise: R, visees: readonly Tranche<L>[], montant: number) => {
    const parts = repartir(
      montant,
      visees.map((tranche) => tranche.montant),
    );
    const siennes = new Map<string, number>();
    for (const [i, tranche] of visees.entries()) {
      const { _id } = tranche.ligne;
      const part = parts[i] ?? 0;
      tranche.montant -= part;
      siennes.set(_id, (siennes.get(_id) ?? 0) + part);
    }
    prises.set(remise, siennes);
  };
  const accorder = (remise: R, visees: readonly Tranche<L>[]) => {
    const { montant, taux } = remise;
    const part = taux ? Math.round((sommeMontants(visees) * taux) / 100) : montant;
    baisser(remise, visees, Math.min(part, montant));
  };

  for (const remise of remises)
    if (remise.lot) baisser(remise, detacher(remise.lot.lignes, "lot"), remise.montant);
  for (const remise of remises)
    if (remise.lignes)
      accorder(
        remise,
        remise.lignes.flatMap((id) => tranches.get(id) ?? []),
      );
  for (const remise of remises)
    if (remise.forfait) {
      const payees = detacher(remise.forfait.lignes, "seance");
      baisser(remise, payees, sommeMontants(payees));
    }
  for (const remise of remises)
    if (!remise.lot && !remise.lignes && !remise.forfait) {
      const { vise = () => true } = remise;
      accorder(
        remise,
        lignes.flatMap((ligne) => (vise(ligne) ? (tranches.get(ligne._id) ?? []) : [])),
      );
    }

  const payees = [...tranches].map(([id, siennes]): [string, Cout] => {
    const enArgent = siennes.filter(({ avantage }) => avantage !== "seance");
    return [id, { qte: arrondiQuantite(sommeChamp(enArgent, "qte")), montant: sommeMontants(siennes) }];
  });
  return { lignes: new Map(payees), remises: prises };
}
