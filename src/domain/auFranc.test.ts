/*
 * Plays a till with pseudo-random sales and checks that all reports agree to the franc. For each
 * seed, `tenirCaisse` keeps one set of documents that its functions extend in turn: order,
 * payment, ticket, return, Z report. Bills are checked as they are settled, then the reports are
 * compared with sums taken straight from the documents. Payments less returns is the reference for
 * money; gross amounts of the tickets are the reference for articles.
 */
import { expect, test } from "vitest";
import { COLLECTION_PAR_TYPE } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { Retour, Ticket } from "@/core/data/documents/ventes";
import { indexer, sommeChamp, sommeDe, sommeMontants } from "@/core/data/listes";
import { documentEssai, listesEssai, tirageEssai } from "@/core/data/listesEssai";
import { additionPayee, remisesCommande } from "./orders/additionPayee";
import { calculerEncaissement, etatAddition } from "./orders/calculEncaissement";
import { contenuTicket, montantLigneTicket } from "./orders/contenuTicket";
import { lignesActives } from "./orders/etatsLignes";
import { lignesRetournables, montantRetour, renduPourArticles } from "./orders/retours";
import { totauxCommande } from "./orders/totauxCommande";
import { tropPercuRetournable } from "./orders/tropPercu";
import type { Libelles } from "./reports/libellesRapport";
import { calculerRapportCloture } from "./reports/rapportCloture";
import { resumeJournee } from "./reports/resumeJournee";
import { activitePeriode } from "./reports/tableauDeBord";
import { calculerRapportZ } from "./till/rapportZ";

type TypeDocument = keyof typeof COLLECTION_PAR_TYPE;

