/*
 * Shows the saved logo and opens the window where the look of quotes, invoices and delivery notes
 * is set. The card changes nothing itself: it reads the settings and keeps only whether the window
 * is open.
 */
import { ImageIcon } from "lucide-react";
import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { VignetteDocument } from "@/dialogs/documents/ChampImageDocument";
import { FenetrePresentationDocuments } from "@/dialogs/documents/FenetrePresentationDocuments";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";

export function CarteDocuments() {
  // Either a logo or a colour is enough for the text to say that the documents are personalised.
  const { logo, couleur } = useReglagesCourants().documents;
  const [ouvert, setOuvert] = useState(false);
  // The id lets a link lead to this card, and the scroll margin leaves room above it on arrival.
  // The window is mounted only while open, so each opening starts with new state.
  return (
    <CadreCarte id="fiche-logo" className="scroll-mt-14">
      <EnteteCarte
        titre={traduire("Devis, factures et bons de livraison")}
        sousTitre={traduire("Logo, couleur, mise en page, coordonnées de paiement, signature et cachet")}
        actions={<Bouton onClick={() => setOuvert(true)}>{traduire("Personnaliser")}</Bouton>}
      />
      <div className="flex items-center gap-4 p-4 text-petit text-encre-2">
        <VignetteDocument valeur={logo} icone={ImageIcon} />
        <p className="min-w-0">
          {logo || couleur
            ? traduire(
                "Vos documents A4 sont à votre image ; l’aperçu se met à jour pendant la personnalisation.",
              )
            : traduire(
                "Ajoutez votre logo et votre couleur : devis, factures et bons de livraison seront à votre image.",
              )}
        </p>
      </div>
      {ouvert && <FenetrePresentationDocuments onFermer={() => setOuvert(false)} />}
    </CadreCarte>
  );
}
