/*
 * Runs one scenario over many writers: an entry repeated under the same key must be found again,
 * and a different entry under that key must be refused. ACTES gives for each act the document type
 * to count and a function that writes it. The scenario at the end calls that function four times,
 * changing the typed value, the key and the try number separately. What varies with the try stands
 * for details the user didn't type, and must not make a repeated entry look new.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { reprendreCle } from "@/core/data/clesSaisies";
import type { Operation } from "@/core/data/ecrireDocument";
import { nouvelId } from "@/core/data/ecrireDocument";
import { lire } from "./baseEssai";
import { creerReservation } from "./bookings/reservationsTables";
import { enregistrerReglement } from "./customers/clients";
import { creerEmporter } from "./orders/commandes";
import { accorderRemise } from "./orders/remises";
import { creerBonCommande } from "./purchasing/bonsCommande";
import { enregistrerFactureFournisseur, reglerFournisseur } from "./purchasing/comptesFournisseurs";
import { creerDemandeAchat } from "./purchasing/demandesAchat";
import { enregistrerReception } from "./purchasing/receptions";
import { enregistrerAvanceSalaire } from "./staff/paies";
import { enregistrerInventaire, ouvrirBalle } from "./stock/inventaires";
import { enregistrerMouvementStock, importerReception, mouvementConsigne } from "./stock/mouvements";
import { enregistrerRetours, mouvementCaisse, ouvrirSession } from "./till/caisse";
import { enregistrerMouvementTresorerie } from "./till/tresorerie";
import { demarrerSeance } from "./workshop/seances";
import { creerTravail } from "./workshop/travaux";

// The counts below are absolute and several acts share the type "mouvement", so each case relies
// on starting from a device without earlier documents.
appareilNeuf();

/**
 * The literal type is needed where a writer expects an id starting with "utilisateur:"; a plain
 * string wouldn't compile there.
 */
const AWA = "utilisateur:awa" as const;
const FOURNISSEUR = "Dépôt Ndokoti";
/**
 * Article and cost stay fixed, so the quantity is the only thing that tells two deliveries or two
 * orders apart.
 */
const sacs = (quantite: number) => [{ articleId: "article:ciment", quantite, cout: 5_000 }];
/**
 * The session is passed in because it follows the try number in most acts on the till: the same
 * expense may be pressed again after another session was opened.
 */
const tiroir = (sessionId: string) => ({ sessionId, valideParId: AWA });

/**
 * valeur is what the user typed and decides whether two entries are the same. cle identifies the
 * entry. essai is 1 to 4 and feeds what may differ between two tries of one entry, such as a
 * session, a drawn number or an approver; acts with nothing of the kind leave it out.
 */
type Ecrire = (valeur: number, cle: string, essai: number) => Promise<unknown>;

/**
 * Some writers take the bare key and others a full id, so the prefix is added here where it is
 * needed. In the count, essai serves as the theoretical stock: a sale between two tries may move
 * it from 1 to 2 while the counted 10 stays, and that is still the same count. In the takeaway
 * order, the number goes from 001 to 002 in the same way. In the discount it is the approver that
 * changes. A new act belongs in this table if its writer takes a key, with the typed value in a
 * field that the writer compares.
 */
