import { UserPlus } from "lucide-react";
import { useState } from "react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { absenceDuJour } from "@/domain/staff/employes";
import { arriveeOuverte } from "@/domain/staff/presences";
import { ActionsPage } from "@/ui/blocks/ActionsPage";
import { EcranOnglets } from "@/ui/blocks/EcranOnglets";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { FENETRES, type FenetrePersonnel, FICHES } from "./fenetres";
import { ongletsPersonnel } from "./onglets";
import { usePersonnel } from "./usePersonnel";

export function EcranPersonnel() {
  const { donnees, actifs, aujourdhui, maintenant } = usePersonnel();
  const [fenetre, ouvrir] = useState<FenetrePersonnel>();
  const employes = actifs.length;
  const presents = actifs.filter(({ id }) => arriveeOuverte(donnees.pointages, id, maintenant)).length;
  const absents = actifs.filter(({ id }) => absenceDuJour(donnees, id, aujourdhui)).length;
  return (
    <EcranOnglets
      titre={traduire("Personnel")}
      aide={joindre(
        traduirePluriel(employes, "{n} employé", "{n} employés"),
        traduirePluriel(presents, "{n} présent en ce moment", "{n} présents en ce moment"),
        absents > 0 && traduirePluriel(absents, "{n} absent ou en congé", "{n} absents ou en congé"),
      )}
      actions={
        <ActionsPage
          actions={[
            {
              libelle: traduire("Nouvel employé"),
              icone: UserPlus,
              agir: () => ouvrir({ genre: "ficheEmploye" }),
            },
          ]}
        />
      }
      libelle={traduire("Rubriques du personnel")}
      onglets={ongletsPersonnel({ employes, presents, absents })}
      avec={{ ouvrir }}
    >
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} fiches={FICHES} />
    </EcranOnglets>
  );
}
