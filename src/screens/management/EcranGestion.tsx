/*
 * Draws the management screen: a row or column of links that act as tabs, and the panel of the tab
 * that is open. The role and the current settings decide the groups of tabs. Their flattened list
 * goes to the tab hook, whose choice marks the link in the list and names the loader that the
 * panel runs. Following a link changes the address, and the next choice comes from there. With no
 * tab chosen, the frame keeps its title and stays empty.
 */
import { useMemo } from "react";
import { Link, useSearchParams } from "react-router";
import { useRole } from "@/core/access/session";
import { secteurParId } from "@/core/access/tables/secteurs";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { Defileur } from "@/ui/blocks/Defileur";
import { EcranDiffere, usePrechargement } from "@/ui/blocks/EcranDiffere";
import { PanneauOnglet, useOnglet } from "@/ui/blocks/EcranOnglets";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes } from "@/ui/theme/classes";
import { type GroupeRubriques, rubriquesGestion } from "./rubriquesGestion";

/**
 * Flattens the groups into one list of loaders, in the order of the tabs: groups of two and three
 * tabs give five loaders. None is called here.
 */
const chargeursDe = (groupes: readonly GroupeRubriques[]) =>
  groupes.flatMap(({ rubriques }) => rubriques.map(({ charger }) => charger));

/** Where owners and managers set up their establishment. The address says which tab is open. */
export function EcranGestion() {
  const role = useRole();
  const reglages = useReglagesCourants();
  const [adresse] = useSearchParams();
  // The preloading memo below depends on this array. Without a memo here, it would be a new array
  // at each render, and the preloading would be handed a new list of loaders each time.
  const groupes = useMemo(() => rubriquesGestion(role, reglages), [role, reglages]);
  // The tab hook and `trouve` both work on this flat list, so they know the same tabs. The
  // grouping matters to the list of links alone.
  const rubriques = groupes.flatMap((groupe) => groupe.rubriques);
  usePrechargement(useMemo(() => chargeursDe(groupes), [groupes]));
  const [choisie, aller] = useOnglet(rubriques);

  // The key on the panel makes React build it anew when the tab changes, so no state inside it
  // passes from one tab to the next.
  return (
    <CadreEcran titre={traduire("Gestion")} aide={joindre(reglages.nom, secteurParId(reglages.secteur).nom)}>
      {choisie && (
        <div className="flex min-w-0 flex-col gap-4 lg:flex-row lg:gap-6">
          <ListeRubriques groupes={groupes} choisie={choisie.id} />
          <PanneauOnglet key={choisie.id} aria-labelledby={idOnglet(choisie.id)}>
            {/* A phone says it in the strip above. */}
            {choisie.id !== "apercu" && (
              <div className="max-sm:sr-only">
                <h2 className="text-xl font-semibold">{choisie.libelle}</h2>
                <p className="text-petit text-encre-3 serre:hidden">{choisie.description}</p>
              </div>
            )}
            <EcranDiffere
              charger={choisie.charger}
              avec={{
                demarrer: adresse.get("action") ?? undefined,
                aller,
                // Answers for the tabs of this role and these settings, so a tab can ask whether
                // another one is there before it leads to it.
                trouve: (rubrique) => rubriques.some(({ id }) => id === rubrique),
              }}
            />
          </PanneauOnglet>
        </div>
      )}
    </CadreEcran>
  );
}

/**
 * Both the link and the `aria-labelledby` of the panel go through here, since the panel takes its
 * name from the link only while the two ids agree: "apercu" gives "rubrique-apercu" on both sides.
 */
const idOnglet = (rubrique: string) => `rubrique-${rubrique}`;

interface ProprietesListe {
  groupes: readonly GroupeRubriques[];
  /**
   * The id of the open tab, where the screen above uses the same name for the whole entry.
   */
  choisie: string;
}

/** A column beside the tab where there is room, else a strip above it. */
function ListeRubriques({ groupes, choisie }: ProprietesListe) {
  // Read for the counters: a tab that has a `compte` function gets these lists and shows the
  // result, and one without it shows no number.
  const listes = useListes();
  const libelle = traduire("Rubriques de la gestion");
  // Only the open tab can be reached with the Tab key; the arrows lead to the others and click the
  // link they arrive at, which opens it. `replace` keeps a change of tab from adding a step to the
  // browser's history. A group without a title has the empty key, so two such groups would clash.
  return (
    <nav
      aria-label={libelle}
      className="lg:sticky lg:top-5 lg:max-h-[calc(100dvh-6rem)] lg:w-56 lg:shrink-0 lg:self-start lg:overflow-y-auto"
    >
      <Defileur actif={choisie}>
        <div
          role="tablist"
          aria-label={libelle}
          onKeyDown={(evenement) => suivreFleches(evenement, '[role="tab"]')?.click()}
          className="flex gap-1 lg:w-full lg:flex-col"
        >
          {groupes.map(({ titre, rubriques }) => (
            <div key={titre ?? ""} role="presentation" className="contents">
              {titre && (
                <span
                  aria-hidden="true"
                  className="px-3 pt-3 pb-1 text-xs font-medium text-encre-3 max-lg:hidden"
                >
                  {titre}
                </span>
              )}
              {rubriques.map(({ id, libelle, icone: Symbole, compte }) => (
                // A link, so that leaving what was typed on a tab asks first.
                <Link
                  key={id}
                  id={idOnglet(id)}
                  to={`?onglet=${id}`}
                  replace
                  role="tab"
                  aria-selected={id === choisie}
                  tabIndex={id === choisie ? 0 : -1}
                  className={classes(
                    "flex h-10 shrink-0 items-center gap-2.5 rounded-lg px-3 text-petit font-medium whitespace-nowrap transition-colors focus-visible:-outline-offset-2",
                    id === choisie
                      ? "bg-laiton/10 text-laiton"
                      : "text-encre-2 hover:bg-surface-2 hover:text-encre",
                  )}
                >
                  <Symbole className="size-4.5 shrink-0" />
                  <span className="lg:truncate">{libelle}</span>
                  {compte && (
                    <span className="chiffres text-xs text-encre-3 lg:ml-auto">{compte(listes)}</span>
                  )}
                </Link>
              ))}
            </div>
          ))}
        </div>
      </Defileur>
    </nav>
  );
}
