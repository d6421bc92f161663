/*
 * Draws the card for VAT and for the details printed on receipts, all bound to the unsaved values
 * of the form `de`. The country chosen in the form supplies the suggested labels, the name of the
 * trade register and the phone example, so they change before anything is saved. When VAT is
 * switched on, a second component adds the rate, a worked example in the form's currency and
 * shortcuts for common rates.
 */
import { traduire } from "@/core/i18n/traduire";
import { facteurDevise } from "@/core/settings/devises";
import { formaterPourcentage } from "@/core/settings/formats";
import { espacesInsecables, formaterMontantDevise } from "@/core/settings/montants";
import { exempleTelephone } from "@/core/settings/numerosTelephone";
import { paysParCode, registrePays } from "@/core/settings/pays";
import { partTva } from "@/domain/orders/contenuTicket";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { type ProprietesFiche, useDeviseFiche } from "./formulaireFiche";

/** A bill that people can picture, in whole units of the currency. */
const ADDITION_EXEMPLE = 10_000;
/**
 * In percent, like the rate field. It is offered as a second shortcut after the country's own
 * rate, except when that rate is already 18, which would give two choices with the same value.
 */
const TAUX_COURANT = 18;

/**
 * The VAT switch sends only `tva` to the form. Switching it off takes the rate field off the
 * screen without writing a new `taux`.
 */
export function CarteTvaMentions({ de }: ProprietesFiche) {
  const tva = useValeurs(de, (valeurs) => valeurs.tva);
  const pays = useValeurs(de, (valeurs) => paysParCode(valeurs.pays));
  // The identifier field shows capitals through styling alone, which leaves the typed text as it
  // was, so the label of the number field needs its own conversion: " niu " gives "Numéro NIU". A
  // field with only spaces becomes empty here, and the label falls back on the country's
  // identifier.
  const libelle = useValeurs(de, (valeurs) => valeurs.identifiant.trim().toUpperCase());
  const registre = registrePays(pays);
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("TVA et mentions des tickets")}
        sousTitre={traduire("Tickets de caisse et rapports Z")}
      />
      <div className="flex flex-col gap-5 p-4">
        <InterrupteurAide
          titre={traduire("Facturer la TVA")}
          aide={traduire("Les tickets indiquent la TVA comprise dans le prix et le total hors taxes.")}
          actif={tva}
          onChange={(actif) => de.changer({ tva: actif })}
        />
        {tva && <TauxTva de={de} />}
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampDe
            de={de}
            nom="identifiant"
            libelle={traduire("Libellé de l’identifiant fiscal")}
            aide={traduire("Celui du pays : {libelle}.", { libelle: pays.identifiant })}
          >
            {(champ) => (
              <SaisieTexte {...champ} maxLength={20} placeholder={pays.identifiant} className="uppercase" />
            )}
          </ChampDe>
          <ChampDe
            de={de}
            nom="niu"
            libelle={traduire("Numéro {identifiant}", { identifiant: libelle || pays.identifiant })}
          >
            {(champ) => <SaisieTexte {...champ} maxLength={20} className="uppercase" />}
          </ChampDe>
          <ChampDe de={de} nom="rccm" libelle={registre.sigle} aide={registre.libelle}>
            {(champ) => <SaisieTexte {...champ} maxLength={40} className="uppercase" />}
          </ChampDe>
          <ChampDe
            de={de}
            nom="mention"
            libelle={traduire("Mention en pied de ticket")}
            aide={traduire("Facultatif, 120 caractères au plus.")}
          >
            {(champ) => (
              <SaisieTexte
                {...champ}
                maxLength={120}
                placeholder={traduire("Ex. : Ouvert tous les jours de 8 h à 22 h")}
              />
            )}
          </ChampDe>
          <ChampDe
            de={de}
            nom="adresse"
            libelle={traduire("Adresse")}
            aide={traduire("En tête des tickets, devis et factures.")}
          >
            {(champ) => (
              <SaisieTexte
                {...champ}
                id="fiche-adresse"
                aria-label={traduire("Adresse de l’établissement")}
                maxLength={120}
                placeholder={traduire("Ex. : Avenue de l’Indépendance, centre-ville")}
              />
            )}
          </ChampDe>
          <ChampDe de={de} nom="telephone" libelle={traduire("Téléphone")}>
            {(champ) => (
              <SaisieTexte
                {...champ}
                id="fiche-telephone"
                aria-label={traduire("Téléphone de l’établissement")}
                type="tel"
                maxLength={30}
                placeholder={exempleTelephone(pays.code)}
              />
            )}
          </ChampDe>
        </div>
        <Encart>
          {`${traduire("Les prix de vente sont taxes comprises : la TVA est la part du montant payé qui revient à l'État.")} ${traduire("Vérifiez votre régime (TVA, impôt libératoire…) et les mentions obligatoires avec votre comptable.")}`}
        </Encart>
      </div>
    </CadreCarte>
  );
}

function TauxTva({ de }: ProprietesFiche) {
  // A rate of zero or an empty one hides the example. The `!!` in front of it matters: a bare 0
  // would be passed on as the help text, and React prints the number 0 where it leaves out false.
  const taux = useValeurs(de, (valeurs) => valeurs.taux);
  const pays = useValeurs(de, (valeurs) => paysParCode(valeurs.pays));
  const devise = useDeviseFiche({ de });
  // Amounts are scaled by the currency's factor before they are computed or formatted: 10,000
  // stays 10,000 with a factor of 1 and becomes 1,000,000 with a factor of 100. The example speaks
  // of tax contained in the total, so at 18 % a bill of 10,000 holds 10,000 × 18 / 118, about
  // 1,525, and not 1,800.
  const total = ADDITION_EXEMPLE * facteurDevise(devise);
  // Both amounts sit inside a sentence, where an ordinary space between digits could let a line
  // break split the number.
  const ecrire = (montant: number) => espacesInsecables(formaterMontantDevise(montant, devise));
  return (
    <div className="flex flex-col gap-2">
      <ChampDe
        de={de}
        nom="taux"
        libelle={traduire("Taux de TVA (%)")}
        aide={
          !!taux &&
          traduire("Exemple : un ticket de {total} comprend {montant} de TVA.", {
            total: ecrire(total),
            montant: ecrire(partTva(total, taux).montant),
          })
        }
        className="sm:max-w-80"
      >
        {(champ) => <SaisieDecimale {...champ} decimales={2} max={99.99} suffixe="%" />}
      </ChampDe>
      <ChoixRapides
        actif={taux}
        onChoisir={(choisi) => de.changer({ taux: choisi })}
        options={[
          { libelle: `${formaterPourcentage(pays.tva)} · ${pays.nom}`, valeur: pays.tva },
          ...(pays.tva === TAUX_COURANT
            ? []
            : [{ libelle: formaterPourcentage(TAUX_COURANT), valeur: TAUX_COURANT }]),
        ]}
      />
    </div>
  );
}
