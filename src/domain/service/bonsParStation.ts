import type { Ligne, OptionChoisie } from "@/core/data/documents/ventes";
import { indexerParId, trierParDate } from "@/core/data/listes";
import { type EtatLigne, sePrepare } from "@/domain/orders/etatsLignes";

export interface ArticleBon {
  _id: string;
  nom: string;
  qte: number;
  note?: string;
  options?: OptionChoisie[];
  /** The bottle or the menu that it is served with. */
  pour?: string;
}

/** What one station has to prepare. */
export interface BonPreparation {
  station: string;
  /** Of the send of its first line. */
  cle: string;
  articles: ArticleBon[];
  /** When its first line was sent. */
  depuis: string;
}

/** A line just written has no state yet. */
export type LigneDeBon = Ligne & { statut?: EtatLigne };

/** The same for the lines of an order that were sent together. */
export const cleBon = ({ commandeId, creeLe }: Pick<Ligne, "commandeId" | "creeLe">): string =>
  `${commandeId}|${creeLe}`;

/** The slips that lines make, in the order of the stations; those of a station that was removed come last. */
export function bonsParStation(
  lignes: readonly LigneDeBon[],
  ordre: readonly string[],
  stations?: readonly string[],
): BonPreparation[] {
  const parId = indexerParId(lignes);
  const bons = new Map<string, BonPreparation>();
  for (const { nom, qte, note, options, parentId = "", ...ligne } of trierParDate(lignes)) {
    const { _id, station, creeLe, statut } = ligne;
    const faite = statut === "annulee" || statut === "servie";
    if (faite || !sePrepare(ligne)) continue;
    if (stations && !stations.includes(station)) continue;
    const bon = bons.get(station) ?? { station, cle: cleBon(ligne), articles: [], depuis: creeLe };
    const pour = parId.get(parentId)?.nom;
    bon.articles.push({
      _id,
      nom,
      qte,
      ...(note && { note }),
      ...(options?.length && { options }),
      ...(pour && { pour }),
    });
    bons.set(station, bon);
  }
  const rang = ({ station }: BonPreparation) =>
    ordre.includes(station) ? ordre.indexOf(station) : ordre.length;
  return [...bons.values()].sort((a, b) => rang(a) - rang(b));
}

/** Instants at which lines were sent, the last one first. */
export const datesEnvoiLignes = (lignes: readonly Pick<Ligne, "creeLe">[]): string[] =>
  [...new Set(lignes.map(({ creeLe }) => creeLe))].sort().reverse();
