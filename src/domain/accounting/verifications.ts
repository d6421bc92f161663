/*
 * Looks through a period for what still needs settling and words it for the user. Each check gets
 * the same sources and returns one point, or false when it has nothing to say. Most read the
 * balance by account, where a credit is below 0; others look at stock, cash movements or settings.
 * `pointsAVerifier` runs them in a fixed order and adds a success point in front when none of them
 * is an alert. Nothing is changed or stored.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { sommeChamp, sommeMontants } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import type { PlanComptable } from "@/core/settings/devises";
import { dateCourte } from "@/core/settings/fuseaux";
import type { Periode } from "@/core/settings/jours";
import { TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { estConsigne } from "@/domain/stock/emballages";
import type { EtatsStock } from "@/domain/stock/niveaux";
import type { LigneBalance } from "./balance";
import { type Compte, compteDuPlan } from "./comptes";
import { compteDepense } from "./comptesDepenses";
import type { Ecriture } from "./ecriture";
import { SANS_FOURNISSEUR } from "./tiers";

/** What an accountant would ask about a period. */
export interface PointAVerifier {
  /**
   * No check gives "succes": it is kept for `pointsAVerifier`, when there is no alert.
   */
  ton: "alerte" | "info" | "succes";
  titre: string;
  detail: string;
  /**
   * Balances are turned round where needed, so that a debt shows as a positive amount.
   */
  montant?: number;
  /** The first ones. */
  liste?: readonly { libelle: string; montant?: number }[];
  lien?: { vers: string; libelle: string };
}

/**
 * `du` and `au` are both part of the period. Entries and cash movements may reach beyond it: the
 * checks that read them filter by date themselves.
 */
export interface SourcesVerifications extends Periode {
  ecritures: readonly Ecriture[];
  /** Balance of the period. */
  lignes: readonly LigneBalance[];
  mouvementsCaisse: Collections["mouvementsCaisse"];
  stock: EtatsStock;
  /** Cash outside of the drawers, when the period goes on. */
  horsTiroirs: number;
  plan: PlanComptable;
  tresorerie: ReglagesTresorerie;
  tva: boolean;
  /**
   * Turns an instant into the day of business it counts for, to be compared with `du` and `au`.
   */
  jourDe: (instant: string) => Jour;
  nomTiers: (tiers: string) => string;
}

type Verification = (sources: SourcesVerifications) => PointAVerifier | false;

/**
 * Cuts the list shown, not the amount, which still covers everything found.
 */
const CITES = 6;
const ARTICLES_CITES = 8;

/**
 * The account must match in full: asking for "419" would not find "4191". Several lines may come
 * back, one for each third party.
 */
const duCompte = ({ lignes }: SourcesVerifications, compte: Compte) =>
  lignes.filter((ligne) => ligne.compte === compte);
/**
 * Debits less credits over all third parties, so one's debit can offset another's credit. Checks
 * that must keep them apart filter `duCompte` instead.
 */
const soldeDe = (sources: SourcesVerifications, compte: Compte) =>
  sommeChamp(duCompte(sources, compte), "solde");
/**
 * The checks search by the code used in the entries, but the text must show the number of the
 * chosen chart of accounts.
 */
const numeroDe = ({ plan }: SourcesVerifications, compte: Compte) => ({
  compte: compteDuPlan(compte, plan).numero,
});

