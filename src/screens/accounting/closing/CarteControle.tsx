import { ShieldCheck } from "lucide-react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase, ponctuationInsecable } from "@/core/settings/formats";
import { LigneVigilance } from "@/dialogs/till/LigneVigilance";
import { montantEnJeu, type PointVigilance } from "@/domain/reports/vigilance";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { DebutListe } from "@/ui/blocks/DebutListe";
import { EnteteCarte } from "@/ui/blocks/Entetes";

const MONTRES = 6;

/** What someone should be asked about before the day is closed. */
export function CarteControle({ points }: { points: readonly PointVigilance[] }) {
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
        <p className="px-4 py-3 text-petit text-succes">
          {ponctuationInsecable(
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
