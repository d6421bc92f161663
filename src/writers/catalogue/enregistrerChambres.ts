import { donneesLocales } from "@/core/data/donneesLocales";
import {
  autresDeCategorie,
  avecPassages,
  type ChambreSaisie,
  ficheChambre,
  nomsChambres,
} from "@/domain/bookings/chambres";
import type { FicheRessource } from "@/domain/catalogue/gestion/lieux";
import { creerSerie } from "../serie";
import { enregistrerRessourceGestion } from "./gestionCatalogue";

/**
 * What a form has asked for so far, by the name of the room: a press after a failure goes on from there. An answer may
 * be lost, and its room there all the same.
 */
export type ChambresFaites = Map<string, { id?: string; fiche?: string }>;

/**
 * Saves a room, or creates a series of them; then, when it was asked, gives their hour passes to the others of the
 * category. Returns the names of the first.
 */
export async function enregistrerChambres(
  saisie: ChambreSaisie,
  _id: string | undefined,
  faites: ChambresFaites,
  parId: string,
): Promise<string[]> {
  const { ressources } = donneesLocales.getState();
  const noms = nomsChambres(saisie);
  const chambre = ficheChambre(saisie, !!_id);

  const enregistrer = async (fiches: readonly FicheRessource[]) => {
    const texte = (fiche: FicheRessource) => JSON.stringify({ ...fiche, _id: undefined });
    const serie = creerSerie(
      fiches.filter((fiche) => faites.get(fiche.nom)?.fiche !== texte(fiche)),
      async (fiche) => {
        faites.set(fiche.nom, { id: fiche._id });
        const { id } = await enregistrerRessourceGestion(fiche, parId);
        faites.set(fiche.nom, { id, fiche: texte(fiche) });
      },
    );
    await serie.mener();
    const { refuses } = serie.etat.getState();
    for (const { element } of refuses) faites.delete(element.nom);
    if (refuses[0]) throw new Error(refuses[0].motif);
  };

  const idConnu = (nom: string) =>
    faites.get(nom)?.id ?? (faites.has(nom) ? ressources.find((autre) => autre.nom === nom)?._id : undefined);
  await enregistrer(noms.map((nom) => ({ ...chambre, nom, _id: _id ?? idConnu(nom) })));
  if (saisie.memesPassages && saisie.passages.length)
    await enregistrer(
      autresDeCategorie(ressources, { _id, typeChambre: saisie.typeChambre })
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