const livraisonsSansFacture: Verification = (sources) => {
  // A credit left on 408 is a delivery that no invoice has replaced: 10 pieces at 100 give -1,000,
  // shown as 1,000. Suppliers with a debit are left out, or they would hide part of what is
  // awaited. Goods without a supplier have their own check, next.
  const attendues = duCompte(sources, "408").filter(
    ({ tiers, solde }) => solde < 0 && tiers !== SANS_FOURNISSEUR,
  );
  return (
    attendues.length > 0 && {
      ton: "alerte",
      titre: traduire("Livraisons sans facture"),
      detail: traduire(
        "Comptées en achats en attendant la facture du fournisseur (compte {compte}). Enregistrez chaque facture dans Achats › Factures : elle remplace ce montant.",
        numeroDe(sources, "408"),
      ),
      montant: -sommeChamp(attendues, "solde"),
      liste: attendues.map(({ tiers = "", solde }) => ({
        libelle: sources.nomTiers(tiers),
        montant: -solde,
      })),
      lien: { vers: "/achats?onglet=factures", libelle: traduire("Ouvrir les factures fournisseurs") },
    }
  );
};

const achatsSansFournisseur: Verification = (sources) => {
  const { ecritures, du, au } = sources;
  // What is left after payments: credits of 1,000 and 1,000 with a debit of 400 give 1,600.
  const montant = -sommeChamp(
    duCompte(sources, "408").filter(({ tiers }) => tiers === SANS_FOURNISSEUR),
    "solde",
  );
  // Lists the credits as they were entered, without taking off payments, so their sum may be above
  // `montant`. The entries are filtered here because they may fall outside the period.
  const receptions = ecritures.flatMap(({ date, piece, lignes }) =>
    date >= du && date <= au
      ? lignes
          .filter(({ tiers, credit }) => tiers === SANS_FOURNISSEUR && credit)
          .map(({ credit }) => ({ libelle: joindre(dateCourte(date), piece), montant: credit }))
      : [],
  );
  return (
    montant > 0 && {
      ton: "alerte",
      titre: traduire("Achats sans fournisseur à payer"),
      detail: traduire(
        "Marchandises entrées en stock sans fournisseur, sans sortie « Achat » de la caisse le même jour : comptées en achats en attendant leur paiement (compte {compte}). Payées en espèces : enregistrez la sortie « Achat » ; payées autrement : une dépense d’achats dans la clôture de la journée.",
        numeroDe(sources, "408"),
      ),
      montant,
      liste: receptions.slice(0, CITES),
    }
  );
};

const depensesDiverses: Verification = (sources) => {
  const { mouvementsCaisse, jourDe, du, au, tresorerie } = sources;
  // Read from the cash movements, not from the balance of 658, so that category and reason can be
  // listed. Anything else booked on that account is not in the amount.
  const diverses = mouvementsCaisse.filter((mouvement) => {
    if (mouvement.nature !== "depense") return false;
    const jour = jourDe(mouvement.creeLe);
    // Asks the rule that chooses the expense account, with the user's settings, rather than
    // testing for a missing category: a category that leads to 658 is caught as well.
    return jour >= du && jour <= au && compteDepense(mouvement, { tresorerie, jour }) === "658";
  });
  return (
    diverses.length > 0 && {
      ton: "info",
      titre: traduirePluriel(
        diverses.length,
        "{n} dépense en charges diverses",
        "{n} dépenses en charges diverses",
      ),
      detail: traduire(
        "Sans catégorie reconnue, elles vont au compte {compte}. Choisissez une catégorie à la sortie d’espèces, ou un compte pour chaque catégorie (bouton « Comptes des dépenses »).",
        numeroDe(sources, "658"),
      ),
      montant: sommeMontants(diverses),
      liste: diverses
        .slice(0, CITES)
        .map(({ categorie, motif, montant }) => ({ libelle: joindre(categorie, motif), montant })),
    }
  );
};

const compteAttente: Verification = (sources) => {
  // Either sign is worth an alert, since this account should end at nil. Unlike the others, the
  // amount loses its direction.
  const solde = soldeDe(sources, "471");
  return (
    solde !== 0 && {
      ton: "alerte",
      titre: traduire("Compte d’attente à régulariser"),
      detail: traduire(
        "Entrées et sorties d’espèces « Autre » : à classer avec le comptable (compte {compte}).",
        numeroDe(sources, "471"),
      ),
      montant: Math.abs(solde),
    }
  );
};

