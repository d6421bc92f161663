import { donneesLocales } from "@/core/data/donneesLocales";
import {
  autresDeCategorie,
  avecPassages,
  type ChambreSaisie,
  ficheChambre,
  nomsChambres,
} from "@/domain/bookings/chambres";
import type { FicheRessource } from "@/domain/catalogue/gestion/lieux";
import type { FichesEcrites } from "../catalogue/fichesEcrites";
import { enregistrerRessourceGestion } from "../catalogue/gestionCatalogue";
import { creerSerie } from "../serie";

/**
 * Saves a room, or creates a series of them; then, when it was asked, gives their hour passes to the others of the
 * category. Returns the names of the first.
 */
export async function enregistrerChambres(
  saisie: ChambreSaisie,
  /** The room that the form changes, and what it showed of it. */
  existante: { _id: string; avant: ChambreSaisie } | undefined,
  ecrites: FichesEcrites,
): Promise<string[]> {
  const enregistrer = async (fiches: readonly FicheRessource[], montree?: FicheRessource) => {
    const serie = creerSerie(fiches, (fiche) =>
      ecrites.ecrire("ressources", fiche, enregistrerRessourceGestion, {
        cle: fiche.nom,
        avant: montree,
      }),
    );
    await serie.mener();
    const [refus] = serie.etat.getState().refuses;
    if (refus) throw new Error(refus.motif);
  };

  const _id = existante?._id;
  const noms = nomsChambres(saisie);
  const decrire = (une: ChambreSaisie, nom: string) => ({ ...ficheChambre(une, !!_id), nom, _id });
  await enregistrer(
    noms.map((nom) => decrire(saisie, nom)),
    existante && decrire(existante.avant, existante.avant.nom.trim()),
  );
  if (saisie.memesPassages && saisie.passages.length)
    await enregistrer(
      autresDeCategorie(donneesLocales.getState().ressources, { _id, typeChambre: saisie.typeChambre })
        .filter(({ nom }) => !noms.includes(nom))
        .map((autre) => ({
          _id: autre._id,
          nom: autre.nom,
          genre: autre.genre,
          tarifs: avecPassages(autre, saisie),
        })),
    );
  return noms;
}
