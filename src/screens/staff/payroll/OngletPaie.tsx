/*
 * Shows one month's payroll as a table, from which payslips can be completed, validated, printed
 * as a statement or exported to CSV. Rows come from usePaiesAffichees, which combines the staff
 * data, the month and the typed elements. What is typed in an open payslip goes into a guarded
 * state, from which the rows are worked out again. Validation writes the payslips one by one, then
 * rereads local data so that the rows show what was saved. Changing month goes through
 * quitterSaisie and drops the typed elements, since they belong to a single month.
 */
import { CheckCheck, Download, Printer, Settings2, UsersRound } from "lucide-react";
import { useState } from "react";
import type { Mois } from "@/core/data/documents/formes";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { identiques } from "@/core/data/identiques";
import { sommeMontants } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { montantPourExport } from "@/core/settings/formats";
import { nomMois } from "@/core/settings/fuseaux";
import { decalerMois, moisDe } from "@/core/settings/jours";
import { paysParCode } from "@/core/settings/pays";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { exporterCsv } from "@/devices/output/fichiers";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { htmlEtatPaie } from "@/devices/pages/bulletinPaie";
import { styleRhPaysage } from "@/devices/pages/documentRh";
import { chargesConnues } from "@/domain/staff/cotisations";
import { reservePaie, statutPaie } from "@/domain/staff/paies";
import { SANS_ELEMENTS } from "@/domain/staff/projeterPaie";
import type { ActionMenu } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { GardePage, quitterSaisie } from "@/ui/blocks/GardePage";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { useEcriture } from "@/ui/forms/useEcriture";
import { useEtatGarde } from "@/ui/forms/useEtatGarde";
import { Tableau } from "@/ui/table/Tableau";
import { enregistrerPaie } from "@/writers/staff/paies";
import { BarrePeriode } from "../BarrePeriode";
import { type Personnel, usePersonnel } from "../usePersonnel";
import { COLONNES, STATUTS } from "./colonnesPaie";
import { FenetrePaie } from "./FenetrePaie";
import { FenetreReglagesPaie } from "./FenetreReglagesPaie";
import { type ElementsParEmploye, type PaieAffichee, usePaiesAffichees } from "./paiesAffichees";
import { texteSansCharges } from "./texteSansCharges";

/** Until then one still sees to the month before. */
const DERNIER_JOUR_DU_PRECEDENT = 10;

/** What was typed for the payslips of a month that aren't validated. */
interface MoisSaisi {
  /**
   * Stored along with the first element typed, and absent again once the elements are dropped.
   */
  mois?: Mois;
  /**
   * Keyed by employee id; an employee for whom nothing was typed has no entry.
   */
  saisis: ElementsParEmploye;
}

/**
 * An employee has one row per month, so the employee id is enough to tell rows apart.
 */
const cle = ({ employe }: PaieAffichee) => employe.id;

