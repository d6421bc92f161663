/*
 * Edits one line of the cart: its quantity, a percentage discount, or its removal. The typed text
 * and the chosen rate are the only state; quantity, total, discount and reason are derived from
 * them on each render, so the help text, the button and the submitted values agree. Nothing is
 * written to the cart here: the result goes out through onValider or onRetirer.
 */
import { Minus, Plus, Trash2 } from "lucide-react";
import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { LignePanier } from "@/domain/orders/panier";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides, Saisie } from "@/ui/forms/Saisie";
import { useFormulaire } from "@/ui/forms/useFormulaire";

/**
 * Whole percentages, divided by 100 only when the discount is computed.
 */
const TAUX_REMISE = [5, 10, 15, 20, 50];

interface ProprietesLigne {
  ligne: LignePanier;
  /** The largest quantity that the stock allows. */
  max: number;
  /** The seller may give a discount. */
  remise: boolean;
  /**
   * The discount is an amount already computed from the rate, with its reason as text. It is left
   * out when no rate is chosen or when it rounds to 0.
   */
  onValider: (quantite: number, remise?: { montant: number; motif: string }) => void;
  onRetirer: () => void;
  onFermer: () => void;
}

export function ModifierLignePanier({ ligne, max, remise, onValider, onRetirer, onFermer }: ProprietesLigne) {
  const { nom, prix } = ligne;
  // A line with a weight or with serial numbers keeps its quantity: the field is hidden and only
  // the discount or removal remains. Its quantity is tied to what was weighed or to the listed
  // serials, so a typed number would break that link.
  const fixe = !!ligne.poids || !!ligne.series?.length;
  // Kept as text so that the field can be emptied while typing. An empty field counts as 0, which
  // blocks the form. The input strips everything but digits and keeps four of them: "12a" becomes
  // "12".
  const [saisie, setSaisie] = useState(String(ligne.qte));
  // Undefined means no discount. Tapping the active rate again returns to that state.
  const [taux, setTaux] = useState<number>();
  const quantite = fixe ? ligne.qte : Number(saisie);
  const depasse = quantite > max;
  // Follows the quantity being typed, so a discount chosen first is computed again when the
  // quantity changes.
  const total = montantLigne({ prix, qte: quantite });
  // For a total of 7500 and a rate of 15, this is 1125 and the line comes to 6375. Rounding keeps
  // the amount whole: 10 % of 1255 is 125.5 and becomes 126.
  const montant = Math.round((total * (taux ?? 0)) / 100);
  const motif = traduire("{taux} % sur {nom}", { taux: taux ?? 0, nom });
  // Submitting requires a quantity above 0 and within max. Typing past the limit is allowed, but
  // the help text then gives the stock and the form is held back.
  const { formulaire, bouton } = useFormulaire(quantite > 0 && !depasse, () =>
    onValider(quantite, montant > 0 ? { montant, motif } : undefined),
  );
  return (
    <Fenetre
      titre={nom}
      description={traduire("{prix} l’unité", { prix: formaterMontant(prix) })}
      onFermer={onFermer}
      pied={
        <>
          <Bouton variante="danger" icone={Trash2} onClick={onRetirer}>
            {traduire("Retirer")}
          </Bouton>
          <Bouton {...bouton} variante="principal" className="chiffres grow">
            {montant > 0
              ? traduire("Appliquer · remise {montant}", { montant: formaterMontant(montant) })
              : traduire("Appliquer")}
          </Bouton>
        </>
      }
    >
      <form {...formulaire} className="flex flex-col gap-5">
        {!fixe && (
          <Champ
            libelle={traduire("Quantité")}
            aide={
              depasse
                ? traduire("Plus que {n} en stock.", { n: max })
                : traduire("Total de la ligne : {montant}", { montant: formaterMontant(total) })
            }
          >
            <span className="flex gap-2">
              <BoutonIcone
                icone={Minus}
                variante="secondaire"
                taille="lg"
                libelle={traduire("Diminuer")}
                disabled={quantite <= 1}
                onClick={() => setSaisie(String(Math.max(1, quantite - 1)))}
              />
              <Saisie
                autoFocus
                inputMode="numeric"
                autoComplete="off"
                aria-label={traduire("Quantité")}
                aria-invalid={depasse}
                value={saisie}
                onChange={({ target }) => setSaisie(target.value.replace(/\D/g, "").slice(0, 4))}
                onFocus={({ target }) => target.select()}
                className="chiffres h-14 text-center text-2xl font-bold"
              />
              <BoutonIcone
                icone={Plus}
                variante="secondaire"
                taille="lg"
                libelle={traduire("Augmenter")}
                disabled={quantite >= max}
                onClick={() => setSaisie(String(quantite + 1))}
              />
            </span>
          </Champ>
        )}
        {remise && (
          <div>
            <p className="intitule">{traduire("Remise sur cet article")}</p>
            <ChoixRapides
              options={TAUX_REMISE.map((valeur) => ({ libelle: `${valeur} %`, valeur }))}
              actif={taux}
              onChoisir={(choisi) => setTaux(choisi === taux ? undefined : choisi)}
            />
            <p className="mt-1.5 text-xs leading-4.5 text-encre-3">
              {taux
                ? traduire(
                    "{montant} de remise : la ligne revient à {net}. Motif et validation comme pour toute remise.",
                    { montant: formaterMontant(montant), net: formaterMontant(total - montant) },
                  )
                : traduire("La remise s’applique à la vente, avec l’article en motif.")}
            </p>
          </div>
        )}
      </form>
    </Fenetre>
  );
}
