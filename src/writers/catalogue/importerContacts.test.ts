/*
 * Exercises the two contact imports against the test database, from a CSV text to the stored
 * records. One file is parsed once into `contacts`, and every test feeds from that list. The
 * database is not reset between tests in this file, so the second one renames its contact to tell
 * it from the clients already written.
 */
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Fournisseur } from "@/core/data/documents/catalogue";
import type { Client } from "@/core/data/documents/ventes";
import { resoudreDevise } from "@/core/settings/devises";
import { lireContacts } from "@/domain/catalogue/import/lignesContacts";
import { lireCsv } from "@/domain/catalogue/import/lireCsv";
import { lire, panneEcriture } from "../baseEssai";
import { lireCatalogueParType } from "../ecriture";
import { importerClients, importerFournisseurs } from "./importerContacts";

appareilNeuf();

const FICHIER = [
  "Nom;Téléphone;NIU;Note;Quartier;Délai;Plafond",
  "Awa;699001122;M12345;Le matin;Akwa;;50000",
  "Ali;;;;;3;",
].join("\n");
/**
 * The two rows complement each other: Awa has a NIU, a district and a limit but no delay, while
 * Ali has only a name and a delay of 3, which exercises the defaults.
 */
const { contacts } = lireContacts(lireCsv(FICHIER), [], { devise: resoudreDevise("XAF"), pays: "CM" });

test("clients come in once each, without the network and past a write that broke off", async () => {
  // Every fetch fails from here on, so the client import passes only if it needs no network.
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  const serie = importerClients(contacts, "utilisateur:awa", true);
  panneEcriture("Coupure", "client", true);
  await expect(serie.mener()).rejects.toThrow("Coupure");
  // The second run resumes the same series. Exactly two clients must come out of it: a line that
  // was tried twice must not leave two records.
  await serie.mener();
  const clients = (await lire<Client>("client")).sort((a, b) => (a.nom < b.nom ? -1 : 1));
  expect(clients).toMatchObject([
    { nom: "Ali", telephone: "", plafond: 0 },
    { nom: "Awa", genre: "entreprise", niu: "M12345", adresse: "Akwa", plafond: 50_000 },
  ]);
  // Without a NIU the key itself must be absent from the record, not merely hold nothing.
  expect(clients[0]).not.toHaveProperty("genre");
});

test("a file grants no credit by the hand of somebody who may not", async () => {
  // The contact still carries its limit of 50000, so the 0 expected below can only come from the
  // refused right.
  const [awa] = contacts.map((contact) => ({ ...contact, nom: "Awa bis" }));
  await importerClients(awa ? [awa] : [], "utilisateur:caissiere", false).mener();
  expect((await lire<Client>("client")).find(({ nom }) => nom === "Awa bis")).toMatchObject({ plafond: 0 });
});

test("suppliers keep their address in their note", async () => {
  await importerFournisseurs(contacts, "utilisateur:awa").mener();
  const fournisseurs = await lireCatalogueParType<Fournisseur>("fournisseur");
  expect(fournisseurs.map(({ nom, delai, note }) => [nom, delai, note]).sort()).toEqual([
    ["Ali", 3, ""],
    ["Awa", 1, "Le matin · Akwa"],
  ]);
});
