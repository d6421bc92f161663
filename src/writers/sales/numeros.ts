import { lirePoste } from "@/core/device/poste";
import { ecrireCle, lireCle, lireJson } from "@/core/device/stockage";
import { numeroSuivant, prefixeTicket } from "@/core/settings/numeros";

const CLE_DERNIERS_NUMEROS = "mavek_derniers_numeros";

/** Last ticket number issued since the application started: the sequence goes on even when storage fails. */
let dernierNumeroEmis = "";

function derniersNumeros(): Record<string, string> {
  const lus = lireJson(lireCle(CLE_DERNIERS_NUMEROS));
  return lus && typeof lus === "object" ? (lus as Record<string, string>) : {};
}

/** Where storage fails, the store's own documents still carry the sequence. */
const retenirNumero = (cle: string, numero: string): void =>
  ecrireCle(CLE_DERNIERS_NUMEROS, JSON.stringify({ ...derniersNumeros(), [cle]: numero }));

const prefixeCourant = () => {
  const poste = lirePoste();
  return poste ? prefixeTicket(poste.poste.id) : "DEMO";
};

/** Takes the next ticket number of this device, remembered before the ticket is written. */
export function prochainNumeroTicket(numeros: readonly string[]): string {
  const prefixe = prefixeCourant();
  const candidats = [...numeros, dernierNumeroEmis, derniersNumeros()[prefixe] ?? ""].filter(Boolean);
  dernierNumeroEmis = numeroSuivant(candidats, prefixe);
  retenirNumero(prefixe, dernierNumeroEmis);
  return dernierNumeroEmis;
}

export function prochainNumeroAvoir(numeros: readonly string[]): string {
  const cle = `AV-${prefixeCourant()}`;
  const numero = numeroSuivant([...numeros, derniersNumeros()[cle] ?? ""].filter(Boolean), cle);
  retenirNumero(cle, numero);
  return numero;
}
