/** The application proper: loading this module starts it. */
import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { appliquerTheme } from "@/ui/theme/theme";
import { Application } from "./Application";

appliquerTheme();
createRoot(document.getElementById("root") ?? document.body).render(createElement(Application));
