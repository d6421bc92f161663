/*
 * Holds the fixed list of accounts and journals and translates between the numbers entries are
 * written with and those a chart displays. Entries, rules and settings keep the keys of COMPTES,
 * and compteDuPlan turns a key into a number and a title just for display. Its result can't be
 * turned back into a key, because several accounts may share one number in a chart. Class headings
 * and the comparison of numbers therefore work on displayed numbers, while the test for charges
 * and products works on keys.
 */
import { traduire } from "@/core/i18n/traduire";
import type { PlanComptable } from "@/core/settings/devises";
import { comparerTextes } from "@/core/settings/textes";

/**
 * The accounts that entries are written to: their title, then their number and title in the charts of Angola and of
 * Mozambique. Every rule speaks in the numbers of the first column; screens and files show those of the chart in force.
 */
const COMPTES = {
  104: [traduire("Compte de l'exploitant"), "51 Capital", "5.1 Capital"],
  12: [traduire("Report à nouveau"), "81 Resultados transitados", "5.9 Resultados transitados"],
  165: [
    traduire("Dépôts et cautionnements reçus"),
    "37.9 Outros valores a receber e a pagar",
    "4.6.9 Credores diversos",
  ],
  181: [
    traduire("Comptes de liaison des établissements"),
    "37.7.1 Transacções entre a sede e as dependências da empresa",
    "4.5.9 Devedores diversos",
  ],
  311: [traduire("Marchandises"), "26 Mercadorias", "2.2 Mercadorias"],
  401: [
    traduire("Fournisseurs"),
    "32.1.2.1 Fornecedores - correntes - Não grupo - Nacionais",
    "4.2.1 Fornecedores c/c",
  ],
  408: [
    traduire("Fournisseurs, factures non parvenues"),
    "32.8 Fornecedores - facturas em recepção e conferência",
    "4.9.1.9 Outros acréscimos de gastos",
  ],
  411: [traduire("Clients"), "31.1.2.1 Clientes - correntes - Não grupo - Nacionais", "4.1.1 Clientes c/c"],
  4191: [
    traduire("Clients, avances et acomptes reçus"),
    "31.9.1 Clientes - saldos credores - Adiantamentos",
    "4.1.9 Adiantamentos de clientes",
  ],
  4194: [
    traduire("Clients, dettes pour emballages consignés"),
    "31.9.2 Clientes - saldos credores - Embalagens a devolver",
    "4.6.9 Credores diversos",
  ],
  421: [
    traduire("Personnel, avances et acomptes"),
    "36.3 Pessoal - adiantamentos",
    "4.5.1.2 Adiantamentos aos trabalhadores",
  ],
  4286: [
    traduire("Personnel, pourboires à reverser"),
    "36.9 Pessoal - outros",
    "4.6.2.9 Outras operações com os trabalhadores",
  ],
  4431: [
    traduire("État, TVA facturée sur ventes"),
    "34.5.3.1 IVA liquidado - Operações gerais",
    "4.4.3.3.1 IVA liquidado - Operações gerais",
  ],
  4478: [traduire("État, taxe de séjour collectée"), "34.9 Outros impostos", "4.4.4.2 Impostos autárquicos"],
  471: [
    traduire("Compte d'attente à régulariser"),
    "37.9 Outros valores a receber e a pagar",
    "4.5.9 Devedores diversos",
  ],
  521: [traduire("Banques"), "43.1 Depósitos à ordem - Moeda nacional", "1.2.1 Depósitos à ordem"],
  552: [
    traduire("Monnaie électronique (Mobile Money)"),
    "44.1 Outros depósitos - Moeda nacional",
    "1.2.9 Bancos - Moeda electrónica (subconta a criar)",
  ],
  571: [traduire("Caisse¦comptabilité"), "45.2 Caixa - Valores para depositar", "1.1 Caixa"],
  601: [
    traduire("Achats de marchandises"),
    "71 Custo das mercadorias vendidas e das matérias consumidas",
    "6.1.1.2 Custo dos inventários vendidos ou consumidos - De mercadorias",
  ],
  6031: [
    traduire("Variation des stocks de marchandises"),
    "71 Custo das mercadorias vendidas e das matérias consumidas",
    "6.1.1.2 Custo dos inventários vendidos ou consumidos - De mercadorias",
  ],
  6051: [traduire("Eau"), "75.2.11 Água", "6.3.2.1.1 Água"],
  6052: [traduire("Électricité¦charge"), "75.2.12 Electricidade", "6.3.2.1.2 Electricidade"],
  6053: [
    traduire("Carburant et autres énergies"),
    "75.2.13 Combustíveis e outros fluídos",
    "6.3.2.1.3 Combustíveis",
  ],
  6054: [
    traduire("Fournitures d'entretien"),
    "75.2.28 Limpeza, higiene e conforto",
    "6.3.2.3.5 Limpeza, higiene e conforto",
  ],
  6055: [
    traduire("Fournitures de bureau"),
    "75.2.17 Material de escritório",
    "6.3.2.1.6 Material de escritório",
  ],
  6056: [
    traduire("Petit matériel et outillage"),
    "75.2.16 Ferramentas e utensílios de desgaste rápido",
    "6.3.2.1.4 Ferramentas e utensílios de desgaste rápido",
  ],
  608: [
    traduire("Achats d'emballages"),
    "71.4 Embalagens de consumo",
    "6.1.1.6.3 Custo dos inventários vendidos ou consumidos - Materiais",
  ],
  618: [traduire("Frais de transport"), "75.2.23 Deslocações e estadas", "6.3.2.2.2 Transportes de carga"],
  622: [
    traduire("Locations et charges locatives"),
    "75.2.21 Rendas e alugueres",
    "6.3.2.3.2 Rendas e alugueres",
  ],
  624: [
    traduire("Entretien, réparations et maintenance"),
    "75.2.26 Conservação e reparação",
    "6.3.2.2.1 Manutenção e reparação",
  ],
  627: [
    traduire("Publicité et relations publiques"),
    "75.2.29 Publicidade e propaganda",
    "6.3.2.2.7 Publicidade e propaganda",
  ],
  628: [traduire("Frais de télécommunications"), "75.2.20 Comunicação", "6.3.2.2.4 Comunicações"],
  631: [traduire("Frais bancaires et de paiement"), "76.7 Serviços bancários", "6.9.8.1 Serviços bancários"],
  632: [traduire("Honoraires et conseils"), "75.2.34 Honorários e avenças", "6.3.2.2.5 Honorários"],
  638: [
    traduire("Autres charges externes"),
    "75.2.39 Outros serviços",
    "6.3.2.9.9 Outros fornecimentos e serviços",
  ],
  641: [traduire("Impôts et taxes"), "75.3 Impostos", "6.8.2 Impostos e taxas"],
  658: [
    traduire("Charges diverses"),
    "75.8 Outros custos e perdas operacionais",
    "6.8.9.9 Outros gastos operacionais - Outros",
  ],
  661: [
    traduire("Rémunérations du personnel"),
    "72.2 Remunerações - Pessoal",
    "6.2.2 Remunerações dos trabalhadores",
  ],
  664: [
    traduire("Charges sociales"),
    "72.5.2 Encargos sobre remunerações - Pessoal",
    "6.2.3 Encargos sobre remunerações",
  ],
  701: [
    traduire("Ventes de marchandises"),
    "61.3.1 Vendas - Mercadorias - Mercado nacional",
    "7.1.1 Vendas - Mercadorias",
  ],
  706: [
    traduire("Services vendus"),
    "62.1.1 Prestações de serviço - Serviços principais - Mercado nacional",
    "7.2 Prestação de serviços",
  ],
  758: [
    traduire("Produits divers"),
    "63.8 Outros proveitos e ganhos operacionais",
    "7.6.9.9 Outros rendimentos e ganhos operacionais - Outros",
  ],
} as const satisfies Record<number, readonly [string, string, string]>;

