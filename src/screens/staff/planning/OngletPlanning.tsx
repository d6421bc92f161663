import { Copy, Printer, Save, UsersRound } from "lucide-react";
import { useCallback, useMemo, useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import type { Creneau } from "@/core/data/documents/personnel";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { grouper, sommeDe } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { dateLongueCloture, formatDuree, formaterJour } from "@/core/settings/fuseaux";
import { decalerJour, listeJours, lundiSemaine } from "@/core/settings/jours";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { styleRhPaysage } from "@/devices/pages/documentRh";
import { htmlPlanning } from "@/devices/pages/feuillePlanning";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { employeActif, sousContrat } from "@/domain/staff/employes";
import {
  avecChangements,
  type ChangementsPlanning,
  changePlanning,
  cleCreneau,
  copierSemaine,
  dureeCreneau,
  planningSemaine,
} from "@/domain/staff/plannings";
import type { ActionMenu } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { GardePage, quitterSaisie } from "@/ui/blocks/GardePage";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { useEcriture } from "@/ui/forms/useEcriture";
import { useEtatGarde } from "@/ui/forms/useEtatGarde";
import { type Case, Grille, type Pas, type Piste } from "@/ui/grid/Grille";
import { enregistrerPlanning } from "@/writers/staff/personnel";
import { BarrePeriode } from "../BarrePeriode";
import { usePersonnel } from "../usePersonnel";
import { FenetreCreneau } from "./FenetreCreneau";

/** Changes of a week that isn't saved. */
interface SemaineChangee {
  lundi?: Jour;
  changements: readonly (readonly [string, Creneau | null])[];
}

/** Who works when, a week at a time. */
export function OngletPlanning() {
  const { donnees, tous, aujourdhui } = usePersonnel();
  const courante = lundiSemaine(aujourdhui);
  const [gardee, garder] = useEtatGarde<SemaineChangee>("planning", () => ({ changements: [] }));
  const [lundi, setLundi] = useState(gardee.lundi ?? courante);
  const changements = useMemo((): ChangementsPlanning => new Map(gardee.changements), [gardee]);
  const changer = (changes: ChangementsPlanning) => garder({ lundi, changements: [...changes] });
  const oublier = () => garder({ changements: [] });
  const [cle, setCle] = useState(nouvelId);
  const [ouverte, setOuverte] = useState<Pick<Creneau, "employeId" | "jour">>();
  const { occupe, ecrire } = useEcriture();

  const enregistres = planningSemaine(donnees.plannings, lundi);
  const creneaux = useMemo(() => avecChangements(enregistres, changements), [enregistres, changements]);
  const modifie = changePlanning(enregistres, changements);
  const jours = useMemo(() => listeJours(lundi, decalerJour(lundi, 6)), [lundi]);
  const employes = useMemo(
    () => tous.filter((employe) => sousContrat(employe, { du: lundi, au: decalerJour(lundi, 6) })),
    [tous, lundi],
  );

  const allerSemaine = (autre: Jour) =>
    quitterSaisie(() => {
      setLundi(autre);
      oublier();
    });
  const enregistrer = async () => {
    await enregistrerPlanning(lundi, creneaux, auteurCourant(), cle);
    await relireDonnees();
    setCle(nouvelId());
    oublier();
    notifier(traduire("Planning enregistré"), {
      detail: traduire("Semaine du {date}", { date: formaterJour(lundi, { day: "numeric", month: "long" }) }),
    });
  };
  const imprimer = () =>
    imprimerPageHtml(
      traduire("Planning"),
      styleRhPaysage(reglagesEtablissement()),
      htmlPlanning(employes, jours, creneaux),
    );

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
      >
        <Bouton
          variante="principal"
          icone={Save}
          disabled={!modifie}
          chargement={occupe}
          onClick={() => void ecrire(enregistrer)}
          className={modifie ? "max-sm:grow" : "max-sm:hidden"}
        >
          {traduire("Enregistrer le planning")}
        </Bouton>
      </BarrePeriode>
      {modifie && (
        <p role="status" className="text-petit text-alerte">
          {traduire("Modifications non enregistrées.")}
        </p>
      )}
      <CadreCarte className="min-w-0 overflow-clip">
        {employes.length ? (
          <GrilleSemaine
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
      {modifie && <GardePage abandonner={oublier} />}
      {ouverte && (
        <FenetreCreneau
          titre={joindre(
            employes.find(({ id }) => id === ouverte.employeId)?.nom,
            dateLongueCloture(ouverte.jour),
          )}
          creneau={creneaux.find((creneau) => cleCreneau(creneau) === cleCreneau(ouverte))}
          onChoisir={(horaire) => {
            const choisi = horaire ? { ...ouverte, ...horaire } : null;
            changer(new Map(changements).set(cleCreneau(ouverte), choisi));
            setOuverte(undefined);
          }}
          onFermer={() => setOuverte(undefined)}
        />
      )}
    </>
  );
}

interface ProprietesGrille {
  employes: readonly EmployeCourant[];
  jours: readonly Jour[];
  aujourdhui: Jour;
  creneaux: readonly Creneau[];
  onOuvrir: (case_: Pick<Creneau, "employeId" | "jour">) => void;
}

function GrilleSemaine({ employes, jours, aujourdhui, creneaux, onOuvrir }: ProprietesGrille) {
  const parCase = useMemo(() => new Map(creneaux.map((un) => [cleCreneau(un), un])), [creneaux]);
  const pistes = useMemo((): Piste[] => {
    const parEmploye = grouper(creneaux, ({ employeId }) => employeId);
    return employes.map(({ id, nom, poste }) => {
      const siens = parEmploye.get(id);
      return {
        id,
        nom,
        titre: (
          <>
            <span className="block truncate font-medium">{nom}</span>
            <span className="block truncate text-xs text-encre-3">{poste}</span>
          </>
        ),
        total: siens ? formatDuree(sommeDe(siens, dureeCreneau)) : "—",
      };
    });
  }, [employes, creneaux]);
  const pas = useMemo((): Pas[] => {
    const parJour = grouper(creneaux, ({ jour }) => jour);
    return jours.map((jour) => ({
      id: jour,
      titre: formaterJour(jour, { weekday: "short", day: "numeric" }),
      actuel: jour === aujourdhui,
      total: parJour.get(jour)?.length ?? "—",
    }));
  }, [jours, creneaux, aujourdhui]);
  const cellule = useCallback(
    ({ id: employeId, nom }: Piste, { id }: Pas): Case => {
      const jour = id as Jour;
      const creneau = parCase.get(cleCreneau({ employeId, jour }));
      const employe = employes.find((un) => un.id === employeId);
      const actif = !!employe && employeActif(employe, jour);
      return {
        nom: traduire("{nom}, {jour}", { nom, jour: dateLongueCloture(jour) }),
        inactive: !actif,
        contenu: creneau ? (
          <span className="chiffres block px-1 text-center text-xs leading-4">
            {`${creneau.debut}–${creneau.fin}`}
            {creneau.poste && <span className="block truncate text-encre-3">{creneau.poste}</span>}
          </span>
        ) : (
          actif && <span className="block text-center text-encre-3">+</span>
        ),
      };
    },
    [parCase, employes],
  );
  return (
    <Grille
      libelle={traduire("Planning")}
      pistes={pistes}
      pas={pas}
      cellule={cellule}
      onCellule={(employeId, jour) => onOuvrir({ employeId, jour: jour as Jour })}
      titres={{
        pistes: traduire("Employé"),
        totaux: traduire("Heures"),
        totauxPas: traduire("Personnes prévues"),
      }}
    />
  );
}
