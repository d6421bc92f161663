/*
 * Turns the form of a model into one decision holding the model, a product and a stock article for
 * each requested variant, and the stored variants that the request leaves out. A variant is
 * matched to its stored product by the key of its size and colour, not by an id, and that match
 * decides whether its barcode, article and product are reused or created. Barcodes are settled
 * first for the whole list and then read back by rank, so both lists must keep the same order. A
 * refusal at any step throws, so no partial decision comes out.
 */
import type { Article, Modele, Produit } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import type { VarianteEnregistree } from "@/core/device/apiGestion";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { codesDuProduit, genererCodesInternes } from "../codesBarres";
import { cleVariante, combinaisonsVariantes, nomVariante } from "../variantes";
import { nouveauCout, refusNomArticle } from "./articles";
import { articleDeProduit, familleDeCategorie } from "./produits";
import {
  changee,
  exigerCategorie,
  nomDemande,
  nouvelle,
  RefusGestion,
  type Regle,
  refuserDoublon,
  rempli,
  retrouver,
  sansNuls,
} from "./regle";

/**
 * Without a price the variant takes the model's, and a blank barcode keeps the stored one or gets
 * a new one.
 */
export interface VarianteDemandee {
  taille?: string;
  couleur?: string;
  codeBarre?: string;
  prix?: number;
}

/**
 * The list of variants is complete: a stored variant missing from it is taken off sale. An absent
 * `actif` counts as true, for a stored model too.
 */
export interface FicheModele {
  _id?: string;
  nom: string;
  categorieId: string;
  tailles: string[];
  couleurs: string[];
  actif?: boolean;
  prix: number;
  /** Counts from now on for the variants in stock: what was bought before keeps its own. */
  cout?: number;
  seuil?: number;
  variantes: VarianteDemandee[];
}

/** The code of each variant: typed, else the one it has, else a new internal one. */
function codesDesVariantes(
  variantes: readonly VarianteDemandee[],
  existants: ReadonlyMap<string, Produit>,
  pris: ReadonlySet<string>,
  maintenant: string,
): string[] {
  // Copied because codes are added along the way, which also catches a code that appears twice in
  // the same request.
  const utilises = new Set(pris);
  const codes = variantes.map(({ taille, couleur, codeBarre }) => {
    // A blank code falls back to the stored one, so emptying the field doesn't remove it. The
    // fallback is checked too: if one variant keeps 111 and another types 111, the save is
    // refused.
    const code = codeBarre?.trim() || existants.get(cleVariante(taille, couleur))?.codeBarre || "";
    if (code && utilises.has(code))
      throw new RefusGestion(traduire("Le code-barres {code} est déjà utilisé.", { code }));
    if (code) utilises.add(code);
    return code;
  });
  const manquants = codes.filter((code) => !code).length;
  const nouveaux = genererCodesInternes(manquants, utilises, Date.parse(maintenant));
  // New codes fill the gaps in order: with A, blank, B, blank, two are generated, the first for
  // rank 1 and the second for rank 3.
  return codes.map((code) => code || (nouveaux.shift() as string));
}

/** What the model says itself, with the sizes and colours that it doesn't sell together. */
function champsModele(
  { categorieId, tailles = [], couleurs = [], actif = true, variantes = [] }: FicheModele,
  nom: string,
): Partial<Modele> {
  const vendues = new Set(variantes.map(({ taille, couleur }) => cleVariante(taille, couleur)));
  // Sizes S and M in red and blue make four pairs; if three are requested, the fourth is listed
  // here.
  const horsVente = combinaisonsVariantes(tailles, couleurs)
    .map(({ taille, couleur }) => cleVariante(taille, couleur))
    .filter((paire) => !vendues.has(paire));
  return { nom, categorieId, tailles, couleurs, actif, horsVente: actif ? undefined : rempli(horsVente) };
}

/** The products that are no longer variants of their model, where that changes them. */
function retirerVariantes(
  retirees: readonly Produit[],
  categorieId: string,
  codesPris: ReadonlySet<string>,
): Produit[] {
  return retirees.flatMap((produit) => {
    // Its code may have gone to another variant.
    const codeBarre = codesPris.has(produit.codeBarre ?? "") ? undefined : produit.codeBarre;
    // A retired variant that already stands this way yields nothing, so saving the model again
    // doesn't rewrite it.
    if (!produit.actif && codeBarre === produit.codeBarre && categorieId === produit.categorieId) return [];
    return changee(produit, { actif: false, codeBarre, categorieId });
  });
}

