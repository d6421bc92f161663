import type { ADocument } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Fiscalite } from "@/core/data/documents/parametres";
import type {
  Ligne,
  LigneTicket,
  ModeEmporter,
  Paiement,
  PaiementTicket,
  Ticket,
} from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { texteOptions } from "@/domain/catalogue/options";
import { type FideliteVente, fideliteTicket } from "@/domain/offers/fidelite";
import { nomImprime } from "./lignesVendues";

/** Tourist tax on the lines of a stay: paid with the bill, outside VAT. */
export const PRODUIT_TAXE_SEJOUR = "taxe:sejour";

export interface VenteATicket {
  numero: string;
  /** Orders of the bill, the main one first. */
  commandes: string[];
  table: string;
  service?: ModeEmporter;
  serveur: string;
  caissierId: IdPersonne;
  lignes: readonly Ligne[];
  remise: number;
  fiscalite: Pick<Fiscalite, "tva" | "taux">;
  paiements: readonly Paiement[];
  /** Names by client id. */
  clients: ReadonlyMap<string, string>;
  fidelite?: FideliteVente;
  /** Names of the staff who performed services, by resource id. */
  intervenants?: ReadonlyMap<string, string>;
}

export type ContenuTicket = Omit<ADocument<Ticket>, "_id" | "type">;

function etiquette({ promotion, niveau }: Ligne): string | undefined {
  if (promotion) return promotion.nom;
  if (niveau === "gros") return traduire("gros");
  return niveau === "demiGros" ? traduire("demi-gros") : undefined;
}

/** Amount of a printed row: each of the lines that it groups was rounded by itself. */
export const montantLigneTicket = (ligne: Pick<LigneTicket, "qte" | "prix" | "montant">): number =>
  ligne.montant ?? montantLigne(ligne);

/** Lines as a receipt prints them: the same article at the same price in one row, sub-lines left out. */
export function regrouperLignesTicket(
  lignes: readonly Ligne[],
  intervenants: ReadonlyMap<string, string> = new Map(),
): LigneTicket[] {
  const groupes = new Map<string, LigneTicket & { montant: number; de: string[] }>();
  for (const ligne of lignes) {
    if (ligne.parentId) continue;
    const { produitId, nom, prix, qte, poids, mesure, garantie } = ligne;
    const options = texteOptions(ligne.options);
    const pour = intervenants.get(ligne.intervenantId ?? "");
    const series = ligne.series?.map(({ numero }) => numero) ?? [];
    // The name counts too: two packages of sessions sold together each carry their own number in it.
    const cle = JSON.stringify([produitId, nom, prix, options, garantie, pour]);
    const groupe = groupes.get(cle);
    if (groupe) {
      groupe.qte = arrondiQuantite(groupe.qte + qte);
      groupe.montant += montantLigne(ligne);
      groupe.de.push(ligne._id);
      if (series.length) groupe.series = [...(groupe.series ?? []), ...series];
      continue;
    }
    groupes.set(cle, {
      nom: joindre(nomImprime(ligne), etiquette(ligne)),
      qte,
      prix,
      montant: montantLigne(ligne),
      ...(poids && { poids }),
      ...(mesure && { mesure }),
      ...(series.length > 0 && { series }),
      ...(garantie && { garantie }),
      ...(pour && { pour }),
      de: [ligne._id],
    });
  }
  return [...groupes.values()].map(({ montant, ...ligne }) =>
    montant === montantLigne(ligne) ? ligne : { ...ligne, montant },
  );
}

const clePaiement = ({ mode, montant }: Pick<PaiementTicket, "mode" | "montant">) => `${mode} ${montant}`;

/** Lines that a ticket lists: those that are left, and of the others the last ones, until they come to its amount. */
function lignesJusqua(net: number, restantes: readonly Ligne[], toutes: readonly Ligne[]): Ligne[] {
  const choisies = new Map(restantes.map((ligne) => [ligne._id, ligne]));
  for (const ligne of [...toutes].reverse()) {
    if (sommeDe([...choisies.values()], montantLigne) >= net) break;
    if (!ligne.parentId) choisies.set(ligne._id, ligne);
  }
  return [...choisies.values()];
}

