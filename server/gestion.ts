/** Management operations: the only hand that writes the catalogue of a paired establishment. */

import { randomBytes, randomUUID } from "node:crypto";
import type { ClotureJournee } from "@/core/data/documents/caisse";
import { cleId } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { LigneMouvement } from "@/core/data/documents/stock";
import { nomsIdentiques } from "@/core/settings/textes";
import { enregistrerArticle, type FicheArticle } from "@/domain/catalogue/gestion/articles";
import { enregistrerCategorie, supprimerCategorie } from "@/domain/catalogue/gestion/categories";
import {
  changerVisibiliteTable,
  enregistrerRessource,
  enregistrerTable,
  renommerZone,
} from "@/domain/catalogue/gestion/lieux";
import { enregistrerModele } from "@/domain/catalogue/gestion/modeles";
import {
  enregistrerForfait,
  enregistrerFournisseur,
  enregistrerPromotion,
  supprimerForfait,
  supprimerPromotion,
} from "@/domain/catalogue/gestion/offres";
import { ordonner } from "@/domain/catalogue/gestion/ordre";
import { enregistrerProduit, suivreDepuisMenu } from "@/domain/catalogue/gestion/produits";
import { appliquerRegle, changee, exiger, RefusGestion, type Regle } from "@/domain/catalogue/gestion/regle";
import { enregistrerEtablissement } from "@/domain/settings/gestionReglages";
import {
  affecter,
  changerActif,
  changerCode,
  creerMembre,
  definirFonction,
  definirStations,
} from "@/domain/staff/gestionMembres";
import type { DocumentCouch } from "./baseDocuments";
import { jetonTable } from "./carte";
import { Refuse } from "./http";
import { listesCatalogue } from "./listesCatalogue";
import { hacherPin, type Plateforme } from "./plateforme";

type Champs = Record<string, unknown>;
// biome-ignore lint/suspicious/noExplicitAny: each rule reads its own request, and takes nothing else of it.
type RegleRecue = Regle<any, unknown>;

/** Operations of one path whose request goes to the rule as it came. */
const REGLES: Record<string, RegleRecue> = {
  produits: enregistrerProduit,
  articles: enregistrerArticle,
  "articles/depuis-menu": suivreDepuisMenu,
  fournisseurs: enregistrerFournisseur,
  categories: enregistrerCategorie,
  promotions: enregistrerPromotion,
  forfaits: enregistrerForfait,
  modeles: enregistrerModele,
  ressources: enregistrerRessource,
  tables: enregistrerTable,
  "zones/renommer": renommerZone,
  "categories/ordre": ordonner,
  "tables/ordre": ordonner,
  "ressources/ordre": ordonner,
};

/**
 * The three lists share the rule `ordonner`, so the first part of the path has to tell it which
 * type of record to order.
 */
const GENRES: Record<string, string> = { categories: "categorie", tables: "table", ressources: "ressource" };

/** Operations on one record, by what surrounds its id in the path. */
const REGLES_FICHE: Record<string, RegleRecue> = {
  "categories/supprimer": supprimerCategorie,
  "promotions/supprimer": supprimerPromotion,
  "forfaits/supprimer": supprimerForfait,
  "tables/visibilite": changerVisibiliteTable,
};

/**
 * Keyed by the last part of `membres/<id>/<key>`. `modifierMembre` checks who may do what before
 * it applies one of these.
 */
const REGLES_MEMBRE: Record<string, RegleRecue> = {
  fonction: definirFonction,
  postes: definirStations,
  actif: changerActif,
  affectation: affecter,
  pin: changerCode,
};

const interdit = () => new Refuse(403, "interdit", "Réservé au propriétaire de l’établissement.");
const inconnue = () => new Refuse(404, "introuvable", "Opération inconnue.");

/**
 * Looks at own keys alone: the key comes from the path, and a word such as "constructor" would
 * otherwise find what every object inherits.
 */
const chercher = (regles: Record<string, RegleRecue>, cle: string) =>
  Object.hasOwn(regles, cle) ? regles[cle] : undefined;

/** What the server keeps of a code. */
function codeHache(pin: unknown) {
  const sel = randomBytes(16).toString("hex");
  return { sel, pinHash: hacherPin(String(pin), sel) };
}

/**
 * Acts for one person in one establishment. `executer` is the way in: it picks a rule by the path,
 * and `appliquer` writes what the rule decides. The instance keeps no records, only who acts and
 * where, so `ailleurs` can cheaply make another one for a sister establishment.
 */
