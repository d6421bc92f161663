/*
 * Checks how successive payments of one bill of 13,500 add up in `vueEncaissement`, until nothing
 * is left to pay. A small harness plays the window: it keeps the form and the recorded payments in
 * closure variables, computes the view afresh on each call, and passes the form through
 * `apresPartiel` after a payment. The calls within a test therefore depend on their order, while
 * each `ouvrir` starts from a state of its own.
 */
import { expect, test } from "vitest";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { Paiement } from "@/core/data/documents/ventes";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { apresPartiel, type FormulaireEncaissement, formulaireInitial } from "./formulaireEncaissement";
import { formulaireVide, moyenChoisi } from "./formulairePaiement";
import { type SituationEncaissement, vueEncaissement } from "./vueEncaissement";

const MOYENS: MoyenPaiement[] = [
  { id: "especes", mode: "especes", actif: true },
  { id: "mtn", mode: "momo", operateur: "mtn", actif: true },
  { id: "ardoise", mode: "ardoise", actif: true },
];

/** 13,500 for three people; Mme Ngo has 2,000 of credit, and the party of the table a deposit of 5,000. */
const donnees = listesEssai({
  commandes: [{ _id: "c", tableId: "table:1" }],
  lignes: [
    { _id: "poisson", commandeId: "c", nom: "Poisson", prix: 4_500, qte: 2 },
    { _id: "coupe", commandeId: "c", nom: "Coupe", prix: 4_500, qte: 1, intervenantId: "nadia" },
  ],
  ressources: [{ _id: "nadia", nom: "Nadia", genre: "personne" }],
  clients: [
    { _id: "ngo", nom: "Mme Ngo" },
    { _id: "kamga", nom: "M. Kamga" },
  ],
  reglements: [
    { clientId: "ngo", montant: 2_000, nature: "prepaiement" },
    { clientId: "kamga", montant: 5_000, nature: "acompte" },
  ],
});

/** The window as it opens on the bill, and each payment that it records, without waiting for the store. */
function ouvrir(proprietes: Partial<SituationEncaissement> = {}) {
  let formulaire = formulaireInitial({ ...formulaireVide(MOYENS), montant: 13_500 }, {});
  let ecrits: readonly Paiement[] = [];
  // Lists given here replace the store for one call only. `proprietes` hold for as long as the
  // harness lives and, being spread last, win over the values above them.
  const voir = (listes = donnees) =>
    vueEncaissement({
      donnees: listes,
      commandeId: "c",
      caissier: documentEssai<Utilisateur>({ _id: "utilisateur:awa" }),
      session: { _id: "session" } as Session,
      moyen: moyenChoisi(MOYENS, formulaire.moyenId),
      formulaire,
      ecrits,
      ...proprietes,
    });
  const taper = (champs: Partial<FormulaireEncaissement>) => {
    formulaire = { ...formulaire, ...champs };
  };
  const encaisser = (champs: Partial<Paiement> = {}) => {
    // Read before the payment joins `ecrits`: afterwards `reste` would already be without it, and
    // `reste - montant` would take it off twice.
    const { montant, articles, reste } = voir().encaissement;
    const paiement = documentEssai<Paiement>({
      commandeId: "c",
      montant,
      articles: articles.length ? [...articles] : undefined,
      ...champs,
    });
    ecrits = [...ecrits, paiement];
    taper(apresPartiel(formulaire, { etat: "partiel", reste: reste - montant, paiement }, MOYENS));
    return paiement;
  };
  // `saisi` is a function because `taper` replaces the object: a value taken out once would stay
  // at the opening form.
  return { voir, taper, encaisser, saisi: () => formulaire };
}

test("after a part payment the rest is asked, once, whether or not the store has heard of it", () => {
  const { voir, taper, encaisser, saisi } = ouvrir();
  taper({ montant: 13_500, remis: 5_000 });
  expect(voir().calcul).toMatchObject({ montant: 5_000, partiel: true, rendu: 0 });
  const paiement = encaisser();
  expect(saisi()).toMatchObject({ montant: 8_500, remis: undefined, moyenId: "especes" });
  // First only `ecrits` holds the payment, then the store does too. Counted twice, it would give
  // 10,000 paid and 3,500 left.
  for (const paiements of [[], [paiement]]) {
    const { etat, encaissement, aTerminer } = voir({ ...donnees, paiements });
    expect([etat.paye, etat.reste, encaissement.montant, aTerminer]).toEqual([5_000, 8_500, 8_500, false]);
  }

  // The tip is for the payment that settles the bill.
  taper({ remis: 10_000, pourboire: 500 });
  // 10,000 handed over, less 8,500 due and 500 of tip, leaves 1,000 to give back. Nadia is the
  // only person named on the lines, so the tip is hers without being chosen.
  expect(voir().encaissement).toMatchObject({
    montant: 8_500,
    rendu: 1_000,
    pourboire: { montant: 500, intervenant: { nom: "Nadia" } },
  });
  encaisser();
  expect(voir()).toMatchObject({ etat: { reste: 0 }, aTerminer: true });
});

test("shares and articles paid one after the other come to the whole bill", () => {
  const parts = ouvrir();
  parts.taper({ facon: "personnes", personnes: 3 });
  expect([1, 2, 3].map(() => parts.encaisser().montant)).toEqual([4_500, 4_500, 4_500]);
  expect(parts.voir().etat.reste).toBe(0);

  const articles = ouvrir();
  articles.taper({ facon: "articles", quantites: { poisson: 1 } });
  articles.encaisser();
  const { etat, encaissement } = articles.voir();
  // One of the two Poisson is paid, so the other stays to pay beside the Coupe.
  expect(etat.aPayer.map(({ ligne, qte }) => `${qte} ${ligne.nom}`)).toEqual(["1 Poisson", "1 Coupe"]);
  // The next guest chooses theirs.
  expect([encaissement.articles, encaissement.montant]).toEqual([[], 0]);
});

test("credit paid beforehand is offered, and what it leaves goes back to cash", () => {
  const { voir, taper, encaisser, saisi } = ouvrir({ client: "ngo" });
  expect(voir().credit).toMatchObject({ compte: { client: { _id: "ngo" } }, acompte: false });
  taper({ moyenId: "ardoise", clientArdoise: "ngo", montant: 2_000 });
  // `avecCredit` needs `compte.du` plus the amount to be zero or less: a credit of 2,000 is a `du`
  // of -2,000, and the 2,000 asked brings it to exactly 0.
  expect(voir().avecCredit).toBe(true);
  encaisser({ mode: "ardoise", prepaye: true });
  expect(saisi()).toMatchObject({ moyenId: "especes", montant: 11_500 });

  const reservation = {
    client: { nom: "M. Kamga", clientId: "kamga" },
  } as SituationEncaissement["reservation"];
  // No buyer is given here, so the account comes from the reservation, which is what makes
  // `acompte` true.
  expect(ouvrir({ reservation }).voir().credit).toMatchObject({
    compte: { client: { _id: "kamga" } },
    acompte: true,
  });
});
