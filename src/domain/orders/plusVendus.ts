import { ajoutsDepuis } from "@/core/data/ajouts";
import type { Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { indexer, indexerParId } from "@/core/data/listes";
import { enMs, type Instant } from "@/core/settings/fuseaux";
import { JOUR_MS } from "@/core/settings/jours";

const PERIODE = 30 * JOUR_MS;
const NOMBRE = 12;
/** After so long, lines have left the period in number: everything is counted again. */
const VALIDITE = 3_600_000;

type Ventes = Pick<Collections, "lignes" | "annulations">;

/** Units sold of each product. Each sale adds its own lines to the count, not those of the month again. */
function suivreVentes() {
  let vues: Ventes = { lignes: [], annulations: [] };
  let debut = Number.NEGATIVE_INFINITY;
  let ventes = new Map<string, number>();
  return ({ lignes, annulations }: Ventes, maintenant: number): ReadonlyMap<string, number> => {
    const age = maintenant - PERIODE - debut;
    const recent = age >= 0 && age < VALIDITE && annulations === vues.annulations;
    const nouvelles = recent ? ajoutsDepuis(vues.lignes, lignes) : undefined;
    if (!nouvelles) {
      ventes = new Map();
      debut = maintenant - PERIODE;
    }
    const depuis = new Date(debut).toISOString();
    const annulees = indexer(annulations, "ligneId");
    for (const { _id, creeLe, parentId, produitId, qte, unite } of nouvelles ?? lignes)
      if (creeLe >= depuis && !parentId && !annulees.has(_id))
        ventes.set(produitId, (ventes.get(produitId) ?? 0) + qte * (unite?.quantite ?? 1));
    vues = { lignes, annulations };
    return ventes;
  };
}

const ventesDuMois = suivreVentes();

/** The active products sold most in the last 30 days, best first. */
export function plusVendus(donnees: Ventes, actifs: readonly Produit[], maintenant: Instant): Produit[] {
  const parId = indexerParId(actifs);
  const meilleurs: { produit: Produit; qte: number }[] = [];
  // A shop sells thousands of products in a month: only those that reach the twelve are put in order.
  for (const [id, qte] of ventesDuMois(donnees, enMs(maintenant))) {
    if (meilleurs.length === NOMBRE && qte <= (meilleurs.at(-1)?.qte ?? 0)) continue;
    const produit = parId.get(id);
    if (!produit) continue;
    const rang = meilleurs.findIndex((autre) => autre.qte < qte);
    meilleurs.splice(rang < 0 ? meilleurs.length : rang, 0, { produit, qte });
    meilleurs.length = Math.min(meilleurs.length, NOMBRE);
  }
  return meilleurs.map(({ produit }) => produit);
}
