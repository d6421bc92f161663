/*
 * Works out which mixers a bottle includes, how many are left to give, and whether a choice fits.
 * Rights per bottle come from the catalogue through `droitsDiluants`; `resteDiluants` multiplies
 * them by the number of bottles and takes off what was given. A choice goes through
 * `verifierDiluants` before `lignesDiluants` turns it into articles at price 0, since the latter
 * checks nothing itself. `diluantsADonner` runs the first two steps for a bottle already sent.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande, Ligne } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriser, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";

/** Mixers that come with a bottle whose product doesn't say how many. */
export const diluantsComprisParDefaut = 3;

/** What a bottle gives right to, per bottle. */
export interface DroitsDiluants {
  /** Chosen freely among these, up to `nombre` in all. */
  commun: { nombre: number; diluants: readonly Produit[] };
  /** Counted each for itself. */
  aPart: readonly { produit: Produit; nombre: number }[];
}

/** What may still be given. */
export interface ResteDiluants {
  /**
   * For all the bottles together, unlike `nombre` in the rights, which is per bottle.
   */
  commun: number;
  /** By mixer. */
  aPart: ReadonlyMap<string, number>;
}

/** Chosen quantity by mixer. */
export type ChoixDiluants = Readonly<Record<string, number>>;

/**
 * Mixers name their bottles, so this turns the relation round: bottle id to active mixers, in
 * catalogue order.
 */
const parBouteille = memoriser((produits: readonly Produit[]) => {
  const diluants = new Map<string, Produit[]>();
  for (const produit of produits) {
    if (!produit.actif || !produit.diluant) continue;
    // The set keeps a bottle listed twice from getting the same mixer twice.
    for (const bouteille of new Set(produit.diluant.liqueurs))
      if (bouteille !== produit._id) diluants.set(bouteille, [...(diluants.get(bouteille) ?? []), produit]);
  }
  return diluants;
});

/**
 * Gives `undefined` when the bottle includes nothing, so callers needn't look for empty rights.
 */
export function droitsDiluants(
  bouteille: Pick<Produit, "_id" | "diluant" | "diluantsCompris">,
  produits: readonly Produit[],
): DroitsDiluants | undefined {
  // A product that is itself a mixer never comes with others, even if one lists it.
  if (bouteille.diluant) return undefined;
  const siens = parBouteille(produits).get(bouteille._id) ?? [];
  // A mixer whose `aPart` is absent or 0 belongs to the pool.
  const communs = siens.filter(({ diluant }) => !diluant?.aPart);
  const aPart = siens.flatMap((produit) =>
    produit.diluant?.aPart ? { produit, nombre: produit.diluant.aPart } : [],
  );
  // A product can say 0 to include none from the pool; only a missing value takes the default. The
  // mixers counted apart stay due either way.
  const nombre = communs.length ? Math.max(0, bouteille.diluantsCompris ?? diluantsComprisParDefaut) : 0;
  if (!nombre && !aPart.length) return undefined;
  return { commun: { nombre, diluants: nombre ? communs : [] }, aPart };
}

/**
 * Each count stops at 0 by itself, so too many of one mixer never eats into another allowance.
 * With 3 per bottle, 2 bottles and 2 colas given, the pool still holds 6 - 2 = 4.
 */
export function resteDiluants(
  { commun, aPart }: DroitsDiluants,
  bouteilles: number,
  donnes: readonly { produitId: string; qte: number }[] = [],
): ResteDiluants {
  const dejaDonne = (id: string) => sommeDe(donnes, ({ produitId, qte }) => (produitId === id ? qte : 0));
  return {
    commun: Math.max(0, commun.nombre * bouteilles - sommeDe(commun.diluants, ({ _id }) => dejaDonne(_id))),
    aPart: new Map(
      aPart.map(({ produit, nombre }) => [
        produit._id,
        Math.max(0, nombre * bouteilles - dejaDonne(produit._id)),
      ]),
    ),
  };
}

export const totalReste = ({ commun, aPart }: ResteDiluants): number =>
  commun + sommeDe([...aPart.values()], (nombre) => nombre);

