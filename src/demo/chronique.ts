import { COLLECTION_PAR_TYPE, COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Audit, MouvementCaisse, Session } from "@/core/data/documents/caisse";
import type { Article, Produit, Role, Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase, ModePaiement } from "@/core/data/documents/commun";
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
import { nomAppareil } from "@/core/data/ecrireDocument";
import { sommeDe, sommeMontants } from "@/core/data/listes";
import { formaterMontant } from "@/core/settings/formats";
import { JOUR_MS, jourIso } from "@/core/settings/jours";
import { operateursMomoPays } from "@/core/settings/telephones";
import { formaterQuantiteMesure, montantPese, uniteMesure } from "@/domain/catalogue/mesures";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { type ChoixFaits, compositionMultipliee, optionsChoisies } from "@/domain/catalogue/options";
import { meilleurPrix, type PalierGros } from "@/domain/offers/prix";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { construireLignes } from "@/domain/orders/construireLignes";
import { contenuTicket } from "@/domain/orders/contenuTicket";
import { montantsSuggeres } from "@/domain/payments/modesPaiement";
import { imeiValide } from "@/domain/stock/series";
import { bilanSession } from "@/domain/till/bilanSession";
import { sansVides } from "@/writers/ecriture";
import type { CatalogueDemo } from "./catalogueDemo";
import { type Tirage, tirerEntier, tirerParmi, tirerPondere } from "./generateurAleatoire";
import { type Champs, idDe } from "./metier";

/** Oldest day of the history; day 0 is that of the installation. */
export const PREMIER_JOUR = 14;

/** A bill as the history writes it, open until its ticket. */
export interface Note {
  commande: Commande;
  lignes: Ligne[];
  remises: Remise[];
  paiements: Paiement[];
  /** Name of its table on the ticket; empty for a counter sale. */
  table: string;
}

export const totalNote = ({ lignes, remises }: Pick<Note, "lignes" | "remises">): number =>
  Math.max(0, sommeDe(lignes, montantLigne) - sommeMontants(remises));
export const resteNote = (note: Note): number => totalNote(note) - sommeMontants(note.paiements);

interface Commander {
  cle: string;
  articles: readonly ArticleCommande[];
  tableId?: string;
  table?: string;
  parId?: string;
}

interface Regler extends Champs<Paiement> {
  mode?: ModePaiement;
}

interface Prevue {
  le: string;
  rang: number;
  faire: (le: string) => void;
}

interface Detail {
  qte?: number;
  tarif?: PalierGros;
  /** Kilograms, metres, litres: what the scale or the seller entered. */
  poids?: number;
  /** Name of a sale unit of the product. */
  unite?: string;
  choix?: ChoixFaits;
  intervenantId?: string;
  autoriseParId?: string;
}

/**
 * Writes the days before the installation in the order of the clock: what a trade tells is put down as its own writers
 * would have, with the application's rules for prices, lines and tickets.
 */
export class Chronique {
  readonly documents: DocumentBase[] = [];
  readonly debutJour: number;
  readonly catalogue: CatalogueDemo;
  /** The till of the day. */
  session?: Session;
  readonly #appareil = nomAppareil();
  readonly #prevues: Prevue[] = [];
  readonly #clients = new Map<string, Client>();
  /** What each client owes, credit below 0, and their loyalty points. */
  /** Stock of each article this morning, less what was sold since. */
  readonly #restes: Map<string, number>;
  readonly #comptes = new Map<string, { du: number; points: number }>();
  #numero = 0;
  #rang = 0;
  #tickets = 0;

  constructor(
    catalogue: (debutJour: number) => CatalogueDemo,
    readonly maintenant: number,
    readonly tirer: Tirage,
  ) {
    this.debutJour = Math.floor(maintenant / JOUR_MS) * JOUR_MS;
    this.catalogue = catalogue(this.debutJour);
    this.#restes = new Map(this.catalogue.stocks.map(({ article, reste }) => [article._id, reste]));
  }

