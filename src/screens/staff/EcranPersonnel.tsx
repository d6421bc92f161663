/*
 * Counts the active staff, those clocked in and those away from the data of `usePersonnel`, and
 * gives the same three figures to the tabs and to the line of help, so both agree. One piece of
 * state says which window is open. The header button and the tabs set it through the same
 * `ouvrir`, and `FenetreOuverte` finds the window in `FENETRES`.
 */
import { UserPlus } from "lucide-react";
import { useState } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { absenceDuJour } from "@/domain/staff/employes";
import { arriveeOuverte } from "@/domain/staff/presences";
import { Bouton } from "@/ui/blocks/Bouton";
import { EcranOnglets, useOnglet } from "@/ui/blocks/EcranOnglets";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { FENETRES, type FenetrePersonnel, FICHES } from "./fenetres";
import { ongletsPersonnel } from "./onglets";
import { usePersonnel } from "./usePersonnel";

export function EcranPersonnel() {
  const { donnees, actifs, aujourdhui, maintenant } = usePersonnel();
  const [fenetre, ouvrir] = useState<FenetrePersonnel>();
  const employes = actifs.length;
  // The two counts are independent filters: somebody on leave who clocked in anyway is in both, so
  // `presents` plus `absents` can exceed `employes`.
  const presents = actifs.filter(({ id }) => arriveeOuverte(donnees.pointages, id, maintenant)).length;
  const absents = actifs.filter(({ id }) => absenceDuJour(donnees, id, aujourdhui)).length;
  const onglets = ongletsPersonnel({ employes, presents, absents });
  // The open tab only decides the weight of the header button: main on "effectif", secondary
  // elsewhere.
  const [ouvert] = useOnglet(onglets);
  return (
    <EcranOnglets
      titre={traduire("Personnel")}
      aide={joindre(
        traduirePluriel(employes, "{n} employé", "{n} employés"),
        traduirePluriel(presents, "{n} présent en ce moment", "{n} présents en ce moment"),
        absents > 0 && traduirePluriel(absents, "{n} absent ou en congé", "{n} absents ou en congé"),
      )}
      actions={
        <Bouton
          variante={ouvert?.id === "effectif" ? "principal" : "secondaire"}
          icone={UserPlus}
          onClick={() => ouvrir({ genre: "ficheEmploye" })}
        >
          {traduire("Nouvel employé")}
        </Bouton>
      }
      libelle={traduire("Rubriques du personnel")}
      onglets={onglets}
      avec={{ ouvrir }}
    >
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} fiches={FICHES} />
    </EcranOnglets>
  );
}
