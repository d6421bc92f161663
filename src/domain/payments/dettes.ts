/*
 * Works out who is owed what, from bare lists of invoices and payments that aren't matched to one
 * another. `dettesFournisseurs` groups both by normalised name, then `compteDe` spreads the total
 * paid over the invoices by date and derives the balance, the overdue part and the age of what
 * remains. `creancesClients` feeds the same computation with client ids in place of names. Nothing
 * is stored: a result holds for the day passed in, and the lists received are left as they were.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { sommeDe } from "@/core/data/listes";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { joursEcoules } from "@/core/settings/jours";
import { cleNom, comparerTextes } from "@/core/settings/textes";

/** Days since a debt arose. */
export const TRANCHES_ANCIENNETE = ["0-30", "31-60", "61-90", "90+"] as const;
export type TrancheAnciennete = (typeof TRANCHES_ANCIENNETE)[number];
export type Anciennete = Record<TrancheAnciennete, number>;

export interface Dette {
  _id: string;
  /** Name as typed; for what a client owes, the client's id. */
  fournisseur: string;
  date: Jour;
  montant: number;
  echeance?: Jour;
}

export type DetteSuivie<F extends Dette = Dette> = F & {
  paye: number;
  reste: number;
  /** Days overdue. */
  retard: number;
};

export interface CompteDettes<F extends Dette = Dette> {
  fournisseur: string;
  /** Oldest first. */
  factures: DetteSuivie<F>[];
  /** Negative when more was paid than billed. */
  du: number;
  enRetard: number;
  /**
   * Earliest due date among the invoices still unpaid, so it may already be past.
   */
  prochaine?: Jour;
  anciennete: Anciennete;
}

export function trancheAnciennete(depuis: Jour, jour: Jour): TrancheAnciennete {
  const jours = joursEcoules(depuis, jour);
  if (jours <= 30) return "0-30";
  if (jours <= 60) return "31-60";
  return jours <= 90 ? "61-90" : "90+";
}

function ventilerAnciennete(dettes: readonly { montant: number; depuis: Jour }[], jour: Jour): Anciennete {
  const anciennete: Anciennete = { "0-30": 0, "31-60": 0, "61-90": 0, "90+": 0 };
  for (const { montant, depuis } of dettes)
    if (montant > 0) anciennete[trancheAnciennete(depuis, jour)] += montant;
  return anciennete;
}

export const totalAnciennete = (comptes: readonly Pick<CompteDettes, "anciennete">[]): Anciennete =>
  Object.fromEntries(
    TRANCHES_ANCIENNETE.map((tranche) => [
      tranche,
      sommeDe(comptes, ({ anciennete }) => anciennete[tranche]),
    ]),
  ) as Anciennete;

/** The age of the oldest part of a debt. */
export const plusAncienne = (anciennete: Anciennete): TrancheAnciennete =>
  TRANCHES_ANCIENNETE.findLast((tranche) => anciennete[tranche] > 0) ?? "0-30";

/** Somebody who was paid too much doesn't lower what is due to the others. */
export const duTotal = (comptes: readonly Pick<CompteDettes, "du">[]): number =>
  sommeDe(comptes, ({ du }) => Math.max(0, du));

/**
 * The due day itself isn't late yet, and a debt without a due date never becomes overdue.
 */
const joursRetard = (echeance: Jour | undefined, jour: Jour): number =>
  echeance ? Math.max(0, joursEcoules(echeance, jour)) : 0;

interface Groupe<F> {
  /**
   * How many times each trimmed spelling occurs, on invoices and payments alike; it decides the
   * name shown.
   */
  graphies: Map<string, number>;
  factures: F[];
  paye: number;
}

