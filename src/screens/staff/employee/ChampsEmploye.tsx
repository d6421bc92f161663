/*
 * Provides the sections of the employee form: identity, contract, pay, till account and person to
 * contact. They all receive the same form object through de and write to it by field name, so they
 * can be placed separately and still fill one set of values. Some fields depend on others: the
 * contract type, the payment mode and the pay settings decide what is shown, and the start dates
 * of a new salary or new deductions are worked out from the typed values and the stored file.
 * Nothing is saved here.
 */
import { useMemo } from "react";
import { libelleFonction } from "@/core/access/libellesRoles";
import type { IdDe } from "@/core/data/documents/commun";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { motsDuMetier } from "@/domain/settings/motsMetier";
import { employesParNom, fichesEmployes } from "@/domain/staff/donneesPersonnel";
import {
  debutRetenues,
  debutSalaire,
  MAX_PERSONNES_A_CHARGE,
  type SaisieEmploye,
} from "@/domain/staff/ficheEmploye";
import { MODES_PAIEMENT_SALAIRE, PERIODES_SALAIRE, TYPES_CONTRAT } from "@/domain/staff/libellesPersonnel";
import { baremeParPersonnes } from "@/domain/staff/reglagesPaie";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieEmail, SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { FichierPrepare } from "@/writers/staff/fichiersEmploye";
import { LignesMontants } from "../LignesMontants";
import { usePersonnel } from "../usePersonnel";

/** A file that was just chosen, under the id that it will have. */
export interface FichierChoisi extends FichierPrepare {
  /**
   * Known before anything is stored, so the form can refer to the file at once.
   */
  id: IdDe<"document_employe">;
}

/**
 * Adds the files to the typed values, as changes to make and not as the final state. photo has
 * three states: absent, null and a chosen file, so a test for a falsy value would mix up the first
 * two. pieces and retirees are required, so a form that touches no document still needs two empty
 * lists.
 */
export interface SaisieFiche extends SaisieEmploye {
  /** A new portrait; null takes the stored one away. */
  photo?: FichierChoisi | null;
  /** New identity documents, and the ids of the stored ones that go. */
  pieces: readonly FichierChoisi[];
  /**
   * Ids of stored documents only. A file that was just chosen is in pieces.
   */
  retirees: readonly string[];
}

/**
 * The one prop shared by each section.
 */
export interface De {
  de: Formulaire<SaisieFiche>;
}

const Grille = ({ children }: { children: React.ReactNode }) => (
  <div className="grid gap-4 sm:grid-cols-2">{children}</div>
);

/**
 * Ties the value to the keys of options, so a label record that lacks one of the possible values
 * does not compile.
 */
interface ProprietesOptions<Valeur extends string> {
  options: Readonly<Record<Valeur, string>>;
  valeur: Valeur;
  onChange: (valeur: Valeur) => void;
}

/**
 * A drop-down list fed by a record of labels, in the order of its keys. The select hands back a
 * plain string; the cast to Valeur holds because the options offered are the keys of that record.
 */
const SaisieParmi = <Valeur extends string>({ options, valeur, onChange }: ProprietesOptions<Valeur>) => (
  <SaisieListe valeur={valeur} onChange={(choisie) => onChange(choisie as Valeur)}>
    {Object.entries<string>(options).map(([cle, libelle]) => (
      <option key={cle} value={cle}>
        {libelle}
      </option>
    ))}
  </SaisieListe>
);

/**
 * Empty texts go first, then exact duplicates, then the rest is sorted. "Vigile", "", "Caissière",
 * "Vigile" leaves two entries. Texts that differ only by a capital letter stay apart. The spread
 * creates a new array, so the sort does not touch the caller's list.
 */
const propositions = (textes: readonly string[]) =>
  [...new Set(textes.filter(Boolean))].sort(comparerTextes).map((texte) => ({ id: texte, libelle: texte }));

/**
 * The birth date is capped at today by the server clock and not by the clock of the device, which
 * may be wrong.
 */
