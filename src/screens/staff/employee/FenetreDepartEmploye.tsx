/*
 * Records, corrects or cancels the departure of an employee, which is kept as `sortie` on their
 * record. Saving and cancelling take the same path: the current record is read from the local
 * store, copied with another `sortie`, and given to `modifierEmploye` along with the record as it
 * was. If no record is found, both stop without writing and the window stays open.
 */
import { Undo2, UserMinus } from "lucide-react";
import { useState } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire, traduireStocke } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { motifAStocker, motifsProposes } from "@/dialogs/approval/motifs";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { Bouton } from "@/ui/blocks/Bouton";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { useLanceurModification } from "@/ui/forms/useEcriture";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { modifierEmploye } from "@/writers/staff/personnel";
import type { SuiteFenetre } from "../fenetres";

/**
 * The list serves twice: the quick choices are made from it, and it goes with the entered reason
 * to `motifAStocker` when saving.
 */
const MOTIFS = [
  enFrancais("Démission"),
  enFrancais("Fin de contrat"),
  enFrancais("Licenciement"),
  enFrancais("Retraite"),
  enFrancais("Abandon de poste"),
];

/** The last day that somebody works here, or was said to. */
export function FenetreDepartEmploye({ employeId, onFermer }: SuiteFenetre & { employeId: string }) {
  // Reads the store at the moment of the call and does not subscribe to it, so a save starts from
  // the record as it stands then, not as it was when the window opened.
  const lire = () => fichesEmployes(donneesLocales.getState()).get(employeId);
  // One id lasts as long as the window, so pressing the cancel button again after a failure sends
  // the same id. Saving relies on the form's `cle` instead.
  const [idAnnulation] = useState(() => tirerId("employe_modif"));
  const { occupe, lancer } = useLanceurModification();
  const formulaire = useFormulaire({
    depart: () => {
      // Someone with no recorded departure starts with today by the server's clock and an empty
      // reason. An existing departure brings back its own date and reason, the latter translated
      // for display.
      const { date = jourLocal(maintenantServeur()), motif = "" } = lire()?.sortie ?? {};
      return { date, motif: traduireStocke(motif) as string };
    },
    // Each entry is either a message or false. The reason is trimmed for the check, so one made of
    // spaces is refused.
    verifier: ({ date, motif }) => ({
      date: !date && traduire("Indiquez le dernier jour."),
      motif: !motif.trim() && traduire("Indiquez le motif."),
    }),
    enregistrer: async ({ date, motif }, cle) => {
      const fiche = lire();
      if (!fiche) return;
      const sortie = { date, motif: motifAStocker(motif, MOTIFS) };
      // The copy changes `sortie` and nothing else, so the other fields must come from the freshly
      // read record. The success notice and the closing wait for this write; if it fails, neither
      // happens.
      await modifierEmploye(fiche, { ...fiche, sortie }, auteurCourant(), `employe_modif:${cle}`);
      notifier(traduire("Départ enregistré¦employé"), { detail: fiche.nom });
      onFermer();
    },
  });
  // Cancelling skips the form's checks, since the date and reason on screen play no part in it.
  const annuler = async () => {
    const fiche = lire();
    if (!fiche) return;
    // The write is wrapped in a function so that `lancer` starts it. The window closes only when
    // `lancer` reports success, which leaves the button there for another try.
    const reste = () =>
      modifierEmploye(fiche, { ...fiche, sortie: undefined }, auteurCourant(), idAnnulation);
    if (await lancer(reste, { titre: traduire("Départ annulé"), detail: fiche.nom })) onFermer();
  };
  return (
    <FenetreFormulaire
      de={formulaire}
      icone={UserMinus}
      titre={traduire("Départ de {nom}", { nom: lire()?.nom ?? "" })}
      description={traduire(
        "La fiche reste consultable dans « Partis » ; le certificat de travail s’imprime depuis elle.",
      )}
      onFermer={onFermer}
      action={traduire("Enregistrer le départ")}
    >
      <ChampDe de={formulaire} nom="date" libelle={traduire("Dernier jour")}>
        {(champ) => <SaisieJour {...champ} />}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="motif" libelle={traduire("Motif")}>
        {({ valeur, onChange }) => (
          <div className="flex flex-col gap-2">
            <SaisieTexte valeur={valeur} onChange={onChange} aria-label={traduire("Motif")} maxLength={80} />
            <ChoixRapides options={motifsProposes(MOTIFS)} actif={valeur} onChoisir={onChange} />
          </div>
        )}
      </ChampDe>
      {lire()?.sortie && (
        <Bouton icone={Undo2} chargement={occupe} onClick={() => void annuler()} className="self-start">
          {traduire("Annuler le départ")}
        </Bouton>
      )}
    </FenetreFormulaire>
  );
}