export class Gestion {
  constructor(
    private readonly plateforme: Plateforme,
    private readonly etablissementId: string,
    private readonly parId: IdPersonne,
  ) {}

  private get listes() {
    return listesCatalogue(this.plateforme.catalogue(this.etablissementId));
  }

  /** What a rule goes by: a setting that changes counts from the last closed day on. */
  private get connu() {
    // Taken out here because `this` inside the getter below is the returned object, not the
    // `Gestion`.
    const { operations } = this;
    return {
      ...this.listes,
      // A getter, so the closings are read when something asks for them, while the lists above are
      // read at once.
      get cloturesJournee() {
        return operations.documents<ClotureJournee>("cloture_journee");
      },
    };
  }

  private get operations() {
    return this.plateforme.operations(this.etablissementId);
  }

  /**
   * The given fields come first, so none of them can replace the id, the author or the time.
   */
  private fait(type: string, champs: Champs): DocumentCouch {
    const creeLe = this.plateforme.heure();
    return {
      ...champs,
      _id: `${type}:${randomUUID()}`,
      type,
      parId: this.parId,
      creeLe,
      appareil: "serveur",
    };
  }

  /**
   * Lets the rule decide from what is known, then writes in a fixed order: records to the
   * catalogue, facts to the operations, the journal entry last. A record that the catalogue
   * refuses stops it before any fact or journal entry is written. `nouvelId` lets a caller choose
   * the id in place of a random one.
   */
  private appliquer<C, R>(regle: Regle<C, R>, demande: C, nouvelId: () => string = randomUUID): R {
    const maintenant = this.plateforme.heure();
    const contexte = { parId: this.parId, maintenant, appareil: "serveur", nouvelId };
    const decision = appliquerRegle(regle, this.connu, demande, contexte);
    const { fiches, retiree, faits = [], journal, reponse } = decision;
    // A removal is written like a change, as the same record marked `_deleted`, which is how
    // CouchDB deletes within a batch.
    const documents = [...fiches, ...(retiree ? [{ ...retiree, _deleted: true }] : [])];
    // The catalogue reports a refused record in its result instead of throwing, so each result has
    // to be looked at; the first refusal becomes a 409.
    for (const resultat of this.plateforme.catalogue(this.etablissementId).ecrire(documents as never[]))
      if ("error" in resultat) throw new Refuse(409, resultat.error, resultat.reason);
    this.operations.ecrire(faits as never[]);
    if (journal) {
      // The id holds the time of the decision, and the random end keeps apart two entries of the
      // same moment. It is placed after the spread to replace the id that `fait` gives.
      const _id = `audit:${maintenant}:${randomBytes(4).toString("hex")}`;
      this.operations.ecrire([{ ...this.fait("audit", journal), _id }]);
    }
    return reponse;
  }

  private get estProprietaire() {
    return this.listes.utilisateurs.some(({ _id, role }) => _id === this.parId && role === "proprietaire");
  }

  /** Nobody reaches owners, and only they reach managers. */
  private exigerPouvoirSur(role: unknown) {
    if (role === "proprietaire" || (role === "gerant" && !this.estProprietaire)) throw interdit();
  }

  /**
   * The code is taken out of the request here, so the rule receives its salt and hash instead.
   */
  private creerMembre({ pin, ...membre }: Champs) {
    this.exigerPouvoirSur(membre.role);
    return this.appliquer(creerMembre as RegleRecue, { ...membre, ...codeHache(pin) });
  }

  private modifierMembre(id: string, quoi: string, corps: Champs) {
    const regle = chercher(REGLES_MEMBRE, quoi);
    if (!regle) throw inconnue();
    // Somebody who isn't in this establishment's list yet is taken on from a sister one. This has
    // to come before `exiger`, which looks the id up in that list.
    if (quoi === "affectation" && !this.listes.utilisateurs.some(({ _id }) => _id === id))
      return this.accueillir(id, corps.role);
    const { role } = exiger(this.listes.utilisateurs, id);
    const soi = id === this.parId;
    // A code is changed by its holder alone, not even by the owner.
    if (quoi === "pin" && !soi) throw interdit();
    // Lets through what the check on roles would refuse: owners may set their own function,
    // although nobody has power over the role "proprietaire".
    const libre = quoi === "pin" || (quoi === "fonction" && (soi || this.estProprietaire));
    if (!libre) this.exigerPouvoirSur(role);
    // The new role is checked as well as the present one: a manager can make a waiter a cashier,
    // but not a manager.
    if (quoi === "affectation") this.exigerPouvoirSur(corps.role);
    return this.appliquer(regle, { ...corps, id, ...(quoi === "pin" && codeHache(corps.pin)) });
  }

