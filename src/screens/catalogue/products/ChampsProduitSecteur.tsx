/*
 * Draws the product fields that depend on the trade: three whole numbers and the medicine sheet.
 * The numbers share one component and differ in their limit, unit and quick values. The sheet
 * edits a single nested object, so each of its inputs sends back that whole object with one part
 * changed. Its suggestions come from the molecules already entered in the catalogue and from a
 * fixed list of forms. Nothing is stored here: what is typed goes into the form received as a
 * prop.
 */
import type { ReactNode } from "react";
import type { DonneesSante, Produit } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { memoriser } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { libelleDuree } from "@/core/settings/fuseaux";
import { FORMES_GALENIQUES, LISTES_MEDICAMENTS, type ListeMedicament } from "@/domain/catalogue/medicaments";
import type { SaisieProduit } from "@/domain/catalogue/produitSaisi";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";

type De = { de: Formulaire<SaisieProduit> };

/**
 * The name is limited to these three keys because the shared component treats the value as a whole
 * number that may be undefined.
 */
interface ProprietesNombre extends De {
  nom: "duree" | "parc" | "garantieMois";
  libelle: string;
  aide: string;
  max: number;
  suffixe?: string;
  /** Usual values, and how each is written. */
  rapides?: readonly number[];
  ecrire?: (n: number) => string;
}

/**
 * What isn't named in the parameters (form, key, label, help) goes to ChampDe as it is, and the
 * label also names the input for screen readers. Typing and quick values write the same form
 * value. Choosing the active quick value again clears it: with 60 set, a tap on 60 gives
 * undefined, which is how a field becomes empty again without the keyboard. Without quick values
 * the list of options is empty.
 */
const ChampNombre = ({ max, suffixe, rapides = [], ecrire = String, ...champ }: ProprietesNombre) => (
  <ChampDe groupe {...champ}>
    {({ valeur, onChange }) => (
      <div className="flex flex-wrap items-center gap-2">
        <SaisieDecimale
          aria-label={champ.libelle}
          decimales={0}
          max={max}
          valeur={valeur}
          onChange={onChange}
          suffixe={suffixe}
          className="w-36"
        />
        <ChoixRapides
          actif={valeur}
          onChoisir={(n) => onChange(n === valeur ? undefined : n)}
          options={rapides.map((n) => ({ libelle: ecrire(n), valeur: n }))}
        />
      </div>
    )}
  </ChampDe>
);

/**
 * The limit is in minutes, so 720 allows up to 12 hours. The quick values are stored in minutes
 * too; libelleDuree only changes how they are written on the buttons.
 */
export const ChampDuree = ({ de }: De) => (
  <ChampNombre
    de={de}
    nom="duree"
    libelle={traduire("Durée de la prestation")}
    aide={traduire("Pour la prise de rendez-vous ; vide : article vendu sans rendez-vous.")}
    max={720}
    suffixe={traduire("minutes")}
    rapides={[30, 45, 60, 90, 120, 180, 240]}
    ecrire={libelleDuree}
  />
);

export const ChampParc = ({ de }: De) => (
  <ChampNombre
    de={de}
    nom="parc"
    libelle={traduire("Quantité en location")}
    aide={traduire(
      "Matériel loué (chaises, bâches, vaisselle) : le nombre que vous possédez. Les devis montrent ce qui reste libre à leurs dates.",
    )}
    max={999_999}
  />
);

/**
 * Counted in months: the limit of 120 is ten years, and the quick value 24 is two.
 */
export const ChampGarantie = ({ de }: De) => (
  <ChampNombre
    de={de}
    nom="garantieMois"
    libelle={traduire("Garantie")}
    aide={traduire(
      "Imprimée sur le ticket avec sa date de fin ; retrouvée par le numéro de série ou l’IMEI. Vide : sans garantie.",
    )}
    max={120}
    suffixe={traduire("mois")}
    rapides={[3, 6, 12, 24]}
    ecrire={(n) => traduire("{n} mois", { n })}
  />
);

/**
 * The text is its own id, so choosing a suggestion puts the same words in the field as typing
 * them. The texts given must therefore be distinct.
 */
const propositions = (textes: readonly string[]) => textes.map((libelle) => ({ id: libelle, libelle }));

/**
 * A missing or empty molecule becomes an empty array, which flatMap drops. The Set removes exact
 * duplicates only, so two spellings of one molecule give two suggestions. The sort works on the
 * fresh array and leaves the catalogue untouched.
 */
const moleculesConnues = memoriser((produits: readonly Produit[]) =>
  propositions([...new Set(produits.flatMap(({ sante }) => sante?.dci || []))].sort(comparerFrancais)),
);
const FORMES = propositions(FORMES_GALENIQUES);

/** What a pharmacy knows of a medicine. */
export function FicheMedicament({ de }: De) {
  const { produits } = useListes();
  return (
    <ChampDe
      groupe
      de={de}
      nom="sante"
      libelle={traduire("Fiche du médicament")}
      aide={traduire(
        "Vente à la plaquette ou au comprimé : prenez le comprimé comme article, et ajoutez la plaquette et la boîte comme unités de vente (prix du commerce).",
      )}
    >
      {({ valeur, onChange }) => {
        // The form value is replaced as a whole, so the old parts have to be copied first: without
        // that, typing a dosage would erase the molecule. A part set to undefined overrides the
        // copied one, which is how going back to the empty option removes the list. The value
        // itself must already be an object, since its parts are read without a check.
        const changer = (changement: DonneesSante) => onChange({ ...valeur, ...changement });
        return (
          <Cadre>
            <Champ
              libelle={traduire("DCI (dénomination commune)")}
              aide={traduire("Pour chercher par la molécule et proposer les génériques.")}
            >
              <SaisieProposee
                valeur={valeur.dci ?? ""}
                onChange={(dci) => changer({ dci })}
                propositions={moleculesConnues(produits)}
                maxLength={80}
                placeholder={traduire("Ex. : Paracétamol")}
              />
            </Champ>
            <Champ libelle={traduire("Dosage")}>
              <SaisieTexte
                valeur={valeur.dosage ?? ""}
                onChange={(dosage) => changer({ dosage })}
                maxLength={40}
                placeholder={traduire("Ex. : 500 mg")}
              />
            </Champ>
            <Champ libelle={traduire("Forme")}>
              <SaisieProposee
                valeur={valeur.forme ?? ""}
                onChange={(forme) => changer({ forme })}
                propositions={FORMES}
                maxLength={40}
              />
            </Champ>
            <Champ
              libelle={traduire("Délivrance")}
              aide={traduire("Listes I et II, stupéfiants : sur ordonnance, inscrits à l’ordonnancier.")}
            >
              <ListeDeroulante
                value={valeur.liste ?? ""}
                onChange={({ target }) => changer({ liste: (target.value as ListeMedicament) || undefined })}
              >
                <option value="">{traduire("Sans ordonnance")}</option>
                {Object.entries(LISTES_MEDICAMENTS).map(([liste, libelle]) => (
                  <option key={liste} value={liste}>
                    {libelle}
                  </option>
                ))}
              </ListeDeroulante>
            </Champ>
          </Cadre>
        );
      }}
    </ChampDe>
  );
}

const Cadre = ({ children }: { children: ReactNode }) => (
  <div className="grid gap-4 rounded-xl border border-trait p-3 sm:grid-cols-2">{children}</div>
);
