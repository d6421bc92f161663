/** Changes of the settings and of the staff, made by the server on a paired device and here in the demonstration. */
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import type { ParametresEtablissement, TaxeSejour } from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { entendreServeur } from "@/core/data/replication/entendreServeur";
import { apiGestion } from "@/core/device/apiGestion";
import { sansTarder } from "@/core/device/appelServeur";
import { sousCodeGestion } from "@/core/device/codeGestion";
import { hacherPin, nouveauSel } from "@/core/device/codePin";
import { estRelieServeur, majEtablissementPoste } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import {
  affecter,
  changerActif,
  creerMembre,
  definirFonction,
  definirPostes,
  intituleFonction,
} from "@/domain/catalogue/gestion/membres";
import { type ChangementReglages, enregistrerEtablissement } from "@/domain/catalogue/gestion/reglages";
import type { Regle } from "@/domain/catalogue/gestion/regle";
import { changerCatalogue, commeRecue, fileAttente } from "./changerCatalogue";
import { EnRoute } from "./enRoute";

export async function creerMembreGestion(
  nom: string,
  role: Role,
  pin: string,
  parId: string,
  fonction = "",
): Promise<{ id: string }> {
  const membre = { nom, role, ...(fonction && { fonction }) };
  const sel = nouveauSel();
  return changerCatalogue(
    () => apiGestion.creerMembre({ ...membre, pin }),
    creerMembre,
    { ...membre, sel, pinHash: estRelieServeur() ? "" : await hacherPin(pin, sel) },
    parId,
  );
}

/** A change of one field of a member. */
const surMembre =
  <N extends string, V>(
    enLigne: (id: string, valeur: V) => Promise<object>,
    champ: N,
    regle: Regle<{ id: string } & Record<N, V>, object>,
  ) =>
  ({ _id: id }: Pick<Utilisateur, "_id">, valeur: V, parId: string): Promise<object> => {
    const demande = { id, [champ]: valeur } as { id: string } & Record<N, V>;
    return changerCatalogue(() => enLigne(id, valeur), regle, demande, parId);
  };

export const definirPostesGestion = surMembre(apiGestion.definirPostes, "postes", definirPostes);
export const definirFonctionGestion = surMembre(apiGestion.definirFonction, "fonction", definirFonction);
export const changerActifGestion = surMembre(apiGestion.changerActif, "actif", changerActif);
export const affecterGestion = surMembre<"role", Role>(apiGestion.affecter, "role", affecter);

/** What a member's form changes. A new role takes the stations away, so that those of the form are sent again. */
export async function modifierMembreGestion(
  membre: Utilisateur,
  { fonction, role, postes }: { fonction: string; role: Role; postes: readonly string[] },
  parId: string,
): Promise<void> {
  const intitule = intituleFonction(fonction);
  const autreRole = role !== membre.role;
  if (intitule !== (membre.fonction ?? "")) await definirFonctionGestion(membre, intitule, parId);
  if (autreRole) await affecterGestion(membre, role, parId);
  if (autreRole || postes.join() !== (membre.postes ?? []).join())
    await definirPostesGestion(membre, [...postes], parId);
}

/** The device record takes over the establishment that the server answers. */
async function envoyerReglages(champs: ChangementReglages): Promise<ParametresEtablissement> {
  const etablissement = await apiGestion.enregistrerEtablissement(champs);
  majEtablissementPoste(etablissement);
  return etablissement ?? {};
}

/** Changes some fields of the settings: those that aren't given stay as they are. */
export const enregistrerEtablissementGestion = (champs: ChangementReglages, parId: string): Promise<object> =>
  changerCatalogue(envoyerReglages, enregistrerEtablissement, champs, parId);

export const enregistrerConditionsEvenementGestion = (conditions: string, parId: string) =>
  enregistrerEtablissementGestion({ conditionsEvenement: conditions.trim() }, parId);
export const enregistrerTaxeSejourGestion = (taxeSejour: TaxeSejour, parId: string) =>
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
  return (changer: (actuel: Groupe) => Groupe, parId: string): Promise<object> =>
    changerCatalogue<object, object>(
      () =>
        chacunSonTour(async () => {
          // What another device changed may not have come yet, least of all to a phone that just woke up.
          await sansTarder(entendreServeur()).catch(() => {});
          const lu = lire(donneesLocales.getState().parametres);
          const valeur = changer(enRoute.actuelle(lu));
          const reglages = await envoyerReglages({ [groupe]: valeur });
          enRoute.noter(lu, (reglages[groupe] as Groupe | undefined) ?? valeur);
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
export const enregistrerPostesPreparationGestion = surGroupe("postes", []);
export const enregistrerDroitsGestion = surGroupe("droits", {});
export const enregistrerFideliteGestion = surGroupe("fidelite", {});

/** What exists only on the server. */
const enLigneSeulement =
  <A extends unknown[], R>(appeler: (...valeurs: A) => Promise<R>) =>
  async (...valeurs: A): Promise<R> => {
    if (!estRelieServeur())
      throw new Error(
        traduire("Disponible quand l’établissement est relié au serveur Mavek (pas en démonstration)."),
      );
    return sousCodeGestion(() => appeler(...valeurs));
  };

export const menuPublicGestion = enLigneSeulement(apiGestion.menuPublic);
export const commandeTableGestion = enLigneSeulement(apiGestion.commandeTable);
export const codesTablesGestion = enLigneSeulement(apiGestion.codesTables);
export const listerMembresOrganisation = enLigneSeulement(
  async () => (await apiGestion.membresOrganisation()).membres,
);
export const affecterMembreOrganisation = enLigneSeulement((membreId: string, role: Role) =>
  apiGestion.affecter(membreId, role),
);
