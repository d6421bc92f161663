import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { FenetrePresentationDocuments } from "@/dialogs/documents/FenetrePresentationDocuments";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";

export function CarteDocuments() {
  const [ouvert, setOuvert] = useState(false);
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Devis, factures et bons de livraison")}
        sousTitre={traduire("Logo, couleur, mise en page, règlement, signature et cachet")}
        actions={<Bouton onClick={() => setOuvert(true)}>{traduire("Personnaliser")}</Bouton>}
        className="last:border-b-0"
      />
      {ouvert && <FenetrePresentationDocuments onFermer={() => setOuvert(false)} />}
    </CadreCarte>
  );
}
