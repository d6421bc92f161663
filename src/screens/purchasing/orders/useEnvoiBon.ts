/*
 * Gives a screen the action that marks an order as sent through a chosen channel, along with a
 * busy flag. The action exists just for a draft and a role that holds the ordering right, so a
 * caller can decide from its presence whether to offer it.
 */
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import type { EnvoiBonCommande } from "@/core/data/documents/stock";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import type { EtatBonCommande } from "@/domain/purchasing/bonsCommande";
import { useEcriture } from "@/ui/forms/useEcriture";
import { marquerBonEnvoye } from "@/writers/purchasing/bonsCommande";

/** Records how a draft went to its supplier. Without `envoyer`, it has gone already, or the person may not order. */
export function useEnvoiBon({ bon, statut }: EtatBonCommande) {
  const role = useRole();
  const { occupe, ecrire } = useEcriture();
  const envoyer = (canal: EnvoiBonCommande["canal"]) =>
    ecrire(async () => {
      // The steps are awaited in turn: if the write fails, neither the success notice nor the
      // reload happens. The reload then brings the new status into the local data.
      await marquerBonEnvoye(bon, canal, auteurCourant());
      notifier(traduire("Bon envoyé au fournisseur"), { detail: joindre(bon.numero, bon.fournisseur) });
      await relireDonnees();
    }, traduire("Envoi non enregistré"));
  return { occupe, envoyer: statut === "brouillon" && aDroit(role, "stock.commande") ? envoyer : undefined };
}
