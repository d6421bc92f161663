/** Management operations: the only hand that writes the catalogue of a paired establishment. */
import { randomBytes, randomUUID } from "node:crypto";
import type { Produit } from "@/core/data/documents/catalogue";
import { nomsIdentiques } from "@/core/settings/textes";
import { codesDuProduit, genererCodesInternes } from "@/domain/catalogue/codesBarres";
import type { DocumentCouch } from "./baseDocuments";
import { Refuse } from "./http";
import { hacherPin, type Plateforme } from "./plateforme";

type Champs = Record<string, unknown>;
interface Fiche extends DocumentCouch, Pick<Produit, "codeBarre" | "unitesVente"> {
  nom: string;
}

const TYPES: Record<string, string> = {
  produits: "produit",
  articles: "article",
  fournisseurs: "fournisseur",
  categories: "categorie",
  promotions: "promotion",
  forfaits: "forfait",
  ressources: "ressource",
  tables: "table",
};

const DOUBLONS: Record<string, string> = {
  article: "L'article de stock « {nom} » existe déjà.",
  fournisseur: "Le fournisseur « {nom} » existe déjà.",
  categorie: "La catégorie « {nom} » existe déjà.",
  promotion: "La promotion « {nom} » existe déjà.",
  forfait: "Le forfait « {nom} » existe déjà.",
  ressource: "« {nom} » existe déjà dans l’agenda.",
  table: "La table « {nom} » existe déjà.",
  modele: "Le modèle « {nom} » existe déjà.",
};

const interdit = () => new Refuse(403, "interdit", "Réservé au propriétaire de l’établissement.");
const refuser = (message: string, nom = "") => new Refuse(409, "refus", message.replace("{nom}", nom));

/** `null`, absent and emptied fields are not stored. */
const sansVides = (champs: Champs) =>
  Object.fromEntries(
    Object.entries(champs).filter(
      ([, v]) =>
        v !== null && v !== undefined && v !== "" && !(typeof v === "object" && !Object.keys(v).length),
    ),
  );

const typeDe = (id: string) => id.slice(0, id.indexOf(":"));

export class Gestion {
  constructor(
    private readonly plateforme: Plateforme,
    private readonly etablissementId: string,
    private readonly parId: string,
  ) {}

  private get catalogue() {
    return this.plateforme.catalogue(this.etablissementId);
  }

  private get operations() {
    return this.plateforme.operations(this.etablissementId);
  }

  private lister = (type: string) => this.catalogue.documents<Fiche>(type);

  private lire(id: string, type = typeDe(id)): Fiche {
    const document = this.catalogue.lire(id);
    if (!document || typeDe(id) !== type) throw new Refuse(404, "introuvable", "Introuvable.");
    return document as Fiche;
  }

  private neuf = (type: string, champs: Champs): DocumentCouch => ({
    ...sansVides(champs),
    _id: `${type}:${randomUUID()}`,
    type,
    creeLe: this.plateforme.heure(),
    appareil: "serveur",
  });

  private ecrire(...documents: DocumentCouch[]) {
    // Devices go by the type: a table that says it is a member would open a session on them.
    for (const resultat of this.catalogue.ecrire(documents.map((d) => ({ ...d, type: typeDe(d._id) }))))
      if ("error" in resultat) throw new Refuse(409, resultat.error, resultat.reason);
  }

  private journaliser(action: string, detail: string) {
    const document = this.neuf("audit", { action, parId: this.parId });
    this.operations.ecrire([
      { ...document, _id: `audit:${document.creeLe}:${randomBytes(4).toString("hex")}`, detail },
    ]);
  }

  private modifier(id: string, changement: Champs) {
    this.ecrire({ ...sansVides({ ...this.lire(id), ...changement }), _id: id });
  }

  private verifierNom(type: string, id: unknown, nom: string, parentId?: unknown) {
    const autres = this.lister(type).filter((d) => d._id !== id && nomsIdentiques(d.nom, nom));
    if (DOUBLONS[type] && autres.some((d) => type !== "categorie" || d.parentId === (parentId || undefined)))
      throw refuser(DOUBLONS[type], nom);
  }

  private codesBarres(sauf: (produit: Fiche) => boolean) {
    const autres = this.lister("produit").filter((produit) => !sauf(produit));
    return new Set(autres.flatMap(codesDuProduit));
  }

