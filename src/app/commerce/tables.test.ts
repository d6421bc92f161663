/*
 * Runs the two-day trial over generated seeds for "served" and "invited", and three fixed seeds
 * for "shared".
 */
import "@/core/data/navigateurEssai";
import { grainesEssai } from "@/core/data/listesEssai";
import { essayerDeuxJournees } from "./deuxJourneesEssai";

essayerDeuxJournees([
  ...grainesEssai(2).map((graine) => [graine, "served"] as const),
  ...grainesEssai(1).map((graine) => [graine, "invited"] as const),
  [60, "shared"],
  [76, "shared"],
  [120, "shared"],
]);