  private enregistrerEtablissement(corps: Champs) {
    // The presence of the field is enough to require the owner, even when its value wouldn't
    // change.
    if ("droits" in corps && !this.estProprietaire) throw interdit();
    this.appliquer(enregistrerEtablissement, corps);
    return this.plateforme.fiche(this.etablissementId);
  }

  /**
   * `changer` returns just the fields to change, and the rest is kept: turning the menu off leaves
   * the table orders and their series as they were.
   */
  private menuPublic(action: string, changer: (actuel: Champs) => Champs) {
    return this.appliquer(({ parametres: [reglages] }) => {
      const menuPublic = { ...reglages?.menuPublic, ...changer(reglages?.menuPublic ?? {}) };
      return {
        fiches: reglages ? [changee(reglages, { menuPublic })] : [],
        journal: { action, detail: reglages?.nom ?? "" },
        reponse: menuPublic,
      };
    }, {});
  }

  /**
   * Records one transfer on both sides under the same number: a movement here with the article ids
   * of this establishment, and a transfer there with the ids of its own catalogue. Articles that
   * the other side lacks are created first, since the transfer has to name them.
   */
  private transferer({ destination, lignes, note }: Champs) {
    const la = this.etablissementsFreres.find(({ id }) => id === destination);
    if (!la) throw new Refuse(404, "introuvable", "Établissement introuvable.");
    const gestionLa = this.ailleurs(la.id);
    const numero = `TR-${randomBytes(3).toString("hex").toUpperCase()}`;
    const crees: string[] = [];
    const envoyees = (lignes as LigneMouvement[]).map(({ articleId, quantite, lots, series }) => {
      const { nom, famille, unite, cout, seuil, bloquer, perissable, serie, consigne } = exiger(
        this.listes.articles,
        articleId,
      );
      // The two catalogues give the same article different ids, so the name links them. The list
      // is read again for each line, after whatever earlier lines created.
      let arrive = gestionLa.listes.articles.find((article) => nomsIdentiques(article.nom, nom))?._id;
      if (!arrive) {
        const article: FicheArticle = {
          nom,
          famille,
          unite,
          cout,
          seuil,
          bloquer,
          perissable,
          serie,
          consigne,
        };
        // Uses the rule that serves the path `articles`, applied in the destination's catalogue
        // but in the name of the same person.
        arrive = gestionLa.appliquer(enregistrerArticle, article).id;
        crees.push(nom);
      }
      // Lots carry an article id of their own, which has to follow the one of the destination.
      return {
        articleId: arrive,
        nom,
        unite,
        quantite,
        cout,
        ...(lots && { lots: lots.map((lot) => ({ ...lot, articleId: arrive })) }),
        ...(series && { series }),
      };
    });
    const message = note ? { note } : {};
    this.operations.ecrire([
      this.fait("mouvement", {
        nature: "envoi",
        lignes,
        reference: numero,
        etablissement: { nom: this.plateforme.fiche(la.id).nom },
        ...message,
      }),
    ]);
    const depuis = { id: this.etablissementId, nom: this.plateforme.fiche(this.etablissementId).nom };
    // Written to the operations of the destination, so `depuis` says where the goods come from.
    gestionLa.operations.ecrire([
      this.fait("transfert_stock", { numero, depuis, lignes: envoyees, ...message }),
    ]);
    return { numero, crees };
  }

  /**
   * Includes this establishment itself, which `membresOrganisation` needs and the list of
   * destinations filters out.
   */
  private get etablissementsFreres() {
    const { organisation } = this.plateforme.etablissement(this.etablissementId);
    return this.plateforme.etat.etablissements.filter((e) => e.organisation === organisation);
  }

