/*
 * Frames the screens of a signed-in user with the navigation, the header, the notices and the
 * scrolling area that holds the current route. It reads the local data, the replication state and
 * a clock that ticks every 30 s, and derives from them the alerts for the bell and the counts for
 * the navigation. Side effects apply the sector's theme, retry waiting closing reports once the
 * server is reached, and reset scroll and focus when the path changes. Code for reports and
 * printing is loaded only when it is called for.
 */
import { lazy, Suspense, useEffect, useLayoutEffect, useRef } from "react";
import { Outlet, useLocation } from "react-router";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { aDroit, valideEnvoisCaisse } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { useMaintenant } from "@/core/device/horloge";
import { notifier, signalerEchec } from "@/core/device/notifications";
import { plateformeCourante } from "@/core/device/poste";
import { verrouiller } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { alerteServeurLocal } from "@/devices/hosts/avisServeurLocal";
import { offreMiseAJour } from "@/devices/hosts/versionPubliee";
import { bonsAttendus, bonsNonImprimes } from "@/devices/output/bonsNonImprimes";
import { QuestionCodeGestion } from "@/dialogs/approval/QuestionCodeGestion";
import { texteSeanceEnTrop } from "@/dialogs/customers/texteSeanceEnTrop";
import { texteContredit } from "@/dialogs/till/texteContredit";
import { contreditsAppareil } from "@/domain/bookings/acomptesContredits";
import { seancesEnTrop } from "@/domain/offers/forfaits";
import { pretsAServir } from "@/domain/service/avancement";
import { demandesTablesEnCours } from "@/domain/service/demandesTables";
import { envoisEnAttenteCaisse } from "@/domain/service/envoisCaisse";
import { debutsService } from "@/domain/service/lignesEnCours";
import { etatReplication } from "@/replication/etatReplication";
import { appliquerTheme } from "@/ui/theme/theme";
import { alertesCloche } from "./alertes";
import { BandeauHorloge } from "./BandeauHorloge";
import { BarreBasse, RailNavigation } from "./BarreNavigation";
import { compteursNavigation } from "./compteursNavigation";
import { EnteteApplication } from "./EnteteApplication";
import { jointServeur, liensNavigation } from "./routesNavigation";

/** Sends the closing reports that waited for the network. Their code is only wanted here where reports are e-mailed. */
async function relancerRapport() {
  try {
    // Loaded inside the try, so that a failed download, likely on a poor network, is treated like
    // a failed sending.
    const { relancerRapportEnAttente } = await import("@/devices/output/envoyerRapportCloture");
    // Only a truthy result is announced; when nothing was sent, the user hears nothing.
    if (await relancerRapportEnAttente(donneesLocales.getState()))
      notifier(traduire("Rapport de clôture envoyé par e-mail"));
  } catch {
    // It goes on waiting.
  }
}

/**
 * Given to the bell's alerts as the way to print missed tickets. Unlike the reports above, a
 * failure is shown, whether the code couldn't be loaded or the printing itself failed.
 */
async function imprimerBons() {
  try {
    const { imprimerBonsManques } = await import("@/devices/output/imprimerBonsStations");
    await imprimerBonsManques();
  } catch (echec) {
    signalerEchec(echec, traduire("L'impression n'a pas abouti"));
  }
}

/** Their code comes once somebody is signed in; a device that can't get it works on without their notices. */
const VeillesService = lazy(() =>
  import("@/screens/service/sends/Veilles").then(
    ({ VeillesService }) => ({ default: VeillesService }),
    () => ({ default: () => null }),
  ),
);

/** The frame around every screen that needs somebody signed in. */
export function CoquilleApplication() {
  // Kept apart from Coquille so that the hooks there can count on a user; without one, nothing is
  // drawn and Coquille is unmounted with its state.
  const utilisateur = useUtilisateur();
  return utilisateur && <Coquille utilisateur={utilisateur} />;
}