export const enregistrerModele: Regle<FicheModele, { id: string; variantes: VarianteEnregistree[] }> = (
  catalogue,
  demande,
  contexte,
) => {
  const { produits, articles, modeles } = catalogue;
  const { categorieId, cout, seuil, actif = true, variantes: demandees = [] } = demande;
  const nomModele = nomDemande(demande);
  const ancien = retrouver(modeles, demande._id);
  refuserDoublon(modeles, { _id: demande._id, nom: nomModele }, (nom) =>
    traduire("Le modèle « {nom} » existe déjà.", { nom }),
  );
  exigerCategorie(catalogue, demande, ancien);
  const champs = champsModele(demande, nomModele);
  // Built before the variants because their products carry its id. For a new model that id matches
  // no stored product, so `existants` is empty.
  const modele = ancien ? changee(ancien, champs) : nouvelle<Modele>("modele", champs, contexte);

  const estVariante = ({ variante }: Produit) => variante?.modeleId === modele._id;
  const existants = new Map(
    produits.filter(estVariante).map((p) => [cleVariante(p.variante?.taille, p.variante?.couleur), p]),
  );
  // The codes of this model's own variants are left out, so that one of them can pass to a sister
  // in the same save.
  const pris = new Set(produits.filter((produit) => !estVariante(produit)).flatMap(codesDuProduit));
  const codes = codesDesVariantes(demandees, existants, pris, contexte.maintenant);
  const famille = familleDeCategorie(catalogue, categorieId);

  const suivis = indexerParId(articles);
  const articleDe = (produit: Produit | undefined) => suivis.get(produit?.composition?.[0]?.articleId ?? "");
  // What isn't said of a new variant is as with its sisters.
  const soeurs = [...existants.values()];
  // A sister on sale is preferred to a retired one as the source of the threshold and cost.
  const soeur = articleDe(soeurs.find((produit) => produit.actif) ?? soeurs[0]);

  const variantes = demandees.map(({ taille, couleur, prix }, rang) => {
    const nom = nomVariante(nomModele, taille, couleur);
    const existant = existants.get(cleVariante(taille, couleur));
    const suivi = articleDe(existant);
    // Only a variant without an article is checked, since a new article is about to take that
    // name.
    if (!suivi) refuserDoublon(articles, { nom }, refusNomArticle);
    // An absent cost or threshold must be dropped before the spread: as undefined it would erase
    // the stored value. Zero passes through.
    const article: Article = suivi
      ? changee(suivi, { nom, famille, actif: true, ...sansNuls({ cout, seuil }) })
      : articleDeProduit(
          {
            nom,
            famille,
            unite: "pièce",
            seuil: seuil ?? soeur?.seuil ?? 1,
            cout: cout ?? soeur?.cout ?? 0,
          },
          contexte,
        );
    // The composition is written only when the article is new, so a variant already tied to one
    // keeps its composition as it stands.
    const vendu: Partial<Produit> = {
      nom,
      prix: prix ?? demande.prix,
      categorieId,
      actif,
      codeBarre: codes[rang],
      variante: sansNuls({
        modeleId: modele._id,
        taille: taille || undefined,
        couleur: couleur || undefined,
      }),
      ...(!suivi && { composition: [{ articleId: article._id, quantite: 1 }] }),
    };
    const produit = existant ? changee(existant, vendu) : nouvelle<Produit>("produit", vendu, contexte);
    return { taille, couleur, suivi, article, produit };
  });
  const gardes = new Set(variantes.map(({ produit }) => produit._id));
  const retirees = soeurs.filter(({ _id }) => !gardes.has(_id));
  // A new article carries its cost from creation, so only articles that existed before get a cost
  // document, and only when the request gives a cost.
  const couts = variantes.flatMap(({ suivi }) =>
    suivi && cout !== undefined ? nouveauCout(suivi, cout, contexte) : [],
  );

  const compte = traduirePluriel(variantes.length, "{n} variante", "{n} variantes");
  return {
    fiches: [
      ...variantes.map(({ article }) => article),
      ...variantes.map(({ produit }) => produit),
      ...retirerVariantes(retirees, categorieId, new Set(codes)),
      modele,
    ],
    faits: couts,
    journal: {
      action: ancien ? "modele.modification" : "modele.creation",
      detail: `${nomModele} · ${compte}`,
    },
    reponse: {
      id: modele._id,
      variantes: variantes.map(({ taille, couleur, article, produit }) => ({
        produitId: produit._id,
        articleId: article._id,
        taille,
        couleur,
        codeBarre: produit.codeBarre as string,
      })),
    },
  };
};
