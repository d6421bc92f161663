/*
 * Records the shifts of each station, day by day from `PREMIER_JOUR` down to today. The start of a
 * shift is queued first, and its end is queued from within that callback because it needs the id
 * of the shift just written.
 */
import type { FinQuart, Quart } from "@/core/data/documents/atelier";
import type { Role } from "@/core/data/documents/catalogue";
import { statistiquesPreparation } from "@/domain/service/quarts";
import { entreeFinService, entreeService } from "@/writers/service/quarts";
import type { Chronique } from "./chronique";
import { PREMIER_JOUR } from "./recit";

/**
 * A station that is not listed here falls back to `barman`.
 */
const PREPARATEURS: Readonly<Record<string, Role>> = { cuisine: "cuisinier" };

/** Who held each station, with the figures of their shift; today's goes on. */
export function servicesDemo(chronique: Chronique, stations: readonly string[]): void {
  const [ouverture, fermeture] = chronique.catalogue.metier.activite.horaires;
  for (const station of stations)
    for (let jour = PREMIER_JOUR; jour >= 0; jour--) {
      const parId = chronique.membre(PREPARATEURS[station] ?? "barman")._id;
      chronique.prevoir(chronique.instant(jour, ouverture + 3), (debut) => {
        const quart = chronique.noter<Quart>("quart", chronique.cle(), debut, { station, parId });
        chronique.journal(debut, entreeService(station, parId));
        if (jour > 0)
          chronique.prevoir(chronique.instant(jour, fermeture - 2), (fin) => {
            // Computed when the shift ends, over its own span, person and station. `top` is
            // dropped, so neither the record nor the journal holds it.
            const { top: _, ...bilan } = statistiquesPreparation(chronique.listes(), {
              debut,
              fin,
              parId,
              station,
            });
            const champs = { quartId: quart._id, bilan, parId };
            // Keyed by the shift's own id, which pairs each end with one shift.
            chronique.noter<FinQuart>("quart_fin", quart._id, fin, champs);
            chronique.journal(fin, entreeFinService(bilan, parId));
          });
      });
    }
}
