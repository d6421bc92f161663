import { type ComponentProps, type ReactNode, useCallback, useLayoutEffect, useMemo, useRef } from "react";
import { useSearchParams } from "react-router";
import { CadreEcran, type ProprietesCadreEcran } from "./CadreEcran";
import { defilantDe } from "./defilement";
import { type ChargeurEcran, EcranDiffere, usePrechargement } from "./EcranDiffere";
import { quitterSaisie } from "./GardePage";
import { LigneOnglets } from "./LigneOnglets";
import { Onglets } from "./Onglets";

/**
 * The tab that the address names, or the first, and the way to another, which asks first when something typed would be
 * lost. `action`: what the other one starts at once. Whoever reloads the page or follows a link finds the same tab.
 */
export function useOnglet<Onglet extends { id: string }>(onglets: readonly Onglet[]) {
  const [adresse, changerAdresse] = useSearchParams();
  const ouvert = onglets.find(({ id }) => id === adresse.get("onglet")) ?? onglets[0];
  const aller = useCallback(
    (onglet: string, action?: string) =>
      quitterSaisie(() => changerAdresse({ onglet, ...(action && { action }) }, { replace: true })),
    [changerAdresse],
  );
  return [ouvert, aller] as const;
}

/** What a tab shows, from its top. Give each tab its own `key`. */
export function PanneauOnglet(proprietes: ComponentProps<"div">) {
  const panneau = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (panneau.current) defilantDe(panneau.current)?.scrollTo(0, 0);
  }, []);
  return (
    <div
      ref={panneau}
      role="tabpanel"
      className="flex min-w-0 flex-1 flex-col gap-4 serre:gap-2"
      {...proprietes}
    />
  );
}

/** What a tab is given besides what its screen tells it. */
export interface SuiteOnglet {
  /** To another tab. */
  aller: (onglet: string) => void;
}

interface OngletVisible<Proprietes extends object> {
  id: string;
  libelle: string;
  compte?: number;
  charger: ChargeurEcran<Proprietes>;
}

interface Proprietes<DeOnglet extends object> extends ProprietesCadreEcran {
  /** Accessible name of the bar of tabs. */
  libelle: string;
  onglets: readonly OngletVisible<DeOnglet>[];
  /** What every tab is given; while it is missing none shows. */
  avec: Omit<DeOnglet, keyof SuiteOnglet> | undefined;
  /** Stands under what the open tab shows, whichever it is. */
  pied?: ReactNode;
}

/** A screen made of tabs. `children` stands above what the open one shows, whichever it is. */
export function EcranOnglets<DeOnglet extends object>({
  libelle,
  onglets,
  avec,
  pied,
  children,
  ...cadre
}: Proprietes<DeOnglet>) {
  const [ouvert, aller] = useOnglet(onglets);
  const ids = onglets.map(({ id }) => id).join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same tabs are loaded by the same functions
  usePrechargement(useMemo(() => onglets.map(({ charger }) => charger), [ids]));

  return (
    <CadreEcran {...cadre}>
      <LigneOnglets
        onglets={
          onglets.length > 1 && (
            <Onglets
              libelle={libelle}
              valeur={ouvert?.id}
              onChange={aller}
              options={onglets.map(({ id, libelle: texte, compte }) => ({ id, libelle: texte, compte }))}
            />
          )
        }
      >
        {children}
        {ouvert && avec && (
          <PanneauOnglet key={ouvert.id} aria-label={ouvert.libelle}>
            <EcranDiffere charger={ouvert.charger} avec={{ ...avec, aller } as unknown as DeOnglet} />
          </PanneauOnglet>
        )}
      </LigneOnglets>
      {pied}
    </CadreEcran>
  );
}
