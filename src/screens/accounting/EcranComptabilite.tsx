/*
 * Shows the accounts for a chosen period, with tabs, key figures, exports and a few actions that
 * depend on the role. The chosen period and the business day give a pair of periods to compare;
 * the ledger from useLivre is then read over that pair into comptes, which feeds the figures, the
 * tabs and most exports. Until the ledger is there, a waiting line takes the place of the figures.
 * Tabs marked direct do without the ledger, and leaving one refreshes it if it has fallen behind.
 */
import {
  ArrowLeftRight,
  CalendarRange,
  Download,
  Ellipsis,
  FileSpreadsheet,
  LoaderCircle,
  RefreshCw,
  Scale,
  Tags,
  TrendingUp,
} from "lucide-react";
import { useEffect, useMemo, useRef, useState } from "react";
import { useNavigate } from "react-router";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial } from "@/core/settings/dates";
import { PLANS_COMPTABLES, planComptablePays } from "@/core/settings/devises";
import { moisDe, type Periode, type PeriodeChoisie } from "@/core/settings/jours";
import { paysParCode } from "@/core/settings/pays";
import { joursHistorique, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { EcranOnglets, useOnglet } from "@/ui/blocks/EcranOnglets";
import { Encart } from "@/ui/blocks/Encart";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { ChoixPeriode } from "@/ui/forms/ChoixPeriode";
import type { Icone } from "@/ui/theme/classes";
import { ChiffresCles } from "./ChiffresCles";
import { type Comptes, comparaison, lireComptes } from "./comptes";
import { exporterBalance, exporterFec, exporterResultat } from "./exports";
import { FENETRES, type FenetreComptable } from "./fenetres";
import { exporterFlux } from "./flow/exporterFlux";
import { libellePeriode } from "./libellePeriode";
import { ongletsComptabilite } from "./onglets";
import { useLivre } from "./useLivre";

const RACCOURCIS = ["jour", "semaine", "mois", "moisDernier", "trimestre", "annee", "anneeDerniere"] as const;

/**
 * A single shared array, so that the tabs get the same empty value at every render while the books
 * aren't ready.
 */
const AUCUN_POINT: Comptes["points"] = [];

/** The books, drawn from everything that was recorded, and the closing of the days. */
export function EcranComptabilite() {
  const reglages = useReglagesCourants();
  const role = useRole();
  const voit = aDroit(role, "comptabilite.voir");
  const maintenant = useMaintenant(60_000);
  // The memos below depend on this day and not on the ticking clock, so the accounts aren't worked
  // out again at every tick.
  const aujourdhui = jourCommercial(maintenant);
  // Starts with the current month up to today: on 2025-03-14, from 2025-03-01 to 2025-03-14.
  const [choisie, setChoisie] = useState<PeriodeChoisie>({
    raccourci: "mois",
    du: `${moisDe(aujourdhui)}-01`,
    au: aujourdhui,
  });
  const compares = useMemo(() => comparaison(choisie, aujourdhui), [choisie, aujourdhui]);
  const { livre, depasse, actualiser } = useLivre(voit, aujourdhui, maintenant);
  // Stays empty as long as the ledger is, which is what disables the exports and shows the waiting
  // line.
  const comptes = useMemo(
    () => livre && lireComptes(livre, compares, reglages, aujourdhui),
    [livre, compares, reglages, aujourdhui],
  );
  const naviguer = useNavigate();
  // Undefined means that no window is open.
  const [fenetre, ouvrir] = useState<FenetreComptable>();

  const onglets = ongletsComptabilite({ voit, points: comptes?.points ?? AUCUN_POINT });
  const [onglet] = useOnglet(onglets);
  // What was closed or moved there reaches the books at once.
  const avant = useRef(onglet?.direct);
  // Refreshes only on the passage from a direct tab to one that reads the books. The ref is
  // updated last, so the test still sees the previous tab. If new operations arrive while a books
  // tab is already open, avant.current is false: the figures don't move under the reader, who gets
  // the notice with its button instead.
  useEffect(() => {
    if (avant.current && !onglet?.direct && depasse) actualiser();
    avant.current = onglet?.direct;
  }, [onglet, depasse, actualiser]);

  const plan = planComptablePays(paysParCode(reglages.pays));
  const actions: ActionMenu[] = [];
  if (aDroit(role, "rapports.soiree"))
    actions.push({
      libelle: traduire("Rapport du mois"),
      icone: CalendarRange,
      // The report gets the last day of the period as its reference: a period ending on 2025-03-14
      // opens the month view with that day.
      agir: () => naviguer(`/soiree?vue=mois&jour=${compares.periode.au}`),
    });
  if (aDroit(role, "admin"))
    actions.push({
      libelle: traduire("Comptes des dépenses"),
      icone: Tags,
      // The window gets the country's chart of accounts and the first day of the period shown.
      agir: () => ouvrir({ genre: "comptesDepenses", plan, depuis: compares.periode.du }),
    });

  // A direct tab gets its props even while comptes is undefined, which the cast hides from the
  // compiler: a tab marked direct must not read comptes. The other tabs get nothing until the
  // accounts are there. Tabs marked sansPeriode lose both the period in the heading and its
  // picker.
  return (
    <EcranOnglets
      titre={traduire("Comptabilité")}
      aide={
        !onglet?.sansPeriode && (
          <>
            <span className="inline-block font-medium text-encre first-letter:uppercase">
              {libellePeriode(compares.periode)}
            </span>
            {" · "}
            {traduire("comparé à {periode}", { periode: libellePeriode(compares.precedente) })}
          </>
        )
      }
      actions={
        <>
          {!onglet?.sansPeriode && (
            <ChoixPeriode compact valeur={choisie} onChange={setChoisie} raccourcis={RACCOURCIS} />
          )}
          {voit && <Actions actions={actions} comptes={comptes} periode={compares.periode} />}
        </>
      }
      libelle={traduire("Rubriques de la comptabilité")}
      onglets={onglets}
      // What reads the present alone doesn't wait for the books.
      pied={
        <p className="text-xs text-encre-3">
          {traduire(
            "Plan comptable : {plan} · écritures tirées des ventes, des achats et des mouvements d’argent",
            { plan: PLANS_COMPTABLES[plan] },
          )}
          <br />
          {traduire(
            "Pré-comptabilité à faire valider par votre comptable : immobilisations, amortissements, emprunts, salaires payés hors caisse et impôt sur le résultat sont à compléter.",
          )}
        </p>
      }
      avec={comptes || onglet?.direct ? { ...compares, comptes: comptes as Comptes, ouvrir } : undefined}
    >
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} />
      {voit && <AvisExercice />}
      {!onglet?.direct && (
        <>
          {depasse && <AvisNouveautes onActualiser={actualiser} />}
          {comptes ? <ChiffresCles comptes={comptes} /> : <Calcul />}
        </>
      )}
    </EcranOnglets>
  );
}

