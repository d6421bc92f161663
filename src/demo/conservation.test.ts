/*
 * Checks that a device which forgets old operations still shows the same current figures as one
 * that keeps them all. For each trade the demonstration is changed to hold awkward old cases, then
 * the replication window picks the operations to keep. The same set of calculations runs on the
 * full lists and on the reduced ones, and the results must be equal. When a new calculation
 * depends on old records, adding it to that set puts it under this test.
 */
import { jourIso } from "@/core/settings/jours";
import "@/core/data/navigateurEssai";
import { expect, it } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import type { Collections } from "@/core/data/documents/collections";
import { JOUR_MS } from "@/core/settings/jours";
import { vueRendezVous } from "@/domain/bookings/rendezVous";
import { vueReservations } from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { listeDevis } from "@/domain/documents/devis";
import { ventesALivrer } from "@/domain/documents/livraisons";
import { comptesFidelite } from "@/domain/offers/fidelite";
import { forfaitsClients } from "@/domain/offers/forfaits";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { commandesClientsOuvertes, misesDeCoteOuvertes } from "@/domain/orders/commandesClients";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { bonsCommande } from "@/domain/purchasing/bonsCommande";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import { registreReceptions } from "@/domain/purchasing/receptions";
import { pourboiresDus } from "@/domain/reports/commissions";
import { bilanBalles } from "@/domain/stock/balles";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { etatNumerosSerie } from "@/domain/stock/series";
import { bilanSession } from "@/domain/till/bilanSession";
import { soldesComptes } from "@/domain/till/soldes";
import { tropPercusSession } from "@/domain/till/transactionsCaisse";
import { travauxEtat } from "@/domain/workshop/travaux";
import { fenetreDesDonnees } from "@/replication/calculerFenetre";
import { dansFenetre } from "@/replication/dansFenetre";
import { listesDe } from "./recit";
import { installerDemoRestaurant } from "./restaurant/installerDemoRestaurant";
import { installerDemoSecteur } from "./sectors/installerDemoSecteur";

const CODE = { sel: "00", pinHash: "00" };
const MAINTENANT = Date.parse("2027-03-10T15:40:00Z");
const JOUR = "2027-03-10";
const FUSEAU = "Africa/Douala";
/**
 * Both balances start at zero on 26 February, twelve days back and well before the four days kept,
 * so the movements in between must still count after they are forgotten.
 */
const depart = { montant: 0, le: jourIso(MAINTENANT - 12 * JOUR_MS) };
/**
 * Shared by the settings documents and by the call that calculates the balances, so that both work
 * from the same starting point.
 */
const tresorerie = { soldes: { momo: depart, banque: depart } };

/** What somebody decides on today, whenever it began. */
const chiffres = (donnees: Collections) => ({
  additions: additionsEnCours(donnees).map(({ _id }) => [_id, totauxCommande(donnees, _id)]),
  // What a unit cost on the days that it has forgotten, nobody asks it.
  stock: [...calculerStock(donnees).values()].map(({ couts: _, ...etat }) => etat),
  series: [...etatNumerosSerie(donnees)],
  comptes: [...comptesClients(donnees)],
  fidelite: comptesFidelite(donnees),
  forfaits: forfaitsClients(donnees, MAINTENANT, FUSEAU),
  commandesClients: [...commandesClientsOuvertes(donnees), ...misesDeCoteOuvertes(donnees)],
  rendezVous: vueRendezVous(donnees).filter(({ debut }) => Date.parse(debut) > MAINTENANT),
  reservations: vueReservations(donnees).filter(({ debut }) => Date.parse(debut) > MAINTENANT),
  devis: listeDevis(donnees, JOUR, FUSEAU),
  aLivrer: ventesALivrer(donnees),
  travaux: travauxEtat(donnees),
  balles: bilanBalles(donnees),
  fournisseurs: comptesFournisseurs(donnees, JOUR),
  bons: bonsCommande(donnees, JOUR),
  receptions: registreReceptions(donnees, JOUR),
  demandes: etatsDemandesAchat(donnees),
  pourboires: donnees.ressources.map(({ _id }) => pourboiresDus(donnees.mouvementsCaisse, _id)),
  soldes: soldesComptes(donnees, { tresorerie, finJournee: 5, fuseau: FUSEAU }, undefined),
  caisses: donnees.sessions
    .filter(({ _id }) => !donnees.fermetures.some(({ sessionId }) => sessionId === _id))
    .map((session) => [bilanSession(donnees, session), tropPercusSession(donnees, session._id)]),
});

it.each(SECTEURS.map(({ id }) => id))(
  "a device of %s that keeps four days of two weeks counts the same",
  (secteur) => {
    const { catalogue, operations } =
      secteur === "restauration"
        ? installerDemoRestaurant(MAINTENANT, CODE)
        : installerDemoSecteur(secteur, MAINTENANT, CODE);
    const fixes = [...catalogue.documents, ...catalogue.equipe].map((document) =>
      document.type === "parametres" ? { ...document, tresorerie, parametres: { historique: 4 } } : document,
    );
    // The first till was never closed, and the first package was given back.
    const [premiere] = listesDe(operations).sessions;
    // Trades that sell no package find nothing here, and the return below is skipped.
    const vente = listesDe(operations).lignes.find(({ forfait }) => forfait);
    // Removing the closing leaves a session of two weeks ago open. Its expected cash is still a
    // current figure, so the window has to keep what it depends on, however old.
    const faits = operations.filter(({ _id }) => _id !== `fermeture:${premiere?._id}`);
    if (vente) {
      // The return takes the bill and the instant of the sale itself, so it is as old as the
      // package it cancels. Were it forgotten while the sale stayed, the package would look valid
      // again.
      const { commandeId, creeLe } = vente;
      const retour = {
        commandeId,
        creeLe,
        mode: "especes",
        montant: 0,
        lignes: [{ ligneId: vente._id, qte: 1 }],
      };
      // The record holds just the fields needed here, and the cast lets it pass the type of the
      // list. It must be added before the lists are built, so that both sides of the comparison
      // include it.
      faits.push({ _id: "retour:forfait", type: "retour", ...retour } as never);
    }
    const donnees = listesDe([...fixes, ...faits]);
    const fenetre = fenetreDesDonnees(donnees, MAINTENANT);
    // A missing window keeps nothing, which the final comparison would reveal.
    const gardes = faits.filter((document) => fenetre && dansFenetre(document, fenetre));
    // Fewer than four fifths of the operations may remain: of 1,000, at most 799. If nearly all
    // were kept, equal figures would prove little.
    expect(gardes.length).toBeLessThan(faits.length * 0.8);
    expect(chiffres(listesDe([...fixes, ...gardes]))).toEqual(chiffres(donnees));
  },
);
