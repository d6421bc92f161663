import type { Collections } from "@/core/data/documents/collections";
import type { ProgrammeFidelite } from "@/core/data/documents/parametres";
import type { ArticleRendu, Fidelite, FideliteTicket, Remise, Ticket } from "@/core/data/documents/ventes";
import {
  indexer,
  memoriser,
  memoriserListes,
  sommeChamp,
  sommeDe,
  sommeMontants,
  trierParDate,
} from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";

export interface CompteFidelite {
  /** Points available. */
  solde: number;
  gagnes: number;
  utilises: number;
  /** Points of discounts on bills not closed yet. */
  reserves: number;
  /** Number of sales. */
  achats: number;
  depense: number;
  /** Latest sale. */
  dernier?: string;
}

const COMPTE_VIDE: CompteFidelite = {
  solde: 0,
  gagnes: 0,
  utilises: 0,
  reserves: 0,
  achats: 0,
  depense: 0,
};

type Regles = Pick<ProgrammeFidelite, "palier" | "seuil" | "valeur">;

export const pointsGagnes = (montant: number, palier: number): number =>
  montant > 0 && palier > 0 ? Math.floor(montant / palier) : 0;

/** Share of what clients spend that the programme gives back, in percent. */
export const tauxRetourFidelite = ({ palier, seuil, valeur }: Regles): number =>
  palier > 0 && seuil > 0 ? (valeur / (seuil * palier)) * 100 : 0;

export const texteRegleFidelite = (
  { palier, seuil, valeur }: Regles,
  formater: (montant: number) => string,
): string =>
  traduire("1 point par tranche de {palier} · {seuil} points = {valeur} de réduction", {
    palier: formater(palier),
    seuil,
    valeur: formater(valeur),
  });

/** What is wrong with rules as they are typed, by field. */
export const refusRegles = (
  { palier, seuil, valeur }: Regles,
  formater: (montant: number) => string,
): Partial<Record<keyof Regles, string | false>> => ({
  palier: !(palier > 0) && traduire("Saisissez un montant."),
  seuil: !(seuil > 0) && traduire("Indiquez un nombre de points."),
  valeur:
    valeur > 0 ? refusReduction({ palier, seuil, valeur }, formater) : traduire("Saisissez un montant."),
});

const refusReduction = ({ palier, seuil, valeur }: Regles, formater: (montant: number) => string) =>
  palier > 0 &&
  seuil > 0 &&
  valeur > seuil * palier &&
  traduire("La réduction dépasse le montant des achats qui la donnent ({depense}).", {
    depense: formater(seuil * palier),
  });

/** Who takes part in the programme. A balance below 0 is no point in progress. */
export function chiffresFidelite(
  comptes: ReadonlyMap<string, Readonly<CompteFidelite>>,
  { seuil }: Pick<Regles, "seuil">,
): { clients: number; points: number; servis: number } {
  const soldes = [...comptes.values()].flatMap(({ achats, solde }) => (achats > 0 ? solde : []));
  return {
    clients: soldes.length,
    points: sommeDe(soldes, (solde) => Math.max(0, solde)),
    servis: soldes.filter((solde) => solde >= seuil).length,
  };
}

/** Points of discounts: those still spent, by discount, and those that each entry counts as spent or given back. */
const pointsDepenses = memoriser((fidelites: readonly Fidelite[]) => {
  const parRemise = new Map<string, number>();
  const parEntree = new Map<string, number>();
  const revenues = new Map<string, number>();
  /** Two tills out of touch may have taken the same article back: how much of its points still comes with it. */
  const nouvelle = (remiseId: string, { ligneId, qte, vendue }: ArticleRendu) => {
    const cle = `${remiseId} ${ligneId}`;
    const deja = revenues.get(cle) ?? 0;
    revenues.set(cle, deja + qte);
    return Math.max(0, Math.min(qte, vendue - deja)) / qte;
  };
  const avecRemises = trierParDate(fidelites.filter((entree) => entree.remises));
  // A return comes after its sale, whatever the clocks of two tills say.
  for (const nature of ["vente", "retour"] as const)
    for (const { _id, remises = [] } of avecRemises.filter((entree) => entree.nature === nature)) {
      let retenus = 0;
      for (const { remiseId, points, article } of remises) {
        const depenses = parRemise.get(remiseId);
        const rendus = article ? Math.round(points * nouvelle(remiseId, article)) : points;
        const comptes =
          nature === "retour" ? -Math.min(rendus, depenses ?? 0) : depenses === undefined ? points : 0;
        parRemise.set(remiseId, (depenses ?? 0) + comptes);
        retenus += comptes;
      }
      parEntree.set(_id, retenus);
    }
  return { parRemise, parEntree };
});

