/*
 * Runs events through the whole reading path: documents are put in test lists, evenementsSuivis
 * folds each event with its changes and steps, and the results go to the checks on halls,
 * equipment and deposits. The payment plan, the numbers, the texts of times and the notes of the
 * day are tried on plain values. One fixed day stands for today, so the results don't depend on
 * when the tests run.
 */
import { expect, test } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { EtapeEvenement, Evenement, ModifEvenement } from "@/core/data/documents/reservations";
import { listesEssai } from "@/core/data/listesEssai";
import { etatEcheancier, prochaineEcheance, proposerEcheancier } from "./echeancier";
import {
  cautionEvenement,
  conflitsSalle,
  evenementsSuivis,
  numeroEvenement,
  picUtilisationMateriel,
  sallesEnDouble,
  totalNote,
} from "./evenements";
import { horaireEvenement } from "./textesEvenement";

/**
 * Options and payments are judged against this day: one dated the 9th has passed, one dated the
 * 10th has not.
 */
const AUJOURDHUI = "2026-06-10";
/**
 * By default 100 chairs at 500, so a total of 50 000, and a hall taken from 12:00 to 23:00 once
 * set-up and clearing are added. `champs` comes last and replaces any of it.
 */
const evenement = (cle: string, champs: Partial<Evenement> = {}) =>
  ({
    _id: `evenement:${cle}`,
    type: "evenement",
    creeLe: "2026-06-01T08:00:00.000Z",
    numero: `EV-${cle}`,
    titre: cle,
    client: { nom: "Awa" },
    salleId: "ressource:salle",
    debut: "2026-06-20T14:00:00.000Z",
    fin: "2026-06-20T22:00:00.000Z",
    montage: 120,
    demontage: 60,
    lignes: [{ produitId: "chaise", nom: "Chaise", prix: 500, qte: 100 }],
    echeancier: [],
    ...champs,
  }) as Evenement;
/**
 * The `_id` is made of the event and the step, so the same step of the same event always has the
 * same one.
 */
const etape = (cle: string, nom: EtapeEvenement["etape"], champs: Partial<EtapeEvenement> = {}) =>
  ({
    _id: `evenement_etape:evenement:${cle}:${nom}`,
    type: "evenement_etape",
    evenementId: `evenement:${cle}`,
    etape: nom,
    creeLe: "2026-06-02T08:00:00.000Z",
    ...champs,
  }) as EtapeEvenement;
const listes = (champs: Partial<Collections>) => listesEssai(champs);

test("an option holds through its last day, and gives way by itself", () => {
  const donnees = listes({
    evenements: [
      evenement("1", { optionJusquau: AUJOURDHUI }),
      evenement("2", { optionJusquau: "2026-06-09" }),
      evenement("3"),
      evenement("4", { optionJusquau: "2026-06-01" }),
    ],
    evenementModifs: [
      {
        ...evenement("3", { lignes: [] }),
        _id: "evenement_modif:1",
        type: "evenement_modif",
        evenementId: "evenement:3",
        creeLe: "2026-06-03T08:00:00.000Z",
      } as unknown as ModifEvenement,
    ],
    evenementEtapes: [etape("4", "confirme", { commandeId: "commande:4" })],
  });
  // The first option ends today and still holds; the second ended yesterday. The third lost its
  // lines through a change, hence 0. The fourth had let its option pass, but being confirmed
  // outweighs that.
  expect(evenementsSuivis(donnees, AUJOURDHUI).map(({ statut, total }) => [statut, total])).toEqual([
    ["option", 50_000],
    ["expire", 50_000],
    ["devis", 0],
    ["confirme", 50_000],
  ]);
});

test("a hall serves one event at a time, set-up included; equipment is counted at its busiest moment", () => {
  const donnees = listes({
    evenements: [
      evenement("matin", { debut: "2026-06-20T07:00:00.000Z", fin: "2026-06-20T11:00:00.000Z" }),
      evenement("soir"),
      evenement("nuit", { debut: "2026-06-20T22:00:00.000Z", fin: "2026-06-21T02:00:00.000Z" }),
      evenement("devis", { salleId: "" }),
    ],
    evenementEtapes: ["matin", "soir", "nuit"].map((cle) => etape(cle, "confirme")),
  });
  const tous = evenementsSuivis(donnees, AUJOURDHUI);
  // The gap skips the mere quote: it begins at 14:00, and so stands before `nuit` in the list
  // although it was given last.
  const [matin, soir, , nuit] = tous;
  // `matin` is cleared at 12:00, just when the set-up of `soir` begins: periods that only touch
  // don't conflict, nor does an event with itself.
  expect(conflitsSalle(matin!, tous)).toEqual([]);
  // `nuit` is set up from 20:00 while `soir` holds the hall until 23:00, though their own hours
  // only touch at 22:00.
  expect(conflitsSalle(soir!, tous).map(({ titre }) => titre)).toEqual(["nuit"]);
  expect(sallesEnDouble(tous).map(({ titre }) => titre)).toEqual(["soir", "nuit"]);
  const journee = { occupeDebut: "2026-06-20T00:00:00.000Z", occupeFin: "2026-06-22T00:00:00.000Z" };
  // `soir` and `nuit` need 100 chairs each between 20:00 and 23:00. `matin` is over by then, and
  // the quote of 100 more isn't counted.
  expect(picUtilisationMateriel("chaise", journee, tous, undefined)).toBe(200);
  // Leaving out `nuit`, as when it is the one being edited, no two of the others add up.
  expect(picUtilisationMateriel("chaise", journee, tous, nuit!._id)).toBe(100);
});

