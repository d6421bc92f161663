/*
 * Opens a small form that describes a new means of payment and hands the result to the caller. It
 * stores nothing itself: on submit it passes the cleaned values to `onAjouter` and closes, leaving
 * the id and the active flag to the caller. The chosen type drives the operator list, so the two
 * fields have to change together.
 */
import { Wallet } from "lucide-react";
import type { Operateur } from "@/core/data/documents/commun";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import { LIBELLES_MODES, MODES_PAIEMENT, PALETTE_MOYENS } from "@/core/settings/moyensPaiement";
import { LIBELLES_OPERATEURS, MODE_PAR_OPERATEUR, operateursPays } from "@/core/settings/operateurs";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";

/**
 * The form's own shape, in which an empty string stands for "no operator" or "no colour" because
 * the inputs need a value to show. Those empty strings are removed on submit.
 */
interface Saisi {
  nom: string;
  mode: MoyenPaiement["mode"];
  /**
   * Must belong to the current `mode`, because the list offers matching operators only. That is
   * why changing the type also resets this field.
   */
  operateur: Operateur | "";
  couleur: string;
}

interface Proprietes {
  pays: string;
  /**
   * `id` and `actif` are left out of the type because this window cannot know which ids are taken.
   */
  onAjouter: (moyen: Omit<MoyenPaiement, "id" | "actif">) => void;
  onFermer: () => void;
}

/** A means that the establishment names itself. */
export function FenetreNouveauMoyen({ pays, onAjouter, onFermer }: Proprietes) {
  const formulaire = useFormulaire<Saisi>({
    // The type starts on "momo", so the operator list is already filtered for it when the window
    // opens.
    depart: () => ({ nom: "", mode: "momo", operateur: "", couleur: "" }),
    // The name is the one required field, and spaces alone do not count. The check yields `false`
    // when the name is fine and the message to show otherwise.
    verifier: ({ nom }) => ({ nom: !nom.trim() && traduire("Indiquez un nom.") }),
    enregistrer: ({ nom, mode, operateur, couleur }) => {
      // Spreading a falsy value adds no keys, so an unset operator or colour is absent from the
      // object and not present as an empty string. A name typed as " Wave " with no operator and
      // no colour gives just `nom: "Wave"` and `mode`.
      onAjouter({ nom: nom.trim(), mode, ...(operateur && { operateur }), ...(couleur && { couleur }) });
      onFermer();
    },
  });
  // Read from the form at render time, so that picking another type recomputes the operators
  // below.
  const mode = useValeurs(formulaire, (valeurs) => valeurs.mode);
  // Keeps the country's operators whose payment mode equals the selected type. When none match,
  // the operator list is disabled and offers only "Aucun".
  const operateurs = operateursPays(pays).filter((operateur) => MODE_PAR_OPERATEUR[operateur] === mode);
  return (
    <FenetreFormulaire
      de={formulaire}
      titre={traduire("Ajouter un moyen")}
      icone={Wallet}
      onFermer={onFermer}
      action={traduire("Ajouter")}
    >
      <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom")}>
        {(champ) => <SaisieTexte {...champ} autoFocus maxLength={30} placeholder={traduire("Ex. : Wave")} />}
      </ChampDe>
      <ChampDe
        de={formulaire}
        nom="mode"
        libelle={traduire("Type")}
        aide={traduire("Pour la caisse, les rapports et la comptabilité.")}
      >
        {({ valeur }) => (
          <ListeDeroulante
            value={valeur}
            onChange={({ target }) =>
              formulaire.changer({ mode: target.value as Saisi["mode"], operateur: "" })
            }
          >
            {MODES_PAIEMENT.map((un) => (
              <option key={un} value={un}>
                {LIBELLES_MODES[un]}
              </option>
            ))}
          </ListeDeroulante>
        )}
      </ChampDe>
      <ChampDe de={formulaire} nom="operateur" libelle={traduire("Opérateur")}>
        {({ valeur, onChange }) => (
          <ListeDeroulante
            value={valeur}
            disabled={!operateurs.length}
            onChange={({ target }) => onChange(target.value as Saisi["operateur"])}
          >
            <option value="">{traduire("Aucun")}</option>
            {operateurs.map((operateur) => (
              <option key={operateur} value={operateur}>
                {LIBELLES_OPERATEURS[operateur]}
              </option>
            ))}
          </ListeDeroulante>
        )}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="couleur" libelle={traduire("Couleur de la tuile")}>
        {({ valeur, onChange }) => (
          <div className="grid max-w-96 grid-cols-8 gap-1">
            {PALETTE_MOYENS.map((couleur) => (
              <button
                key={couleur}
                type="button"
                aria-label={couleur}
                aria-pressed={couleur === valeur}
                onClick={() => onChange(couleur === valeur ? "" : couleur)}
                className={classes(
                  "size-10 rounded-full border-4 border-surface ring-2",
                  couleur === valeur ? "ring-laiton" : "ring-transparent",
                )}
                style={{ backgroundColor: couleur }}
              />
            ))}
          </div>
        )}
      </ChampDe>
    </FenetreFormulaire>
  );
}
