import { lirePoste } from "@/core/device/poste";
import { ecrireCle, lireCle, lireJson } from "@/core/device/stockage";
import { changerValeurCommune } from "@/core/device/valeurCommune";
import { numeroSuivant, prefixeTicket } from "@/core/settings/numeros";

const CLE_DERNIERS_NUMEROS = "mavek_derniers_numeros";

/** Last numbers of this window: the sequence goes on even when storage fails. */
const emis = new Map<string, string>();

function derniersNumeros(): Record<string, string> {
  const lus = lireJson(lireCle(CLE_DERNIERS_NUMEROS));
  return lus && typeof lus === "object" ? (lus as Record<string, string>) : {};
}

const prefixeCourant = () => {
  const poste = lirePoste();
  return poste ? prefixeTicket(poste.poste.id) : "DEMO";
};

/** Takes the next number of a series of this device, remembered before its paper is written. */
function prochainNumero(prefixe: string, numeros: readonly string[]): Promise<string> {
  const suivant = (dernier?: string) =>
    numeroSuivant([...numeros, emis.get(prefixe), derniersNumeros()[prefixe], dernier], prefixe);
  const retenir = (numero: string) => {
    emis.set(prefixe, numero);
    ecrireCle(CLE_DERNIERS_NUMEROS, JSON.stringify({ ...derniersNumeros(), [prefixe]: numero }));
    return numero;
  };
  return changerValeurCommune(`numero:${prefixe}`, suivant).then(retenir, () => retenir(suivant()));
}

/** `numeros`: those of the store, with which the sequence outlives the device's storage. */
export const prochainNumeroTicket = (numeros: readonly string[]): Promise<string> =>
  prochainNumero(prefixeCourant(), numeros);

export const prochainNumeroAvoir = (numeros: readonly string[]): Promise<string> =>
  prochainNumero(`AV-${prefixeCourant()}`, numeros);
