/*
 * Maps the addresses of the application to what they show. Screens from the navigation table and
 * stations pass two checks in turn: SelonSession sends whoever is not signed in to /connexion,
 * then the guard around the screen decides whether it opens or the person goes to their first one.
 * Frame and screens are loaded on demand through EcranDiffere.
 */
import { type ReactNode, useEffect } from "react";
import { Navigate, Route, Routes } from "react-router";
import { ecranStation, routesNavigation } from "@/app/frame/routesNavigation";
import { EcranConnexion } from "@/app/signin/EcranConnexion";
import { AUCUN_ACCES, ROUTE_STATION } from "@/core/access/ecrans";
import { useUtilisateur } from "@/core/access/session";
import { type ChargeurEcran, EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { ApresConnexion, EcranAucunAcces, RouteProtegee, RouteStation, VersAccueil } from "./RouteProtegee";

/** Every path that a right opens, some `comme` the screen from which they are opened; stations have a guard of their own. */
export const ecransGardes = routesNavigation
  .filter(({ vers }) => !vers.startsWith(ROUTE_STATION))
  .flatMap(({ vers, ecran, ouvre }) =>
    [{ vers, ecran }, ouvre ?? []].flat().map((un) => ({ ...un, comme: vers })),
  );

/** The frame comes while the person types their code. */
const coquille: ChargeurEcran = () =>
  import("@/app/frame/CoquilleApplication").then((m) => m.CoquilleApplication);

function Connexion() {
  // `void` keeps the promise from being returned as the effect's cleanup. A failure is dropped
  // because the frame's own route calls the same loader again after sign-in.
  useEffect(() => void coquille().catch(() => {}), []);
  return <EcranConnexion />;
}

/** What a path shows to somebody who is signed in, and to nobody. */
function SelonSession({ connecte, personne }: { connecte: ReactNode; personne: ReactNode }) {
  return useUtilisateur() !== null ? connecte : personne;
}

/**
 * Signing in on /connexion switches that route to ApresConnexion, which leads on. An extra path
 * from `ouvre` is judged by the `comme` of its parent entry, and `key={vers}` mounts a fresh
 * EcranDiffere for each path.
 */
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
      {ecransGardes.map(({ vers, ecran, comme }) => (
        <Route
          key={vers}
          path={vers}
          element={
            <RouteProtegee comme={comme}>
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
