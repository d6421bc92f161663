/** Changes of the staff, made by the server on a paired device and here in the demonstration. */

import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { apiGestion } from "@/core/device/apiGestion";
import { hacherPin, nouveauSel } from "@/core/device/codePin";
import { estRelieServeur } from "@/core/device/poste";
import type { Regle } from "@/domain/catalogue/gestion/regle";
import {
  affecter,
  changerActif,
  creerMembre,
  definirFonction,
  definirStations,
  intituleFonction,
} from "@/domain/staff/gestionMembres";
import { changerCatalogue, enLigneSeulement } from "../catalogue/changerCatalogue";

export interface NouveauMembre {
  nom: string;
  role: Role;
  pin: string;
  fonction?: string;
}

/** Under the same `cle`, the next try after a failure makes nobody twice. */
export async function creerMembreGestion(
  { nom, role, pin, fonction }: NouveauMembre,
  parId: IdPersonne,
  cle?: string,
): Promise<{ id: string }> {
  const membre = { nom, role, ...(fonction && { fonction }) };
  const sel = nouveauSel();
  return changerCatalogue(
    () => apiGestion.creerMembre({ ...membre, pin }, cle),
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
  ({ _id: id }: Pick<Utilisateur, "_id">, valeur: V, parId: IdPersonne): Promise<object> => {
    const demande = { id, [champ]: valeur } as { id: string } & Record<N, V>;
    return changerCatalogue(() => enLigne(id, valeur), regle, demande, parId);
  };

export const definirStationsGestion = surMembre(apiGestion.definirPostes, "postes", definirStations);
export const definirFonctionGestion = surMembre(apiGestion.definirFonction, "fonction", definirFonction);
export const changerActifGestion = surMembre(apiGestion.changerActif, "actif", changerActif);
export const affecterGestion = surMembre<"role", Role>(apiGestion.affecter, "role", affecter);

/** What a member's form changes. A new role takes the stations away, so that those of the form are sent again. */
export async function modifierMembreGestion(
  membre: Utilisateur,
  { fonction, role, postes: stations }: { fonction: string; role: Role; postes: readonly string[] },
  parId: IdPersonne,
): Promise<void> {
  const intitule = intituleFonction(fonction);
  const autreRole = role !== membre.role;
  if (intitule !== (membre.fonction ?? "")) await definirFonctionGestion(membre, intitule, parId);
  if (autreRole) await affecterGestion(membre, role, parId);
  if (autreRole || stations.join() !== (membre.postes ?? []).join())
    await definirStationsGestion(membre, [...stations], parId);
}

/**
 * Makes the member that a window holds. `_id` is whoever an earlier press made before the window was corrected: nobody
 * can be renamed, so that the new one takes their place.
 */
export async function remplacerMembreGestion(
  { _id, ...membre }: NouveauMembre & { _id?: string },
  parId: IdPersonne,
  cle: string,
): Promise<{ id: string }> {
  if (_id) await changerActifGestion({ _id: _id as IdPersonne }, false, parId);
  return creerMembreGestion(membre, parId, cle);
}

export const listerMembresOrganisation = enLigneSeulement(
  async () => (await apiGestion.membresOrganisation()).membres,
);
export const affecterMembreOrganisation = enLigneSeulement((membreId: string, role: Role) =>
  apiGestion.affecter(membreId, role),
);
