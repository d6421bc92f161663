/*
 * Plays random sales through the counter's own functions and checks that the figures agree at each
 * stage. A run fills a cart in two rounds, saves it, may use a package and a discount, settles the
 * bill in several payments, then returns the ticket bit by bit. Writes go to the local bases while
 * every check reads the store, so the store is reloaded between stages. All choices come from one
 * seeded sequence of draws: adding, removing or moving a draw changes the scenario that a seed
 * produces.
 */
import "@/core/data/navigateurEssai";
import { beforeEach, expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { Forfait, Utilisateur } from "@/core/data/documents/catalogue";
import type { Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeChamp, sommeDe, sommeMontants } from "@/core/data/listes";
import { documentEssai, grainesEssai, tirageEssai } from "@/core/data/listesEssai";
import { charger } from "@/core/data/magasin";
import { connecter } from "@/core/device/sessionUtilisateur";
import { jourLocal } from "@/core/settings/dates";
import { MODES_PAIEMENT } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import {
  enregistrerEncaissement,
  nouvelleTentative,
  validerEncaissement,
} from "@/dialogs/payments/enregistrerEncaissement";
import {
  apresPartiel,
  type FormulaireEncaissement,
  formulaireInitial,
} from "@/dialogs/payments/formulaireEncaissement";
import { vueEncaissement } from "@/dialogs/payments/vueEncaissement";
import { enregistrerRetourTicket, refusRetour, retourPossible } from "@/dialogs/till/enregistrerRetourTicket";
import { accordsComptables } from "@/domain/accounting/accordsEssai";
import { comptesClients } from "@/domain/customers/comptesClients";
import { seancesEnTrop } from "@/domain/offers/forfaits";
import { montantLigneTicket } from "@/domain/orders/contenuTicket";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { solderGroupe } from "@/writers/orders/cloturerAvecTicket";
import { accorderRemise } from "@/writers/orders/remises";
import { choisirClientVente } from "./actionsPanier";
import { ajouterAuPanier } from "./ajouterAuPanier";
import { enregistrerPanier } from "./enregistrerPanier";
import { chiffresEnCours, reinitialiserVente } from "./etatVente";
import { ajouterForfait, payerAvecForfait } from "./ForfaitsVente";

const creeLe = "2025-01-01T00:00:00.000Z";
const AWA = { _id: "utilisateur:awa", type: "utilisateur", nom: "Awa", role: "gerant", actif: true } as const;
const parId = AWA._id;
const PAUL = "client:paul";
const CNPS = "client:cnps";
/**
 * 5 333 does not divide by 6 (888.83 each), so a split per piece would leave a remainder.
 */
const PACK = { id: "pack", nom: "Pack", quantite: 6, prix: 5_333 };
/**
 * With `min` at 0 the size is optional, which lets the juice be added both bare and as `grand`
 * (333 + 150 = 483).
 */
const TAILLES = { id: "taille", nom: "Taille", min: 0, max: 1 };

/**
 * The id is built from the name, so offers and packages can point at a product by that name.
 * `champs` comes last and can replace any default.
 */
const produit = (nom: string, prix: number, champs = {}) => ({
  _id: `produit:${nom}`,
  type: "produit",
  nom,
  prix,
  categorieId: "categorie:c",
  ...champs,
});
/**
 * Must build product ids the same way as `produit`, otherwise an offer would apply to nothing.
 */
const offre = (nom: string, remise: object, ...produits: string[]) => ({
  _id: `promotion:${nom}`,
  type: "promotion",
  nom,
  jours: [],
  categories: [],
  remise,
  produits: produits.map((un) => `produit:${un}`),
});
/**
 * The ceiling is far above what one drawn sale can reach, because the payment loop treats a
 * ceiling verdict as a failure of the test.
 */
const compte = (_id: string, champs = {}) => ({
  _id,
  type: "client",
  nom: _id,
  telephone: "",
  note: "",
  plafond: 10_000_000,
  creeLe,
  ...champs,
});
/**
 * Three sessions for 7 001 make 2 333.67 each, so the value of one session is not a whole amount.
 * The package is handed straight to `ajouterForfait` and isn't part of the catalogue written
 * below.
 */
const FORFAIT = {
  _id: "forfait:soins",
  type: "forfait",
  nom: "Soins",
  prix: 7_001,
  formule: "choix",
  seances: 3,
  prestations: [{ produitId: "produit:coupe" }, { produitId: "produit:biere" }],
  actif: true,
  creeLe,
} as Forfait;

appareilNeuf();
beforeEach(async () => {
  // The beer belongs to both lots, so one cart can hold articles that two offers compete for. A
  // haircut and a beer cost 3 333 + 650 = 3 983 apart, against a lot price of 1 234.
  const catalogue = [
    AWA,
    {
      _id: "parametres:1",
      type: "parametres",
      fidelite: { actif: true, palier: 100, seuil: 20, valeur: 700 },
    },
    produit("biere", 650),
    produit("jus", 333, {
      options: [{ ...TAILLES, choix: [{ id: "grand", nom: "Grand", supplement: 150 }] }],
    }),
    produit("riz", 1_275, { prixGros: { demiGros: { prix: 1_199, aPartirDe: 3 } } }),
    produit("tomate", 1_777, { parPoids: true }),
    produit("coupe", 3_333),
    offre("Deux", { type: "lot", quantite: 2, prix: 1_234 }, "coupe", "biere"),
    offre("Trois", { type: "lot", quantite: 3, prix: 901 }, "biere", "jus"),
    offre("Rentrée", { type: "pourcentage", valeur: 7 }, "riz"),
  ];
  // The defaults are spread first, so a document that sets its own `actif` or `creeLe` keeps it.
  await baseCatalogue.bulkDocs(
    catalogue.map((document) => ({ actif: true, creeLe, ...document })) as never[],
  );
  // The session carries Awa's id because the test later looks up the open till by that id and
  // stops when there is none.
  await baseOperations.bulkDocs([
    compte(PAUL),
    compte(CNPS, { assureur: { taux: 73 } }),
    { _id: "session:1", type: "session", caissierId: parId, fondInitial: 0, creeLe },
  ] as never[]);
  // Loads the store from the bases, so it has to come after both bulk writes.
  await charger();
  connecter(documentEssai<Utilisateur>(AWA));
  reinitialiserVente();
  // Code that asks for a media query or a page element gets a plain negative answer instead of
  // failing on a missing browser.
  vi.stubGlobal("matchMedia", () => ({ matches: false }));
  vi.stubGlobal("document", { getElementById: () => null });
});

/**
 * Reads the store anew at each call: a result kept across a write and a reload would show the old
 * data.
 */
const lire = () => donneesLocales.getState();

// The seed appears in the test's name, which tells which scenario failed.
test.each(grainesEssai(12))(
  "offers, packages, points and discounts on one bill, paid in several ways and brought back bit by bit (%i)",
  async (graine) => {
    const tirer = tirageEssai(graine);
    const parmi = <T>(liste: readonly T[]) => liste[tirer(liste.length)] as T;
    const ajouter = () => {
      const { nom = "", _id } = parmi(lire().produits);
      const article = lire().produits.find((un) => un._id === _id);
      if (!article) return;
      const quantite = 1 + tirer(5);
      // One addition in seven sells the package, whatever article was drawn. Tomatoes weigh from
      // 0.001 to 3 kg. The juice comes as a pack, in the large size or plain, about a third of the
      // time each: one in three for the pack, then half of the rest.
      if (tirer(7) === 0) ajouterForfait(FORFAIT);
      else if (nom === "tomate") ajouterAuPanier(article, { poids: (1 + tirer(3_000)) / 1_000 });
      else if (nom === "jus" && !tirer(3)) ajouterAuPanier(article, { unite: PACK });
      else if (nom === "jus" && tirer(2))
        ajouterAuPanier(article, { quantite, choix: { taille: ["grand"] } });
      else ajouterAuPanier(article, { quantite });
    };
    // `commandeId` is read when the function is called, so this may stand before the variable and
    // follows the order saved last.
    const totaux = () => totauxCommande(lire(), commandeId);
    let commandeId = "";

    // The client comes first, since a package is sold in somebody's name and the points and the
    // tab used below are Paul's too.
    choisirClientVente({ _id: PAUL });
    // The second round saves onto an order that already has lines, so new and saved articles are
    // priced together.
    for (let envoi = 0; envoi < 2; envoi++) {
      // The bound is drawn again at each pass: 0 passes whatever is drawn, 4 can't, which gives
      // one to four additions.
      for (let i = 0; i <= tirer(4); i++) ajouter();
      // Taken before the save, while the articles are still in the cart: the stored order must
      // then give the same totals as the screen announced.
      const annonce = chiffresEnCours().totaux;
      commandeId = (await enregistrerPanier()) ?? "";
      expect(totaux()).toMatchObject(annonce);
    }
    // The package that pays is the one sold on this very bill, in about half of the runs that sold
    // one.
    const vendu = lire().lignes.find(({ forfait }) => forfait)?.forfait;
    const avecForfait = !!vendu && tirer(2) === 0;
    if (avecForfait) await payerAvecForfait(vendu.numero);
    // Capped at what is owed, so a discount can't push the bill below zero. A draw of 0, or a bill
    // already covered, writes no discount.
    const montant = Math.min(totaux().reste, tirer(3_000));
    const points = tirer(2) ? { clientId: PAUL, points: 20 } : undefined;
    if (montant > 0)
      await accorderRemise(
        { commandeId, montant, motif: "", parId, valideParId: parId, fidelite: points },
        tirerId("remise"),
      );
    await charger();

    const moyens = MODES_PAIEMENT.map((mode) => ({ id: mode, mode, actif: true }));
    const session = sessionOuverte(lire(), parId);
    if (!session) throw new Error("The till is closed");
    let formulaire: FormulaireEncaissement = formulaireInitial(
      { moyenId: "especes", reference: "", voie: "reference" },
      { clientFidele: PAUL },
    );
    let ticket: Ticket | undefined;
    // Each pass takes one payment and works on the remainder that the previous one left.
    for (let fois = 0; !ticket; fois++) {
      const { net, reste } = totaux();
      // When the package and the discount have covered everything, there is no payment to close
      // the bill, so the ticket is made directly.
      if (!reste) {
        ticket = await solderGroupe(lire(), commandeId, parId);
        break;
      }
      // An insurer can only come in on the first pass, before any other payment. Its share is put
      // on its own tab.
      const assureur =
        fois === 0 && tirer(2) ? { assureurId: CNPS, assure: "", taux: 73, base: net } : undefined;
      const moyen = assureur ? { id: "ardoise", mode: "ardoise" as const, actif: true } : parmi(moyens);
      // The insurer's part is 73 % of the net: 7 301 for 10 001. Otherwise the remainder is
      // divided by one to four and rounded up, 1 000 in three giving 334, so the part is at least
      // 1 while something is owed.
      const part = assureur ? Math.round((net * 73) / 100) : Math.ceil(reste / (1 + tirer(4)));
      // From the sixth pass on, the whole remainder is paid as a plain amount, which guarantees
      // that the loop ends.
      formulaire = {
        ...formulaire,
        moyenId: moyen.id,
        reference: "R",
        assureur,
        clientArdoise: assureur ? CNPS : PAUL,
        facon: assureur || fois > 4 ? "montant" : parmi(["montant", "personnes"] as const),
        montant: fois > 4 ? reste : Math.min(part, reste),
      };
      const caissier = lire().utilisateurs[0] as Utilisateur;
      const situation = { donnees: lire(), commandeId, caissier, session, moyen, formulaire, ecrits: [] };
      const { encaissement } = vueEncaissement(situation);
      const verdict = validerEncaissement(encaissement);
      // The drawn payments are all meant to be acceptable, so a refusal stops the test with its
      // reason.
      if ("refus" in verdict || "plafond" in verdict) throw new Error(JSON.stringify(verdict));
      const issue = await enregistrerEncaissement(encaissement, verdict, nouvelleTentative());
      await charger();
      // The remainder that the payment reports and the one recomputed from the store must both
      // have dropped by exactly the amount taken.
      expect([issue.reste, totaux().reste]).toEqual([reste - issue.montant, reste - issue.montant]);
      if (issue.etat === "solde") ticket = issue.ticket;
      else formulaire = { ...formulaire, ...apresPartiel(formulaire, issue, moyens) };
    }
    await charger();
    // The ticket is a copy of the bill: its lines must add up to the gross, its net must match,
    // and its payments must equal what was paid.
    const { brut, net, paye } = totaux();
    expect([sommeDe(ticket.lignes, montantLigneTicket), ticket.net, sommeMontants(ticket.paiements)]).toEqual(
      [brut, net, paye],
    );

    // The first ten passes bring back zero to two of each line, the later ones all that is still
    // returnable, so nothing returnable is left out for want of a lucky draw.
    for (let fois = 0; fois < 30; fois++) {
      // The same id goes to the question, the refusal check and the write, which all speak of one
      // return.
      const id = tirerId("retour");
      const { retournables } = retourPossible(lire(), ticket, id);
      const quantites = Object.fromEntries(
        retournables.map(({ ligne, possible }) => [
          ligne._id,
          fois > 9 ? possible : Math.min(possible, tirer(3)),
        ]),
      );
      const saisie = { quantites, series: {}, remettreEnStock: true };
      // What Paul had put on his tab can't come back as money.
      const voie = (["especes", "avoir"] as const)
        .map((mode) => ({ ...saisie, mode, clientId: PAUL }))
        .find((une) => ticket && !refusRetour(lire(), ticket, une, { parId, id }));
      // Cash is tried before the credit note. A pass that both modes refuse writes nothing, and
      // the next one draws again.
      if (voie)
        await enregistrerRetourTicket(lire(), ticket, voie, { id, motif: "", parId, valideParId: parId });
      await charger();
    }
    const reglages = reglagesEtablissement(lire().parametres[0]);
    const moment = { aujourdhui: jourLocal(Date.now()), taux: tauxTva(reglages) };
    // The accounting books and the figures of the screens are computed separately from the same
    // data and must coincide after all the returns.
    const { livres, ecrans } = accordsComptables(lire(), reglages, moment);
    expect(livres).toEqual(ecrans);
    // A device alone never lets a package pay more than was paid for.
    expect(seancesEnTrop(lire())).toEqual([]);
    // With everything brought back, the refunds equal the payments, the insurer owes nothing and
    // the points earned are cancelled. When sessions of the package were used, only the upper
    // bound is checked: no more comes back than was paid.
    const gagnes = sommeChamp(lire().fidelites, "gagnes");
    if (avecForfait) expect(sommeMontants(lire().retours)).toBeLessThanOrEqual(paye);
    else
      expect([sommeMontants(lire().retours), comptesClients(lire()).get(CNPS)?.du, gagnes]).toEqual([
        paye,
        0,
        0,
      ]);
  },
);
