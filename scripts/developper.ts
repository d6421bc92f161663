/** `npm run dev [port]`: the application as it is being written, with the stand-in server behind the same address. */
import { join } from "node:path";
import { createServer } from "vite";
import { greffonImprimante } from "../server/imprimante/greffonImprimante";
import { presenter } from "../server/presenter";
import { demarrerServeur } from "../server/serveur";

const RACINE = join(import.meta.dirname, "..");
const serveur = await demarrerServeur({ dossier: join(RACINE, ".donnees") });
const relais = { target: serveur.adresse, xfwd: true };
const vite = await createServer({
  root: RACINE,
  plugins: [greffonImprimante(Number(process.env.MAVEK_IMPRIMANTE))],
  server: {
    port: Number(process.argv[2] ?? 5173),
    proxy: { "/v1": relais, "/couchdb": relais, "/telechargements": relais },
  },
});
await vite.listen();
console.log(presenter(serveur, vite.resolvedUrls?.local[0]?.replace(/\/$/, "") ?? ""));
