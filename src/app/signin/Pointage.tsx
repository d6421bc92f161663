/*
 * Two views of the time clock that close by themselves: one asks whether a person is arriving or
 * leaving when an arrival has no departure, the other confirms what was recorded. Both rely on the
 * same timer hook, which calls the closing function given by the parent once the delay has run
 * out. The parent does the recording and decides which view is shown; these components only report
 * the answer or the closing.
 */
import { Clock, LogIn, LogOut } from "lucide-react";
import { useEffect } from "react";
import type { Pointage } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";
import { dateDuJourLongue, formaterHeure } from "@/core/settings/dates";
import { Bouton } from "@/ui/blocks/Bouton";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { classes } from "@/ui/theme/classes";
import { TitreVue } from "./CadreEntree";
import type { PointageNote } from "./connexion";

/**
 * Thirty seconds, to read the question and choose.
 */
const DELAI_DOUTE_MS = 30_000;
/**
 * Six seconds, since the confirmation only has to be read.
 */
const DELAI_CONFIRMATION_MS = 6_000;

/** A view that nobody answers gives the screen back to the next person; each change of `activite` gives it its whole delay. */
export function useFermetureSeule(onFermer: () => void, delai: number, activite?: unknown) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the delay runs from the opening, or from the last activity
  useEffect(() => {
    // The timer keeps the `onFermer` of the render that started it. A new function passed later
    // neither replaces it nor restarts the delay, so a parent may pass an inline arrow without
    // postponing the closing.
    const minuterie = setTimeout(onFermer, delai);
    // Runs on unmount and before each restart, so a view already closed by hand doesn't call
    // `onFermer` a second time.
    return () => clearTimeout(minuterie);
  }, [activite]);
}

interface ProprietesDoute {
  prenom: string;
  /** Instant of the arrival that has no departure. */
  depuis: string;
  /** Fails with what to tell the person. */
  onRepondre: (sens: Pointage["sens"]) => Promise<void>;
  onAnnuler: () => void;
}

export function DoutePointage({ prenom, depuis, onRepondre, onAnnuler }: ProprietesDoute) {
  const { occupe, erreur, confirmer } = useConfirmation();
  // No `activite` is given, so the delay is counted once, from the opening.
  useFermetureSeule(onAnnuler, DELAI_DOUTE_MS);

  // `as const` keeps "arrivee" and "depart" as literal types, which `onRepondre` requires. The
  // labels are translated at each render, not once when the module loads.
  const reponses = [
    { sens: "arrivee", libelle: traduire("J’arrive"), icone: LogIn },
    { sens: "depart", libelle: traduire("Je pars"), icone: LogOut },
  ] as const;
  return (
    <div className="flex flex-col items-center">
      <TitreVue icone={Clock} titre={traduire("Vous arrivez ou vous partez, {prenom} ?", { prenom })}>
        {traduire("Une arrivée est notée {jour} à {heure}, sans départ.", {
          jour: dateDuJourLongue(depuis),
          heure: formaterHeure(depuis),
        })}
      </TitreVue>
      <div className="mt-8 grid w-full max-w-96 grid-cols-2 gap-3">
        {reponses.map(({ sens, libelle, icone }) => (
          <Bouton
            key={sens}
            icone={icone}
            disabled={occupe}
            onClick={() => confirmer(() => onRepondre(sens))}
            className="h-24 flex-col rounded-xl text-base"
          >
            {libelle}
          </Bouton>
        ))}
      </div>
      <p role="alert" className="mt-4 min-h-5 text-center text-petit text-danger">
        {erreur}
      </p>
      <Bouton variante="fantome" onClick={onAnnuler}>
        {traduire("Annuler")}
      </Bouton>
    </div>
  );
}

export function ConfirmationPointage({
  prenom,
  sens,
  heure,
  onFermer,
}: PointageNote & { onFermer: () => void }) {
  // Any `sens` other than "arrivee" is shown as a departure, in icon, colour and wording.
  const arrivee = sens === "arrivee";
  useFermetureSeule(onFermer, DELAI_CONFIRMATION_MS);
  return (
    <div role="status" className="flex flex-col items-center">
      <TitreVue
        icone={arrivee ? LogIn : LogOut}
        ton={arrivee ? "succes" : "laiton"}
        titre={
          <span className={classes("chiffres", arrivee ? "text-succes" : "text-laiton")}>
            {arrivee
              ? traduire("Arrivée notée à {heure}", { heure })
              : traduire("Départ noté à {heure}", { heure })}
          </span>
        }
      >
        {arrivee
          ? traduire("Bonne journée, {prenom} !", { prenom })
          : traduire("Bonne soirée, {prenom} !", { prenom })}
      </TitreVue>
      <Bouton onClick={onFermer} className="mt-8 min-w-40">
        {traduire("Terminé")}
      </Bouton>
    </div>
  );
}
