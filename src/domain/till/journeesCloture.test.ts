/*
 * Plays evenings of tills, Z reports and day closings against a fixed today, to pin down which
 * business day each belongs to and what is still to be done for it. The first tests go from the
 * state of recent days to the day proposed and the steps that remain. The next ones fix where a
 * first Z report begins. The last two compare a closing with money that reaches the lists after
 * it, down to the balances that the books then show.
 */
import { expect, it } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import { listesEssai } from "@/core/data/listesEssai";
import { decalerJour } from "@/core/settings/jours";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { chiffresJournee, lignesCloture } from "./clotureJournee";
import { especesHorsTiroirs } from "./especesHorsTiroirs";
import { FAITS_ARGENT } from "./faitsArgent";
import {
  canauxTardifs,
  debutPremierZ,
  etapesCloture,
  journeeProposee,
  journeesRecentes,
} from "./journeesCloture";
import { calculerRapportZ } from "./rapportZ";

const AUJOURDHUI = "2027-03-20";
/**
 * Douala is one hour ahead of UTC all year, so a business day runs from 05:00Z to 05:00Z the next
 * morning.
 */
const REGLAGES = { finJournee: 6, fuseau: "Africa/Douala" };

/** `+` a till that closed, `!` one that stays open, `z` a closing; by days before today. */
const jours = (faits: Record<number, string>) => {
  // An empty string yields no entry, which is how a day without tills is written.
  const caisses = Object.entries(faits).flatMap(([avant, signes]) =>
    [...signes].map((signe) => ({ signe, jour: decalerJour(AUJOURDHUI, -Number(avant)) })),
  );
  // The rank runs across all days and keeps the ids unique. 01:00Z is 2 in the morning in Douala,
  // before the day ends at 6.
  const sessions = caisses.flatMap(({ signe, jour }, rang) =>
    // After midnight: still the evening of that day.
    signe === "z"
      ? []
      : { _id: `s${rang}`, creeLe: `${decalerJour(jour, 1)}T01:00:00.000Z`, ouverte: signe === "!" },
  );
  const donnees = listesEssai({
    sessions,
    fermetures: sessions.filter(({ ouverte }) => !ouverte).map(({ _id }) => ({ sessionId: _id })),
    cloturesJournee: caisses.flatMap(({ signe, jour }) => (signe === "z" ? { jour, canaux: [] } : [])),
  });
  return journeesRecentes(donnees, AUJOURDHUI, REGLAGES);
};

it("tells what waits to be closed, and begins with the oldest day", () => {
  // The list starts with today and goes back 14 days. A till still open leaves today "enCours",
  // but a past day "aCloturer".
  const etats = jours({ 0: "+!", 1: "+z", 2: "+!", 3: "" }).map(({ etat }) => etat);
  expect(etats).toHaveLength(15);
  expect(etats.slice(0, 4)).toEqual(["enCours", "cloturee", "aCloturer", "sansCaisse"]);

  // The last number is the day expected, counted back from today. A day whose tills are all closed
  // goes first, the oldest of them leading. If there is none, the oldest day held up by an open
  // till is proposed, as with 4 in the sixth case. With no past day waiting and today not ready,
  // it is yesterday, even if closed or without tills.
  const cas: [faits: Record<number, string>, premier: string | undefined, propose: number][] = [
    [{ 0: "+", 1: "+", 10: "+", 14: "z" }, undefined, 10],
    // What this device no longer has can't be compared.
    [{ 0: "+", 1: "+", 10: "+" }, decalerJour(AUJOURDHUI, -7), 1],
    [{ 0: "++", 1: "+z" }, undefined, 0],
    [{ 0: "+!", 1: "+z" }, undefined, 1],
    // A forgotten till holds up its own day, not the others.
    [{ 0: "+", 1: "+z", 3: "+!" }, undefined, 0],
    [{ 0: "+!", 1: "+z", 3: "+!", 4: "!" }, undefined, 4],
    [{}, undefined, 1],
  ];
  for (const [faits, premier, propose] of cas)
    expect(journeeProposee(jours(faits), premier)).toBe(decalerJour(AUJOURDHUI, -propose));
});

it("closes each till once, though the days end at another hour from now on", () => {
  const session = { _id: "s", creeLe: "2027-03-19T04:00:00.000Z" };
  // Opened at 5 in the morning: under the old hour, at the end of the 18th.
  const donnees = (...clotures: { jour: Jour; fin: string }[]) =>
    listesEssai({
      sessions: [session],
      fermetures: [{ sessionId: "s" }],
      cloturesJournee: clotures.map((cloture) => ({ ...cloture, canaux: [] })),
    });
  // With no closing, the hour alone places the till: on the 18th if days end at 6, on the 19th if
  // they end at 3. A recorded closing then prevails through its own end. Ending at 05:00Z, it
  // already covers the till opened at 04:00Z, which mustn't come up again; ending at 02:00Z, it
  // doesn't, so the till waits on the 19th rather than being lost in a day already closed.
  const cas: [finJournee: number, donnees: ReturnType<typeof donnees>, aCloturer: string[]][] = [
    [6, donnees(), ["2027-03-18"]],
    [3, donnees(), ["2027-03-19"]],
    [3, donnees({ jour: "2027-03-18", fin: "2027-03-19T05:00:00.000Z" }), []],
    [6, donnees({ jour: "2027-03-18", fin: "2027-03-19T02:00:00.000Z" }), ["2027-03-19"]],
  ];
  for (const [finJournee, listes, attendus] of cas)
    expect(
      journeesRecentes(listes, AUJOURDHUI, { ...REGLAGES, finJournee }).flatMap(({ jour, etat }) =>
        etat === "aCloturer" ? jour : [],
      ),
    ).toEqual(attendus);
});

