/*
 * Builds a restaurant's month of documents in memory, without touching a database. One seeded
 * generator supplies the draws, first for the catalogue, then for the clients and each day's
 * stock, tills, bills and closing counts. Operations go into a single list, whose length also
 * decides when a day has enough bills. Cash is added up per till along the way and gives the count
 * at closing. Choices and amounts repeat for the same seed, while dates follow the current day.
 */
import type { Audit, Fermeture, MouvementCaisse, Session } from "@/core/data/documents/caisse";
import type {
  Article,
  Categorie,
  Fournisseur,
  Produit,
  Table,
  Utilisateur,
} from "@/core/data/documents/catalogue";
import type { DocumentBase, ModePaiement } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { DocumentParametres } from "@/core/data/documents/parametres";
import type { Inventaire, Mouvement } from "@/core/data/documents/stock";
import type {
  Annulation,
  Client,
  Cloture,
  Commande,
  Etat,
  Ligne,
  Paiement,
  Reglement,
  Remise,
  Ticket,
} from "@/core/data/documents/ventes";
import { trierParDate } from "@/core/data/listes";

export interface OptionsMois {
  /**
   * Changes the draws, not the structure: the number of days, tables or articles stays the same.
   */
  graine?: number;
  /** Operations documents, about. */
  documents?: number;
  /**
   * The first 400 make up the menu; those beyond each add a stock article to the catalogue as
   * well.
   */
  produits?: number;
  jours?: number;
}

export interface MoisDeRestaurant {
  catalogue: DocumentBase[];
  operations: DocumentBase[];
}

const UN_JOUR_MS = 86_400_000;
/** At 4 in the morning, where the restaurant is. */
const FIN_JOURNEE_UTC_MS = 3 * 3_600_000;
const APPAREIL = "Caisse principale";

const PLATS = "Poulet DG,Ndolé,Eru,Poisson braisé,Koki,Mbongo,Okok,Riz sauté,Brochettes,Soya,Taro,Achu".split(
  ",",
);
const BOISSONS = "Bière,Jus de gingembre,Bissap,Eau minérale,Soda,Vin de palme,Café,Thé,Malta,Cocktail".split(
  ",",
);
const ACCORDS = "Plantain,Miondo,Frites,Attiéké,Manioc,Légumes,Arachide,Piment doux,Citron,Maison".split(",");
const PRENOMS = "Aïcha,Blaise,Chantal,Didier,Estelle,Fabrice,Grâce,Hervé,Ines,Jules,Karine,Landry".split(",");

/** The same sequence for the same seed. */
function hasard(graine: number) {
  // The state stays an unsigned 32-bit number. Dividing by 2^32 at the end gives a value from 0 up
  // to, but never reaching, 1, which keeps the draws below within their bounds.
  let etat = graine >>> 0;
  const suivant = () => {
    etat = (etat + 0x6d2b79f5) >>> 0;
    let t = Math.imul(etat ^ (etat >>> 15), etat | 1);
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61);
    return ((t ^ (t >>> 14)) >>> 0) / 4_294_967_296;
  };
  // Both bounds can come out: for 2 to 5, a draw of 0 gives 2 and a draw of 0.99 gives 2 +
  // floor(3.96) = 5.
  const entier = (min: number, max: number) => min + Math.floor(suivant() * (max - min + 1));
  const hexa = (chiffres: number) =>
    Array.from({ length: chiffres }, () => Math.floor(suivant() * 16).toString(16)).join("");
  return {
    entier,
    chance: (part: number) => suivant() < part,
    // The list must not be empty, since the cast would hide an undefined result.
    parmi: <T>(liste: readonly T[]): T => liste[entier(0, liste.length - 1)] as T,
    // Has the shape of a random UUID, with its fixed 4 and a, but comes from the seed, so ids
    // repeat from run to run.
    uuid: () => `${hexa(8)}-${hexa(4)}-4${hexa(3)}-a${hexa(3)}-${hexa(12)}`,
    hexa,
  };
}

/** The month ends with the last business day that is over, whatever the hour of the measure. */
export const finDerniereJournee = () =>
  Math.floor((Date.now() - FIN_JOURNEE_UTC_MS) / UN_JOUR_MS) * UN_JOUR_MS + FIN_JOURNEE_UTC_MS;

/**
 * A month of a busy restaurant, always the same for the same options: every closed bill is paid, every till session
 * but the last is closed with its count, and stock follows what is sold. The last bills are still open.
 */
