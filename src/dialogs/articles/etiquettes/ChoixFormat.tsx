/*
 * Provides the list of label formats and the line that tells how many labels, and how many sheets,
 * a printing takes. Neither part keeps any state: the format and the number come from the parent,
 * and a choice goes back to it through `onChange`.
 */
import { traduire } from "@/core/i18n/traduire";
import { compterEntiers } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { etiquettesParPlanche, FORMATS_ETIQUETTES, type FormatEtiquettes } from "@/devices/pages/etiquettes";
import { Champ } from "@/ui/forms/Champ";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";

interface Proprietes {
  valeur: FormatEtiquettes;
  onChange: (format: FormatEtiquettes) => void;
}

/**
 * The cast holds because the options are built from the ids of `FORMATS_ETIQUETTES`.
 */
export const ChoixFormat = ({ valeur, onChange }: Proprietes) => (
  <Champ libelle={traduire("Format")}>
    <ListeDeroulante value={valeur} onChange={({ target }) => onChange(target.value as FormatEtiquettes)}>
      {FORMATS_ETIQUETTES.map(({ id, nom }) => (
        <option key={id} value={id}>
          {nom}
        </option>
      ))}
    </ListeDeroulante>
  </Champ>
);

/** How many labels, and the sheets that they take. */
export function NombreEtiquettes({ nombre, format }: { nombre: number; format: FormatEtiquettes }) {
  // A sheet that is begun counts as a whole one: if a sheet held 24 labels, 25 would take 2.
  // Formats other than A4 give 0, which leaves the sheets out of the text.
  const planches = format === "a4" ? Math.ceil(nombre / etiquettesParPlanche) : 0;
  return (
    <span role="status" className="mr-auto text-petit text-encre-2">
      {joindre(
        compterEntiers(nombre, "{n} étiquette", "{n} étiquettes"),
        planches > 0 && compterEntiers(planches, "{n} planche", "{n} planches"),
      )}
    </span>
  );
}
