/*
 * Shows a treasury balance as a card, with room below for an explanation of the figure. CarteSolde
 * draws the frame and the amount, and the two other components provide such explanations: the
 * make-up of an account, or the cash held outside the drawers. Both render nothing when they have
 * nothing to explain.
 */
import type { ReactNode } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantSigne } from "@/core/settings/formats";
import { dateCourteAnnee } from "@/core/settings/fuseaux";
import { LigneBilan } from "@/dialogs/till/BilanCaisse";
import type { NatureSolde, SoldeCompte } from "@/domain/till/soldes";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { GrandChiffre } from "@/ui/blocks/Montant";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import type { Icone } from "@/ui/theme/classes";

interface Proprietes {
  libelle: string;
  icone: Icone;
  solde: number;
  detail: string;
  /**
   * Placed under the caption inside the card; the card adds no separator, so the content brings
   * its own rule and spacing.
   */
  children?: ReactNode;
}

export const CarteSolde = ({ libelle, icone, solde, detail, children }: Proprietes) => (
  <CadreCarte className="min-w-0 p-4">
    <div className="flex items-center gap-3">
      <TuileIcone icone={icone} className="size-9" />
      <h2 className="text-petit text-encre-2">{libelle}</h2>
    </div>
    <GrandChiffre
      valeur={formaterMontant(solde)}
      taille="3xl"
      className={solde < 0 ? "mt-2 text-danger" : "mt-2"}
    />
    <p className="text-xs text-encre-3">{detail}</p>
    {children}
  </CadreCarte>
);

/**
 * The Record type demands a label for every nature, so a new one fails to compile until it is
 * named here. The labels are translated once, when the module loads, and not at each render.
 */
const LIBELLES: Readonly<Record<NatureSolde, string>> = {
  ventes: traduire("Ventes"),
  reglements: traduire("Ardoises réglées et avances des clients"),
  especes: traduire("Espèces déposées"),
  remboursements: traduire("Remboursements"),
  fournisseurs: traduire("Fournisseurs réglés"),
  frais: traduire("Frais"),
  tresorerie: traduire("Mouvements hors des caisses"),
  ecartsJournees: traduire("Écarts de clôture"),
};

/** What a balance is made of. */
export function DetailSoldeCompte({ compte: { depart, detail } }: { compte: SoldeCompte }) {
  // Drops the natures whose amount is zero and keeps the order of the others: 500, 0 and −200 give
  // two lines.
  const comptes = [...detail].filter(([, montant]) => montant);
  // Tests the opening balance as an object, so one with an amount of 0 is still shown with its
  // date.
  if (!depart && !comptes.length) return null;
  return (
    <dl className="mt-3 border-t border-trait pt-2">
      {depart && (
        <LigneBilan
          libelle={traduire("Solde à l’ouverture du {date}", { date: dateCourteAnnee(depart.le) })}
          valeur={formaterMontant(depart.montant)}
        />
      )}
      {comptes.map(([nature, montant]) => (
        <LigneBilan key={nature} libelle={LIBELLES[nature]} valeur={montantSigne(montant)} />
      ))}
    </dl>
  );
}

/** What drawers held when they were closed, less what was told of it since. */
export const EspecesHorsTiroirs = ({ solde }: { solde: number }) =>
  solde !== 0 && (
    <dl className="mt-3 border-t border-trait pt-2">
      <LigneBilan
        libelle={traduire("Au coffre ou ailleurs, d’après les caisses")}
        valeur={formaterMontant(solde)}
      />
    </dl>
  );
