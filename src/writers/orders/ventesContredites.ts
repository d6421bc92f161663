/*
 * Repairs orders that one device gave up while another sold them. `revendre` writes, for each
 * contradicted sale, the resold lines with their state, the deposit adjustments and the handover
 * in one batch. It then reads the lists again and finishes the sale of the orders concerned.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { ADocument } from "@/core/data/documents/commun";
import type { Ligne } from "@/core/data/documents/ventes";
import { ecrireDocuments } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { lireListes } from "@/core/data/magasin";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { idRevendue } from "@/domain/orders/lignesVendues";
import { commandesRevendues, ventesContredites } from "@/domain/orders/ventesContredites";
import { sansVides } from "../ecriture";
import { terminerVente } from "./cloturerAvecTicket";
import { preparerSuivi } from "./commandes";
import { etatDe } from "./lignes";
import { deduireAcompte } from "./remises";

/**
 * Copies a line as a new document, hence without revision, creation time or device. The id is
 * derived, not drawn, so a repeated pass aims at the same document; `parentId` is derived in the
 * same way, so that a dish follows its resold menu.
 */
const revendue = ({ _rev, creeLe, appareil, ...ligne }: Ligne): ADocument<Ligne> =>
  sansVides({
    ...ligne,
    _id: idRevendue(ligne._id as `ligne:${string}`),
    type: "ligne",
    parentId: ligne.parentId && idRevendue(ligne.parentId),
  });

/**
 * Puts back on their bills the articles that clients have bought though another device had given their order up: what was
 * given back of a deposit is owed again.
 */
export async function revendre(donnees: Collections): Promise<void> {
  const contredites = ventesContredites(donnees);
  for (const { emporterId, parId, revendues, conserves } of contredites) {
    const du = sommeDe(revendues, montantLigne);
    const auteurs = { parId, valideParId: parId };
    await ecrireDocuments([
      ...revendues.map(revendue),
      ...revendues.map(({ _id }) => etatDe(idRevendue(_id), "servie", parId)),
      ...conserves.map((ligne) => deduireAcompte(ligne, du, auteurs).remise),
      preparerSuivi(emporterId, "remis", parId),
    ]);
  }
  // The lists in hand predate the writes above and lack the resold lines. The loop below runs even
  // when nothing was contradicted, which lets it finish a sale that an earlier pass left halfway.
  const apres = contredites.length ? await lireListes() : donnees;
  for (const commandeId of commandesRevendues(apres)) await terminerVente(apres, commandeId);
}
