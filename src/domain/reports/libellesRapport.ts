/*
 * Gives reports the texts to show for the ids found in documents, bound to one state of the data.
 * libellesRapport indexes the lists once, then returns functions that look names up in them and
 * fall back to a general word or an empty text when nothing is found. Table and category texts are
 * also remembered by uneFois. Call it again when the data changes, since indexes and remembered
 * texts keep to the lists they came from.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { creerJourDe, type Journees } from "@/core/settings/fuseaux";
import { categoriePrincipale } from "@/domain/catalogue/categories";
import { comptesClients } from "@/domain/customers/comptesClients";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { libelleMouvementCaisse } from "@/domain/till/bilanSession";

/** Display texts of what the documents name by id. */
export interface Libelles {
  table: (commandeId: string) => string;
  personne: (id: string | undefined) => string;
  client: (id: string | undefined) => string;
  article: (id: string) => { nom: string; unite: string };
  categorie: (produitId: string) => string;
  mouvement: (mouvement: MouvementCaisse) => string;
  /** Business day of an instant. */
  jour: (instant: string) => Jour;
}

/** Each text is looked up once: a month names the same tables and products thousands of times. */
function uneFois<T>(chercher: (id: string) => T): (id: string) => T {
  const connus = new Map<string, T>();
  return (id) => {
    // Asks `has` rather than testing the value, so that an empty or undefined result isn't looked
    // up again. It also makes the cast below hold.
    if (!connus.has(id)) connus.set(id, chercher(id));
    return connus.get(id) as T;
  };
}

export function libellesRapport(donnees: Collections, journees: Journees): Libelles {
  const articles = indexerParId(donnees.articles);
  const produits = indexerParId(donnees.produits);
  const categories = indexerParId(donnees.categories);
  const comptes = comptesClients(donnees);
  return {
    table: uneFois((id) => libelleTableCommande(donnees, id)),
    personne: (id) => (id ? nomUtilisateur(donnees, id) : ""),
    // The general word stands in for a missing name, not for an empty one.
    client: (id) => comptes.get(id ?? "")?.client.nom ?? traduire("Client"),
    article: (id) => {
      // The defaults serve an unknown article as well as one without a unit.
      const { nom = traduire("Article"), unite = "" } = articles.get(id) ?? {};
      return { nom, unite };
    },
    categorie: uneFois((produitId) => {
      const categorieId = produits.get(produitId)?.categorieId ?? "";
      // Sales are grouped under the main category, not the one the product itself names. An
      // unknown product goes through with an empty id.
      const principale = categories.get(categoriePrincipale(donnees.categories, categorieId));
      return principale?.nom ?? traduire("Sans catégorie");
    }),
    mouvement: libelleMouvementCaisse,
    jour: creerJourDe(journees),
  };
}
