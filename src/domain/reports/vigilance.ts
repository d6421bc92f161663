/*
 * Turns the documents of a period into points for a manager, each with a severity, and sums them
 * up by person. `pointsDe` computes the thresholds and the test of the period once, hands them to
 * one builder per kind of operation, then joins and sorts what they return. The builders only read
 * the collections and don't depend on each other. The week goes through the same function with an
 * earlier start, then leaves out the "info" points before it groups the others.
 */
import type { NatureCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import type { MotifPerte } from "@/core/data/documents/stock";
import type { Retour } from "@/core/data/documents/ventes";
import { creeEntre, indexerParId, memoriserListes, sommeDe } from "@/core/data/listes";
import { texteDecimal, traduireStocke } from "@/core/i18n/traduire";
import { type Devise, facteurDevise } from "@/core/settings/devises";
import { JOUR_MS } from "@/core/settings/jours";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { remisesPrises } from "@/domain/orders/additionPayee";
import { annulationsArticles, lignesActives, preparationAtteinte } from "@/domain/orders/etatsLignes";
import { bilanComplet, bilanSession } from "@/domain/till/bilanSession";

/**
 * "info" points are listed with the others, but `pointsAControler` drops them, and so do the
 * totals by person.
 */
export type GraviteVigilance = "danger" | "alerte" | "info";

interface Point {
  /** Of the document that tells it. */
  id: string;
  gravite: GraviteVigilance;
  creeLe: string;
  /** Who did it; the cashier, for a gap of their till and for a tab. */
  parId: IdPersonne | undefined;
  /** Only when it was someone else. */
  valideParId?: IdPersonne;
  /**
   * In the smallest unit of the currency and without a sign: a gap tells its direction in `sens`.
   * Drawer openings and losses have none, which sums take as 0.
   */
  montant?: number;
}

/** One operation that a manager should know about. */
export type PointVigilance = Point &
  (
    | { type: "annulation"; article: string; motif: string; etat: "servie" | "preparation" | "envoyee" }
    | { type: "remise"; motif: string; part: number }
    | { type: "retour"; ticket: string; motif: string; mode: Retour["mode"] }
    | { type: "ecart"; sens: "manque" | "excedent" }
    | { type: "sortie"; nature: NatureCaisse; motif: string }
    | { type: "ardoise"; clientId: string | undefined }
    | { type: "tiroir" }
    | { type: "perte"; motif: MotifPerte; articles: number }
  );

/**
 * A fraction of the bill, reached at exactly 0.15. The `part` of a point is a whole percentage
 * instead.
 */
const SEUIL_PART_REMISE = 0.15;

/**
 * From which amounts on one should know: 10,000 francs that leave a drawer, 2,000 of a discount, 500 that a count misses.
 * Elsewhere they follow the largest note, since 500 euros are no small change.
 */
function seuilsMonnaie({ billets: [grosBillet = 10_000], decimales }: Monnaie) {
  // The first note must be the largest, and 10,000 stands in when the list is empty. The factor
  // brings it to the smallest unit: a note of 1,000 with two decimals gives 100,000, hence 20,000
  // for a discount and 5,000 for a gap.
  const sortie = grosBillet * facteurDevise({ decimales });
  return { sortie, remise: sortie / 5, ecart: sortie / 20 };
}

type Monnaie = Pick<Devise, "decimales" | "billets">;
type Seuils = ReturnType<typeof seuilsMonnaie>;

/**
 * Ranks for the sort, the lowest first. The Record type makes a new severity fail to compile until
 * it has a rank.
 */
const ORDRE_GRAVITE: Readonly<Record<GraviteVigilance, number>> = { danger: 0, alerte: 1, info: 2 };

/**
 * Every reason needs an entry here, or the point of a loss would have no severity and the sort
 * would compare NaN.
 */
const GRAVITES_PERTE: Readonly<Record<MotifPerte, GraviteVigilance>> = {
  vol: "danger",
  personnel: "alerte",
  offert: "alerte",
  casse: "info",
  peremption: "info",
  autre: "info",
};
type DuJour = ReturnType<typeof creeEntre>;

/**
 * Returns an object to spread, so that the key is absent, rather than undefined, when nobody else
 * approved.
 */
const approbation = (parId: IdPersonne | undefined, valideParId: IdPersonne | undefined) =>
  valideParId && valideParId !== parId ? { valideParId } : {};

/**
 * The fields that every point shares. A builder that must name someone other than the document's
 * `parId` has to set it after this spread, or the spread would overwrite it.
 */
const source = ({ _id: id, creeLe, parId }: { _id: string; creeLe: string; parId?: IdPersonne }) => ({
  id,
  creeLe,
  parId,
});

function annulations(donnees: Collections, duJour: DuJour): PointVigilance[] {
  const lignes = indexerParId(donnees.lignes);
  return annulationsArticles(donnees).flatMap((annulation) => {
    const { ligneId, motif, parId, valideParId } = annulation;
    const ligne = lignes.get(ligneId);
    // A line that can't be found has neither name nor price to tell. The period is tested on the
    // cancellation that `annulationsArticles` returned from the whole store, so one made earlier
    // isn't replaced by a repeat made today.
    if (!ligne || !duJour(annulation)) return [];
    const atteinte = preparationAtteinte(donnees, ligneId);
    // An article that was ready is told like a served one, since its preparation was finished.
    // Without any state reached, it was merely sent.
    const etat = atteinte === "prete" ? "servie" : (atteinte ?? "envoyee");
    return {
      ...source(annulation),
      ...approbation(parId, valideParId),
      type: "annulation",
      gravite: ({ servie: "danger", preparation: "alerte", envoyee: "info" } as const)[etat],
      montant: montantLigne(ligne),
      article: `${texteDecimal(ligne.qte)} × ${ligne.nom}`,
      motif,
      etat,
    };
  });
}

function remises(donnees: Collections, duJour: DuJour, seuils: Seuils): PointVigilance[] {
  // Discounts that carry `lot` or `forfait` give no point, whatever their amount.
  const simples = donnees.remises.filter(duJour).filter(({ lot, forfait }) => !lot && !forfait);
  return remisesPrises(donnees, simples).map((remise) => {
    const { commandeId, montant, motif, fidelite, parId, valideParId } = remise;
    // The bill is that of the active lines, including those of orders joined together: 1,000 off
    // an order of 2,000 joined to one of 18,000 is 5 %, not 50 %.
    const addition = sommeDe(lignesActives(donnees, commandeId), montantLigne);
    // Avoids dividing by zero when no active line is left; the amount alone then decides.
    const part = addition > 0 ? montant / addition : 0;
    // Either test is enough. 2,000 francs off 20,000 is 10 % but counts by its amount; 300 off
    // 2,000 counts by its share.
    const forte = montant >= seuils.remise || part >= SEUIL_PART_REMISE;
    return {
      ...source(remise),
      ...approbation(parId, valideParId),
      type: "remise",
      gravite: forte && !fidelite ? "alerte" : "info",
      montant,
      motif: traduireStocke(motif),
      part: Math.round(part * 100),
    };
  });
}

/**
 * A return is an alert whatever its amount, so no threshold is needed.
 */
const retours = (donnees: Collections, duJour: DuJour): PointVigilance[] =>
  donnees.retours.filter(duJour).map((retour) => ({
    ...source(retour),
    ...approbation(retour.parId, retour.valideParId),
    type: "retour",
    gravite: "alerte",
    montant: retour.montant,
    ticket: retour.ticketNumero,
    motif: traduireStocke(retour.motif),
    mode: retour.mode,
  }));

/**
 * Compares the cash counted at each closing of the period with what its session should hold. The
 * session may have opened long before. The point names the cashier of the session, set after
 * `source`, and not whoever closed it.
 */
function ecarts(
  donnees: Collections,
  duJour: DuJour,
  seuils: Seuils,
  gardeDepuis?: string,
): PointVigilance[] {
  const sessions = indexerParId(donnees.sessions);
  return donnees.fermetures.filter(duJour).flatMap((fermeture) => {
    const session = sessions.get(fermeture.sessionId);
    // Without the session, or when part of its operations may be gone from the device, the
    // expected cash would be wrong and the gap with it.
    if (!session || !bilanComplet({ fermeture }, gardeDepuis)) return [];
    const { attendues } = bilanSession(donnees, session);
    // Negative when cash is missing, which is "danger"; a surplus is an "alerte".
    const ecart = fermeture.especesComptees - attendues;
    // A gap equal to the threshold is told; a smaller one is dropped altogether, not kept as
    // "info".
    if (Math.abs(ecart) < seuils.ecart) return [];
    return {
      ...source(fermeture),
      parId: session.caissierId,
      type: "ecart",
      gravite: ecart < 0 ? "danger" : "alerte",
      montant: Math.abs(ecart),
      sens: ecart < 0 ? "manque" : "excedent",
    };
  });
}

/**
 * Unlike small gaps, small amounts that leave the drawer are kept, as "info".
 */
const sorties = (donnees: Collections, duJour: DuJour, seuils: Seuils): PointVigilance[] =>
  donnees.mouvementsCaisse
    .filter(duJour)
    .filter(({ sens }) => sens === "sortie")
    .map((sortie) => ({
      ...source(sortie),
      ...approbation(sortie.parId, sortie.valideParId),
      type: "sortie",
      gravite: sortie.montant >= seuils.sortie ? "alerte" : "info",
      montant: sortie.montant,
      nature: sortie.nature,
      motif: traduireStocke(sortie.motif),
    }));

/** A tab is approved by someone else only when it goes over what the customer may owe. */
const ardoises = (donnees: Collections, duJour: DuJour): PointVigilance[] =>
  donnees.paiements
    .filter(duJour)
    .filter(
      ({ mode, caissierId, valideParId }) => mode === "ardoise" && valideParId && valideParId !== caissierId,
    )
    .map((paiement) => ({
      ...source(paiement),
      ...approbation(paiement.caissierId, paiement.valideParId),
      parId: paiement.caissierId,
      type: "ardoise",
      gravite: "alerte",
      montant: paiement.montant,
      clientId: paiement.clientId,
    }));

const tiroirs = (donnees: Collections, duJour: DuJour): PointVigilance[] =>
  donnees.audits
    .filter(duJour)
    .filter(({ action }) => action === "caisse.tiroir")
    .map((entree) => ({ ...source(entree), type: "tiroir", gravite: "alerte" }));

const pertes = (donnees: Collections, duJour: DuJour): PointVigilance[] =>
  donnees.mouvements
    .filter(duJour)
    .filter(({ nature }) => nature === "perte")
    .map((perte) => {
      // The default covers a loss recorded without a reason, which would otherwise find no
      // severity in the table.
      const { motif = "autre", lignes } = perte;
      return {
        ...source(perte),
        type: "perte",
        gravite: GRAVITES_PERTE[motif],
        motif,
        articles: lignes.length,
      };
    });

interface Journee {
  debut: string;
  fin: string;
  /**
   * Used for till gaps alone, since their expected cash rests on operations older than the
   * closing.
   */
  gardeDepuis?: string;
}

function pointsDe(
  donnees: Collections,
  { debut, fin, gardeDepuis }: Journee,
  monnaie: Monnaie,
): readonly PointVigilance[] {
  const seuils = seuilsMonnaie(monnaie);
  const duJour = creeEntre(debut, fin);
  // The spreads make a new array, so sorting in place leaves the store's lists alone. Equal
  // severities give 0 and fall through to `parCreation`, whose arguments are swapped to put the
  // newest first.
  return [
    ...annulations(donnees, duJour),
    ...remises(donnees, duJour, seuils),
    ...retours(donnees, duJour),
    ...ecarts(donnees, duJour, seuils, gardeDepuis),
    ...sorties(donnees, duJour, seuils),
    ...ardoises(donnees, duJour),
    ...tiroirs(donnees, duJour),
    ...pertes(donnees, duJour),
  ].sort((a, b) => ORDRE_GRAVITE[a.gravite] - ORDRE_GRAVITE[b.gravite] || parCreation(b, a));
}

/**
 * What deserves a look in [debut, fin[, the most serious first, then the newest. `gardeDepuis` is the first instant whose
 * operations this device still has.
 */
export const pointsVigilance = memoriserListes(pointsDe);

/** Those that someone should be asked about. */
export const pointsAControler = (points: readonly PointVigilance[]): readonly PointVigilance[] =>
  points.filter(({ gravite }) => gravite !== "info");

/**
 * Sums whatever it is given, "info" included, so a caller who wants the serious ones filters them
 * first.
 */
export const montantEnJeu = (points: readonly PointVigilance[]): number =>
  sommeDe(points, ({ montant = 0 }) => montant);

/**
 * Someone appears here with at least one grave point or alert, so the two counts are never both 0.
 */
export interface VigilancePersonne {
  parId: IdPersonne;
  graves: number;
  alertes: number;
  /**
   * The amounts of grave points and alerts together.
   */
  montant: number;
}

function parPersonne(points: readonly PointVigilance[]): VigilancePersonne[] {
  const personnes = new Map<string, VigilancePersonne>();
  // Points without an author share one entry instead of being lost. With "info" filtered out,
  // whatever isn't "danger" below is an alert.
  for (const { parId = "", gravite, montant = 0 } of pointsAControler(points)) {
    const personne = personnes.get(parId) ?? { parId, graves: 0, alertes: 0, montant: 0 };
    personne[gravite === "danger" ? "graves" : "alertes"]++;
    personne.montant += montant;
    personnes.set(parId, personne);
  }
  // The amount only separates people with as many grave points and as many alerts.
  return [...personnes.values()].sort(
    (a, b) => b.graves - a.graves || b.alertes - a.alertes || b.montant - a.montant,
  );
}

/** What repeats with someone in the seven days that end at `fin`, the most serious first. */
export const vigilanceSemaine = memoriserListes(
  (donnees, { fin, gardeDepuis }: Omit<Journee, "debut">, monnaie: Monnaie): VigilancePersonne[] => {
    // Seven times 24 hours back from `fin`, at the same UTC time, not seven calendar days.
    const debut = new Date(Date.parse(fin) - 7 * JOUR_MS).toISOString();
    return parPersonne(pointsDe(donnees, { debut, fin, gardeDepuis }, monnaie));
  },
);
