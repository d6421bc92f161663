/*
 * Sends the management changes of a signed-in member to the server, under the device's token and
 * the token of a management session. A code typed by the member is exchanged for that session
 * token, which is kept in the `sessionUtilisateur` store. Later calls read it from there, and wait
 * for an exchange still under way when there is none. The entries of `apiGestion` only build a
 * path and a body, so a missing or refused session is handled in one place. A caller that gets
 * `session_requise` has to open a session before it tries again.
 */
import type { Role } from "@/core/data/documents/catalogue";
import type { PartLot } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { appelPoste, ErreurApi, erreurSessionRequise } from "./appelServeur";
import type { Etablissement } from "./poste";
import { definirJetonGestion, sessionUtilisateur } from "./sessionUtilisateur";

/**
 * The last exchange of a code for a session, settled or not. It never rejects, so a call can await
 * it without handling a failure that belongs to whoever typed the code.
 */
let ouverture: Promise<unknown> | undefined;

/** Opens a management session against a member's code, and keeps it for the person signed in. */
export function ouvrirSessionGestion(utilisateurId: IdPersonne, pin: string): Promise<string> {
  const session = demanderSession(utilisateurId, pin);
  // Only the kept copy swallows the failure: the caller still gets the rejection through
  // `session`.
  ouverture = session.catch(() => {});
  return session;
}

async function demanderSession(utilisateurId: IdPersonne, pin: string): Promise<string> {
  const personne = () => sessionUtilisateur.getState().utilisateur?._id;
  // Read before the request leaves, to tell somebody who left meanwhile from a code typed while
  // nobody was signed in yet.
  const auDepart = personne();
  const { session } = await appelPoste<{ session: string }>("POST", "/v1/sessions", {
    corps: { utilisateurId, pin },
  });
  // Meanwhile the person may have left, or another have come: their session isn't that one's.
  const presente = personne();
  // With somebody present, the token is kept only if the code was theirs. With nobody present, it
  // is kept only if nobody was there at the start either. If A was signed in at the start and has
  // left since, `presente` is undefined and `auDepart` is A, so the token is returned but not
  // stored.
  if (presente ? presente === utilisateurId : !auDepart) definirJetonGestion(session);
  return session;
}

/** A call under both credentials: the device's and the management session's. */
export async function appelSousSession<Reponse = Record<string, unknown>>(
  chemin: string,
  corps: unknown,
  cle?: string,
): Promise<Reponse> {
  // Whoever has just typed their code isn't asked for it again because the answer is still on its way.
  if (!sessionUtilisateur.getState().jetonGestion) await ouverture;
  // Read again after the wait, as the exchange may have stored a token. If it failed, or its token
  // wasn't kept, the call ends here without a request.
  const { jetonGestion } = sessionUtilisateur.getState();
  if (!jetonGestion) throw erreurSessionRequise();
  try {
    const entetes = { "X-Session-Gestion": jetonGestion };
    return await appelPoste<Reponse>("POST", chemin, { corps, entetes, cle });
  } catch (erreur) {
    const perimee = erreur instanceof ErreurApi && erreur.code === "session_requise";
    // Only the very token that was refused is dropped. A newer one, stored while this call was
    // under way, stays in place, and other errors leave the session alone.
    if (perimee && sessionUtilisateur.getState().jetonGestion === jetonGestion) definirJetonGestion(null);
    throw erreur;
  }
}

const appelGestion = <Reponse = Record<string, unknown>>(chemin: string, corps: unknown, cle?: string) =>
  appelSousSession<Reponse>(`/v1/gestion${chemin}`, corps, cle);

/** What makes something new. The next try under the same `cle` makes nothing twice. */
const creation =
  <Demande = object, Reponse = { id: string }>(chemin: string) =>
  (demande: Demande, cle?: string) =>
    appelGestion<Reponse>(chemin, demande, cle);

