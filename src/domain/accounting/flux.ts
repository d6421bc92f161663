/*
 * Turns money facts into signed, dated lines that say what each sum was for, then adds them up.
 * lignesFlux builds one context, runs every source of SOURCES with it and sorts what they yield;
 * totauxFlux works on those lines alone. The direction held in CATEGORIES_FLUX links the two
 * halves: it decides whether a line counts as earned, spent or merely moved. Sales are the one
 * kind grouped by day and account, the others keep a line for each fact.
 */
import type { MouvementCaisse, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { grouper, sommeDe, sommeMontants, sommesPar } from "@/core/data/listes";
import { traduire, traduirePluriel, traduireStocke } from "@/core/i18n/traduire";
import { creerJourDe, type Journees } from "@/core/settings/fuseaux";
import type { Periode } from "@/core/settings/jours";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { nomActuel } from "@/domain/catalogue/nomFournisseur";
import {
  type ContexteArgent,
  FAITS_ARGENT,
  type FaitArgent,
  type NatureArgent,
} from "@/domain/till/faitsArgent";
import { COMPTES_TRESORERIE, type CompteTresorerie } from "@/domain/till/mouvementsTresorerie";
import { compteDepense } from "./comptesDepenses";
import { LIBELLE_FOND, libelleEcartCaisse, libelleNature } from "./entries/caisse";
import { libelleReglementClient } from "./entries/clients";
import { libelleEcartJournee, libelleFrais } from "./entries/tresorerie";

/** Where money comes from and where it goes. Between two accounts of money, it does neither. */
export const CATEGORIES_FLUX = {
  ventes: { sens: 1, libelle: traduire("Ventes encaissées") },
  ardoises: { sens: 1, libelle: traduire("Ardoises réglées") },
  apports: { sens: 1, libelle: traduire("Apports") },
  autresEntrees: { sens: 1, libelle: traduire("Autres entrées") },
  achats: { sens: -1, libelle: traduire("Achats payés comptant") },
  fournisseurs: { sens: -1, libelle: traduire("Fournisseurs réglés") },
  depenses: { sens: -1, libelle: traduire("Dépenses de fonctionnement") },
  personnel: { sens: -1, libelle: traduire("Personnel") },
  frais: { sens: -1, libelle: traduire("Frais bancaires et Mobile Money") },
  remboursements: { sens: -1, libelle: traduire("Remboursements aux clients") },
  autresSorties: { sens: -1, libelle: traduire("Autres sorties") },
  transferts: { sens: 0, libelle: traduire("Transferts entre comptes") },
} as const;

export type CategorieFlux = keyof typeof CATEGORIES_FLUX;

export interface LigneFlux {
  id: string;
  /**
   * The moment orders the lines, but the business day below decides the period: a payment made
   * late at night can carry the date of the day before.
   */
  le: string;
  jour: string;
  categorie: CategorieFlux;
  compte: CompteTresorerie;
  /** Above 0 for what came in. */
  montant: number;
  libelle: string;
  detail?: string;
  clientId?: string;
  /** Recorded outside of the tills. */
  horsCaisse?: true;
}

type ContexteFlux = Periode & ContexteArgent;

/**
 * Read only for money that leaves a till. Expenses are sorted by their account before this table
 * is reached, and a nature without an entry becomes "autresSorties".
 */
const SORTIES_CAISSE: Readonly<Partial<Record<MouvementCaisse["nature"], CategorieFlux>>> = {
  achat: "achats",
  avance: "personnel",
  remboursement: "remboursements",
  depot: "transferts",
};
/**
 * Expenses don't come through here either, and a nature that has no entry counts as
 * "autresEntrees".
 */
const TRESORERIE: Readonly<Partial<Record<MouvementTresorerie["nature"], CategorieFlux>>> = {
  virement: "transferts",
  frais: "frais",
  sortie: "autresSorties",
  apport: "apports",
};

/** An expense by what its account says of it. */
function categorieDepense(
  { source, jour }: FaitArgent<MouvementCaisse | MouvementTresorerie>,
  tresorerie: ReglagesTresorerie,
): CategorieFlux {
  const compte = compteDepense(source, { tresorerie, jour });
  // The order goes from one exact account to a whole family: 601 is a purchase, 661 falls under 66
  // and is personnel, 631 is a fee, and an account such as 618 ends up with the running expenses.
  if (compte === "601") return "achats";
  if (compte.startsWith("66")) return "personnel";
  return compte === "631" ? "frais" : "depenses";
}

function categorieCaisse(fait: FaitArgent<MouvementCaisse>, tresorerie: ReglagesTresorerie): CategorieFlux {
  // The direction is tested first because one nature can go both ways. Money that comes in is
  // never looked up in SORTIES_CAISSE, whatever its nature.
  const { sens, nature } = fait.source;
  if (sens === "entree") return nature === "apport" ? "apports" : "autresEntrees";
  return nature === "depense"
    ? categorieDepense(fait, tresorerie)
    : (SORTIES_CAISSE[nature] ?? "autresSorties");
}

/**
 * Zero would fall on the side of what went out, but lignesDe drops facts without an amount before
 * this is asked.
 */
const categorieEcart = (montant: number): CategorieFlux => (montant > 0 ? "autresEntrees" : "autresSorties");

/**
 * Both ends are included, and days compare as text because the year comes first.
 */
const dansPeriode = ({ jour }: Pick<LigneFlux, "jour">, { du, au }: Periode) => jour >= du && jour <= au;

type Source = (donnees: Collections, contexte: ContexteFlux) => Iterable<LigneFlux>;

/** One line for each fact of a kind, with what it was for. */
const lignesDe = <S, C extends string>(
  faits: (donnees: Collections, contexte: ContexteArgent) => Iterable<FaitArgent<S, C>>,
  dire: (
    fait: FaitArgent<S, C>,
    donnees: Collections,
    tresorerie: ReglagesTresorerie,
  ) => Pick<LigneFlux, "categorie" | "libelle"> & Partial<LigneFlux>,
): Source =>
  function* (donnees, contexte) {
    for (const fait of faits(donnees, contexte)) {
      const { id, le, jour, compte, montant } = fait;
      // The test comes before the call to dire, so only lines that are kept get worded. What dire
      // returns is spread last: a field that it sets wins over the one taken from the fact.
      if (montant && dansPeriode(fait, contexte))
        yield { id, le, jour, compte, montant, ...dire(fait, donnees, contexte.tresorerie) };
    }
  };

/** One line a day for each account that sales went to: there are hundreds of payments. */
const ventes: Source = function* (donnees, contexte) {
  // Payments are filtered before they are grouped, so the sum and the number of payments cover the
  // same period.
  const payees = [...FAITS_ARGENT.ventes(donnees, contexte)].filter((fait) => dansPeriode(fait, contexte));
  // The key doubles as the line's id and stays the same from one call to the next. Two cash
  // payments of 1,000 and 2,000 on one business day become a single line of 3,000 that tells of 2
  // payments.
  for (const [id, siennes] of grouper(payees, ({ jour, compte }) => `VE-${jour}-${compte}`)) {
    // The line takes the time of the last payment in the group. A group exists only through a
    // payment put in it, which is what the cast relies on.
    const { le, jour, compte } = siennes.at(-1) as (typeof siennes)[number];
    yield {
      id,
      le,
      jour,
      compte,
      montant: sommeMontants(siennes),
      categorie: "ventes",
      libelle: traduire("Ventes de la journée"),
      detail: traduirePluriel(siennes.length, "{n} encaissement", "{n} encaissements"),
    };
  }
};

/**
 * The Record type demands a source for each nature of fact, so a new nature won't compile until it
 * is told here. A supplier's payment tied to a till movement isn't marked horsCaisse, since the
 * till paid it.
 */
const SOURCES: Readonly<Record<NatureArgent, Source>> = {
  ventes,
  reglements: lignesDe(FAITS_ARGENT.reglements, ({ source }) => ({
    categorie: "ardoises",
    libelle: libelleReglementClient(source),
    clientId: source.clientId,
  })),
  remboursements: lignesDe(FAITS_ARGENT.remboursements, ({ source: { ticketNumero: numero, motif } }) => ({
    categorie: "remboursements",
    libelle: traduire("Remboursement du ticket {numero}", { numero }),
    detail: traduireStocke(motif),
  })),
  frais: lignesDe(FAITS_ARGENT.frais, ({ compte }) => ({
    categorie: "frais",
    libelle: libelleFrais(compte),
  })),
  especes: lignesDe(FAITS_ARGENT.especes, (fait, _, tresorerie) => {
    // The reason given is the best label, and the nature steps in when there is none. The nature
    // moves to the detail only if a reason took its place and no category is known, so it isn't
    // said twice.
    const { motif, nature, categorie } = fait.source;
    return {
      categorie: categorieCaisse(fait, tresorerie),
      libelle: traduireStocke(motif) || libelleNature(nature),
      detail: categorie || (motif ? libelleNature(nature) : undefined),
    };
  }),
  fonds: lignesDe(FAITS_ARGENT.fonds, () => ({ categorie: "apports", libelle: LIBELLE_FOND })),
  ecartsCaisses: lignesDe(FAITS_ARGENT.ecartsCaisses, ({ montant }) => ({
    categorie: categorieEcart(montant),
    libelle: libelleEcartCaisse(montant),
  })),
  fournisseurs: lignesDe(FAITS_ARGENT.fournisseurs, ({ source }, { fournisseurs }) => ({
    categorie: "fournisseurs",
    libelle: traduire("Règlement de {fournisseur}", { fournisseur: nomActuel(fournisseurs, source) }),
    detail: source.reference,
    horsCaisse: source.mouvementCaisseId ? undefined : true,
  })),
  tresorerie: lignesDe(FAITS_ARGENT.tresorerie, (fait, _, tresorerie) => {
    // An expense paid outside of the tills goes through the same account rule as one paid from
    // them, so that both end in the same category.
    const { nature, motif, categorie, piece } = fait.source;
    return {
      categorie:
        nature === "depense" ? categorieDepense(fait, tresorerie) : (TRESORERIE[nature] ?? "autresEntrees"),
      libelle: traduireStocke(motif),
      detail: joindre(categorie, piece) || undefined,
      horsCaisse: true,
    };
  }),
  ecartsJournees: lignesDe(FAITS_ARGENT.ecartsJournees, ({ source: { canal, justification }, montant }) => ({
    categorie: categorieEcart(montant),
    libelle: libelleEcartJournee(montant, canal),
    detail: justification && traduireStocke(justification),
    horsCaisse: true,
  })),
};

/** All that money did over a period, oldest first: together, the lines are what the balances of its accounts did. */
export function lignesFlux(
  donnees: Collections,
  periode: Periode & Pick<ContexteArgent, "premier">,
  reglages: Pick<Reglages, "tresorerie"> & Journees,
): LigneFlux[] {
  // The sources share one jourDe, built from the hour when the day ends and the time zone, so they
  // agree on the day of a fact.
  const contexte = { ...periode, ...reglages, jourDe: creerJourDe(reglages) };
  // Sources are read one after the other, so only the sort puts the lines in order of time. The id
  // settles facts of the same moment, which keeps the order stable between calls.
  return Object.values(SOURCES)
    .flatMap((source) => [...source(donnees, contexte)])
    .sort((a, b) => comparerTextes(a.le, b.le) || comparerTextes(a.id, b.id));
}

/** What came in on an account, and what left it. */
interface PassagesCompte {
  compte: CompteTresorerie;
  entrees: number;
  /**
   * Held as a positive amount, although the lines that it sums are below 0.
   */
  sorties: number;
}

export interface TotauxFlux {
  entrees: number;
  sorties: number;
  /** Not negative, largest first. */
  categories: readonly { categorie: CategorieFlux; montant: number }[];
  /** Transfers included: together they are what the balances did. */
  comptes: readonly PassagesCompte[];
}

export function totauxFlux(lignes: readonly LigneFlux[]): TotauxFlux {
  // For an account, the sign of each line tells whether money came in or left, whatever its
  // category. Both sums are therefore 0 or more.
  const positifs = (liste: readonly LigneFlux[]) => sommeDe(liste, ({ montant }) => Math.max(0, montant));
  const negatifs = (liste: readonly LigneFlux[]) => sommeDe(liste, ({ montant }) => Math.max(0, -montant));
  // Here the category decides, not the sign of the line: a negative amount in a category that
  // earns would lower what came in. Transfers have direction 0 and match neither call.
  const parSens = (sens: 1 | -1) =>
    sens * sommeMontants(lignes.filter(({ categorie }) => CATEGORIES_FLUX[categorie].sens === sens));
  // Multiplying by the direction makes spending positive, so a supplier's -300 and -100 add up to
  // 400. Transfers come to zero, and the filter below removes them.
  const categories = sommesPar(
    lignes,
    ({ categorie }) => categorie,
    ({ categorie, montant }) => CATEGORIES_FLUX[categorie].sens * montant,
  );
  const parCompte = grouper(lignes, ({ compte }) => compte);
  return {
    entrees: parSens(1),
    sorties: parSens(-1),
    categories: Array.from(categories, ([categorie, montant]) => ({ categorie, montant }))
      .filter(({ montant }) => montant > 0)
      .sort((a, b) => b.montant - a.montant),
    comptes: COMPTES_TRESORERIE.flatMap((compte) => {
      // The accounts keep the order of COMPTES_TRESORERIE, and one without a line is left out: its
      // empty array vanishes in the flatMap.
      const siennes = parCompte.get(compte) ?? [];
      return siennes.length ? { compte, entrees: positifs(siennes), sorties: negatifs(siennes) } : [];
    }),
  };
}
