import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { EtapeSejour, Menage, Sejour } from "@/core/data/documents/reservations";
import { entree, estConflit } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import type { ChampsDossier } from "@/domain/bookings/dossiers";
import type { SejourPresent } from "@/domain/bookings/sejoursPresents";
import { creerFiche } from "../fiches";
import { estReglee, fusionnerCommandes } from "../orders/commandes";
import { decider, etapeDossier, ficheDossier, modifDossier } from "./dossiers";

type IdSejour = IdDe<"sejour">;
type ChampsSejour = ChampsDossier<"sejour">;

export async function creerSejour(
  champs: ChampsSejour & Pick<Sejour, "numero">,
  parId: string,
  id: IdSejour,
) {
  const detail = `${champs.numero} · ${champs.client.nom}`;
  await decider(id, [ficheDossier(id, champs, parId)], entree(parId, "sejour.creation", detail));
}

/** `avant`: what the person had before their eyes. `valideParId`: who approved a lower price. */
export async function modifierSejour(
  id: IdSejour,
  avant: ChampsSejour,
  apres: ChampsSejour,
  parId: string,
  valideParId = parId,
) {
  const recit = entree(parId, "sejour.modification", apres.client.nom);
  await decider(id, modifDossier(id, avant, apres, parId, valideParId), recit);
}

export async function etapeSejour(
  { _id: id, depart }: Pick<Sejour, "depart"> & { _id: IdSejour },
  etape: EtapeSejour["etape"],
  parId: string,
  suites: Pick<EtapeSejour, "commandeId" | "paye"> = {},
) {
  const fait = etapeDossier(id, etape, { ...suites, depart }, parId);
  await decider(id, [fait], entree(parId, `sejour.${etape}`, id));
}

export function enregistrerMenage(
  chambreId: string,
  nomChambre: string,
  parId: string,
  id: IdDe<"menage">,
): Promise<Menage> {
  return creerFiche("menage", { chambreId }, parId, "menage", nomChambre, id);
}

/** The order joins the bill of a guest, and is paid with it. Another till may have settled one of the two a moment ago. */
export async function porterSurLaChambre(
  donnees: Collections,
  commandeId: string,
  sejour: SejourPresent,
  parId: string,
): Promise<void> {
  const { chambre, client } = sejour;
  const dejaFait = () =>
    new Error(traduire("Une de ces additions vient d’être réglée ou réunie à une autre."));
  for (const id of [commandeId, sejour.commandeId]) if (await estReglee(donnees, id)) throw dejaFait();
  const detail = traduire("Sur la chambre {chambre} · {client}", { chambre, client: client.nom });
  await fusionnerCommandes(commandeId, sejour.commandeId, parId, detail).catch((echec) => {
    throw estConflit(echec) ? dejaFait() : echec;
  });
}
