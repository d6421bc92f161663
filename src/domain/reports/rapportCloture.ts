/*
 * Builds the closing report of a period from the store's collections. `chiffresJournee` runs
 * first, because the sessions it returns decide which payments, settlements, returns and cash
 * movements count; discounts, cancellations and losses are chosen by their own instant instead.
 * The selected documents become rows through the mappers of `lignesRapport`, and the totals are
 * then summed from those same rows, so a total agrees with its list. `rapportClotureJour` is the
 * entry point that takes payment means and labels from the settings and the store.
 */
import type { NatureCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { creeEntre, indexerParId, sommeDe, sommeMontants, sommesPar, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterJour, type Journees } from "@/core/settings/fuseaux";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { comparerTextes } from "@/core/settings/textes";
import { remisesPrises } from "@/domain/orders/additionPayee";
import { annulationsArticles } from "@/domain/orders/etatsLignes";
import { additionsTropPayees } from "@/domain/orders/tropPercu";
import { CANAUX, type CanalMobile, canalPaiement } from "@/domain/payments/canaux";
import { estArdoise, estPrepaye } from "@/domain/payments/modesPaiement";
import { bilanSession } from "@/domain/till/bilanSession";
import { type ChiffresJournee, chiffresJournee } from "@/domain/till/clotureJournee";
import { type ArticleVendu, articlesVendus } from "./articlesVendus";
import { type Libelles, libellesRapport } from "./libellesRapport";
import {
  type AnnulationRapport,
  type AvarieRapport,
  annulationRapport,
  avariesMouvement,
  type EspecesRapport,
  especesRapport,
  type Fait,
  type MouvementMobile,
  mouvementsMobiles,
  type ReductionRapport,
  type ReglementRapport,
  type RemboursementRapport,
  reductionRapport,
  reglementRapport,
  remboursementRapport,
  type VenteSurCompte,
  venteSurCompte,
} from "./lignesRapport";
import { type VentesRapport, ventesRapport } from "./ventesRapport";

/**
 * Each name must be a list in `listes`, inside `calculerRapportCloture`, whose rows have a
 * `montant`: the totals are made by looping over these names. Losses are absent because their rows
 * carry no amount.
 */
const TOTALISEES = [
  "impayes",
  "reglementsArdoise",
  "avances",
  "prepayes",
  "tropPercus",
  "remboursements",
  "reductions",
  "annulations",
  "depenses",
  "entrees",
] as const;

export interface RapportCloture {
  chiffres: ChiffresJournee;
  /** Counted less expected cash of each cashier, where they differ. */
  ecarts: { caissier: string; montant: number }[];
  /**
   * One row per channel that had money in or out, plus cash in every case. `nombre` counts
   * payments and settlements, not refunds.
   */
  encaissements: ({ canal: Canal; nombre: number } & ChiffresJournee["canaux"][Canal])[];
  /** Mobile Money, refunds below 0; like every list below, oldest first. */
  mobile: MouvementMobile[];
  /**
   * Days without a mobile movement have no entry; in a listed day, an unused channel is 0.
   */
  mobileParJour: ({ jour: Jour } & Record<CanalMobile, number>)[];
  articles: ArticleVendu[];
  ventes: VentesRapport;
  impayes: VenteSurCompte[];
  reglementsArdoise: ReglementRapport[];
  /**
   * A settlement is either here or in `reglementsArdoise`, depending on whether it has a nature.
   */
  avances: (ReglementRapport & { nature: "prepaiement" | "acompte" })[];
  prepayes: VenteSurCompte[];
  /** Paid beyond the bill and not given back yet. */
  tropPercus: (Fait & { table: string })[];
  /**
   * Refunds recorded as cash movements. Mobile returns are found in `mobile`, with a negative
   * amount.
   */
  remboursements: RemboursementRapport[];
  reductions: ReductionRapport[];
  avaries: AvarieRapport[];
  annulations: AnnulationRapport[];
  depenses: EspecesRapport[];
  entrees: EspecesRapport[];
  /**
   * Cash that the tills brought in all, what was missing taken off. What they were lent isn't theirs: floats, change and
   * the owner's money; what left them for the safe or the bank still is.
   */
  especesRapportees: number;
  /** `diluants`: quantity of mixers served with bottles. */
  totaux: Record<(typeof TOTALISEES)[number] | "diluants", number>;
}

/**
 * Adds up signed amounts by business day and channel, so a day with more refunds than receipts
 * ends below 0. For instance, a lone return of 1000 on orange gives -1000.
 */
function parJour(
  mobile: readonly MouvementMobile[],
  jour: Libelles["jour"],
): RapportCloture["mobileParJour"] {
  const jours = new Map<Jour, RapportCloture["mobileParJour"][number]>();
  for (const { creeLe, canal, montant } of mobile) {
    const nom = jour(creeLe);
    // Every channel starts at 0 so that `+=` never meets an undefined value.
    const total = jours.get(nom) ?? { jour: nom, mtn: 0, orange: 0, momo: 0 };
    total[canal] += montant;
    jours.set(nom, total);
  }
  return [...jours.values()].sort((a, b) => comparerTextes(a.jour, b.jour));
}

/** What happened in [debut, fin[: money of the tills opened in it, and what was ordered, given or lost in it. */
export function calculerRapportCloture(
  donnees: Collections,
  { debut, fin }: { debut: string; fin: string },
  moyens: readonly MoyenPaiement[],
  libelles: Libelles,
): RapportCloture {
  const chiffres = chiffresJournee(donnees, debut, fin, moyens);
  // Tills opened in the period. Later selections of money go through this set.
  const sessions = new Set(chiffres.sessions.map(({ _id }) => _id));
  // Tests the till and not the instant: a payment made after `fin` in a till opened before it
  // still counts. A document without a session is dropped. Sorting here gives the lists below
  // their oldest-first order.
  const desSessions = <D extends { sessionId?: string; creeLe: string }>(documents: readonly D[]) =>
    trierParDate(documents.filter(({ sessionId }) => sessionId && sessions.has(sessionId)));
  // `debut` is included and `fin` is not, so two periods that follow each other never count a
  // document twice.
  const dansPeriode = creeEntre(debut, fin);
  const deLaPeriode = <D extends { creeLe: string }>(documents: readonly D[]) =>
    trierParDate(documents.filter(dansPeriode));

  // The channel is added to a copy, which leaves the stored document unchanged. It serves both the
  // count by channel and the mobile list.
  const paiements = desSessions(donnees.paiements).map((paiement) => ({
    ...paiement,
    canal: canalPaiement(paiement, moyens),
  }));
  const reglements = desSessions(donnees.reglements).map((reglement) => {
    const { mode, momo, operateur } = reglement;
    return { ...reglement, canal: canalPaiement({ mode, momo, operateur }, moyens) };
  });
  // `mouvementsMobiles` doesn't check the mode of returns, so the other modes have to be removed
  // here.
  const retours = desSessions(donnees.retours).filter(({ mode }) => mode === "momo");
  const caisse = desSessions(donnees.mouvementsCaisse);
  const remboursements = caisse.filter(({ nature }) => nature === "remboursement");
  // Refunds to clients have their own list; without this exclusion the same money would also
  // appear among the expenses.
  const sorties = caisse.filter(({ sens, nature }) => sens === "sortie" && nature !== "remboursement");

  // The three amounts are tested one by one and not through their balance: a channel with 1000
  // sold and 1000 refunded still gets its row.
  const encaissements = CANAUX.map((canal) => ({
    canal,
    ...chiffres.canaux[canal],
    nombre: [...paiements, ...reglements].filter((recu) => recu.canal === canal).length,
  })).filter(
    ({ canal, ventes, reglements: regle, rembourse }) => canal === "especes" || ventes || regle || rembourse,
  );
  // Adds up the differences of all the tills of a cashier; a till without one counts as 0. Tills
  // at -500 and +500 cancel out, and the cashier is then left out of the returned list.
  const ecarts = sommesPar(
    chiffres.sessions,
    ({ caissierId }) => caissierId,
    (session) => bilanSession(donnees, session).ecart ?? 0,
  );
  const mobile = mouvementsMobiles(paiements, reglements, retours, libelles);
  const articles = articlesVendus(donnees, dansPeriode, libelles.categorie);
  // Indexes the lines of the whole store and not just those of the period, since a cancellation
  // may concern a line ordered before `debut`.
  const lignes = indexerParId(donnees.lignes);

  // The keys are both fields of the report, through the spread below, and the names read by
  // `TOTALISEES`.
  const listes = {
    impayes: paiements.filter(estArdoise).map((paiement) => venteSurCompte(paiement, libelles)),
    prepayes: paiements.filter(estPrepaye).map((paiement) => venteSurCompte(paiement, libelles)),
    tropPercus: additionsTropPayees(donnees, paiements).map(({ commandeId, montant, creeLe }) => ({
      creeLe,
      montant,
      table: libelles.table(commandeId),
    })),
    avances: reglements.flatMap((reglement) =>
      reglement.nature ? { ...reglementRapport(reglement, libelles), nature: reglement.nature } : [],
    ),
    reglementsArdoise: reglements
      .filter(({ nature }) => !nature)
      .map((reglement) => reglementRapport(reglement, libelles)),
    remboursements: remboursements.map((sortie) => remboursementRapport(sortie, libelles)),
    reductions: remisesPrises(donnees, deLaPeriode(donnees.remises))
      .filter(({ montant, forfait }) => montant > 0 && !forfait)
      .map((remise) => reductionRapport(remise, libelles)),
    annulations: deLaPeriode(annulationsArticles(donnees)).flatMap((annulation) => {
      // A cancellation whose line can't be found has neither name nor price to show, so it gives
      // no row.
      const ligne = lignes.get(annulation.ligneId);
      return ligne ? annulationRapport(annulation, ligne, libelles) : [];
    }),
    depenses: sorties.map((sortie) => especesRapport(sortie, libelles)),
    entrees: caisse.filter(({ sens }) => sens === "entree").map((entree) => especesRapport(entree, libelles)),
  };
  // Sums by nature alone, without looking at the direction of the movement, so the sign is chosen
  // where the sum is used.
  const deNature = (...natures: NatureCaisse[]) =>
    sommeMontants(caisse.filter(({ nature }) => natures.includes(nature)));
  // Used for `especesRapportees` below. With 4500 expected, a difference of -100, floats of 1000,
  // 500 of change brought in and 2000 deposited: 4500 - 100 - 1000 - 500 + 2000 = 4900.
  const { fonds, attendu, ecartCaisses } = chiffres.especes;
  // `Object.fromEntries` loses the exact names of the keys, which is why the result is cast when
  // it is returned.
  const totaux = Object.fromEntries(TOTALISEES.map((nom) => [nom, sommeMontants(listes[nom])]));
  const diluants = sommeDe(articles, ({ diluant, qte }) => (diluant ? qte : 0));
  return {
    chiffres,
    ecarts: [...ecarts].flatMap(([id, montant]) =>
      montant ? { caissier: libelles.personne(id), montant } : [],
    ),
    encaissements,
    mobile,
    mobileParJour: parJour(mobile, libelles.jour),
    articles,
    ventes: ventesRapport(donnees, dansPeriode, articles, libelles),
    ...listes,
    avaries: deLaPeriode(donnees.mouvements)
      .filter(({ nature }) => nature === "perte")
      .flatMap((perte) => avariesMouvement(perte, libelles)),
    especesRapportees: attendu + ecartCaisses - fonds - deNature("appoint", "apport") + deNature("depot"),
    totaux: { ...totaux, diluants } as RapportCloture["totaux"],
  };
}

/** The report of the store for [debut, fin[, with the establishment's payment means. */
export const rapportClotureJour = (
  donnees: Collections,
  debut: string,
  fin: string,
  reglages: Pick<Reglages, "tresorerie"> & Journees,
): RapportCloture =>
  calculerRapportCloture(
    donnees,
    { debut, fin },
    moyensPaiement(reglages.tresorerie),
    libellesRapport(donnees, reglages),
  );

/** Of a business day. */
export const titreRapportCloture = (jour: Jour): string =>
  traduire("Rapport de clôture · {periode}", {
    periode: formaterJour(jour, { weekday: "long", day: "numeric", month: "long" }),
  });
