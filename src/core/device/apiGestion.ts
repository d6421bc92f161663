import type { Role } from "@/core/data/documents/catalogue";
import { appelPoste, ErreurApi, erreurSessionRequise } from "./appelServeur";
import type { Etablissement } from "./poste";
import { definirJetonGestion, sessionUtilisateur } from "./sessionUtilisateur";

/** Opens a management session against a member's code, and keeps it for the person signed in. */
export async function ouvrirSessionGestion(utilisateurId: string, pin: string): Promise<string> {
  const personne = () => sessionUtilisateur.getState().utilisateur?._id;
  const auDepart = personne();
  const { session } = await appelPoste<{ session: string }>("POST", "/v1/sessions", { utilisateurId, pin });
  // Meanwhile the person may have left, or another have come: their session isn't that one's.
  const presente = personne();
  if (presente ? presente === utilisateurId : !auDepart) definirJetonGestion(session);
  return session;
}

/** A call under both credentials: the device's and the management session's. */
export async function appelSousSession<Reponse = Record<string, unknown>>(
  chemin: string,
  corps: unknown,
  abandonnable = false,
): Promise<Reponse> {
  const { jetonGestion } = sessionUtilisateur.getState();
  if (!jetonGestion) throw erreurSessionRequise();
  try {
    const entetes = { "X-Session-Gestion": jetonGestion };
    return await appelPoste<Reponse>("POST", chemin, corps, entetes, abandonnable);
  } catch (erreur) {
    const perimee = erreur instanceof ErreurApi && erreur.code === "session_requise";
    if (perimee && sessionUtilisateur.getState().jetonGestion === jetonGestion) definirJetonGestion(null);
    throw erreur;
  }
}

/** `unique`: asked twice, it would be done twice. The server's answer is then waited for, however long it takes. */
const appelGestion = <Reponse = Record<string, unknown>>(chemin: string, corps: unknown, unique = false) =>
  appelSousSession<Reponse>(`/v1/gestion${chemin}`, corps, !unique);

export interface MembreOrganisation {
  id: string;
  nom: string;
  proprietaire: boolean;
  affectations: { etablissementId: string; etablissement: string; role: Role; actif: boolean }[];
}

/** The product and the stock article of one size and colour of a clothing model. */
export interface VarianteEnregistree {
  produitId: string;
  articleId: string;
  taille?: string;
  couleur?: string;
  codeBarre: string;
}

const CHEMINS_ORDRE: Record<string, string> = { categorie: "/categories/ordre", table: "/tables/ordre" };

const e = encodeURIComponent;

/**
 * Changes that only the server makes on a paired device; they come back by replication.
 * Purchase orders, stock movements, counts and clients are the exception: every device writes them locally.
 */
export const apiGestion = {
  creerMembre: (membre: { nom: string; role: string; pin: string; fonction?: string }) =>
    appelGestion<{ id: string }>("/membres", membre, true),
  definirFonction: (id: string, fonction: string) => appelGestion(`/membres/${e(id)}/fonction`, { fonction }),
  definirPostes: (id: string, postes: string[]) => appelGestion(`/membres/${e(id)}/postes`, { postes }),
  changerActif: (id: string, actif: boolean) => appelGestion(`/membres/${e(id)}/actif`, { actif }),
  changerMonCode: (id: string, pin: string) => appelGestion(`/membres/${e(id)}/pin`, { pin }),
  affecter: (id: string, role: string) => appelGestion(`/membres/${e(id)}/affectation`, { role }),
  membresOrganisation: () => appelGestion<{ membres: MembreOrganisation[] }>("/organisation/membres", {}),

  enregistrerProduit: (produit: { _id?: string }) =>
    appelGestion<{ id: string }>("/produits", produit, !produit._id),
  enregistrerArticle: (article: object) => appelGestion<{ id: string }>("/articles", article),
  suivreDepuisMenu: (produits: { produitId: string; unite: string; seuil: number; cout: number }[]) =>
    appelGestion<{ articles: { produitId: string; articleId: string }[] }>("/articles/depuis-menu", {
      produits,
    }),
  enregistrerModele: (modele: object) =>
    appelGestion<{ id: string; variantes: VarianteEnregistree[] }>("/modeles", modele),
  enregistrerFournisseur: (fournisseur: object) => appelGestion<{ id: string }>("/fournisseurs", fournisseur),
  enregistrerCategorie: (categorie: object) => appelGestion<{ id: string }>("/categories", categorie),
  supprimerCategorie: (id: string) => appelGestion(`/categories/${e(id)}/supprimer`, {}),
  enregistrerPromotion: (promotion: object) => appelGestion<{ id: string }>("/promotions", promotion),
  supprimerPromotion: (id: string) => appelGestion(`/promotions/${e(id)}/supprimer`, {}),
  enregistrerForfait: (forfait: object) => appelGestion<{ id: string }>("/forfaits", forfait),
  supprimerForfait: (id: string) => appelGestion(`/forfaits/${e(id)}/supprimer`, {}),

  enregistrerRessource: (ressource: object) => appelGestion<{ id: string }>("/ressources", ressource),
  enregistrerTable: (table: object) => appelGestion<{ id: string }>("/tables", table),
  changerVisibiliteTable: (id: string, actif: boolean) =>
    appelGestion(`/tables/${e(id)}/visibilite`, { actif }),
  renommerZone: (ancien: string, nouveau: string) => appelGestion("/zones/renommer", { ancien, nouveau }),
  ordonner: (genre: string, ids: string[]) =>
    appelGestion(CHEMINS_ORDRE[genre] ?? "/ressources/ordre", { ids }),

  enregistrerEtablissement: (reglages: object) => appelGestion<Etablissement>("/etablissement", reglages),
  menuPublic: (reglages: object) => appelGestion("/menu-public", reglages),
  commandeTable: (reglages: object) => appelGestion("/commande-table", reglages),
  codesTables: () => appelGestion<{ tables: { nom: string; jeton: string }[] }>("/commande-table/tables", {}),

  destinationsTransfert: () =>
    appelGestion<{ id: string; nom: string; ville?: string }[]>("/stock/destinations", {}),
  transfererStock: (transfert: {
    destination: string;
    lignes: { articleId: string; quantite: number }[];
    note?: string;
  }) => appelGestion<{ numero: string; crees: string[] }>("/stock/transferts", transfert, true),

  bon: (bon: object) => appelGestion("/stock/bons", bon),
  modifierBon: (id: string, modifications: object) =>
    appelGestion(`/stock/bons/${e(id)}/modification`, modifications),
  envoyerBon: (id: string, canal: string) => appelGestion(`/stock/bons/${e(id)}/envoi`, { canal }),
  cloturerBon: (id: string, motif: string) => appelGestion(`/stock/bons/${e(id)}/cloture`, { motif }),
  mouvement: (mouvement: object) => appelGestion("/stock/mouvements", mouvement),
  inventaire: (inventaire: object) => appelGestion("/stock/inventaires", inventaire),
  client: (client: object) => appelGestion("/clients", client),
};
