/** Service at the tables: who sits where, and what the stations make of the orders. */

import type { Role, Table } from "@/core/data/documents/catalogue";
import type { ArticleCommande, EnvoiCaisse, Ligne, NomCommande } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { Chronique, Note } from "./chronique";
import type { Tirage } from "./generateurAleatoire";
import { idDe } from "./metier";
import { remplirPanier } from "./sectors/activitesDemo";

const preparateur = ({ station }: Ligne): Role => (station === "cuisine" ? "cuisinier" : "barman");

/** A table that sits down, orders, and often orders again. */
export function attabler(
  chronique: Chronique,
  le: string,
  cle: string,
  rang: number,
  tirer: Tirage,
  occupees: readonly TableDuMoment[] = [],
): Note {
  const tables = chronique.catalogue.tables.filter(({ nom }) => !occupees.some(({ table }) => table === nom));
  const { _id: tableId, nom: table } = tables[rang % tables.length] as Table;
  const parId = chronique.membre("serveur", rang)._id;
  const articles = remplirPanier(chronique, le);
  const note = chronique.commander(le, { cle, articles, tableId, table, parId });
  if (rang % 3 === 0)
    chronique.ajouter(note, chronique.apres(le, 1_500), remplirPanier(chronique, le).slice(0, 2), parId);
  servirLignes(chronique, note.lignes, tirer);
  return note;
}

/** The bar answers in minutes, the kitchen takes its time; a shop has neither. */
export function servirLignes(chronique: Chronique, lignes: readonly Ligne[], tirer: Tirage): void {
  if (!chronique.catalogue.parametres.modules?.includes("restauration")) return;
  for (const ligne of lignes) {
    if (ligne.formule) continue;
    const attente = ligne.station === "cuisine" ? 520 + tirer() * 760 : 90 + tirer() * 240;
    const prete = chronique.apres(ligne.creeLe, attente);
    const parId = chronique.membre(preparateur(ligne))._id;
    chronique.preparer(ligne, parId, { prete, servie: chronique.apres(prete, 70) });
  }
}

export interface TableDuMoment {
  table: string;
  /** Since when, in minutes. */
  depuis: number;
  commande: Readonly<Record<string, number>>;
  /** Where the stations are with it: sent only when absent. */
  etat?: "servie" | "prete" | "preparation";
  serveur?: number;
  nom?: string;
  /** Of a further bill of the same table. */
  numero?: number;
  /** Ordered since, and not validated by the till yet. */
  aLaCaisse?: Readonly<Record<string, number>>;
  /** The waiter asked the till for the bill. */
  additionDemandee?: true;
}

/** Products by name and quantity, with the approval that some need. */
export const choisirArticles = (
  chronique: Chronique,
  produits: Readonly<Record<string, number>>,
  le: string,
): ArticleCommande[] =>
  Object.entries(produits).map(([produit, qte]) =>
    chronique.article(produit, le, {
      qte,
      ...(chronique.produit(produit).validation && { autoriseParId: chronique.gerant }),
    }),
  );

/** A bill open at the moment of the installation. */
export function installerTable(chronique: Chronique, tableDuMoment: TableDuMoment): void {
  const { table, depuis, commande, etat, serveur = 0, nom, numero } = tableDuMoment;
  const parId = chronique.membre("serveur", serveur)._id;
  chronique.prevoir(chronique.ilYA(depuis), (le) => {
    const note = chronique.commander(le, {
      cle: `en-cours-${depuis}`,
      articles: choisirArticles(chronique, commande, le),
      tableId: idDe("table", table),
      table,
      numero,
      parId,
    });
    if (nom)
      chronique.noter<NomCommande>("commande_nom", chronique.cle(), chronique.apres(le, 90), {
        commandeId: note.commande._id,
        nom,
        parId,
      });
    if (etat === "servie") servirLignes(chronique, note.lignes, chronique.tirer);
    else if (etat) commencerLignes(chronique, note.lignes, etat === "prete");

    const envoyer = (minutes: number, champs: Pick<EnvoiCaisse, "nature" | "total" | "articles">) =>
      chronique.noter<EnvoiCaisse>("envoi_caisse", chronique.cle(), chronique.ilYA(minutes), {
        commandeId: note.commande._id,
        tableId: note.commande.tableId,
        parId,
        ...champs,
      });
    if (tableDuMoment.aLaCaisse) {
      const articles = choisirArticles(chronique, tableDuMoment.aLaCaisse, le);
      envoyer(2, { nature: "commande", articles, total: sommeDe(articles, montantLigne) });
    }
    if (tableDuMoment.additionDemandee)
      envoyer(1, { nature: "addition", total: sommeDe(note.lignes, montantLigne) });
  });
}

/** The bar has served its part; the kitchen is at work, or has just rung. */
export function commencerLignes(chronique: Chronique, lignes: readonly Ligne[], cuisinees = false): void {
  for (const ligne of lignes) {
    const preparation = chronique.apres(ligne.creeLe, 80);
    const prete = chronique.apres(ligne.creeLe, ligne.station === "bar" ? 140 : 900);
    const finie = cuisinees || ligne.station === "bar";
    const servie = cuisinees && ligne.station === "bar" && chronique.apres(prete, 60);
    chronique.preparer(ligne, chronique.membre(preparateur(ligne))._id, {
      preparation,
      ...(finie && { prete }),
      ...(servie && { servie }),
    });
  }
}
