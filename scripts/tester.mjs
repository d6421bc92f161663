/** `npm test`: works on a fresh clone. */
import { installerPaquets } from "./installer.mjs";

installerPaquets();
const { register } = await import("tsx/esm/api");
register();
await import("./toutVerifier.ts");
