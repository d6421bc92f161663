/*
 * Opens a side panel that creates or edits a game with its hourly price, minimum time, billing
 * step, evening price and durations sold ahead. jeuSaisi turns the stored record into form values,
 * refusJeu checks them, and tarifSaisi turns them back into a price record on saving. The list of
 * durations is a controlled field: its rows keep no state and hand a whole new list to the form at
 * each change. An _id marks an existing game, which alone gets the visibility switch.
 */
import { Gamepad2, Plus, X } from "lucide-react";
import type { ComponentProps } from "react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import type { FicheRessource } from "@/domain/catalogue/gestion/lieux";
import {
  DUREES_VENDUES_MAX,
  type DureeVendue,
  type JeuSaisi,
  jeuSaisi,
  refusJeu,
  tarifSaisi,
} from "@/domain/workshop/jeuSaisi";
import { ARRONDIS_JEU, FAMILLES_JEUX } from "@/domain/workshop/tarifsJeux";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieEntier } from "@/ui/forms/SaisieDecimale";
import { SaisieHeure } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import { enregistrerRessourceGestion } from "@/writers/catalogue/gestionCatalogue";
import { LONGUEUR_NOM } from "./FenetreSaisieRessource";

interface Proprietes {
  /**
   * Only the _id is read from this. The other values come from the current list, so fields passed
   * for a new game have no effect.
   */
  jeu: Partial<Ressource>;
  onFermer: () => void;
}

/** A game and what it costs, by the time of day and by time sold ahead. */
export function FenetreSaisieJeu({ jeu: { _id }, onFermer }: Proprietes) {
  const { ressources } = useListes();
  const actuel = indexerParId(ressources).get(_id ?? "");
  const formulaire = useFormulaire({
    // When the list holds no such game, jeuSaisi receives undefined and has to supply the starting
    // values itself.
    depart: () => jeuSaisi(actuel),
    suivi: actuel,
    // A new game has no _id yet, so the check uses the one fichesSaisies gives for this form's
    // key. Either way refusJeu is told which record is being entered.
    verifier: (saisie, cle) => refusJeu(saisie, ressources, _id ?? fichesSaisies(cle).id("ressources")),
    enregistrer: async (saisie, cle, avant) => {
      // Applied to both the new and the earlier values, so the two records have the same shape and
      // the same trimming: "Billard 1 " and "Billard 1" give the same nom. The actif field is left
      // out for a new game, which has no switch to set it; spreading undefined adds nothing.
      const decrire = (jeu: JeuSaisi): FicheRessource => ({
        _id,
        nom: jeu.nom.trim(),
        genre: "jeu",
        famille: jeu.famille.trim(),
        tarifTemps: tarifSaisi(jeu),
        ...(_id && { actif: jeu.actif }),
      });
      // The notice uses the name the write returns, not the one in the form. If the write fails,
      // neither the notice nor the closing happens.
      const { nom } = await fichesSaisies(cle).ecrire(
        "ressources",
        decrire(saisie),
        enregistrerRessourceGestion,
        {
          avant: decrire(avant),
        },
      );
      notifier(_id ? traduire("Jeu modifié") : traduire("Jeu ajouté"), { detail: nom });
      onFermer();
    },
  });
  const actif = useValeurs(formulaire, (saisie) => saisie.actif);
  // The billing list works with strings, so arrondi goes in through String and comes back through
  // Number; without that the form would hold "1" where the tariff has 1. A step of 1 reads "À la
  // minute", another n reads "Par {n} min".
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      titre={_id ? traduire("Modifier le jeu") : traduire("Nouveau jeu")}
      icone={Gamepad2}
      onFermer={onFermer}
    >
      <div className="deux-champs">
        <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              autoFocus
              maxLength={LONGUEUR_NOM}
              placeholder={traduire("Ex. : Billard 1")}
            />
          )}
        </ChampDe>
        <ChampDe de={formulaire} nom="famille" libelle={traduire("Famille¦jeu")}>
          {({ valeur, onChange }) => (
            <SaisieProposee
              valeur={valeur}
              onChange={(famille) => onChange(famille)}
              propositions={FAMILLES_JEUX.map((libelle) => ({ id: libelle, libelle }))}
              maxLength={LONGUEUR_NOM}
            />
          )}
        </ChampDe>
      </div>
      <ChampDe de={formulaire} nom="heure" libelle={traduire("Prix de l’heure")}>
        {(champ) => <SaisieSomme {...champ} />}
      </ChampDe>
      <div className="deux-champs">
        <ChampDe
          de={formulaire}
          nom="minimum"
          libelle={traduire("Durée minimale")}
          aide={traduire("Facturée même à qui part plus tôt.")}
        >
          {({ valeur, onChange }) => <SaisieMinutes valeur={valeur} onChange={onChange} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="arrondi" libelle={traduire("Facturation")}>
          {({ valeur, onChange }) => (
            <SaisieListe valeur={String(valeur)} onChange={(pas) => onChange(Number(pas))}>
              {ARRONDIS_JEU.map((n) => (
                <option key={n} value={n}>
                  {n === 1 ? traduire("À la minute") : traduire("Par {n} min", { n })}
                </option>
              ))}
            </SaisieListe>
          )}
        </ChampDe>
      </div>
      <div className="deux-champs">
        <ChampDe
          de={formulaire}
          nom="soir"
          libelle={traduire("Prix du soir")}
          aide={traduire("Facultatif. Valable jusqu’à 06:00.")}
        >
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="debutSoir" libelle={traduire("À partir de")}>
          {(champ) => <SaisieHeure {...champ} />}
        </ChampDe>
      </div>
      <ChampDe groupe de={formulaire} nom="forfaits" libelle={traduire("Durées vendues d’avance")}>
        {(champ) => <SaisieDurees {...champ} />}
      </ChampDe>
      {_id && (
        <InterrupteurAide
          titre={traduire("Proposé aux clients")}
          aide={traduire("Masqué : une partie en cours va jusqu’à sa fin.")}
          actif={actif}
          onChange={(choix) => formulaire.changer({ actif: choix })}
        />
      )}
    </FenetreFormulaire>
  );
}

