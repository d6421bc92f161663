import { ecrireCle, lireCle, lireJson } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";

const CLE_CODES_INCORRECTS = "mavek_codes_incorrects";
const FENETRE_MS = 2 * 60_000;
const LIMITE = 5;

/** For a device without storage: its wrong codes then count until the next start. */
let memoire: readonly number[] = [];

function lireEchecs(): readonly number[] {
  const stockes = lireCle(CLE_CODES_INCORRECTS);
  if (stockes === null) return memoire;
  const instants = lireJson(stockes);
  return Array.isArray(instants) ? instants.filter(Number.isFinite) : [];
}

/**
 * Instants of the wrong codes typed in the last 2 minutes for an owner or a manager, oldest first: one list for every
 * dialog and for the lock screen, which a reload doesn't empty. An instant still to come was noted before the device's
 * clock was put right.
 */
function echecsCodeGerant(maintenant = Date.now()): readonly number[] {
  return lireEchecs().filter((instant) => instant <= maintenant && maintenant - instant <= FENETRE_MS);
}

function noterEchecs(echecs: readonly number[]): void {
  memoire = echecs;
  ecrireCle(CLE_CODES_INCORRECTS, JSON.stringify(echecs));
}

/** Milliseconds to wait before a code may be tried; 0 when one may. */
export function limiteCodesIncorrects(): number {
  const maintenant = Date.now();
  const echecs = echecsCodeGerant(maintenant);
  const [plusAncien] = echecs;
  return plusAncien === undefined || echecs.length < LIMITE ? 0 : FENETRE_MS - (maintenant - plusAncien);
}

/** Why no code may be tried for now. */
function refusCodesIncorrects(): string | undefined {
  const attente = limiteCodesIncorrects();
  if (attente <= 0) return;
  return traduire("Trop de codes incorrects : réessayez dans {n} min.", { n: Math.ceil(attente / 60_000) });
}

/**
 * Checks a code of an owner or a manager; fails while too many were wrong. A try counts before it is checked, and is taken
 * back only when the code is right: neither a reload nor a closed dialog saves it. All windows take turns.
 */
export async function essayerCode<T>(verifier: () => Promise<T>): Promise<T> {
  const essayer = async () => {
    const refus = refusCodesIncorrects();
    if (refus) throw new Error(refus);
    const essai = Date.now();
    noterEchecs([...echecsCodeGerant(essai), essai]);
    const reprendre = () => {
      const echecs = [...lireEchecs()];
      const place = echecs.indexOf(essai);
      if (place >= 0) echecs.splice(place, 1);
      noterEchecs(echecs);
    };
    const juste = await verifier().catch((erreur) => {
      reprendre();
      throw erreur;
    });
    if (juste) reprendre();
    return juste;
  };
  // Missing outside secure contexts, where no code can be checked either.
  return globalThis.navigator?.locks ? navigator.locks.request("mavek-code-gerant", essayer) : essayer();
}
