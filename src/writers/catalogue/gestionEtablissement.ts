/** Changes of the settings and of the staff, made by the server on a paired device and by the local writers otherwise. */
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import type { ParametresEtablissement } from "@/core/data/documents/parametres";
import { apiGestion } from "@/core/device/apiGestion";
import { estRelieServeur, majEtablissementPoste } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import {
  affecterLocal,
  changerActifLocal,
  creerMembreLocal,
  definirFonctionLocal,
  definirPostesLocal,
} from "./membres";
import {
  enregistrerConditionsEvenementLocal,
  enregistrerDocumentsLocal,
  enregistrerDroitsLocal,
  enregistrerEtablissementLocal,
  enregistrerFideliteLocal,
  enregistrerPostesPreparation,
  enregistrerTaxeSejourLocal,
  reglerTresorerie,
} from "./reglages";

export async function creerMembreGestion(nom: string, role: Role, pin: string, parId: string, fonction = "") {
  if (estRelieServeur()) await apiGestion.creerMembre({ nom, role, pin, ...(fonction && { fonction }) });
  else await creerMembreLocal(nom, role, pin, parId, fonction);
}

/** A change of one member. */
const surMembre =
  <V>(
    enLigne: (id: string, valeur: V) => Promise<unknown>,
    local: (membre: Utilisateur, valeur: V, parId: string) => Promise<void>,
  ) =>
  async (membre: Utilisateur, valeur: V, parId: string): Promise<void> => {
    if (estRelieServeur()) await enLigne(membre._id, valeur);
    else await local(membre, valeur, parId);
  };

export const definirPostesGestion = surMembre(apiGestion.definirPostes, definirPostesLocal);
export const definirFonctionGestion = surMembre(apiGestion.definirFonction, definirFonctionLocal);
export const changerActifGestion = surMembre(apiGestion.changerActif, changerActifLocal);
export const affecterGestion = surMembre<Role>(apiGestion.affecter, affecterLocal);

/** A change of the settings; the device record takes over the establishment that the server answers. */
const surReglages =
  <V>(champs: (valeur: V) => ParametresEtablissement, local: (valeur: V, parId: string) => Promise<void>) =>
  async (valeur: V, parId: string): Promise<void> => {
    if (estRelieServeur()) majEtablissementPoste(await apiGestion.enregistrerEtablissement(champs(valeur)));
    else await local(valeur, parId);
  };

export const enregistrerEtablissementGestion = surReglages(
  (champs: ParametresEtablissement) => champs,
  enregistrerEtablissementLocal,
);
export const enregistrerConditionsEvenementGestion = surReglages(
  (conditions: string) => ({ conditionsEvenement: conditions.trim() }),
  enregistrerConditionsEvenementLocal,
);
export const enregistrerTaxeSejourGestion = surReglages(
  (taxeSejour) => ({ taxeSejour }),
  enregistrerTaxeSejourLocal,
);
export const enregistrerDocumentsGestion = surReglages(
  (documents) => ({ documents }),
  enregistrerDocumentsLocal,
);
export const reglerTresorerieGestion = surReglages((tresorerie) => ({ tresorerie }), reglerTresorerie);
export const enregistrerPostesPreparationGestion = surReglages(
  (postes) => ({ postes: [...postes] }),
  enregistrerPostesPreparation,
);
export const enregistrerDroitsGestion = surReglages((droits) => ({ droits }), enregistrerDroitsLocal);
export const enregistrerFideliteGestion = surReglages((fidelite) => ({ fidelite }), enregistrerFideliteLocal);

/** What exists only on the server. */
const enLigneSeulement =
  <A extends unknown[], R>(appeler: (...valeurs: A) => Promise<R>) =>
  async (...valeurs: A): Promise<R> => {
    if (!estRelieServeur())
      throw new Error(
        traduire("Disponible quand l’établissement est relié au serveur Mavek (pas en démonstration)."),
      );
    return appeler(...valeurs);
  };

export const menuPublicGestion = enLigneSeulement(apiGestion.menuPublic);
export const commandeTableGestion = enLigneSeulement(apiGestion.commandeTable);
export const codesTablesGestion = enLigneSeulement(apiGestion.codesTables);

export const listerMembresOrganisation = async () => (await apiGestion.membresOrganisation()).membres;
export const affecterMembreOrganisation = (membreId: string, role: Role) =>
  apiGestion.affecter(membreId, role);
