/*
 * Turns this PC into the local server and publishes the progress in a store that the screen can
 * follow. activerSurCePC is the way in: it resets the store, holds the session and runs activer
 * under activationExclusive. activer then installs, opens the firewall, starts and, if needed,
 * pairs, announcing each step before doing it. Success empties the store; failure leaves the step
 * reached and a message.
 */
import { createStore } from "zustand/vanilla";
import type { IdPersonne } from "@/core/data/documents/formes";
import { ouvrirSessionGestion } from "@/core/device/apiGestion";
import { lirePoste } from "@/core/device/poste";
import { creerCodeAppairageRelais } from "@/core/device/relais";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { garderSession } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import {
  aAssocier,
  activerServeurLocal,
  appairerServeurLocal,
  autoriserPareFeu,
  etatServeurLocal,
  installerServeurLocal,
  messageServeurLocal,
  pareFeuServeurLocal,
} from "@/devices/hosts/serveurLocal";
import {
  activationExclusive,
  annoncerServeurLocal,
  appairerOuArreter,
  installerOuGarder,
} from "@/devices/hosts/suivreServeurLocal";

/**
 * Listed in the order activer goes through them, though the last step is skipped when no pairing
 * is needed. The "as const" keeps the ids literal, and the type of DerouleActivation.etape is
 * taken from them.
 */
export const ETAPES_ACTIVATION = [
  { id: "telechargement", libelle: traduire("Téléchargement…") },
  { id: "pare-feu", libelle: traduire("Pare-feu de Windows…") },
  { id: "demarrage", libelle: traduire("Démarrage…") },
  { id: "association", libelle: traduire("Association…") },
] as const;

/** Progress of an activation started at this PC. */
export interface DerouleActivation {
  etape: (typeof ETAPES_ACTIVATION)[number]["id"];
  /** Bytes of the download. */
  recu?: number;
  total?: number;
  echec?: boolean;
}

interface Activation {
  deroule?: DerouleActivation;
  erreur?: string;
}

/** Hook: outlives the card, since a download goes on while people look at other screens. */
export const activationSurPlace = createStore<Activation>()(() => ({}));

/**
 * The second argument replaces the whole state; merging an empty object would leave deroule and
 * erreur in place.
 */
export const oublierActivation = (): void => activationSurPlace.setState({}, true);

const passerA = (deroule: DerouleActivation) => activationSurPlace.setState({ deroule });

async function activer(api: string, utilisateurId: IdPersonne, codePersonnel: string): Promise<void> {
  // Read before anything changes: avant.actif must tell whether the server was running before this
  // activation, which can't be known after the start.
  const avant = await etatServeurLocal();
  const suivre = (recu: number, total: number) => passerA({ etape: "telechargement", recu, total });
  await installerOuGarder(avant.installe, installerServeurLocal(api, suivre));

  passerA({ etape: "pare-feu" });
  // The firewall step is best effort: a failed check or a refused authorisation is swallowed and
  // the start goes ahead.
  const pareFeu = await pareFeuServeurLocal().catch(() => undefined);
  if (pareFeu?.etat === "bloque" || pareFeu?.etat === "a-confirmer") await autoriserPareFeu().catch(() => {});

  passerA({ etape: "demarrage" });
  const { local } = await activerServeurLocal(api);
  if (aAssocier(local)) {
    passerA({ etape: "association" });
    await appairerOuArreter(avant.actif, async () => {
      await ouvrirSessionGestion(utilisateurId, codePersonnel);
      const { code } = await creerCodeAppairageRelais();
      await appairerServeurLocal(code);
    });
  }
  annoncerServeurLocal();
}

/** Makes this PC the establishment's local server, from the download to the pairing. Never fails: the store tells. */
export async function activerSurCePC(codePersonnel: string): Promise<void> {
  const poste = lirePoste();
  const { utilisateur } = sessionUtilisateur.getState();
  if (!poste || !utilisateur) return;
  activationSurPlace.setState({ deroule: { etape: "telechargement" } }, true);
  // The pairing at the end asks for the person who started: a long download must not sign them out.
  const liberer = garderSession({ retenir: true });
  try {
    await activationExclusive(() => activer(poste.api, utilisateur._id, codePersonnel));
    oublierActivation();
  } catch (erreur) {
    // The last step published is the one that failed, so it is kept and only marked with echec.
    const { deroule } = activationSurPlace.getState();
    activationSurPlace.setState({
      deroule: deroule && { ...deroule, echec: true },
      erreur: messageServeurLocal(erreur),
    });
  } finally {
    liberer();
  }
}
