import { nomUtilisateur } from "@/core/access/roles";
import type { Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { estConflit, horodatage } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial } from "@/core/settings/dates";
import {
  envoyerRapportApresFermeture,
  memoriserRapportEnAttente,
  partageRapportClotureWhatsApp,
  rapportsEmailActifs,
} from "@/devices/output/envoyerRapportCloture";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketRapportCaisse } from "@/devices/tickets/ticketRapportCaisse";
import { bilanSession, mouvementsConnus, sessionsOuvertes } from "@/domain/till/bilanSession";
import { recusFermeture } from "@/domain/till/encaissementsParCompte";
import { fermerSession } from "@/writers/till/caisse";
import { comptesSession } from "./comptesSession";

/** Leaves the databases the time to settle before the day's figures are read. */
const DELAI_RAPPORT_MS = 1_500;

export interface Comptage {
  comptees: number;
  /** Closing balance of each account that the session follows. */
  soldes: Readonly<Record<string, number>>;
  note: string;
}

/** The other tills that the same business day waits for. */
export function autresSessionsOuvertes(donnees: Collections, { _id, creeLe }: Session): Session[] {
  const jour = jourCommercial(creeLe);
  return sessionsOuvertes(donnees).filter(
    (autre) => autre._id !== _id && jourCommercial(autre.creeLe) === jour,
  );
}

/** Somebody waits for it with the drawer: a printer that refuses leaves it to the print window. */
export const imprimerRapportCaisse = (rapport: Parameters<typeof ticketRapportCaisse>[0]): Promise<void> =>
  imprimerTicket(traduire("Rapport de caisse"), ticketRapportCaisse(rapport));

/** Closes a till with its count, prints its report and, after the last till of its day, sends the day's. */
export async function cloturerCaisse(
  session: Session,
  parId: IdPersonne,
  { comptees, soldes, note }: Comptage,
): Promise<void> {
  const donnees = donneesLocales.getState();
  const { encaissements, lignes } = comptesSession(donnees, session, soldes);
  const bilan = bilanSession(donnees, session);
  const nom = (id: string) => nomUtilisateur(donnees, id);
  try {
    await fermerSession(
      {
        sessionId: session._id,
        especesComptees: comptees,
        note,
        soldes: { ...soldes },
        encaisse: recusFermeture(lignes, encaissements),
        connus: mouvementsConnus(bilan),
      },
      parId,
    );
  } catch (erreur) {
    if (!estConflit(erreur)) throw erreur;
    // Somebody else closed it: that closing stands, with its own count.
    await donnees.charger();
    return notifier(traduire("Cette caisse est déjà clôturée"), { ton: "info" });
  }
  void imprimerRapportCaisse({
    caissier: nom(session.caissierId),
    bilan,
    fin: horodatage(),
    comptees,
    nom,
    note: note || undefined,
    soldes: lignes,
  });
  if (!autresSessionsOuvertes(donnees, session).length) {
    // Kept from now on: the device may be switched off before it is sent.
    if (rapportsEmailActifs()) memoriserRapportEnAttente(jourCommercial(session.creeLe), parId);
    setTimeout(() => envoyerRapport(session, parId), DELAI_RAPPORT_MS);
  }
  await relireDonnees();
}

async function envoyerRapport({ _id, creeLe }: Session, parId: IdPersonne): Promise<void> {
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
