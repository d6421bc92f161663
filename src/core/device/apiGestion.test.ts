/*
 * Checks the management calls against a faked network: which requests leave, with which
 * credentials, and what becomes of the session in sessionUtilisateur. A call needs the device
 * token, which the helper answers by itself, and a session opened with a person's code beforehand.
 * That session is lost when the server refuses it, or never kept if its person has gone by the
 * time it arrives.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { nouvellePage, type RequeteRecue, reseau } from "./pageEssai";

const personne = (_id: string) => ({ _id, role: "gerant", actif: true }) as Utilisateur;
const dansUneHeure = () => new Date(Date.now() + 3_600_000).toISOString();
const jetonPoste = () => ({
  jeton: "poste",
  expire: dansUneHeure(),
  etablissement: { id: "etab-1", nom: "Bar Central" },
});

/** The server's answers beside the device token. */
const serveur = (repondre: (requete: RequeteRecue) => unknown) =>
  reseau((requete) => (requete.adresse.endsWith("/postes/jeton") ? jetonPoste() : repondre(requete)));

// Has to come before the modules under test are loaded, which is why each test imports them in its
// own body.
beforeEach(() => void nouvellePage());
afterEach(() => vi.unstubAllGlobals());

it("carries both credentials, and drops a session that the server no longer accepts", async () => {
  const { apiGestion, ouvrirSessionGestion } = await import("./apiGestion");
  const { connecter, sessionUtilisateur } = await import("./sessionUtilisateur");
  let valide = true;
  const recues = serveur(({ adresse }) => {
    if (adresse.endsWith("/v1/sessions")) return { session: "gestion" };
    return valide ? { id: "a1" } : Response.json({ erreur: "session_requise" }, { status: 401 });
  });
  connecter(personne("utilisateur:u1"));

  await expect(apiGestion.ordonner("ressource", ["b", "a"])).rejects.toMatchObject({
    status: 401,
    code: "session_requise",
  });
  // The refusal has the status and code of the server's own, yet nothing was sent, not even a
  // request for the device token.
  expect(recues).toHaveLength(0);

  await ouvrirSessionGestion("utilisateur:u1", "739512");
  await apiGestion.ordonner("ressource", ["b", "a"]);
  await apiGestion.ordonner("table", ["t1"]);
  // The accent and the slash must be encoded, or the id would split into two segments of the path.
  await apiGestion.definirPostes("utilisateur:é/1", ["bar"]);
  expect(recues.slice(-3).map(({ adresse, corps }) => [adresse, corps])).toEqual([
    ["https://serveur.test/v1/gestion/ressources/ordre", { ids: ["b", "a"] }],
    ["https://serveur.test/v1/gestion/tables/ordre", { ids: ["t1"] }],
    ["https://serveur.test/v1/gestion/membres/utilisateur%3A%C3%A9%2F1/postes", { postes: ["bar"] }],
  ]);
  expect(recues.at(-1)?.entetes).toMatchObject({
    Authorization: "Bearer poste",
    "X-Session-Gestion": "gestion",
  });

  // From here the server answers 401 to the same session. The call fails, and the stored token
  // must go with it.
  valide = false;
  await expect(apiGestion.enregistrerProduit({})).rejects.toMatchObject({ code: "session_requise" });
  expect(sessionUtilisateur.getState().jetonGestion).toBeNull();
});

// The columns are who is signed in before the request, who is when the answer comes, and the token
// expected in the store.
it.each([
  ["nobody is signed in yet", null, null, "gestion"],
  ["the same person is there", "utilisateur:u1", "utilisateur:u1", "gestion"],
  ["another has signed in", "utilisateur:u1", "u2", null],
  ["the person has left", "utilisateur:u1", null, null],
])("keeps an opened session only for its person: %s", async (_, avant, apres, attendu) => {
  const { ouvrirSessionGestion } = await import("./apiGestion");
  const { connecter, deconnecter, sessionUtilisateur } = await import("./sessionUtilisateur");
  const signer = (id: string | null) => (id ? connecter(personne(id)) : deconnecter());
  signer(avant);
  serveur(() => {
    // Changes the person while the request is under way, so a check made only before sending would
    // miss it. Where nobody changes, nothing is signed in or out again.
    if (apres !== avant) signer(apres);
    return { session: "gestion" };
  });
  await ouvrirSessionGestion("utilisateur:u1", "739512");
  expect(sessionUtilisateur.getState().jetonGestion).toBe(attendu);
});
