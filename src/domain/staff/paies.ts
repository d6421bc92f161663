/** The payslips that hold: what validated, cancelled and paid documents make together. */

import { filtreStable } from "@/core/data/ajouts";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour, Mois } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import type {
  AnnulationPaie,
  FicheEmploye,
  LignePaie,
  Paie,
  ReglementPaie,
} from "@/core/data/documents/personnel";
import { grouper, indexer, memoriser, trierParDate } from "@/core/data/listes";
import { finDeMois } from "@/core/settings/jours";

/** Category of the cash-outs that pay salaries: stored as this word in every language. */
export const CATEGORIE_SALAIRES = "Salaires";

type SortieSalaire = MouvementCaisse & { paieId: string };

/** Money that somebody got for a month. */
export interface VersementSalaire {
  montant: number;
  creeLe: string;
  mode: ReglementPaie["mode"];
}

export interface PaieRetenue {
  paie: Paie;
  /** Oldest first. More than one: the month was paid again on a device out of touch. */
  versements: readonly VersementSalaire[];
}

export type StatutPaie = "projet" | "validee" | "versee";

export const statutPaie = (retenue: PaieRetenue | undefined): StatutPaie => {
  if (!retenue) return "projet";
  return retenue.versements.length ? "versee" : "validee";
};

/**
 * Why a payslip waits for somebody who looks at it: its month goes on for a person who is paid by what they clock, or it
 * pays nothing.
 */
export function reservePaie(
  { salaire, sortie }: Pick<FicheEmploye, "salaire" | "sortie">,
  { mois, brut }: Pick<LignePaie, "mois" | "brut">,
  aujourdhui: Jour,
): "enCours" | "nulle" | undefined {
  const parti = sortie && sortie.date < aujourdhui;
  if (salaire.periode !== "mois" && finDeMois(mois) >= aujourdhui && !parti) return "enCours";
  return brut > 0 ? undefined : "nulle";
}

const sortiesSalaires = filtreStable((m: MouvementCaisse): m is SortieSalaire => Boolean(m.paieId));

function versementsParPaie(reglements: readonly ReglementPaie[], sorties: readonly SortieSalaire[]) {
  const connues = new Set(reglements.map(({ mouvementCaisseId }) => mouvementCaisseId));
  // Replication keeps one payment of a payslip that two tills paid; both drawers are lighter.
  const autres = sorties
    .filter(({ _id }) => !connues.has(_id))
    .map(({ paieId, montant, creeLe }) => ({ paieId, montant, creeLe, mode: "especes" as const }));
  return grouper(trierParDate([...reglements, ...autres]), ({ paieId }) => paieId);
}

const retenir = memoriser(
  (
    paies: readonly Paie[],
    annulations: readonly AnnulationPaie[],
    reglements: readonly ReglementPaie[],
    sorties: readonly SortieSalaire[],
  ): readonly PaieRetenue[] => {
    const annulees = new Set(annulations.map(({ paieId }) => paieId));
    const versements = versementsParPaie(reglements, sorties);
    const valables = paies.filter(({ _id }) => versements.has(_id) || !annulees.has(_id));
    return [...grouper(valables, ({ mois, employeId }) => `${mois} ${employeId}`).values()].map(
      (memeMois) => {
        const payees = memeMois.filter(({ _id }) => versements.has(_id));
        return {
          paie: trierParDate(payees.length ? payees : memeMois).at(-1) as Paie,
          versements: payees.flatMap(({ _id }) => versements.get(_id) ?? []).sort(parCreation),
        };
      },
    );
  },
);

/**
 * One for each person and month: the payslip that was paid, whatever was validated or cancelled elsewhere meanwhile, else
 * the latest.
 */
export const paiesRetenues = (donnees: Collections): readonly PaieRetenue[] =>
  retenir(
    donnees.paies,
    donnees.annulationsPaies,
    donnees.reglementsPaies,
    sortiesSalaires(donnees.mouvementsCaisse),
  );

const moisDePaie = ({ paie }: PaieRetenue) => paie.mois;
const employeDePaie = ({ paie }: PaieRetenue) => paie.employeId;

/** By employee. */
export const paiesDuMois = (donnees: Collections, mois: Mois): ReadonlyMap<string, PaieRetenue> =>
  new Map(
    indexer(paiesRetenues(donnees), moisDePaie)
      .get(mois)
      ?.map((retenue) => [retenue.paie.employeId, retenue]),
  );

export const paiesEmploye = (donnees: Collections, employeId: string): readonly PaieRetenue[] =>
  indexer(paiesRetenues(donnees), employeDePaie).get(employeId) ?? [];
