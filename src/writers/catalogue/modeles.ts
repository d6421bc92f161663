/*
 * Saves a model that comes in sizes and colours, along with one product and one stock article per
 * variant. Everything is read and checked first, then written in a single batch, and journalled
 * last. Variants are matched with the stored products by size and colour, not by name, so renaming
 * the model keeps their ids, codes and stock articles. Variants no longer asked for are taken off
 * sale, not deleted.
 */
import { baseCatalogue } from "@/core/data/bases";
import type { Article, Categorie, Modele, Produit } from "@/core/data/documents/catalogue";
import { horodatage, journaliserApres, nomAppareil, nouvelId } from "@/core/data/ecrireDocument";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { codesDuProduit, genererCodesInternes } from "@/domain/catalogue/codesBarres";
import { cleVariante, nomVariante } from "@/domain/catalogue/variantes";
import { ecrireEnLot, lireCatalogueParType, sansVides } from "../ecriture";
import { refuserDoublon } from "./enregistrement";
import { articleDeProduit } from "./produits";

/**
 * A variant without a price takes that of the model. A blank code keeps the one it has, or gets a
 * new internal one.
 */
export interface VarianteDemandee {
  taille?: string;
  couleur?: string;
  codeBarre?: string;
  prix?: number;
}

export interface FicheModele {
  _id?: string;
  nom: string;
  categorieId: string;
  tailles: string[];
  couleurs: string[];
  actif?: boolean;
  prix: number;
  /**
   * Left out, the cost and threshold leave existing stock articles as they are. New articles then
   * start with a cost of 0 and a threshold of 1.
   */
  cout?: number;
  seuil?: number;
  variantes: VarianteDemandee[];
}

/** The code of each variant: typed, else the one it has, else a new internal one. */
function codesDesVariantes(
  variantes: readonly VarianteDemandee[],
  existants: ReadonlyMap<string, Produit>,
  pris: ReadonlySet<string>,
): string[] {
  // A copy that grows with each code claimed below, so that the same code typed on two variants of
  // the form is caught, as well as one taken by another product.
  const utilises = new Set(pris);
  const codes = variantes.map(({ taille, couleur, codeBarre }) => {
    const code = codeBarre?.trim() || existants.get(cleVariante(taille, couleur))?.codeBarre || "";
    if (code && utilises.has(code))
      throw new Error(traduire("Le code-barres {code} est déjà utilisé.", { code }));
    if (code) utilises.add(code);
    return code;
  });
  // Runs once all the typed and kept codes are in `utilises`, so that the generator knows of them,
  // including those of later variants. With codes "A", "" and "", two are generated.
  const nouveaux = genererCodesInternes(codes.filter((code) => !code).length, utilises);
  // Fills the gaps in order, so the result keeps the order of the variants. The caller reads it by
  // index.
  return codes.map((code) => code || (nouveaux.shift() as string));
}

export async function enregistrerModeleLocal(fiche: FicheModele, parId: string) {
  const [produits, articles, categories, modeles] = await Promise.all([
    lireCatalogueParType<Produit>("produit"),
    lireCatalogueParType<Article>("article"),
    lireCatalogueParType<Categorie>("categorie"),
    lireCatalogueParType<Modele>("modele"),
  ]);
  refuserDoublon(modeles, fiche, (nom) => traduire("Le modèle « {nom} » existe déjà.", { nom }));
  const ancien = modeles.find(({ _id }) => _id === fiche._id);
  const modeleId = ancien?._id ?? `modele:${nouvelId()}`;
  const famille = categories.find(({ _id }) => _id === fiche.categorieId)?.nom ?? "Divers";
  // A product belongs to the model through `variante.modeleId`. Inactive ones count too, so a size
  // that comes back finds its old product again.
  const estVariante = (produit: Produit) => produit.variante?.modeleId === modeleId;
  const existants = new Map(
    produits.filter(estVariante).map((p) => [cleVariante(p.variante?.taille, p.variante?.couleur), p]),
  );
  // The codes of this model's own products are left out, otherwise saving it again unchanged would
  // be refused.
  const pris = new Set(produits.filter((produit) => !estVariante(produit)).flatMap(codesDuProduit));
  const codes = codesDesVariantes(fiche.variantes, existants, pris);

  const estampille = { creeLe: horodatage(), appareil: nomAppareil() };
  const variantes = fiche.variantes.map(({ taille, couleur, prix }, rang) => {
    const nom = nomVariante(fiche.nom, taille, couleur);
    const existant = existants.get(cleVariante(taille, couleur));
    // The stock article is reached through the first line of the product's composition. A new
    // variant has none.
    const suivi = articles.find(({ _id }) => _id === existant?.composition?.[0]?.articleId);
    // Only an article about to be created has its name checked: an existing one would clash with
    // itself.
    if (!suivi)
      refuserDoublon(articles, { nom }, (doublon) =>
        traduire("L'article de stock « {nom} » existe déjà.", { nom: doublon }),
      );
    // `??` lets a typed 0 through: with a stored cost of 500, a missing cost keeps 500 and a cost
    // of 0 replaces it.
    const article: Article = suivi
      ? {
          ...suivi,
          nom,
          famille,
          actif: true,
          cout: fiche.cout ?? suivi.cout,
          seuil: fiche.seuil ?? suivi.seuil,
        }
      : articleDeProduit(
          { nom, famille, unite: "pièce", seuil: fiche.seuil ?? 1, cout: fiche.cout ?? 0 },
          estampille,
        );
    // An existing product keeps its id and whatever isn't set here. Its composition is replaced
    // only when a stock article was just created for it, so other ingredients of a tracked variant
    // survive.
    const produit: Produit = {
      ...(existant ?? { ...estampille, _id: `produit:${nouvelId()}`, type: "produit" }),
      nom,
      prix: prix ?? fiche.prix,
      categorieId: fiche.categorieId,
      actif: true,
      codeBarre: codes[rang],
      variante: sansVides({ modeleId, taille: taille || undefined, couleur: couleur || undefined }),
      ...(!suivi && { composition: [{ articleId: article._id, quantite: 1 }] }),
    };
    return { taille, couleur, article, produit };
  });
  const gardes = new Set(variantes.map(({ produit }) => produit._id));
  // With S and M stored and S and L asked for, M is withdrawn, S is updated and L is created.
  // Products already inactive aren't written again.
  const retires = [...existants.values()].filter(({ _id, actif }) => actif && !gardes.has(_id));

  const modele: Modele = {
    ...(ancien ?? { ...estampille, _id: modeleId, type: "modele" }),
    nom: fiche.nom,
    categorieId: fiche.categorieId,
    tailles: fiche.tailles,
    couleurs: fiche.couleurs,
    actif: fiche.actif ?? true,
  };
  // Withdrawn products only lose `actif`. Their stock articles aren't touched here.
  const documents = [
    ...variantes.map(({ article }) => article),
    ...variantes.map(({ produit }) => produit),
    ...retires.map((produit) => ({ ...produit, actif: false })),
    modele,
  ];
  await ecrireEnLot(documents, baseCatalogue);
  const compte = traduirePluriel(variantes.length, "{n} variante", "{n} variantes");
  await journaliserApres(
    parId,
    ancien ? "modele.modification" : "modele.creation",
    `${fiche.nom} · ${compte}`,
  );
  // Gives the ids and final codes in the order of the form, including the codes generated on the
  // way.
  return {
    id: modeleId,
    variantes: variantes.map(({ taille, couleur, article, produit }) => ({
      produitId: produit._id,
      articleId: article._id,
      taille,
      couleur,
      codeBarre: produit.codeBarre,
    })),
  };
}
