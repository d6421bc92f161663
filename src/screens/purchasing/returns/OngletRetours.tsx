/*
 * Shows the returns to suppliers: a few figures for the current month above a table of all of
 * them. One list derived from the shared data feeds both, and the month only narrows the figures.
 * The role opens or closes two parts: starting a new return needs the right "stock.commande", and
 * the sum of credits needs the right to see costs. Windows are opened through ouvrir, which
 * belongs to the parent.
 */
import { ReceiptText, Undo2 } from "lucide-react";
import { useMemo } from "react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { moisDe } from "@/core/settings/jours";
import { retoursFournisseurs } from "@/domain/purchasing/retoursFournisseurs";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { TableauRetours } from "./TableauRetours";

/** What went back to suppliers, and the credit that they granted. */
export function OngletRetours({ aujourdhui, ouvrir }: ProprietesOnglet) {
  const role = useRole();
  // Kept whole for the table and for the total under the monthly count. With 12 returns of which 3
  // are from this month, the figure reads 3 and its detail 12.
  const retours = retoursFournisseurs(useListes());
  // Taken from the day given by the parent, so the figures share its idea of today instead of
  // reading a clock here.
  const mois = moisDe(aujourdhui);
  // The moment of creation is turned into a local day before its month is taken. Near midnight at
  // the end of a month, the local day and the UTC day can fall in different months, and cutting
  // the month straight from the timestamp would count such a return in the wrong one. The filter
  // runs again only when the list or the month changes.
  const duMois = useMemo(
    () => retours.filter(({ mouvement }) => moisDe(jourLocal(mouvement.creeLe)) === mois),
    [retours, mois],
  );
  return (
    <>
      {aDroit(role, "stock.commande") && (
        <FinDeLigne>
          <Bouton icone={Undo2} onClick={() => ouvrir({ genre: "retour" })}>
            {traduire("Retour au fournisseur")}
          </Bouton>
        </FinDeLigne>
      )}
      <BandeauChiffres libelle={traduire("Chiffres des retours")}>
        <Indicateur
          libelle={traduire("Retours du mois")}
          valeur={duMois.length}
          detail={traduirePluriel(retours.length, "{n} retour en tout", "{n} retours en tout")}
          icone={Undo2}
        />
        {voitCouts(role) && (
          <Indicateur
            libelle={traduire("Avoirs du mois")}
            valeur={formaterMontant(sommeDe(duMois, ({ avoir }) => avoir))}
            detail={traduire("Déduits de ce qui est dû")}
            icone={ReceiptText}
          />
        )}
      </BandeauChiffres>
      <CadreCarte className="min-w-0 overflow-clip">
        <TableauRetours
          retours={retours}
          ouvrir={ouvrir}
          vide={
            <EtatVide
              icone={Undo2}
              titre={traduire("Aucun retour")}
              description={traduire(
                "Marchandise abîmée, périmée ou non conforme : rendez-la au fournisseur contre un avoir, avec un bon de retour à faire signer.",
              )}
            />
          }
        />
      </CadreCarte>
    </>
  );
}
