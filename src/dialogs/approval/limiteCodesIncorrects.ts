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

export function compterCodeIncorrect(): void {
  const maintenant = Date.now();
  memoire = [...echecsCodeGerant(maintenant), maintenant];
  ecrireCle(CLE_CODES_INCORRECTS, JSON.stringify(memoire));
}

/** Milliseconds to wait before a code may be tried; 0 when one may. */
export function limiteCodesIncorrects(): number {
  const maintenant = Date.now();
  const echecs = echecsCodeGerant(maintenant);
  const [plusAncien] = echecs;
  return plusAncien === undefined || echecs.length < LIMITE ? 0 : FENETRE_MS - (maintenant - plusAncien);
}

/** Why no code may be tried for now. */
export function refusCodesIncorrects(): string | undefined {
  const attente = limiteCodesIncorrects();
  if (attente <= 0) return;
  return traduire("Trop de codes incorrects : réessayez dans {n} min.", { n: Math.ceil(attente / 60_000) });
}
