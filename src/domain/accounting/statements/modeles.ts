/*
 * Lays out the income statement and the two sides of the balance sheet for three charts of
 * accounts, as plain data that `etat` turns into amounts. Small builders make the rows, and each
 * model lists them in display order; that order matters, since a total adds up only rows above it.
 * `compteResultat` and `bilan` pick a model by its chart. The same account numbers feed all three,
 * so an account that no row takes drops out of the totals without an error.
 */
import { traduire } from "@/core/i18n/traduire";
import type { PlanComptable } from "@/core/settings/devises";
import { COMPTES_RESULTAT, type Compte } from "../comptes";
import type { Rubrique } from "./etat";

interface Modele {
  titre: string;
  rubriques: readonly Rubrique[];
}

interface ModelesEtats {
  /** Heading of the references, where the chart has some. */
  reference?: string;
  /**
   * Computed with a sign of -1, so credits come out positive: sales of 1000 and purchases of 600
   * give 1000 and -600, and a total of 400.
   */
  resultat: Modele;
  /**
   * Computed with a sign of 1, and `passif` with -1, so that the two sides can be compared.
   * `bilan` reads the last row of each as its grand total: nothing may be added after it.
   */
  actif: Modele;
  passif: Modele;
}

/**
 * Passed even when undefined, because the accounts follow it as rest arguments. A total can't pick
 * out a row without a reference.
 */
type Reference = string | undefined;

const rubrique = (ref: Reference, libelle: string, ...comptes: Compte[]): Rubrique => ({
  ref,
  libelle,
  comptes,
});
/**
 * Adds up just as `rubrique` does; the flag only tells that a rise is bad news. The minus comes
 * from the sign of the whole statement, so the accounts need no negating here.
 */
const charge = (ref: Reference, libelle: string, ...comptes: readonly Compte[]): Rubrique => ({
  ref,
  libelle,
  comptes,
  charge: true,
});
/**
 * A total isn't added to later ones, but whatever its kind it starts a new section. A list of
 * references reaches only ordinary rows above it; one that isn't found counts as 0.
 */
const total = (ref: Reference, libelle: string, des: Rubrique["total"] = "tout"): Rubrique => ({
  ref,
  libelle,
  total: des,
});
/**
 * For rows that must stay in view at 0, such as capital before any is entered.
 */
const toujours = (une: Rubrique): Rubrique => ({ ...une, toujours: true });
/** A total that, without the row before it, would only repeat the one above. */
const suite = (une: Rubrique): Rubrique => ({ ...une, suite: true });
/**
 * Takes an account only while its balance is above 0. If one client owes 100 and another has 40 in
 * advance, given as separate balances, 100 goes here and 40 to `dettes`, not 60 to one side.
 */
const dus = (ref: Reference, libelle: string, ...debiteurs: readonly Compte[]): Rubrique => ({
  ref,
  libelle,
  debiteurs,
});
/**
 * The mirror of `dus`. An account whose balance can turn has to be listed in both, or the two
 * sides stop agreeing once it does.
 */
const dettes = (ref: Reference, libelle: string, ...crediteurs: readonly Compte[]): Rubrique => ({
  ref,
  libelle,
  crediteurs,
});

/**
 * 631 stays out because the charts place it differently: with these services in SYSCOHADA, on a
 * financial row of its own in the two others. Adding it here would count it twice.
 */
const SERVICES_EXTERIEURS = ["622", "624", "627", "628", "632", "638"] as const;
const FOURNITURES = ["6051", "6052", "6053", "6054", "6055", "6056"] as const;
/**
 * SYSCOHADA doesn't use this group: it gives 601 and 6031 a row each and puts 608 with the other
 * purchases.
 */
const MARCHANDISES = ["601", "6031", "608"] as const;
const PERSONNEL = ["661", "664"] as const;
/**
 * An overdraft moves to the other side: a balance of -50 leaves the assets and shows as a debt of
 * 50. 571 is apart, since ANGOLA and MOZAMBIQUE keep it in the assets whatever its sign.
 */
const BANQUES = ["521", "552"] as const;

/**
 * XB names its rows because a running total would also take the purchases. With goods sold for
 * 1000, purchases of 600 and services of 200, XA is 400, XB is 1200, and XC, which runs on from
 * all ordinary rows, is 600.
 */
