/*
 * Builds the landing page of the management screen: four tiles with key figures, the setup steps,
 * shortcuts and the latest entries of the journal. The figures are computed from the shared data
 * and the settings of this device. `trouve` decides what appears, so a tile, a shortcut or the
 * journal is left out when its tab can't be found. `aller` then opens the tab, with an action for
 * some shortcuts.
 */
import {
  BadgePercent,
  BookOpen,
  ChevronRight,
  PackagePlus,
  Printer,
  Store,
  UserPlus,
  Users,
} from "lucide-react";
import type { ReactNode } from "react";
import { useStore } from "zustand";
import { nomUtilisateur } from "@/core/access/roles";
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { etatCarte } from "@/dialogs/setup/etatCarte";
import { MiseEnPlace } from "@/dialogs/setup/MiseEnPlace";
import { stockCourant } from "@/domain/stock/niveaux";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes, type Icone } from "@/ui/theme/classes";
import { evenementJournal } from "./evenementsJournal";
import type { ProprietesRubrique } from "./rubriquesGestion";

/** The establishment at a glance; every part of it leads to the tab where it is set. */
export function ApercuGestion({ aller, trouve }: ProprietesRubrique) {
  const reglages = useReglagesCourants();
  const carte = useStore(donneesLocales, (donnees) =>
    etatCarte(donnees.produits, donnees.ruptures, stockCourant(donnees)),
  );
  const { promotions, utilisateurs } = useListes();
  // The selector returns a boolean, so the page isn't drawn again for a change in the printers
  // unless the list becomes empty or stops being so.
  const imprimante = useStore(reglagesMateriel, ({ imprimantes }) => imprimantes.length > 0);
  // Promotions that are switched off stay in the list but don't count here.
  const enCours = promotions.filter(({ actif }) => actif).length;
  // Kept as a list rather than a number, because the tile shows both how many active members there
  // are and how many roles they cover.
  const membres = utilisateurs.filter(({ actif }) => actif);
  // The tiles are all prepared first, then filtered by `trouve` when rendered. Roles are counted
  // without repeats: two active managers and three active waiters give 5 members and 2 roles. An
  // absence of unavailable articles turns the first tile to the success tone, and a missing
  // printer turns the last one to the alert tone.
  const tuiles: ProprietesTuile[] = [
    {
      rubrique: "menu",
      icone: BookOpen,
      libelle: vocabulaireSecteur(reglages.secteur).carte,
      valeur: carte.actifs,
      detail: carte.indisponibles
        ? traduirePluriel(carte.indisponibles, "{n} indisponible", "{n} indisponibles")
        : traduire("Tout est disponible"),
      ton: carte.indisponibles ? "alerte" : "succes",
    },
    {
      rubrique: "promotions",
      icone: BadgePercent,
      libelle: traduire("Promotions"),
      valeur: enCours,
      detail: enCours
        ? traduirePluriel(enCours, "{n} active", "{n} actives")
        : traduire("Aucune promotion active"),
    },
    {
      rubrique: "equipe",
      icone: Users,
      libelle: traduire("Équipe"),
      valeur: membres.length,
      detail: traduirePluriel(new Set(membres.map(({ role }) => role)).size, "{n} rôle", "{n} rôles"),
    },
    {
      rubrique: "materiel",
      icone: Printer,
      libelle: traduire("Matériel du poste"),
      valeur: imprimante ? traduire("Prêt") : traduire("À régler¦réglage"),
      detail: imprimante ? traduire("Imprimante configurée") : traduire("Impression par le navigateur"),
      ton: imprimante ? "succes" : "alerte",
    },
  ];
  return (
    <>
      <div className="grid auto-cols-fr grid-cols-2 gap-3 xl:grid-flow-col xl:grid-cols-none">
        {tuiles
          .filter(({ rubrique }) => trouve(rubrique))
          .map((tuile) => (
            <TuileGestion key={tuile.rubrique} {...tuile} onClick={() => aller(tuile.rubrique)} />
          ))}
      </div>
      <div className="grid grid-cols-1 items-start gap-4 xl:grid-cols-2">
        <MiseEnPlace aller={aller} trouve={trouve} />
        <div className="flex min-w-0 flex-col gap-4">
          <Raccourcis aller={aller} trouve={trouve} />
          {trouve("journal") && <ActiviteRecente onToutVoir={() => aller("journal")} />}
        </div>
      </div>
    </>
  );
}

interface ProprietesTuile {
  /**
   * Used three times: to check that the tab exists, as the React key, and as the destination of
   * the click. It must therefore be unique among the tiles.
   */
  rubrique: string;
  icone: Icone;
  libelle: string;
  /**
   * A count for most tiles, but a word for the equipment, hence a type wider than number.
   */
  valeur: ReactNode;
  detail: string;
  /**
   * Colours the detail line. Left out, as for promotions and the team, it gives the muted colour.
   */
  ton?: "alerte" | "succes";
}

/**
 * The whole tile is one button, so its contents are spans: a button may hold only phrasing content
 * in HTML.
 */
