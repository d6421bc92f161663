import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import type { DevisInitial, EtapeDevis, ModifDevis } from "@/core/data/documents/ventes";
import {
  dernierChangement,
  indexer,
  indexerParId,
  memoriser,
  memoriserListes,
  memoriserParDocument,
  sommeDe,
  trierParDate,
} from "@/core/data/listes";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateLongue, jourDansFuseau } from "@/core/settings/fuseaux";
import { decalerJour, joursEcoules } from "@/core/settings/jours";
import { numeroPapier } from "@/core/settings/numeros";
import { preciser, sansAccents } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { commandeParId, estCloturee, groupeCommandes } from "@/domain/orders/commandes";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";

export const STATUTS_DEVIS = {
  brouillon: { libelle: traduire("Préparé"), ton: "neutre" },
  envoye: { libelle: traduire("Envoyé"), ton: "info" },
  accepte: { libelle: traduire("Accepté"), ton: "laiton" },
  refuse: { libelle: traduire("Refusé"), ton: "danger" },
  echu: { libelle: traduire("Échu"), ton: "alerte" },
  vendu: { libelle: traduire("Vendu"), ton: "succes" },
} as const;

export type StatutDevis = keyof typeof STATUTS_DEVIS;

/** A quote with its latest change and its steps applied. */
export interface Devis extends DevisInitial {
  statut: StatutDevis;
  /** Id of the latest change, or of the quote itself. */
  version: string;
  /** The order that it was sold by. */
  commandeId?: string;
  brut: number;
  net: number;
  /** The last day on which it holds. */
  valideJusquau: Jour;
}

/** Validity counts from the creation, whatever was changed since. */
export const valableJusquau = (creeLe: string, jours: number, fuseau: string): Jour =>
  decalerJour(jourDansFuseau(creeLe, fuseau), jours);

export const netDevis = ({ lignes, remise = 0 }: Pick<DevisInitial, "lignes" | "remise">): number =>
  Math.max(0, sommeDe(lignes, montantLigne) - remise);

interface MomentDevis {
  aujourdhui: Jour;
  fuseau: string;
}

function etatDevis(
  initial: DevisInitial,
  modif: ModifDevis | undefined,
  etapes: readonly EtapeDevis[],
  { aujourdhui, fuseau }: MomentDevis,
): Devis {
  const { client, objet, lignes, remise, validiteJours, note } = modif ?? initial;
  const vente = etapes.find(({ etape }) => etape === "vente");
  const reponse = etapes.findLast(({ etape }) => etape !== "vente")?.etape as StatutDevis | undefined;
  const statut = vente ? "vendu" : (reponse ?? "brouillon");
  const valideJusquau = valableJusquau(initial.creeLe, validiteJours, fuseau);
  return {
    ...initial,
    client,
    objet,
    lignes,
    remise,
    validiteJours,
    note,
    brut: sommeDe(lignes, montantLigne),
    valideJusquau,
    net: netDevis({ lignes, remise }),
    statut: attendReponse({ statut }) && valideJusquau < aujourdhui ? "echu" : statut,
    version: (modif ?? initial)._id,
    commandeId: vente?.commandeId,
  };
}

/** The quote that an order sells: its number, and what it said last. */
export function devisDeCommande(
  { devisInitiaux, modifsDevis, etapesDevis }: Collections,
  commandeId: string,
): Pick<DevisInitial, "numero" | "client" | "objet"> | undefined {
  const vente = indexer(etapesDevis, "commandeId").get(commandeId)?.[0];
  const initial = vente && indexerParId(devisInitiaux).get(vente.proformaId);
  if (!initial) return undefined;
  const { client, objet } = dernierChangement(indexer(modifsDevis, "proformaId").get(initial._id)) ?? initial;
  return { numero: initial.numero, client, objet };
}

const plierDevis = memoriserParDocument(
  (
    initial: DevisInitial,
    modifs: readonly ModifDevis[] | undefined,
    etapes: readonly EtapeDevis[] | undefined,
    moment: MomentDevis,
  ): Devis => etatDevis(initial, dernierChangement(modifs), trierParDate(etapes ?? []), moment),
);

/** Orders that were to sell a quote and were given up; one that has left the device was sold. */
export const ventesAbandonnees = (donnees: Collections, devisId: string): string[] =>
  (indexer(donnees.etapesDevis, "proformaId").get(devisId) ?? [])
    .flatMap(({ commandeId }) => commandeId ?? [])
    .filter(
      (id) =>
        commandeParId(donnees, id) &&
        estCloturee(donnees, id) &&
        !lignesActives(donnees, id).length &&
        !ticketsAddition(donnees.tickets, groupeCommandes(donnees, id)).length,
    );

