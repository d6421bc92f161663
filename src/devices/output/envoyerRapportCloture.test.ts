/*
 * Tests the sending of the closing report: when a business day counts as finished, what its text
 * contains, and how unsent days wait in storage until a later attempt. The appareil helper builds
 * a device with its storage and a simulated server whose flags a test changes between attempts.
 * Passing the stored value of one device to the next plays a restart, or a move to another
 * establishment.
 */
import { expect, it } from "vitest";
import { COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import { nouvellePage, POSTE_ESSAI, reseau } from "@/core/device/pageEssai";

const CLE = "mavek_rapport_soiree_attente";
/**
 * Douala is one hour ahead of UTC, so a business day that ends at 6 local time ends at 05:00Z in
 * the data below.
 */
const parametres = { fuseau: "Africa/Douala", finJournee: 6, emailsRapport: ["awa@exemple.cm"] };

/** A device that just started, and a server that takes the reports of some days. */
async function appareil({ etablissement = "etab-1", attente = "" } = {}) {
  const poste = {
    ...POSTE_ESSAI,
    etablissement: { ...POSTE_ESSAI.etablissement, id: etablissement, parametres },
  };
  // An empty attente leaves the key out altogether, like a device with nothing waiting.
  const stockage = nouvellePage({ mavek_poste: JSON.stringify(poste), ...(attente && { [CLE]: attente }) });
  const serveur = {
    refuses: new Set<string>(),
    coupe: false,
    /** Something on the way answers in its place. */
    muet: false,
    recus: [] as { jour: string; texte: string }[],
    actes: [] as (string | undefined)[],
  };
  // The order matters: a cut network fails even the token request, token requests stay out of
  // actes, and a silent or refusing server still records the key of the attempt.
  reseau(({ adresse, corps, entetes }) => {
    if (serveur.coupe) throw new TypeError("offline");
    if (adresse.endsWith("/v1/postes/jeton"))
      return { jeton: "j", expire: "2099-01-01T00:00:00Z", etablissement: poste.etablissement };
    serveur.actes.push(entetes["Idempotency-Key"]);
    // A success status with an empty body: the report must not be taken for sent.
    if (serveur.muet) return new Response("");
    const rapport = corps as { jour: string; texte: string };
    if (serveur.refuses.has(rapport.jour)) return Response.json({ erreur: "refuse" }, { status: 422 });
    serveur.recus.push(rapport);
    return { envoye: 1 };
  });
  return { stockage, serveur, ...(await import("./envoyerRapportCloture")) };
}

/**
 * The day goes into the date as it is, so it needs two digits.
 */
const session = (jour: number, heure: string, id = `s${jour}`) => ({
  _id: id,
  type: "session",
  creeLe: `2026-07-${jour}T${heure}:00.000Z`,
  caissierId: "utilisateur:awa",
  fondInitial: 0,
});
const fermeture = (sessionId: string) => ({ _id: `f:${sessionId}`, type: "fermeture", sessionId });
/**
 * Fills in the collections that a test doesn't mention with empty ones.
 */
const donnees = (listes: object) => ({ ...COLLECTIONS_VIDES, ...listes }) as unknown as Collections;

it("sends the day once its last till is closed, with the sales up to the next business day", async () => {
  const { envoyerRapportApresFermeture, serveur } = await appareil();
  // 05:30 in Douala: still the evening of the 16th.
  const sessions = [session(16, "18:00"), session(17, "04:30", "nuit"), session(17, "09:00", "lendemain")];
  const ligne = { commandeId: "c", produitId: "p", qte: 2, prix: 1500 };
  const lignes = [
    { ...ligne, _id: "l1", nom: "Ndolé", creeLe: "2026-07-17T04:59:00.000Z" },
    { ...ligne, _id: "l2", nom: "Café", creeLe: "2026-07-17T05:00:00.000Z" },
  ];
  const encore = donnees({ sessions, lignes, fermetures: [fermeture("nuit")] });
  // "nuit" is closed, but s16, of the same business day, is still open: nothing is sent yet.
  expect(await envoyerRapportApresFermeture(encore, "nuit", "utilisateur:awa")).toBeUndefined();
  const fini = donnees({ sessions, lignes, fermetures: [fermeture("nuit"), fermeture("s16")] });
  // "lendemain" is still open too, but it belongs to the 17th and doesn't hold the 16th back.
  expect(await envoyerRapportApresFermeture(fini, "s16", "utilisateur:awa")).toEqual({
    etat: "envoye",
    jour: "2026-07-16",
  });
  expect(serveur.recus).toHaveLength(1);
  expect(serveur.recus[0]?.texte).toContain("RAPPORT DE CLÔTURE · JEUDI 16 JUILLET");
  // 2 at 1500 make 3000. The coffee, at 05:00Z, is exactly 06:00 in Douala and falls in the next
  // day.
  expect(serveur.recus[0]?.texte).toMatch(/2 × Ndolé +3 000 F/);
  expect(serveur.recus[0]?.texte).not.toContain("Café");
});

it("keeps every day that could not be sent, and sends them all, each once", async () => {
  // The waiting value is a single object here, not a list; its day must still be sent along with
  // the later ones.
  const premier = await appareil({
    attente: JSON.stringify({ jour: "2026-07-10", parId: "utilisateur:awa" }),
  });
  const { serveur, stockage, envoyerRapportApresFermeture, relancerRapportEnAttente } = premier;
  const fermees = donnees({
    sessions: [session(16, "18:00"), session(17, "18:00")],
    fermetures: [fermeture("s16"), fermeture("s17")],
  });
  serveur.coupe = true;
  for (const id of ["s16", "s17"])
    expect(await envoyerRapportApresFermeture(fermees, id, "utilisateur:awa")).toMatchObject({
      etat: "attente",
    });
  // Three days now wait: the 10th from storage, then the 16th and the 17th.
  expect(await relancerRapportEnAttente(fermees)).toBe(false);

  Object.assign(serveur, { coupe: false, muet: true });
  expect(await relancerRapportEnAttente(fermees)).toBe(false);

  serveur.muet = false;
  serveur.refuses.add("2026-07-16");
  // Two attempts at once: only one does the sending, so no day arrives twice.
  const relances = await Promise.all([relancerRapportEnAttente(fermees), relancerRapportEnAttente(fermees)]);
  expect(relances).toEqual([true, false]);
  // The refused 16th doesn't hold back the 17th, and it stays in storage.
  expect(serveur.recus.map(({ jour }) => jour)).toEqual(["2026-07-10", "2026-07-17"]);

  // The device now serves another establishment: the day left is not its own.
  const autre = await appareil({ etablissement: "etab-2", attente: stockage.get(CLE) });
  // Nothing is sent for etab-2, yet the day must survive in storage, since the next device, back
  // on etab-1, sends it.
  expect(await autre.relancerRapportEnAttente(fermees)).toBe(false);
  expect(autre.serveur.recus).toEqual([]);
  const retour = await appareil({ attente: autre.stockage.get(CLE) });
  expect(await retour.relancerRapportEnAttente(fermees)).toBe(true);
  expect(retour.stockage.has(CLE)).toBe(false);
  // The server knows the report that it was asked for before.
  expect(retour.serveur.actes).toEqual([serveur.actes[2]]);
});
