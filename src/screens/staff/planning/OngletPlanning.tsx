/*
 * Lets a manager look through a week's planning, change it, copy the week before, print it and
 * save it. Edits are not written to the stored shifts: they sit in a separate set of changes, laid
 * over the saved week to give the shifts that are shown, printed and sent to be saved. Choosing
 * hours in the window adds to that set, and saving or moving to another week empties it. The bar
 * with the save button and the page guard exist only while the changes make a difference.
 */
import { Copy, Printer, Save, UsersRound } from "lucide-react";
import { useMemo, useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import type { Creneau } from "@/core/data/documents/personnel";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { dateLongueCloture, formaterJour } from "@/core/settings/fuseaux";
import { decalerJour, listeJours, lundiSemaine } from "@/core/settings/jours";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { styleRhPaysage } from "@/devices/pages/documentRh";
import { htmlPlanning } from "@/devices/pages/feuillePlanning";
import { sousContrat } from "@/domain/staff/employes";
import {
  avecChangements,
  type ChangementsPlanning,
  changePlanning,
  cleCreneau,
  copierSemaine,
  planningSemaine,
} from "@/domain/staff/plannings";
import type { ActionMenu } from "@/ui/blocks/ActionsPage";
import { BarreBasse } from "@/ui/blocks/BarreBasse";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { GardePage, quitterSaisie } from "@/ui/blocks/GardePage";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { useEcriture } from "@/ui/forms/useEcriture";
import { useEtatGarde } from "@/ui/forms/useEtatGarde";
import { useEcranEtroit } from "@/ui/theme/ecranLarge";
import { enregistrerPlanning } from "@/writers/staff/personnel";
import { BarrePeriode } from "../BarrePeriode";
import { usePersonnel } from "../usePersonnel";
import { FenetreCreneau } from "./FenetreCreneau";
import { GrilleSemaine } from "./GrilleSemaine";
import { JoursSemaine } from "./JoursSemaine";

/** Changes of a week that isn't saved. */
interface SemaineChangee {
  /**
   * The Monday the changes belong to; absent when nothing is pending.
   */
  lundi?: Jour;
  /**
   * Pairs of cell key and new shift, turned back into a Map on reading. A null says the cell was
   * emptied, which is not the same as having no entry, where the saved shift stands.
   */
  changements: readonly (readonly [string, Creneau | null])[];
}

/** Who works when, a week at a time. */
export function OngletPlanning() {
  const { donnees, tous, aujourdhui } = usePersonnel();
  const courante = lundiSemaine(aujourdhui);
  const [gardee, garder] = useEtatGarde<SemaineChangee>("planning", () => ({ changements: [] }));
  // Pending changes reopen on their own week, not on the current one, as they would make no sense
  // under another Monday.
  const [lundi, setLundi] = useState(gardee.lundi ?? courante);
  const changements = useMemo((): ChangementsPlanning => new Map(gardee.changements), [gardee]);
  // Replaces the whole set, so a caller that wants to keep earlier changes must pass them along.
  // The Monday is stored with them each time.
  const changer = (changes: ChangementsPlanning) => garder({ lundi, changements: [...changes] });
  // Drops the stored Monday too, but the week on screen stays, since it has its own state.
  const oublier = () => garder({ changements: [] });
  // Sent along with the save and renewed only after one succeeds, so a second try after a failure
  // carries the same key.
  const [cle, setCle] = useState(nouvelId);
  const [ouverte, setOuverte] = useState<Pick<Creneau, "employeId" | "jour">>();
  const { occupe, ecrire } = useEcriture();
  // The capital letter is needed for JSX to take the variable as a component. Crossing the width
  // limit mounts the other view, so the day chosen on the narrow one is lost, but the changes held
  // here are not.
  const Semaine = useEcranEtroit() ? JoursSemaine : GrilleSemaine;

  const enregistres = planningSemaine(donnees.plannings, lundi);
  const creneaux = useMemo(() => avecChangements(enregistres, changements), [enregistres, changements]);
  // Asked of the changes against the saved week, rather than by counting entries.
  const modifie = changePlanning(enregistres, changements);
  const jours = useMemo(() => listeJours(lundi, decalerJour(lundi, 6)), [lundi]);
  // Chosen for the week as a whole, from Monday to the sixth day after it. Each view then checks
  // the single days itself, so a person listed here may still have days that can't be filled.
  const employes = useMemo(
    () => tous.filter((employe) => sousContrat(employe, { du: lundi, au: decalerJour(lundi, 6) })),
    [tous, lundi],
  );

  // Both steps run inside the guard's callback: the week must not move without its changes being
  // dropped, or edits made for one week would be stored and saved under another.
  const allerSemaine = (autre: Jour) =>
    quitterSaisie(() => {
      setLundi(autre);
      oublier();
    });
  // The order matters. A failed write throws before anything is cleared, so the edits stay on
  // screen. The data is read again before the changes are forgotten; the other way round, the
  // cells would fall back to the old shifts for a moment.
  const enregistrer = async () => {
    await enregistrerPlanning(lundi, creneaux, auteurCourant(), cle);
    await relireDonnees();
    setCle(nouvelId());
    oublier();
    notifier(traduire("Planning enregistré"), {
      detail: traduire("Semaine du {date}", { date: formaterJour(lundi, { day: "numeric", month: "long" }) }),
    });
  };
  // Prints the shifts as shown, with changes that are not saved yet.
  const imprimer = () =>
    imprimerPageHtml(
      traduire("Planning"),
      styleRhPaysage(reglagesEtablissement()),
      htmlPlanning(employes, jours, creneaux),
    );

  // The result takes the place of any pending edits, as it is worked out from the saved week and
  // not from the screen. For a Monday the 15th, the source is the week of Monday the 8th. Nothing
  // is written until the user saves.
  const copier = () =>
    changer(copierSemaine(enregistres, planningSemaine(donnees.plannings, decalerJour(lundi, -7))));
  const autres: ActionMenu[] = [
    { libelle: traduire("Copier la semaine précédente"), icone: Copy, agir: copier },
    { libelle: traduire("Imprimer"), icone: Printer, inactif: !creneaux.length, agir: imprimer },
  ];

  return (
    <>
      <BarrePeriode
        choix={<ChoixDate pas="semaine" valeur={lundi} actuelle={courante} onChange={allerSemaine} />}
        autres={autres}
      />
      <CadreCarte className="min-w-0 overflow-clip">
        {employes.length ? (
          <Semaine
            employes={employes}
            jours={jours}
            aujourdhui={aujourdhui}
            creneaux={creneaux}
            onOuvrir={setOuverte}
          />
        ) : (
          <EtatVide icone={UsersRound} titre={traduire("Aucun employé en poste cette semaine")} />
        )}
      </CadreCarte>
      {modifie && (
        <BarreBasse>
          <span role="status" className="text-petit text-alerte max-sm:w-full sm:flex-1">
            {traduire("Modifications non enregistrées.")}
          </span>
          <Bouton
            variante="principal"
            icone={Save}
            chargement={occupe}
            onClick={() => void ecrire(enregistrer)}
          >
            {traduire("Enregistrer le planning")}
          </Bouton>
          <GardePage abandonner={oublier} />
        </BarreBasse>
      )}
      {ouverte && (
        <FenetreCreneau
          titre={joindre(
            employes.find(({ id }) => id === ouverte.employeId)?.nom,
            dateLongueCloture(ouverte.jour),
          )}
          creneau={creneaux.find((creneau) => cleCreneau(creneau) === cleCreneau(ouverte))}
          onChoisir={(horaire) => {
            // The window gives only the hours and what goes with them; the person and day come
            // from the open cell. No hours means the shift is taken away.
            const choisi = horaire ? { ...ouverte, ...horaire } : null;
            // Copies the Map first, because the memoized one must not be altered in place. A
            // second edit of the same cell replaces the first.
            changer(new Map(changements).set(cleCreneau(ouverte), choisi));
            setOuverte(undefined);
          }}
          onFermer={() => setOuverte(undefined)}
        />
      )}
    </>
  );
}
