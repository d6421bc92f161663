import { FilePlus, PackagePlus } from "lucide-react";
import { useState } from "react";
import { useSearchParams } from "react-router";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { type ActionMenu, ActionsPage } from "@/ui/blocks/ActionsPage";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { EntetePage } from "@/ui/blocks/Entetes";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { Onglets } from "@/ui/blocks/Onglets";
import { FENETRES, type FenetreAchats, retourDe } from "./fenetres";
import { ongletsAchats } from "./onglets";

export function EcranAchats() {
  const role = useStore(sessionUtilisateur, (session) => session.utilisateur?.role);
  const donnees = useListes();
  const aujourdhui = jourLocal(useMaintenant(60_000));
  const [adresse, changerAdresse] = useSearchParams();
  const [fenetre, ouvrir] = useState<FenetreAchats>();

  const onglets = ongletsAchats({ donnees, role, aujourdhui });
  const ouvert = onglets.find(({ id }) => id === adresse.get("onglet")) ?? onglets[0];
  const actions: ActionMenu[] = [];
  if (aDroit(role, "stock.mouvement"))
    actions.push({
      libelle: traduire("Réception"),
      icone: PackagePlus,
      agir: () => ouvrir({ genre: "reception" }),
    });
  if (aDroit(role, "stock.commande"))
    actions.push({
      libelle: traduire("Bon de commande"),
      icone: FilePlus,
      agir: () => ouvrir({ genre: "saisieBon" }),
    });

  return (
    <div className="mx-auto flex max-w-7xl flex-col gap-4 p-4 sm:p-5">
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} retour={retourDe} />
      <EntetePage
        titre={traduire("Achats")}
        sousTitre={
          <span className="max-sm:hidden">
            {traduire("Fournisseurs, commandes, réceptions, retours et factures")}
          </span>
        }
        actions={<ActionsPage actions={actions} />}
      />
      {ouvert && (
        <>
          <Onglets
            libelle={traduire("Rubriques des achats")}
            valeur={ouvert.id}
            onChange={(onglet) =>
              changerAdresse(onglet === onglets[0]?.id ? {} : { onglet }, { replace: true })
            }
            options={onglets.map(({ id, libelle, compte }) => ({ id, libelle, compte }))}
          />
          <EcranDiffere charger={ouvert.charger} avec={{ aujourdhui, ouvrir }} />
        </>
      )}
    </div>
  );
}