const SYSCOHADA: ModelesEtats = {
  reference: traduire("Réf."),
  resultat: {
    titre: traduire("Compte de résultat"),
    rubriques: [
      rubrique("TA", traduire("Ventes de marchandises"), "701"),
      charge("RA", traduire("Achats de marchandises"), "601"),
      charge("RB", traduire("Variation de stocks de marchandises"), "6031"),
      total("XA", traduire("Marge commerciale")),
      rubrique("TC", traduire("Travaux, services vendus"), "706"),
      total("XB", traduire("Chiffre d'affaires¦compte de résultat"), ["TA", "TC"]),
      rubrique("TH", traduire("Autres produits"), "758"),
      charge("RE", traduire("Autres achats"), ...FOURNITURES, "608"),
      charge("RG", traduire("Transports"), "618"),
      charge("RH", traduire("Services extérieurs"), ...SERVICES_EXTERIEURS, "631"),
      charge("RI", traduire("Impôts et taxes"), "641"),
      charge("RJ", traduire("Autres charges"), "658"),
      total("XC", traduire("Valeur ajoutée")),
      charge("RK", traduire("Charges de personnel"), ...PERSONNEL),
      total("XD", traduire("Excédent brut d'exploitation")),
      total("XE", traduire("Résultat d'exploitation")),
      total("XI", traduire("Résultat net (avant impôt sur le résultat)")),
    ],
  },
  actif: {
    titre: traduire("Actif¦bilan"),
    rubriques: [
      rubrique("BB", traduire("Stocks et encours"), "311"),
      dus("BH", traduire("Fournisseurs, avances versées"), "401", "408"),
      dus("BI", traduire("Clients"), "411", "4191", "4194"),
      dus("BJ", traduire("Autres créances"), "181", "421", "4286", "4431", "4478", "471"),
      total("BK", traduire("Total actif circulant"), "section"),
      dus("BS", traduire("Banques, Mobile Money et caisse"), ...BANQUES, "571"),
      total("BT", traduire("Total trésorerie-actif"), "section"),
      total("BZ", traduire("Total général")),
    ],
  },
  passif: {
    titre: traduire("Passif"),
    rubriques: [
      toujours(rubrique("CA", traduire("Capital et compte de l'exploitant"), "104")),
      rubrique("CH", traduire("Report à nouveau"), "12"),
      toujours(rubrique("CJ", traduire("Résultat net de l'exercice"), ...COMPTES_RESULTAT)),
      total("CP", traduire("Total capitaux propres"), "section"),
      rubrique("DA", traduire("Dettes financières diverses (cautions reçues)"), "165"),
      suite(total("DF", traduire("Total ressources stables"))),
      dettes("DI", traduire("Clients, avances reçues"), "411", "4191", "4194"),
      dettes("DJ", traduire("Fournisseurs d'exploitation"), "401", "408"),
      dettes("DK", traduire("Dettes fiscales et sociales"), "421", "4286", "4431", "4478"),
      dettes("DM", traduire("Autres dettes"), "181", "471"),
      total("DP", traduire("Total passif circulant"), "section"),
      dettes("DR", traduire("Banques, crédits de trésorerie"), ...BANQUES, "571"),
      suite(total("DT", traduire("Total trésorerie-passif"), "section")),
      total("DZ", traduire("Total général")),
    ],
  },
};

const CUSTO_DAS_MERCADORIAS =
  "Custo das mercadorias vendidas e das matérias-primas e subsidiárias consumidas";
/**
 * Given to both `dus` and `dettes`, so each balance lands on one side by its sign.
 */
const TIERS_ANGOLA = [
  ...(["165", "181", "401", "408", "411", "4191", "4194"] as const),
  ...(["421", "4286", "471", "4431", "4478"] as const),
];

