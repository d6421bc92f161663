import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ligne } from "@/core/data/documents/ventes";
import { ecrireDocuments } from "@/core/data/ecrireDocument";
import type { TexteStocke } from "@/core/i18n/traduire";
import { preparerCloture } from "../orders/commandes";
import { entreeAnnulation, preparerAnnulation } from "../orders/lignes";

/** Tickets of the door that nobody paid: their sale ends without them, in one write. */
export const annulerEntrees = (
  commandeId: string,
  lignes: readonly Ligne[],
  motif: TexteStocke,
  parId: IdPersonne,
) =>
  ecrireDocuments(
    [
      ...lignes.map((ligne) => preparerAnnulation(ligne, { motif, parId, valideParId: parId })),
      preparerCloture(commandeId, parId),
    ],
    ...lignes.map((ligne) => entreeAnnulation(ligne, { motif, parId })),
  );
