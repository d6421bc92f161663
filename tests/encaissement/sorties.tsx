/** Every window that takes cash out of a drawer, each with what it pays, and the departure of a guest. */

import type { ReactElement } from "react";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { Ressource } from "@/core/data/documents/catalogue";
import type { LignePaie } from "@/core/data/documents/personnel";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { documentEssai } from "@/core/data/listesEssai";
import { JOUR_MS } from "@/core/settings/jours";
import { FenetreRendreCredit } from "@/dialogs/customers/FenetreRendreCredit";
import { FenetreReglerFournisseur } from "@/dialogs/purchasing/FenetreReglerFournisseur";
import { useCaisse } from "@/dialogs/till/AvecCaisse";
import { FenetreAnnulerAvecAcompte } from "@/dialogs/till/FenetreAnnulerAvecAcompte";
import { FenetreRetour } from "@/dialogs/till/FenetreRetour";
import { vueReservations } from "@/domain/bookings/reservationsTables";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { bilanSession } from "@/domain/till/bilanSession";
import { FenetreEtatLieux } from "@/screens/bookings/events/FenetresCaution";
import { FenetreDepart } from "@/screens/bookings/stays/FenetreDepart";
import { FenetreRemettrePourboires } from "@/screens/reports/commissions/FenetreRemettrePourboires";
import { FenetreConsigne } from "@/screens/sale/till/FenetreConsigne";
import { FenetreMouvementEspeces } from "@/screens/sale/till/FenetreMouvementEspeces";
import { FenetreFinReservation } from "@/screens/service/reservations/FenetresReservation";
import { FenetreAvance } from "@/screens/staff/payroll/FenetreAvance";
import { FenetreVersement } from "@/screens/staff/payroll/FenetreVersement";
import { FenetrePartLaveur } from "@/screens/workshop/repairs/washes/FenetrePartLaveur";
import { creerSejour } from "@/writers/bookings/sejours";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { ouvrirCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { enregistrerPaie } from "@/writers/staff/paies";

const AWA = "utilisateur:awa" as const;
/**
 * Ties a payment or a settlement to the drawer of one session. It must be the session the windows
 * work on, or the money would be missing from its balance.
 */
const enCaisse = { caissierId: AWA, sessionId: "session:awa" };

/**
 * Reads the state at the moment of the call. Nothing subscribes to it, so a value taken from it is
 * as old as the render that asked.
 */
const lire = () => donneesLocales.getState();
/**
 * For callbacks that would open another screen or follow up elsewhere, which this page has no use
 * for.
 */
const rien = () => {};

/** The till's own screen, which exists as long as the till is open. */
function DeLaCaisse({ consigne, onFermer }: { consigne: boolean; onFermer: () => void }) {
  // Without an open till there is nothing to show and nothing to compute a balance from; if the
  // till closes meanwhile, the window goes with it.
  const session = useCaisse();
  if (!session) return null;
  // Saving and closing end the same way here: the window disappears, and the journey looks in the
  // database for what was written.
  const communes = { bilan: bilanSession(lire(), session), onFermer, onEnregistre: onFermer };
  return consigne ? (
    <FenetreConsigne {...communes} />
  ) : (
    <FenetreMouvementEspeces {...communes} sens="sortie" />
  );
}

/**
 * The page finds these by the name in `ouvert`. They are functions so that the documents are
 * looked up when a window opens: built at import, the elements would read a state that has not
 * been loaded. The ids below must match those written by `remplirSorties`, on which most of these
 * windows depend.
 */
export const SORTIES: Readonly<Record<string, (onFermer: () => void) => ReactElement>> = {
  sortie: (onFermer) => <DeLaCaisse consigne={false} onFermer={onFermer} />,
  consigne: (onFermer) => <DeLaCaisse consigne onFermer={onFermer} />,
  // The ceiling is fixed, unlike the "rendre" window of the page, which takes it from the client's
  // balance.
  credit: (onFermer) => (
    <FenetreRendreCredit
      clientId="client:jean"
      nom="Jean Fotso"
      maximum={5_000}
      titre="Rendre son argent à Jean Fotso"
      motifs={["Carte rendue"]}
      onFermer={onFermer}
    />
  ),
  laveur: (onFermer) => <FenetrePartLaveur laveurId="utilisateur:grace" ouvrir={rien} onFermer={onFermer} />,
  // The person is made on the spot and not read from the catalogue. Only the id links them to the
  // tip, whose `intervenantId` is the same `ressource:nadia`.
  pourboires: (onFermer) => (
    <FenetreRemettrePourboires
      personne={documentEssai<Ressource>({ _id: "ressource:nadia", nom: "Nadia" })}
      onFermer={onFermer}
    />
  ),
  caution: (onFermer) => <FenetreEtatLieux evenementId="evenement:1" ouvrir={rien} onFermer={onFermer} />,
  fournisseur: (onFermer) => <FenetreReglerFournisseur fournisseur="Dépôt Nord" onFermer={onFermer} />,
  // The employee exists only once `remplirSorties` has run; the `!` relies on that.
  avance: (onFermer) => (
    <FenetreAvance employe={fichesEmployes(lire()).get("employe:joel")!} onFermer={onFermer} />
  ),
  // Takes the first payslip of the state; `remplirSorties` writes one for this same employee.
  salaire: (onFermer) => (
    <FenetreVersement
      employe={fichesEmployes(lire()).get("employe:joel")!}
      paie={lire().paies[0]!}
      onFermer={onFermer}
    />
  ),
  reservation: (onFermer) => (
    <FenetreFinReservation
      reservation={vueReservations(lire())[0]!}
      etape="annulee"
      onFermer={onFermer}
      onFait={onFermer}
    />
  ),
  // Works on the order that `remplirSorties` pays but doesn't close, so there is a deposit to deal
  // with. The reason chosen is passed on unchanged as the line's reason.
  acompte: (onFermer) => (
    <FenetreAnnulerAvecAcompte
      titre="Annuler la mise de côté M-001"
      commandeId="commande:reservee"
      reference="M-001"
      libelleAcompte="Acompte"
      client="Jean Fotso"
      motifs={["Le client a renoncé"]}
      motifLigne={(motif) => motif}
      regle=""
      sansAcompte=""
      apres={rien}
      notification={() => ({ titre: "Annulée", detail: "" })}
      onFermer={onFermer}
    />
  ),
  depart: (onFermer) => <FenetreDepart sejourId="sejour:1" ouvrir={rien} onFermer={onFermer} />,
  // A ticket's id is its order's id behind `ticket:`, so `commande:vendue` gives
  // `ticket:commande:vendue`. It exists because that order is closed at the end of
  // `remplirSorties`.
  retour: (onFermer) => (
    <FenetreRetour ticket={indexerParId(lire().tickets).get("ticket:commande:vendue")!} onFermer={onFermer} />
  ),
};

/**
 * One at 5,000, exactly what `commander` then pays: change the price or the quantity and the
 * orders are no longer settled to the franc.
 */
const vendu = { produitId: "produit:riz", nom: "Riz", prix: 5_000, qte: 1, station: "bar" };

/**
 * Opens an order, sends its line and pays it in cash, in that order since the line and the payment
 * both need the order. The ids are derived from the name, so "vendue" gives `commande:vendue` and
 * `paiement:vendue`, which the windows above can then name.
 */
async function commander(nom: string) {
  const commande = await ouvrirCommande("comptoir", AWA, 1, `commande:${nom}`);
  await envoyerLignes(commande, [vendu], { parId: AWA, prefixe: `ligne:${nom}` });
  const paiement = { ...enCaisse, commandeId: commande._id, montant: 5_000, mode: "especes" } as const;
  await enregistrerPaiement(paiement, undefined, `paiement:${nom}`);
}

/** Each of them owes 5,000. */
export async function remplirSorties(): Promise<void> {
  // The type is cut from the id, so the two can't disagree: `mouvement_caisse:caution:1` gives
  // "mouvement_caisse". The fields come last and would win over the common ones.
  const fait = (_id: string, champs: object) => ({
    _id,
    type: _id.split(":")[0],
    creeLe: new Date().toISOString(),
    appareil: "Caisse 2",
    parId: AWA,
    ...champs,
  });
  const client = { nom: "Jean Fotso", telephone: "699 11 22 33", clientId: "client:jean" };
  // Money that came into the drawer. The deposit on the event and the tip share it and differ by
  // their nature and by whom they point to.
  const recu = { sessionId: "session:awa", sens: "entree", montant: 5_000 };
  // Far enough ahead for the event and the reservation to be still to come, whatever day the page
  // is opened.
  const soir = { debut: "2099-06-20T14:00:00.000Z", fin: "2099-06-20T22:00:00.000Z" };
  // The technician is the person whose id the "laveur" window receives; with another one, that
  // window would not find this wash.
  const lavage = { lavage: true, client, technicienId: "utilisateur:grace" };
  const acompte = { nature: "acompte", reservationId: "reservation:1", clientId: "client:jean" };
  // Written straight to the database, without the writers' checks. `bulkDocs` reports a conflict
  // in its result instead of throwing, so these fixed ids count on the base having just been
  // created.
  await baseOperations.bulkDocs([
    fait("evenement:1", { numero: "EV-001", titre: "Mariage", client, ...soir, lignes: [], echeancier: [] }),
    fait("mouvement_caisse:caution:1", { ...recu, nature: "caution", evenementId: "evenement:1" }),
    fait("mouvement_caisse:pourboire", { ...recu, nature: "pourboire", intervenantId: "ressource:nadia" }),
    fait("travail:1", { ...lavage, lignes: [{ nom: "Lavage", prix: 16_667, qte: 1 }] }),
    fait("travail_etape:1:retire", { travailId: "travail:1", etape: "retire" }),
    fait("employe:joel", {
      nom: "Joël",
      contrat: { type: "cdi", debut: "2026-01-01" },
      salaire: { montant: 5_000, periode: "mois" },
    }),
    fait("reservation:1", { client, couverts: 2, ...soir, tables: [], acompte: 5_000 }),
    fait("reglement:acompte", { ...enCaisse, ...acompte, mode: "especes", montant: 5_000 }),
  ]);
  const casier = { nom: "Casier", unite: "pièce", consigne: true, cout: 5_000, actif: true };
  // Articles live in the catalogue, not with the operations, hence a separate write.
  await baseCatalogue.bulkDocs([fait("article:casier", casier)]);
  const ligne = documentEssai<LignePaie>({ employeId: "employe:joel", mois: "2026-06", net: 5_000 });
  await enregistrerPaie(ligne, "Joël", AWA, "1");
  // Counted from now, so that the stay is always under way when the page is filled: at noon, the
  // guest arrived at midnight and leaves at six in the evening.
  const jour = { arrivee: new Date(Date.now() - JOUR_MS / 2), depart: new Date(Date.now() + JOUR_MS / 4) };
  const nuit = { formule: "nuit", prix: 5_000, source: "direct", chambreId: "ressource:101" } as const;
  // The last argument puts the stay at its arrival, so that the departure window has a guest to
  // see off.
  await creerSejour(
    {
      ...nuit,
      numero: "R-0001",
      client,
      arrivee: jour.arrivee.toISOString(),
      depart: jour.depart.toISOString(),
    },
    AWA,
    "sejour:1",
    "arrivee",
  );
  // Two orders paid alike: the first stays open for the cancelled deposit, the second is closed
  // below for the return.
  await commander("reservee");
  await commander("vendue");
  // The closing works from the state it is given, and the page doesn't listen to the databases yet
  // at this point. Without this load, the order, its line and its payment would be missing from
  // that state.
  await lire().charger();
  await cloturerAvecTicket(lire(), "commande:vendue", AWA);
}
