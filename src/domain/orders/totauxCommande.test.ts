/*
 * Checks bill totals, discounts, printed tickets and the payment lines a client reads, on lists
 * built in memory. Most bills use order "c": the same lists go through the totals, the discount
 * functions or the return functions, and the ticket builder gets the lines directly. Several tests
 * compare these paths, because the amount asked, printed and refunded must agree to the unit.
 * Variants are made by spreading the lists and replacing one of them, so the first set stays
 * unchanged for the next check.
 */
import { describe, expect, it } from "vitest";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne, Paiement } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { forfaitsVendus } from "@/domain/offers/forfaits";
import { additionPayee, remisesCommande, remisesLot } from "./additionPayee";
import { contenuTicket, montantLigneTicket, partTva, regrouperLignesTicket } from "./contenuTicket";
import { lignesRetournables, resteRetournable } from "./retours";
import { lignesVersees, totauxCommande } from "./totauxCommande";

/**
 * Three units at 500 cost 1 500 without the offer, so each full lot takes 500 off.
 */
const offre = { id: "promo", nom: "3 pour 1 000", quantite: 3, prix: 1000 };
/**
 * The id also serves as product and name, so two lines made with the same id are the same article
 * unless `champs` says otherwise.
 */
const ligne = (_id: string, prix: number, qte = 1, champs: Partial<Ligne> = {}): Partial<Ligne> => ({
  _id,
  commandeId: "c",
  produitId: _id,
  nom: _id,
  prix,
  qte,
  ...champs,
});
const commandes = [{ _id: "c", tableId: "t" }];

/**
 * `contenuTicket` gets the lines and the discount ready-made here: it prints what it is given, and
 * cancellations or offers have to be settled before.
 */
const ticket = (lignes: readonly Ligne[], champs: Partial<Parameters<typeof contenuTicket>[0]> = {}) =>
  contenuTicket({
    numero: "P1-000001",
    commandes: ["c"],
    table: "",
    serveur: "Awa",
    caissierId: "utilisateur:u1",
    lignes,
    remise: 0,
    fiscalite: { tva: false, taux: 19.25 },
    paiements: [],
    clients: new Map(),
    ...champs,
  });

