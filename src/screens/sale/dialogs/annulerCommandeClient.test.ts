/*
 * Checks that giving up a customer order whose bill was merged with a room's bill leaves the
 * room's figures as they should be. Each case opens a till, creates both bills, takes a discount
 * off the order, merges the two in one direction or the other and takes a further payment. It then
 * cancels through the path that fits the deposit, reads the local store again and compares bill,
 * drawer and returned goods. The browser set-up is imported first because modules are evaluated in
 * import order.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { annulerAvecAcompte, tirerIds } from "@/dialogs/till/annulerAvecAcompte";
import { estCloturee } from "@/domain/orders/commandes";
import { commandesClientsSuivies } from "@/domain/orders/commandesClients";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { bilanSession } from "@/domain/till/bilanSession";
import { creerCommandeClient, fusionnerCommandes, ouvrirCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { accorderRemise } from "@/writers/orders/remises";
import { ouvrirSession } from "@/writers/till/caisse";
import { annulerCommandeClient } from "./annulerCommandeClient";

const AWA = "utilisateur:awa" as const;

appareilNeuf();

const composition = [{ articleId: "article:x", quantite: 1 }];

async function relire() {
  await donneesLocales.getState().charger();
  // Taken again once the load is over, so that the assertions see the documents just written.
  return donneesLocales.getState();
}

async function commander(prix: number, verse: number) {
  const commande = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
  const article = { produitId: "produit:x", nom: "Article", prix, qte: 1, station: "bar", composition };
  await envoyerLignes(commande, [article], { parId: AWA, prefixe: tirerId("ligne") });
  // With 0 no payment is recorded at all, which gives the order without a deposit.
  if (verse) await payer(commande._id, verse);
  return commande._id;
}

const payer = (commandeId: string, montant: number) =>
  enregistrerPaiement(
    { commandeId, montant, mode: "especes", caissierId: AWA, sessionId: "session:a" },
    undefined,
    tirerId("paiement"),
  );

// With 20 000 paid on the room and 5 000 after the merge, the drawer expects 25 000 when the
// deposit was given back or never paid. A kept deposit of 500 raises both figures, to 40 500 and
// 25 500, so the room owes 15 000 in every case.
test.each([
  ["given up before anything was paid", "joined", 0, { net: 40_000, tiroir: 25_000 }],
  ["given up before anything was paid", "main", 0, { net: 40_000, tiroir: 25_000 }],
  ["given up with its deposit given back", "joined", 500, { net: 40_000, tiroir: 25_000 }],
  ["given up with its deposit given back", "main", 500, { net: 40_000, tiroir: 25_000 }],
  ["given up with its deposit kept", "joined", 500, { net: 40_500, tiroir: 25_500 }],
] as const)(
  "an order %s leaves the room that it was put on as it was (%s)",
  async (comment, place, acompte, { net, tiroir }) => {
    await ouvrirSession(AWA, 0, {}, "session:a");
    const chambre = await commander(40_000, 20_000);
    const commandeId = await commander(2_000, acompte);
    const accord = { commandeId, montant: 200, taux: 10, motif: "Geste", parId: AWA, valideParId: AWA };
    await accorderRemise(accord, tirerId("remise"));
    const { _id } = await creerCommandeClient({
      _id: `commande_client:${commandeId}` as const,
      commandeId,
      numero: "C-001",
      mode: "retrait",
      client: { nom: "Mme Ngo" },
      parId: AWA,
    });
    // fusionnerCommandes takes the joined bill first and the main one second, so "main" makes the
    // order's own bill carry the room.
    const [principale, jointe] = place === "main" ? [commandeId, chambre] : [chambre, commandeId];
    await fusionnerCommandes(jointe, principale, AWA, "Sur la chambre 12");
    // Nobody merges bills and takes money for them within one millisecond.
    await new Promise((suite) => setTimeout(suite, 2));
    await payer(principale, 5_000);
    // 2 000 less the discount of 200 leaves 1 800. The 5 000 paid on the shared bill must not
    // count as paid for the order.
    expect(commandesClientsSuivies(await relire())).toMatchObject([{ net: 1_800, paye: acompte }]);

    if (!acompte) await annulerCommandeClient({ _id, commandeId }, AWA);
    else
      await annulerAvecAcompte(
        {
          commandeId,
          rendu: comment.endsWith("back"),
          reference: "MC-001",
          libelleAcompte: "Acompte MC-001",
          mode: "especes",
          motif: "Renonce",
          motifLigne: (motif) => motif,
          parId: AWA,
          valideParId: AWA,
          apres: () => {},
        },
        tirerIds(),
      );

    const donnees = await relire();
    // toMatchObject compares array lengths too, so exactly one cancellation must exist.
    expect(donnees.annulations, "goods that were set aside come back").toMatchObject([
      { conso: composition },
    ]);
    expect(totauxCommande(donnees, chambre)).toMatchObject({ net, reste: 15_000 });
    expect(bilanSession(donnees, donnees.sessions[0]!).attendues).toBe(tiroir);
    // Neither bill may be closed while 15 000 is still owed on what they share.
    expect([estCloturee(donnees, chambre), estCloturee(donnees, commandeId)]).toEqual([false, false]);
  },
);
