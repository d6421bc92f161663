/*
 * Asks for confirmation before an order is closed, either cancelled or settled with part of it
 * undelivered. The reason and the order's status choose the wording. Once confirmed, the closure
 * is written, announced and read back into the local data before the parent is told.
 */
import { ClipboardX } from "lucide-react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import type { EtatBonCommande } from "@/domain/purchasing/bonsCommande";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { cloturerBonCommande } from "@/writers/purchasing/bonsCommande";

/**
 * "annule" serves both for deleting a draft and for cancelling an order already sent: the wording
 * differs, the value given to the writer doesn't.
 */
export type CloturePossible = "annule" | "solde";

function textes({ bon: { numero }, statut }: EtatBonCommande, motif: CloturePossible) {
  // Tested before the status, so settling has its own words whatever the status is; the two texts
  // below therefore concern "annule" alone.
  if (motif === "solde")
    return {
      titre: traduire("Solder le bon {numero} ?", { numero }),
      description: traduire("La livraison est incomplète mais terminée : le reste ne sera pas attendu."),
      confirmer: traduire("Solder le bon"),
    };
  if (statut === "brouillon")
    return {
      titre: traduire("Supprimer le brouillon {numero} ?", { numero }),
      description: traduire("Il n’a pas été envoyé : il disparaît des bons en cours."),
      confirmer: traduire("Supprimer le brouillon"),
    };
  return {
    titre: traduire("Annuler le bon {numero} ?", { numero }),
    description: traduire(
      "Le fournisseur ne livrera pas : le bon ne compte plus dans les quantités en commande.",
    ),
    confirmer: traduire("Annuler le bon"),
  };
}

interface Proprietes {
  etat: EtatBonCommande;
  motif: CloturePossible;
  onRetour: () => void;
  onCloture: () => void;
}

export function FenetreCloturerBon({ etat, motif, onRetour, onCloture }: Proprietes) {
  const cloturer = async () => {
    // If this rejects, nothing below runs: no success notice, no reload and no call to onCloture.
    await cloturerBonCommande(etat.bon, motif, auteurCourant());
    notifier(motif === "solde" ? traduire("Bon soldé") : traduire("Bon annulé"), {
      detail: etat.bon.numero,
    });
    // Awaited before the window goes, so that the screen behind it isn't uncovered with the order
    // still in its former state.
    await relireDonnees();
    onCloture();
  };
  return (
    <FenetreConfirmation
      {...textes(etat, motif)}
      icone={ClipboardX}
      danger={motif === "annule"}
      renoncer={traduire("Garder")}
      agir={cloturer}
      onFermer={onRetour}
    >
      <p className="text-petit text-encre-2">
        {traduire("Cette action est définitive et reste tracée dans le journal d'activité.")}
      </p>
    </FenetreConfirmation>
  );
}
