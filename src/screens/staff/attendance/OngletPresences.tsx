/*
 * Switches the attendance tab between the roll call of the day and the record of the month. The
 * selector is built here and passed down as vues, so the chosen view places it in its own layout.
 */
import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Onglets } from "@/ui/blocks/Onglets";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { AppelDuJour } from "./AppelDuJour";
import { ReleveDuMois } from "./ReleveDuMois";

export function OngletPresences({ ouvrir }: ProprietesOnglet) {
  const [vue, setVue] = useState<"jour" | "mois">("jour");
  const vues = (
    <Onglets
      libelle={traduire("Présences affichées")}
      valeur={vue}
      onChange={setVue}
      options={[
        { id: "jour", libelle: traduire("Appel du jour") },
        { id: "mois", libelle: traduire("Relevé du mois") },
      ]}
    />
  );
  return vue === "jour" ? <AppelDuJour vues={vues} ouvrir={ouvrir} /> : <ReleveDuMois vues={vues} />;
}
