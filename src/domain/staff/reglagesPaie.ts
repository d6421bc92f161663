import type { Mois } from "@/core/data/documents/formes";
import type {
  FicheEmploye,
  LibellesPaie,
  ReglagesPaie,
  ReglagesPersonnel,
} from "@/core/data/documents/personnel";
import { memoriser, trierChangements } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { type Devise, facteurDevise } from "@/core/settings/devises";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { moisDe } from "@/core/settings/jours";
import { type BaremeImpot, type Pays, paysParCode } from "@/core/settings/pays";
import type { Reglages } from "@/core/settings/reglagesEtablissement";

const RETARDS = { tolerance: 10, retenir: false };

/** Cameroon's rules in whole francs, from which the proposals of the other countries start. */
export const REGLAGES_PAIE_DEFAUT: ReglagesPaie = {
  dureeLegale: 40,
  congesParMois: 1.5,
  majorations: [20, 30, 40],
  cnps: { actif: true, taux: 4.2, plafond: 750_000 },
  cfc: { actif: true, taux: 1 },
  irpp: {
    actif: true,
    abattement: 30,
    abattementFixe: 500_000,
    seuil: 62_000,
    tranches: [
      { jusqua: 2_000_000, taux: 10 },
      { jusqua: 3_000_000, taux: 15 },
      { jusqua: 5_000_000, taux: 25 },
      { jusqua: null, taux: 35 },
    ],
    cac: 10,
  },
  patronal: { cnps: 12.95, cfc: 1.5, fne: 1 },
  retards: RETARDS,
};

/** In minor units; a bracket starts on the first of them that its bound leaves to it. */
const baremeMensuel = (
  { deduireCaisse, tranches }: BaremeImpot,
  facteur: number,
): ReglagesPaie["irpp"]["mensuel"] => ({
  deduireCaisse,
  tranches: tranches.map(({ des, base, fixes, taux }) => ({
    des: Math.ceil(Number((des * facteur).toFixed(3))),
    base: Math.round(base * facteur),
    fixes: fixes.map((fixe) => (fixe === null ? null : Math.round(fixe * facteur))),
    taux,
  })),
});

function reglesDuPays({ caisse, retraite, autre, patronal = 0, impot, bareme }: Pays, facteur: number) {
  const { cnps, irpp } = REGLAGES_PAIE_DEFAUT;
  return {
    cnps: { ...cnps, taux: retraite.taux, plafond: Math.round(retraite.plafond * facteur) },
    cfc: { actif: Boolean(autre), taux: autre?.taux ?? 0 },
    irpp: {
      ...irpp,
      actif: Boolean(bareme),
      cac: 0,
      ...(bareme && { mensuel: baremeMensuel(bareme, facteur) }),
    },
    patronal: { cnps: patronal, cfc: 0, fne: 0 },
    libelles: { caisse, autre: autre?.libelle ?? "", impot },
  };
}

/** What a country's rules propose, in the minor units that the establishment counts in. */
export function reglagesPaiePays(codePays: string, devise: Pick<Devise, "decimales">): ReglagesPaie {
  const facteur = facteurDevise(devise);
  const pays = paysParCode(codePays);
  const propose = structuredClone(REGLAGES_PAIE_DEFAUT);
  propose.cnps.plafond *= facteur;
  if (pays.code !== "CM") Object.assign(propose, reglesDuPays(pays, facteur));
  propose.irpp.abattementFixe *= facteur;
  propose.irpp.seuil *= facteur;
  propose.irpp.tranches = propose.irpp.tranches.map(({ jusqua, taux }) => ({
    jusqua: jusqua && jusqua * facteur,
    taux,
  }));
  return propose;
}

/** What finds the settings of a month, for whoever asks for many of them. */
const reglagesPaieParMois = memoriser(
  (reglages: readonly ReglagesPersonnel[], codePays: string, devise: Devise, fuseau: string) => {
    const saisis = trierChangements(reglages);
    const proposes = reglagesPaiePays(codePays, devise);
    return (mois: Mois): ReglagesPaie => {
      const valables = saisis.findLast(
        ({ creeLe, depuis }, rang) =>
          (depuis ?? (rang ? moisDe(jourDansFuseau(creeLe, fuseau)) : "")) <= mois,
      );
      const paie = valables?.paie ?? proposes;
      return { ...paie, dureeLegale: paie.dureeLegale || REGLAGES_PAIE_DEFAUT.dureeLegale };
    };
  },
);

/**
 * The settings that the payslips of a month follow until they are validated: the last ones saved for it or for a month
 * before it, else the country's. Those saved without a month count from their own on, and the first ones always have.
 */
export const reglagesPaieDuMois = (
  reglages: readonly ReglagesPersonnel[],
  mois: Mois,
  { pays, monnaie, fuseau }: Pick<Reglages, "pays" | "monnaie" | "fuseau">,
): ReglagesPaie => reglagesPaieParMois(reglages, pays, monnaie, fuseau)(mois);

export const JOURS_PAYES_PAR_MOIS = 26;

/** Settings saved before lateness was followed have no such group. */
export const reglesRetards = ({ retards = RETARDS }: ReglagesPaie) => retards;

/** What the pension contribution is taken on. */
export const assietteCnps = (brut: number, { cnps }: ReglagesPaie): number =>
  cnps.plafond > 0 ? Math.min(brut, cnps.plafond) : brut;

export function salaireMensuel(
  { salaire: { montant, periode } }: Pick<FicheEmploye, "salaire">,
  { dureeLegale } = REGLAGES_PAIE_DEFAUT,
): number {
  if (periode === "jour") return Math.round(montant * JOURS_PAYES_PAR_MOIS);
  if (periode === "heure") return Math.round((montant * dureeLegale * 52) / 12);
  return montant;
}

export function libellesCotisations({ libelles }: ReglagesPaie, codePays: string): LibellesPaie {
  const pays = paysParCode(codePays);
  return {
    caisse: libelles?.caisse || pays.caisse,
    autre: libelles?.autre || pays.autre?.libelle || traduire("Autre cotisation"),
    impot: libelles?.impot || pays.impot,
  };
}

/** Names under which a payslip was computed; those that keep none are Cameroonian. */
export const libellesPaie = (ligne: { libelles?: LibellesPaie }): LibellesPaie =>
  ligne.libelles ?? { caisse: "CNPS", autre: traduire("Crédit foncier (CFC)"), impot: "IRPP" };

/** Whether the income tax depends on the number of dependants. */
export const baremeParPersonnes = ({ irpp }: ReglagesPaie): boolean =>
  irpp.mensuel?.tranches.some(({ fixes }) => fixes.length > 1) ?? false;
