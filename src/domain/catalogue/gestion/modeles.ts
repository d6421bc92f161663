import type { Article, Modele, Produit } from "@/core/data/documents/catalogue";
import type { VarianteEnregistree } from "@/core/device/apiGestion";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { codesDuProduit, genererCodesInternes } from "../codesBarres";
import { cleVariante, nomVariante } from "../variantes";
import { refusNomArticle } from "./articles";
import { articleDeProduit, familleDeCategorie } from "./produits";
import {
  changee,
  nomDemande,
  nouvelle,
  RefusGestion,
  type Regle,
  refuserDoublon,
  retrouver,
  sansNuls,
} from "./regle";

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
  const utilises = new Set(pris);
  const codes = variantes.map(({ taille, couleur, codeBarre }) => {
    const code = codeBarre?.trim() || existants.get(cleVariante(taille, couleur))?.codeBarre || "";
    if (code && utilises.has(code))
      throw new RefusGestion(traduire("Le code-barres {code} est déjà utilisé.", { code }));
    if (code) utilises.add(code);
    return code;
  });
  const manquants = codes.filter((code) => !code).length;
  const nouveaux = genererCodesInternes(manquants, utilises, Date.parse(maintenant));
  return codes.map((code) => code || (nouveaux.shift() as string));
}

export const enregistrerModele: Regle<FicheModele, { id: string; variantes: VarianteEnregistree[] }> = (
  catalogue,
  demande,
  contexte,
) => {
  const { produits, articles, modeles } = catalogue;
  const { categorieId, cout, seuil, variantes: demandees = [] } = demande;
  const nomModele = nomDemande(demande);
  const ancien = retrouver(modeles, demande._id);
  refuserDoublon(modeles, { _id: demande._id, nom: nomModele }, (nom) =>
    traduire("Le modèle « {nom} » existe déjà.", { nom }),
  );
  const champs = {
    nom: nomModele,
    categorieId,
    tailles: demande.tailles ?? [],
    couleurs: demande.couleurs ?? [],
    actif: demande.actif ?? true,
  };
  const modele = ancien ? changee(ancien, champs) : nouvelle<Modele>("modele", champs, contexte);

  const estVariante = ({ variante }: Produit) => variante?.modeleId === modele._id;
  const existants = new Map(
    produits.filter(estVariante).map((p) => [cleVariante(p.variante?.taille, p.variante?.couleur), p]),
  );
  const pris = new Set(produits.filter((produit) => !estVariante(produit)).flatMap(codesDuProduit));
  const codes = codesDesVariantes(demandees, existants, pris, contexte.maintenant);
  const famille = familleDeCategorie(catalogue, categorieId);

  const variantes = demandees.map(({ taille, couleur, prix }, rang) => {
    const nom = nomVariante(nomModele, taille, couleur);
    const existant = existants.get(cleVariante(taille, couleur));
    const suivi = articles.find(({ _id }) => _id === existant?.composition?.[0]?.articleId);
    if (!suivi) refuserDoublon(articles, { nom }, refusNomArticle);
    const article: Article = suivi
      ? changee(suivi, { nom, famille, actif: true, ...sansNuls({ cout, seuil }) })
      : articleDeProduit({ nom, famille, unite: "pièce", seuil: seuil ?? 1, cout: cout ?? 0 }, contexte);
    const vendu: Partial<Produit> = {
      nom,
      prix: prix ?? demande.prix,
      categorieId,
      actif: true,
      codeBarre: codes[rang],
      variante: sansNuls({
        modeleId: modele._id,
        taille: taille || undefined,
        couleur: couleur || undefined,
      }),
      ...(!suivi && { composition: [{ articleId: article._id, quantite: 1 }] }),
    };
    const produit = existant ? changee(existant, vendu) : nouvelle<Produit>("produit", vendu, contexte);
    return { taille, couleur, article, produit };
  });
  const gardes = new Set(variantes.map(({ produit }) => produit._id));
  const retires = [...existants.values()].filter(({ _id, actif }) => actif && !gardes.has(_id));

  const compte = traduirePluriel(variantes.length, "{n} variante", "{n} variantes");
  return {
    fiches: [
      ...variantes.map(({ article }) => article),
      ...variantes.map(({ produit }) => produit),
      ...retires.map((produit) => changee(produit, { actif: false })),
      modele,
    ],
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