function Coquille({ utilisateur }: { utilisateur: Utilisateur }) {
  const { role } = utilisateur;
  const reglages = useReglagesCourants();
  const { siennes } = useStationsCourantes();
  const replication = useStore(etatReplication);
  // Redraws the frame every 30 s, so that what depends on time, such as the table requests and the
  // three-day limit below, moves on even when no data changes.
  const maintenant = useMaintenant(30_000);
  const debuts = debutsService(reglages, maintenant);
  // The counts come as an object, so they are compared entry by entry; a change in the data that
  // leaves every count as it was doesn't redraw the frame.
  const compteurs = useStore(
    donneesLocales,
    useShallow((donnees) => compteursNavigation(donnees, debuts)),
  );
  const prets = useStore(donneesLocales, (donnees) => pretsAServir(donnees, utilisateur._id, debuts));
  const clients = useStore(donneesLocales, (donnees) => demandesTablesEnCours(donnees, maintenant));
  const liens = liensNavigation({ role, stationsMembre: siennes(utilisateur) }, reglages);
  // 3 × 86,400,000 ms, thus 72 hours before now, as a UTC ISO string. Such strings sort in order
  // of time, which lets the filter below compare them with `creeLe` as plain text, provided that
  // is written in the same format.
  const ilYATroisJours = new Date(maintenant - 3 * 86_400_000).toISOString();
  const contredits = useStore(donneesLocales, (donnees) =>
    contreditsAppareil(donnees, nomAppareil(), ilYATroisJours),
  );
  // Filtered after the store has been read: the filter makes a new array each time, which inside
  // the selector would look like a change at every comparison.
  const seances = useStore(donneesLocales, seancesEnTrop).filter(({ creeLe }) => creeLe >= ilYATroisJours);
  // The bell gets the raw counts, not the adjusted ones made for the navigation further down. The
  // texts read the store directly, without subscribing, so they are as fresh as the latest
  // drawing. The hooks among the arguments run unconditionally and must stay so, since React
  // relies on their order.
  const alertes = alertesCloche({
    role,
    liens,
    compteurs,
    replication,
    salle: { prets, ...clients },
    contredits: contredits.map((contredit) => texteContredit(donneesLocales.getState(), contredit)),
    seancesEnTrop: seances.map((seance) => ({
      clientId: seance.f.clientId,
      texte: texteSeanceEnTrop(donneesLocales.getState(), seance),
    })),
    bons: {
      manques: bonsAttendus(useStore(bonsNonImprimes), maintenant),
      imprimer: imprimerBons,
    },
    offre: useStore(offreMiseAJour),
    avis: useStore(alerteServeurLocal),
    windows: plateformeCourante() === "windows",
  });
  // Counts the sendings that wait for the till, and gives 0 to roles that can't validate them, so
  // their badge isn't raised by work they can't do.
  const aValider = useStore(donneesLocales, (donnees) =>
    valideEnvoisCaisse(role) ? envoisEnAttenteCaisse(donnees).length : 0,
  );
  // Counts as the navigation shows them. For the room, table requests and sendings to validate are
  // added: 2 + 1 + 3 shows 6. A 0 for the requests hides their badge.
  const affiches = {
    ...compteurs,
    "/salle": (compteurs["/salle"] ?? 0) + clients.total + aValider,
    // Only those who order answer requests.
    "/demandes": aDroit(role, "stock.commande") ? (compteurs["/demandes"] ?? 0) : 0,
  };

  const { secteur } = reglages;
  useEffect(() => appliquerTheme(secteur), [secteur]);

  const joint = jointServeur(replication);
  const rapportsActifs = reglages.emailsRapport.length > 0;
  // Depends on two booleans rather than on the replication state itself, so that it runs when the
  // server becomes reachable or reports get a first recipient, not at each step of
  // synchronisation.
  useEffect(() => {
    if (joint && rapportsActifs) void relancerRapport();
  }, [joint, rapportsActifs]);

  const contenu = useRef<HTMLElement>(null);
  const { pathname } = useLocation();
  // Before the effects of the screen, which may know where one had left it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another screen starts at its top
  useLayoutEffect(() => {
    // The main area scrolls, not the window, because the frame is exactly as high as the screen
    // and hides what overflows.
    contenu.current?.scrollTo(0, 0);
  }, [pathname]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: for the keyboard too
  useEffect(() => {
    const ecran = contenu.current;
    // After a press on the navigation, focus would stay on that link; moving it here lets Tab
    // continue in the new screen. A field that the screen has already focused keeps it, and
    // `preventScroll` leaves the scroll position alone.
    if (!ecran?.contains(document.activeElement)) ecran?.focus({ preventScroll: true });
  }, [pathname]);

  // The user's id as key makes the service notices and the code question start afresh when
  // somebody else signs in, so no state passes from one person to the next. While the notices
  // load, Suspense shows nothing in their place.
  return (
    <div className="flex h-dvh overflow-hidden">
      <RailNavigation liens={liens} compteurs={affiches} onVerrouiller={verrouiller} />
      <div className="flex min-w-0 flex-1 flex-col">
        <EnteteApplication
          utilisateur={utilisateur}
          liens={liens}
          alertes={alertes}
          replication={replication}
        />
        <main
          ref={contenu}
          tabIndex={-1}
          // Positioned, so that texts for assistive technology scroll with it instead of making the whole page longer.
          className="relative flex min-h-0 flex-1 flex-col overflow-y-auto overscroll-contain outline-none"
        >
          <BandeauHorloge />
          {reglages.modules.includes("restauration") && (
            <Suspense>
              <VeillesService
                key={utilisateur._id}
                prets={prets}
                salleOuverte={liens.some(({ vers }) => vers === "/salle")}
              />
            </Suspense>
          )}
          <div className="min-h-0 flex-1">
            <Outlet />
          </div>
        </main>
        <BarreBasse liens={liens} compteurs={affiches} />
      </div>
      <QuestionCodeGestion key={utilisateur._id} />
    </div>
  );
}
