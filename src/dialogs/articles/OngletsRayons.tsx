import { traduire } from "@/core/i18n/traduire";
import type { Rayon } from "@/domain/catalogue/rayons";
import { type Onglet, Onglets } from "@/ui/blocks/Onglets";

/** All of a category, whatever its own categories. */
export const TOUTE_CATEGORIE = "toutes";

interface Proprietes {
  rayons: readonly Rayon[];
  /** What else can be shown, before the categories and after them. */
  avant?: readonly Onglet[];
  apres?: readonly Onglet[];
  valeur: string;
  sousCategorie: string;
  onChange: (valeur: string, sousCategorie: string) => void;
}

/** The categories of a catalogue, and under them those of the one that is chosen. */
export function OngletsRayons({
  rayons,
  avant = [],
  apres = [],
  valeur,
  sousCategorie,
  onChange,
}: Proprietes) {
  const sousRayons = rayons.find(({ categorie }) => categorie._id === valeur)?.sousRayons ?? [];
  const categories = rayons.map(({ categorie: { _id, nom }, compte }) => ({ id: _id, libelle: nom, compte }));
  return (
    <div className="flex flex-col gap-2">
      <Onglets
        libelle={traduire("Catégories")}
        valeur={valeur}
        onChange={(id) => onChange(id, TOUTE_CATEGORIE)}
        options={[...avant, ...categories, ...apres]}
      />
      {sousRayons.length > 0 && (
        <Onglets
          libelle={traduire("Sous-catégories")}
          valeur={sousCategorie}
          onChange={(id) => onChange(valeur, id)}
          options={[
            { id: TOUTE_CATEGORIE, libelle: traduire("Toute la catégorie") },
            ...sousRayons.map(({ _id, nom }) => ({ id: _id, libelle: nom })),
          ]}
        />
      )}
    </div>
  );
}
