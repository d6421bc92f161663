/*
 * Two short windows that each ask for one number before a product is added: a free price, or a
 * quantity by weight or measure. Both keep the entry in a form that checks it before passing it
 * on, and their quick choices only fill the field, so the button still has to confirm. The price
 * is held as a number, while the quantity is held as typed text and read again wherever it is
 * needed.
 */
import { Scale } from "lucide-react";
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
import { Fenetre } from "@/ui/blocks/Fenetre";
import { BoutonFormulaire, CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";

interface ProprietesPrixLibre {
  produit: Produit;
  onValider: (prix: number) => void;
  onFermer: () => void;
}

export function FenetrePrixLibre({ produit, onValider, onFermer }: ProprietesPrixLibre) {
  const formulaire = useFormulaire({
    bref: true,
    // Opens on the price of the product, which can be confirmed as it is unless it is zero.
    depart: () => ({ prix: produit.prix }),
    // A false value means no error. Zero is refused just like a missing price.
    verifier: ({ prix }) => ({ prix: !prix && traduire("Indiquez le prix.") }),
    enregistrer: ({ prix }) => onValider(prix),
  });
  const prix = useValeurs(formulaire, (valeurs) => valeurs.prix);
  // The product's own price joins the round sums, once if it equals one of them. With a price of
  // 1500 and the sums kept as given, seven amounts are sorted and the first six stay: 500, 1000,
  // 1500, 2000, 3000, 5000. The comparison is numeric because sort would otherwise order them as
  // text, with 1000 before 500.
  const rapides = [...new Set([produit.prix, ...sommesRondes(500, 1000, 2000, 3000, 5000, 10_000)])]
    .filter((montant) => montant > 0)
    .sort((a, b) => a - b)
    .slice(0, 6);
  return (
    <Fenetre
      titre={produit.nom}
      onFermer={onFermer}
      pied={
        <BoutonFormulaire de={formulaire} className="chiffres">
          {traduire("Ajouter · {prix}", { prix: formaterMontant(prix) })}
        </BoutonFormulaire>
      }
    >
      <CadreFormulaire de={formulaire} className="flex flex-col gap-3">
        <ChampDe de={formulaire} nom="prix" libelle={traduire("Prix de cette pièce")}>
          {(champ) => <SaisieSomme {...champ} grand autoFocus />}
        </ChampDe>
        <ChoixRapides
          options={rapides.map((valeur) => ({ libelle: formaterMontant(valeur), valeur }))}
          actif={prix}
          onChoisir={(valeur) => formulaire.changer({ prix: valeur })}
        />
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesPesee {
  produit: Produit;
  /**
   * Receives the quantity already read as a number, not the typed text.
   */
  onPeser: (quantite: number) => void;
  onFermer: () => void;
}

/**
 * Quick choices are numbers but the field holds text, so 0.25 is written "0,25", with the comma of
 * a French entry, and 2 stays "2".
 */
const enTexte = (quantite: number) => String(quantite).replace(".", ",");

/** How much of a product sold by weight or by measure. */
export function FenetrePesee({ produit, onPeser, onFermer }: ProprietesPesee) {
  const unite = uniteMesure(produit);
  const { libelle, exemple, quantites } = preselectionsMesure[unite];
  const manque = unite === "kg" ? traduire("Indiquez le poids") : traduire("Indiquez la quantité");
  // The check, the amount on the button and the saved quantity all use this one reader with the
  // same unit, so they cannot disagree on what was typed.
  const lire = (saisie: string) => lireQuantiteMesure(saisie, unite);
  const formulaire = useFormulaire({
    bref: true,
    depart: () => ({ saisie: "" }),
    // Only unreadable text, given as undefined, is refused here; which quantities are acceptable
    // is up to lireQuantiteMesure.
    verifier: ({ saisie }) => ({ saisie: lire(saisie) === undefined && manque }),
    // The zero satisfies the type: text that reads as undefined has already been refused by the
    // check.
    enregistrer: ({ saisie }) => onPeser(lire(saisie) ?? 0),
  });
  // While undefined, the button says what is missing instead of an amount, and the line of
  // calculation stays empty.
  const quantite = useValeurs(formulaire, ({ saisie }) => lire(saisie));
  const prixUnite = libellePrixUnite(formaterMontant(produit.prix), unite);
  return (
    <Fenetre
      titre={produit.nom}
      description={prixUnite}
      icone={Scale}
      onFermer={onFermer}
      pied={
        <BoutonFormulaire de={formulaire} className="chiffres">
          {quantite === undefined
            ? manque
            : traduire("Ajouter · {montant}", {
                montant: formaterMontant(montantPese(produit.prix, quantite)),
              })}
        </BoutonFormulaire>
      }
    >
      <CadreFormulaire de={formulaire} className="flex flex-col gap-3">
        <ChampDe de={formulaire} nom="saisie" libelle={libelle} aide={exemple}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              autoFocus
              inputMode="decimal"
              placeholder={unite === "kg" ? "0,000" : "0"}
              className="chiffres h-14 text-2xl font-bold"
            />
          )}
        </ChampDe>
        <ChoixRapides
          options={quantites.map((valeur) => ({ libelle: formaterQuantiteMesure(valeur, unite), valeur }))}
          actif={quantite}
          onChoisir={(valeur) => formulaire.changer({ saisie: enTexte(valeur) })}
        />
        <p aria-live="polite" className="chiffres min-h-5 text-petit text-encre-2">
          {quantite !== undefined && `${formaterQuantiteMesure(quantite, unite)} × ${prixUnite}`}
        </p>
      </CadreFormulaire>
    </Fenetre>
  );
}
