import "@/core/data/navigateurEssai";
import { afterEach, expect, test } from "vitest";
import {
  type AppareilEssai,
  ouvrirAppareil,
  repliquerAppareils,
  viderAppareils,
} from "@/core/data/appareilEssai";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { contreditsAppareil, contreditsSession } from "@/domain/bookings/acomptesContredits";
import { vueReservations } from "@/domain/bookings/reservationsTables";
import { commandesClientsSuivies } from "@/domain/orders/commandesClients";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { tropPercu } from "@/domain/orders/tropPercu";
import { alignerVentes } from "@/writers/bookings/dossiers";
import {
  creerReservation,
  enregistrerEtapeReservation,
  rendreAcompteReservation,
} from "@/writers/bookings/reservationsTables";
import { enregistrerReglement } from "@/writers/customers/clients";
import { classerEvinces } from "@/writers/evinces";
import { cloturerAvecTicket, tirerNumero } from "@/writers/orders/cloturerAvecTicket";
import { creerCommandeClient, ouvrirCommande, suivreEmporter } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { ouvrirSession } from "@/writers/till/caisse";
import { annulerAvecAcompte, tirerIds } from "./annulerAvecAcompte";

const AWA = "utilisateur:awa";
const SESSIONS = { caisse: "session:caisse", terrasse: "session:terrasse" } as const;
const CLIENT = { nom: "Mme Ngo", telephone: "", clientId: "client:ngo" };

const FICHE = { numero: "MC-007", mode: "retrait", client: { nom: "Mme Ngo" }, parId: AWA } as const;

afterEach(viderAppareils);

async function sur(appareil: AppareilEssai) {
  ouvrirAppareil(appareil);
  await charger();
  return donneesLocales.getState();
}

async function ouvrirCaisses() {
  for (const appareil of ["caisse", "terrasse"] as const) {
    await sur(appareil);
    await ouvrirSession(`utilisateur:${appareil}`, 50_000, {}, SESSIONS[appareil]);
  }
}

/** What each till, and each device, hears of it once they have met. */
async function dits() {
  await repliquerAppareils();
  const lus = [];
  for (const appareil of ["caisse", "terrasse"] as const) {
    const donnees = await sur(appareil);
    for (const contredits of [
      contreditsSession(donnees, SESSIONS[appareil]),
      contreditsAppareil(donnees, appareil, "2000"),
    ])
      lus.push(
        contredits.map(({ reference, montant, rendu, vendu }) =>
          [reference, montant, rendu.appareil, vendu.appareil].join(" "),
        ),
      );
  }
  return lus;
}

test.each([
  { rendu: true, reste: 4_000, dit: ["MC-007 4000 caisse terrasse"] },
  { rendu: false, reste: 0, dit: [] },
])(
  "a layaway sold on one device while another gave it up is sold, and what went back of its deposit is owed (%o)",
  async ({ rendu, reste, dit }) => {
    await ouvrirCaisses();
    await sur("caisse");
    const { _id: commandeId } = await ouvrirCommande("comptoir", AWA, 1, tirerId("commande"));
    const composition = [{ articleId: "article:pagne", quantite: 1 }];
    const pagne = {
      produitId: "produit:pagne",
      nom: "Pagne",
      prix: 10_000,
      qte: 1,
      station: "",
      composition,
    };
    await envoyerLignes({ _id: commandeId, tableId: "comptoir" }, [pagne], {
      parId: AWA,
      prefixe: tirerId("ligne"),
    });
    await creerCommandeClient({ ...FICHE, commandeId });
    const verser = (montant: number, sessionId: string) =>
      enregistrerPaiement(
        { commandeId, montant, mode: "especes", caissierId: AWA, sessionId },
        { nom: "" },
        tirerId("paiement"),
      );
    await verser(4_000, SESSIONS.caisse);
    await repliquerAppareils();

    await sur("terrasse");
    await verser(6_000, SESSIONS.terrasse);
    await cloturerAvecTicket(await sur("terrasse"), commandeId, AWA);
    // The numbers of the tills differ.
    await tirerNumero(await sur("caisse"), "");
    const annulation = {
      commandeId,
      reference: "MC-007",
      libelleAcompte: "Acompte",
      rendu,
      mode: "especes",
      motif: "Renonce",
      motifLigne: (motif: string) => motif,
      parId: "utilisateur:caisse",
      valideParId: AWA,
      apres: () => suivreEmporter(`commande_client:${commandeId}`, "annule", AWA),
    } as const;
    await annulerAvecAcompte(annulation, tirerIds());
    expect(await dits()).toEqual(Array(4).fill(dit));
    for (const appareil of ["caisse", "terrasse", "caisse"] as const) {
      await sur(appareil);
      await classerEvinces();
      await alignerVentes(await sur(appareil));
      await repliquerAppareils();
    }
    const donnees = await sur("caisse");
    expect(commandesClientsSuivies(donnees)).toMatchObject([{ statut: "remise", net: 10_000, reste }]);
    expect(tropPercu(donnees, commandeId)).toBe(0);
    expect(lignesActives(donnees, commandeId).flatMap(({ conso = [] }) => conso)).toEqual(composition);
  },
);

test("so is the deposit of a table given back by one till and taken off the bill by another", async () => {
  await ouvrirCaisses();
  await sur("caisse");
  const id = "reservation:0a1b2c3d-0000-4000-8000-000000000001";
  const { clientId } = CLIENT;
  const argent = { clientId, montant: 5_000, caissierId: AWA } as const;
  const acompte = { ...argent, mode: "especes", nature: "acompte", reservationId: id } as const;
  await enregistrerReglement({ ...acompte, sessionId: SESSIONS.caisse }, CLIENT.nom, tirerId("reglement"));
  const debut = "2027-06-14T19:00:00.000Z";
  await creerReservation({ client: CLIENT, debut, couverts: 2, tables: [], acompte: 5_000 }, AWA, id);
  await repliquerAppareils();

  const ici = async (appareil: AppareilEssai) => vueReservations(await sur(appareil))[0]!;
  await enregistrerEtapeReservation(await ici("terrasse"), "arrivee", AWA, { tableId: "table:1" });
  const deduit = { ...argent, commandeId: tirerId("commande"), mode: "ardoise", prepaye: true } as const;
  await enregistrerPaiement({ ...deduit, sessionId: SESSIONS.terrasse }, CLIENT, tirerId("paiement"));
  const fin = { etape: "annulee", motif: "Malade", montant: 5_000, parId: AWA } as const;
  const reservation = await ici("caisse");
  await rendreAcompteReservation({ ...fin, reservation, sessionId: SESSIONS.caisse }, AWA);
  expect(await dits()).toEqual(Array(4).fill(["Mme Ngo 5000 caisse terrasse"]));
});
