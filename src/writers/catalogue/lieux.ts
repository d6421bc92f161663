/*
 * Saves the bookable resources, tables and zone names of the local catalogue. Table changes read
 * what is stored, refuse a name already taken where one is given, write, and only then add the
 * journal entry, so a failed write leaves no trace of a change that didn't happen. Resources hand
 * the same work to `enregistrerFiche`, after the details to remove have been marked. A zone has no
 * record of its own here: it is a text carried by its tables.
 */
import { baseCatalogue } from "@/core/data/bases";
import type { Ressource, Table } from "@/core/data/documents/catalogue";
import type { ADocument } from "@/core/data/documents/commun";
import { ecrireDocument, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { ecrireEnLot, lireCatalogueParType } from "../ecriture";
import { changerFiche, enregistrerFiche, prochainOrdre, refuserDoublon } from "./enregistrement";

/** Of a resource, what a form may send as null or empty to remove it. */
type Effacable<T> = { [C in keyof T]?: T[C] | null };

/**
 * A null or empty detail asks for its removal, while a detail left out says nothing about it.
 * Callers must keep these two apart.
 */
export type FicheRessource = Pick<Ressource, "nom" | "genre"> & {
  _id?: string;
  actif?: boolean;
} & Effacable<
    Pick<
      Ressource,
      "commission" | "capacite" | "typeChambre" | "tarifs" | "horsService" | "famille" | "tarifTemps"
    >
  >;

/**
 * Must list the same fields as the erasable part of `FicheRessource`: a field missing here would
 * keep its null or empty text instead of being turned into undefined.
 */
const CHAMPS_EFFACABLES = [
  "commission",
  "capacite",
  "typeChambre",
  "tarifs",
  "horsService",
  "famille",
  "tarifTemps",
] as const;

export async function enregistrerRessourceLocal(fiche: FicheRessource, parId: string) {
  // Only null and the empty text count as erased. A 0 or an undefined isn't picked up.
  const effaces = CHAMPS_EFFACABLES.filter((champ) => {
    const valeur = fiche[champ];
    return valeur === null || valeur === "";
  });
  // Spread last, so undefined replaces the null or empty text. With `{ capacite: null }` the key
  // `capacite` stays in the object and holds undefined, unlike a key the form never sent.
  const champs = { ...fiche, ...Object.fromEntries(effaces.map((champ) => [champ, undefined])) };
  await enregistrerFiche<Ressource>(
    "ressource",
    champs as Partial<Ressource> & { nom: string },
    parId,
    (nom) => traduire("« {nom} » existe déjà dans l’agenda.", { nom }),
    (ressources) => ({ ordre: ressources.length }),
  );
}

/**
 * An `_id` that matches no stored table leads to a new table under a fresh id, just as no `_id`
 * does.
 */
export async function enregistrerTableLocal(
  { _id, nom, zone, places, minimum }: Pick<Table, "nom" | "zone" | "places" | "minimum"> & { _id?: string },
  parId: string,
) {
  const tables = await lireCatalogueParType<Table>("table");
  // Comes before both branches, so neither an edit nor a creation writes anything once the name is
  // refused.
  refuserDoublon(tables, { _id, nom }, (doublon) =>
    traduire("La table « {nom} » existe déjà.", { nom: doublon }),
  );
  const ancienne = tables.find((table) => table._id === _id);
  if (ancienne) {
    // A minimum left out keeps the old one, while 0 removes it: with 4 stored, undefined gives 4
    // and 0 gives undefined.
    await changerFiche({
      ...ancienne,
      nom,
      zone,
      places,
      minimum: (minimum ?? ancienne.minimum) || undefined,
    });
    // The journal shows both names only when the name changed.
    const detail = ancienne.nom === nom ? nom : `${ancienne.nom} → ${nom}`;
    return journaliserApres(parId, "table.modification", detail);
  }
  // A minimum of 0 or undefined adds no key at all, in line with the edit above.
  const table: ADocument<Table> = {
    _id: `table:${nouvelId()}`,
    type: "table",
    nom,
    zone,
    places,
    actif: true,
    ordre: prochainOrdre(tables),
    ...(minimum && { minimum }),
  };
  await ecrireDocument(baseCatalogue, table);
  await journaliserApres(parId, "table.creation", `${nom} (${zone})`);
}

/**
 * Hiding a table only switches `actif`. The record stays, with its name, zone and order.
 */
export async function changerVisibiliteTableLocal(id: string, actif: boolean, parId: string) {
  const table = await baseCatalogue.get<Table>(id);
  await changerFiche({ ...table, actif });
  await journaliserApres(parId, actif ? "table.affichage" : "table.masquage", table.nom);
}

/**
 * Matches the zone text exactly. Giving a zone the name of another one merges the two, since
 * nothing but this text separates them.
 */
export async function renommerZoneLocal(ancienne: string, nouvelle: string, parId: string) {
  const tables = await lireCatalogueParType<Table>("table");
  // All the tables of the zone go in one batch, built on the full stored records.
  await ecrireEnLot(
    tables.filter(({ zone }) => zone === ancienne).map((table) => ({ ...table, zone: nouvelle })),
    baseCatalogue,
  );
  await journaliserApres(parId, "zone.renommage", `${ancienne} → ${nouvelle}`);
}
