/*
 * Writes the commercial side of a demonstration history: bills, payments, tabs, loyalty, returns
 * and cash movements. A bill lives as a Note, opened by commander, filled by ajouter, paid by
 * encaisser and ended by solder; vendre runs that path in one go for the counter. Each step adds
 * documents and, for most of them, a journal entry, while the Note keeps the working view from
 * which the amount due is computed. Client debts and points are held in memory beside the
 * documents, so payments and settlements have to go through these methods to stay in step.
 */
import type { MouvementCaisse, Session } from "@/core/data/documents/caisse";
import { cleId, type ModePaiement } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type {
  Annulation,
  ArticleCommande,
  Client,
  Cloture,
  Commande,
  Etat,
  Fidelite,
  Ligne,
  Paiement,
  Reglement,
  Remise,
  Retour,
  Ticket,
} from "@/core/data/documents/ventes";
import { sommeDe, sommeMontants } from "@/core/data/listes";
import { operateursMomoPays } from "@/core/settings/operateurs";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { compositionMultipliee } from "@/domain/catalogue/options";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { construireLignes } from "@/domain/orders/construireLignes";
import { contenuTicket } from "@/domain/orders/contenuTicket";
import { sePrepare } from "@/domain/orders/etatsLignes";
import { montantsSuggeres } from "@/domain/payments/modesPaiement";
import { bilanSession } from "@/domain/till/bilanSession";
import { entreeReglement } from "@/writers/customers/clients";
import { entreeOuverture } from "@/writers/orders/commandes";
import { entreeAnnulation, entreeLignes } from "@/writers/orders/lignes";
import { entreePaiement } from "@/writers/orders/paiements";
import { entreeRemise } from "@/writers/orders/remises";
import { entreeMouvementCaisse, entreeRetour } from "@/writers/till/caisse";
import { Etal } from "./etal";
import { tirerEntier, tirerParmi, tirerPondere } from "./generateurAleatoire";
import type { Champs } from "./metier";

/** A bill as the history writes it, open until its ticket. */
export interface Note {
  commande: Commande;
  /**
   * Lines still owed: annuler takes a line out of here while its document stays in the history.
   */
  lignes: Ligne[];
  remises: Remise[];
  paiements: Paiement[];
  /** Name of its table on the ticket; empty for a counter sale. */
  table: string;
}

/**
 * Discounts larger than the lines bring the total to 0, not below.
 */
const totalNote = ({ lignes, remises }: Pick<Note, "lignes" | "remises">): number =>
  Math.max(0, sommeDe(lignes, montantLigne) - sommeMontants(remises));
/**
 * What is still due. Lines of 5000 with a 500 discount and 2000 paid leave 2500; paying too much
 * makes it negative.
 */
export const resteNote = (note: Note): number => totalNote(note) - sommeMontants(note.paiements);

/**
 * The key is given without its demo- prefix, which commander adds. Without a table, the bill
 * belongs to the counter.
 */
interface Commander {
  cle: string;
  articles: readonly ArticleCommande[];
  tableId?: string;
  table?: string;
  /** Of a further bill of the table. */
  numero?: number;
  parId?: IdPersonne;
}

/**
 * The mode may be left out, and encaisser then takes cash.
 */
interface Regler extends Champs<Paiement> {
  mode?: ModePaiement;
}

/**
 * Tells what people bought, owed and paid: bills, tabs and cash are put down as the application's own writers would
 * have, with its rules for lines and tickets.
 */
export class Chronique extends Etal {
  /** The till of the day. */
  session?: Session;
  /**
   * Keyed by full id, such as client:demo-x, and not by the short key that client() takes.
   */
  readonly #clients = new Map<string, Client>();
  /** What each client owes, credit below 0, and their loyalty points. */
  readonly #comptes = new Map<string, { du: number; points: number }>();
  /**
   * Number of tickets issued so far; solder raises it before use, so numbering starts at 1.
   */
  #tickets = 0;

  /**
   * Throws for a client not yet registered, so a story that names someone too early stops there.
   */
  client(cle: string): Client {
    const client = this.#clients.get(`client:demo-${cle}`);
    if (!client) throw new Error(`The demonstration knows no client "${cle}".`);
    return client;
  }

  /** Name, phone and account, as bookings and quotes keep them. */
  blocClient(cle: string) {
    const { _id: clientId, nom, telephone } = this.client(cle);
    return { nom, ...(telephone && { telephone }), clientId };
  }

