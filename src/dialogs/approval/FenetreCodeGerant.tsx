import type { IdPersonne } from "@/core/data/documents/formes";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { Icone } from "@/ui/theme/classes";
import { type Enjeu, SaisieCodeGerant } from "./SaisieCodeGerant";

interface Proprietes extends Enjeu {
  icone: Icone;
  /** What the approver reads of it. */
  explication: string;
  onValide: (valideParId: IdPersonne) => unknown;
  onFermer: () => void;
}

/** Asks for the code of an owner or a manager, where there is nothing else to say or to fill in. */
export const FenetreCodeGerant = ({ icone, onFermer, ...enjeu }: Proprietes) => (
  <Fenetre titre={enjeu.titre} icone={icone} onFermer={onFermer}>
    <SaisieCodeGerant {...enjeu}>
      <BoutonQuitter onClick={onFermer} />
    </SaisieCodeGerant>
  </Fenetre>
);
