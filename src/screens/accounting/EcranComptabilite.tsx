import { traduire } from "@/core/i18n/traduire";
import { EcranOnglets, useOnglet } from "@/ui/blocks/EcranOnglets";
import { ongletsComptabilite } from "./onglets";

export function EcranComptabilite() {
  const onglets = ongletsComptabilite();
  const [ouvert] = useOnglet(onglets);
  return (
    <EcranOnglets
      titre={traduire("Comptabilité")}
      sousTitre={ouvert?.libelle}
      libelle={traduire("Rubriques de la comptabilité")}
      onglets={onglets}
      avec={{}}
    />
  );
}