  private verifierCodes(produitId: unknown, codes: string[]) {
    const pris = this.codesBarres(({ _id }) => _id === produitId);
    if (new Set(codes).size < codes.length || codes.some((code) => pris.has(code)))
      throw refuser("Ce code-barres est déjà utilisé par un autre article.");
  }

  private enregistrer(type: string, corps: Champs) {
    const { _id, _rev, revaloriser, ...champs } = corps;
    const nom = String(champs.nom ?? "").trim();
    if (!nom && !_id) throw refuser("Un nom est nécessaire.");
    if (nom) this.verifierNom(type, _id, nom, champs.parentId);
    if (type === "produit") this.verifierCodes(_id, codesDuProduit(champs));
    if (_id) {
      const ancien = this.lire(_id as string, type);
      this.modifier(_id as string, champs);
      if (revaloriser)
        this.operations.ecrire([
          this.neuf("cout_article", {
            articleId: _id,
            cout: champs.cout,
            ancien: ancien.cout,
            parId: this.parId,
          }),
        ]);
      this.journaliser(`${type}.modification`, nom || ancien.nom);
      return { id: _id };
    }
    const ordres = this.lister(type).map((d) => Number(d.ordre ?? -1));
    const ordre = type === "ressource" ? ordres.length : Math.max(-1, ...ordres) + 1;
    const ordonne = type === "categorie" || type === "table" || type === "ressource";
    const document = this.neuf(type, {
      ...(type !== "categorie" && { actif: true }),
      ...champs,
      ...(ordonne && { ordre }),
    });
    this.ecrire(document);
    this.journaliser(`${type}.creation`, nom);
    return { id: document._id };
  }

  private supprimer(type: string, id: string) {
    const document = this.lire(id, type);
    if (type === "categorie") {
      if (this.lister("categorie").some((c) => c.parentId === id))
        throw refuser(
          "« {nom} » a encore des sous-catégories : supprimez-les ou déplacez-les d’abord.",
          document.nom,
        );
      if (this.lister("produit").some((p) => p.categorieId === id))
        throw refuser("« {nom} » contient encore des articles : déplacez-les d’abord.", document.nom);
    }
    this.ecrire({ _id: id, _rev: document._rev, type, creeLe: document.creeLe, _deleted: true });
    this.journaliser(`${type}.suppression`, document.nom);
    return {};
  }

  private enregistrerModele(corps: Champs) {
    const { _id, _rev, variantes = [], prix, cout, seuil, ...champs } = corps;
    const nom = String(champs.nom ?? "").trim();
    this.verifierNom("modele", _id, nom);
    const modele = _id
      ? { ...this.lire(_id as string, "modele"), ...champs }
      : this.neuf("modele", { actif: true, ...champs });
    const id = modele._id as string;
    const cle = (v: Champs) => `${v.taille ?? ""}|${v.couleur ?? ""}`;
    const existants = new Map(
      this.lister("produit")
        .filter((p) => (p.variante as Champs | undefined)?.modeleId === id)
        .map((p) => [cle(p.variante as Champs), p]),
    );
    const pris = this.codesBarres((p) => (p.variante as Champs | undefined)?.modeleId === id);
    const codes = (variantes as Champs[]).map((v) =>
      String(v.codeBarre || existants.get(cle(v))?.codeBarre || ""),
    );
    for (const code of codes.filter(Boolean)) {
      if (pris.has(code)) throw refuser("Le code-barres {nom} est déjà utilisé.", code);
      pris.add(code);
    }
    const nouveaux = genererCodesInternes(codes.filter((code) => !code).length, pris);
    const famille = this.catalogue.lire(String(champs.categorieId))?.nom ?? "Divers";
    const articles: DocumentCouch[] = [];
    const produits: DocumentCouch[] = [];
    const reponse: Champs[] = [];
    for (const [i, variante] of (variantes as Champs[]).entries()) {
      const { taille, couleur } = variante;
      const nomVariante = [nom, taille, couleur].filter(Boolean).join(" · ");
      const produit = existants.get(cle(variante));
      existants.delete(cle(variante));
      const codeBarre = codes[i] || (nouveaux.shift() as string);
      const articleId = (produit?.composition as Champs[] | undefined)?.[0]?.articleId as string | undefined;
      if (!articleId) this.verifierNom("article", undefined, nomVariante);
      const article = articleId
        ? { ...this.lire(articleId), nom: nomVariante, famille, actif: true, ...sansVides({ cout, seuil }) }
        : this.neuf("article", {
            nom: nomVariante,
            famille,
            unite: "pièce",
            seuil: seuil ?? 1,
            cout: cout ?? 0,
            bloquer: true,
            actif: true,
          });
      articles.push(article);
      const fiche = {
        nom: nomVariante,
        prix: variante.prix ?? prix,
        categorieId: champs.categorieId,
        actif: true,
        codeBarre,
        variante: sansVides({ modeleId: id, taille, couleur }),
      };
      const composition = [{ articleId: article._id, quantite: 1 }];
      const complet = produit ? { ...produit, ...fiche } : this.neuf("produit", { ...fiche, composition });
      produits.push(complet);
      reponse.push({ produitId: complet._id, articleId: article._id, taille, couleur, codeBarre });
    }
    for (const retire of existants.values()) if (retire.actif) produits.push({ ...retire, actif: false });
    this.ecrire(...articles, ...produits, modele);
    this.journaliser(`modele.${_id ? "modification" : "creation"}`, nom);
    return { id, variantes: reponse };
  }

