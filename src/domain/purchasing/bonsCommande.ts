/*
 * Derives where each purchase order stands from separate lists: the orders, their changes,
 * sendings and closures, and the stock movements that received goods. No status is stored; it is
 * worked out again from these for a given day. etatsBonsCommande does the calculation,
 * bonsCommande memoizes it and puts in the suppliers' current names, and quantitesEnCommande adds
 * up what open orders still owe for the stock analysis.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type {
  BonCommande,
  ClotureBonCommande,
  EnvoiBonCommande,
  ModifBonCommande,
} from "@/core/data/documents/stock";
import { memoriserListes, sommeDe, trierChangements } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { nomActuel } from "../catalogue/nomFournisseur";

export const STATUTS_BON_COMMANDE = {
  brouillon: { libelle: traduire("Brouillon"), ton: "neutre" },
  attente: { libelle: traduire("Envoyé¦bon"), ton: "info" },
  partielle: { libelle: traduire("Livré en partie"), ton: "alerte" },
  recue: { libelle: traduire("Livré"), ton: "succes" },
  soldee: { libelle: traduire("Soldé"), ton: "neutre" },
  annulee: { libelle: traduire("Annulé¦bon"), ton: "neutre" },
} as const;

export const CANAUX_ENVOI_BON: Readonly<Record<EnvoiBonCommande["canal"], string>> = {
  whatsapp: "WhatsApp",
  pdf: traduire("PDF partagé"),
  impression: traduire("imprimé"),
  autre: traduire("marqué envoyé"),
};

export type StatutBonCommande = keyof typeof STATUTS_BON_COMMANDE;

export interface EtatBonCommande {
  /** With its latest change applied. */
  bon: BonCommande;
  statut: StatutBonCommande;
  /** Received and still due, by article. */
  recu: ReadonlyMap<string, number>;
  /**
   * Ordered less received, never below zero, for the ordered articles only.
   */
  reste: ReadonlyMap<string, number>;
  envoi?: EnvoiBonCommande;
  retard: boolean;
  /**
   * Lines are rounded one by one before they are added: 48 at 208.33 makes 9999.84 and counts as
   * 10,000. A line without a cost adds nothing.
   */
  montant: number;
}

/**
 * Rounds after each addition so that decimal errors don't pile up over many deliveries.
 */
const ajouter = (totaux: Map<string, number>, id: string, quantite: number) =>
  totaux.set(id, arrondiQuantite((totaux.get(id) ?? 0) + quantite));

/** Where each purchase order stands on the day `aujourdhui`. */
export function etatsBonsCommande(
  { bons, cloturesBons, mouvements, modifsBons, envoisBons }: Collections,
  aujourdhui: Jour,
): Map<string, EtatBonCommande> {
  // When several documents concern the same order the last in the list wins, as it overwrites the
  // key. That is why the changes are sorted first.
  const parBon = <D extends { bonId: string }>(liste: readonly D[]) =>
    new Map(liste.map((d) => [d.bonId, d]));
  const cloture = parBon(cloturesBons);
  const envoye = parBon(envoisBons);
  const modif = parBon(trierChangements(modifsBons));
  const recus = new Map<string, Map<string, number>>();
  for (const { nature, bonId, lignes } of mouvements) {
    // Receptions that name no order are left out: they settle nothing here.
    if (nature !== "reception" || !bonId) continue;
    const recu = recus.get(bonId) ?? new Map<string, number>();
    recus.set(bonId, recu);
    for (const { articleId, quantite } of lignes) ajouter(recu, articleId, quantite);
  }
  return new Map(
    bons.map((origine) => {
      const { _id } = origine;
      const bon = appliquerModif(origine, modif.get(_id));
      const recu = recus.get(_id) ?? new Map<string, number>();
      const commande = new Map<string, number>();
      for (const { articleId, quantite } of bon.lignes) ajouter(commande, articleId, quantite);
      // Two lines of the same article were added up before this. With 48 ordered and 50 received,
      // 0 remains rather than -2; goods received but not ordered show in recu alone.
      const reste = new Map(
        [...commande].map(([id, voulu]) => [id, arrondiQuantite(Math.max(0, voulu - (recu.get(id) ?? 0)))]),
      );
      const envoi = envoye.get(_id);
      const statut = statutBon(bon, { cloture: cloture.get(_id), envoye: envoi !== undefined, recu, reste });
      const etat: EtatBonCommande = {
        bon,
        statut,
        recu,
        reste,
        ...(envoi && { envoi }),
        retard: estAttendu(statut) && bon.livraison !== undefined && bon.livraison < aujourdhui,
        montant: sommeDe(bon.lignes, ({ quantite, cout = 0 }) => Math.round(quantite * cout)),
      };
      return [_id, etat];
    }),
  );
}

