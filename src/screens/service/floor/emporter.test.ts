/*
 * Plays whole lives of counter, takeaway and delivery orders through the real actions and writers,
 * and checks the card that commandesComptoir makes of them. The actions decide from the state in
 * donneesLocales, so the tests call `charger`, directly or through `carte`, after a write that the
 * next action must know of. Several actions are called on purpose when they must have no effect;
 * the expectation that follows shows that nothing moved.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import type { ArticleCommande, Cloture, Emporter, SuiviEmporter, Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { commandesOuvertes } from "@/domain/orders/commandes";
import { commandesComptoir, heureSouhaitee, nombreTerminees } from "@/domain/orders/commandesComptoir";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { lignesEnCours } from "@/domain/service/lignesEnCours";
import { lire } from "@/writers/baseEssai";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import {
  creerEmporter,
  fusionnerCommandes,
  ouvrirCommande,
  suivreEmporter,
} from "@/writers/orders/commandes";
import { annulerLigne, changerEtatLigne, envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { accorderRemise } from "@/writers/orders/remises";
import { annulerCommandeEmporter, partirEnLivraison, remettreCommande } from "./actionsEmporter";

const AWA = "utilisateur:awa" as const;
const poulet: ArticleCommande = {
  produitId: "produit:poulet",
  nom: "Poulet DG",
  prix: 5_000,
  qte: 1,
  station: "cuisine",
};

appareilNeuf();

/** The one card of the board. */
async function carte() {
  await charger();
  const suivies = commandesComptoir(donneesLocales.getState());
  // An empty board is allowed, and gives undefined: that is how the tests see that an order has
  // left it.
  expect(suivies.length).toBeLessThan(2);
  return suivies[0];
}

/**
 * A new key for each call unless one is given; two calls with the same key stand for the same
 * order pressed twice.
 */
const creer = (mode: Emporter["mode"], frais = 0, cle = nouvelId()) =>
  creerEmporter({ mode, numero: "001", client: { nom: "Ngo" } }, frais, AWA, cle);

/**
 * Writes the payment without reloading, so call `charger` before an action that must see it.
 */
const payer = (commandeId: string, montant: number) =>
  enregistrerPaiement(
    { commandeId, montant, mode: "especes", caissierId: AWA, sessionId: "session:1" },
    undefined,
    tirerId("paiement"),
  );

test("a delivery is cooked, leaves, is paid at the door and is over once its customer has it", async () => {
  const emporter = await creer("livraison", 1_000);
  const commande = (await carte())!.commande!;
  // The fee alone is nothing to prepare.
  expect(await carte()).toMatchObject({ statut: "nouvelle", net: 1_000, reste: 1_000 });

  const [ligne] = await envoyerLignes(commande, [poulet], {
    parId: AWA,
    prefixe: tirerId("ligne"),
  });
  expect(await carte()).toMatchObject({ statut: "preparation", net: 6_000 });
  // The chicken is already in preparation, so this must do nothing: the line can still become
  // ready, and the delivery goes on.
  await annulerCommandeEmporter(emporter, AWA);
  await changerEtatLigne(ligne!._id, "prete", AWA);
  expect((await carte())?.statut).toBe("prete");
  await partirEnLivraison(emporter, "Hervé", AWA);
  // Nothing is paid yet, so the hand-over has no effect: the card stays in delivery with 6 000
  // owed, the chicken at 5 000 plus the fee of 1 000.
  await remettreCommande(emporter, AWA);
  expect(await carte()).toMatchObject({ statut: "livraison", livreur: "Hervé", reste: 6_000 });
  // Leaving marked the chicken as served, so no station has it in progress any more.
  expect(lignesEnCours(donneesLocales.getState(), { historique: "", journee: "", pretes: "9" })).toEqual([]);

  await payer(commande._id, 6_000);
  await charger();
  await remettreCommande(emporter, AWA);
  // A second press must add no second step: "remis" appears once in the list below.
  await remettreCommande(emporter, AWA);
  expect(await carte()).toBeUndefined();
  expect((await lire<SuiviEmporter>("suivi_emporter")).map(({ statut }) => statut)).toEqual([
    "depart",
    "remis",
  ]);
  // What was paid has its ticket, though nobody closed the bill by hand.
  expect(await lire<Ticket>("ticket")).toMatchObject([{ net: 6_000, service: "livraison" }]);
  // Counted from the creation of the order there is one finished; counted from the year 2100 there
  // is none.
  expect(nombreTerminees(donneesLocales.getState(), emporter.creeLe)).toBe(1);
  expect(nombreTerminees(donneesLocales.getState(), "2100")).toBe(0);
});

