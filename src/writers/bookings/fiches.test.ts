/*
 * Checks that the writers for events, shifts, stock, purchase orders, stays and quotes add records
 * beside earlier ones instead of overwriting them, and what they leave in the journal. The tests
 * call the real writers, then read the stored documents back with `lire` and the journal lines
 * with `journal`. Several repeat a call on the same subject, and the figures of the first call
 * must survive. The exact journal lists hold only if a test starts without the entries of the one
 * before it, which is what `appareilNeuf` is there for.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { journal, lire } from "../baseEssai";
import { creerDevis, creerLivraison, marquerDevis, modifierDevis } from "../documents/devis";
import { cloturerBonCommande, creerBonCommande, marquerBonEnvoye } from "../purchasing/bonsCommande";
import { cloturerService, prendreService } from "../service/quarts";
import { enregistrerInventaire } from "../stock/inventaires";
import { enregistrerMouvementStock, importerReception } from "../stock/mouvements";
import { etapeEvenement } from "./evenements";
import { creerSejour, etapeSejour, modifierSejour } from "./sejours";

const AWA = "utilisateur:awa" as const;

appareilNeuf();

test("the deposit that an event received stays what it was", async () => {
  // Both calls name the same event and the same step, so they differ by the amount alone.
  const recevoir = (montant: number) =>
    etapeEvenement(
      { _id: "evenement:1", debut: "2027-01-02T18:00:00.000Z" },
      { etape: "caution", parId: AWA, suites: { montant } },
    );
  await recevoir(100_000);
  await recevoir(50_000);
  // Matching an array also checks its length: one step is stored, with 100,000, and the later
  // 50,000 leaves no second document.
  expect(await lire("evenement_etape")).toMatchObject([{ montant: 100_000 }]);
});

test("a shift ends once, with its figures frozen", async () => {
  const quart = await prendreService("bar", AWA, tirerId("quart"));
  const bilan = { articles: 3, bons: 2, montant: 5_000, minutesMoyennes: 4, retards: 0 };
  await cloturerService(quart, bilan, AWA, "  ");
  // The second closing resolves without an error, yet its 9 articles must appear neither in the
  // stored figures nor as another journal entry.
  await cloturerService(quart, { ...bilan, articles: 9 }, AWA);
  expect(await lire("quart_fin")).toMatchObject([{ bilan }]);
  expect(await journal()).toEqual(["service.prise | Bar", "service.cloture | 3 articles préparés"]);
});

test("stock movements are journaled in words; a reception by import comes after its articles", async () => {
  const lignes = [{ articleId: "article:1", quantite: 2 }];
  await enregistrerMouvementStock({ nature: "perte", lignes }, AWA, tirerId("mouvement"));
  await enregistrerMouvementStock(
    { nature: "reception", lignes, fournisseur: "Dépôt" },
    AWA,
    tirerId("mouvement"),
  );
  // Names that can't be read never make a stored movement look like a failure.
  vi.spyOn(baseCatalogue, "allDocs").mockRejectedValueOnce(new Error("base fermée"));
  await enregistrerMouvementStock(
    { nature: "retourFournisseur", lignes, avoir: 5_000 },
    AWA,
    tirerId("mouvement"),
  );
  const details = (await journal()).join("\n");
  // The loss was given no reason, so its line says "Autre motif"; the article's id stands where
  // its name would.
  expect(details).toContain("stock.perte | article:1 · Autre motif");
  expect(details).toContain("stock.reception | 1 article · Dépôt");
  // The dot in `5.000` accepts whichever space the amount format puts between the thousands.
  expect(details).toMatch(/stock\.retourFournisseur \| 2 × article:1 · avoir 5.000/);
  // A day ahead, so that the import sorts after the three movements written just before and
  // `at(-1)` picks it.
  const demain = new Date(Date.now() + 86_400_000);
  await importerReception(lignes, { instant: demain.toISOString(), cle: nouvelId() }, AWA);
  // ISO dates in UTC sort as text in the order of time.
  const dates = (await lire<{ creeLe: string }>("mouvement")).map(({ creeLe }) => creeLe).sort();
  // The movement is dated one second (1,000 ms) after the instant of the import, which places it
  // behind the articles of that import.
  expect(dates.at(-1)).toBe(new Date(demain.getTime() + 1_000).toISOString());
});

test("a purchase order is sent by its first channel and closed once", async () => {
  const { id: _id, numero } = await creerBonCommande(
    { fournisseur: "Dépôt", lignes: [{ articleId: "article:1", quantite: 1, cout: 10.005 }], note: " " },
    AWA,
    tirerId("bon"),
  );
  expect(numero).toMatch(/^BC-\d{6}-[0-9A-F]{4}$/);
  await marquerBonEnvoye({ _id, numero }, "whatsapp", AWA);
  // A second sending is ignored quietly, and the first channel stays; a second closing, further
  // down, is refused with an error instead.
  await marquerBonEnvoye({ _id, numero }, "pdf", AWA);
  expect(await lire("bon_envoi")).toMatchObject([{ canal: "whatsapp" }]);
  await cloturerBonCommande({ _id, numero }, "solde", AWA);
  await expect(cloturerBonCommande({ _id, numero }, "annule", AWA)).rejects.toThrow(
    "Ce bon est déjà clôturé.",
  );
  // Five calls leave three entries: neither the second sending nor the refused closing is
  // journaled.
  expect(await journal()).toHaveLength(3);
});

test("stays and quotes keep their first record beside every change; a count is written once", async () => {
  // Two nights, from 2 to 4 January: at 20,000 a night the stay comes to 40,000, and at 18,000 to
  // 36,000, the totals that the journal shows.
  const sejour = {
    numero: "R-0001",
    chambreId: "ressource:12",
    client: { nom: "Ngo" },
    formule: "nuit" as const,
    arrivee: "2027-01-02T12:00:00.000Z",
    depart: "2027-01-04T11:00:00.000Z",
    prix: 20_000,
    source: "telephone",
  };
  const _id = tirerId("sejour");
  await creerSejour(sejour, AWA, _id);
  await modifierSejour(_id, { avant: sejour, apres: { ...sejour, prix: 18_000 } }, AWA);
  await etapeSejour({ ...sejour, _id }, "arrivee", AWA, { commandeId: "commande:1" });
  // The first record keeps its price of 20,000; the new price lives in a separate document that
  // points back to the stay.
  expect([await lire("sejour"), await lire("sejour_modif")]).toMatchObject([
    [{ prix: 20_000 }],
    [{ prix: 18_000, sejourId: _id }],
  ]);

  const devis = { numero: "PF-0001", client: { nom: "Ngo" }, lignes: [], validiteJours: 15 };
  const { _id: devisId } = await creerDevis(devis, AWA, tirerId("proforma"));
  const lignes = [{ nom: "Sono", prix: 25_000, qte: 2 }];
  // The quote starts without lines, at a net of 0; two units at 25,000 bring it to the 50,000 of
  // the journal line.
  await modifierDevis({ ...devis, _id: devisId, net: 0 }, { ...devis, lignes }, AWA, "proforma_modif:1");
  await marquerDevis(devisId, "envoye", AWA, nouvelId());
  await creerLivraison(
    { numero: "BL-0001", commandeId: "commande:1", lignes: [], vendues: [], parId: AWA },
    tirerId("livraison"),
  );

  const compte = { articleId: "article:1", compte: 3, theorique: 4, cout: 100 };
  const id = "inventaire:5b1f3a0e-7c1d-4e53-9d68-1f2a3b4c5d6e";
  // The same id on both rounds makes the second a repeat of the first, so the journal ends with a
  // single stock count.
  for (let essai = 0; essai < 2; essai++) await enregistrerInventaire({ lignes: [compte] }, AWA, id);
  // The arrival accounts for three of these lines: its own, the opening of the order and the
  // sending of one article.
  expect(await journal()).toEqual([
    "sejour.creation | R-0001 · Ngo",
    "sejour.modification | Ngo · 40 000 F → 36 000 F",
    `sejour.arrivee | ${_id}`,
    "commande.ouverture | comptoir",
    "commande.envoi | 1 article(s)",
    "proforma.creation | PF-0001 · Ngo",
    "proforma.modification | PF-0001 · 0 F → 50 000 F",
    `proforma.envoye | ${devisId}`,
    "livraison.creation | BL-0001",
    "stock.inventaire | 1 article compté",
  ]);
});
