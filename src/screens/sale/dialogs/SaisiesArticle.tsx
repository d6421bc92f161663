/*
 * Holds the windows that ask for a figure about an article: a free price, a weighed or measured
 * quantity, and changes to a line already in the cart. All work the same way: the field's text is
 * the state, the number is read from it on each render, and useFormulaire ties the button and the
 * form to one validity test. Quick choices write into that same text, so typing and tapping share
 * one path. Results leave through callbacks, and the windows do not close themselves.
 */
import { Minus, Plus, Scale, Trash2 } from "lucide-react";
import { useState } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { sommesRondes } from "@/core/settings/reglagesEtablissement";
import {
  formaterQuantiteMesure,
  libellePrixUnite,
  lireQuantiteMesure,
  montantPese,
  preselectionsMesure,
  uniteMesure,
} from "@/domain/catalogue/mesures";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { LignePanier } from "@/domain/orders/panier";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides, Saisie } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { useFormulaire } from "@/ui/forms/useFormulaire";

interface ProprietesPrixLibre {
  produit: Produit;
  /**
   * Receives a price above 0, since the form does not submit otherwise.
   */
  onValider: (prix: number) => void;
  onFermer: () => void;
}

export function SaisiePrixLibre({ produit, onValider, onFermer }: ProprietesPrixLibre) {
  // Starts from the product's own price when it has one. A price of 0 gives an empty field, so the
  // seller has no zero to erase first.
  const [saisie, setSaisie] = useState(produit.prix > 0 ? String(produit.prix) : "");
  // Empty or unreadable text becomes 0, which keeps NaN out of the button label and fails the test
  // below.
  const prix = Number(saisie) || 0;
  const { formulaire, bouton } = useFormulaire(prix > 0, () => onValider(prix));
  // Puts the product's price among the round sums and keeps the six smallest. If the sums come
  // back as passed, a price of 1500 makes seven choices and 10 000 falls away, while a price of
  // 2000 is merged by the Set and leaves six. A price of 0 is filtered out. The comparison
  // function is needed because a plain sort compares as text and would put 10 000 before 500.
  const rapides = [...new Set([produit.prix, ...sommesRondes(500, 1000, 2000, 3000, 5000, 10_000)])]
    .filter((montant) => montant > 0)
    .sort((a, b) => a - b)
    .slice(0, 6);
  return (
    <Fenetre
      titre={produit.nom}
      description={traduire("Prix de cette pièce")}
      onFermer={onFermer}
      pied={
        <Bouton {...bouton} variante="principal" className="chiffres">
          {traduire("Ajouter · {prix}", { prix: formaterMontant(prix) })}
        </Bouton>
      }
    >
      <form {...formulaire} className="flex flex-col gap-3">
        <SaisieMontant
          grand
          autoFocus
          libelle={traduire("Prix de cette pièce")}
          valeur={saisie}
          onChange={setSaisie}
        />
        <ChoixRapides
          options={rapides.map((valeur) => ({ libelle: formaterMontant(valeur), valeur }))}
          actif={prix}
          onChoisir={(valeur) => setSaisie(String(valeur))}
        />
      </form>
    </Fenetre>
  );
}

interface ProprietesPesee {
  produit: Produit;
  /**
   * Receives the quantity in the product's own unit, as read from the text.
   */
  onPeser: (quantite: number) => void;
  onFermer: () => void;
}

/**
 * Writes a number with a decimal comma, as a French speaker would type it: 0.25 becomes "0,25". A
 * quick choice goes through the field and is read again by lireQuantiteMesure, so that function
 * has to accept the comma.
 */
const enTexte = (quantite: number) => String(quantite).replace(".", ",");

