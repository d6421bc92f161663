import type { Modele } from "@/core/data/documents/catalogue";
import type { VarianteEnregistree } from "@/core/device/apiGestion";
import { lignesRecues, modeleSaisi, type SaisieModele } from "@/domain/stock/modeleSaisi";
import { apresCreation } from "../stock/arrivages";
import { importerReception } from "../stock/mouvements";
import { Etapes } from "./etapes";
import { enregistrerModeleGestion } from "./gestionCatalogue";

/**
 * Saves what the form of a clothing model holds, then the pieces that it receives, under an id made from `cle`. The next
 * try after a failure goes on with what is missing.
 */
export function enregistreurModele(modele: Modele | undefined) {
  const etapes = new Etapes();
  let variantes: readonly VarianteEnregistree[] = [];
  return async (saisie: SaisieModele, avant: SaisieModele, cle: string, parId: string) => {
    const fiche = { _id: modele?._id, ...modeleSaisi(saisie, modele && avant) };
    await etapes.ecrire("modeles", fiche, async (demande) => {
      const reponse = await enregistrerModeleGestion(demande, parId);
      variantes = reponse.variantes;
      return reponse;
    });
    const lignes = lignesRecues(saisie, variantes);
    if (lignes.length)
      await importerReception(lignes, apresCreation(lignes), parId, cle, { note: `Modèle ${fiche.nom}` });
    return variantes;
  };
}
