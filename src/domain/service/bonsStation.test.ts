/*
 * Checks the history of a station's tickets and the totals drawn from it. A small text format
 * describes each line with its states, and a helper turns it into lists, so that one test can hold
 * many cases. The same tickets are then read one by one, summed up, and filtered.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { bilanBons, bonsStation } from "./bonsStation";

const a = (heure: string) => `2025-03-10T${heure}Z`;

/** Lines as `name station sent[, state at]…`; each send has its own order. */
function journee(...textes: string[]) {
  const lignes = textes.map((texte) => {
    // The part before the first comma describes the line, and each later part is a state with its
    // hour and, if need be, its author.
    const [debut = "", ...etats] = texte.split(", ");
    const [nom = "", commande = "", station = "", creeLe = ""] = debut.split(" ");
    return { nom, commande, station, creeLe: a(creeLe), etats: etats.map((etat) => etat.split(" ")) };
  });
  const faits = lignes.flatMap(({ nom, etats }) =>
    etats.map(([statut = "", heure = "", parId = "bea"]) => ({
      ligneId: nom,
      statut,
      creeLe: a(heure),
      parId,
    })),
  );
  // Each line has a quantity of 2, which the total of articles relies on. Cancellations go to
  // their own list, apart from the other states.
  return listesEssai({
    lignes: lignes.map(({ nom, commande, station, creeLe }) => ({
      _id: nom,
      nom,
      qte: 2,
      commandeId: commande,
      tableId: "t",
      station,
      creeLe,
      parId: "utilisateur:awa",
    })),
    etats: faits.filter(({ statut }) => statut !== "annulee") as never[],
    annulations: faits.filter(({ statut }) => statut === "annulee") as never[],
  });
}

test("the day's tickets end where their least advanced line stands", () => {
  const donnees = journee(
    "veille c0 bar 05:59:59",
    "mojito c1 bar 12:00:00, preparation 12:01:00, prete 12:03:00 bea, servie 12:06:00",
    "cola c1 bar 12:00:00, prete 12:04:29 landry, servie 12:07:00",
    "poulet c1 cuisine 12:00:00, prete 12:20:00",
    "biere c2 bar 12:10:00, prete 12:10:30",
    "eau c2 bar 12:10:00",
    "the c3 bar 12:20:00, prete 12:20:29",
    "cafe c4 bar 12:30:00, preparation 12:31:00, annulee 12:32:00",
    "lait c5 bar 12:40:00, annulee 12:41:00",
    "jus c5 bar 12:40:00, preparation 12:42:00",
  );
  // "veille" was sent one second before the start given here, so it falls outside the day.
  const bons = bonsStation(donnees, "bar", a("06:00:00"));
  const resume = bons.map(({ cle, statut, minutesPreparation, preparePar, servieLe }) => [
    cle.slice(0, 2),
    statut,
    minutesPreparation,
    preparePar,
    servieLe?.slice(11, 16),
  ]);
  // Newest first. In c5 the cancelled milk is ignored and the juice decides; in c2 one drink is
  // ready, but the other holds the ticket at "envoye". For c1 the time runs from 12:00 to the last
  // drink, ready at 12:04:29, which gives 4 minutes; the kitchen's dish at 12:20 doesn't count.
  expect(resume).toEqual([
    ["c5", "preparation", undefined, undefined, undefined],
    ["c4", "annulee", undefined, undefined, undefined],
    ["c3", "prete", 0, "bea", undefined],
    ["c2", "envoye", undefined, "bea", undefined],
    ["c1", "servie", 4, "landry", "12:07"],
  ]);
  // Six lines that weren't cancelled, times 2, make 12 articles. The average covers only c3 and
  // c1: 0 and 4 minutes give 2.
  expect(bilanBons(bons)).toEqual({ bons: 5, servis: 1, annules: 1, articles: 12, minutesMoyennes: 2 });
  expect(bilanBons([])).not.toHaveProperty("minutesMoyennes");
  // The last argument picks lines to leave out; c3 held nothing else, so its ticket goes.
  const sansThe = bonsStation(donnees, "bar", a("06:00:00"), ({ nom }) => nom === "the");
  expect(sansThe).toHaveLength(4);
});
