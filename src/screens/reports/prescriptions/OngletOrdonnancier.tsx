/*
 * Shows the prescriptions delivered in a chosen month and prints them as a register. The month
 * held in state selects the prescriptions, and both outputs start from that selection: the screen
 * draws it bit by bit, while printing takes it whole. The name of the pharmacist isn't read from
 * the prescription but looked up from the identifier it holds, in the same way for both.
 */
import { Pill, Printer } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Ordonnance } from "@/core/data/documents/ventes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte, formaterDate, formaterDateSerie, moisCourant } from "@/core/settings/dates";
import { type Instant, nomMois } from "@/core/settings/fuseaux";
import { dateAMidi } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { htmlOrdonnancier, styleImpressionA4Paysage } from "@/devices/pages/registresSante";
import { LISTES_MEDICAMENTS, type ListeMedicament } from "@/domain/catalogue/medicaments";
import { ordonnancesDuMois } from "@/domain/reports/ordonnancier";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChoixDate } from "@/ui/forms/ChoixDate";

/** On the printed register. */
const enChiffres = (instant: Instant) =>
  formaterDate(instant, { day: "2-digit", month: "2-digit", year: "numeric" });

/** The legal register of what was delivered on a prescription, month by month. */
export function OngletOrdonnancier() {
  const { ordonnances, utilisateurs } = useListes();
  const { nom: etablissement, fuseau } = useReglagesCourants();
  // The function itself is passed, so React calls it for the first render only. A screen left open
  // past the end of a month stays on the month it had.
  const [mois, setMois] = useState(moisCourant);
  // The time zone of the establishment decides where a month starts and ends, which matters for a
  // delivery close to midnight on its last day.
  const duMois = ordonnancesDuMois(ordonnances, mois, fuseau);
  // `debut` is the part of the list to draw for now, and `suite` goes after it inside the list.
  // Anything that needs the full month has to read `duMois`.
  const { debut, suite } = useListeProgressive(duMois);
  // Looked up at each render, so a changed name in `utilisateurs` also shows on older
  // prescriptions.
  const pharmacien = ({ valideParId }: Ordonnance) => nomUtilisateur({ utilisateurs }, valideParId);

  const imprimer = () => {
    // Built from `duMois` and not from `debut`, otherwise the paper would hold only the rows drawn
    // so far. Each prescription is copied to add the name, which leaves the shared data untouched.
    const inscrites = duMois.map((ordonnance) => ({ ...ordonnance, pharmacien: pharmacien(ordonnance) }));
    const registre = { etablissement, periode: nomMois(mois), ordonnances: inscrites };
    imprimerPageHtml(
      traduire("Ordonnancier"),
      styleImpressionA4Paysage,
      htmlOrdonnancier(registre, enChiffres),
    );
  };

  // Printing is disabled for a month without prescriptions, so `imprimer` isn't started from here
  // with an empty list.
  return (
    <>
      <div className="flex flex-wrap items-center justify-between gap-3">
        <ChoixDate pas="mois" valeur={mois} onChange={setMois} />
        <Bouton icone={Printer} disabled={!duMois.length} onClick={imprimer}>
          {traduire("Imprimer l’ordonnancier")}
        </Bouton>
      </div>
      <CadreCarte className="min-w-0 overflow-hidden">
        {duMois.length === 0 ? (
          <EtatVide
            icone={Pill}
            titre={traduire("Aucune ordonnance ce mois-ci")}
            description={traduire(
              "Les médicaments des listes I et II et les stupéfiants s’inscrivent ici à leur délivrance.",
            )}
          />
        ) : (
          <ul className="divide-y divide-trait">
            {debut.map((ordonnance) => (
              <LigneOrdonnance
                key={ordonnance._id}
                ordonnance={ordonnance}
                pharmacien={pharmacien(ordonnance)}
              />
            ))}
            {suite}
          </ul>
        )}
      </CadreCarte>
    </>
  );
}

/**
 * One prescription: its number, the patient and prescriber with the medicines, then the delivery
 * time and the pharmacist. The name arrives already resolved, so the row needs no access to the
 * users.
 */
function LigneOrdonnance({ ordonnance, pharmacien }: { ordonnance: Ordonnance; pharmacien: string }) {
  const { numero, creeLe, prescripteur, patient, dateOrdonnance, lignes } = ordonnance;
  // The age is compared with undefined because a baby of 0 years would fail a plain truth test and
  // lose its age. Medicines are keyed by `produitId`, which expects a product once per
  // prescription. Narcotics get the danger tone and the other lists the warning one. The cast on
  // `liste` is for the compiler only and checks nothing at run time.
  return (
    <li className="flex flex-wrap items-start gap-x-4 gap-y-2 px-4 py-3">
      <span className="chiffres w-24 shrink-0 text-petit leading-5 font-medium text-encre-2">{numero}</span>
      <div className="min-w-0 flex-[1_1_16rem]">
        <p className="text-sm font-medium wrap-anywhere">
          {joindre(patient.nom, patient.age !== undefined && traduire("{n} ans¦âge", { n: patient.age }))}
        </p>
        <p className="text-xs leading-4.5 text-encre-3 wrap-anywhere">
          {joindre(
            traduire("Prescrit par {prescripteur}", { prescripteur }),
            dateOrdonnance && formaterDateSerie(dateAMidi(dateOrdonnance)),
          )}
        </p>
        <ul className="mt-2 flex flex-wrap gap-1.5">
          {lignes.map(({ produitId, nom, qte, liste }) => (
            <li key={produitId} className="min-w-0">
              <Pastille
                ton={liste === "stupefiant" ? "danger" : "alerte"}
                className="max-w-full wrap-anywhere"
              >
                {joindre(`${qte} × ${nom}`, LISTES_MEDICAMENTS[liste as ListeMedicament])}
              </Pastille>
            </li>
          ))}
        </ul>
      </div>
      <div className="text-petit leading-5 sm:text-right">
        <p className="chiffres">{dateHeureCourte(creeLe)}</p>
        <p className="text-xs leading-4.5 text-encre-3">
          {traduire("Pharmacien : {nom}", { nom: pharmacien })}
        </p>
      </div>
    </li>
  );
}
