/*
 * Checks the papers printed from bookings: the event's contract and staff sheet, the police form
 * and the register of travellers. One event record serves both tests and goes through the same
 * tracking functions the papers depend on, not a hand-made view. The first test looks at how typed
 * text is printed, the second at how payments are worded.
 */
import { expect, test } from "vitest";
import type { Evenement } from "@/core/data/documents/reservations";
import { listesEssai } from "@/core/data/listesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { evenementsSuivis } from "@/domain/bookings/evenements";
import { vueSejours } from "@/domain/bookings/sejours";
import { htmlContratLocation, htmlFicheEquipe } from "./papiersEvenement";
import { htmlFichePolice, htmlRegistreVoyageurs } from "./papiersVoyageurs";

const PIEGE = `<img src=x onerror="alert(1)">`;
const AUJOURDHUI = "2027-03-10";
const client = { nom: PIEGE, telephone: PIEGE };

/**
 * One line of 300 000 F less a discount of 20 000 F makes the 280 000 F expected in the contract.
 */
const evenement: Partial<Evenement> = {
  _id: "evenement:1",
  numero: PIEGE,
  titre: PIEGE,
  nature: PIEGE,
  client,
  salleId: "ressource:1",
  debut: "2027-03-20T13:00:00.000Z",
  fin: "2027-03-21T03:00:00.000Z",
  montage: 120,
  demontage: 60,
  invites: 200,
  lignes: [{ nom: PIEGE, prix: 300_000, qte: 1 }],
  remise: 20_000,
  echeancier: [{ date: AUJOURDHUI, montant: 90_000 }],
  caution: 100_000,
  note: PIEGE,
};

test("what other devices write in a booking reaches its papers as text", () => {
  const donnees = listesEssai({
    ressources: [{ _id: "ressource:1", nom: PIEGE, capacite: 200 }],
    evenements: [evenement],
    sejours: [
      {
        _id: "sejour:1",
        numero: PIEGE,
        chambreId: "ressource:1",
        client,
        arrivee: "2027-03-10T13:00:00.000Z",
        depart: "2027-03-12T11:00:00.000Z",
        formule: "nuit",
        voyageur: {
          piece: PIEGE,
          numeroPiece: PIEGE,
          nationalite: PIEGE,
          naissance: PIEGE,
          profession: PIEGE,
        },
      },
    ],
  });
  const reglages = { ...reglagesEtablissement(), nom: PIEGE, ville: PIEGE, conditionsEvenement: PIEGE };
  const [suivi] = evenementsSuivis(donnees, AUJOURDHUI);
  const inscrit = { sejour: vueSejours(donnees)[0]!, chambre: PIEGE };
  const contrat = htmlContratLocation(donnees, suivi!, reglages, AUJOURDHUI);
  for (const page of [
    contrat,
    htmlFicheEquipe(donnees, suivi!, reglages),
    htmlFichePolice(PIEGE, inscrit),
    htmlRegistreVoyageurs(PIEGE, PIEGE, [inscrit]),
  ]) {
    // The escaped form must be there too; otherwise a page that simply dropped the fields would
    // pass.
    expect(page).toContain("&lt;img");
    expect(page).not.toMatch(/<img|onerror="/i);
  }
  expect(contrat).toContain("280 000 F");
});

test("the contract of an event tells what was paid from what was put on the tab", () => {
  const commandeId = "commande:1";
  // The id is built from the mode, so the two payments don't share one.
  const verser = (mode: "especes" | "ardoise", montant: number) => ({
    _id: `paiement:${mode}`,
    commandeId,
    mode,
    montant,
  });
  // The confirmed step is what ties the event to its order, and through it to the lines and
  // payments.
  const donnees = listesEssai({
    evenements: [evenement],
    evenementEtapes: [{ evenementId: evenement._id, etape: "confirme", commandeId }],
    commandes: [{ _id: commandeId }],
    lignes: [{ commandeId, nom: "Salle", prix: 280_000, qte: 1 }],
    paiements: [verser("especes", 20_000), verser("ardoise", 60_000)],
  });
  const [suivi] = evenementsSuivis(donnees, AUJOURDHUI);
  // An amount on the tab lowers the balance but is named apart from money received: 280 000 − 20
  // 000 − 60 000 = 200 000 F.
  expect(htmlContratLocation(donnees, suivi!, reglagesEtablissement(), AUJOURDHUI)).toContain(
    "Versé : 20 000 F · Mis sur ardoise : 60 000 F · Reste à payer : 200 000 F",
  );
});
