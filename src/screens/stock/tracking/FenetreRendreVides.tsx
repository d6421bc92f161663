/*
 * Records deposit packaging handed back to a supplier, as a stock movement. The form keeps one
 * typed quantity per packaging article, and a single function turns these into the lines that
 * count. The check, the button text, the deposit shown and the saved movement all go through it,
 * so they agree on what is being returned. The deposit is shown only to roles that may see costs.
 */
import { Undo2 } from "lucide-react";
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import { useRole, useUtilisateur } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { arrondiQuantite, formaterNombre } from "@/core/settings/nombres";
import { ListeFournisseurs } from "@/dialogs/purchasing/ListeFournisseurs";
import { emballagesConsignes } from "@/domain/stock/emballages";
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { Encart } from "@/ui/blocks/Encart";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerMouvementStock } from "@/writers/stock/mouvements";

interface Vides {
  /**
   * Keyed by article id. An article never typed in has no entry and a cleared field may hold
   * undefined; both are read as 0.
   */
  quantites: Readonly<Record<string, number | undefined>>;
  fournisseurId: string;
  note: string;
}

/**
 * Goes through the packaging list, not the typed values, so the result keeps the list's order and
 * a quantity whose article has left the list is ignored.
 */
const rendus = (emballages: readonly EtatStockArticle[], { quantites }: Pick<Vides, "quantites">) =>
  emballages.flatMap(({ article, cout }) => {
    // Rounded before the test below, so that an amount that rounds to 0 makes no line.
    const quantite = arrondiQuantite(quantites[article._id] ?? 0);
    // The empty array drops the article from the result. With 12 typed for one crate and 0 for
    // another, a single line of 12 remains.
    return quantite > 0 ? [{ article, cout, quantite }] : [];
  });

/** Packaging handed back to a supplier outside a delivery. */
export function FenetreRendreVides({ onFermer }: { onFermer: () => void }) {
  const utilisateurId = useUtilisateur()?._id ?? "";
  // Holds the stock level and cost of each packaging article, not just the article, which is how
  // the deposit can be valued.
  const emballages = useStore(donneesLocales, emballagesConsignes);
  const fournisseurs = useStore(donneesLocales, (donnees) => donnees.fournisseurs);
  const formulaire = useFormulaire<Vides>({
    depart: () => ({ quantites: {}, fournisseurId: "", note: "" }),
    // Zeros alone don't pass: at least one quantity must stay above 0 after rounding. The supplier
    // and the note may be left empty.
    verifier: (vides) => ({
      quantites: !rendus(emballages, vides).length && traduire("Indiquez les emballages."),
    }),
    // The lines are worked out again from the values being saved, with the same function as the
    // check, so there is at least one to write.
    enregistrer: async (vides, cle) => {
      const lignes = rendus(emballages, vides);
      // Quantities are sent as positive numbers, and `nature` says that they are a return. The
      // supplier is stored by name, or left undefined when none is chosen. The key makes up the
      // movement's id, so a repeat with the same key aims at the same movement.
      await enregistrerMouvementStock(
        {
          nature: "rendu",
          lignes: lignes.map(({ article, quantite }) => ({ articleId: article._id, quantite })),
          fournisseur: indexerParId(fournisseurs).get(vides.fournisseurId)?.nom,
          note: vides.note.trim() || undefined,
        },
        utilisateurId,
        `mouvement:${cle}`,
      );
      // Each quantity is listed with its own unit, since the articles returned may not share one.
      notifier(traduire("Vides rendus"), {
        detail: lignes.map(({ article, quantite }) => quantiteAvecUnite(quantite, article.unite)).join(", "),
      });
      // Comes after the write, so a failure keeps the window and the typed quantities.
      onFermer();
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      icone={Undo2}
      titre={traduire("Rendre des vides")}
      description={traduire(
        "Emballages rendus au fournisseur en dehors d’une livraison ; ils sortent du stock d’emballages.",
      )}
      onFermer={onFermer}
      action={<TexteBouton de={formulaire} emballages={emballages} />}
    >
      <ChampDe groupe de={formulaire} nom="quantites" libelle={traduire("Emballages")}>
        {({ valeur, onChange }) => (
          <ul className="divide-y divide-trait">
            {emballages.map(({ article: { _id, nom, unite }, quantite }) => (
              <li key={_id} className="flex items-center gap-3 py-2.5">
                <span className="min-w-0 flex-1">
                  <span className="block font-medium wrap-anywhere">{nom}</span>
                  <span className="text-xs text-encre-3">
                    {traduire("{quantite} en stock", { quantite: quantiteAvecUnite(quantite, unite) })}
                  </span>
                </span>
                <SaisieDecimale
                  aria-label={nom}
                  valeur={valeur[_id]}
                  onChange={(tapee) => onChange({ ...valeur, [_id]: tapee })}
                  placeholder="0"
                  suffixe={uniteAccordee(unite, 2)}
                  className="w-36"
                />
              </li>
            ))}
          </ul>
        )}
      </ChampDe>
      <Consigne de={formulaire} emballages={emballages} />
      <ChampDe de={formulaire} nom="fournisseurId" libelle={traduire("Fournisseur")}>
        {(champ) => <ListeFournisseurs {...champ} />}
      </ChampDe>
      <ChampDe de={formulaire} nom="note" libelle={traduire("Note")}>
        {(champ) => (
          <SaisieTexte {...champ} maxLength={200} placeholder={traduire("Ex. : bon de retour n° 58")} />
        )}
      </ChampDe>
    </FenetreFormulaire>
  );
}

/**
 * The packaging list is passed down from the window, so the button and the deposit work on the
 * same articles as the save.
 */
interface ProprietesSuivi {
  de: Formulaire<Vides>;
  emballages: readonly EtatStockArticle[];
}

/**
 * Puts the total being returned into the button, and falls back to the plain label while nothing
 * is entered.
 */
function TexteBouton({ de, emballages }: ProprietesSuivi) {
  // Adds up every article whatever its unit: 2 crates and 10 bottles make 12.
  const nombre = useValeurs(de, (vides) => sommeDe(rendus(emballages, vides), ({ quantite }) => quantite));
  // The raw number chooses between singular and plural, while the formatted one is what gets
  // displayed.
  return nombre > 0
    ? traduirePluriel(nombre, "Rendre {n} emballage", "Rendre {n} emballages", { n: formaterNombre(nombre) })
    : traduire("Rendre des vides");
}

/** What the supplier gives back, for who sees costs. */
function Consigne({ de, emballages }: ProprietesSuivi) {
  const couts = voitCouts(useRole());
  // Rounded once, after adding up, so that small differences don't pile up line by line: 3 at
  // 333.4 make 1 000.2, shown as 1 000.
  const montant = useValeurs(de, (vides) =>
    Math.round(sommeDe(rendus(emballages, vides), ({ quantite, cout }) => quantite * cout)),
  );
  // Nothing is drawn for a role without access to costs, or when the amount rounds to 0, as with
  // packaging that has no cost.
  return (
    couts &&
    montant > 0 && (
      <Encart>
        {traduire("Consigne à récupérer auprès du fournisseur : {montant}.", {
          montant: montantDansPhrase(montant),
        })}
      </Encart>
    )
  );
}
