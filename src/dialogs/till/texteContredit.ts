import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import type { AcompteContredit } from "@/domain/bookings/acomptesContredits";

/** Who did what, and where: only they know whom the customer still owes. */
export const texteContredit = (
  donnees: Collections,
  { reference, montant, rendu, vendu }: AcompteContredit,
): string =>
  traduire("{reference} : {montant} rendus par {par} ({poste}), vente encaissée par {vendeur} ({caisse}).", {
    reference,
    montant: montantDansPhrase(montant),
    par: nomUtilisateur(donnees, rendu.parId),
    poste: rendu.appareil ?? "?",
    vendeur: nomUtilisateur(donnees, vendu.parId),
    caisse: vendu.appareil ?? "?",
  });
