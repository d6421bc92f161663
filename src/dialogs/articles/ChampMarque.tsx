/*
 * Lets the brand of an article be typed with the brands of the known products as suggestions.
 */
import { memoriser } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { marquesProduits } from "@/domain/catalogue/lignesMenu";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";

/**
 * A brand has no record of its own: its text is both id and label. The result is memoised on the
 * array of brands passed in.
 */
const propositions = memoriser((marques: readonly string[]) =>
  marques.map((libelle) => ({ id: libelle, libelle })),
);

interface Proprietes {
  de: Formulaire<{ marque: string }>;
  aide: string;
}

export function ChampMarque({ de, aide }: Proprietes) {
  const { produits } = useListes();
  return (
    <ChampDe de={de} nom="marque" libelle={traduire("Marque")} aide={aide}>
      {(champ) => (
        <SaisieProposee {...champ} propositions={propositions(marquesProduits(produits))} maxLength={40} />
      )}
    </ChampDe>
  );
}
