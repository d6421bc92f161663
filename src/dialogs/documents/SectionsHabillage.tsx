/*
 * Offers the layout and the colour of the papers, as two sections working on one shared form. The
 * colour ties them together: a new one also repaints the thumbnails of the layouts. It can come
 * from the ready-made list, the browser's colour picker or the logo, and all three pass through
 * one function that puts it in capitals, so that equal colours are equal strings.
 */
import { useEffect, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import type { MarqueDocument } from "@/domain/documents/documentA4";
import { Bouton } from "@/ui/blocks/Bouton";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { couleurDominante } from "./couleurDominante";
import type { ValeursPresentation } from "./formulairePresentation";
import { VignetteModeleDocument } from "./VignetteModeleDocument";

interface Proprietes {
  de: Formulaire<ValeursPresentation>;
}

/**
 * Each id must be a layout the document type knows, and also picks the thumbnail drawn for the
 * choice.
 */
const MODELES: readonly { id: MarqueDocument["modele"]; libelle: string; detail: string }[] = [
  { id: "classique", libelle: traduire("Classique"), detail: traduire("Sobre, tableau quadrillé") },
  { id: "moderne", libelle: traduire("Moderne"), detail: traduire("Liseré, cartes, total en couleur") },
  { id: "bandeau", libelle: traduire("Bandeau"), detail: traduire("En-tête plein de couleur") },
];

/**
 * The codes serve as the choices' ids and are in capitals to match what is stored. The browser's
 * picker gives "#1d2b45", which becomes "#1D2B45", the same string as the first entry.
 */
const COULEURS_DOCUMENT = [
  { nom: traduire("Marine"), couleur: "#1D2B45" },
  { nom: traduire("Bleu"), couleur: "#1F5FAD" },
  { nom: traduire("Émeraude"), couleur: "#157A53" },
  { nom: traduire("Or"), couleur: "#A97C2F" },
  { nom: traduire("Terre"), couleur: "#B4541F" },
  { nom: traduire("Bordeaux"), couleur: "#8C2337" },
  { nom: traduire("Violet"), couleur: "#5B3FA0" },
  { nom: traduire("Graphite"), couleur: "#2F3542" },
];

export function SectionMiseEnPage({ de }: Proprietes) {
  // Both values are needed here: the layout marks the current choice, and the colour paints every
  // thumbnail, chosen or not.
  const modele = useValeurs(de, (valeurs) => valeurs.modele);
  const couleur = useValeurs(de, (valeurs) => valeurs.couleur);
  return (
    <SectionFormulaire titre={traduire("Mise en page")}>
      <GroupeChoix
        libelle={traduire("Mise en page")}
        className="grid-cols-3 *:items-start!"
        valeur={modele}
        onChoisir={(choisi) => de.changer({ modele: choisi })}
        options={MODELES.map(({ id, libelle, detail }) => ({
          id,
          libelle: (
            <>
              <VignetteModeleDocument modele={id} couleur={couleur} />
              <span className="mt-2 block">{libelle}</span>
            </>
          ),
          detail,
        }))}
      />
    </SectionFormulaire>
  );
}

const Echantillon = ({ couleur }: { couleur: string }) => (
  <span className="inline-block size-4 shrink-0 rounded-full" style={{ background: couleur }} />
);

/** The main colour of the logo, which the papers may take. */
function useCouleurLogo(logo: string | undefined): string | undefined {
  // Keeps the logo next to the colour found in it, since the answer comes later and the logo may
  // have changed by then.
  const [trouvee, setTrouvee] = useState<{ logo: string; couleur?: string }>();
  useEffect(() => {
    if (logo) void couleurDominante(logo).then((couleur) => setTrouvee({ logo, couleur }));
  }, [logo]);
  // A colour counts only for the logo it was read from. After a change from logo A to logo B, a
  // result held for A gives undefined, so A's colour is not offered for B.
  return trouvee?.logo === logo ? trouvee?.couleur : undefined;
}

export function SectionCouleur({ de }: Proprietes) {
  const couleur = useValeurs(de, (valeurs) => valeurs.couleur);
  // Undefined while the logo is being read, without a logo, or when it has no clear colour. The
  // button below is then left out, as it is when the logo's colour is already the chosen one.
  const duLogo = useCouleurLogo(useValeurs(de, (valeurs) => valeurs.logo));
  const choisir = (choisie: string) => de.changer({ couleur: choisie.toUpperCase() });
  return (
    <SectionFormulaire titre={traduire("Couleur")}>
      <GroupeChoix
        libelle={traduire("Couleur des documents")}
        className="grid-cols-2 sm:grid-cols-4"
        valeur={couleur}
        onChoisir={choisir}
        options={COULEURS_DOCUMENT.map(({ nom, couleur: id }) => ({
          id,
          libelle: (
            <span className="flex items-center gap-2">
              <Echantillon couleur={id} />
              {nom}
            </span>
          ),
        }))}
      />
      <div className="flex flex-wrap items-center gap-3">
        <label className="flex items-center gap-3 text-petit">
          <input
            type="color"
            value={couleur}
            onChange={({ target }) => choisir(target.value)}
            className="h-10 w-14 rounded-lg border border-trait bg-surface p-1"
          />
          {traduire("Autre couleur")}
          <span className="chiffres text-encre-3">{couleur}</span>
        </label>
        {duLogo && duLogo !== couleur && (
          <Bouton onClick={() => choisir(duLogo)}>
            <Echantillon couleur={duLogo} />
            {traduire("Couleur du logo")}
          </Bouton>
        )}
      </div>
    </SectionFormulaire>
  );
}
