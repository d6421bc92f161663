import type { Collections } from "@/core/data/documents/collections";
import { cleId } from "@/core/data/documents/commun";
import type { Livraison, Ticket } from "@/core/data/documents/ventes";
import {
  grouper,
  indexer,
  indexerParId,
  memoriser,
  memoriserListes,
  quantitesParLigne,
  sommeDe,
  trierParDate,
} from "@/core/data/listes";
import { texteDecimal } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { numeroPapier } from "@/core/settings/numeros";
import { articleCompte } from "@/domain/catalogue/articleCompte";
import { formaterQuantiteMesure } from "@/domain/catalogue/mesures";
import { idLigneRang } from "@/domain/orders/construireLignes";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";

type LigneLivree = Livraison["lignes"][number];

export interface EtatLigneLivree extends Pick<LigneLivree, "ligneId" | "nom" | "mesure"> {
  vendu: number;
  livre: number;
  reste: number;
  /** Delivered beyond what was sold: two devices out of touch each wrote a note. */
  enTrop: number;
}

/** Spending to reach a minimum, playing time, tourist tax, fees: nothing that one could load. */
const AUTOMATIQUES = /^(minimum|temps|taxe|frais):/;
export const estLigneAutomatique = (produitId: string): boolean => AUTOMATIQUES.test(produitId);

/** What is refunded is first what hadn't left yet. */
function etatsLignesLivrees(
  vendues: readonly (LigneLivree & { rendu?: number })[],
  bons: readonly Livraison[],
): EtatLigneLivree[] {
  const livrees = quantitesParLigne(bons.flatMap(({ lignes }) => lignes));
  return vendues.map(({ ligneId, nom, qte, mesure, rendu = 0 }) => {
    const livre = arrondiQuantite(livrees.get(ligneId) ?? 0);
    const attendu = arrondiQuantite(qte - livre);
    const reste = arrondiQuantite(Math.max(0, attendu - rendu));
    const vendu = attendu > 0 ? arrondiQuantite(livre + reste) : qte;
    return { ligneId, nom, vendu, livre, reste, enTrop: Math.max(0, -attendu), ...(mesure && { mesure }) };
  });
}

/** What a note says: its rows, with what remained just after it, whatever left since. */
export function lignesBonLivraison(bon: Livraison, bons: readonly Livraison[]) {
  const avant = bons.filter(({ _id, creeLe }) => _id !== bon._id && creeLe <= bon.creeLe);
  const livrees = quantitesParLigne(bon.lignes);
  return etatsLignesLivrees(bon.vendues, [...avant, bon])
    .map(({ livre: _, ...etat }) => ({ ...etat, livre: livrees.get(etat.ligneId) ?? 0 }))
    .filter(({ livre, reste }) => livre > 0 || reste > 0);
}

export const numeroBonLivraison = (bons: readonly Pick<Livraison, "numero">[]): string =>
  numeroPapier("BL", bons);

export interface VenteLivree {
  /** The order that its notes name. */
  commandeId: string;
  ticket?: Ticket;
  /** Oldest first. */
  bons: readonly Livraison[];
  etats: EtatLigneLivree[];
}

/** `essai`: a note whose write may have succeeded without anybody knowing, which isn't an earlier one. */
export function venteLivree(donnees: Collections, commandeId: string, essai?: string): VenteLivree {
  const { ticket } = ticketDeCommande(donnees.tickets, commandeId);
  const commandes = ticket?.commandes ?? [commandeId];
  const deCommande = indexer(donnees.livraisons, "commandeId");
  const bons = trierParDate(commandes.flatMap((id) => deCommande.get(id) ?? [])).filter(
    ({ _id }) => _id !== essai,
  );
  const connues = bons.at(-1) ?? { vendues: vendusParDevis(donnees, commandeId), creeLe: "" };
  return {
    commandeId: bons[0]?.commandeId ?? commandeId,
    ticket,
    bons,
    etats: etatsLignesLivrees(articlesVendus(donnees, commandes, connues), bons).filter(
      ({ vendu }) => vendu > 0,
    ),
  };
}

/** What a quote sold, under the ids of its sale, once that one has left the device. */
function vendusParDevis(
  { commandes, devisInitiaux, modifsDevis }: Collections,
  commandeId: string,
): LigneLivree[] {
  if (indexerParId(commandes).has(commandeId)) return [];
  const cle = cleId(commandeId);
  const devis =
    indexerParId(modifsDevis).get(`proforma_modif:${cle}`) ??
    indexerParId(devisInitiaux).get(`proforma:${cle}`);
  return (devis?.lignes ?? []).map(({ nom, qte }, rang) => {
    const ligneId = idLigneRang(`ligne:${cle}`, rang);
    return { ligneId, nom, qte };
  });
}

