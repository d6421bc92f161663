/*
 * Two dialogs that ask for what a product leaves open: its price, or the quantity to weigh or
 * measure. Both keep the raw text in state and derive the number from it on each render, and that
 * number decides whether the form is valid. The quick choices write text into the same state, so a
 * picked value is read exactly as a typed one. Nothing is stored here: the number goes to the
 * parent's callback, and closing after it is up to the parent too.
 */
import { Scale } from "lucide-react";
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
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides, Saisie } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { useFormulaire } from "@/ui/forms/useFormulaire";

interface ProprietesPrixLibre {
  produit: Produit;
  onValider: (prix: number) => void;
  onFermer: () => void;
}

export function SaisiePrixLibre({ produit, onValider, onFermer }: ProprietesPrixLibre) {
  // A product without a price starts with an empty field, so there is no 0 to erase before typing.
  const [saisie, setSaisie] = useState(produit.prix > 0 ? String(produit.prix) : "");
  // Empty text gives 0, and text that isn't a number gives NaN, which `||` turns into 0. Both then
  // fail the `prix > 0` test below.
  const prix = Number(saisie) || 0;
  const { formulaire, bouton } = useFormulaire(prix > 0, () => onValider(prix));
  // The set drops the product's own price when it is also a round sum, and the filter drops it
  // when it is 0. The sort needs its comparator, since the default one compares as text and puts
  // 1000 before 500. Cutting comes last, so the six lowest stay: with the sums listed here and a
  // price of 1500, they are 500, 1000, 1500, 2000, 3000 and 5000.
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
  onPeser: (quantite: number) => void;
  onFermer: () => void;
}

/**
 * Writes a quick choice as the field would be typed, with a decimal comma: 1.5 becomes "1,5". A
 * number in text has one point at most, so replacing the first is enough.
 */
const enTexte = (quantite: number) => String(quantite).replace(".", ",");

/** How much of a product sold by weight or by measure. */
export function Pesee({ produit, onPeser, onFermer }: ProprietesPesee) {
  const unite = uniteMesure(produit);
  // The unit picks the label, the example and the quick quantities together, and the same unit is
  // then passed to the reading and the formatting.
  const { libelle, exemple, quantites } = preselectionsMesure[unite];
  const [saisie, setSaisie] = useState("");
  // Undefined as long as the text gives no quantity. The button's wording, the highlighted choice
  // and the line of calculation all follow from it.
  const quantite = lireQuantiteMesure(saisie, unite);
  // The 0 is there for the type: the condition beside it is false whenever the quantity is
  // undefined.
  const { formulaire, bouton } = useFormulaire(quantite !== undefined, () => onPeser(quantite ?? 0));
  // Serves twice: under the title, and as the second factor of the calculation shown below the
  // choices.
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
