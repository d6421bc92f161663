/*
 * Records cash put into or taken out of the drawer, with its nature, reason and optional links to
 * an employee, a supplier or a category. The direction is fixed by the caller and decides which
 * natures are offered; the nature in turn decides which quick reasons and which extra fields
 * appear. The form checks the amount against the drawer, and FenetreEspeces receives the same
 * drawer details before it calls back to save. The drawer helper at the end is shared with the
 * packaging deposit window.
 */
import { ArrowDownToLine, ArrowUpFromLine } from "lucide-react";
import { useStore } from "zustand";
import type { MouvementCaisse, NatureCaisse } from "@/core/data/documents/caisse";
import { donneesLocales } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { comparerTextes } from "@/core/settings/textes";
import type { SaisieMotivee } from "@/dialogs/approval/FenetreMotif";
import { ListeFournisseurs } from "@/dialogs/purchasing/ListeFournisseurs";
import { refusEspeces } from "@/dialogs/till/especes";
import { FenetreEspeces } from "@/dialogs/till/FenetreEspeces";
import { motsDuMetier } from "@/domain/settings/motsMetier";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { employeActif } from "@/domain/staff/employes";
import {
  type BilanSession,
  LIBELLES_NATURES_CAISSE,
  NATURES_MOUVEMENT_CAISSE,
} from "@/domain/till/bilanSession";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { mouvementCaisse } from "@/writers/till/caisse";

/**
 * Quick reasons for each nature. Those for purchases and expenses depend on the trade, hence the
 * function. The map is partial: a nature with no entry gets an empty list where it is read.
 */
const motifsRapides = (secteur: string): Readonly<Partial<Record<NatureCaisse, readonly string[]>>> => ({
  appoint: [enFrancais("Monnaie rapportée de la banque"), enFrancais("Complément du fond de caisse")],
  apport: [enFrancais("Apport du propriétaire")],
  achat: motsDuMetier(secteur).achats,
  depense: motsDuMetier(secteur).depenses,
  avance: [enFrancais("Avance sur salaire")],
  depot: [enFrancais("Remise au coffre"), enFrancais("Dépôt en banque")],
});

interface Proprietes {
  sens: MouvementCaisse["sens"];
  bilan: BilanSession;
  onFermer: () => void;
  /**
   * Receives the movement returned by the writer, after the write has gone through.
   */
  onEnregistre: (mouvement: MouvementCaisse) => void;
}

/**
 * The three ids and labels at the end are optional and may outlast a change of nature, so they are
 * checked against the current lists before use where a list depends on the nature.
 */
interface Saisie extends SaisieMotivee {
  montant: number;
  nature: NatureCaisse;
  categorie?: string;
  employeId?: string;
  fournisseurId?: string;
}

