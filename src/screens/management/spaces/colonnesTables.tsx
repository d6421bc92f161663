/*
 * Builds the columns for a list of tables: the name with its badges, the seats, whether the table
 * shows on the floor plan, and the row's buttons. `colonnesTables` receives all that the buttons
 * need except the table, and the actions cell adds the table of its own row. Occupancy is read
 * from the local data store through one test, shared by the badge and by the button that hides a
 * table, so both follow the same rule.
 */
import { Eye, EyeOff, Pencil } from "lucide-react";
import { useStore } from "zustand";
import type { Table } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { commandeCouranteTable } from "@/domain/orders/commandes";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import { useLanceurModification } from "@/ui/forms/useEcriture";
import type { Colonne } from "@/ui/table/colonnes";
import { classes } from "@/ui/theme/classes";
import { changerVisibiliteTableGestion } from "@/writers/catalogue/gestionCatalogue";
import { BoutonsDeplacer } from "./BoutonsDeplacer";

/**
 * Calls `getState()` each time, so a click handler gets the state of that moment and not the one
 * of the last render.
 */
const estOccupee = (tableId: string) => !!commandeCouranteTable(donneesLocales.getState(), tableId);

/**
 * `!!minimum` matters when the minimum is 0: React would print a bare 0 beside the name, whereas
 * `false` prints nothing.
 */
function Identite({ table: { _id, nom, minimum, actif } }: { table: Table }) {
  // The selector ignores the state it is handed, as `estOccupee` reads the same store itself. It
  // returns a boolean, so this subscription renders the cell again when the table becomes occupied
  // or free, not on each change to the store.
  const occupee = useStore(donneesLocales, () => estOccupee(_id));
  return (
    <span className="inline-flex flex-wrap items-center gap-2">
      <span className={classes(!actif && "text-encre-3")}>{nom}</span>
      {occupee && (
        <Pastille ton="laiton" point>
          {traduire("Occupée")}
        </Pastille>
      )}
      {!!minimum && (
        <Pastille ton="info">{traduire("Minimum {montant}", { montant: formaterMontant(minimum) })}</Pastille>
      )}
    </span>
  );
}

interface ProprietesActions {
  table: Table;
  /** Of its zone. */
  tables: readonly Table[];
  onModifier: (table: Table) => void;
}

function Actions({ table, tables, onModifier }: ProprietesActions) {
  const { _id, nom, actif } = table;
  const { lancer, occupe } = useLanceurModification();
  // Only hiding is refused for an occupied table; showing one again needs no such test. The test
  // runs on the press, so an order opened since the last render still counts.
  const basculer = () => {
    if (actif && estOccupee(_id)) {
      const detail = traduire("Encaissez ou libérez {nom} avant de la masquer.", { nom });
      return notifier(traduire("Table occupée"), { ton: "erreur", detail });
    }
    const titre = actif ? traduire("Table masquée du plan") : traduire("Table réaffichée");
    // `!actif` is the state wanted, while the title was picked from the state before the change: a
    // table with `actif` true is sent `false` and announced as hidden.
    void lancer(() => changerVisibiliteTableGestion(_id, !actif, auteurCourant()), { titre, detail: nom });
  };
  return (
    <span className="inline-flex">
      <BoutonsDeplacer genre="table" fiche={table} siennes={tables} />
      <BoutonIcone
        icone={Pencil}
        libelle={traduire("Modifier {nom}", { nom })}
        onClick={() => onModifier(table)}
        // A press on the card does the same.
        className="max-sm:hidden"
      />
      <BoutonIcone
        icone={actif ? EyeOff : Eye}
        libelle={actif ? traduire("Masquer {nom}", { nom }) : traduire("Réafficher {nom}", { nom })}
        disabled={occupe}
        onClick={basculer}
      />
    </span>
  );
}

/**
 * `suite` leaves out `table` because it is the same for all the rows. Being a function, it
 * translates the titles when called, not when the module loads.
 */
export const colonnesTables = (suite: Omit<ProprietesActions, "table">): readonly Colonne<Table>[] => [
  { cle: "table", titre: traduire("Table"), cellule: (table) => <Identite table={table} /> },
  {
    cle: "places",
    titre: traduire("Places"),
    cellule: ({ places }) => traduirePluriel(places, "{n} place", "{n} places"),
    carte: "sousTitre",
    largeur: 7,
  },
  {
    cle: "plan",
    titre: traduire("Plan de salle"),
    cellule: ({ actif }) => (
      <Pastille ton={actif ? "succes" : "neutre"} point>
        {actif ? traduire("Affichée") : traduire("Masquée")}
      </Pastille>
    ),
    carte: "valeur",
    largeur: 9,
  },
  {
    cle: "actions",
    titre: traduire("Actions"),
    cellule: (table) => <Actions {...suite} table={table} />,
    carte: "actions",
    largeur: 12,
  },
];
