/*
 * Edits the list of payment tiles: their order, names, active state and reconciliation method,
 * along with added means. The whole list is one form value, and each action on a row builds a new
 * list and passes it to `garder`. Rows are controlled by their parent: `LigneMoyen` reports
 * partial changes and keeps no state. The list is written to the treasury settings when the form
 * is saved, so adding or removing a tile is only an edit until then.
 */
import { ArrowDown, ArrowUp, Plus, Trash2 } from "lucide-react";
import { useState } from "react";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import {
  LIBELLES_MODES,
  libelleMoyen,
  moyensPaiement,
  moyensParDefaut,
  nouvelIdMoyen,
} from "@/core/settings/moyensPaiement";
import { LIBELLES_OPERATEURS } from "@/core/settings/operateurs";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { SymboleMoyen } from "@/dialogs/payments/SymboleMoyen";
import { modeRapprochement } from "@/domain/payments/canaux";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { BarreFormulaire } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { Interrupteur } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { reglerTresorerieGestion } from "@/writers/settings/gestionReglages";
import { FenetreNouveauMoyen } from "./FenetreNouveauMoyen";
import { changerMoyens } from "./formulaireTresorerie";

/** Two neighbours changed places. */
function echanger<T>(liste: readonly T[], rang: number, autre: number): T[] {
  // Works on a copy, because the list passed in is the form's current value and must not change in
  // place.
  const resultat = [...liste];
  // Both replacements read from `liste`, which stays intact, so no temporary variable is needed.
  // For [a, b, c] with `rang` 1 and `autre` 0, the first step gives [a, a, c] and the second [b,
  // a, c]. Both indexes must exist: the cast hides the undefined that a bad index would insert.
  // The callers ensure this by offering no upward move on the first row and no downward move on
  // the last.
  resultat.splice(rang, 1, liste[autre] as T);
  resultat.splice(autre, 1, liste[rang] as T);
  return resultat;
}

/** The tiles of the payment window: which, in what order, under what name. */
export function MoyensPaiement() {
  const { tresorerie, pays } = useReglagesCourants();
  const formulaire = useFormulaire({
    // Starts from the list that `moyensPaiement` derives from the treasury settings, which need
    // not have a `moyens` list of their own.
    depart: () => ({ moyens: moyensPaiement(tresorerie) }),
    suivi: tresorerie,
    // Sends the change between the earlier list and the edited one. The message follows the
    // `await`, so a rejected write is not announced as saved.
    enregistrer: async ({ moyens }, _, avant) => {
      await reglerTresorerieGestion(changerMoyens(avant.moyens, moyens), auteurCourant());
      notifier(traduire("Moyens de paiement enregistrés"), {
        detail: traduire("Les caisses présentent ces tuiles, dans cet ordre."),
      });
    },
  });
  const moyens = useValeurs(formulaire, (valeurs) => valeurs.moyens);
  // The window is mounted only while this is true, so each opening starts with a new, blank form.
  const [ajout, setAjout] = useState(false);
  // Rows are matched by object identity, not by id: a change replaces one object and keeps the
  // others as they are. Passing cloned rows to `LigneMoyen` would break editing and removal.
  const garder = (nouveaux: readonly MoyenPaiement[]) => formulaire.changer({ moyens: nouveaux });
  // Used both by the window and by the one-click suggestions. `id` and `actif` come after the
  // spread, so they override values the given object may carry. The new id is computed from those
  // in the list, as ids serve as React keys for the rows.
  const ajouter = (moyen: Omit<MoyenPaiement, "id" | "actif">) =>
    garder([...moyens, { ...moyen, id: nouvelIdMoyen(moyens.map(({ id }) => id)), actif: true }]);
  // Suggests the country's default means whose exact name is not in the list. Because names are
  // compared, renaming or removing such a tile makes its suggestion appear again.
  const proposes = moyensParDefaut(pays).filter(({ nom }) => !moyens.some((moyen) => moyen.nom === nom));
  return (
    <CadreFormulaire de={formulaire} className="carte @container">
      <EnteteCarte
        titre={traduire("Moyens de paiement")}
        sousTitre={traduire("Les tuiles de l’encaissement : ordre, noms, moyens acceptés, moyens ajoutés")}
      />
      <div className="flex flex-col gap-4 p-4">
        <ul className="-my-3 divide-y divide-trait">
          {moyens.map((moyen, rang) => (
            <LigneMoyen
              key={moyen.id}
              moyen={moyen}
              onChange={(change) => garder(moyens.map((m) => (m === moyen ? { ...m, ...change } : m)))}
              onMonter={rang > 0 && (() => garder(echanger(moyens, rang, rang - 1)))}
              onDescendre={rang < moyens.length - 1 && (() => garder(echanger(moyens, rang, rang + 1)))}
              onRetirer={() => garder(moyens.filter((m) => m !== moyen))}
            />
          ))}
        </ul>
        <AideRapprochement />
        <div className="flex flex-wrap items-center gap-2">
          <Bouton icone={Plus} onClick={() => setAjout(true)}>
            {traduire("Ajouter un moyen")}
          </Bouton>
          {proposes.map((propose) => (
            <button
              key={propose.nom}
              type="button"
              onClick={() => ajouter(propose)}
              className="choix flex h-11 items-center gap-2 px-3"
            >
              <span
                aria-hidden="true"
                className="size-2.5 rounded-full"
                style={{ backgroundColor: propose.couleur }}
              />
              {propose.nom}
            </button>
          ))}
        </div>
      </div>
      <BarreFormulaire de={formulaire} carte propose={!tresorerie.moyens?.length} />
      {ajout && <FenetreNouveauMoyen pays={pays} onAjouter={ajouter} onFermer={() => setAjout(false)} />}
    </CadreFormulaire>
  );
}

