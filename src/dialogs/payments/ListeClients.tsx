/*
 * Draws client accounts as a scrolling list and reports the id of the one pressed. The accounts
 * are shown as given, in their order and without any cut: `CLIENTS_MAX` is not applied here, so a
 * caller has to shorten the list itself.
 */
import { Phone } from "lucide-react";
import type { ReactNode } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterTelephone } from "@/core/settings/telephones";
import type { CompteClient } from "@/domain/customers/comptesClients";
import { suivreFleches } from "@/ui/blocks/fleches";

/** Longer lists are for the search field. */
export const CLIENTS_MAX = 50;

interface Proprietes {
  comptes: readonly CompteClient[];
  onChoisir: (clientId: string) => void;
  /** What stands at the right of a client. */
  droite: (compte: CompteClient) => ReactNode;
}

/**
 * One Tab stop serves the whole list: the first option has `tabIndex` 0, the others -1, and
 * `suivreFleches` handles the arrow keys among the elements matching its selector. A press picks
 * at once and nothing stays selected, hence `aria-selected` at false.
 */
export const ListeClients = ({ comptes, onChoisir, droite }: Proprietes) => (
  <div
    role="listbox"
    aria-label={traduire("Clients")}
    tabIndex={-1}
    onKeyDown={(evenement) => suivreFleches(evenement, '[role="option"]')}
    className="max-h-56 overflow-y-auto overscroll-contain rounded-lg border border-trait bg-surface"
  >
    {comptes.map((compte, rang) => {
      const { _id, nom, telephone } = compte.client;
      return (
        <button
          key={_id}
          type="button"
          role="option"
          aria-selected={false}
          tabIndex={rang === 0 ? 0 : -1}
          onClick={() => onChoisir(_id)}
          className="flex min-h-12 w-full items-center gap-3 border-b border-trait px-3 py-1.5 text-left last:border-b-0 hover:bg-surface-2 focus-visible:-outline-offset-2"
        >
          <span className="min-w-0 flex-1">
            <span className="block truncate text-sm font-medium">{nom}</span>
            {telephone && (
              <span className="chiffres flex items-center gap-1 text-xs text-encre-3">
                <Phone className="size-3" />
                {formaterTelephone(telephone)}
              </span>
            )}
          </span>
          {droite(compte)}
        </button>
      );
    })}
  </div>
);
