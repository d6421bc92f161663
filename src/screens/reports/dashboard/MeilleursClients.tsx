/*
 * Draws a card of horizontal bars, one row for each entry of clients, in the order received. The
 * entries carry only an id and amounts, so names are looked up in the accounts that comptesClients
 * builds from the shared lists. When couts is false, the subtitle goes and sales are the one
 * series passed, though each row still holds both amounts.
 */
import { Users } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { comptesClients } from "@/domain/customers/comptesClients";
import type { MeilleurClient } from "@/domain/reports/tableauDeBord";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BarresHorizontales } from "@/ui/charts/Repartitions";
import { COULEURS_SERIES_TABLEAU } from "./series";

/**
 * Sales come first here and in valeurs, so both lists must keep the same order.
 */
const VENTES = { cle: "ventes", libelle: traduire("Ventes"), couleur: COULEURS_SERIES_TABLEAU.ventes };
const BENEFICE = {
  cle: "benefice",
  libelle: traduire("Bénéfice brut"),
  couleur: COULEURS_SERIES_TABLEAU.benefice,
};

export function MeilleursClients({ clients, couts }: { clients: readonly MeilleurClient[]; couts: boolean }) {
  // Accounts by customer id: a row whose id has no account falls back to the word "Client".
  const comptes = comptesClients(useListes());
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={Users}
        titre={traduire("Meilleurs clients")}
        sousTitre={couts && traduire("Ventes et bénéfice de la période")}
      />
      {clients.length === 0 ? (
        <EtatVide
          icone={Users}
          titre={traduire("Aucune vente à un client nommé")}
          description={traduire("Choisissez le client dans le panier : ses ventes apparaîtront ici.")}
        />
      ) : (
        <div className="p-4">
          <BarresHorizontales
            format={formaterMontant}
            series={couts ? [VENTES, BENEFICE] : [VENTES]}
            lignes={clients.map(({ clientId, ventes, benefice }) => ({
              cle: clientId,
              libelle: comptes.get(clientId)?.client.nom ?? traduire("Client"),
              valeurs: [ventes, benefice],
            }))}
          />
        </div>
      )}
    </CadreCarte>
  );
}
