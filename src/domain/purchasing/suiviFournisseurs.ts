import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import { grouper, memoriserListes, sommeDe } from "@/core/data/listes";
import { cleNom } from "@/core/settings/textes";
import { bonOuvert, bonsCommande, type EtatBonCommande } from "./bonsCommande";
import { type CompteFournisseur, compteDe, comptesFournisseurs } from "./comptesFournisseurs";
import { type ReceptionRapprochee, registreReceptions } from "./receptions";
import { type RetourFournisseur, retoursFournisseurs } from "./retoursFournisseurs";

export interface SuiviFournisseur {
  fournisseur: Fournisseur;
  /** Newest first. */
  bons: readonly EtatBonCommande[];
  /** Drafts, and orders that are still to be delivered. */
  enCours: readonly EtatBonCommande[];
  retard: boolean;
  /** Articles that usually come from them. */
  articles: readonly Article[];
  /** Newest first. */
  receptions: readonly ReceptionRapprochee[];
  retours: readonly RetourFournisseur[];
  /** Only once they billed something or were paid. */
  compte: CompteFournisseur | undefined;
}

/** The newest first; those that still ask for something stand before the others. */
export const bonsRanges = memoriserListes((donnees, aujourdhui: Jour): readonly EtatBonCommande[] => {
  const recents = [...bonsCommande(donnees, aujourdhui).values()].sort((a, b) => parCreation(b.bon, a.bon));
  return [...recents.filter(bonOuvert), ...recents.filter((etat) => !bonOuvert(etat))];
});

/** Deliveries since an instant, and what their goods cost. */
export function achatsDepuis(receptions: readonly ReceptionRapprochee[], depuis: string) {
  const recentes = receptions.filter(({ mouvement }) => mouvement.creeLe >= depuis);
  return { livraisons: recentes.length, valeur: sommeDe(recentes, ({ valeur }) => valeur) };
}

/**
 * What goes on with each supplier, by id; those in use first. An order belongs to the supplier it was made for, or else,
 * like deliveries and invoices, to the one of that name.
 */
export const suiviFournisseurs = memoriserListes(
  (donnees, aujourdhui: Jour): ReadonlyMap<string, SuiviFournisseur> => {
    const { fournisseurs } = donnees;
    const parNom = new Map(fournisseurs.map(({ nom, _id }) => [cleNom(nom), _id]));
    const idDe = ({ fournisseur }: { fournisseur: string }) => parNom.get(cleNom(fournisseur));
    const connus = new Set(fournisseurs.map(({ _id }) => _id));
    const bons = grouper([...bonsCommande(donnees, aujourdhui).values()], ({ bon }) =>
      bon.fournisseurId && connus.has(bon.fournisseurId) ? bon.fournisseurId : idDe(bon),
    );
    const receptions = grouper(registreReceptions(donnees, aujourdhui), idDe);
    const retours = grouper(retoursFournisseurs(donnees), idDe);
    const comptes = comptesFournisseurs(donnees, aujourdhui);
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
        receptions: receptions.get(_id) ?? [],
        retours: retours.get(_id) ?? [],
        compte: compteDe(comptes, fournisseur.nom),
      };
    });
    suivis.sort((a, b) => Number(b.fournisseur.actif) - Number(a.fournisseur.actif));
    return new Map(suivis.map((suivi) => [suivi.fournisseur._id, suivi]));
  },
);
