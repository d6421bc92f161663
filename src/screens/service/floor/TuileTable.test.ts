/*
 * Takes one tile through the order of priority in signeTable. It starts with every reason for a
 * sign present, and each step removes or lowers one, so the text next in line must come up.
 */
import { expect, test } from "vitest";
import type { Table } from "@/core/data/documents/catalogue";
import type { Commande } from "@/core/data/documents/ventes";
import { documentEssai } from "@/core/data/listesEssai";
import { signeTable } from "./TuileTable";

/**
 * The sign depends only on how many bills there are, so empty documents are enough.
 */
const additions = (nombre: number) => Array.from({ length: nombre }, () => documentEssai<Commande>({}));

/** A table of four with every reason for a badge at once; each row takes the most pressing one away. */
test("a table shows the one thing that matters most", () => {
  const tuile = {
    mienne: false,
    noms: [],
    serveur: "",
    minutes: 0,
    onClick: () => {},
    info: {
      table: documentEssai<Table>({ places: 4 }),
      additions: additions(2),
      total: 0,
      brut: 0,
      pretes: 2,
    },
    qr: 1,
    caisse: [{ nature: "addition" }, { nature: "commande" }] as const,
    reservation: { heure: "12:30", nom: "M. Fotso" },
  };
  const etapes: [object, unknown][] = [
    [{}, "QR · 1"],
    [{ qr: 0 }, "2 prêts"],
    [{ info: { ...tuile.info, pretes: 0 } }, "À la caisse"],
    [{ caisse: [{ nature: "addition" }] }, "Addition demandée"],
    [{ caisse: [] }, "2 additions"],
    [{ info: { ...tuile.info, pretes: 0, additions: additions(1) } }, "Occupée"],
    [{ info: { ...tuile.info, pretes: 0, additions: [] } }, "12:30"],
    [{ reservation: undefined }, 4],
  ];
  let courante = tuile;
  for (const [retrait, attendu] of etapes) {
    // Changes add up from row to row. The `info` overrides are spread from the first tile, though,
    // so a later one must repeat `pretes: 0` or the two ready dishes would come back.
    courante = { ...courante, ...retrait };
    expect(signeTable(courante).texte).toBe(attendu);
  }
});