  private suivreDepuisMenu(produits: Champs[]) {
    return {
      articles: produits.map(({ produitId, unite, seuil, cout }) => {
        const produit = this.lire(produitId as string);
        const famille = this.catalogue.lire(String(produit.categorieId))?.nom ?? "Divers";
        const { id } = this.enregistrer("article", {
          nom: produit.nom,
          famille,
          unite,
          seuil,
          cout,
          bloquer: true,
        });
        this.modifier(produit._id, { composition: [{ articleId: id, quantite: 1 }] });
        return { produitId, articleId: id };
      }),
    };
  }

  private get estProprietaire() {
    return this.catalogue.lire(this.parId)?.role === "proprietaire";
  }

  /** Nobody reaches owners, and only they reach managers. */
  private exigerPouvoirSur(role: unknown) {
    if (role === "proprietaire" || (role === "gerant" && !this.estProprietaire)) throw interdit();
  }

  private creerMembre({ nom, role, pin, fonction }: Champs) {
    this.exigerPouvoirSur(role);
    const sel = randomBytes(16).toString("hex");
    const membre = this.neuf("utilisateur", {
      nom,
      role,
      sel,
      pinHash: hacherPin(String(pin), sel),
      fonction,
      actif: true,
    });
    this.ecrire(membre);
    this.journaliser("utilisateur.creation", `${nom} (${role})`);
    return { id: membre._id };
  }

  private modifierMembre(id: string, quoi: string | undefined, corps: Champs) {
    const { role } = this.lire(id, "utilisateur");
    const soi = id === this.parId;
    if (quoi === "pin" && !soi) throw interdit();
    const libre = quoi === "pin" || (quoi === "fonction" && (soi || this.estProprietaire));
    if (!libre) this.exigerPouvoirSur(role);
    if (quoi === "pin") {
      const sel = randomBytes(16).toString("hex");
      this.modifier(id, { sel, pinHash: hacherPin(String(corps.pin), sel) });
    } else if (quoi === "affectation") {
      this.exigerPouvoirSur(corps.role);
      this.modifier(id, { role: corps.role, postes: null });
    } else if (quoi === "fonction" || quoi === "postes" || quoi === "actif")
      this.modifier(id, { [quoi]: corps[quoi] });
    else throw new Refuse(404, "introuvable", "Opération inconnue.");
    this.journaliser(`utilisateur.${quoi}`, this.lire(id).nom);
    return {};
  }

  private ordonner(type: string, ids: string[]) {
    const places = ids.map((id, ordre) => ({ ...this.lire(id), ordre }));
    this.ecrire(...places.filter((d) => this.lire(d._id).ordre !== d.ordre));
    this.journaliser("catalogue.ordre", type);
    return {};
  }

  private enregistrerEtablissement(corps: Champs) {
    if ("droits" in corps && !this.estProprietaire) throw interdit();
    const ancien = this.catalogue.lire("parametres:etablissement") ?? this.neuf("parametres", {});
    const fondre = (nom: string) =>
      corps[nom] ? { [nom]: { ...(ancien[nom] as Champs), ...(corps[nom] as Champs) } } : {};
    const nouveau = { ...ancien, ...corps, ...fondre("parametres"), ...fondre("fiscalite") };
    this.ecrire({ ...sansVides(nouveau), _id: "parametres:etablissement" });
    this.journaliser("etablissement.modification", String(corps.nom ?? ""));
    return this.plateforme.fiche(this.etablissementId);
  }

