/*
 * Shows the tables of the room in one card per zone, and lets the user add or change a table or
 * rename a zone. The tab groups the shared tables, then passes each group and one stable callback
 * to its card, which builds its columns from them. Table entry goes through a window owned by the
 * tab, while renaming happens in place of the card's header. Neither updates a list here: the
 * display follows the tables given by useListes.
 */
import { LayoutGrid, Pencil, Plus } from "lucide-react";
import { useCallback, useMemo, useState } from "react";
import type { Table } from "@/core/data/documents/catalogue";
import { grouper } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BoutonFormulaire, CadreFormulaire, ResumeRefus } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { Tableau } from "@/ui/table/Tableau";
import { renommerZoneGestion } from "@/writers/catalogue/gestionCatalogue";
import { colonnesTables } from "./colonnesTables";
import { FenetreSaisieTable, LONGUEUR_ZONE } from "./FenetreSaisieTable";

/**
 * Kept outside the components so that the table gets the same function at each render.
 */
const cleTable = ({ _id }: Table) => _id;

/** Tables of the room, zone by zone, in the order in which they are served. */
export function OngletSalle() {
  const { tables } = useListes();
  /** Id of a table, or none for a new one. */
  const [ouverte, setOuverte] = useState<{ id?: string }>();
  // Must keep its identity between renders: it is a dependency of the columns memoised in
  // CarteZone, which would otherwise be rebuilt each time the tab renders.
  const modifier = useCallback(({ _id }: Table) => setOuverte({ id: _id }), []);
  // Pairs of a zone name and its tables. Memoised so that each group remains the same array until
  // the tables change, which the column memo of the cards also needs. The pairs give the cards,
  // the zone count and the choices offered in the window.
  const zones = useMemo(() => [...grouper(tables, ({ zone }) => zone)], [tables]);
  // Hidden tables are still part of the total; this count is added to the summary only when it is
  // above 0.
  const masquees = tables.filter(({ actif }) => !actif).length;
  // Stands alone in the empty state, and takes the free width on small screens only when it sits
  // beside the summary.
  const nouvelle = (
    <Bouton
      variante="principal"
      icone={Plus}
      onClick={() => setOuverte({})}
      className={tables.length > 0 ? "max-sm:grow" : ""}
    >
      {traduire("Nouvelle table")}
    </Bouton>
  );
  return (
    <div className="flex flex-col gap-3">
      {tables.length === 0 ? (
        <CadreCarte>
          <EtatVide
            icone={LayoutGrid}
            titre={traduire("Aucune table")}
            description={traduire(
              "Ajoutez les tables de la salle, de la terrasse ou du comptoir : elles apparaîtront sur le plan de salle.",
            )}
            action={nouvelle}
          />
        </CadreCarte>
      ) : (
        <>
          <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
            <p className="mr-auto text-petit text-encre-2">
              {joindre(
                traduirePluriel(tables.length, "{n} table", "{n} tables"),
                traduirePluriel(zones.length, "{n} zone", "{n} zones"),
                masquees > 0 && traduirePluriel(masquees, "{n} masquée", "{n} masquées"),
              )}
            </p>
            {nouvelle}
          </div>
          {zones.map(([zone, siennes]) => (
            <CarteZone key={zone} zone={zone} tables={siennes} onModifier={modifier} />
          ))}
          <p className="text-xs text-encre-3">
            {traduire(
              "Une table masquée disparaît du plan de salle mais reste dans l'historique et les rapports.",
            )}
          </p>
        </>
      )}
      {ouverte && (
        <FenetreSaisieTable
          id={ouverte.id}
          zones={zones.map(([zone]) => zone)}
          onFermer={() => setOuverte(undefined)}
        />
      )}
    </div>
  );
}

interface ProprietesZone {
  zone: string;
  /**
   * The tables of this zone only.
   */
  tables: readonly Table[];
  onModifier: (table: Table) => void;
}

/**
 * The tab uses the zone name as React key, so after a rename the card is mounted afresh under the
 * new name, with its header back to normal. The tables stay visible below while the name is being
 * typed.
 */
function CarteZone({ zone, tables, onModifier }: ProprietesZone) {
  // Held by each card, so opening the rename form of one zone leaves the others as they are.
  const [renommee, setRenommee] = useState(false);
  const colonnes = useMemo(() => colonnesTables({ tables, onModifier }), [tables, onModifier]);
  return (
    <CadreCarte className="overflow-clip">
      {renommee ? (
        <RenommerZone zone={zone} onFermer={() => setRenommee(false)} />
      ) : (
        <EnteteCarte
          titre={zone}
          sousTitre={traduirePluriel(tables.length, "{n} table", "{n} tables")}
          actions={
            <BoutonIcone
              icone={Pencil}
              libelle={traduire("Renommer la zone {zone}", { zone })}
              onClick={() => setRenommee(true)}
            />
          }
        />
      )}
      <Tableau
        libelle={zone}
        colonnes={colonnes}
        lignes={tables}
        cle={cleTable}
        onOuvrir={onModifier}
        vide={null}
      />
    </CadreCarte>
  );
}

interface ProprietesRenommer {
  zone: string;
  /**
   * Called on quitting, and after submitting whether or not the name has changed.
   */
  onFermer: () => void;
}

/**
 * Small form that takes the place of the card's header. A zone is known here by its name alone, so
 * the writer receives the old name to find it and the new one to give it.
 */
function RenommerZone({ zone, onFermer }: ProprietesRenommer) {
  const formulaire = useFormulaire({
    bref: true,
    depart: () => ({ nom: zone }),
    enregistrer: async (valeurs) => {
      const nom = valeurs.nom.trim();
      // A blank or unchanged name writes nothing and just closes the form. For the zone Salle,
      // typing " Salle " is trimmed to the same name and counts as unchanged.
      if (nom && nom !== zone) {
        // Awaited before the notice and the closing, so a failed write triggers neither and the
        // form stays open with the typed name.
        await renommerZoneGestion(zone, nom, auteurCourant());
        notifier(traduire("Zone renommée"), { detail: `${zone} → ${nom}` });
      }
      onFermer();
    },
  });
  return (
    <CadreFormulaire
      de={formulaire}
      className="flex flex-wrap items-end gap-2 border-b border-trait px-4 py-3"
    >
      <ChampDe
        de={formulaire}
        nom="nom"
        libelle={traduire("Nouveau nom de la zone {zone}", { zone })}
        className="flex-[1_1_14rem]"
      >
        {(champ) => <SaisieTexte {...champ} autoFocus maxLength={LONGUEUR_ZONE} />}
      </ChampDe>
      <BoutonQuitter onClick={onFermer} />
      <BoutonFormulaire de={formulaire} className="">
        {traduire("Renommer")}
      </BoutonFormulaire>
      <ResumeRefus de={formulaire} />
    </CadreFormulaire>
  );
}
