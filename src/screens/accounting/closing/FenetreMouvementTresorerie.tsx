/*
 * Records a movement of money outside the tills: its nature, amount, accounts, reason and
 * supporting document. The chosen nature drives the form, since it decides which of the two
 * accounts are asked for, whether a category is offered and which example is displayed. The form
 * state keeps both accounts and the category whatever the nature, and `comptesDe` and the save
 * step drop what does not apply. `erreursSaisie` must pass before `enregistrerMouvementTresorerie`
 * is called, and the window closes only once that call has succeeded.
 */
import { ArrowLeftRight } from "lucide-react";
import { useUtilisateur } from "@/core/access/session";
import type { ClotureJournee, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Jour } from "@/core/data/documents/formes";
import { horodatage } from "@/core/data/ecrireDocument";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { debutJourneeCommerciale } from "@/core/settings/dates";
import type { Devise } from "@/core/settings/devises";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongueCloture } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import {
  COMPTES_TRESORERIE,
  type CompteTresorerie,
  LIBELLES_COMPTES_TRESORERIE,
  LIBELLES_NATURES_TRESORERIE,
  NATURES_TRESORERIE,
  type NatureTresorerie,
  verifierMouvementTresorerie,
} from "@/domain/till/mouvementsTresorerie";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Erreurs } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerMouvementTresorerie } from "@/writers/till/tresorerie";

/**
 * Translated when the module is loaded, so the text does not follow a later change of language by
 * itself.
 */
const EXEMPLE_REMISE = traduire("Ex. : remise de la recette du samedi à la banque");
/**
 * The `Record` type requires one example per nature: adding a nature does not compile until it has
 * its own.
 */
const EXEMPLES_MOTIF: Readonly<Record<NatureTresorerie, string>> = {
  virement: EXEMPLE_REMISE,
  frais: traduire("Ex. : frais de tenue de compte d’octobre"),
  depense: traduire("Ex. : facture d’électricité de septembre payée par Orange Money"),
  sortie: EXEMPLE_REMISE,
  apport: traduire("Ex. : apport du gérant pour le fonds de caisse"),
  entree: traduire("Ex. : remboursement d’un fournisseur"),
};

/**
 * `Object.keys` is typed as plain strings, hence the cast. It also asserts at least one key,
 * because the first nature is the one selected at the start. The order of the table is therefore
 * the order of the choices.
 */
const TOUTES = Object.keys(NATURES_TRESORERIE) as [NatureTresorerie, ...NatureTresorerie[]];
/**
 * 12 × 3,600,000 = 43,200,000 ms, added to the start of a business day to land well inside it.
 */
const DEMI_JOURNEE_MS = 12 * 3_600_000;

/**
 * What the form holds, which is wider than what is recorded: both accounts have a value at all
 * times, even for a nature that takes only one.
 */
interface Saisie {
  jour: Jour;
  nature: NatureTresorerie;
  de: CompteTresorerie;
  vers: CompteTresorerie;
  categorie: string;
  montant: number;
  motif: string;
  piece: string;
}

interface Proprietes {
  jour: Jour;
  /**
   * Latest day accepted, and the only one whose movement is stamped with the present time.
   */
  aujourdhui: Jour;
  /** Those offered, the first one chosen; all of them when absent. */
  natures?: readonly [NatureTresorerie, ...NatureTresorerie[]];
  titre?: string;
  /** `jour` is only proposed. */
  choisirJour?: boolean;
  onFermer: () => void;
}

/** The accounts that the nature of a movement takes. */
const comptesDe = ({ nature, de, vers }: Saisie): Pick<MouvementTresorerie, "de" | "vers"> => ({
  ...(NATURES_TRESORERIE[nature].de && { de }),
  ...(NATURES_TRESORERIE[nature].vers && { vers }),
});

/**
 * Each entry is either a message or a falsy value that means no error. The domain check returns a
 * single refusal, so the amount and the account are not reported together, whereas the day and the
 * reason are tested on their own.
 */
function erreursSaisie(
  saisie: Saisie,
  {
    aujourdhui,
    monnaie,
    clotures,
  }: { aujourdhui: Jour; monnaie: Devise; clotures: readonly ClotureJournee[] },
): Erreurs<Saisie> {
  // Both accounts are blanked, then only those the nature takes are put back. Otherwise a hidden
  // `vers` still at `especes` would be compared with `de` at `especes`, and a movement with one
  // account could be refused for using the same account twice.
  const refus = verifierMouvementTresorerie(
    { ...saisie, de: undefined, vers: undefined, ...comptesDe(saisie) },
    monnaie,
  );
  // An empty day fails the first test, as does one after today; a day that already has a closing
  // fails the second. A refused amount of 0 asks for the amount, any other refused amount is
  // reported as too high. A reason made only of spaces counts as missing.
  return {
    jour:
      (!(saisie.jour && saisie.jour <= aujourdhui) && traduire("Choisissez une journée déjà commencée.")) ||
      (clotures.some(({ jour }) => jour === saisie.jour) &&
        traduire("Cette journée est clôturée : choisissez une journée encore ouverte.")),
    montant:
      refus === "montant" &&
      (saisie.montant
        ? traduire("Montant trop élevé : vérifiez la saisie.")
        : traduire("Indiquez le montant.")),
    vers: refus === "compte" && traduire("Choisissez deux comptes différents."),
    motif: !saisie.motif.trim() && traduire("Dites pourquoi cet argent a bougé."),
  };
}