/** Cash that comes into the drawer or leaves it without a sale. */
export function FenetreMouvementEspeces({ sens, bilan, onFermer, onEnregistre }: Proprietes) {
  const { secteur, tresorerie } = useReglagesCourants();
  // Settings without categories give an empty list, which hides that field.
  const { categories = [] } = tresorerie;
  const natures = NATURES_MOUVEMENT_CAISSE[sens];
  // Builds the details of the movement in one place for both the form check and the window, so
  // that the two judge the same session, direction, amount and id.
  const especes = (montant: number, cle: string) => ({
    ...duTiroir(bilan),
    sens,
    montant,
    id: `mouvement_caisse:${cle}` as const,
  });
  const formulaire = useFormulaire<Saisie>({
    // The first nature of the direction is preselected, with "autre" as the fallback for an empty
    // list.
    depart: () => ({ montant: 0, nature: natures[0] ?? "autre" }),
    // A zero or negative amount is refused before the drawer is consulted; only a positive one is
    // passed to refusEspeces.
    verifier: ({ montant }, cle) => ({
      montant: montant > 0 ? refusEspeces(especes(montant, cle)) : traduire("Indiquez le montant."),
    }),
  });
  const { montant, nature, categorie, employeId, fournisseurId } = useValeurs(formulaire, (saisie) => saisie);
  const fiches = useStore(donneesLocales, fichesEmployes);

  // The day is taken from the server's time, and decides who counts as an active employee.
  const aujourdhui = jourLocal(maintenantServeur());
  // Filled only for a salary advance, which also hides the employee field for the other natures.
  // The spread makes a new array, so sorting leaves the store's map alone.
  const employes =
    nature === "avance"
      ? [...fiches.values()]
          .filter((fiche) => employeActif(fiche, aujourdhui))
          .sort((a, b) => comparerTextes(a.nom, b.nom))
      : [];
  // Looked up in the filtered list instead of trusting the stored id: if an employee is picked
  // under "avance" and the nature then changes to "achat", the list is empty, employe is undefined
  // and no employee is saved.
  const employe = employes.find((fiche) => fiche.id === employeId);
  const connus = useStore(donneesLocales, (donnees) => donnees.fournisseurs);
  // Same rule as for employees: suppliers count only for a deposit, and only active ones, so an id
  // left from an earlier nature is not saved.
  const fournisseurs = nature === "consigne" ? connus.filter(({ actif }) => actif) : [];
  const fournisseur = fournisseurs.find(({ _id }) => _id === fournisseurId);
  const entree = sens === "entree";

  // A chosen employee replaces the quick reasons with a single one bearing the name. The employee
  // and supplier are saved from the records found above, the supplier by both name and id, whereas
  // the category is saved as the form holds it. The expected cash is shown as a hint only when
  // money goes out, where it limits what can be taken.
  return (
    <FenetreEspeces
      {...especes(montant, formulaire.cle())}
      titre={entree ? traduire("Entrée d'espèces") : traduire("Sortie d'espèces")}
      icone={entree ? ArrowDownToLine : ArrowUpFromLine}
      motifs={
        employe
          ? [enFrancais("Avance sur salaire · {nom}", { nom: employe.nom })]
          : (motifsRapides(secteur)[nature] ?? [])
      }
      formulaire={formulaire}
      enregistrer={async (motif, tiroir) =>
        onEnregistre(
          await mouvementCaisse(
            {
              ...tiroir,
              sens,
              nature,
              montant,
              motif,
              categorie,
              employeId: employe?.id,
              fournisseur: fournisseur?.nom,
              fournisseurId: fournisseur?._id,
            },
            `mouvement_caisse:${formulaire.cle()}`,
          ),
        )
      }
      onFermer={onFermer}
    >
      <ChampDe
        de={formulaire}
        nom="montant"
        libelle={traduire("Montant")}
        aide={
          !entree &&
          traduire("Espèces dans le tiroir : {montant}", { montant: formaterMontant(bilan.attendues) })
        }
      >
        {(champ) => <SaisieSomme {...champ} grand autoFocus />}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="nature" libelle={traduire("Nature")}>
        {({ valeur, onChange }) => (
          <ChoixRapides
            options={natures.map((choix) => ({ libelle: LIBELLES_NATURES_CAISSE[choix], valeur: choix }))}
            actif={valeur}
            onChoisir={onChange}
          />
        )}
      </ChampDe>
      {employes.length > 0 && (
        <ChampDe
          groupe
          de={formulaire}
          nom="employeId"
          libelle={traduire("Employé")}
          aide={traduire("L’avance sera déduite de sa paie du mois.")}
        >
          {(champ) => (
            <ChoixFacultatif
              {...champ}
              options={employes.map((fiche) => ({ libelle: fiche.nom, valeur: fiche.id }))}
            />
          )}
        </ChampDe>
      )}
      {fournisseurs.length > 0 && (
        <ChampDe
          de={formulaire}
          nom="fournisseurId"
          libelle={traduire("Fournisseur")}
          aide={traduire("Si la consigne est la sienne, et non celle d’un client.")}
        >
          {({ valeur = "", ...champ }) => <ListeFournisseurs {...champ} valeur={valeur} />}
        </ChampDe>
      )}
      {categories.length > 0 && (
        <ChampDe groupe de={formulaire} nom="categorie" libelle={traduire("Catégorie")}>
          {(champ) => (
            <ChoixFacultatif
              {...champ}
              options={categories.map((choix) => ({ libelle: choix, valeur: choix }))}
            />
          )}
        </ChampDe>
      )}
    </FenetreEspeces>
  );
}

/** The till on the screen, whose figures stand beside: its drawer is told to the franc. */
export const duTiroir = ({ session }: Pick<BilanSession, "session">) => ({
  sessionId: session._id,
  // Turns the expected amount it is given into the refusal text, with the figure spelled out.
  insuffisant: (attendues: number) =>
    traduire("D’après la caisse, le tiroir ne contient que {montant}.", {
      montant: formaterMontant(attendues),
    }),
});

interface ProprietesChoix {
  options: readonly { libelle: string; valeur: string }[];
  valeur: string | undefined;
  /**
   * Receives undefined when the choice is taken back, so the field must be optional.
   */
  onChange: (valeur: string | undefined) => void;
}

/** A press on the chosen one takes the choice back. */
const ChoixFacultatif = ({ options, valeur, onChange }: ProprietesChoix) => (
  <ChoixRapides
    options={options}
    actif={valeur}
    onChoisir={(choisie) => onChange(choisie === valeur ? undefined : choisie)}
  />
);
