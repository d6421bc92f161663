/*
 * Words a contradicted deposit as one translated sentence, which sets the refund beside either the
 * sale or the second refund that clashes with it.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import type { AcompteContredit } from "@/domain/bookings/acomptesContredits";

/** Who did what, and where. */
export function texteContredit(donnees: Collections, contredit: AcompteContredit): string {
  const { reference, rendu, vendu, renduAussi } = contredit;
  // Both sentences take these values. A refund that carries no device shows "?" as its place.
  const communs = {
    reference,
    montant: montantDansPhrase(contredit.montant),
    par: nomUtilisateur(donnees, rendu.parId),
    poste: rendu.appareil ?? "?",
  };
  // A sale comes first: when vendu is set, renduAussi isn't mentioned. Without a sale the other
  // refund is read with ?. since it may be absent too, and its device then falls back to "?".
  return vendu
    ? traduire(
        "{reference} : {montant} rendus par {par} ({poste}), vente encaissée par {vendeur} ({caisse}).",
        {
          ...communs,
          vendeur: nomUtilisateur(donnees, vendu.parId),
          caisse: vendu.appareil ?? "?",
        },
      )
    : traduire("{reference} : {montant} rendus deux fois, par {par} ({poste}) et par {autre} ({caisse}).", {
        ...communs,
        autre: nomUtilisateur(donnees, renduAussi?.parId),
        caisse: renduAussi?.appareil ?? "?",
      });
}
