import { Percent, Printer, Tags, Upload } from "lucide-react";
import { useState } from "react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { PanneauCategories } from "@/dialogs/categories/GestionCategories";
import { Bouton } from "@/ui/blocks/Bouton";
import { Defileur } from "@/ui/blocks/Defileur";
import { EcranDiffere } from "@/ui/blocks/EcranDiffere";
import { FenetrePrixEnMasse } from "./prices/FenetrePrixEnMasse";

const chargerImport = () => import("@/dialogs/import/FenetreImport").then((m) => m.FenetreImport);

const chargerEtiquettes = () =>
  import("@/dialogs/articles/etiquettes/EtiquettesPrix").then((m) => m.EtiquettesPrix);

type Outil = "categories" | "prix" | "import" | "etiquettes";

/** Windows that change more than one article: a line of buttons, which scrolls where it is narrow. */
export function OutilsMenu() {
  const { produits } = useListes("produits");
  const { modules } = useReglagesCourants();
  const [ouvert, setOuvert] = useState<Outil>();
  const fermer = () => setOuvert(undefined);
  return (
    <>
      <Defileur className="basis-full" classeBande="gap-2 *:shrink-0">
        <Bouton icone={Tags} onClick={() => setOuvert("categories")}>
          {traduire("Catégories")}
        </Bouton>
        <Bouton icone={Percent} disabled={!produits.length} onClick={() => setOuvert("prix")}>
          {traduire("Modifier les prix")}
        </Bouton>
        <Bouton icone={Upload} onClick={() => setOuvert("import")}>
          {traduire("Importer")}
        </Bouton>
        {modules.includes("epicerie") && (
          <Bouton icone={Printer} disabled={!produits.length} onClick={() => setOuvert("etiquettes")}>
            {traduire("Étiquettes de prix")}
          </Bouton>
        )}
      </Defileur>
      {ouvert === "categories" && <PanneauCategories onFermer={fermer} />}
      {ouvert === "prix" && <FenetrePrixEnMasse onFermer={fermer} />}
      {ouvert === "etiquettes" && <EcranDiffere charger={chargerEtiquettes} avec={{ onFermer: fermer }} />}
      {ouvert === "import" && (
        <EcranDiffere charger={chargerImport} avec={{ genre: "articles", onFermer: fermer }} />
      )}
    </>
  );
}