/** Its references are the numbers of the notes. */
const ANGOLA: ModelesEtats = {
  reference: traduire("Note"),
  resultat: {
    titre: "Demonstração de resultados por natureza",
    rubriques: [
      rubrique("22", "Vendas", "701"),
      rubrique("23", "Prestações de serviços", "706"),
      rubrique("24", "Outros proveitos operacionais", "758"),
      charge("27", CUSTO_DAS_MERCADORIAS, ...MARCHANDISES),
      charge("28", "Custos com o pessoal", ...PERSONNEL),
      charge(
        "30",
        "Outros custos e perdas operacionais",
        ...FOURNITURES,
        "618",
        ...SERVICES_EXTERIEURS,
        "641",
        "658",
      ),
      total(undefined, "Resultados operacionais"),
      rubrique("31", "Resultados financeiros", "631"),
      total(undefined, "Resultados antes de impostos"),
      total(undefined, "Resultados líquidos do exercício"),
    ],
  },
  actif: {
    titre: "Activo",
    rubriques: [
      rubrique("8", "Existências", "311"),
      dus("9", "Contas a receber", ...TIERS_ANGOLA),
      { ...dus("10", "Disponibilidades", ...BANQUES), comptes: ["571"] },
      total(undefined, "Total do activo"),
    ],
  },
  passif: {
    titre: "Capital próprio e passivo",
    rubriques: [
      toujours(rubrique("12", "Capital", "104")),
      rubrique("14", "Resultados transitados", "12"),
      toujours(rubrique(undefined, "Resultados do exercício", ...COMPTES_RESULTAT)),
      dettes("20", "Contas a pagar", ...TIERS_ANGOLA),
      dettes("20", "Empréstimos de curto prazo", ...BANQUES),
      total(undefined, "Total do capital próprio e passivo"),
    ],
  },
};

/**
 * Listed on both sides too. 401, 411, 4191, 4431 and 4478 are left out because they have a row of
 * their own on one side and join these on the other.
 */
const AUTRES_TIERS_MOZAMBIQUE = ["165", "181", "408", "4194", "421", "4286", "471"] as const;

/**
 * Without references, `montantsDe` can't look up a row here. In the liabilities, the equity total
 * closes its section, so the next one adds up debts alone: equity of 300 and debts of 200 end in
 * 500.
 */
const MOZAMBIQUE: ModelesEtats = {
  resultat: {
    titre: "Demonstração dos resultados por naturezas",
    rubriques: [
      rubrique(undefined, "Vendas de bens e de serviços", "701", "706"),
      charge(undefined, "Custo dos inventários vendidos ou consumidos", ...MARCHANDISES),
      charge(undefined, "Custos com o pessoal", ...PERSONNEL),
      charge(
        undefined,
        "Fornecimentos e serviços de terceiros",
        ...FOURNITURES,
        "618",
        ...SERVICES_EXTERIEURS,
      ),
      rubrique(undefined, "Outros ganhos e perdas operacionais", "758", "641", "658"),
      charge(undefined, "Gastos financeiros", "631"),
      total(undefined, "Resultados antes de impostos"),
      total(undefined, "Resultados líquidos do período"),
    ],
  },
  actif: {
    titre: "Activos",
    rubriques: [
      rubrique(undefined, "Inventários", "311"),
      dus(undefined, "Clientes", "411", "4191"),
      dus(undefined, "Outros activos correntes", ...AUTRES_TIERS_MOZAMBIQUE, "401", "4431", "4478"),
      { ...dus(undefined, "Caixa e bancos", ...BANQUES), comptes: ["571"] },
      total(undefined, "Total dos activos"),
    ],
  },
  passif: {
    titre: "Capital próprio e passivos",
    rubriques: [
      toujours(rubrique(undefined, "Capital social", "104")),
      rubrique(undefined, "Resultados transitados", "12"),
      toujours(rubrique(undefined, "Resultado líquido do período", ...COMPTES_RESULTAT)),
      total(undefined, "Total do capital próprio", "section"),
      dettes(undefined, "Fornecedores", "401"),
      dettes(undefined, "Empréstimos obtidos", ...BANQUES),
      dettes(undefined, "Impostos a pagar", "4431", "4478"),
      dettes(undefined, "Outros passivos correntes", ...AUTRES_TIERS_MOZAMBIQUE, "411", "4191"),
      total(undefined, "Total dos passivos", "section"),
      total(undefined, "Total do capital próprio e dos passivos"),
    ],
  },
};

/**
 * Typed as a full record, so a chart added to `PlanComptable` doesn't compile until it has its
 * models here.
 */
export const MODELES_ETATS: Readonly<Record<PlanComptable, ModelesEtats>> = {
  syscohada: SYSCOHADA,
  "pgc-ao": ANGOLA,
  "pgc-mz": MOZAMBIQUE,
};
