import type { ClotureJournee } from "@/core/data/documents/caisse";
import type { Canal } from "@/core/data/documents/commun";
import { memoriserListes } from "@/core/data/listes";
import { creerJourDe } from "@/core/settings/journees";
import { decalerJour, listeJours } from "@/core/settings/jours";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { fermetureDe } from "./bilanSession";
import { type ChiffresJournee, canauxCloture, cloturesParJour } from "./clotureJournee";

const JOURS_AVANT = 14;

export interface JourneeRecente {
  jour: string;
  cloture?: ClotureJournee;
  /** `aCloturer`: it has tills, and they are closed unless it is over. */
  etat: "cloturee" | "enCours" | "aCloturer" | "sansCaisse";
}

/** The business days that can still be closed, newest first: today's and the two weeks before it. */
export const journeesRecentes = memoriserListes(
  ["sessions", "fermetures", "cloturesJournee"],
  (listes, aujourdhui: string, reglages: Pick<Reglages, "finJournee" | "fuseau">): JourneeRecente[] => {
    const jourDe = creerJourDe(reglages);
    const avecCaisse = new Set<string>();
    const avecOuverte = new Set<string>();
    for (const { _id, creeLe } of listes.sessions) {
      const jour = jourDe(creeLe);
      avecCaisse.add(jour);
      if (!fermetureDe(listes, _id)) avecOuverte.add(jour);
    }
    const clotures = cloturesParJour(listes.cloturesJournee);
    const etatDe = (jour: string): JourneeRecente["etat"] => {
      if (clotures.has(jour)) return "cloturee";
      if (jour === aujourdhui && (!avecCaisse.has(jour) || avecOuverte.has(jour))) return "enCours";
      return avecCaisse.has(jour) ? "aCloturer" : "sansCaisse";
    };
    return listeJours(decalerJour(aujourdhui, -JOURS_AVANT), aujourdhui)
      .reverse()
      .map((jour) => ({ jour, cloture: clotures.get(jour), etat: etatDe(jour) }));
  },
);

/**
 * The day to begin with: the oldest that waits to be closed, today last, else yesterday. `premier`: the first day whose
 * operations this device still has.
 */
export const journeeProposee = (journees: readonly JourneeRecente[], premier = ""): string =>
  (journees.findLast(({ jour, etat }) => etat === "aCloturer" && jour >= premier) ?? journees[1])?.jour ?? "";

/** Channels on which something of the day arrived once it was closed. */
export const canauxTardifs = (
  chiffres: Pick<ChiffresJournee, "canaux" | "especes" | "declare">,
  { canaux }: Pick<ClotureJournee, "canaux">,
): Canal[] =>
  canauxCloture(chiffres).filter((canal) => {
    const attendu = canal === "especes" ? chiffres.especes.attendu : chiffres.canaux[canal].attendu;
    return attendu !== (canaux.find((ligne) => ligne.canal === canal)?.attendu ?? 0);
  });