/** Full drawers hide that more left the safe than it held. */
const caisseCreditrice: Verification = (sources) => {
  // One negative figure is enough. With 50,000 in the drawers and -500 outside of them, the
  // account still shows 49,500; the lower of the two, -500, reveals the gap and gives 500.
  const manque = Math.min(soldeDe(sources, "571"), sources.horsTiroirs);
  return (
    manque < 0 && {
      ton: "alerte",
      titre: traduire("Caisse créditrice"),
      detail: traduire(
        "Plus d’espèces sorties qu’entrées : un apport du propriétaire ou une entrée d’argent n’a pas été enregistré.",
      ),
      montant: -manque,
    }
  );
};

const stockNegatif: Verification = ({ stock }) => {
  // The tolerance keeps remainders of decimal quantities from passing for a shortage. Crates are
  // left out, even when below zero.
  const negatifs = [...stock.values()].filter(
    ({ article, quantite }) => !estConsigne(article) && quantite < -TOLERANCE_QUANTITE,
  );
  return (
    negatifs.length > 0 && {
      ton: "alerte",
      titre: traduirePluriel(
        negatifs.length,
        "{n} article en stock négatif",
        "{n} articles en stock négatif",
      ),
      detail: traduire(
        "Vendus sans livraison enregistrée : leur valeur compte pour zéro dans le stock. Enregistrez les livraisons ou faites un inventaire.",
      ),
      liste: negatifs.slice(0, ARTICLES_CITES).map(({ article }) => ({ libelle: article.nom })),
      lien: { vers: "/stock", libelle: traduire("Ouvrir le stock") },
    }
  );
};

const acomptesEnAttente: Verification = (sources) => {
  // Below 0, customers have paid more than their sales have used so far. This is normal business,
  // hence "info", which doesn't prevent the success point.
  const solde = soldeDe(sources, "4191");
  return (
    solde < 0 && {
      ton: "info",
      titre: traduire("Acomptes de clients en attente"),
      detail: traduire(
        "Argent reçu pour des ventes pas encore soldées (mises de côté, réservations) : compte {compte}.",
        numeroDe(sources, "4191"),
      ),
      montant: -solde,
    }
  );
};

/**
 * Without VAT, `tva` itself is the false that means nothing to say. With it, the reminder comes
 * whatever the figures; the account number is quoted for the one chart it belongs to.
 */
const tvaAchats: Verification = ({ tva, plan }) =>
  tva && {
    ton: "info",
    titre: traduire("TVA des achats"),
    detail:
      plan === "syscohada"
        ? traduire(
            "Les factures des fournisseurs sont comptées toutes taxes comprises : votre comptable en sépare la TVA récupérable (compte 4452).",
          )
        : traduire(
            "Les factures des fournisseurs sont comptées toutes taxes comprises : votre comptable en sépare la TVA récupérable.",
          ),
  };

/**
 * This is the order on screen. The tests expect the VAT reminder to stay last.
 */
const VERIFICATIONS: readonly Verification[] = [
  livraisonsSansFacture,
  achatsSansFournisseur,
  depensesDiverses,
  compteAttente,
  caisseCreditrice,
  stockNegatif,
  acomptesEnAttente,
  tvaAchats,
];

/** What to settle before a period goes to the accountant. */
export function pointsAVerifier(sources: SourcesVerifications): PointAVerifier[] {
  // `flatMap` drops the empty array that replaces false, and keeps each point as it is.
  const points = VERIFICATIONS.flatMap((verifier) => verifier(sources) || []);
  // Remarks of tone "info" don't count as trouble: with the VAT reminder alone, the result is the
  // success point, then the reminder.
  if (points.some(({ ton }) => ton === "alerte")) return points;
  return [
    {
      ton: "succes",
      titre: traduire("Rien à signaler"),
      detail: traduire("Ventes, achats et mouvements d’argent de la période sont tous comptés."),
    },
    ...points,
  ];
}
