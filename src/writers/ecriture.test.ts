import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { tirerCle } from "@/core/data/clesSaisies";
import { journal, lire } from "./baseEssai";
import { creerClient } from "./customers/clients";
import { creerOrdonnance } from "./orders/ordonnances";

appareilNeuf();

const AWA = "utilisateur:awa";

test("a form's second press finds what the first recorded, and isn't told so of something else", async () => {
  const cle = tirerCle();
  const creer = (nom: string) =>
    creerClient({ nom, telephone: "", note: "", plafond: 0 }, AWA, `client:${cle}`);
  await creer("Mme Ngo");
  expect(await creer("Mme Ngo")).toMatchObject({ nom: "Mme Ngo" });
  await expect(creer("M. Essomba")).rejects.toThrow("Déjà enregistré : Mme Ngo.");
  expect([await lire("client"), await journal()]).toMatchObject([
    [{ nom: "Mme Ngo" }],
    ["client.creation | Mme Ngo"],
  ]);

  // The number is drawn at each try.
  const ordonnance = {
    commandeId: "commande:1",
    patient: { nom: "Awa" },
    prescripteur: "Dr Bah",
    dateOrdonnance: "2027-01-02" as const,
    parId: AWA,
  } as const;
  const prescrire = (numero: string) =>
    creerOrdonnance({ ...ordonnance, lignes: [], numero }, `ordonnance:${cle}`);
  await prescrire("1");
  expect(await prescrire("2")).toMatchObject({ numero: "1" });
});
