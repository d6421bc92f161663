/*
 * Collects the options, the quantity and a note for one product, then hands all three to the
 * caller in a single call; nothing is saved here. The choices are lists of ids kept by group id,
 * and each tap replaces the list of one group with what basculer returns. That same record feeds
 * the amount on the button, the state shown beside each group and the check that tells the button
 * what is missing. Whether a choice has run out is worked out again at each render from the lists,
 * apart from what has been chosen.
 */
import { Check } from "lucide-react";
import { useState } from "react";
import type { ChoixOption, GroupeOptions, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { type ChoixFaits, optionsChoisies, verifierOptions } from "@/domain/catalogue/options";
import { choixRetire, estEpuise } from "@/domain/orders/articleCommande";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import { Compteur } from "@/ui/forms/Compteur";
import { Saisie } from "@/ui/forms/Saisie";
import { classes } from "@/ui/theme/classes";
import { usePrixDuMoment } from "./contextePrix";

interface Proprietes {
  produit: Produit;
  /** The choices by id of their group. */
  onAjouter: (choix: ChoixFaits, quantite: number, note: string) => void;
  /**
   * Adding does not call this: once onAjouter has the answer, what becomes of the window is up to
   * the parent.
   */
  onFermer: () => void;
}

/**
 * A choice runs out in two ways: it is withdrawn itself, or the product it serves is sold out.
 */
function choixEpuise(donnees: Collections, choix: ChoixOption): boolean {
  // When no product is found, servi is undefined and choixRetire alone decides, so a choice that
  // leads to no known product does not count as sold out for that reason.
  const servi = indexerParId(donnees.produits).get(choix.produitId ?? "");
  return choixRetire(donnees, choix) || (!!servi && estEpuise(donnees, servi));
}

/** The choices of a group after a tap on one of them. */
function basculer({ max }: GroupeOptions, faits: readonly string[], id: string): readonly string[] {
  // Tested before the limits, so a second tap takes a choice back even in a full group, and even
  // where only one is allowed.
  if (faits.includes(id)) return faits.filter((fait) => fait !== id);
  // A single choice is swapped: with max 1, ["a"] and a tap on "b" give ["b"]. Without this line
  // the next one would refuse "b" until "a" was taken back.
  if (max === 1) return [id];
  // A full group ignores the tap instead of dropping an earlier choice: with max 2, ["a", "b"] and
  // a tap on "c" stay ["a", "b"].
  return faits.length >= max ? faits : [...faits, id];
}

export function FenetreOptionsProduit({ produit, onAjouter, onFermer }: Proprietes) {
  const donnees = useListes();
  // Starts without any key: a group gets one at its first tap, and keeps it with an empty list
  // once its last choice is taken back.
  const [choix, setChoix] = useState<ChoixFaits>({});
  const [quantite, setQuantite] = useState(1);
  const [note, setNote] = useState("");
  // The hook gives a function, applied here to the product. The description shows this price
  // alone, before supplements and quantity.
  const prix = usePrixDuMoment()(produit);
  // Supplements count for each unit, hence the brackets: a price of 1000 with 200 of supplements,
  // taken 3 times, makes (1000 + 200) × 3 = 3600.
  const montant = (prix + optionsChoisies(produit, choix).supplement) * quantite;
  return (
    <Fenetre
      titre={produit.nom}
      description={joindre(formaterMontant(prix), produit.formule && traduire("menu composé"))}
      taille="xl"
      onFermer={onFermer}
      pied={
        <>
          <div role="group" aria-label={traduire("Quantité")} className="max-sm:grow-0!">
            <Compteur
              valeur={quantite}
              onChange={setQuantite}
              min={1}
              moins={traduire("Diminuer la quantité")}
              plus={traduire("Augmenter la quantité")}
            />
          </div>
          <Bouton
            variante="principal"
            manque={verifierOptions(produit, choix)}
            onClick={() => onAjouter(choix, quantite, note)}
            className="chiffres grow"
          >
            {traduire("Ajouter")} · {formaterMontant(montant)}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-5">
        {produit.options?.map((groupe) => {
          // A group not yet touched has no entry, and reads as nothing chosen.
          const faits = choix[groupe.id] ?? [];
          return (
            <section key={groupe.id}>
              <div className="mb-2 flex flex-wrap items-center gap-2">
                <h3 className="text-sm font-semibold">{groupe.nom}</h3>
                <EtatGroupe groupe={groupe} nombre={faits.length} />
                {groupe.max > 1 && (
                  <span className="text-xs text-encre-3">{traduire("jusqu'à {n}", { n: groupe.max })}</span>
                )}
              </div>
              {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles take a name */}
              <div
                role={groupe.max === 1 ? "radiogroup" : "group"}
                aria-label={groupe.nom}
                className="grid grid-cols-2 gap-2 sm:grid-cols-3"
              >
                {groupe.choix.map((un) => (
                  <BoutonChoix
                    key={un.id}
                    choix={un}
                    unique={groupe.max === 1}
                    fait={faits.includes(un.id)}
                    epuise={choixEpuise(donnees, un)}
                    onClick={() => setChoix({ ...choix, [groupe.id]: basculer(groupe, faits, un.id) })}
                  />
                ))}
              </div>
            </section>
          );
        })}
        <Saisie
          maxLength={120}
          aria-label={traduire("Note pour la préparation (facultatif)")}
          placeholder={traduire("Note pour la préparation (facultatif)")}
          value={note}
          onChange={({ target }) => setNote(target.value)}
        />
      </div>
    </Fenetre>
  );
}

/**
 * A group with min 0 stays optional whatever is chosen in it. Otherwise the count decides: with
 * min 2, one choice still shows it as required and two show it as done.
 */
function EtatGroupe({ groupe: { min }, nombre }: { groupe: GroupeOptions; nombre: number }) {
  if (min === 0) return <Pastille>{traduire("Facultatif")}</Pastille>;
  return nombre >= min ? (
    <Pastille ton="succes">{traduire("Choisi")}</Pastille>
  ) : (
    <Pastille ton="alerte">{traduire("Obligatoire")}</Pastille>
  );
}

interface ProprietesChoix {
  choix: ChoixOption;
  /**
   * Only changes the role told to assistive technology; a tap is handled by basculer either way.
   */
  unique: boolean;
  fait: boolean;
  epuise: boolean;
  onClick: () => void;
}

/**
 * A choice that runs out after being chosen stays enabled, since it could not be taken back
 * otherwise; it is disabled only while it is not chosen. Being sold out also wins over the
 * supplement in the small text, and a supplement of zero reads as included.
 */
const BoutonChoix = ({ choix: { nom, supplement }, unique, fait, epuise, onClick }: ProprietesChoix) => (
  // biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles can be checked
  <button
    type="button"
    role={unique ? "radio" : "checkbox"}
    aria-checked={fait}
    disabled={epuise && !fait}
    onClick={onClick}
    className={classes(
      "relative flex min-h-14 flex-col justify-center rounded-xl border px-3 py-2 text-left transition-colors disabled:opacity-50",
      fait ? "border-laiton bg-laiton/10" : "border-trait-fort/70 hover:bg-surface-2 sombre:border-trait",
    )}
  >
    <span className="pr-5 text-petit leading-4.5 font-medium">{nom}</span>
    <span className={classes("chiffres text-xs leading-4", epuise ? "text-danger" : "text-encre-3")}>
      {epuise
        ? traduire("Épuisé¦option")
        : supplement > 0
          ? `+ ${formaterMontant(supplement)}`
          : traduire("Compris")}
    </span>
    {fait && <Check className="absolute top-2.5 right-2.5 size-4 text-laiton" />}
  </button>
);