  /**
   * Has to come before any use of the client, since the account is opened here, at zero. The
   * ceiling is 0 unless given, so a tab then needs the manager's approval from the first amount.
   */
  inscrireClient(cle: string, le: string, champs: Champs<Client> & { nom: string }): Client {
    const fiche = { telephone: "", note: "", plafond: 0, ...champs, parId: this.gerant };
    const client = this.noter<Client>("client", `demo-${cle}`, le, fiche);
    this.#clients.set(client._id, client);
    this.#comptes.set(client._id, { du: 0, points: 0 });
    return client;
  }

  /**
   * Returns the live account, which callers change in place. The cast assumes a registered client:
   * another id gives undefined.
   */
  compte(clientId: string): { du: number; points: number } {
    return this.#comptes.get(clientId) as { du: number; points: number };
  }

  /** Opens a bill with its first articles. */
  commander(le: string, { cle, articles, tableId = TABLE_COMPTOIR, table = "", ...choix }: Commander): Note {
    const { numero, parId: serveurId = this.caissier } = choix;
    const commande = this.noter<Commande>("commande", `demo-${cle}`, le, { tableId, serveurId, numero });
    this.journal(le, entreeOuverture(commande));
    const note: Note = { commande, lignes: [], remises: [], paiements: [], table };
    // The first articles are dated slightly after the opening, which keeps the two in order when
    // sorted by time.
    this.ajouter(note, this.apres(le, 20), articles, serveurId);
    return note;
  }

  ajouter(note: Note, creeLe: string, articles: readonly ArticleCommande[], parId: IdPersonne): Ligne[] {
    const { _id: commandeId, tableId } = note.commande;
    const cle = cleId(commandeId);
    let rang = note.lignes.filter(({ parentId }) => !parentId).length;
    const idLigne = () => `ligne:${cle}:${String(++rang).padStart(2, "0")}`;
    // One article may give several lines, an option or part being tied to its main line by
    // parentId. Each line asks idLigne for its id when it needs a new rank.
    const lignes = articles.flatMap((article) =>
      construireLignes(article, { commandeId, tableId, parId, creeLe, idLigne }),
    );
    // The documents and the note share the same line objects, so a later change to a line, such as
    // naming its lots, shows in both.
    this.documents.push(...lignes);
    note.lignes.push(...lignes);
    this.sortir(creeLe, lignes);
    this.journal(creeLe, entreeLignes(parId, articles));
    return lignes;
  }

  /** A dish or a drink goes through its station; a fee has none. */
  preparer(
    ligne: Ligne,
    parId: IdPersonne,
    moments: Readonly<Partial<Record<Etat["statut"], string>>>,
  ): void {
    if (!sePrepare(ligne)) return;
    // The status is part of the key, giving one document per line and status. The moments passed
    // in should follow the order of preparation.
    for (const [statut, le] of Object.entries(moments) as [Etat["statut"], string][])
      this.noter<Etat>("etat", `${ligne._id}:${statut}`, le, { ligneId: ligne._id, statut, parId });
  }

  annuler(note: Note, ligne: Ligne, le: string, motif: string): void {
    const champs = { ligneId: ligne._id, commandeId: note.commande._id, motif };
    const parId = note.commande.serveurId;
    this.noter<Annulation>("annulation", this.cle(), le, {
      ...champs,
      parId,
      valideParId: this.gerant,
    });
    this.journal(le, entreeAnnulation(ligne, { motif, parId }));
    // Lines attached to the cancelled one go with it, so neither the total nor the ticket counts
    // them. The line documents remain, and the cancellation refers to the main one.
    note.lignes = note.lignes.filter(({ _id, parentId }) => _id !== ligne._id && parentId !== ligne._id);
  }

  remettre(
    note: Note,
    le: string,
    montant: number,
    motif: string,
    { cle = this.cle(), ...champs }: Champs<Remise> & { cle?: string } = {},
  ): void {
    const commandeId = note.commande._id;
    // Given fields come last and may replace the people named here; the journal entry still names
    // the cashier.
    const remise = {
      commandeId,
      montant,
      motif,
      parId: this.caissier,
      valideParId: this.gerant,
      ...champs,
    };
    note.remises.push(this.noter<Remise>("remise", cle, le, remise as object));
    this.journal(le, entreeRemise({ montant, motif, parId: this.caissier }));
  }

  /** How a customer pays: mostly cash, often by phone, sometimes by card. */
  modeHabituel(): Regler {
    // The weights add up to 100, so they read as percentages.
    const mode = tirerPondere(this.tirer, ["especes", "momo", "carte"] as const, (un) =>
      un === "especes" ? 62 : un === "momo" ? 31 : 7,
    );
    return { mode, ...this.preuve(mode) };
  }

