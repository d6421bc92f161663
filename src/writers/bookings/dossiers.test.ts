/*
 * Plays out bookings and their orders on three test devices that write apart and then replicate,
 * and checks that they end with the same visit, bill and stock. A test opens a device, and the
 * writers called next act on that one until another is opened. When devices meet, each aligns its
 * orders with the bookings it has received, comparing its state after the replication with the one
 * before. The checks then mostly open the devices one by one and read their collections again.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, test, vi } from "vitest";
import {
  type AppareilEssai,
  ouvrirAppareil,
  repliquerAppareils,
  viderAppareils,
} from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import { reprendreCle } from "@/core/data/clesSaisies";
import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage, tirerId } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { tirageEssai } from "@/core/data/listesEssai";
import { charger } from "@/core/data/magasin";
import { noterPasse } from "@/core/data/passeConnu";
import { type ChampsRdv, type RendezVous, vueRendezVous } from "@/domain/bookings/rendezVous";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { panneEcriture } from "../baseEssai";
import { cloturerAvecTicket } from "../orders/cloturerAvecTicket";
import { annulerLigne, envoyerLignes } from "../orders/lignes";
import { enregistrerPaiement } from "../orders/paiementsEssai";
import { alignerVentes } from "./dossiers";
import { arriveeRdv, creerRdv, etapeRdv, modifierRdv, prendreAttente } from "./rendezVous";

const AWA = "utilisateur:awa" as const;
const APPAREILS = ["caisse", "terrasse", "depot"] as const;

const SOINS = { tresses: 15_000, coupe: 3_000, soin: 8_000 };
type Soin = keyof typeof SOINS;
const prestation = (nom: Soin) => ({ produitId: `produit:${nom}`, nom, prix: SOINS[nom], duree: 30 });
const debut = "2027-03-01T09:00:00.000Z";
/**
 * Builds equal content at each call, so the same call can serve later as the "before" that
 * `modifierRdv` compares with.
 */
const rdvDe = (...soins: Soin[]): ChampsRdv => ({
  client: { nom: "Inès" },
  debut,
  prestations: soins.map(prestation),
  ressourceId: "ressource:aminata",
});

afterEach(viderAppareils);

/**
 * Loads before it reads, because the open device and its documents change between two calls.
 */
const lire = async (): Promise<Collections> => {
  await charger();
  return donneesLocales.getState();
};

async function ouvrirSalon() {
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    // The catalogue price is 1, unlike those in `SOINS`, so a total such as 15 000 can come only
    // from the price kept in the booking. Each product uses one unit of one article, which makes
    // the quantity given by `sortis` equal to the number of services taken from stock.
    await baseCatalogue.bulkDocs(
      Object.keys(SOINS).map((nom) => ({
        _id: `produit:${nom}`,
        type: "produit",
        nom,
        prix: 1,
        categorieId: "",
        duree: 30,
        actif: true,
        composition: [{ articleId: `article:${nom}`, quantite: 1 }],
      })) as never[],
    );
  }
}

/** The devices meet, and each does what the application does then, until nothing changes any more. */
async function seRetrouver(appareils: readonly AppareilEssai[] = APPAREILS) {
  for (let tour = 0; tour < 6; tour++) {
    // Taken on each device before the replication, since `alignerVentes` needs the earlier state
    // to tell what has just arrived.
    const avant = new Map<AppareilEssai, Collections>();
    for (const appareil of appareils) {
      ouvrirAppareil(appareil);
      avant.set(appareil, await lire());
    }
    await repliquerAppareils(appareils);
    let change = false;
    for (const appareil of appareils) {
      ouvrirAppareil(appareil);
      const apres = await lire();
      await alignerVentes(apres, avant.get(appareil));
      const suivant = await lire();
      // Compares the collections by reference: alignment that wrote a line or a cancellation shows
      // as a new object, and the others have to receive it in another round.
      change ||= suivant.lignes !== apres.lignes || suivant.annulations !== apres.annulations;
    }
    // The first round never ends the loop, so the devices replicate at least twice even if the
    // first alignment wrote nothing.
    if (!change && tour) return;
  }
  throw new Error("The orders never come to rest.");
}

/**
 * Names are sorted because devices may hold the same lines in a different order. Lines with a
 * parent are left out, as they belong to another line.
 */
const surNote = (donnees: Collections, commandeId = "") =>
  lignesActives(donnees, commandeId)
    .filter(({ parentId }) => !parentId)
    .map(({ nom }) => nom)
    .sort();

