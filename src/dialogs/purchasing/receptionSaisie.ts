import type { Collections } from "@/core/data/documents/collections";
import type { ConsommationArticle } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { jourCourant } from "@/core/settings/dates";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { comparerTextes } from "@/core/settings/textes";
import { bonAttendu, bonsCommande, type EtatBonCommande } from "@/domain/purchasing/bonsCommande";
import {
  type LigneReceptionSaisie,
  type LigneRecue,
  ligneReceptionInitiale,
  lireLigneReception,
} from "@/domain/purchasing/lignesAchat";
import { type EmballageRecu, valeurConsignesReception } from "@/domain/stock/emballages";
import { stockCourant } from "@/domain/stock/niveaux";

/** What the form of a delivery holds. */
export interface ReceptionSaisie {
  /** The order that it answers, as it stood when it was chosen. */
  bon?: EtatBonCommande;
  fournisseur: string;
  /** Number of the delivery note. */
  reference: string;
  lignes: readonly LigneReceptionSaisie[];
  /** Packaging handed back, where somebody typed it: else as many as came. */
  rendus: Readonly<Record<string, number | null>>;
}

const trouverArticle = (id: string) => indexerParId(donneesLocales.getState().articles).get(id);

export function ligneDeLivraison(
  articleId = "",
  commande?: { quantite: number; cout: number | undefined },
): LigneReceptionSaisie {
  const dernier = stockCourant(donneesLocales.getState()).get(articleId)?.cout;
  return ligneReceptionInitiale(nouvelId(), trouverArticle(articleId), dernier, commande);
}

/** What an order still waits for, at its prices. */
const lignesDuBon = ({ bon, reste }: EtatBonCommande): LigneReceptionSaisie[] =>
  [...reste].flatMap(([articleId, quantite]) =>
    quantite > TOLERANCE_QUANTITE
      ? ligneDeLivraison(articleId, {
          quantite,
          cout: bon.lignes.find((ligne) => ligne.articleId === articleId)?.cout,
        })
      : [],
  );

/** What the form starts with, for an order or without one. */
export const valeursReception = (bon: EtatBonCommande | undefined, articleId?: string): ReceptionSaisie => ({
  ...(bon && { bon }),
  fournisseur: bon?.bon.fournisseur ?? "",
  reference: "",
  lignes: bon ? lignesDuBon(bon) : [ligneDeLivraison(articleId)],
  rendus: {},
});

const etatsBons = (donnees: Collections) => bonsCommande(donnees, jourCourant());

/** The orders that may arrive, the next one first. */
export const bonsAttendus = (donnees: Collections): EtatBonCommande[] =>
  [...etatsBons(donnees).values()]
    .filter(bonAttendu)
    .sort((a, b) => comparerTextes(a.bon.livraison ?? "9", b.bon.livraison ?? "9"));

/** Whether something came for an order, or it was closed, since it was chosen: this may be the same delivery. */
export function bonAvance({ bon, statut, recu }: EtatBonCommande): boolean {
  const actuel = etatsBons(donneesLocales.getState()).get(bon._id);
  const venu = (quantites: EtatBonCommande["recu"]) =>
    sommeDe([...quantites.values()], (quantite) => quantite);
  return actuel !== undefined && (actuel.statut !== statut || venu(actuel.recu) !== venu(recu));
}

export const lignesRecues = (lignes: readonly LigneReceptionSaisie[]): LigneRecue[] =>
  lignes.flatMap((ligne) => lireLigneReception(ligne, trouverArticle(ligne.articleId)) ?? []);

/** Deposit that a delivery leaves: above 0 owed to the supplier, below 0 to recover from them. */
export const consigneDue = (
  recus: ReadonlyMap<string, EmballageRecu>,
  rendus: ReceptionSaisie["rendus"],
): number =>
  valeurConsignesReception(
    recus,
    new Map(emballagesRendus(recus, rendus).map(({ articleId, quantite }) => [articleId, quantite])),
    donneesLocales.getState().articles,
  );

export const emballagesRendus = (
  recus: ReadonlyMap<string, EmballageRecu>,
  rendus: ReceptionSaisie["rendus"],
): ConsommationArticle[] =>
  [...recus]
    .map(([articleId, { recus: venus }]) => ({
      articleId,
      quantite: arrondiQuantite((articleId in rendus ? rendus[articleId] : venus) ?? 0),
    }))
    .filter(({ quantite }) => quantite > 0);
