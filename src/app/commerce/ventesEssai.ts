/** For tests: what customers do at a till. */

import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { IdDe } from "@/core/data/documents/commun";
import type { Commande, Retour } from "@/core/data/documents/ventes";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexer, indexerParId } from "@/core/data/listes";
import { charger } from "@/core/data/magasin";
import { encaissementEssai } from "@/dialogs/payments/encaissementEssai";
import {
  type Encaissement,
  enregistrerEncaissement,
  nouvelleTentative,
  validerEncaissement,
} from "@/dialogs/payments/enregistrerEncaissement";
import {
  type AnnulationAcompte,
  acompteRecu,
  annulerAvecAcompte,
  tirerIds,
} from "@/dialogs/till/annulerAvecAcompte";
import {
  enregistrerRetourTicket,
  refusRetour,
  retourPossible,
  type SaisieRetour,
} from "@/dialogs/till/enregistrerRetourTicket";
import { dossierEnCours } from "@/domain/bookings/commandesAutresModules";
import { comptesClients } from "@/domain/customers/comptesClients";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { misesDeCoteOuvertes } from "@/domain/orders/commandesClients";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { idRevendue } from "@/domain/orders/lignesVendues";
import { estPartDe } from "@/domain/orders/retours";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { additionsTropPayees } from "@/domain/orders/tropPercu";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { enregistrerReglement } from "@/writers/customers/clients";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { creerCommandeClient, ouvertureCommande, suivreEmporter } from "@/writers/orders/commandes";
import { annulerLigne, envoyerLignes } from "@/writers/orders/lignes";
import { accorderRemise } from "@/writers/orders/remises";
import { ASSUREUR, CLIENT, type CommerceEssai } from "./commerceEssai";

/** By the amount: no chance decides, so that the days stay those of their seed. */
const carteOuTelephone = (montant: number) => (montant % 2 ? "momo" : "carte");

/**
 * Most steps work in two halves: a write through presser, then the same effect noted in the
 * counters of commerce, such as cash, debts and shelves. A new step has to do both, or the
 * counters drift from the records.
 */
