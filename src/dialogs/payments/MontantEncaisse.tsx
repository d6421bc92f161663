/*
 * Shows the input for how much to cash, in one of three forms chosen by `formulaire.facon`. Each
 * form reads the shared `encaissement` object and keeps no state of its own. Edits go out through
 * `changer`, and the figures that follow from them, such as `calcul.base` and `calcul.part`, are
 * read back from `vue`.
 */
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { quantiteAuPrix, quantiteChoisie, quantiteMesuree } from "@/domain/catalogue/articleCompte";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { Bouton } from "@/ui/blocks/Bouton";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { classes } from "@/ui/theme/classes";
import { CompteurQuantite } from "./CompteurQuantite";
import { maximumEncaisse, viser } from "./formulaireEncaissement";
import { classeCible } from "./PaveNumerique";
import type { EtatEncaissement } from "./useEncaissement";

/**
 * Upper bound of the counter when a bill is shared between people.
 */
const PERSONNES_MAX = 30;
/**
 * Quick choices of `ParMontant`: each one divides the most that can be cashed by its `diviseur`.
 */
const FRACTIONS = [
  { libelle: traduire("Totalité"), diviseur: 1 },
  { libelle: "½", diviseur: 2 },
  { libelle: "⅓", diviseur: 3 },
  { libelle: "¼", diviseur: 4 },
];

interface Proprietes {
  encaissement: EtatEncaissement;
}

/** How much is cashed: an amount, chosen articles, or a share per person. */
export function MontantEncaisse({ encaissement }: Proprietes) {
  // Any way other than articles or people falls back to the free amount.
  switch (encaissement.paiement.formulaire.facon) {
    case "articles":
      return <ParArticles encaissement={encaissement} />;
    case "personnes":
      return <ParPersonne encaissement={encaissement} />;
    default:
      return <ParMontant encaissement={encaissement} />;
  }
}

function ParMontant({ encaissement }: Proprietes) {
  const { formulaire, changer, setFormulaire, moyen } = encaissement.paiement;
  // `maximumEncaisse` turns these two into the amount that the fractions divide. Results are
  // rounded up to whole numbers, so that the shares together cover the total: 1000 gives 1000,
  // 500, 334 and 250, and three times 334 is enough where 333 would leave 1 unpaid.
  const { reste, assureur } = encaissement.vue.encaissement;
  // The field is marked as the target only for cash, and only while the form points at it. Focus
  // anywhere inside the block makes it the target through `viser`.
  const vise = moyen.mode === "especes" && formulaire.cible === "montant";
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only follows the focus of its field
    <div onFocus={() => setFormulaire(viser("montant"))} className={classeCible(vise)}>
      <Champ libelle={traduire("Montant encaissé")}>
        <SaisieMontant grand valeur={formulaire.montant} onChange={(montant) => changer({ montant })} />
      </Champ>
      <ChoixRapides
        options={FRACTIONS.map(({ libelle, diviseur }) => ({
          libelle,
          valeur: Math.ceil(maximumEncaisse(reste, assureur) / diviseur),
        }))}
        actif={encaissement.vue.calcul.base}
        onChoisir={(montant) => changer({ montant })}
        className="mt-2 *:grow *:px-2"
      />
    </div>
  );
}

