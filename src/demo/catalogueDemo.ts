/*
 * Turns the declaration of a trade into linked catalogue records: settings, team, categories,
 * products, stock articles, models and the rest. Records refer to one another through ids derived
 * from names, so a reference can be written before its target exists. While products are built,
 * the same pass fills the stock list, the selling habits and the bar code counter, which is why
 * supplies, products and model variants run in a fixed order. The final lists are assembled after
 * that pass.
 */
import { secteurParId } from "@/core/access/tables/secteurs";
import type {
  Article,
  Categorie,
  Forfait,
  Fournisseur,
  Modele,
  Produit,
  Promotion,
  Ressource,
  Table,
  Utilisateur,
} from "@/core/data/documents/catalogue";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { DocumentParametres } from "@/core/data/documents/parametres";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { JOUR_MS, jourIso } from "@/core/settings/jours";
import { cleEan13 } from "@/domain/catalogue/codesBarres";
import { SIGNES_MESURES, uniteMesure } from "@/domain/catalogue/mesures";
import { nomVariante } from "@/domain/catalogue/variantes";
import { sansVides } from "@/writers/ecriture";
import { type Champs, cleDe, idDe, type Metier, type ProduitDemo, type RayonDemo } from "./metier";
import { PREMIER_JOUR } from "./recit";
import { SOLDES_DEPART } from "./tenirCaisse";

/** Days before the installation on which the establishment's records were entered. */
const JOUR_CREATION = 60;
/** GS1 keeps these codes for examples: no real product carries one. */
const PREFIXE_CODES_EXEMPLE = "952";

export interface StockDemo {
  article: Article;
  /**
   * Quantity left this morning, from which approvisionner works backwards.
   */
  reste: number;
  /**
   * Days a batch keeps from its reception; absent for goods that don't expire.
   */
  conservation?: number;
}

/**
 * The team is handed over apart and isn't among the documents, whereas models and packages are
 * found only there. The articles in stocks are the same objects as those in documents.
 */
export interface CatalogueDemo {
  metier: Metier;
  documents: readonly DocumentBase[];
  parametres: DocumentParametres;
  equipe: readonly Utilisateur[];
  categories: readonly Categorie[];
  produits: readonly Produit[];
  promotions: readonly Promotion[];
  tables: readonly Table[];
  ressources: readonly Ressource[];
  fournisseurs: readonly Fournisseur[];
  stocks: readonly StockDemo[];
  /** Relative sales and most units at once, by product id. */
  habitudes: ReadonlyMap<string, { vente: number; parVente: number }>;
}

/**
 * Spread onto each user, so the whole team shares one code.
 */
export interface CodeEquipe {
  sel: string;
  pinHash: string;
}

