import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { ArticleCommande, CommandeClient, SuiviEmporter } from "@/core/data/documents/ventes";
import { indexer, memoriserListes, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateCourte, dateCourteCloture, type Instant, jourHeureFuseau } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import { formaterMontantDevise } from "@/core/settings/montants";
import { rangSuivant } from "@/core/settings/numeros";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { comparerTextes } from "@/core/settings/textes";
import { estCloturee, produitAcompteConserve } from "./commandes";
import { emporterDeCommande } from "./emporter";
import { lignesCommande, partCommande } from "./partCommande";
import type { TotauxCommande } from "./totauxCommande";

/** `libelle`: what the deposit was left for. */
export const articleAcompteConserve = (libelle: string, prix: number): ArticleCommande => ({
  produitId: produitAcompteConserve,
  nom: traduire("Acompte conservé · {libelle}", { libelle }),
  prix,
  qte: 1,
  station: "acompte",
});

type Feuille = Pick<CommandeClient, "numero" | "creeLe" | "echeance">;

/** Sheets of other series count, their own numbers don't. */
const numeroDeSerie = (prefixe: string, feuilles: readonly Feuille[]): string => {
  const rang = rangSuivant(feuilles.map(({ numero }) => (numero.startsWith(prefixe) ? numero : undefined)));
  return `${prefixe}${String(rang).padStart(3, "0")}`;
};

/** Customer orders start again at C-001 each business day; layaways of the day count too. */
export const numeroCommandeClient = (feuilles: readonly Feuille[], debutJournee: string): string =>
  numeroDeSerie(
    "C-",
    feuilles.filter(({ creeLe }) => creeLe >= debutJournee),
  );

export const numeroMiseDeCote = (feuilles: readonly Feuille[]): string =>
  numeroDeSerie(
    "MC-",
    feuilles.filter(({ echeance }) => echeance),
  );

export const ETATS_COMMANDE_CLIENT = {
  apreparer: { libelle: traduire("À préparer"), ton: "laiton" },
  prete: { libelle: traduire("Prête"), ton: "succes" },
  livraison: { libelle: traduire("En livraison"), ton: "info" },
  remise: { libelle: traduire("Remise¦statut"), ton: "neutre" },
  annulee: { libelle: traduire("Annulée¦commande"), ton: "danger" },
} as const;
export type StatutCommandeClient = keyof typeof ETATS_COMMANDE_CLIENT;

export function statutCommandeClient(
  { echeance }: Pick<CommandeClient, "echeance">,
  suivis: readonly Pick<SuiviEmporter, "statut">[],
  cloturee: boolean,
): StatutCommandeClient {
  const etapes = new Set(suivis.map(({ statut }) => statut));
  // What the client has taken was sold, whatever was given up elsewhere.
  if (etapes.has("remis")) return "remise";
  if (etapes.has("annule")) return "annulee";
  // A layaway leaves with its last payment; an order may be paid long before it is made.
  if (cloturee && echeance) return "remise";
  if (etapes.has("depart")) return "livraison";
  return etapes.has("prete") ? "prete" : "apreparer";
}

export interface CommandeClientSuivie extends TotauxCommande {
  c: CommandeClient;
  suivis: readonly SuiviEmporter[];
  cloturee: boolean;
  statut: StatutCommandeClient;
}

/** Selector of the central store: customer orders and layaways, oldest first. */
export const commandesClientsSuivies = memoriserListes((donnees): readonly CommandeClientSuivie[] => {
  const parFeuille = indexer(donnees.suivisEmporter, "emporterId");
  return trierParDate(donnees.commandesClients).map((c) => {
    const suivis = parFeuille.get(c._id) ?? [];
    const cloturee = estCloturee(donnees, c.commandeId);
    const videe = cloturee && !lignesCommande(donnees, c.commandeId).length;
    const statut = videe ? "annulee" : statutCommandeClient(c, suivis, cloturee);
    return { c, suivis, cloturee, ...partCommande(donnees, c.commandeId), statut };
  });
});

/** By pickup or delivery time. */
const ordreRetrait = (
  a: Pick<CommandeClient, "heure" | "creeLe">,
  b: Pick<CommandeClient, "heure" | "creeLe">,
): number => comparerTextes(a.heure ?? a.creeLe, b.heure ?? b.creeLe);

const enCours = ({ statut }: CommandeClientSuivie) => statut !== "remise" && statut !== "annulee";

/** Selectors of the central store: orders that clients wait for, by time, and layaways under way, by due date. */
export const commandesClientsOuvertes = memoriserListes((donnees) =>
  commandesClientsSuivies(donnees)
    .filter((suivie) => !suivie.c.echeance && enCours(suivie))
    .sort((a, b) => ordreRetrait(a.c, b.c)),
);
export const misesDeCoteOuvertes = memoriserListes((donnees) =>
  commandesClientsSuivies(donnees)
    .filter((suivie) => suivie.c.echeance && enCours(suivie))
    .sort((a, b) => comparerTextes(a.c.echeance ?? "", b.c.echeance ?? "")),
);

/** What a client ordered or had put aside with an order of the till. */
export const commandeClientDe = (
  { commandesClients }: Collections,
  commandeId: string,
): CommandeClient | undefined => indexer(commandesClients, "commandeId").get(commandeId)?.[0];

/** Of whoever ordered, as the sheet of their order has it. */
export const telephoneCommande = (donnees: Collections, commandeId: string): string | undefined =>
  (emporterDeCommande(donnees, commandeId) ?? commandeClientDe(donnees, commandeId))?.client.telephone;

export const ratioPaye = (paye: number, net: number): number => (net > 0 ? Math.min(1, paye / net) : 1);

/** "demain 14:30"; a time of midnight stands for the whole day. */
export function libelleJourRelatif(instant: Instant, maintenant: Instant, fuseau: string): string {
  const { jour, heure } = jourHeureFuseau(instant, fuseau);
  const aujourdhui = jourHeureFuseau(maintenant, fuseau).jour;
  const libelle =
    jour === aujourdhui
      ? traduire("aujourd’hui")
      : jour === decalerJour(aujourdhui)
        ? traduire("demain")
        : dateCourteCloture(jour);
  return heure === "00:00" ? libelle : `${libelle} ${heure}`;
}

/** Reminder sent to the client of a layaway. */
export function messageRelanceMiseDeCote(
  {
    c,
    paye,
    reste,
  }: Pick<CommandeClientSuivie, "paye" | "reste"> & {
    c: Pick<CommandeClient, "numero" | "client" | "echeance">;
  },
  aujourdhui: Jour,
  { nom: etablissement, monnaie }: Pick<Reglages, "nom" | "monnaie">,
): string {
  const { numero, client, echeance = aujourdhui } = c;
  const date = dateCourte(echeance);
  return [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire("Vos articles sont toujours mis de côté chez {etablissement} (n° {numero}).", {
      etablissement,
      numero,
    }),
    traduire("Déjà versé : {paye}. Reste à verser : {reste}.", {
      paye: formaterMontantDevise(paye, monnaie),
      reste: formaterMontantDevise(reste, monnaie),
    }),
    echeance < aujourdhui
      ? traduire("L’échéance du {echeance} est passée : merci de passer rapidement.", { echeance: date })
      : traduire("À régler au plus tard le {echeance}.", { echeance: date }),
    traduire("À bientôt !"),
  ].join("\n");
}
