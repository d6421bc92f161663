import type { IdDe } from "@/core/data/documents/commun";
import type { EtapeEvenement, Evenement } from "@/core/data/documents/reservations";
import { entree } from "@/core/data/ecrireDocument";
import type { ChampsDossier } from "@/domain/bookings/dossiers";
import { DEJA_OUVERTE, type Ouverture } from "../orders/lignes";
import { decider, etapeDossier, ficheDossier, modifDossier } from "./dossiers";

type IdEvenement = IdDe<"evenement">;
type ChampsEvenement = ChampsDossier<"evenement">;

export async function creerEvenement(
  champs: ChampsEvenement & Pick<Evenement, "numero">,
  parId: string,
  id: IdEvenement,
) {
  const detail = `${champs.numero} · ${champs.titre}`;
  await decider(id, [ficheDossier(id, champs, parId)], entree(parId, "evenement.creation", detail));
}

/** `avant`: what the person had before their eyes. `valideParId`: who approved a lower price. */
export async function modifierEvenement(
  id: IdEvenement,
  avant: ChampsEvenement,
  apres: ChampsEvenement,
  parId: string,
  valideParId = parId,
) {
  const recit = entree(parId, "evenement.modification", apres.titre);
  await decider(id, modifDossier(id, avant, apres, parId, valideParId), recit);
}

type Suites = Pick<EtapeEvenement, "commandeId" | "montant" | "retenue" | "motif" | "paye">;

/** `avec`: what happens with the step, such as money that enters the drawer. */
export async function etapeEvenement(
  { _id: id, debut }: Pick<Evenement, "debut"> & { _id: IdEvenement },
  etape: EtapeEvenement["etape"],
  parId: string,
  suites: Suites = {},
  avec: Ouverture = DEJA_OUVERTE,
) {
  const fait = etapeDossier(id, etape, { ...suites, debut }, parId);
  await decider(id, [fait, ...avec.documents], entree(parId, `evenement.${etape}`, id), ...avec.recit);
}