/** A till that sells odd quantities at odd prices, with every kind of discount, payment and return. */
function tenirCaisse(graine: number) {
  // The same seed gives the same draws, so a failure can be replayed. Adding or moving a draw
  // changes all that follow for that seed.
  const tirer = tirageEssai(graine);
  const parmi = <T>(...valeurs: T[]) => valeurs[tirer(valeurs.length)] as T;
  let donnees: Collections = listesEssai({
    sessions: [{ _id: "s", caissierId: "utilisateur:awa" as const, fondInitial: 0 }],
  });
  // Makes a new object and a new array instead of changing them, so what `lire` returned earlier
  // stays as it was. Functions must therefore read `donnees` again after a write.
  const ecrire = <D extends object>(type: TypeDocument, champs: D) => {
    const document = documentEssai<D & { _id: string }>(champs as never);
    const collection = COLLECTION_PAR_TYPE[type];
    donnees = { ...donnees, [collection]: [...donnees[collection], document] };
    return document;
  };
  // Doesn't look at what remains due, which lets the test pay the same bill twice.
  const payer = (commandeId: string, montant: number) =>
    ecrire("paiement", { commandeId, montant, mode: parmi("especes", "carte"), sessionId: "s" });

  const commander = (commandeId: string) => {
    ecrire("commande", { _id: commandeId });
    // The limit is drawn again at each turn: there is at least one line and at most five, and long
    // bills are rarer.
    for (let i = 0; i <= tirer(5); i++) {
      const prix = parmi(333, 2_333, 1 + tirer(9_999));
      // Quantities such as 0.333 force rounding: 333 × 0.333 is 110.889, which is no whole amount.
      const communs = { commandeId, produitId: `p${i}`, nom: `p${i}`, prix, qte: parmi(1, 2, 3, 1.5, 0.333) };
      // Two for less than the price of two: at 333, the pair costs 467 instead of 666.
      const promoLot = [{ id: "lot", nom: "Lot", quantite: 2, prix: Math.ceil(prix * 1.4) }];
      const menu = tirer(6) === 0;
      const { _id } = ecrire("ligne", {
        ...communs,
        ...(menu ? { formule: true } : parmi({}, { promoLot })),
      });
      // The parts of a menu cost nothing themselves and hang on its line by `parentId`; the menu
      // carries the whole price.
      for (let k = 0; menu && k < 3; k++)
        ecrire("ligne", { ...communs, produitId: `m${k}`, prix: 0, parentId: _id });
    }
    const { net } = totauxCommande(donnees, commandeId);
    if (tirer(2)) {
      const taux = parmi(5, 10, 33);
      // Rounded up to a whole franc: 5% of 1,001 is 50.05, so 51. Some discounts keep their rate
      // and others just the amount, as the two may react differently when the bill changes.
      ecrire("remise", {
        commandeId,
        montant: Math.ceil((net * taux) / 100),
        ...parmi({}, { taux }),
        motif: "",
      });
      // Given up after the discount.
      const [premiere] = lignesActives(donnees, commandeId);
      // The discount was worked out on a total that still held this line.
      if (tirer(3) === 0) ecrire("annulation", { commandeId, ligneId: premiere?._id });
    }
  };

  const solder = (commandeId: string): Ticket => {
    // The state is computed again after each payment, until nothing remains. A way of paying that
    // gave 0 would never let this loop end.
    for (let etat = etatAddition(donnees, commandeId); etat.reste; etat = etatAddition(donnees, commandeId)) {
      const saisie = { especes: false, montant: etat.reste, partsReglees: 0 };
      const facon = parmi("montant", "articles", "personnes");
      // Pays one piece or the whole line. For a line of 0.333, 1 asks for more than there is.
      const quantites = Object.fromEntries(etat.aPayer.map(({ ligne, qte }) => [ligne._id, parmi(1, qte)]));
      const { montant } = calculerEncaissement({ ...saisie, facon, quantites, personnes: 3 }, etat);
      payer(commandeId, montant);
    }
    const lignes = lignesActives(donnees, commandeId);
    const paiements = donnees.paiements.filter((paiement) => paiement.commandeId === commandeId);
    const vente = {
      commandes: [commandeId],
      table: "",
      serveur: "",
      caissierId: "utilisateur:awa" as const,
      clients: new Map(),
    };
    const { remise } = totauxCommande(donnees, commandeId);
    const fiscalite = { tva: true, taux: 19.25 };
    const contenu = contenuTicket({ ...vente, numero: "P1-1", lignes, paiements, remise, fiscalite });
    // The list of lots is worked out once, before the first write, so the discounts being stored
    // don't alter it. They come after the ticket's content has been computed and before the bill
    // is closed.
    for (const { montant, lignes: enLot, promotion } of remisesCommande(donnees, commandeId).lots)
      ecrire("remise", { commandeId, montant, lot: { promotionId: promotion._id, lignes: enLot } });
    ecrire("cloture", { commandeId });
    return ecrire("ticket", contenu) as Ticket;
  };

  const reprendre = (ticket: Ticket, tout: boolean) => {
    const { commandeId } = ticket;
    // Money taken twice comes back as a line of its own, ahead of the articles.
    const enTrop = tropPercuRetournable(donnees, commandeId);
    const { cout } = additionPayee(donnees, commandeId);
    // Earlier returns are passed in, so that what was already given back can't be returned again.
    const articles = lignesRetournables(ticket, lignesActives(donnees, commandeId), cout, donnees.retours);
    const retournables = enTrop ? [enTrop, ...articles] : articles;
    // A partial return takes nothing or one piece of each line, and never more than is left: with
    // 0.333 left, 0 or 0.333.
    const rendues = retournables.map((r) => ({
      ...r,
      qte: tout ? r.possible : Math.min(r.possible, tirer(2)),
    }));
    const montant = montantRetour(ticket, rendues, donnees.retours);
    const lignes = rendues.map(({ ligne, qte, prix }) => ({ ligneId: ligne._id, nom: "", qte, prix }));
    ecrire<Partial<Retour>>("retour", {
      ticketId: ticket._id,
      commandeId,
      sessionId: "s",
      mode: "carte",
      montant,
      lignes,
    });
  };

  const compter = () => {
    const maintenant = documentEssai<{ creeLe: string }>({}).creeLe;
    const fiscalite = { tva: false, taux: 0 };
    // Dates are compared as text, and "2025" sorts before any full date of that year.
    const options = { maintenant, debutService: "2025", fiscalite, ouvertes: { nombre: 0, montant: 0 } };
    return ecrire("rapport_z", calculerRapportZ(donnees, options));
  };
  return { tirer, commander, solder, payer, reprendre, compter, lire: () => donnees };
}