/**
 * What was sold, less cancelled lines, and what of it was refunded. Lines leave the device after some weeks, not all at once.
 * `connues`: those of the latest note, or of the quote, which still name what went.
 */
function articlesVendus(
  { lignes, annulations, retours, produits }: Collections,
  commandes: readonly string[],
  connues: Pick<Livraison, "vendues" | "creeLe">,
): (LigneLivree & { rendu: number })[] {
  const deCommande = indexer(lignes, "commandeId");
  const annulees = indexer(annulations, "ligneId");
  const parId = indexerParId(lignes);
  const presentes = commandes
    .flatMap((id) => deCommande.get(id) ?? [])
    .filter(({ parentId, qte, produitId }) => !parentId && qte > 0 && !estLigneAutomatique(produitId))
    .map((ligne) => {
      const { _id: ligneId, nom, qte } = ligne;
      if (!ligne.poids) return { ligneId, nom, qte, ...(ligne.mesure && { mesure: ligne.mesure.unite }) };
      // What is sold by measure can leave in several loads too.
      const article = articleCompte(ligne, produits);
      return { ligneId, nom: article.nom, qte: article.qte, mesure: article.mesure };
    });
  const parties = connues.vendues.filter(({ ligneId }) => !parId.has(ligneId));
  const rendues = commandes
    .flatMap((id) => indexer(retours, "commandeId").get(id) ?? [])
    .flatMap((retour) => retour.lignes.map((ligne) => ({ ...ligne, creeLe: retour.creeLe })));
  const avecRendu =
    (depuis: string) =>
    (ligne: LigneLivree): LigneLivree & { rendu: number } => {
      const siennes = rendues.filter(({ ligneId, creeLe }) => ligneId === ligne.ligneId && creeLe > depuis);
      // In the unit in which it is delivered.
      return { ...ligne, rendu: sommeDe(siennes, ({ poids, qte }) => poids ?? qte) };
    };
  return [
    ...presentes.map(avecRendu("")),
    // A note already leaves out what was refunded before it.
    ...parties.map(avecRendu(connues.creeLe)),
  ].filter(({ ligneId }) => !annulees.has(ligneId));
}

export interface VenteALivrer extends Pick<Livraison, "commandeId" | "client" | "ticket"> {
  reste: EtatLigneLivree[];
  enTrop: EtatLigneLivree[];
  /** When its latest note was written. */
  dernier: string;
  bons: number;
}

/** Every sale that left in several loads, the one waiting longest first. */
const ventesParBons = memoriser((livraisons: readonly Livraison[]): VenteALivrer[] =>
  trierParDate(
    [...grouper(livraisons, ({ commandeId }) => commandeId).values()].map((siens) => {
      const bons = trierParDate(siens).reverse();
      return { bons, creeLe: bons[0]?.creeLe ?? "" };
    }),
  ).map(({ bons, creeLe }) => {
    const etats = etatsLignesLivrees(bons[0]?.vendues ?? [], bons);
    return {
      commandeId: bons[0]?.commandeId ?? "",
      client: bons.find(({ client }) => client)?.client,
      ticket: bons.find(({ ticket }) => ticket)?.ticket,
      reste: etats.filter(({ reste }) => reste > 0),
      enTrop: etats.filter(({ enTrop }) => enTrop > 0),
      dernier: creeLe,
      bons: bons.length,
    };
  }),
);

/** Sales with something left to load, from their first note on: what was cancelled or refunded since is not. */
export const ventesALivrer = memoriserListes((donnees): VenteALivrer[] =>
  ventesParBons(donnees.livraisons).flatMap((vente) => {
    if (!vente.reste.length) return [];
    const reste = venteLivree(donnees, vente.commandeId).etats.filter((etat) => etat.reste > 0);
    return reste.length ? { ...vente, reste } : [];
  }),
);

/** Sales of which too much was loaded, as long as somebody may still ask for it back or bill it. */
export const ventesLivreesEnTrop = memoriser((livraisons: readonly Livraison[], depuis: string) =>
  ventesParBons(livraisons).filter(({ enTrop, dernier }) => enTrop.length && dernier >= depuis),
);

/** "2,5 m² Carrelage · 3 × Ciment". */
export const texteQuantites = <C extends string>(
  lignes: readonly (Pick<LigneLivree, "nom" | "mesure"> & Record<C, number>)[],
  champ: C,
): string =>
  lignes
    .map((ligne) => {
      const quantite = quantiteLigne(ligne[champ], ligne);
      return ligne.mesure ? `${quantite} ${ligne.nom}` : `${quantite} × ${ligne.nom}`;
    })
    .join(" · ");

/** How much of a line, in its unit where it has one. */
export const quantiteLigne = (qte: number, { mesure }: Pick<LigneLivree, "mesure">): string =>
  mesure ? formaterQuantiteMesure(qte, mesure) : texteDecimal(qte);
