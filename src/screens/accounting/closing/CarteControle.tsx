import { ShieldCheck } from "lucide-react";
import { sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { montantDansPhrase, montantsInsecables, ponctuationInsecable } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { auteursVigilance, GRAVITES_VIGILANCE, texteVigilance } from "@/domain/reports/textesVigilance";
import type { PointVigilance } from "@/domain/reports/vigilance";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { DebutListe } from "@/ui/blocks/DebutListe";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Pastille } from "@/ui/blocks/Pastille";

const MONTRES = 6;

/** What someone should be asked about before the day is closed. */
export function CarteControle({ points }: { points: readonly PointVigilance[] }) {
  const donnees = useListes();
  const { monnaie } = useReglagesCourants();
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
                { montant: montantDansPhrase(sommeDe(points, ({ montant = 0 }) => montant)) },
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
              {montres.map((point) => {
                const { libelle, ton } = GRAVITES_VIGILANCE[point.gravite];
                return (
                  <li key={point.id} className="flex items-start justify-between gap-3 px-4 py-3">
                    <div className="min-w-0">
                      <p className="text-sm font-medium wrap-anywhere">
                        {ponctuationInsecable(montantsInsecables(texteVigilance(point, donnees, monnaie)))}
                      </p>
                      <p className="text-xs leading-4.5 text-encre-3 wrap-anywhere">
                        {joindre(formaterHeure(point.creeLe), auteursVigilance(point, donnees))}
                      </p>
                    </div>
                    <Pastille ton={ton} point>
                      {libelle}
                    </Pastille>
                  </li>
                );
              })}
            </ul>
          )}
        </DebutListe>
      )}
    </CadreCarte>
  );
}