/**
 * Used for the minimum time and for each duration sold, so both share one limit and one suffix.
 * The fixed props come after the spread, and the Pick keeps callers from passing others.
 */
const SaisieMinutes = (
  champ: Pick<ComponentProps<typeof SaisieEntier>, "valeur" | "onChange" | "aria-label">,
) => <SaisieEntier {...champ} max={9_999} suffixe="min" placeholder="0" />;

interface ProprietesDurees {
  valeur: readonly DureeVendue[];
  /**
   * Receives the complete list each time, not just the row that changed.
   */
  onChange: (durees: readonly DureeVendue[]) => void;
}

function SaisieDurees({ valeur: durees, onChange }: ProprietesDurees) {
  // Copies the list and the one row changed, and keeps the other rows as they are. With 60 min at
  // 1000 and 120 min at 1800, changer(1, { prix: 1500 }) gives 60 at 1000 and 120 at 1500, and the
  // list passed in is not altered.
  const changer = (rang: number, champs: Partial<DureeVendue>) =>
    onChange(durees.map((duree, i) => (i === rang ? { ...duree, ...champs } : duree)));
  // Rows are known by position, as a duration has no id and two may be equal. Removing the first
  // of three therefore turns "Durée 2" into "Durée 1". A new row starts at 60 minutes and price 0,
  // and the add button disappears once DUREES_VENDUES_MAX rows exist.
  return (
    <div className="flex flex-col gap-3">
      {durees.map(({ minutes, prix }, rang) => (
        <div key={rang} className="flex items-center gap-2">
          <SaisieMinutes
            aria-label={traduire("Durée {n}", { n: rang + 1 })}
            valeur={minutes}
            onChange={(n) => changer(rang, { minutes: n })}
          />
          <SaisieSomme
            aria-label={traduire("Prix de la durée {n}", { n: rang + 1 })}
            valeur={prix}
            onChange={(montant) => changer(rang, { prix: montant })}
          />
          <BoutonIcone
            icone={X}
            libelle={traduire("Retirer la durée {n}", { n: rang + 1 })}
            onClick={() => onChange(durees.filter((_, i) => i !== rang))}
          />
        </div>
      ))}
      {durees.length < DUREES_VENDUES_MAX && (
        <Bouton
          icone={Plus}
          taille="sm"
          className="self-start"
          onClick={() => onChange([...durees, { minutes: 60, prix: 0 }])}
        >
          {traduire("Ajouter une durée")}
        </Bouton>
      )}
    </div>
  );
}
