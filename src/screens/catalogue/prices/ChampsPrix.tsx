/*
 * Provides the inputs of a bulk price change: the filters that pick the articles, and the
 * direction, amount, rounding and scope of the change. The two halves keep their values
 * differently. The filters are controlled by the caller, which receives each edit as a partial
 * object, while the change itself lives in a Formulaire whose values extend ChangementPrix.
 */
import { TrendingDown, TrendingUp } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, symboleDevise } from "@/core/settings/formats";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";
import { OptionsCategories } from "@/dialogs/categories/OptionsCategories";
import type { ChangementPrix } from "@/domain/catalogue/changementPrix";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useValeurs } from "@/ui/forms/useFormulaire";

/**
 * Multiples offered for rounding. The step of 1 is named in words, after the cent if the currency
 * has decimals and the franc if not, and the others are shown as amounts. A select turns values
 * into strings, hence the Number call on change. A starting arrondi should be one of these, or the
 * list would show another step than the form holds.
 */
const PAS_ARRONDI = [1, 5, 25, 50, 100];

/**
 * No value can be stored under articles; the key exists so that an error can be attached to that
 * name.
 */
export interface SaisiePrix extends ChangementPrix {
  /** Only for what is wrong with the ticked articles. */
  articles?: undefined;
}

/**
 * An empty categorieId stands for all categories, as in the first option of the list.
 */
export interface FiltrePrix {
  categorieId: string;
  nom: string;
}

export function FiltresPrix({
  filtre,
  onChange,
}: {
  filtre: FiltrePrix;
  /**
   * Gets only the field that changed, so the caller must merge it into the filter it holds or the
   * other one is lost.
   */
  onChange: (changement: Partial<FiltrePrix>) => void;
}) {
  return (
    <div className="deux-champs">
      <Champ libelle={traduire("Catégorie")}>
        <ListeDeroulante
          value={filtre.categorieId}
          onChange={({ target }) => onChange({ categorieId: target.value })}
        >
          <option value="">{traduire("Toutes les catégories")}</option>
          <OptionsCategories />
        </ListeDeroulante>
      </Champ>
      <Champ libelle={traduire("Nom contenant")} aide={traduire("Facultatif : « ciment », « fer ».")}>
        <SaisieTexte
          valeur={filtre.nom}
          onChange={(nom) => onChange({ nom })}
          placeholder={traduire("Ex. : ciment")}
        />
      </Champ>
    </div>
  );
}

export function ChampsChangement({ de }: { de: Formulaire<SaisiePrix> }) {
  // The unit decides which input is shown, but both write to the same valeur. Changing the unit
  // sends unite alone, so a typed 10 goes from 10 % to an amount of 10. In the percentage input a
  // 0 is shown as empty, and clearing the field stores 0, which keeps valeur a number.
  const unite = useValeurs(de, (valeurs) => valeurs.unite);
  const gros = useValeurs(de, (valeurs) => valeurs.gros);
  return (
    <>
      <div className="grid items-start gap-4 sm:grid-cols-[auto_1fr_auto]">
        <ChampDe de={de} nom="sens" libelle={traduire("Sens")} groupe>
          {({ valeur, onChange }) => (
            <GroupeChoix
              libelle={traduire("Sens")}
              valeur={valeur}
              onChoisir={onChange}
              options={[
                { id: "hausse", libelle: traduire("Hausse"), icone: TrendingUp },
                { id: "baisse", libelle: traduire("Baisse"), icone: TrendingDown },
              ]}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="valeur" libelle={traduire("Valeur du changement")} groupe>
          {({ valeur, onChange }) => (
            <span className="flex gap-2">
              {unite === "%" ? (
                <SaisieDecimale
                  aria-label={traduire("Valeur du changement")}
                  placeholder="0"
                  valeur={valeur || undefined}
                  onChange={(pourcent = 0) => onChange(pourcent)}
                  decimales={2}
                  className="flex-1"
                />
              ) : (
                <SaisieSomme
                  aria-label={traduire("Valeur du changement")}
                  valeur={valeur}
                  onChange={onChange}
                  suffixe=""
                  className="flex-1"
                />
              )}
              <GroupeChoix
                libelle={traduire("Unité du changement")}
                valeur={unite}
                onChoisir={(choisie) => de.changer({ unite: choisie })}
                options={[
                  { id: "%", libelle: "%" },
                  { id: "F", libelle: symboleDevise() },
                ]}
              />
            </span>
          )}
        </ChampDe>
        <ChampDe de={de} nom="arrondi" libelle={traduire("Arrondi")}>
          {({ valeur, onChange }) => (
            <ListeDeroulante value={valeur} onChange={({ target }) => onChange(Number(target.value))}>
              {PAS_ARRONDI.map((pas) => (
                <option key={pas} value={pas}>
                  {pas > 1
                    ? formaterMontant(pas)
                    : deviseEtablissement().decimales
                      ? traduire("Au centime")
                      : traduire("Au franc")}
                </option>
              ))}
            </ListeDeroulante>
          )}
        </ChampDe>
      </div>
      <InterrupteurAide
        titre={traduire("Aussi les prix de gros et les lots")}
        aide={traduire("Prix de demi-gros, de gros, des packs et cartons.")}
        actif={gros}
        onChange={(suivent) => de.changer({ gros: suivent })}
      />
    </>
  );
}
