/*
 * Turns the description of one trade into the starting documents of a demonstration, in memory and
 * without writing to a database. One Chronique carries the whole run: it holds the clock, the
 * seeded draws and the growing list of documents that each step adds to. The clients come first,
 * then the steps that tell the story, then `derouler` plays the events foreseen so far. The
 * remaining steps run once that history is played, and the result is handed back as catalogue and
 * operations.
 */
import type { DocumentBase } from "@/core/data/documents/commun";
import { rendreMarchandise } from "./achatsDemo";
import { approvisionner } from "./approvisionner";
import { type CatalogueDemo, type CodeEquipe, creerCatalogueDemo } from "./catalogueDemo";
import { Chronique } from "./chronique";
import { cloturesJourneeDemo } from "./cloturesJourneeDemo";
import { demandesDemo } from "./demandesDemo";
import { devisDemo } from "./devisDemo";
import { generateurAleatoire } from "./generateurAleatoire";
import { incidentsDemo } from "./incidentsDemo";
import type { Metier } from "./metier";
import { personnelDemo } from "./personnelDemo";
import { tenirCaisse } from "./tenirCaisse";

/** Everything that the two databases of a demonstration start with. */
export interface DonneesDemo {
  catalogue: Pick<CatalogueDemo, "documents" | "equipe">;
  operations: readonly DocumentBase[];
}

/**
 * Any draw added or removed in a step shifts the ones that follow it in this sequence, and so
 * changes the rest of the story.
 */
const GRAINE = 20_260;

/** An establishment and its last fourteen days: the same seed tells the same story, whatever the day. */
export function fonderDemo(
  secteur: string,
  metier: Metier,
  maintenant: number,
  code: CodeEquipe,
  raconter: (chronique: Chronique) => void,
): DonneesDemo {
  const chronique = new Chronique(
    (debutJour) => creerCatalogueDemo(secteur, metier, debutJour, code),
    maintenant,
    generateurAleatoire(GRAINE),
  );
  // One client a day at minute 640 (10:40 UTC): the first 40 days before the installation, the
  // second 39. A forty-first would fall on the day itself. A negative argument to `jour` looks
  // ahead, and `slice(5)` keeps month and day, "03-15" from "2027-03-15". A value of 0 counts as
  // no birthday.
  for (const [i, { cle, anniversaireDans, ...client }] of metier.clients.entries())
    chronique.inscrireClient(cle, chronique.instant(40 - i, 640), {
      ...client,
      anniversaire: anniversaireDans ? chronique.jour(-anniversaireDans).slice(5) : undefined,
    });
  tenirCaisse(chronique);
  raconter(chronique);
  devisDemo(chronique);
  rendreMarchandise(chronique);
  incidentsDemo(chronique);
  // What a step foresees after this call stays in the queue, as nothing here plays it a second
  // time.
  chronique.derouler();
  approvisionner(chronique);
  demandesDemo(chronique);
  cloturesJourneeDemo(chronique);
  personnelDemo(chronique);
  return { catalogue: chronique.catalogue, operations: chronique.documents };
}
