/*
 * Asks for confirmation before closing a bale, showing its cost, sales, pieces sold and profit.
 * The report is looked up live in the store, and the very one on display is handed to the writer
 * on confirming.
 */
import { PackageCheck } from "lucide-react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { bilanBalles } from "@/domain/stock/balles";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { cloturerBalle } from "@/writers/stock/inventaires";
import { Chiffre } from "./CarteBalle";

interface Proprietes {
  balleId: string;
  onFermer: () => void;
}

export function FenetreCloturerBalle({ balleId, onFermer }: Proprietes) {
  // Worked out from the store at each change, so a sale that arrives while the window is open
  // updates the figures.
  const bilan = useStore(donneesLocales, (donnees) =>
    bilanBalles(donnees).find(({ balle }) => balle._id === balleId),
  );
  // Without a report for this id there is nothing to close, and the window draws nothing. The hook
  // above has to stay ahead of this return.
  if (!bilan) return null;
  const { balle, ca, pieces, benefice } = bilan;
  // The notice and the closing of the window wait for the write. If it fails, neither happens and
  // the error goes on to the confirmation window.
  const cloturer = async () => {
    await cloturerBalle(bilan, auteurCourant());
    notifier(traduire("Balle {numero} clôturée", { numero: balle.numero }), {
      detail: traduire("Bénéfice : {montant}", { montant: formaterMontant(benefice) }),
    });
    onFermer();
  };
  return (
    <FenetreConfirmation
      icone={PackageCheck}
      titre={traduire("Clôturer la balle {numero}", { numero: balle.numero })}
      description={traduire(
        "Son résultat est figé ; les pièces de la catégorie vendues ensuite iront à la balle suivante.",
      )}
      confirmer={traduire("Clôturer")}
      agir={cloturer}
      onFermer={onFermer}
    >
      <dl className="grid grid-cols-2 gap-4">
        <Chiffre libelle={traduire("Coût")} valeur={balle.cout} />
        <Chiffre libelle={traduire("Vendu")} valeur={ca} />
        <div>
          <dt className="text-xs text-encre-3">{traduire("Pièces vendues")}</dt>
          <dd className="chiffres font-semibold">{formaterEntier(pieces)}</dd>
        </div>
        <Chiffre
          libelle={traduire("Bénéfice")}
          valeur={benefice}
          couleur={benefice < 0 ? "text-danger" : "text-succes"}
        />
      </dl>
    </FenetreConfirmation>
  );
}
