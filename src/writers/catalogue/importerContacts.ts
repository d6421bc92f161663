/*
 * Turns the contact lines of a file into clients or suppliers, one record per line, through a
 * series the caller starts with `mener`. Both paths must stand a second run after a failure, so
 * each line keeps a fixed identity: clients a document id held in memory, suppliers the line
 * number passed as key.
 */
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { tirerId } from "@/core/data/ecrireDocument";
import { couper, joindre } from "@/core/settings/textes";
import type { LigneImportContact } from "@/domain/catalogue/import/lignesContacts";
import { creerClient } from "../customers/clients";
import { creerSerie, type Serie } from "../serie";
import { FichesEcrites } from "./fichesEcrites";
import { enregistrerFournisseurGestion } from "./gestionCatalogue";

/**
 * This device keeps the clients: they come in without network. `accorde`: the person may grant credit; without it the
 * limits of the file stay out.
 */
export function importerClients(
  lignes: readonly LigneImportContact[],
  parId: IdPersonne,
  accorde: boolean,
): Serie<LigneImportContact> {
  // Keyed by the line object itself, so two lines with identical content still get an id each. The
  // map lives as long as the series, which is what lets a second run find the ids of the first.
  const ids = new Map<LigneImportContact, IdDe<"client">>();
  return creerSerie(
    lignes,
    (ligne) => {
      // The id is stored before the write starts. If the write breaks off after the record went
      // in, the next try passes the same id instead of drawing another and doubling the client.
      const id = ids.get(ligne) ?? tirerId("client");
      ids.set(ligne, id);
      const { nom, telephone, note, email, adresse, niu } = ligne;
      // Without the right, or with no limit on the line, this gives 0: 50000 stays 50000 when
      // `accorde` is true and becomes 0 when it is false.
      const plafond = (accorde && ligne.plafond) || 0;
      const genre = niu ? ("entreprise" as const) : undefined;
      return creerClient({ nom, telephone, note, plafond, email, adresse, genre, niu }, parId, id);
    },
    async () => {},
  );
}

/**
 * The delay falls back to 1 only when the line gives none. The address goes into the note: "Le
 * matin" and "Akwa" become "Le matin · Akwa".
 */
export function importerFournisseurs(
  lignes: readonly LigneImportContact[],
  parId: IdPersonne,
): Serie<LigneImportContact> {
  const ecrites = new FichesEcrites(parId);
  return creerSerie(lignes, ({ ligne, nom, telephone, delai = 1, note, adresse }) => {
    const fiche = { nom, telephone, delai, note: couper(joindre(note, adresse), 200) };
    return ecrites.ecrire("fournisseurs", fiche, enregistrerFournisseurGestion, { cle: String(ligne) });
  });
}
