/**
 * Starts the stand-in server: `tsx server/demarrer.ts [port]`.
 * MAVEK_DONNEES: folder that keeps its data. MAVEK_STATIQUE: built application to serve. MAVEK_HOTE: 0.0.0.0 opens it
 * to the local network. MAVEK_SERVEUR_LOCAL: port on which a local server for the establishment starts too.
 */
import { EQUIPE } from "./exemple";
import { demarrerServeur } from "./serveur";

const { MAVEK_DONNEES, MAVEK_STATIQUE, MAVEK_HOTE, MAVEK_SERVEUR_LOCAL } = process.env;
const serveur = await demarrerServeur({
  port: Number(process.argv[2] ?? 4000),
  hote: MAVEK_HOTE,
  dossier: MAVEK_DONNEES,
  statique: MAVEK_STATIQUE,
});
const { plateforme, adresse } = serveur;
const [etablissement] = plateforme.etat.etablissements;
if (!etablissement) throw new Error("The data folder holds no establishment.");
const local =
  MAVEK_SERVEUR_LOCAL &&
  (await serveur.demarrerServeurLocal(etablissement.id, {
    port: Number(MAVEK_SERVEUR_LOCAL),
    hote: MAVEK_HOTE,
  }));

console.log(
  [
    `Server            ${adresse}`,
    local && `Local server      ${local.adresse}`,
    `Establishment     ${plateforme.fiche(etablissement.id).nom}`,
    `Pairing codes     ${["Caisse", "Tablette 1", "Tablette 2"].map((nom) => plateforme.creerCode(etablissement.id, nom)).join("   ")}`,
    `Staff access      ${adresse}/${etablissement.adresse}  code ${etablissement.code}`,
    `PINs              ${EQUIPE.map(({ nom, role, pin }) => `${nom} (${role}) ${pin}`).join(", ")}`,
  ]
    .filter(Boolean)
    .join("\n"),
);

for (const signal of ["SIGINT", "SIGTERM"] as const)
  process.once(signal, () => void serveur.arreter().then(() => process.exit(0)));
