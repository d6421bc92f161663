import { aDroit } from "@/core/access/droits";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { terminerSansPaiement } from "@/dialogs/payments/terminerSansPaiement";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { comptesTravail } from "@/domain/workshop/comptesTravail";
import { type EtatTravail, passeEnCaisse } from "@/domain/workshop/travaux";
import { etapeTravail, ouvrirVenteTravail } from "@/writers/workshop/travaux";
import type { SuiteAtelier } from "./fenetres";

/** Work that was done and isn't paid: only a till hands the object over. */
export const attendCaisse = (donnees: Collections, travail: EtatTravail): boolean =>
  travail.fait &&
  comptesTravail(donnees, travail).reste > 0 &&
  !aDroit(utilisateurCourant().role, "commande.encaisser");

/** The object goes back to its client: at once when nothing is due, or by the window that settles it. */
export async function remettreObjet(travail: EtatTravail, ouvrir: SuiteAtelier["ouvrir"]): Promise<void> {
  const { _id: travailId, numero, objet, fait } = travail;
  // After a payment that the power cut short, only this step is left.
  const donnees = donneesLocales.getState();
  if (!comptesTravail(donnees, travail).regle) {
    if (!fait) return ouvrir({ genre: "rendre", travailId });
    if (passeEnCaisse(donnees, travail)) {
      const commandeId = await ouvrirVenteTravail(travail, auteurCourant());
      if (totauxCommande(donneesLocales.getState(), commandeId).reste > 0)
        return ouvrir({ genre: "encaissement", travailId, commandeId });
      await terminerSansPaiement(commandeId);
    }
  }
  await etapeTravail(travail, "retire", auteurCourant());
  await relireDonnees();
  notifier(traduire("Retiré"), { detail: joindre(numero, objet) });
}
