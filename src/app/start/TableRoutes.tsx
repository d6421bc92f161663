import { type ReactNode, useEffect } from "react";
import { Navigate, Route, Routes } from "react-router";
import { ROUTE_STATION, routesNavigation } from "@/app/frame/routesNavigation";
import { EcranConnexion } from "@/app/signin/EcranConnexion";
import { AUCUN_ACCES } from "@/core/access/ecranAccueil";
import { useUtilisateur } from "@/core/access/session";
import { type ChargeurEcran, EcranBientot, EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { ApresConnexion, EcranAucunAcces, RouteProtegee, RouteStation, VersAccueil } from "./RouteProtegee";

/**
 * The screens that are written, by path, each loaded when it is first opened:
 * `"/x": () => import("@/screens/…/EcranX").then((m) => m.EcranX)`. A path without a line says "Bientôt disponible".
 */
export const ECRANS: Readonly<Record<string, ChargeurEcran | undefined>> = {
  "/vente": () => import("@/screens/sale/counter/EcranVente").then((m) => m.EcranVente),
  "/table/:tableId": () => import("@/screens/service/order/EcranTable").then((m) => m.EcranTable),
  "/station/:station": () => import("@/screens/service/stations/EcranStation").then((m) => m.EcranStation),
  "/disponibilites": () =>
    import("@/screens/service/stations/StockStation").then((m) => m.PageDisponibilites),
  "/caisse": () => import("@/screens/sale/till/EcranCaisse").then((m) => m.EcranCaisse),
  "/salle": () => import("@/screens/service/floor/EcranPlanSalle").then((m) => m.EcranPlanSalle),
  "/reservations": () =>
    import("@/screens/service/reservations/EcranReservations").then((m) => m.EcranReservations),
  "/devis": () => import("@/screens/documents/EcranDevis").then((m) => m.EcranDevis),
  "/clients": () => import("@/screens/customers/EcranClients").then((m) => m.EcranClients),
  "/stock": () => import("@/screens/stock/EcranStock").then((m) => m.EcranStock),
  "/demandes": () => import("@/screens/purchasing/requests/EcranDemandes").then((m) => m.EcranDemandes),
  "/tableau": () =>
    import("@/screens/reports/dashboard/EcranTableauDeBord").then((m) => m.EcranTableauDeBord),
  "/soiree": () => import("@/screens/reports/evening/EcranRapportCloture").then((m) => m.EcranRapportCloture),
  "/rapports": () => import("@/screens/reports/EcranRapports").then((m) => m.EcranRapports),
  "/comptabilite": () => import("@/screens/accounting/EcranComptabilite").then((m) => m.EcranComptabilite),
  "/hebergement": () => import("@/screens/bookings/stays/EcranChambres").then((m) => m.EcranChambres),
  "/evenements": () => import("@/screens/bookings/events/EcranEvenements").then((m) => m.EcranEvenements),
  "/atelier": () => import("@/screens/workshop/repairs/EcranAtelier").then((m) => m.EcranAtelier),
  "/temps": () => import("@/screens/workshop/games/EcranJeux").then((m) => m.EcranJeux),
  "/entree": () => import("@/screens/workshop/entrance/EcranEntree").then((m) => m.EcranEntree),
  "/agenda": () => import("@/screens/bookings/agenda/EcranAgenda").then((m) => m.EcranAgenda),
  "/achats": () => import("@/screens/purchasing/EcranAchats").then((m) => m.EcranAchats),
  "/personnel": () => import("@/screens/staff/EcranPersonnel").then((m) => m.EcranPersonnel),
  "/admin": () => import("@/screens/management/EcranGestion").then((m) => m.EcranGestion),
};

/** Every path that a right opens; stations have a guard of their own. */
export const ecransGardes = routesNavigation
  .filter(({ vers }) => !vers.startsWith(ROUTE_STATION))
  .flatMap(({ vers, ouvre, ...entree }) =>
    [vers, ouvre].flatMap((chemin) => (chemin ? { chemin, ...entree } : [])),
  );

const ecran = (chemin: string, bientot = <VersAccueil />) => {
  const charger = ECRANS[chemin];
  return charger ? <EcranDiffere key={chemin} charger={charger} /> : bientot;
};

/** The frame comes while the person types their code. */
const coquille: ChargeurEcran = () =>
  import("@/app/frame/CoquilleApplication").then((m) => m.CoquilleApplication);

function Connexion() {
  useEffect(() => void coquille().catch(() => {}), []);
  return <EcranConnexion />;
}

/** What a path shows to somebody who is signed in, and to nobody. */
function SelonSession({ connecte, personne }: { connecte: ReactNode; personne: ReactNode }) {
  return useUtilisateur() !== null ? connecte : personne;
}

export const TableRoutes = () => (
  <Routes>
    <Route path="/acces/*" element={null} />
    <Route
      path="/connexion"
      element={<SelonSession connecte={<ApresConnexion />} personne={<Connexion />} />}
    />
    <Route
      element={
        <SelonSession
          connecte={<EcranDiffere charger={coquille} />}
          personne={<Navigate to="/connexion" replace />}
        />
      }
    >
      {ecransGardes.map(({ chemin, libelle, icone, ...conditions }) => (
        <Route
          key={chemin}
          path={chemin}
          element={
            <RouteProtegee {...conditions}>
              {ecran(chemin, <EcranBientot rubrique={libelle} icone={icone} />)}
            </RouteProtegee>
          }
        />
      ))}
      <Route path="/station/:station" element={<RouteStation>{ecran("/station/:station")}</RouteStation>} />
      <Route path={AUCUN_ACCES} element={<EcranAucunAcces />} />
    </Route>
    <Route path="*" element={<VersAccueil />} />
  </Routes>
);
