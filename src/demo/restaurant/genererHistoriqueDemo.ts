/*
 * Plans the restaurant's demo activity on one shared chronique, where jour counts days back from
 * today and times are minutes of the UTC day. For each day the arrivals are drawn and sorted, then
 * handed to prevoir as callbacks; the callback of an arrival opens the note and plans its payment
 * in turn, so a bill exists before it is paid. Tabs and deposits are planned the same way, and the
 * tab settlements read the balance inside their callback. Past days come first, then the tables
 * and orders still open now.
 */
import type { Ligne } from "@/core/data/documents/ventes";
import { type Chronique, type Note, resteNote } from "../chronique";
import { generateurAleatoire, type Tirage } from "../generateurAleatoire";
import { idDe } from "../metier";
import { PREMIER_JOUR } from "../recit";
import { nombreVentes, tresorerieDemo } from "../sectors/activitesDemo";
import { servicesDemo } from "../servicesDemo";
import { attabler, installerTable, type TableDuMoment } from "../tablesDemo";
import { demanderDepuisTables, emporter, emporterMaintenant } from "./emporterDemo";
import { reserverTables } from "./reservationsDemo";
import {
  ARDOISES_DEMO,
  DEPOTS_PREPAYES_DEMO,
  MOUVEMENTS_CAISSE_DEMO,
  REGLEMENTS_ARDOISE_DEMO,
} from "./tablesHistorique";

/** How long people wait and stay is drawn apart: changing the menu leaves it as it was. */
const GRAINE_SERVICE = 1_904;
/** Minutes of the UTC day around which people come: lunch, then the evening. */
const SERVICES = [
  { debut: 670, fin: 830, part: 0.3 },
  { debut: 1_020, fin: 1_310, part: 0.7 },
];
/**
 * Latest minute for a payment, 23:45 UTC, kept before minute 1,432, where the opening hours of the
 * restaurant end.
 */
const DERNIER_PAIEMENT = 1_425;

/** Fourteen days of the restaurant, the service under way, and the tables that are expected. */
export function genererHistoriqueDemo(chronique: Chronique): void {
  // One generator runs through the whole history, so an extra draw anywhere shifts the ones that
  // follow it.
  const tirer = generateurAleatoire(GRAINE_SERVICE);
  for (let jour = PREMIER_JOUR; jour >= 0; jour--) servirJournee(chronique, jour, tirer);
  tenirComptes(chronique);
  reserverTables(chronique);
  tresorerieDemo(chronique);
  servicesDemo(chronique, ["bar", "cuisine"]);
  // The list is a const declared further down; it can be read here because this function is called
  // only once the module has been evaluated.
  for (const table of TABLES_DU_MOMENT) installerTable(chronique, table);
  emporterMaintenant(chronique);
  demanderDepuisTables(chronique);
}

/**
 * Plans one day. Arrivals are sorted before they are numbered, so rang is the order of arrival,
 * and the special cases picked by day and rank depend on it.
 */
function servirJournee(chronique: Chronique, jour: number, tirer: Tirage) {
  const nombre = nombreVentes(chronique, jour);
  const arrivees = Array.from({ length: nombre }, (_, i) => {
    // The first 30% of the indexes go to lunch, the rest to the evening: out of 20 sales, 0 to 5
    // are lunch, and 6, at exactly 0.3, is already evening.
    const { debut, fin } = SERVICES[
      i / nombre < (SERVICES[0]?.part ?? 0) ? 0 : 1
    ] as (typeof SERVICES)[number];
    // A lunch draw of 0.5 gives 670 + 0.5 × 160 = 750, which is 12:30 UTC.
    return Math.floor(debut + tirer() * (fin - debut));
  }).sort((a, b) => a - b);
  for (const [rang, arrivee] of arrivees.entries()) {
    // A stay lasts 35 to 104 minutes: arriving at 750 with a draw of 0.5 means leaving at 750 + 35
    // + 35 = 820. It is drawn before the test below, so a skipped table still uses up its draw.
    const depart = Math.min(DERNIER_PAIEMENT, arrivee + 35 + Math.floor(tirer() * 70));
    const fin = chronique.instant(jour, depart);
    // Today's tables are laid apart, as they stand at the moment of the installation.
    if (Date.parse(fin) > chronique.maintenant) continue;
    // One arrival in eight, ranks 5, 13, 21 and so on, is an order to take away; the others sit
    // down. Both branches return a Note, so the payment below treats them alike.
    chronique.prevoir(chronique.instant(jour, arrivee), (le) => {
      const note =
        rang % 8 === 5
          ? emporter(chronique, le, fin, jour, rang, tirer)
          : attabler(chronique, le, `${jour}-${rang}`, rang * 5 + jour, tirer, jour ? [] : TABLES_DU_MOMENT);
      // One planned typing error in the whole history. It needs a second line, so that the
      // cancellation does not empty the note.
      if (jour === 8 && rang === 3 && note.lignes.length > 1)
        chronique.annuler(note, note.lignes[0] as Ligne, chronique.apres(le, 240), "Erreur de saisie");
      chronique.prevoir(fin, () => encaisser(chronique, note, fin, jour, rang));
    });
  }
}

/**
 * Settles one note, and the order counts: the discount comes first because the amounts below are
 * read from what remains, and closing comes last, just after the payment.
 */
