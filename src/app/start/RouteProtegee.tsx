import { Lock, ShieldOff } from "lucide-react";
import { cloneElement, type ReactElement, useState } from "react";
import { Navigate } from "react-router";
import { ecranInterrompu } from "@/app/frame/ecranInterrompu";
import { AUCUN_ACCES, type CheminEcran, ecranAccueil, ecranPermis } from "@/core/access/ecrans";
import { useRole, useUtilisateur } from "@/core/access/session";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import { auteurCourant, deconnecter } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { Bouton } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";

/** The person's first screen, or the lock screen when nobody is signed in. */
function useAccueil(): string {
  const utilisateur = useUtilisateur();
  // The rights of each role are among them.
  useReglagesCourants();
  const { siennes } = useStationsCourantes();
  return utilisateur ? ecranAccueil(utilisateur.role, siennes(utilisateur)) : "/connexion";
}

export const VersAccueil = () => <Navigate to={useAccueil()} replace />;

/** Of whoever has just signed in: the screen that a restart took from them, else their first one. */
export function ApresConnexion() {
  const [interrompu] = useState(() => ecranInterrompu(auteurCourant()));
  const accueil = useAccueil();
  return <Navigate to={interrompu ?? accueil} replace />;
}

interface ProprietesRoute {
  children: ReactElement;
}

/**
 * Shows a screen to those who may open it; the others go home, without an error. A copy of it is drawn each time the
 * settings or the role change: whatever a right opens on it closes with the right.
 */
export function RouteProtegee({ children, comme }: { comme: CheminEcran } & ProprietesRoute) {
  const role = useRole();
  const reglages = useReglagesCourants();
  return role && ecranPermis(comme, role, reglages) ? cloneElement(children) : <VersAccueil />;
}

/** The station screen itself refuses the stations that are not the person's. */
export function RouteStation({ children }: ProprietesRoute) {
  const connecte = useUtilisateur() !== null;
  const { modules } = useReglagesCourants();
  return connecte && modules.includes("restauration") ? cloneElement(children) : <VersAccueil />;
}

/** Until a right opens a screen. */
export const EcranAucunAcces = () => (useAccueil() === AUCUN_ACCES ? <AucunAcces /> : <VersAccueil />);

const AucunAcces = () => (
  <div className="grid min-h-full place-items-center">
    <EtatVide
      icone={ShieldOff}
      titre={<h1>{traduire("Aucun écran ouvert à votre rôle")}</h1>}
      description={traduire(
        "Le propriétaire de l'établissement règle les droits de chaque rôle. Demandez-lui l'accès dont vous avez besoin.",
      )}
      action={
        <Bouton icone={Lock} onClick={deconnecter}>
          {traduire("Verrouiller")}
        </Bouton>
      }
    />
  </div>
);