it("closes an evening in three steps, each of which waits for the one before", () => {
  const creeLe = "2027-03-20T18:00:00.000Z";
  const reste = (listes: Parameters<typeof listesEssai>[0]) =>
    etapesCloture(listesEssai(listes), "2027-03-20", REGLAGES);
  // Each state extends the one before, so that a single document makes the difference between two
  // results.
  const ouverte = { sessions: [{ _id: "s", creeLe }] };
  const fermee = { ...ouverte, fermetures: [{ sessionId: "s" }] };
  const filee = { ...fermee, rapportsZ: [{ jour: "2027-03-20", sessions: [] }] } as const;
  const close = {
    ...filee,
    cloturesJournee: [{ jour: "2027-03-20", fin: "2027-03-21T05:00:00.000Z" }],
  } as const;
  // An open till hides the later steps; once it is closed, the Z report and the accounts are both
  // listed, in the order to follow. A day without tills asks for nothing.
  expect([{}, ouverte, fermee, filee, close].map(reste)).toEqual([
    [],
    ["caisses"],
    ["rapportZ", "comptes"],
    ["comptes"],
    [],
  ]);
});

it("begins the first Z report with the oldest day that has tills, and no day waits for its own after it", () => {
  const soir = (jour: Jour, _id: string) => ({ _id, creeLe: `${jour}T18:00:00.000Z` });
  const sessions = [soir("2027-03-17", "a"), soir("2027-03-19", "b")];
  const documents = {
    sessions,
    fermetures: sessions.map(({ _id, creeLe }) => ({ sessionId: _id, creeLe })),
    paiements: sessions.map(({ creeLe }) => ({ creeLe, mode: "especes", montant: 500 }) as const),
  };
  const listes = listesEssai(documents);
  // Only the start varies, while the report is always drawn up on the morning of the 20th.
  const premierZ = (premier?: Jour) =>
    calculerRapportZ(listes, {
      maintenant: "2027-03-20T08:00:00.000Z",
      debutService: debutPremierZ(listes, AUJOURDHUI, REGLAGES, premier),
      fiscalite: { tva: false, taux: 0 },
      ouvertes: { nombre: 0, montant: 0 },
    });
  const ventes = [undefined, "2027-03-18", AUJOURDHUI] as const;
  // From the 17th both sales of 500 are in, from the 18th only the later one, and from today
  // neither.
  expect(ventes.map((premier) => premierZ(premier).ventes.ttc)).toEqual([1_000, 500, 0]);
  // One report dated today covers both earlier evenings, so neither asks for its own and only the
  // accounts remain.
  const apres = listesEssai({ ...documents, rapportsZ: [{ ...premierZ(), jour: AUJOURDHUI }] });
  for (const jour of ["2027-03-17", "2027-03-19"] as const)
    expect(etapesCloture(apres, jour, REGLAGES)).toEqual(["comptes"]);
});

it("begins the first Z report before the sales of a till that has stood open for weeks", () => {
  const ouverte = { _id: "session:1", creeLe: "2027-02-10T08:00:00.000Z" };
  const fermer = (creeLe: string) => [{ sessionId: ouverte._id, creeLe }];
  const debut = (fermetures: object[]) =>
    debutPremierZ(listesEssai({ sessions: [ouverte], fermetures }), AUJOURDHUI, REGLAGES);
  // The start goes back no further than the 15 days counted with today, although the till opened
  // in February. Closing it this morning changes nothing, as its sales may fall within those days;
  // closed on 11 February, it no longer matters and the report starts today.
  const [quinzeJours, aujourdhui] = ["2027-03-06T05:00:00.000Z", "2027-03-20T05:00:00.000Z"];
  expect([[], fermer("2027-03-20T07:00:00.000Z"), fermer("2027-02-11T07:00:00.000Z")].map(debut)).toEqual([
    quinzeJours,
    quinzeJours,
    aujourdhui,
  ]);
});

