/*
 * Edits one table of the room in a side panel, or creates one when it gets no id. The form starts
 * from the stored table or from defaults, checks the name and the zone, then writes through
 * fichesSaisies, shows a notice and closes. The zone is either picked from the known ones or typed
 * freely; the form value nouvelleZone decides which of the two inputs is drawn.
 */
import { LayoutGrid } from "lucide-react";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { joindre, nomsIdentiques } from "@/core/settings/textes";
import type { FicheTable } from "@/domain/catalogue/gestion/lieux";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { Compteur } from "@/ui/forms/Compteur";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import { enregistrerTableGestion } from "@/writers/catalogue/gestionCatalogue";

/**
 * Also limits the field that renames a zone in OngletSalle, so a zone name has the same maximum
 * length in both places.
 */
export const LONGUEUR_ZONE = 40;
const LONGUEUR_NOM = 20;
/**
 * Highest count the seat counter is given; its lowest is 1.
 */
const PLACES_MAX = 50;
/** No zone is called so: names are stored trimmed. */
const NOUVELLE_ZONE = " ";

interface Proprietes {
  /** None for a new one. */
  id: string | undefined;
  /**
   * Names already in use. The first is the default of a new table, and an empty list makes the
   * field start as free text.
   */
  zones: readonly string[];
  /**
   * Called on cancelling, on closing the window and after a successful write.
   */
  onFermer: () => void;
}

export function FenetreSaisieTable({ id, zones, onFermer }: Proprietes) {
  const { tables } = useListes();
  // Undefined when no table has this id, as for a new one; the starting values below then fall
  // back on their defaults.
  const table = indexerParId(tables).get(id ?? "");
  const formulaire = useFormulaire({
    // With zones Salle and Terrasse, a new table starts in Salle with 4 seats and the list shown.
    // With no zone at all, nouvelleZone is true from the start and the text input is shown. A
    // stored minimum of null becomes 0 for the amount field.
    depart: () => ({
      nom: table?.nom ?? "",
      zone: table?.zone ?? zones[0] ?? "",
      nouvelleZone: !zones.length,
      places: table?.places ?? 4,
      minimum: table?.minimum ?? 0,
    }),
    suivi: table,
    // A new table has no id yet, so the one derived from the key of this entry stands in for it. A
    // table already stored under that id is thus not taken for a duplicate of itself. A blank name
    // gets its own message and is not compared with the others.
    verifier: ({ nom, zone }, cle) => ({
      nom:
        (!nom.trim() && traduire("Indiquez un nom.")) ||
        (tables.some(
          (autre) => autre._id !== (id ?? fichesSaisies(cle).id("tables")) && nomsIdentiques(autre.nom, nom),
        ) &&
          traduire("La table « {nom} » existe déjà.", { nom: nom.trim() })),
      zone: !zone.trim() && traduire("Indiquez une zone."),
    }),
    // The notice and the closing wait for the write: if it fails, neither happens and the window
    // keeps what was typed.
    enregistrer: async (saisie, cle, avant) => {
      // Applied to the values both before and after, so the writer gets them in the same form:
      // names trimmed, and a minimum of 0 turned into null.
      const decrire = ({ nom, zone, places, minimum }: typeof saisie): FicheTable => ({
        _id: id,
        nom: nom.trim(),
        zone: zone.trim(),
        places,
        minimum: minimum || null,
      });
      // The notice shows the name and zone that the write returns, not the raw input.
      const { nom, zone } = await fichesSaisies(cle).ecrire(
        "tables",
        decrire(saisie),
        enregistrerTableGestion,
        {
          avant: decrire(avant),
        },
      );
      notifier(id ? traduire("Table modifiée") : traduire("Table ajoutée"), {
        detail: joindre(nom, zone),
      });
      onFermer();
    },
  });
  // Picking the last option of the list yields NOUVELLE_ZONE, which is not kept as a zone: the
  // handler empties the zone and sets nouvelleZone in one change, and the text input replaces the
  // list.
  const libre = useValeurs(formulaire, ({ nouvelleZone }) => nouvelleZone);
  return (
    <Fenetre
      forme="panneau"
      titre={id ? traduire("Modifier la table") : traduire("Nouvelle table")}
      icone={LayoutGrid}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire}>
        <ChampDe
          de={formulaire}
          nom="nom"
          libelle={traduire("Nom")}
          aide={traduire("Tel qu'il apparaît sur le plan de salle, par exemple T15 ou VIP 4.")}
        >
          {(champ) => <SaisieTexte {...champ} autoFocus maxLength={LONGUEUR_NOM} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="zone" libelle={traduire("Zone")}>
          {({ valeur, onChange }) =>
            libre ? (
              <SaisieTexte
                valeur={valeur}
                onChange={onChange}
                // Once it has taken the place of the list.
                autoFocus={zones.length > 0}
                maxLength={LONGUEUR_ZONE}
                placeholder={traduire("Ex. : Salle, Terrasse, Carré VIP")}
              />
            ) : (
              <ListeDeroulante
                value={valeur}
                onChange={({ target }) =>
                  target.value === NOUVELLE_ZONE
                    ? formulaire.changer({ zone: "", nouvelleZone: true })
                    : onChange(target.value)
                }
              >
                {zones.map((zone) => (
                  <option key={zone}>{zone}</option>
                ))}
                <option value={NOUVELLE_ZONE}>{traduire("Nouvelle zone…")}</option>
              </ListeDeroulante>
            )
          }
        </ChampDe>
        <ChampDe groupe de={formulaire} nom="places" libelle={traduire("Places")}>
          {(champ) => (
            <Compteur
              {...champ}
              min={1}
              max={PLACES_MAX}
              moins={traduire("Une place de moins")}
              plus={traduire("Une place de plus")}
            />
          )}
        </ChampDe>
        <ChampDe
          de={formulaire}
          nom="minimum"
          libelle={traduire("Minimum de consommation")}
          aide={traduire(
            "Table VIP : facultatif. À l’encaissement, le complément est proposé s’il n’est pas atteint.",
          )}
        >
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
      </CadreFormulaire>
    </Fenetre>
  );
}
