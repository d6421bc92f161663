/*
 * Edits the time zone, the currency and the way amounts are written, with a sample amount that
 * follows the form. The parts share the form `de`: each reads the values it needs and writes its
 * changes back, so picking a currency shows at once in the format fields and the sample. The saved
 * settings serve as the point of comparison for the warning about amounts already recorded.
 */
import { useState } from "react";
import type { FormatDevise } from "@/core/data/documents/parametres";
import { localeCourante, traduire } from "@/core/i18n/traduire";
import { DEVISES_PROPOSEES, FUSEAUX, libelleDecalageFuseau } from "@/core/settings/choixEtablissement";
import { type Devise, facteurDevise, resoudreDevise } from "@/core/settings/devises";
import { formaterMontantDevise } from "@/core/settings/montants";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ListeDeroulante, SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { choisirDevise, type ProprietesFiche, useDeviseFiche } from "./formulaireFiche";

/**
 * The value of the list's last option, which stands for any code that isn't proposed. It is never
 * stored as a currency, and no proposed currency may have it as its id.
 */
const AUTRE = "autre";

/** An amount that shows where the thousands and the sub-unit stand. */
const montantExemple = (devise: Devise) => {
  // Amounts are counted in sub-units, so the sample is multiplied by the factor: with a factor of
  // 100, 1250.5 becomes 125050. A currency without decimals takes 1250 as it is, because half a
  // unit could not be written.
  const facteur = facteurDevise(devise);
  return devise.decimales ? 1250.5 * facteur : 1250;
};

export function CarteDevise({ de }: ProprietesFiche) {
  // What is saved, where `devise` and `code` are what the form holds now.
  const { monnaie } = useReglagesCourants();
  const devise = useDeviseFiche({ de });
  const code = useValeurs(de, (valeurs) => valeurs.devise);
  // The warning appears when the code or the number of decimals differs from the saved ones, as
  // either changes what a recorded number stands for: 125050 reads as 1250.50 with two decimals
  // and as 125050 with none. A new symbol or position changes only the writing and gives no
  // warning.
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Fuseau horaire et devise")}
        sousTitre={traduire("Heures des tickets et des rapports, monnaie des montants")}
      />
      <div className="flex flex-col gap-4 p-4">
        <div className="grid gap-4 sm:grid-cols-2">
          <ChoixFuseau de={de} />
          <ChoixDevise de={de} />
        </div>
        <FormatMontants de={de} />
        <div>
          <span className="intitule">{traduire("Aperçu")}</span>
          <p className="text-petit text-encre-2">
            <strong className="chiffres text-lg text-encre">
              {formaterMontantDevise(montantExemple(devise), devise, localeCourante())}
            </strong>{" "}
            {traduire("sur les tickets, la caisse et les rapports")}
          </p>
        </div>
        {(code !== monnaie.code || devise.decimales !== monnaie.decimales) && (
          <Encart ton="alerte">
            {traduire(
              "Les montants déjà enregistrés (prix de la carte, ventes, caisse) ne sont pas convertis. Changez de devise avant les premières ventes, puis revoyez les prix.",
            )}
          </Encart>
        )}
      </div>
    </CadreCarte>
  );
}

/**
 * Also used for a zone outside the proposed ones, so it asks for no more than an id and a label.
 */
const enOption = ({ id, libelle }: (typeof FUSEAUX)[number]) => (
  <option key={id} value={id}>
    {`${libelle} (${libelleDecalageFuseau(id)})`}
  </option>
);

function ChoixFuseau({ de }: ProprietesFiche) {
  // Asking the platform for thirty offsets takes long enough to be felt under the keys.
  const [options] = useState(() => FUSEAUX.map(enOption));
  // A zone in the form that isn't among the proposed ones gets an option of its own, with its id
  // as label. Without it the list would have no option for the current value. Only this one offset
  // is worked out while rendering; the others come from the state above.
  return (
    <ChampDe de={de} nom="fuseau" libelle={traduire("Fuseau horaire")}>
      {(champ) => (
        <SaisieListe {...champ}>
          {!FUSEAUX.some(({ id }) => id === champ.valeur) &&
            enOption({ id: champ.valeur, libelle: champ.valeur })}
          {options}
        </SaisieListe>
      )}
    </ChampDe>
  );
}

