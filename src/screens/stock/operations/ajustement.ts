/*
 * Turns one form for entries, exits and counts into the document each calls for: a reception, a
 * loss or an inventory. Device numbers follow the same path when checked and when saved, since
 * refusSeries and enregistrerAjustement both ask numerosSortis what leaves. The caller's key names
 * the document written, and verifierAjustement looks for that name to recognise a repeated try.
 * Levels and numbers are read from the local store at each call.
 */
import { ClipboardCheck, PackageMinus, PackagePlus } from "lucide-react";
import { aDroit } from "@/core/access/droits";
import type { PartLot } from "@/core/data/documents/commun";
import type { JourSaisi } from "@/core/data/documents/formes";
import type { LigneInventaire, MotifPerte } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import {
  etatNumerosSerie,
  listeSeries,
  numeroAbsent,
  seriesEnStock,
  unitesSansSerie,
} from "@/domain/stock/series";
import { sansVides } from "@/writers/ecriture";
import { enregistrerInventaire } from "@/writers/stock/inventaires";
import { type ChampsMouvement, enregistrerMouvementStock } from "@/writers/stock/mouvements";
import { compteAJour, niveauArticle } from "./compterArticle";

/**
 * The ids become the type GenreAjustement through "as const". A kind added here needs its own case
 * below: variation subtracts whatever is not an entry or a count, and enregistrerAjustement
 * records as a reception whatever is not a count or an exit.
 */
export const TYPES_AJUSTEMENT = [
  {
    id: "entree",
    libelle: traduire("Entrée en stock"),
    detail: traduire("Achat, livraison, retour"),
    icone: PackagePlus,
    droit: "stock.mouvement",
    quantite: traduire("Quantité ajoutée"),
    action: traduire("Ajouter au stock"),
  },
  {
    id: "sortie",
    libelle: traduire("Retirer du stock"),
    detail: traduire("Casse, périmé, offert, vol"),
    icone: PackageMinus,
    droit: "stock.mouvement",
    quantite: traduire("Quantité retirée"),
    action: traduire("Retirer du stock"),
  },
  {
    id: "comptage",
    libelle: traduire("Comptage"),
    detail: traduire("Quantité réelle en rayon"),
    icone: ClipboardCheck,
    droit: "stock.inventaire",
    quantite: traduire("Quantité comptée"),
    action: traduire("Enregistrer le comptage"),
  },
] as const;

export type TypeAjustement = (typeof TYPES_AJUSTEMENT)[number];
export type GenreAjustement = TypeAjustement["id"];

/**
 * Keeps the order of the table; the result is empty for a role that has none of the rights.
 */
export const typesPermis = (role: string | undefined): readonly TypeAjustement[] =>
  TYPES_AJUSTEMENT.filter(({ droit }) => aDroit(role, droit));

export interface Ajustement {
  genre: GenreAjustement;
  articleId: string;
  quantite: number | undefined;
  /** The quantity as a count of the moment it was typed. */
  compte: LigneInventaire | undefined;
  /** Of one unit; it may carry decimals until somebody types another. */
  cout: number | undefined;
  fournisseur: string;
  peremption: JourSaisi;
  lot: string;
  motif: MotifPerte;
  /** What leaves is of this lot. */
  duLot?: PartLot | undefined;
  /** Numbers of the devices that leave, as typed or scanned. */
  series: string;
  note: string;
}

const appareilsPresents = (articleId: string): string[] =>
  seriesEnStock(etatNumerosSerie(donneesLocales.getState()), articleId).map(({ numero }) => numero);

/** An article that leaves the stock, as somebody enters it. */
type Sortie = Pick<Ajustement, "articleId" | "quantite" | "series">;

/** The devices that leave, which nobody has to name when all do. */
export function numerosSortis({ articleId, quantite = 0, series }: Sortie): string[] {
  const etat = niveauArticle(articleId);
  // Numbers may have been typed for another article, chosen before.
  if (!etat?.article.serie) return [];
  const saisis = listeSeries(series);
  // Typed numbers win. With none typed, an exit of the whole level or more takes the devices
  // present, while a smaller one gives an empty list, for refusSeries to judge.
  return saisis.length || quantite < etat.quantite ? saisis : appareilsPresents(articleId);
}

