/*
 * Provides the sections of the client form: identity, contact details, card and messages, credit
 * and prices. None keeps a copy of what is typed; they read and write the one form object received
 * as de, through ChampDe for a field and Bascule for a switch. What a section shows depends on the
 * values being edited, on the establishment's settings and, for credit, on the rights of the
 * person. Checking and saving belong to the window that assembles them.
 */
import { Building2, UserRound } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterJour } from "@/core/settings/fuseaux";
import { deuxChiffres } from "@/core/settings/nombres";
import { sommesRondes, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import type { FicheSaisie } from "@/domain/customers/ficheSaisie";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { Saisie, SaisieEmail, SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";

interface Proprietes {
  de: Formulaire<FicheSaisie>;
}

/**
 * Days are text padded to two digits, from "01" to "31", to match the stored halves of a birthday
 * exactly. An unpadded "1" would match no option of the list.
 */
const JOURS = Array.from({ length: 31 }, (_, i) => deuxChiffres(i + 1));
/**
 * Runs from "01" to "12". The list names a month by formatting its 15th day, far enough from both
 * ends that a time zone shift cannot turn it into a neighbouring month; the year 2000 is never
 * displayed.
 */
const MOIS = Array.from({ length: 12 }, (_, i) => deuxChiffres(i + 1));

interface ProprietesAnniversaire {
  /**
   * Month first, then day, joined by a dash: 15 March is "03-15". An empty text means no birthday.
   */
  valeur: string;
  onChange: (anniversaire: string) => void;
}

/**
 * Edits one text through two lists. It keeps no state of its own, so a half-made choice has to
 * survive in the text itself.
 */
function SaisieAnniversaire({ valeur, onChange }: ProprietesAnniversaire) {
  // "03-15" gives month "03" and day "15". Splitting an empty text gives a single empty part, so
  // the day falls back on its default and both lists show their heading.
  const [mois = "", jour = ""] = valeur.split("-");
  // Choosing March first stores "03-", which the next render splits back into "03" and an empty
  // day, so the first choice is not lost. Clearing both lists stores an empty text instead of a
  // lone dash.
  const changer = (nouveauMois: string, nouveauJour: string) =>
    onChange(nouveauMois || nouveauJour ? `${nouveauMois}-${nouveauJour}` : "");
  return (
    <div className="grid grid-cols-2 gap-2">
      <ListeDeroulante
        aria-label={traduire("Jour")}
        value={jour}
        onChange={({ target }) => changer(mois, target.value)}
      >
        <option value="">{traduire("Jour")}</option>
        {JOURS.map((un) => (
          <option key={un} value={un}>
            {Number(un)}
          </option>
        ))}
      </ListeDeroulante>
      <ListeDeroulante
        aria-label={traduire("Mois")}
        value={mois}
        onChange={({ target }) => changer(target.value, jour)}
      >
        <option value="">{traduire("Mois")}</option>
        {MOIS.map((un) => (
          <option key={un} value={un}>
            {formaterJour(`2000-${un}-15`, { month: "long" })}
          </option>
        ))}
      </ListeDeroulante>
    </div>
  );
}

/**
 * A company gets a contact and a tax identifier where a person gets a birthday. The identifier is
 * put in capitals as it is typed, so "m012a" is kept as "M012A".
 */
export function Identite({ de }: Proprietes) {
  // Read from the form as it is edited, so the label, the example and the fields below change as
  // soon as the type does.
  const entreprise = useValeurs(de, ({ genre }) => genre === "entreprise");
  // The name of the tax identifier comes from the settings and is used both in the description of
  // a company and as the label of its field.
  const { identifiant } = useReglagesCourants().fiscalite;
  return (
    <SectionFormulaire titre={traduire("Identité")}>
      <ChampDe groupe de={de} nom="genre" libelle={traduire("Type de client")}>
        {({ valeur, onChange }) => (
          <GroupeChoix
            libelle={traduire("Type de client")}
            valeur={valeur}
            onChoisir={onChange}
            options={[
              {
                id: "particulier",
                libelle: traduire("Particulier"),
                detail: traduire("Une personne"),
                icone: UserRound,
              },
              {
                id: "entreprise",
                libelle: traduire("Entreprise"),
                detail: traduire("Facturée avec son {identifiant}", { identifiant }),
                icone: Building2,
              },
            ]}
          />
        )}
      </ChampDe>
      <ChampDe de={de} nom="nom" libelle={entreprise ? traduire("Raison sociale") : traduire("Nom")}>
        {(champ) => (
          <SaisieTexte
            {...champ}
            autoFocus
            autoCapitalize="words"
            maxLength={60}
            placeholder={
              entreprise ? traduire("Ex. : Boulangerie du Port") : traduire("Ex. : Aminata Diallo")
            }
          />
        )}
      </ChampDe>
      {entreprise ? (
        <>
          <ChampDe de={de} nom="contact" libelle={traduire("Personne à contacter")}>
            {(champ) => (
              <SaisieTexte
                {...champ}
                autoCapitalize="words"
                maxLength={60}
                placeholder={traduire("Ex. : Mme Ngo, comptable")}
              />
            )}
          </ChampDe>
          <ChampDe
            de={de}
            nom="niu"
            libelle={identifiant}
            aide={traduire("Imprimé sur ses devis et factures.")}
          >
            {({ valeur, onChange }) => (
              <SaisieTexte
                valeur={valeur}
                onChange={(texte) => onChange(texte.toUpperCase())}
                maxLength={24}
                placeholder="M0123456789012"
              />
            )}
          </ChampDe>
        </>
      ) : (
        <ChampDe
          groupe
          de={de}
          nom="anniversaire"
          libelle={traduire("Anniversaire")}
          aide={traduire("Facultatif : pour lui souhaiter, ou lui faire un geste.")}
        >
          {(champ) => <SaisieAnniversaire {...champ} />}
        </ChampDe>
      )}
    </SectionFormulaire>
  );
}

/**
 * Each nom is a key of the form's values, and the function inside ChampDe receives the value and
 * change handler for that key. Spreading them connects the input, so a renamed key has to change
 * here as well.
 */
export const Coordonnees = ({ de }: Proprietes) => (
  <SectionFormulaire titre={traduire("Coordonnées")}>
    <ChampDe
      de={de}
      nom="telephone"
      libelle={traduire("Téléphone")}
      aide={traduire("Relevés et relances par WhatsApp.")}
    >
      {(champ) => <SaisieTelephone {...champ} />}
    </ChampDe>
    <ChampDe
      de={de}
      nom="email"
      libelle={traduire("E-mail")}
      aide={traduire("Pour lui envoyer devis et factures.")}
    >
      {(champ) => <SaisieEmail {...champ} placeholder={traduire("nom@exemple.com")} />}
    </ChampDe>
    <ChampDe
      de={de}
      nom="adresse"
      libelle={traduire("Adresse")}
      aide={traduire("Quartier, ville, repère : imprimée sur ses factures et bons de livraison.")}
    >
      {(champ) => (
        <SaisieTexte
          {...champ}
          maxLength={120}
          placeholder={traduire("Ex. : Bonamoussadi, Douala, face à la pharmacie")}
        />
      )}
    </ChampDe>
  </SectionFormulaire>
);

/**
 * The card number is put in capitals on entry: "mv-000123" is kept as "MV-000123", which gives one
 * card a single spelling however it was typed.
 */
export const CarteMessages = ({ de }: Proprietes) => (
  <SectionFormulaire titre={traduire("Carte et messages")}>
    <ChampDe
      de={de}
      nom="carte"
      libelle={traduire("Carte prépayée ou de fidélité")}
      aide={traduire("Numéro imprimé ou code-barres : scanné ou tapé à la caisse, il retrouve le client.")}
    >
      {({ valeur, onChange }) => (
        <SaisieTexte
          valeur={valeur}
          onChange={(texte) => onChange(texte.toUpperCase())}
          maxLength={40}
          placeholder={traduire("Ex. : MV-000123")}
        />
      )}
    </ChampDe>
    <Bascule
      de={de}
      nom="messages"
      titre={traduire("Accepte les messages WhatsApp")}
      aide={traduire("Offres, anniversaire, soirées : les campagnes ne lui écrivent pas s’il a refusé.")}
    />
  </SectionFormulaire>
);

interface ProprietesBascule extends Proprietes {
  /**
   * Limited to the yes or no fields of the form, since the value is handed to the switch as its
   * state.
   */
  nom: "messages" | "assure" | "actif";
  titre: string;
  aide: string;
}

/**
 * Connects a switch to one field of the form without going through ChampDe. The client window also
 * uses it, for the active state.
 */
export function Bascule({ de, nom, titre, aide }: ProprietesBascule) {
  // Picks the field by name. The change below uses the same name as a computed key, so turning off
  // "actif" sends { actif: false } and no other field.
  const actif = useValeurs(de, (valeurs) => valeurs[nom]);
  return (
    <InterrupteurAide
      titre={titre}
      aide={aide}
      actif={actif}
      onChange={(choisi) => de.changer({ [nom]: choisi })}
    />
  );
}

interface ProprietesCredit extends Proprietes {
  /** The person may grant credit, prices and shares. */
  accorde: boolean;
  /** The client is an insurer already. */
  assureur: boolean;
}

/**
 * Without the right to grant credit, the limit is shown as a disabled amount, the price choices
 * are inactive and the insurer switch is absent. The rate stays visible for an insurer but cannot
 * be edited. This governs the inputs alone, as the values are still part of the form that is
 * saved.
 */
export function CreditPrix({ de, accorde, assureur }: ProprietesCredit) {
  // The price choice depends on the "epicerie" module, and the insurer switch on the sector among
  // other conditions.
  const { modules, secteur } = useReglagesCourants();
  // This is the value being edited, whereas assureur tells what is stored. Outside the "sante"
  // sector, an existing insurer who is switched off has assure false, and assureur keeps the
  // switch on screen so it can be turned on again. The rate field follows assure alone. Its input
  // drops anything but digits and keeps three at most, so a pasted "80 %" becomes "80".
  const assure = useValeurs(de, (valeurs) => valeurs.assure);
  return (
    <SectionFormulaire titre={traduire("Crédit et prix")}>
      <ChampDe
        de={de}
        nom="plafond"
        libelle={traduire("Plafond d'ardoise")}
        aide={
          accorde
            ? traduire("Crédit accordé sans l'accord d'un gérant. À 0, chaque ardoise demande cet accord.")
            : traduire("Fixé par un gérant ou le propriétaire.")
        }
      >
        {(champ) =>
          accorde ? <SaisiePlafond {...champ} /> : <Saisie disabled value={formaterMontant(champ.valeur)} />
        }
      </ChampDe>
      {modules.includes("epicerie") && (
        <ChampDe
          groupe
          de={de}
          nom="tarif"
          libelle={traduire("Prix pratiqués")}
          aide={traduire(
            "Un revendeur paie le prix de demi-gros ou de gros dès que vous le choisissez à la vente.",
          )}
        >
          {({ valeur, onChange }) => (
            <GroupeChoix
              libelle={traduire("Prix pratiqués")}
              className="grid-cols-3"
              valeur={valeur}
              onChoisir={onChange}
              options={[
                { id: "detail", libelle: traduire("Détail¦tarif"), inactif: !accorde },
                { id: "demiGros", libelle: traduire("Demi-gros"), inactif: !accorde },
                { id: "gros", libelle: traduire("Gros"), inactif: !accorde },
              ]}
            />
          )}
        </ChampDe>
      )}
      {accorde && (secteur === "sante" || assureur || assure) && (
        <Bascule
          de={de}
          nom="assure"
          titre={traduire("Assureur ou mutuelle")}
          aide={traduire("Tiers payant : sa part des ventes va sur son compte ; bordereau chaque mois.")}
        />
      )}
      {assure && (
        <ChampDe de={de} nom="taux" libelle={traduire("Taux de prise en charge (%)")}>
          {({ valeur, onChange }) => (
            <SaisieTexte
              valeur={valeur}
              onChange={(texte) => onChange(texte.replace(/\D/g, "").slice(0, 3))}
              disabled={!accorde}
              inputMode="numeric"
              className="chiffres max-w-28"
            />
          )}
        </ChampDe>
      )}
    </SectionFormulaire>
  );
}

interface ProprietesPlafond {
  /**
   * A plain number, 0 included: a limit of 0 is a real choice that makes every credit sale need
   * approval.
   */
  valeur: number;
  onChange: (plafond: number) => void;
}

/**
 * The free amount and the quick choices write to the same value, so picking one fills the input,
 * and typing an amount equal to one passes it as the active choice. The amount 0 is labelled with
 * a word, since a formatted zero would not read as having no limit granted.
 */
const SaisiePlafond = ({ valeur, onChange }: ProprietesPlafond) => (
  <>
    <SaisieSomme valeur={valeur} onChange={onChange} />
    <ChoixRapides
      className="mt-2"
      actif={valeur}
      onChoisir={onChange}
      options={sommesRondes(0, 10_000, 25_000, 50_000, 100_000).map((somme) => ({
        libelle: somme ? formaterMontant(somme) : traduire("Aucun"),
        valeur: somme,
      }))}
    />
  </>
);
