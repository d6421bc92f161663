/*
 * Lists, for one month, the sales in which an insurer takes a share, and prints the matching claim
 * form. The chosen month lives in this component; changing it in SectionMois recomputes the lines,
 * and those same lines feed the rows, the total and the printed page.
 */
import { useState } from "react";
import { sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDate, moisCourant } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { nomMois } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { htmlBordereauTiersPayant, styleImpressionA4 } from "@/devices/pages/registresSante";
import { lignesBordereauTiersPayant } from "@/domain/customers/tiersPayant";
import { Montant } from "@/ui/blocks/Montant";
import { jourAbrege, LigneMois, SectionMois } from "./SectionMois";

/**
 * Day and month are padded to two digits, so dates have the same width and line up in the printed
 * columns.
 */
export const dateChiffree = (le: Parameters<typeof formaterDate>[0]): string =>
  formaterDate(le, { day: "2-digit", month: "2-digit", year: "numeric" });

interface Proprietes {
  /**
   * This is the client id of the insurer, since an insurer is itself a client with an account.
   */
  assureurId: string;
  /** Name of the insurer. */
  assureur: string;
}

/** The sales of a month that an insurer pays its share of, and the form that claims it. */
export function ReleveTiersPayant({ assureurId, assureur }: Proprietes) {
  const { nom, fuseau } = useReglagesCourants();
  // moisCourant is passed uncalled, so it runs once on mount to give the starting month.
  const [mois, setMois] = useState(moisCourant);
  // The establishment's time zone goes in with the month, as a month has no exact start or end
  // without one.
  const lignes = lignesBordereauTiersPayant(useListes(), assureurId, mois, fuseau);
  // The page is built from the lines on screen at the time of the click, so paper and list agree.
  // The two formatters are handed over as functions and applied by the page builder to its own
  // amounts and dates.
  const imprimer = () =>
    imprimerPageHtml(
      traduire("Bordereau {assureur}", { assureur }),
      styleImpressionA4,
      htmlBordereauTiersPayant(
        { etablissement: nom, assureur, periode: nomMois(mois), lignes },
        formaterMontant,
        dateChiffree,
      ),
    );
  // A month without lines passes false as the print action, which disables the button, and shows a
  // sentence in place of the list. A line with a rate of 0 leaves out both the rate and the base
  // it would apply to. The last row adds up the shares, not the bases: shares of 8,000 and 4,500
  // give 12,500.
  return (
    <SectionMois
      titre={traduire("Tiers payant")}
      mois={mois}
      onMois={setMois}
      imprimer={traduire("Imprimer le bordereau")}
      onImprimer={lignes.length > 0 && imprimer}
    >
      {lignes.length > 0 ? (
        <ul className="divide-y divide-trait text-petit">
          {lignes.map(({ date, assure, carte, employeur, ticket, taux, base, part }) => (
            <LigneMois
              key={`${date} ${ticket} ${assure}`}
              titre={joindre(jourAbrege(date), assure)}
              detail={joindre(
                carte,
                employeur,
                ticket,
                taux > 0 && `${taux} %`,
                taux > 0 && formaterMontant(base),
              )}
              valeur={<Montant valeur={part} />}
            />
          ))}
          <LigneMois
            titre={
              <b>
                {traduirePluriel(lignes.length, "{n} vente prise en charge", "{n} ventes prises en charge")}
              </b>
            }
            valeur={<Montant valeur={sommeDe(lignes, ({ part }) => part)} className="font-bold" />}
          />
        </ul>
      ) : (
        <p className="text-petit text-encre-3">{traduire("Aucune vente prise en charge ce mois-ci.")}</p>
      )}
    </SectionMois>
  );
}
