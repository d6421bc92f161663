/*
 * Checks what the client form refuses, what it merely warns about and what it finally writes. The
 * cases share one map of accounts holding an active and an archived client, and build their input
 * by overriding a blank sheet. Refusals are compared as lists of field names, so the wording of
 * the messages stays free.
 */
import { expect, test } from "vitest";
import type { ClientDeCompte, ComptesClients } from "./comptesClients";
import {
  accordsDe,
  doutesFicheClient,
  type FicheSaisie,
  ficheDeSaisie,
  ficheSaisie,
  refusFicheClient,
} from "./ficheSaisie";

/**
 * The name doubles as the id, which is why "Étoile" is passed below as a client id.
 */
const client = (champs: Partial<ClientDeCompte>) =>
  ({ _id: champs.nom, telephone: "", note: "", plafond: 0, actif: true, ...champs }) as ClientDeCompte;

const comptes = new Map(
  [
    client({ nom: "Étoile", telephone: "+237677123456", carte: "MV-0001" }),
    client({ nom: "Parti", telephone: "699000000", carte: "MV-0002", actif: false }),
  ].map((un) => [un._id, { client: un }]),
) as unknown as ComptesClients;

const saisie = (champs: Partial<FicheSaisie>): FicheSaisie => ({ ...ficheSaisie(), nom: "Awa", ...champs });
/**
 * Fields without a reason hold false or undefined and drop out; the rest keep the order of the
 * returned object, so "nom" comes before "carte". The default id belongs to nobody in the map,
 * which makes the active client somebody else.
 */
const refus = (champs: Partial<FicheSaisie>, clientId = "client:neuf") =>
  Object.entries(refusFicheClient(saisie(champs), { comptes, clientId, identifiant: "NIU" })).flatMap(
    ([champ, motif]) => (motif ? champ : []),
  );

test.each<[string, Partial<FicheSaisie>, string[]]>([
  ["a name alone", {}, []],
  ["no name", { nom: "  " }, ["nom"]],
  ["the name of another, in other letters", { nom: " etoile" }, ["nom"]],
  ["the name and the card of somebody archived", { nom: "Parti", carte: "mv-0002" }, []],
  ["the card of another, as it is typed", { carte: "mv- 0001" }, ["carte"]],
  ["a card too short", { carte: "AB1" }, ["carte"]],
  [
    "a phone of five digits, an address without a domain",
    { telephone: "12345", email: "a@b" },
    ["telephone", "email"],
  ],
  ["half a birthday", { anniversaire: "-12" }, ["anniversaire"]],
  ["the 31st of April", { anniversaire: "04-31" }, ["anniversaire"]],
  ["a leap day", { anniversaire: "02-29" }, []],
  ["what belongs to the other kind", { genre: "entreprise", anniversaire: "04-31", niu: "m 1234" }, []],
  ["a tax identifier too short", { genre: "entreprise", niu: "M12" }, ["niu"]],
  ["an insurer that pays nothing", { assure: true, taux: "0" }, ["taux"]],
])("%s", (_, champs, attendus) => expect(refus(champs)).toEqual(attendus));

test("a client keeps their own name, card and phone", () => {
  expect(refus({ nom: "Étoile", carte: "MV-0001" }, "Étoile")).toEqual([]);
  // The digits typed equal the last nine of +237677123456, so only the excluded id decides whether
  // there is a doubt.
  const doute = (clientId: string) =>
    doutesFicheClient({ telephone: "677123456", actif: true }, { comptes, clientId }).telephone;
  expect([doute("Étoile"), doute("client:neuf")]).toEqual([undefined, expect.stringContaining("Étoile")]);
});

test("the twin of a client, created on another device, can be archived as it is and not brought back", () => {
  const jumeau = { nom: "Étoile", telephone: "677123456", carte: "MV-0001" };
  // An inactive sheet is compared with no other client, so the shared name and card pass.
  expect(refus({ ...jumeau, actif: false }, "client:jumeau")).toEqual([]);
  // The phone is shared too but isn't listed: a duplicate number raises a doubt, never a refusal.
  expect(refus({ ...jumeau, actif: true }, "client:jumeau")).toEqual(["nom", "carte"]);
  const contexte = { comptes, clientId: "client:jumeau" };
  expect(doutesFicheClient({ ...jumeau, actif: false }, contexte).telephone).toBeFalsy();
});

test("a sheet holds what was filled, of its kind of client", () => {
  // Drops only undefined, so that empty strings and a limit of 0 still show as written.
  const remplis = (fiche: object) =>
    Object.fromEntries(Object.entries(fiche).filter(([, v]) => v !== undefined));
  expect(remplis(ficheDeSaisie(saisie({})))).toEqual({
    nom: "Awa",
    telephone: "",
    note: "",
    plafond: 0,
    actif: true,
  });
  // The birthday is valid but belongs to the other kind of client, so it must be missing from the
  // result.
  const tout = saisie({
    genre: "entreprise",
    contact: " Mme Ngo ",
    niu: "m 12345",
    anniversaire: "02-29",
    email: " Awa@Exemple.COM",
    carte: "carte 12 34",
    messages: false,
    plafond: 500,
    tarif: "gros",
  });
  expect(remplis(ficheDeSaisie(tout))).toEqual({
    nom: "Awa",
    telephone: "",
    note: "",
    plafond: 500,
    tarif: "gros",
    actif: true,
    genre: "entreprise",
    contact: "Mme Ngo",
    niu: "M12345",
    email: "awa@exemple.com",
    carte: "CARTE1234",
    sansMessages: true,
  });
});

test("who may not grant credit leaves the limit, the prices and the share as they are, and makes nobody an insurer", () => {
  // Passing these replaces the limit, price and share typed in the form as a whole: 1, "detail"
  // and 100 give way to 9,000, "gros" and 70.
  const accords = accordsDe(client({ nom: "Awa", plafond: 9_000, tarif: "gros", assureur: { taux: 70 } }));
  const change = saisie({ plafond: 1, tarif: "detail", taux: "100", assure: true });
  expect(ficheDeSaisie(change, accords)).toMatchObject({
    plafond: 9_000,
    tarif: "gros",
    assureur: { taux: 70 },
  });
  // This client has no insurer share, and that absence wins too: the ticked box and its 100
  // percent are ignored.
  expect(ficheDeSaisie(change, accordsDe(client({ nom: "Ami" }))).assureur).toBeUndefined();
});
