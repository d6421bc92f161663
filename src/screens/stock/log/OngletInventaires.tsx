/*
 * Lists the stock counts, newest first, and opens the one that is chosen. The counts pass through
 * comptesRevus with the current stock before they are sorted, so the table and the window it opens
 * both work on that result rather than on the stored list. The column of values depends on the
 * right to see costs.
 */
import { ClipboardCheck } from "lucide-react";
import { useMemo } from "react";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Inventaire } from "@/core/data/documents/stock";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { debutGarde } from "@/core/settings/dates";
import { comparerTextes } from "@/core/settings/textes";
import { comptesRevus } from "@/domain/stock/comptesRevus";
import { stockCourant } from "@/domain/stock/niveaux";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Tableau } from "@/ui/table/Tableau";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { colonnesInventaires } from "./colonnesJournal";

const cle = ({ _id }: Inventaire) => _id;

export function OngletInventaires({ ouvrir }: ProprietesOnglet) {
  const couts = voitCouts(useRole());
  const donnees = useListes();
  const inventaires = comptesRevus(donnees.inventaires, stockCourant(donnees), debutGarde());
  // Sorts a copy, because sort works in place and would reorder the list that comptesRevus
  // returned. The copy is made again only when that list is another one.
  const recents = useMemo(
    () => [...inventaires].sort((a, b) => comparerTextes(b.creeLe, a.creeLe)),
    [inventaires],
  );
  const colonnes = useMemo(() => colonnesInventaires(donnees, couts), [donnees, couts]);
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <Tableau
        libelle={traduire("Inventaires")}
        colonnes={colonnes}
        lignes={recents}
        cle={cle}
        onOuvrir={(inventaire) => ouvrir({ genre: "comptage", inventaire })}
        vide={
          <EtatVide
            icone={ClipboardCheck}
            titre={traduire("Aucun inventaire")}
            description={traduire(
              "Un inventaire compare le stock compté au stock théorique et fait apparaître les écarts.",
            )}
          />
        }
      />
    </CadreCarte>
  );
}