/** Goods that left the shelf for the lines that count. */
const sortis = (donnees: Collections, commandeId = "") =>
  sommeDe(lignesActives(donnees, commandeId), ({ conso = [] }) => sommeDe(conso, ({ quantite }) => quantite));

/**
 * Books at the till and copies the result to the three devices, so that a test starts from a
 * shared state. With `acompte` left at true the order exists before the visit, and tests can pay a
 * deposit on it.
 */
async function enregistrer(champs: ChampsRdv, acompte = true) {
  ouvrirAppareil("caisse");
  const id = tirerId("rdv");
  await creerRdv(champs, AWA, id, { acompte });
  await repliquerAppareils(APPAREILS);
  return id;
}
const rdvDuMagasin = async (id: string) =>
  vueRendezVous(await lire()).find(({ _id }) => _id === id) as RendezVous & { _id: IdDe<"rdv"> };

test("services changed on one device and their person on another: one sale, of what holds now", async () => {
  await ouvrirSalon();
  const id = await enregistrer(rdvDe("tresses", "coupe"));
  ouvrirAppareil("caisse");
  await modifierRdv(id, rdvDe("tresses", "coupe"), rdvDe("tresses", "soin"), AWA);
  ouvrirAppareil("terrasse");
  // Starts from the same "before" as the change at the till, which this device hasn't received.
  // Only the person differs here, so the merge has to keep `soin` from one side and `clarisse`
  // from the other.
  const autre = { ...rdvDe("tresses", "coupe"), ressourceId: "ressource:clarisse" };
  await modifierRdv(id, rdvDe("tresses", "coupe"), autre, AWA);
  await seRetrouver();
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    const { commandeId, ressourceId, prestations } = await rdvDuMagasin(id);
    expect([ressourceId, prestations.map(({ nom }) => nom)]).toEqual([
      "ressource:clarisse",
      ["tresses", "soin"],
    ]);
    const lignes = lignesActives(await lire(), commandeId ?? "");
    // The person changed on one device must also reach the line of `soin`, which the other device
    // wrote.
    expect(lignes.map(({ nom, intervenantId }) => [nom, intervenantId]).sort()).toEqual([
      ["soin", "ressource:clarisse"],
      ["tresses", "ressource:clarisse"],
    ]);
    // Nothing leaves the shelf before the visit.
    expect(sortis(await lire(), commandeId)).toBe(0);
  }
});

test("a connection that breaks off after the lines of a change, and before the change, takes nothing away", async () => {
  await ouvrirSalon();
  const id = await enregistrer(rdvDe("tresses"));
  const source = ouvrirAppareil("caisse");
  await modifierRdv(id, rdvDe("tresses"), rdvDe("soin"), AWA);
  const cible = ouvrirAppareil("terrasse");
  // Read before the partial copy, so that the alignment below sees the line of `soin` as newly
  // arrived.
  const avant = await lire();
  // Lets the order lines through but neither the changed booking nor a cancellation, as if the
  // connection had dropped between them.
  const filter = ({ _id }: { _id: string }) => _id.startsWith("ligne:");
  await cible.replicate.from(source, { filter, checkpoint: false });
  // The order now holds `tresses` and `soin` while the booking on this device still lists
  // `tresses` alone. The alignment must not cancel `soin` as unbooked, or that cancellation would
  // spread to the others and outlive the arrival of the booking.
  expect((await lire()).lignes).toHaveLength(2);
  await alignerVentes(await lire(), avant);
  await seRetrouver();
  expect(surNote(await lire(), (await rdvDuMagasin(id)).commandeId)).toEqual(["soin"]);
});

