import { type ReactNode, useEffect } from "react";
import { Navigate, Route, Routes } from "react-router";
import { ecranStation, ROUTE_STATION, routesNavigation } from "@/app/frame/routesNavigation";
import { EcranConnexion } from "@/app/signin/EcranConnexion";
import { AUCUN_ACCES } from "@/core/access/ecranAccueil";
import { useUtilisateur } from "@/core/access/session";
import { type ChargeurEcran, EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { ApresConnexion, EcranAucunAcces, RouteProtegee, RouteStation, VersAccueil } from "./RouteProtegee";

/** Every path that a right opens; stations have a guard of their own. */
export const ecransGardes = routesNavigation
  .filter(({ vers }) => !vers.startsWith(ROUTE_STATION))
  .flatMap(({ vers, ecran, ouvre, ...entree }) =>
    [{ vers, ecran }, ouvre ?? []].flat().map((un) => ({ ...entree, ...un })),
  );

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
      {ecransGardes.map(({ vers, ecran, ...conditions }) => (
        <Route
          key={vers}
          path={vers}
          element={
            <RouteProtegee {...conditions}>
              <EcranDiffere key={vers} charger={ecran} />
            </RouteProtegee>
          }
        />
      ))}
      <Route
        path={`${ROUTE_STATION}:station`}
        element={
          <RouteStation>
            <EcranDiffere charger={ecranStation} />
          </RouteStation>
        }
      />
      <Route path={AUCUN_ACCES} element={<EcranAucunAcces />} />
    </Route>
    <Route path="*" element={<VersAccueil />} />
  </Routes>
);
