import type { Collections } from "@/core/data/documents/collections";
import { sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { articlesPris } from "@/dialogs/articles/envoyerPanier";
import { additionPayee } from "@/domain/orders/additionPayee";
import { articlesAjoutes } from "@/domain/orders/effetPromosLot";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { envoisAddition } from "./actionsAddition";
import { etatCommande } from "./etatCommande";

/** What the list adds to the bill. */
function montantPanier(donnees: Collections, commandeId: string | undefined): number {
  const panier = articlesPris(donnees, etatCommande.getState());
  if (!panier.length) return 0;
  const moment = { maintenant: maintenantServeur(), fuseau: fuseauEtablissement() };
  const net = (ajouts?: Parameters<typeof additionPayee>[2]) =>
    additionPayee(donnees, commandeId ?? "", ajouts).net;
  return Math.max(0, net(articlesAjoutes(donnees, { panier, ...moment })) - net());
}

/** What a table owes with all that was ordered: the figure that every screen shows, and what it is made of. */
export interface MontantTable {
  /** On the bill, less what was paid of it. */
  envoye: number;
  /** In sends that the till has not validated. */
  enAttente: number;
  aEnvoyer: number;
  total: number;
}

export function montantTable(donnees: Collections, commandeId: string | undefined): MontantTable {
  const envoye = commandeId ? totauxCommande(donnees, commandeId).reste : 0;
  const envois = commandeId ? envoisAddition(donnees, commandeId) : [];
  const enAttente = sommeDe(envois, ({ nature, total }) => (nature === "commande" ? total : 0));
  const aEnvoyer = montantPanier(donnees, commandeId);
  return { envoye, enAttente, aEnvoyer, total: envoye + enAttente + aEnvoyer };
}
