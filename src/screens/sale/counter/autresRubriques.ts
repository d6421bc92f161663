import type { ComponentType } from "react";
import type { Ticket } from "@/core/data/documents/ventes";

/**
 * Windows of other areas that the sale opens, each loaded when it is first shown. What is missing here isn't written
 * yet: its buttons stay out of the screen.
 */
export const autresRubriques: {
  /** A4 invoice of a ticket. */
  facture?: ComponentType<{ ticket: Ticket; onFermer: () => void }>;
} = {};