  /** Minute `minute` of the UTC day `jour` days before the installation. */
  instant(jour: number, minute: number): string {
    return new Date(this.debutJour - jour * JOUR_MS + minute * 60_000).toISOString();
  }

  jour(jour: number): string {
    return jourIso(this.debutJour - jour * JOUR_MS);
  }

  /** An instant some minutes before the installation. */
  ilYA(minutes: number): string {
    return new Date(this.maintenant - minutes * 60_000).toISOString();
  }

  apres(le: string, secondes: number): string {
    return new Date(Date.parse(le) + secondes * 1000).toISOString();
  }

  /** So many opening hours later: nobody works nor pays while the doors are shut. */
  enOuvrant(le: string, heures: number): string {
    const [ouverture, fermeture] = this.catalogue.metier.activite.horaires;
    const depuis = (Date.parse(le) - this.debutJour) / 60_000;
    const jour = Math.floor(depuis / 1440);
    const journee = fermeture - ouverture - 60;
    const ecoulees = Math.max(0, depuis - jour * 1440 - ouverture - 30) + heures * 60;
    return this.instant(-jour - Math.floor(ecoulees / journee), ouverture + 30 + (ecoulees % journee));
  }

  prevoir(le: string, faire: (le: string) => void): void {
    this.#prevues.push({ le, rang: ++this.#rang, faire });
  }