/**
 * Explains the two options of the reconciliation choice in the rows above it, so its wording has
 * to match what `solde` and `transactions` do at the opening and closing of the till.
 */
const AideRapprochement = () => (
  <div className="text-xs leading-4.5 text-encre-3">
    <p className="font-medium text-encre-2">{traduire("Contrôle¦vigilance")}</p>
    <p>
      <strong className="font-medium text-encre-2">{traduire("Par solde :")}</strong>{" "}
      {traduire(
        "ce moyen de paiement apparaîtra lors de l’ouverture et de la clôture de caisse afin de renseigner les soldes constatés.",
      )}
    </p>
    <p>
      <strong className="font-medium text-encre-2">{traduire("Par transactions :")}</strong>{" "}
      {traduire(
        "seuls les montants des transactions seront suivis. Aucun solde ne sera demandé à l’ouverture ou à la clôture.",
      )}
    </p>
  </div>
);

interface ProprietesLigne {
  moyen: MoyenPaiement;
  onChange: (change: Partial<MoyenPaiement>) => void;
  /**
   * `false` means that the row is already at that end of the list. The arrow is then disabled, and
   * `|| undefined` turns the value into a missing click handler, since `false` is not one.
   */
  onMonter: false | (() => void);
  onDescendre: false | (() => void);
  onRetirer: () => void;
}

/**
 * Clearing the name stores undefined, not an empty string, and the field then shows the label of
 * its mode as placeholder. Cash has two limits: its switch is locked, and "Par transactions"
 * cannot be chosen for it.
 */
function LigneMoyen({ moyen, onChange, onMonter, onDescendre, onRetirer }: ProprietesLigne) {
  const { id, mode, actif, operateur } = moyen;
  // A built-in means has its mode as its id, so any other id marks an added one. Only added means
  // get the delete button; built-in ones can be switched off, except cash.
  const ajoute = id !== mode;
  // Used in the accessible labels of the row's controls, which have to name the means even when
  // its own name has been cleared.
  const nom = libelleMoyen(moyen);
  // A falsy result means that there is no reconciliation method to choose, and the row leaves the
  // control out.
  const rapprochement = modeRapprochement(moyen);
  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-2 py-3">
      <SymboleMoyen moyen={moyen} className={classes("size-10", !actif && "opacity-50")} />
      <div className={classes("min-w-0 flex-[1_1_10rem]", !actif && "opacity-60")}>
        <SaisieTexte
          valeur={moyen.nom ?? ""}
          onChange={(texte) => onChange({ nom: texte || undefined })}
          aria-label={traduire("Nom de {nom}", { nom })}
          placeholder={LIBELLES_MODES[mode]}
          maxLength={30}
        />
        <p className="mt-1 text-xs text-encre-3 empty:hidden">
          {joindre(
            moyen.nom && LIBELLES_MODES[mode],
            operateur && LIBELLES_OPERATEURS[operateur],
            ajoute && traduire("ajouté"),
          )}
        </p>
      </div>
      <Interrupteur
        libelle={traduire("{nom} accepté", { nom })}
        actif={actif}
        disabled={id === "especes"}
        onChange={(accepte) => onChange({ actif: accepte })}
      />
      <div className="flex w-full items-center gap-1 @2xl:w-auto">
        {rapprochement && (
          <GroupeChoix
            libelle={traduire("Contrôle : {nom}", { nom })}
            className="mr-auto grid-cols-2"
            valeur={rapprochement}
            onChoisir={(choisi) => onChange({ rapprochement: choisi })}
            options={[
              { id: "solde", libelle: traduire("Par solde") },
              { id: "transactions", libelle: traduire("Par transactions"), inactif: mode === "especes" },
            ]}
          />
        )}
        <BoutonIcone
          icone={ArrowUp}
          libelle={traduire("Monter {nom}", { nom })}
          disabled={!onMonter}
          onClick={onMonter || undefined}
          className="ml-auto"
        />
        <BoutonIcone
          icone={ArrowDown}
          libelle={traduire("Descendre {nom}", { nom })}
          disabled={!onDescendre}
          onClick={onDescendre || undefined}
        />
        {ajoute && (
          <BoutonIcone icone={Trash2} libelle={traduire("Retirer {nom}", { nom })} onClick={onRetirer} />
        )}
      </div>
    </li>
  );
}
