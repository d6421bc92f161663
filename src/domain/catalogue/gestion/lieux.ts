/*
 * Decides how the resources of the agenda and the tables of the room are saved, shown, hidden or
 * moved to another zone name. Each rule reads the catalogue it is given and returns the records to
 * write, with a journal entry and an answer, without changing that catalogue. In forms, a missing
 * detail differs from an empty one: the first is left alone, the second is removed.
 */
import type { Ressource, Table } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { changerLe } from "@/core/settings/valeursDatees";
import { prochainOrdre } from "./ordre";
import {
  changee,
  choisirPresents,
  enregistrerFiche,
  exiger,
  momentReglage,
  nomDemande,
  nouvelle,
  type Regle,
  refuserDoublon,
  rempli,
  retrouver,
} from "./regle";

/** What a form may send as null or empty to remove it. */
type Effacable<T> = { [C in keyof T]?: T[C] | null };

/**
 * Serves both the type of the form and the copying of its fields: a detail missing from this list
 * is neither accepted by the type nor picked up when saving.
 */
const DETAILS_RESSOURCE = [
  "commission",
  "capacite",
  "typeChambre",
  "tarifs",
  "horsService",
  "famille",
  "tarifTemps",
] as const;

export type FicheRessource = Pick<Ressource, "nom" | "genre"> & { _id?: string; actif?: boolean } & Effacable<
    Pick<Ressource, (typeof DETAILS_RESSOURCE)[number]>
  >;

export const enregistrerRessource: Regle<FicheRessource, { id: string }> = (catalogue, demande, contexte) => {
  const ancienne = retrouver(catalogue.ressources, demande._id);
  const { commission } = demande;
  // Null, 0 and empty text all become undefined, which removes the detail. An empty list or object
  // is kept as it is.
  const details = Object.entries(choisirPresents(demande, DETAILS_RESSOURCE)).map(([champ, valeur]) => [
    champ,
    valeur || undefined,
  ]);
  // The order of the spreads matters: for an existing resource, the dated commission replaces the
  // plain one among the details. A null commission counts there as an empty one, so its removal is
  // dated too. A new resource takes the commission as sent, and its place is the number of
  // resources so far.
  return enregistrerFiche<Ressource>(
    {
      type: "ressource",
      fiches: catalogue.ressources,
      doublon: (nom) => traduire("« {nom} » existe déjà dans l’agenda.", { nom }),
    },
    demande,
    {
      nom: nomDemande(demande),
      ...choisirPresents(demande, ["genre"]),
      ...Object.fromEntries(details),
      ...(ancienne &&
        commission !== undefined && {
          commission: rempli(
            changerLe(
              ancienne.commission ?? {},
              commission ?? {},
              ["prestations", "produits"],
              momentReglage(catalogue, contexte, "calendrier"),
            ),
          ),
        }),
      ...(!demande._id && { ordre: catalogue.ressources.length }),
    },
    contexte,
  );
};

export type FicheTable = Pick<Table, "nom" | "zone" | "places"> & {
  _id?: string;
  /** Null or 0 removes it; absent, it stays as it is. */
  minimum?: number | null;
};

export const enregistrerTable: Regle<FicheTable, { id: string }> = ({ tables }, demande, contexte) => {
  const ancienne = retrouver(tables, demande._id);
  const nom = nomDemande(demande);
  // Names are compared across all zones, so two tables cannot share one even in different rooms.
  refuserDoublon(tables, { _id: demande._id, nom }, (doublon) =>
    traduire("La table « {nom} » existe déjà.", { nom: doublon }),
  );
  // A minimum of 0 or null puts the key there with undefined, which removes it; without the key,
  // the old minimum stays.
  const champs: Partial<Table> = {
    nom,
    ...choisirPresents(demande, ["zone", "places"]),
    ...(demande.minimum !== undefined && { minimum: demande.minimum || undefined }),
  };
  // Only a new table is made visible and given a place at this point: editing a hidden one does
  // not bring it back.
  const table = ancienne
    ? changee(ancienne, champs)
    : nouvelle<Table>("table", { ...champs, actif: true, ordre: prochainOrdre(tables) }, contexte);
  return {
    fiches: [table],
    journal: ancienne
      ? {
          action: "table.modification",
          detail: ancienne.nom === nom ? nom : `${ancienne.nom} → ${nom}`,
        }
      : { action: "table.creation", detail: `${nom} (${table.zone})` },
    reponse: { id: table._id },
  };
};

export const changerVisibiliteTable: Regle<{ id: string; actif: boolean }, object> = (
  { tables },
  { id, actif },
) => {
  const table = exiger(tables, id);
  // Hiding keeps the record and changes this one field, so that the table can be shown again as it
  // was.
  return {
    fiches: [changee(table, { actif: actif === true })],
    journal: { action: actif ? "table.affichage" : "table.masquage", detail: table.nom },
    reponse: {},
  };
};

/**
 * A zone exists only as a name on its tables, so renaming it rewrites each table that bears
 * exactly the old name. Taking the name of another zone joins the two. With no match there is
 * nothing to write, but the journal entry is still returned.
 */
export const renommerZone: Regle<{ ancien: string; nouveau: string }, object> = (
  { tables },
  { ancien, nouveau },
) => ({
  fiches: tables.filter(({ zone }) => zone === ancien).map((table) => changee(table, { zone: nouveau })),
  journal: { action: "zone.renommage", detail: `${ancien} → ${nouveau}` },
  reponse: {},
});
