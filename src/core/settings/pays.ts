/*
 * Holds for each listed country its currency, time zone, VAT, payroll rates and legal labels, with
 * a monthly income-tax scale for Angola and Mozambique. A caller turns a code into a record with
 * paysParCode, whose own-key test sends a word such as "constructor" to Cameroon like any unknown
 * code, then asks registrePays for the trade register, which a record may leave out. No tax is
 * worked out here: rates are percents and amounts are major units. The records are shared
 * constants, so callers must not change them. Labels pass through traduire once, when the module
 * loads, and keep the wording they got then.
 */
import { traduire } from "@/core/i18n/traduire";
import type { PlanComptable } from "./devises";

/** One bracket of a monthly income-tax scale, in major units of the currency. */
export interface TrancheImpot {
  /** Taxable amount from which the bracket applies. */
  des: number;
  /** Amount above which the rate applies. */
  base: number;
  /** Fixed tax by number of dependants, the last entry for that many or more; null: no tax. */
  fixes: readonly (number | null)[];
  /** Percent. */
  taux: number;
}

/**
 * Read with the fields of a bracket, the tax is the fixed part for the number of dependants, plus
 * `taux` percent of what exceeds `base`.
 */
export interface BaremeImpot {
  /** The employee's pension contribution is taken off before the scale is applied. */
  deduireCaisse: boolean;
  /**
   * Kept in ascending order of `des`. A bracket carries no upper limit: it ends where the next one
   * starts, and an amount below the first `des` falls in none.
   */
  tranches: readonly TrancheImpot[];
}

/**
 * The required fields are known for every country. An optional one that is missing means that the
 * table has nothing to say on the point, so readers have to handle undefined.
 */
export interface Pays {
  /**
   * Two capital letters, the same as the key of the record in PAYS; the two must be changed
   * together.
   */
  code: string;
  /**
   * Translated, and also what paysTries sorts by, so the order of the list can change with the
   * language.
   */
  nom: string;
  /**
   * IANA zone name, the form that Intl accepts as a time zone.
   */
  fuseau: string;
  /**
   * ISO currency code, shared by several countries: XAF by six of them and XOF by eight.
   */
  devise: string;
  /** Percent. */
  tva: number;
  /**
   * Text for people to read, not a rate to compute with: it may hold several rates, conditions, or
   * how the main one is made up. Congo's 18.9 is 18 plus a surtax of 5 % of it, 18 × 1.05.
   */
  tvaReduite?: string;
  /** Short and full name of the tax identifier. */
  identifiant: string;
  /**
   * Equal initials don't mean equal names: NIU and IFU each stand for two different wordings,
   * depending on the country.
   */
  identifiantLong: string;
  /**
   * Set for Angola and Mozambique only. Read it through registrePays, which fills in the default
   * for the others.
   */
  registre?: RegistreCommerce;
  /**
   * Set for Angola and Mozambique only.
   */
  plan?: PlanComptable;
  /** Social security fund. */
  caisse: string;
  /** Employee's pension contribution: percent of the gross, and monthly ceiling of its base in major units (0: none). */
  retraite: { taux: number; plafond: number };
  /**
   * A second levy beside the pension, in percent: 2.27 means 2.27 %. It has no field for a
   * ceiling, so the one of Gabon's CNAMGS is only told in the text of `aVerifier`.
   */
  autre?: { libelle: string; taux: number };
  /** Employer's contribution, in percent. */
  patronal?: number;
  /**
   * Only the name of the tax on salaries. Having one doesn't mean that its scale is known: see
   * `bareme`.
   */
  impot: string;
  /**
   * Without it there are no brackets to work the tax out from; only Angola and Mozambique have
   * one.
   */
  bareme?: BaremeImpot;
  /** Legal mention proposed for receipts. */
  mention?: string;
  /**
   * A notice to display, not a switch: its presence doesn't mean that the duty is in force.
   * Senegal's says that the implementing texts are still awaited.
   */
  factureCertifiee?: string;
  /** What the owner is asked to check with an accountant. */
  aVerifier: readonly string[];
}

