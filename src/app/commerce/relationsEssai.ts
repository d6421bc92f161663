/**
 * Relations that must hold whatever the numbers are, played on small cases drawn by chance. What fails is made as small as it
 * gets and told, each kind of fault once.
 *
 *     MAVEK_CAS=3000 MAVEK_GRAINES=50000 npm run test:unit -- src/app/commerce/relations
 *
 * plays that many cases of each relation, from that seed on; with MAVEK_DEVISE=AOA, in a currency with cents.
 */

import { expect, test } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import { horodatage } from "@/core/data/ecrireDocument";
import { sommeChamp, sommeDe } from "@/core/data/listes";
import { grainesEssai, tirageEssai } from "@/core/data/listesEssai";
import { jourCommercial } from "@/core/settings/dates";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { accordsComptables, livreEssai } from "@/domain/accounting/accordsEssai";
import { comptesClients } from "@/domain/customers/comptesClients";
import { compteFidelite } from "@/domain/offers/fidelite";
import { forfaitsClients } from "@/domain/offers/forfaits";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { commissionsPeriode } from "@/domain/reports/commissions";
import { activitePeriode } from "@/domain/reports/tableauDeBord";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { etatNumerosSerie, seriesEnStock } from "@/domain/stock/series";
import { bilanSession, sessionOuverte } from "@/domain/till/bilanSession";
import { ASSUREUR, CLIENT, Impossible, lire, ouvrir, QUI } from "./boutiqueEssai";

/**
 * Numbers are compared with a tolerance, texts only as equal or not.
 */
export type Vue = Record<string, number | string>;

/** Every figure that a story may change, one number a name. */
export function voir(): Vue {
  const donnees = lire();
  const reglages = reglagesEtablissement();
  const moment = { aujourdhui: jourCommercial(), taux: tauxTva(reglages) };
  const periode = { du: "2027-03-30" as Jour, au: moment.aujourdhui, premier: undefined, maintenant: 0 };
  const { totaux } = activitePeriode(donnees, { ...periode, taux: moment.taux }, reglages);
  const fidele = compteFidelite(donnees, CLIENT);
  // With no session open the drawer counts as 0 rather than being left out.
  const session = sessionOuverte(donnees, QUI);
  const telephones = seriesEnStock(etatNumerosSerie(donnees), "article:telephone");
  const vue: Vue = {
    sales: totaux.ventes,
    "sales before VAT": totaux.ht,
    profit: totaux.benefice,
    received: totaux.regle,
    drawer: session ? bilanSession(donnees, session).attendues : 0,
    points: fidele.solde,
    "spent by the client": fidele.depense,
    "client owes": comptesClients(donnees).get(CLIENT)?.du ?? 0,
    "insurer owes": comptesClients(donnees).get(ASSUREUR)?.du ?? 0,
    phones: telephones.length,
    "sessions left": sommeChamp(forfaitsClients(donnees, horodatage(), reglages.fuseau), "restant"),
    overpaid: sommeDe(donnees.commandes, ({ _id }) => totauxCommande(donnees, _id).enTrop),
  };
  // Names serve as keys, so articles in these cases need different names, or the last would
  // replace the others.
  for (const { article: le, quantite, valeur } of calculerStock(donnees).values()) {
    vue[`stock of ${le.nom}`] = quantite;
    vue[`value of ${le.nom}`] = valeur;
  }
  for (const { personne, commission, prestations } of commissionsPeriode(
    donnees,
    "2027-01",
    "2028",
    reglages.fuseau,
  )) {
    vue[`commission of ${personne.nom}`] = commission;
    vue[`services of ${personne.nom}`] = prestations.nombre;
  }
  // Adds up each account over all entries, debit less credit: a debit of 1 000 and a credit of 400
  // leave 600.
  for (const { lignes } of livreEssai(donnees, reglages, moment))
    for (const { compte, debit, credit } of lignes)
      vue[`account ${compte}`] = ((vue[`account ${compte}`] as number | undefined) ?? 0) + debit - credit;
  // The books and the screens must tell the same within one story too. Only a disagreement adds a
  // key, so a shop in order shows none.
  const { livres, ecrans } = accordsComptables(donnees, reglages, moment);
  for (const nom of Object.keys(livres) as (keyof typeof livres)[]) {
    // A Map would be written as {} by JSON.stringify, and two different ones would look equal;
    // hence the list of its entries. Their order counts in the comparison.
    const [livre, ecran] = [livres[nom], ecrans[nom]].map((un) =>
      JSON.stringify(un, (_cle, valeur) => (valeur instanceof Map ? [...valeur] : valeur)),
    );
    if (livre !== ecran) vue[`books of ${nom}`] = `${livre}, on the screen ${ecran}`;
  }
  return vue;
}

export type Ecarts = Record<string, string>;

/** What differs by more than a few roundings. */
export function ecarts(a: Vue, b: Vue, sauf = /^$/): Ecarts {
  const faux: Ecarts = {};
  // Names from both sides, so that a figure only one story has is compared as well. The absent one
  // counts as 0: an article never touched equals one whose stock is back to zero.
  for (const nom of new Set([...Object.keys(a), ...Object.keys(b)])) {
    const [x, y] = [a[nom] ?? 0, b[nom] ?? 0];
    // Things that are counted must agree almost exactly, while sums of money may be 3 apart. Sales
    // of 1 000 and 1 003 pass, 1 000 and 1 004 don't; a stock of 2 against 3 is told.
    const tolerance = /^(stock|points|phones|sessions|services)/.test(nom) ? 0.001 : 3;
    const egaux = typeof x === "number" && typeof y === "number" ? Math.abs(x - y) <= tolerance : x === y;
    // `sauf` names the figures that may differ. Its default matches only an empty name, so it
    // excuses none.
    if (!egaux && !sauf.test(nom)) faux[nom] = `${x} ≠ ${y}`;
  }
  return faux;
}

