import { connecterParAcces } from "@/core/device/appairage";
import { definirModeDemo, enregistrerPoste, lirePoste } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { quitterEtablissement } from "@/replication/quitterEtablissement";
import { transmettreConnexion } from "./connexionTransmise";

/** The kind of device, in words, by which the establishment recognises it among its others. */
export function typeAppareil(agent = navigator.userAgent): string {
  const mobile = /mobi/i.test(agent);
  if (/ipad|tablet/i.test(agent) || (/android/i.test(agent) && !mobile)) return traduire("Tablette");
  return mobile || /iphone|android/i.test(agent) ? traduire("Téléphone") : traduire("Ordinateur");
}

/** Binds the device to the establishment of the link; the next start signs the member in. */
export async function relierAppareil(jeton: string, membre: string, code: string): Promise<void> {
  const configuration = await connecterParAcces(jeton, membre, code, typeAppareil());
  if (lirePoste()) await quitterEtablissement();
  await enregistrerPoste(configuration);
  definirModeDemo(false);
  transmettreConnexion(configuration.membre);
}

/** Out of the link and onto the lock screen, by a restart whatever the address was. */
export function allerALaConnexion(): void {
  history.replaceState(null, "", "/#/connexion");
  location.reload();
}
