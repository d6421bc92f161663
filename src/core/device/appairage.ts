import { appelServeur, erreurHorsLigne, nouvelActe, sansTarder } from "./appelServeur";
import { ADRESSE_API, type ConfigurationPoste } from "./poste";

export interface EtablissementAcces {
  id?: string;
  nom: string;
  ville?: string;
  organisation?: string;
}

export interface MembreAcces {
  id: string;
  nom: string;
  role: string;
  fonction?: string;
}

const acces = (...morceaux: string[]) =>
  `${ADRESSE_API}/v1/acces/${morceaux.map(encodeURIComponent).join("/")}`;

const consulter = <Reponse>(adresse: string) =>
  sansTarder(appelServeur<Reponse>(adresse, { methode: "GET" }));

/** A code serves once: the same one typed again, for want of an answer, gives the device that it has made. */
const essai = nouvelActe();

async function demanderPoste(adresse: string, corps: object): Promise<ConfigurationPoste> {
  const demande = appelServeur<Partial<ConfigurationPoste>>(adresse, { methode: "POST", corps, cle: essai });
  const recu = await sansTarder(demande);
  // A device that stored an empty success would not start again.
  if (!recu.poste || !recu.etablissement?.id) throw erreurHorsLigne();
  return { ...(recu as ConfigurationPoste), api: ADRESSE_API };
}

/** The device record to store, against the pairing code `XXXX-XXXX`. */
export const appairerPoste = (code: string) => demanderPoste(`${ADRESSE_API}/v1/appairage`, { code });

export const lireAcces = (jeton: string) =>
  consulter<{ etablissement: EtablissementAcces; membres: MembreAcces[] }>(acces(jeton));

export const lireAccesAdresse = (adresse: string) =>
  consulter<{ etablissement: EtablissementAcces }>(acces("adresse", adresse));

/** Turns the six-digit code of the establishment into an access token. */
export const validerAccesAdresse = (adresse: string, code: string) =>
  sansTarder(appelServeur<{ jeton: string }>(acces("adresse", adresse), { corps: { code } }));

/** The device record to store; `appareil` is the kind of device, in words. */
export const connecterParAcces = (jeton: string, membre: string, pin: string, appareil: string) =>
  demanderPoste(acces(jeton), { membre, pin, appareil });
