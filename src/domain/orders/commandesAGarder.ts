import { morceaux } from "@/core/data/cadence";
import type { Collections } from "@/core/data/documents/collections";
import { indexerParId, memoriserListes } from "@/core/data/listes";
import { fideliteCommandes } from "@/domain/offers/fidelite";
import { commandePrincipale, estCloturee, groupeCommandes } from "./commandes";
import { avanceAddition } from "./compteAddition";
import { totauxCommande } from "./totauxCommande";

/** What a bill is made of. */
const SOURCES = [
  "lignes",
  "annulations",
  "remises",
  "paiements",
  "retours",
  "clotures",
  "fusions",
  "tickets",
] as const;

interface Fait {
  creeLe: string;
  commandeId: string;
  commandes?: readonly string[];
  dansCommandeId?: string;
}

const commandesDe = ({ commandeId, commandes = [], dansCommandeId = commandeId }: Fait): string[] => [
  commandeId,
  dansCommandeId,
  ...commandes,
];

/** What was found of each bill, by its main order, while the lists are the same. */
const verdicts = memoriserListes((donnees): Map<string, boolean> => {
  for (const source of SOURCES) void donnees[source];
  return new Map();
});

/** Nobody owes anything, tickets have sold all that was kept, what an insurer bore included, and no points are held. */
function estSoldee(donnees: Collections, connus: Map<string, boolean>, principale: string): boolean {
  const connu = connus.get(principale);
  if (connu !== undefined) return connu;
  const { reste, enTrop } = totauxCommande(donnees, principale);
  const commandes = groupeCommandes(donnees, principale);
  const points = estCloturee(donnees, principale) ? 0 : fideliteCommandes(donnees.remises, commandes).points;
  const soldee = !reste && !enTrop && !points && !avanceAddition(donnees, commandes);
  connus.set(principale, soldee);
  return soldee;
}

/** Reads every bill ahead of time, in pieces: a device may keep a year of them, and then a month. */
export function* examinerAdditions(donnees: Collections): Generator<void> {
  const connus = verdicts(donnees);
  for (const commandes of morceaux(donnees.commandes)) {
    for (const { _id } of commandes) estSoldee(donnees, connus, commandePrincipale(donnees, _id));
    yield;
  }
}

/**
 * Orders from before an instant that a device keeps with all that was written of them: those of a bill that something came to
 * since, or that isn't settled. Without a part of it, a bill would owe what was paid. The device may not know some of them yet.
 * `z`: from when on the next Z report reads the sales, and what came back of them.
 */
export function commandesAGarder(donnees: Collections, historique: string, z = historique): string[] {
  const connues = indexerParId(donnees.commandes);
  const ancienne = (id: string) => (connues.get(id)?.creeLe ?? "") < historique;
  const additions = new Set<string>();
  // What waits at the till is still to be added to its bill.
  for (const source of [...SOURCES, "envoisCaisse"] as const)
    for (const fait of donnees[source] as readonly Fait[])
      if (fait.creeLe >= (source === "retours" ? z : historique))
        for (const id of commandesDe(fait)) additions.add(commandePrincipale(donnees, id));
  const examinees = verdicts(donnees);
  for (const { _id } of donnees.commandes) {
    const principale = commandePrincipale(donnees, _id);
    if (ancienne(_id) && !estSoldee(donnees, examinees, principale)) additions.add(principale);
  }
  return [...additions].flatMap((id) => groupeCommandes(donnees, id)).filter(ancienne);
}
