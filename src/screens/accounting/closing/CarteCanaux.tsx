/*
 * Compares, channel by channel, the money expected for a day with the money found. The main card
 * takes live lines from the form but their order from the till figures, and explains under each
 * line what to compare it with. A simpler card lists the expected amounts while tills are still
 * open, and another shows, read-only, a closing of the same day made on a different device. Lines
 * have the same shape whether computed or saved, so one row component serves both the day's own
 * closing and the set-aside one.
 */
import { MonitorSmartphone, Scale } from "lucide-react";
import { useMemo } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { ClotureJournee, LigneCloture } from "@/core/data/documents/caisse";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { espacesInsecables } from "@/core/settings/montants";
import { joindre } from "@/core/settings/textes";
import { LigneBilan } from "@/dialogs/till/BilanCaisse";
import { estCanalMobile, LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import type { Formulaire } from "@/ui/forms/formulaire";
import type { JourneeVue } from "./journeeVue";
import { LigneCanal } from "./LigneCanal";
import { lignesSaisies, type SaisieCloture, useLignes } from "./saisieCloture";

interface Proprietes {
  journee: JourneeVue;
  formulaire: Formulaire<SaisieCloture>;
  /**
   * When false, the rows receive no form at all, even though the card still uses it to compute the
   * lines.
   */
  modifiable: boolean;
}

/** What should have come in beside what did; the channels that don't fit come first. */
export function CarteCanaux({ journee, formulaire, modifiable }: Proprietes) {
  const { cloture, chiffres } = journee;
  // Recomputed from the form, so these lines follow what is being typed, unlike the order below.
  const lignes = useLignes(journee, formulaire);
  // By what the tills gave: a channel doesn't move while its amount is typed.
  const ordre = useMemo(() => {
    // A closed day uses its saved lines. Otherwise the lines are computed from a form holding just
    // an empty note, that is, as if no amount had been typed.
    const connues = cloture?.canaux ?? lignesSaisies(chiffres, { note: "" });
    // Number(!ecart) is 0 for a gap and 1 for zero or undefined, so gaps sort first whatever their
    // sign. Gaps of 0, -500, 0 and 200 put the second and fourth channels ahead of the first and
    // third, the sort being stable. The copy is needed because sort works in place and would
    // reorder the saved closing's own array.
    return [...connues].sort((a, b) => Number(!a.ecart) - Number(!b.ecart)).map(({ canal }) => canal);
  }, [cloture, chiffres]);
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={Scale}
        titre={traduire("Argent reçu par canal")}
        sousTitre={traduire("Espèces recomptées, relevés MTN MoMo et Orange Money, remises de la carte")}
      />
      <ul className="divide-y divide-trait">
        {ordre.map((canal) => {
          // The order and the lines come from separate computations, so a channel may have no
          // line; it is then skipped rather than rendered without data.
          const ligne = lignes.find((une) => une.canal === canal);
          return (
            ligne && (
              <LigneCanal
                key={canal}
                ligne={ligne}
                precision={<Precision ligne={ligne} journee={journee} />}
                formulaire={modifiable ? formulaire : undefined}
                notes={canal === "especes" ? journee.bilans : undefined}
              />
            )
          );
        })}
      </ul>
    </CadreCarte>
  );
}

/** While a till is open there is nothing to compare: an uncounted drawer would look like missing money. */
export const CarteAttendu = ({ chiffres }: Pick<JourneeVue, "chiffres">) => (
  <CadreCarte className="overflow-hidden">
    <EnteteCarte
      icone={Scale}
      titre={traduire("Argent reçu par canal")}
      sousTitre={traduire("Attendu pour l’instant, avant le comptage des caisses")}
    />
    <dl className="px-4 py-2">
      {lignesSaisies(chiffres, { note: "" }).map(({ canal, attendu }) => (
        <LigneBilan key={canal} libelle={LIBELLES_CANAUX[canal]} valeur={formaterMontant(attendu)} />
      ))}
    </dl>
  </CadreCarte>
);

/** What another device, out of touch, had closed for the same day. */
export function CarteCanauxEcartee({ cloture }: { cloture: ClotureJournee }) {
  // The device name can be absent, and the title then shows a question mark. The amounts are the
  // ones recorded in that closing, not recomputed from the day's figures.
  const { appareil, parId, creeLe, canaux, note } = cloture;
  const nom = nomUtilisateur(useListes(), parId);
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={MonitorSmartphone}
        ton="alerte"
        titre={traduire("Journée clôturée aussi sur {appareil}", { appareil: appareil ?? "?" })}
        sousTitre={joindre(
          nom,
          dateHeureCourte(creeLe),
          traduire("gardée pour mémoire, elle ne compte dans aucun chiffre"),
        )}
      />
      <ul className="divide-y divide-trait">
        {canaux.map((ligne) => (
          <LigneCanal key={ligne.canal} ligne={ligne} />
        ))}
      </ul>
      {note && <p className="border-t border-trait px-4 py-3 text-petit wrap-anywhere">{note}</p>}
    </CadreCarte>
  );
}

/** What to compare the amount with, and where it comes from. */
function Precision({ ligne, journee }: { ligne: LigneCloture; journee: JourneeVue }) {
  // Here compte is the line's declared amount; undefined means none was given, which differs from
  // a declared 0.
  const { canal, compte } = ligne;
  const { gardee, cloture, chiffres } = journee;
  if (canal === "especes") {
    // Renamed because compte already names the line's own amount. That one wins below, even at 0,
    // and the day's total count stands in when it is undefined.
    const { fonds, entrees, sorties, compte: comptees, ecartCaisses } = chiffres.especes;
    // Sales and settlements are shown as one amount: 40000 and 5000 read as 45000. Refunds are
    // negated before formatting so that they carry a minus sign, and, like the entries, they are
    // mentioned when above zero. The tills' own gap is added while the day isn't closed and the
    // gap isn't zero.
    const { ventes, reglements, rembourse } = chiffres.canaux.especes;
    return (
      <>
        {gardee &&
          joindre(
            traduire("Fonds {fonds}, ventes et règlements {ventes}, sorties {sorties}", {
              fonds: montantDansPhrase(fonds),
              ventes: montantDansPhrase(ventes + reglements),
              sorties: montantDansPhrase(sorties),
            }),
            entrees > 0 && `${traduire("Entrées d'espèces")} ${espacesInsecables(montantSigne(entrees))}`,
            rembourse > 0 &&
              `${traduire("Retours remboursés en espèces")} ${espacesInsecables(montantSigne(-rembourse))}`,
          )}
        <span className="block">
          {traduire("Compté par les caissiers : {montant}", {
            montant: montantDansPhrase(compte ?? comptees),
          })}
          {!cloture &&
            ecartCaisses !== 0 &&
            ` (${traduire("écart des caisses {montant}, déjà enregistré", { montant: montantSigne(ecartCaisses) })})`}
        </span>
      </>
    );
  }
  // The tests run in order and the first match gives the text: card, then mobile money, then the
  // bank statement for any other channel, cash having returned above.
  const releve =
    (canal === "carte" && traduire("À comparer à la remise du terminal")) ||
    (estCanalMobile(canal) && traduire("À comparer au relevé du compte marchand")) ||
    traduire("À comparer au relevé de la banque");
  return (
    <>
      {releve}
      {compte !== undefined && (
        <span className="block">
          {traduire("Déclaré par les caissiers : {montant}", { montant: montantDansPhrase(compte) })}
        </span>
      )}
    </>
  );
}
