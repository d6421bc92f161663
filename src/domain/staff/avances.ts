import { filtreStable } from "@/core/data/ajouts";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Mois } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import type { Paie } from "@/core/data/documents/personnel";
import { indexer, memoriser, sommeDe, sommesPar } from "@/core/data/listes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { finDeMois, moisDe } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { MODES_PAIEMENT_SALAIRE } from "./libellesPersonnel";
import { paiesDuMois, paiesEmploye } from "./paies";

export interface AvanceEmploye {
  id: string;
  montant: number;
  creeLe: string;
  motif: string;
  source: string;
  /** Those of the till can't be cancelled. */
  horsCaisse: boolean;
  annulee: boolean;
}

/** `retenu`: what a month's pay takes of the advance. */
export interface AvanceRetenue extends AvanceEmploye {
  retenu: number;
}

type AvanceCaisse = MouvementCaisse & { employeId: string };
const avancesCaisse = filtreStable(
  (m: MouvementCaisse): m is AvanceCaisse => m.nature === "avance" && Boolean(m.employeId),
);

const toutesAvances = memoriser(
  (
    horsCaisse: Collections["avancesSalaire"],
    annulations: Collections["annulationsAvances"],
    deCaisse: readonly AvanceCaisse[],
  ): readonly (AvanceEmploye & { employeId: string })[] => {
    const annulees = new Set(annulations.map(({ avanceId }) => avanceId));
    const enCaisse = deCaisse.map(({ _id: id, employeId, montant, creeLe, motif }) => ({
      id,
      employeId,
      montant,
      creeLe,
      motif: traduireStocke(motif),
      source: traduire("Espèces de la caisse"),
      horsCaisse: false,
      annulee: false,
    }));
    const autres = horsCaisse.map(({ _id: id, employeId, montant, creeLe, motif, mode, reference }) => ({
      id,
      employeId,
      montant,
      creeLe,
      motif: motif ?? traduire("Avance sur salaire"),
      source: joindre(
        mode === "especes" ? traduire("Espèces hors caisse") : MODES_PAIEMENT_SALAIRE[mode],
        reference,
      ),
      horsCaisse: true,
      annulee: annulees.has(id),
    }));
    return [...enCaisse, ...autres].sort(parCreation);
  },
);

/** Every advance that a person got, the cancelled ones too, oldest first. */
const avancesEmploye = (donnees: Collections, employeId: string): readonly AvanceEmploye[] =>
  indexer(
    toutesAvances(
      donnees.avancesSalaire,
      donnees.annulationsAvances,
      avancesCaisse(donnees.mouvementsCaisse),
    ),
    "employeId",
  ).get(employeId) ?? [];

const idDe = ({ id }: { id: string }) => id;
const montantDe = ({ montant }: { montant: number }) => montant;

/** What a payslip took of the advances. One that doesn't tell took those of its month whole. */
function retenuesDe(
  { creeLe, mois, ligne }: Paie,
  avances: readonly AvanceEmploye[],
  fuseau: string,
): readonly { id: string; montant: number }[] {
  return (
    ligne.avancesRetenues ??
    avances.filter(
      (avance) => avance.creeLe <= creeLe && moisDe(jourDansFuseau(avance.creeLe, fuseau)) === mois,
    )
  );
}

/**
 * The advances of a month's pay, oldest first: those that its payslip took, else what the payslips of the other months
 * left of those given until its end.
 */
export function avancesARetenir(
  donnees: Collections,
  employeId: string,
  mois: Mois,
  fuseau: string,
): AvanceRetenue[] {
  const avances = avancesEmploye(donnees, employeId);
  const validee = paiesDuMois(donnees, mois).get(employeId)?.paie;
  if (validee) {
    const retenues = sommesPar(retenuesDe(validee, avances, fuseau), idDe, montantDe);
    return avances.flatMap((avance) => {
      const retenu = retenues.get(avance.id);
      return retenu ? { ...avance, retenu } : [];
    });
  }
  const prises = sommesPar(
    paiesEmploye(donnees, employeId).flatMap(({ paie }) => retenuesDe(paie, avances, fuseau)),
    idDe,
    montantDe,
  );
  const fin = finDeMois(mois);
  return avances.flatMap((avance) => {
    const retenu = avance.montant - (prises.get(avance.id) ?? 0);
    const due = !avance.annulee && retenu > 0 && jourDansFuseau(avance.creeLe, fuseau) <= fin;
    return due ? { ...avance, retenu } : [];
  });
}

/** The payslip that retained an advance, which can then no longer be cancelled. */
export const paieDeLAvance = (donnees: Collections, employeId: string, avanceId: string): Paie | undefined =>
  paiesEmploye(donnees, employeId).find(({ paie }) =>
    paie.ligne.avancesRetenues?.some(({ id }) => id === avanceId),
  )?.paie;

/** What a payslip took of advances that were cancelled on a device out of touch: it is owed back. */
export const retenuAnnule = (avances: readonly AvanceRetenue[]): number =>
  sommeDe(avances, ({ annulee, retenu }) => (annulee ? retenu : 0));
