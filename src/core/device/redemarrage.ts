import { erreurHorsLigne } from "./appelServeur";
import { notifier } from "./notifications";
import { estNatif } from "./poste";

const PATIENCE = 8_000;

/**
 * To ask before a restart that somebody wants: a browser fetches the page again, and would be left without the till while
 * the network is away. The person is told when it can't be.
 */
export async function peutRedemarrer(): Promise<boolean> {
  if (estNatif()) return true;
  const page = { cache: "no-store", signal: AbortSignal.timeout(PATIENCE) } as const;
  const trouvee = await fetch(location.pathname, page).then(
    ({ ok }) => ok,
    () => false,
  );
  if (!trouvee) notifier(erreurHorsLigne().message, { ton: "erreur" });
  return trouvee;
}
