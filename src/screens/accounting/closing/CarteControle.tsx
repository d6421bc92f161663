/*
 * Presents the points to look into before closing a day, or says that there are none. Both the
 * points and the flag for missing till money come from the caller; the card just words them. The
 * heading counts the points and sums what is at stake, and the body offers a first few with the
 * means to see the rest.
 */
import { ShieldCheck } from "lucide-react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase, sansCoupure } from "@/core/settings/formats";
import { LigneVigilance } from "@/dialogs/till/LigneVigilance";
import { montantEnJeu, type PointVigilance } from "@/domain/reports/vigilance";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { DebutListe } from "@/ui/blocks/DebutListe";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { classes } from "@/ui/theme/classes";

/**
 * Number of points handed to the list as its opening portion. The "Voir les {n} points" label
 * counts them all: with 9 points it says 9, not the 3 beyond this limit.
 */
const MONTRES = 6;

interface Proprietes {
  /**
   * Rendered in the order given, so the caller decides which ones fall within the opening portion.
   */
  points: readonly PointVigilance[];
  /** A till of the day lacks money: too little for a point, or counted on another day. */
  manque: boolean;
}

/** What someone should be asked about before the day is closed. */
export function CarteControle({ points, manque }: Proprietes) {
  // With no points, the flag chooses between two sentences: missing money must be acknowledged, so
  // the green all-clear, which states that no till lacks money, is kept for when the flag is
  // false. With points, the flag has no effect here, and the amount at stake is taken over the
  // whole list rather than the rows first shown.
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={ShieldCheck}
        titre={traduire("Contrôle de la journée")}
        sousTitre={
          points.length
            ? traduirePluriel(
                points.length,
                "{n} point à connaître · {montant} en jeu",
                "{n} points à connaître · {montant} en jeu",
                { montant: montantDansPhrase(montantEnJeu(points)) },
              )
            : traduire("Annulations, remises, retours, sorties d’espèces, pertes")
        }
      />
      {points.length === 0 ? (
        <p className={classes("px-4 py-3 text-petit", !manque && "text-succes")}>
          {manque
            ? traduire("Rien d’autre à signaler que le manque de caisse.")
            : sansCoupure(
                traduire(
                  "Rien à signaler : ni annulation après préparation, ni remise importante, ni manque de caisse.",
                ),
              )}
        </p>
      ) : (
        <DebutListe
          elements={points}
          nombre={MONTRES}
          voirTout={traduire("Voir les {n} points", { n: points.length })}
        >
          {(montres) => (
            <ul className="divide-y divide-trait">
              {montres.map((point) => (
                <LigneVigilance key={point.id} point={point} />
              ))}
            </ul>
          )}
        </DebutListe>
      )}
    </CadreCarte>
  );
}
