import type { Collections } from "@/core/data/documents/collections";
import type { BlocClient } from "@/core/data/documents/commun";
import { indexer, indexerParId, memoriserListes, plusRecent } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";

const FINS_ATTENTE_RDV = new Set(["annule", "absent", "arrive"]);

/** Counter orders that an appointment to come, an event, a stay or a running game follows: nobody parked them. */
export const commandesAutresModules = memoriserListes(
  ({ rdvs, rdvEtapes, evenementEtapes, sejourEtapes, seances, seanceEtapes }): ReadonlySet<string> => {
    const etapesRdv = indexer(rdvEtapes, "rdvId");
    const etapesSeance = indexer(seanceEtapes, "seanceId");
    const ids = [
      ...rdvs
        .filter(({ _id }) => !etapesRdv.get(_id)?.some(({ etape }) => FINS_ATTENTE_RDV.has(etape)))
        .map(({ commandeId }) => commandeId),
      ...evenementEtapes.filter(({ etape }) => etape === "confirme").map(({ commandeId }) => commandeId),
      ...sejourEtapes.map(({ commandeId }) => commandeId),
      ...seances
        .filter(({ _id }) => !etapesSeance.get(_id)?.some(({ etape }) => etape === "fin"))
        .map(({ commandeId }) => commandeId),
    ];
    return new Set(ids.filter((id) => id !== undefined));
  },
);

/** The client of the appointment that an order belongs to. */
export function clientRendezVous(
  { rdvs, rdvModifs, rdvEtapes }: Collections,
  commandeId: string,
): BlocClient | undefined {
  const arrivee = indexer(rdvEtapes, "commandeId").get(commandeId)?.[0];
  const rdv = arrivee
    ? indexerParId(rdvs).get(arrivee.rdvId)
    : indexer(rdvs, "commandeId").get(commandeId)?.[0];
  if (!rdv) return undefined;
  return (plusRecent(indexer(rdvModifs, "rdvId").get(rdv._id)) ?? rdv).client;
}

/** What an event's order of the day is called among the parked carts; nothing for any other order. */
export function libelleNoteJourJ(
  { evenements, evenementModifs, evenementEtapes }: Collections,
  commandeId: string,
): string | undefined {
  const note = indexer(evenementEtapes, "commandeId")
    .get(commandeId)
    ?.find(({ etape }) => etape === "jourj");
  if (!note) return undefined;
  const evenement = indexerParId(evenements).get(note.evenementId);
  if (!evenement) return traduire("Note du jour J");
  const { titre } = plusRecent(indexer(evenementModifs, "evenementId").get(evenement._id)) ?? evenement;
  return traduire("{numero} · {titre} — note du jour J", { numero: evenement.numero, titre });
}
