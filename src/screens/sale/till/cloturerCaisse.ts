import { nomUtilisateur } from "@/core/access/roles";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { estConflit, horodatage } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial } from "@/core/settings/journeeCommerciale";
import {
  envoyerRapportApresFermeture,
  memoriserRapportEnAttente,
  partageRapportClotureWhatsApp,
  rapportsEmailActifs,
} from "@/devices/output/envoyerRapportCloture";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketRapportCaisse } from "@/devices/tickets/ticketRapportCaisse";
import { bilanSession, sessionsOuvertes } from "@/domain/till/bilanSession";
import { recusFermeture } from "@/domain/till/encaissementsParCompte";
import { fermerSession } from "@/writers/sales/caisse";
import { comptesSession } from "./comptesSession";

/** Leaves the databases the time to settle before the day's figures are read. */
const DELAI_RAPPORT_MS = 1_500;

export interface Comptage {
  comptees: number;
  /** Closing balance of each account that the session follows. */
  soldes: Readonly<Record<string, number>>;
  note: string;
}

/** Every open till but one, of any day and any cashier. */
export const autresSessionsOuvertes = (
  donnees: Pick<Collections, "sessions" | "fermetures">,
  sessionId: string,
): Session[] => sessionsOuvertes(donnees).filter(({ _id }) => _id !== sessionId);

/** Somebody waits for it with the drawer: a printer that refuses leaves it to the print window. */
export const imprimerRapportCaisse = (rapport: Parameters<typeof ticketRapportCaisse>[0]): Promise<void> =>
  imprimerTicket(traduire("Rapport de caisse"), ticketRapportCaisse(rapport));

/** Closes a till with its count, prints its report and, after the last till, sends the day's. */
export async function cloturerCaisse(
  session: Session,
  utilisateur: Pick<Utilisateur, "_id" | "nom">,
  { comptees, soldes, note }: Comptage,
): Promise<void> {
  const donnees = donneesLocales.getState();
  const { encaissements, lignes } = comptesSession(donnees, session, soldes);
  const bilan = bilanSession(donnees, session);
  try {
    await fermerSession(
      session._id,
      comptees,
      utilisateur._id,
      note,
      { ...soldes },
      recusFermeture(lignes, encaissements),
    );
  } catch (erreur) {
    if (!estConflit(erreur)) throw erreur;
    // Closed from another device, or by an earlier try: that closing stands, with its own count.
    await donnees.charger();
    return notifier(traduire("Cette caisse est déjà clôturée"), { ton: "info" });
  }
  void imprimerRapportCaisse({
    caissier: utilisateur.nom,
    bilan,
    fin: horodatage(),
    comptees,
    nom: (id) => nomUtilisateur(donnees, id),
    note: note || undefined,
    soldes: lignes,
  });
  const autres = autresSessionsOuvertes(donnees, session._id);
  garderRapport(session, autres, utilisateur._id);
  if (!autres.length) setTimeout(() => envoyerRapport(session, utilisateur._id), DELAI_RAPPORT_MS);
  await relireDonnees();
}

/**
 * The report of a day whose last till has closed is kept from now on: the device may be switched off before it is
 * sent, and a till forgotten since another day holds the sending back.
 */
function garderRapport({ creeLe }: Session, autres: readonly Session[], parId: string): void {
  const jour = jourCommercial(creeLe);
  if (rapportsEmailActifs() && !autres.some((autre) => jourCommercial(autre.creeLe) === jour))
    memoriserRapportEnAttente(jour, parId);
}

async function envoyerRapport({ _id, creeLe }: Session, parId: string): Promise<void> {
  const donnees = donneesLocales.getState();
  const envoi = await envoyerRapportApresFermeture(donnees, _id, parId).catch(() => undefined);
  const titres = {
    envoye: traduire("Rapport de clôture envoyé par e-mail"),
    attente: traduire("Rapport de clôture : envoi par e-mail au retour d’Internet"),
  };
  notifier(envoi ? titres[envoi.etat] : traduire("Rapport de clôture prêt"), {
    lien: {
      libelle: traduire("Envoyer sur WhatsApp"),
      href: partageRapportClotureWhatsApp(donnees, envoi?.jour ?? jourCommercial(creeLe)),
    },
  });
}
