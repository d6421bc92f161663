/** `npm run dev [port]`: the application as it is being written, with the stand-in server behind the same address. */

import { join } from "node:path";
import { createServer } from "vite";
import { greffonHotes } from "../server/hote/greffonHotes";
import { greffonImprimante } from "../server/imprimante/greffonImprimante";
import { demarrerImprimante, Imprimante } from "../server/imprimante/imprimante";
import { presenter } from "../server/presenter";
import { demarrerServeur } from "../server/serveur";

const RACINE = join(import.meta.dirname, "..");
const serveur = await demarrerServeur({ dossier: join(RACINE, ".donnees") });
/**
 * Unset, the setting gives NaN, and empty it gives 0: both are falsy, so the printer is then made
 * without being started on a port. The plugins below need the object either way.
 */
const portImprimante = Number(process.env.MAVEK_IMPRIMANTE);
const imprimante = portImprimante ? await demarrerImprimante(portImprimante) : new Imprimante();
/**
 * One target for the four paths below. `xfwd` adds the forwarded headers, from which the server
 * can tell the address that the browser called.
 */
const relais = { target: serveur.adresse, xfwd: true };
const vite = await createServer({
  root: RACINE,
  plugins: [greffonImprimante(imprimante), await greffonHotes(serveur, imprimante, portImprimante)],
  server: {
    port: Number(process.argv[2] ?? 5173),
    proxy: { "/v1": relais, "/couchdb": relais, "/telechargements": relais, "/menu.html": relais },
  },
});
await vite.listen();
// `resolvedUrls` is null until the server listens, so this comes after `listen()`.
console.log(presenter(serveur, vite.resolvedUrls?.local[0]?.replace(/\/$/, "") ?? ""));
