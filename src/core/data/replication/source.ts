import { adressesRelais, trouverRelais } from "@/core/device/relais";
import { passeComplet } from "../passeConnu";

/**
 * The local server to replicate with; nothing for the central one. A local server that is itself just starting holds a part
 * of the past: whoever lacks some asks the central one.
 */
export async function trouverSource() {
  const trouve = adressesRelais().length ? await trouverRelais() : null;
  return trouve?.sante.plateforme?.liaison === "demarrage" && !passeComplet() ? null : trouve;
}
