import { useLayoutEffect, useMemo, useRef } from "react";
import { Link, useSearchParams } from "react-router";
import { useStore } from "zustand";
import { secteurParId } from "@/core/access/tables/secteurs";
import { useListes } from "@/core/data/useListes";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { Defileur } from "@/ui/blocks/Defileur";
import { defilantDe } from "@/ui/blocks/defilement";
import { EcranDiffere, usePrechargement } from "@/ui/blocks/EcranDiffere";
import { EntetePage } from "@/ui/blocks/Entetes";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes } from "@/ui/theme/classes";
import { type GroupeRubriques, type Rubrique, rubriquesGestion } from "./rubriquesGestion";

const chargeursDe = (groupes: readonly GroupeRubriques[]) =>
  groupes.flatMap(({ rubriques }) => rubriques.map(({ charger }) => charger));

/** Where owners and managers set up their establishment. The address says which tab is open. */
export function EcranGestion() {
  const role = useStore(sessionUtilisateur, (session) => session.utilisateur?.role);
  const reglages = useReglagesCourants();
  const [adresse, changerAdresse] = useSearchParams();
  const groupes = useMemo(() => rubriquesGestion(role, reglages), [role, reglages]);
  const rubriques = groupes.flatMap((groupe) => groupe.rubriques);
  usePrechargement(useMemo(() => chargeursDe(groupes), [groupes]));
  const choisie = rubriques.find(({ id }) => id === adresse.get("onglet")) ?? rubriques[0];
  const aller = (onglet: string, action?: string) =>
    changerAdresse({ onglet, ...(action && { action }) }, { replace: true });

  const ecran = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another tab starts at its top
  useLayoutEffect(() => {
    if (ecran.current) defilantDe(ecran.current)?.scrollTo(0, 0);
  }, [choisie?.id]);

  return (
    <div ref={ecran} className="mx-auto flex max-w-7xl flex-col gap-4 p-4 sm:p-5">
      <EntetePage
        titre={traduire("Gestion")}
        sousTitre={joindre(reglages.nom, secteurParId(reglages.secteur).nom)}
      />
      {choisie && (
        <div className="flex min-w-0 flex-col gap-4 lg:flex-row lg:gap-6">
          <ListeRubriques groupes={groupes} choisie={choisie.id} />
          <Contenu key={choisie.id} rubrique={choisie}>
            <EcranDiffere
              charger={choisie.charger}
              avec={{
                demarrer: adresse.get("action") ?? undefined,
                aller,
                trouve: (rubrique) => rubriques.some(({ id }) => id === rubrique),
              }}
            />
          </Contenu>
        </div>
      )}
    </div>
  );
}

const idOnglet = (rubrique: string) => `rubrique-${rubrique}`;

function Contenu({ rubrique, children }: { rubrique: Rubrique; children: React.ReactNode }) {
  return (
    <div
      role="tabpanel"
      aria-labelledby={idOnglet(rubrique.id)}
      className="flex min-w-0 flex-1 flex-col gap-4"
    >
      {/* A phone says it in the strip above. */}
      {rubrique.id !== "apercu" && (
        <div className="max-sm:sr-only">
          <h2 className="text-xl font-semibold">{rubrique.libelle}</h2>
          <p className="text-petit text-encre-3 serre:hidden">{rubrique.description}</p>
        </div>
      )}
      {children}
    </div>
  );
}

interface ProprietesListe {
  groupes: readonly GroupeRubriques[];
  choisie: string;
}

/** A column beside the tab where there is room, else a strip above it. */
function ListeRubriques({ groupes, choisie }: ProprietesListe) {
  const listes = useListes("produits", "promotions", "forfaits", "tables", "ressources", "utilisateurs");
  const libelle = traduire("Rubriques de la gestion");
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
