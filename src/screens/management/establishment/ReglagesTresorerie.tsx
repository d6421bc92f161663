/*
 * Draws the treasury card and saves it: the categories of cash movements, the fees on Mobile Money
 * and card payments, and what two accounts held on a given day. The form opens on the stored
 * treasury turned into form values; a save turns the difference between the opening and final
 * values into a change, applied to the treasury as it stands at that moment. A balance that counts
 * as one of the moment takes a further step on the way, through `soldesAOuverture`, which needs
 * the local data reread just before. One business day, taken when the card first renders, serves
 * all these steps.
 */
import { Plus, X } from "lucide-react";
import { useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial, premierJourGarde } from "@/core/settings/dates";
import { texteDepuis } from "@/core/settings/formats";
import { dateCourteAnnee } from "@/core/settings/fuseaux";
import { reglagesEtablissement, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { changementDe } from "@/core/settings/valeursDatees";
import type { CompteSuivi } from "@/domain/till/faitsArgent";
import { soldesAOuverture } from "@/domain/till/soldes";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { BarreFormulaire } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { Saisie } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { reglerTresorerieGestion } from "@/writers/settings/gestionReglages";
import {
  ajouterCategorie,
  changerTresorerie,
  estSoldeDuMoment,
  LONGUEUR_CATEGORIE,
  type ValeursTresorerie,
  valeursTresorerie,
  verifierTresorerie,
} from "./formulaireTresorerie";

export function ReglagesTresorerie() {
  const { tresorerie } = useReglagesCourants();
  // `frais` is absent until a fee is stored; the empty object lets both help texts ask
  // `changementDe` without a test of their own.
  const { frais = {} } = tresorerie;
  // The initializer runs once, so the day stays the same while the card is open, even past the end
  // of the business day. The opening values, the latest day allowed and the test for a balance of
  // the moment must all use the same day, or an untouched date could start to look changed.
  const [aujourdhui] = useState(() => jourCommercial());
  const formulaire = useFormulaire({
    depart: () => valeursTresorerie(tresorerie, aujourdhui),
    suivi: tresorerie,
    verifier: verifierTresorerie,
    // `avant` holds the values from before the edit, and `valeurs` those to save. The order
    // matters: refuse, reread, write, then notify. A step that throws stops the ones after it, so
    // the success message can't follow a failed write.
    enregistrer: async (valeurs, _, avant) => {
      // Lists the accounts whose balance was read just now rather than at the opening of a day.
      // The test is against `undefined`, not for a truthy amount, because 0 is a real balance: an
      // account emptied today must go through the conversion like another.
      const duMoment = (["banque", "momo"] as const).filter(
        (compte) => valeurs[compte] !== undefined && estSoldeDuMoment(compte, valeurs, avant, aujourdhui),
      );
      // Days are written like "2027-01-01", so comparing them as text puts them in order. A first
      // kept day of "2027-01-02" against a today of "2027-01-01" refuses the save; with no first
      // day, the empty string sorts before any day and lets it through. Without a balance of the
      // moment, the history isn't asked for.
      if (duMoment.length && (premierJourGarde() ?? "") > aujourdhui)
        throw new Error(traduire("L’historique arrive encore"));
      // Must finish before the write: the callback below takes its figures from `donneesLocales`,
      // and would otherwise count on what was loaded earlier.
      await relireDonnees();
      // The callback receives the treasury in force at the write, which may differ from the one
      // the form opened on.
      await reglerTresorerieGestion((actuelle) => {
        // Only the difference between `avant` and `valeurs` is laid over `actuelle`, so a category
        // or fee saved from another device in the meantime stays.
        const voulue = changerTresorerie(avant, valeurs)(actuelle);
        const donnees = donneesLocales.getState();
        // The settings still carry the old treasury here, so `voulue` replaces it before the
        // conversion; otherwise the balances just typed would be missing from the calculation.
        return soldesAOuverture(donnees, { ...reglagesEtablissement(), tresorerie: voulue }, duMoment);
      }, auteurCourant());
      notifier(traduire("Trésorerie enregistrée"), {
        detail: traduire("Les postes de l’établissement sont mis à jour."),
      });
    },
  });
  // Worked out again at each render from the stored treasury, not from the form. `SoldeDepart`
  // compares what is typed with it to tell whether a balance or its day was touched.
  const stockees = valeursTresorerie(tresorerie, aujourdhui);
  return (
    <CadreFormulaire de={formulaire} className="carte">
      <EnteteCarte
        titre={traduire("Trésorerie")}
        sousTitre={traduire("Catégories de caisse, frais des paiements, soldes des comptes")}
      />
      <div className="flex flex-col gap-5 p-4">
        <ChampDe
          groupe
          de={formulaire}
          nom="categories"
          libelle={traduire("Catégories des entrées et sorties d’espèces")}
          aide={traduire(
            "Proposées à chaque entrée ou sortie d’espèces ; la trésorerie regroupe les dépenses par catégorie.",
          )}
        >
          {({ valeur, onChange }) => <Categories valeur={valeur} onChange={onChange} />}
        </ChampDe>
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampDe
            de={formulaire}
            nom="fraisMomo"
            libelle={traduire("Frais Mobile Money (%)")}
            aide={
              traduire("Prélevés par l’opérateur sur chaque encaissement.") +
              texteDepuis(changementDe(frais, "momo"))
            }
          >
            {(champ) => <SaisieDecimale {...champ} decimales={2} max={99.99} placeholder="0" suffixe="%" />}
          </ChampDe>
          <ChampDe
            de={formulaire}
            nom="fraisCarte"
            libelle={traduire("Frais carte bancaire (%)")}
            aide={traduire("Commission du terminal de paiement.") + texteDepuis(changementDe(frais, "carte"))}
          >
            {(champ) => <SaisieDecimale {...champ} decimales={2} max={99.99} placeholder="0" suffixe="%" />}
          </ChampDe>
          <SoldeDepart
            de={formulaire}
            compte="banque"
            libelle={traduire("Solde de départ du compte bancaire")}
            date={traduire("Date du solde bancaire")}
            aujourdhui={aujourdhui}
            stockees={stockees}
          />
          <SoldeDepart
            de={formulaire}
            compte="momo"
            libelle={traduire("Solde de départ du compte Mobile Money")}
            date={traduire("Date du solde Mobile Money")}
            aujourdhui={aujourdhui}
            stockees={stockees}
          />
        </div>
        <Encart>
          {traduire(
            "Le solde affiché dans Rapports › Trésorerie part de ce montant, à cette date, et suit ensuite ventes, ardoises, dépôts, remboursements, fournisseurs et frais.",
          )}
        </Encart>
      </div>
      <BarreFormulaire de={formulaire} carte enregistrer={traduire("Enregistrer la trésorerie")} />
    </CadreFormulaire>
  );
}

interface ProprietesCategories {
  /**
   * Each name also serves as the React key and as what the remove button filters on, so the list
   * must hold no duplicates.
   */
  valeur: readonly string[];
  /**
   * Receives the whole new list, not the one category added or removed.
   */
  onChange: (categories: readonly string[]) => void;
}

function Categories({ valeur, onChange }: ProprietesCategories) {
  // The word being typed lives here and not in the form: until it is added, saving the card leaves
  // it out.
  const [saisie, setSaisie] = useState("");
  // Shared by the button and the Enter key. The button is disabled on blank text but Enter is not,
  // so `ajouterCategorie` can receive a blank. The input is emptied whatever the list becomes.
  const ajouter = () => {
    onChange(ajouterCategorie(valeur, saisie));
    setSaisie("");
  };
  return (
    <div className="flex flex-col gap-2">
      {valeur.length > 0 && (
        <ul className="flex flex-wrap gap-2">
          {valeur.map((categorie) => (
            <li
              key={categorie}
              className="flex max-w-full items-center rounded-full border border-trait bg-surface-2 pl-3.5 text-petit"
            >
              <span className="min-w-0 truncate">{categorie}</span>
              <button
                type="button"
                aria-label={traduire("Retirer {categorie}", { categorie })}
                onClick={() => onChange(valeur.filter((autre) => autre !== categorie))}
                className="grid size-10 shrink-0 place-items-center rounded-full text-encre-3 hover:text-encre"
              >
                <X className="size-4" />
              </button>
            </li>
          ))}
        </ul>
      )}
      <div className="flex gap-2">
        <Saisie
          value={saisie}
          onChange={({ target }) => setSaisie(target.value)}
          onKeyDown={(evenement) => {
            if (evenement.key !== "Enter") return;
            // Adds the category, and doesn't save the card.
            evenement.preventDefault();
            ajouter();
          }}
          aria-label={traduire("Nouvelle catégorie")}
          placeholder={traduire("Ex. : Transport")}
          maxLength={LONGUEUR_CATEGORIE}
          autoComplete="off"
          className="min-w-0 flex-1"
        />
        <Bouton icone={Plus} disabled={!saisie.trim()} onClick={ajouter}>
          {traduire("Ajouter")}
        </Bouton>
      </div>
    </div>
  );
}

interface ProprietesSolde {
  de: Formulaire<ValeursTresorerie>;
  compte: CompteSuivi;
  libelle: string;
  /** Name of the day. */
  date: string;
  /**
   * Both the latest day that can be chosen and the day a retyped balance takes.
   */
  aujourdhui: Jour;
  /**
   * The stored treasury in the shape of the form, for comparison only; this component never
   * changes it.
   */
  stockees: ValeursTresorerie;
}

/** What an account held on a day, from which reports go on counting. */
function SoldeDepart({ de, compte, libelle, date, aujourdhui, stockees }: ProprietesSolde) {
  // Builds the name of the day's field from the account: "banque" gives "banqueLe". `as const`
  // keeps the literal type, without which it couldn't index the form's values.
  const le = `${compte}Le` as const;
  // Follows the form as it is typed in. A balance of the moment is described as what the account
  // shows now; otherwise a chosen day gives its opening; with no day, the empty value itself comes
  // back and there is no help to show.
  const aide = useValeurs(de, (valeurs) =>
    estSoldeDuMoment(compte, valeurs, stockees, aujourdhui)
      ? traduire("Ce que le compte affiche maintenant.")
      : valeurs[le] && traduire("Solde à l’ouverture du {date}", { date: dateCourteAnnee(valeurs[le]) }),
  );
  return (
    <div className="flex flex-col gap-3">
      <ChampDe de={de} nom={compte} libelle={libelle} aide={aide}>
        {({ valeur, onChange }) => (
          <SaisieMontant
            valeur={valeur}
            onChange={(montant) => {
              // With a stored day of 2026-12-01 and a today of 2027-01-01, the first keystroke
              // moves the day to 2027-01-01. The next one finds a day that differs from the stored
              // one and leaves it, as it does a day picked by hand. The state is read at the
              // keystroke, so a day changed since the last render counts.
              onChange(montant);
              // Whoever types another balance reads it off the phone: the old day would count all that came since twice.
              if (de.etat.getState().valeurs[le] === stockees[le]) de.changer({ [le]: aujourdhui });
            }}
          />
        )}
      </ChampDe>
      <ChampDe de={de} nom={le} libelle={date}>
        {(champ) => <SaisieJour {...champ} max={aujourdhui} />}
      </ChampDe>
    </div>
  );
}