test("the plan of payments adds up to the total, and tells what is late", () => {
  const proposer = (total: number, debut: Jour) => proposerEcheancier(total, debut, AUJOURDHUI, 1_000);
  expect(proposer(1_000_000, "2026-08-10")).toEqual([
    { date: AUJOURDHUI, montant: 300_000 },
    { date: "2026-07-11", montant: 400_000 },
    { date: "2026-08-03", montant: 300_000 },
  ]);
  // A month before is 21 May, already past, so its 40% joins the 30% of today.
  expect(proposer(1_000_000, "2026-06-20").map(({ montant }) => montant)).toEqual([700_000, 300_000]);
  // A week before has passed as well: a single payment is left.
  expect(proposer(1_000_000, "2026-06-12")).toEqual([{ date: AUJOURDHUI, montant: 1_000_000 }]);
  // 510 and 680 both round to 1 000, which would leave -300 for the last payment; the whole total
  // is asked at once instead.
  expect(proposer(1_700, "2026-08-10")).toEqual([{ date: AUJOURDHUI, montant: 1_700 }]);
  const suivre = (paye: number, reste: number) =>
    etatEcheancier(
      [
        { date: "2026-06-01", montant: 300_000 },
        { date: "2026-06-09", montant: 400_000 },
        { date: "2026-06-19", montant: 100_000 },
      ],
      { paye, reste },
      AUJOURDHUI,
    );
  // The 500 000 paid fill the first payment, then 200 000 of the second, which is late because its
  // day was yesterday.
  const suivies = suivre(500_000, 300_000);
  expect(suivies.map(({ etat, regle }) => [etat, regle])).toEqual([
    ["reglee", 300_000],
    ["enRetard", 200_000],
    ["aVenir", 0],
  ]);
  expect(prochaineEcheance(suivies)).toMatchObject({ date: "2026-06-09", du: 200_000 });
  // Fewer guests came than were planned.
  expect(prochaineEcheance(suivre(500_000, 50_000))).toMatchObject({ date: "2026-06-09", du: 50_000 });
  // With 550 000 in all, the second payment shrinks to 250 000, fully covered, and the third drops
  // out.
  expect(prochaineEcheance(suivre(550_000, 0))).toBeUndefined();
});

test("a deposit that two drawers gave back is told as it is", () => {
  const mouvement = (sens: string, montant: number, cle: string) => ({
    _id: `mouvement_caisse:${cle}`,
    sens,
    montant,
    evenementId: "evenement:1",
  });
  const donnees = listes({
    evenements: [evenement("1", { caution: 200_000 })],
    evenementEtapes: [
      etape("1", "caution", { montant: 200_000 }),
      etape("1", "caution_rendue", { retenue: 50_000, motif: "Casse" }),
    ],
    mouvementsCaisse: [
      mouvement("entree", 200_000, "1"),
      mouvement("sortie", 150_000, "2"),
      mouvement("sortie", 150_000, "3"),
    ] as never,
  });
  const [suivi] = evenementsSuivis(donnees, AUJOURDHUI);
  // 200 000 received, less 50 000 kept, left 150 000 to give back. It went out twice, hence 150
  // 000 too much, told as a negative amount.
  expect(cautionEvenement(donnees, suivi!)).toEqual({
    recue: 200_000,
    rendue: 300_000,
    etatLieux: { retenue: 50_000, motif: "Casse" },
    aRegulariser: -150_000,
  });
});

test("numbers go on after the highest, and times tell the day they fall on", () => {
  // The highest number counts, not the last in the list, and the zeros in front are kept.
  expect(numeroEvenement([{ numero: "EV-041" }, { numero: "EV-007" }])).toBe("EV-042");
  // An event within one day names that day once; one that passes midnight names both.
  expect(horaireEvenement({ debut: "2026-06-20T20:00:00Z", fin: "2026-06-20T21:00:00Z" }, "UTC")).toBe(
    "samedi 20 juin 2026, 20:00 → 21:00",
  );
  expect(horaireEvenement({ debut: "2026-06-20T20:00:00Z", fin: "2026-06-21T02:00:00Z" }, "UTC")).toBe(
    "samedi 20 juin 2026 20:00 → dimanche 21 juin 2026 02:00",
  );
});

test("a note of the day tells its amount, and none once it has left the device", () => {
  const lignes = [{ commandeId: "note", nom: "Eau", prix: 500, qte: 2 }];
  const donnees = listesEssai({ commandes: [{ _id: "note" }], lignes });
  // An order that isn't in the lists gives undefined rather than 0, which would pass for a real
  // amount.
  expect([totalNote(donnees, "note"), totalNote(donnees, "partie")]).toEqual([1_000, undefined]);
});