/** A month's payroll, from what the team clocked to the salaries paid. */
export function OngletPaie() {
  const personnel = usePersonnel();
  const { aujourdhui, libelles } = personnel;
  const courant = moisDe(aujourdhui);
  const [gardes, garder] = useEtatGarde<MoisSaisi>("paie", () => ({ saisis: {} }));
  const { saisis } = gardes;
  // Kept input decides the month first, so that it reopens on the month it was typed for.
  // Otherwise the day is cut from the end of today's date: on the 10th of May the tab opens on
  // April, on the 11th it opens on May.
  const [mois, setMois] = useState(() => {
    const precedent = Number(aujourdhui.slice(8)) <= DERNIER_JOUR_DU_PRECEDENT;
    return gardes.mois ?? (precedent ? decalerMois(courant, -1) : courant);
  });
  // The id is kept rather than the row, because rows are rebuilt whenever an element is typed.
  const [ouverte, setOuverte] = useState<string>();
  const [reglages, setReglages] = useState(false);
  const { occupe, ecrire } = useEcriture();

  const paies = usePaiesAffichees(personnel, mois, saisis);
  // Leaves out payslips already validated and those for which reservePaie returns an objection as
  // of today. The button's label, its disabled state and the validation loop share this list.
  const aValider = paies.filter(
    ({ employe, ligne, retenue }) => !retenue && !reservePaie(employe, ligne, aujourdhui),
  );
  // Compared by content, so an element typed and then cleared counts as nothing pending. Validated
  // rows are skipped, which is why validation needn't empty the typed elements.
  const enSuspens = paies.some(
    ({ employe, retenue }) => !retenue && !identiques(saisis[employe.id] ?? SANS_ELEMENTS, SANS_ELEMENTS),
  );
  // oublies is filled only for a validated payslip whose saved line lacks something typed here,
  // for instance when it was validated elsewhere while a bonus was being entered.
  const depassees = paies.filter(({ oublies }) => oublies.length);
  const periode = nomMois(mois);
  // Leaves out mois as well, so the stored state no longer ties the tab to a month.
  const oublier = () => garder({ saisis: {} });
  // Both steps sit in the callback: a new month with the old elements would apply one month's
  // bonuses to another.
  const changerMois = (autre: Mois) =>
    quitterSaisie(() => {
      setMois(autre);
      oublier();
    });
  const valider = async () => {
    try {
      // One write at a time, each payslip under a fresh id. A failure stops the loop but keeps the
      // earlier writes: if the third of five fails, two are saved, no success is announced, and
      // after the reread three remain to validate.
      for (const { ligne, employe } of aValider)
        await enregistrerPaie(ligne, employe.nom, auteurCourant(), nouvelId());
      notifier(traduire("Paies validées"), { detail: joindre(periode, String(aValider.length)) });
    } finally {
      // The next press goes on with those that are still to be validated.
      await relireDonnees();
    }
  };
  const imprimer = () => {
    const etablissement = reglagesEtablissement();
    // Takes the rows as displayed, so projected payslips are printed alongside the validated ones.
    const rangs = paies.map(({ employe, ligne }) => ({ nom: employe.nom, poste: employe.poste, ligne }));
    imprimerPageHtml(
      traduire("État de paie · {mois}", { mois: periode }),
      styleRhPaysage(etablissement),
      htmlEtatPaie(rangs, periode, etablissement),
    );
  };
  const autres: ActionMenu[] = [
    { libelle: traduire("Réglages de la paie"), icone: Settings2, agir: () => setReglages(true) },
    { libelle: traduire("État de paie"), icone: Printer, inactif: !paies.length, agir: imprimer },
    {
      libelle: traduire("Exporter"),
      icone: Download,
      inactif: !paies.length,
      agir: () => exporter(mois, paies, libelles),
    },
  ];
  // Looked up on each render, so the open dialog receives the recalculated payslip. If the
  // employee is no longer among the rows, nothing is found and the dialog disappears.
  const choisie = paies.find(({ employe }) => employe.id === ouverte);
  // Each change in the payslip dialog replaces that employee's entry and copies the others,
  // storing the month with them. GardePage is mounted only when no payslip is open and something
  // is pending.
  return (
    <>
      <BarrePeriode
        choix={<ChoixDate pas="mois" valeur={mois} actuelle={courant} max={courant} onChange={changerMois} />}
        autres={autres}
      >
        <Bouton
          variante="principal"
          icone={CheckCheck}
          disabled={!aValider.length}
          chargement={occupe}
          onClick={() => void ecrire(valider)}
          className="max-sm:grow"
        >
          {aValider.length > 1
            ? traduire("Valider les {n} paies", { n: aValider.length })
            : traduire("Valider la paie")}
        </Bouton>
      </BarrePeriode>
      {depassees.length > 0 && (
        <Encart ton="alerte">
          {traduire("Validé entre-temps sans les primes ou retenues que vous aviez saisies : {noms}.", {
            noms: depassees.map(({ employe }) => employe.nom).join(", "),
          })}
        </Encart>
      )}
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("Paie")}
          colonnes={COLONNES}
          lignes={paies}
          cle={cle}
          onOuvrir={({ employe }) => setOuverte(employe.id)}
          vide={<EtatVide icone={UsersRound} titre={traduire("Aucun employé sous contrat ce mois-ci")} />}
        />
      </CadreCarte>
      <Avis {...personnel} />
      {choisie && (
        <FenetrePaie
          paie={choisie}
          elements={saisis[choisie.employe.id] ?? SANS_ELEMENTS}
          onElements={(elements) => garder({ mois, saisis: { ...saisis, [choisie.employe.id]: elements } })}
          onFermer={() => setOuverte(undefined)}
        />
      )}
      {enSuspens && !choisie && <GardePage abandonner={oublier} />}
      {reglages && <FenetreReglagesPaie onFermer={() => setReglages(false)} />}
    </>
  );
}