describe("totals of a bill", () => {
  it("cover merged orders, valid discounts and every payment", () => {
    const remise = (montant: number, champs = {}) => ({ commandeId: "c", montant, ...champs });
    const forfait = (ligneId: string) => ({
      forfait: { venteId: "v", numero: "F-0001", lignes: [{ ligneId, qte: 1, valeur: 500 }] },
    });
    // Gross is 2 × 2 000 + 1 000, without the cancelled line. The discounts are 300 + 2 000: the
    // package discount of 9 000 falls away with the line it paid. Both payments count, the one on
    // credit included.
    const donnees = listesEssai({
      commandes: [...commandes, { _id: "d", tableId: "t" }],
      fusions: [{ commandeId: "d", dansCommandeId: "c" }],
      lignes: [ligne("a", 2000, 2), ligne("b", 1000, 1, { commandeId: "d" }), ligne("annulee", 9000)],
      annulations: [{ ligneId: "annulee" }],
      remises: [remise(300), remise(2000, forfait("a")), remise(9000, forfait("annulee"))],
      paiements: [
        { commandeId: "c", montant: 1000, mode: "especes" },
        { commandeId: "d", montant: 200, mode: "ardoise" },
      ],
    });
    // Either order of a merged bill must give the totals of the whole bill.
    for (const id of ["c", "d"])
      expect(totauxCommande(donnees, id)).toMatchObject({
        brut: 5000,
        remise: 2300,
        net: 2700,
        paye: 1200,
        reste: 1500,
      });
  });

  it("let a package pay neither what a multi-buy offer took off, nor anything once its own sale is cancelled", () => {
    // Four units would earn one lot of the offer, but the package takes two of them first.
    const coupes = ligne("coupes", 500, 4, { promoLot: [offre] });
    const donnees = listesEssai({
      commandes,
      lignes: [ligne("forfait", 1500), coupes, ligne("riz", 1000)],
      remises: [
        {
          commandeId: "c",
          montant: 1000,
          forfait: {
            venteId: "forfait",
            numero: "F-0001",
            lignes: [{ ligneId: "coupes", qte: 2, valeur: 300 }],
          },
        },
      ],
    });
    // Two of the four are left, too few for the offer.
    expect(totauxCommande(donnees, "c")).toMatchObject({ brut: 4500, remise: 1000 });
    // Without its sale, the package no longer pays anything. Gross drops by 1 500, the four units
    // are free for the offer again, and one lot takes off 500.
    const { annulations } = listesEssai({ annulations: [{ ligneId: "forfait" }] });
    expect(totauxCommande({ ...donnees, annulations }, "c")).toMatchObject({ brut: 3000, remise: 500 });
  });

  it("let a package go on paying what is left when one of the articles that it paid is cancelled", () => {
    const lignes = ["coupe", "soin"].map((ligneId) => ({ ligneId, qte: 1, valeur: 1500 }));
    // The discount was written as 7 000 for both articles. Once the 5 000 one is cancelled, only
    // the 2 000 of the other may still be taken off; the whole 7 000 or nothing at all would both
    // be wrong.
    const donnees = listesEssai({
      commandes,
      lignes: [ligne("coupe", 2000), ligne("soin", 5000)],
      annulations: [{ ligneId: "soin" }],
      remises: [{ commandeId: "c", montant: 7000, forfait: { venteId: "vente", numero: "F-0001", lignes } }],
    });
    expect(totauxCommande(donnees, "c")).toMatchObject({ brut: 2000, remise: 2000, net: 0 });
  });

  it("count once the sessions that two tills out of touch took for the same articles", () => {
    // The discount is 2 000 a unit, the price of the article, while `valeur` is 1 000: the two
    // must not be confused.
    const seance = (heure: number, qte: number) => ({
      commandeId: "c",
      montant: 2000 * qte,
      creeLe: `2025-03-14T${heure}:00:00.000Z`,
      forfait: { venteId: "vente", numero: "F-0001", lignes: [{ ligneId: "coupe", qte, valeur: 1000 }] },
    });
    const forfait = {
      forfaitId: "f",
      numero: "F-0001",
      clientId: "awa",
      nom: "Coupes",
      formule: "choix" as const,
      seances: 10,
      prestations: [],
    };
    // The package was sold on an earlier order, so its 10 000 stays out of the totals of "c".
    const vente = ligne("vente", 10_000, 1, { commandeId: "avant", forfait });
    const apres = (qte: number, ...remises: ReturnType<typeof seance>[]) => {
      const lignes = [vente, ligne("coupe", 2000, qte), ligne("creme", 3000)];
      const donnees = listesEssai({ commandes, lignes, remises });
      // `Date.UTC` counts months from zero, so 2 is March, and the moment asked about comes after
      // the sessions.
      const [suivi] = forfaitsVendus(donnees, Date.UTC(2025, 2, 15), "Africa/Douala", () => true);
      return [totauxCommande(donnees, "c").net, suivi?.restant];
    };
    // One unit was sold but two sessions were written for it, passed here with the later one
    // first. Only one counts: 2 000 + 3 000 − 2 000 = 3 000, and 9 of 10 sessions are left.
    expect(apres(1, seance(11, 1), seance(10, 1))).toEqual([3000, 9]);
    // With three units sold, the sessions don't overlap, so both count: all 6 000 comes off and
    // three sessions are used.
    expect(apres(3, seance(10, 1), seance(11, 2))).toEqual([3000, 7]);
  });

  it("never go below zero", () => {
    const donnees = listesEssai({
      commandes,
      lignes: [ligne("a", 1000)],
      remises: [{ commandeId: "c", montant: 1500 }],
      paiements: [{ commandeId: "c", montant: 10, mode: "especes" }],
    });
    // The discount is larger than the bill, and the 10 already paid must not turn what is left
    // into a negative amount.
    expect(totauxCommande(donnees, "c")).toMatchObject({ net: 0, reste: 0 });
  });

  it("ask, print and refund the same whole amount for decimal quantities", () => {
    // 2 333 × 1.5 is 3 499.5, which rounds to 3 500.
    const donnees = listesEssai({ commandes, lignes: [ligne("a", 2333, 1.5)] });
    const { lignes } = donnees;
    expect(totauxCommande(donnees, "c")).toMatchObject({ brut: 3500, net: 3500, reste: 3500 });
    const { brut, net } = ticket(lignes);
    expect([brut, net]).toEqual([3500, 3500]);
    const vendu = { _id: "ticket:c", brut, net };
    // The unit price found is 3 500 / 1.5, rounded to 2 333. Multiplied again by 1.5 and rounded,
    // it comes back to 3 500, so a full return loses nothing.
    const [retournable] = lignesRetournables(vendu, lignes, additionPayee(donnees, "c").cout, []);
    expect(sommeDe([{ qte: retournable?.possible ?? 0, prix: retournable?.prix ?? 0 }], montantLigne)).toBe(
      3500,
    );
    expect(resteRetournable(vendu, [])).toBe(3500);

    // Two such lines print as one row of 3 × 2 333 that costs 7 000.
    const deux = ["a", "b"].map((id) =>
      documentEssai<Ligne>(ligne(id, 2333, 1.5, { produitId: "p", nom: "P" })),
    );
    // Each line is rounded before they are added: 3 500 + 3 500. Pricing the row as 3 × 2 333
    // would give 6 999, which is why a row carries its own amount.
    const rangees = regrouperLignesTicket(deux);
    expect(rangees).toMatchObject([{ nom: "P", qte: 3, prix: 2333, montant: 7000 }]);
    expect(rangees.map(montantLigneTicket)).toEqual([7000]);
    expect(ticket(deux).brut).toBe(totauxCommande({ ...donnees, lignes: deux }, "c").brut);
  });
});