/**
 * Plays two stories, each in a shop opened anew, and tells where they end differently. They must
 * run one after the other, and the first view be taken before the second opening, because voir
 * reads whichever shop is open.
 */
export async function comparer(une: () => Promise<unknown>, autre: () => Promise<unknown>, sauf?: RegExp) {
  await ouvrir();
  await une();
  const vue = voir();
  await ouvrir();
  await autre();
  return ecarts(vue, voir(), sauf);
}

export type Tirer = ReturnType<typeof tirageEssai>;

/** Smaller versions of a case: without one of its parts, or with a lower number. */
function* reduire(valeur: unknown): Generator<unknown> {
  if (Array.isArray(valeur)) {
    // Leaving out whole parts comes first, as it shrinks the case fastest. [100, 3] gives [3] and
    // [100], then [1, 3], [50, 3], [99, 3], [100, 1] and [100, 2].
    for (const i of valeur.keys()) yield valeur.filter((_, rang) => rang !== i);
    for (const [i, un] of valeur.entries())
      for (const moindre of reduire(un)) yield valeur.map((autre, rang) => (rang === i ? moindre : autre));
  } else if (valeur && typeof valeur === "object") {
    for (const [champ, un] of Object.entries(valeur)) {
      // A rate may also go altogether, besides being lowered like other numbers. Once undefined it
      // isn't offered again, so the shrinking comes to an end.
      if (champ === "taux" && un) yield { ...valeur, taux: undefined };
      for (const moindre of reduire(un)) yield { ...valeur, [champ]: moindre };
    }
  } else if (typeof valeur === "number" && valeur > 1)
    yield* new Set([1, Math.floor(valeur / 2), valeur - 1]);
  else if (valeur === true) yield false;
}

const NOMBRE = Number(process.env.MAVEK_CAS ?? 12);
const [DEBUT = 1] = grainesEssai(1);

/** A relation, on as many cases as are asked for. `genre`: cases that fail alike, of which the smallest is told. */
export function relation<C>(
  nom: string,
  tirerCas: (tirer: Tirer) => C,
  jouer: (cas: C) => Promise<Ecarts>,
  genre: (cas: C) => unknown = () => "",
): void {
  // Turns each outcome into gaps. A case that can't be played counts as one without fault, which
  // also keeps the shrinking from ending on it. Any other error becomes a `failure` with the top
  // of its stack.
  const essayer = async (cas: C): Promise<Ecarts> => {
    try {
      return await jouer(cas);
    } catch (echec) {
      if (echec instanceof Impossible) return {};
      return {
        failure: String((echec as Error).stack)
          .split("\n")
          .slice(0, 3)
          .join(" "),
      };
    }
  };
  test(nom, async () => {
    const fautes = new Map<string, string>();
    for (let graine = DEBUT; graine < DEBUT + NOMBRE; graine++) {
      // The case depends on the seed alone: seed 1 starts the draw at 38, seed 2 at 69. Changing
      // this formula, or the number of draws thrown away below, changes the case that a known seed
      // gives.
      const tirer = tirageEssai(graine * 31 + 7);
      for (let i = 0; i < 5; i++) tirer(9);
      let cas = tirerCas(tirer);
      let trouves = await essayer(cas);
      if (!Object.keys(trouves).length) continue;
      // Takes the first smaller case that still fails and starts again from it, until none of the
      // smaller ones fails.
      for (let plusPetit = true; plusPetit; ) {
        plusPetit = false;
        for (const moindre of reduire(cas) as Generator<C>) {
          const siens = await essayer(moindre);
          // The fault must stay of its kind: a case with wrong figures isn't replaced by one that
          // throws, nor the reverse.
          if (!Object.keys(siens).length || "failure" in siens !== "failure" in trouves) continue;
          [cas, trouves, plusPetit] = [moindre, siens, true];
          break;
        }
      }
      // Grouped by the case once shrunk, not as it was drawn. Without a `genre` all cases share
      // one key, and the relation tells a single fault, the one with the shortest text.
      const cle = JSON.stringify(genre(cas));
      const recit = `${JSON.stringify(cas)}\n    ${JSON.stringify(trouves)}`;
      if (recit.length < (fautes.get(cle)?.length ?? Number.POSITIVE_INFINITY)) fautes.set(cle, recit);
    }
    // Compared with an empty text so that a failing test prints the cases and their gaps.
    expect([...fautes.values()].join("\n")).toBe("");
  }, 3_600_000);
}

/**
 * Both bounds are included: 1 and 3 give one to three items. The length is drawn before the items,
 * and that order is part of what a seed reproduces.
 */
export const liste = <T>(min: number, max: number, un: () => T, tirer: Tirer): T[] =>
  Array.from({ length: min + tirer(max - min + 1) }, un);

/**
 * Needs at least one choice; with none, the cast would pass undefined off as a T.
 */
export const parmi = <T>(tirer: Tirer, ...choix: readonly T[]): T => choix[tirer(choix.length)] as T;