function encaisser(chronique: Chronique, note: Note, le: string, jour: number, rang: number) {
  // Ten percent, rounded to the nearest 100: on 23,400 it is 2,340, so 2,300 is taken off. Rank 4
  // also meets the test for shared bills below, which then halves the reduced amount.
  if (jour === 11 && rang === 4)
    chronique.remettre(note, le, Math.round((resteNote(note) * 0.1) / 100) * 100, "Geste commercial");
  // Looked up by day and rank, as in "13-0" for the first arrival of day 13. Without an entry
  // clientId stays undefined and the note is paid at once.
  const ardoise = ARDOISES_DEMO[`${jour}-${rang}`];
  const clientId = ardoise && chronique.client(ardoise)._id;
  if (clientId) chronique.encaisser(note, le, { mode: "ardoise", clientId });
  // Some tables share the bill.
  else if (rang % 9 === 4 && resteNote(note) > 6_000) {
    // Half rounded up, so the first payer takes the odd unit: 7,301 is split into 3,651 and 3,650.
    // The first payment is dated slightly earlier than the second.
    const part = Math.ceil(resteNote(note) / 2);
    chronique.encaisser(note, chronique.apres(le, -60), { ...chronique.modeHabituel(), montant: part });
    chronique.encaisser(note, le);
  } else chronique.encaisser(note, le);
  chronique.solder(note, chronique.apres(le, 1));
}

/** Tabs settled, money paid in advance, cash put in and taken out. */
function tenirComptes(chronique: Chronique) {
  for (const [jour, cle, part, mode] of REGLEMENTS_ARDOISE_DEMO)
    chronique.prevoir(chronique.instant(jour, 1_150), (le) => {
      const { _id } = chronique.client(cle);
      // A share of the debt as it stands at that moment, rounded down to a multiple of 500: half
      // of 23,400 is 11,700, so 11,500 is paid. A share under 500 gives 0 and no payment is
      // recorded.
      const montant = Math.floor((chronique.compte(_id).du * part) / 500) * 500;
      if (montant > 0) chronique.regler(le, _id, montant, mode);
    });
  for (const [jour, cle, montant, mode, reservationId] of DEPOTS_PREPAYES_DEMO)
    chronique.prevoir(chronique.instant(jour, 1_100), (le) => {
      // Money tied to a reservation is an "acompte", otherwise a "prepaiement"; an operator is
      // given only for the mode "momo".
      const nature = reservationId ? "acompte" : "prepaiement";
      const operateur = mode === "momo" ? "mtn" : undefined;
      chronique.regler(le, chronique.client(cle)._id, montant, mode, { nature, reservationId, operateur });
    });
  const { nom } = chronique.membre("serveur");
  for (const [jour, sens, nature, montant, motif, minute, approuve] of MOUVEMENTS_CAISSE_DEMO)
    chronique.prevoir(chronique.instant(jour, minute), (le) => {
      // For a salary advance the first name of the waiter is glued to the motif, whose text must
      // therefore end with its own space, and the employee is linked by an id derived from the
      // full name.
      const avance = nature === "avance";
      chronique.mouvementCaisse(
        le,
        {
          sens,
          nature,
          montant,
          motif: avance ? motif + nom.split(" ")[0] : motif,
          ...(avance && { employeId: idDe("employe", nom) }),
        },
        approuve,
      );
    });
}

/** Who sits where at the moment of the installation. */
const TABLES_DU_MOMENT: readonly TableDuMoment[] = [
  {
    table: "Table 2",
    depuis: 74,
    etat: "servie",
    additionDemandee: true,
    commande: { "Bière blonde 65 cl": 4, "Poulet DG": 2, "Plantains frits": 1 },
  },
  {
    table: "Terrasse 1",
    depuis: 52,
    etat: "servie",
    serveur: 1,
    nom: "Anniversaire de Carole",
    commande: { "Cola 33 cl": 2, "Poisson braisé (bar)": 2 },
  },
  { table: "Table 5", depuis: 45, etat: "servie", commande: { "Bière ambrée 65 cl": 2, "Porc braisé": 1 } },
  {
    table: "Table 5",
    depuis: 33,
    etat: "servie",
    numero: 2,
    nom: "Chemise bleue",
    commande: { "Soda pamplemousse": 1, Frites: 1 },
  },
  {
    table: "Terrasse 3",
    depuis: 24,
    etat: "prete",
    serveur: 1,
    commande: { "Eau minérale": 2, "Poulet braisé": 1, "Brochettes de soya (x5)": 1 },
  },
  {
    table: "Table 4",
    depuis: 19,
    etat: "servie",
    serveur: 1,
    commande: { "Jus de foléré": 2 },
    aLaCaisse: { "Ndolé crevettes": 1, Miondo: 2 },
  },
  {
    table: "Salon VIP",
    depuis: 16,
    etat: "preparation",
    commande: { "Bouteille de whisky": 1, "Ailes de poulet": 3, "Chicha menthe": 1 },
  },
  {
    table: "Table 7",
    depuis: 4,
    serveur: 1,
    commande: { Mojito: 2, "Brochettes de soya (x5)": 1, Frites: 1 },
  },
  { table: "Bar 1", depuis: 2, commande: { "Bière stout 60 cl": 2 } },
];