describe("multi-buy discounts of a bill", () => {
  // One unit per line, so a lot can only be filled across several lines.
  const enLot = (ids: string[], promoLot = [offre]) => ids.map((id) => ligne(id, 500, 1, { promoLot }));
  const ouverte = (champs: Partial<Collections> = {}) => ({
    ...listesEssai({ commandes, lignes: enLot(["a", "b", "c"]) }),
    ...champs,
  });

  it("are computed while it is open, written ones alone count once it is closed", () => {
    const donnees = ouverte();
    expect(totauxCommande(donnees, "c")).toMatchObject({ brut: 1500, remise: 500, net: 1000 });
    const { clotures } = listesEssai({ clotures: [{ commandeId: "c" }] });
    // The lines still qualify for the offer, but closing fixes the bill: with no written discount,
    // nothing comes off.
    expect(totauxCommande({ ...donnees, clotures }, "c").remise).toBe(0);
    const lot = {
      promotionId: "promo",
      nom: "",
      lots: 1,
      lignes: ["a", "b", "c"].map((ligneId) => ({ ligneId, qte: 1 })),
    };
    const { remises } = listesEssai({ remises: [{ commandeId: "c", montant: 500, lot }] });
    expect(totauxCommande({ ...donnees, clotures, remises }, "c").remise).toBe(500);
    // On an open bill the written lot already uses the three units, so the offer isn't computed a
    // second time; that would make 1 000.
    expect(totauxCommande({ ...donnees, remises }, "c").remise).toBe(500);
    // The written lot needs its three lines. With one cancelled, its 500 no longer counts.
    const { annulations } = listesEssai({ annulations: [{ ligneId: "b" }] });
    expect(totauxCommande({ ...donnees, clotures, remises, annulations }, "c").remise).toBe(0);
  });

  it("belong to the lines they are asked for, and show what the cart would add", () => {
    const donnees = ouverte();
    const [premiere] = donnees.lignes;
    // The lot spans three lines, so asking for the first one alone yields none.
    expect(remisesCommande(donnees, "c", premiere ? [premiere] : []).lots).toEqual([]);
    expect(remisesCommande(donnees, "c").lots).toHaveLength(1);
    const panier = enLot(["x", "y", "z"]).map((champs) => documentEssai<Ligne>(champs));
    // The cart's three units join the three on the order: two lots, 1 000 off. Nothing is written
    // to the lists.
    expect(remisesLot(donnees, "c", panier)[0]).toMatchObject({ lots: 2, montant: 1000 });
  });

  it("are told from another discount of the same promotion that is already written", () => {
    // The same promotion id with other terms: two units at 500 for 600 take off 400. Lines pool by
    // terms as well as by id, or the five units would mix.
    const modifiee = { ...offre, quantite: 2, prix: 600 };
    const { lignes } = listesEssai({
      lignes: [...enLot(["a", "b", "c"]), ...enLot(["d", "e"], [modifiee])],
    });
    expect(remisesLot(ouverte({ lignes }), "c").map(({ montant, suite }) => [montant, suite])).toEqual([
      [400, undefined],
      [500, undefined],
    ]);
    const lot = {
      promotionId: "promo",
      nom: "",
      lots: 1,
      lignes: ["a", "b", "c"].map((l) => ({ ligneId: l, qte: 1 })),
    };
    const { remises } = listesEssai({ remises: [{ commandeId: "c", montant: 500, lot }] });
    // The written lot covers "a", "b" and "c", so only the 400 is still to come. `suite` marks it
    // as following a discount of the same promotion.
    expect(remisesLot(ouverte({ lignes, remises }), "c")).toMatchObject([{ montant: 400, suite: true }]);
  });
});

