/*
 * Records a prescription for the regulated drugs of a sale, with suggestions drawn from
 * prescribers and patients already known. The fields belong to a form that is handed to the
 * approval dialog, which calls `onValide` with the approver's id. That step reads the form values,
 * takes a register number from the local store, awaits the write and then calls `onInscrite`.
 * Choosing a known patient also fills in the telephone and, if recent enough, the age.
 */
import { Pill } from "lucide-react";
import { useUtilisateur } from "@/core/access/session";
import type { Jour } from "@/core/data/documents/formes";
import type { Ordonnance } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { plusMois } from "@/core/settings/jours";
import { FenetreMotif, type SaisieMotivee } from "@/dialogs/approval/FenetreMotif";
import { LISTES_MEDICAMENTS, type MedicamentListe, numeroOrdonnance } from "@/domain/catalogue/medicaments";
import { patientsConnus, prescripteursConnus } from "@/domain/customers/patients";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChampDe } from "@/ui/forms/ChampDe";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { creerOrdonnance } from "@/writers/orders/ordonnances";

/**
 * Largest age, in years, passed to the age input as its limit.
 */
const AGE_MAX = 130;

interface Proprietes {
  commandeId: string;
  /** Regulated drugs of the sale that no prescription covers yet. */
  lignes: readonly MedicamentListe[];
  /**
   * Called only after the prescription has been written.
   */
  onInscrite: () => void;
  onFermer: () => void;
}

/**
 * Adds the prescription fields to those the approval dialog manages, so a single form serves both.
 */
interface Saisie extends SaisieMotivee {
  prescripteur: string;
  nom: string;
  /**
   * Undefined when not given; 0 is a real age.
   */
  age?: number;
  telephone: string;
  dateOrdonnance: Jour;
}

/** An age that was told more than a year ago is asked again. */
const reprendrePatient = (
  { patient: { age, telephone = "" }, creeLe }: Ordonnance,
  aujourdhui: Jour,
): Partial<Saisie> => ({ telephone, age: jourLocal(creeLe) > plusMois(aujourdhui, -12) ? age : undefined });

/** Enters a prescription in the register, under the code of the pharmacist, before the sale is paid. */
export function FenetreOrdonnance({ commandeId, lignes, onInscrite, onFermer }: Proprietes) {
  // Empty string when nobody is signed in.
  const parId = useUtilisateur()?._id ?? "";
  const aujourdhui = jourLocal(maintenantServeur());
  const donnees = useListes();
  // Needed twice below: as the list of suggestions, and to find the full record behind a chosen
  // suggestion.
  const patients = patientsConnus(donnees);
  const formulaire = useFormulaire<Saisie>({
    depart: () => ({ prescripteur: "", nom: "", telephone: "", dateOrdonnance: aujourdhui }),
    // One message per field, false when it is fine; a name made only of spaces is refused. The day
    // is checked for presence here, and its upper limit, today, is set on the input.
    verifier: ({ prescripteur, nom, dateOrdonnance }) => ({
      prescripteur: !prescripteur.trim() && traduire("Indiquez le prescripteur."),
      nom: !nom.trim() && traduire("Indiquez le nom du patient."),
      dateOrdonnance: !dateOrdonnance && traduire("Vérifiez la date de l’ordonnance."),
    }),
  });

  return (
    <FenetreMotif
      titre={traduire("Validation du pharmacien")}
      icone={Pill}
      accord="toujours"
      montant={undefined}
      motifs={enFrancais("Ordonnance")}
      formulaire={formulaire}
      onValide={async (_motif, valideParId) => {
        // Values are read from the form store when approval arrives, so they are the current ones
        // and not those captured by an earlier render.
        const { prescripteur, nom, age, telephone, dateOrdonnance } = formulaire.etat.getState().valeurs;
        // Optional keys are omitted rather than stored empty. The age is compared with undefined
        // so that 0 is kept.
        const patient = {
          nom: nom.trim(),
          ...(age !== undefined && { age }),
          ...(telephone && { telephone }),
        };
        // Taken from the store at approval time, so prescriptions received while the dialog was
        // open count in the numbering.
        const numero = numeroOrdonnance(donneesLocales.getState().ordonnances);
        await creerOrdonnance(
          {
            numero,
            commandeId,
            prescripteur: prescripteur.trim(),
            patient,
            dateOrdonnance,
            lignes: lignes.map(({ produitId, nom: medicament, qte, liste }) => ({
              produitId,
              nom: medicament,
              qte,
              liste,
            })),
            parId,
            valideParId,
          },
          `ordonnance:${formulaire.cle()}`,
        );
        // Skipped when the write rejects, because the `await` above throws first.
        onInscrite();
      }}
      onFermer={onFermer}
    >
      <ul className="divide-y divide-trait rounded-xl border border-trait">
        {lignes.map(({ produitId, nom: medicament, qte, liste }) => (
          <li key={produitId} className="flex items-center gap-3 px-3.5 py-2.5">
            <span className="min-w-0 flex-1 font-medium wrap-anywhere">
              <span className="chiffres text-encre-2">{qte} ×</span> {medicament}
            </span>
            <Pastille ton={liste === "stupefiant" ? "danger" : "alerte"}>
              {LISTES_MEDICAMENTS[liste]}
            </Pastille>
          </li>
        ))}
      </ul>
      <ChampDe de={formulaire} nom="prescripteur" libelle={traduire("Prescripteur")}>
        {(champ) => (
          <SaisieProposee {...champ} autoFocus maxLength={80} propositions={prescripteursConnus(donnees)} />
        )}
      </ChampDe>
      <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom du patient")}>
        {({ valeur }) => (
          <SaisieProposee
            valeur={valeur}
            maxLength={80}
            propositions={patients}
            onChange={(nom, choisi) => {
              // Matched by id and not by name, as two patients may share a name. Free typing
              // without a chosen suggestion leaves `connu` undefined.
              const connu = patients.find(({ id }) => id === choisi?.id)?.contenu;
              // Free typing changes the name alone and leaves the age and telephone as entered. A
              // chosen patient replaces both: a missing telephone becomes "", and the age becomes
              // undefined when the earlier prescription is twelve months old or more. The
              // comparison is strict, so a record exactly twelve months old no longer supplies the
              // age.
              formulaire.changer({ nom, ...(connu && reprendrePatient(connu, aujourdhui)) });
            }}
          />
        )}
      </ChampDe>
      <div className="deux-champs">
        <ChampDe de={formulaire} nom="age" libelle={traduire("Âge (facultatif)")}>
          {(champ) => <SaisieDecimale {...champ} decimales={0} max={AGE_MAX} suffixe={traduire("ans")} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="telephone" libelle={traduire("Téléphone (facultatif)")}>
          {(champ) => <SaisieTelephone {...champ} />}
        </ChampDe>
      </div>
      <ChampDe de={formulaire} nom="dateOrdonnance" libelle={traduire("Date de l’ordonnance")}>
        {(champ) => <SaisieJour {...champ} max={aujourdhui} />}
      </ChampDe>
    </FenetreMotif>
  );
}
