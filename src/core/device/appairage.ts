import { appelServeur, erreurHorsLigne, nouvelActe, sansTarder } from "./appelServeur";
import { ADRESSE_API, CLE_ESSAI_APPAIRAGE, type ConfigurationPoste } from "./poste";
import { ecrireCle, lireCle } from "./stockage";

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

/** A success that lacks what was asked for comes from something on the way to the server. */
async function recevoir<Reponse extends object>(
  demande: Promise<Reponse>,
  ...champs: (keyof Reponse)[]
): Promise<Reponse> {
  const recu = await sansTarder(demande);
  if (champs.some((champ) => !recu[champ])) throw erreurHorsLigne();
  return recu;
}

const lire = <Reponse>(adresse: string) => appelServeur<Reponse>(adresse, { methode: "GET" });

const nouvelEssai = nouvelActe();

/**
 * A code serves once: the same one typed again, for want of an answer or after a reload, gives the device that it has
 * made.
 */
function essaiAppairage(): string {
  if (!lireCle(CLE_ESSAI_APPAIRAGE)) ecrireCle(CLE_ESSAI_APPAIRAGE, nouvelEssai);
  return lireCle(CLE_ESSAI_APPAIRAGE) ?? nouvelEssai;
}

async function demanderPoste(adresse: string, corps: object): Promise<ConfigurationPoste> {
  const demande = appelServeur<ConfigurationPoste>(adresse, { corps, cle: essaiAppairage() });
  const recu = await recevoir(demande, "poste", "secret", "etablissement", "bases", "couchdb");
  return { ...recu, api: ADRESSE_API };
}

/** The device record to store, against the pairing code `XXXX-XXXX`. */
export const appairerPoste = (code: string) => demanderPoste(`${ADRESSE_API}/v1/appairage`, { code });

export const lireAcces = (jeton: string) =>
  recevoir(
    lire<{ etablissement: EtablissementAcces; membres: MembreAcces[] }>(acces(jeton)),
    "etablissement",
    "membres",
  );

export const lireAccesAdresse = (adresse: string) =>
  recevoir(lire<{ etablissement: EtablissementAcces }>(acces("adresse", adresse)), "etablissement");

/** Turns the six-digit code of the establishment into an access token. */
export const validerAccesAdresse = (adresse: string, code: string) =>
  recevoir(appelServeur<{ jeton: string }>(acces("adresse", adresse), { corps: { code } }), "jeton");

/** The device record to store; `appareil` is the kind of device, in words. */
export const connecterParAcces = (jeton: string, membre: string, pin: string, appareil: string) =>
  demanderPoste(acces(jeton), { membre, pin, appareil });
