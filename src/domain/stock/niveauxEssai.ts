import type { Collections } from "@/core/data/documents/collections";
import { type EtatsStock, stockSuivi } from "./niveaux";

/** What `stockCourant` must answer, counted anew from the first document. */
export const calculerStock = (donnees: Collections): EtatsStock => stockSuivi().lire(donnees);