/** The same for the lists of the store, until one of them or the day changes; suppliers have the name of their record. */
export const bonsCommande = memoriserListes(
  (donnees, aujourdhui: Jour): ReadonlyMap<string, EtatBonCommande> => {
    const { fournisseurs } = donnees;
    const etats = etatsBonsCommande(donnees, aujourdhui);
    for (const [id, etat] of etats) {
      const fournisseur = nomActuel(fournisseurs, etat.bon);
      // Copies are made because the bon may be the stored document itself when it has no change.
      // Setting a key that exists adds no entry to the running loop.
      if (fournisseur !== etat.bon.fournisseur) etats.set(id, { ...etat, bon: { ...etat.bon, fournisseur } });
    }
    return etats;
  },
);

/**
 * A change replaces all the editable fields together. One that it leaves undefined is cleared,
 * which is how a wished day can be taken back.
 */
function appliquerModif(bon: BonCommande, modif: ModifBonCommande | undefined): BonCommande {
  if (!modif) return bon;
  const { fournisseurId, fournisseur, telephone, lignes, livraison, note } = modif;
  return { ...bon, fournisseurId, fournisseur, telephone, lignes, livraison, note };
}

interface Suites {
  cloture: ClotureBonCommande | undefined;
  envoye: boolean;
  recu: ReadonlyMap<string, number>;
  reste: ReadonlyMap<string, number>;
}

/**
 * The order of the tests matters. A closure overrides whatever was delivered, and a draft stops
 * being one as soon as it is sent or goods arrive for it. With 48 ordered and 24 received the
 * status is partielle; with 48 received it is recue.
 */
function statutBon(bon: BonCommande, { cloture, envoye, recu, reste }: Suites): StatutBonCommande {
  if (cloture) return cloture.motif === "annule" ? "annulee" : "soldee";
  const entame = [...recu.values()].some((quantite) => quantite > TOLERANCE_QUANTITE);
  if (bon.brouillon && !envoye && !entame) return "brouillon";
  if ([...reste.values()].every((quantite) => quantite <= TOLERANCE_QUANTITE)) return "recue";
  return entame ? "partielle" : "attente";
}

const estAttendu = (statut: StatutBonCommande) => statut === "attente" || statut === "partielle";

/** Sent, and something of it is still to come. */
export const bonAttendu = ({ statut }: Pick<EtatBonCommande, "statut">): boolean => estAttendu(statut);

/** It still asks for something: to be sent, or delivered. */
export const bonOuvert = (etat: Pick<EtatBonCommande, "statut">): boolean =>
  etat.statut === "brouillon" || bonAttendu(etat);

/** Quantity still expected of each article; drafts count as ordered. */
export function quantitesEnCommande(
  etats: ReadonlyMap<string, Pick<EtatBonCommande, "statut" | "reste">>,
): Map<string, number> {
  const attendues = new Map<string, number>();
  for (const etat of etats.values())
    if (bonOuvert(etat))
      for (const [articleId, quantite] of etat.reste) ajouter(attendues, articleId, quantite);
  return attendues;
}
