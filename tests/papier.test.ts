import { afterAll, beforeAll, expect, test } from "vitest";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { ticketBonPoste } from "@/devices/tickets/ticketBonPoste";
import { STYLE_TICKET_80MM, ticketEnHtml } from "@/devices/tickets/ticketEnHtml";
import { ticketMouvementCaisse } from "@/devices/tickets/ticketMouvementCaisse";
import { ticketServicePoste } from "@/devices/tickets/ticketRapportCaisse";
import { ticketReleveArdoise } from "@/devices/tickets/ticketsClient";
import { ticketSejour } from "@/devices/tickets/ticketsReservation";
import { ticketReglement } from "@/devices/tickets/ticketVente";
import { ouvrirTerrain, type Terrain } from "./outils/terrain";

let terrain: Terrain;
beforeAll(async () => {
  terrain = await ouvrirTerrain();
});
afterAll(() => terrain?.fermer());

const MOT = "Antibiotiqueamoxicillineacideclavulaniquecomprimespelliculesboitedevingtquatre";
const CLIENT = "Établissements Nguema & Fils SARL Unipersonnelle de Distribution";
const [montant, date] = [999_999_999, "2026-07-18T10:00:00Z"];
const lignes = [
  { nom: MOT, qte: 0.125, prix: montant },
  { nom: CLIENT, qte: 12, prix: montant },
];
const personne = { client: CLIENT, caissier: "Marie-Madeleine Ngo Bassong" };

const billets: Record<string, () => BlocTicket[]> = {
  rows: () => [
    { t: "titre", texte: MOT },
    { t: "infos", lignes: [["Client", CLIENT]] },
    { t: "infos", lignes: [["Client", MOT]] },
    { t: "article", qte: "0.125", nom: MOT, montant: "999 999 999 F", details: [MOT] },
    { t: "total", gauche: "TOTAL TTC", droite: "999 999 999 999 F" },
    { t: "message", texte: MOT },
    { t: "qr", donnees: `https://exemple.cm/${MOT}`, legende: CLIENT },
  ],
  slip: () => ticketBonPoste({ station: MOT, table: "4", serveur: "Idriss", lignes }),
  shift: () =>
    ticketServicePoste({
      nom: CLIENT,
      duree: "7 h 30",
      bilan: {
        quart: { station: MOT, creeLe: date },
        jusqua: date,
        articles: 12,
        bons: 3,
        montant,
        minutesMoyennes: 12,
        retards: 1,
        top: lignes.map((ligne) => ({ ...ligne, montant })),
      } as never,
    }),
  settlement: () =>
    ticketReglement({
      ...personne,
      etablissement: MOT,
      montant,
      mode: "Mobile Money",
      date,
      reste: montant,
      reference: "9".repeat(60),
    }),
  tab: () =>
    ticketReleveArdoise({
      etablissement: CLIENT,
      client: MOT,
      du: montant,
      ecritures: [{ date, libelle: MOT, montant, solde: montant }],
    }),
  voucher: () =>
    ticketMouvementCaisse({
      etablissement: reglagesEtablissement(),
      mouvement: { sens: "sortie", nature: "achat", montant, motif: MOT, creeLe: date },
      caissier: personne.caissier,
      validePar: CLIENT,
    }),
  stay: () =>
    ticketSejour({
      ...personne,
      numero: "R-0001",
      chambre: MOT,
      arrivee: "sam. 18",
      depart: "lun. 20",
      lignes,
      total: montant,
      paiements: [{ date, mode: MOT, montant }],
    }),
};

test("long names and large amounts stay on the paper, each label on its line", async () => {
  const page = await terrain.appareil();
  for (const [nom, billet] of Object.entries(billets)) {
    await page.setContent(`<!doctype html><style>${STYLE_TICKET_80MM}</style>${ticketEnHtml(billet())}`);
    const mesures = await page.evaluate(() => ({
      deborde: document.body.scrollWidth - document.body.clientWidth,
      etroites: [...document.querySelectorAll("td")]
        .filter((cellule) => cellule.textContent && cellule.clientWidth < 20)
        .map((cellule) => cellule.textContent),
    }));
    expect(mesures, nom).toEqual({ deborde: 0, etroites: [] });
  }
});
