import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type {
  ArticleCommande,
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
import { ecrireDocument, ecrireDocuments, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import type { RemiseLot } from "@/domain/offers/promosLot";
import {
  commandePrincipale,
  estCloturee,
  type ListesCommandes,
  PRODUIT_FRAIS_LIVRAISON,
} from "@/domain/orders/commandes";
import { ecrireActe, ecrireUneFois, lireOperation } from "../ecriture";
import type { Champs } from "../fiches";
import { journaliserLignes, preparerLignes } from "./lignes";
import { preparerRemisesLot } from "./remises";

/** An order ready to be written, by itself or together with its first articles. */
export const preparerCommande = (
  tableId: string,
  serveurId: string,
  numero = 1,
  _id = `commande:${nouvelId()}`,
): ADocument<Commande> => ({
  _id,
  type: "commande",
  tableId,
  serveurId,
  ...(numero > 1 && { numero }),
});

export const journaliserOuverture = ({
  tableId,
  serveurId,
  numero,
}: Pick<Commande, "tableId" | "serveurId" | "numero">): Promise<void> =>
  journaliserApres(
    serveurId,
    "commande.ouverture",
    numero ? `${tableId} · ${traduire("n° {n}", { n: numero })}` : tableId,
  );

export async function ouvrirCommande(...commande: Parameters<typeof preparerCommande>): Promise<Commande> {
  const { document, nouveau } = await ecrireActe<Commande>(preparerCommande(...commande));
  if (nouveau) await journaliserOuverture(document);
  return document;
}

export const preparerNom = (
  commandeId: string,
  nom: string,
  parId: string,
  _id = `commande_nom:${nouvelId()}`,
): ADocument<NomCommande> => ({
  _id,
  type: "commande_nom",
  commandeId,
  parId,
  nom: nom.trim().slice(0, 40),
});

export const journaliserNom = (nom: string, parId: string): Promise<void> =>
  journaliserApres(parId, "commande.nom", nom.trim() || "—");

export async function nommerCommande(commandeId: string, nom: string, parId: string) {
  await ecrireDocument(baseOperations, preparerNom(commandeId, nom, parId));
  await journaliserNom(nom, parId);
}

export const preparerCloture = (
  commandeId: string,
  parId: string,
  dansCommandeId?: string,
): ADocument<Cloture> => ({
  _id: `cloture:${commandeId}`,
  type: "cloture",
  commandeId,
  parId,
  ...(dansCommandeId && { dansCommandeId }),
});

export async function cloturerCommande(commandeId: string, parId: string) {
  await ecrireUneFois<Cloture>(preparerCloture(commandeId, parId));
}

/** Whether the bill of an order is settled: nobody would pay what is added to it. The store may be a moment late. */
export async function estReglee(donnees: ListesCommandes, commandeId: string): Promise<boolean> {
  const principale = commandePrincipale(donnees, commandeId);
  return estCloturee(donnees, principale) || !!(await lireOperation(`cloture:${principale}`));
}

/** Closes a bill group with its multi-buy discounts, which stand on the first order, in one write. */
export async function cloturerCommandes(
  commandes: readonly string[],
  parId: string,
  remisesLot: readonly RemiseLot[] = [],
) {
  const [principale = ""] = commandes;
  await ecrireDocuments(baseOperations, [
    ...preparerRemisesLot(principale, remisesLot, parId),
    ...commandes.map((commandeId) => preparerCloture(commandeId, parId, principale)),
  ]);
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

type FicheEmporter = Champs<Emporter>;

/**
 * A record of the counter with its order and first articles, in one write: no article ever waits for an order that was
 * never opened. `cle` begins their ids: whoever may have to try again draws it once.
 */
async function ouvrirFiche(
  champs: FicheEmporter,
  articles: readonly ArticleCommande[],
  libelle: string,
  parId: string,
  cle: string,
): Promise<{ fiche: Emporter; commande: Commande }> {
  const fiche: ADocument<Emporter> = { ...champs, _id: `emporter:${cle}`, type: "emporter", parId };
  const commande = preparerCommande(fiche._id, parId, 1, `commande:${cle}`);
  const lignes = preparerLignes(commande, articles, parId, {}, { prefixe: `ligne:${cle}` });
  const ecrits = await ecrireDocuments(baseOperations, [fiche, commande, ...lignes]);
  if (ecrits.length) {
    await journaliserOuverture(commande);
    if (lignes.length) await journaliserLignes(parId, articles);
    await journaliserApres(parId, "emporter.creation", `${champs.numero} · ${libelle}`);
  }
  return {
    fiche: await baseOperations.get<Emporter>(fiche._id),
    commande: await baseOperations.get<Commande>(commande._id),
  };
}

/** A take-away or delivery record, with its order and its fee. */
export async function creerEmporter(
  fiche: FicheEmporter,
  fraisLivraison: number,
  parId: string,
  cle: string = nouvelId(),
): Promise<Emporter> {
  const frais = {
    produitId: PRODUIT_FRAIS_LIVRAISON,
    nom: traduire("Frais de livraison"),
    prix: fraisLivraison,
    station: "bar",
    qte: 1,
  };
  const articles = fraisLivraison > 0 ? [frais] : [];
  return (await ouvrirFiche(fiche, articles, fiche.client.nom || "—", parId, cle)).fiche;
}

/** A numbered counter sale: its record and its order. */
export const ouvrirVenteComptoir = (numero: string, parId: string, cle: string = nouvelId()) =>
  ouvrirFiche({ mode: "comptoir", numero, client: { nom: "" } }, [], traduire("Comptoir"), parId, cle);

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

type FicheCommandeClient = Champs<CommandeClient> & {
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