const TuileGestion = ({
  icone,
  libelle,
  valeur,
  detail,
  ton,
  onClick,
}: ProprietesTuile & { onClick: () => void }) => (
  <button
    type="button"
    onClick={onClick}
    className="carte flex min-w-0 flex-col items-start p-4 text-left transition-colors hover:border-trait-fort"
  >
    <span className="flex w-full items-start justify-between gap-2 text-petit text-encre-2">
      {libelle}
      <TuileIcone icone={icone} className="size-8" />
    </span>
    <span className="chiffres mt-1 text-2xl leading-8 font-semibold">{valeur}</span>
    <span
      className={classes(
        "text-xs leading-4.5",
        ton === "alerte" ? "font-medium text-alerte" : ton === "succes" ? "text-succes" : "text-encre-3",
      )}
    >
      {detail}
    </span>
  </button>
);

/**
 * The shortcuts in display order. With `action`, the tab is asked to start that task; without it,
 * the tab is simply opened. `rubrique` must be a name that `trouve` recognises, or the shortcut
 * doesn't appear. The labels are translated once, when the module loads.
 */
const RACCOURCIS: readonly { libelle: string; icone: Icone; rubrique: string; action?: string }[] = [
  { libelle: traduire("Nouvel article"), icone: PackagePlus, rubrique: "menu", action: "article" },
  {
    libelle: traduire("Nouvelle promotion"),
    icone: BadgePercent,
    rubrique: "promotions",
    action: "promotion",
  },
  { libelle: traduire("Ajouter un membre"), icone: UserPlus, rubrique: "equipe", action: "ajouter" },
  { libelle: traduire("Fiche de l’établissement"), icone: Store, rubrique: "etablissement" },
  { libelle: traduire("Imprimantes et lecteur"), icone: Printer, rubrique: "materiel" },
];

/**
 * Drops the shortcuts whose tab isn't found. The label is the key, so two shortcuts can't share
 * one. `icone` is renamed with a capital because JSX would read a lower-case name as an HTML tag.
 */
const Raccourcis = ({ aller, trouve }: Pick<ProprietesRubrique, "aller" | "trouve">) => (
  <CadreCarte>
    <EnteteCarte titre={traduire("Raccourcis")} sousTitre={traduire("Les tâches de tous les jours")} />
    <ul className="p-1.5">
      {RACCOURCIS.filter(({ rubrique }) => trouve(rubrique)).map(
        ({ libelle, icone: Symbole, rubrique, action }) => (
          <li key={libelle}>
            <button
              type="button"
              onClick={() => aller(rubrique, action)}
              className="flex h-11 w-full items-center gap-3 rounded-lg px-2.5 text-left text-sm hover:bg-surface-2"
            >
              <Symbole className="size-4.5 shrink-0 text-encre-3" />
              <span className="min-w-0 flex-1 truncate">{libelle}</span>
              <ChevronRight className="size-4 shrink-0 text-encre-3" />
            </button>
          </li>
        ),
      )}
    </ul>
  </CadreCarte>
);

/**
 * Upper limit of the list; the journal tab shows the rest.
 */
const RECENTES = 6;

/** The newest entries but the sign-ins, which would fill the list. */
export function activiteRecente(audits: Collections["audits"]): Collections["audits"][number][] {
  // A new array is filled, so the journal itself is neither reordered nor changed.
  const recentes: Collections["audits"][number][] = [];
  // Walks back from the end, which relies on the journal being stored oldest first, and stops as
  // soon as six entries are kept, so a long journal isn't read through. With ten entries of which
  // the last three are sign-ins, ranks 9, 8 and 7 are skipped and ranks 6 down to 1 are returned,
  // newest first.
  for (let rang = audits.length - 1; rang >= 0 && recentes.length < RECENTES; rang--) {
    const audit = audits[rang];
    // A skipped sign-in doesn't use up a place, as the loop counts what was kept and not what was
    // read. The test on `audit` satisfies the type of an indexed read, which may be undefined.
    if (audit && audit.action !== "connexion") recentes.push(audit);
  }
  // May hold fewer than six entries, or none if the journal is empty or contains nothing but
  // sign-ins; the caller then shows a sentence instead of a list.
  return recentes;
}

/**
 * Rendered only when the journal tab is found, so its button always has somewhere to lead.
 */
function ActiviteRecente({ onToutVoir }: { onToutVoir: () => void }) {
  const listes = useListes();
  // The full lists are needed as well as the entries, since the name of each author is looked up
  // in them.
  const recentes = activiteRecente(listes.audits);
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Activité récente")}
        sousTitre={traduire("Journal des opérations sensibles")}
        actions={
          <Bouton taille="sm" variante="fantome" onClick={onToutVoir}>
            {traduire("Tout voir")}
          </Bouton>
        }
      />
      {recentes.length ? (
        <ul className="flex flex-col gap-3 p-4">
          {recentes.map(({ _id, action, parId, creeLe }) => {
            // The stored action is a code; its wording, icon and tone come from
            // `evenementJournal`. A neutral tone is passed on as undefined, leaving the tile its
            // default look.
            const { libelle, icone, ton } = evenementJournal(action);
            return (
              <li key={_id} className="flex min-w-0 items-center gap-3">
                <TuileIcone icone={icone} ton={ton === "neutre" ? undefined : ton} className="size-8" />
                <div className="min-w-0">
                  <p className="truncate text-petit font-medium">{libelle}</p>
                  <p className="truncate text-xs text-encre-3">
                    {joindre(nomUtilisateur(listes, parId), dateHeureCourte(creeLe))}
                  </p>
                </div>
              </li>
            );
          })}
        </ul>
      ) : (
        <TexteVide>{traduire("Aucune opération inscrite pour l’instant.")}</TexteVide>
      )}
    </CadreCarte>
  );
}
