/** A small establishment with something of everything that can happen around a payment. */

import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { tirerId } from "@/core/data/ecrireDocument";
import { hacherPin, nouveauSel } from "@/core/device/codePin";
import { creerClient, enregistrerReglement } from "@/writers/customers/clients";
import { ouvrirCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { ouvrirSession } from "@/writers/till/caisse";
import { PIN_GERANT } from "./pin";

/**
 * The cashier in whose name the example data is written; it must match the id that membre gives
 * "awa" below. The const assertion keeps the literal type.
 */
const AWA = "utilisateur:awa" as const;

/**
 * The product id is made from the name, so two articles of one name are the same product. suite
 * comes last and can replace any default, such as the station.
 */
const article = (
  nom: string,
  prix: number,
  qte = 1,
  suite: Partial<ArticleCommande> = {},
): ArticleCommande => ({
  produitId: `produit:${nom}`,
  nom,
  prix,
  qte,
  station: "bar",
  ...suite,
});

/** Each bill of the page, by its name. */
const ADDITIONS: Record<string, { table: string; articles: ArticleCommande[] }> = {
  comptoir: {
    table: "comptoir",
    articles: [
      article("Lait en poudre 400 g", 2_650, 2),
      article("Savon de ménage", 350, 6),
      article("Bière", 650),
    ],
  },
  table: { table: "table:t1", articles: [article("Poulet braisé", 4_500, 2), article("Jus", 1_000, 3)] },
  salon: {
    table: "comptoir",
    articles: [
      article("Coupe", 5_000, 1, { intervenantId: "ressource:nadia" }),
      article("Soin", 8_500, 1, { intervenantId: "ressource:paul" }),
    ],
  },
};

/**
 * The order matters: settings and staff first, then the till session, the customers, and the
 * payments that refer to both. The bills come last and stay unpaid. Ids that the tests look for
 * are fixed, not drawn.
 */
export async function remplir(): Promise<void> {
  // One salt and one hash serve both members, so PIN_GERANT is the code of the cashier too; the
  // role is what tells them apart.
  const sel = nouveauSel();
  const pinHash = await hacherPin(PIN_GERANT, sel);
  const membre = (id: string, nom: string, role: string) => ({
    _id: `utilisateur:${id}`,
    type: "utilisateur",
    nom,
    role,
    sel,
    pinHash,
    actif: true,
  });
  const personne = (id: string, nom: string) => ({
    _id: `ressource:${id}`,
    type: "ressource",
    nom,
    genre: "personne",
    ordre: 1,
    actif: true,
  });
  const parametres = {
    _id: "parametres:etablissement",
    type: "parametres",
    nom: "Épicerie du Marché",
    secteur: "commerce",
    fidelite: { actif: true, palier: 100, seuil: 100, valeur: 1_000 },
    documents: { mtn: "677 00 11 22", banque: "Banque du Port\n10005 00012 0123456789 44" },
    tresorerie: { modes: ["especes", "momo", "carte", "virement", "cheque", "ardoise"] },
  };
  // Written straight to the catalogue, with the cast setting the type check aside, so a misspelt
  // field here goes unnoticed. The minimum of 15 000 F is above the 12 000 F of the table's bill,
  // which makes a complement necessary.
  await baseCatalogue.bulkDocs([
    parametres,
    membre("awa", "Awa Ndiaye", "caissier"),
    membre("grace", "Grâce", "gerant"),
    personne("nadia", "Nadia"),
    personne("paul", "Paul"),
    {
      _id: "table:t1",
      type: "table",
      nom: "T1",
      zone: "Salle",
      places: 4,
      actif: true,
      ordre: 1,
      minimum: 15_000,
    },
  ] as never[]);

  await ouvrirSession(AWA, 20_000, {}, "session:awa");
  // Without an insurer the field is left out altogether, not stored as undefined.
  const client = (nom: string, plafond: number, assureur?: { taux: number }) => ({
    nom,
    telephone: "699 11 22 33",
    note: "",
    plafond,
    ...(assureur && { assureur }),
  });
  await creerClient(client("Mme Ngo Bassa", 20_000), AWA, "client:ngo");
  await creerClient(client("Jean Fotso", 0), AWA, "client:jean");
  await creerClient(client("Assurances du Littoral", 0, { taux: 80 }), AWA, "client:assurances");
  // Ties both operations below to the session opened above, under the same id.
  const enCaisse = { caissierId: AWA, sessionId: "session:awa" };
  // Leaves this customer owing 12 400 F, within her limit of 20 000 F: the debt that the
  // settlement window starts from.
  await enregistrerPaiement(
    { ...enCaisse, commandeId: "commande:hier", montant: 12_400, mode: "ardoise", clientId: "client:ngo" },
    { nom: "Mme Ngo Bassa" },
    tirerId("paiement"),
  );
  // Paid in advance by a customer whose limit is 0: he can put 5 000 F on his tab, and anything
  // beyond needs approval.
  await enregistrerReglement(
    { ...enCaisse, clientId: "client:jean", montant: 5_000, mode: "especes", nature: "prepaiement" },
    "Jean Fotso",
    tirerId("reglement"),
  );
  // An earlier gain of 250 points, enough for a discount at 100 points from the first sale on.
  await baseOperations.bulkDocs([
    {
      _id: "fidelite:ancienne",
      type: "fidelite",
      nature: "vente",
      clientId: "client:ngo",
      gagnes: 250,
      utilises: 0,
      montant: 25_000,
      ticketId: "ticket:ancien",
      ticketNumero: "P1-000001",
      creeLe: "2025-01-02",
    },
  ] as never[]);
  // Each bill and its lines get ids from its name, such as "commande:comptoir", by which the tests
  // find its payments. One is finished before the next begins.
  for (const [nom, { table, articles }] of Object.entries(ADDITIONS)) {
    const commande = await ouvrirCommande(table, AWA, 1, `commande:${nom}`);
    await envoyerLignes(commande, articles, { parId: AWA, prefixe: `ligne:${nom}` });
  }
}

/**
 * Taken from the bills themselves, so a bill added above appears in this list without another
 * change.
 */
export const NOMS_ADDITIONS = Object.keys(ADDITIONS);