const ACTES: Record<string, [type: Operation["type"], ecrire: Ecrire]> = {
  "a delivery": [
    "mouvement",
    (n, cle) => enregistrerReception({ lignes: sacs(n), fournisseur: FOURNISSEUR }, [], AWA, cle),
  ],
  "the pieces of a model": [
    "mouvement",
    (n, cle) => importerReception(sacs(n), { instant: "2027-01-02T10:00:00.000Z", cle }, AWA),
  ],
  "a count": [
    "inventaire",
    (compte, cle, theorique) =>
      enregistrerInventaire(
        { lignes: [{ articleId: "article:ciment", compte, theorique, cout: 5_000 }] },
        AWA,
        `inventaire:${cle}`,
      ),
  ],
  "a supplier's invoice": [
    "facture_fournisseur",
    (montant, cle) =>
      enregistrerFactureFournisseur({ fournisseur: FOURNISSEUR, montant, date: "2027-01-02" }, AWA, cle),
  ],
  "cash for a supplier": [
    "reglement_fournisseur",
    (montant, cle, essai) =>
      reglerFournisseur(
        { fournisseur: FOURNISSEUR, montant, mode: "especes" },
        AWA,
        tiroir(`session:${essai}`),
        cle,
      ),
  ],
  "a delivery fee": [
    "emporter",
    (frais, cle, essai) =>
      creerEmporter({ mode: "livraison", numero: `00${essai}`, client: { nom: "Awa" } }, frais, AWA, cle),
  ],
  "a game": [
    "seance",
    (minutes, cle) =>
      demarrerSeance(
        { jeu: { _id: "ressource:billard", nom: "Billard" }, forfait: { minutes, prix: 1_000 } },
        AWA,
        cle,
      ),
  ],
  "what a client brings back": [
    "retour",
    (montant, cle, essai) =>
      enregistrerRetours(
        [
          {
            _id: `retour:${cle}`,
            ticketId: "ticket:1",
            ticketNumero: "1",
            commandeId: "commande:1",
            lignes: [],
            montant,
            mode: "especes",
            motif: "Échange",
            parId: AWA,
            sessionId: `session:${essai}`,
          },
        ],
        [],
      ),
  ],
  "a bale": [
    "balle",
    (cout, cle, essai) =>
      ouvrirBalle(
        { numero: `B-${essai}`, nom: "Robes", categorieId: "categorie:robes", cout },
        AWA,
        `balle:${cle}`,
      ),
  ],
  "a loss": [
    "mouvement",
    (quantite, cle) =>
      enregistrerMouvementStock(
        { nature: "perte", motif: "casse", lignes: [{ articleId: "article:ciment", quantite }] },
        AWA,
        `mouvement:${cle}`,
      ),
  ],
  "a deposit on crates": [
    "mouvement_caisse",
    (montant, cle, essai) =>
      mouvementConsigne(
        { sens: "entree", lignes: [{ articleId: "article:casier", quantite: 1 }], montant },
        { ...tiroir(`session:${essai}`), parId: AWA },
        cle,
      ),
  ],
  "an expense": [
    "mouvement_caisse",
    (montant, cle, essai) =>
      mouvementCaisse(
        {
          ...tiroir(`session:${essai}`),
          parId: AWA,
          sens: "sortie",
          nature: "depense",
          montant,
          motif: "Gaz",
        },
        `mouvement_caisse:${cle}`,
      ),
  ],
  "money outside of the tills": [
    "mouvement_tresorerie",
    (montant, cle, essai) =>
      enregistrerMouvementTresorerie(
        {
          jour: "2027-01-02",
          le: `2027-01-02T10:00:0${essai}.000Z`,
          nature: "apport",
          vers: "banque",
          montant,
          motif: "Apport",
        },
        AWA,
        `mouvement_tresorerie:${cle}`,
      ),
  ],
  "the opening of a till": ["session", (fond, cle) => ouvrirSession(AWA, fond, {}, `session:${cle}`)],
  "what a client pays of a debt": [
    "reglement",
    (montant, cle, essai) =>
      enregistrerReglement(
        { clientId: "client:1", montant, mode: "especes", caissierId: AWA, sessionId: `session:${essai}` },
        "Inès",
        `reglement:${cle}`,
      ),
  ],
  "a discount": [
    "remise",
    (montant, cle, essai) =>
      accorderRemise(
        {
          commandeId: "commande:1",
          montant,
          motif: "Geste",
          parId: AWA,
          valideParId: `utilisateur:${essai}`,
        },
        `remise:${cle}`,
      ),
  ],
  "an advance on a salary": [
    "avance_salaire",
    (montant, cle) =>
      enregistrerAvanceSalaire(
        { montant, mode: "virement" },
        { id: "employe:1", nom: "Joël" },
        AWA,
        `avance_salaire:${cle}`,
      ),
  ],
  "a request": [
    "demande_achat",
    (montant, cle) =>
      creerDemandeAchat({ nature: "depense", montant, motif: "Gaz" }, AWA, `demande_achat:${cle}`),
  ],
  "a reservation": [
    "reservation",
    (couverts, cle) =>
      creerReservation(
        { client: { nom: "Inès" }, debut: "2027-01-02T19:00:00.000Z", couverts, tables: [], acompte: 0 },
        AWA,
        `reservation:${cle}`,
      ),
  ],
  "a purchase order": [
    "bon",
    (quantite, cle) =>
      creerBonCommande({ fournisseur: FOURNISSEUR, lignes: sacs(quantite) }, AWA, `bon:${cle}`),
  ],
  "a repair": [
    "travail",
    (prix, cle, essai) =>
      creerTravail(
        {
          numero: `OT-${essai}`,
          objet: "Télé",
          probleme: "Écran",
          client: { nom: "Inès" },
          lignes: [{ nom: "Écran", prix, qte: 1 }],
        },
        AWA,
        `travail:${cle}`,
      ),
  ],
};

// Each row is [label, [type, ecrire]]; the label fills %s in the title and isn't needed in the
// body.
test.each(Object.entries(ACTES))(
  "after a power cut, %s is found by the same press again, and never swallows what was typed next",
  async (_, [type, ecrire]) => {
    // One key serves the next three calls, as when a form is taken up again after an interruption.
    const cle = reprendreCle(nouvelId());
    await ecrire(10, cle, 1);
    // Same key and same 10, but try 2: it must resolve without an error, although session, number
    // or approver may have changed.
    await ecrire(10, cle, 2);
    expect(await lire(type)).toHaveLength(1);
    // Now 7 is typed under the key that already recorded 10. Finding the earlier document silently
    // would lose the 7, so the writer must reject; toThrow matches this as part of the message, as
    // what follows depends on the act.
    await expect(ecrire(7, cle, 3)).rejects.toThrow("Déjà enregistré : ");
    // The refusal must leave no second document behind.
    expect(await lire(type)).toHaveLength(1);
    // The same 7 passes under a fresh key, which shows that the key caused the refusal and not the
    // value.
    await ecrire(7, nouvelId(), 4);
    // Exactly two remain from four calls: the 10 and the 7.
    expect(await lire(type)).toHaveLength(2);
  },
);
