/*
 * Shows an up and a down arrow that move one record a single place among its siblings. A press
 * hands deplacerGestion the step, -1 or 1, with the current author, and a rejected move ends in
 * signalerEchec. No order is kept here: the arrows follow the siennes prop alone.
 */
import { ArrowDown, ArrowUp } from "lucide-react";
import { signalerEchec } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import type { GenreOrdonne } from "@/domain/catalogue/gestion/ordre";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { deplacerGestion } from "@/writers/catalogue/gestionCatalogue";

interface Proprietes {
  genre: GenreOrdonne;
  fiche: { _id: string; nom: string };
  /** Those it moves among, in their order. */
  siennes: readonly { _id: string }[];
}

/** Every press counts, also while the one before is on its way. */
export function BoutonsDeplacer({ genre, fiche: { _id, nom }, siennes }: Proprietes) {
  const deplacer = (pas: -1 | 1) =>
    deplacerGestion(genre, _id, pas, auteurCourant()).catch((echec) =>
      signalerEchec(echec, traduire("Modification impossible")),
    );
  // The first sibling cannot go up and the last cannot go down, so a lone record has both arrows
  // disabled.
  return (
    <>
      <BoutonIcone
        icone={ArrowUp}
        libelle={traduire("Monter {nom}", { nom })}
        disabled={_id === siennes[0]?._id}
        onClick={() => deplacer(-1)}
      />
      <BoutonIcone
        icone={ArrowDown}
        libelle={traduire("Descendre {nom}", { nom })}
        disabled={_id === siennes.at(-1)?._id}
        onClick={() => deplacer(1)}
      />
    </>
  );
}
