/** `npm run dev`: the application as it is being written, with the stand-in server behind the same address. */
import { join } from "node:path";
import { createServer } from "vite";
import { demarrerServeur } from "../server/serveur";

const port = Number(process.env.PORT ?? 5173);
const { adresse } = await demarrerServeur({ port: 0, dossier: join(import.meta.dirname, "../.donnees") });
const relais = { target: adresse, xfwd: true };
const vite = await createServer({
  root: join(import.meta.dirname, ".."),
  server: { port, proxy: { "/v1": relais, "/couchdb": relais, "/telechargements": relais } },
});
await vite.listen();
vite.printUrls();