export function ventesEssai(commerce: CommerceEssai) {
  const { tirer, parmi, presser, lire, qui, caisse, tiroir, especes, virer, crediter, devoir } = commerce;
  const { rayon, numeros, revenues, bouger, numerosDe, apporter, reprendre } = commerce;

  /** A new order, or what comes on top of one. */
  async function commander(suivie?: Commande): Promise<string | undefined> {
    // The shelf is keyed by article name, so a product without an entry there, such as a service
    // or a package, is never drawn here.
    const enRayon = lire().produits.filter(({ nom }) => rayon.has(`article:${nom}`));
    const articles = enRayon.flatMap(({ _id: produitId, nom, prix, composition }) => {
      const articleId = `article:${nom}`;
      const [numero] = nom === "telephone" ? numeros : [];
      // Never more than the shelf holds: 2 left and a draw of 3 gives 2. The line carries a single
      // number for a phone, hence its smaller draw. A quantity of 0 drops the article, and an
      // order left with none isn't written.
      const qte = Math.min(rayon.get(articleId) ?? 0, tirer(numero ? 2 : 4));
      const vendu = { produitId, nom, prix, qte, composition, station: "bar" };
      return qte > 0 ? { ...vendu, series: numero ? [{ articleId, numero }] : undefined } : [];
    });
    if (!articles.length) return;
    const _id = (suivie?._id as IdDe<"commande"> | undefined) ?? tirerId("commande");
    const { tableId } = suivie ?? { tableId: "comptoir" };
    const ids = { prefixe: tirerId("ligne") };
    // An order that is being added to already exists, so only a new one sends its opening with the
    // lines.
    const ouverture = suivie ? undefined : ouvertureCommande({ tableId, numero: 1, parId: qui() }, _id);
    await presser("ligne", () =>
      envoyerLignes({ _id, tableId }, articles, { parId: qui(), ...ids }, ouverture),
    );
    // What a table is served is seen to leave the shelf elsewhere.
    if (tableId === "comptoir")
      for (const { nom, qte, series } of articles) bouger(`article:${nom}`, -qte, numerosDe(series));
    // Additions stop here: only a new order may get the discount of 101, on a draw of 0.
    if (suivie) return _id;
    const remise = tirerId("remise");
    if (tirer(4) === 0)
      await presser("remise", () =>
        accorderRemise(
          { commandeId: _id, montant: 101, motif: "", parId: qui(), valideParId: qui() },
          remise,
        ),
      );
    return _id;
  }

  // Cancels one active line of the bill given, or of an open one.
  async function annuler(commandeId = parmi(additionsEnCours(lire()))?._id ?? ""): Promise<void> {
    const ligne = parmi(lignesActives(lire(), commandeId));
    const id = tirerId("annulation");
    // A line in revenues has already been counted as back. Cancelling it again would put its
    // articles on the shelf twice.
    if (!ligne || revenues.has(ligne._id)) return;
    await presser("annulation", () =>
      annulerLigne(ligne, { motif: "", parId: qui(), valideParId: qui() }, id),
    );
    reprendre(ligne);
  }

  // Takes one payment: the balance divided by part and rounded up, so 10,000 in 3 parts asks for
  // 3,334. A missing or undefined commandeId doesn't mean "nothing": the default then draws an
  // open bill. Callers that want one bill must check the id first.
  async function encaisser(
    commandeId = parmi(additionsEnCours(lire()))?._id,
    part = 1,
    choix: Pick<Encaissement, "clientFidele" | "pourboire"> = {},
  ): Promise<void> {
    const session = caisse();
    const { reste } = totauxCommande(lire(), commandeId ?? "");
    // Returns without a sign when there is no bill, no open till or nothing left. Callers that
    // need the bill settled must look at the balance again and limit their tries.
    if (!commandeId || !session || reste <= 0) return;
    const { net } = totauxCommande(lire(), commandeId);
    // Cash is listed twice to come up more often. Card or phone depends on whether the net is odd,
    // not on the part being paid, so parts of a bill with an unchanged net go the same way.
    const choisi = parmi(["especes", "especes", "carte", "ardoise"] as const) ?? "especes";
    const mode = choisi === "carte" ? carteOuTelephone(net) : choisi;
    const connue = lire().paiements.some((paiement) => paiement.commandeId === commandeId);
    const reserve = dossierEnCours(lire(), commandeId);
    // An insurer steps in only on the first payment of a bill that isn't a booking. It covers 70%
    // of the net and part is ignored: of 10,000 it owes 7,000, and the 3,000 left falls to a later
    // payment, where connue rules the insurer out.
    const assureur =
      mode === "ardoise" && !connue && !reserve && tirer(2) === 0
        ? { assureurId: ASSUREUR, assure: "Ines", taux: 70, base: net }
        : undefined;
    const clientId = assureur ? ASSUREUR : CLIENT;
    const encaissement = encaissementEssai(
      commandeId,
      { _id: qui(), role: "gerant" } as Partial<Utilisateur> as Utilisateur,
      {
        session,
        montant: assureur ? Math.round(net * 0.7) : Math.ceil(reste / part),
        assureur,
        moyen: { id: mode, mode, actif: true },
        operateur: "mtn",
        reference: "R",
        // The counter takes an advance on a booking, it doesn't end it.
        versement: reserve ? { ouverte: true } : undefined,
        compte: mode === "ardoise" ? comptesClients(lire()).get(clientId) : undefined,
        ...choix,
      },
    );
    const verdict = validerEncaissement(encaissement);
    // Refused or over the limit: nothing is written, so nothing may be counted either.
    if ("refus" in verdict || "plafond" in verdict) return;
    // Made outside the callback, so that pressing again would repeat this attempt instead of
    // starting another.
    const tentative = nouvelleTentative();
    await presser("paiement", () => enregistrerEncaissement(encaissement, verdict, tentative));
    // A tip counts as cash whatever way the bill itself is paid, and comes on top of the amount
    // below.
    if (choix.pourboire) especes(choix.pourboire.montant);
    if (mode === "especes") especes(encaissement.montant);
    if (mode === "carte") crediter("carte", encaissement.montant);
    if (mode === "momo") crediter("mtn", encaissement.montant);
    // The debt goes to whoever was charged: the insurer for its share, otherwise the client.
    if (mode === "ardoise") devoir(encaissement.montant, clientId);
  }

  // Undoes in the counters what a return gave back. Card refunds leave the bank account, although
  // card payments are credited to "carte"; phone refunds leave the same "mtn" account they came
  // into.
  const remettre = ({ mode, montant, clientId }: Retour) => {
    if (mode === "especes") especes(-montant);
    if (mode === "carte") virer("banque", -montant);
    if (mode === "momo") virer("mtn", -montant);
    if (mode === "avoir") devoir(-montant, clientId);
  };

  /** What the customer brings back, or all that the bill was paid too much. */
  async function rendre(
    ticket = parmi(lire().tickets.filter(({ doublonDe }) => !doublonDe)),
    enTrop = false,
  ) {
    if (!ticket) return;
    const id = tirerId("retour");
    const { retournables, lignes } = retourPossible(lire(), ticket, id);
    // Overpayments appear among the returnable lines under their own prefix. The comparison with
    // enTrop keeps one kind or the other, never both in a single return.
    const choisis = retournables.filter(({ ligne }) => ligne._id.startsWith("trop-percu:") === enTrop);
    // Lines already in revenues are entered with a quantity of 0 and no numbers, so the same
    // article isn't returned twice.
    const saisie = (mode: "especes" | "carte" | "momo" | "avoir", clientId = ""): SaisieRetour => ({
      quantites: Object.fromEntries(
        choisis.map(({ ligne, possible }) => [ligne._id, revenues.has(ligne._id) ? 0 : possible]),
      ),
      series: Object.fromEntries(
        choisis.map(({ ligne }) => [
          ligne._id,
          revenues.has(ligne._id) ? [] : (ligne.series ?? []).map(({ numero }) => numero),
        ]),
      ),
      mode,
      operateur: "mtn",
      clientId,
      remettreEnStock: true,
    });
    // Tries two ways in order and keeps the first that isn't refused. Money comes first: cash if
    // the drawer holds more than 100,000, otherwise card or phone by the ticket's net. Then comes
    // a credit for the client. If both are refused, nothing is returned.
    const possible = [
      saisie(tiroir() > 100_000 ? "especes" : carteOuTelephone(ticket.net)),
      saisie("avoir", CLIENT),
    ].find((essai) => !refusRetour(lire(), ticket, essai, { parId: qui(), id }));
    if (!possible) return;
    const acte = { id, motif: "", parId: qui(), valideParId: qui() };
    await presser("retour", () => enregistrerRetourTicket(lire(), ticket, possible, acte));
    const retour = indexerParId(lire().retours).get(id);
    // The counters below are built on this record, so a return that wrote nothing must stop the
    // test here.
    if (!retour) throw new Error("The return left nothing.");
    // A return may be recorded in several parts, each with its own way of paying back, so each is
    // undone separately.
    for (const un of lire().retours) if (un === retour || estPartDe(un, id)) remettre(un);
    for (const { ligneId, qte } of retour.lignes) {
      const ligne = lignes.find(({ _id }) => _id === ligneId);
      if (!ligne) continue;
      // Numbers come back only for a line that wasn't already back. The test stands before
      // reprendre, which is handed the same line.
      if (!revenues.has(ligneId)) apporter(ligne.series);
      reprendre(ligne, qte);
    }
  }

  /** The client pays what they owe, or a part of it, or in advance. */
  async function reglerArdoise(part = 1): Promise<void> {
    const session = caisse();
    const du = comptesClients(lire()).get(CLIENT)?.du ?? 0;
    if (!session) return;
    const id = tirerId("reglement");
    const nature = du > 0 ? undefined : "prepaiement";
    // With a debt, part divides it and rounds up: 1,001 in 2 parts is 501. With none, or with
    // credit, 5,000 is paid ahead, and devoir lowers the balance by that much in both cases.
    const recu = {
      clientId: CLIENT,
      montant: du > 0 ? Math.ceil(du / part) : 5_000,
      mode: "especes",
      nature,
    } as const;
    await presser("reglement", () =>
      enregistrerReglement({ ...recu, caissierId: qui(), sessionId: session._id }, "", id),
    );
    especes(recu.montant);
    devoir(-recu.montant);
  }

  // Sets an order aside for pickup and takes a third of its price. Empty shelves give no order,
  // and it stops there.
  async function mettreDeCote(): Promise<void> {
    const commandeId = await commander();
    if (!commandeId) return;
    const fiche = {
      commandeId,
      numero: "MC",
      mode: "retrait",
      client: { nom: "Paul" },
      parId: qui(),
    } as const;
    await creerCommandeClient({ ...fiche, echeance: "2027-05-01" });
    // The record above is written directly, not through presser, so the store is loaded again
    // before the payment reads it.
    await charger();
    await encaisser(commandeId, 3);
  }

  /** An order is given up; its deposit goes back, or stays. What a power cut leaves undone comes with the next try. */
  async function abandonner(
    commandeId: string,
    champs: Pick<AnnulationAcompte, "reference" | "rendu" | "apres">,
  ): Promise<void> {
    // Read before the cancellation, because afterwards these lines may no longer be active and
    // couldn't be put back on the shelf.
    const lignes = lignesActives(lire(), commandeId);
    // Another till, out of touch, has taken them back and the customer has their money.
    if (lignes.some(({ _id }) => revenues.has(_id))) return;
    // A deposit can't be handed back from a drawer that holds less, so the order is then left as
    // it is.
    if (champs.rendu && acompteRecu(lire(), commandeId).argent > tiroir()) return;
    const retours = () => indexer(lire().retours, "commandeId").get(commandeId) ?? [];
    // Ids of the returns this bill already had, so that only the new ones are taken out of the
    // counters at the end.
    const avant = new Set(retours().map(({ _id }) => _id));
    const annulation = {
      ...champs,
      commandeId,
      libelleAcompte: "",
      mode: "especes" as const,
      motif: "",
      motifLigne: String,
      parId: qui(),
      valideParId: qui(),
    };
    // Draws fresh ids for each try, so a second one doesn't reuse those of the first.
    const annuler = () => {
      const ids = tirerIds();
      return presser("retour", () => annulerAvecAcompte(annulation, ids));
    };
    const annulerTout = async () => {
      await annuler();
      // The power went after the first of its returns.
      if (champs.rendu && acompteRecu(lire(), commandeId).total > 0) await annuler();
    };
    // Runs even if the cancellation throws, and goes by what was recorded, not by what was asked:
    // only lines with a cancellation return to the shelf and only new returns move money. A
    // half-finished try therefore stays balanced.
    await annulerTout().finally(() => {
      const annulees = indexer(lire().annulations, "ligneId");
      for (const ligne of lignes) if (annulees.has(ligne._id)) reprendre(ligne);
      for (const retour of retours()) if (!avant.has(retour._id)) remettre(retour);
    });
  }

  // Gives up an order set aside. Its deposit is returned unless the draw is 0, and apres marks the
  // record as cancelled.
  async function renoncer(): Promise<void> {
    const commandeId = parmi(misesDeCoteOuvertes(lire()))?.c.commandeId;
    const apres = () => suivreEmporter(`commande_client:${commandeId}`, "annule", qui());
    if (commandeId) await abandonner(commandeId, { reference: "MC", rendu: tirer(3) > 0, apres });
  }

  const parties = new Set<string>();
  /** Customers had left with articles of an order that another device gave up. */
  function constater(): void {
    // Each line is remembered in parties, so repeated calls take its articles off the shelf once
    // only.
    for (const { _id, conso = [], series } of lire().lignes) {
      if (!_id.endsWith(idRevendue("")) || parties.has(_id)) continue;
      parties.add(_id);
      for (const { articleId, quantite } of conso) bouger(articleId, -quantite, numerosDe(series));
    }
  }

  // When the shelves yield no order, encaisser gets undefined and collects on an open bill
  // instead.
  const vendre = async () => encaisser(await commander(), 1 + tirer(2));

  /** All that is owed on either side is paid before the last till closes. */
  async function solder() {
    // The order matters: bills are paid, then closed, and only then is the excess given back,
    // since a refund needs a ticket. The balance is checked before each of at most nine tries, as
    // one payment may cover a part or be refused.
    for (const { _id } of additionsEnCours(lire()))
      for (let essai = 0; essai < 9 && totauxCommande(lire(), _id).reste > 0; essai++) await encaisser(_id);
    for (const { _id } of additionsEnCours(lire()))
      await presser("cloture", () => cloturerAvecTicket(lire(), _id, qui()));
    for (const { commandeId } of additionsTropPayees(lire(), lire().paiements)) {
      const connu = () => ticketDeCommande(lire().tickets, commandeId).ticket;
      // Uses the ticket the bill already has, or closes the bill to issue one. If presser returns
      // none, the tickets are read again in case it was written all the same.
      const emis = connu() ?? (await presser("ticket", () => cloturerAvecTicket(lire(), commandeId, qui())));
      await rendre(emis ?? connu(), true);
    }
  }

  return {
    vendre,
    commander,
    encaisser,
    annuler,
    rendre,
    reglerArdoise,
    mettreDeCote,
    renoncer,
    abandonner,
    constater,
    solder,
  };
}
