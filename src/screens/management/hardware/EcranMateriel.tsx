import { traduire } from "@/core/i18n/traduire";
import { EntetePage } from "@/ui/blocks/Entetes";
import { OngletMateriel } from "./OngletMateriel";

/** The hardware settings alone, for as long as the management screen doesn't hold them. */
export const EcranMateriel = () => (
  <div className="mx-auto flex max-w-6xl flex-col gap-4 p-4 sm:p-5">
    <EntetePage
      titre={traduire("Matériel")}
      sousTitre={traduire("Imprimantes et lecteur de codes-barres de ce poste")}
    />
    <OngletMateriel />
  </div>
);
