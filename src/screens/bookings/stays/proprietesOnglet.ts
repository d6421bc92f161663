/*
 * What a stays tab receives: the common tab properties, plus `ouvrir` to open a window.
 */
import type { SuiteOnglet } from "@/ui/blocks/EcranOnglets";
import type { SuiteSejours } from "./fenetres";

export type ProprietesOnglet = SuiteOnglet & Pick<SuiteSejours, "ouvrir">;