/** All quotes as they stand on a day, the newest first. */
export const listeDevis = memoriserListes((donnees, aujourdhui: Jour, fuseau: string): readonly Devis[] => {
  const { devisInitiaux, modifsDevis, etapesDevis } = donnees;
  const moment = { aujourdhui, fuseau };
  const modifs = indexer(modifsDevis, "proformaId");
  const etapes = indexer(etapesDevis, "proformaId");
  const etapesTenues = (id: string) => {
    const abandonnees = ventesAbandonnees(donnees, id);
    const toutes = etapes.get(id);
    return abandonnees.length
      ? toutes?.filter(({ commandeId = "" }) => !abandonnees.includes(commandeId))
      : toutes;
  };
  return devisInitiaux
    .map((initial) => plierDevis(initial, modifs.get(initial._id), etapesTenues(initial._id), moment))
    .sort((a, b) => parCreation(b, a));
});

const attendReponse = ({ statut }: Pick<Devis, "statut">) => statut === "brouillon" || statut === "envoye";

/** Numbers follow the highest one present; two devices without a connection may draw the same. */
export const numeroDevis = (devisInitiaux: readonly Pick<DevisInitial, "numero">[]): string =>
  numeroPapier("PF", devisInitiaux);

/** At most so many days before the end of a quote, its client is to be reminded. */
const JOURS_RELANCE = 3;

/** How long a quote that waits for its answer still holds. */
export function echeanceDevis(
  { statut, valideJusquau }: Pick<Devis, "statut" | "valideJusquau">,
  aujourdhui: Jour,
): { texte: string; urgent: boolean } | undefined {
  if (!attendReponse({ statut }) && statut !== "echu") return undefined;
  const jours = joursEcoules(aujourdhui, valideJusquau);
  const texte =
    jours < 0
      ? traduirePluriel(-jours, "échu depuis {n} jour", "échu depuis {n} jours")
      : jours === 0
        ? traduire("expire aujourd’hui")
        : traduirePluriel(jours, "expire dans {n} jour", "expire dans {n} jours");
  return { texte, urgent: jours <= JOURS_RELANCE };
}

/** What is searched of each quote, made once for all keys typed. */
const reperes = new WeakMap<Devis, string>();

export function devisCorrespond(devis: Devis, recherche: string): boolean {
  let textes = reperes.get(devis);
  if (textes === undefined) {
    const { numero, objet, client } = devis;
    const { nom, entreprise, telephone } = client;
    textes = sansAccents([numero, nom, entreprise, telephone, objet].filter(Boolean).join("\n"));
    reperes.set(devis, textes);
  }
  const cherche = sansAccents(recherche);
  // Phones are typed in groups of digits, and kept without.
  return textes.includes(/^[+\d ]+$/.test(cherche) ? cherche.replaceAll(" ", "") : cherche);
}

export const groupesDevis = memoriser((devis: readonly Devis[]) => {
  const deStatut = (...statuts: readonly StatutDevis[]) =>
    devis.filter(({ statut }) => statuts.includes(statut));
  return {
    cours: devis.filter((un) => attendReponse(un) || un.statut === "accepte"),
    acceptes: deStatut("accepte"),
    vendus: deStatut("vendu"),
    perdus: deStatut("refuse", "echu"),
    tous: devis,
  };
});

export type GroupeDevis = keyof ReturnType<typeof groupesDevis>;

const sommeNets = (devis: readonly Devis[]): number => sommeDe(devis, ({ net }) => net);

/** What the quotes may bring, have brought, and which clients are to be reminded. */
export const chiffresDevis = memoriser((devis: readonly Devis[], aujourdhui: Jour, fuseau: string) => {
  const { cours, acceptes, vendus, perdus } = groupesDevis(devis);
  const decides = vendus.length + perdus.length;
  return {
    cours: sommeNets(cours),
    acceptes: sommeNets(acceptes),
    vendus30: sommeNets(
      vendus.filter(({ creeLe }) => joursEcoules(jourDansFuseau(creeLe, fuseau), aujourdhui) <= 30),
    ),
    /** In percent of the quotes decided on; none yet. */
    transformation: decides ? Math.round((vendus.length / decides) * 100) : undefined,
    aRelancer: cours.filter((un) => echeanceDevis(un, aujourdhui)?.urgent).length,
  };
});

/** What goes with a quote that is sent by WhatsApp. */
export function messageDevis(
  { client, numero, objet, lignes, net, valideJusquau }: Devis,
  etablissement: string,
  formater: (montant: number) => string,
): string {
  return [
    traduire("Bonjour {nom},", { nom: client.nom }),
    objet
      ? traduire("Voici notre devis {numero} pour {objet} :", { numero, objet })
      : traduire("Voici notre devis {numero} :", { numero }),
    ...lignes.map((ligne) =>
      preciser(`${texteDecimal(ligne.qte)} × ${ligne.nom}`, formater(montantLigne(ligne))),
    ),
    traduire("Total : {total}.", { total: formater(net) }),
    traduire("Valable jusqu’au {date}. {etablissement}", {
      date: dateLongue(valideJusquau),
      etablissement,
    }),
  ].join("\n");
}
