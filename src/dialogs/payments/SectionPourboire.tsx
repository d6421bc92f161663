/*
 * Lets the cashier add a cash tip to the payment form for one of the people named on the bill. The
 * typed amount and the quick choices write the same `pourboire` field through `changer`, so each
 * shows what the other entered. The component keeps no state of its own.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { sommesRondes } from "@/core/settings/reglagesEtablissement";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import type { EtatEncaissement } from "./useEncaissement";

/** A cash tip for the staff named on the bill, taken with the payment that settles it. */
export function SectionPourboire({ vue, paiement }: EtatEncaissement) {
  const { intervenants, intervenant, calcul, etat } = vue;
  const { formulaire, changer } = paiement;
  // A tip goes only with the payment that settles the bill: with 8 000 left, a payment of 5 000
  // hides this section and one of 8 000 shows it. The last test covers a bill with nothing left,
  // where a payment of 0 would otherwise pass.
  if (!intervenant || calcul.montant < etat.reste || calcul.montant <= 0) return null;
  const { excedent } = calcul;
  // Leaving the change as a tip: an excess of 700 gives a choice that enters 700. It is listed
  // first, and only when there is an excess.
  const monnaie = {
    libelle: traduire("La monnaie ({montant})", { montant: formaterMontant(excedent) }),
    valeur: excedent,
  };
  const montants = sommesRondes(500, 1_000, 2_000).map((valeur) => ({
    libelle: formaterMontant(valeur),
    valeur,
  }));
  // A single person is named in the label and needs no list. With several, the list changes
  // `intervenantId` alone, so an amount already entered stays when the person changes.
  const seul = intervenants.length === 1;
  const libelle = seul
    ? traduire("Pourboire pour {nom} (espèces)", { nom: intervenant.nom })
    : traduire("Pourboire (espèces)");
  return (
    <div className="rounded-xl border border-trait p-3.5">
      <p className="mb-2 text-petit font-medium text-encre-2">{libelle}</p>
      <div className="grid gap-2 sm:grid-cols-2">
        {!seul && (
          <ListeDeroulante
            aria-label={traduire("Pourboire pour")}
            value={intervenant._id}
            onChange={({ target }) => changer({ intervenantId: target.value })}
          >
            {intervenants.map(({ _id, nom }) => (
              <option key={_id} value={_id}>
                {nom}
              </option>
            ))}
          </ListeDeroulante>
        )}
        <SaisieMontant
          aria-label={libelle}
          placeholder={traduire("Facultatif")}
          valeur={formulaire.pourboire}
          onChange={(pourboire) => changer({ pourboire })}
        />
      </div>
      <ChoixRapides
        options={excedent > 0 ? [monnaie, ...montants] : montants}
        actif={formulaire.pourboire || undefined}
        onChoisir={(valeur) => changer({ pourboire: valeur })}
        className="mt-2"
      />
    </div>
  );
}
