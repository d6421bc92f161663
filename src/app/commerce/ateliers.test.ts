/*
 * Runs the two-day trial on generated seeds and on seven fixed ones, each marked "repaired" or
 * "booked".
 */
import "@/core/data/navigateurEssai";
import { grainesEssai } from "@/core/data/listesEssai";
import { essayerDeuxJournees } from "./deuxJourneesEssai";

essayerDeuxJournees([
  ...grainesEssai(2).map((graine) => [graine, "repaired"] as const),
  [180, "booked"],
  [235, "booked"],
  [314, "booked"],
  [38, "repaired"],
  [41, "repaired"],
  [830_136, "repaired"],
  [830_158, "repaired"],
]);
