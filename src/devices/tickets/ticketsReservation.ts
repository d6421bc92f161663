/*
 * Lays out the receipts of goods put aside, of an event and of a stay. The three data types extend
 * one base, so they share the same heading, client and cashier lines, and the same account
 * section, where `blocsCompte` derives what was paid and what is left from the list of payments.
 * Each receipt then adds its own lines around these. The event receipt goes through
 * `blocsPresents` because some of its parts may be absent; the other two simply spread lists that
 * are there in full.
 */
import type { Jour } from "@/core/data/documents/formes";
import { sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, formaterDateHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import { dateAMidi } from "@/core/settings/jours";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre, preciser } from "@/core/settings/textes";
import type { RangeeVendue } from "@/domain/catalogue/articleCompte";
import {
  type BlocTicket,
  blocCentre,
  blocLigne,
  blocsPresents,
  blocTexte,
  SEPARATEUR_TICKET,
} from "./blocTicket";
import { blocArticles, enteteTicket, montantDeduit, montantTicket, nomEtTelephone } from "./enteteTicket";

/** `mode` is a label; below 0, it was given back. Oldest first. */
export interface VersementRecu {
  date: string;
  mode: string;
  /**
   * Summed with its sign, so -500 lowers what counts as paid by 500.
   */
  montant: number;
  /** Put on the client's tab: still to be settled. */
  ardoise?: boolean;
}

interface RecuReservation {
  numero: string;
  client: string;
  telephone?: string;
  caissier: string;
  lignes: readonly RangeeVendue[];
  /**
   * Printed as given, not worked out from the lines; 0 or absent prints no discount.
   */
  remise?: number;
  /**
   * Payments are set against this amount as it stands: `remise` is not taken off it again.
   */
  total: number;
}

const enteteRecu = (titre: string): BlocTicket[] => [
  ...enteteTicket(reglagesEtablissement()),
  SEPARATEUR_TICKET,
  blocCentre(titre, true),
];

const ligneClient = (recu: RecuReservation): BlocTicket =>
  blocTexte(traduire("Client : {client}", { client: nomEtTelephone(recu) }));
const ligneCaisse = ({ caissier }: RecuReservation): BlocTicket =>
  blocTexte(traduire("Caisse : {caissier}", { caissier }));

/** Articles, total, what was paid and what is left. */
function blocsCompte(
  { lignes, remise = 0, total }: RecuReservation,
  versements: readonly VersementRecu[],
  libelleReste: string,
): BlocTicket[] {
  // Includes what went on the tab. With a `total` of 10000 and payments of 3000 in cash, 2000 on
  // the tab and -500 given back, `paye` is 4500, of which 2000 is on the tab: 2500 shows as
  // already paid and 5500 as left.
  const paye = sommeMontants(versements);
  const ardoise = Math.min(paye, sommeMontants(versements.filter((versement) => versement.ardoise)));
  // What is left stops at 0: 12000 paid on a `total` of 10000 does not print -2000.
  return blocsPresents(
    SEPARATEUR_TICKET,
    blocArticles(lignes),
    remise > 0 && blocLigne(traduire("Remise"), montantDeduit(remise)),
    blocLigne(traduire("TOTAL"), formaterMontant(total), true),
    SEPARATEUR_TICKET,
    versements.map(({ date, mode, montant }) =>
      blocLigne(
        `${formaterDate(date, { day: "2-digit", month: "2-digit" })} · ${mode}`,
        montantTicket(montant),
      ),
    ),
    blocLigne(traduire("Déjà versé"), formaterMontant(paye - ardoise)),
    ardoise > 0 && blocLigne(traduire("Mis sur ardoise"), formaterMontant(ardoise)),
    blocLigne(libelleReste, formaterMontant(Math.max(0, total - paye)), true),
  );
}

export interface RecuMiseDeCote extends RecuReservation {
  date: string;
  /** Day by which it must be paid. */
  echeance: Jour;
  versements: readonly VersementRecu[];
}

export const ticketMiseDeCote = (recu: RecuMiseDeCote): BlocTicket[] => [
  ...enteteRecu(traduire("MISE DE CÔTÉ {numero}", { numero: recu.numero })),
  blocCentre(formaterDateHeure(recu.date)),
  ligneClient(recu),
  ligneCaisse(recu),
  ...blocsCompte(recu, recu.versements, traduire("Reste à verser")),
  blocTexte(traduire("À solder au plus tard le {date}", { date: dateLongue(recu.echeance) }), true),
  SEPARATEUR_TICKET,
  blocCentre(traduire("Les articles restent réservés jusqu’à cette date.")),
  blocCentre(traduire("Gardez ce reçu, il sera demandé au retrait.")),
];

export interface RecuEvenement extends RecuReservation {
  titre: string;
  salle: string;
  quand: string;
  versements: readonly VersementRecu[];
  /** First instalment not yet paid in full, with what is still due on it. */
  prochaine?: { date: Jour; montant: number };
  /**
   * When 0 or absent, nothing is printed about the deposit, even if `cautionRendue` is filled in.
   */
  caution?: number;
  cautionRecue?: boolean;
  /** What was given back of it and kept, once the premises were inspected. */
  cautionRendue?: string | undefined;
}

export function ticketEvenement(recu: RecuEvenement): BlocTicket[] {
  const { prochaine, caution, cautionRecue, cautionRendue } = recu;
  // Built first because two of the wordings below share it. Its fallback of 0 is not printed, as
  // the deposit line needs a `caution` other than 0.
  const montantCaution = { montant: formaterMontant(caution ?? 0) };
  // The deposit line follows its latest state: `cautionRendue` wins over `cautionRecue`, which
  // only chooses between the wordings for a deposit received and one still expected.
  return blocsPresents(
    enteteRecu(traduire("ÉVÉNEMENT {numero}", { numero: recu.numero })),
    blocCentre(recu.titre),
    blocTexte(joindre(recu.salle, recu.quand)),
    ligneClient(recu),
    ligneCaisse(recu),
    blocsCompte(recu, recu.versements, traduire("Reste à verser")),
    prochaine &&
      blocTexte(
        traduire("Prochain versement : {montant} le {date}", {
          montant: formaterMontant(prochaine.montant),
          date: formaterDate(dateAMidi(prochaine.date), { day: "numeric", month: "long" }),
        }),
        true,
      ),
    caution &&
      blocTexte(
        cautionRendue
          ? preciser(traduire("Caution"), cautionRendue)
          : cautionRecue
            ? traduire("Caution reçue, rendue après l’état des lieux : {montant}", montantCaution)
            : traduire("Caution, rendue après l’état des lieux : {montant}", montantCaution),
      ),
    SEPARATEUR_TICKET,
    blocCentre(traduire("Merci de votre confiance !")),
  );
}

export interface NoteSejour extends RecuReservation {
  chambre: string;
  /** Texts, as are departures. */
  arrivee: string;
  depart: string;
  /**
   * Named differently from the `versements` of the other receipts, hence the separate payments
   * argument of `blocsCompte`.
   */
  paiements: readonly VersementRecu[];
}

export const ticketSejour = (note: NoteSejour): BlocTicket[] => [
  ...enteteRecu(traduire("NOTE DE SÉJOUR {numero}", { numero: note.numero })),
  ligneClient(note),
  blocTexte(`${note.chambre} · ${note.arrivee} → ${note.depart}`),
  ligneCaisse(note),
  ...blocsCompte(note, note.paiements, traduire("Reste à régler")),
  SEPARATEUR_TICKET,
  blocCentre(traduire("Merci de votre séjour !")),
];
