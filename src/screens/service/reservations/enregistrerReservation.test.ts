/*
 * Runs enregistrerReservation against a local data store and reads back both its result and the
 * documents it wrote. Each save works on a snapshot of the store and on the reservation already in
 * it, so every write is followed by charger before the next step reads. The tests cover a retry
 * with the same key, a deposit raised after payment, a reservation cancelled in between, and a
 * change of client.
 */
import "@/core/data/navigateurEssai";
import { beforeEach, expect, test, vi } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import type { Client } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import { ecrireReglement } from "@/dialogs/customers/encaisserReglement";
import { vueReservations } from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { lire, panneEcriture } from "@/writers/baseEssai";
import { enregistrerEtapeReservation } from "@/writers/bookings/reservationsTables";
import { enregistrerReglement } from "@/writers/customers/clients";
import { ouvrirSession } from "@/writers/till/caisse";
import { enregistrerReservation, type FormulaireSaisi } from "./enregistrerReservation";

const AWA = "utilisateur:awa" as const;
/**
 * The spaces around the name and the blank note are deliberate: saving has to trim the first and
 * drop the second. With acompte at 0, no client account is created unless a test overrides it.
 */
const SAISIE: FormulaireSaisi = {
  nom: " Mme Ngo ",
  telephone: "699 11 22 33",
  jour: "2025-06-14",
  heure: "20:00",
  couverts: 4,
  tables: ["table:1"],
  acompte: 0,
  note: "  ",
};

appareilNeuf();
beforeEach(async () => {
  await charger();
});

/**
 * Undefined while nothing is stored, and that is what makes enregistrer create on its first call
 * and modify on later ones.
 */
const lue = () => vueReservations(donneesLocales.getState())[0];
/**
 * The key gets a new value on each call unless a test passes its own; passing the same one twice
 * stands for a second press on the same form.
 */
async function enregistrer(champs: Partial<FormulaireSaisi> = {}, cle = nouvelId()) {
  const donnees = donneesLocales.getState();
  const enregistree = await enregistrerReservation(
    donnees,
    { ...SAISIE, ...champs },
    { parId: AWA, cle },
    lue(),
  );
  // Not reached when the save rejects, so a test that goes on after a failure still holds the
  // earlier snapshot.
  await charger();
  return enregistree;
}

test("a second press after a failure leaves one reservation and one client account", async () => {
  reglerEssai({ parametres: { fuseau: "Africa/Douala" } });
  const cle = nouvelId();
  // The account is written before the reservation, so this failure leaves a client without a
  // reservation. The retry must find that account again.
  panneEcriture("disque plein", "reservation");
  await expect(enregistrer({ acompte: 10_000 }, cle)).rejects.toThrow("disque plein");
  vi.restoreAllMocks();
  // No till is open: nobody can take the money yet.
  expect(await enregistrer({ acompte: 10_000 }, cle)).toEqual({ debut: "2025-06-14T19:00:00.000Z" });
  expect(await lire("reservation")).toHaveLength(1);
  // The id comes from the form's key, hence one account after two attempts.
  expect(await lire<Client>("client")).toMatchObject([{ _id: `client:${cle}`, nom: "Mme Ngo" }]);
  expect(lue()).not.toHaveProperty("note");
});

test("a deposit raised is collected for the difference, on the account that already holds it", async () => {
  const session = "session:0a1b2c3d-0000-4000-8000-000000000002";
  // A deposit to collect is only returned when the person has an open till in the snapshot, so the
  // session comes first.
  await ouvrirSession(AWA, 0, {}, session);
  await charger();
  const { acompte } = await enregistrer({ acompte: 10_000 });
  expect(acompte).toEqual({ reservationId: lue()?._id, clientId: lue()?.client.clientId, montant: 10_000 });
  const { montant, clientId = "", reservationId } = acompte ?? { montant: 0 };
  const recu = { clientId, montant, mode: "especes", nature: "acompte", reservationId } as const;
  await enregistrerReglement(
    { ...recu, caissierId: AWA, sessionId: session },
    SAISIE.nom,
    tirerId("reglement"),
  );
  await charger();
  const autre = { nom: "M. Kamga", telephone: "677000001" };
  // 15,000 asked less 10,000 paid leaves 5,000. Name and telephone both differ here, yet the
  // account stays because money is already on it.
  expect((await enregistrer({ ...autre, acompte: 15_000 })).acompte).toEqual({ ...acompte, montant: 5_000 });
  // 5,000 is below the 10,000 already paid, so nothing is left to collect.
  expect((await enregistrer({ acompte: 5_000 })).acompte).toBeUndefined();
});

test("one that another device has cancelled meanwhile takes no change and no deposit", async () => {
  await enregistrer({ acompte: 10_000 });
  const formulaire = lue()!;
  await enregistrerEtapeReservation(formulaire, "annulee", AWA);
  await charger();
  const refus = "Cette réservation a changé entre-temps : annulée.";
  await expect(enregistrer({ couverts: 6 })).rejects.toThrow(refus);
  const compte = comptesClients(donneesLocales.getState()).get(formulaire.client.clientId ?? "")!;
  const argent = { compte, nature: "acompte", reservationId: formulaire._id } as const;
  const recu = { _id: tirerId("reglement"), montant: 10_000, mode: "especes", caissierId: AWA } as const;
  // The payment is refused by its own writer too, since a deposit window may still be open when
  // the cancellation arrives.
  await expect(ecrireReglement(argent, { ...recu, sessionId: "session:1" })).rejects.toThrow(refus);
  expect([await lire("reservation_modif"), await lire("reglement")]).toEqual([[], []]);
});

test("a reservation that passes to somebody else leaves the first client's account", async () => {
  await enregistrer({ acompte: 10_000 });
  const premier = lue()?.client.clientId;
  // Nothing is paid yet, so the unchanged name alone keeps the account.
  await enregistrer({ telephone: "699112234" });
  expect(lue()?.client).toEqual({ nom: "Mme Ngo", telephone: "699112234", clientId: premier });
  // Neither name nor telephone matches and nothing is paid, so the link to the first account is
  // dropped.
  await enregistrer({ nom: "M. Kamga", telephone: "677000001" });
  expect(lue()?.client).toEqual({ nom: "M. Kamga", telephone: "677000001" });
});