  /** Everything foreseen up to now, oldest first; what comes later has not happened yet. */
  derouler(): void {
    const fin = new Date(this.maintenant).toISOString();
    for (;;) {
      const suivante = this.#prevues.reduce<Prevue | undefined>(
        (tot, une) => (!tot || une.le < tot.le || (une.le === tot.le && une.rang < tot.rang) ? une : tot),
        undefined,
      );
      if (!suivante || suivante.le > fin) return;
      this.#prevues.splice(this.#prevues.indexOf(suivante), 1);
      suivante.faire(suivante.le);
    }
  }

  noter<D extends DocumentBase>(type: D["type"], cle: string, le: string, champs: Champs<D>): D {
    const document = { ...champs, _id: `${type}:${cle}`, type, creeLe: le, appareil: this.#appareil };
    this.documents.push(sansVides(document));
    return this.documents.at(-1) as D;
  }

  /** The end of an id that nothing else of the history has. */
  cle(): string {
    return `demo-${++this.#numero}`;
  }

  journal(le: string, parId: string, action: string, detail: string): void {
    this.noter<Audit>("audit", `${le}:${this.cle()}`, le, { action, detail, parId });
  }

  /** The documents of the history up to an instant by list, as the application's rules read them. */
  listes(jusqua = "9999"): Collections {
    const listes: Record<string, DocumentBase[]> = {};
    for (const document of this.documents) {
      if (document.creeLe > jusqua) continue;
      const liste = COLLECTION_PAR_TYPE[document.type as keyof typeof COLLECTION_PAR_TYPE];
      listes[liste] ??= [];
      listes[liste].push(document);
    }
    return { ...COLLECTIONS_VIDES, ...listes } as unknown as Collections;
  }

  membre(role: Role, rang = 0): Utilisateur {
    const { equipe } = this.catalogue;
    const deRole = equipe.filter((un) => un.role === role);
    return (deRole[rang % deRole.length] ?? equipe[0]) as Utilisateur;
  }

  get caissier(): string {
    return this.membre("caissier")._id;
  }

  get gerant(): string {
    return this.membre("gerant")._id;
  }

  produit(nom: string): Produit {
    const id = idDe("produit", nom);
    const trouve = this.catalogue.produits.find(({ _id }) => _id === id);
    if (!trouve) throw new Error(`The demonstration sells no "${nom}".`);
    return trouve;
  }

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

  inscrireClient(cle: string, le: string, champs: Champs<Client> & { nom: string }): Client {
    const fiche = { telephone: "", note: "", plafond: 0, ...champs, parId: this.gerant };
    const client = this.noter<Client>("client", `demo-${cle}`, le, fiche);
    this.#clients.set(client._id, client);
    this.#comptes.set(client._id, { du: 0, points: 0 });
    return client;
  }

  compte(clientId: string): { du: number; points: number } {
    return this.#comptes.get(clientId) as { du: number; points: number };
  }

  /** An IMEI of the range kept for tests, or a number of the maker's. */
  numeroSerie({ serie }: Pick<Article, "serie">): string {
    const rang = String((++this.#numero * 7919) % 1_000_000).padStart(6, "0");
    if (serie !== "imei") return `SN4-${rang}`;
    const chiffres = `00101234${rang}`;
    const cle = Array.from({ length: 10 }, (_, i) => `${chiffres}${i}`).find(imeiValide);
    return cle ?? chiffres;
  }

  station({ categorieId }: Produit): string {
    return this.catalogue.categories.find(({ _id }) => _id === categorieId)?.station ?? "bar";
  }

  /** A product as the sale writes it, at the price that held then. */
  article(produit: Produit | string, le: string, detail: Detail = {}): ArticleCommande {
    const p = typeof produit === "string" ? this.produit(produit) : produit;
    const { qte = 1, tarif, poids, unite, choix, intervenantId, autoriseParId } = detail;
    const { _id: produitId, nom, composition, garantieMois, formule } = p;
    const communs = { produitId, nom, qte, station: this.station(p), composition };
    const personnes = { ...(intervenantId && { intervenantId }), ...(autoriseParId && { autoriseParId }) };
    if (poids)
      return {
        ...communs,
        ...personnes,
        nom: `${nom} · ${formaterQuantiteMesure(poids, uniteMesure(p))}`,
        prix: montantPese(p.prix, poids),
        poids,
      };
    const lot = p.unitesVente?.find((une) => une.nom === unite);
    if (lot)
      return {
        ...communs,
        ...personnes,
        nom: `${nom} · ${lot.nom}`,
        prix: lot.prix,
        composition: compositionMultipliee(composition, lot.quantite),
        unite: { nom: lot.nom, quantite: lot.quantite },
      };
    const { promotions, categories, parametres } = this.catalogue;
    const prix = meilleurPrix(p, qte, {
      niveauClient: tarif,
      instant: le,
      fuseau: parametres.parametres?.fuseau ?? "Africa/Douala",
      promotions,
      categories,
    });
    const { options, supplement, servis } = optionsChoisies(p, choix ?? this.#choixHabituels(p));
    const suivi = this.catalogue.stocks.find(
      ({ article }) => article._id === composition?.[0]?.articleId,
    )?.article;
    const series = suivi?.serie && [{ articleId: suivi._id, numero: this.numeroSerie(suivi) }];
    return {
      ...communs,
      ...personnes,
      ...prix,
      prix: prix.prix + supplement,
      ...(prix.promotion && { promotion: { ...prix.promotion, prixNormal: p.prix + supplement } }),
      ...(options.length && { options }),
      ...(formule && { formule }),
      ...(series && { series }),
      ...(garantieMois && { garantie: garantieMois }),
      servis: servis.map(({ produitId = "" }) => {
        const servi = this.catalogue.produits.find(({ _id }) => _id === produitId) as Produit;
        const { _id, nom, composition } = servi;
        return { produitId: _id, nom, station: this.station(servi), composition };
      }),
    };
  }

  /** One choice of each group that asks for one. */
  #choixHabituels({ options = [] }: Produit): ChoixFaits {
    const demandes = options.filter(({ min }) => min > 0);
    return Object.fromEntries(demandes.map(({ id, choix }) => [id, [tirerParmi(this.tirer, choix).id]]));
  }

  /** Opens a bill with its first articles. */
  commander(le: string, { cle, articles, tableId = TABLE_COMPTOIR, table = "", parId }: Commander): Note {
    const serveurId = parId ?? this.caissier;
    const commande = this.noter<Commande>("commande", `demo-${cle}`, le, { tableId, serveurId });
    this.journal(le, serveurId, "commande.ouverture", tableId);
    const note: Note = { commande, lignes: [], remises: [], paiements: [], table };
    this.ajouter(note, this.apres(le, 20), articles, serveurId);
    return note;
  }

  ajouter(note: Note, creeLe: string, articles: readonly ArticleCommande[], parId: string): Ligne[] {
    const { _id: commandeId, tableId } = note.commande;
    const cle = commandeId.slice("commande:".length);
    let rang = note.lignes.filter(({ parentId }) => !parentId).length;
    const idLigne = () => `ligne:${cle}:${String(++rang).padStart(2, "0")}`;
    const lignes = articles.flatMap((article) =>
      construireLignes(article, { commandeId, tableId, parId, creeLe, idLigne }),
    );
    this.documents.push(...lignes);
    note.lignes.push(...lignes);
    if (creeLe >= this.instant(0, 0))
      for (const { articleId, quantite } of lignes.flatMap(({ conso = [] }) => conso))
        this.#restes.set(articleId, (this.#restes.get(articleId) ?? 0) - quantite);
    this.journal(creeLe, parId, "commande.envoi", `${articles.length} article(s)`);
    return lignes;
  }

  /** The past was supplied with what it sold; today, the shelves hold what they hold. */
  enRayon(
    le: string,
    { composition = [], poids, qte }: Pick<ArticleCommande, "composition" | "poids" | "qte">,
  ): boolean {
    return (
      le < this.instant(0, 0) ||
      composition.every(({ articleId, quantite }) => {
        return (this.#restes.get(articleId) ?? 0) >= quantite * (poids ?? qte);
      })
    );
  }

  /** A dish or a drink goes through its station. */
  preparer(ligne: Ligne, parId: string, moments: Readonly<Partial<Record<Etat["statut"], string>>>): void {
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
    this.journal(le, parId, "ligne.annulation", `${ligne.qte} × ${ligne.nom} — ${motif}`);
    note.lignes = note.lignes.filter(({ _id, parentId }) => _id !== ligne._id && parentId !== ligne._id);
  }

  remettre(note: Note, le: string, montant: number, motif: string, champs: Champs<Remise> = {}): void {
    const commandeId = note.commande._id;
    const remise = {
      commandeId,
      montant,
      motif,
      parId: this.caissier,
      valideParId: this.gerant,
      ...champs,
    };
    note.remises.push(this.noter<Remise>("remise", this.cle(), le, remise as object));
    this.journal(le, this.caissier, "remise", `${formaterMontant(montant)} — ${motif}`);
  }

  /** How a customer pays: mostly cash, often by phone, sometimes by card. */
  modeHabituel(): Regler {
    const mode = tirerPondere(this.tirer, ["especes", "momo", "carte"] as const, (un) =>
      un === "especes" ? 62 : un === "momo" ? 31 : 7,
    );
    return { mode, ...this.preuve(mode) };
  }

  /** What the cashier notes of a payment that isn't in cash. */
  preuve(mode: ModePaiement): Pick<Paiement, "reference" | "operateur"> {
    if (mode === "especes" || mode === "ardoise") return {};
    const chiffres = (n: number) => String(tirerEntier(this.tirer, 10 ** (n - 1), 10 ** n - 1));
    if (mode === "momo") {
      const operateurs = operateursMomoPays(this.catalogue.parametres.parametres?.pays ?? "CM");
      const operateur = operateurs.length ? tirerParmi(this.tirer, operateurs) : undefined;
      return { reference: `MP${chiffres(9)}`, ...(operateur && { operateur }) };
    }
    return { reference: mode === "carte" ? chiffres(6) : `VIR-${chiffres(6)}` };
  }

  encaisser(note: Note, le: string, reglement: Regler = this.modeHabituel()): Paiement {
    const { mode = "especes", montant = resteNote(note), ...champs } = reglement;
    const remis =
      mode === "especes" ? tirerParmi(this.tirer, [montant, ...montantsSuggeres(montant).slice(0, 2)]) : 0;
    const compte = mode === "ardoise" && champs.clientId ? this.compte(champs.clientId) : undefined;
    const client = champs.clientId && this.#clients.get(champs.clientId);
    const horsPlafond =
      compte && client && !champs.prepaye && !client.assureur && compte.du + montant > client.plafond;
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
    if (compte) compte.du += montant;
    const somme = formaterMontant(montant);
    if (compte) this.journal(le, this.caissier, "ardoise", `${somme} · ${client ? client.nom : ""}`);
    else this.journal(le, this.caissier, "paiement", `${somme} (${mode})`);
    return paiement;
  }

  /** Ticket, loyalty points and closing of a bill that nothing remains to pay of. */
  solder(note: Note, le: string, fidele?: string): Ticket {
    const { commande, lignes, remises, paiements, table } = note;
    const { fidelite, fiscalite } = this.catalogue.parametres;
    const { equipe, ressources } = this.catalogue;
    const clientId = fidele ?? paiements.find((paiement) => paiement.clientId)?.clientId;
    const compte = fidele ? this.compte(fidele) : undefined;
    const palier = fidelite?.actif ? (fidelite.palier ?? 1000) : 0;
    const numero = `DEMO-${String(++this.#tickets).padStart(6, "0")}`;
    const nom = (id: string) => this.#clients.get(id)?.nom ?? "";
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
    if (fidele && compte && gagnes > 0) {
      compte.points += gagnes;
      const points = { nature: "vente", clientId: fidele, gagnes, utilises: 0, montant: ticket.net } as const;
      const vente = { ticketId: ticket._id, ticketNumero: numero, parId: this.caissier };
      this.noter<Fidelite>("fidelite", ticket._id, le, { ...points, ...vente });
    }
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
    const note = this.commander(this.apres(le, -90), { cle: this.cle().slice("demo-".length), articles });
    this.encaisser(note, le, reglement);
    return { note, ticket: this.solder(note, this.apres(le, 1), fidele) };
  }

  /** Articles of a paid bill come back to the shelf. */
  reprendre({ note, ticket }: { note: Note; ticket: Ticket }, le: string, motif: string): void {
    const ligne = note.lignes[0] as Ligne;
    const montant = montantLigne({ prix: ligne.prix, qte: 1 });
    const numero = `AV-DEMO-${String(this.documents.filter(({ type }) => type === "retour").length + 1).padStart(6, "0")}`;
    this.noter<Retour>("retour", this.cle(), le, {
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
    const detail = [numero, ticket.numero, formaterMontant(montant), motif].join(" · ");
    this.journal(le, this.caissier, "retour", detail);
  }

  /** Money taken on a client's account: a tab settled, or paid in advance. */
  regler(
    le: string,
    clientId: string,
    montant: number,
    mode: Reglement["mode"],
    champs: Pick<Reglement, "nature" | "reservationId"> = {},
  ): void {
    this.compte(clientId).du -= montant;
    this.noter<Reglement>("reglement", this.cle(), le, {
      clientId,
      montant,
      mode,
      ...this.preuve(mode),
      caissierId: this.caissier,
      sessionId: this.session?._id,
      ...champs,
    });
    const action = champs.nature ? `client.${champs.nature}` : "ardoise.reglement";
    const detail = `${formaterMontant(montant)} (${mode}) · ${this.#clients.get(clientId)?.nom}`;
    this.journal(le, this.caissier, action, detail);
  }

  especesTiroir(le: string): number {
    return this.session ? bilanSession(this.listes(), this.session, le).attendues : 0;
  }

  /** Cash put into the drawer or taken out of it. */
  mouvementCaisse(
    le: string,
    mouvement: Pick<MouvementCaisse, "sens" | "nature" | "montant" | "motif"> & Champs<MouvementCaisse>,
    approuve = false,
  ): void {
    this.noter<MouvementCaisse>("mouvement_caisse", this.cle(), le, {
      sessionId: this.session?._id,
      parId: this.caissier,
      ...(approuve && { valideParId: this.gerant }),
      ...mouvement,
    });
    const { sens, montant, motif } = mouvement;
    this.journal(le, this.caissier, `caisse.${sens}`, `${formaterMontant(montant)} · ${motif}`);
  }
}
