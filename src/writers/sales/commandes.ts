import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type {
  Cloture,
  Commande,
  CommandeClient,
  Emporter,
  EtapeEmporter,
  Fusion,
  NomCommande,
  Rupture,
  SuiviEmporter,
  Transfert,
} from "@/core/data/documents/ventes";
import { ecrireDocument, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import type { RemiseLot } from "@/domain/offers/promosLot";
import { PRODUIT_FRAIS_LIVRAISON } from "@/domain/orders/commandes";
import { ecrireActe, ecrireUneFois } from "../ecriture";
import { envoyerLignes } from "./lignes";
import { enregistrerRemisesLot } from "./remises";

export async function ouvrirCommande(
  tableId: string,
  serveurId: string,
  numero = 1,
  id = `commande:${nouvelId()}`,
): Promise<Commande> {
  const plusieurs = numero > 1;
  const { document, nouveau } = await ecrireActe<Commande>({
    _id: id,
    type: "commande",
    tableId,
    serveurId,
    ...(plusieurs && { numero }),
  });
  if (nouveau) {
    const detail = plusieurs ? `${tableId} · ${traduire("n° {n}", { n: numero })}` : tableId;
    await journaliserApres(serveurId, "commande.ouverture", detail);
  }
  return document;
}

export async function nommerCommande(commandeId: string, nom: string, parId: string) {
  const taille = nom.trim();
  const document: ADocument<NomCommande> = {
    _id: `commande_nom:${nouvelId()}`,
    type: "commande_nom",
    commandeId,
    nom: taille.slice(0, 40),
    parId,
  };
  await ecrireDocument(baseOperations, document);
  await journaliserApres(parId, "commande.nom", taille || "—");
}

export async function cloturerCommande(commandeId: string, parId: string) {
  await ecrireUneFois<Cloture>({ _id: `cloture:${commandeId}`, type: "cloture", commandeId, parId });
}

/** Closes a bill group; its multi-buy discounts stand on the first order. */
export async function cloturerCommandes(
  commandes: readonly string[],
  parId: string,
  remisesLot: readonly RemiseLot[] = [],
) {
  const [principale] = commandes;
  if (principale && remisesLot.length) await enregistrerRemisesLot(principale, remisesLot, parId);
  for (const commandeId of commandes) await cloturerCommande(commandeId, parId);
}

export async function fusionnerCommandes(
  commandeId: string,
  dansCommandeId: string,
  parId: string,
  detail: string,
) {
  const document: ADocument<Fusion> = {
    _id: `fusion:${commandeId}`,
    type: "fusion",
    commandeId,
    dansCommandeId,
    parId,
  };
  await ecrireDocument(baseOperations, document);
  await journaliserApres(parId, "table.fusion", detail);
}

export async function transfererCommande(
  commandeId: string,
  deTableId: string,
  versTableId: string,
  parId: string,
  detail: string,
  numero = 1,
  id = `transfert:${nouvelId()}`,
) {
  const { nouveau } = await ecrireActe<Transfert>({
    _id: id,
    type: "transfert",
    commandeId,
    deTableId,
    versTableId,
    numero,
    parId,
  });
  if (nouveau) await journaliserApres(parId, "table.transfert", detail);
}

type FicheEmporter = Omit<Emporter, "_id" | "_rev" | "type" | "creeLe" | "appareil" | "parId">;

async function ecrireFicheEmporter(fiche: FicheEmporter, parId: string, libelle: string, id?: string) {
  const { document, nouveau } = await ecrireActe<Emporter>({
    ...fiche,
    _id: id ?? `emporter:${nouvelId()}`,
    type: "emporter",
    parId,
  });
  if (nouveau) await journaliserApres(parId, "emporter.creation", `${fiche.numero} · ${libelle}`);
  return document;
}

export async function creerEmporter(
  fiche: FicheEmporter,
  fraisLivraison: number,
  parId: string,
): Promise<Emporter> {
  const document = await ecrireFicheEmporter(fiche, parId, fiche.client.nom || "—");
  const commande = await ouvrirCommande(document._id, parId);
  if (fraisLivraison > 0) {
    const frais = {
      produitId: PRODUIT_FRAIS_LIVRAISON,
      nom: traduire("Frais de livraison"),
      prix: fraisLivraison,
      station: "bar",
      qte: 1,
    };
    await envoyerLignes(commande, [frais], parId);
  }
  return document;
}

/** A numbered counter sale: its record and its order. */
export async function ouvrirVenteComptoir(
  numero: string,
  parId: string,
  ids?: { fiche: string; commande: string },
) {
  const fiche = await ecrireFicheEmporter(
    { mode: "comptoir", numero, client: { nom: "" } },
    parId,
    traduire("Comptoir"),
    ids?.fiche,
  );
  return { fiche, commande: await ouvrirCommande(fiche._id, parId, 1, ids?.commande) };
}

export async function suivreEmporter(
  emporterId: string,
  statut: EtapeEmporter,
  parId: string,
  livreur?: string,
) {
  await ecrireUneFois<SuiviEmporter>({
    _id: `suivi_emporter:${emporterId}:${statut}`,
    type: "suivi_emporter",
    emporterId,
    statut,
    ...(livreur && { livreur }),
    parId,
  });
  await journaliserApres(parId, `emporter.${statut}`, livreur || emporterId);
}

type FicheCommandeClient = Omit<CommandeClient, "_id" | "_rev" | "type" | "creeLe" | "appareil" | "parId"> & {
  parId: string;
};

/** A customer order, or a layaway when the sheet has a due day. One per order. */
export async function creerCommandeClient<F extends FicheCommandeClient>(fiche: F): Promise<F> {
  const document: ADocument<CommandeClient> = {
    ...fiche,
    _id: `commande_client:${fiche.commandeId}`,
    type: "commande_client",
  };
  await ecrireDocument(baseOperations, document);
  await journaliserApres(fiche.parId, "commande_client.creation", `${fiche.numero} · ${fiche.client.nom}`);
  return fiche;
}

/**
 * Marks a product out of stock at the stations, or clears the mark. The deletion keeps `type` and `creeLe`, so that
 * the other devices' filtered pulls deliver it too.
 */
export async function signalerRupture(produitId: string, enRupture: boolean, parId: string) {
  const _id = `rupture:${produitId}`;
  if (enRupture) await ecrireUneFois<Rupture>({ _id, type: "rupture", produitId, parId });
  else await retirerRupture(_id);
  await journaliserApres(parId, enRupture ? "produit.rupture" : "produit.disponible", produitId);
}

async function retirerRupture(_id: string) {
  const marque = await baseOperations.get<Rupture>(_id, { conflicts: true }).catch(() => undefined);
  if (!marque) return;
  const effacer = (_rev: string) =>
    baseOperations
      .put({ _id, _rev, _deleted: true, type: "rupture", creeLe: marque.creeLe } as never)
      .catch(() => {});
  for (const revision of marque._conflicts ?? []) await effacer(revision);
  await effacer(marque._rev);
}
