import type { IdDe } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { cleNom, couper, joindre } from "@/core/settings/textes";
import type { LigneImportContact } from "@/domain/catalogue/import/lignesContacts";
import { creerClient } from "../customers/clients";
import { creerSerie, type Serie } from "../serie";
import { enregistrerFournisseurGestion } from "./gestionCatalogue";
import { rafraichirCatalogue } from "./rafraichirCatalogue";

/**
 * This device keeps the clients: they come in without network. `accorde`: the person may grant credit; without it the
 * limits of the file stay out.
 */
export function importerClients(
  lignes: readonly LigneImportContact[],
  parId: string,
  accorde: boolean,
): Serie<LigneImportContact> {
  const ids = new Map<LigneImportContact, IdDe<"client">>();
  return creerSerie(
    lignes,
    (ligne) => {
      const id = ids.get(ligne) ?? tirerId("client");
      ids.set(ligne, id);
      const { nom, telephone, note, email, adresse, niu } = ligne;
      const plafond = (accorde && ligne.plafond) || 0;
      const genre = niu ? ("entreprise" as const) : undefined;
      return creerClient({ nom, telephone, note, plafond, email, adresse, genre, niu }, parId, id);
    },
    async () => {},
  );
}

export function importerFournisseurs(
  lignes: readonly LigneImportContact[],
  parId: string,
): Serie<LigneImportContact> {
  const envoyees = new Set<LigneImportContact>();
  const serie = creerSerie(lignes, async (ligne) => {
    const { nom, telephone, delai = 1, note, adresse } = ligne;
    const connus = donneesLocales.getState().fournisseurs;
    // What a request made although its answer was lost.
    if (envoyees.has(ligne) && connus.some((autre) => cleNom(autre.nom) === cleNom(nom))) return;
    envoyees.add(ligne);
    const fiche = { nom, telephone, delai, note: couper(joindre(note, adresse), 200) };
    await enregistrerFournisseurGestion(fiche, parId);
  });
  const mener = async () => {
    if (envoyees.size) await rafraichirCatalogue();
    await serie.mener();
  };
  return { ...serie, mener };
}