test("whoever came while another device cancelled is there, and owes the services less the deposit", async () => {
  await ouvrirSalon();
  const id = await enregistrer(rdvDe("tresses"));
  const { commandeId = "" } = await rdvDuMagasin(id);
  const argent = { montant: 5_000, mode: "especes", caissierId: AWA, sessionId: "session:1" } as const;
  await enregistrerPaiement({ ...argent, commandeId }, undefined, tirerId("paiement"));
  await repliquerAppareils(APPAREILS);

  ouvrirAppareil("caisse");
  const prevu = await rdvDuMagasin(id);
  // The lines are cancelled before the booking, so the till has an order without active lines when
  // the devices meet.
  for (const ligne of lignesActives(await lire(), commandeId))
    await annulerLigne(ligne, { motif: "Annulé", parId: AWA, valideParId: AWA }, tirerId("annulation"));
  await etapeRdv(prevu, "annule", AWA);
  ouvrirAppareil("terrasse");
  // Passes the booking as it stood before the cancellation, which this device knows nothing about.
  await arriveeRdv(prevu, AWA);
  await seRetrouver();
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    expect((await rdvDuMagasin(id)).statut).toBe("encours");
    // The arrival wins: the full 15 000 is due again and the deposit counts once, which leaves 10
    // 000 to pay.
    expect(totauxCommande(await lire(), commandeId)).toMatchObject({ net: 15_000, paye: 5_000 });
    // One unit for the one service, although its line was cancelled on one device and served on
    // another.
    expect(sortis(await lire(), commandeId)).toBe(1);
  }
});

test("a paid visit owes nothing again when a service was taken off before the day and the same one added on it", async () => {
  await ouvrirSalon();
  const id = await enregistrer(rdvDe("coupe", "coupe"));
  await modifierRdv(id, rdvDe("coupe", "coupe"), rdvDe("coupe"), AWA);
  await arriveeRdv(await rdvDuMagasin(id), AWA);
  const { commandeId = "" } = await rdvDuMagasin(id);
  // Same product and price as the service taken off earlier, but sent straight to the order: the
  // booking lists one `coupe` and the bill has two.
  const ajoutee = { ...prestation("coupe"), qte: 1, station: "bar" };
  const commande = { _id: commandeId as IdDe<"commande">, tableId: "comptoir" };
  await envoyerLignes(commande, [ajoutee], { parId: AWA, prefixe: tirerId("ligne") });
  const argent = { montant: 6_000, mode: "especes", caissierId: AWA, sessionId: "session:1" } as const;
  await enregistrerPaiement({ ...argent, commandeId }, undefined, tirerId("paiement"));
  await cloturerAvecTicket(await lire(), commandeId, AWA);
  await seRetrouver();
  // Two services at 3 000 make 6 000. If the alignment brought back the line taken off before the
  // day, the bill would come to 9 000 and a paid visit would owe 3 000.
  expect(totauxCommande(await lire(), commandeId)).toMatchObject({ net: 6_000, reste: 0 });
});

test("a service that was given and paid isn't replaced by one of the same price, which another device had noted", async () => {
  await ouvrirSalon();
  const id = await enregistrer(rdvDe("soin"));
  ouvrirAppareil("caisse");
  // Priced like `soin`, at 8 000, so a wrong swap would leave the totals unchanged. That is why
  // the checks below look at the name on the bill and at the stock.
  const coupe = { ...prestation("coupe"), prix: SOINS.soin };
  await modifierRdv(id, rdvDe("soin"), { ...rdvDe("soin"), prestations: [coupe] }, AWA);
  ouvrirAppareil("terrasse");
  // This device hasn't received the change, so the visit begins, is paid and is closed with
  // `soin`.
  await arriveeRdv(await rdvDuMagasin(id), AWA);
  const { commandeId = "" } = await rdvDuMagasin(id);
  const argent = { montant: SOINS.soin, mode: "especes", caissierId: AWA, sessionId: "session:1" } as const;
  await enregistrerPaiement({ ...argent, commandeId }, undefined, tirerId("paiement"));
  await cloturerAvecTicket(await lire(), commandeId, AWA);
  await seRetrouver();
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    expect(surNote(await lire(), commandeId)).toEqual(["soin"]);
    expect(sortis(await lire(), commandeId)).toBe(1);
  }
});

test("whoever comes while a device back from a drawer learns what it missed has their bill", async () => {
  await ouvrirSalon();
  const id = await enregistrer(rdvDe("coupe"), false);
  // The arrival falls between this call, which gives the present time, and the one without an
  // argument. No meeting of the devices follows, so the line has to be written by the arrival
  // itself.
  noterPasse(horodatage());
  const commandeId = await arriveeRdv(await rdvDuMagasin(id), AWA);
  noterPasse();
  expect(surNote(await lire(), commandeId)).toEqual(["coupe"]);
});

