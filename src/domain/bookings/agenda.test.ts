/*
 * Exercises the waiting queue, appointment overlaps and the appointment form on fixed dates around
 * 1 March 2027. The helpers turn local hours into instants and back, so expectations read as
 * wall-clock times. The time zone is set again before each test, and the current time is passed in
 * wherever a result depends on it.
 */
import { beforeEach, expect, test } from "vitest";
import type { Attente } from "@/core/data/documents/reservations";
import { documentEssai } from "@/core/data/listesEssai";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import { chevauchementsRendezVous, occupations } from "./creneauxRdv";
import { estimerPassagesFile } from "./fileAttente";
import type { RendezVous } from "./rendezVous";
import { disponibilites, partTotal, prochainCreneau, rendezVousSaisi } from "./rendezVousSaisi";

/**
 * Has to agree with the +01:00 written into `a` and the hour added in `heureDe`; this zone keeps
 * that offset all year.
 */
const FUSEAU = "Africa/Douala";
beforeEach(() => reglerEssai({ parametres: { fuseau: FUSEAU } }));

/** Hours as the house reads them. */
const a = (heure: string) => new Date(`2027-03-01T${heure}:00+01:00`).toISOString();
/**
 * Adds one hour to the UTC instant, then cuts HH:MM out of the ISO text: 09:15Z reads 10:15. An
 * empty instant stays empty.
 */
const heureDe = (instant = "") =>
  instant && new Date(Date.parse(instant) + 3_600_000).toISOString().slice(11, 16);

/**
 * The client is named after the start time, so a test can tell appointments apart by name.
 * `champs` comes last and overrides the defaults.
 */
const rdv = (ressourceId: string, de: string, jusqua: string, champs: Partial<RendezVous> = {}): RendezVous =>
  documentEssai<RendezVous>({
    client: { nom: de },
    debut: a(de),
    fin: a(jusqua),
    ressourceId,
    statut: "prevu",
    ...champs,
  });
/**
 * A duration of 0 makes a client without any service, not a service of zero minutes.
 */
const attente = (_id: string, duree: number, preferenceId?: string): Attente =>
  documentEssai<Attente>({
    _id,
    client: { nom: _id },
    preferenceId,
    prestations: duree ? [{ produitId: "", nom: "", prix: 0, duree }] : [],
  });

// Starts fall on quarter hours: 10:07 gives 10:15. In the first case awa is then busy until 11:15
// and ines until 10:45, so the third client gets ines. In the closing case, 60 minutes from 20:30
// would end at 21:30, past 21:00, hence the dash, while the cancelled appointment holds nobody.
test.each<
  [string, { file: Attente[]; tous?: RendezVous[]; maintenant?: string; personnes?: string[] }, string]
>([
  [
    "three who wait and two free people: the third has whoever ends first",
    { file: [attente("1", 60), attente("2", 30), attente("3", 20)] },
    "10:15 awa, 10:15 ines, 10:45 ines",
  ],
  [
    "who asks for a person waits for them, unless they no longer work here",
    {
      file: [attente("1", 30, "awa"), attente("2", 30, "partie")],
      tous: [rdv("awa", "09:00", "12:00")],
    },
    "12:00 awa, 10:15 ines",
  ],
  [
    "a client in the chair keeps their person until they have paid, were it later than planned",
    {
      file: [attente("1", 30, "awa")],
      tous: [rdv("awa", "09:00", "10:00", { statut: "encours" })],
      maintenant: "10:15",
    },
    "10:30 awa",
  ],
  [
    "a visit has to end before the house closes, and a shorter one may still fit",
    {
      file: [attente("1", 60), attente("2", 0)],
      tous: [rdv("awa", "19:00", "20:30"), rdv("ines", "19:00", "20:30", { statut: "annule" })],
      maintenant: "20:20",
    },
    "—, 20:30 awa",
  ],
  ["nobody receives", { file: [attente("1", 30)], personnes: [] }, "—"],
])("%s", (_cas, { file, tous = [], maintenant = "10:07", personnes = ["awa", "ines"] }, attendues) => {
  const estimations = estimerPassagesFile(file, {
    personnes,
    tous,
    maintenant: a(maintenant),
    fermeture: a("21:00"),
  });
  // Estimates are read in the order of the map, which has to follow the queue; a client who can't
  // be placed still has an entry, shown as a dash.
  expect(
    [...estimations.values()]
      .map((une) => (une ? `${heureDe(une.debut)} ${une.ressourceId}` : "—"))
      .join(", "),
  ).toBe(attendues);
});

