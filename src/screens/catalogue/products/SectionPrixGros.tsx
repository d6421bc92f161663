/*
 * Edits two optional parts of the product form: the wholesale tiers and the packs sold as one.
 * Both sit in a ChampDe bound to the form, which hands its children the current value and an
 * onChange. Edits go back as a new whole value built from the old one, so neighbouring tiers and
 * units must be carried along. CarteUnite keeps no state of its own: it reports a changed unit or
 * a removal to the list, and reads the retail price from the form just to compare it with the
 * pack's price per article.
 */
import { Plus, Trash2 } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { SaisieCodeBarres } from "@/dialogs/articles/ChampCodeBarres";
import type { PalierSaisi, SaisieProduit, UniteSaisie } from "@/domain/catalogue/produitSaisi";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useValeurs } from "@/ui/forms/useFormulaire";

/**
 * Each cle is the property of the prixGros value that the card reads and writes, so it must match
 * the form's field names. The exemple is a placeholder for the quantity field and is never stored
 * as a value.
 */
const PALIERS = [
  { cle: "demiGros", libelle: traduire("Prix de demi-gros (l’unité)"), exemple: "12" },
  { cle: "gros", libelle: traduire("Prix de gros (l’unité)"), exemple: "48" },
] as const;

/**
 * Reaching this count disables the add button. Units already in the form are all still shown, even
 * if there are more.
 */
const UNITES_MAX = 6;

/**
 * The id is the current time in milliseconds written in base 36. The list uses it as React key and
 * to find the unit to replace or remove, so it must differ from the other ids and stay the same
 * while the unit is edited. No price is set, so the price comparison stays hidden until one is
 * entered.
 */
const nouvelleUnite = (): UniteSaisie => ({
  id: `u${Date.now().toString(36)}`,
  nom: traduire("Carton"),
  quantite: 12,
});

type ProprietesSection = { de: Formulaire<SaisieProduit> };

/** Lower prices for resellers or large quantities, and the packs that are sold as one. */
export const SectionPrixGros = ({ de }: ProprietesSection) => (
  <>
    <ChampDe
      groupe
      de={de}
      nom="prixGros"
      libelle={traduire("Prix de gros")}
      aide={traduire(
        "Pour les revendeurs (choisis à la vente) ou à partir d’une quantité ; vides : prix de détail seulement.",
      )}
    >
      {({ valeur, onChange }) => (
        <div className="grid gap-3 sm:grid-cols-2">
          {PALIERS.map(({ cle, libelle, exemple }) => {
            // Takes just the field that was edited and merges it into this tier; the other tier is
            // copied over untouched.
            const changer = (changement: PalierSaisi) => {
              // The tier may still be undefined, which spreads as nothing. A key that is present
              // in the change with the value undefined does overwrite the old one, and that is how
              // a field gets emptied.
              const { prix, aPartirDe } = { ...valeur[cle], ...changement };
              // A tier lasts while either field holds something other than zero. From { prix: 450,
              // aPartirDe: 48 }, emptying the price leaves { prix: undefined, aPartirDe: 48 };
              // emptying the quantity as well turns the whole tier into undefined rather than an
              // object of blanks.
              onChange({ ...valeur, [cle]: prix || aPartirDe ? { prix, aPartirDe } : undefined });
            };
            return (
              <div key={cle} className="flex flex-col gap-3 rounded-xl border border-trait p-3">
                <Champ libelle={libelle}>
                  <SaisieSomme valeur={valeur[cle]?.prix} onChange={(prix) => changer({ prix })} />
                </Champ>
                <Champ libelle={traduire("À partir de (articles)")} aide={traduire("Facultatif.")}>
                  <SaisieDecimale
                    decimales={0}
                    placeholder={exemple}
                    valeur={valeur[cle]?.aPartirDe}
                    onChange={(aPartirDe) => changer({ aPartirDe })}
                  />
                </Champ>
              </div>
            );
          })}
        </div>
      )}
    </ChampDe>
    <ChampDe
      groupe
      de={de}
      nom="unitesVente"
      libelle={traduire("Unités de vente")}
      aide={traduire(
        "Pack, carton… avec leur prix et leur code-barres ; le stock suit le nombre d’articles.",
      )}
    >
      {({ valeur, onChange }) => (
        <div className="flex flex-col gap-3">
          {valeur.map((unite) => (
            <CarteUnite
              key={unite.id}
              de={de}
              unite={unite}
              onChange={(voulue) => onChange(valeur.map((autre) => (autre.id === unite.id ? voulue : autre)))}
              onRetirer={() => onChange(valeur.filter(({ id }) => id !== unite.id))}
            />
          ))}
          <Bouton
            taille="sm"
            icone={Plus}
            disabled={valeur.length >= UNITES_MAX}
            onClick={() => onChange([...valeur, nouvelleUnite()])}
            className="self-start"
          >
            {traduire("Ajouter")}
          </Bouton>
        </div>
      )}
    </ChampDe>
  </>
);

/**
 * The form comes along for reading the retail price. Changes to the unit itself go through
 * onChange, which expects a complete unit with its id unchanged.
 */
interface ProprietesUnite extends ProprietesSection {
  unite: UniteSaisie;
  onChange: (unite: UniteSaisie) => void;
  onRetirer: () => void;
}

/**
 * Shows one pack and, once its figures allow, what an article costs inside it. With a pack of 12
 * at 5500 and a retail price of 500, 5500 / 12 is rounded to 458 and set against 500. The sentence
 * needs at least 2 articles and two prices above zero, which also rules out a division by zero.
 */
function CarteUnite({ de, unite, onChange, onRetirer }: ProprietesUnite) {
  // Subscribes to the retail price alone, so the comparison follows it while it is being typed in
  // another part of the form.
  const detail = useValeurs(de, (valeurs) => valeurs.prix);
  // The defaults serve the calculation when a field is empty. The quantity field is given
  // unite.quantite instead, so an emptied quantity stays empty there and doesn't turn into 0.
  const { nom, quantite = 0, prix = 0 } = unite;
  const changer = (changement: Partial<UniteSaisie>) => onChange({ ...unite, ...changement });
  return (
    <div className="flex flex-col gap-3 rounded-xl border border-trait p-3">
      <div className="deux-champs">
        <Champ libelle={traduire("Nom")}>
          <SaisieTexte valeur={nom} onChange={(saisi) => changer({ nom: saisi })} maxLength={30} />
        </Champ>
        <Champ libelle={traduire("Articles")}>
          <SaisieDecimale
            decimales={0}
            valeur={unite.quantite}
            onChange={(voulue) => changer({ quantite: voulue })}
          />
        </Champ>
        <Champ libelle={traduire("Prix du lot¦conditionnement")}>
          <SaisieSomme valeur={prix} onChange={(voulu) => changer({ prix: voulu })} />
        </Champ>
        <Champ libelle={traduire("Code-barres")}>
          <SaisieCodeBarres
            valeur={unite.codeBarre ?? ""}
            onChange={(code) => changer({ codeBarre: code || undefined })}
          />
        </Champ>
      </div>
      <div className="flex items-center justify-between gap-3">
        <p className="text-petit text-encre-2">
          {quantite >= 2 &&
            prix > 0 &&
            detail > 0 &&
            traduire("Soit {prix} l’article, au lieu de {detail}.", {
              prix: formaterMontant(Math.round(prix / quantite)),
              detail: formaterMontant(detail),
            })}
        </p>
        <BoutonIcone icone={Trash2} libelle={traduire("Retirer {nom}", { nom })} onClick={onRetirer} />
      </div>
    </div>
  );
}
