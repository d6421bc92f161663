/*
 * Builds if needed, sets two folders unless the environment names them, then loads the server; a
 * static import would run before those settings.
 */
import { join } from "node:path";
import { construireAuBesoin, DOSSIER_CONSTRUIT } from "./construire";

await construireAuBesoin();
process.env.MAVEK_STATIQUE ??= DOSSIER_CONSTRUIT;
process.env.MAVEK_DONNEES ??= join(import.meta.dirname, "../.donnees");
await import("../server/demarrer");
