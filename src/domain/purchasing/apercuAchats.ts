/*
 * Sums up the purchases for one day and time zone from three sources: the states of the orders,
 * the register of deliveries and the supplier accounts. It is memoized as a whole, and the lists
 * it returns are filtered views of those sources.
 */
import type { Jour } from "@/core/data/documents/formes";
import { memoriserListes } from "@/core/data/listes";
import { heureLocaleVersIso } from "@/core/settings/fuseaux";
import { moisDe } from "@/core/settings/jours";
import { bonAttendu, bonsCommande, type EtatBonCommande } from "./bonsCommande";
import {
  chiffresComptes,
  comptesFournisseurs,
  type FactureDuFournisseur,
  facturesEchues,
} from "./comptesFournisseurs";
import { type ReceptionRapprochee, registreReceptions } from "./receptions";

/** What each step of the purchases waits for. */
export interface ApercuAchats {
  brouillons: readonly EtatBonCommande[];
  envoyes: readonly EtatBonCommande[];
  /**
   * Late orders and those of duJour are both taken from envoyes and can't overlap: late means a
   * wished day strictly before today.
   */
  retards: readonly EtatBonCommande[];
  duJour: readonly EtatBonCommande[];
  /** Deliveries since the first of the month. */
  recus: number;
  /** Deliveries without their invoice, newest first. */
  aFacturer: readonly ReceptionRapprochee[];
  aPayer: number;
  /** Past their due date, under the name of their supplier's account. */
  echues: readonly FactureDuFournisseur[];
}

export const apercuAchats = memoriserListes((donnees, aujourdhui: Jour, fuseau: string): ApercuAchats => {
  const bons = [...bonsCommande(donnees, aujourdhui).values()];
  const envoyes = bons.filter(bonAttendu);
  const receptions = registreReceptions(donnees, aujourdhui);
  // The month starts at local midnight, turned into an ISO instant because creeLe is compared with
  // it as text. One hour ahead of UTC, March begins on the last day of February at 23:00 UTC.
  const debutMois = heureLocaleVersIso(`${moisDe(aujourdhui)}-01`, "00:00", fuseau);
  const comptes = comptesFournisseurs(donnees, aujourdhui);
  return {
    brouillons: bons.filter(({ statut }) => statut === "brouillon"),
    envoyes,
    retards: envoyes.filter(({ retard }) => retard),
    duJour: envoyes.filter(({ bon }) => bon.livraison === aujourdhui),
    recus: receptions.filter(({ mouvement }) => mouvement.creeLe >= debutMois).length,
    aFacturer: receptions.filter(({ aFacturer }) => aFacturer),
    aPayer: chiffresComptes(comptes, aujourdhui).du,
    echues: facturesEchues(comptes),
  };
});
