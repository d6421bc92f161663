/*
 * Shows a card of clients whose birthday falls near the given day, each as a button that opens the
 * client. The list comes from anniversairesProches, and the label beside each name from
 * quandAnniversaire, both given the same day so that they agree. Nothing is rendered when no
 * birthday is near.
 */
import { Cake } from "lucide-react";
import { useMemo } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { quandAnniversaire } from "@/domain/customers/anniversaires";
import { anniversairesProches, type SituationClient } from "@/domain/customers/situationsClients";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Defileur } from "@/ui/blocks/Defileur";

interface Proprietes {
  clients: readonly SituationClient[];
  /**
   * The day is passed in rather than read from the clock, so the parent decides which time zone it
   * belongs to.
   */
  aujourdhui: Jour;
  onOuvrir: (clientId: string) => void;
}

/** In the strip of figures. */
export function AnniversairesSemaine({ clients, aujourdhui, onOuvrir }: Proprietes) {
  // The window is 7 days. The memo holds only while clients keeps the same reference, so a parent
  // that builds a new array at each render makes it recompute.
  const proches = useMemo(() => anniversairesProches(clients, aujourdhui, 7), [clients, aujourdhui]);
  // An empty result removes the whole card, heading included, so the strip keeps no blank slot.
  if (!proches.length) return null;
  return (
    <CadreCarte className="flex min-w-0 flex-col gap-1 p-3 sm:p-4 plie:max-w-72 plie:shrink-0 plie:flex-row plie:items-center plie:rounded-none plie:border-0 plie:border-l plie:px-3 plie:py-0 plie:shadow-none">
      <h2 className="flex shrink-0 items-center gap-2 text-petit text-encre-2">
        <Cake className="size-4 text-laiton" />
        <span className="plie:sr-only">{traduire("Anniversaires de la semaine")}</span>
      </h2>
      <Defileur className="min-w-0 flex-1">
        {proches.map(
          ({
            compte: {
              client: { _id, nom, anniversaire },
            },
          }) => (
            <button
              key={_id}
              type="button"
              onClick={() => onOuvrir(_id)}
              className="shrink-0 rounded-lg px-2 py-1 text-petit font-medium whitespace-nowrap hover:bg-surface-2 plie:py-0"
            >
              {nom}{" "}
              <span className="font-normal text-encre-3">{quandAnniversaire(anniversaire, aujourdhui)}</span>
            </button>
          ),
        )}
      </Defileur>
    </CadreCarte>
  );
}
