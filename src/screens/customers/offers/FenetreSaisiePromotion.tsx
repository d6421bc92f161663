/*
 * Creates or edits a promotion in a panel form: its name, discount, days, hours, dates and scope.
 * The stored promotion is turned into form values, and on saving the discount is derived first and
 * then built into the record, which is written before the notice and the closing. The discount,
 * moment, scope and preview sections share one form, so the preview follows what is typed in the
 * others.
 */
import { BadgePercent } from "lucide-react";
import type { Promotion } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { minutesHoraire } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { JOURS_COURTS, libelleJours, libelleRemisePromo, ORDRE_JOURS } from "@/domain/offers/promotions";
import {
  nouvellePromotion,
  promotionSaisie,
  refusPromotion,
  remiseSaisie,
  type SaisiePromotion,
  saisieDePromotion,
} from "@/domain/offers/saisiePromotion";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixMultiples } from "@/ui/forms/ChoixMultiples";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieHeure, SaisieJour } from "@/ui/forms/SaisieMoment";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import { enregistrerPromotionGestion } from "@/writers/catalogue/gestionCatalogue";
import { ChoixPortee } from "./ChoixPortee";
import { ApercuPromotion, ChoixRemise } from "./ChoixRemise";
import { LONGUEUR_NOM_OFFRE } from "./LigneOffre";

/**
 * Leaving promotion out opens the window in creation mode.
 */
interface Proprietes {
  /** None for a new one. */
  promotion?: Promotion;
  onFermer: () => void;
}

export function FenetreSaisiePromotion({ promotion, onFermer }: Proprietes) {
  const { promotions } = useListes();
  // Affects only the starting values of a new promotion and the sample name in the empty field.
  const restauration = useReglagesCourants().modules.includes("restauration");
  // The copy in the list wins over the one passed in, so the form works from the latest state. The
  // one passed in serves if the id is not found.
  const actuelle = indexerParId(promotions).get(promotion?._id ?? "") ?? promotion;
  const formulaire = useFormulaire<SaisiePromotion>({
    // An existing promotion is converted to form values, while a new one gets defaults that depend
    // on the restaurant module.
    depart: () => (actuelle ? saisieDePromotion(actuelle) : nouvellePromotion(restauration)),
    suivi: actuelle,
    verifier: refusPromotion,
    enregistrer: async (saisie, cle, avant) => {
      const remise = remiseSaisie(saisie);
      // The record cannot be built without a discount. Leaving here writes nothing, shows no
      // notice and keeps the window open.
      if (!remise) return;
      const fiche = promotionSaisie(saisie, remise, actuelle);
      // avant is undefined for a new promotion. For an existing one, it is rebuilt from the
      // earlier form values, and if those yield no discount, the stored one is used so that the
      // record is still complete.
      await fichesSaisies(cle).ecrire("promotions", fiche, enregistrerPromotionGestion, {
        avant: actuelle && promotionSaisie(avant, remiseSaisie(avant) ?? actuelle.remise, actuelle),
      });
      // Uses the record built above, not a result of the write, and is reached only if the write
      // succeeded.
      notifier(actuelle ? traduire("Promotion modifiée") : traduire("Promotion créée"), {
        detail: joindre(fiche.nom, libelleRemisePromo(remise, montantDansPhrase)),
      });
      onFermer();
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      titre={promotion ? traduire("Modifier la promotion") : traduire("Nouvelle promotion")}
      icone={BadgePercent}
      onFermer={onFermer}
      action={promotion ? undefined : traduire("Créer la promotion")}
    >
      <ChampDe
        de={formulaire}
        nom="nom"
        libelle={traduire("Nom")}
        aide={traduire("Affiché à la vente et sur le ticket.")}
      >
        {(champ) => (
          <SaisieTexte
            {...champ}
            autoFocus
            maxLength={LONGUEUR_NOM_OFFRE}
            placeholder={restauration ? traduire("Ex. : Happy hour") : traduire("Ex. : Soldes")}
          />
        )}
      </ChampDe>
      <ChoixRemise de={formulaire} />
      <Moments de={formulaire} />
      <ChoixPortee de={formulaire} avant={actuelle} />
      <ApercuPromotion de={formulaire} avant={actuelle} />
    </FenetreFormulaire>
  );
}

/**
 * The order of the buttons comes from ORDRE_JOURS, and the ids are what the form stores in jours.
 * The fallback keeps the label a string if a day has no short name.
 */
const SEMAINE = ORDRE_JOURS.map((id) => ({ id, libelle: JOURS_COURTS[id] ?? "" }));

/**
 * Days, hours and dates narrow the promotion separately, and each may be left open: no day chosen
 * means every day, and no time range means all day.
 */
function Moments({ de }: { de: Formulaire<SaisiePromotion> }) {
  // The switch changes this flag alone. Times already typed stay in the form while hidden, and
  // come back when it is turned on again.
  const plage = useValeurs(de, (saisie) => saisie.plage);
  // The selector returns a plain boolean, worked out from both times at once.
  const apresMinuit = useValeurs(de, ({ debut, fin }) => {
    const [ouvre, ferme] = [minutesHoraire(debut), minutesHoraire(fin)];
    // An end before the start means the range runs past midnight: 18:00 to 02:00 shows the help
    // text, 18:00 to 22:00 does not, nor do equal times. The tests are against null rather than
    // for truth, so that a time worth 0 still counts as filled in.
    return ouvre !== null && ferme !== null && ferme < ouvre;
  });
  // Sets the earliest day the end date picker offers. If no start is given, undefined is passed
  // and there is no lower limit. Moving the start later does not change an end date already
  // chosen.
  const depuis = useValeurs(de, ({ du }) => du);
  return (
    <>
      <ChampDe de={de} nom="jours" libelle={traduire("Jours")} groupe>
        {({ valeur, onChange }) => (
          <>
            <ChoixMultiples
              options={SEMAINE}
              valeur={valeur}
              onChange={onChange}
              className="grid grid-cols-7 gap-1.5"
              classeBascule="px-0"
            />
            <p role="status" className="mt-1.5 text-xs leading-4.5 text-encre-3">
              {valeur.length ? libelleJours(valeur) : traduire("Aucun jour choisi : tous les jours.")}
            </p>
          </>
        )}
      </ChampDe>
      <InterrupteurAide
        titre={traduire("Plage horaire")}
        aide={traduire("Sans plage horaire, la promotion vaut toute la journée.")}
        actif={plage}
        onChange={(choix) => de.changer({ plage: choix })}
      />
      {plage && (
        <div className="deux-champs">
          <ChampDe de={de} nom="debut" libelle={traduire("De")}>
            {(champ) => <SaisieHeure {...champ} />}
          </ChampDe>
          <ChampDe
            de={de}
            nom="fin"
            libelle={traduire("À¦heure")}
            aide={apresMinuit && traduire("Après minuit : la soirée compte pour le jour où elle commence.")}
          >
            {(champ) => <SaisieHeure {...champ} />}
          </ChampDe>
        </div>
      )}
      <div className="deux-champs">
        <ChampDe de={de} nom="du" libelle={traduire("À partir du")} aide={traduire("Facultatif.")}>
          {(champ) => <SaisieJour {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="au" libelle={traduire("Jusqu’au")} aide={traduire("Facultatif.")}>
          {(champ) => <SaisieJour {...champ} min={depuis || undefined} />}
        </ChampDe>
      </div>
    </>
  );
}