/** How much of a product sold by weight or by measure. */
export function Pesee({ produit, onPeser, onFermer }: ProprietesPesee) {
  // The unit selects the label, the example and the quick quantities, and is also needed to read
  // the text. The same unit must serve for all of them, or a quick choice would be read
  // differently from how it is labelled.
  const unite = uniteMesure(produit);
  const { libelle, exemple, quantites } = preselectionsMesure[unite];
  // Starts empty and keeps the text exactly as typed; nothing is stripped here, so a half-written
  // decimal such as "1," stays in the field.
  const [saisie, setSaisie] = useState("");
  // Undefined means that the text does not give a usable quantity. The button then asks for the
  // weight or the quantity instead of showing an amount, and the line with the calculation stays
  // blank.
  const quantite = lireQuantiteMesure(saisie, unite);
  // Tests against undefined rather than for a truthy number. The ?? 0 only satisfies the type, as
  // the condition already excludes undefined.
  const { formulaire, bouton } = useFormulaire(quantite !== undefined, () => onPeser(quantite ?? 0));
  const prixUnite = libellePrixUnite(formaterMontant(produit.prix), unite);
  return (
    <Fenetre
      titre={produit.nom}
      description={prixUnite}
      icone={Scale}
      onFermer={onFermer}
      pied={
        <Bouton {...bouton} variante="principal" className="chiffres">
          {quantite !== undefined
            ? traduire("Ajouter · {montant}", {
                montant: formaterMontant(montantPese(produit.prix, quantite)),
              })
            : unite === "kg"
              ? traduire("Indiquez le poids")
              : traduire("Indiquez la quantité")}
        </Bouton>
      }
    >
      <form {...formulaire} className="flex flex-col gap-3">
        <Champ libelle={libelle} aide={exemple}>
          <Saisie
            autoFocus
            inputMode="decimal"
            autoComplete="off"
            placeholder={unite === "kg" ? "0,000" : "0"}
            value={saisie}
            onChange={({ target }) => setSaisie(target.value)}
            className="chiffres h-14 text-2xl font-bold"
          />
        </Champ>
        <ChoixRapides
          options={quantites.map((valeur) => ({ libelle: formaterQuantiteMesure(valeur, unite), valeur }))}
          actif={quantite}
          onChoisir={(valeur) => setSaisie(enTexte(valeur))}
        />
        <p aria-live="polite" className="chiffres min-h-5 text-[13px] text-encre-2">
          {quantite !== undefined && `${formaterQuantiteMesure(quantite, unite)} × ${prixUnite}`}
        </p>
      </form>
    </Fenetre>
  );
}

/**
 * Offered as buttons; a rate outside this list cannot be entered.
 */
const TAUX_REMISE = [5, 10, 15, 20, 50];

interface ProprietesLigne {
  ligne: LignePanier;
  /** The largest quantity that the stock allows. */
  max: number;
  /** The seller may give a discount. */
  remise: boolean;
  /**
   * The quantity is passed even when only the discount changed, so the receiver gets the full
   * state of the line and not a difference.
   */
  onValider: (quantite: number, remise?: { montant: number; motif: string }) => void;
  onRetirer: () => void;
  onFermer: () => void;
}

export function ModifierLignePanier({ ligne, max, remise, onValider, onRetirer, onFermer }: ProprietesLigne) {
  const { nom, prix } = ligne;
  // Double negation turns a missing weight, a weight of 0 and an empty list of serials all into
  // false, which leaves the quantity editable.
  const fixe = !!ligne.poids || !!ligne.series?.length;
  // The plus and minus buttons write here too, as text. Minus stops at 1, so reaching 0 takes
  // typing, and removing the line has its own button.
  const [saisie, setSaisie] = useState(String(ligne.qte));
  const [taux, setTaux] = useState<number>();
  // A fixed line ignores the text and uses its own quantity, which may be a decimal weight that
  // the digits-only field could not hold.
  const quantite = fixe ? ligne.qte : Number(saisie);
  // Equal to max is still accepted: with a max of 5, typing 5 passes and 6 is refused. The plus
  // button stops at the same limit.
  const depasse = quantite > max;
  const total = montantLigne({ prix, qte: quantite });
  // Without a rate this is 0, which also switches the button back to its plain label. A rate of 20
  // on a total of 4000 gives 800, and the note under the choices shows 3200 left.
  const montant = Math.round((total * (taux ?? 0)) / 100);
  // Built on each render, even with a rate of 0, but passed on only together with a discount above
  // 0.
  const motif = traduire("{taux} % sur {nom}", { taux: taux ?? 0, nom });
  // The callback closes over the values of the current render, so what is submitted is what the
  // button and the help text show.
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