test("a walk-in taken by two devices is one visit, and a press that seemed to fail is one too", async () => {
  await ouvrirSalon();
  const pris = (soin: Soin, ressourceId: string) =>
    prendreAttente("attente:1", { ...rdvDe(soin), ressourceId }, AWA);
  ouvrirAppareil("caisse");
  // Set after the device is opened, because it replaces a method of the database in use. The
  // booking is written and the error comes afterwards; the method is restored before it throws, so
  // the next press goes through.
  panneEcriture("Le disque ne répond pas.", "rdv", true);
  await expect(pris("coupe", "ressource:aminata")).rejects.toThrow("Le disque");
  // The same waiting id finds the visit that the failed press left behind, and `coupe` stands once
  // on the bill.
  const commandeId = await pris("coupe", "ressource:aminata");
  expect(surNote(await lire(), commandeId)).toEqual(["coupe"]);
  ouvrirAppareil("terrasse");
  // Nothing has been replicated yet, so both devices must arrive at the same order id from the
  // waiting id alone.
  expect(await pris("soin", "ressource:clarisse")).toBe(commandeId);
  await seRetrouver();
  const vus = [];
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    const [rdv, ...autres] = vueRendezVous(await lire());
    expect(autres).toEqual([]);
    // Whichever service the merge keeps, the bill has to show that one and not the other.
    expect(surNote(await lire(), commandeId)).toEqual(rdv?.prestations.map(({ nom }) => nom));
    vus.push(rdv?.prestations);
  }
  expect(vus[0]).toEqual(vus[1]);
});

test("what a second press says otherwise holds, although the first one was written", async () => {
  await ouvrirSalon();
  ouvrirAppareil("caisse");
  const reserver = (champs: ChampsRdv) => creerRdv(champs, AWA, "rdv:1", { acompte: true });
  panneEcriture("Le disque ne répond pas.", "rdv", true);
  await expect(reserver(rdvDe("coupe"))).rejects.toThrow("Le disque");
  // Same booking id but other content: the services and the person of this press must replace
  // those already written, not be dropped as a repeat.
  const commandeId = await reserver({ ...rdvDe("coupe", "soin"), ressourceId: "ressource:clarisse" });
  const prendre = (soin: Soin) => prendreAttente("attente:2", rdvDe(soin), AWA);
  panneEcriture("Le disque ne répond pas.", "rdv", true);
  await expect(prendre("coupe")).rejects.toThrow("Le disque");
  const visite = await prendre("tresses");
  // `coupe` from the failed press is gone from the bill, not kept beside `tresses`.
  expect(surNote(await lire(), visite)).toEqual(["tresses"]);
  expect(surNote(await lire(), commandeId)).toEqual(["coupe", "soin"]);
  // 3 000 for `coupe` and 8 000 for `soin`.
  expect(await rdvDuMagasin("rdv:1")).toMatchObject({ ressourceId: "ressource:clarisse", total: 11_000 });
});

test("a form that comes back after a cut never gives the visit it had booked to somebody else", async () => {
  await ouvrirSalon();
  ouvrirAppareil("caisse");
  const reserver = (nom: string) => creerRdv({ ...rdvDe("coupe"), client: { nom } }, AWA, "rdv:coupe");
  await reserver("Inès");
  // From here the key in "rdv:coupe" counts as taken up again. The same client may still repeat
  // the booking, but another name is refused, where a plain second press would have replaced the
  // content.
  reprendreCle("coupe");
  await reserver("Inès");
  await expect(reserver("Zoé")).rejects.toThrow("Déjà enregistré : Inès");
  expect(await rdvDuMagasin("rdv:coupe")).toMatchObject({ client: { nom: "Inès" } });
});

