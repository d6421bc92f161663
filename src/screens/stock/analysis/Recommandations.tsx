/*
 * Lists what the stock analysis advises, each line with an icon for its gravity and, when there is
 * one, a button to act on it. `presenterRecommandation` turns an alert into texts, a gesture and
 * what it concerns; the gesture's name then picks both the label here and the function given by
 * the caller.
 */
import { CircleCheck, Info, Lightbulb, TriangleAlert } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { sansCoupure } from "@/core/settings/formats";
import type { AlerteStock } from "@/domain/purchasing/analyseStock";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { type Concerne, type Geste, presenterRecommandation } from "./presenterRecommandation";

/**
 * The alerts are cut in the order received, without sorting here, so the caller must put the most
 * important first.
 */
const MONTREES = 12;

const GESTES: Readonly<Record<Geste, string>> = {
  commander: traduire("Commander"),
  perte: traduire("Retirer du stock"),
  article: traduire("Voir l'article"),
};

/**
 * Both this record and `GESTES` are keyed by `Geste`, so a new gesture must be given a label and a
 * function before the code compiles.
 */
interface Proprietes {
  alertes: readonly AlerteStock[];
  gestes: Readonly<Record<Geste, (concerne: Concerne) => void>>;
}

export function Recommandations({ alertes, gestes }: Proprietes) {
  return (
    <CadreCarte className="min-w-0">
      <EnteteCarte
        icone={Lightbulb}
        titre={traduire("Recommandations")}
        aide={traduire(
          "Les actions qui évitent une rupture, une perte ou une marge perdue, par ordre d'importance",
        )}
      />
      {alertes.length === 0 ? (
        <EtatVide
          icone={CircleCheck}
          titre={traduire("Rien à signaler")}
          description={traduire(
            "Aucune rupture proche, aucun lot à date limite, aucune marge anormale sur la période.",
          )}
        />
      ) : (
        <ul className="divide-y divide-trait">
          {alertes.slice(0, MONTREES).map((alerte, rang) => {
            // Whatever is left after the texts and the gesture is what the button's function
            // receives, so a field added to the presentation reaches it too.
            const { titre, detail, geste, ...concerne } = presenterRecommandation(alerte);
            // The position serves as key, which suits rows that hold no state of their own. An
            // alert without a gesture gets no button.
            return (
              <li key={rang} className="flex flex-wrap items-center gap-x-3 gap-y-2 px-4 py-3">
                <TuileIcone
                  icone={alerte.gravite === "info" ? Info : TriangleAlert}
                  ton={alerte.gravite}
                  className="size-9"
                />
                <div className="min-w-0 flex-[1_1_14rem]">
                  <p className="font-medium wrap-anywhere">{sansCoupure(titre)}</p>
                  <p className="text-xs leading-4.5 text-encre-3">{sansCoupure(detail)}</p>
                </div>
                {geste && (
                  <Bouton taille="sm" onClick={() => gestes[geste](concerne)}>
                    {GESTES[geste]}
                  </Bouton>
                )}
              </li>
            );
          })}
        </ul>
      )}
    </CadreCarte>
  );
}