interface Suite {
  aVendre: number;
  invendues: readonly Ligne[];
}

/**
 * What earlier tickets of a bill don't hold yet. An article that they sold and that a device out of touch cancelled was paid:
 * its price goes towards what follows.
 */
export function suiteTickets<V extends Pick<VenteATicket, "lignes" | "paiements" | "remise">>(
  vente: V,
  emis: readonly Pick<Ticket, "paiements">[],
  { aVendre, invendues }: Suite,
): V {
  const connus = emis.flatMap(({ paiements }) => paiements.map(clePaiement));
  const paiements = vente.paiements.filter((paiement) => {
    const rang = connus.indexOf(clePaiement(paiement));
    if (rang >= 0) connus.splice(rang, 1);
    return rang < 0;
  });
  const lignes = lignesJusqua(aVendre, invendues, vente.lignes);
  return { ...vente, lignes, paiements, remise: Math.max(0, sommeDe(lignes, montantLigne) - aVendre) };
}

/** VAT included in an amount, once what bears none is taken out of it. `taux` in percent. */
export function partTva(ttc: number, taux: number, exonere = 0): { ht: number; montant: number } {
  const imposable = Math.max(0, ttc - exonere);
  const montant = Math.round((imposable * taux) / (100 + taux));
  return { ht: imposable - montant, montant };
}

export const montantTaxeSejour = (lignes: readonly Pick<Ligne, "produitId" | "prix" | "qte">[]): number =>
  sommeDe(lignes, (ligne) => (ligne.produitId === PRODUIT_TAXE_SEJOUR ? montantLigne(ligne) : 0));

/** What a ticket sold without its taxes, and its VAT. */
export const horsTaxes = ({ net, tva }: Pick<Ticket, "net" | "tva">, lignes: readonly Ligne[]) =>
  tva ?? partTva(net, 0, montantTaxeSejour(lignes));

const paiementTicket = (paiement: Paiement, clients: ReadonlyMap<string, string>): PaiementTicket => {
  const { mode, montant, reference, clientId, recu, rendu = 0, libelle, prepaye } = paiement;
  return {
    mode,
    montant,
    ...(reference && { reference }),
    ...(clientId && { client: clients.get(clientId) || traduire("Client") }),
    ...(recu !== undefined && { recu, rendu }),
    ...(libelle && { libelle }),
    ...(prepaye && { prepaye }),
  };
};

/** What the receipt of a paid bill shows, frozen when it is written. */
export function contenuTicket(vente: VenteATicket): ContenuTicket {
  const { numero, commandes, table, service, serveur, caissierId, lignes, fiscalite, fidelite } = vente;
  const rangees = regrouperLignesTicket(lignes, vente.intervenants);
  const brut = sommeDe(rangees, montantLigneTicket);
  const net = Math.max(0, brut - vente.remise);
  const economies = Math.round(
    sommeDe(lignes, ({ parentId, promotion, prix, qte }) =>
      parentId || !promotion ? 0 : Math.max(0, promotion.prixNormal - prix) * qte,
    ),
  );
  return {
    numero,
    commandeId: commandes[0] ?? "",
    commandes,
    table,
    ...(service && { service }),
    serveur,
    caissierId,
    lignes: rangees,
    brut,
    remise: Math.min(vente.remise, brut),
    net,
    // Once on the total, never line by line.
    ...(fiscalite.tva && {
      tva: { taux: fiscalite.taux, ...partTva(net, fiscalite.taux, montantTaxeSejour(lignes)) },
    }),
    paiements: vente.paiements.map((paiement) => paiementTicket(paiement, vente.clients)),
    ...(fidelite && { fidelite: fideliteTicket(fidelite, net) }),
    ...(economies > 0 && { economies }),
  };
}
