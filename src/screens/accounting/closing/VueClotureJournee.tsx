/*
 * Shows one business day from its first figures to its closing, and holds the form in which the
 * closing is prepared. `useJourneeVue` supplies the data for the cards, and three flags, each
 * narrower than the one before, decide what can be seen and typed. Submitting the form writes
 * nothing: it opens the confirmation window, which does the closing. The form reads its draft only
 * at the start, so the component has to be remounted when the day changes.
 */
import { Banknote, Printer } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur, voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { ClotureJournee } from "@/core/data/documents/caisse";
import type { Jour } from "@/core/data/documents/formes";
import { usePasseComplet } from "@/core/data/passeConnu";
import { useListes } from "@/core/data/useListes";
import { useVersionsEcartees } from "@/core/data/useVersionsEcartees";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { dateLongueCloture } from "@/core/settings/fuseaux";
import { AvisCaissesAnterieures, useCaissesAnterieures } from "@/dialogs/till/AvisCaissesAnterieures";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BarreFormulaire } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { AvisJournee } from "./AvisJournee";
import { CarteCaisses } from "./CarteCaisses";
import { CarteAttendu, CarteCanaux, CarteCanauxEcartee } from "./CarteCanaux";
import { CarteControle } from "./CarteControle";
import { CarteMouvements } from "./CarteMouvements";
import { CarteStockJournee } from "./CarteStockJournee";
import { ChiffresCloture } from "./ChiffresCloture";
import { FenetreConfirmerCloture } from "./FenetreConfirmerCloture";
import { imprimerFicheCloture } from "./imprimerFicheCloture";
import { useJourneeVue } from "./journeeVue";
import {
  NOTE_MAX,
  REFUS_CLOTURE,
  refusSaisie,
  type SaisieCloture,
  saisieGardee,
  useSaisieGardee,
} from "./saisieCloture";

interface Proprietes {
  jour: Jour;
  aujourdhui: Jour;
  /** First day whose operations this device still has. */
  premier: Jour | undefined;
  /**
   * Its presence switches the whole view to reading: no entry, no closing bar, and the print
   * button appears.
   */
  cloture: ClotureJournee | undefined;
  peutCloturer: boolean;
}

