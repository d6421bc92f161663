/**
 * Every building block in every state: `npm run dev`, then /tests/galerie/. `?theme=clair`, `?devise=AOA` and `?langue=en`
 * set it up; `?parties=Grilles,Tableaux` shows these alone.
 */

import "@/ui/theme/theme.css";
import { StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import type { DocumentParametres } from "@/core/data/documents/parametres";
import { donneesLocales } from "@/core/data/donneesLocales";
import { definirLangue, estLangue } from "@/core/i18n/traduire";
import { preparerImageDocument } from "@/dialogs/documents/preparerImageDocument";
import { garderDoubleAppui } from "@/ui/blocks/doubleAppui";
import { Onglets } from "@/ui/blocks/Onglets";
import { ZoneNotifications } from "@/ui/blocks/ZoneNotifications";
import { photoEnDataUrl } from "@/ui/forms/images";
import { garderCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { appliquerTheme, choisirTheme, useThemeCourant } from "@/ui/theme/theme";
import { Blocs } from "./Blocs";
import { Champs } from "./Champs";
import { Ecrans } from "./Ecrans";
import { Fenetres } from "./Fenetres";
import { Formulaires } from "./Formulaires";
import { Graphiques } from "./Graphiques";
import { Grilles } from "./Grilles";
import { Papiers } from "./Papiers";
import { Tableaux } from "./Tableaux";

/**
 * The keys are the names that `?parties=` accepts, capitals included, and their order here is the
 * order on the page, whatever order the address gives.
 */
const PARTIES = {
  Blocs,
  Champs,
  Formulaires,
  Fenetres,
  Tableaux,
  Ecrans,
  Grilles,
  Papiers,
  Graphiques,
};

const adresse = new URLSearchParams(location.search);
/**
 * Undefined without the parameter, which shows every part. An empty `?parties=` gives a list
 * holding one empty string, which matches no part and shows none.
 */
const demandees = adresse.get("parties")?.split(",");

/**
 * Replaces the whole list of settings documents with a single one, so the workstation has to be
 * written again with each change of currency. The cast allows a document with just these fields.
 */
function reglerDevise(devise: string) {
  donneesLocales.setState({
    parametres: [
      {
        _id: "parametres:etablissement",
        type: "parametres",
        parametres: { devise },
        postes: [{ id: "patisserie", nom: "Pâtisserie", icone: "patisserie", roles: ["cuisinier"] }],
      } as DocumentParametres,
    ],
  });
}

function Galerie() {
  const theme = useThemeCourant();
  // Starts from the same expression as the call to reglerDevise below, so the selected tab and the
  // stored currency agree on the first render.
  const [devise, setDevise] = useState(adresse.get("devise") ?? "XAF");
  return (
    <main className="mx-auto flex max-w-6xl flex-col gap-10 px-4 py-6 sm:px-5">
      <div className="flex flex-wrap gap-3">
        <Onglets
          libelle="Thème"
          valeur={theme}
          onChange={choisirTheme}
          options={[
            { id: "clair", libelle: "Clair" },
            { id: "sombre", libelle: "Sombre" },
          ]}
        />
        <Onglets
          libelle="Devise"
          valeur={devise}
          onChange={(code) => {
            // The state moves the tab; the store is what the parts read their currency from, so
            // both must change together.
            setDevise(code);
            reglerDevise(code);
          }}
          options={["XAF", "AOA", "TND"].map((id) => ({ id, libelle: id }))}
        />
      </div>
      {Object.entries(PARTIES).map(
        ([nom, Partie]) => (!demandees || demandees.includes(nom)) && <Partie key={nom} />,
      )}
      <ZoneNotifications />
    </main>
  );
}

garderDoubleAppui();
garderCodesLus();
// Currency, language and theme are set before the first render, so no part is drawn with other
// settings first. Being outside the component, these calls also escape the double rendering of
// StrictMode in development.
reglerDevise(adresse.get("devise") ?? "XAF");
const langue = adresse.get("langue");
if (estLangue(langue)) definirLangue(langue);
appliquerTheme();
const demande = adresse.get("theme");
// Comes after appliquerTheme so that the address has the last word; any other value leaves the
// theme as it was.
if (demande === "clair" || demande === "sombre") choisirTheme(demande);
// For the tests, which choose pictures of their own.
Object.assign(window, { photoEnDataUrl, preparerImageDocument });
createRoot(document.getElementById("racine")!).render(
  <StrictMode>
    <Galerie />
  </StrictMode>,
);
