import type { Collections } from "@/core/data/documents/collections";
import type { BlocClient, IdDe } from "@/core/data/documents/commun";
import { indexer, indexerParId, memoriserListes } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import {
  champsDossier,
  dossierDeCommande,
  type GenreDossier,
  genreDossier,
  type IdDossier,
  lireDossier,
} from "./dossiers";

const FINS_ATTENTE_RDV = new Set(["annule", "absent", "arrive"]);
const FINS = new Set(["annule", "absent", "termine", "depart", "retire"]);

interface Etape {
  etape: string;
  commandeId?: string | undefined;
}

/** Orders of bookings that haven't come to their end. */
const commandesEnCours = <E extends Etape, L extends keyof E>(etapes: readonly E[], lien: L) => {
  const finis = new Set(etapes.filter(({ etape }) => FINS.has(etape)).map((etape) => etape[lien]));
  return etapes.filter((etape) => !finis.has(etape[lien])).map(({ commandeId }) => commandeId);
};

/** Counter orders that an appointment to come, an event, a stay, a job or a running game follows: nobody parked them. */
export const commandesAutresModules = memoriserListes((donnees): ReadonlySet<string> => {
  const { rdvs, rdvEtapes, evenementEtapes, sejourEtapes, travailEtapes, seances, seanceEtapes } = donnees;
  const etapesRdv = indexer(rdvEtapes, "rdvId");
  const etapesSeance = indexer(seanceEtapes, "seanceId");
  const ids = [
    ...rdvs
      .filter(({ _id }) => !etapesRdv.get(_id)?.some(({ etape }) => FINS_ATTENTE_RDV.has(etape)))
      .map(({ commandeId }) => commandeId),
    ...commandesEnCours(
      evenementEtapes.filter(({ etape }) => etape !== "jourj"),
      "evenementId",
    ),
    ...commandesEnCours(sejourEtapes, "sejourId"),
    ...commandesEnCours(travailEtapes, "travailId"),
    ...seances
      .filter(({ _id }) => !etapesSeance.get(_id)?.some(({ etape }) => etape === "fin"))
      .map(({ commandeId }) => commandeId),
  ];
  return new Set(ids.filter((id) => id !== undefined));
});

/** The client of a booking, by its order. */
export function clientDossier(donnees: Collections, commandeId: string): BlocClient | undefined {
  const id = dossierDeCommande(donnees, commandeId);
  const dossier = id && lireDossier<GenreDossier>(donnees, id);
  return dossier && champsDossier(genreDossier(id), dossier).client;
}

const deGenre = <G extends GenreDossier>(id: IdDossier | undefined, genre: G): id is IdDe<G> =>
  !!id && genreDossier(id) === genre;

/** A game, by the one that it was begun on. */
function libelleSeance({ seances, ressources }: Collections, commandeId: string): string | undefined {
  const seance = indexer(seances, "commandeId").get(commandeId)?.[0];
  return seance && joindre(indexerParId(ressources).get(seance.posteId)?.nom ?? "?", seance.client);
}

/** What a booking or a game is called where its order stands among others; nothing for any other order. */
export function libelleDossier(donnees: Collections, commandeId: string): string | undefined {
  const id = dossierDeCommande(donnees, commandeId);
  const client = clientDossier(donnees, commandeId)?.nom ?? "";
  if (deGenre(id, "evenement")) {
    const dossier = lireDossier(donnees, id);
    if (!dossier) return traduire("Note du jour J");
    const { numero } = dossier.base;
    const { titre } = champsDossier("evenement", dossier);
    return dossier.etapes.some((etape) => etape.etape === "jourj" && etape.commandeId === commandeId)
      ? traduire("{numero} · {titre} — note du jour J", { numero, titre })
      : joindre(numero, titre);
  }
  if (deGenre(id, "sejour")) {
    const dossier = lireDossier(donnees, id);
    const chambreId = dossier && champsDossier("sejour", dossier).chambreId;
    return joindre(indexerParId(donnees.ressources).get(chambreId ?? "")?.nom ?? "?", client);
  }
  if (deGenre(id, "travail")) {
    const dossier = lireDossier(donnees, id);
    return dossier && joindre(dossier.base.numero, champsDossier("travail", dossier).objet, client);
  }
  return id ? traduire("Rendez-vous de {client}", { client }) : libelleSeance(donnees, commandeId);
}

/** The same while the end of the booking is still to come: until then its order takes articles and advances. */
export const dossierEnCours = (donnees: Collections, commandeId: string): string | undefined =>
  commandesAutresModules(donnees).has(commandeId) ? libelleDossier(donnees, commandeId) : undefined;
