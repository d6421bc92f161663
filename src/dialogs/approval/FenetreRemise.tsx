/*
 * Lets someone grant a discount, either as a typed sum or through a percentage shortcut. Both ways
 * write `montant` and `taux` into one form, whose amount is checked against what is left to pay.
 * `FenetreMotif` wraps that form and gives back the reason and the approver's id, which go to
 * `onAccorder` with the amount and rate. A rate stays in the form only while it explains the
 * amount.
 */
import { Percent } from "lucide-react";
import type { IdPersonne } from "@/core/data/documents/formes";
import { type TexteStocke, traduire } from "@/core/i18n/traduire";
import type { PartRemise } from "@/domain/orders/prixPayes";
import type { TotauxCommande } from "@/domain/orders/totauxCommande";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { FenetreMotif, type SaisieMotivee } from "./FenetreMotif";

interface Proprietes {
  /** What it is for, as it stands: a discount never exceeds what is left to pay. */
  totaux: Pick<TotauxCommande, "net" | "reste">;
  initial?: Pick<PartRemise, "montant" | "taux">;
  aide: string;
  motifs: readonly TexteStocke[];
  /** Quick choices, in percent. */
  taux: readonly number[];
  onAccorder: (part: Pick<PartRemise, "montant" | "taux">, motif: string, valideParId: IdPersonne) => unknown;
  onFermer: () => void;
}

/** A part of what a discount is for; when less is left to pay, that sum. */
export function partDe(
  { net, reste }: Proprietes["totaux"],
  taux: number,
): Pick<PartRemise, "montant" | "taux"> {
  // Rounded to a whole unit: 15 % of 999 is 149.85, so 150.
  const montant = Math.round((net * taux) / 100);
  // A capped sum drops its rate, which would no longer explain it: with `net` 10000 and `reste`
  // 2000, 25 % gives 2500 and becomes `{ montant: 2000 }`.
  return montant > reste ? { montant: reste } : { montant, taux };
}

/** Grants a discount on an open bill, with a reason and, when the role asks for it, a responsible's code. */
export function FenetreRemise({
  totaux,
  initial = { montant: 0 },
  aide,
  taux,
  onAccorder,
  ...reste
}: Proprietes) {
  const formulaire = useFormulaire<{ montant: number; taux?: number } & SaisieMotivee>({
    bref: true,
    // The default amount of 0 fails the check below until a sum is entered or chosen.
    depart: () => initial,
    // The negation refuses `NaN` as well, since comparisons with it are false.
    verifier: ({ montant }) => ({
      montant: !(montant > 0 && montant <= totaux.reste) && traduire("Montant de la remise invalide."),
    }),
  });
  const montant = useValeurs(formulaire, (saisie) => saisie.montant);
  // Keeps the order of `taux`, because the labels below pair the two by index. When several rates
  // are capped to the same sum, the first one shows as active.
  const parts = taux.map((pourcentage) => partDe(totaux, pourcentage));
  return (
    <FenetreMotif
      {...reste}
      titre={traduire("Appliquer une remise")}
      icone={Percent}
      accord="remise.appliquer"
      montant={Math.min(montant, totaux.reste)}
      total={totaux.net}
      formulaire={formulaire}
      onValide={(motif, valideParId) => {
        // Undefined after a typed sum or a capped choice.
        const { taux: part } = formulaire.etat.getState().valeurs;
        return onAccorder({ montant: Math.min(montant, totaux.reste), taux: part }, motif, valideParId);
      }}
    >
      <div>
        <ChampDe de={formulaire} nom="montant" libelle={traduire("Montant de la remise")} aide={aide}>
          {({ valeur }) => (
            <SaisieSomme
              valeur={valeur}
              onChange={(somme) => formulaire.changer({ montant: somme, taux: undefined })}
              autoFocus
            />
          )}
        </ChampDe>
        <ChoixRapides
          className="mt-2.5"
          options={parts.map((part, i) => ({ libelle: `${taux[i]} %`, valeur: part }))}
          actif={parts.find((part) => part.montant === montant)}
          onChoisir={(part) => formulaire.changer({ taux: undefined, ...part })}
        />
      </div>
    </FenetreMotif>
  );
}