/** Money that moved outside of the tills, and why. */
export function FenetreMouvementTresorerie({
  jour: propose,
  aujourdhui,
  natures = TOUTES,
  titre = traduire("Entrée ou sortie justifiée"),
  choisirJour = false,
  onFermer,
}: Proprietes) {
  const parId = useUtilisateur()?._id ?? "";
  const { monnaie, tresorerie } = useReglagesCourants();
  const { cloturesJournee } = useListes();
  // The settings may hold no categories; the empty list then hides that field.
  const { categories = [] } = tresorerie;

  // The starting accounts must suit the first nature: a `virement` needs two different ones, so it
  // goes from `especes` to `banque`, while the others start with `especes` on both sides. Changing
  // the nature later leaves the accounts as they are, so a switch to `virement` with `especes`
  // twice is refused until one of them is changed.
  const formulaire = useFormulaire<Saisie>({
    depart: () => ({
      jour: propose,
      nature: natures[0],
      de: "especes",
      vers: natures[0] === "virement" ? "banque" : "especes",
      categorie: "",
      montant: 0,
      motif: "",
      piece: "",
    }),
    verifier: (saisie) => erreursSaisie(saisie, { aujourdhui, monnaie, clotures: cloturesJournee }),
    enregistrer: async (saisie, cle) => {
      const { jour, nature, montant, motif, piece, categorie } = saisie;
      // A movement entered for another day cannot carry the present time, which would fall outside
      // that day. Half a day after its start is used instead: a business day starting at 05:00
      // gives 17:00.
      const midi = debutJourneeCommerciale(jour).getTime() + DEMI_JOURNEE_MS;
      // Leftovers from an earlier nature are dropped here: the category is kept only for a
      // `depense`, and accounts pass through `comptesDe`. A blank document reference or category
      // becomes undefined instead of an empty text.
      await enregistrerMouvementTresorerie(
        {
          jour,
          le: jour === aujourdhui ? horodatage() : new Date(midi).toISOString(),
          nature,
          montant,
          motif: motif.trim(),
          ...comptesDe(saisie),
          piece: piece.trim() || undefined,
          categorie: (nature === "depense" && categorie) || undefined,
        },
        parId,
        `mouvement_tresorerie:${cle}`,
      );
      // Comes after the awaited write, so a failed write shows no success message and does not
      // reach the closing of the window.
      notifier(traduire("Mouvement enregistré"), {
        detail: joindre(LIBELLES_NATURES_TRESORERIE[nature], formaterMontant(montant)),
      });
      onFermer();
    },
  });
  // Only the nature is watched here, because it alone changes which fields exist and which example
  // is displayed.
  const nature = useValeurs(formulaire, (saisie) => saisie.nature);
  const prend = NATURES_TRESORERIE[nature];
  // Builds either account field from its name. The cast holds because the options are exactly the
  // entries of `COMPTES_TRESORERIE`.
  const compte = (nom: "de" | "vers", libelle: string) => (
    <ChampDe de={formulaire} nom={nom} libelle={libelle}>
      {({ valeur, onChange }) => (
        <SaisieListe valeur={valeur} onChange={(choisi) => onChange(choisi as CompteTresorerie)}>
          {COMPTES_TRESORERIE.map((cle) => (
            <option key={cle} value={cle}>
              {LIBELLES_COMPTES_TRESORERIE[cle]}
            </option>
          ))}
        </SaisieListe>
      )}
    </ChampDe>
  );

  // With `choisirJour` the day is a field, limited to today. Without it there is no such field:
  // the movement keeps the proposed day, which is written under the title.
  return (
    <Fenetre
      forme="panneau"
      icone={ArrowLeftRight}
      titre={titre}
      description={
        choisirJour ? (
          traduire(
            "Hors des caisses : payée ou reçue par Mobile Money, par la banque ou en espèces du coffre.",
          )
        ) : (
          <span className="inline-block first-letter:uppercase">{dateLongueCloture(propose)}</span>
        )
      }
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire}>
        {choisirJour && (
          <ChampDe de={formulaire} nom="jour" libelle={traduire("Journée")}>
            {(champ) => <SaisieJour {...champ} max={aujourdhui} />}
          </ChampDe>
        )}
        <ChampDe groupe de={formulaire} nom="nature" libelle={traduire("Nature")}>
          {({ valeur, onChange }) => (
            <GroupeChoix
              libelle={traduire("Nature")}
              options={natures.map((id) => ({ id, libelle: LIBELLES_NATURES_TRESORERIE[id] }))}
              valeur={valeur}
              onChoisir={onChange}
            />
          )}
        </ChampDe>
        <ChampDe de={formulaire} nom="montant" libelle={traduire("Montant")}>
          {(champ) => <SaisieSomme {...champ} grand />}
        </ChampDe>
        {prend.de && compte("de", traduire("Sort de"))}
        {prend.vers && compte("vers", traduire("Entre dans"))}
        {nature === "depense" && categories.length > 0 && (
          <ChampDe de={formulaire} nom="categorie" libelle={traduire("Catégorie (facultatif)")}>
            {(champ) => (
              <SaisieListe {...champ}>
                <option value="">{traduire("Sans catégorie")}</option>
                {categories.map((categorie) => (
                  <option key={categorie}>{categorie}</option>
                ))}
              </SaisieListe>
            )}
          </ChampDe>
        )}
        <ChampDe
          de={formulaire}
          nom="motif"
          libelle={traduire("Justification")}
          aide={traduire("Obligatoire : ce qui s’est passé, pour qui, pourquoi.")}
        >
          {(champ) => <SaisieTexte {...champ} maxLength={200} placeholder={EXEMPLES_MOTIF[nature]} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="piece" libelle={traduire("Pièce justificative (facultatif)")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              maxLength={60}
              placeholder={traduire("N° de bordereau, de reçu, de facture ou de transaction")}
            />
          )}
        </ChampDe>
      </CadreFormulaire>
    </Fenetre>
  );
}
