/*
 * Shows the money movements of one day in two cards: takings per payment method with their fees,
 * and cash taken out per category. Both receive amounts that are already grouped and added up, and
 * only format them. The takings card derives its table columns from the fee rates, while the exits
 * card is a plain list with an empty state.
 */
import { ArrowUpFromLine, Wallet } from "lucide-react";
import { useMemo } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterPourcentage, montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { joindre } from "@/core/settings/textes";
import type { ArgentDuJour } from "@/domain/reports/tresorerie";
import type { TotalMode } from "@/domain/till/soldes";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

/**
 * Taken from the domain type, so the rates read here follow any change made to it.
 */
type Frais = ArgentDuJour["frais"];

/**
 * Only these two modes are looked up in the rates. The comparison also narrows `mode`, which is
 * what lets it index `frais`; the others give undefined and show no percentage.
 */
const tauxDe = ({ mode }: TotalMode, frais: Frais) =>
  mode === "momo" || mode === "carte" ? frais[mode] : undefined;

/** Without fees, what is received and what remains are one amount: a phone tells it once. */
function colonnes(frais: Frais): readonly Colonne<TotalMode>[] {
  // A rate of 0 counts as no fee, like a missing one. The `carte` settings below switch together
  // so that a single column is the "valeur": net when there are fees, gross when there are none.
  const avecFrais = !!(frais.momo || frais.carte);
  return [
    {
      cle: "moyen",
      titre: traduire("Moyen"),
      cellule: (total) => {
        // The ternary ends in null because a rate of 0 used with && would be printed as a bare
        // "0".
        const taux = tauxDe(total, frais);
        return (
          <>
            {LIBELLES_MODES[total.mode]}
            {taux ? <span className="ml-1.5 text-xs text-encre-3">{formaterPourcentage(taux)}</span> : null}
          </>
        );
      },
    },
    {
      cle: "encaisse",
      titre: traduire("Encaissé"),
      cellule: ({ brut }) => <Montant valeur={brut} />,
      droite: true,
      largeur: 7,
      carte: avecFrais ? "detail" : "valeur",
    },
    {
      cle: "frais",
      titre: traduire("Frais"),
      // Fees are held as positive amounts and negated for display: 150 goes out as -150. A zero
      // fee yields false, hence an empty cell.
      cellule: (total) => total.frais > 0 && montantSigne(-total.frais),
      droite: true,
      largeur: 6,
      carte: avecFrais ? "detail" : "absente",
    },
    {
      cle: "net",
      titre: traduire("Net"),
      cellule: ({ net }) => <Montant valeur={net} />,
      droite: true,
      largeur: 7,
      carte: avecFrais ? "valeur" : "absente",
    },
  ];
}

/**
 * Kept outside the component so that the table gets the same function on each render; the rows
 * must not repeat a mode.
 */
const cle = ({ mode }: TotalMode) => mode;

/**
 * The columns are kept until the `frais` object is replaced. Their useMemo sits in the JSX but
 * outside any condition, and must stay so for the order of hooks to hold. In the footer, settled
 * debts are worded as part of the takings, whereas refunds are still to be deducted from them.
 */
export const EncaissementsParMoyen = ({ frais, modes, reglements, rembourse }: ArgentDuJour) => (
  <CadreCarte className="min-w-0 overflow-clip">
    <EnteteCarte
      icone={Wallet}
      titre={traduire("Encaissements de la journée")}
      sousTitre={traduire("Par moyen de paiement, avec les frais réglés dans la Trésorerie")}
    />
    <Tableau
      libelle={traduire("Encaissements de la journée")}
      colonnes={useMemo(() => colonnes(frais), [frais])}
      lignes={modes}
      cle={cle}
      vide={null}
    />
    {(reglements > 0 || rembourse > 0) && (
      <p className="border-t border-trait px-4 py-3 text-petit text-encre-2">
        {joindre(
          reglements > 0 &&
            traduire("Dont ardoises réglées et avances des clients : {montant}", {
              montant: montantDansPhrase(reglements),
            }),
          rembourse > 0 &&
            traduire("Remboursements à déduire : {montant}", { montant: montantDansPhrase(rembourse) }),
        )}
      </p>
    )}
  </CadreCarte>
);

/**
 * The category is the React key, so exits must arrive grouped, with each category present once.
 */
export const SortiesEspeces = ({ sorties }: Pick<ArgentDuJour, "sorties">) => (
  <CadreCarte className="min-w-0 overflow-hidden">
    <EnteteCarte
      icone={ArrowUpFromLine}
      titre={traduire("Sorties d’espèces de la journée")}
      sousTitre={traduire("Par catégorie")}
    />
    {sorties.length === 0 ? (
      <EtatVide icone={ArrowUpFromLine} titre={traduire("Aucune sortie d’espèces")} />
    ) : (
      <ul className="divide-y divide-trait px-4">
        {sorties.map(({ categorie, montant }) => (
          <li key={categorie} className="flex items-baseline justify-between gap-4 py-2.5 text-sm">
            <span className="min-w-0 wrap-anywhere">{categorie}</span>
            <Montant valeur={montant} className="font-semibold" />
          </li>
        ))}
      </ul>
    )}
  </CadreCarte>
);
