/*
 * Types what a staff tab receives, including the way to open windows.
 */
import type { SuiteOnglet } from "@/ui/blocks/EcranOnglets";
import type { SuiteFenetre } from "./fenetres";

export interface ProprietesOnglet extends SuiteOnglet, Pick<SuiteFenetre, "ouvrir"> {}
