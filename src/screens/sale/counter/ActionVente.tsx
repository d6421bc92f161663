import { Check, NotebookPen, Send, WalletCards } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dossierEnCours } from "@/domain/bookings/commandesAutresModules";
import { Bouton } from "@/ui/blocks/Bouton";
import { encaisserVente } from "./encaisserVente";
import { niveauVendeur, type useVente } from "./etatVente";
import { mettreEnAttente } from "./PaniersEnAttente";

interface Proprietes
  extends Pick<ReturnType<typeof useVente>, "donnees" | "commandeId" | "panier" | "chiffres" | "occupe"> {
  taille?: "lg";
  /** The total stands beside it. */
  sansMontant?: boolean;
}

/**
 * What ends the sale: its payment, or nothing more when it is already paid, covered or given. What is added to the note of
 * a booking stays on it, and whoever takes no money leaves the cart to the till.
 */
export function ActionVente(proprietes: Proprietes) {
  const { donnees, commandeId, panier, chiffres, occupe, taille, sansMontant = false } = proprietes;
  const { nombre, totaux } = chiffres;
  const aTerminer = totaux.reste <= 0 && (nombre > 0 || totaux.paye > 0);
  const dossier = commandeId && dossierEnCours(donnees, commandeId);
  const surNote = !!dossier && panier.length > 0;
  if (surNote || !niveauVendeur("commande.encaisser"))
    return (
      <Bouton
        variante="principal"
        taille={taille}
        icone={surNote ? NotebookPen : Send}
        chargement={occupe}
        disabled={nombre === 0}
        onClick={mettreEnAttente}
      >
        {surNote ? traduire("Laisser sur la note") : traduire("Envoyer à la caisse")}
      </Bouton>
    );
  return (
    <Bouton
      variante="principal"
      taille={taille}
      icone={aTerminer ? Check : WalletCards}
      title={aTerminer ? undefined : traduire("Encaisser (F9)")}
      chargement={occupe}
      disabled={totaux.reste <= 0 && !aTerminer}
      onClick={encaisserVente}
      className="chiffres"
    >
      {aTerminer
        ? dossier
          ? traduire("Enregistrer la note")
          : traduire("Terminer la vente")
        : sansMontant
          ? traduire("Encaisser")
          : traduire("Encaisser {montant}", { montant: formaterMontant(totaux.reste) })}
    </Bouton>
  );
}