/** A device that left without its number would go on being offered for sale. */
export function refusSeries(saisie: Sortie): string | false {
  const { articleId, quantite = 0 } = saisie;
  const etat = niveauArticle(articleId);
  if (!etat?.article.serie) return false;
  const numeros = numerosSortis(saisie);
  // Checked before the counts below, so that a wrong number is named in the message.
  const numero = numeroAbsent(etat, numeros, etatNumerosSerie(donneesLocales.getState()));
  if (numero !== undefined)
    return traduire("{numero} n’est pas en stock pour {article}.", { numero, article: etat.article.nom });
  const connus = appareilsPresents(articleId).length;
  // Units without a number may leave unnamed. With a level of 4 and 3 known numbers, taking 2
  // expects min(3, 2 - 1) = 1 number; taking 5 expects 3, no more than are known.
  const attendus = Math.min(connus, quantite - unitesSansSerie(etat.quantite, connus));
  return (
    (numeros.length < attendus || numeros.length > quantite) &&
    traduire("Indiquez le numéro de chaque appareil retiré.")
  );
}

export function verifierAjustement(saisie: Ajustement, cle: string) {
  const { genre, articleId, quantite, peremption } = saisie;
  const etat = niveauArticle(articleId);
  // What a first try that broke off took out is no reason to refuse the next.
  const sorti = indexerParId(donneesLocales.getState().mouvements).has(`mouvement:${cle}`);
  // A falsy value means that the field is accepted. A quantity of 0 is a valid count, of an empty
  // shelf, but is refused for an entry or an exit.
  return {
    articleId: !etat && traduire("Choisissez un article."),
    quantite:
      (quantite === undefined || (quantite === 0 && genre !== "comptage")) &&
      traduire("Indiquez la quantité."),
    series: genre === "sortie" && !sorti && refusSeries(saisie),
    peremption:
      genre === "entree" && etat?.article.perissable && !peremption && traduire("Indiquez la date limite."),
  };
}

/** What an adjustment adds to the level, or takes from it. */
export function variation({ genre, quantite = 0, compte }: Ajustement): number {
  // A count moves the level by its gap: 12 counted against 15 gives -3. Without a count yet,
  // nothing changes.
  if (genre === "comptage") return compte ? arrondiQuantite(compte.compte - compte.theorique) : 0;
  return arrondiQuantite(genre === "entree" ? quantite : -quantite);
}

export async function enregistrerAjustement(saisie: Ajustement, cle: string): Promise<void> {
  const { genre, articleId, compte, cout, peremption, lot, fournisseur, motif, duLot } = saisie;
  const parId = auteurCourant();
  const note = saisie.note.trim() || undefined;
  const quantite = arrondiQuantite(saisie.quantite ?? 0);
  // Worked out before the write, while the devices that leave still count as present.
  const series = genre === "sortie" ? numerosSortis(saisie) : [];
  // A count ends here, as an inventory and not a movement.
  if (genre === "comptage") {
    await enregistrerInventaire(
      { lignes: compte ? [compteAJour(compte)] : [], note },
      parId,
      `inventaire:${cle}`,
    );
    return;
  }
  // The lot taken from is recorded with the quantity that leaves, whatever qte it carried. For an
  // entry, a cost of 0 and blank texts become undefined before sansVides gets them.
  const mouvement: ChampsMouvement =
    genre === "sortie"
      ? {
          nature: "perte",
          motif,
          lignes: [
            {
              articleId,
              quantite,
              ...(duLot && { lots: [{ ...duLot, qte: quantite }] }),
              ...(series.length && { series }),
            },
          ],
        }
      : {
          nature: "reception",
          fournisseur: fournisseur.trim() || undefined,
          lignes: [
            sansVides({
              articleId,
              quantite,
              cout: cout || undefined,
              peremption: peremption || undefined,
              lot: lot.trim() || undefined,
            }),
          ],
        };
  // This id has to match the one verifierAjustement looks up; otherwise a repeated exit could be
  // refused for numbers it had already taken out.
  await enregistrerMouvementStock({ ...mouvement, note }, parId, `mouvement:${cle}`);
}
