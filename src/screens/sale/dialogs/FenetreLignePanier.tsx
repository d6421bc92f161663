/*
 * Edits one line of the cart: its quantity, the person who did the service and a percentage
 * discount. Prices come from the callbacks `prixPour` and `coutPour`, which are asked again for
 * the quantity being typed, so the unit price, line total and discount follow it live. Nothing
 * changes in the cart until the form is submitted and `onValider` receives the new values.
 * Removing the line is a separate action that bypasses the form.
 */
import { Minus, Plus, Trash2 } from "lucide-react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import type { LignePanier } from "@/domain/orders/panier";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { BoutonFormulaire, CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieEntier } from "@/ui/forms/SaisieDecimale";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";

/**
 * Discount rates offered for one article, in percent.
 */
export const TAUX_REMISE_ARTICLE = [5, 10, 15, 20, 50];

/**
 * Shared by the field's help text and the form check, so both say the same thing about the stock.
 */
const plusQue = (n: number) => traduire("Plus que {n} en stock.", { n });

interface ProprietesLigne {
  ligne: LignePanier;
  /** Price of a unit when so many are sold. */
  prixPour: (quantite: number) => number;
  /** What so many cost together, with the offers that they earn. */
  coutPour: (quantite: number) => number;
  /** The largest quantity that the stock allows. */
  max: number;
  /** The seller may give a discount. */
  remise: boolean;
  /** Who may have done it, when it is a service. */
  personnes: readonly Ressource[];
  /** `taux`: percent off. */
  onValider: (changee: Pick<LignePanier, "qte" | "intervenantId">, taux: number) => void;
  /**
   * Runs straight from the footer button, without the quantity check.
   */
  onRetirer: () => void;
  onFermer: () => void;
}

export function FenetreLignePanier({
  ligne,
  prixPour,
  coutPour,
  max,
  remise,
  personnes,
  onValider,
  onRetirer,
  onFermer,
}: ProprietesLigne) {
  const { nom } = ligne;
  // A weighed line or one with serial numbers has its quantity set by the weight or the series, so
  // the quantity field is hidden. The form still carries `ligne.qte` and submits it unchanged.
  const fixe = !!ligne.poids || !!ligne.series?.length;
  const formulaire = useFormulaire<{ quantite: number; taux: number; intervenantId?: string }>({
    bref: true,
    // The rate starts at 0 whenever the dialog opens, so submitting without touching it passes a
    // rate of 0.
    depart: () => ({ quantite: ligne.qte, taux: 0, intervenantId: ligne.intervenantId }),
    // Zero or less is tested first, then the stock. With a `max` of 3, 3 passes and 5 gives the
    // stock message.
    verifier: ({ quantite }) => ({
      quantite: quantite <= 0 ? traduire("Indiquez la quantité") : quantite > max && plusQue(max),
    }),
    // The rate is dropped when the quantity costs nothing, for example when offers cover it
    // entirely, so no discount is requested on a free line.
    enregistrer: ({ quantite, taux, intervenantId }) =>
      onValider({ qte: quantite, intervenantId }, coutPour(quantite) > 0 ? taux : 0),
  });
  const { quantite, taux, intervenantId } = useValeurs(formulaire, (valeurs) => valeurs);
  // Offers are already included here, so the discount below applies to what remains after them.
  const total = coutPour(quantite);
  // Rounded to a whole unit: 15 % of 2999 is 449.85, hence 450, and the line comes to 2549. This
  // amount is for display only; `onValider` receives the rate.
  const montant = Math.round((total * taux) / 100);
  // The minus button stops at 1 and the plus button at `max`, but typing can go up to 9999. A
  // typed quantity above the stock therefore stays visible with its help message, and the form
  // check refuses it. Pressing the person or rate already chosen clears it, to undefined and 0
  // respectively, which is the way to undo a choice.
  return (
    <Fenetre
      titre={nom}
      description={traduire("{prix} l’unité", { prix: formaterMontant(prixPour(quantite)) })}
      onFermer={onFermer}
      pied={
        <>
          <Bouton variante="danger" icone={Trash2} onClick={onRetirer}>
            {traduire("Retirer")}
          </Bouton>
          <BoutonFormulaire de={formulaire} className="chiffres grow">
            {montant > 0
              ? traduire("Appliquer · remise {montant}", { montant: formaterMontant(montant) })
              : traduire("Appliquer")}
          </BoutonFormulaire>
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        {!fixe && (
          <ChampDe
            groupe
            de={formulaire}
            nom="quantite"
            libelle={traduire("Quantité")}
            aide={
              quantite > max
                ? plusQue(max)
                : traduire("Total de la ligne : {montant}", { montant: formaterMontant(total) })
            }
          >
            {({ valeur, onChange }) => (
              <span className="flex gap-2">
                <BoutonIcone
                  icone={Minus}
                  variante="secondaire"
                  taille="lg"
                  libelle={traduire("Diminuer")}
                  disabled={valeur <= 1}
                  onClick={() => onChange(Math.max(1, valeur - 1))}
                />
                <SaisieEntier
                  autoFocus
                  max={9999}
                  aria-label={traduire("Quantité")}
                  valeur={valeur}
                  onChange={onChange}
                  onFocus={({ target }) => target.select()}
                  className="chiffres h-14 text-center text-2xl font-bold"
                />
                <BoutonIcone
                  icone={Plus}
                  variante="secondaire"
                  taille="lg"
                  libelle={traduire("Augmenter")}
                  disabled={valeur >= max}
                  onClick={() => onChange(valeur + 1)}
                />
              </span>
            )}
          </ChampDe>
        )}
        {personnes.length > 0 && (
          <Champ groupe libelle={traduire("Réalisé par")}>
            <ChoixRapides
              options={personnes.map(({ _id, nom: personne }) => ({ libelle: personne, valeur: _id }))}
              actif={intervenantId}
              onChoisir={(id) => formulaire.changer({ intervenantId: id === intervenantId ? undefined : id })}
            />
          </Champ>
        )}
        {remise && (
          <Champ
            groupe
            libelle={traduire("Remise sur cet article")}
            aide={
              taux
                ? traduire(
                    "{montant} de remise : la ligne revient à {net}. Motif et validation comme pour toute remise.",
                    { montant: formaterMontant(montant), net: formaterMontant(total - montant) },
                  )
                : traduire("Elle vaut pour cet article seul, et part avec lui s’il est annulé ou rendu.")
            }
          >
            <ChoixRapides
              options={TAUX_REMISE_ARTICLE.map((valeur) => ({ libelle: `${valeur} %`, valeur }))}
              actif={taux}
              onChoisir={(choisi) => formulaire.changer({ taux: choisi === taux ? 0 : choisi })}
            />
          </Champ>
        )}
      </CadreFormulaire>
    </Fenetre>
  );
}