/**
 * The keys are written as numbers but used as text, so the template type turns 104 into "104".
 * Adding a row to the table is enough to extend the type.
 */
export type Compte = `${keyof typeof COMPTES}`;

/**
 * Narrows text from settings or elsewhere to a known account. Looking at own keys alone matters:
 * "constructor" is found on any plain object through its prototype, yet it is no account.
 */
export const estCompte = (numero: string): numero is Compte => Object.hasOwn(COMPTES, numero);

/** First digit of a number, in any chart. */
export const classeCompte = (numero: string): number => Number(numero[0]);

/** Charges and products; the others stand in the balance sheet. */
export const estCompteResultat = (compte: Compte): boolean => classeCompte(compte) >= 6;
/**
 * Built while the module loads, so the two functions above have to be defined before it. Keys that
 * look like integers are listed in ascending numeric order, which puts 6031 after 758; sort with
 * comparerNumerosComptes where the order of a chart is wanted. The class is read from our own
 * numbers: in Angola's chart, results carried forward are 81 and would pass for a result account.
 */
export const COMPTES_RESULTAT = (Object.keys(COMPTES) as Compte[]).filter(estCompteResultat);

/**
 * Positions in a row of COMPTES, where 0 is our own title. SYSCOHADA has no entry because its
 * number is the key itself, so it has to be dealt with before this is read.
 */
const COLONNES = { "pgc-ao": 1, "pgc-mz": 2 } as const;

/** Number and title of an account as the chart in force has them. */
export function compteDuPlan(compte: Compte, plan: PlanComptable): { numero: string; intitule: string } {
  // Returning here also narrows the type of the chart to those that have a column.
  if (plan === "syscohada") return { numero: compte, intitule: COMPTES[compte][0] };
  // The number ends at the first space, so it can't contain one itself: "75.2.11 Água" gives
  // "75.2.11" and "Água". Accounts that share a number in a column, such as 601 and 6031 under 71,
  // should share the title too, since comptesBalance groups them by number and takes the title of
  // the first.
  const [numero = "", ...mots] = COMPTES[compte][COLONNES[plan]].split(" ");
  // Puts back the spaces that the split removed from titles of several words.
  return { numero, intitule: mots.join(" ") };
}