test("a dinner charged to a room is served, and leaves the bill of the stay open", async () => {
  // Stands for the bill of the stay, with a night at 15 000.
  const note = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
  await envoyerLignes(note, [{ ...poulet, nom: "Nuitée", prix: 15_000 }], {
    parId: AWA,
    prefixe: tirerId("ligne"),
  });
  const emporter = await creer("comptoir");
  const commande = (await carte())!.commande!;
  await envoyerLignes(commande, [poulet], { parId: AWA, prefixe: tirerId("ligne") });
  // Moves what is owed to the bill of the stay. The card keeps its own line and its net of 5 000,
  // but has nothing left to collect.
  await fusionnerCommandes(commande._id, note._id, AWA, "Sur la chambre 101");

  expect(await carte()).toMatchObject({
    net: 5_000,
    reste: 0,
    surChambre: true,
    lignes: [{ nom: "Poulet DG" }],
  });
  await remettreCommande(emporter, AWA);
  // The card is gone, yet there is neither ticket nor closing: handing over the meal must not
  // close the bill that it was merged into.
  expect([await carte(), await lire("ticket"), await lire("cloture")]).toEqual([undefined, [], []]);
  // The night at 15 000 and the meal at 5 000 are both still owed there.
  expect(totauxCommande(donneesLocales.getState(), note._id).reste).toBe(20_000);
});

test("a second press after a failure creates one delivery, whole", async () => {
  // Fixed, because all three attempts below must share it.
  const cle = "7b0e0c3e-6f0a-4b53-9b07-0f3c5b6a1d11";
  // Only the next bulk write fails; those after it reach the database again.
  vi.spyOn(baseOperations, "bulkDocs").mockRejectedValueOnce(new Error("QuotaExceededError"));
  await expect(creer("livraison", 500, cle)).rejects.toThrow("QuotaExceededError");
  // The failed attempt leaves no card, not even one without its fee.
  expect(await carte()).toBeUndefined();
  const premier = await creer("livraison", 500, cle);
  // A third call with the same key gives the same order back. The net stays at 500 with a single
  // line, so the fee wasn't charged twice.
  expect(await creer("livraison", 500, cle)).toMatchObject(premier);
  expect(await carte()).toMatchObject({ net: 500, lignes: { length: 1 } });
});

test("a cancelled delivery asks for nothing any more, its fee included", async () => {
  const emporter = await creer("livraison", 1_000);
  await charger();
  // Possible here because only the fee is on the bill, and no dish has been sent.
  await annulerCommandeEmporter(emporter, AWA);
  expect(await carte()).toBeUndefined();
  expect(commandesOuvertes(donneesLocales.getState())).toEqual([]);
  // The one cancellation is that of the fee, the only line of the bill.
  expect(await lire("annulation")).toHaveLength(1);
});

