import { baseOperations } from "@/core/data/bases";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { typeId } from "@/core/data/documents/commun";
import type { ReglementPaie } from "@/core/data/documents/personnel";
import type { BonDemandeAchat } from "@/core/data/documents/stock";
import type { Ligne, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { ecrireDocuments, nomAppareil } from "@/core/data/ecrireDocument";
import { indexer } from "@/core/data/listes";
import { lireEcarts, parcourirDisputes } from "@/core/data/versionsEcartees";
import { dossierDeCommande } from "@/domain/bookings/dossiers";
import { ticketEvince } from "@/domain/payments/ticketDeCommande";
import { lireNote, type Repere } from "@/replication/reperes";
import { ecrireEnLot } from "./ecriture";

/** Two tills may settle the same bill. */
async function classerTicket(ticket: Ticket): Promise<void> {
  await ecrireDocuments([ticketEvince(ticket)]);
  const { commandeId, caissierId } = ticket;
  // The bill of a booking is first brought in line with it, which completes its tickets too.
  if (dossierDeCommande(donneesLocales.getState(), commandeId)) return;
  await rendreLignesVendues(commandeId);
  const { completerTickets } = await import("./orders/cloturerAvecTicket");
  await completerTickets(donneesLocales.getState(), commandeId, caissierId);
}

/** What the ticket that holds has sold stands on its bill before anything is added to it, whichever till hears of it first. */
async function rendreLignesVendues(commandeId: string): Promise<void> {
  const lignes = indexer(donneesLocales.getState().lignes, "commandeId").get(commandeId) ?? [];
  const ecarts = await lireEcarts({ keys: lignes.map(({ _id }) => _id) });
  for (const { gardee, ecartee } of ecarts)
    if ((ecartee as Ligne).prix !== (gardee as Ligne).prix) await classerLigne(ecartee as Ligne);
  if (ecarts.length) await relireDonnees();
}

/** Each may have paid the same expense, or given back the same deposit: both drawers are lighter. */
const classerMouvement = ({ _rev, ...mouvement }: MouvementCaisse) =>
  ecrireEnLot([{ ...mouvement, _id: `${mouvement._id}:${mouvement.sessionId}` }]);

/**
 * The same salary sent twice. One that left a drawer is told by its cash movement, and two notes of one transfer have its
 * reference.
 */
async function classerSalaire({ _rev, ...reglement }: ReglementPaie, garde: ReglementPaie): Promise<void> {
  const { _id, mouvementCaisseId, reference, creeLe } = reglement;
  if (mouvementCaisseId || (reference && reference === garde.reference)) return;
  await ecrireEnLot([{ ...reglement, _id: `${_id}:${creeLe}` }]);
}

/** Both ordered what the staff asked for: either order may be given up, and the request stays ordered. */
const classerLien = ({ _rev, ...lien }: BonDemandeAchat) =>
  ecrireEnLot([{ ...lien, _id: `${lien._id}:${lien.bonId}` }]);

/** Two devices may end the same game, each at its own time. */
async function classerLigne({ _rev, ...ligne }: Ligne): Promise<void> {
  const { reprendreFinVendue } = await import("./workshop/seances");
  await reprendreFinVendue(donneesLocales.getState(), ligne);
}

interface Classement {
  /** Tells two documents apart. */
  champ: "numero" | "creeLe" | "prix" | "bonId";
  classer: (ecarte: never, garde: never) => Promise<unknown>;
  /** By any device, not only the one that wrote it: a drawer may be counted before that one is back. */
  partout?: boolean;
}

const CLASSEMENTS: Readonly<Record<string, Classement | undefined>> = {
  ligne: { champ: "prix", classer: classerLigne },
  ticket: { champ: "numero", classer: classerTicket },
  mouvement_caisse: { champ: "creeLe", classer: classerMouvement, partout: true },
  demande_achat_bon: { champ: "bonId", classer: classerLien },
  paie_reglement: { champ: "creeLe", classer: classerSalaire },
};

interface Note extends Repere {
  sequence: number;
}

/**
 * Files again what this device wrote while out of touch, under ids at which replication keeps another device's document.
 * Goes on from where it was last done: the power may go as soon as the other document has arrived.
 */
export async function classerEvinces(): Promise<void> {
  const note = await lireNote<Note>(baseOperations, { _id: "_local/evinces", sequence: 0 });
  for await (const { ids, sequence } of parcourirDisputes(baseOperations, note.sequence)) {
    const disputes = ids.filter((id) => CLASSEMENTS[typeId(id)]);
    const ecarts = disputes.length ? await lireEcarts({ keys: disputes }) : [];
    for (const { gardee, ecartee } of ecarts) {
      const classement = CLASSEMENTS[typeId(ecartee._id)];
      const lire = (document: object) =>
        classement && (document as Partial<Ticket & Ligne & BonDemandeAchat>)[classement.champ];
      // The same act that a power cut has made this device write again is none of another.
      const dispute =
        (classement?.partout || ecartee.appareil === nomAppareil()) && gardee.appareil !== ecartee.appareil;
      if (dispute && lire(ecartee) !== lire(gardee))
        await classement?.classer(ecartee as never, gardee as never);
    }
    note.sequence = sequence;
    note._rev = (await baseOperations.put(note)).rev;
  }
}
