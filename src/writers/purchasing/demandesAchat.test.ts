/*
 * Runs purchase requests, orders and expense payments against a local store, with write failures
 * injected on chosen document types. The tests act through the writers, then read the raw
 * documents back and let the domain code derive the request's state, so both halves are checked
 * together. Within a test the steps build on each other, and ids are reused on purpose: a repeated
 * id is what makes a second try recognisable.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { listesEssai } from "@/core/data/listesEssai";
import { etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import { journal, lire, panneEcriture } from "../baseEssai";
import { cloturerBonCommande, creerBonCommande } from "./bonsCommande";
import { creerDemandeAchat, deciderDemandeAchat, payerDepenseDemandee } from "./demandesAchat";

appareilNeuf();

const AWA = "utilisateur:awa" as const;
const GERANT = "utilisateur:charles" as const;
/**
 * The first and the last test both create this request, so neither may find the documents of the
 * other.
 */
const ID = "demande_achat:1";

/** The request as every screen would show it. */
async function etat(articles: object[] = []) {
  // The state is derived again from the stored documents at each call, so a result kept from an
  // earlier call doesn't follow later writes.
  const [seul] = etatsDemandesAchat(
    listesEssai({
      articles,
      demandesAchat: await lire("demande_achat"),
      decisionsDemandesAchat: await lire("demande_achat_decision"),
      bonsDemandesAchat: await lire("demande_achat_bon"),
      cloturesBons: await lire("bon_cloture"),
      mouvementsCaisse: await lire("mouvement_caisse"),
    }),
  );
  if (!seul) throw new Error("No request.");
  return seul;
}

test("a line can be ordered whatever happened to its supplier and to earlier orders", async () => {
  // The first name has stray spaces and the last is blank: the journal below shows the one trimmed
  // and the other dropped, which leaves two lines and so two flags in `commandees`.
  const lignes = [
    { articleId: "biere", nom: " Bière ", quantite: 24 },
    { articleId: "menthe", nom: "Menthe", quantite: 0.5 },
    { nom: " ", quantite: 1 },
  ];
  await creerDemandeAchat({ nature: "achat", motif: " Samedi ", lignes, poste: "bar" }, AWA, ID);
  await deciderDemandeAchat({ _id: ID }, "validee", GERANT);
  // The same decision again passes as a second try, without another journal entry. The opposite
  // one is refused.
  await deciderDemandeAchat({ _id: ID }, "validee", GERANT);
  const refus = deciderDemandeAchat({ _id: ID }, "rejetee", GERANT, { motif: "Trop tard" });
  await expect(refus).rejects.toThrow("Cette demande a déjà été traitée.");
  expect(await journal()).toEqual(["demande.creation | 24 × Bière, 0,5 × Menthe", "demande.validation | "]);

  // Both articles now come from the supplier of the first order, which held only one.
  const articles = ["biere", "menthe"].map((_id) => ({ _id, fournisseurId: "f" }));
  const champs = { fournisseur: "Dépôt", lignes: [] };
  // The orders share the group `f`, so their links to the request would have the same id if the
  // writer didn't tell them apart by order.
  const commander = (id: `bon:${string}`, ids: string[]) =>
    creerBonCommande(champs, GERANT, id, { demandeIds: [ID], groupe: "f", articles: ids });
  panneEcriture("Disque plein", "bon");
  await expect(commander("bon:1", ["biere"])).rejects.toThrow("Disque plein");
  expect((await etat(articles)).commandees).toEqual([false, false]);
  await commander("bon:1", ["biere"]);
  // A repeat under the same order id adds no link: the two counted below belong to `bon:1` and
  // `bon:2`.
  await commander("bon:1", ["biere"]);
  expect(await etat(articles)).toMatchObject({ statut: "validee", commandees: [true, false] });
  await commander("bon:2", ["menthe"]);
  expect((await etat(articles)).statut).toBe("commandee");
  expect(await lire("demande_achat_bon")).toHaveLength(2);

  await cloturerBonCommande({ _id: "bon:1", numero: "BC-1" }, "annule", GERANT);
  expect((await etat(articles)).commandees).toEqual([false, true]);
  await commander("bon:3", ["biere"]);
  // Somebody else ordered the same: either order may be given up.
  await commander("bon:4", ["biere"]);
  // Beer was in `bon:3` and `bon:4`. With the first cancelled, `bon:4` still holds it and `bon:2`
  // holds the mint, so the request stays ordered in full.
  await cloturerBonCommande({ _id: "bon:3", numero: "BC-3" }, "annule", GERANT);
  expect((await etat(articles)).statut).toBe("commandee");
});

test("an order that was corrected after a try that seemed to fail asks for what it says now", async () => {
  const commander = (quantite: number) =>
    creerBonCommande(
      { fournisseur: "Dépôt", lignes: [{ articleId: "biere", quantite, cout: 300 }] },
      GERANT,
      "bon:1",
    );
  // With `true` the order is stored although the call fails, so the next try finds its own
  // document.
  panneEcriture("Réponse perdue", "bon", true);
  await expect(commander(10)).rejects.toThrow("perdue");
  await commander(10);
  expect(await lire("bon_modif")).toEqual([]);
  // Same id, but 20 instead of 10: the order stays a single document and the difference is kept as
  // a change to it.
  await commander(20);
  expect(await lire("bon_modif")).toMatchObject([{ bonId: "bon:1", lignes: [{ quantite: 20 }] }]);
  expect(await lire("bon")).toHaveLength(1);
});

test("an approved expense leaves the till once, under the manager's name", async () => {
  await creerDemandeAchat({ nature: "depense", motif: "Charbon", montant: 5000 }, AWA, ID);
  const payer = async () => payerDepenseDemandee(await etat(), "session:1", "utilisateur:paul", "Awa");
  await expect(payer()).rejects.toThrow("Cette dépense n’est pas à payer.");
  // The manager grants 4000 of the 5000 asked, and the cash-out must carry the granted amount.
  await deciderDemandeAchat({ _id: ID }, "validee", GERANT, { montant: 4000 });

  // Kept from before the payment: a state read afresh would be `payee` once the money is out, and
  // the status check would then refuse the retries before the movement's id is put to the test.
  const vue = await etat();
  const recommencer = () => payerDepenseDemandee(vue, "session:1", "utilisateur:paul", "Awa");
  for (const ecrit of [false, true]) {
    panneEcriture("Le disque est plein.", "mouvement_caisse", ecrit);
    await expect(recommencer()).rejects.toThrow("Le disque est plein.");
  }
  await recommencer();
  // Another till that hasn't heard of it yet.
  const encore = payerDepenseDemandee(vue, "session:2", GERANT, "Awa");
  // The movement has the same id but another session, so it ends in a conflict and not in a second
  // payment.
  await expect(encore).rejects.toMatchObject({ status: 409 });
  const [sortie, ...autres] = await lire<MouvementCaisse>("mouvement_caisse");
  expect(autres).toEqual([]);
  expect(sortie).toMatchObject({
    sessionId: "session:1",
    sens: "sortie",
    nature: "depense",
    montant: 4000,
    motif: "Charbon (demande de Awa)",
    valideParId: GERANT,
  });
  expect((await etat()).statut).toBe("payee");
});