function ParArticles({ encaissement }: Proprietes) {
  const { donnees, vue, paiement } = encaissement;
  const { calcul, etat } = vue;
  const { formulaire, changer } = paiement;
  const { quantites } = formulaire;
  const { aPayer, reste } = etat;
  // A bill can still have a remainder when no article is left to settle, so this case points to
  // the free amount instead of an empty list.
  if (!aPayer.length)
    return (
      <p className="rounded-xl bg-surface-2 px-4 py-6 text-center text-petit text-encre-2">
        {traduire("Tous les articles ont déjà été réglés un par un ; encaissez le reste par montant.")}
      </p>
    );
  // Full remaining quantity by line id. "Tout sélectionner" puts this object in place of the
  // current choice.
  const toutes = Object.fromEntries(aPayer.map(({ ligne, qte }) => [ligne._id, qte]));
  // Detects that the chosen articles were held to the remainder: the base equals `reste` although
  // some article is not fully chosen. With three articles at 500 and a discount leaving 900,
  // choosing two makes 1000; a base of 900 then shows the notice. A base of zero never does.
  const limite =
    calcul.base > 0 &&
    calcul.base === reste &&
    aPayer.some(({ ligne, qte }) => (quantites[ligne._id] ?? 0) < qte);
  return (
    <div>
      <div className="mb-1.5 flex min-h-9 items-center justify-between gap-2">
        <p className="text-petit font-medium text-encre-2">{traduire("Articles réglés par ce client")}</p>
        <Bouton variante="fantome" taille="sm" onClick={() => changer({ quantites: toutes })}>
          {traduire("Tout sélectionner")}
        </Bouton>
      </div>
      <ul className="flex max-h-72 flex-col overflow-y-auto rounded-xl border border-trait">
        {aPayer.map(({ ligne, qte, montant }) => {
          // `montant` covers the whole `qte`, so the unit price is derived and rounded: 1000 for 3
          // shows 333. It serves the detail text only, not what is cashed.
          const prix = Math.round(montant / qte);
          // A line without an entry counts as zero, and an entry above what is left is cut: 3
          // chosen with 2 left shows 2.
          const choisie = Math.min(qte, quantites[ligne._id] ?? 0);
          // When this gives a measure, the detail shows the measured quantity at its price;
          // otherwise it shows the count left and the unit price.
          const mesuree = quantiteMesuree({ ...ligne, qte, prix });
          const detail = mesuree
            ? quantiteAuPrix(mesuree.quantite, formaterMontant(mesuree.prix))
            : traduire("{qte} à régler · {prix} l'unité", {
                qte,
                prix: formaterMontant(prix),
              });
          // Names the order of a line only when the bill groups several and the line comes from
          // another one than the order being cashed.
          const autre =
            etat.groupe.length > 1 && ligne.commandeId !== vue.encaissement.commandeId
              ? libelleTableCommande(donnees, ligne.commandeId)
              : "";
          // The counter copies `quantites` and replaces this line's entry alone, so the choices on
          // the other lines are kept.
          return (
            <li
              key={ligne._id}
              className={classes(
                "flex items-center gap-3 border-b border-trait px-3 py-2 last:border-b-0",
                choisie > 0 && "bg-laiton/7",
              )}
            >
              <span className="min-w-0 flex-1">
                <span className="block text-sm font-medium wrap-anywhere">{ligne.nom}</span>
                <span className="chiffres block text-xs text-encre-3">{joindre(detail, autre)}</span>
              </span>
              <CompteurQuantite
                libelle={traduire("Quantité de {nom}", { nom: ligne.nom })}
                valeur={choisie}
                max={qte}
                affichage={quantiteChoisie(ligne, choisie)}
                onChange={(valeur) => changer({ quantites: { ...quantites, [ligne._id]: valeur } })}
              />
            </li>
          );
        })}
      </ul>
      {limite && (
        <p className="mt-2 text-xs text-encre-3">
          {traduire("Montant limité au reste à payer (remise comprise).")}
        </p>
      )}
    </div>
  );
}

function ParPersonne({ encaissement }: Proprietes) {
  const { formulaire, changer } = encaissement.paiement;
  // `partsReglees` also bounds the counter below: at least 2 people, and at least one more than
  // the shares already paid. With 3 paid the minimum is 4, so a share is left to cash.
  const { personnes, partsReglees } = formulaire;
  const { calcul } = encaissement.vue;
  // The plural follows the number of shares left, while the amount is that of one share.
  const parts = traduirePluriel(calcul.partsRestantes, "{n} part de {montant}", "{n} parts de {montant}", {
    montant: montantDansPhrase(calcul.part),
  });
  const reglees = partsReglees > 0 && traduirePluriel(partsReglees, "{n} part réglée", "{n} parts réglées");
  return (
    <div className="flex items-center justify-between gap-3 rounded-xl border border-trait px-4 py-3">
      <span className="min-w-0">
        <span className="block text-sm font-medium">{traduire("Nombre de personnes")}</span>
        <span className="chiffres block text-petit text-encre-2">{joindre(reglees, parts)}</span>
      </span>
      <CompteurQuantite
        libelle={traduire("Nombre de personnes")}
        valeur={personnes}
        min={Math.max(2, partsReglees + 1)}
        max={PERSONNES_MAX}
        onChange={(valeur) => changer({ personnes: valeur })}
      />
    </div>
  );
}
