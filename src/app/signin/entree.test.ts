/*
 * Tests of the sign-in helpers: formatting the pairing code, naming the kind of device, reading
 * the start-up address, handing a sign-in over a restart and choosing who may use the time clock.
 * Browser globals are replaced by stubs and put back after each test. Where time matters, it is
 * either faked or passed as an argument, so the limits can be checked to the millisecond or on a
 * fixed day.
 */
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { afterEach, expect, test, vi } from "vitest";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Employe } from "@/core/data/documents/personnel";
import { nouvellePage, POSTE_ESSAI } from "@/core/device/pageEssai";
import { fichesPointables } from "./connexion";
import { reprendreConnexion, transmettreConnexion } from "./connexionTransmise";
import { formaterCodeAppairage } from "./EcranAppairage";
import { rechargerSansParametres } from "./parametresDemarrage";
import { typeAppareil } from "./relierAppareil";

afterEach(() => {
  vi.unstubAllGlobals();
  // Only one test fakes the clock; restoring it here keeps it from leaking into the others even
  // when that test fails.
  vi.useRealTimers();
});

// The rows fix the rules: capitals, a hyphen only once there is a fifth character, a cut after
// eight, and other signs dropped. "AB-12" thus loses a hyphen that comes too early.
test.each([
  ["ab12 cd34", "AB12-CD34"],
  ["abcd", "ABCD"],
  ["abcde", "ABCD-E"],
  ["ABCD-EFGH-IJ", "ABCD-EFGH"],
  ["AB-12", "AB12"],
  [" é«»", ""],
])("the pairing code %j reads %j", (saisie, attendu) => {
  expect(formaterCodeAppairage(saisie)).toBe(attendu);
});

// On Android only the word "Mobile" tells a phone from a tablet. The iPad row contains it too, and
// still has to give a tablet.
test.each([
  ["Mozilla/5.0 (Linux; Android 13) Chrome/120 Mobile Safari/537.36", "Téléphone"],
  ["Mozilla/5.0 (Linux; Android 13) Chrome/120 Safari/537.36", "Tablette"],
  ["Mozilla/5.0 (iPad; CPU OS 16_0 like Mac OS X) Mobile/15E148", "Tablette"],
  ["Mozilla/5.0 (iPhone; CPU iPhone OS 16_0 like Mac OS X)", "Téléphone"],
  ["Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/120", "Ordinateur"],
])("%s", (agent, attendu) => {
  expect(typeAppareil(agent)).toBe(attendu);
});

// `cles` is what storage holds beforehand, `reste` the address expected afterwards. Leaving out
// `reste` means the address must not be rewritten at all: "a+b" has neither `demo` nor `langue`,
// so its query stays as typed. Leaving out `mode` or `secteur` means the key must be missing from
// storage.
test.each([
  { adresse: "/?demo=commerce", reste: "/", mode: "demo", secteur: "commerce" },
  { adresse: "/?demo=inconnu&code=1#/salle", reste: "/?code=1#/salle", choix: true },
  {
    adresse: "/?demo=",
    cles: { mavek_mode: "demo", mavek_demo_secteur: "mode" },
    reste: "/",
    mode: "demo",
    secteur: "mode",
  },
  { adresse: "/?demo=commerce", cles: { mavek_poste: JSON.stringify(POSTE_ESSAI) }, reste: "/" },
  { adresse: "/x?langue=pt&code=123456#/salle", reste: "/x?code=123456#/salle" },
  { adresse: "/?code=a+b#/salle", reste: undefined },
  { adresse: "https://mavek.test//ailleurs.test/?langue=en", reste: "https://mavek.test//ailleurs.test/" },
])("$adresse", async ({ adresse, cles = {}, reste, mode, secteur, choix = false }) => {
  const stockage = nouvellePage(cles as Record<string, string>);
  const replaceState = vi.fn();
  // Full addresses pass through unchanged. The last row needs that, because "//ailleurs.test/"
  // resolved against the base would become another host.
  const entiere = (partie: string) => new URL(partie, "https://mavek.test");
  vi.stubGlobal("location", entiere(adresse));
  vi.stubGlobal("history", { state: "etat", replaceState });
  // Imported here and not at the top because `demoDemandee` lives in the module and nothing there
  // sets it back to false; the row that raises it must not affect the next.
  const page = await import("./parametresDemarrage");
  page.lireParametresDemarrage();
  expect(replaceState.mock.calls).toEqual(reste === undefined ? [] : [["etat", "", entiere(reste)]]);
  expect(stockage.get("mavek_mode")).toBe(mode);
  expect(stockage.get("mavek_demo_secteur")).toBe(secteur);
  expect(page.demoDemandee).toBe(choix);
});

