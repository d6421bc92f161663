/*
 * Edits the mixer settings of a product inside a form that is shared with the rest of the dialog.
 * A switch opens the choice of bottles and the way the mixer is counted; a number of its own is
 * asked for only when it is counted apart. For a product that exists already, a second block
 * treats it as a bottle and lists the mixers it gives. Each field writes straight into the form,
 * and nothing is saved here.
 */
import type { Produit } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { diluantsComprisParDefaut, droitsDiluants } from "@/domain/orders/diluants";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { ChoixBouteilles } from "./ChoixBouteilles";
import type { SaisieDiluant } from "./produitStock";

interface Proprietes {
  de: Formulaire<SaisieDiluant>;
  /**
   * Undefined while the product has no document yet: the choice of bottles then gets no id, and
   * the block of mixers that the bottle gives is left out.
   */
  produit: Produit | undefined;
}

/** Soft drinks that come with the bottles of a bar: which bottles one goes with, how many a bottle includes. */
export function SectionDiluants({ de, produit }: Proprietes) {
  // Switching this off only hides the fields below. The bottles and the number stay in the form
  // and come back with the switch; diluantSaisi leaves them out of the save as long as it is off.
  const estDiluant = useValeurs(de, (valeurs) => valeurs.estDiluant);
  // The form keeps a boolean where GroupeChoix works with ids, so true is shown as "part" and
  // false as "commun".
  const aPart = useValeurs(de, (valeurs) => valeurs.aPart);
  return (
    <>
      <InterrupteurAide
        titre={traduire("C’est un diluant")}
        aide={traduire(
          "Soda ou jus donné avec les bouteilles : servi compris, il sort à 0 F et s’affiche « # » au bar, sur les bons et dans les ventes.",
        )}
        actif={estDiluant}
        onChange={(actif) => de.changer({ estDiluant: actif })}
      />
      {estDiluant && (
        <>
          <ChampDe
            groupe
            de={de}
            nom="liqueurs"
            libelle={traduire("Bouteilles qui prennent ce diluant")}
            aide={traduire("Laissez de côté celles qui n’en prennent pas (Martini, Baileys…).")}
          >
            {(champ) => <ChoixBouteilles {...champ} diluantId={produit?._id} />}
          </ChampDe>
          <GroupeChoix
            libelle={traduire("Compte du diluant")}
            valeur={aPart ? "part" : "commun"}
            onChoisir={(choix) => de.changer({ aPart: choix === "part" })}
            options={[
              {
                id: "commun",
                libelle: traduire("Parmi les diluants compris"),
                detail: traduire("{n} par bouteille, au choix du client", { n: diluantsComprisParDefaut }),
              },
              {
                id: "part",
                libelle: traduire("À part"),
                detail: traduire("Un nombre propre, en plus (un Fruitas avec chaque vodka)"),
              },
            ]}
            className="grid-cols-1 sm:grid-cols-2"
          />
          {aPart && (
            <ChampDe de={de} nom="nombre" libelle={traduire("Nombre par bouteille")}>
              {(champ) => <SaisieDecimale {...champ} decimales={0} max={10} />}
            </ChampDe>
          )}
        </>
      )}
      {produit && <DiluantsRecus de={de} bouteille={produit} />}
    </>
  );
}

/**
 * Takes the mixers from the lists, not from the form, so a choice of bottles made above doesn't
 * show here until it is saved. For diluantsCompris, empty means the default and 0 means none from
 * the pool: a plain falsy check would mix up the two.
 */
function DiluantsRecus({ de, bouteille }: { de: Formulaire<SaisieDiluant>; bouteille: Produit }) {
  const { produits } = useListes();
  // With none included the pool would be left out, and its size couldn't be set again.
  const droits = droitsDiluants({ _id: bouteille._id }, produits);
  if (!droits) return null;
  // The mixers in commun share one number per bottle, while each in aPart brings its own. The
  // number field depends on commun alone: a bottle that only gives a Fruitas counted apart shows
  // its name and number, but no field.
  const { commun, aPart } = droits;
  return (
    <div className="flex flex-col gap-3 rounded-xl border border-trait p-3.5 text-petit">
      <div>
        <p className="font-medium">{traduire("Cette bouteille donne des diluants")}</p>
        <p className="text-encre-2">
          {joindre(
            commun.diluants.map(({ nom }) => nom).join(", "),
            ...aPart.map(({ produit: { nom }, nombre }) =>
              traduire("{nom} : {n} à part", { nom, n: nombre }),
            ),
          )}
        </p>
      </div>
      {commun.diluants.length > 0 && (
        <ChampDe
          de={de}
          nom="diluantsCompris"
          libelle={traduire("Diluants compris par bouteille")}
          aide={traduire("Vide : {n}. 0 : seulement ceux comptés à part.", { n: diluantsComprisParDefaut })}
        >
          {(champ) => (
            <SaisieDecimale
              {...champ}
              decimales={0}
              max={20}
              placeholder={String(diluantsComprisParDefaut)}
            />
          )}
        </ChampDe>
      )}
    </div>
  );
}
