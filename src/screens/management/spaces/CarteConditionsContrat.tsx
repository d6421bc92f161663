/*
 * Lets the owner edit the conditions printed on event contracts. The form starts from the current
 * settings, the text area and the template button both change the form's draft, and only
 * enregistrer sends the text to the settings writer. The right regleEtablissement decides whether
 * the card can be edited or only read.
 */
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { conditionsEvenementParDefaut } from "@/domain/bookings/conditionsContrat";
import { Bouton } from "@/ui/blocks/Bouton";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { BarreFormulaire } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { SaisieLongue } from "@/ui/forms/Champ";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerConditionsEvenementGestion } from "@/writers/settings/gestionReglages";
import { usePouvoirs } from "../team/useEquipe";

const LONGUEUR_CONDITIONS = 4_000;

export function CarteConditionsContrat() {
  const reglages = useReglagesCourants();
  const { regleEtablissement } = usePouvoirs();
  const formulaire = useFormulaire({
    // The || matters: an empty stored text also opens on the template, where ?? would show a blank
    // field.
    depart: () => ({ conditions: reglages.conditionsEvenement || conditionsEvenementParDefaut() }),
    suivi: reglages,
    // Text made only of spaces is refused like an empty one. When there is something to read, the
    // entry is false instead of a message.
    verifier: ({ conditions }) => ({
      conditions: !conditions.trim() && traduire("Écrivez les conditions, ou reprenez le modèle."),
    }),
    // The notice waits for the write, so a write that fails announces nothing. The text is passed
    // on as typed, not trimmed.
    enregistrer: async ({ conditions }) => {
      await enregistrerConditionsEvenementGestion(conditions, auteurCourant());
      notifier(traduire("Conditions enregistrées"));
    },
  });
  const conditions = useValeurs(formulaire, (valeurs) => valeurs.conditions);
  const titre = traduire("Conditions du contrat de location");
  // Without the right, the text stays readable, and a line saying who may edit replaces the
  // template button.
  return (
    <CadreFormulaire de={formulaire} className="carte">
      <EnteteCarte
        titre={titre}
        sousTitre={traduire(
          "Imprimées sur chaque contrat, avant les signatures : acompte, annulation, caution, heures supplémentaires, prestataires.",
        )}
      />
      <div className="flex flex-col gap-4 p-4">
        <SaisieLongue
          aria-label={titre}
          valeur={conditions}
          onChange={(texte) => formulaire.changer({ conditions: texte })}
          rows={10}
          maxLength={LONGUEUR_CONDITIONS}
          readOnly={!regleEtablissement}
        />
        {regleEtablissement ? (
          <Bouton
            onClick={() => formulaire.changer({ conditions: conditionsEvenementParDefaut() })}
            className="self-start"
          >
            {traduire("Reprendre le modèle")}
          </Bouton>
        ) : (
          <p className="text-petit text-encre-3">
            {traduire("Seul le propriétaire modifie les conditions du contrat.")}
          </p>
        )}
      </div>
      <BarreFormulaire de={formulaire} carte />
    </CadreFormulaire>
  );
}