test("a drink ordered after the bill was paid is owed, even once the customer has the meal", async () => {
  const emporter = await creer("emporter");
  const premiere = (await carte())!.commande!;
  await envoyerLignes(premiere, [poulet], { parId: AWA, prefixe: tirerId("ligne") });
  await payer(premiere._id, 5_000);
  await charger();
  // The paid bill is closed while the chicken is still cooking, so the card has to stay.
  await cloturerAvecTicket(donneesLocales.getState(), premiere._id, AWA);
  expect(await carte()).toMatchObject({ cloturee: true, reste: 0, statut: "preparation" });

  // The first bill is closed, so the drink gets a second one, tied to the same order by its id.
  const seconde = await ouvrirCommande(emporter._id, AWA, 1, tirerId("commande"));
  await envoyerLignes(seconde, [{ ...poulet, nom: "Jus", prix: 700, station: "bar" }], {
    parId: AWA,
    prefixe: tirerId("ligne"),
  });
  // The card adds up both bills, 5 000 + 700 = 5 700, of which 5 000 are paid. Its `commande` is
  // now the second bill, the one still to be settled.
  const attendu = { commande: { _id: seconde._id }, net: 5_700, paye: 5_000, reste: 700 };
  expect(await carte()).toMatchObject(attendu);
  await remettreCommande(emporter, AWA);
  // No step was recorded: the 700 owed for the drink hold back the hand-over.
  expect(await lire("suivi_emporter")).toEqual([]);
  // Handed over on a device that didn't know of the drink.
  await suivreEmporter(emporter._id, "remis", AWA);
  // The customer has everything, but the card stays on the board as long as 700 are due.
  expect(await carte()).toMatchObject({ ...attendu, statut: "remise" });
  await payer(seconde._id, 700);
  await charger();
  await cloturerAvecTicket(donneesLocales.getState(), seconde._id, AWA);
  expect(await carte()).toBeUndefined();
  // One closing for each of the two bills.
  expect((await lire<Cloture>("cloture")).length).toBe(2);
});

test("a meal offered by the house, and one cancelled after it was paid, leave the board once their bill is closed", async () => {
  const offerte = await creer("emporter");
  let commande = (await carte())!.commande!;
  await envoyerLignes(commande, [poulet], { parId: AWA, prefixe: tirerId("ligne") });
  // A discount of the full price brings the net to 0 without any payment.
  await accorderRemise(
    {
      commandeId: commande._id,
      montant: 5_000,
      motif: "Offert par la maison",
      parId: AWA,
      valideParId: AWA,
    },
    tirerId("remise"),
  );
  await charger();
  // Has no effect while the bill is open with a net of 0: the card is still in preparation. Once
  // the bill is closed, the same call takes it off the board.
  await remettreCommande(offerte, AWA);
  expect(await carte()).toMatchObject({ net: 0, statut: "preparation" });
  await cloturerAvecTicket(donneesLocales.getState(), commande._id, AWA);
  await charger();
  await remettreCommande(offerte, AWA);
  expect(await carte()).toBeUndefined();

  const annulee = await creer("emporter");
  commande = (await carte())!.commande!;
  const [ligne] = await envoyerLignes(commande, [poulet], {
    parId: AWA,
    prefixe: tirerId("ligne"),
  });
  await payer(commande._id, 5_000);
  // The only dish is cancelled after its payment, so the bill holds 5 000 and no dish.
  await annulerLigne(ligne!, { motif: "Client absent", parId: AWA, valideParId: AWA }, tirerId("annulation"));
  await charger();
  // Must do nothing while the money sits on an open bill; the card keeps showing the 5 000 paid.
  // After the closing, the same call goes through.
  await annulerCommandeEmporter(annulee, AWA);
  expect(await carte()).toMatchObject({ paye: 5_000, statut: "nouvelle" });
  await cloturerAvecTicket(donneesLocales.getState(), commande._id, AWA);
  await charger();
  await annulerCommandeEmporter(annulee, AWA);
  expect(await carte()).toBeUndefined();
});

// Douala is one hour ahead of UTC, so 22:00Z is 23:00 there. At that moment 22:30 is 30 minutes
// past and stays today's, 21:59 is 61 minutes past and becomes tomorrow's, and 00:30 is the coming
// night's. In the last row it is 09:00, and noon is still ahead.
test.each([
  ["00:30", "2027-03-10T22:00:00Z", "2027-03-10T23:30:00.000Z"],
  ["22:30", "2027-03-10T22:00:00Z", "2027-03-10T21:30:00.000Z"],
  ["21:59", "2027-03-10T22:00:00Z", "2027-03-11T20:59:00.000Z"],
  ["12:00", "2027-03-10T08:00:00Z", "2027-03-10T11:00:00.000Z"],
])("a wanted time of %s is today's, unless that is long past", (heure, maintenant, attendu) => {
  expect(heureSouhaitee(heure, Date.parse(maintenant), "Africa/Douala")).toBe(attendu);
});
