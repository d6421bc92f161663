import type { Utilisateur } from "@/core/data/documents/catalogue";
import { estResponsable } from "@/core/data/documents/roles";
import { maintenantServeur } from "@/core/device/horloge";
import { garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";

const FENETRE_MS = 2 * 60_000;

/** What a code opens, and how many wrong ones it bears in 2 minutes. */
interface Serrure {
  cle: string;
  limite: number;
}

/** One for all owners and managers, for every dialog and the lock screen: the same codes open them all. */
const GERANTS: Serrure = { cle: "mavek_codes_incorrects", limite: 5 };

/** More patient with the others, who mistype while a customer waits, and still years away from every code of 4 digits. */
export const serrureDe = ({ _id, role }: Utilisateur): Serrure =>
  estResponsable(role) ? GERANTS : { cle: `${GERANTS.cle}:${_id}`, limite: 10 };

/** For a device without storage: its wrong codes then count until the next start. */
const memoire = new Map<string, readonly number[]>();

/**
 * Instants of the tries that count, oldest first; a reload doesn't forget them. One still to come was noted before the
 * clock was set back: it counts from now on, like any other.
 */
function lireEchecs(cle: string, maintenant: number): readonly number[] {
  const stockes = lireCle(cle);
  const lus = stockes === null ? memoire.get(cle) : lireJson(stockes);
  if (!Array.isArray(lus)) return [];
  const instants = lus.map((instant) => Math.min(instant, maintenant));
  if (instants.some((instant, rang) => instant !== lus[rang])) noterEchecs(cle, instants);
  return instants.filter((instant) => maintenant - instant <= FENETRE_MS);
}

function noterEchecs(cle: string, echecs: readonly number[]): void {
  memoire.set(cle, echecs);
  void garderCle(cle, JSON.stringify(echecs));
}

/** Milliseconds to wait before a code may be tried; 0 when one may. */
export function limiteCodesIncorrects({ cle, limite } = GERANTS): number {
  const maintenant = maintenantServeur();
  const echecs = lireEchecs(cle, maintenant);
  const [plusAncien] = echecs;
  return plusAncien === undefined || echecs.length < limite ? 0 : FENETRE_MS - (maintenant - plusAncien);
}

/**
 * Checks a code; fails while too many were wrong. A try counts before it is checked, and is taken back only when the code
 * is right: neither a reload nor a closed dialog saves it. All windows take turns.
 */
export async function essayerCode<T>(verifier: () => Promise<T>, serrure = GERANTS): Promise<T> {
  const { cle } = serrure;
  const essayer = async () => {
    const attente = limiteCodesIncorrects(serrure);
    if (attente > 0) {
      const n = Math.ceil(attente / 60_000);
      throw new Error(traduire("Trop de codes incorrects : réessayez dans {n} min.", { n }));
    }
    const essai = maintenantServeur();
    noterEchecs(cle, [...lireEchecs(cle, essai), essai]);
    const reprendre = () => {
      const echecs = [...lireEchecs(cle, maintenantServeur())];
      const place = echecs.indexOf(essai);
      if (place >= 0) echecs.splice(place, 1);
      noterEchecs(cle, echecs);
    };
    const juste = await verifier().catch((erreur) => {
      reprendre();
      throw erreur;
    });
    if (juste) reprendre();
    return juste;
  };
  // Missing outside secure contexts, where no code can be checked either.
  return globalThis.navigator?.locks ? navigator.locks.request(cle, essayer) : essayer();
}
