/*
 * Shows what an article costs, what its selling price leaves, and quick choices of a price for a
 * wished margin. The cost section is drawn only for roles that may see costs, while the price
 * field is a component of its own that asks for no role. Cost and price live in the form, so the
 * margin follows each change of either. With TVA on, the cost is held without tax and the price
 * with it, and the tax comes off the price before the two are compared.
 */
import { useState } from "react";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { ChampCout } from "@/dialogs/articles/ChampsArticleStock";
import {
  calculerMarge,
  prixHorsTaxe,
  prixVenteConseille,
  type QualiteMarge,
  qualiteMarge,
} from "@/domain/stock/marges";
import { uniteAccordee } from "@/domain/stock/unites";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { Ton } from "@/ui/theme/classes";
import type { SaisieProduitStock } from "./produitStock";

/**
 * Fractions, not percentages: prixVenteConseille gets 0.25 as it stands, and only the label turns
 * it into « 25 % ».
 */
const MARGES_CIBLES = [0.2, 0.25, 0.3, 0.4, 0.5];
/**
 * The Record type makes TypeScript ask for a tone when QualiteMarge gains a level. A loss never
 * gets as far as this table: a negative amount is shown as danger before qualiteMarge is called.
 */
const TONS_MARGE: Readonly<Record<QualiteMarge, Ton>> = {
  faible: "danger",
  correcte: "alerte",
  bonne: "succes",
};

/**
 * For display only, since it rounds to a whole number: a rate of 0.375 reads 38.
 */
const pourcent = (taux: number) => Math.round(taux * 100);

interface Proprietes {
  de: Formulaire<SaisieProduitStock>;
  articleId: string | undefined;
}

/** What an article costs and what its price leaves, for those who may know. */
export function SectionPrixMarge({ de, articleId }: Proprietes) {
  const voit = voitCouts(useRole());
  // The rate may be set while tva is off. Marge then gets 0 instead of taux, and it also takes 0
  // as the sign not to mention tax in its label.
  const { tva, taux } = useReglagesCourants().fiscalite;
  // Looked up once, when the section mounts, so a delivery that arrives while the form stands open
  // doesn't change the help text. A line counts as soon as its cost is defined, even at 0.
  const [recu] = useState(() =>
    donneesLocales
      .getState()
      .mouvements.some(
        ({ nature, lignes }) =>
          nature === "reception" &&
          lignes.some((ligne) => ligne.articleId === articleId && ligne.cout !== undefined),
      ),
  );
  // Has to stay below the hooks: React needs the same hooks in the same order at each render, also
  // when the role changes.
  if (!voit) return null;
  return (
    <SectionFormulaire titre={traduire("Prix d’achat et marge")}>
      <ChampCout
        de={de}
        libelle={(unite) =>
          tva
            ? traduire("Prix d'achat hors taxe par {unite}", { unite })
            : traduire("Prix d'achat par {unite}", { unite })
        }
        aide={
          recu
            ? traduire(
                "Coût moyen des achats. Modifié, il vaut à partir de maintenant ; les prochaines réceptions feront la moyenne avec lui.",
              )
            : tva
              ? traduire("Sans la TVA, que vous récupérez : ce que l’article vous coûte vraiment.")
              : traduire("Ce que vous payez au fournisseur.")
        }
      />
      <Marge de={de} tauxTva={tva ? taux : 0} />
    </SectionFormulaire>
  );
}

/** What the till asks for one. */
export const ChampPrixVente = ({ de }: Pick<Proprietes, "de">) => (
  <ChampDe
    de={de}
    nom="prix"
    libelle={traduire("Prix de vente")}
    aide={
      useReglagesCourants().fiscalite.tva
        ? traduire("TVA comprise, tel qu’affiché à la caisse.")
        : traduire("Tel qu’affiché à la caisse.")
    }
  >
    {(champ) => <SaisieSomme {...champ} />}
  </ChampDe>
);

function Marge({ de, tauxTva }: { de: Formulaire<SaisieProduitStock>; tauxTva: number }) {
  const prix = useValeurs(de, (valeurs) => valeurs.prix);
  const cout = useValeurs(de, (valeurs) => valeurs.cout);
  // Asks for the form of the unit that goes with one, as the margin is given for a single unit.
  const unite = uniteAccordee(
    useValeurs(de, (valeurs) => valeurs.unite),
    1,
  );
  // Both amounts must be without tax here, or the tax would be counted as profit. When there is no
  // result, the hint to enter both prices takes the place of the margin.
  const marge = calculerMarge(prixHorsTaxe(prix, tauxTva), cout);
  return (
    <>
      <div className="flex flex-wrap items-center justify-between gap-2 rounded-xl bg-surface-2 px-3.5 py-3 text-petit">
        {marge ? (
          <>
            <span>
              {tauxTva
                ? traduire("Marge par {unite}, hors taxe", { unite })
                : traduire("Marge par {unite}", { unite })}
            </span>
            <span className="flex items-center gap-2">
              <Montant
                valeur={Math.round(marge.montant)}
                className={marge.montant < 0 ? "font-semibold text-danger" : "font-semibold"}
              />
              <Pastille ton={marge.montant < 0 ? "danger" : TONS_MARGE[qualiteMarge(marge.taux)]}>
                {traduire("{n} % du prix", { n: pourcent(marge.taux) })}
              </Pastille>
            </span>
          </>
        ) : (
          <span className="text-encre-3">
            {traduire("Saisissez le prix d’achat et le prix de vente : la marge s’affiche ici.")}
          </span>
        )}
      </div>
      {cout > 0 && (
        <Champ groupe libelle={traduire("Fixer le prix de vente pour une marge de")}>
          <ChoixRapides
            actif={prix}
            onChoisir={(voulu) => de.changer({ prix: voulu })}
            options={MARGES_CIBLES.map((cible) => {
              // The choice goes into prix as it is, and prix includes the tax, so the rate is
              // needed here too; without it the margin shown above would fall short of the target.
              // The list is only drawn for a cost above 0.
              const valeur = prixVenteConseille(cout, cible, tauxTva);
              return { valeur, libelle: `${pourcent(cible)} % · ${formaterMontant(valeur)}` };
            })}
          />
        </Champ>
      )}
    </>
  );
}