  /** What the cashier notes of a payment that isn't in cash. */
  preuve(mode: ModePaiement): Pick<Paiement, "reference" | "operateur"> {
    // Cash and tabs leave no outside reference to note.
    if (mode === "especes" || mode === "ardoise") return {};
    // Bounds for a number of exactly n digits without a leading zero: n = 6 runs from 100000 to
    // 999999.
    const chiffres = (n: number) => String(tirerEntier(this.tirer, 10 ** (n - 1), 10 ** n - 1));
    if (mode === "momo") {
      // If the country has no mobile operator listed, the reference is noted without one.
      const operateurs = operateursMomoPays(this.catalogue.parametres.parametres?.pays ?? "CM");
      const operateur = operateurs.length ? tirerParmi(this.tirer, operateurs) : undefined;
      return { reference: `MP${chiffres(9)}`, ...(operateur && { operateur }) };
    }
    // Modes other than cash, tab, mobile money and card get a transfer reference.
    return { reference: mode === "carte" ? chiffres(6) : `VIR-${chiffres(6)}` };
  }

  encaisser(note: Note, le: string, reglement: Regler = this.modeHabituel()): Paiement {
    // Without an amount, the payment covers what the bill still owes; a smaller one allows it to
    // be split.
    const { mode = "especes", montant = resteNote(note), ...champs } = reglement;
    // The customer hands over the exact amount or one of the first two suggested sums. Other modes
    // keep 0, which leaves recu and rendu out of the document.
    const remis =
      mode === "especes" ? tirerParmi(this.tirer, [montant, ...montantsSuggeres(montant).slice(0, 2)]) : 0;
    // An account is touched only by a payment on the tab that names its client.
    const compte = mode === "ardoise" && champs.clientId ? this.compte(champs.clientId) : undefined;
    const client = champs.clientId && this.#clients.get(champs.clientId);
    // Compared before the debt is raised. With 8000 owed, a ceiling of 10000 and 3000 more, 11000
    // is over and the manager is named as approving. Amounts paid in advance and clients with an
    // insurer are exempt.
    const horsPlafond =
      compte && client && !champs.prepaye && !client.assureur && compte.du + montant > client.plafond;
    // Paying 4300 with a 5000 note records 5000 received and 700 given back.
    const paiement = this.noter<Paiement>("paiement", this.cle(), le, {
      commandeId: note.commande._id,
      montant,
      mode,
      caissierId: this.caissier,
      sessionId: this.session?._id,
      ...champs,
      ...(horsPlafond && { valideParId: this.gerant }),
      ...(remis && { recu: remis, rendu: remis - montant }),
    });
    note.paiements.push(paiement);
    // A prepaid amount raises du as well, which uses up the credit that regler had recorded below
    // zero.
    if (compte) compte.du += montant;
    this.journal(le, entreePaiement(paiement, client || undefined));
    return paiement;
  }