interface ProprietesActions {
  actions: readonly ActionMenu[];
  /**
   * Undefined while the ledger is being prepared.
   */
  comptes: Comptes | undefined;
  /**
   * Passed beside comptes because the cash flow export works from the period alone.
   */
  periode: Periode;
}

function Actions({ actions, comptes, periode }: ProprietesActions) {
  // Builds an export that needs the accounts: greyed out until they exist, and handed those of the
  // current render when chosen.
  const exporter = (libelle: string, aide: string, icone: Icone, ecrire: (comptes: Comptes) => void) => ({
    libelle,
    aide,
    icone,
    inactif: !comptes,
    agir: () => comptes && ecrire(comptes),
  });
  const exports: ActionMenu[] = [
    {
      libelle: traduire("Entrées et dépenses"),
      aide: traduire("L’argent réellement entré et sorti"),
      icone: ArrowLeftRight,
      // Not built with exporter, so it can be used before the accounts are ready.
      agir: () => exporterFlux(periode),
    },
    exporter(
      traduire("Écritures (format FEC)"),
      traduire("Pour le logiciel du comptable"),
      FileSpreadsheet,
      exporterFec,
    ),
    exporter(
      traduire("Balance des comptes"),
      traduire("Soldes et mouvements de la période"),
      Scale,
      exporterBalance,
    ),
    exporter(
      traduire("Compte de résultat"),
      traduire("Comparé à la période précédente"),
      TrendingUp,
      exporterResultat,
    ),
  ];
  // Both layouts are rendered and the CSS breakpoint shows one: separate buttons and an export
  // menu from xl up, a single menu with everything below. An action added to the list appears in
  // both.
  return (
    <>
      {actions.map(({ libelle, icone, agir }) => (
        <Bouton key={libelle} icone={icone} onClick={agir} className="max-xl:hidden">
          {libelle}
        </Bouton>
      ))}
      <MenuActions
        libelle={traduire("Exporter")}
        icone={Download}
        actions={exports}
        nomme
        className="max-xl:hidden"
      />
      <MenuActions
        libelle={traduire("Actions")}
        icone={Ellipsis}
        actions={[...exports, ...actions]}
        className="xl:hidden"
      />
    </>
  );
}

/** Years end before a device that keeps some weeks has seen them. */
function AvisExercice() {
  // Null stands for a device without a limit of days, which needs no warning. The test is against
  // null and not for truth, so a count of 0 would still show the notice.
  const n = joursHistorique();
  return (
    n !== null && (
      <Encart ton="alerte">
        {traduire(
          "Cet appareil garde les opérations des {n} derniers jours : la comptabilité ne voit que celles-ci. Pour un exercice complet, gardez « tout l’historique » sur l’ordinateur du bureau (Gestion › Établissement).",
          { n },
        )}
      </Encart>
    )
  );
}

const AvisNouveautes = ({ onActualiser }: { onActualiser: () => void }) => (
  <Encart>
    <div className="flex flex-wrap items-center justify-between gap-3">
      {traduire("De nouvelles opérations sont arrivées depuis l’ouverture de la comptabilité.")}
      <Bouton taille="sm" icone={RefreshCw} onClick={onActualiser}>
        {traduire("Actualiser")}
      </Bouton>
    </div>
  </Encart>
);

/**
 * The status role lets screen readers announce the wait, while the spinning icon is hidden from
 * them.
 */
const Calcul = () => (
  <p role="status" className="flex items-center justify-center gap-2 py-16 text-petit text-encre-3">
    <LoaderCircle aria-hidden="true" className="size-5 animate-spin" />
    {traduire("Les comptes se préparent…")}
  </p>
);