/** One business day: what should have come in, what did, and the closing that freezes it. */
export function VueClotureJournee({ jour, aujourdhui, premier, cloture, peutCloturer }: Proprietes) {
  const couts = voitCouts(useRole());
  const { cloturesJournee } = useListes();
  // The stock card is drawn only when this is true, on top of the conditions it shares with the
  // tills and control cards.
  const complet = usePasseComplet();
  const journee = useJourneeVue(jour, cloture, premier);
  const { chiffres, gardee, points, stock } = journee;
  const [confirmation, setConfirmation] = useState(false);
  // `enregistrer` only opens the confirmation, after `refusSaisie` has accepted the entry against
  // the live figures.
  const formulaire = useFormulaire<SaisieCloture>({
    // What is typed is kept on the device: there is nothing to ask before the page is left.
    bref: true,
    // Someone who may not close starts from an empty note, so a draft kept for this day on the
    // device is not loaded for them.
    depart: () => (peutCloturer ? saisieGardee(jour) : { note: "" }),
    verifier: (saisie) => refusSaisie(chiffres, saisie),
    enregistrer: () => setConfirmation(true),
  });
  // Needs the form created just above, and the same day as the draft it started from.
  useSaisieGardee(jour, formulaire);
  // The hook is called for closings in general, so its result is narrowed to this day. Each
  // version left gets its own card, keyed by revision.
  const ecartees = useVersionsEcartees("cloture_journee", cloturesJournee, "journee.cloture").filter(
    (version) => version.jour === jour,
  );

  // On a till of another day.
  const vendu = useCaissesAnterieures(jour).length > 0;
  // There is something to close when the day has no closing yet, its operations are still kept and
  // it has at least one session. A day without any session shows the empty state instead.
  const aSaisir = !cloture && gardee && chiffres.sessions.length > 0;
  // Adds the right to close. Without it the same figures are displayed, followed by a sentence
  // saying that the role only allows reading.
  const modifiable = aSaisir && peutCloturer;
  // Adds that no till is open. With 3 sessions of which 1 is open, `modifiable` is true and
  // `prete` false: the card of expected amounts replaces the channels, a warning says why, and the
  // note and the closing bar wait until the last till is closed.
  const prete = modifiable && chiffres.ouvertes === 0;
  // Today counts as in progress only while a till is open; once they are all closed, the header
  // moves on to the closing instructions. The movements card ignores sessions, so money outside
  // the tills can be recorded on a day without any. A till that has no gap yet counts as 0 and
  // does not report missing cash.
  return (
    <CadreFormulaire page de={formulaire} className="flex min-w-0 flex-1 flex-col gap-4">
      <EnteteJournee
        jour={jour}
        cloture={cloture}
        enCours={jour === aujourdhui && chiffres.ouvertes > 0}
        aLire={aSaisir}
      >
        {cloture && (
          <Bouton icone={Printer} onClick={() => imprimerFicheCloture(journee, cloture, couts)}>
            {traduire("Imprimer la fiche de clôture")}
          </Bouton>
        )}
      </EnteteJournee>
      <AvisJournee journee={journee} />
      {gardee && <AvisCaissesAnterieures du={jour} />}
      {!cloture && gardee && !aSaisir && (
        <CadreCarte>
          <EtatVide
            icone={Banknote}
            titre={traduire("Aucune caisse ouverte ce jour-là")}
            description={!vendu && traduire("Rien à clôturer : aucune vente n’a été enregistrée.")}
          />
        </CadreCarte>
      )}
      {(cloture || aSaisir) && (
        <>
          <ChiffresCloture journee={journee} formulaire={formulaire} />
          {!cloture && chiffres.ouvertes > 0 ? (
            <CarteAttendu chiffres={chiffres} />
          ) : (
            <CarteCanaux journee={journee} formulaire={formulaire} modifiable={prete} />
          )}
        </>
      )}
      {ecartees.map((version) => (
        <CarteCanauxEcartee key={version._rev} cloture={version} />
      ))}
      {gardee && (cloture || aSaisir) && (
        <>
          <CarteCaisses bilans={journee.bilans} />
          <CarteControle points={points} manque={journee.bilans.some(({ ecart = 0 }) => ecart < 0)} />
          {complet && <CarteStockJournee stock={stock} valeurs={cloture?.stock} couts={couts} />}
        </>
      )}
      <CarteMouvements
        jour={jour}
        aujourdhui={aujourdhui}
        mouvements={journee.mouvements}
        modifiable={!cloture && peutCloturer}
      />
      {cloture?.note && (
        <CadreCarte className="px-4 py-3 text-petit wrap-anywhere whitespace-pre-line">
          {cloture.note}
        </CadreCarte>
      )}
      {modifiable && !prete && <Encart ton="alerte">{REFUS_CLOTURE.ouvertes}</Encart>}
      {prete && (
        <>
          <CadreCarte className="p-4">
            <ChampDe
              de={formulaire}
              nom="note"
              libelle={traduire("Note de clôture (facultatif)")}
              aide={traduire("Une fois clôturée, la journée est figée : ses chiffres ne changent plus.")}
            >
              {(champ) => (
                <SaisieLongue
                  {...champ}
                  rows={2}
                  maxLength={NOTE_MAX}
                  placeholder={traduire("Ex. : coffre remis au gérant, relevé Orange Money reçu à 9 h")}
                />
              )}
            </ChampDe>
          </CadreCarte>
          <BarreFormulaire de={formulaire} propose enregistrer={traduire("Clôturer les comptes du jour")} />
        </>
      )}
      {!cloture && !peutCloturer && (
        <Encart>{traduire("Votre rôle permet de consulter la journée, pas de la clôturer.")}</Encart>
      )}
      {confirmation && (
        <FenetreConfirmerCloture
          journee={journee}
          formulaire={formulaire}
          couts={couts}
          onFermer={() => setConfirmation(false)}
        />
      )}
    </CadreFormulaire>
  );
}

interface ProprietesEntete {
  jour: Jour;
  enCours: boolean;
  /** There is something to read before it is closed. */
  aLire: boolean;
  /**
   * Takes precedence over both flags above in the subtitle.
   */
  cloture: ClotureJournee | undefined;
  children: React.ReactNode;
}

function EnteteJournee({ jour, enCours, aLire, cloture, children }: ProprietesEntete) {
  const listes = useListes();
  // Picks one subtitle in order: who closed the day and when, then the day in progress, then the
  // instructions. If nothing is left to read, the result is false and the paragraph stays empty.
  const sousTitre = () => {
    if (cloture)
      return traduire("Clôturée par {nom} le {date}", {
        nom: nomUtilisateur(listes, cloture.parId),
        date: formaterDate(cloture.creeLe, {
          day: "numeric",
          month: "long",
          hour: "2-digit",
          minute: "2-digit",
        }),
      });
    if (enCours) return traduire("Journée en cours : clôturez-la une fois les caisses fermées.");
    // The instructions are hidden on narrow screens, where two long sentences would push the
    // figures down.
    return (
      aLire && (
        <span className="max-sm:hidden">
          {traduire(
            "Lisez les notes des caissiers, comparez l’argent reçu, faites le bilan du stock et le contrôle, puis clôturez.",
          )}{" "}
          {traduire(
            "Pour qui compare l’argent reçu avec les ventes ou remet ses comptes à un comptable : sinon, le rapport Z suffit.",
          )}
        </span>
      )
    );
  };
  return (
    <header className="flex flex-wrap items-center gap-3">
      <div className="min-w-0 flex-[1_1_16rem]">
        <h2 className="inline-block text-lg font-semibold first-letter:uppercase">
          {dateLongueCloture(jour)}
        </h2>
        <p className="text-petit text-encre-3">{sousTitre()}</p>
      </div>
      {children}
    </header>
  );
}
