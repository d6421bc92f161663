import type { ClotureJournee } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import { indexer, memoriserListes } from "@/core/data/listes";
import { debutJourneeIso, type Journees } from "@/core/settings/fuseaux";
import { decalerJour, listeJours } from "@/core/settings/jours";
import { fermetureDe } from "./bilanSession";
import { type ChiffresJournee, canauxCloture, ecartLigneCloture, sessionsPeriode } from "./clotureJournee";
import { aRapportZ } from "./rapportZ";

const JOURS_AVANT = 14;

export const clotureDuJour = (clotures: readonly ClotureJournee[], jour: Jour): ClotureJournee | undefined =>
  indexer(clotures, "jour").get(jour)?.[0];

/**
 * From the first instant of a business day to the first one after it. Where a closed day ended, the next one begins: a
 * till counts once, though the establishment has changed the hour at which its days end.
 */
export function bornesJournee(
  clotures: readonly ClotureJournee[],
  jour: Jour,
  journees: Journees,
): [debut: string, fin: string] {
  const debut = (commence: Jour) =>
    clotureDuJour(clotures, decalerJour(commence, -1))?.fin ?? debutJourneeIso(commence, journees);
  return [debut(jour), debut(decalerJour(jour, 1))];
}

export interface JourneeRecente {
  jour: Jour;
  cloture?: ClotureJournee;
  /** One of its tills is still open. */
  ouverte: boolean;
  /** `aCloturer`: it has tills, and they are closed unless it is over. */
  etat: "cloturee" | "enCours" | "aCloturer" | "sansCaisse";
}

/** The business days that can still be closed, newest first: today's and the two weeks before it. */
export const journeesRecentes = memoriserListes(
  (listes, aujourdhui: Jour, journees: Journees): JourneeRecente[] => {
    return listeJours(decalerJour(aujourdhui, -JOURS_AVANT), aujourdhui)
      .reverse()
      .map((jour) => {
        const cloture = clotureDuJour(listes.cloturesJournee, jour);
        const [debut, fin] = bornesJournee(listes.cloturesJournee, jour, journees);
        const caisses = listes.sessions.filter(({ creeLe }) => creeLe >= debut && creeLe < fin);
        const ouverte = caisses.some(({ _id }) => !fermetureDe(listes, _id));
        const etat = (): JourneeRecente["etat"] => {
          if (cloture) return "cloturee";
          if (jour === aujourdhui && (!caisses.length || ouverte)) return "enCours";
          return caisses.length ? "aCloturer" : "sansCaisse";
        };
        return { jour, cloture, ouverte, etat: etat() };
      });
  },
);

/**
 * The day to begin with: the oldest that can be closed, today last; then the oldest that a forgotten till holds up; else
 * yesterday. `premier`: the first day whose operations this device still has.
 */
export function journeeProposee(journees: readonly JourneeRecente[], premier = ""): Jour | undefined {
  const attendent = journees.filter(({ jour, etat }) => etat === "aCloturer" && jour >= premier);
  return (attendent.findLast(({ ouverte }) => !ouverte) ?? attendent.at(-1) ?? journees[1])?.jour;
}

/**
 * Where the first Z report begins: with the oldest of these days that has tills, so that none waits for a report for ever, or
 * with the very first when a till was open since before. `premier`: the first day whose operations this device still has.
 */
export function debutPremierZ(
  listes: Collections,
  aujourdhui: Jour,
  journees: Journees,
  premier = "",
): string {
  const jours = journeesRecentes(listes, aujourdhui, journees).filter(({ jour }) => jour >= premier);
  const debutDe = ({ jour }: Pick<JourneeRecente, "jour"> = { jour: aujourdhui }) =>
    bornesJournee(listes.cloturesJournee, jour, journees)[0];
  const debut = debutDe(jours.at(-1));
  const dejaOuverte = listes.sessions.some(
    ({ _id, creeLe }) => creeLe < debut && (fermetureDe(listes, _id)?.creeLe ?? debut) >= debut,
  );
  const avecCaisses = ({ etat, ouverte }: JourneeRecente) =>
    ouverte || etat === "aCloturer" || etat === "cloturee";
  return dejaOuverte ? debut : debutDe(jours.findLast(avecCaisses));
}

/** In their order: the drawers are counted, the report is filed, and whoever keeps accounts compares the money. */
export type EtapeCloture = "caisses" | "rapportZ" | "comptes";

/** What the closing of a business day still misses; nothing on a day without a till. Open tills hold up the rest. */
export const etapesCloture = memoriserListes(
  (listes, jour: Jour, journees: Journees): readonly EtapeCloture[] => {
    const caisses = sessionsPeriode(listes, ...bornesJournee(listes.cloturesJournee, jour, journees));
    if (!caisses.length) return [];
    if (caisses.some(({ _id }) => !fermetureDe(listes, _id))) return ["caisses"];
    return [
      ...(aRapportZ(listes.rapportsZ, jour, caisses) ? [] : ["rapportZ" as const]),
      ...(clotureDuJour(listes.cloturesJournee, jour) ? [] : ["comptes" as const]),
    ];
  },
);

/**
 * Channels on which something of the day arrived once it was closed, beyond the surplus that was found then; sales on tabs
 * are none, but count as much.
 */
export function canauxTardifs(
  chiffres: ChiffresJournee,
  { canaux, ventes }: Pick<ClotureJournee, "canaux" | "ventes">,
): (Canal | "ardoise")[] {
  const tardifs = canauxCloture(chiffres).filter((canal) => {
    const attendu = canal === "especes" ? chiffres.especes.attendu : chiffres.canaux[canal].attendu;
    const ligne = canaux.find((une) => une.canal === canal);
    const arrive = attendu - (ligne?.attendu ?? 0);
    return arrive < 0 || arrive > Math.max(0, ligne ? ecartLigneCloture(ligne) : 0);
  });
  return chiffres.ventes.ardoises === ventes.ardoises ? tardifs : [...tardifs, "ardoise"];
}