export function moisDeRestaurant({
  graine = 1,
  documents = 100_000,
  produits: nombreProduits = 20_000,
  jours = 30,
}: OptionsMois = {}): MoisDeRestaurant {
  // Everything below shares this generator, so the order of the draws matters: adding, removing or
  // moving one changes all that is drawn after it.
  const tirage = hasard(graine);
  // Days start at 03:00 UTC. At 02:00 UTC on the 10th, the last finished day ended on the 9th at
  // 03:00; at 05:00 UTC on the 10th, it ended that same morning. The first day starts `jours` days
  // before that end.
  const debut = finDerniereJournee() - jours * UN_JOUR_MS;
  // The catalogue is dated 90 days before the first sale, so no operation is older than what it
  // refers to.
  const ouverture = new Date(debut - 90 * UN_JOUR_MS).toISOString();
  const base = <T extends string>(type: T, cle: string, creeLe: string) => ({
    _id: `${type}:${cle}`,
    type,
    creeLe,
    appareil: APPAREIL,
  });

  const parametres: DocumentParametres = {
    ...base("parametres", "etablissement", ouverture),
    nom: "Chez Aïcha",
    ville: "Douala",
    secteur: "restauration",
    modules: ["restauration"],
    parametres: { pays: "CM", fuseau: "Africa/Douala", devise: "XAF", finJournee: 4, historique: jours },
  };
  const roles = ["proprietaire", "gerant", "caissier", "caissier", "barman", "cuisinier"] as const;
  // Twelve people for the twelve first names, matched by position. Position 1 is the manager, whom
  // the code below uses as `equipe[1]` for stock and approvals; positions 2 and 3 are the
  // cashiers.
  const equipe = [...roles, ...Array.from({ length: 6 }, () => "serveur" as const)].map(
    (role, i): Utilisateur => ({
      ...base("utilisateur", `equipe-${i + 1}`, ouverture),
      _id: `utilisateur:equipe-${i + 1}`,
      nom: PRENOMS[i] as string,
      role,
      sel: "",
      pinHash: "",
      actif: true,
    }),
  );
  const caissiers = equipe.filter(({ role }) => role === "caissier");
  const serveurs = equipe.filter(({ role }) => role === "serveur");
  // Kitchen and bar alternate: even positions, whose ids end in an odd number, go to the kitchen.
  // The order lines work out their station from that number, so the two rules must change
  // together.
  const categories = Array.from(
    { length: 40 },
    (_, i): Categorie => ({
      ...base("categorie", `carte-${i + 1}`, ouverture),
      nom: i % 2 ? `Boissons ${i + 1}` : `Plats ${i + 1}`,
      station: i % 2 ? "bar" : "cuisine",
      ordre: i,
    }),
  );
  const tables = Array.from(
    { length: 40 },
    (_, i): Table => ({
      ...base("table", `t${i + 1}`, ouverture),
      nom: `Table ${i + 1}`,
      zone: i < 20 ? "Salle" : "Terrasse",
      places: 4,
      actif: true,
      ordre: i,
    }),
  );
  const fournisseurs = Array.from(
    { length: 40 },
    (_, i): Fournisseur => ({
      ...base("fournisseur", `f${i + 1}`, ouverture),
      nom: `Dépôt ${PRENOMS[i % PRENOMS.length]} ${i + 1}`,
      telephone: "",
      note: "",
      delai: i % 4,
      actif: true,
    }),
  );
  const articles = Array.from(
    { length: 300 },
    (_, i): Article => ({
      ...base("article", `a${i + 1}`, ouverture),
      nom: `${tirage.parmi(ACCORDS)} ${i + 1}`,
      famille: i % 2 ? "Boissons" : "Cuisine",
      unite: i % 2 ? "bouteille" : "kg",
      seuil: 10,
      cout: tirage.entier(2, 40) * 50,
      bloquer: false,
      actif: true,
    }),
  );
  /** Sold as they are: each has a stock article of its own. */
  const marchandises: Article[] = [];
  const produits = Array.from({ length: nombreProduits }, (_, i): Produit => {
    // Products go round the 40 categories in turn, so product 0 and product 40 share the first
    // one.
    const categorie = categories[i % categories.length] as Categorie;
    const racine = tirage.parmi(categorie.station === "bar" ? BOISSONS : PLATS);
    const produit = {
      ...base("produit", `p${i + 1}`, ouverture),
      nom: `${racine} ${tirage.parmi(ACCORDS)} ${i + 1}`,
      prix: tirage.entier(5, 120) * 100,
      categorieId: categorie._id,
      actif: true,
      codeBarre: String(6_000_000_000_000 + i),
    };
    // The menu proper is cooked; the rest of the catalogue is sold now and then.
    if (i < 400)
      return { ...produit, composition: [{ articleId: (articles[i % 300] as Article)._id, quantite: 0.25 }] };
    // The article takes the number of its product, p401 with m401, and costs 70% of its price. One
    // piece leaves the stock for each one sold.
    const article: Article = {
      ...base("article", `m${i + 1}`, ouverture),
      nom: produit.nom,
      famille: categorie.nom,
      unite: "pièce",
      fournisseurId: (fournisseurs[i % 40] as Fournisseur)._id,
      seuil: i % 7,
      cout: Math.round(produit.prix * 0.7),
      bloquer: false,
      actif: true,
    };
    marchandises.push(article);
    return { ...produit, composition: [{ articleId: article._id, quantite: 1 }] };
  });
  // Must cover the same 400 products as the test above, those made from shared kitchen and bar
  // articles.
  const carte = produits.slice(0, 400);

  const operations: DocumentBase[] = [];
  // Returns the document so that callers can refer to its id. Operations must pass through here,
  // because the quota of each day is checked against the length of the list.
  const ecrire = <D extends DocumentBase>(document: D): D => {
    operations.push(document);
    return document;
  };
  const iso = (instant: number) => new Date(instant).toISOString();
  // The id starts with the date, so audits sort by time; the random end separates two entries of
  // the same instant.
  const journaliser = (instant: number, parId: IdPersonne, action: string, detail: string) =>
    ecrire<Audit>({
      ...base("audit", `${iso(instant)}:${tirage.hexa(8)}`, iso(instant)),
      type: "audit",
      action,
      detail,
      parId,
    });

  const clients = Array.from({ length: 300 }, (_, i) =>
    ecrire<Client>({
      ...base("client", tirage.uuid(), iso(debut + i * 1000)),
      nom: `${tirage.parmi(PRENOMS)} ${i + 1}`,
      telephone: `2376${String(10_000_000 + i)}`,
      note: "",
      plafond: 50_000,
    }),
  );

  // Runs on through the whole month without starting again each day, so ticket numbers don't
  // repeat.
  let numeroTicket = 0;
  for (let jour = 0; jour < jours; jour++) {
    const matin = debut + jour * UN_JOUR_MS;
    const dernierJour = jour === jours - 1;
    // The quota is cumulative, so what one day writes in excess is taken off the next. With
    // 100,000 documents over 30 days, the list must reach 3,333 after the first day and 6,667
    // after the second.
    const quota = Math.round((documents * (jour + 1)) / jours);

    // Gives the goods their opening stock, from 0 to 39 pieces, against a theoretical stock of
    // zero.
    if (jour === 0)
      ecrire<Inventaire>({
        ...base("inventaire", tirage.uuid(), iso(matin)),
        type: "inventaire",
        lignes: marchandises.map(({ _id, cout }, i) => ({
          articleId: _id,
          compte: i % 40,
          theorique: 0,
          cout,
        })),
        note: "Stock initial",
        parId: (equipe[1] as Utilisateur)._id,
      });
    // A weekly count, on days 0, 7, 14 and so on, which finds each article 2 units short: 400
    // against 402.
    if (jour % 7 === 0)
      ecrire<Inventaire>({
        ...base("inventaire", tirage.uuid(), iso(matin)),
        type: "inventaire",
        lignes: articles.map(({ _id, cout }) => ({ articleId: _id, compte: 400, theorique: 402, cout })),
        parId: (equipe[1] as Utilisateur)._id,
      });
    // Four deliveries, then one loss of a single unit per line, a minute apart and before the
    // tills open.
    for (let i = 0; i < 5; i++)
      ecrire<Mouvement>({
        ...base("mouvement", tirage.uuid(), iso(matin + (i + 1) * 60_000)),
        type: "mouvement",
        nature: i === 4 ? "perte" : "reception",
        lignes: Array.from({ length: 12 }, () => {
          const { _id, cout } = tirage.parmi(articles);
          return { articleId: _id, quantite: i === 4 ? 1 : tirage.entier(5, 40), cout };
        }),
        ...(i === 4 && { motif: "casse" as const }),
        parId: (equipe[1] as Utilisateur)._id,
      });

    const sessions = caissiers.map((caissier, i) => {
      const session = ecrire<Session>({
        ...base("session", tirage.uuid(), iso(matin + (10 + i) * 60_000)),
        type: "session",
        caissierId: caissier._id,
        fondInitial: 50_000,
        parId: caissier._id,
      });
      journaliser(matin + (10 + i) * 60_000, caissier._id, "caisse.ouverture", "50 000 F");
      // `especes` is the cash that should be in the till: it starts at the float and grows with
      // each cash receipt until closing.
      return { session, caissier, especes: 50_000 };
    });

    // Bills follow each other from 10 minutes after opening to the end of the service.
    let rang = 0;
    while (operations.length < quota) {
      // Bills start 15 minutes into the day, once the tills are open, and follow every 200
      // seconds. The ceiling, one hour before the day ends, matters only with a large quota, from
      // the 411th bill on. It leaves room for payment 45 minutes later and a settlement 10 minutes
      // after that, both before the tills close.
      const instant = Math.min(matin + 15 * 60_000 + rang++ * 200_000, matin + UN_JOUR_MS - 3_600_000);
      const caisse = tirage.parmi(sessions);
      const serveur = tirage.parmi(serveurs);
      const table = tirage.parmi(tables);
      const commande = ecrire<Commande>({
        ...base("commande", tirage.uuid(), iso(instant)),
        type: "commande",
        tableId: table._id,
        serveurId: serveur._id,
      });
      journaliser(instant, serveur._id, "commande.ouverture", table._id);

      const lignes = Array.from({ length: tirage.entier(2, 5) }, (_, i): Ligne => {
        // Nine lines in ten come from the menu; the others are drawn from the whole catalogue,
        // menu included.
        const produit = tirage.chance(0.9) ? tirage.parmi(carte) : tirage.parmi(produits);
        const qte = tirage.entier(1, 3);
        // The category's number gives the station: categorie:carte-3 is odd, so kitchen. Stock
        // used is the recipe times the quantity, so three portions at 0.25 take 0.75. The extra
        // milliseconds in the date keep the lines in order.
        return {
          ...base("ligne", tirage.uuid(), iso(instant + 60_000 + i)),
          type: "ligne",
          commandeId: commande._id,
          tableId: table._id,
          parId: serveur._id,
          produitId: produit._id,
          nom: produit.nom,
          prix: produit.prix,
          qte,
          station: Number(produit.categorieId.split("-")[1]) % 2 ? "cuisine" : "bar",
          ...(produit.composition && {
            conso: produit.composition.map(({ articleId, quantite }) => ({
              articleId,
              quantite: quantite * qte,
            })),
          }),
        };
      });
      for (const ligne of lignes) ecrire(ligne);
      journaliser(instant + 61_000, serveur._id, "commande.envoi", `${lignes.length} article(s)`);

      // On the last day, bills stay open once the list is within 300 documents of the quota. This
      // is checked after the lines are written, so they count too.
      const enCours = dernierJour && operations.length > quota - 300;
      for (const ligne of lignes)
        (["preparation", "prete", "servie"] as const).forEach((statut, i) => {
          // Steps come 3, 8 and 13 minutes after the order. Bar lines skip preparation, and an
          // open bill keeps only that first step, so its bar lines have no state at all.
          if ((enCours && i > 0) || (ligne.station === "bar" && statut === "preparation")) return;
          ecrire<Etat>({
            ...base("etat", `${ligne._id}:${statut}`, iso(instant + (3 + 5 * i) * 60_000)),
            type: "etat",
            ligneId: ligne._id,
            statut,
            parId: serveur._id,
          });
        });
      // No payment, ticket or closing for an open bill. The loop still ends, as its order and
      // lines have made the list longer.
      if (enCours) continue;

      const addition = instant + 45 * 60_000;
      // Only bills of three lines or more can lose one, so at least two are left to pay.
      const annulee = lignes.length > 2 && tirage.chance(0.03) ? lignes[0] : undefined;
      if (annulee)
        ecrire<Annulation>({
          ...base("annulation", tirage.uuid(), iso(addition - 60_000)),
          type: "annulation",
          ligneId: annulee._id,
          commandeId: commande._id,
          motif: "Erreur de saisie",
          parId: serveur._id,
          valideParId: (equipe[1] as Utilisateur)._id,
        });
      // The cancelled line stays among the operations, next to its cancellation, but is left out
      // of the total and of the ticket.
      const servies = lignes.filter((ligne) => ligne !== annulee);
      const brut = servies.reduce((somme, { prix, qte }) => somme + prix * qte, 0);
      // A tenth off: two dishes at 2,500 and one at 1,000 make 6,000, less 600, so 5,400 to pay.
      // Prices are multiples of 100, so the discount is a whole number.
      const remise = tirage.chance(0.04) ? Math.round(brut / 10) : 0;
      if (remise)
        ecrire<Remise>({
          ...base("remise", tirage.uuid(), iso(addition - 30_000)),
          type: "remise",
          commandeId: commande._id,
          montant: remise,
          motif: "Geste commercial",
          parId: caisse.caissier._id,
          valideParId: (equipe[1] as Utilisateur)._id,
        });
      const net = brut - remise;
      // Repeats act as weights: half in cash, a third by momo, a sixth by card. A bill put on a
      // client's account ignores this draw.
      const mode: ModePaiement = tirage.parmi(["especes", "especes", "especes", "momo", "momo", "carte"]);
      const client = tirage.chance(0.03) ? tirage.parmi(clients) : undefined;
      const paiement = ecrire<Paiement>({
        ...base("paiement", tirage.uuid(), iso(addition)),
        type: "paiement",
        commandeId: commande._id,
        montant: net,
        mode: client ? "ardoise" : mode,
        caissierId: caisse.caissier._id,
        sessionId: caisse.session._id,
        ...(client && { clientId: client._id }),
      });
      if (paiement.mode === "especes") caisse.especes += net;
      journaliser(addition, caisse.caissier._id, "paiement", `${net} F (${paiement.mode})`);
      // Four accounts in five are settled ten minutes later, in full and in cash, so the amount
      // goes into the till at that point and not at the payment.
      if (client && tirage.chance(0.8)) {
        ecrire<Reglement>({
          ...base("reglement", tirage.uuid(), iso(addition + 600_000)),
          type: "reglement",
          clientId: client._id,
          montant: net,
          mode: "especes",
          caissierId: caisse.caissier._id,
          sessionId: caisse.session._id,
        });
        caisse.especes += net;
      }
      numeroTicket++;
      // Ticket and closing take the order's id as their key, so an order can have only one of
      // each.
      ecrire<Ticket>({
        ...base("ticket", commande._id, iso(addition + 500)),
        type: "ticket",
        numero: `P1-${String(numeroTicket).padStart(6, "0")}`,
        commandeId: commande._id,
        commandes: [commande._id],
        table: table.nom,
        serveur: serveur.nom,
        caissierId: caisse.caissier._id,
        lignes: servies.map(({ nom, qte, prix }) => ({ nom, qte, prix })),
        brut,
        remise,
        net,
        paiements: [{ mode: paiement.mode, montant: net }],
      });
      ecrire<Cloture>({
        ...base("cloture", commande._id, iso(addition + 1000)),
        type: "cloture",
        commandeId: commande._id,
        parId: caisse.caissier._id,
      });
    }

    const soir = matin + UN_JOUR_MS - 60_000;
    // Each till pays out 5,000 an hour before closing, on the last day too, when it then stays
    // open. The count takes that off: a float of 50,000 and 120,000 received leave 165,000, with
    // no gap.
    for (const caisse of sessions) {
      ecrire<MouvementCaisse>({
        ...base("mouvement_caisse", tirage.uuid(), iso(soir - 3_600_000)),
        type: "mouvement_caisse",
        sessionId: caisse.session._id,
        sens: "sortie",
        nature: "achat",
        montant: 5_000,
        motif: "Marché",
        parId: caisse.caissier._id,
      });
      if (dernierJour) continue;
      ecrire<Fermeture>({
        ...base("fermeture", caisse.session._id, iso(soir)),
        type: "fermeture",
        sessionId: caisse.session._id,
        especesComptees: caisse.especes - 5_000,
        parId: caisse.caissier._id,
      });
    }
  }

  const catalogue = [
    parametres,
    ...equipe,
    ...categories,
    ...tables,
    ...fournisseurs,
    ...articles,
    ...marchandises,
    ...produits,
  ];
  // The list was filled bill by bill, so a payment made 45 minutes after its order comes before
  // the next order, opened 200 seconds after the first. Hence the sort.
  return { catalogue, operations: trierParDate(operations) };
}
