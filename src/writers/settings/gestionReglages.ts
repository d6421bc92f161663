import type { IdPersonne } from "@/core/data/documents/formes";
import type { ParametresEtablissement, TaxeSejour } from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { entendreServeur } from "@/core/data/replication/entendreServeur";
import { apiGestion } from "@/core/device/apiGestion";
import { sansTarder } from "@/core/device/appelServeur";
import { majEtablissementPoste } from "@/core/device/poste";
import { type ChangementReglages, enregistrerEtablissement } from "@/domain/settings/gestionReglages";
import { changerCatalogue, commeRecue, enLigneSeulement, fileAttente } from "../catalogue/changerCatalogue";
import { changementsDe, EnRoute } from "../catalogue/enRoute";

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
  const enRoute = new EnRoute<Groupe>();
  const lire = (parametres: readonly ParametresEtablissement[]) =>
    (parametres[0]?.[groupe] as Groupe | undefined) ?? vide;
  return (changer: (actuel: Groupe) => Groupe, parId: IdPersonne): Promise<object> =>
    changerCatalogue<object, object>(
      () =>
        chacunSonTour(async () => {
          // What another device changed may not have come yet, least of all to a phone that just woke up.
          await sansTarder(entendreServeur()).catch(() => {});
          const { parametres } = donneesLocales.getState();
          const changements = changementsDe(parametres);
          const valeur = changer(enRoute.actuelle(lire(parametres), changements));
          const reglages = await envoyerReglages({ [groupe]: valeur });
          enRoute.noter((reglages[groupe] as Groupe | undefined) ?? valeur, changements);
          return reglages;
        }),
      (catalogue, _, contexte) =>
        enregistrerEtablissement(
          catalogue,
          commeRecue({ [groupe]: changer(lire(catalogue.parametres)) }),
          contexte,
        ),
      {},
      parId,
    );
}

export const reglerTresorerieGestion = surGroupe("tresorerie", {});
export const enregistrerDocumentsGestion = surGroupe("documents", {});
export const enregistrerStationsPreparationGestion = surGroupe("postes", []);
export const enregistrerDroitsGestion = surGroupe("droits", {});
export const enregistrerFideliteGestion = surGroupe("fidelite", {});

export const menuPublicGestion = enLigneSeulement(apiGestion.menuPublic);
export const commandeTableGestion = enLigneSeulement(apiGestion.commandeTable);
export const codesTablesGestion = enLigneSeulement(apiGestion.codesTables);