test("the application restarts at home, whatever path an outsider's link gave it", () => {
  const replace = vi.fn();
  const adresse = new URL("https://mavek.test//ailleurs.test/x?code=AB12CD34#/salle");
  // The stub stays a real URL, so `href` works, with `replace` added to catch the call.
  vi.stubGlobal("location", Object.assign(adresse, { replace }));
  rechargerSansParametres();
  expect(replace).toHaveBeenCalledWith(new URL("https://mavek.test//ailleurs.test/x"));
});

test("a member identified by an access link is signed in once, within three minutes", () => {
  vi.useFakeTimers();
  const stockage = new Map<string, string>();
  vi.stubGlobal("sessionStorage", {
    getItem: (cle: string) => stockage.get(cle) ?? null,
    setItem: (cle: string, valeur: string) => void stockage.set(cle, valeur),
    removeItem: (cle: string) => void stockage.delete(cle),
  });
  const awa = documentEssai<Utilisateur>({ _id: "utilisateur:awa" });
  // Empty storage is read as "{}", which has no id.
  expect(reprendreConnexion([awa])).toBeUndefined();

  transmettreConnexion(awa._id);
  // The member isn't in the list yet, so the entry must survive this call for the next one to
  // find.
  expect(reprendreConnexion([])).toBeUndefined();
  // Exactly 3 × 60,000 ms: the limit itself is still valid, and one millisecond more, further
  // down, is not.
  vi.advanceTimersByTime(180_000);
  expect(reprendreConnexion([awa])).toBe(awa);
  expect(reprendreConnexion([awa])).toBeUndefined();

  transmettreConnexion(awa._id);
  vi.advanceTimersByTime(180_001);
  expect(reprendreConnexion([awa])).toBeUndefined();
  // An expired entry is removed even though nobody was signed in.
  expect(stockage.size).toBe(0);

  // Broken JSON makes the parsing throw, which must end as "nobody" and not as an error at
  // start-up.
  stockage.set("mavek_connexion_lien", "{");
  expect(reprendreConnexion([awa])).toBeUndefined();
});

test("the time clock is for accounts under contract that day, and for whoever ends their last night", () => {
  // Reads `contrat`, declared just below; that works because the function is first called after
  // the declaration.
  const fiche = (nom: string, champs: Partial<Employe>) =>
    ({ _id: `employe:${nom}`, utilisateurId: `utilisateur:${nom}`, contrat, ...champs }) as const;
  const contrat = { type: "cdi", debut: "2025-03-01" } as const;
  const sortie = { date: "2025-03-09", motif: "" } as const;
  // The day is March 10. "future" starts on the 11th, and "partie" left on the 9th. "veilleur"
  // left that day too, but has an arrival at 21:00 without a departure, still open eight hours
  // later.
  const donnees = listesEssai({
    employes: [
      fiche("presente", {}),
      fiche("future", { contrat: { ...contrat, debut: "2025-03-11" } }),
      fiche("partie", { sortie }),
      fiche("veilleur", { sortie }),
      fiche("sans-compte", { utilisateurId: undefined }),
    ],
    pointages: [{ employeId: "employe:veilleur", sens: "arrivee", creeLe: "2025-03-09T21:00:00.000Z" }],
  });
  expect([...fichesPointables(donnees, "2025-03-10T05:00:00.000Z").keys()]).toEqual([
    "utilisateur:presente",
    "utilisateur:veilleur",
  ]);
});
