/*
 * Records the life of an appointment, and of walk-ins who wait for one, as documents that go to
 * the store together with their journal entries. Small builders (`arrivee`, `finAttente`,
 * `entreeCreation`) prepare documents or entries without writing them, so that an exported
 * function can join several in one call. The order of a visit is known by its id alone: it is the
 * one already on the appointment, or one derived from the appointment's id. Booking with a deposit
 * and arriving without one therefore lead to the same order.
 */
import { cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Attente, EtapeRdv, FinAttente, Rdv } from "@/core/data/documents/reservations";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { idCommandeDossier } from "@/domain/bookings/dossiers";
import type { ChampsRdv, RendezVous } from "@/domain/bookings/rendezVous";
import { recitModification } from "../ecriture";
import { type Champs, creerFiche } from "../fiches";
import { ecrireDossier, etapeDossier, ficheDossier, modifDossier } from "./dossiers";

type IdRdv = IdDe<"rdv">;

/**
 * Shared by a booking and by a walk-in taken at once, so both read alike in the journal: the
 * client's name, then the services separated by commas.
 */
const entreeCreation = ({ client, prestations }: ChampsRdv, parId: IdPersonne) =>
  entree(parId, "rdv.creation", `${client.nom} · ${prestations.map(({ nom }) => nom).join(", ")}`);

/** `acompte`: its order is opened at once, for a deposit; its id is returned. */
export async function creerRdv(
  champs: ChampsRdv,
  parId: IdPersonne,
  id: IdRdv,
  { acompte = false } = {},
): Promise<string | undefined> {
  // Derived from the appointment's id, so a repeated call with that id names the same order.
  const commandeId = acompte ? idCommandeDossier(id) : undefined;
  await ecrireDossier(
    id,
    [ficheDossier(id, { ...champs, commandeId }, parId)],
    entreeCreation(champs, parId),
  );
  return commandeId;
}

/** `avant`: what the person had before their eyes. */
export async function modifierRdv(id: IdRdv, avant: ChampsRdv, apres: ChampsRdv, parId: IdPersonne) {
  // Prices are added as they are, with no quantity: services at 5,000 and 3,000 give 8,000. These
  // totals serve the journal entry only.
  const total = ({ prestations }: ChampsRdv) => sommeDe(prestations, ({ prix }) => prix);
  const totaux = { avant: total(avant), apres: total(apres) };
  await ecrireDossier(
    id,
    modifDossier(id, { avant, apres }, parId),
    entree(parId, "rdv.modification", recitModification(apres.client.nom, totaux)),
  );
}

type Prevu = Pick<RendezVous, "_id" | "debut" | "commandeId">;

/**
 * "arrive" is left out of the type because an arrival must also name its order, which `arriveeRdv`
 * takes care of.
 */
export async function etapeRdv(
  { _id, debut }: Prevu,
  etape: Exclude<EtapeRdv["etape"], "arrive">,
  parId: IdPersonne,
) {
  const id = _id as IdRdv;
  await ecrireDossier(id, [etapeDossier(id, etape, { debut }, parId)], entree(parId, `rdv.${etape}`, id));
}

const arrivee = ({ _id, debut, commandeId }: Prevu, parId: IdPersonne) => {
  const id = _id as IdRdv;
  // An order opened earlier for a deposit is kept, so that the visit is charged where the deposit
  // lies.
  const commande = commandeId ?? idCommandeDossier(id);
  return { commande, document: etapeDossier(id, "arrive", { debut, commandeId: commande }, parId) };
};

/**
 * The client is there: the order of the visit holds its services from now on. `ressourceId`: who serves them, when nobody was
 * booked. Gives the order.
 */
export async function arriveeRdv(
  rdv: Prevu & Partial<ChampsRdv>,
  parId: IdPersonne,
  ressourceId?: string,
): Promise<string> {
  const id = rdv._id as IdRdv;
  const { commande, document } = arrivee(rdv, parId);
  // Naming who serves is stored as a change of the appointment. The casts ask for a complete `rdv`
  // here: with a `ressourceId`, the caller must pass every field of `ChampsRdv`, although the type
  // leaves them optional.
  const personne = ressourceId
    ? modifDossier(id, { avant: rdv as ChampsRdv, apres: { ...(rdv as ChampsRdv), ressourceId } }, parId)
    : [];
  await ecrireDossier(id, [...personne, document], entree(parId, "rdv.arrive", id));
  return commande;
}

export function ajouterAttente(
  champs: Champs<Attente>,
  parId: IdPersonne,
  id: IdDe<"attente">,
): Promise<Attente> {
  return creerFiche("attente", champs, entree(parId, "attente.arrivee", champs.client.nom), id);
}

/**
 * The id holds the walk-in but not the outcome, so "parti" and "pris" compete for one document and
 * a wait has a single end. `rdvId` is present only when an appointment came of it.
 */
const finAttente = (attenteId: string, issue: FinAttente["issue"], parId: IdPersonne, rdvId?: string) => ({
  documents: [
    {
      _id: `attente_fin:${attenteId}` as const,
      type: "attente_fin" as const,
      attenteId,
      issue,
      parId,
      ...(rdvId && { rdvId }),
    },
  ],
  recit: entree(parId, `attente.${issue}`, attenteId),
});

export async function partirSansAttendre(attenteId: string, parId: IdPersonne) {
  const { documents, recit } = finAttente(attenteId, "parti", parId);
  await ecrireDocuments(documents, recit);
}

/** A walk-in's visit begins: one appointment, whichever devices take them at once, since its id comes from the walk-in. */
export async function prendreAttente(
  attenteId: string,
  champs: ChampsRdv,
  parId: IdPersonne,
): Promise<string> {
  const id: IdRdv = `rdv:${cleId(attenteId)}`;
  // No order is passed, so its id follows from the appointment's, and so from the walk-in's.
  const { commande, document } = arrivee({ _id: id, debut: champs.debut }, parId);
  const fin = finAttente(attenteId, "pris", parId, id);
  // The appointment, the arrival and the end of the wait go in one call, with an entry for each;
  // written apart, a failure could leave a walk-in both served and still waiting.
  await ecrireDossier(
    id,
    [ficheDossier(id, champs as Champs<Rdv>, parId), document, ...fin.documents],
    ...[entreeCreation(champs, parId), entree(parId, "rdv.arrive", id), fin.recit],
  );
  return commande;
}