/**
 * What an entry counts for. Two devices out of touch may both have sold what a discount was given on: its points go once. They
 * may both have taken the same purchase back: what it had earned goes once, and what was spent on it comes back once.
 */
function retenue(fidelites: readonly Fidelite[], telle: Fidelite): Fidelite {
  const entree = telle.remises
    ? { ...telle, utilises: pointsDepenses(fidelites).parEntree.get(telle._id) ?? 0 }
    : telle;
  if (entree.nature === "vente") return entree;
  const duTicket = indexer(fidelites, "ticketId").get(entree.ticketId) ?? [];
  const vente = duTicket.find(({ nature, clientId }) => nature === "vente" && clientId === entree.clientId);
  if (!vente) return entree;
  let { gagnes, montant } = vente;
  for (const retour of trierParDate(duTicket)) {
    if (retour.nature === "vente") continue;
    const points = Math.min(-retour.gagnes, gagnes);
    const somme = Math.min(retour.montant, montant);
    if (retour._id === entree._id) return { ...entree, gagnes: 0 - points, montant: somme };
    gagnes -= points;
    montant -= somme;
  }
  return entree;
}

export const comptesFidelite = memoriserListes(
  ({ fidelites, remises, clotures }): ReadonlyMap<string, Readonly<CompteFidelite>> => {
    const comptes = new Map<string, CompteFidelite>();
    const compteDe = (clientId: string): CompteFidelite => {
      let compte = comptes.get(clientId);
      if (!compte) {
        compte = { ...COMPTE_VIDE };
        comptes.set(clientId, compte);
      }
      return compte;
    };
    for (const entree of fidelites) {
      const { clientId, nature, gagnes, utilises, montant, creeLe } = retenue(fidelites, entree);
      const compte = compteDe(clientId);
      compte.gagnes += gagnes;
      compte.utilises += utilises;
      if (nature !== "vente") {
        compte.depense -= montant;
        continue;
      }
      compte.achats++;
      compte.depense += montant;
      if (!compte.dernier || creeLe > compte.dernier) compte.dernier = creeLe;
    }
    const closes = indexer(clotures, "commandeId");
    const dites = pointsDepenses(fidelites).parRemise;
    for (const { _id, fidelite, commandeId } of remises)
      if (fidelite && !closes.has(commandeId) && !dites.has(_id))
        compteDe(fidelite.clientId).reserves += fidelite.points;
    for (const compte of comptes.values()) compte.solde = compte.gagnes - compte.utilises - compte.reserves;
    return comptes;
  },
);

export const compteFidelite = (donnees: Collections, clientId: string): Readonly<CompteFidelite> =>
  comptesFidelite(donnees).get(clientId) ?? COMPTE_VIDE;

const remisesFidelite = (remises: readonly Remise[], commandes: readonly string[]) =>
  commandes
    .flatMap((id) => indexer(remises, "commandeId").get(id) ?? [])
    .flatMap(({ fidelite, montant }) => (fidelite ? { ...fidelite, montant } : []));

/** Loyalty discounts of some orders together. */
export function fideliteCommandes(
  remises: readonly Remise[],
  commandes: readonly string[],
): { clientId?: string; points: number; montant: number } {
  const siennes = remisesFidelite(remises, commandes);
  return {
    clientId: siennes[0]?.clientId,
    points: sommeChamp(siennes, "points"),
    montant: sommeMontants(siennes),
  };
}

type PointsParClient = Map<string, NonNullable<Fidelite["remises"]>>;

/** The discounts of a bill, and what they take off. */
interface RemisesAddition {
  ecrites: readonly Remise[];
  prise: (remise: Remise) => number;
  parts: (remise: Remise) => ReadonlyMap<string, number>;
}

/**
 * Discounts of a bill whose points no entry tells yet, by client: those who joined their bills may each have given some. Points
 * of one that takes nothing off stay with their client.
 */
export function remisesADire(
  fidelites: readonly Fidelite[],
  { ecrites, prise }: RemisesAddition,
  tickets: readonly Pick<Ticket, "_id">[],
): PointsParClient {
  const dites = pointsDepenses(fidelites).parRemise;
  // Older entries told all that was given before them.
  const anciennes = tickets
    .flatMap(({ _id }) => indexer(fidelites, "ticketId").get(_id) ?? [])
    .filter((entree) => entree.utilises > 0 && !entree.remises);
  const aDire: PointsParClient = new Map();
  for (const remise of ecrites) {
    const { _id: remiseId, creeLe, fidelite } = remise;
    if (!fidelite || dites.has(remiseId) || !prise(remise)) continue;
    const { clientId, points } = fidelite;
    if (anciennes.some((entree) => entree.clientId === clientId && entree.creeLe >= creeLe)) continue;
    aDire.set(clientId, [...(aDire.get(clientId) ?? []), { remiseId, points }]);
  }
  return aDire;
}

