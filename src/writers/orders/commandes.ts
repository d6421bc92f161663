import { baseOperations } from "@/core/data/bases";
import type { Collections } from "@/core/data/documents/collections";
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type {
  Cloture,
  Commande,
  CommandeClient,
  Emporter,
  EtapeEmporter,
  NomCommande,
  Rupture,
  SuiviEmporter,
} from "@/core/data/documents/ventes";
import { ecrireDocuments, entree, estConflit, journaliserApres, tirerId } from "@/core/data/ecrireDocument";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { couper } from "@/core/settings/textes";
import type { RemiseLot } from "@/domain/offers/promosLot";
import { estRouverte } from "@/domain/orders/additionsEnCours";
import { commandePrincipale, estCloturee, PRODUIT_FRAIS_LIVRAISON } from "@/domain/orders/commandes";
import { ecrireActe, ecrireActeAvec, ecrireFait, ecrireUneFois, lireOperation } from "../ecriture";
import { type Champs, faitPrecedent } from "../fiches";
import { entreeLignes, type Ouverture, preparerLignes } from "./lignes";
import { preparerRemisesLot } from "./remises";

/** An order ready to be written, by itself or together with its first articles. */
export const preparerCommande = (
  tableId: string,
  serveurId: IdPersonne,
  numero: number | undefined,
  _id: IdDe<"commande">,
): ADocument<Commande> => ({
  _id,
  type: "commande",
  tableId,
  serveurId,
  ...(numero && numero > 1 && { numero }),
});

export const entreeOuverture = ({
  tableId,
  serveurId,
  numero,
}: Pick<Commande, "tableId" | "serveurId" | "numero">) =>
  entree(
    serveurId,
    "commande.ouverture",
    numero ? enFrancais("{table} · n° {n}", { table: tableId, n: numero }) : tableId,
  );

export function ouvrirCommande(...champs: Parameters<typeof preparerCommande>): Promise<Commande> {
  const commande = preparerCommande(...champs);
  return ecrireActe(commande, entreeOuverture(commande));
}

export const preparerNom = (
  commandeId: string,
  nom: string,
  parId: IdPersonne,
  _id = tirerId("commande_nom"),
): ADocument<NomCommande> => ({
  _id,
  type: "commande_nom",
  commandeId,
  parId,
  nom: couper(nom.trim(), 40),
  remplace: faitPrecedent("nomsCommandes", commandeId),
});

export const entreeNom = (nom: string, parId: IdPersonne) => entree(parId, "commande.nom", nom.trim() || "—");

export async function nommerCommande(commandeId: string, nom: string, parId: IdPersonne) {
  await ecrireDocuments([preparerNom(commandeId, nom, parId), entreeNom(nom, parId)]);
}

/** Whose counter sale it is, or nobody's any more, for whoever takes it up again. */
export const noterClientVente = (
  commandeId: string,
  client: { _id: string; nom: string } | undefined,
  parId: IdPersonne,
) => ecrireDocuments([{ ...preparerNom(commandeId, client?.nom ?? "", parId), clientId: client?._id }]);

interface CommandeNeuve {
  tableId: string;
  numero: number | undefined;
  nom?: string;
  parId: IdPersonne;
}

export function ouvertureCommande(
  { tableId, numero, nom = "", parId }: CommandeNeuve,
  id: IdDe<"commande">,
): Ouverture {
  const commande = preparerCommande(tableId, parId, numero, id);
  const baptisee = nom.trim() !== "";
  return {
    documents: [commande, ...(baptisee ? [preparerNom(id, nom, parId)] : [])],
    recit: [entreeOuverture(commande), ...(baptisee ? [entreeNom(nom, parId)] : [])],
  };
}

export const preparerCloture = (
  commandeId: string,
  parId: IdPersonne,
  dansCommandeId?: string,
): ADocument<Cloture> => ({
  _id: `cloture:${commandeId}`,
  type: "cloture",
  commandeId,
  parId,
  ...(dansCommandeId && { dansCommandeId }),
});

export async function cloturerCommande(commandeId: string, parId: IdPersonne) {
  await ecrireUneFois(preparerCloture(commandeId, parId));
}

/**
 * Whether the bill of an order is settled: nobody would pay what is added to it, unless it owes money again. The store may
 * be a moment late.
 */
export async function estReglee(donnees: Collections, commandeId: string): Promise<boolean> {
  const principale = commandePrincipale(donnees, commandeId);
  if (estCloturee(donnees, principale)) return !estRouverte(donnees, principale);
  return !!(await lireOperation(`cloture:${principale}`));
}

/** Closes a bill group with its multi-buy discounts, which stand on the first order, in one write. */
export async function cloturerCommandes(
  commandes: readonly string[],
  parId: IdPersonne,
  remisesLot: readonly RemiseLot[] = [],
) {
  const [principale = ""] = commandes;
  await ecrireDocuments([
    ...preparerRemisesLot(principale, remisesLot, parId),
    ...commandes.map((commandeId) => preparerCloture(commandeId, parId, principale)),
  ]);
}

export async function fusionnerCommandes(
  commandeId: string,
  dansCommandeId: string,
  parId: IdPersonne,
  detail: string,
) {
  await ecrireFait(
    { _id: `fusion:${commandeId}`, type: "fusion", commandeId, dansCommandeId, parId },
    entree(parId, "table.fusion", detail),
  );
}

interface Reunion {
  commandeId: string;
  /** The bill that takes it in. */
  dans: string;
  detail: string;
}

