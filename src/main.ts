/*
 * Fixes the language for translations and the page before the main module is even requested.
 */
import "@/ui/theme/theme.css";
import { demarrerAvecRepli, langueDemarrage } from "@/app/start/demarrage";
import { definirLangue } from "@/core/i18n/traduire";

const langue = langueDemarrage();
definirLangue(langue);
document.documentElement.lang = langue;
void demarrerAvecRepli(() => import("@/app/start/principal"));
