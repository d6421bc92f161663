import type { Modele } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { demanderVersions } from "@/core/data/replication/demanderVersions";
import type { VarianteEnregistree } from "@/core/device/apiGestion";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import { entreesModele, modeleSaisi, type SaisieModele, saisieDeModele } from "@/domain/stock/modeleSaisi";
import { stockCourant } from "@/domain/stock/niveaux";
import { NOTE_STOCK_INITIAL } from "@/domain/stock/stockInitial";
import { apresCreation } from "../stock/arrivages";
import { importerReception } from "../stock/mouvements";
import { FichesEcrites } from "./fichesEcrites";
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
  const ecrites = new FichesEcrites();
  let variantes: readonly VarianteEnregistree[] = [];
  return async (saisie: SaisieModele, avant: SaisieModele, cle: string, parId: IdPersonne) => {
    if (modele) await demanderVersions([modele, ...fichesVariantes(donneesLocales.getState(), modele)]);
    const donnees = donneesLocales.getState();
    const actuel = indexerParId(donnees.modeles).get(modele?._id ?? "");
    // A size that another device has added since the form was opened stays on sale.
    const presente = actuel && saisieDeModele(actuel, undefined, donnees, stockCourant(donnees));
    const voulue = presente ? reporter(avant, saisie)(presente) : saisie;
    const fiche = { _id: modele?._id, ...modeleSaisi(voulue, presente) };
    await ecrites.ecrire("modeles", fiche, async (...demande) => {
      const reponse = await enregistrerModeleGestion(...demande);
      variantes = reponse.variantes;
      return reponse;
    });
    const lignes = entreesModele(voulue, variantes);
    const note = saisie.provenance === "rayon" ? NOTE_STOCK_INITIAL : `Modèle ${fiche.nom}`;
    if (lignes.length)
      await importerReception(lignes, { instant: apresCreation(lignes), cle, origine: { note } }, parId);
    return variantes;
  };
}
