/*
 * Checks the door of an event: which products are sold as tickets, how many were sold, how a
 * pasted guest list is read and how arrivals add up against the invitations. The builders cast
 * partial objects to the full types, so they carry just the fields these functions need; a
 * function that starts reading another field would find it undefined here.
 */
import { expect, test } from "vitest";
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import type { ArriveeInvite, Invite } from "@/core/data/documents/reservations";
import type { Annulation, Cloture, Ligne } from "@/core/data/documents/ventes";
import { entreesVendues, idInvite, invitesDuJour, lireListeInvites, produitsEntree } from "./entrees";

test("the door sells the tickets of the categories that are named so, and counts those of paid orders", () => {
  const categories = ["Entrées soirée", "Entry", "Entrepôt"].map((nom) => ({ _id: nom, nom }) as Categorie);
  const produit = (_id: string, prix: number, categorieId: string, actif = true) =>
    ({ _id, prix, categorieId, actif }) as Produit;
  const enVente = produitsEntree(
    [
      produit("vip", 10_000, "Entrées soirée"),
      produit("simple", 3_000, "Entry"),
      produit("ancien", 1, "Entry", false),
      produit("carton", 1, "Entrepôt"),
    ],
    categories,
  );
  // "Entrepôt" shares its first letters with "Entrées" yet isn't a ticket category, and the
  // inactive product is left out. The cheaper ticket comes first although it was given second.
  expect(enVente.map(({ _id }) => _id)).toEqual(["simple", "vip"]);

  const ligne = (_id: string, champs: Partial<Ligne> = {}) =>
    ({
      _id,
      produitId: "vip",
      qte: 2,
      creeLe: "2026-05-10T21:00:00Z",
      commandeId: "payee",
      ...champs,
    }) as Ligne;
  const lignes = [
    ligne("1"),
    ligne("2", { qte: 3 }),
    ligne("annulee"),
    ligne("hier", { creeLe: "2026-05-09T21:00:00Z" }),
    ligne("boisson", { produitId: "biere" }),
    ligne("attend", { commandeId: "ouverte" }),
  ];
  const annulations = [{ ligneId: "annulee" }] as Annulation[];
  const clotures = [{ commandeId: "payee" }] as Cloture[];
  expect(entreesVendues({ lignes, annulations, clotures }, new Set(["vip"]), "2026-05-10T05:00:00Z")).toBe(5);
});

test("a pasted list gives guests with those they bring, each once", () => {
  // The number after the plus sign excludes the guest, so "+2" makes 3. An entry without a name is
  // dropped, and a three-digit number stays part of the name.
  expect(lireListeInvites("VIP +2; Presse\r\n\n +2 ;Awa + 12\nVIP +123")).toEqual([
    { nom: "VIP", nombre: 3 },
    { nom: "Presse", nombre: 1 },
    { nom: "Awa", nombre: 13 },
    { nom: "VIP +123", nombre: 1 },
  ]);
  // Case, accents and extra spaces don't change the id, so pasting a guest again gives the same
  // one.
  expect(idInvite("2026-05-10", "Anniversaire", "Éric  Ndongo")).toBe(
    idInvite("2026-05-10", "anniversaire ", "eric ndongo"),
  );
});

test("a party comes in parts; more people than were invited came by two doors", () => {
  const invite = (_id: string, nom: string, nombre: number, jour = "2026-05-10") =>
    ({ _id, nom, nombre, jour, liste: "VIP" }) as Invite;
  const arrivee = (inviteId: string, nombre: number, heure: string) =>
    ({ inviteId, nombre, creeLe: `2026-05-10T${heure}:00Z` }) as ArriveeInvite;
  const vus = invitesDuJour(
    [invite("b", "Élodie", 3), invite("a", "Awa", 4), invite("c", "Zoé", 1, "2026-05-09")],
    [arrivee("b", 2, "23:10"), arrivee("b", 2, "22:50"), arrivee("a", 1, "22:00")],
    "2026-05-10",
  );
  // Élodie's two arrivals make 4 for 3 invited: the count stops at 3 and enTrop tells the excess.
  // Her time is the earliest arrival, though it was recorded second in the list. Zoé is invited on
  // another day.
  expect(vus).toMatchObject([
    { nom: "Awa", arrives: 1, enTrop: false },
    { nom: "Élodie", arrives: 3, enTrop: true, arriveLe: "2026-05-10T22:50:00Z" },
  ]);
});
