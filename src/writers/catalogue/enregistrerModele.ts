import type { Modele } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import type { VarianteEnregistree } from "@/core/device/apiGestion";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { entreesModele, modeleSaisi, type SaisieModele, saisieDeModele } from "@/domain/stock/modeleSaisi";
import { stockCourant } from "@/domain/stock/niveaux";
import { demanderVersions } from "@/replication/demanderVersions";
import { apresCreation } from "../stock/arrivages";
import { enregistrerStockInitial } from "../stock/inventaires";
import { importerReception } from "../stock/mouvements";
import { fichesSaisies } from "./fichesEcrites";
import { enregistrerModeleGestion } from "./gestionCatalogue";

/** What a model is sold and counted as. */
function fichesVariantes({ produits, articles }: Collections, { _id }: Modele): DocumentBase[] {
  const variantes = produits.filter(({ variante }) => variante?.modeleId === _id);
  const comptes = new Set(variantes.flatMap(({ composition = [] }) => composition[0]?.articleId ?? []));
  return [...variantes, ...articles.filter((article) => comptes.has(article._id))];
}

/**
 * Saves what the form of a clothing model holds, then the pieces that it receives, under an id made from `cle`. The next
 * try after a failure goes on with what is missing.
 */
export function enregistreurModele(modele: Modele | undefined) {
  // Those of a new model may be there already, when its form came back after a lost answer.
  const connus = new Set(modele && donneesLocales.getState().articles.map(({ _id }) => _id));
  let variantes: readonly VarianteEnregistree[] = [];
  return async (saisie: SaisieModele, avant: SaisieModele, cle: string, parId: IdPersonne) => {
    if (modele) await demanderVersions([modele, ...fichesVariantes(donneesLocales.getState(), modele)]);
    const donnees = donneesLocales.getState();
    const actuel = indexerParId(donnees.modeles).get(modele?._id ?? "");
    // A size that another device has added since the form was opened stays on sale.
    const presente = actuel && saisieDeModele(actuel, undefined, donnees, stockCourant(donnees));
    const voulue = presente ? reporter(avant, saisie)(presente) : saisie;
    const fiche = { _id: modele?._id, ...modeleSaisi(voulue, presente) };
    await fichesSaisies(cle).ecrire("modeles", fiche, async (...demande) => {
      const reponse = await enregistrerModeleGestion(...demande);
      variantes = reponse.variantes;
      return reponse;
    });
    await approvisionner(voulue, variantes, { connus, cle, parId });
    return variantes;
  };
}

/**
 * Once some sizes have their pieces, the other new ones are known to be out of stock. What is bought comes on top of a first
 * count, which tells what was there.
 */
async function approvisionner(
  saisie: SaisieModele,
  variantes: readonly VarianteEnregistree[],
  { connus, cle, parId }: { connus: ReadonlySet<string>; cle: string; parId: IdPersonne },
): Promise<void> {
  const entrees = entreesModele(saisie, variantes);
  if (!entrees.length) return;
  const achetees = saisie.provenance !== "rayon";
  const presentes = new Map(achetees ? [] : entrees.map((entree) => [entree.articleId, entree.quantite]));
  const neuves = variantes.flatMap(({ articleId }) =>
    connus.has(articleId) ? [] : { articleId, compte: presentes.get(articleId) ?? 0, cout: saisie.cout ?? 0 },
  );
  const compte = neuves.length > 0 && (await enregistrerStockInitial(neuves, parId, `inventaire:${cle}`));
  if (!achetees) return;
  const creation = apresCreation(entrees);
  const instant = compte && compte.creeLe > creation ? compte.creeLe : creation;
  const origine = {
    note: `Modèle ${saisie.nom.trim()}`,
    fournisseur: saisie.fournisseur.trim() || undefined,
  };
  await importerReception(entrees, { instant, cle, origine }, parId);
}
