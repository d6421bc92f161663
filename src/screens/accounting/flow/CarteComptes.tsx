/*
 * Lists the accounts that money moved through, each as a toggle button with its net change above
 * what came in and what went out. The caller owns the choice: a press reports the account, and the
 * row that matches is marked as pressed. The function that names an account is exported so that
 * the journal, its filter and the CSV export word it as the card does.
 */
import { Landmark } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantSigne } from "@/core/settings/formats";
import type { TotauxFlux } from "@/domain/accounting/flux";
import { type CompteTresorerie, LIBELLES_COMPTES_TRESORERIE } from "@/domain/till/mouvementsTresorerie";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  comptes: TotauxFlux["comptes"];
  choisi: CompteTresorerie | undefined;
  onChoisir: (compte: CompteTresorerie) => void;
}

/**
 * Cash has a label of its own here, and the other accounts take theirs from the shared table.
 */
export const libelleCompteFlux = (compte: CompteTresorerie): string =>
  compte === "especes" ? traduire("Espèces") : LIBELLES_COMPTES_TRESORERIE[compte];

/** What the balance of each account did. A press on one shows its lines. */
export const CarteComptes = ({ comptes, choisi, onChoisir }: Proprietes) => (
  <CadreCarte className="min-w-0 overflow-hidden">
    <EnteteCarte
      icone={Landmark}
      titre={traduire("Par compte")}
      sousTitre={traduire("Caisse, Mobile Money, banque")}
    />
    {comptes.length ? (
      <ul className="p-2">
        {comptes.map(({ compte, entrees, sorties }) => {
          // Both sides come as amounts without a sign. With 50 in and 80 out the net is -30, in
          // the danger colour, above +50 and -80. With 40 on each side the net is 0, which is
          // shown without a sign, while the two sides still appear below it.
          const net = entrees - sorties;
          return (
            <li key={compte}>
              <button
                type="button"
                aria-pressed={compte === choisi}
                onClick={() => onChoisir(compte)}
                className={classes(
                  "flex w-full items-start justify-between gap-3 rounded-lg px-2 py-2 text-left text-sm hover:bg-surface-2",
                  compte === choisi && "bg-surface-2 ring-1 ring-laiton",
                )}
              >
                <span className="min-w-0 wrap-anywhere">{libelleCompteFlux(compte)}</span>
                <span className="chiffres text-right whitespace-nowrap">
                  <span className={classes("font-semibold", net < 0 && "text-danger")}>
                    {net ? montantSigne(net) : formaterMontant(0)}
                  </span>
                  <span className="block text-xs text-encre-3">
                    {entrees > 0 && <span className="text-succes">{montantSigne(entrees)}</span>}
                    {sorties > 0 && <span className="ml-2">{montantSigne(-sorties)}</span>}
                  </span>
                </span>
              </button>
            </li>
          );
        })}
      </ul>
    ) : (
      <TexteVide>{traduire("Rien sur la période.")}</TexteVide>
    )}
  </CadreCarte>
);
