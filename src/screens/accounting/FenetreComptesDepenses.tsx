/*
 * Lets a user choose, category by category, which account cash expenses go to from a given day on.
 * The categories are gathered once at opening from the treasury settings and the local cash
 * movements, and each becomes one form field holding an account id or an empty string. Saving
 * compares the fields with their starting values, hands the changed ones to the settings writer,
 * then notifies and closes. With no category there is nothing to choose, so an empty state with a
 * link to the settings replaces the form.
 */
import { Tags } from "lucide-react";
import { useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import type { PlanComptable } from "@/core/settings/devises";
import { dateCourteAnnee } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { categoriesDepenses, choisirComptes } from "@/domain/accounting/categoriesDepenses";
import { type Compte, comparerNumerosComptes, compteDuPlan } from "@/domain/accounting/comptes";
import { COMPTES_DEPENSES, compteDepense, comptesChoisis } from "@/domain/accounting/comptesDepenses";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { reglerTresorerieGestion } from "@/writers/settings/gestionReglages";

interface Proprietes {
  plan: PlanComptable;
  /**
   * First day the choices apply to: the starting values are read as of this day, and the saved
   * ones are recorded from it.
   */
  depuis: Jour;
  onFermer: () => void;
}

/**
 * The keys of the result matter: they are the placeholders of the "Automatique" label, and they
 * are spread into the options below.
 */
const nommer = (compte: Compte, plan: PlanComptable) => {
  const { numero, intitule } = compteDuPlan(compte, plan);
  return { compte: numero, intitule };
};

/** A category may be called anything, like what objects have by themselves. */
const champDe = (categorie: string) => `: ${categorie}`;

/** The account that the expenses of each category go to, from the first day on whose books are shown. */
export function FenetreComptesDepenses({ plan, depuis, onFermer }: Proprietes) {
  const { tresorerie } = useReglagesCourants();
  // The lazy initial state freezes the list for as long as the window stays mounted. The fields
  // are built from it, so a movement arriving meanwhile neither adds nor removes a row under the
  // user's hands.
  const [categories] = useState(() =>
    categoriesDepenses(tresorerie, donneesLocales.getState().mouvementsCaisse),
  );
  const formulaire = useFormulaire<Record<string, string>>({
    depart: () => {
      // A Map finds own entries and nothing else, whereas indexing the plain object with a
      // category called "constructor" would return an inherited function. A category without a
      // chosen account starts at "", the value of the "Automatique" option.
      const choisis = new Map(Object.entries(comptesChoisis(tresorerie, depuis)));
      return Object.fromEntries(
        categories.map((categorie) => [champDe(categorie), choisis.get(categorie) ?? ""]),
      );
    },
    // Keeps the fields whose value differs from the starting one. With three categories of which
    // one was changed, the map has a single entry; going back to "Automatique" counts as a change
    // too and is passed on as "".
    enregistrer: async (valeurs, _cle, avant) => {
      // The others may have changed elsewhere.
      const choisis = new Map(
        categories
          .map((categorie) => [categorie, champDe(categorie)] as const)
          .filter(([, champ]) => valeurs[champ] !== avant[champ])
          .map(([categorie, champ]) => [categorie, valeurs[champ] ?? ""]),
      );
      // The change is given as a function of the settings, not as settings computed from this
      // render. Notifying and closing come after the await, so a write that rejects does neither
      // here.
      await reglerTresorerieGestion((actuelle) => choisirComptes(actuelle, choisis, depuis), auteurCourant());
      notifier(traduire("Comptes enregistrés"), {
        detail: traduire("Les écritures des dépenses suivent ces comptes."),
      });
      onFermer();
    },
  });
  const entete = {
    icone: Tags,
    forme: "panneau",
    titre: traduire("Comptes des dépenses"),
    description: traduire(
      "Le compte où va chaque catégorie de sorties d’espèces à partir du {date}, premier jour de la période affichée. « Automatique » le déduit du nom de la catégorie.",
      { date: dateCourteAnnee(depuis) },
    ),
    onFermer,
  } as const;
  // This return has to stay below the hooks: React needs them called in the same order on each
  // render, whether or not there are categories.
  if (!categories.length)
    return (
      <Fenetre {...entete}>
        <EtatVide
          icone={Tags}
          titre={traduire("Aucune catégorie de dépenses")}
          description={traduire(
            "Créez vos catégories dans Gestion › Établissement › Trésorerie : elles sont proposées à chaque sortie d’espèces.",
          )}
          action={<LienBouton to="/admin?onglet=etablissement">{traduire("Gestion")}</LienBouton>}
        />
      </Fenetre>
    );
  // The option's value is the plan-independent id, while the number and title shown come from the
  // plan. Sorting by the shown number is harmless to COMPTES_DEPENSES, as map has already made a
  // new array.
  const options = COMPTES_DEPENSES.map((compte) => ({ id: compte, ...nommer(compte, plan) })).sort((a, b) =>
    comparerNumerosComptes(a.compte, b.compte),
  );
  return (
    <FenetreFormulaire {...entete} de={formulaire}>
      {categories.map((categorie) => (
        <ChampDe key={categorie} de={formulaire} nom={champDe(categorie)} libelle={categorie}>
          {({ valeur = "", onChange }) => (
            <ListeDeroulante
              value={valeur}
              aria-label={traduire("Compte de {categorie}", { categorie })}
              onChange={({ target }) => onChange(target.value)}
            >
              <option value="">
                {traduire("Automatique : {compte} {intitule}", nommer(compteDepense({ categorie }), plan))}
              </option>
              {options.map(({ id, compte, intitule }) => (
                <option key={id} value={id}>
                  {joindre(compte, intitule)}
                </option>
              ))}
            </ListeDeroulante>
          )}
        </ChampDe>
      ))}
    </FenetreFormulaire>
  );
}