test.each([1, 2, 3, 4, 5, 6])(
  "devices that often lose each other come to one order, whatever they do to it (%i)",
  async (graine) => {
    // Only `Date` is faked, so the timers that the databases may wait on still run. The clock
    // starts two hours before the booking.
    vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2027-03-01T07:00:00.000Z") });
    const tirer = tirageEssai(graine);
    // An empty list asks for a draw among one and yields undefined, which each caller handles.
    const parmi = <T>(liste: readonly T[]) => liste[tirer(liste.length || 1)];
    const soin = () => parmi(Object.keys(SOINS) as Soin[]) ?? "coupe";
    await ouvrirSalon();
    const id = await enregistrer(rdvDe("tresses", "coupe", "coupe"));
    // What the final check needs to explain differences: `otes` maps each line cancelled by hand
    // to its name, and `enPlus` holds the ids of lines sent to the order outside the booking. A
    // line can be in both.
    const otes = new Map<string, string>();
    const enPlus: string[] = [];

    const GESTES: readonly ((rdv: RendezVous, note: readonly Ligne[]) => Promise<unknown>)[] = [
      async (rdv) => {
        // The draw is repeated for each service, so one pass can remove none, one or several. An
        // empty result is replaced by one service on the next line.
        const choix = tirer(2)
          ? rdv.prestations.filter((_, rang) => rang !== tirer(rdv.prestations.length))
          : [...rdv.prestations, prestation(soin())];
        const apres = { ...rdv, prestations: choix.length ? choix : [prestation(soin())] };
        await modifierRdv(id, rdv, apres, AWA);
      },
      (rdv) => modifierRdv(id, rdv, { ...rdv, ressourceId: `ressource:${tirer(3)}` }, AWA),
      (rdv) => modifierRdv(id, rdv, { ...rdv, note: `${tirer(99)}` }, AWA),
      async (_, note) => {
        const ligne = parmi(note);
        // Goes on for one draw in three, so that cancellations stay rarer than the other changes.
        if (!ligne || tirer(3)) return;
        otes.set(ligne._id, ligne.nom);
        await annulerLigne(ligne, { motif: "Offert", parId: AWA, valideParId: AWA }, tirerId("annulation"));
      },
      async ({ commandeId = "" }) => {
        // `ouvrirSalon` puts no such product in the catalogue, so it has no composition and adds
        // nothing to `sortis`.
        const article = { produitId: "produit:huile", nom: "huile", prix: 500, qte: 1, station: "bar" };
        const prefixe = tirerId("ligne");
        await envoyerLignes({ _id: commandeId, tableId: "comptoir" }, [article], {
          parId: AWA,
          prefixe,
        });
        // Relies on `envoyerLignes` numbering the lines after the prefix from 01.
        enPlus.push(`${prefixe}:01`);
      },
    ];
    for (let tour = 0; tour < 6; tour++) {
      for (const appareil of APPAREILS) {
        ouvrirAppareil(appareil);
        // Drawn anew at each pass, which gives one to three changes per device and turn.
        for (let geste = 0; geste < 1 + tirer(3); geste++) {
          // Gives each change its own minute. At most 6 × 3 × 3 = 54 pass, so the last one comes
          // by 07:54, before the visit at 09:00.
          vi.setSystemTime(Date.now() + 60_000);
          const rdv = await rdvDuMagasin(id);
          await parmi(GESTES)?.(rdv, lignesActives(await lire(), rdv.commandeId ?? ""));
        }
      }
      // A draw of 3 matches no device, and then all three meet; otherwise one is left behind with
      // its unshared changes.
      const absent = tirer(4);
      if (tirer(2)) await seRetrouver(APPAREILS.filter((_, rang) => rang !== absent));
    }
    ouvrirAppareil("terrasse");
    // Begins the visit on a device that may still lack changes made elsewhere, then lets everyone
    // meet.
    await arriveeRdv(await rdvDuMagasin(id), AWA);
    await seRetrouver();

    const notes = [];
    for (const appareil of APPAREILS) {
      ouvrirAppareil(appareil);
      const { prestations, ressourceId, commandeId = "" } = await rdvDuMagasin(id);
      const actives = lignesActives(await lire(), commandeId);
      const siennes = actives.filter(({ _id, parentId }) => !parentId && !enPlus.includes(_id));
      expect(actives.filter(({ _id }) => enPlus.includes(_id))).toHaveLength(
        enPlus.filter((ligneId) => !otes.has(ligneId)).length,
      );
      // Nothing is charged that isn't booked, and what is missing was taken off by somebody.
      const attendues = prestations.map(({ nom }) => nom);
      // Each line uses up one booked name, so duplicates are counted: with `coupe` booked twice
      // and one such line, one `coupe` stays in `attendues` and has to be accounted for below.
      for (const { nom, intervenantId } of siennes) {
        expect(attendues).toContain(nom);
        attendues.splice(attendues.indexOf(nom), 1);
        expect(intervenantId).toBe(ressourceId);
      }
      // Copied for each device, because the loop uses up the names it matches.
      const enleves = [...otes.values()];
      for (const nom of attendues) {
        expect(enleves).toContain(nom);
        enleves.splice(enleves.indexOf(nom), 1);
      }
      expect(sortis(await lire(), commandeId)).toBe(siennes.length);
      notes.push(siennes.map(({ _id }) => _id).sort());
    }
    // Compares line ids, not names, so two devices that each wrote their own line for the same
    // service would fail here.
    expect(notes[1]).toEqual(notes[0]);
    vi.useRealTimers();
  },
);
