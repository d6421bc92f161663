import { Cake } from "lucide-react";
import { useMemo } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { quandAnniversaire } from "@/domain/customers/anniversaires";
import { anniversairesProches, type SituationClient } from "@/domain/customers/situationsClients";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Defileur } from "@/ui/blocks/Defileur";

interface Proprietes {
  clients: readonly SituationClient[];
  aujourdhui: Jour;
  onOuvrir: (clientId: string) => void;
}

export function AnniversairesSemaine({ clients, aujourdhui, onOuvrir }: Proprietes) {
  const proches = useMemo(() => anniversairesProches(clients, aujourdhui, 7), [clients, aujourdhui]);
  if (!proches.length) return null;
  return (
    <CadreCarte className="flex items-center gap-3 px-4 py-2">
      <h2 className="flex shrink-0 items-center gap-2 text-petit font-semibold">
        <Cake className="size-4 text-laiton" />
        <span className="max-sm:sr-only">{traduire("Anniversaires de la semaine")}</span>
      </h2>
      <Defileur className="min-w-0 flex-1">
        {proches.map(
          ({
            compte: {
              client: { _id, nom, anniversaire },
            },
          }) => (
            <Bouton
              key={_id}
              taille="sm"
              variante="fantome"
              onClick={() => onOuvrir(_id)}
              className="shrink-0"
            >
              {nom}
              <span className="font-normal text-encre-3">{quandAnniversaire(anniversaire, aujourdhui)}</span>
            </Bouton>
          ),
        )}
      </Defileur>
    </CadreCarte>
  );
}
