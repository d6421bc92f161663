import { debutJourUtc, JOUR_MS } from "@/core/settings/jours";

/**
 * First instant of the history kept on the device, `jours` days of it (0 keeps everything). A line from before may
 * still be here for the stock's sake, but its states are gone: what lists lines to prepare or to serve leaves it out,
 * or it would come back as a new order.
 */
export const debutHistorique = (jours: number, maintenant: number): string =>
  jours > 0 ? debutJourUtc(maintenant - jours * JOUR_MS) : "";