describe("ticket", () => {
  const lignesDe = (...lignes: Partial<Ligne>[]) => lignes.map((champs) => documentEssai<Ligne>(champs));
  const option = (choix: string) => ({ groupe: "", choix, supplement: 0 });

  it("prints the same article in one row, with its options, offer, staff and serial numbers", () => {
    const pizza = ligne("pizza", 3000, 1, {
      nom: "Pizza",
      options: [option("Grande"), option("Piment")],
      promotion: { id: "h", nom: "Happy hour", prixNormal: 4000 },
    });
    const serie = (numero: string) => ({ series: [{ articleId: "a", numero }], garantie: 12 });
    // Lines that match are merged even when others stand between them, and the phones keep both
    // serial numbers. The sauce has a parent and no price, and gets no row. "r2" isn't in the
    // names given.
    const rangees = regrouperLignesTicket(
      lignesDe(
        pizza,
        ligne("tel", 90000, 1, serie("111")),
        { ...pizza, _id: "autre", qte: 2 },
        ligne("sauce", 0, 1, { parentId: "pizza" }),
        ligne("tel", 90000, 1, serie("222")),
        ligne("coupe", 5000, 1, { intervenantId: "r1" }),
        ligne("coupe", 5000, 1, { intervenantId: "r2", niveau: "demiGros" }),
      ),
      new Map([["r1", "Ines"]]),
    );
    expect(rangees).toMatchObject([
      { nom: "Pizza (Grande, Piment) · Happy hour", qte: 3, prix: 3000 },
      { nom: "tel", qte: 2, prix: 90000, series: ["111", "222"], garantie: 12 },
      { nom: "coupe", qte: 1, prix: 5000, pour: "Ines" },
      { nom: "coupe · demi-gros", qte: 1, prix: 5000 },
    ]);
  });

  it("keeps two packages of sessions apart, each with its number", () => {
    // Product and price are the same; the name alone, which holds the number, keeps the rows
    // apart.
    const forfait = (numero: string) => ligne("forfait:1", 80000, 1, { nom: `Forfait ${numero} · Détente` });
    expect(regrouperLignesTicket(lignesDe(forfait("F-0001"), forfait("F-0002")))).toHaveLength(2);
  });

  it("takes VAT once on the total, the tourist tax left out", () => {
    const fiscalite = { tva: true, taux: 19.25 };
    // Prices include VAT: 10 000 / 1.1925 rounds to 8 386, and the tax is the remainder, so the
    // two add up to the total.
    expect(ticket(lignesDe(ligne("a", 10000)), { fiscalite }).tva).toEqual({
      taux: 19.25,
      ht: 8386,
      montant: 1614,
    });
    // The 2 × 500 of tourist tax stays in the net, but VAT is worked out on the other 9 000: 7 547
    // + 1 453.
    const sejour = lignesDe(ligne("a", 9000), ligne("taxe:sejour", 500, 2));
    expect(ticket(sejour, { fiscalite })).toMatchObject({ net: 10000, tva: { ht: 7547, montant: 1453 } });
    // A discount of 12 000 is cut to the gross of 10 000, so neither the net nor the VAT goes
    // negative.
    expect(ticket(sejour, { fiscalite, remise: 12000 })).toMatchObject({
      remise: 10000,
      net: 0,
      tva: { ht: 0, montant: 0 },
    });
    expect(partTva(0, 0)).toEqual({ ht: 0, montant: 0 });
  });

  it("keeps payments, points and savings", () => {
    const promotion = { id: "h", nom: "H", prixNormal: 1000 };
    const contenu = ticket(lignesDe(ligne("a", 800, 3, { promotion })), {
      paiements: [
        documentEssai<Paiement>({ mode: "especes", montant: 2000, recu: 5000, rendu: 3000 }),
        documentEssai<Paiement>({ mode: "ardoise", montant: 400, clientId: "parti", prepaye: true }),
      ],
      fidelite: { clientId: "cl", client: "Awa", palier: 1000, utilises: 100, solde: 5 },
    });
    // Savings are 3 × (1 000 − 800). The net of 2 400 holds two full steps of 1 000, so two points
    // are earned and the balance goes from 5 to 7; the 100 used are not taken off it here.
    expect(contenu).toMatchObject({
      economies: 600,
      fidelite: { gagnes: 2, utilises: 100, solde: 7 },
    });
    // The client list is empty, so the payment on credit falls back to a general name.
    expect(contenu.paiements).toEqual([
      { mode: "especes", montant: 2000, recu: 5000, rendu: 3000 },
      { mode: "ardoise", montant: 400, client: "Client", prepaye: true },
    ]);
  });
});

it("what a client only put on credit doesn't read as paid", () => {
  const payer = (mode: Paiement["mode"], montant: number, prepaye?: true) => ({
    commandeId: "commande:credit",
    mode,
    montant,
    prepaye,
  });
  // `paye` is passed apart from the payments, as the function doesn't work it out itself.
  const lire = (paye: number, ...paiements: ReturnType<typeof payer>[]) =>
    lignesVersees(listesEssai({ paiements }), "commande:credit", paye).map(
      ({ libelle, montant }) => `${libelle} ${montant}`,
    );
  expect(lire(9_000, payer("ardoise", 9_000))).toEqual(["Mis sur ardoise 9000"]);
  expect(lire(9_000, payer("especes", 4_000), payer("ardoise", 5_000))).toEqual([
    "Versé 4000",
    "Mis sur ardoise 5000",
  ]);
  // Credit paid in advance is money the client has already handed over, so it reads as paid.
  expect(lire(9_000, payer("ardoise", 9_000, true))).toEqual(["Versé 9000"]);
  // With nothing paid there is still one line, at zero.
  expect(lire(0)).toEqual(["Versé 0"]);
});
