/*
 * Draws the discount part of the promotion form, and a preview of prices before and after. The
 * chosen type decides the inputs: a percentage, an amount, or the quantity and price of a bundle,
 * with valeur holding the main figure in each case. remiseSaisie turns the typed values into a
 * discount, and both the bundle sentence and the preview wait for it to return one. Nothing is
 * kept in local state, so the components agree through the shared form alone.
 */
import type { Produit, Promotion, RemisePromotion } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { prixPromotionnel } from "@/domain/offers/promotions";
import {
  articlesConcernes,
  POURCENTAGE_PROPOSE,
  remiseSaisie,
  type SaisiePromotion,
} from "@/domain/offers/saisiePromotion";
import { Encart } from "@/ui/blocks/Encart";
import { Onglets } from "@/ui/blocks/Onglets";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useValeurs } from "@/ui/forms/useFormulaire";

interface Proprietes {
  de: Formulaire<SaisiePromotion>;
}

/**
 * The ids are the values stored in the form's type and compared in the code below, so they must
 * change together. The labels are translated once, when the module loads.
 */
const TYPES = [
  { id: "pourcentage", libelle: traduire("Pourcentage") },
  { id: "montant", libelle: traduire("Montant") },
  { id: "lot", libelle: traduire("Lot (x pour y)") },
] as const;
/**
 * Label and value come from the same number: 20 gives "20 %" and stores 20.
 */
const POURCENTAGES = [10, 15, 20, 25, 30, 50].map((valeur) => ({ libelle: `${valeur} %`, valeur }));

/** A share or an amount off each article, or several for one price. */
export function ChoixRemise({ de }: Proprietes) {
  const type = useValeurs(de, (saisie) => saisie.type);
  return (
    <>
      <Champ libelle={traduire("Type de réduction")} groupe>
        <Onglets
          libelle={traduire("Type de réduction")}
          options={TYPES}
          valeur={type}
          onChange={(choisi) => {
            // The same field means a percentage, an amount or a bundle price depending on the
            // type, so it cannot be carried over: 20 % would turn into an amount of 20. Type and
            // value change in one call, so they stay in step. Without the test, picking the
            // current tab again would wipe what was typed.
            if (choisi !== type)
              de.changer({
                type: choisi,
                valeur: choisi === "pourcentage" ? POURCENTAGE_PROPOSE : undefined,
              });
          }}
          className="w-full"
        />
      </Champ>
      {type === "lot" ? (
        <Lot de={de} />
      ) : (
        <ChampDe
          de={de}
          nom="valeur"
          libelle={traduire("Réduction")}
          aide={type === "montant" && traduire("Montant retiré du prix de chaque article.")}
        >
          {({ valeur, onChange }) =>
            type === "montant" ? (
              <SaisieSomme
                aria-label={traduire("Valeur de la réduction")}
                valeur={valeur}
                onChange={onChange}
              />
            ) : (
              <>
                <SaisieDecimale
                  aria-label={traduire("Valeur de la réduction")}
                  valeur={valeur}
                  onChange={onChange}
                  decimales={0}
                  max={99}
                  suffixe="%"
                />
                <ChoixRapides options={POURCENTAGES} actif={valeur} onChoisir={onChange} className="mt-2" />
              </>
            )
          }
        </ChampDe>
      )}
    </>
  );
}

/**
 * Here valeur is the price of the whole bundle, not an amount taken off.
 */
function Lot({ de }: Proprietes) {
  // Reads the derived discount rather than the raw fields, so the sentence below appears only once
  // the entries make up a bundle.
  const remise = useValeurs(de, remiseSaisie);
  return (
    <div>
      <div className="deux-champs">
        <ChampDe de={de} nom="quantite" libelle={traduire("Nombre d’articles")}>
          {(champ) => (
            <SaisieDecimale
              {...champ}
              aria-label={traduire("Nombre d’articles du lot")}
              decimales={0}
              max={99}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="valeur" libelle={traduire("Prix du lot")}>
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
      </div>
      {remise?.type === "lot" && (
        <p className="mt-2 text-petit font-medium">
          {traduire("{n} articles pour {prix}", {
            n: remise.quantite,
            prix: montantDansPhrase(remise.prix),
          })}
        </p>
      )}
      <p className="mt-2 text-xs leading-4.5 text-encre-3">
        {traduire(
          "Ex. : 3 articles pour 8 000 F. Dès que l’addition compte assez d’articles concernés, commandés pendant la promotion, une remise ramène chaque lot à ce prix ; les plus chers forment le lot, même commandés en plusieurs fois.",
        )}
      </p>
    </div>
  );
}

const EXEMPLES = 3;

/**
 * For a bundle, the price before is multiplied by the quantity so that both sides cover the same
 * articles: 3 articles at 3 000 with a bundle price of 8 000 read 9 000 → 8 000. Other types
 * compare the price of a single article.
 */
const texteExemple = (remise: RemisePromotion, { nom, prix }: Produit): string =>
  remise.type === "lot"
    ? traduire("{n} × {nom} : {avant} → {apres}", {
        n: remise.quantite,
        nom,
        avant: montantDansPhrase(prix * remise.quantite),
        apres: montantDansPhrase(remise.prix),
      })
    : traduire("{nom} : {avant} → {apres}", {
        nom,
        avant: montantDansPhrase(prix),
        apres: montantDansPhrase(prixPromotionnel(prix, remise)),
      });

/** What a few articles will cost. */
export function ApercuPromotion({ de, avant }: Proprietes & { avant?: Promotion }) {
  // The hooks come before the early return, because React needs the same hooks to run in the same
  // order on each render.
  const listes = useListes();
  // Takes all the values, since the sample articles depend on more of the form than the discount.
  const saisie = useValeurs(de, (valeurs) => valeurs);
  const remise = remiseSaisie(saisie);
  if (!remise) return null;
  // A plain function and not a hook, so it may follow the return above. If no article is
  // concerned, the frame is not drawn.
  const exemples = articlesConcernes(saisie, avant, listes, EXEMPLES);
  return (
    exemples.length > 0 && (
      <Encart>{exemples.map((produit) => texteExemple(remise, produit)).join(" · ")}</Encart>
    )
  );
}
