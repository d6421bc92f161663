import type { Collections } from "@/core/data/documents/collections";
import { parCreation } from "@/core/data/documents/ordres";
import type { Commande, Emporter, Ligne, SuiviEmporter } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriserListes, sommeChamp } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { heureLocaleVersIso, jourDansFuseau } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import { additionsEnCours } from "./additionsEnCours";
import { estCloturee, estFusionnee, tableDeCommande } from "./commandes";
import { type StatutEmporter, statutEmporter } from "./emporter";
import { type EtatLigne, etatLigne, lignesGroupe } from "./etatsLignes";
import { partCommande } from "./partCommande";
import { totauxCommande } from "./totauxCommande";

export const ETATS_COMMANDE_EMPORTER = {
  nouvelle: { libelle: traduire("À saisir"), ton: "neutre" },
  preparation: { libelle: traduire("En préparation"), ton: "laiton" },
  prete: { libelle: traduire("Prête"), ton: "succes" },
  livraison: { libelle: traduire("En livraison"), ton: "info" },
  remise: { libelle: traduire("Remise¦statut"), ton: "neutre" },
  annulee: { libelle: traduire("Annulée¦commande"), ton: "danger" },
} as const satisfies Record<StatutEmporter, { libelle: string; ton: string }>;

/** A counter, take-away or delivery order as the board follows it. */
export interface CommandeComptoir {
  emporter: Emporter;
  /** The one to open and to pay: what is ordered after a bill was settled makes a second order. */
  commande?: Commande;
  cloturee: boolean;
  /** Charged to the room of a guest: it is followed until it is served, and paid with the stay. */
  surChambre: boolean;
  /** Of all its orders. */
  lignes: readonly (Ligne & { statut: EtatLigne })[];
  net: number;
  reste: number;
  paye: number;
  statut: StatutEmporter;
  livreur?: string;
}

const estFinie = (suivis: readonly SuiviEmporter[] = []): boolean =>
  suivis.some(({ statut }) => statut === "remis" || statut === "annule");

const nonTerminees = memoriserListes(({ emporters, suivisEmporter }) => {
  const suivis = indexer(suivisEmporter, "emporterId");
  return emporters.filter(({ _id }) => !estFinie(suivis.get(_id)));
});

export function commandeComptoir(donnees: Collections, emporter: Emporter): CommandeComptoir {
  const suivis = indexer(donnees.suivisEmporter, "emporterId").get(emporter._id) ?? [];
  const commandes = indexer(donnees.commandes, "tableId").get(emporter._id) ?? [];
  const surChambre = ({ _id }: Commande) => estFusionnee(donnees, _id);
  const lignesDe = (commande: Commande) =>
    surChambre(commande)
      ? (indexer(donnees.lignes, "commandeId").get(commande._id) ?? [])
      : lignesGroupe(donnees, commande._id);
  const totaux = commandes.map((commande) => {
    if (!surChambre(commande)) return totauxCommande(donnees, commande._id);
    return { net: partCommande(donnees, commande._id).net, reste: 0, paye: 0 };
  });
  const ouverte = commandes.find((commande) => !surChambre(commande) && !estCloturee(donnees, commande._id));
  const commande = ouverte ?? commandes.find((_, rang) => (totaux[rang]?.reste ?? 0) > 0) ?? commandes[0];
  const lignes = commandes
    .flatMap(lignesDe)
    .map((ligne) => ({ ...ligne, statut: etatLigne(donnees, ligne._id) }));
  const livreur = suivis.find(({ statut }) => statut === "depart")?.livreur;
  return {
    emporter,
    ...(commande && { commande }),
    cloturee: !!commande && !ouverte,
    surChambre: commandes.some(surChambre),
    lignes,
    net: sommeChamp(totaux, "net"),
    reste: sommeChamp(totaux, "reste"),
    paye: sommeChamp(totaux, "paye"),
    statut: statutEmporter(lignes, suivis),
    ...(livreur && { livreur }),
  };
}

/** A counter sale whose only order the till refused: nobody waits for anything. */
const estSansObjet = ({ emporter, cloturee, lignes, paye }: CommandeComptoir): boolean =>
  emporter.mode === "comptoir" && cloturee && !lignes.length && paye === 0;

/**
 * What the board shows, as a selector of the store, oldest first: each order until its customer has it, and beyond as
 * long as money is due on an open bill.
 */
export const commandesComptoir = memoriserListes((donnees): readonly CommandeComptoir[] => {
  const emporters = new Set(nonTerminees(donnees));
  const parId = indexerParId(donnees.emporters);
  for (const { _id } of additionsEnCours(donnees)) {
    const emporter = parId.get(tableDeCommande(donnees, _id));
    if (emporter && !emporters.has(emporter) && totauxCommande(donnees, _id).reste > 0)
      emporters.add(emporter);
  }
  return [...emporters]
    .sort(parCreation)
    .map((emporter) => commandeComptoir(donnees, emporter))
    .filter((suivie) => !estSansObjet(suivie));
});

/** Orders taken since an instant that are over. */
export const nombreTerminees = ({ emporters, suivisEmporter }: Collections, depuis: string): number => {
  const suivis = indexer(suivisEmporter, "emporterId");
  return emporters.filter(({ _id, creeLe }) => creeLe >= depuis && estFinie(suivis.get(_id))).length;
};

/** The customer may have it: nothing is owed, and a delivery has left. One that was offered is first closed as a bill. */
export const peutRemettre = ({ emporter, net, reste, statut, cloturee }: CommandeComptoir): boolean =>
  (net > 0 || cloturee) &&
  reste === 0 &&
  (emporter.mode === "livraison" ? statut === "livraison" : statut === "prete" || statut === "preparation");

export const peutAnnuler = ({ statut, paye, cloturee }: CommandeComptoir): boolean =>
  statut === "nouvelle" && (paye === 0 || cloturee);

const TOLERANCE_MS = 60 * 60_000;

/** The instant that a typed `HH:MM` stands for: today, unless that is long past. */
export function heureSouhaitee(heure: string, maintenant: number, fuseau: string): string {
  const jour = jourDansFuseau(maintenant, fuseau);
  const instant = heureLocaleVersIso(jour, heure, fuseau);
  return Date.parse(instant) < maintenant - TOLERANCE_MS
    ? heureLocaleVersIso(decalerJour(jour, 1), heure, fuseau)
    : instant;
}
