/** What a ticket sold: nothing else reads its rows back into lines. */

import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, LigneTicket, Ticket } from "@/core/data/documents/ventes";
import { indexer, memoriser, quantitesParLigne } from "@/core/data/listes";
import { arrondiQuantite } from "@/core/settings/nombres";
import { texteOptions } from "@/domain/catalogue/options";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { groupeCommandes } from "./commandes";

/** The id of a line that is sold again, once, whichever device hears first that it was. */
export const idRevendue = <I extends string>(ligneId: I): `${I}:vendue` => `${ligneId}:vendue`;

type Emis = Pick<Ticket, "_id" | "commandes" | "lignes">;

/** Without the label that a ticket prints after it. */
export function nomImprime({ nom, options }: Ligne): string {
  const choix = texteOptions(options);
  return choix ? `${nom} (${choix})` : nom;
}

/** The label after the name is in the language of the till that printed it. */
const estNommee = (rangee: LigneTicket, prix: number, nom: string): boolean =>
  rangee.prix === prix && (rangee.nom === nom || rangee.nom.startsWith(`${nom} · `));

/** Whether a ticket has sold an article that came back, at whatever price. */
export const nommeArticle = (ticket: Pick<Ticket, "lignes">, { nom }: { nom: string }): boolean =>
  ticket.lignes.some((rangee) => rangee.nom.startsWith(nom));

/** Whether a ticket has sold an article like this one, whichever line it stood on. */
export const vendPareil = (ticket: Pick<Ticket, "lignes">, ligne: Ligne): boolean =>
  ticket.lignes.some((rangee) => estNommee(rangee, ligne.prix, nomImprime(ligne)));

interface Rangee {
  ticket: Emis;
  rangee: LigneTicket;
  reste: number;
}

interface Candidate {
  ligne: Ligne;
  nom: string;
  annulee: boolean;
  reste: number;
}

type Rapprochement = (une: Rangee, ligne: Candidate) => boolean;

const notee: Rapprochement = ({ rangee }, { ligne }) =>
  !!rangee.de?.some((id) => id === ligne._id || idRevendue(id) === ligne._id);
const pareille: Rapprochement = ({ rangee }, { ligne, nom }) =>
  estNommee(rangee, ligne.prix, nom) &&
  (!ligne.series?.length || ligne.series.some(({ numero }) => rangee.series?.includes(numero)));
const entiere: Rapprochement = (une, ligne) => une.reste === ligne.reste && pareille(une, ligne);

/**
 * A line that was cancelled may stand again under another id: what stands was sold first. Older tickets don't note their
 * lines, which their rows name.
 */
const RAPPROCHEMENTS: readonly Rapprochement[] = [false, true].flatMap((annulee) =>
  [notee, entiere, pareille].map(
    (rapproche): Rapprochement =>
      (une, ligne) =>
        ligne.annulee === annulee && rapproche(une, ligne),
  ),
);

/** Shares the rows of all the tickets of a bill out among its lines, each with its quantity there. */
function partager(
  lignes: readonly Ligne[],
  annulees: { has: (ligneId: string) => boolean },
  tickets: readonly Emis[],
): ReadonlyMap<string, readonly Ligne[]> {
  const candidates = lignes.flatMap((ligne): Candidate | [] =>
    ligne.parentId
      ? []
      : { ligne, nom: nomImprime(ligne), annulee: annulees.has(ligne._id), reste: ligne.qte },
  );
  const rangees = tickets.flatMap((ticket) =>
    ticket.lignes.map((rangee): Rangee => ({ ticket, rangee, reste: rangee.qte })),
  );
  const vendues = new Map(tickets.map(({ _id }) => [_id, new Map<Ligne, number>()]));
  for (const rapproche of RAPPROCHEMENTS)
    for (const une of rangees)
      for (const candidate of candidates) {
        if (!une.reste) break;
        const { ligne } = candidate;
        if (
          !candidate.reste ||
          !une.ticket.commandes.includes(ligne.commandeId) ||
          !rapproche(une, candidate)
        )
          continue;
        const qte = Math.min(une.reste, candidate.reste);
        une.reste = arrondiQuantite(une.reste - qte);
        candidate.reste = arrondiQuantite(candidate.reste - qte);
        const siennes = vendues.get(une.ticket._id);
        siennes?.set(ligne, arrondiQuantite((siennes.get(ligne) ?? 0) + qte));
      }
  return new Map(
    Array.from(vendues, ([id, siennes]) => [
      id,
      candidates.flatMap(({ ligne }) => {
        const qte = siennes.get(ligne);
        if (!qte) return [];
        return qte === ligne.qte ? ligne : { ...ligne, qte };
      }),
    ]),
  );
}

/** What was shared out of each bill, by its orders, while these lists are the same. */
const partages = memoriser(
  (..._listes: readonly (readonly unknown[])[]) => new Map<string, ReturnType<typeof partager>>(),
);

const lignesDe = ({ lignes }: Collections, commandes: readonly string[]) =>
  commandes.flatMap((id) => indexer(lignes, "commandeId").get(id) ?? []);

/** The lines that a ticket sold, each with its quantity there, cancelled ones included. */
export function lignesVendues(
  donnees: Collections,
  ticket: Emis & Pick<Ticket, "commandeId">,
): readonly Ligne[] {
  const { lignes, annulations, tickets } = donnees;
  const commandes = [...new Set([...groupeCommandes(donnees, ticket.commandeId), ...ticket.commandes])];
  const connus = partages(lignes, annulations, tickets);
  const cle = commandes.join();
  const annulees = indexer(annulations, "ligneId");
  let addition = connus.get(cle);
  if (!addition) {
    addition = partager(lignesDe(donnees, commandes), annulees, ticketsAddition(tickets, commandes));
    connus.set(cle, addition);
  }
  // One that gave way to the ticket of another till is told by itself.
  return (
    addition.get(ticket._id) ??
    partager(lignesDe(donnees, commandes), annulees, [ticket]).get(ticket._id) ??
    []
  );
}

/** Lines that a ticket had sold and that were cancelled by an instant, whatever became of its bill since. */
export function venduesAnnulees(
  { lignes, annulations, tickets }: Collections,
  ticket: Ticket,
  instant: string,
): readonly Ligne[] {
  const jusqua = <D extends { creeLe: string; commandeId: string }>(liste: readonly D[]) =>
    ticket.commandes
      .flatMap((id) => indexer(liste, "commandeId").get(id) ?? [])
      .filter(({ creeLe }) => creeLe <= instant);
  const annulees = new Set(jusqua(annulations).map(({ ligneId }) => ligneId));
  const emis = ticket.doublonDe ? [ticket] : jusqua(tickets).filter(({ doublonDe }) => !doublonDe);
  const vendues = partager(jusqua(lignes), annulees, emis).get(ticket._id) ?? [];
  return vendues.filter(({ _id }) => annulees.has(_id));
}

/** What is left of some lines that tickets haven't sold. */
export function lignesInvendues(
  donnees: Collections,
  lignes: readonly Ligne[],
  tickets: readonly Ticket[],
): Ligne[] {
  const vendues = quantitesParLigne(
    tickets.flatMap((ticket) =>
      lignesVendues(donnees, ticket).map(({ _id: ligneId, qte }) => ({ ligneId, qte })),
    ),
  );
  return lignes.flatMap((ligne) => {
    const qte = arrondiQuantite(ligne.qte - (vendues.get(ligne._id) ?? 0));
    return ligne.parentId || qte <= 0 ? [] : { ...ligne, qte };
  });
}
