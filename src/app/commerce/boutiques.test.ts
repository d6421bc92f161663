/*
 * Registers the two-day, three-device scenario for seeded "sold" and "treated" houses, plus one
 * fixed seed.
 */
import "@/core/data/navigateurEssai";
import { grainesEssai } from "@/core/data/listesEssai";
import { essayerDeuxJournees } from "./deuxJourneesEssai";

essayerDeuxJournees([
  ...grainesEssai(2).map((graine) => [graine, "sold"] as const),
  ...grainesEssai(1).map((graine) => [graine, "treated"] as const),
  [282_338, "sold"],
]);
