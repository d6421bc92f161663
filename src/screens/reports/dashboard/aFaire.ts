/*
 * Turns the raw lists of the business into short sentences, each with an icon and a link to the
 * screen that deals with it. affairesDuJour first works out counts and lists, then writes one
 * array in which an entry is false when there is nothing to say or when the role or modules
 * exclude it; the false ones are dropped at the end. aControler fills the head of that array with
 * at most two entries, one per business day examined. Days are business days throughout, so what
 * happens after midnight can still belong to the evening before.
 */
import {
  ClipboardList,
  HandCoins,
  LockKeyhole,
  NotebookPen,
  PackageMinus,
  ReceiptText,
  ShieldAlert,
  Truck,
} from "lucide-react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { sommeChamp } from "@/core/data/listes";
import { passeComplet } from "@/core/data/passeConnu";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { debutJourneeCommerciale, finJourneeCommerciale, jourCommercial } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { dateCourteCloture } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { depassement } from "@/domain/customers/situationsClients";
import { apercuAchats } from "@/domain/purchasing/apercuAchats";
import { etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import { stockASurveiller } from "@/domain/reports/tableauDeBord";
import {
  montantEnJeu,
  type PointVigilance,
  pointsAControler,
  pointsVigilance,
} from "@/domain/reports/vigilance";
import { stockCourant } from "@/domain/stock/niveaux";
import { sessionsOuvertes } from "@/domain/till/bilanSession";
import { additionsOuvertes } from "@/domain/till/transactionsCaisse";
import type { Icone } from "@/ui/theme/classes";

/**
 * One sentence of the list. The place in the array gives the order; presse does not sort anything
 * here.
 */
export interface Affaire {
  icone: Icone;
  texte: string;
  /**
   * Path inside the app, with the query that opens the right tab, day or filter.
   */
  vers: string;
  /** It costs money while it waits. */
  presse?: boolean;
}

/**
 * Surpluses are filtered out before the amount is taken, so extra cash in one till does not hide
 * what another lacks.
 */
const manqueCaisse = (points: readonly PointVigilance[]): number =>
  montantEnJeu(points.filter((point) => point.type === "ecart" && point.sens === "manque"));

/**
 * What happened today and on the last day before it that sold, less than a week ago: tills are counted at night, and read
 * about the next morning. Missing cash says more than how many operations there are to look at.
 */
function aControler(donnees: Collections, jour: Jour, monnaie: Reglages["monnaie"]): Affaire[] {
  // Kept as an ISO string because creeLe has the same form: a plain < then compares the two in
  // time order.
  const debut = debutJourneeCommerciale(jour).toISOString();
  // Takes the last match by position, so tickets must be ordered from oldest to newest.
  const derniere = donnees.tickets.findLast(({ creeLe }) => creeLe < debut);
  const veille = derniere && jourCommercial(derniere.creeLe);
  // The limit is strict: for 12 March, a last sale on 6 March is kept and one on 5 March is not.
  // The earlier day comes first, and so does its entry.
  const jours = veille && veille > decalerJour(jour, -7) ? [veille, jour] : [jour];
  // One span covers both days and whatever lies between them. jours holds at least jour, so the
  // fallback is never used at run time.
  const periode = {
    debut: debutJourneeCommerciale(jours[0] ?? jour).toISOString(),
    fin: finJourneeCommerciale(jour).toISOString(),
  };
  const points = pointsAControler(pointsVigilance(donnees, periode, monnaie));
  return jours.flatMap((un) => {
    // Sorted by business day: a till closed at 1 a.m. on the 11th counts for the 10th. Points from
    // days between the two match neither and are left out.
    const siens = points.filter(({ creeLe }) => jourCommercial(creeLe) === un);
    // An empty array makes flatMap skip the day altogether.
    if (!siens.length) return [];
    // Zero means no shortage and lets the sentence fall back to the number of operations. When
    // cash is missing, the other points of that day are not mentioned, but the link still opens
    // them.
    const manque = manqueCaisse(siens);
    const quoi = manque
      ? traduire("Il manque {montant} en caisse", { montant: montantDansPhrase(manque) })
      : traduirePluriel(siens.length, "{n} opération à contrôler", "{n} opérations à contrôler");
    return {
      icone: ShieldAlert,
      texte: joindre(quoi, un === jour ? traduire("aujourd’hui") : dateCourteCloture(un)),
      vers: `/rapports?onglet=vigilance&jour=${un}`,
      presse: true,
    };
  });
}

/** What waits for whoever runs the business, the most pressing first; each leads to where it is done. */
export function affairesDuJour(
  donnees: Collections,
  jour: Jour,
  { monnaie, fuseau, modules }: Pick<Reglages, "monnaie" | "fuseau" | "modules">,
  role: string | undefined,
): Affaire[] {
  // The same cut-off for tills and bills: what was opened since the start of this business day is
  // normal work, not something left over.
  const debut = debutJourneeCommerciale(jour).toISOString();
  const oubliees = sessionsOuvertes(donnees).filter(({ creeLe }) => creeLe < debut).length;
  // Served, and the money may be in somebody's pocket.
  const impayees = additionsOuvertes(donnees).filter(({ commande }) => commande.creeLe < debut);
  // Three separate lists: late deliveries, those expected today, and supplier invoices past due.
  // The invoices also require a role that sees costs.
  const { retards, duJour, echues } = apercuAchats(donnees, jour, fuseau);
  // Zero while passeComplet() is false, which keeps the entry out instead of giving a count drawn
  // from a partial past.
  const epuises = passeComplet() ? stockASurveiller(stockCourant(donnees)).aSurveiller : 0;
  const demandes = etatsDemandesAchat(donnees).filter(({ statut }) => statut === "attente").length;
  // Only a strictly positive excess counts, so an account that depassement puts at zero is not
  // listed.
  const depasses = [...comptesClients(donnees).values()].filter((compte) => depassement(compte) > 0).length;
  // One right shared by four entries: items to restock, late deliveries, invoices due and today's
  // deliveries.
  const stock = aDroit(role, "stock.voir");
  // The written order is the order shown. The two entries without presse, team requests and
  // today's deliveries, stand last, so a new pressing entry belongs above them.
  const affaires: (Affaire | false)[] = [
    ...aControler(donnees, jour, monnaie),
    oubliees > 0 && {
      icone: LockKeyhole,
      texte: traduirePluriel(
        oubliees,
        "{n} caisse d’un autre jour à fermer",
        "{n} caisses d’un autre jour à fermer",
      ),
      vers: "/rapports?onglet=caisses",
      presse: true,
    },
    modules.includes("restauration") &&
      aDroit(role, "commande.prendre") &&
      impayees.length > 0 && {
        icone: HandCoins,
        texte: joindre(
          traduirePluriel(
            impayees.length,
            "{n} vente d’un autre jour jamais payée",
            "{n} ventes d’un autre jour jamais payées",
          ),
          montantDansPhrase(sommeChamp(impayees, "reste")),
        ),
        vers: "/salle",
        presse: true,
      },
    stock &&
      epuises > 0 && {
        icone: PackageMinus,
        texte: traduirePluriel(epuises, "{n} article à réapprovisionner", "{n} articles à réapprovisionner"),
        vers: "/stock?filtre=alerte",
        presse: true,
      },
    stock &&
      retards.length > 0 && {
        icone: Truck,
        texte: traduirePluriel(retards.length, "{n} livraison en retard", "{n} livraisons en retard"),
        vers: "/achats",
        presse: true,
      },
    stock &&
      voitCouts(role) &&
      echues.length > 0 && {
        icone: ReceiptText,
        texte: traduirePluriel(
          echues.length,
          "{n} facture de fournisseur échue",
          "{n} factures de fournisseurs échues",
        ),
        vers: "/achats?onglet=factures",
        presse: true,
      },
    aDroit(role, "clients.voir") &&
      depasses > 0 && {
        icone: NotebookPen,
        texte: traduirePluriel(depasses, "{n} ardoise au-delà du plafond", "{n} ardoises au-delà du plafond"),
        vers: "/clients?filtre=doivent",
        presse: true,
      },
    aDroit(role, "stock.commande") &&
      demandes > 0 && {
        icone: ClipboardList,
        texte: traduirePluriel(
          demandes,
          "{n} demande de l’équipe à décider",
          "{n} demandes de l’équipe à décider",
        ),
        vers: "/demandes",
      },
    stock &&
      duJour.length > 0 && {
        icone: Truck,
        texte: traduirePluriel(
          duJour.length,
          "{n} livraison attendue aujourd’hui",
          "{n} livraisons attendues aujourd’hui",
        ),
        vers: "/achats",
      },
  ];
  // Removes the false left by each condition that did not hold; the order is unchanged.
  return affaires.filter((affaire) => !!affaire);
}