export const totalDiluantsCommuns = ({ commun }: DroitsDiluants, choix: ChoixDiluants): number =>
  sommeDe(commun.diluants, ({ _id }) => choix[_id] ?? 0);

/** Why a choice can't be given; nothing when it can. */
export function verifierDiluants(
  droits: DroitsDiluants,
  reste: ResteDiluants,
  choix: ChoixDiluants,
): string | undefined {
  // Has to come before the totals: a negative quantity would make room for too many of another
  // mixer.
  if (Object.values(choix).some((nombre) => !Number.isInteger(nombre) || nombre < 0))
    return traduire("Quantités invalides.");
  if (totalDiluantsCommuns(droits, choix) > reste.commun)
    return traduire("{n} diluants compris au plus.", { n: reste.commun });
  for (const { produit } of droits.aPart) {
    const n = reste.aPart.get(produit._id) ?? 0;
    if ((choix[produit._id] ?? 0) > n) return traduire("{n} {nom} compris au plus.", { n, nom: produit.nom });
  }
  // The limits above only look at mixers the bottle has a right to, so an unknown id passes them
  // and is caught here. At 0 it is ignored.
  const compris = new Set(diluantsPossibles(droits).map(({ _id }) => _id));
  const etranger = Object.entries(choix).some(([id, nombre]) => nombre > 0 && !compris.has(id));
  return etranger ? traduire("Ce diluant ne va pas avec cette bouteille.") : undefined;
}

const diluantsPossibles = ({ commun, aPart }: DroitsDiluants): readonly Produit[] => [
  ...commun.diluants,
  ...aPart.map(({ produit }) => produit),
];

/** An included mixer is told from a sold one by its mark, on slips and bills. */
const nomDiluant = (nom: string): string => `# ${nom}`;

export type ArticleDiluant = Pick<
  ArticleCommande,
  "produitId" | "nom" | "prix" | "station" | "composition" | "qte"
> & { diluant: true };

/**
 * Follows the order of the rights, pool first, and leaves out mixers not chosen. Ids in `choix`
 * that the bottle has no right to are dropped without an error.
 */
export const lignesDiluants = (
  droits: DroitsDiluants,
  choix: ChoixDiluants,
  stationDe: (produit: Produit) => string,
): ArticleDiluant[] =>
  diluantsPossibles(droits).flatMap((produit) => {
    const { _id: produitId, nom, composition } = produit;
    const qte = choix[produitId] ?? 0;
    return qte > 0
      ? {
          produitId,
          nom: nomDiluant(nom),
          prix: 0,
          station: stationDe(produit),
          qte,
          diluant: true,
          ...(composition && { composition }),
        }
      : [];
  });

export interface DiluantsBouteille {
  bouteille: Produit;
  droits: DroitsDiluants;
  reste: ResteDiluants;
}

/** What a bottle already sent may still be given; nothing when it has had all of it. `panier`: articles not sent yet. */
export function diluantsADonner(
  { lignes, annulations, produits }: Collections,
  { _id, produitId, qte }: Pick<Ligne, "_id" | "produitId" | "qte">,
  panier: readonly ArticleCommande[] = [],
): DiluantsBouteille | undefined {
  const annulees = indexer(annulations, "ligneId");
  // A cancelled bottle gives right to nothing more, nor does one whose product is no longer in the
  // catalogue.
  const bouteille = annulees.has(_id) ? undefined : indexerParId(produits).get(produitId);
  const droits = bouteille && droitsDiluants(bouteille, produits);
  if (!droits) return undefined;
  // Only sub-lines marked as mixers count, and a cancelled one becomes available again.
  const servis = (indexer(lignes, "parentId").get(_id) ?? []).filter(
    (ligne) => ligne.diluant && !annulees.has(ligne._id),
  );
  // Counted too, or the same mixers could be added twice before the order is sent.
  const aEnvoyer = panier.filter(({ rattacheA }) => rattacheA === _id);
  const reste = resteDiluants(droits, qte, [...servis, ...aEnvoyer]);
  return totalReste(reste) > 0 ? { bouteille, droits, reste } : undefined;
}