/** One bill joins another and is paid with it, unless another till has just settled one of the two, or joined it elsewhere. */
export async function reunirCommandes(
  donnees: Collections,
  { commandeId, dans, detail }: Reunion,
  parId: IdPersonne,
): Promise<void> {
  const dejaFait = () =>
    new Error(traduire("Une de ces additions vient d’être réglée ou réunie à une autre."));
  for (const id of [commandeId, dans]) if (await estReglee(donnees, id)) throw dejaFait();
  await fusionnerCommandes(commandeId, dans, parId, detail).catch((echec) => {
    throw estConflit(echec) ? dejaFait() : echec;
  });
}

interface Deplacement {
  commandeId: string;
  deTableId: string;
  versTableId: string;
  numero: number;
  detail: string;
  parId: IdPersonne;
}

export async function transfererCommande(
  { commandeId, deTableId, versTableId, numero, detail, parId }: Deplacement,
  id: IdDe<"transfert">,
) {
  const remplace = faitPrecedent("transferts", commandeId);
  await ecrireActe(
    { _id: id, type: "transfert", commandeId, deTableId, versTableId, numero, parId, remplace },
    entree(parId, "table.transfert", detail),
  );
}

type FicheEmporter = Champs<Emporter>;

/** A record of the counter with its order. `cle` ends their ids. */
function ouvertureFiche(champs: FicheEmporter, libelle: string, parId: IdPersonne, cle: string) {
  const fiche: ADocument<Emporter> = { ...champs, _id: `emporter:${cle}`, type: "emporter", parId };
  const commande = preparerCommande(fiche._id, parId, 1, `commande:${cle}`);
  return {
    fiche,
    commande,
    documents: [fiche, commande],
    recit: [entreeOuverture(commande), entree(parId, "emporter.creation", `${champs.numero} · ${libelle}`)],
  };
}

/** A numbered counter sale: its record and its order. */
export const ouvertureComptoir = (numero: string, parId: IdPersonne, cle: string): Ouverture =>
  ouvertureFiche({ mode: "comptoir", numero, client: { nom: "" } }, "Comptoir", parId, cle);

/** A take-away or delivery record, with its order and its fee. */
export async function creerEmporter(
  champs: FicheEmporter,
  fraisLivraison: number,
  parId: IdPersonne,
  cle: string,
): Promise<Emporter> {
  const { fiche, commande, recit } = ouvertureFiche(champs, champs.client.nom || "—", parId, cle);
  const frais = {
    produitId: PRODUIT_FRAIS_LIVRAISON,
    nom: traduire("Frais de livraison"),
    prix: fraisLivraison,
    station: "bar",
    qte: 1,
  };
  const articles = fraisLivraison > 0 ? [frais] : [];
  const lignes = preparerLignes(commande, articles, { parId, prefixe: `ligne:${cle}` });
  if (lignes.length) recit.push(entreeLignes(parId, articles));
  return ecrireActeAvec(fiche, [commande, ...lignes], ...recit);
}

export const preparerSuivi = (
  emporterId: string,
  statut: EtapeEmporter,
  parId: IdPersonne,
  livreur?: string,
): ADocument<SuiviEmporter> => ({
  _id: `suivi_emporter:${emporterId}:${statut}`,
  type: "suivi_emporter",
  emporterId,
  statut,
  ...(livreur && { livreur }),
  parId,
});

export async function suivreEmporter(...champs: Parameters<typeof preparerSuivi>) {
  const [emporterId, statut, parId, livreur] = champs;
  await ecrireDocuments([
    preparerSuivi(...champs),
    entree(parId, `emporter.${statut}`, livreur || emporterId),
  ]);
}

type FicheCommandeClient = Champs<CommandeClient> & {
  parId: IdPersonne;
};

export const entreeCommandeClient = ({
  numero,
  client,
  parId,
}: Pick<FicheCommandeClient, "numero" | "client" | "parId">) =>
  entree(parId, "commande_client.creation", `${numero} · ${client.nom}`);

/** A customer order, or a layaway when the sheet has a due day. One per order. */
export async function creerCommandeClient<F extends FicheCommandeClient>(fiche: F): Promise<F> {
  await ecrireFait(
    { ...fiche, _id: `commande_client:${fiche.commandeId}`, type: "commande_client" },
    entreeCommandeClient(fiche),
  );
  return fiche;
}

/**
 * Marks a product out of stock at the stations, or clears the mark. The deletion keeps `type` and `creeLe`, so that
 * the other devices' filtered pulls deliver it too.
 */
export async function signalerRupture(produitId: string, enRupture: boolean, parId: IdPersonne) {
  const _id = `rupture:${produitId}` as const;
  if (enRupture) {
    const recit = entree(parId, "produit.rupture", produitId);
    await ecrireDocuments([{ _id, type: "rupture", produitId, parId }, recit]);
  } else {
    await retirerRupture(_id);
    await journaliserApres(parId, "produit.disponible", produitId);
  }
}

async function retirerRupture(_id: string) {
  const marque = await baseOperations.get<Rupture>(_id, { conflicts: true }).catch((erreur) => {
    if (erreur?.status !== 404) throw erreur;
  });
  if (!marque) return;
  const effacer = (_rev: string) =>
    baseOperations
      .put({ _id, _rev, _deleted: true, type: "rupture", creeLe: marque.creeLe } as never)
      .catch((erreur) => {
        // Another window has just removed it.
        if (!estConflit(erreur)) throw erreur;
      });
  for (const revision of marque._conflicts ?? []) await effacer(revision);
  await effacer(marque._rev);
}