export interface RegistreCommerce {
  /**
   * Not always initials: Angola's is the two words "Registo comercial", so leave room for them.
   */
  sigle: string;
  /**
   * A full sentence with its final stop, to be shown as it is.
   */
  libelle: string;
}

/**
 * Serves the fourteen countries of the table that give no `registre` of their own.
 */
const REGISTRE_DEFAUT: RegistreCommerce = {
  sigle: "RCCM",
  libelle: traduire("Registre du commerce et du crédit mobilier (OHADA)."),
};
/**
 * Spread into the records of the countries that use this identifier, so that its short and long
 * names stay paired.
 */
const NIF = { identifiant: "NIF", identifiantLong: traduire("Numéro d’Identification Fiscale") };

/**
 * Lets a scale be written as a table, one row a bracket. `des` and `base` are both numbers, so
 * swapping them would compile without a word.
 */
const tranche = (des: number, base: number, fixes: TrancheImpot["fixes"], taux: number): TrancheImpot => ({
  des,
  base,
  fixes,
  taux,
});

/**
 * Each `des` is a hundredth above its base, so exactly 300,000 still belongs to the bracket
 * before. The single fixed part holds for any number of dependants. A gross of 400,000 less 3 % of
 * pension leaves 388,000, taxed 49,250 + 19 % of 88,000 = 65,970. From the 300,000 row on, a fixed
 * part is the tax reached at the end of the previous bracket: 31,250 + 18 % of 100,000 = 49,250.
 * Changing a rate therefore means recomputing the rows below it.
 */
const BAREME_ANGOLA: BaremeImpot = {
  deduireCaisse: true,
  tranches: [
    tranche(150_000.01, 150_000, [12_500], 16),
    tranche(200_000.01, 200_000, [31_250], 18),
    tranche(300_000.01, 300_000, [49_250], 19),
    tranche(500_000.01, 500_000, [87_250], 20),
    tranche(1_000_000.01, 1_000_000, [187_250], 21),
    tranche(1_500_000.01, 1_500_000, [292_250], 22),
    tranche(2_000_000.01, 2_000_000, [402_250], 23),
    tranche(2_500_000.01, 2_500_000, [517_250], 24),
    tranche(5_000_000.01, 5_000_000, [1_117_250], 24.5),
    tranche(10_000_000.01, 10_000_000, [2_342_250], 25),
  ],
};

/**
 * Columns stand for 0, 1, 2, 3, and 4 or more dependants. Null and 0 differ: 0 still lets the rate
 * apply, null exempts. On 21,100, two dependants give 0 + 10 % of 100 = 10, while three give no
 * tax. On 40,000 with two, the tax is 1,700 + 20 % of 7,250 = 3,150. Fixed parts carry on from the
 * row above, as in 1,775 + 20 % of 28,000 = 7,375, so a changed rate shifts all the later rows.
 */
const BAREME_MOZAMBIQUE: BaremeImpot = {
  deduireCaisse: false,
  tranches: [
    tranche(20_250, 20_250, [0, null, null, null, null], 10),
    tranche(20_750, 20_750, [50, 0, null, null, null], 10),
    tranche(21_000, 21_000, [75, 25, 0, null, null], 10),
    tranche(21_250, 21_250, [100, 50, 25, 0, null], 10),
    tranche(21_750, 21_750, [150, 100, 75, 50, 0], 10),
    tranche(22_250, 22_250, [200, 150, 125, 100, 50], 15),
    tranche(32_750, 32_750, [1_775, 1_725, 1_700, 1_675, 1_625], 20),
    tranche(60_750, 60_750, [7_375, 7_325, 7_300, 7_275, 7_225], 25),
    tranche(144_750, 144_750, [28_375, 28_325, 28_300, 28_275, 28_225], 32),
  ],
};

/**
 * Kept apart from the table because it is both its CM entry and the fallback of paysParCode. The
 * pension base stops at the ceiling: a gross of 1,000,000 pays 4.2 % of 750,000, that is 31,500.
 */
