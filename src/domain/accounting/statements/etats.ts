import { sommesPar } from "@/core/data/listes";
import type { PlanComptable } from "@/core/settings/devises";
import type { Periode } from "@/core/settings/jours";
import { balanceParTiers, type PeriodeComptable } from "../balance";
import { estCompteResultat } from "../comptes";
import type { Ecriture, LigneEcriture } from "../ecriture";
import { etat, type RubriqueChiffree, type Solde } from "./etat";
import { MODELES_ETATS } from "./modeles";

/** What a line adds to the balance of its account. */
const mouvement = ({ debit, credit }: LigneEcriture): number => debit - credit;

const soldesResultat = (ecritures: readonly Ecriture[], { du, au }: Periode): Solde[] => {
  const lignes = ecritures.flatMap((ecriture) =>
    ecriture.date >= du && ecriture.date <= au
      ? ecriture.lignes.filter(({ compte }) => estCompteResultat(compte))
      : [],
  );
  return Array.from(
    sommesPar(lignes, ({ compte }) => compte, mouvement),
    ([compte, solde]) => ({ compte, solde }),
  );
};

/** The income statement of some periods, side by side. */
export const compteResultat = (
  plan: PlanComptable,
  ecritures: readonly Ecriture[],
  ...periodes: readonly Periode[]
): RubriqueChiffree[] =>
  etat(
    MODELES_ETATS[plan].resultat.rubriques,
    -1,
    ...periodes.map((periode) => soldesResultat(ecritures, periode)),
  );

export interface Bilan {
  actif: readonly RubriqueChiffree[];
  passif: readonly RubriqueChiffree[];
  /** Of both sides: they differ only when some entry doesn't balance. */
  totaux: readonly [actif: number, passif: number];
}

/** What the establishment owns and owes on a day; its result is that of the whole financial year until then. */
export function bilan(
  plan: PlanComptable,
  ecritures: readonly Ecriture[],
  { au, exercice }: Pick<PeriodeComptable, "au" | "exercice">,
): Bilan {
  const lignes = balanceParTiers(ecritures, { du: exercice, au, exercice });
  const { actif, passif } = MODELES_ETATS[plan];
  const [possede, doit] = [etat(actif.rubriques, 1, lignes), etat(passif.rubriques, -1, lignes)];
  return { actif: possede, passif: doit, totaux: [montantFinal(possede), montantFinal(doit)] };
}

const montantFinal = (rubriques: readonly RubriqueChiffree[]): number => rubriques.at(-1)?.montants[0] ?? 0;

/** The amounts of a row by its reference; none where nothing moved it. */
export const montantsDe = (rubriques: readonly RubriqueChiffree[], ref: string): readonly number[] =>
  rubriques.find((rubrique) => rubrique.ref === ref)?.montants ?? [];
