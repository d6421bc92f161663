/*
 * Checks the printed day-closing sheet by building its HTML from small trial lists and searching
 * the resulting string. A shared closing record, two till sessions and one helper feed both cases,
 * so each test passes only the parts it is about. The first case fills every free-text field with
 * markup and fills the tables past their limit. The second takes parts away and checks that
 * nothing is printed in their place.
 */
import "@/core/data/navigateurEssai";
import { expect, it } from "vitest";
import type { ClotureJournee, MouvementTresorerie } from "@/core/data/documents/caisse";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { brandingDocument } from "@/domain/documents/documentA4";
import type { PointVigilance } from "@/domain/reports/vigilance";
import { bilanSession } from "@/domain/till/bilanSession";
import { styleDocumentRh } from "./documentRh";
import { type FicheCloture, htmlFicheCloture } from "./ficheCloture";

const PIEGE = `<img src=x onerror="alert(1)">`;
/**
 * Session s1 has a closing and s2 has none, so one set of data covers both a counted till and one
 * that is still open.
 */
const donnees = listesEssai({
  utilisateurs: [{ _id: "utilisateur:awa", nom: `Awa ${PIEGE}` }],
  sessions: [
    { _id: "s1", caissierId: "utilisateur:awa", creeLe: "2027-03-12T17:00:00.000Z", fondInitial: 10_000 },
    { _id: "s2", caissierId: "utilisateur:awa", creeLe: "2027-03-12T18:00:00.000Z", fondInitial: 0 },
  ],
  fermetures: [{ sessionId: "s1", creeLe: "2027-03-12T23:00:00.000Z", especesComptees: 9_500, note: PIEGE }],
});
/**
 * The two gaps, -500 and +500, cancel out, which is why the total row below expects 0 F although
 * both channels are off.
 */
const cloture = documentEssai<ClotureJournee>({
  jour: "2027-03-12",
  parId: "utilisateur:awa",
  ventes: { ttc: 0, ardoises: 0, encaisse: 0 },
  canaux: [
    { canal: "especes", attendu: 10_000, recu: 9_500, ecart: -500, justification: PIEGE },
    { canal: "mtn", attendu: 0, recu: 500, ecart: 500, justification: "Rendu le lendemain" },
  ],
  note: PIEGE,
});
const fiche = (reste: Partial<FicheCloture> = {}) => {
  // The logo value holds a quotation mark that would end an HTML attribute early, so it tests
  // attributes where the name tests element text.
  const reglages = { ...reglagesEtablissement(), nom: PIEGE, documents: { logo: `x" onerror="alert(1)` } };
  const page = { cloture, bilans: [], points: [], mouvements: [], couts: true, ...reste };
  // Amounts are printed with no-break spaces; turning them into plain ones lets the expected
  // strings be typed normally.
  return htmlFicheCloture(page, donnees, reglages).replaceAll("\u00a0", " ");
};

it("prints what people typed as text, and no picture or colour that isn't one", () => {
  // Sixteen points, one more than the sheet prints, with amounts from 1 000 to 1 015 so that each
  // can be told apart.
  const points = Array.from({ length: 16 }, (_, rang) =>
    documentEssai<PointVigilance>({ type: "sortie", nature: "achat", motif: PIEGE, montant: 1_000 + rang }),
  );
  const remise = documentEssai<MouvementTresorerie>({
    nature: "virement",
    de: "especes",
    vers: "banque",
    montant: 250_000,
    motif: PIEGE,
    piece: PIEGE,
  });
  const bilans = donnees.sessions.map((session) => bilanSession(donnees, session));
  const page = fiche({ points, bilans, mouvements: [remise] });
  // Escaped text may still hold the word onerror, but not followed by a raw quotation mark, so the
  // pattern only hits live markup.
  expect(page).not.toMatch(/<img|onerror="/);
  expect(page).toContain("Espèces (caisse, coffre) → Banque");
  // A till that is still open has no gap yet; only the first points have room.
  expect(page.match(/→ …<\/td><td class="r">—<\/td>/g)).toHaveLength(1);
  // 1 014 F belongs to the fifteenth point, the last one printed, and 1 015 F to the sixteenth.
  expect([page.includes("1 014 F"), page.includes("1 015 F")]).toEqual([true, false]);
  // The colour ends up inside a style sheet, where a closing brace would start a new rule; the
  // value has to be refused, not escaped.
  expect(styleDocumentRh(brandingDocument({ couleur: "red}body{display:none" }).couleur)).not.toContain(
    "none",
  );
});

it("leaves out what a day didn't have, and what the stock costs for those who may not see it", () => {
  // With no sessions, points or movements, the channels' table is the only one left: empty lists
  // must not leave bare headings.
  expect(fiche().match(/<table/g)).toHaveLength(1);
  expect(fiche()).toContain(
    '<tr class="total"><td>Total</td><td class="r">10 000 F</td><td class="r">10 000 F</td><td class="r">0 F</td><td></td></tr>',
  );
  const stock = { vendu: 1, recu: 2, pertes: 3, ecartInventaire: -4 };
  expect(fiche({ cloture: { ...cloture, stock } })).toContain("− 4 F");
  // Comparing whole pages proves that hiding the costs leaves no trace at all, not even an empty
  // frame.
  expect(fiche({ cloture: { ...cloture, stock }, couts: false })).toBe(fiche());
});
