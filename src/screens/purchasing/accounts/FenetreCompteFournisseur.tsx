/*
 * Shows one supplier's account in a side panel: the balance in the description, the invoices and
 * settlements in the body, and the follow-up actions in the footer. The account is worked out
 * again from the live lists at each render, so a payment or return recorded from here shows up
 * without being passed back.
 */
import { HandCoins, ReceiptText, Undo2 } from "lucide-react";
import { useDroit } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { jourCourant } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { compteDe, comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { SuiteFenetre } from "../fenetres";
import { MouvementsCompte } from "./MouvementsCompte";

/** What one supplier is owed, and how it came to that. */
export function FenetreCompteFournisseur({
  fournisseur,
  onFermer,
  ouvrir,
}: SuiteFenetre & { fournisseur: string }) {
  // Without this right the panel is read-only: the whole footer goes, not just its buttons.
  const commande = useDroit("stock.commande");
  const comptes = comptesFournisseurs(useListes(), jourCourant());
  const compte = compteDe(comptes, fournisseur);
  // The name may match no account. Returning here is allowed because the hooks have already run
  // above, so their order stays the same between renders.
  if (!compte) return null;
  // The next windows receive the name held by the account, not the one this panel was opened with.
  // `du` may be zero or negative: then the text says there is nothing to pay and the settle button
  // is disabled. With 50000 due, 20000 of it late, both amounts are shown.
  const { fournisseur: nom, du, enRetard, factures } = compte;
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      titre={nom}
      description={
        du > 0
          ? joindre(
              traduire("Dû : {montant}", { montant: formaterMontant(du) }),
              enRetard > 0 && traduire("en retard : {montant}", { montant: formaterMontant(enRetard) }),
            )
          : traduire("Rien à payer")
      }
      vignette={<AvatarTeinte nom={nom} />}
      onFermer={onFermer}
      pied={
        commande && (
          <>
            <Bouton icone={Undo2} onClick={() => ouvrir({ genre: "retour", fournisseur: nom })}>
              {traduire("Retour de marchandise")}
            </Bouton>
            <Bouton icone={ReceiptText} onClick={() => ouvrir({ genre: "facture", fournisseur: nom })}>
              {traduire("Facture")}
            </Bouton>
            <Bouton
              icone={HandCoins}
              variante="principal"
              disabled={du <= 0}
              onClick={() => ouvrir({ genre: "reglement", fournisseur: nom })}
            >
              {traduire("Régler")}
            </Bouton>
          </>
        )
      }
    >
      <CadreCarte className="overflow-clip">
        <MouvementsCompte fournisseur={nom} factures={factures} />
      </CadreCarte>
    </Fenetre>
  );
}