/** Payments cover the oldest invoices first. Suppliers are told apart by their name, however it was typed. */
export function dettesFournisseurs<F extends Dette>(
  factures: readonly F[],
  paiements: readonly { fournisseur: string; montant: number }[],
  jour: Jour,
): CompteDettes<F>[] {
  const groupes = new Map<string, Groupe<F>>();
  const groupeDe = (nom: string): Groupe<F> | undefined => {
    const cle = cleNom(nom);
    // A name that leaves no key belongs to nobody: its invoices and payments are left out of the
    // accounts.
    if (!cle) return undefined;
    let groupe = groupes.get(cle);
    if (!groupe) {
      groupe = { graphies: new Map(), factures: [], paye: 0 };
      groupes.set(cle, groupe);
    }
    const graphie = nom.trim();
    groupe.graphies.set(graphie, (groupe.graphies.get(graphie) ?? 0) + 1);
    return groupe;
  };
  for (const facture of factures) groupeDe(facture.fournisseur)?.factures.push(facture);
  for (const { fournisseur, montant } of paiements) {
    const groupe = groupeDe(fournisseur);
    if (groupe) groupe.paye += montant;
  }
  // Largest overdue amount first, then largest balance; the name settles ties so that the order is
  // stable.
  return [...groupes.values()]
    .map((groupe) => compteDe(groupe, jour))
    .sort((a, b) => b.enRetard - a.enRetard || b.du - a.du || comparerTextes(a.fournisseur, b.fournisseur));
}

function compteDe<F extends Dette>({ graphies, factures, paye }: Groupe<F>, jour: Jour): CompteDettes<F> {
  // The commonest spelling names the account, and the first one met wins a tie because the
  // comparison is strict. `reduce` has no initial value: it relies on `groupeDe` recording a
  // spelling whenever it creates a group.
  const [fournisseur] = [...graphies].reduce((a, b) => (b[1] > a[1] ? b : a));
  let disponible = paye;
  // The copy keeps the sort from reordering the group's own list. Order matters, since each
  // invoice takes from what the ones before it left in `disponible`.
  const suivies = [...factures].sort(parDate).map((facture): DetteSuivie<F> => {
    // With 12000 paid, invoices of 10000 and 5000 are covered for 10000 and 2000, and 3000
    // remains. A negative invoice is covered by its own negative amount, which raises what is
    // available to the later ones.
    const couvert = Math.min(facture.montant, Math.max(0, disponible));
    disponible -= couvert;
    const reste = facture.montant - couvert;
    return { ...facture, paye: couvert, reste, retard: reste > 0 ? joursRetard(facture.echeance, jour) : 0 };
  });
  const impayees = suivies.filter(({ reste }) => reste > 0);
  // Days sort as text because they are written year first. Without any due date, `prochaine` is
  // left out rather than set to undefined.
  const echeances = impayees.flatMap(({ echeance }) => echeance ?? []).sort();
  return {
    fournisseur,
    factures: suivies,
    du: sommeDe(suivies, ({ reste }) => reste) - Math.max(0, disponible),
    enRetard: sommeDe(impayees, ({ reste, retard }) => (retard > 0 ? reste : 0)),
    ...(echeances[0] && { prochaine: echeances[0] }),
    anciennete: ventilerAnciennete(
      impayees.map(({ reste, date }) => ({ montant: reste, depuis: date })),
      jour,
    ),
  };
}

/**
 * The id settles invoices of the same day, so that the same ones get covered whatever order they
 * arrive in.
 */
const parDate = (a: Dette, b: Dette): number =>
  comparerTextes(a.date, b.date) || comparerTextes(a._id, b._id);

/** What clients owe on their tabs, by client id. Credit paid beforehand counts against purchases. */
export function creancesClients(
  { paiements, reglements, retours, mouvementsCaisse }: Collections,
  jour: Jour,
  fuseau: string,
): CompteDettes[] {
  // Money handed back to a client counts as a debt, like a purchase on the tab. Tab payments
  // marked `prepaye` stay in as well: they use up the credit that an earlier settlement brought.
  const dettes = [
    ...paiements.filter(({ mode }) => mode === "ardoise"),
    ...mouvementsCaisse.filter(({ nature }) => nature === "remboursement"),
  ].flatMap(({ _id, clientId, creeLe, montant }) =>
    clientId ? { _id, fournisseur: clientId, date: jourDansFuseau(creeLe, fuseau), montant } : [],
  );
  const credits = [...reglements, ...retours.filter(({ mode }) => mode === "avoir")].flatMap(
    ({ clientId, montant }) => (clientId ? { fournisseur: clientId, montant } : []),
  );
  // Clients who are even or hold credit are left out. These debts carry no due date, so the list
  // runs by balance.
  return dettesFournisseurs(dettes, credits, jour).filter(({ du }) => du > 0);
}
