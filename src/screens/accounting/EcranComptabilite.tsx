import { useSearchParams } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { EntetePage } from "@/ui/blocks/Entetes";
import { Onglets } from "@/ui/blocks/Onglets";
import { ongletsComptabilite } from "./onglets";

export function EcranComptabilite() {
  const [adresse, changerAdresse] = useSearchParams();
  const onglets = ongletsComptabilite();
  const onglet = onglets.find(({ id }) => id === adresse.get("onglet")) ?? onglets[0];
  if (!onglet) return null;
  return (
    <div className="mx-auto flex max-w-7xl flex-col gap-4 p-4 sm:p-5">
      <EntetePage titre={traduire("Comptabilité")} sousTitre={onglet.libelle} />
      {onglets.length > 1 && (
        <Onglets
          libelle={traduire("Rubriques de la comptabilité")}
          valeur={onglet.id}
          onChange={(id) => changerAdresse({ onglet: id }, { replace: true })}
          options={onglets.map(({ id, libelle, compte }) => ({ id, libelle, compte }))}
        />
      )}
      <EcranDiffere charger={onglet.charger} />
    </div>
  );
}
