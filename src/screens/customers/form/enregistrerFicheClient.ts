import { cleId, type IdDe } from "@/core/data/documents/commun";
import { estResponsable } from "@/core/data/documents/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { comptesClients } from "@/domain/customers/comptesClients";
import { accordsDe, type FicheSaisie, ficheDeSaisie } from "@/domain/customers/ficheSaisie";
import { creerClient, modifierClient } from "@/writers/customers/clients";

/** Writes the sheet of a client, or of a new one under the drawn `id`; returns the client's id. */
export async function enregistrerFicheClient(
  saisie: FicheSaisie,
  clientId: string | undefined,
  id: IdDe<"client">,
): Promise<string> {
  const { utilisateur } = sessionUtilisateur.getState();
  // A limit that a manager changed while the form was open stands.
  const actuel = comptesClients(donneesLocales.getState()).get(clientId ?? "")?.client;
  const accords = estResponsable(utilisateur?.role) ? undefined : accordsDe(actuel);
  const fiche = ficheDeSaisie(saisie, accords);
  const parId = utilisateur?._id ?? "";
  if (!actuel) return (await creerClient(fiche, parId, id))._id;
  await modifierClient(actuel, fiche, parId, `fiche_client:${cleId(id)}`);
  return actuel._id;
}
