/*
 * Schedules the openings and closings of a till over the days of a demo history, and writes the
 * records of both. `ouvrir` leaves its session on the chronicle, where `fermer` picks it up and
 * clears it, so the two must run in turn. The balances that a closing expects for the followed
 * accounts come back through `soldes` and start the next day.
 */
import type { Fermeture, Session } from "@/core/data/documents/caisse";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { comptesSuivisEnSolde, repartirSoldes, soldesDeclares } from "@/domain/payments/canaux";
import { bilanSession } from "@/domain/till/bilanSession";
import {
  encaissementsParCompte,
  lignesComptesSession,
  recusFermeture,
} from "@/domain/till/encaissementsParCompte";
import { entreeFermetureCaisse, entreeOuvertureCaisse } from "@/writers/till/caisse";
import type { Chronique } from "./chronique";
import { PREMIER_JOUR } from "./recit";

/** What the phones of the till held when the history begins. */
export const SOLDES_DEPART: Readonly<Record<string, number>> = { mtn: 85_000, orange: 40_000 };

/** Opens the till every morning and closes it every evening with its count; that of the day stays open. */
export function tenirCaisse(chronique: Chronique): void {
  const { horaires, fond, ecarts = {}, notes = {} } = chronique.catalogue.metier.activite;
  // Shared by the scheduled callbacks: an opening reads it when it runs, not when it is scheduled,
  // so it sees what the closing before it left.
  let soldes = SOLDES_DEPART;
  for (let jour = PREMIER_JOUR; jour >= 0; jour--) {
    chronique.prevoir(chronique.instant(jour, horaires[0]), (le) => ouvrir(chronique, le, fond, soldes));
    if (jour === 0) return;
    chronique.prevoir(chronique.instant(jour, horaires[1]), (le) => {
      // A day without an entry in `ecarts` is counted exactly.
      soldes = soldesDeclares(fermer(chronique, le, ecarts[jour] ?? 0, notes[jour]));
    });
  }
}

function ouvrir(
  chronique: Chronique,
  le: string,
  fondInitial: number,
  soldes: Readonly<Record<string, number>>,
) {
  const { caissier, catalogue } = chronique;
  const { tresorerie, parametres } = catalogue.parametres;
  const suivis = comptesSuivisEnSolde(moyensPaiement(tresorerie), parametres?.pays ?? "CM");
  // Keeps the followed accounts only: one without a known balance starts at 0, and a balance whose
  // account is not followed is dropped.
  const depart = Object.fromEntries(suivis.map(({ cle }) => [cle, soldes[cle] ?? 0]));
  chronique.session = chronique.noter<Session>("session", chronique.cle(), le, {
    caissierId: caissier,
    fondInitial,
    ...repartirSoldes(depart),
  });
  chronique.journal(le, entreeOuvertureCaisse(caissier, fondInitial, depart));
}

function fermer(chronique: Chronique, le: string, ecart: number, note: string | undefined): Fermeture {
  const session = chronique.session as Session;
  const { caissier, catalogue } = chronique;
  const { tresorerie } = catalogue.parametres;
  const moyens = moyensPaiement(tresorerie);
  const listes = chronique.listes();
  const encaissements = encaissementsParCompte(listes, session._id, moyens);
  const comptes = lignesComptesSession(session, { encaissements, clotures: {} }, moyens, tresorerie?.frais);
  const { momoDepart: momoSoldes, soldesDepart: soldesFin } = repartirSoldes(
    Object.fromEntries(comptes.map(({ cle, attendu }) => [cle, attendu])),
  );
  // With 60,000 expected and an `ecart` of -500, the count is 59,500. The accounts above get no
  // such gap: their expected balance is recorded as it is.
  const especesComptees = bilanSession(listes, session).attendues + ecart;
  chronique.session = undefined;
  chronique.journal(le, entreeFermetureCaisse(caissier, especesComptees));
  return chronique.noter<Fermeture>("fermeture", session._id, le, {
    sessionId: session._id,
    especesComptees,
    parId: caissier,
    note,
    ...recusFermeture(comptes, encaissements),
    momoSoldes,
    soldesFin,
  });
}
