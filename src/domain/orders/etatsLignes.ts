import { ordreCollection } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import { cleId, type IdDe } from "@/core/data/documents/commun";
import type {
  Annulation,
  ArticleCommande,
  Etat,
  Ligne,
  Paiement,
  StatutPreparation,
} from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriser, quantitesParLigne, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { groupeCommandes, PRODUIT_FRAIS_LIVRAISON } from "./commandes";

export type EtatLigne = "envoyee" | StatutPreparation | "annulee";

/** States only rise, in whatever order their documents arrive. */
export const RANG_ETATS: Readonly<Record<StatutPreparation, number>> = {
  preparation: 1,
  prete: 2,
  servie: 3,
};

export const ETATS_LIGNE = {
  envoyee: { libelle: traduire("Envoyé"), ton: "info" },
  preparation: { libelle: traduire("En préparation"), ton: "laiton" },
  prete: { libelle: traduire("Prêt à servir"), ton: "succes" },
  servie: { libelle: traduire("Servi"), ton: "neutre" },
  annulee: { libelle: traduire("Annulé"), ton: "danger" },
} as const satisfies Record<EtatLigne, { libelle: string; ton: string }>;

/** Station of the line that brings a table to its minimum spend: there is no such station. */
export const STATION_MINIMUM = "minimum";

/** Whether a station has something to make of a line: not of a fee, nor of a menu, whose components have their own. */
export const sePrepare = ({
  formule,
  produitId,
  station,
}: Pick<Ligne, "formule" | "produitId" | "station">): boolean =>
  !formule && produitId !== PRODUIT_FRAIS_LIVRAISON && station !== STATION_MINIMUM;

const plusHaut = (etats: readonly Etat[]): StatutPreparation | undefined =>
  etats.reduce<StatutPreparation | undefined>(
    (atteint, { statut }) =>
      (RANG_ETATS[statut] ?? 0) > (atteint ? RANG_ETATS[atteint] : 0) ? statut : atteint,
    undefined,
  );

const lireEtats = memoriser(
  (
    etats: Collections["etats"],
    annulations: Collections["annulations"],
  ): Pick<ReadonlyMap<string, EtatLigne>, "get"> => {
    const parLigne = indexer(etats, "ligneId");
    const annulees = indexer(annulations, "ligneId");
    return {
      get: (ligneId) => (annulees.has(ligneId) ? "annulee" : plusHaut(parLigne.get(ligneId) ?? [])),
    };
  },
);

/** State of each line that left `envoyee`: read line by line, for a store holds tens of thousands of states. */
export const etatsLignes = ({ etats, annulations }: Collections) => lireEtats(etats, annulations);

/** How far the preparation of a line went, were it cancelled since. */
export const preparationAtteinte = ({ etats }: Collections, ligneId: string): StatutPreparation | undefined =>
  plusHaut(indexer(etats, "ligneId").get(ligneId) ?? []);

export const etatLigne = (donnees: Collections, ligneId: string): EtatLigne =>
  etatsLignes(donnees).get(ligneId) ?? "envoyee";

/** When lines made together were first begun, and last ready and served. */
export function jalonsPreparation({ etats }: Collections, lignes: readonly Pick<Ligne, "_id">[]) {
  const parLigne = indexer(etats, "ligneId");
  const siens = trierParDate(lignes.flatMap(({ _id }) => parLigne.get(_id) ?? []));
  return {
    debut: siens.find(({ statut }) => statut === "preparation"),
    prete: siens.findLast(({ statut }) => statut === "prete"),
    servie: siens.findLast(({ statut }) => statut === "servie"),
  };
}

const ordreLignes = ordreCollection("lignes");

/** Every line of a bill, cancelled ones included. */
export function lignesGroupe(donnees: Collections, commandeId: string): readonly Ligne[] {
  const parCommande = indexer(donnees.lignes, "commandeId");
  const [seule, ...autres] = groupeCommandes(donnees, commandeId).map((id) => parCommande.get(id) ?? []);
  return autres.length ? [seule ?? [], ...autres].flat().sort(ordreLignes) : (seule ?? []);
}

/** Lines of a bill that count: sub-lines included, cancelled ones left out. */
export function lignesActives(donnees: Collections, commandeId: string): readonly Ligne[] {
  const annulees = indexer(donnees.annulations, "ligneId");
  return lignesGroupe(donnees, commandeId).filter(({ _id }) => !annulees.has(_id));
}

/**
 * What was cancelled, once for each article: what was served with it goes with it, and two devices out of touch may both
 * have cancelled it.
 */
export function annulationsArticles({ lignes, annulations }: Collections): Annulation[] {
  const parId = indexerParId(lignes);
  const parLigne = indexer(annulations, "ligneId");
  return annulations.filter((annulation) => {
    if (annulation.remplacee || parId.get(annulation.ligneId)?.parentId) return false;
    const memeLigne = parLigne.get(annulation.ligneId) ?? [];
    return memeLigne.length < 2 || trierParDate(memeLigne)[0] === annulation;
  });
}

/** The same for lines that sell the same: names differ with the language of a device. */
export const cleArticle = ({ produitId, prix, qte, intervenantId = "" }: ArticleCommande | Ligne): string =>
  [produitId, prix, qte, intervenantId].join("|");

/**
 * The id under which a line is taken off because its booking no longer holds it, made from the line: devices out of touch do
 * it once, and it is told from what somebody took off by hand.
 */
export const idRetrait = (ligneId: string): IdDe<"annulation"> => `annulation:${cleId(ligneId)}`;

/** A line, and what was served with it that isn't cancelled. */
export function ligneEtServies({ lignes, annulations }: Collections, ligne: Ligne): Ligne[] {
  const annulees = indexer(annulations, "ligneId");
  const servies = indexer(lignes, "parentId").get(ligne._id) ?? [];
  return [ligne, ...servies.filter(({ _id }) => !annulees.has(_id))];
}

/** Quantity already paid of each line, from the payments that chose their lines. */
export function quantitesPayees(
  paiements: readonly Pick<Paiement, "commandeId" | "articles">[],
  commandes: readonly string[],
): Map<string, number> {
  const siens = paiements.filter(({ commandeId }) => commandes.includes(commandeId));
  return quantitesParLigne(siens.flatMap(({ articles = [] }) => articles));
}

export const enRupture = (ruptures: Collections["ruptures"], produitId: string): boolean =>
  indexer(ruptures, "produitId").has(produitId);
