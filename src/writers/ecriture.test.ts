/*
 * Covers two promises of the writers: what is recorded last wins even over documents dated in the
 * future, and a repeated entry gives back the first record. The first test plants documents from a
 * phone with a wrong clock directly in the database, then writes over them through the ordinary
 * writers and compares the state before and after. The second presses forms again under one key.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import { tirerCle } from "@/core/data/clesSaisies";
import type { Ressource } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { type EtatChambre, etatsChambres } from "@/domain/bookings/chambresDuJour";
import { tableDeCommande } from "@/domain/orders/commandes";
import { nomCommande } from "@/domain/orders/libellesCommandes";
import { arriveeOuverte } from "@/domain/staff/presences";
import { journal, lire } from "./baseEssai";
import { enregistrerMenage } from "./bookings/sejours";
import { creerClient } from "./customers/clients";
import { nommerCommande, ouvrirCommande, transfererCommande } from "./orders/commandes";
import { creerOrdonnance } from "./orders/ordonnances";
import { enregistrerPointage } from "./staff/personnel";

appareilNeuf();

const AWA = "utilisateur:awa";

test("a phone whose date is 60 days ahead decides neither where a bill stands, nor who is there, nor whether a room is made up", async () => {
  const commande = await ouvrirCommande("table:1", AWA, 1, "commande:1");
  const commandeId = commande._id;
  const employeId = "employe:nadege";
  const [chambre] = [{ _id: "ressource:101", nom: "101" } as Ressource];
  // 60 × 86,400,000 ms puts these documents two months ahead; sorted by creeLe alone, they would
  // beat whatever is written today.
  const dans60Jours = { creeLe: new Date(Date.now() + 60 * 86_400_000).toISOString(), appareil: "Téléphone" };
  // Written straight to the database, as documents from another device would be, so that their
  // false date is kept.
  await baseOperations.bulkDocs(
    [
      { _id: "transfert:tel", type: "transfert", commandeId, versTableId: "table:2", numero: 1 },
      { _id: "commande_nom:tel", type: "commande_nom", commandeId, nom: "Anniversaire" },
      { _id: "pointage:tel", type: "pointage", employeId, sens: "arrivee", par: "code" },
      { _id: "menage:tel", type: "menage", chambreId: chambre._id },
    ].map((document) => ({ ...document, ...dans60Jours })),
  );
  const maintenant = horodatage();
  // A guest who has just left: the room needs making up until a cleaning is recorded after this
  // departure.
  const sejour = { chambreId: chambre._id, statut: "parti", partiLe: maintenant, quittees: [] };
  // Reloads the local data each time, then gives the table, the name, whether the employee is
  // present and whether the room is to be made up, in that order.
  const etat = async () => {
    await charger();
    const donnees = donneesLocales.getState();
    const aujourdhui = { aujourdhui: jourDansFuseau(maintenant, "UTC"), fuseau: "UTC" };
    const [une] = etatsChambres([chambre], [sejour as never], donnees.menages, aujourdhui);
    return {
      chambre: une as EtatChambre,
      dit: [
        tableDeCommande(donnees, commandeId),
        nomCommande(donnees, commandeId),
        !!arriveeOuverte(donnees.pointages, employeId, maintenant),
        une?.aFaire,
      ],
    };
  };
  const avant = await etat();
  // The phone's move, name and arrival count while nothing else contradicts them, but its
  // cleaning, dated after the departure, must not pass for one already done.
  expect(avant.dit).toEqual(["table:2", "Anniversaire", true, true]);

  await transfererCommande(
    { commandeId, deTableId: "table:2", versTableId: "table:3", numero: 1, detail: "", parId: AWA },
    "transfert:1",
  );
  await nommerCommande(commandeId, "Mariage", AWA);
  await enregistrerPointage({ employeId, sens: "depart", parId: AWA, par: "code" }, "pointage:1");
  // Takes the room's state as read before, with the planted cleaning in it.
  await enregistrerMenage(avant.chambre, AWA, "menage:1");
  // All four answers have changed, though the new documents are stamped with today's date.
  expect((await etat()).dit).toEqual(["table:3", "Mariage", false, false]);
});

test("a form's second press finds what the first recorded, and isn't told so of something else", async () => {
  // One key can serve both forms below, since the prefix of the type keeps their ids apart.
  const cle = tirerCle();
  const creer = (nom: string) =>
    creerClient({ nom, telephone: "", note: "", plafond: 0 }, AWA, `client:${cle}`);
  await creer("Mme Ngo");
  expect(await creer("Mme Ngo")).toMatchObject({ nom: "Mme Ngo" });
  // The refusal names what is stored, so the user knows which entry went through.
  await expect(creer("M. Essomba")).rejects.toThrow("Déjà enregistré : Mme Ngo.");
  // Three presses leave one customer and one journal entry.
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
  // A new number isn't a different prescription: the stored one comes back with the number it was
  // first given.
  expect(await prescrire("2")).toMatchObject({ numero: "1" });
});
