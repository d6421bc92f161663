import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne, Jour } from "@/core/data/documents/formes";
import { appelPoste, ErreurApi, enteteActe, erreurHorsLigne, nouvelActe } from "@/core/device/appelServeur";
import { lirePoste } from "@/core/device/poste";
import { garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { debutJourneeCommerciale, finJourneeCommerciale } from "@/core/settings/dates";
import { creerJourDe } from "@/core/settings/fuseaux";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { comparerTextes } from "@/core/settings/textes";
import { ticketEnTexte } from "@/devices/tickets/ticketEnTexte";
import { ticketRapportCloture } from "@/devices/tickets/ticketRapportCloture";
import { rapportClotureJour, titreRapportCloture } from "@/domain/reports/rapportCloture";
import { fermetureDe } from "@/domain/till/bilanSession";

const COLONNES = 40;

/** The closing report of a business day as a message. */
export function texteRapportCloture(
  donnees: Collections,
  jour: Jour,
): { sujet: string; titre: string; texte: string } {
  const debut = debutJourneeCommerciale(jour);
  const fin = finJourneeCommerciale(jour);
  const etablissement = reglagesEtablissement();
  const rapport = rapportClotureJour(donnees, debut.toISOString(), fin.toISOString(), etablissement);
  const titre = titreRapportCloture(jour);
  return {
    sujet: `${etablissement.nom} · ${titre}`,
    titre,
    texte: ticketEnTexte(ticketRapportCloture(rapport, etablissement, { titre }), COLONNES),
  };
}

/** Link that shares the report; the stars are bold in the messaging app. */
export function partageRapportClotureWhatsApp(donnees: Collections, jour: Jour): string {
  const { sujet, texte } = texteRapportCloture(donnees, jour);
  return lienWhatsAppLibre(reglagesEtablissement().whatsapp, `*${sujet}*\n${texte}`);
}

export const rapportsEmailActifs = (): boolean =>
  lirePoste() !== null && reglagesEtablissement().emailsRapport.length > 0;

/** Gives the number of addresses that the server sent it to. `acte` names it for a next try. */
export async function envoyerRapportSoiree(
  donnees: Collections,
  jour: Jour,
  parId: IdPersonne,
  acte?: string,
): Promise<number> {
  const { sujet, texte } = texteRapportCloture(donnees, jour);
  const { envoye } = await appelPoste<{ envoye?: number }>("POST", "/v1/rapports/soiree", {
    corps: { jour, sujet, texte, parId },
    entetes: acte ? enteteActe(acte) : {},
  });
  // Another answer than the server's: the day goes on waiting.
  if (envoye === undefined) throw erreurHorsLigne();
  return envoye;
}

interface RapportEnAttente {
  jour: Jour;
  /** Who closed the last till. */
  parId: IdPersonne;
  etablissementId?: string;
  /** The server knows the next try by it: the report goes out once. */
  acte?: string;
}

const CLE_ATTENTE = "mavek_rapport_soiree_attente";

const estRapport = (valeur: unknown): valeur is RapportEnAttente => {
  const { jour, parId } = (valeur ?? {}) as Partial<RapportEnAttente>;
  return typeof jour === "string" && typeof parId === "string";
};

function lireTous(): RapportEnAttente[] {
  // One day alone is what earlier versions kept.
  const lu = lireJson(lireCle(CLE_ATTENTE));
  return (Array.isArray(lu) ? lu : [lu]).filter(estRapport);
}

const etablissementId = () => lirePoste()?.etablissement.id;
const estIci = (rapport: RapportEnAttente) =>
  (rapport.etablissementId ?? etablissementId()) === etablissementId();

/** Days of this establishment whose report is still to be sent, oldest first. */
export const lireRapportEnAttente = (): RapportEnAttente[] =>
  lireTous()
    .filter(estIci)
    .sort((a, b) => comparerTextes(a.jour, b.jour));

/** Keeps a day until its report is sent; without `parId`, forgets it. */
export function memoriserRapportEnAttente(jour: Jour, parId?: IdPersonne): void {
  const autres = lireTous().filter((rapport) => !(estIci(rapport) && rapport.jour === jour));
  const rapport = parId && { jour, parId, etablissementId: etablissementId(), acte: nouvelActe() };
  const rapports = rapport ? [...autres, rapport] : autres;
  void garderCle(CLE_ATTENTE, rapports.length ? JSON.stringify(rapports) : null);
}

/** Gives the days that went out. A refused report doesn't hold the others back; a lost connection does. */
async function envoyerEnAttente(donnees: Collections): Promise<string[]> {
  const envoyes: string[] = [];
  for (const { jour, parId, acte } of lireRapportEnAttente()) {
    try {
      await envoyerRapportSoiree(donnees, jour, parId, acte);
      memoriserRapportEnAttente(jour);
      envoyes.push(jour);
    } catch (erreur) {
      if (erreur instanceof ErreurApi && erreur.status === 0) break;
    }
  }
  return envoyes;
}

let dernierEnvoi: Promise<unknown> = Promise.resolve();

/** One pass after the other: two at once would send a report twice. */
function envoyerALaSuite(donnees: Collections): Promise<string[]> {
  const envoi = dernierEnvoi.then(() => envoyerEnAttente(donnees));
  dernierEnvoi = envoi;
  return envoi;
}

/** Once the server can be reached again. True when a report went out. */
export async function relancerRapportEnAttente(donnees: Collections): Promise<boolean> {
  if (!rapportsEmailActifs() || !lireRapportEnAttente().length) return false;
  return (await envoyerALaSuite(donnees)).length > 0;
}

/** After the last till of a business day closed. Nothing when there is no report to send. */
export async function envoyerRapportApresFermeture(
  donnees: Collections,
  sessionId: string,
  parId: IdPersonne,
): Promise<{ etat: "envoye" | "attente"; jour: Jour } | undefined> {
  const session = donnees.sessions.find(({ _id }) => _id === sessionId);
  if (!session) return undefined;
  const jourDe = creerJourDe(reglagesEtablissement());
  const jour = jourDe(session.creeLe);
  const autreOuverte = donnees.sessions.some(
    ({ _id, creeLe }) => _id !== sessionId && jourDe(creeLe) === jour && !fermetureDe(donnees, _id),
  );
  if (autreOuverte || !rapportsEmailActifs()) return undefined;
  // Kept before it is sent: the device may be switched off right after closing.
  memoriserRapportEnAttente(jour, parId);
  const envoyes = await envoyerALaSuite(donnees);
  return { etat: envoyes.includes(jour) ? "envoye" : "attente", jour };
}