export interface MembreOrganisation {
  id: string;
  nom: string;
  proprietaire: boolean;
  /**
   * Role and activity belong to the assignment and not to the person, who can hold another role in
   * another establishment.
   */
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

/**
 * Kinds with an ordering path of their own; `ordonner` sends any other kind to
 * `/ressources/ordre`.
 */
const CHEMINS_ORDRE: Record<string, string> = { categorie: "/categories/ordre", table: "/tables/ordre" };

/**
 * Keeps an id within one segment of the path: `a:1/2` becomes `a%3A1%2F2`.
 */
const e = encodeURIComponent;

/**
 * Changes that only the server makes on a paired device; they come back by replication.
 * Purchase orders, stock movements, counts and clients are the exception: every device writes them locally.
 */
export const apiGestion = {
  creerMembre: creation<{ nom: string; role: string; pin: string; fonction?: string }>("/membres"),
  // Changes written out like this one take no `cle`, so two calls are two acts to the server.
  // Those made with `creation` can repeat an act by passing the same key and the same body.
  definirFonction: (id: string, fonction: string) => appelGestion(`/membres/${e(id)}/fonction`, { fonction }),
  definirPostes: (id: string, postes: string[]) => appelGestion(`/membres/${e(id)}/postes`, { postes }),
  changerActif: (id: string, actif: boolean) => appelGestion(`/membres/${e(id)}/actif`, { actif }),
  changerMonCode: (id: string, pin: string) => appelGestion(`/membres/${e(id)}/pin`, { pin }),
  affecter: (id: string, role: string) => appelGestion(`/membres/${e(id)}/affectation`, { role }),
  // A reading too goes out as a POST, here with an empty body, since `appelSousSession` knows no
  // other method.
  membresOrganisation: () => appelGestion<{ membres: MembreOrganisation[] }>("/organisation/membres", {}),

  enregistrerProduit: creation("/produits"),
  enregistrerArticle: creation("/articles"),
  suivreDepuisMenu: creation<
    { produits: readonly { produitId: string; unite: string; seuil: number; cout: number }[] },
    { articles: { produitId: string; articleId: string }[] }
  >("/articles/depuis-menu"),
  enregistrerModele: creation<object, { id: string; variantes: VarianteEnregistree[] }>("/modeles"),
  enregistrerFournisseur: creation("/fournisseurs"),
  enregistrerCategorie: creation("/categories"),
  supprimerCategorie: (id: string) => appelGestion(`/categories/${e(id)}/supprimer`, {}),
  enregistrerPromotion: creation("/promotions"),
  supprimerPromotion: (id: string) => appelGestion(`/promotions/${e(id)}/supprimer`, {}),
  enregistrerForfait: creation("/forfaits"),
  supprimerForfait: (id: string) => appelGestion(`/forfaits/${e(id)}/supprimer`, {}),

  enregistrerRessource: creation("/ressources"),
  enregistrerTable: creation("/tables"),
  changerVisibiliteTable: (id: string, actif: boolean) =>
    appelGestion(`/tables/${e(id)}/visibilite`, { actif }),
  renommerZone: (ancien: string, nouveau: string) => appelGestion("/zones/renommer", { ancien, nouveau }),
  // The position of each id in `ids` carries the order, so the array must reach this call already
  // sorted.
  ordonner: (genre: string, ids: string[]) =>
    appelGestion(CHEMINS_ORDRE[genre] ?? "/ressources/ordre", { ids }),

  enregistrerEtablissement: (reglages: object) => appelGestion<Etablissement>("/etablissement", reglages),
  menuPublic: (reglages: object) => appelGestion("/menu-public", reglages),
  commandeTable: (reglages: object) => appelGestion("/commande-table", reglages),
  codesTables: () => appelGestion<{ tables: { nom: string; jeton: string }[] }>("/commande-table/tables", {}),

  destinationsTransfert: () =>
    appelGestion<{ id: string; nom: string; ville?: string }[]>("/stock/destinations", {}),
  transfererStock: creation<
    {
      destination: string;
      lignes: { articleId: string; quantite: number; lots?: PartLot[]; series?: string[] }[];
      note?: string;
    },
    { numero: string; crees: string[] }
  >("/stock/transferts"),

  bon: (bon: object) => appelGestion("/stock/bons", bon),
  modifierBon: (id: string, modifications: object) =>
    appelGestion(`/stock/bons/${e(id)}/modification`, modifications),
  envoyerBon: (id: string, canal: string) => appelGestion(`/stock/bons/${e(id)}/envoi`, { canal }),
  cloturerBon: (id: string, motif: string) => appelGestion(`/stock/bons/${e(id)}/cloture`, { motif }),
  mouvement: (mouvement: object) => appelGestion("/stock/mouvements", mouvement),
  inventaire: (inventaire: object) => appelGestion("/stock/inventaires", inventaire),
  client: (client: object) => appelGestion("/clients", client),
};
