/*
 * Lists the keyboard shortcuts of the sale screen in a help window, from a fixed table of keys and
 * effects.
 */
import { Keyboard } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { sansCoupure } from "@/core/settings/formats";
import { Fenetre } from "@/ui/blocks/Fenetre";

/**
 * Holds text alone: editing a row changes the help, not what the key does. Rows appear in this
 * order, and the first cell also serves as the React key, so it must stay different in each row.
 */
const RACCOURCIS: readonly (readonly [string, string])[] = [
  ["F2", traduire("Chercher ou scanner un article")],
  ["F3", traduire("Client de la vente")],
  ["F4", traduire("Remise")],
  ["F6", traduire("Mettre le panier en attente")],
  ["F7", traduire("Paniers en attente")],
  ["F8", traduire("Retour d’articles")],
  ["F9", traduire("Encaisser")],
  ["6*", traduire("Six à la fois : tapez « 6*code » ou « 6 x savon », puis Entrée")],
  [traduire("↵ Entrée"), traduire("Ajouter l’article trouvé ; valider le paiement")],
  [traduire("Échap"), traduire("Fermer la fenêtre ; effacer la recherche")],
  ["F1", traduire("Cette aide")],
];

/**
 * The wrapper of each row has display "contents", so it takes no part in the layout and its key
 * and effect fall straight into the two grid columns. That keeps all effects aligned after the
 * widest key.
 */
export const FenetreAide = ({ onFermer }: { onFermer: () => void }) => (
  <Fenetre
    titre={traduire("Raccourcis clavier")}
    description={traduire("Pour encaisser sans lâcher le clavier ni le lecteur.")}
    icone={Keyboard}
    onFermer={onFermer}
  >
    <dl className="grid grid-cols-[auto_1fr] items-baseline gap-x-4 gap-y-2.5 text-sm">
      {RACCOURCIS.map(([touche, effet]) => (
        <div key={touche} className="contents">
          <dt>
            <kbd className="inline-block min-w-10 rounded-md border border-trait-fort bg-surface-2 px-2 py-1 text-center font-sans text-xs font-semibold whitespace-nowrap">
              {touche}
            </kbd>
          </dt>
          <dd className="text-encre-2">{sansCoupure(effet)}</dd>
        </div>
      ))}
    </dl>
  </Fenetre>
);