  /** Everyone who works in one of the organisation's establishments, once, with where and as what. */
  private get membresOrganisation() {
    const membres = new Map<
      string,
      { id: string; nom: string; proprietaire: boolean; affectations: Champs[] }
    >();
    for (const { id: etablissementId } of this.etablissementsFreres) {
      const etablissement = this.plateforme.fiche(etablissementId).nom;
      for (const { _id: id, nom, role, actif } of this.ailleurs(etablissementId).listes.utilisateurs) {
        // The id brings together one person's places: somebody listed in two establishments gives
        // one entry with two assignments, under the name that the first one holds.
        const membre = membres.get(id) ?? { id, nom, proprietaire: false, affectations: [] };
        membres.set(id, membre);
        // Being owner in one establishment is enough, whatever the role in those read later.
        membre.proprietaire ||= role === "proprietaire";
        membre.affectations.push({ etablissementId, etablissement, role, actif });
      }
    }
    return [...membres.values()];
  }

  private ailleurs = (etablissementId: string) => new Gestion(this.plateforme, etablissementId, this.parId);

  /** Takes on somebody of a sister establishment, with the code that they have there. */
  private accueillir(id: string, role: unknown) {
    const membre = this.etablissementsFreres
      .flatMap((frere) => this.ailleurs(frere.id).listes.utilisateurs)
      .find(({ _id }) => _id === id);
    if (!membre) throw inconnue();
    this.exigerPouvoirSur(role);
    // The copied record brings its salt and hash along, so the code stays valid. The key comes
    // from the existing id instead of chance, because members are grouped by id across the
    // organisation.
    return this.appliquer(creerMembre as RegleRecue, { ...membre, role }, () => cleId(id));
  }

  executer(chemin: string[], corps: Champs): unknown {
    try {
      return this.aiguiller(chemin, corps);
    } catch (erreur) {
      if (!(erreur instanceof RefusGestion)) throw erreur;
      // The reason of the rule becomes the code of the answer: 404 for "introuvable", 409 for the
      // others. A `Refuse` passes through unchanged above.
      throw new Refuse(erreur.motif === "introuvable" ? 404 : 409, erreur.motif, erreur.message);
    }
  }

  /**
   * Tries the tables first, then the members, then the paths written out below. Missing parts
   * count as empty text, so `membres` alone reaches the case "membres/".
   */
  private aiguiller([premier = "", second = "", troisieme = ""]: string[], corps: Champs): unknown {
    const regle = chercher(REGLES, [premier, second].filter(Boolean).join("/"));
    if (regle && !troisieme)
      return this.appliquer(regle, { ...corps, ...(second && { genre: GENRES[premier] }) });
    // The id stands in the middle: `tables/<id>/visibilite` is looked up as "tables/visibilite".
    // Placed after the body, the id of the path wins over one sent in it.
    const surFiche = chercher(REGLES_FICHE, `${premier}/${troisieme}`);
    if (surFiche) return this.appliquer(surFiche, { ...corps, id: second });
    if (premier === "membres" && second) return this.modifierMembre(second, troisieme, corps);
    switch (`${premier}/${second}`) {
      case "membres/":
        return this.creerMembre(corps);
      case "etablissement/":
        return this.enregistrerEtablissement(corps);
      case "menu-public/":
        // The code survives turning the menu off and on, so QR codes already printed work again. A
        // new one, 8 characters from 6 random bytes, is drawn at first use or on request.
        return this.menuPublic("menu.public", ({ code }) => ({
          actif: corps.actif ?? true,
          code: corps.regenerer || !code ? randomBytes(6).toString("base64url") : code,
        }));
      // The series is part of what table tokens sign, so a new one ends all those handed out
      // before. A switch left out of the request stays as it is.
      case "commande-table/":
        return this.menuPublic("commande_table.reglage", () => ({
          ...(corps.actif !== undefined && { commandes: corps.actif }),
          ...(corps.regenerer === true && { serie: randomBytes(4).toString("hex") }),
        }));
      case "commande-table/tables": {
        const { tables, parametres } = this.listes;
        const serie = parametres[0]?.menuPublic?.serie;
        // Tokens are computed, not stored: they match in `lieu` as long as the name and the series
        // stay the same, so a renamed table needs a new QR code.
        return {
          tables: tables
            .filter(({ actif }) => actif !== false)
            .map(({ nom }) => ({
              nom,
              jeton: jetonTable(this.plateforme, this.etablissementId, nom, serie),
            })),
        };
      }
      case "stock/destinations":
        return this.etablissementsFreres
          .filter((e) => e.id !== this.etablissementId)
          .map(({ id }) => ({
            id,
            nom: this.plateforme.fiche(id).nom,
            ville: this.plateforme.fiche(id).ville,
          }));
      case "stock/transferts":
        return this.transferer(corps);
      case "organisation/membres":
        return { membres: this.membresOrganisation };
    }
    throw inconnue();
  }
}
