/*
 * Runs one client through creation, a failed write, a retry, and two edits under different roles,
 * against the test database. Each save goes through enregistrerFicheClient. Data is reloaded with
 * charger between steps because saisir builds its form from the loaded state, so an edit is only
 * seen by later forms after a reload. The steps share that state and the signed-in user, so their
 * order matters.
 */
import { documentEssai } from "@/core/data/listesEssai";
import "@/core/data/navigateurEssai";
import { beforeEach, expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { connecter } from "@/core/device/sessionUtilisateur";
import { comptesClients } from "@/domain/customers/comptesClients";
import { type FicheSaisie, ficheSaisie } from "@/domain/customers/ficheSaisie";
import { journal, lire, panneEcriture } from "@/writers/baseEssai";
import { enregistrerFicheClient } from "./enregistrerFicheClient";

appareilNeuf();
beforeEach(async () => {
  await charger();
});

const entrer = (role: Utilisateur["role"]) =>
  connecter(documentEssai<Utilisateur>({ _id: `utilisateur:${role}`, nom: role, role, actif: true }));
/**
 * Without an id the lookup uses an empty key, finds no client, and the form starts blank; with one
 * it starts from the client as loaded now.
 */
const saisir = (champs: Partial<FicheSaisie>, id?: string): FicheSaisie => ({
  ...ficheSaisie(comptesClients(donneesLocales.getState()).get(id ?? "")?.client),
  ...champs,
});

test("a client is created once, keeps what a manager granted meanwhile, and loses what was emptied", async () => {
  entrer("gerant");
  // The id is drawn once and reused for the retry, which is how the two attempts end in a single
  // client.
  const neuf = `client:${nouvelId()}` as const;
  const awa = saisir({ nom: "Awa", email: "awa@exemple.com", plafond: 5_000 });
  panneEcriture("disque plein", "client", true);
  await expect(enregistrerFicheClient(awa, undefined, neuf)).rejects.toThrow("disque plein");
  vi.restoreAllMocks();
  expect(await enregistrerFicheClient(awa, undefined, neuf)).toBe(neuf);
  expect(await lire("client")).toHaveLength(1);
  await charger();

  // Captured before the limit is raised, so this form still holds 5,000 when the cashier saves it
  // after the manager set 20,000.
  const ouvertParLaCaisse = saisir({ email: "", note: "Règle en fin de mois" }, neuf);
  await enregistrerFicheClient(saisir({ plafond: 20_000 }, neuf), neuf, neuf);
  await charger();
  entrer("caissier");
  await enregistrerFicheClient(ouvertParLaCaisse, neuf, neuf);
  await charger();
  const client = comptesClients(donneesLocales.getState()).get(neuf)?.client;
  expect(client).toMatchObject({
    nom: "Awa",
    plafond: 20_000,
    note: "Règle en fin de mois",
    email: undefined,
  });
  // Each edit lists only the fields it changed. Sorting compares the joined text, so "note,email"
  // comes before "plafond" whatever order the records are read in.
  const modifies = (await lire("fiche_client")).map((fiche) => (fiche as { modifies?: string[] }).modifies);
  expect(modifies.sort()).toEqual([["note", "email"], ["plafond"]]);
  await enregistrerFicheClient(saisir({ actif: false }, neuf), neuf, neuf);
  expect((await journal()).at(-1)).toBe("client.archivage | Awa");
});
