import { traduire } from "@/core/i18n/traduire";

/** Length of a new code; older ones of 4 or 5 digits still open a session. */
export const LONGUEUR_PIN = 6;
const ITERATIONS_PIN = 120_000;
/** Code of every demo profile. Build setting `VITE_PIN_DEMO`. */
export const PIN_DEMO: string = import.meta.env?.VITE_PIN_DEMO || "7395";

export const enHex = (octets: Uint8Array): string =>
  Array.from(octets, (octet) => octet.toString(16).padStart(2, "0")).join("");

export const depuisHex = (hex: string): Uint8Array<ArrayBuffer> =>
  Uint8Array.from(hex.match(/../g) ?? [], (paire) => Number.parseInt(paire, 16));

export const nouveauSel = (): string => enHex(crypto.getRandomValues(new Uint8Array(16)));

export async function hacherPin(pin: string, sel: string): Promise<string> {
  const { subtle } = crypto;
  if (!subtle) {
    throw new Error(
      traduire(
        "Connexion non sécurisée : ouvrez l'application en HTTPS (ou sur localhost) pour utiliser les codes PIN.",
      ),
    );
  }
  const cle = await subtle.importKey("raw", new TextEncoder().encode(pin), "PBKDF2", false, ["deriveBits"]);
  const derive = { name: "PBKDF2", hash: "SHA-256", salt: depuisHex(sel), iterations: ITERATIONS_PIN };
  return enHex(new Uint8Array(await subtle.deriveBits(derive, cle, 256)));
}

export const verifierPin = async (pin: string, sel: string, pinHash: string): Promise<boolean> =>
  (await hacherPin(pin, sel)) === pinHash;

/** All digits equal, or a run that rises or falls by one. */
export function pinTrivial(pin: string): boolean {
  const chiffres = Array.from(pin, Number);
  return (
    chiffres.length > 0 && [0, 1, -1].some((pas) => chiffres.every((c, i) => c === chiffres[0]! + i * pas))
  );
}
