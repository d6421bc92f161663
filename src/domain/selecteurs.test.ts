/*
 * Compares selectors that may reuse earlier results with a second copy of them that has to compute
 * everything again. Random documents enter a store one by one, and the first copy is told of each
 * change through `transmettreIndex`. The second copy gets a deep clone of the store, without being
 * told anything. A difference between the two answers means that a kept result missed a change.
 */
import { expect, test, vi } from "vitest";
import { COLLECTION_PAR_TYPE, COLLECTIONS_VIDES, ordreCollection } from "@/core/data/collections";
import type { Collection, Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import { integrer } from "@/core/data/integrer";
import { tirageEssai } from "@/core/data/listesEssai";

type TypeDocument = keyof typeof COLLECTION_PAR_TYPE;

/** A copy of the rules that has seen nothing yet, and what its selectors say of a store. */
async function chargerRegles() {
  // Must come before the imports: each call then loads new module instances, with their own kept
  // results. Imported at the top of the file, the selectors would be the same for both copies.
  vi.resetModules();
  // Taken from the same load as the selectors, so that it reaches the indexes that these selectors
  // use and not those of the other copy.
  const { transmettreIndex } = await import("@/core/data/indexer");
  const { commandesOuvertes, groupeCommandes, tableDeCommande } = await import("./orders/commandes");
  const { additionsEnCours } = await import("./orders/additionsEnCours");
  const { totauxCommande } = await import("./orders/totauxCommande");
  const { stockCourant } = await import("./stock/niveaux");
  const { lotsEnStock } = await import("./stock/lotsEnStock");
  const { etatNumerosSerie } = await import("./stock/series");
  const { comptesClients } = await import("./customers/comptesClients");
  const { comptesFidelite } = await import("./offers/fidelite");
  const { bilanSession } = await import("./till/bilanSession");
  const { lignesEnCours } = await import("./service/lignesEnCours");
  const { pretsAServir } = await import("./service/avancement");
  const { envoisEnAttenteCaisse } = await import("./service/envoisCaisse");
  const lire = (donnees: Collections) => {
    const { commandes, sessions } = donnees;
    // The clone freezes the answer as it is now, apart from any object that a selector keeps. Maps
    // are spread into arrays so that the order of their entries is compared too; the ids of
    // `enCoursOuRouvertes` are sorted, so theirs isn't.
    return structuredClone({
      ouvertes: commandesOuvertes(donnees),
      enCoursOuRouvertes: additionsEnCours(donnees)
        .map(({ _id }) => _id)
        .sort(),
      additions: commandes.map(({ _id }) => [
        tableDeCommande(donnees, _id),
        groupeCommandes(donnees, _id),
        totauxCommande(donnees, _id),
      ]),
      stock: [...stockCourant(donnees)],
      lots: lotsEnStock(donnees),
      series: [...etatNumerosSerie(donnees)],
      comptes: [...comptesClients(donnees)],
      fidelite: comptesFidelite(donnees),
      caisses: sessions.map((session) => bilanSession(donnees, session)),
      enCours: lignesEnCours(donnees, { historique: "", journee: "", pretes: "9" }),
      prets: pretsAServir(donnees, "utilisateur:awa", { historique: "", journee: "", pretes: "9" }),
      envois: envoisEnAttenteCaisse(donnees),
    });
  };
  return { lire, transmettreIndex };
}

/** Documents of every type that the selectors read, each about others that exist, or are still to come. */
function generateur(tirer: (max: number) => number) {
  // How many ids each type has used so far, numbered from 0. `total` counts all documents drawn
  // and moves the clock.
  const nombres = new Map<string, number>();
  let total = 0;
  // A value given twice comes up twice as often, which is how the lists below weigh their choices.
  const parmi = <T>(...valeurs: T[]) => valeurs[tirer(valeurs.length)] as T;
  // Goes two past the ids in use: with three documents, it draws from 0 to 4, and 3 and 4 don't
  // exist yet. Documents can thus arrive before those they refer to.
  const id = (type: TypeDocument) => `${type}:${tirer((nombres.get(type) ?? 0) + 2)}`;
  const conso = () => [{ articleId: id("article"), quantite: parmi(1, 2, 0.333) }];
  // Builds the id from the order, so that a second fusion or closing of the same order replaces
  // the first instead of standing beside it.
  const uneParCommande = (type: TypeDocument, dansCommandeId: string | undefined) => {
    const commandeId = id("commande");
    return { _id: `${type}:${commandeId}`, commandeId, dansCommandeId };
  };
  const lot = () => ({ lot: parmi("A", "b"), peremption: parmi("2026-03-01", "2026-03-09", "2026-09-01") });
  // The three shapes to cope with: no list, an empty one and a filled one.
  const lots = () => parmi(undefined, [], [{ ...lot(), articleId: id("article"), qte: 1 }]);
  const rendus = () => parmi([], [{ ligneId: "trop-percu:1", nom: "A", qte: 1, prix: 500 }]);
  const sommes = () => ({ montant: tirer(5000), clientId: id("client"), sessionId: id("session") });
  // Functions, so that each document draws its own values. A type that isn't listed here is never
  // created.
  const champs: Partial<Record<TypeDocument, () => object>> = {
    article: () => ({
      cout: tirer(500),
      seuil: 3,
      actif: true,
      perissable: true,
      emballageId: id("article"),
    }),
    client: () => ({ nom: "A", plafond: 0 }),
    fiche_client: () => ({ nom: "B", clientId: id("client"), plafond: tirer(9), actif: parmi(true, false) }),
    commande: () => ({ tableId: parmi("table:1", "comptoir"), serveurId: parmi("utilisateur:awa", "eric") }),
    etat: () => ({ ligneId: id("ligne"), statut: parmi("preparation", "prete", "prete", "servie") }),
    envoi_caisse: () => ({ commandeId: id("commande"), nature: parmi("commande", "addition") }),
    envoi_caisse_fin: () => ({ envoiId: id("envoi_caisse"), statut: parmi("validee", "refusee") }),
    fusion: () => uneParCommande("fusion", id("commande")),
    transfert: () => ({ commandeId: id("commande"), versTableId: parmi("table:1", "table:2"), numero: 1 }),
    // Two closings in three, on average, name no other order.
    cloture: () => uneParCommande("cloture", parmi(undefined, undefined, id("commande"))),
    // 1.5 × 333 is 499.5, so amounts that need rounding are part of the comparison.
    ligne: () => ({
      commandeId: id("commande"),
      prix: 333,
      qte: parmi(1, 2, 1.5),
      conso: conso(),
      lots: lots(),
      envoiCaisseId: parmi(undefined, undefined, id("envoi_caisse")),
      nom: "A",
      series: parmi([], [{ articleId: id("article"), numero: parmi("N1", "N2") }]),
      promoLot: parmi([], [{ id: "p", nom: "Lot", quantite: 2, prix: 500 }]),
    }),
    annulation: () => ({ ligneId: id("ligne"), conso: parmi(undefined, conso()), lots: lots() }),
    remise: () => ({
      ...sommes(),
      commandeId: id("commande"),
      fidelite: { clientId: id("client"), points: 5 },
    }),
    paiement: () => ({ ...sommes(), commandeId: id("commande"), mode: parmi("especes", "ardoise") }),
    reglement: () => ({ ...sommes(), mode: "especes" }),
    retour: () => ({
      ...sommes(),
      commandeId: id("commande"),
      mode: parmi("especes", "avoir"),
      lignes: rendus(),
      conso: conso(),
      lots: lots(),
    }),
    mouvement_caisse: () => ({ ...sommes(), sens: "sortie", nature: parmi("remboursement", "achat") }),
    session: () => ({ fondInitial: 0 }),
    fermeture: () => ({ sessionId: id("session"), especesComptees: tirer(5000) }),
    mouvement: () => ({
      nature: parmi("reception", "reception", "perte", "envoi"),
      lignes: [{ ...lot(), articleId: id("article"), quantite: tirer(20), cout: tirer(500) }],
    }),
    inventaire: () => ({
      lignes: [{ articleId: id("article"), compte: tirer(20), coutMoyen: tirer(500), lots: lots() }],
    }),
    cout_article: () => ({ articleId: id("article"), cout: tirer(500), ancien: tirer(500) }),
    rappel_lot: () => ({ articleId: id("article"), lot: "a" }),
    fidelite: () => ({ nature: "vente", clientId: id("client"), gagnes: 5, utilises: 1, montant: 5000 }),
  };
  const types = Object.keys(champs) as TypeDocument[];
  return (): DocumentBase => {
    // Lines, stock movements and orders are drawn more often, as many other documents refer to
    // them: a line is four times as likely as a type listed once.
    const type = parmi(...types, "ligne", "ligne", "ligne", "mouvement", "mouvement", "commande");
    const nombre = nombres.get(type) ?? 0;
    // About one document in ten takes an id already used. The first test keeps `tirer` from being
    // called with 0 as its limit later on.
    const connu = nombre > 0 && tirer(10) === 0;
    // Grows for a new id alone, so the numbers have no holes.
    nombres.set(type, nombre + Number(!connu));
    // Few instants, so that some coincide; a device that comes back brings old ones.
    const heure = Math.max(0, Math.floor(total++ / 12) - (tirer(4) ? 0 : tirer(20)));
    // Hours past 23 carry over to the next days: 30 gives 06:00 on 2 March.
    const creeLe = new Date(Date.UTC(2026, 2, 1, heure)).toISOString();
    // The fields come last so that the `_id` made by `uneParCommande` wins over the numbered one.
    return { _id: `${type}:${connu ? tirer(nombre) : nombre}`, type, creeLe, ...champs[type]?.() };
  };
}

// Each seed gives its own sequence of draws, and the same one at each run, so a failure can be
// played again.
test.each([1, 2, 3, 4, 5, 55])(
  "kept results follow any change of the store as a fresh computation would (%i)",
  async (graine) => {
    const tirer = tirageEssai(graine);
    const creer = generateur(tirer);
    const { lire, transmettreIndex } = await chargerRegles();
    // Loaded after the first copy is complete. Started together, both resets could run before the
    // imports, and the two sides would share their modules.
    const neuves = await chargerRegles();
    let donnees = { ...COLLECTIONS_VIDES };
    // About two rounds in three end with a comparison. After the others, changes pile up before
    // the selectors are read again.
    for (let tour = 0; tour < 120; tour++) {
      // The limit is drawn again at each pass, so a round brings one to four documents, and four
      // are rarer than two.
      for (let i = 0; i <= tirer(4); i++) {
        const document = creer();
        const collection: Collection = COLLECTION_PAR_TYPE[document.type as TypeDocument];
        const liste = donnees[collection] as readonly DocumentBase[];
        // The same id again replaces its document, or removes it.
        const retires = liste.filter(({ _id }) => _id === document._id);
        // A new id is added. A known one is removed half of the time and replaced otherwise.
        const ajouts = retires.length && tirer(2) ? [] : [document];
        const ordre = ordreCollection(collection);
        const suivante = integrer(liste, ordre, retires, ajouts);
        // Has to describe exactly the change that `integrer` made, and to come before the
        // selectors read the new list. The second copy never receives this call.
        transmettreIndex(liste, suivante, ordre, { retires, ajouts });
        // The store is replaced, not changed in place, so the other collections keep the same
        // lists from one step to the next.
        donnees = { ...donnees, [collection]: suivante };
      }
      // Copied documents are all new to the other rules: they can reuse nothing.
      if (tirer(3)) expect(lire(donnees), `round ${tour}`).toEqual(neuves.lire(structuredClone(donnees)));
    }
  },
);