/**
 * Lists the classes that the accounts above fall into, chart by chart. One digit means different
 * things: sales are in class 7 for SYSCOHADA and in class 6 for Angola. An account in a new class
 * needs a heading here, or titreClasse shows the bare number.
 */
const CLASSES = {
  syscohada: {
    1: traduire("Classe 1 · Capitaux"),
    3: traduire("Classe 3 · Stocks"),
    4: traduire("Classe 4 · Tiers"),
    5: traduire("Classe 5 · Trésorerie"),
    6: traduire("Classe 6 · Charges"),
    7: traduire("Classe 7 · Produits"),
  },
  "pgc-ao": {
    2: "Existências",
    3: "Terceiros",
    4: "Meios monetários",
    5: "Capital e reservas",
    6: "Proveitos e ganhos por natureza",
    7: "Custos e perdas por natureza",
    8: "Resultados",
  },
  "pgc-mz": {
    1: "Meios financeiros",
    2: "Inventários e activos biológicos",
    4: "Contas a receber, contas a pagar, acréscimos e diferimentos",
    5: "Capital próprio",
    6: "Gastos e perdas",
    7: "Rendimentos e ganhos",
  },
} as const satisfies Record<PlanComptable, Readonly<Record<number, string>>>;

/** Heading of the class that an account shown in a chart belongs to. */
export function titreClasse(numero: string, plan: PlanComptable): string {
  // The number has to come from the same chart as the headings: 75.2.11 gives 7, which stands for
  // costs in Angola's chart but for products in SYSCOHADA.
  const n = classeCompte(numero);
  const intitule = (CLASSES[plan] as Readonly<Record<number, string>>)[n];
  // A class without a heading still gets a readable one, for example "Classe 2" in SYSCOHADA
  // before translation.
  if (!intitule) return traduire("Classe {n}", { n });
  // SYSCOHADA headings already begin with their class, so adding it again would repeat it. For the
  // others, 7 becomes "Classe 7 · Custos e perdas por natureza".
  return plan === "syscohada" ? intitule : traduire("Classe {n} · {intitule}", { n, intitule });
}

/** Groups after the first dot are numbers: 75.2.9 comes before 75.2.11. */
export function comparerNumerosComptes(a: string, b: string): number {
  // The result is negative, zero or positive as sort expects. Numbers without dots, as in
  // SYSCOHADA, have a single group and are compared as text alone.
  const [groupes, autres] = [a.split("."), b.split(".")];
  for (const [rang, groupe] of groupes.entries()) {
    const autre = autres[rang];
    // All groups so far were equal and the second number has ended, so the longer one follows its
    // parent: 71.4 comes after 71.
    if (autre === undefined) return 1;
    // For the first group the rank is 0, which skips the subtraction and compares as text, so that
    // 104 comes before 12 as in a chart of accounts. For later groups 9 - 11 = -2 puts 75.2.9
    // first. A difference of 0, or NaN from a group that is no number, falls through to the
    // comparison of texts.
    const ordre = (rang && Number(groupe) - Number(autre)) || comparerTextes(groupe, autre);
    if (ordre) return ordre;
  }
  // Reached once every group of the first number has found its equal. The outcome is 0 for the
  // same number, or negative when the second goes on: 71 against 71.4 gives 1 - 2 = -1.
  return groupes.length - autres.length;
}

/** Code and title in SYSCOHADA, then in the two other charts. */
const JOURNAUX = {
  VE: [traduire("Ventes"), "VD", "Diário de Vendas"],
  AC: [traduire("Achats"), "CP", "Diário de Compras"],
  CA: [traduire("Caisse¦comptabilité"), "CX", "Diário de Caixa"],
  BQ: [traduire("Banque"), "BC", "Diário de Bancos"],
  MM: [traduire("Mobile Money"), "ME", "Diário de Moeda Electrónica"],
  OD: [traduire("Opérations diverses"), "OD", "Diário de Operações Diversas"],
  AN: [traduire("À-nouveaux"), "AB", "Diário de Abertura"],
} as const;

/**
 * Entries carry these keys whatever the chart; the codes of the Portuguese-language charts serve
 * for display.
 */
export type Journal = keyof typeof JOURNAUX;
/**
 * Follows the order in which the table is written, since keys made of letters keep it. Moving a
 * row therefore moves the journal wherever this list is shown.
 */
export const CODES_JOURNAUX = Object.keys(JOURNAUX) as readonly Journal[];

export function journalDuPlan(journal: Journal, plan: PlanComptable): { code: string; intitule: string } {
  // The two Portuguese-language charts share one code and title. AC is shown as CP and CA as CX
  // there, so a displayed code should not be used as a key.
  const [titre, code, intitule] = JOURNAUX[journal];
  return plan === "syscohada" ? { code: journal, intitule: titre } : { code, intitule };
}