it("names the channels on which money arrived after the closing", () => {
  const [debut, fin] = ["2027-03-20T05:00:00.000Z", "2027-03-21T05:00:00.000Z"];
  const caisse = {
    sessions: [{ _id: "s", creeLe: "2027-03-20T18:00:00.000Z", fondInitial: 10_000 }],
    fermetures: [{ sessionId: "s", especesComptees: 12_000 }],
  };
  const vente = { sessionId: "s", commandeId: "c", mode: "especes", montant: 2_000 } as const;
  const carte = { ...vente, mode: "carte", montant: 700 } as const;
  const calculer = (...paiements: object[]) =>
    chiffresJournee(listesEssai({ ...caisse, paiements }), debut, fin, moyensPaiement(undefined));
  const ardoise = { ...vente, mode: "ardoise", clientId: "client" } as const;
  // The closing is fixed with the one cash sale known at the time; each call below recomputes the
  // day with more payments and compares.
  const cloture = { canaux: lignesCloture(calculer(vente), {}, {}), ventes: calculer(vente).ventes };
  const tardifs = (...paiements: object[]) => canauxTardifs(calculer(...paiements), cloture);
  expect(tardifs(vente)).toEqual([]);
  expect(tardifs(vente, carte)).toEqual(["carte"]);
  // The same sale given twice makes 4000 in cash against the 2000 known at the closing. A tab is
  // named too, though it brings no money in.
  expect(tardifs(vente, vente, carte, ardoise)).toEqual(["especes", "carte", "ardoise"]);
});

it("takes what an annex sold off the surplus that its money was, and asks for no movement of it", () => {
  const [jour, fin] = ["2027-03-20" as Jour, "2027-03-21T05:00:00.000Z"];
  const caisse = (sessionId: string, especes: number, carte: number) => {
    const vente = { sessionId, commandeId: sessionId, creeLe: "2027-03-20T19:00:00.000Z" };
    return {
      sessions: [{ _id: sessionId, creeLe: "2027-03-20T18:00:00.000Z", fondInitial: 0 }],
      fermetures: [{ sessionId, creeLe: "2027-03-20T22:00:00.000Z", especesComptees: especes }],
      paiements: [
        { ...vente, _id: `e${sessionId}`, mode: "especes", montant: especes } as const,
        { ...vente, _id: `c${sessionId}`, mode: "carte", montant: carte } as const,
      ],
    };
  };
  // The float is 0 and the cash counted equals the cash sold, so the drawers themselves show no
  // difference.
  const principale = caisse("principale", 50_000, 4_000);
  const moyens = moyensPaiement(undefined);
  const chiffrer = (listes: object) =>
    chiffresJournee(listesEssai(listes), "2027-03-20T05:00:00.000Z", fin, moyens);
  // These figures are taken before the annex is added, as the closing must know the main till
  // alone.
  const connus = chiffrer(principale);
  /** What stands in the books, and what people are told, once an annex has told its takings. */
  const apres = (recu: number, annexe: ReturnType<typeof caisse>) => {
    // Counting 80000 against 50000 known leaves a surplus of 30000 in cash, and 7000 against 4000
    // leaves 3000 on cards.
    const canaux = lignesCloture(connus, { especes: recu, carte: 7_000 }, {});
    const cloture = {
      _id: "cloture_journee:2027-03-20",
      jour,
      fin,
      creeLe: fin,
      canaux,
      ventes: connus.ventes,
    };
    const tout = {
      sessions: [...principale.sessions, ...annexe.sessions],
      fermetures: [...principale.fermetures, ...annexe.fermetures],
      paiements: [...principale.paiements, ...annexe.paiements],
    };
    const listes = listesEssai({ ...tout, cloturesJournee: [cloture] });
    const contexte = { tresorerie: {}, fuseau: "Africa/Douala", jourDe: () => jour };
    const argent = { especes: 0, banque: 0 };
    // Sales and differences are added together, so a surplus left whole once the annex's sales are
    // in would count the same money twice: 110000 instead of 80000. Card money goes to "banque";
    // the cast only satisfies the type.
    for (const nature of ["ventes", "ecartsCaisses", "ecartsJournees"] as const)
      for (const { compte, montant } of FAITS_ARGENT[nature](listes, contexte))
        argent[compte as "especes"] += montant;
    return [argent, especesHorsTiroirs(listes).solde, canauxTardifs(chiffrer(tout), cloture)];
  };
  // The annex brings exactly the surplus, which falls to 0 on both channels.
  expect(apres(80_000, caisse("annexe", 30_000, 3_000))).toEqual([
    { especes: 80_000, banque: 7_000 },
    80_000,
    [],
  ]);
  // More was counted than ever arrives, or less.
  expect(apres(85_000, caisse("annexe", 30_000, 1_000))).toEqual([
    { especes: 85_000, banque: 7_000 },
    85_000,
    [],
  ]);
  // The cash surplus was 10000 and the annex sold 30000. The surplus stops at 0 instead of turning
  // into a shortage, so the books show the full sales, and both channels are named as late.
  expect(apres(60_000, caisse("annexe", 30_000, 5_000))).toEqual([
    { especes: 80_000, banque: 9_000 },
    80_000,
    ["especes", "carte"],
  ]);
});
