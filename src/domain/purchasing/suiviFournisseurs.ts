import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import { grouper, memoriserListes, parCreation } from "@/core/data/listes";
import { nomNormalise } from "@/core/settings/textes";
import { bonEnCours, bonsCommande, type EtatBonCommande } from "../stock/commandesEnCours";

export interface SuiviFournisseur {
  fournisseur: Fournisseur;
  /** Newest first. */
  bons: readonly EtatBonCommande[];
  /** Drafts, and orders that are still to be delivered. */
  enCours: readonly EtatBonCommande[];
  retard: boolean;
  /** Articles that usually come from them. */
  articles: readonly Article[];
  /** When goods last came. */
  livraison?: string;
}

export const bonOuvert = (etat: EtatBonCommande): boolean => etat.statut === "brouillon" || bonEnCours(etat);

/** The newest first; those that still ask for something stand before the others. */
export const bonsRanges = memoriserListes(
  ["bons", "cloturesBons", "mouvements", "modifsBons", "envoisBons"],
  (donnees, aujourdhui: string): readonly EtatBonCommande[] => {
    const recents = [...bonsCommande(donnees, aujourdhui).values()].sort((a, b) => parCreation(b.bon, a.bon));
    return [...recents.filter(bonOuvert), ...recents.filter((etat) => !bonOuvert(etat))];
  },
);

/**
 * What goes on with each supplier, by id; those in use first. An order belongs to the supplier it was made for, or else,
 * like a delivery, to the one of that name.
 */
export const suiviFournisseurs = memoriserListes(
  ["fournisseurs", "articles", "bons", "cloturesBons", "mouvements", "modifsBons", "envoisBons"],
  (donnees, aujourdhui: string): ReadonlyMap<string, SuiviFournisseur> => {
    const { fournisseurs } = donnees;
    const parNom = new Map(fournisseurs.map(({ nom, _id }) => [nomNormalise(nom), _id]));
    const connus = new Set(fournisseurs.map(({ _id }) => _id));
    const bons = grouper([...bonsCommande(donnees, aujourdhui).values()], ({ bon }) =>
      bon.fournisseurId && connus.has(bon.fournisseurId)
        ? bon.fournisseurId
        : parNom.get(nomNormalise(bon.fournisseur)),
    );
    const livraisons = new Map<string, string>();
    for (const { nature, fournisseur, creeLe } of donnees.mouvements) {
      const id = nature === "reception" && fournisseur && parNom.get(nomNormalise(fournisseur));
      if (id && creeLe > (livraisons.get(id) ?? "")) livraisons.set(id, creeLe);
    }
    const articles = grouper(donnees.articles, ({ actif, fournisseurId }) => (actif ? fournisseurId : null));
    const suivis = fournisseurs.map((fournisseur): SuiviFournisseur => {
      const { _id } = fournisseur;
      const siens = [...(bons.get(_id) ?? [])].sort((a, b) => parCreation(b.bon, a.bon));
      return {
        fournisseur,
        bons: siens,
        enCours: siens.filter(bonOuvert),
        retard: siens.some(({ retard }) => retard),
        articles: articles.get(_id) ?? [],
        livraison: livraisons.get(_id),
      };
    });
    suivis.sort((a, b) => Number(b.fournisseur.actif) - Number(a.fournisseur.actif));
    return new Map(suivis.map((suivi) => [suivi.fournisseur._id, suivi]));
  },
);