const libelles = {
  table: String,
  personne: String,
  client: String,
  categorie: () => "",
  jour: String,
};

test("every franc stands once in bills, tickets, returns, Z reports and the report of the day", () => {
  for (let graine = 1; graine <= 60; graine++) {
    const { tirer, commander, solder, payer, reprendre, compter, lire } = tenirCaisse(graine);
    for (let i = 0; i < 12; i++) {
      const commandeId = `c${i}`;
      commander(commandeId);
      const ticket = solder(commandeId);
      const { brut, net, paye } = totauxCommande(lire(), commandeId);
      // Checked before any double payment or return: the lines add up to the gross amount, and the
      // ticket's net is what was paid.
      expect([sommeDe(ticket.lignes, montantLigneTicket), ticket.net, paye]).toEqual([brut, net, net]);
      // Another till, out of touch, took the money too.
      const double = net > 0 && tirer(5) === 0;
      if (double) payer(commandeId, net);
      // May come before the full return below, which must then give back just the rest: on a net
      // of 1,000, 300 first and 700 after.
      if (tirer(3) === 0) reprendre(ticket, false);
      if (tirer(3) === 0) {
        reprendre(ticket, true);
        const rendu = sommeMontants(indexer(lire().retours, "ticketId").get(ticket._id) ?? []);
        // Both returns together must equal what was taken: the net, or twice the net when another
        // till was paid as well.
        expect(rendu, `seed ${graine}, bill ${i}`).toBe(double ? 2 * net : net);
      }
      // Closing now and then spreads the sales over several Z reports; the one after the loop
      // takes in what is left.
      if (tirer(4) === 0) compter();
    }
    compter();
    const donnees = lire();
    // Money that really stayed, double payments included.
    const recu = sommeMontants(donnees.paiements) - sommeMontants(donnees.retours);
    const { articles, chiffres, totaux } = calculerRapportCloture(
      donnees,
      { debut: "2025", fin: "2026" },
      [],
      libelles as never as Libelles,
    );
    const bruts = sommeDe(donnees.tickets, ({ commandeId }) => totauxCommande(donnees, commandeId).brut);
    // The running total must carry over from one Z report to the next, since the last one alone
    // has to match.
    expect(donnees.rapportsZ.at(-1)?.cumul).toBe(recu);
    expect(chiffres.ventes).toMatchObject({ ttc: recu, encaisse: recu });
    // Articles are counted at their gross price, before discounts and without taking off returns.
    expect(sommeDe(articles, ({ total }) => total)).toBe(bruts);
    const journee = resumeJournee(donnees, "2025", "2026");
    expect(journee.chiffreAffaires).toBe(recu);
    for (const ventes of [journee.produits, journee.categories, journee.vendeurs])
      expect(sommeChamp<"total">(ventes, "total")).toBe(bruts);
    const vendu = sommeDe(donnees.tickets, ({ net }) => net) - sommeDe(donnees.retours, renduPourArticles);
    // What was sold leaves out double payments. A net of 1,000 paid twice and not returned gives
    // 2,000 received, 1,000 sold and 1,000 overpaid.
    expect(totaux.tropPercus).toBe(recu - vendu);
    const remises = sommeDe(donnees.tickets, ({ brut, net }) => brut - net);
    expect(totaux.reductions).toBe(remises);
    // Adding up the Z reports shows that a discount is neither missed nor counted again in the
    // next one.
    expect(sommeDe(donnees.rapportsZ, ({ ventes }) => ventes.remises.montant)).toBe(remises);
    const heures = { finJournee: 5, fuseau: "UTC" };
    const tableau = activitePeriode(
      donnees,
      { du: "2025-03-09", au: "2025-03-11", premier: undefined, maintenant: 0, taux: 0 },
      heures,
    );
    // The dashboard tells the two apart: `ventes` without overpayments, `regle` with them.
    expect(tableau.totaux).toMatchObject({ ventes: vendu, regle: recu });
  }
});
