/*
 * Shows a tabbed screen with page actions, and date pickers stepping by day, week and month.
 * ONGLETS describes the tabs, EcranOnglets loads and displays them, and the avec object supplies
 * the atelier prop that both tab components read. The tabs run inside a MemoryRouter, so
 * navigation among them stays in memory and leaves the browser address alone.
 */
import { Plus, Printer } from "lucide-react";
import { useState } from "react";
import { MemoryRouter } from "react-router";
import type { Jour, Mois } from "@/core/data/documents/formes";
import { notifier } from "@/core/device/notifications";
import { ActionsPage } from "@/ui/blocks/ActionsPage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EcranOnglets, type SuiteOnglet } from "@/ui/blocks/EcranOnglets";
import { ongletsVisibles } from "@/ui/blocks/ongletsEcran";
import { BarreFormulaire } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { Groupe } from "./Groupe";

/**
 * Joins what the tab screen hands to a tab, including aller, with the extra prop passed through
 * avec. A field added here must also be added to avec in Ecrans.
 */
interface ProprietesOnglet extends SuiteOnglet {
  atelier: string;
}

function Consigne({ atelier }: ProprietesOnglet) {
  // One form object feeds the frame, the field and the bar, which keeps them on the same state.
  // Saving does nothing here.
  const de = useFormulaire({ depart: () => ({ consigne: "" }), enregistrer: () => {} });
  return (
    <CadreCarte className="p-4">
      <CadreFormulaire de={de}>
        <ChampDe de={de} nom="consigne" libelle={`Consigne pour ${atelier}`}>
          {({ valeur, onChange }) => <SaisieTexte valeur={valeur} onChange={onChange} />}
        </ChampDe>
      </CadreFormulaire>
      <BarreFormulaire de={de} carte />
    </CadreCarte>
  );
}

/**
 * The identifier given to aller has to match an id in ONGLETS.
 */
const Suivi = ({ atelier, aller }: ProprietesOnglet) => (
  <CadreCarte className="p-4 text-sm">
    Tout est prêt dans {atelier}.{" "}
    <button type="button" onClick={() => aller("consigne")} className="font-medium text-laiton underline">
      Écrire la consigne
    </button>
  </CadreCarte>
);

/**
 * Built once at module level, so the list keeps the same identity across renders. Each charger
 * returns a promise for a component already in memory, which follows the shape of a lazy import
 * without a separate download.
 */
const ONGLETS = ongletsVisibles(
  [
    { id: "suivi", libelle: "Suivi", charger: async () => Suivi },
    { id: "consigne", libelle: "Consigne", compte: () => 1, charger: async () => Consigne },
  ],
  {},
);

export function Ecrans() {
  const [jour, setJour] = useState<Jour>("2027-03-12");
  // The week picker stores a week as its Monday: 8 March 2027 for the week containing Friday the
  // 12th.
  const [lundi, setLundi] = useState<Jour>("2027-03-08");
  const [mois, setMois] = useState<Mois>("2027-03");
  return (
    <>
      <Groupe titre="Écran à onglets" className="rounded-xl border border-trait">
        <MemoryRouter>
          <EcranOnglets
            titre="Atelier"
            aide="Ce qui se prépare, et pour qui"
            actions={
              <ActionsPage
                actions={[
                  { libelle: "Imprimer", icone: Printer, agir: () => notifier("Imprimé") },
                  { libelle: "Nouveau travail", icone: Plus, agir: () => notifier("Travail créé") },
                ]}
              />
            }
            libelle="Rubriques de l’atelier"
            onglets={ONGLETS}
            avec={{ atelier: "l’atelier" }}
          />
        </MemoryRouter>
      </Groupe>
      <Groupe titre="Dates">
        <ChoixDate pas="jour" valeur={jour} actuelle="2027-03-12" max="2027-03-20" onChange={setJour} />
        <ChoixDate pas="semaine" valeur={lundi} actuelle="2027-03-08" onChange={setLundi} />
        <ChoixDate pas="mois" valeur={mois} actuelle="2027-03" onChange={setMois} />
      </Groupe>
    </>
  );
}
