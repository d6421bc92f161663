/*
 * Checks how changes that devices out of touch made to one booking are merged into a single set of
 * fields. Each case has a base and a few changes; champsModifies names what a change touched, then
 * champsDossier settles each group of fields by the latest change that names one of them, or else
 * by the base.
 */
import { expect, test } from "vitest";
import { champsDossier, champsModifies, type Dossier, type GenreDossier } from "./dossiers";

const a = (heure: number) => `2027-03-01T${String(heure).padStart(2, "0")}:00:00.000Z`;

/** What two devices out of touch changed, at which hour, and what holds once they meet. */
const CAS: [
  string,
  GenreDossier,
  object,
  readonly [heure: number, change: object, champs?: object][],
  object,
][] = [
  [
    "an event moved to the evening, then shortened: the last times hold together",
    "evenement",
    { titre: "Mariage", salleId: "salle:1", debut: a(14), fin: a(22) },
    [
      [9, { debut: a(20), fin: a(23) }],
      [10, { fin: a(18) }],
    ],
    { titre: "Mariage", salleId: "salle:1", debut: a(14), fin: a(18) },
  ],
  [
    "a phone number typed after a stay was made longer",
    "sejour",
    { chambreId: "chambre:1", client: { nom: "Awa" }, depart: a(10), prix: 15_000 },
    [
      [9, { depart: a(20) }],
      [10, { client: { nom: "Awa", telephone: "699" } }],
    ],
    { chambreId: "chambre:1", client: { nom: "Awa", telephone: "699" }, depart: a(20), prix: 15_000 },
  ],
  [
    "a quote whose discount changed here and lines there: one of the two quotes, whole",
    "evenement",
    { lignes: ["chaises"], remise: 5_000, note: "Ouest" },
    [
      [9, { lignes: ["chaises", "sono"], remise: undefined }],
      [8, { remise: 9_000, note: undefined }],
    ],
    { lignes: ["chaises", "sono"] },
  ],
  [
    "an appointment moved by a device whose clock is two hours behind, by somebody who knew of the first move",
    "rdv",
    { client: { nom: "Awa" }, debut: a(9), ressourceId: "ressource:1" },
    [
      [12, { debut: a(15), ressourceId: "ressource:2" }],
      [10, { debut: a(16) }, { decideLe: a(13) }],
    ],
    { client: { nom: "Awa" }, debut: a(16), ressourceId: "ressource:1" },
  ],
  [
    "an appointment moved elsewhere after the client had come",
    "rdv",
    { debut: a(9), ressourceId: "ressource:1" },
    [
      [9, { ressourceId: "ressource:2" }],
      [19, { debut: a(15) }],
    ],
    { debut: a(9), ressourceId: "ressource:2" },
  ],
];

test.each(CAS)("%s", (_cas, genre, base, changements, attendu) => {
  const modifs = changements.map(([heure, change, champs], rang) => {
    const apres = { ...base, ...change };
    // Compared with the base, not with the change before, since neither device saw the other's.
    // The record saved is still whole: that is how a later `debut` brings `ressource:1` back.
    const modifies = champsModifies(genre, base as never, apres as never);
    // `champs` comes last to add `decideLe`, which outranks `creeLe`: 13:00 beats 12:00 although
    // that device wrote 10:00.
    return { _id: `modif:${rang}`, creeLe: a(heure), ...apres, modifies, ...champs };
  });
  const dossier = { base, modifs, etapes: [] } as unknown as Dossier<typeof genre>;
  // 18:00 is the instant that closes the booking: the change of 19:00 in the last case is left
  // out.
  expect(champsDossier(genre, dossier, a(18))).toEqual(attendu);
  // Whatever the order in which they arrive.
  modifs.reverse();
  expect(champsDossier(genre, dossier, a(18))).toEqual(attendu);
});

test("an untouched field isn't named, in whatever order its parts stand", () => {
  const avant = { client: { nom: "Awa", telephone: "699" }, debut: a(9), prestations: [] };
  const apres = { client: { telephone: "699", nom: "Awa" }, debut: a(9), prestations: [], note: "Retard" };
  // `client` has the same values in another order, so only `note`, absent before, counts as
  // changed.
  expect(champsModifies("rdv", avant, apres)).toEqual(["note"]);
});
