/*
 * Checks that each action name found in the source of the writers has an entry in
 * EVENEMENTS_JOURNAL. The names are read from the text of the files, not by running them: whole
 * names in double quotes are taken as they are, and names built in a template are completed with
 * the endings listed in SUITES. Those endings are typed against the documents and the writers, so
 * a new step fails to compile until it is listed here.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type {
  EtapeEvenement,
  EtapeRdv,
  EtapeReservation,
  EtapeSejour,
  FinAttente,
} from "@/core/data/documents/reservations";
import type { Mouvement } from "@/core/data/documents/stock";
import type { EtapeDevis, EtapeEmporter, Reglement } from "@/core/data/documents/ventes";
import type { suspendreSeance } from "@/writers/workshop/seances";
import type { etapeTravail } from "@/writers/workshop/travaux";
import { EVENEMENTS_JOURNAL } from "./evenementsJournal";

/** Every value of a type: the compiler asks for one that is added to it. */
const toutes = <Valeur extends string>(valeurs: Record<Valeur, 1>) => Object.keys(valeurs);

/** What follows the subject where a writer names an action by the step or the kind of what it writes. */
const SUITES: Readonly<Record<string, readonly string[]>> = {
  attente: toutes<FinAttente["issue"]>({ pris: 1, parti: 1 }),
  caisse: toutes<MouvementCaisse["sens"]>({ entree: 1, sortie: 1 }),
  client: toutes<NonNullable<Reglement["nature"]>>({ acompte: 1, prepaiement: 1 }),
  emporter: toutes<EtapeEmporter>({ prete: 1, depart: 1, remis: 1, annule: 1 }),
  evenement: toutes<EtapeEvenement["etape"]>({
    confirme: 1,
    caution: 1,
    caution_rendue: 1,
    jourj: 1,
    termine: 1,
    annule: 1,
  }),
  proforma: toutes<Exclude<EtapeDevis["etape"], "vente">>({ envoye: 1, accepte: 1, refuse: 1 }),
  rdv: toutes<EtapeRdv["etape"]>({ confirme: 1, arrive: 1, absent: 1, annule: 1 }),
  reservation: toutes<EtapeReservation["etape"]>({ confirmee: 1, arrivee: 1, absente: 1, annulee: 1 }),
  seance: toutes<Parameters<typeof suspendreSeance>[1]["etape"]>({ pause: 1, reprise: 1 }),
  sejour: toutes<EtapeSejour["etape"]>({ acompte: 1, arrivee: 1, depart: 1, annule: 1, absent: 1 }),
  // Deposits on crates are told by their cash.
  stock: toutes<Exclude<Mouvement["nature"], "consigne" | "reprise">>({
    arrivee: 1,
    envoi: 1,
    perte: 1,
    reception: 1,
    rendu: 1,
    retourFournisseur: 1,
  }),
  travail: toutes<Parameters<typeof etapeTravail>[1]>({
    abandonne: 1,
    accepte: 1,
    attentePiece: 1,
    devis: 1,
    diagnostic: 1,
    enCours: 1,
    essayage: 1,
    pret: 1,
    rappel: 1,
    refuse: 1,
    retire: 1,
  }),
};

test("every action that the writers name has its words in the journal", () => {
  const dossier = join(import.meta.dirname, "../../writers");
  // Subfolders are read too; tests and type files are left out, since names found there are not
  // written to the journal by them.
  const sources = readdirSync(dossier, { recursive: true, encoding: "utf8" })
    .filter((nom) => /(?<!\.test|\.types)\.ts$/.test(nom))
    .map((nom) => readFileSync(join(dossier, nom), "utf8"));
  // Returns the first captured group of each match, over all the sources.
  const trouver = (motif: RegExp) =>
    sources.flatMap((source) => [...source.matchAll(motif)].map(([, trouve = ""]) => trouve));
  // A template that starts with "caisse." gives caisse.entree and caisse.sortie. A subject missing
  // from SUITES gets the ending "?", which has no entry in the journal, so the test fails and
  // names it.
  const composees = trouver(/`([a-z_]+)\.\$\{/g).flatMap((sujet) =>
    (SUITES[sujet] ?? ["?"]).map((suite) => `${sujet}.${suite}`),
  );
  // Any text in double quotes of the form word.word counts as an action, so writers' strings of
  // that shape need words in the journal as well.
  const actions = new Set([...trouver(/"([a-z_]+\.[a-zA-Z_]+)"/g), ...composees]);
  // Guards against an empty search: if the folder or the patterns found nothing, the next check
  // would pass without having tested anything.
  expect(actions).toContain("caisse.ouverture");
  // Comparing a list with an empty one makes a failure print the names that lack words.
  expect([...actions].filter((action) => !EVENEMENTS_JOURNAL[action])).toEqual([]);
});
