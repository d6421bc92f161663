import type { Collections } from "@/core/data/documents/collections";
import { cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { EtapeEvenement, Evenement } from "@/core/data/documents/reservations";
import { entree } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import type { TexteStocke } from "@/core/i18n/traduire";
import { enFrancais } from "@/core/i18n/traduire";
import { idCommandeDossier } from "@/domain/bookings/dossiers";
import {
  type ChampsEvenement,
  comptesEvenement,
  type EvenementSuivi,
  noteOuverte,
} from "@/domain/bookings/evenements";
import { soldeDossier } from "@/domain/bookings/ventesDossiers";
import { netDevis } from "@/domain/documents/devis";
import { commandeParId, estCloturee, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { recitModification } from "../ecriture";
import { cloturerAvecTicket } from "../orders/cloturerAvecTicket";
import { ouvertureCommande } from "../orders/commandes";
import { DEJA_OUVERTE, type Ouverture } from "../orders/lignes";
import { preparerEspeces, type Tiroir } from "../till/caisse";
import { ecrireDossier, etapeDossier, ficheDossier, modifDossier, preparerFin } from "./dossiers";

type IdEvenement = IdDe<"evenement">;

export const entreeEvenement = ({ numero, titre }: Pick<Evenement, "numero" | "titre">, parId: IdPersonne) =>
  entree(parId, "evenement.creation", `${numero} · ${titre}`);

export async function creerEvenement(
  champs: ChampsEvenement & Pick<Evenement, "numero">,
  parId: IdPersonne,
  id: IdEvenement,
) {
  await ecrireDossier(id, [ficheDossier(id, champs, parId)], entreeEvenement(champs, parId));
}

/** `avant`: what the person had before their eyes. `valideParId`: who approved a lower price. */
export async function modifierEvenement(
  id: IdEvenement,
  { avant, apres }: { avant: ChampsEvenement; apres: ChampsEvenement },
  parId: IdPersonne,
  valideParId = parId,
) {
  const totaux = { avant: netDevis(avant), apres: netDevis(apres) };
  const recit = entree(parId, "evenement.modification", recitModification(apres.titre, totaux));
  await ecrireDossier(id, modifDossier(id, { avant, apres }, parId, valideParId), recit);
}

type Suites = Pick<EtapeEvenement, "commandeId" | "montant" | "retenue" | "motif" | "paye" | "valideParId">;

/** `avec`: what happens with the step, such as money that enters the drawer. */
export async function etapeEvenement(
  { _id: id, debut }: Pick<EvenementSuivi, "_id" | "debut">,
  { etape, parId, suites = {} }: { etape: EtapeEvenement["etape"]; parId: IdPersonne; suites?: Suites },
  avec: Ouverture = DEJA_OUVERTE,
) {
  const fait = etapeDossier(id, etape, { ...suites, debut }, parId);
  await ecrireDossier(id, [fait, ...avec.documents], entree(parId, `evenement.${etape}`, id), ...avec.recit);
}

/** Opens the order on which the event is paid, with the lines and the discount of its quote. Gives its id. */
export async function confirmerEvenement(
  evenement: EvenementSuivi,
  parId: IdPersonne,
  valideParId: IdPersonne,
): Promise<string> {
  const commandeId = evenement.commandeId ?? idCommandeDossier(evenement._id);
  await etapeEvenement(evenement, { etape: "confirme", parId, suites: { commandeId, valideParId } });
  return commandeId;
}

/** It won't take place; what was paid has been given back by then, or is kept. */
export async function annulerEvenement(evenement: EvenementSuivi, parId: IdPersonne) {
  const paye = soldeDossier(comptesEvenement(await lireListes(), evenement));
  await etapeEvenement(evenement, { etape: "annule", parId, suites: { paye } });
}

/** Closes the bill of an event that owes nothing, with its ticket, then the event itself. */
export async function terminerEvenement(donnees: Collections, evenement: EvenementSuivi, parId: IdPersonne) {
  const { _id: id, commandeId, debut } = evenement;
  const paye = soldeDossier(comptesEvenement(donnees, evenement));
  if (commandeId && commandeParId(donnees, commandeId) && !estCloturee(donnees, commandeId)) {
    await preparerFin(id, etapeDossier(id, "termine", { debut }, parId));
    await cloturerAvecTicket(await lireListes(), commandeId, parId);
  }
  await etapeEvenement(evenement, { etape: "termine", parId, suites: { paye } });
}

/** The order of what is consumed on the day; a further one once the last was paid or given up. Gives its id. */
export async function ouvrirNoteJourJ(
  donnees: Collections,
  evenement: EvenementSuivi,
  parId: IdPersonne,
): Promise<string> {
  const { _id: id, debut, noteJourJ, notes } = evenement;
  if (noteJourJ && noteOuverte(donnees, noteJourJ)) return noteJourJ;
  const suite = notes ? `-${notes + 1}` : "";
  const commandeId: IdDe<"commande"> = `${idCommandeDossier(id)}-jourj${suite}`;
  const { documents, recit } = ouvertureCommande({ tableId: TABLE_COMPTOIR, numero: 1, parId }, commandeId);
  const etape = etapeDossier(id, "jourj", { commandeId, debut }, parId);
  await ecrireDossier(
    id,
    [{ ...etape, _id: `${etape._id}${suite}` } as typeof etape, ...documents],
    entree(parId, "evenement.jourj", id),
    ...recit,
  );
  return commandeId;
}

interface MouvementCaution extends Tiroir {
  montant: number;
}

export const idMouvementCaution = (evenementId: string, sens: "entree" | "sortie") =>
  `mouvement_caisse:${sens === "entree" ? "caution" : "caution_rendue"}:${cleId(evenementId)}` as const;

const mouvementCaution = (
  { _id: evenementId }: EvenementSuivi,
  sens: "entree" | "sortie",
  motif: TexteStocke,
  mouvement: MouvementCaution,
): Ouverture =>
  preparerEspeces(
    { ...mouvement, sens, nature: "caution", motif, evenementId },
    idMouvementCaution(evenementId, sens),
  );

/** Cash that is no sale: it leaves the drawer again after the event. */
export const encaisserCaution = (evenement: EvenementSuivi, mouvement: MouvementCaution) => {
  const { numero, client } = evenement;
  const motif = enFrancais("Caution {numero} · {client}", { numero, client: client.nom });
  return etapeEvenement(
    evenement,
    { etape: "caution", parId: mouvement.parId, suites: { montant: mouvement.montant } },
    mouvementCaution(evenement, "entree", motif, mouvement),
  );
};

/** The inspection of the premises: what is kept, and why; `montant` goes back to the client. */
export const rendreCaution = (
  evenement: EvenementSuivi,
  { retenue, motif, ...mouvement }: MouvementCaution & { retenue: number; motif: TexteStocke },
) =>
  etapeEvenement(
    evenement,
    { etape: "caution_rendue", parId: mouvement.parId, suites: { retenue, ...(retenue > 0 && { motif }) } },
    mouvement.montant > 0
      ? mouvementCaution(
          evenement,
          "sortie",
          enFrancais("Caution {numero} rendue · {motif}", { numero: evenement.numero, motif }),
          mouvement,
        )
      : undefined,
  );