/** Every record of the establishment, from what its trade declares. */
export function creerCatalogueDemo(
  secteur: string,
  metier: Metier,
  debutJour: number,
  code: CodeEquipe,
): CatalogueDemo {
  const appareil = nomAppareil();
  const creeLe = new Date(debutJour - JOUR_CREATION * JOUR_MS).toISOString();
  // The identity fields come after champs, so a declaration can't replace the id, type, date or
  // device.
  const fiche = <D extends DocumentBase>(type: D["type"], cle: string, champs: Champs<D>): D =>
    sansVides({ ...champs, _id: `${type}:${cle}`, type, creeLe, appareil }) as unknown as D;
  // The key comes from the name, so two records of one type need names with different keys. The
  // references made with idDe must give this same form.
  const nommee = <D extends DocumentBase>(type: D["type"], nom: string, champs: Champs<D>): D =>
    fiche<D>(type, `demo-${cleDe(nom)}`, { nom, ...champs } as Champs<D>);

  const le = jourIso(debutJour - PREMIER_JOUR * JOUR_MS);
  // Parametres and fiscalite are merged over defaults, key by key. What remains in reglages is
  // spread last and replaces a whole field: a tresorerie given there would drop the balances set
  // below.
  const { nom, ville, parametres, fiscalite, ...reglages } = metier.reglages;
  const etablissement = fiche<DocumentParametres>("parametres", "etablissement", {
    nom,
    ville,
    secteur,
    modules: [...secteurParId(secteur).modules],
    parametres: {
      pays: "CM",
      fuseau: "Africa/Douala",
      devise: "XAF",
      finJournee: 6,
      historique: 30,
      ...parametres,
    },
    fiscalite: { tva: true, taux: 19.25, rccm: "", mention: "", ...fiscalite },
    tresorerie: {
      categories: ["Loyer", "Électricité", "Eau", "Transport", "Entretien", "Salaires"],
      soldes: {
        momo: { montant: Object.values(SOLDES_DEPART).reduce((a, b) => a + b), le },
        banque: { montant: metier.activite.banque, le },
      },
    },
    ...reglages,
  });

  const equipe = metier.equipe.map(({ nom, role, fonction }) =>
    nommee<Utilisateur>("utilisateur", nom, { role, fonction, actif: true, ...code }),
  );
  const fournisseurs = metier.fournisseurs.map(({ nom, ...champs }) =>
    nommee<Fournisseur>("fournisseur", nom, { telephone: "", delai: 1, note: "", actif: true, ...champs }),
  );
  // The position of the shelf in the declaration becomes its display order, and the parent is
  // referred to by name.
  const categories = metier.rayons.map(({ nom, station = "bar", parent }, ordre) =>
    nommee<Categorie>("categorie", nom, { station, ordre, parentId: parent && idDe("categorie", parent) }),
  );

  const stocks: StockDemo[] = [];
  // Registers an article to follow and returns the composition of a product that uses one unit of
  // it per sale.
  const suivre = (
    nom: string,
    famille: string,
    { cout, reste, conservation, fournisseur, article }: NonNullable<ProduitDemo["stock"]>,
    unite = "pièce",
  ) => {
    // The alert threshold is a third of the stock, capped at 6: 12 left gives 4, 30 left gives 6.
    // The article's own fields replace these defaults, but consigne is applied last and forces a
    // threshold of 0 without blocking.
    const fiche = nommee<Article>("article", nom, {
      famille,
      unite,
      seuil: Math.min(6, Math.floor(reste / 3)),
      cout,
      couverture: 7,
      bloquer: true,
      perissable: conservation !== undefined,
      actif: true,
      fournisseurId: fournisseur && idDe("fournisseur", fournisseur),
      ...article,
      ...(article?.consigne && { seuil: 0, bloquer: false }),
    });
    stocks.push({ article: fiche, reste, conservation });
    return [{ articleId: fiche._id, quantite: 1 }];
  };
  // Supplies are followed without being sold themselves, so the returned composition is dropped;
  // recipes reach them by name.
  for (const { nom, unite, ...stock } of metier.fournitures ?? []) suivre(nom, "Fournitures", stock, unite);

  const habitudes = new Map<string, { vente: number; parVente: number }>();
  let codes = 0;
  // Three digits of prefix and nine of counter make twelve, and the check digit completes the
  // thirteen of an EAN-13. The first code starts with 952000007919. Codes depend on the order of
  // calls, so a product inserted earlier shifts the ones after it.
  const codeSuivant = () => {
    const chiffres = PREFIXE_CODES_EXEMPLE + String(++codes * 7919).padStart(9, "0");
    return chiffres + cleEan13(chiffres);
  };
  const produit = (
    { nom, vente = 1, parVente = 1, stock, recette, codeBarre, photo, unitesVente, ...champs }: ProduitDemo,
    rayon: RayonDemo,
  ): Produit => {
    const fournitures = Object.entries(recette ?? {}).map(([nom, quantite]) => ({
      articleId: idDe("article", nom),
      quantite,
    }));
    const unite = champs.parPoids ? SIGNES_MESURES[uniteMesure(champs)] : undefined;
    // The shelf's supplier comes first, so that one named in the product's own stock takes its
    // place.
    const suivi =
      stock && suivre(nom, rayon.nom, { fournisseur: rayon.fournisseur, ...sansVides(stock) }, unite);
    // A product may use its own article, the ingredients of a recipe, or both; with neither, the
    // field is left undefined instead of an empty list.
    const composition = [...(suivi ?? []), ...fournitures];
    // A declared bar code wins over a generated one, which is given when the shelf asks for codes.
    // Each selling unit takes a code of its own.
    const fiche = nommee<Produit>("produit", nom, {
      categorieId: idDe("categorie", rayon.nom),
      actif: true,
      composition: composition.length ? composition : undefined,
      codeBarre: codeBarre ?? (rayon.codes && codeSuivant()),
      photo: photo && `/demo/photos/${photo}.svg`,
      unitesVente: unitesVente?.map((unite) => ({ ...unite, codeBarre: codeSuivant() })),
      ...champs,
    });
    habitudes.set(fiche._id, { vente, parVente });
    return fiche;
  };
  // This list is still open: the variants of the models are pushed onto it below.
  const produits = metier.rayons.flatMap((rayon) => rayon.produits.map((un) => produit(un, rayon)));

  // The remaining fields, such as the price, belong to the variants and not to the model record.
  const modeles = (metier.modeles ?? []).map(({ nom, rayon, tailles, couleurs, restes, cout, ...champs }) => {
    const modele = nommee<Modele>("modele", nom, {
      categorieId: idDe("categorie", rayon),
      tailles: [...tailles],
      couleurs: [...couleurs],
      actif: true,
    });
    // The model has to name a declared shelf. The cast hides a failed search, and produit would
    // then throw on reading the shelf.
    const parent = metier.rayons.find((un) => un.nom === rayon) as RayonDemo;
    for (const taille of tailles)
      for (const couleur of couleurs) {
        // Numbers the grid size by size. With 2 colours, the third size in the second colour is 2
        // * 2 + 1 = 5, and a list of 4 remaining stocks starts over, giving index 1. An empty list
        // gives 0.
        const rang = tailles.indexOf(taille) * couleurs.length + couleurs.indexOf(couleur);
        const stock = { cout, reste: restes[rang % restes.length] ?? 0, article: { seuil: 1 } };
        const variante = { modeleId: modele._id, taille, couleur };
        const fiche = { ...champs, nom: nomVariante(nom, taille, couleur), stock, variante };
        // The code is set after the spread, so each variant gets its own even if the model
        // declares one.
        produits.push(produit({ ...fiche, codeBarre: codeSuivant() }, parent));
      }
    return modele;
  });

  const tables = (metier.tables ?? []).map(({ nom, ...champs }, ordre) =>
    nommee<Table>("table", nom, { actif: true, ordre, ...champs }),
  );
  const ressources = (metier.ressources ?? []).map(({ nom, ...champs }, ordre) =>
    nommee<Ressource>("ressource", nom, { ordre, actif: true, ...champs }),
  );
  // Shelves and products are declared by name and become ids here; empty lists stand when none are
  // named.
  const promotions = (metier.promotions ?? []).map(({ nom, categories = [], produits = [], ...champs }) =>
    nommee<Promotion>("promotion", nom, {
      actif: true,
      jours: [],
      categories: categories.map((rayon) => idDe("categorie", rayon)),
      produits: produits.map((produit) => idDe("produit", produit)),
      ...champs,
    }),
  );
  // The number of sessions is kept for the formula that counts them and left out for the others.
  const forfaits = (metier.forfaits ?? []).map(({ nom, prestations, ...champs }) =>
    nommee<Forfait>("forfait", nom, {
      actif: true,
      prestations: Object.entries(prestations).map(([produit, seances]) => ({
        produitId: idDe("produit", produit),
        ...(champs.formule === "seances" && { seances }),
      })),
      ...champs,
    }),
  );

  // Read once products and variants are done, as both add to stocks.
  const articles = stocks.map(({ article }) => article);
  return {
    metier,
    documents: [
      etablissement,
      ...categories,
      ...produits,
      ...articles,
      ...modeles,
      ...fournisseurs,
      ...tables,
      ...ressources,
      ...promotions,
      ...forfaits,
    ],
    parametres: etablissement,
    equipe,
    categories,
    produits,
    promotions,
    tables,
    ressources,
    fournisseurs,
    stocks,
    habitudes,
  };
}
