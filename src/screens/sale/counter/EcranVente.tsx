import { useDeferredValue, useEffect, useLayoutEffect, useRef, useState } from "react";
import { useLocation, useSearchParams } from "react-router";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { indexer } from "@/core/data/listes";
import { useMaintenant } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { garderSession } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { preparerRecherche } from "@/dialogs/articles/preparerRecherche";
import { preparerEncaissement } from "@/dialogs/payments/preparerEncaissement";
import { clientVente } from "@/domain/bookings/clientVente";
import { useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { useEcranLarge } from "@/ui/theme/ecranLarge";
import { BandeauCaisse } from "../till/BandeauCaisse";
import { baisserPrixPanier, suivrePrixPanier } from "./actionsPanier";
import { scanner } from "./ajouterParCode";
import { noterClient } from "./enregistrerPanier";
import { commandeEnCours, etatVente, reinitialiserVente } from "./etatVente";
import { FenetresVente } from "./FenetresVente";
import { focaliserRecherche } from "./focaliserRecherche";
import { GrilleVente } from "./GrilleVente";
import { OngletsVente } from "./OngletsVente";
import { BarreVente, PanierMobile } from "./PanierMobile";
import { garderPanier } from "./PaniersEnAttente";
import { PanneauPanier } from "./PanneauPanier";
import { reprendrePanierGarde, reprendrePanierPerdu, suivrePanier } from "./panierGarde";
import { ChampVente, SortiesVente } from "./RechercheVente";
import { useRaccourcisVente } from "./raccourcisVente";

/** Opens the sale that the address names, or takes up the cart that was left when the screen closed. */
function useVenteDeLAdresse(): void {
  const [adresse] = useSearchParams();
  const { key: visite } = useLocation();
  const reprendre = useRef(adresse.get("reprendre") ?? undefined);
  useLayoutEffect(() => {
    reinitialiserVente(commandeEnCours(donneesLocales.getState(), { commandeId: reprendre.current }));
    if (!reprendre.current) reprendrePanierGarde();
    focaliserRecherche();
    const oublier = suivrePanier();
    let ouvert = true;
    if (!reprendre.current) void reprendrePanierPerdu(() => ouvert);
    return () => {
      ouvert = false;
      oublier();
      void noterClient().catch(() => {});
      reinitialiserVente();
    };
  }, []);

  const recherche = adresse.get("q");
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same article can be asked for again
  useEffect(() => {
    if (recherche) etatVente.setState({ recherche });
  }, [recherche, visite]);
}

/** An order settled elsewhere leaves the screen; that of a booking or a quote brings its client. */
function useCommandeSuivie(): void {
  const { commandeId, clientId, enCaisse } = useStore(
    etatVente,
    useShallow(({ commandeId, clientId, occupe, fenetre }) => ({
      commandeId,
      clientId,
      // The payment closes the order a moment before it hands the sale back.
      enCaisse: occupe || fenetre?.genre === "encaissement",
    })),
  );
  const terminee = useStore(
    donneesLocales,
    (donnees) => !!commandeId && !commandeEnCours(donnees, { commandeId }),
  );
  useEffect(() => {
    if (!terminee || enCaisse) return;
    const { panier, clientId } = etatVente.getState();
    etatVente.setState({ commandeId: undefined, clientId: panier.length ? clientId : undefined });
    const [cloture] = indexer(donneesLocales.getState().clotures, "commandeId").get(commandeId ?? "") ?? [];
    if (cloture?.appareil !== nomAppareil())
      notifier(traduire("Cette vente a déjà été réglée sur un autre appareil."), { ton: "info" });
  }, [commandeId, terminee, enCaisse]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked when the order changes, not when the client is taken away
  useEffect(() => {
    if (!commandeId || clientId) return;
    etatVente.setState({ clientId: clientVente(donneesLocales.getState(), commandeId) });
  }, [commandeId]);
}

function usePrixSuivis(): void {
  const minute = useMaintenant(60_000);
  const promotions = useStore(donneesLocales, (donnees) => donnees.promotions);
  // biome-ignore lint/correctness/useExhaustiveDependencies: prices change with the minute, or when another device says so
  useEffect(baisserPrixPanier, [minute, promotions]);
  useEffect(suivrePrixPanier, []);
}

export function EcranVente() {
  useVenteDeLAdresse();
  useCommandeSuivie();
  usePrixSuivis();
  useRaccourcisVente();
  useCodesLus(scanner);
  useEffect(
    // The device keeps the cart for a seller who comes back.
    () => garderSession({ avantDeconnexion: (revient) => (revient ? noterClient() : garderPanier()) }),
    [],
  );
  useEffect(preparerRecherche, []);
  useEffect(preparerEncaissement, []);

  const [defilant, setDefilant] = useState<HTMLElement | null>(null);
  const large = useEcranLarge();
  return (
    <div className="flex h-full">
      <div className="relative flex min-w-0 flex-1 flex-col">
        <div
          ref={setDefilant}
          className="@container min-h-0 flex-1 overflow-y-auto overscroll-contain px-3 pb-5 [overflow-anchor:none] sm:px-5"
        >
          {/* One block, whose height tells the grid that something above has come or gone. */}
          <div>
            <h1 className="sr-only">{traduire("Vente")}</h1>
            <div className="pt-3 empty:hidden sm:pt-4 serre:pt-2">
              <BandeauCaisse />
            </div>
            <div className="sticky top-0 z-10 -mx-1 flex flex-col gap-3 bg-fond px-1 py-3 sm:py-4 serre:gap-2 serre:py-2">
              {/* One row on phones: a button that another device brings must not move the articles under the thumb. */}
              <div className="flex gap-2 sm:gap-3 @2xl:flex-wrap">
                <ChampVente />
                <SortiesVente />
              </div>
              {large && <OngletsVente />}
            </div>
            {!large && (
              <>
                <PanierMobile defilant={defilant} />
                <div className="not-empty:pb-3">
                  <OngletsVente />
                </div>
              </>
            )}
            <Articles defilant={defilant} />
          </div>
        </div>
        {!large && <BarreVente />}
      </div>
      {large && (
        <aside className="w-85 shrink-0 xl:w-95 border-l border-trait bg-surface">
          <PanneauPanier />
        </aside>
      )}
      <FenetresVente />
    </div>
  );
}

/**
 * The list follows the typed text when the device has time for it: typing and scanning never wait. Below the cart, it is
 * as high as the screen, so that the page can move by whatever the cart grows, and a search moves to what it found.
 */
function Articles({ defilant }: { defilant: HTMLElement | null }) {
  const zone = useRef<HTMLDivElement>(null);
  const { recherche, onglet, sousCategorie } = useStore(
    etatVente,
    useShallow(({ recherche, onglet, sousCategorie }) => ({
      recherche: recherche.trim(),
      onglet,
      sousCategorie,
    })),
  );
  const cherchee = useDeferredValue(recherche);
  const large = useEcranLarge();
  useLayoutEffect(() => {
    if (cherchee && !large) zone.current?.scrollIntoView({ behavior: "instant" });
  }, [cherchee, large]);
  return (
    <div ref={zone} className="scroll-mt-15 max-lg:min-h-dvh">
      <GrilleVente recherche={cherchee} onglet={onglet} sousCategorie={sousCategorie} defilant={defilant} />
    </div>
  );
}
