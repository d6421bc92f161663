/*
 * Puts the ordering suggestions above the list of purchase orders, since the first lead to the
 * second. Both parts open their windows through the same ouvrir: a suggestion starts a new order,
 * a row opens an existing one by its id. An empty list points back to the suggestions.
 */
import { ClipboardList } from "lucide-react";
import { useDroit } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { bonsRanges } from "@/domain/purchasing/suiviFournisseurs";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { SuggestionsCommande } from "./SuggestionsCommande";
import { TableauBons } from "./TableauBons";

export function OngletCommandes({ aujourdhui, ouvrir }: ProprietesOnglet) {
  // Also decides on the tip at the bottom, which tests the whole supplier list: a single record,
  // even an inactive one, is enough to make it go.
  const donnees = useListes();
  // Limits the tip to people who can order; the list and the suggestions are shown without this
  // right.
  const commande = useDroit("stock.commande");
  return (
    <>
      <SuggestionsCommande ouvrir={ouvrir} />
      <CadreCarte className="min-w-0 overflow-clip">
        <EnteteCarte
          icone={ClipboardList}
          titre={traduire("Bons de commande")}
          aide={traduire("Envoyés par WhatsApp, réceptionnés ligne à ligne")}
        />
        <TableauBons
          bons={bonsRanges(donnees, aujourdhui)}
          onOuvrir={(bonId) => ouvrir({ genre: "bon", bonId })}
          vide={
            <EtatVide
              icone={ClipboardList}
              titre={traduire("Aucun bon de commande")}
              description={traduire(
                "Créez un bon depuis les suggestions : il s'envoie au fournisseur en un geste.",
              )}
            />
          }
        />
      </CadreCarte>
      {commande && !donnees.fournisseurs.length && (
        <p className="text-petit text-encre-3">
          {traduire(
            "Astuce : enregistrez vos fournisseurs (onglet « Fournisseurs ») pour regrouper les suggestions et envoyer les bons directement à leur numéro.",
          )}
        </p>
      )}
    </>
  );
}
