/*
 * Runs the writers of orders, payments, tickets, till movements and returns against a test
 * database, then reads back the documents and the journal. A thread through many of the tests is
 * the second try: a write repeated under the same id must find what the first one left, without a
 * second document or journal entry. Other tests pin how ids and numbers are derived, and what
 * happens when the same id comes back with different content.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type { ArticleCommande, Ligne, Rupture, Ticket } from "@/core/data/documents/ventes";
import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import type { RemiseLot } from "@/domain/offers/promosLot";
import type { ChiffresZ } from "@/domain/till/rapportZ";
import { journal, lire } from "../baseEssai";
import { reglerFournisseur } from "../purchasing/comptesFournisseurs";
import { mouvementConsigne } from "../stock/mouvements";
import {
  enregistrerRapportZ,
  enregistrerRetours,
  fermerSession,
  mouvementCaisse,
  mouvementCaisseUnique,
  ouvrirSession,
} from "../till/caisse";
import {
  cloturerCommandes,
  creerEmporter,
  nommerCommande,
  ouvrirCommande,
  signalerRupture,
  suivreEmporter,
} from "./commandes";
import { envoyerLignes } from "./lignes";
import { prochainNumeroTicket } from "./numeros";
import { ecrireTicket } from "./paiements";
import { enregistrerPaiement } from "./paiementsEssai";

// The tests reuse ids such as `commande:1` and count whole collections, so each one needs a base
// without what the previous one wrote.
appareilNeuf();

const biere: ArticleCommande = {
  produitId: "produit:biere",
  nom: "Bière",
  prix: 650,
  qte: 2,
  station: "bar",
};

test("an order is opened, named and filled; its lines share one corrected instant", async () => {
  const commande = await ouvrirCommande("table:4", "utilisateur:awa", 2, tirerId("commande"));
  // The spaces around the name must not be kept: the journal below shows the 50 letters alone.
  await nommerCommande(commande._id, `  ${"x".repeat(50)} `, "utilisateur:awa");
  const menu: ArticleCommande = {
    produitId: "produit:menu",
    nom: "Menu",
    prix: 4_000,
    qte: 1,
    station: "cuisine",
    formule: true,
    servis: [
      { produitId: "produit:poulet", nom: "Poulet", station: "cuisine" },
      { produitId: "produit:jus", nom: "Jus", station: "bar" },
    ],
  };
  await envoyerLignes(commande, [menu, biere], {
    parId: "utilisateur:awa",
    prefixe: tirerId("ligne"),
  });
  const lignes = await lire<Ligne>("ligne");
  // The menu gives one line of its own and one for each of its two dishes, the beer gives one
  // more: 1 + 2 + 1 = 4.
  expect(lignes).toHaveLength(4);
  expect(new Set(lignes.map(({ creeLe }) => creeLe)).size).toBe(1);
  expect(lignes.filter(({ parentId }) => parentId).map(({ _id }) => _id.slice(-3))).toEqual([":01", ":02"]);
  // The 2 in the last entry counts the articles passed to the send: neither the 4 lines written
  // nor the 3 units ordered.
  expect(await journal()).toEqual([
    "commande.ouverture | table:4 · n° 2",
    `commande.nom | ${"x".repeat(50)}`,
    "commande.envoi | 2 article(s)",
  ]);
});

test("a send validated twice writes its lines once", async () => {
  const commande = { _id: "commande:1", tableId: "table:1" };
  // An explicit rank fixes the end of the line's id, counted from 1 on two digits: 4 gives `:05`
  // and 0 gives `:01`, whatever the place in the send.
  const ids = { prefixe: "ligne:abc", rangs: [4, 0] } as const;
  await envoyerLignes(commande, [biere, biere], {
    parId: "utilisateur:awa",
    champs: { valideParId: "utilisateur:awa" as const },
    ...ids,
  });
  // This second send leaves `valideParId` out on purpose: finding it on the lines afterwards
  // proves that the first write was kept and not replaced.
  await envoyerLignes(commande, [biere, biere], { parId: "utilisateur:awa", ...ids });
  expect((await lire<Ligne>("ligne")).map(({ _id, valideParId }) => [_id, valideParId])).toEqual([
    ["ligne:abc:05", "utilisateur:awa"],
    ["ligne:abc:01", "utilisateur:awa"],
  ]);
  expect(await journal()).toEqual(["commande.envoi | 2 article(s)"]);
});

test("a second try under the ids drawn before the first one doubles nothing", async () => {
  // Drawn once, outside the loop: ids drawn inside it would make the second pass a new set of
  // acts.
  const [idPaiement, idConsigne, idReglement] = [nouvelId(), nouvelId(), nouvelId()];
  const paiement = {
    commandeId: "commande:1",
    montant: 3_500,
    mode: "especes" as const,
    caissierId: "utilisateur:awa" as const,
    sessionId: "session:1",
  };
  const tiroir = {
    sessionId: "session:1",
    parId: "utilisateur:awa" as const,
    valideParId: "utilisateur:bob" as const,
  };
  const pourboire = {
    ...tiroir,
    sens: "entree" as const,
    nature: "pourboire" as const,
    montant: 500,
    motif: "Pourboire",
  };
  const consigne = {
    sens: "entree" as const,
    montant: 2_000,
    lignes: [{ articleId: "article:casier", quantite: 1 }],
  };
  for (let essai = 0; essai < 2; essai++) {
    await enregistrerPaiement(paiement, undefined, `paiement:${idPaiement}`);
    // The payment and the tip can share one drawn id, since the type in front keeps the two
    // documents apart.
    await mouvementCaisse(pourboire, `mouvement_caisse:${idPaiement}`);
    await mouvementConsigne(consigne, tiroir, idConsigne);
    await reglerFournisseur(
      { fournisseur: "Dépôt Nord", montant: 9_000, mode: "especes" },
      "utilisateur:awa",
      { sessionId: "session:1", valideParId: "utilisateur:awa" as const },
      idReglement,
    );
  }
  expect(await lire("paiement")).toHaveLength(1);
  // The three are the tip, the cash of the deposit and the cash paid to the supplier. The
  // customer's own cash payment makes no drawer movement.
  expect(await lire("mouvement_caisse")).toHaveLength(3);
  expect(await lire("mouvement")).toHaveLength(1);
  expect(await lire("reglement_fournisseur")).toHaveLength(1);
  // The second pass adds nothing here either. The supplier's payment accounts for two of the five
  // entries, one for the drawer and one for the settlement.
  expect(await journal()).toHaveLength(5);
});

test("what was drawn an id is found by a second try; what has it from a fact is paid once, whoever tries", async () => {
  const salaire = {
    sessionId: "session:1",
    sens: "sortie" as const,
    nature: "depense" as const,
    montant: 90_000,
    motif: "Salaire",
    parId: "utilisateur:awa" as const,
    valideParId: "utilisateur:bob" as const,
  };
  // Built from what is paid and not drawn, so that two people paying the same month meet on one
  // document.
  const unique = "mouvement_caisse:paie:2027-01";
  // `cle` is read when the function is called, not here; a call placed above its declaration would
  // throw.
  const tirer = () => mouvementCaisse(salaire, `mouvement_caisse:avance:${cle}`);
  const payer = (sessionId: string) => mouvementCaisseUnique({ ...salaire, sessionId }, unique);
  const cle = nouvelId();
  expect(await tirer()).toMatchObject(salaire);
  expect(await tirer()).toMatchObject(salaire);
  expect(await payer("session:1")).toEqual(await payer("session:1"));
  // The same id with another session is no second try but another payment of the same thing, so it
  // is refused with a conflict instead of being found.
  await expect(payer("session:2")).rejects.toMatchObject({ status: 409 });
  // Five calls leave two movements: one advance and one pay.
  expect(await lire("mouvement_caisse")).toHaveLength(2);
  expect(await journal()).toHaveLength(2);
});

test("ticket numbers go on after the highest of the store, of the device and of this run", async () => {
  localStorage.setItem("mavek_derniers_numeros", JSON.stringify({ DEMO: "DEMO-000045" }));
  // Only numbers with the device's own prefix count: 45 from the storage beats 41 from the list,
  // and the 90 of `BAR1` is ignored, so the next is 46.
  expect(await prochainNumeroTicket(["DEMO-000041", "BAR1-000090"])).toBe("DEMO-000046");
  localStorage.clear();
  // With the storage cleared and an empty list, the 46 given just before is remembered by the run
  // alone.
  expect(await prochainNumeroTicket([])).toBe("DEMO-000047");
  // Unreadable storage counts as nothing remembered instead of stopping the sale. Six digits are a
  // minimum width: after 1000000 comes 1000001, uncut.
  localStorage.setItem("mavek_derniers_numeros", "{cassé");
  expect(await prochainNumeroTicket(["DEMO-1000000"])).toBe("DEMO-1000001");
});

test("a bill group keeps the first ticket written for it", async () => {
  const ticket = {
    commandeId: "commande:1",
    commandes: ["commande:1"],
    table: "",
    serveur: "Awa",
    caissierId: "utilisateur:u" as const,
    lignes: [],
    brut: 0,
    remise: 0,
    net: 0,
    paiements: [],
  } satisfies Partial<ADocument<Ticket>>;
  await ecrireTicket({ ...ticket, numero: "CAIS-000001" });
  // The caller gets the stored ticket, not the one it passed, so the number to show is the one
  // returned.
  expect(await ecrireTicket({ ...ticket, numero: "CAIS-000002" })).toMatchObject({ numero: "CAIS-000001" });
});

test("two offers of one promotion on a bill give two discounts, each written once", async () => {
  // Both offers carry the same promotion id and differ by price only, which is what could make one
  // discount hide the other.
  const offre = (prix: number): RemiseLot => ({
    promotion: { _id: "promotion:1", nom: "3 pour", remise: { type: "lot", quantite: 3, prix } },
    lots: 1,
    montant: 150,
    lignes: [{ ligneId: "ligne:1", qte: 3 }],
  });
  for (let essai = 0; essai < 2; essai++)
    await cloturerCommandes(["commande:1"], "utilisateur:awa", [offre(1_800), offre(1_500)]);
  // The first offer takes the plain id. The second finds it taken by other terms and adds its own,
  // quantity then price: `3-1500`. The repeated pass derives the same two ids, so there are two
  // discounts and not four.
  expect((await lire("remise")).map(({ _id }) => _id)).toEqual([
    "remise:lot:commande:1:promotion:1",
    "remise:lot:commande:1:promotion:1:3-1500",
  ]);
});

test("the till journals its float and balances, and closes once", async () => {
  await ouvrirSession("utilisateur:awa", 20_000, { mtn: 5_000, carte: 0 }, tirerId("session"));
  const [session] = await lire("session");
  // Mobile money and the other balances are stored apart, and a balance of 0 is kept as a figure,
  // not dropped as empty.
  expect(session).toMatchObject({ momoDepart: { mtn: 5_000 }, soldesDepart: { carte: 0 } });
  // A note made only of spaces is left off the document altogether.
  await fermerSession({ sessionId: "session:1", especesComptees: 15_000, note: "   " }, "utilisateur:awa");
  expect((await lire("fermeture"))[0]).not.toHaveProperty("note");
  await expect(
    fermerSession({ sessionId: "session:1", especesComptees: 1 }, "utilisateur:awa"),
  ).rejects.toMatchObject({ status: 409 });
  // The dots in the pattern match any character, so the test doesn't depend on which thousands
  // separator the format uses.
  expect((await journal())[0]).toMatch(
    /^caisse\.ouverture \| Fond : 20.000 .* · MTN : 5.000 .* · CARTE : 0 /,
  );
});

test("a return tried again keeps its credit-note number", async () => {
  const retour = {
    ticketId: "ticket:commande:1",
    ticketNumero: "DEMO-000001",
    commandeId: "commande:1",
    lignes: [],
    montant: 500,
    mode: "especes" as const,
    motif: "Défaut",
    sessionId: "session:1",
    parId: "utilisateur:awa" as const,
    valideParId: "utilisateur:awa" as const,
  };
  const id = tirerId("retour");
  // Called bare, it tries the same return again with no known number, as a device that has lost
  // sight of the list would.
  const rendre = (_id = id, numeros: string[] = []) => enregistrerRetours([{ ...retour, _id }], numeros);
  // The highest credit note of this device is 2, so the next is 3; the 7 belongs to another
  // prefix.
  const [premier] = await rendre(id, ["AV-DEMO-000002", "AV-BAR1-000007"]);
  expect(premier).toMatchObject({ numero: "AV-DEMO-000003" });
  // The approver is the one who made the return, so there is no second person to record.
  expect(premier).not.toHaveProperty("valideParId");
  expect(await rendre()).toMatchObject([{ numero: "AV-DEMO-000003" }]);
  // A new id is a new return: it gets 4 although the list passed is empty, since the last number
  // given is remembered elsewhere.
  expect(await rendre(tirerId("retour"))).toMatchObject([{ numero: "AV-DEMO-000004" }]);
});

test("a Z report tried again is found, and its number is refused in words to any other", async () => {
  // The double cast lets the test give only the few figures it looks at.
  const chiffres = { numero: 12, inclus: ["paiement:1"], ventes: { ttc: 5_000 } } as never as ChiffresZ;
  const clore = (champs?: Partial<ChiffresZ>) =>
    enregistrerRapportZ({ ...chiffres, ...champs }, "2027-01-01", "utilisateur:awa");
  const { creeLe } = await clore();
  expect(await clore()).toMatchObject({ creeLe, inclus: ["paiement:1"] });
  expect(await journal()).toHaveLength(1);
  // Same number but other payments included: that is a different report, so it is refused rather
  // than taken for a second try.
  await expect(clore({ inclus: [] })).rejects.toThrow("Le rapport Z n° 12 existe déjà : rechargez la page.");
});

test("an article that couldn't be put back on sale isn't told to be", async () => {
  await signalerRupture("produit:1", true, "utilisateur:awa");
  // Set after the mark was written and good for one `put` only, so that it is the clearing that
  // fails.
  vi.spyOn(baseOperations, "put").mockRejectedValueOnce(new Error("Plus de place"));
  await expect(signalerRupture("produit:1", false, "utilisateur:awa")).rejects.toThrow("Plus de place");
  expect(await journal()).toHaveLength(1);
});

test("an out-of-stock mark is cleared by a deletion that says what it deletes", async () => {
  await signalerRupture("produit:1", true, "utilisateur:awa");
  // Marking again leaves a single mark, yet is journaled again, as the four entries at the end
  // show.
  await signalerRupture("produit:1", true, "utilisateur:awa");
  const [marque] = await lire<Rupture>("rupture");
  await signalerRupture("produit:1", false, "utilisateur:awa");
  // Clearing a mark that never was must not fail; it is journaled all the same.
  await signalerRupture("produit:2", false, "utilisateur:awa");
  expect(await lire("rupture")).toEqual([]);
  // A deleted document no longer comes up in an ordinary read, so its last state is looked up in
  // the feed of changes.
  const { results } = await baseOperations.changes({ include_docs: true });
  expect(results.find(({ id }) => id === "rupture:produit:1")?.doc).toMatchObject({
    _deleted: true,
    type: "rupture",
    creeLe: marque?.creeLe,
  });
  expect((await journal()).map((entree) => entree.split(" ")[0])).toEqual([
    "produit.rupture",
    "produit.rupture",
    "produit.disponible",
    "produit.disponible",
  ]);
});

test("a delivery opens its order with the fee, and each of its steps is kept once", async () => {
  const fiche = { mode: "livraison" as const, numero: "007", client: { nom: "Ngo" } };
  const { _id } = await creerEmporter(fiche, 1_000, "utilisateur:awa", nouvelId());
  // A takeaway order has no table: its own id stands in that field.
  expect((await lire("commande"))[0]).toMatchObject({ tableId: _id });
  expect((await lire("ligne"))[0]).toMatchObject({ produitId: "frais:livraison", prix: 1_000 });
  await suivreEmporter(_id, "depart", "utilisateur:awa", "Paul");
  // The second departure is dropped without an error, and the first courier stays.
  await suivreEmporter(_id, "depart", "utilisateur:awa", "Jean");
  expect(await lire("suivi_emporter")).toMatchObject([{ livreur: "Paul" }]);
});
