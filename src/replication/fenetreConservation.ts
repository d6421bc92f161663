/*
 * Works out how far back a device has to keep its documents, as plain dates and id lists for a
 * `FenetreConservation`. The main function cuts at the start of a UTC day, then lets stock, open
 * bales and the last Z reach further back. The other two are pure helpers over rows already read:
 * one lists the orders still to be handed over, the other yields the `balles` part that the main
 * function takes in. Dates are compared as ISO strings, so text order is time order.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { FenetreConservation, MisesDeCote } from "@/core/data/documents/gardes";
import { derniersComptes } from "@/core/data/listes";
import { debutJourUtc, JOUR_MS } from "@/core/settings/jours";

interface DonneesConservees {
  maintenant: number;
  jours: number;
  articles: Collections["articles"];
  inventaires: Collections["inventaires"];
  balles?: FenetreConservation["balles"];
  dernierZ?: string;
}

export function fenetreConservation({
  maintenant,
  jours,
  articles,
  inventaires,
  balles,
  dernierZ,
}: DonneesConservees): FenetreConservation | undefined {
  // Zero, a negative number and NaN all end here, and no window is returned.
  if (!(jours > 0)) return undefined;
  const historique = debutJourUtc(maintenant - jours * JOUR_MS);
  const comptages = derniersComptes(inventaires);
  let stock = historique;
  for (const { _id, actif, creeLe } of articles) {
    if (actif === false) continue;
    const compte = comptages.get(_id)?.creeLe ?? "";
    // The later of creation and last count is where an article's stock starts. With `stock` at 1
    // May, an article created on 10 January and counted on 2 March moves it to 2 March; one
    // counted on 1 April then changes nothing.
    if (creeLe < stock && compte < stock) stock = [creeLe, compte].sort()[1] as string;
  }
  const z = dernierZ && debutJourUtc(Date.parse(dernierZ) - 7 * JOUR_MS);
  return {
    historique,
    stock,
    ...(balles && { balles }),
    ...(z && z < historique && { z }),
  };
}

export function commandesMisesDeCote(
  commandesClients: readonly { _id: string; commandeId: string; echeance?: string }[],
  clotures: readonly { commandeId: string }[],
  lies: readonly { commandeId?: string }[],
): MisesDeCote {
  const closes = new Set(clotures.map(({ commandeId }) => commandeId));
  const reservees = commandesClients.filter(({ echeance }) => echeance);
  // Linked rows may carry no order id; the empty array makes `flatMap` drop them.
  const toutes = [...reservees, ...lies].flatMap(({ commandeId }) => commandeId || []);
  return {
    toutes,
    ouvertes: toutes.filter((id) => !closes.has(id)),
    fiches: reservees.filter(({ commandeId }) => !closes.has(commandeId)).map(({ _id }) => _id),
  };
}

export function fenetreBalles(
  balles: readonly { _id: string; categorieId: string; creeLe: string }[],
  fins: readonly { balleId: string }[],
  produits: readonly { _id: string; categorieId: string }[],
  sousCategories: readonly { _id: string; parentId?: string }[],
): FenetreConservation["balles"] {
  const finies = new Set(fins.map(({ balleId }) => balleId));
  const ouvertes = balles.filter(({ _id }) => !finies.has(_id));
  if (!ouvertes.length) return undefined;
  const categories = new Set(ouvertes.map(({ categorieId }) => categorieId));
  for (const { _id, parentId = "" } of sousCategories) if (categories.has(parentId)) categories.add(_id);
  return {
    produits: produits.filter(({ categorieId }) => categories.has(categorieId)).map(({ _id }) => _id),
    depuis: ouvertes.map(({ creeLe }) => creeLe).sort()[0] as string,
  };
}