  private menuPublic(changement: Champs) {
    const menuPublic = {
      ...(this.catalogue.lire("parametres:etablissement")?.menuPublic as Champs),
      ...changement,
    };
    this.enregistrerEtablissement({ menuPublic });
    return menuPublic;
  }

  private jetonTable = (nom: string) =>
    this.plateforme
      .signer({ t: nom, m: this.catalogue.lire("parametres:etablissement")?.menuPublic })
      .slice(-24);

  private transferer({ destination, lignes, note }: Champs) {
    const la = this.etablissementsFreres.find(({ id }) => id === destination);
    if (!la) throw new Refuse(404, "introuvable", "Établissement introuvable.");
    const gestionLa = new Gestion(this.plateforme, la.id, this.parId);
    const numero = `TR-${randomBytes(3).toString("hex").toUpperCase()}`;
    const crees: string[] = [];
    const envoyees = (lignes as Champs[]).map(({ articleId, quantite }) => {
      const { _id, _rev, fournisseurId, emballageId, conditionnement, ...article } = this.lire(
        articleId as string,
      );
      let arrive = gestionLa.lister("article").find((a) => nomsIdentiques(a.nom, article.nom))?._id;
      if (!arrive) {
        arrive = gestionLa.enregistrer("article", article).id as string;
        crees.push(article.nom);
      }
      return { articleId: arrive, nom: article.nom, unite: article.unite, quantite, cout: article.cout };
    });
    this.operations.ecrire([
      this.neuf("mouvement", { nature: "envoi", lignes, reference: numero, note, parId: this.parId }),
    ]);
    const depuis = { id: this.etablissementId, nom: this.plateforme.fiche(this.etablissementId).nom };
    gestionLa.operations.ecrire([
      gestionLa.neuf("transfert_stock", { numero, depuis, lignes: envoyees, note }),
    ]);
    return { numero, crees };
  }

  private get etablissementsFreres() {
    const { organisation } = this.plateforme.etablissement(this.etablissementId);
    return this.plateforme.etat.etablissements.filter((e) => e.organisation === organisation);
  }

  executer([premier = "", second = "", troisieme]: string[], corps: Champs): unknown {
    const type = TYPES[premier];
    if (type && !second) return this.enregistrer(type, corps);
    if (type && troisieme === "supprimer") return this.supprimer(type, second);
    if (type && second === "ordre") return this.ordonner(type, corps.ids as string[]);
    switch (`${premier}/${premier === "membres" ? "" : second}`) {
      case "membres/":
        return second ? this.modifierMembre(second, troisieme, corps) : this.creerMembre(corps);
      case "modeles/":
        return this.enregistrerModele(corps);
      case "articles/depuis-menu":
        return this.suivreDepuisMenu(corps.produits as Champs[]);
      case "etablissement/":
        return this.enregistrerEtablissement(corps);
      case "zones/renommer": {
        const tables = this.lister("table").filter((t) => t.zone === corps.ancien);
        this.ecrire(...tables.map((t) => ({ ...t, zone: corps.nouveau })));
        return {};
      }
      case "menu-public/": {
        const ancien = this.catalogue.lire("parametres:etablissement")?.menuPublic as Champs | undefined;
        const code = corps.regenerer || !ancien?.code ? randomBytes(6).toString("base64url") : ancien.code;
        return this.menuPublic({ actif: corps.actif ?? true, code });
      }
      case "commande-table/":
        return this.menuPublic({
          ...(corps.actif !== undefined && { commandes: corps.actif }),
          ...(corps.regenerer === true && { serie: randomBytes(4).toString("hex") }),
        });
      case "commande-table/tables":
        return {
          tables: this.lister("table")
            .filter((t) => t.actif !== false)
            .map(({ nom }) => ({ nom, jeton: this.jetonTable(nom) })),
        };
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
        return {
          membres: this.etablissementsFreres.flatMap(({ id }) =>
            this.plateforme.utilisateurs(id).map((u) => ({
              id: u._id,
              nom: u.nom,
              proprietaire: u.role === "proprietaire",
              affectations: [{ etablissementId: id, actif: u.actif }],
            })),
          ),
        };
    }
    if (premier === "tables" && troisieme === "visibilite") {
      this.modifier(second, { actif: corps.actif });
      return {};
    }
    throw new Refuse(404, "introuvable", "Opération inconnue.");
  }
}