const CAMEROUN: Pays = {
  code: "CM",
  nom: traduire("Cameroun"),
  fuseau: "Africa/Douala",
  devise: "XAF",
  tva: 19.25,
  tvaReduite: traduire("10 % sur le logement social"),
  identifiant: "NIU",
  identifiantLong: traduire("Numéro d’Identifiant Unique"),
  caisse: "CNPS",
  retraite: { taux: 4.2, plafond: 750_000 },
  autre: { libelle: traduire("Crédit foncier (CFC)"), taux: 1 },
  impot: "IRPP",
  aVerifier: [],
};

/**
 * A country added here also needs its entry in REGLES_TELEPHONE, or its phone numbers are read by
 * Cameroon's rules. A pension ceiling of 0 means that the whole gross counts; for CF, GQ, BJ, TG,
 * ML and GW, `aVerifier` asks to have that ceiling checked.
 */
const PAYS: Readonly<Record<string, Pays>> = {
  CM: CAMEROUN,
  GA: {
    code: "GA",
    nom: traduire("Gabon"),
    fuseau: "Africa/Libreville",
    devise: "XAF",
    tva: 18,
    tvaReduite: traduire("10 % et 5 %"),
    ...NIF,
    caisse: "CNSS",
    retraite: { taux: 5, plafond: 1_500_000 },
    autre: { libelle: traduire("CNAMGS (assurance maladie)"), taux: 2 },
    impot: "IRPP",
    factureCertifiee: traduire("Facture électronique normalisée prévue en 2026."),
    aVerifier: [
      traduire(
        "CNSS : 5 % dès la parution des arrêtés du décret de décembre 2025 (2,5 % avant), plafond de 1 500 000 F.",
      ),
      traduire("CNAMGS plafonnée à 2 500 000 F par mois ; TCS de 5 % à ajouter avec le comptable."),
    ],
  },
  CG: {
    code: "CG",
    nom: traduire("Congo"),
    fuseau: "Africa/Brazzaville",
    devise: "XAF",
    tva: 18.9,
    tvaReduite: traduire("18 % plus 5 % de surtaxe ; taux réduit de 5 %"),
    identifiant: "NIU",
    identifiantLong: traduire("Numéro d’Identification Unique"),
    caisse: "CNSS",
    retraite: { taux: 4, plafond: 1_200_000 },
    autre: { libelle: traduire("CAMU (assurance maladie)"), taux: 2.27 },
    impot: "ITS",
    factureCertifiee: traduire(
      "Système de facturation électronique certifiée (SFEC) à partir du 1er août 2026.",
    ),
    aVerifier: [traduire("Taux de la CAMU.")],
  },
  TD: {
    code: "TD",
    nom: traduire("Tchad"),
    fuseau: "Africa/Ndjamena",
    devise: "XAF",
    tva: 18,
    tvaReduite: traduire("9 %"),
    ...NIF,
    caisse: "CNPS",
    retraite: { taux: 3.5, plafond: 500_000 },
    impot: "IRPP",
    factureCertifiee: traduire("Facture électronique normalisée (FEN)."),
    aVerifier: [traduire("Barème de l’IRPP.")],
  },
  CF: {
    code: "CF",
    nom: traduire("Centrafrique"),
    fuseau: "Africa/Bangui",
    devise: "XAF",
    tva: 19,
    tvaReduite: traduire("5 %"),
    ...NIF,
    caisse: "CNSS",
    retraite: { taux: 3, plafond: 0 },
    impot: "IRPP",
    aVerifier: [traduire("Plafond de la CNSS.")],
  },
  GQ: {
    code: "GQ",
    nom: traduire("Guinée équatoriale"),
    fuseau: "Africa/Malabo",
    devise: "XAF",
    tva: 15,
    tvaReduite: traduire("5 % ou 6 %"),
    ...NIF,
    caisse: "INSESO",
    retraite: { taux: 4.5, plafond: 0 },
    impot: traduire("Impôt sur le revenu"),
    aVerifier: [
      traduire("Libellé de l’identifiant fiscal et taux réduits de TVA."),
      traduire("Plafond de l’INSESO et impôt sur les salaires."),
    ],
  },
  CI: {
    code: "CI",
    nom: traduire("Côte d’Ivoire"),
    fuseau: "Africa/Abidjan",
    devise: "XOF",
    tva: 18,
    tvaReduite: traduire("9 %"),
    identifiant: "NCC",
    identifiantLong: traduire("Numéro de Compte Contribuable"),
    caisse: "CNPS",
    retraite: { taux: 6.3, plafond: 3_375_000 },
    impot: "ITS",
    factureCertifiee: traduire(
      "Facture normalisée électronique (FNE) obligatoire depuis le 1er décembre 2025.",
    ),
    aVerifier: [
      traduire("Un identifiant unique (IDU) est annoncé à la place du NCC."),
      traduire("CMU de 500 F par mois : à ajouter en retenue fixe sur la fiche de chaque employé."),
    ],
  },
  BJ: {
    code: "BJ",
    nom: traduire("Bénin"),
    fuseau: "Africa/Porto-Novo",
    devise: "XOF",
    tva: 18,
    identifiant: "IFU",
    identifiantLong: traduire("Identifiant Fiscal Unique"),
    caisse: "CNSS",
    retraite: { taux: 3.6, plafond: 0 },
    impot: "ITS",
    factureCertifiee: traduire("Factures normalisées par MECeF ou e-MECeF."),
    aVerifier: [traduire("Plafond de la CNSS.")],
  },
  SN: {
    code: "SN",
    nom: traduire("Sénégal"),
    fuseau: "Africa/Dakar",
    devise: "XOF",
    tva: 18,
    tvaReduite: traduire("10 % pour le tourisme"),
    identifiant: "NINEA",
    identifiantLong: traduire("Numéro d’Identification National des Entreprises et Associations"),
    caisse: "IPRES",
    retraite: { taux: 5.6, plafond: 432_000 },
    impot: "IR",
    factureCertifiee: traduire("Facture électronique : loi votée, textes d’application attendus."),
    aVerifier: [
      traduire("Cadres : 2,4 % de plus à l’IPRES jusqu’à 1 296 000 F."),
      traduire("IR et TRIMF ; IPM partagée avec l’employeur."),
    ],
  },
  TG: {
    code: "TG",
    nom: traduire("Togo"),
    fuseau: "Africa/Lome",
    devise: "XOF",
    tva: 18,
    ...NIF,
    caisse: "CNSS",
    retraite: { taux: 4, plafond: 0 },
    impot: "IRPP",
    aVerifier: [
      traduire("Taux de TVA et barème de l’IRPP."),
      traduire("Plafond de la CNSS et cotisation à l’AMU."),
    ],
  },
  BF: {
    code: "BF",
    nom: traduire("Burkina Faso"),
    fuseau: "Africa/Ouagadougou",
    devise: "XOF",
    tva: 18,
    tvaReduite: traduire("10 % pour les hôtels et restaurants agréés"),
    identifiant: "IFU",
    identifiantLong: traduire("Identifiant Financier Unique"),
    caisse: "CNSS",
    retraite: { taux: 5.5, plafond: 800_000 },
    impot: "IUTS",
    factureCertifiee: traduire("Facture électronique certifiée (FEC) à partir du 1er juillet 2026."),
    aVerifier: [],
  },
  ML: {
    code: "ML",
    nom: traduire("Mali"),
    fuseau: "Africa/Bamako",
    devise: "XOF",
    tva: 18,
    tvaReduite: traduire("5 %"),
    ...NIF,
    caisse: "INPS",
    retraite: { taux: 3.6, plafond: 0 },
    autre: { libelle: traduire("AMO (assurance maladie)"), taux: 3.06 },
    impot: "ITS",
    aVerifier: [traduire("Taux réduit de TVA."), traduire("Plafond de l’INPS.")],
  },
  NE: {
    code: "NE",
    nom: traduire("Niger"),
    fuseau: "Africa/Niamey",
    devise: "XOF",
    tva: 19,
    tvaReduite: traduire("10 % et 5 %"),
    ...NIF,
    caisse: "CNSS",
    retraite: { taux: 5.25, plafond: 500_000 },
    impot: "ITS",
    factureCertifiee: traduire("Factures certifiées par le SECeF."),
    aVerifier: [],
  },
  GW: {
    code: "GW",
    nom: traduire("Guinée-Bissau"),
    fuseau: "Africa/Bissau",
    devise: "XOF",
    tva: 19,
    tvaReduite: traduire("10 % (médicaments, produits de base) ; 5 % au régime simplifié"),
    ...NIF,
    caisse: "INSS",
    retraite: { taux: 8, plafond: 0 },
    impot: traduire("Impôt sur le revenu (IRPS)"),
    aVerifier: [traduire("Plafond de l’INSS."), traduire("Nom et barème de l’impôt sur les salaires.")],
  },
  AO: {
    code: "AO",
    nom: traduire("Angola"),
    fuseau: "Africa/Luanda",
    devise: "AOA",
    tva: 14,
    tvaReduite: traduire(
      "7 % pour l’hôtellerie et la restauration (sous conditions) ; 5 % pour certains aliments ; médicaments exonérés",
    ),
    ...NIF,
    registre: {
      sigle: "Registo comercial",
      libelle: traduire("Numéro au registre du commerce (facultatif sur les factures)."),
    },
    plan: "pgc-ao",
    caisse: "INSS",
    retraite: { taux: 3, plafond: 0 },
    patronal: 8,
    impot: "IRT",
    bareme: BAREME_ANGOLA,
    mention: "Este documento não serve de factura.",
    factureCertifiee: traduire(
      "Toute facture doit sortir d’un logiciel validé par l’AGT, et la facture électronique en temps réel est obligatoire pour tous au 1er janvier 2027 : Mavek POS n’est pas encore validé, ses tickets portent « Este documento não serve de factura ».",
    ),
    aVerifier: [
      traduire("Taux de 7 % ou 14 % pour chaque restaurant ou hôtel, et aliments à 5 % ou exonérés."),
      traduire(
        "IRT des primes de vacances et de Noël ; indemnités de repas et de transport non imposées jusqu’à 30 000 Kz chacune.",
      ),
    ],
  },
  MZ: {
    code: "MZ",
    nom: traduire("Mozambique"),
    fuseau: "Africa/Maputo",
    devise: "MZN",
    tva: 16,
    tvaReduite: traduire(
      "5 % pour la santé et l’enseignement privés ; aliments de base et médicaments exonérés",
    ),
    identifiant: "NUIT",
    identifiantLong: traduire("Número Único de Identificação Tributária"),
    registre: {
      sigle: "NUEL",
      libelle: traduire("Número Único de Entidade Legal, obligatoire pour une société."),
    },
    plan: "pgc-mz",
    caisse: "INSS",
    retraite: { taux: 3, plafond: 0 },
    patronal: 4,
    impot: "IRPS",
    bareme: BAREME_MOZAMBIQUE,
    mention: "Processado por computador.",
    factureCertifiee: traduire(
      "Les factures doivent sortir d’un logiciel autorisé par l’AT et sont déposées chaque mois sur e-Declaração : Mavek POS n’est pas encore sur la liste de l’AT.",
    ),
    aVerifier: [
      traduire("Base de l’IRPS (brut, ou brut moins l’INSS) et traitement des indemnités et du 13e mois."),
      traduire(
        "Salaire minimum du secteur (hôtellerie 10 600 MT, services 10 845 MT depuis le 1er avril 2026).",
      ),
    ],
  },
};

/** A country that isn't in the table counts as Cameroon. */
export const paysParCode = (code?: string): Pays =>
  (code && Object.hasOwn(PAYS, code) ? PAYS[code] : undefined) ?? CAMEROUN;

/**
 * Object.values makes a new array, so sorting it leaves the table alone. French collation puts
 * "Bénin" before "Burkina Faso"; a plain comparison of characters would put it after.
 */
export const paysTries = (): Pays[] => Object.values(PAYS).sort((a, b) => a.nom.localeCompare(b.nom, "fr"));

/**
 * Asks for the one field it reads, so a partial record will do.
 */
export const registrePays = (pays: Pick<Pays, "registre">): RegistreCommerce =>
  pays.registre ?? REGISTRE_DEFAUT;
