import type { DonneesSante, Produit } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Ligne, Ordonnance } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { numeroPapier } from "@/core/settings/numeros";
import { joindre, sansAccents } from "@/core/settings/textes";

export type ListeMedicament = NonNullable<DonneesSante["liste"]>;

/** Regulated lists: what they hold is sold against a prescription that is written in the register. */
export const LISTES_MEDICAMENTS: Readonly<Record<ListeMedicament, string>> = {
  liste1: traduire("Liste I"),
  liste2: traduire("Liste II"),
  stupefiant: traduire("Stupéfiant"),
};

/** Suggestions of a free text field. */
export const FORMES_GALENIQUES: readonly string[] = [
  traduire("Comprimé"),
  traduire("Gélule"),
  traduire("Sirop"),
  traduire("Suspension buvable"),
  traduire("Sachet"),
  traduire("Injectable"),
  traduire("Pommade"),
  traduire("Crème"),
  traduire("Gel"),
  traduire("Collyre"),
  traduire("Suppositoire"),
  traduire("Ovule"),
  traduire("Spray"),
  traduire("Perfusion"),
];

const texteCherche = new WeakMap<Produit, string>();

/** Folded once per product: the search runs over the whole catalogue at each key. */
function texteDe(produit: Produit): string {
  let texte = texteCherche.get(produit);
  if (texte === undefined) {
    const champs = [produit.nom, produit.sante?.dci, produit.marque];
    texte = champs.map((champ) => sansAccents(champ ?? "")).join("\n");
    texteCherche.set(produit, texte);
  }
  return texte;
}

/** Spares the first search of these products the time to read them. */
export const lireTextesCherches = (produits: readonly Produit[]): void => produits.forEach(texteDe);

/** Tells the products that a search finds: by name, active ingredient, brand or whole barcode. */
export function rechercheMedicament(recherche: string): (produit: Produit) => boolean {
  const cherche = sansAccents(recherche);
  const code = recherche.trim();
  return (produit) => !cherche || texteDe(produit).includes(cherche) || produit.codeBarre === code;
}

/** "Paracétamol · 500 mg · Comprimé". */
export const detailMedicament = ({ sante }: Pick<Produit, "sante">): string =>
  joindre(sante?.dci, sante?.dosage, sante?.forme);

/** Active products with the same active ingredient, the closest first: dosage matters more than form. */
export function equivalentsGeneriques(produit: Produit, produits: readonly Produit[]): Produit[] {
  const plier = (texte: string | undefined) => sansAccents(texte ?? "");
  const { dci, dosage, forme } = produit.sante ?? {};
  if (!plier(dci)) return [];
  const ecart = ({ sante }: Produit) =>
    (plier(sante?.dosage) === plier(dosage) ? 0 : 2) + (plier(sante?.forme) === plier(forme) ? 0 : 1);
  return produits
    .filter((p) => p.actif && p._id !== produit._id && plier(p.sante?.dci) === plier(dci))
    .map((p) => ({ p, ecart: ecart(p) }))
    .sort((a, b) => a.ecart - b.ecart || comparerFrancais(a.p.nom, b.p.nom))
    .map(({ p }) => p);
}

export interface MedicamentListe {
  produitId: string;
  nom: string;
  qte: number;
  liste: ListeMedicament;
}

/** The regulated drugs of some lines, one entry per product: boxes and blisters sold together count in blisters. */
export function medicamentsListes(
  lignes: readonly Pick<Ligne, "produitId" | "qte" | "unite">[],
  produits: readonly Produit[],
): MedicamentListe[] {
  const parId = indexerParId(produits);
  const trouves = new Map<string, MedicamentListe>();
  for (const { produitId, qte: nombre, unite } of lignes) {
    const { nom, sante } = parId.get(produitId) ?? {};
    if (!nom || !sante?.liste) continue;
    const qte = nombre * (unite?.quantite ?? 1);
    const connu = trouves.get(produitId);
    if (connu) connu.qte += qte;
    else trouves.set(produitId, { produitId, nom, qte, liste: sante.liste });
  }
  return [...trouves.values()];
}

/** What the prescriptions of the order don't cover yet, with the quantity left. */
export function medicamentsNonInscrits<M extends Pick<MedicamentListe, "produitId" | "qte">>(
  medicaments: readonly M[],
  ordonnances: readonly Pick<Ordonnance, "lignes">[],
): M[] {
  const inscrits = new Map<string, number>();
  for (const { lignes } of ordonnances)
    for (const { produitId, qte } of lignes) inscrits.set(produitId, (inscrits.get(produitId) ?? 0) + qte);
  return medicaments
    .map((medicament) => ({ ...medicament, qte: medicament.qte - (inscrits.get(medicament.produitId) ?? 0) }))
    .filter(({ qte }) => qte > 0);
}

export const numeroOrdonnance = (ordonnances: readonly Pick<Ordonnance, "numero">[]): string =>
  numeroPapier("ORD", ordonnances, 5);