test("people and stations are taken by what overlaps, not by what only touches, nor by who won't come", () => {
  const tous = [
    rdv("awa", "09:00", "10:00", { posteId: "cabine" }),
    rdv("awa", "10:00", "10:30"),
    rdv("awa", "10:30", "11:00", { statut: "absent" }),
    rdv("ines", "10:15", "10:45", { posteId: "cabine" }),
  ];
  // The window is 10:00 to 11:00; each call adds the person, station or own id to look for.
  const genent = (champs: object) =>
    chevauchementsRendezVous(
      { debut: a("10:00"), fin: a("11:00"), ...champs },
      occupations(tous, a("08:00")),
    ).map(({ client }) => client.nom);
  expect(genent({ ressourceId: "awa" })).toEqual(["10:00"]);
  // An appointment being edited doesn't clash with itself.
  expect(genent({ ressourceId: "awa", _id: tous[1]?._id })).toEqual([]);
  expect(genent({ posteId: "cabine" })).toEqual(["10:15"]);
  // With neither person nor station there is nothing to clash over.
  expect(genent({})).toEqual([]);
});

test("without a preference the first free person is taken, at the next time that day at which somebody is", () => {
  // Awa is taken until 09:00 and ines until 08:00, so at 08:00 only ines can take the 60 minutes.
  const journee = {
    personnes: ["awa", "ines"],
    autres: occupations([rdv("awa", "07:00", "09:00"), rdv("ines", "07:00", "08:00")], a("06:00")),
    fuseau: FUSEAU,
  };
  const prestations = [{ produitId: "", nom: "Coupe", prix: 3_000, duree: 60 }];
  const saisi = { jour: "2027-03-01" as const, heure: "08:00", prestations, ressourceId: "", posteId: "" };
  expect(disponibilites(saisi, journee)).toMatchObject({
    libres: ["ines"],
    ressourceId: "ines",
    chevauches: [],
  });
  // Nobody is free at 07:30, yet no clash is listed, because no person was chosen.
  expect(disponibilites({ ...saisi, heure: "07:30" }, journee)).toMatchObject({ libres: [], chevauches: [] });
  const prochain = (maintenant: string, choix = {}) =>
    prochainCreneau({ ...saisi, ...choix }, journee, a(maintenant));
  // Another day begins when the house opens.
  expect(prochainCreneau(saisi, journee, "2027-02-27T12:00:00.000Z")).toEqual({
    ressourceId: "ines",
    heure: "08:00",
  });
  // Asking for awa skips the earlier times at which ines is free.
  expect(prochain("08:05", { ressourceId: "awa" })).toEqual({ ressourceId: "awa", heure: "09:00" });
  // When 60 minutes no longer fit that day, the result is undefined and doesn't roll over to the
  // next one.
  expect(prochain("20:01")).toBeUndefined();
});

test("the form begins where the grid was pressed, beyond midnight too, without those who no longer work here", () => {
  const ici = { fuseau: FUSEAU, maintenant: a("16:05"), ressources: [{ _id: "awa" }] };
  const saisi = (heure: string, ressourceId: string) =>
    rendezVousSaisi(undefined, { jour: "2027-03-01", heure, ressourceId }, ici);
  // Grid hours can run past 24: 24:45 becomes 00:45 on the following day.
  expect(saisi("24:45", "awa")).toMatchObject({ jour: "2027-03-02", heure: "00:45", ressourceId: "awa" });
  // Ines isn't among the resources, so the choice is left empty.
  expect(saisi("23:45", "ines")).toMatchObject({ jour: "2027-03-01", heure: "23:45", ressourceId: "" });
  const partie = rdv("ines", "09:00", "10:00", { posteId: "awa" });
  // The saved appointment's own day wins over the pressed one. Its person is cleared because ines
  // is missing from the resources, while the station stays because its id is listed.
  expect(rendezVousSaisi(partie, { jour: "2027-03-05" }, ici)).toMatchObject({
    jour: "2027-03-01",
    heure: "09:00",
    ressourceId: "",
    posteId: "awa",
  });
});

test("a new appointment is proposed in the morning, or from now on", () => {
  const heure = (jour: `${number}-${number}-${number}`, maintenant: string) =>
    rendezVousSaisi(undefined, { jour }, { fuseau: FUSEAU, maintenant: a(maintenant), ressources: [] }).heure;
  expect(heure("2027-03-01", "07:10")).toBe("09:00");
  // On the current day the default morning hour has passed, so 16:05 moves up to the next quarter.
  expect(heure("2027-03-01", "16:05")).toBe("16:15");
  expect(heure("2027-03-02", "16:05")).toBe("09:00");
});

// Amounts go up to the next multiple of 500: 30 % of 2,500 is 750, giving 1,000. The total is the
// ceiling, so 300 stays 300 instead of becoming 500.
test.each([
  [2_500, 30, 1_000],
  [2_500, 50, 1_500],
  [4_000, 30, 1_500],
  [300, 30, 300],
])("of %i, a deposit of %i %% is a round sum", (total, pourcent, acompte) => {
  expect(partTotal(total, pourcent, 500)).toBe(acompte);
});
