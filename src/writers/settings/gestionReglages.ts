import { derniereVersion } from "@/core/data/dernieresVersions";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ParametresEtablissement, TaxeSejour } from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { apiGestion } from "@/core/device/apiGestion";
import { majEtablissementPoste } from "@/core/device/poste";
import {
  type ChangementReglages,
  enregistrerEtablissement,
  ID_REGLAGES,
} from "@/domain/settings/gestionReglages";
import { demanderVersions } from "@/replication/demanderVersions";
import { changerCatalogue, enLigneSeulement, fileAttente } from "../catalogue/changerCatalogue";

/** The device record takes over the establishment that the server answers. */
async function envoyerReglages(champs: ChangementReglages): Promise<ParametresEtablissement> {
  const etablissement = await apiGestion.enregistrerEtablissement(champs);
  majEtablissementPoste(etablissement);
  return etablissement ?? {};
}

/** Changes some fields of the settings: those that aren't given stay as they are. */
export const enregistrerEtablissementGestion = (
  champs: ChangementReglages,
  parId: IdPersonne,
): Promise<object> => changerCatalogue(envoyerReglages, enregistrerEtablissement, champs, parId);

export const enregistrerConditionsEvenementGestion = (conditions: string, parId: IdPersonne) =>
  enregistrerEtablissementGestion({ conditionsEvenement: conditions.trim() }, parId);
export const enregistrerTaxeSejourGestion = (taxeSejour: TaxeSejour, parId: IdPersonne) =>
  enregistrerEtablissementGestion({ taxeSejour }, parId);

const chacunSonTour = fileAttente();

/**
 * Changes a group of the settings that several cards and devices change by parts. The card says what it makes of the
 * latest group, often with `reporter`: it never sends back what it saw when it opened.
 */
function surGroupe<N extends "tresorerie" | "documents" | "postes" | "droits" | "fidelite">(
  groupe: N,
  vide: NonNullable<ParametresEtablissement[N]>,
) {
  type Groupe = NonNullable<ParametresEtablissement[N]>;
  return (changer: (actuel: Groupe) => Groupe, parId: IdPersonne): Promise<object> =>
    chacunSonTour(async () => {
      // What another device changed may not have come yet, least of all to a phone that just woke up.
      const connus = () => donneesLocales.getState().parametres[0];
      await demanderVersions([connus() ?? { _id: ID_REGLAGES }]);
      const reglages = derniereVersion(connus()?._id ?? ID_REGLAGES, connus());
      const actuel = (reglages?.[groupe] as Groupe | undefined) ?? vide;
      return enregistrerEtablissementGestion({ [groupe]: changer(actuel) }, parId);
    });
}

export const reglerTresorerieGestion = surGroupe("tresorerie", {});
export const enregistrerDocumentsGestion = surGroupe("documents", {});
export const enregistrerStationsPreparationGestion = surGroupe("postes", []);
export const enregistrerDroitsGestion = surGroupe("droits", {});
export const enregistrerFideliteGestion = surGroupe("fidelite", {});

export const menuPublicGestion = enLigneSeulement(apiGestion.menuPublic);
export const commandeTableGestion = enLigneSeulement(apiGestion.commandeTable);
export const codesTablesGestion = enLigneSeulement(apiGestion.codesTables);
