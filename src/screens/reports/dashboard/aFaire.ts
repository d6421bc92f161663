import { ClipboardList, NotebookPen, PackageMinus, ReceiptText, ShieldAlert, Truck } from "lucide-react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { traduirePluriel } from "@/core/i18n/traduire";
import { debutJourneeCommerciale, finJourneeCommerciale } from "@/core/settings/dates";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { comptesClients } from "@/domain/customers/comptesClients";
import { depassement } from "@/domain/customers/situationsClients";
import { apercuAchats } from "@/domain/purchasing/apercuAchats";
import { etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import { stockASurveiller } from "@/domain/reports/tableauDeBord";
import { pointsAControler, pointsVigilance } from "@/domain/reports/vigilance";
import { stockCourant } from "@/domain/stock/niveaux";
import type { Icone } from "@/ui/theme/classes";

export interface Affaire {
  icone: Icone;
  texte: string;
  vers: string;
  /** It costs money while it waits. */
  presse?: boolean;
}

/** What waits for whoever runs the business, the most pressing first; each leads to where it is done. */
export function affairesDuJour(
  donnees: Collections,
  jour: Jour,
  { monnaie, fuseau }: Pick<Reglages, "monnaie" | "fuseau">,
  role: string | undefined,
): Affaire[] {
  const journee = {
    debut: debutJourneeCommerciale(jour).toISOString(),
    fin: finJourneeCommerciale(jour).toISOString(),
  };
  const points = pointsAControler(pointsVigilance(donnees, journee, monnaie)).length;
  const { retards, duJour, echues } = apercuAchats(donnees, jour, fuseau);
  const epuises = stockASurveiller(stockCourant(donnees)).aSurveiller;
  const demandes = etatsDemandesAchat(donnees).filter(({ statut }) => statut === "attente").length;
  const depasses = [...comptesClients(donnees).values()].filter((compte) => depassement(compte) > 0).length;
  const stock = aDroit(role, "stock.voir");
  const affaires: (Affaire | false)[] = [
    points > 0 && {
      icone: ShieldAlert,
      texte: traduirePluriel(points, "{n} opération à contrôler", "{n} opérations à contrôler"),
      vers: "/rapports?onglet=vigilance",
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
  return affaires.filter((affaire) => !!affaire);
}
