/*
 * Feeds events one by one to apresEvenement, which takes a step and an event and gives the next
 * step, then compares the names of the steps passed through. An event that doesn't fit the current
 * step leaves it unchanged, which is what makes a second press harmless. A failure sends an unpaid
 * amount back to saisie, but money already received leads to interrompue, where typing, editing or
 * giving up changes nothing and a new write goes on.
 */
import { expect, test } from "vitest";
import type { DemandeMomo } from "./demandeMomo";
import {
  apresEvenement,
  type EtapePaiement,
  type EvenementPaiement,
  type PaiementAEcrire,
} from "./etapePaiement";

const aEcrire = (champs: Partial<PaiementAEcrire> = {}): PaiementAEcrire => ({
  montant: 5_000,
  ecrire: async () => false,
  ...champs,
});
const ecrire = (champs?: Partial<PaiementAEcrire>) => ({ nom: "ecrire", aEcrire: aEcrire(champs) }) as const;
/**
 * Left empty because the presence of a demande is enough to mark the money as received.
 */
const recue = { demande: {} as DemandeMomo };
const echouer = { nom: "echouer", refus: "Disque plein" } as const;
/**
 * With continuer false the payment ends in finie; with true it goes to suite, which waits for
 * reprendre.
 */
const fini = { nom: "reussir", continuer: false } as const;

test.each<[string, EvenementPaiement[], EtapePaiement["nom"][]]>([
  [
    "a second press writes nothing more",
    [ecrire(), ecrire(), fini, ecrire()],
    ["enregistrement", "enregistrement", "finie", "finie"],
  ],
  [
    "a bill paid in part goes on, once whoever pressed twice has seen what is left",
    [ecrire(), { nom: "reussir", continuer: true }, ecrire(), { nom: "reprendre" }, ecrire()],
    ["enregistrement", "suite", "suite", "saisie", "enregistrement"],
  ],
  ["what nobody has paid yet is typed again", [ecrire(), echouer], ["enregistrement", "saisie"]],
  [
    "money that came is neither asked nor typed again, only recorded",
    [
      ecrire(recue),
      echouer,
      { nom: "attendre" },
      { nom: "saisir" },
      { nom: "modifier" },
      ecrire(recue),
      fini,
    ],
    ["enregistrement", "interrompue", "interrompue", "interrompue", "interrompue", "enregistrement", "finie"],
  ],
  [
    "so is money whose payment was written before the failure",
    [ecrire({ enregistre: () => true }), echouer, { nom: "renoncer" }],
    ["enregistrement", "interrompue", "interrompue"],
  ],
  [
    "a customer who pays while the bill changes has paid",
    [
      { nom: "attendre" },
      { nom: "modifier" },
      { nom: "modifiee" },
      { nom: "renoncer" },
      { nom: "modifier" },
      ecrire(recue),
      { nom: "modifiee" },
    ],
    ["attente", "attente", "attente", "saisie", "modification", "enregistrement", "enregistrement"],
  ],
  [
    "a responsible is asked once, and may refuse",
    [
      { nom: "demanderAccord" },
      { nom: "modifier" },
      { nom: "renoncer" },
      { nom: "demanderAccord" },
      ecrire(),
    ],
    ["plafond", "plafond", "saisie", "plafond", "enregistrement"],
  ],
])("taking a payment: %s", (_, evenements, etapes) => {
  let etape: EtapePaiement = { nom: "saisie" };
  // Each event acts on the step that the one before it left, so the order of a row matters and
  // both of its lists have the same length.
  const passees = evenements.map((evenement) => {
    etape = apresEvenement(etape, evenement);
    return etape.nom;
  });
  expect(passees).toEqual(etapes);
});

test("a refusal stands until something is typed, or the write that it stopped succeeds", () => {
  const refusee = apresEvenement({ nom: "saisie" }, { nom: "refuser", refus: "Montant invalide." });
  expect(refusee).toEqual({ nom: "saisie", refus: "Montant invalide." });
  expect(apresEvenement(refusee, { nom: "saisir" })).toEqual({ nom: "saisie" });
  // The new refusal replaces the old one, while aEcrire keeps its demande, so the money received
  // can still be recorded.
  const interrompue = apresEvenement(apresEvenement(refusee, ecrire(recue)), echouer);
  expect(interrompue).toMatchObject({ refus: "Disque plein", aEcrire: recue });
});