  /** Ticket, loyalty points and closing of a bill that nothing remains to pay of. */
  solder(note: Note, le: string, fidele?: string): Ticket {
    const { commande, lignes, remises, paiements, table } = note;
    const { fidelite, fiscalite } = this.catalogue.parametres;
    const { equipe, ressources } = this.catalogue;
    // The ticket names the loyal customer if there is one, otherwise the first client found among
    // the payments. Points go to the former alone.
    const clientId = fidele ?? paiements.find((paiement) => paiement.clientId)?.clientId;
    const compte = fidele ? this.compte(fidele) : undefined;
    // A 0 here switches loyalty off, as the fidelite block below is then not passed; an active
    // scheme without a step uses 1000.
    const palier = fidelite?.actif ? (fidelite.palier ?? 1000) : 0;
    const numero = `DEMO-${String(++this.#tickets).padStart(6, "0")}`;
    const nom = (id: string) => this.#clients.get(id)?.nom ?? "";
    // The points balance passed in is the one before this purchase, since compte.points is raised
    // only after the ticket is written.
    const contenu = contenuTicket({
      numero,
      commandes: [commande._id],
      table,
      serveur: equipe.find(({ _id }) => _id === commande.serveurId)?.nom ?? "",
      caissierId: this.caissier,
      lignes,
      remise: sommeMontants(remises),
      fiscalite: { tva: false, taux: 19.25, ...fiscalite },
      paiements,
      clients: new Map([...this.#clients].map(([id, client]) => [id, client.nom])),
      intervenants: new Map(ressources.map((ressource) => [ressource._id, ressource.nom])),
      ...(fidele &&
        compte &&
        palier && {
          fidelite: { clientId: fidele, client: nom(fidele), palier, utilises: 0, solde: compte.points },
        }),
    });
    const { commandeId } = contenu;
    const ticket = this.noter<Ticket>("ticket", commandeId, le, {
      ...contenu,
      ...(clientId && { client: { id: clientId, nom: nom(clientId) } }),
    });
    const gagnes = ticket.fidelite?.gagnes ?? 0;
    // The loyalty document and the balance in memory change together, and a purchase that earns
    // nothing leaves both alone.
    if (fidele && compte && gagnes > 0) {
      compte.points += gagnes;
      const points = { nature: "vente", clientId: fidele, gagnes, utilises: 0, montant: ticket.net } as const;
      const vente = { ticketId: ticket._id, ticketNumero: numero, parId: this.caissier };
      this.noter<Fidelite>("fidelite", ticket._id, le, { ...points, ...vente });
    }
    // Dated just after the ticket, so that the bill closes once its ticket exists.
    this.noter<Cloture>("cloture", commandeId, this.apres(le, 1), {
      commandeId,
      parId: this.caissier,
    });
    return ticket;
  }

  /** A sale of the counter, from the first article to the ticket. */
  vendre(
    le: string,
    articles: readonly ArticleCommande[],
    { fidele, ...reglement }: Regler & { fidele?: string } = this.modeHabituel(),
  ): { note: Note; ticket: Ticket } {
    // The order is dated before the payment and the ticket after it, leaving le as the moment of
    // payment. The generated key loses its prefix because commander puts it back.
    const note = this.commander(this.apres(le, -90), { cle: this.cle().slice("demo-".length), articles });
    this.encaisser(note, le, reglement);
    return { note, ticket: this.solder(note, this.apres(le, 1), fidele) };
  }

  /** Articles of a paid bill come back to the shelf. */
  reprendre({ note, ticket }: { note: Note; ticket: Ticket }, le: string, motif: string): void {
    // Takes back one unit of the first line, whatever else the bill holds, so the note must have
    // at least one line left.
    const ligne = note.lignes[0] as Ligne;
    const montant = montantLigne({ prix: ligne.prix, qte: 1 });
    // Numbered from the returns already written, so the first one is AV-DEMO-000001.
    const numero = `AV-DEMO-${String(this.documents.filter(({ type }) => type === "retour").length + 1).padStart(6, "0")}`;
    // The line's consumption is scaled to a single unit: 4 pieces sold that used 8 of an article
    // give 2 back. approvisionner later counts this as a negative outflow.
    const retour = this.noter<Retour>("retour", this.cle(), le, {
      numero,
      ticketId: ticket._id,
      ticketNumero: ticket.numero,
      commandeId: note.commande._id,
      lignes: [{ ligneId: ligne._id, nom: ligne.nom, qte: 1, prix: ligne.prix }],
      montant,
      mode: "especes",
      motif,
      sessionId: this.session?._id,
      conso: compositionMultipliee(ligne.conso, 1 / ligne.qte),
      parId: this.caissier,
      valideParId: this.gerant,
    });
    this.journal(le, entreeRetour({ ...retour, parId: this.caissier }));
  }

  /** Money taken on a client's account: a tab settled, or paid in advance. */
  regler(
    le: string,
    clientId: string,
    montant: number,
    mode: Reglement["mode"],
    champs: Pick<Reglement, "nature" | "reservationId" | "operateur"> = {},
  ): void {
    // Paying 8000 on a debt of 5000 leaves -3000, a credit for later purchases.
    this.compte(clientId).du -= montant;
    // The drawn proof comes before champs, so an operator named by the caller replaces the random
    // one.
    const reglement = this.noter<Reglement>("reglement", this.cle(), le, {
      clientId,
      montant,
      mode,
      ...this.preuve(mode),
      caissierId: this.caissier,
      sessionId: this.session?._id,
      ...champs,
    });
    this.journal(le, entreeReglement(reglement, this.#clients.get(clientId)?.nom ?? ""));
  }

  /**
   * Cash expected in the drawer, recomputed from the documents at each call; without a session it
   * is 0.
   */
  especesTiroir(): number {
    return this.session ? bilanSession(this.listes(), this.session).attendues : 0;
  }

  /** Cash put into the drawer or taken out of it. */
  mouvementCaisse(
    le: string,
    mouvement: Pick<MouvementCaisse, "sens" | "nature" | "montant" | "motif"> & Champs<MouvementCaisse>,
    approuve = false,
  ): void {
    // The movement's own fields come last, so a caller can name another person or session than the
    // defaults.
    this.noter<MouvementCaisse>("mouvement_caisse", this.cle(), le, {
      sessionId: this.session?._id,
      parId: this.caissier,
      ...(approuve && { valideParId: this.gerant }),
      ...mouvement,
    });
    this.journal(le, entreeMouvementCaisse({ ...mouvement, parId: this.caissier }));
  }
}