/**
 * Points that clients get back with each of some articles: those of each discount that what is kept no longer justifies.
 * `gardee`: how much of a line the client keeps, from 0 to 1, once the first of them are back.
 */
export function pointsARendre(
  fidelites: readonly Fidelite[],
  { ecrites, prise, parts }: RemisesAddition,
  rendus: readonly ArticleRendu[],
  gardee: (ligneId: string, premiers: readonly ArticleRendu[]) => number,
): PointsParClient {
  const aRendre: PointsParClient = new Map();
  for (const remise of ecrites) {
    const { _id: remiseId, fidelite } = remise;
    let depenses = pointsDepenses(fidelites).parRemise.get(remiseId);
    if (!fidelite || !depenses) continue;
    const { clientId } = fidelite;
    for (const [rang, article] of rendus.entries()) {
      const premiers = rendus.slice(0, rang + 1);
      const garde = sommeDe([...parts(remise)], ([ligneId, part]) => part * gardee(ligneId, premiers));
      const points = depenses - Math.round((fidelite.points * garde) / Math.max(1, prise(remise)));
      if (points <= 0) continue;
      aRendre.set(clientId, [...(aRendre.get(clientId) ?? []), { remiseId, points, article }]);
      depenses -= points;
    }
  }
  return aRendre;
}

/** How many times the client may exchange `seuil` points on a bill, never beyond what remains to pay. */
export function echelonsUtilisables(
  solde: number,
  { actif, seuil, valeur }: Pick<ProgrammeFidelite, "actif" | "seuil" | "valeur">,
  du: number,
): number {
  if (!actif || !(seuil > 0) || !(valeur > 0)) return 0;
  return Math.max(0, Math.min(Math.floor(solde / seuil), Math.floor(du / valeur)));
}

/** Points that a return takes back: those that the amount kept no longer justifies. */
export function pointsARetirer(
  { gagnes, montant }: Pick<Fidelite, "gagnes" | "montant">,
  dejaRembourse: number,
  rembourse: number,
  dejaRetires: number,
): number {
  if (!(gagnes > 0) || !(montant > 0)) return 0;
  const garde = Math.max(0, montant - dejaRembourse - rembourse);
  return Math.max(0, gagnes - Math.floor((gagnes * garde) / montant) - dejaRetires);
}

export interface OperationFidelite
  extends Pick<Fidelite, "nature" | "ticketNumero" | "montant" | "gagnes" | "utilises"> {
  date: string;
  solde: number;
}

/** Oldest first, with the balance after each entry; points reserved on open bills aren't in it. */
export function historiqueFidelite(fidelites: readonly Fidelite[], clientId: string): OperationFidelite[] {
  let solde = 0;
  return trierParDate(indexer(fidelites, "clientId").get(clientId) ?? []).map((entree) => {
    const { creeLe: date, nature, ticketNumero, montant, gagnes, utilises } = retenue(fidelites, entree);
    solde += gagnes - utilises;
    return { date, nature, ticketNumero, montant, gagnes, utilises, solde };
  });
}

export interface FideliteVente {
  clientId: string;
  client: string;
  /** 0 when the programme is off: no point is earned, those reserved are used. */
  palier: number;
  utilises: number;
  solde: number;
}

export function fideliteTicket(
  { clientId, client, palier, utilises, solde }: FideliteVente,
  net: number,
): FideliteTicket {
  const gagnes = pointsGagnes(net, palier);
  return { clientId, client, gagnes, utilises, solde: solde + gagnes };
}

export function messageFidelite({
  etablissement,
  nom,
  solde,
  regles: { seuil, valeur },
  montant: formater,
}: {
  etablissement: string;
  nom: string;
  solde: number;
  regles: Pick<ProgrammeFidelite, "seuil" | "valeur">;
  montant: (montant: number) => string;
}): string {
  const points = Math.max(0, solde);
  const lignes = [
    traduire("Bonjour {nom},", { nom }),
    traduirePluriel(
      points,
      "Vous avez {n} point de fidélité chez {etablissement}.",
      "Vous avez {n} points de fidélité chez {etablissement}.",
      { etablissement },
    ),
  ];
  if (seuil > 0) {
    const echelons = Math.floor(points / seuil);
    lignes.push(
      echelons > 0
        ? traduire("Ils vous donnent droit à {montant} de réduction sur votre prochain achat.", {
            montant: formater(echelons * valeur),
          })
        : traduirePluriel(
            seuil - points,
            "Encore {n} point et vous aurez {montant} de réduction.",
            "Encore {n} points et vous aurez {montant} de réduction.",
            { montant: formater(valeur) },
          ),
    );
  }
  return [...lignes, traduire("À bientôt !")].join("\n");
}