/** Where the rates come from, and what they leave out. */
function Avis({ pays, reglages, libelles }: Personnel) {
  const { caisse, impot } = libelles;
  const nomPays = paysParCode(pays).nom;
  // The order of the cases matters: Cameroon has its own text whether or not income tax is active.
  // For other countries, an inactive tax leads to the longer text, which says that the tax isn't
  // calculated and names it with the local label.
  const taux = () => {
    if (pays === "CM")
      return traduire(
        "Taux par défaut du Cameroun (CNPS, crédit foncier, IRPP et CAC) : vérifiez-les avec votre comptable dans « Réglages de la paie ».",
      );
    if (reglages.irpp.actif)
      return traduire(
        "Taux proposés pour : {pays}. Vérifiez-les avec votre comptable dans « Réglages de la paie ».",
        { pays: nomPays },
      );
    return traduire(
      "Taux proposés pour : {pays} ({caisse}). Vérifiez-les avec votre comptable dans « Réglages de la paie ». L’impôt sur les salaires ({impot}) n’est pas calculé : réglez son barème ou ajoutez-le en retenue du mois.",
      { pays: nomPays, caisse, impot },
    );
  };
  // The sentences are joined into one paragraph; the one on employer charges is added only when
  // chargesConnues is false.
  return (
    <Encart>
      {[
        taux(),
        traduire(
          "Les avances sur salaire (caisse, Mobile Money, virement) et les retards non justifiés, si vous les retenez, sont déduits d’eux-mêmes.",
        ),
        ...(chargesConnues(reglages) ? [] : [texteSansCharges()]),
      ].join(" ")}
    </Encart>
  );
}

/**
 * Headings and cells are matched by position alone: two texts, twelve amounts and the status make
 * fifteen columns, so a column must be added in both lists at the same place. The base is exported
 * after absences: 200,000 with 20,000 withheld gives 180,000. The country's labels caisse, autre
 * and impot head the cnps, cfc and irpp amounts.
 */
function exporter(mois: Mois, paies: readonly PaieAffichee[], libelles: Personnel["libelles"]): void {
  exporterCsv(traduire("paie-{mois}.csv", { mois }), [
    [
      traduire("Employé"),
      traduire("Poste¦emploi"),
      traduire("Base"),
      traduire("Heures supplémentaires"),
      traduire("Primes"),
      traduire("Brut"),
      libelles.caisse,
      libelles.autre,
      libelles.impot,
      traduire("CAC"),
      traduire("Autres retenues"),
      traduire("Avances"),
      traduire("Net"),
      traduire("Coût employeur"),
      traduire("Statut"),
    ],
    ...paies.map(({ employe, ligne, retenue }) => [
      employe.nom,
      employe.poste,
      ...[
        ligne.base - ligne.retenueAbsence,
        ligne.montantHeuresSup,
        sommeMontants(ligne.primes),
        ligne.brut,
        ligne.cnps,
        ligne.cfc,
        ligne.irpp,
        ligne.cac,
        sommeMontants(ligne.retenues),
        ligne.avances,
        ligne.net,
        ligne.coutEmployeur,
      ].map((montant) => montantPourExport(montant)),
      STATUTS[statutPaie(retenue)].libelle,
    ]),
  ]);
}