export function ChampsIdentite({ de }: De) {
  const donnees = useListes();
  const { utilisateurs } = donnees;
  // Used to suggest jobs that are already in use, which helps to keep one spelling for one job
  // across the team.
  const employes = employesParNom(donnees);
  // Adds the usual jobs of the business sector, so there are suggestions even before the first
  // employee exists.
  const { emplois } = motsDuMetier(useReglagesCourants().secteur);
  // Merges three sources: jobs on the files, functions of the till accounts and jobs of the trade.
  // An account without a function gives an empty text, which propositions removes. The result is
  // kept as long as the three lists are the same objects.
  const postes = useMemo(
    () =>
      propositions([
        ...employes.map(({ poste }) => poste),
        ...utilisateurs.map(({ fonction = "" }) => fonction),
        ...emplois,
      ]),
    [employes, utilisateurs, emplois],
  );
  return (
    <SectionFormulaire titre={traduire("Identité")}>
      <Grille>
        <ChampDe de={de} nom="nom" libelle={traduire("Nom et prénom")}>
          {(champ) => <SaisieTexte {...champ} autoFocus autoCapitalize="words" maxLength={80} />}
        </ChampDe>
        <ChampDe de={de} nom="poste" libelle={traduire("Poste¦emploi")}>
          {(champ) => (
            <SaisieProposee
              {...champ}
              propositions={postes}
              maxLength={60}
              placeholder={traduire("Ex. : Caissière, Agent de sécurité")}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="telephone" libelle={traduire("Téléphone")}>
          {(champ) => <SaisieTelephone {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="email" libelle={traduire("E-mail")}>
          {(champ) => <SaisieEmail {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="naissance" libelle={traduire("Date de naissance")}>
          {(champ) => <SaisieJour {...champ} max={jourLocal(maintenantServeur())} />}
        </ChampDe>
        <ChampDe de={de} nom="piece" libelle={traduire("Pièce d’identité (numéro)")}>
          {(champ) => <SaisieTexte {...champ} maxLength={40} />}
        </ChampDe>
      </Grille>
      <ChampDe de={de} nom="adresse" libelle={traduire("Adresse")}>
        {(champ) => <SaisieTexte {...champ} maxLength={120} />}
      </ChampDe>
    </SectionFormulaire>
  );
}

/** Contracts that end on a day. */
const A_TERME: readonly string[] = ["cdd", "stage", "prestataire"];

/**
 * The end date is shown only for the types listed in A_TERME. Changing to another type hides the
 * field but does not clear fin here, so code that reads the values must look at the type as well.
 */
export function ChampsContrat({ de }: De) {
  // The start date is read live because it is the lower bound of both the contract end and the
  // trial end.
  const { type, debut } = useValeurs(de, (valeurs) => valeurs);
  return (
    <SectionFormulaire titre={traduire("Contrat")}>
      <Grille>
        <ChampDe de={de} nom="type" libelle={traduire("Type de contrat")}>
          {(champ) => <SaisieParmi {...champ} options={TYPES_CONTRAT} />}
        </ChampDe>
        <ChampDe de={de} nom="debut" libelle={traduire("Date d’embauche")}>
          {(champ) => <SaisieJour {...champ} />}
        </ChampDe>
        {A_TERME.includes(type) && (
          <ChampDe de={de} nom="fin" libelle={traduire("Fin du contrat")}>
            {(champ) => <SaisieJour {...champ} min={debut} />}
          </ChampDe>
        )}
        <ChampDe
          de={de}
          nom="essaiFin"
          libelle={traduire("Fin de la période d’essai")}
          aide={traduire("Une alerte la rappelle quinze jours avant.")}
        >
          {(champ) => <SaisieJour {...champ} min={debut} />}
        </ChampDe>
      </Grille>
    </SectionFormulaire>
  );
}

/**
 * Works for a new employee and for an existing one. With an employeId the typed values are
 * compared with the stored file, which decides whether the dates of effect are asked for.
 */
export function ChampsRemuneration({ de, employeId = "" }: De & { employeId?: string }) {
  const { donnees, reglages, libelles, aujourdhui } = usePersonnel();
  // The file as stored, before the typed changes. It is undefined when no file has this id, which
  // is why the salary is read with optional chaining below.
  const avant = fichesEmployes(donnees).get(employeId);
  // Decides on the number field: "especes" hides it, "momo" asks for a Mobile Money number and any
  // other mode asks for a bank account. Both labels write to the same numero field, so a number
  // typed for one mode is still there after a switch to the other.
  const mode = useValeurs(de, (valeurs) => valeurs.mode);
  // Worked out from the typed values, the stored salary and today; undefined means that there is
  // no start date to ask for. The field shows this result and not the raw form value, so the user
  // sees the date that applies even before touching it, while a change is written to depuis.
  const depuis = useValeurs(de, (valeurs) => debutSalaire(valeurs, avant?.salaire, aujourdhui));
  // Same idea for the fixed deductions, but with the whole stored file as the reference and a
  // month as the result, since they are taken from a monthly pay. The picker shows this value and
  // writes to retenuesDepuis.
  const retenuesDepuis = useValeurs(de, (valeurs) => debutRetenues(valeurs, avant, aujourdhui));
  return (
    <SectionFormulaire titre={traduire("Rémunération")}>
      <Grille>
        <ChampDe de={de} nom="montant" libelle={traduire("Salaire de base")}>
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="periode" libelle={traduire("Payé¦salaire")}>
          {(champ) => <SaisieParmi {...champ} options={PERIODES_SALAIRE} />}
        </ChampDe>
        {depuis !== undefined && (
          <ChampDe
            de={de}
            nom="depuis"
            libelle={traduire("Ce salaire vaut à partir du")}
            aide={traduire("Les jours d’avant restent payés à l’ancien salaire.")}
          >
            {({ onChange }) => <SaisieJour valeur={depuis} onChange={onChange} />}
          </ChampDe>
        )}
        <ChampDe de={de} nom="mode" libelle={traduire("Versement du salaire")}>
          {(champ) => <SaisieParmi {...champ} options={MODES_PAIEMENT_SALAIRE} />}
        </ChampDe>
        {mode !== "especes" && (
          <ChampDe
            de={de}
            nom="numero"
            libelle={mode === "momo" ? traduire("Numéro Mobile Money") : traduire("Compte bancaire (RIB)")}
          >
            {(champ) => <SaisieTexte {...champ} maxLength={40} />}
          </ChampDe>
        )}
        <ChampDe
          de={de}
          nom="cnps"
          libelle={traduire("Numéro {caisse}", { caisse: libelles.caisse })}
          aide={traduire("Numéro d’assuré de la sécurité sociale.")}
        >
          {(champ) => <SaisieTexte {...champ} maxLength={30} />}
        </ChampDe>
        {baremeParPersonnes(reglages) && (
          <ChampDe
            de={de}
            nom="personnesACharge"
            libelle={traduire("Personnes à charge")}
            aide={traduire("Elles réduisent la retenue de l’impôt sur les salaires ({impot}).", {
              impot: libelles.impot,
            })}
          >
            {(champ) => (
              <SaisieDecimale {...champ} decimales={0} max={MAX_PERSONNES_A_CHARGE} placeholder="0" />
            )}
          </ChampDe>
        )}
      </Grille>
      <ChampDe groupe de={de} nom="retenues" libelle="">
        {(champ) => (
          <LignesMontants
            {...champ}
            titre={traduire("Retenues fixes chaque mois")}
            aide={traduire("Redevance audiovisuelle, taxe de développement local, remboursement d’un prêt…")}
            libelle={traduire("Libellé de la retenue")}
            exemple={traduire("Ex. : Redevance audiovisuelle")}
          />
        )}
      </ChampDe>
      {retenuesDepuis && (
        <ChampDe groupe de={de} nom="retenuesDepuis" libelle={traduire("Retenues à partir de la paie de")}>
          {({ onChange }) => <ChoixDate pas="mois" valeur={retenuesDepuis} onChange={onChange} />}
        </ChampDe>
      )}
    </SectionFormulaire>
  );
}

/**
 * Links the employee to a login account, offering just those that can be chosen. The empty option
 * stands for no account: a manager then does the clocking.
 */
export function ChampsCompte({ de, employeId }: De & { employeId?: string }) {
  const donnees = useListes();
  // Accounts already linked to somebody else. The employee's own account is left out of the set,
  // or it would vanish from the list when the file is edited. For a new file employeId is
  // undefined and matches nobody, so each linked account counts as taken. Employees without an
  // account may add undefined to the set, which matches no account id.
  const pris = new Set(
    employesParNom(donnees).flatMap(({ id, utilisateurId }) => (id === employeId ? [] : utilisateurId)),
  );
  // An account must be active and not taken. This keeps one account from being offered to two
  // employees.
  const libres = donnees.utilisateurs.filter(({ _id, actif }) => actif && !pris.has(_id));
  return (
    <SectionFormulaire titre={traduire("Compte de caisse")}>
      <ChampDe
        de={de}
        nom="utilisateurId"
        libelle={traduire("Profil de connexion")}
        aide={traduire(
          "L’employé pointe son arrivée et son départ avec son code, depuis l’écran de connexion. Son travail à la caisse apparaît sur sa fiche.",
        )}
      >
        {(champ) => (
          <SaisieListe
            {...champ}
            onChange={(utilisateurId) => {
              // This handler replaces the one in champ because it comes after the spread; placed
              // before it, the name would no longer be filled in. The empty option finds no
              // account and leaves compte undefined.
              const compte = libres.find(({ _id }) => _id === utilisateurId);
              // A typed name wins, and the account's name only fills a gap: with "Caisse 2" as the
              // account, a blank name becomes "Caisse 2", while a name already there stays,
              // trimmed. The value is read from the store at the moment of the change, so it is
              // the latest one.
              const nom = de.etat.getState().valeurs.nom.trim() || compte?.nom || "";
              // Both fields change in one call, so the account and the name it brings arrive
              // together.
              de.changer({ utilisateurId, nom });
            }}
          >
            <option value="">{traduire("Aucun : pointé par un responsable")}</option>
            {libres.map((compte) => (
              <option key={compte._id} value={compte._id}>
                {joindre(compte.nom, libelleFonction(compte))}
              </option>
            ))}
          </SaisieListe>
        )}
      </ChampDe>
    </SectionFormulaire>
  );
}

/**
 * Built once when the module loads. The order written here does not matter, since propositions
 * sorts the translated words.
 */
const LIENS = propositions([
  traduire("Père"),
  traduire("Mère"),
  traduire("Frère"),
  traduire("Sœur"),
  traduire("Époux"),
  traduire("Épouse"),
  traduire("Oncle"),
  traduire("Tante"),
  traduire("Ami"),
]);

/**
 * Also holds the general note about the employee, which is the last field of the section and has
 * nothing to do with the contact person.
 */
export const ChampsProche = ({ de }: De) => (
  <SectionFormulaire titre={traduire("Proche à prévenir")}>
    <Grille>
      <ChampDe de={de} nom="urgenceNom" libelle={traduire("Nom")}>
        {(champ) => <SaisieTexte {...champ} autoCapitalize="words" maxLength={80} />}
      </ChampDe>
      <ChampDe de={de} nom="urgenceTelephone" libelle={traduire("Téléphone")}>
        {(champ) => <SaisieTelephone {...champ} />}
      </ChampDe>
      <ChampDe de={de} nom="urgenceLien" libelle={traduire("Lien avec l’employé")}>
        {(champ) => (
          <SaisieProposee
            {...champ}
            propositions={LIENS}
            maxLength={40}
            placeholder={traduire("Ex. : Mère, frère, épouse")}
          />
        )}
      </ChampDe>
      <ChampDe de={de} nom="urgenceAdresse" libelle={traduire("Adresse du proche")}>
        {(champ) => <SaisieTexte {...champ} maxLength={120} placeholder={traduire("Quartier, ville")} />}
      </ChampDe>
    </Grille>
    <ChampDe de={de} nom="note" libelle={traduire("Note")}>
      {(champ) => <SaisieLongue {...champ} maxLength={500} />}
    </ChampDe>
  </SectionFormulaire>
);
