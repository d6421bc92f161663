/** The application proper: loading this module starts it. */

import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { lireParametresDemarrage } from "@/app/signin/parametresDemarrage";
import { annoncerFenetre } from "@/core/device/fenetresOuvertes";
import { garderDoubleAppui } from "@/ui/blocks/doubleAppui";
import { garderRetour } from "@/ui/blocks/retour";
import { garderCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { appliquerTheme } from "@/ui/theme/theme";
import { Application } from "./Application";
import { initialiserNatif } from "./initialiserNatif";

// First: a demonstration asked for by the address brings the theme of its sector.
lireParametresDemarrage();
appliquerTheme();
initialiserNatif();
annoncerFenetre();
garderDoubleAppui();
garderRetour();
garderCodesLus();
createRoot(document.getElementById("root") ?? document.body).render(createElement(Application));
