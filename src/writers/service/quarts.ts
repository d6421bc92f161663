import type { BilanPreparation, Quart } from "@/core/data/documents/atelier";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { entree } from "@/core/data/ecrireDocument";
import { enFrancais } from "@/core/i18n/traduire";
import { couper } from "@/core/settings/textes";
import { ecrireUneFois } from "../ecriture";
import { creerFiche } from "../fiches";

export const entreeService = (station: string, parId: IdPersonne) =>
  entree(parId, "service.prise", station === "bar" ? "Bar" : station === "cuisine" ? "Cuisine" : station);

/** A preparer takes a station. */
export const prendreService = (station: string, parId: IdPersonne, id: IdDe<"quart">): Promise<Quart> =>
  creerFiche("quart", { station }, entreeService(station, parId), id);

export const entreeFinService = ({ articles }: Pick<BilanPreparation, "articles">, parId: IdPersonne) =>
  entree(
    parId,
    "service.cloture",
    enFrancais(articles > 1 ? "{n} articles préparés" : "{n} article préparé", { n: articles }),
  );

/** Ends a shift and freezes its figures; silent when another device has ended it. */
export async function cloturerService(
  quart: Pick<Quart, "_id">,
  bilan: BilanPreparation,
  parId: IdPersonne,
  note = "",
) {
  const taillee = couper(note.trim(), 500);
  await ecrireUneFois(
    {
      _id: `quart_fin:${quart._id}`,
      type: "quart_fin",
      quartId: quart._id,
      bilan,
      ...(taillee && { note: taillee }),
      parId,
    },
    entreeFinService(bilan, parId),
  );
}
