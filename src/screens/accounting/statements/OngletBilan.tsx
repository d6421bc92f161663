/*
 * Shows the balance sheet as two tables, assets and liabilities, side by side on wide screens. The
 * chart of accounts selects the titles and the reference heading, while the rows come ready from
 * `bilan`. Both sides pass through the same `TableauEtat`, so they keep one layout. A note below
 * gives the closing day and the currency.
 */
import { traduire } from "@/core/i18n/traduire";
import { nomDevise } from "@/core/settings/formats";
import { dateCourteAnnee } from "@/core/settings/fuseaux";
import { MODELES_ETATS } from "@/domain/accounting/statements/modeles";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { montantEtat } from "../montants";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { TableauEtat } from "./TableauEtat";

/**
 * A single heading makes a single column of amounts: no earlier period stands beside this one.
 */
const NET = [traduire("Net")];

/** What the establishment owns at the end of the period, and what pays for it. */
export function OngletBilan({ comptes: { bilan, plan }, periode }: ProprietesOnglet) {
  const modeles = MODELES_ETATS[plan];
  // Assets first, then liabilities. The warning appears as soon as the two differ, and gives the
  // gap without a sign: 940 against 1 000 reads as 60, whichever side is larger.
  const [actif, passif] = bilan.totaux;
  return (
    <>
      <div className="grid items-start gap-4 xl:grid-cols-2">
        {(["actif", "passif"] as const).map((cote) => (
          <CadreCarte key={cote} className="min-w-0 overflow-clip">
            <EnteteCarte titre={modeles[cote].titre} />
            <TableauEtat
              titre={modeles[cote].titre}
              reference={modeles.reference}
              rubriques={bilan[cote]}
              periodes={NET}
            />
          </CadreCarte>
        ))}
      </div>
      {actif !== passif && (
        <Encart ton="danger">
          {traduire("Actif et passif diffèrent de {montant} : signalez-le à l’assistance Mavek.", {
            montant: montantEtat(Math.abs(actif - passif)),
          })}
        </Encart>
      )}
      <p className="text-xs text-encre-3">
        {traduire(
          "Bilan au {date}, en {devise} : ce que l’établissement possède (actif) et ce qui le finance (passif).",
          { date: dateCourteAnnee(periode.au), devise: nomDevise() },
        )}
        <br />
        {traduire(
          "Sans immobilisations ni amortissements : le matériel, les travaux et les emprunts sont à ajouter par le comptable.",
        )}
      </p>
    </>
  );
}
