/**
 * Starts the stand-in server: `tsx server/demarrer.ts [port]`.
 * MAVEK_DONNEES: folder that keeps its data. MAVEK_STATIQUE: built application to serve. MAVEK_HOTE: 0.0.0.0 opens it
 * to the local network. MAVEK_SERVEUR_LOCAL: port on which a local server for the establishment starts too.
 */

import { presenter } from "./presenter";
import { demarrerServeur } from "./serveur";

const { MAVEK_DONNEES, MAVEK_STATIQUE, MAVEK_HOTE, MAVEK_SERVEUR_LOCAL } = process.env;
const port = Number(process.argv[2] ?? 4000);
const serveur = await demarrerServeur({
  port,
  hote: MAVEK_HOTE,
  dossier: MAVEK_DONNEES,
  statique: MAVEK_STATIQUE,
}).catch((erreur) => {
  if (erreur.code !== "EADDRINUSE") throw erreur;
  console.error(
    `Port ${port} is taken, maybe by a server that still runs. Stop it, or add another port to the command.`,
  );
  process.exit(1);
});
console.log(presenter(serveur, serveur.adresse));

const [etablissement] = serveur.plateforme.etat.etablissements;
if (MAVEK_SERVEUR_LOCAL && etablissement) {
  const port = Number(MAVEK_SERVEUR_LOCAL);
  const local = await serveur.demarrerServeurLocal(etablissement.id, { port, hote: MAVEK_HOTE });
  console.log(`Local server      ${local.adresse}`);
}

for (const signal of ["SIGINT", "SIGTERM"] as const)
  process.once(signal, () => void serveur.arreter().then(() => process.exit(0)));
