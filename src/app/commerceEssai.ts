/** For tests: people who buy, sell and pay by chance on three devices, and what is really on the shelves and in the drawers. */
import { vi } from "vitest";
import { type AppareilEssai, ouvrirAppareil, repliquerAppareils } from "@/core/data/appareilEssai";
import { baseCatalogue } from "@/core/data/bases";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { TypeOperation } from "@/core/data/documents/definitions";
import type { Ligne } from "@/core/data/documents/ventes";
import { horodatage, nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { tirageEssai } from "@/core/data/listesEssai";
import { charger, donneesLocales } from "@/core/data/magasin";
import { connecter } from "@/core/device/sessionUtilisateur";
import { debutJourneeCourante, jourCommercial } from "@/core/settings/journeeCommerciale";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { encaissementEssai } from "@/dialogs/payment/encaissementEssai";
import {
  enregistrerEncaissement,
  nouvelleTentative,
  validerEncaissement,
} from "@/dialogs/payment/enregistrerEncaissement";
import { facturer, jourCourant, livraisonsDe } from "@/dialogs/purchasing/factureSaisie";
import { bonsAttendus, lignesRecues, valeursReception } from "@/dialogs/purchasing/receptionSaisie";
import { acompteRecu, annulerAvecAcompte, tirerIds } from "@/dialogs/till/annulerAvecAcompte";
import {
  enregistrerRetourTicket,
  refusRetour,
  retourPossible,
  type SaisieRetour,
} from "@/dialogs/till/enregistrerRetourTicket";
import { comptesClients } from "@/domain/customers/comptesClients";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { misesDeCoteOuvertes } from "@/domain/orders/commandesClients";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { additionsTropPayees } from "@/domain/orders/tropPercu";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { depensesValideesAPayer, etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import { refusReglement } from "@/domain/purchasing/reglementFournisseur";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { calculerRapportZ, resumeAdditionsOuvertes } from "@/domain/till/rapportZ";
import { cloturerCommeSaisi } from "@/screens/accounting/closing/cloturer";
import {
  rendreAuFournisseur,
  verifierRetourFournisseur,
} from "@/screens/purchasing/returns/retourFournisseur";
import { panneEcriture } from "@/writers/baseEssai";
import { enregistrerRapportZ, fermerSession, ouvrirSession } from "@/writers/sales/caisse";
import { creerClient, enregistrerReglement } from "@/writers/sales/clients";
import { cloturerAvecTicket } from "@/writers/sales/cloturerAvecTicket";
import { creerCommandeClient, ouvertureCommande, suivreEmporter } from "@/writers/sales/commandes";
import { annulerLigne, envoyerLignes } from "@/writers/sales/lignes";
import { classerMouvementsEvinces } from "@/writers/sales/mouvementsEvinces";
import { accorderRemise } from "@/writers/sales/remises";
import { classerTicketsEvinces } from "@/writers/sales/ticketsEvinces";
import { creerBonCommande, marquerBonEnvoye } from "@/writers/stock/bonsCommande";
import { enregistrerFactureFournisseur, reglerFournisseur } from "@/writers/stock/comptesFournisseurs";
import { creerDemandeAchat, deciderDemandeAchat, payerDepenseDemandee } from "@/writers/stock/demandesAchat";
import { enregistrerReception } from "@/writers/stock/mouvements";

/**
 * Each device has its own user, whom `asseoir` signs in. The order of the keys is the order in
 * which the devices take their turns and in which they drop out of replication.
 */
const PERSONNES = {
  caisse: "utilisateur:awa",
  terrasse: "utilisateur:joel",
  depot: "utilisateur:line",
} as const;
export const APPAREILS = Object.keys(PERSONNES) as AppareilEssai[];
const CLIENT = "client:ines";
/**
 * The message is also the mark by which `presser` knows a failure that it staged itself. An error
 * with another text is thrown on.
 */
const PANNE = "Le disque ne répond pas.";
const MINUTE = 60_000;

/**
 * Costs are a third of these prices and so mostly not whole: 777 gives 259, but 650 gives 216.67.
 */
const PRIX = { biere: 650, lait: 777, ciment: 5_333, telephone: 59_999 };
const ARTICLES = Object.keys(PRIX) as (keyof typeof PRIX)[];
const article = (nom: keyof typeof PRIX) => ({
  ...{ _id: `article:${nom}`, type: "article", nom, famille: "", unite: "pièce", seuil: 2 },
  ...{ cout: PRIX[nom] / 3, bloquer: false, ...(nom === "telephone" && { serie: "serie" }) },
});
/**
 * A product uses exactly one piece of the article with the same name. `commander` and `reprendre`
 * count on this when they move as many pieces as were sold or brought back.
 */
const produit = (nom: keyof typeof PRIX) => ({
  ...{ _id: `produit:${nom}`, type: "produit", nom, prix: PRIX[nom], categorieId: "categorie:1" },
  composition: [{ articleId: `article:${nom}`, quantite: 1 }],
});
const membre = (_id: string) => ({
  _id,
  type: "utilisateur",
  nom: _id,
  role: "gerant",
  sel: "",
  pinHash: "",
});
/**
 * The date comes last in the spread and so holds for each document. It lies three hours before the
 * time at which the clock is set, so the catalogue is older than whatever is written during the
 * days.
 */
const CATALOGUE = [
  {
    ...{ _id: "parametres:etablissement", type: "parametres", fiscalite: { tva: true, taux: 19.25 } },
    parametres: { fuseau: "Africa/Douala", finJournee: 5, devise: "XAF", pays: "CM", historique: 60 },
  },
  ...Object.values(PERSONNES).map(membre),
  ...ARTICLES.flatMap((nom) => [article(nom), produit(nom)]),
].map((document) => ({ actif: true, ...document, creeLe: "2027-03-01T05:00:00.000Z" }));

/**
 * Keeps a second set of books beside the application: each act is written through the real
 * writers, then applied by hand to `rayon`, `numeros`, `tiroirs` and `ardoise`. Those four are
 * never corrected from the application's own totals, which is what makes a comparison worth
 * anything. Choices, ids and the clock all come from the seed or from fixed values, so that a seed
 * can be played again.
 */
export async function ouvrirCommerce(graine: number) {
  const tirer = tirageEssai(graine);
  // An empty list gives undefined, which callers have to handle. It still uses up a draw, with a
  // bound of 1.
  const parmi = <T>(liste: readonly T[]) => liste[tirer(liste.length || 1)];
  // Counts the ids made so far. Multiplying by an odd number modulo 2^32 gives no value twice
  // before the counter wraps: 1 becomes 9e3779b1 and 2 becomes 3c6ef362, which sorts before it.
  // Serial numbers in `recevoir` use the same counter.
  let ids = 0;
  // Neither alike nor in the order of their making.
  const suivant = () => (Math.imul(++ids, 0x9e3779b1) >>> 0).toString(16).padStart(8, "0");
  // Replaces the whole object, so just these two functions exist on it. `getRandomValues` must
  // stay bound to the real `crypto`, because it refuses to run on another object.
  vi.stubGlobal("crypto", {
    getRandomValues: crypto.getRandomValues.bind(crypto),
    // The first eight digits alone tell two ids apart; the rest is fixed and merely keeps the
    // shape of a UUID.
    randomUUID: () => `${suivant()}-0000-4000-8000-000000000000`,
  });
  // Timers stay real, so code that waits on them still goes on. The date stands still until
  // `avancer` or the end of a day moves it.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.parse("2027-03-01T08:00:00.000Z") });

  // What is physically there, whichever device knows of it. It starts at zero, so nothing can be
  // sold before a delivery.
  const rayon = new Map(ARTICLES.map((nom) => [`article:${nom}`, 0]));
  // A set keeps the order of insertion, so taking its first element gives the phone that has been
  // there longest.
  const numeros = new Set<string>();
  const tiroirs = new Map<string, number>();
  /** Lines whose articles are back on the shelf, by what came back. */
  const revenues = new Map<string, number>();
  /** What the client owes. */
  let ardoise = 0;
  // Whoever sits at the open device. The acts below sign with it and look for the till session by
  // it, so it must change together with the device.
  let par: (typeof PERSONNES)[keyof typeof PERSONNES] = PERSONNES.caisse;

  const lire = (): Collections => donneesLocales.getState();
  // The order matters: the device is opened, its data are loaded, and then the user is looked up
  // in them. Without the loading, the search would run in the data of the device before.
  const asseoir = async (appareil: AppareilEssai) => {
    ouvrirAppareil(appareil);
    par = PERSONNES[appareil as keyof typeof PERSONNES];
    await charger();
    connecter(lire().utilisateurs.find(({ _id }) => _id === par) as Utilisateur);
  };
  // Each device gets the same catalogue directly, before any replication. The loop leaves the last
  // device open with nothing loaded, so `asseoir` has to come before any act.
  for (const appareil of APPAREILS) {
    ouvrirAppareil(appareil);
    await baseCatalogue.bulkDocs(CATALOGUE);
  }

  /** A button that is pressed again when its write fails, or seems to. */
  async function presser<T>(type: TypeOperation, faire: () => Promise<T>): Promise<T> {
    // About one press in six has a failure prepared for writes of the given type; a second draw
    // picks between its two kinds.
    if (tirer(6) === 0) panneEcriture(PANNE, type, tirer(2) === 0);
    // `faire` may run twice. Callers that choose an id or a key therefore draw it beforehand, so
    // that the second run names the same document instead of making another.
    const essayer = () =>
      faire().catch(async (echec: Error) => {
        if (echec.message !== PANNE) throw echec;
        // The first run may have left something behind, so the second has to start from what is
        // stored now.
        await charger();
        return faire();
      });
    const resultat = await essayer();
    // A failure that met no write of its type would otherwise wait for the next press. Stubbed
    // globals and the faked date are not undone by this.
    vi.restoreAllMocks();
    await charger();
    return resultat;
  }

  // The sign decides for the serial numbers too: a positive quantity adds them, any other removes
  // them.
  const bouger = (articleId: string, quantite: number, series: readonly string[] = []) => {
    rayon.set(articleId, (rayon.get(articleId) ?? 0) + quantite);
    for (const numero of series) numeros[quantite > 0 ? "add" : "delete"](numero);
  };
  const numerosDe = (series: Ligne["series"] = []) => series.map(({ numero }) => numero);
  // Puts back no more than the line still has out, however many acts claim it. With 3 sold and 1
  // already back, a call for the whole line moves min(3, 3 - 1) = 2, and a further call moves
  // nothing. All serial numbers of the line return at once, which fits because a line with a
  // number holds one phone.
  const reprendre = ({ _id, qte, conso = [], series }: Ligne, rendue = qte) => {
    const reste = Math.min(rendue, qte - (revenues.get(_id) ?? 0));
    if (reste <= 0) return;
    revenues.set(_id, (revenues.get(_id) ?? 0) + reste);
    for (const { articleId } of conso) bouger(articleId, reste, numerosDe(series));
  };
  const caisse = () => sessionOuverte(lire(), par);
  // The session can be given by its id, as on opening a till; otherwise it is the open one of
  // whoever sits there. A negative amount takes money out.
  const especes = (montant: number, sessionId = caisse()?._id ?? "") =>
    tiroirs.set(sessionId, (tiroirs.get(sessionId) ?? 0) + montant);
  // Without an open session this is 0, so acts that need cash in the drawer find none.
  const tiroir = () => tiroirs.get(caisse()?._id ?? "") ?? 0;

  // Sells from the real shelf, not from the stock that the device believes in, since a device out
  // of touch may not know of a delivery or a sale elsewhere. Gives undefined when nothing was
  // taken.
  async function commander(): Promise<string | undefined> {
    const articles = lire().produits.flatMap(({ _id: produitId, nom, prix, composition }) => {
      const articleId = `article:${nom}`;
      const [numero] = nom === "telephone" ? numeros : [];
      // With a serial number at hand, 0 or 1 phone is sold; other articles, or phones without a
      // number, go by 0 to 3. The shelf is the upper limit, so it can't fall below zero here.
      const qte = Math.min(rayon.get(articleId) ?? 0, tirer(numero ? 2 : 4));
      const vendu = { produitId, nom, prix, qte, composition, station: "bar" };
      return qte > 0 ? { ...vendu, series: numero ? [{ articleId, numero }] : undefined } : [];
    });
    if (!articles.length) return;
    const _id = tirerId("commande");
    const ids = { prefixe: tirerId("ligne") };
    const ouverture = ouvertureCommande("comptoir", par, 1, _id);
    await presser("ligne", () =>
      envoyerLignes({ _id, tableId: "comptoir" }, articles, par, {}, ids, ouverture),
    );
    // The shelf changes once the write has gone through, and once only, even if the button was
    // pressed twice.
    for (const { nom, qte, series } of articles) bouger(`article:${nom}`, -qte, numerosDe(series));
    const remise = tirerId("remise");
    if (tirer(4) === 0)
      await presser("remise", () => accorderRemise(_id, 101, "", par, par, undefined, remise));
    return _id;
  }

  async function annuler(commandeId = parmi(additionsEnCours(lire()))?._id ?? ""): Promise<void> {
    const ligne = parmi(lignesActives(lire(), commandeId));
    const id = tirerId("annulation");
    // A line of which something is already back is left alone; cancelling it would count those
    // goods again.
    if (!ligne || revenues.has(ligne._id)) return;
    await presser("annulation", () => annulerLigne(ligne, "", par, par, id));
    reprendre(ligne);
  }

  // The default also applies when undefined is passed: `vendre` with nothing to sell pays some
  // open bill instead. `part` divides what remains, rounded up, so 1,000 in 3 parts is 334.
  async function encaisser(commandeId = parmi(additionsEnCours(lire()))?._id, part = 1): Promise<void> {
    const session = caisse();
    const { reste } = totauxCommande(lire(), commandeId ?? "");
    if (!commandeId || !session || reste <= 0) return;
    // Cash stands twice in the list and so comes up half of the time.
    const mode = parmi(["especes", "especes", "carte", "ardoise"] as const) ?? "especes";
    const encaissement = encaissementEssai(commandeId, { _id: par, role: "gerant" } as Utilisateur, {
      ...{
        session,
        montant: Math.ceil(reste / part),
        moyen: { id: mode, mode, actif: true },
        reference: "R",
      },
      compte: mode === "ardoise" ? comptesClients(lire()).get(CLIENT) : undefined,
    });
    const verdict = validerEncaissement(encaissement);
    // A payment that the dialog would refuse is simply not made, and the books stay as they are.
    // `solder` has to try several times for this reason.
    if ("refus" in verdict || "plafond" in verdict) return;
    // Drawn outside the press, so that both runs belong to one attempt and the bill isn't paid
    // twice.
    const tentative = nouvelleTentative();
    await presser("paiement", () => enregistrerEncaissement(encaissement, verdict, tentative));
    // Cash goes into the drawer and credit onto the client's debt. A card payment changes neither.
    if (mode === "especes") especes(encaissement.montant);
    if (mode === "ardoise") ardoise += encaissement.montant;
  }

  /** What the customer brings back, or all that the bill was paid too much. */
  async function rendre(
    ticket = parmi(lire().tickets.filter(({ doublonDe }) => !doublonDe)),
    enTrop = false,
  ) {
    if (!ticket) return;
    const id = tirerId("retour");
    const { retournables, lignes } = retourPossible(lire(), ticket, id);
    // Either the articles or the overpayment, never both: the comparison keeps lines with the
    // prefix if `enTrop` is true, and those without it otherwise.
    const choisis = retournables.filter(({ ligne }) => ligne._id.startsWith("trop-percu:") === enTrop);
    // A line that has already come back, even in part, is asked for with quantity 0 and without
    // serial numbers, so that its goods aren't returned twice.
    const saisie = (mode: "especes" | "carte" | "avoir", clientId = ""): SaisieRetour => ({
      quantites: Object.fromEntries(
        choisis.map(({ ligne, possible }) => [ligne._id, revenues.has(ligne._id) ? 0 : possible]),
      ),
      series: Object.fromEntries(
        choisis.map(({ ligne }) => [
          ligne._id,
          revenues.has(ligne._id) ? [] : (ligne.series ?? []).map(({ numero }) => numero),
        ]),
      ),
      ...{ mode, clientId, remettreEnStock: true },
    });
    // Cash is tried when the drawer holds more than 100,000, a card otherwise, and then credit for
    // the client. The first form without a refusal is taken.
    const possible = [saisie(tiroir() > 100_000 ? "especes" : "carte"), saisie("avoir", CLIENT)].find(
      (essai) => !refusRetour(lire(), ticket, par, essai, id),
    );
    if (!possible) return;
    const acte = { id, motif: "", parId: par, valideParId: par };
    const { retour } = await presser("retour", () => enregistrerRetourTicket(lire(), ticket, possible, acte));
    // The books follow the return as it was written, with its own mode and amount, and not what
    // was asked for.
    if (retour.mode === "especes") especes(-retour.montant);
    if (retour.mode === "avoir") ardoise -= retour.montant;
    for (const { ligneId, qte } of retour.lignes) {
      const ligne = lignes.find(({ _id }) => _id === ligneId);
      if (ligne) reprendre(ligne, qte);
    }
  }

  /** The client pays what they owe, or in advance. */
  async function reglerArdoise(): Promise<void> {
    const session = caisse();
    // This is the debt as the device knows it. If it lags behind, the client may pay too much, and
    // `ardoise` goes below zero, as it does after an advance of 5,000 on no debt.
    const du = comptesClients(lire()).get(CLIENT)?.du ?? 0;
    if (!session) return;
    const id = tirerId("reglement");
    const nature = du > 0 ? undefined : "prepaiement";
    const recu = { clientId: CLIENT, montant: du > 0 ? du : 5_000, mode: "especes", nature } as const;
    await presser("reglement", () =>
      enregistrerReglement({ ...recu, caissierId: par, sessionId: session._id }, "", id),
    );
    especes(recu.montant);
    ardoise -= recu.montant;
  }

  async function mettreDeCote(): Promise<void> {
    const commandeId = await commander();
    if (!commandeId) return;
    const fiche = { commandeId, numero: "MC", mode: "retrait", client: { nom: "Paul" }, parId: par } as const;
    // Written without `presser`, so it meets no staged failure and needs the loading that follows
    // before `encaisser` can read it.
    await creerCommandeClient({ ...fiche, echeance: "2027-04-01" });
    await charger();
    await encaisser(commandeId, 3);
  }
  async function renoncer(): Promise<void> {
    const commandeId = parmi(misesDeCoteOuvertes(lire()))?.c.commandeId;
    if (!commandeId) return;
    const { argent, total } = acompteRecu(lire(), commandeId);
    // The deposit goes back in cash, so the drawer must hold it.
    if (argent > tiroir()) return;
    // Read before the cancellation, after which these lines would no longer be found as active.
    const lignes = lignesActives(lire(), commandeId);
    const ids = tirerIds();
    const annulation = {
      ...{ commandeId, reference: "MC", libelleAcompte: "", rendu: true, mode: "especes" as const },
      ...{ motif: "", motifLigne: String, parId: par, valideParId: par },
      apres: () => suivreEmporter(`commande_client:${commandeId}`, "annule", par),
    };
    await presser("retour", () => annulerAvecAcompte(annulation, ids));
    for (const ligne of lignes) reprendre(ligne);
    especes(-argent);
    // What wasn't paid in money had been put on the client's account. Of a deposit of 1,000 with
    // 600 in money, 600 leave the drawer and 400 leave the debt.
    ardoise -= total - argent;
  }

  async function depenser(): Promise<void> {
    const aPayer = parmi(depensesValideesAPayer(etatsDemandesAchat(lire())));
    const session = caisse();
    // Devices out of touch may each pay the same expense. The money then leaves both drawers, and
    // the books count it in both.
    if (!aPayer || !session || tiroir() < aPayer.montant) return;
    await presser("mouvement_caisse", () => payerDepenseDemandee(aPayer, session._id, par, ""));
    especes(-aPayer.montant);
  }

  /** What the day needs: goods are ordered, and expenses approved, that any till may pay. */
  async function prevoir(): Promise<void> {
    for (const motif of ["Gaz", "Glace"]) {
      const _id = tirerId("demande_achat");
      const demande = { nature: "depense", montant: 1_500, motif } as const;
      await presser("demande_achat", () => creerDemandeAchat(demande, par, _id));
      await presser("demande_achat_decision", () => deciderDemandeAchat({ _id }, "validee", par));
      const bon = tirerId("bon");
      // Orders 4 to 12 pieces of each article.
      const lignes = ARTICLES.map((nom) => ({
        ...{ articleId: `article:${nom}`, quantite: 4 + tirer(9) },
        cout: PRIX[nom] / 3,
      }));
      await presser("bon", () => creerBonCommande({ fournisseur: "Dépôt", lignes }, par, bon));
      await presser("bon_envoi", () => marquerBonEnvoye({ _id: bon, numero: "" }, "autre", par));
    }
  }

  async function recevoir(): Promise<void> {
    const bon = parmi(bonsAttendus(lire()));
    if (!bon) return;
    // The delivery differs from the order by -2 to 2 pieces: 4 expected may be 2 to 6 received.
    // What `lignesRecues` keeps of these lines is both written and put on the shelf, so the two
    // can't differ.
    const lignes = valeursReception(bon).lignes.map((ligne) => ({
      ...ligne,
      quantite: (ligne.quantite ?? 1) + tirer(5) - 2,
      series: [`SN${suivant().toUpperCase()}`],
    }));
    const recues = lignesRecues(lignes).map(({ mouvement }) => mouvement);
    if (!recues.length) return;
    const cle = nouvelId();
    // The supplier is spelled in three ways: "Dépôt" on orders and invoices, " dépôt " here, and
    // "DEPOT" on payments. They make up one account only if case, accents and outer spaces don't
    // count.
    const reception = { lignes: recues, fournisseur: " dépôt ", bonId: bon.bon._id };
    await presser("mouvement", () => enregistrerReception(reception, [], par, cle));
    for (const { articleId, quantite, series } of recues) bouger(articleId, quantite, series);
  }

  async function payerFournisseur(): Promise<void> {
    const cle = nouvelId();
    const livraison = parmi(livraisonsDe("Dépôt"));
    // A delivery that is still listed gets its invoice and nothing is paid this time. A third of
    // the debt, rounded up, is paid when none is listed.
    if (livraison) {
      const { montant, receptionId } = facturer(livraison.mouvement._id);
      const facture = { fournisseur: "Dépôt", montant, date: jourCourant(), receptionId };
      await presser("facture_fournisseur", () => enregistrerFactureFournisseur(facture, par, cle));
      return;
    }
    const session = caisse();
    const [compte] = comptesFournisseurs(lire(), jourCourant());
    const mode = parmi(["especes", "banque"] as const) ?? "banque";
    const montant = Math.ceil((compte?.du ?? 0) / 3);
    const reglement = { fournisseur: "DEPOT", montant, mode, reference: "" };
    if (!session || Object.values(refusReglement(reglement, tiroir())).some(Boolean)) return;
    const tenue = { sessionId: session._id, valideParId: par };
    await presser("reglement_fournisseur", () => reglerFournisseur(reglement, par, tenue, cle));
    if (mode === "especes") especes(-reglement.montant);
  }

  async function rendreAuDepot(): Promise<void> {
    const cle = nouvelId();
    const nom = parmi(ARTICLES) ?? "lait";
    const series = nom === "telephone" ? ([...numeros][0] ?? "") : "";
    const lignes = [{ cle: "", articleId: `article:${nom}`, quantite: 1, series }];
    const retour = { fournisseur: "Dépôt", lignes, avoir: undefined, motif: "" };
    // The piece must really be on the shelf, and the form must raise no objection.
    if (!rayon.get(`article:${nom}`) || Object.values(verifierRetourFournisseur(retour, cle)).some(Boolean))
      return;
    await presser("mouvement", () => rendreAuFournisseur(retour, par, cle));
    bouger(`article:${nom}`, -1, series ? [series] : []);
  }

  const vendre = async () => encaisser(await commander(), 1 + tirer(2));
  // Repetition sets the odds: of 18 entries, 3 are sales that are paid at once, so one act in six
  // is such a sale.
  const GESTES: readonly (() => Promise<unknown>)[] = [
    ...[vendre, vendre, vendre, commander, mettreDeCote, renoncer, reglerArdoise, depenser, depenser],
    ...[recevoir, recevoir, payerFournisseur, payerFournisseur, rendreAuDepot],
    ...[() => encaisser(), () => encaisser(), () => annuler(), () => rendre()],
  ];

  // Moves the clock by 1 to 9 minutes. A day has 4 × 3 × 6 = 72 acts, at most 648 minutes, so one
  // that starts at 08:00 is over before 19:00 UTC.
  const avancer = () => vi.setSystemTime(Date.now() + (1 + tirer(9)) * MINUTE);

  /** What the application does once a replication has brought something. */
  async function joindre(appareils: readonly AppareilEssai[]) {
    // What each device knew before the exchange. The tickets and cash movements in it are compared
    // afterwards with those that are left.
    const avant = new Map<AppareilEssai, Collections>();
    for (const appareil of appareils) {
      await asseoir(appareil);
      avant.set(appareil, lire());
    }
    await repliquerAppareils(appareils);
    for (const appareil of appareils) {
      await asseoir(appareil);
      const { tickets = [], mouvementsCaisse = [] } = avant.get(appareil) ?? {};
      await classerTicketsEvinces(tickets, lire());
      await classerMouvementsEvinces(mouvementsCaisse, lire().mouvementsCaisse);
    }
    // Carries what the sorting has just written to the others. The loaded data are older than this
    // exchange, so `asseoir` has to follow before anything is read.
    await repliquerAppareils(appareils);
  }

  /** All that is owed on either side is paid before the last till closes. */
  async function solder() {
    // One accepted payment settles the whole rest, but a mode drawn by chance may be refused,
    // hence up to nine tries.
    for (const { _id } of additionsEnCours(lire()))
      for (let essai = 0; essai < 9 && totauxCommande(lire(), _id).reste > 0; essai++) await encaisser(_id);
    for (const { _id } of additionsEnCours(lire()))
      await presser("cloture", () => cloturerAvecTicket(lire(), _id, par));
    // Comes after paying and closing, so that those payments count too. A bill without a ticket
    // gets one first, because a return needs a ticket to refer to.
    for (const { commandeId } of additionsTropPayees(lire(), lire().paiements)) {
      const connu = ticketDeCommande(lire().tickets, commandeId).ticket;
      await rendre(
        connu ?? (await presser("ticket", () => cloturerAvecTicket(lire(), commandeId, par))),
        true,
      );
    }
  }

  // These are the live collections, not copies, so they go on changing with each day.
  return {
    ...{ rayon, numeros, tiroirs, asseoir, lire },
    // A function, because `ardoise` is a plain number that is reassigned; handing out its value
    // would freeze it at zero.
    du: () => new Map([[CLIENT, ardoise]]),

    async passerJournee(derniere: boolean) {
      for (const appareil of APPAREILS) {
        await asseoir(appareil);
        const id = tirerId("session");
        await presser("session", () => ouvrirSession(par, 20_000, {}, id));
        // The opening float belongs to the drawer from the start, under the id that was just
        // drawn.
        especes(20_000, id);
      }
      await asseoir("caisse");
      const fiche = { nom: "Inès", telephone: "", note: "", plafond: 0 };
      // Created on one device and only once; the others learn of the client through the first
      // exchange.
      if (!lire().clients.length) await creerClient(fiche, par, CLIENT);
      await prevoir();
      await recevoir();
      await joindre(APPAREILS);
      for (let tour = 0; tour < 4; tour++) {
        for (const appareil of APPAREILS) {
          await asseoir(appareil);
          for (let geste = 0; geste < 6; geste++) {
            avancer();
            await parmi(GESTES)?.();
          }
        }
        // One of them stays out of touch.
        await joindre(APPAREILS.filter((_, rang) => rang !== tour % 4));
      }
      await joindre(APPAREILS);
      await asseoir("caisse");
      // Has to run while the till is still open, since `encaisser` does nothing without a session.
      if (derniere) await solder();
      for (const appareil of APPAREILS) {
        await asseoir(appareil);
        const session = caisse();
        // The real content of the drawer is given as the count, so a gap can only come from the
        // application's own reckoning.
        if (session) await fermerSession(session._id, tiroir(), par);
      }
      // The till needs the closings of the other devices before it draws up the report.
      await joindre(APPAREILS);
      await asseoir("caisse");
      avancer();
      // Worked out once, outside the press, so that a second run writes the same figures.
      const chiffres = calculerRapportZ(lire(), {
        ...{ maintenant: horodatage(), debutService: debutJourneeCourante().toISOString() },
        ...{ fiscalite: reglagesEtablissement().fiscalite, ouvertes: resumeAdditionsOuvertes(lire()) },
      });
      await presser("rapport_z", () => enregistrerRapportZ(chiffres, jourCommercial(), par));
      const refus = await presser("cloture_journee", () =>
        cloturerCommeSaisi(jourCommercial(), { note: "" }, par),
      );
      // A refusal comes back as a value and not as an error; without this line the days would go
      // on over one that is still open.
      if (refus) throw new Error(`The day can't be closed: ${refus}.`);
      await joindre(APPAREILS);
      // Sets 08:00 UTC on the day after the business day, however long the acts took.
      vi.setSystemTime(Date.parse(`${jourCommercial()}T08:00:00.000Z`) + 24 * 60 * MINUTE);
    },
  };
}