function ChoixDevise({ de }: ProprietesFiche) {
  const code = useValeurs(de, ({ devise }) => devise);
  // Worked out from the form at each render, with no state to keep in step. While the code isn't a
  // proposed one, the list stands on `AUTRE` and the free field shows. As soon as the letters
  // typed there make up a proposed code, the list takes it over and the field goes.
  const connue = DEVISES_PROPOSEES.find(({ id }) => id === code);
  // `choisirDevise` prepares the form changes for a new code. Choosing `AUTRE` clears the code, to
  // be typed by hand.
  const choisir = (choisie: string) => de.changer(choisirDevise(choisie === AUTRE ? "" : choisie));
  // The order of the steps in the free field matters. Capitals come first, since the filter would
  // drop small letters, and the cut comes last, so that removed characters don't count: "us-d1x"
  // becomes "US-D1X", then "USDX", then "USD".
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <Champ libelle={traduire("Devise")} aide={connue?.pays}>
        <ListeDeroulante value={connue ? code : AUTRE} onChange={({ target }) => choisir(target.value)}>
          {DEVISES_PROPOSEES.map(({ id, libelle }) => (
            <option key={id} value={id}>
              {libelle}
            </option>
          ))}
          <option value={AUTRE}>{traduire("Autre devise (code ISO)…")}</option>
        </ListeDeroulante>
      </Champ>
      {!connue && (
        <ChampDe de={de} nom="devise" libelle={traduire("Code de la devise")}>
          {({ valeur, onChange }) => (
            <SaisieTexte
              valeur={valeur}
              onChange={(texte) =>
                onChange(
                  texte
                    .toUpperCase()
                    .replace(/[^A-Z]/g, "")
                    .slice(0, 3),
                )
              }
              placeholder="QAR"
              autoCapitalize="characters"
            />
          )}
        </ChampDe>
      )}
    </div>
  );
}

/** What the establishment writes otherwise than its currency has it; the currency's own value is no choice of its own. */
function FormatMontants({ de }: ProprietesFiche) {
  // Holds only the establishment's own choices; a field left undefined follows the currency.
  const format = useValeurs(de, ({ formatDevise }) => formatDevise);
  // The currency resolved from its code alone, without those choices, so it shows what applies
  // when nothing is chosen.
  const propre = resoudreDevise(useValeurs(de, ({ devise }) => devise));
  // For a currency with two decimals, picking 0 stores 0, while picking 2 stores undefined. The
  // field then follows the currency again, also when another one is picked later.
  const changer = <C extends "position" | "decimales">(champ: C, valeur: FormatDevise[C]) =>
    de.changer({ formatDevise: { ...format, [champ]: valeur === propre[champ] ? undefined : valeur } });
  // The lists fall back with `??`, because 0 decimals is a real choice that `||` would drop.
  // `Number` is needed as well: a select gives text, and "2" would never equal the currency's own
  // 2. The symbol is stored as typed, without that comparison, and the currency's own shows as the
  // placeholder.
  return (
    <div className="grid gap-4 sm:grid-cols-3">
      <Champ libelle={traduire("Symbole")}>
        <SaisieTexte
          valeur={format.symbole ?? ""}
          onChange={(symbole) => de.changer({ formatDevise: { ...format, symbole } })}
          maxLength={6}
          placeholder={propre.symbole}
        />
      </Champ>
      <Champ libelle={traduire("Position du symbole")}>
        <ListeDeroulante
          value={format.position ?? propre.position}
          onChange={({ target }) => changer("position", target.value as Devise["position"])}
        >
          <option value="avant">{traduire("Avant le montant")}</option>
          <option value="apres">{traduire("Après le montant")}</option>
        </ListeDeroulante>
      </Champ>
      <Champ libelle={traduire("Décimales")}>
        <ListeDeroulante
          value={format.decimales ?? propre.decimales}
          onChange={({ target }) => changer("decimales", Number(target.value))}
        >
          <option value={0}>{traduire("Aucune (montants entiers)")}</option>
          <option value={2}>{traduire("2 (centimes)")}</option>
          <option value={3}>{traduire("3 (millimes)")}</option>
        </ListeDeroulante>
      </Champ>
    </div>
  );
}
