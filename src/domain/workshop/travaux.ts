import type { LigneTravail, ModifTravail, Travail } from "@/core/data/documents/atelier";
import { parCreation } from "@/core/data/documents/ordres";
import { indexer, memoriserListes, sommeDe, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { montantLigne } from "@/domain/catalogue/montantLigne";

export const STATUTS_TRAVAIL = [
  "recu",
  "diagnostic",
  "devis",
  "accepte",
  "refuse",
  "attentePiece",
  "enCours",
  "essayage",
  "pret",
  "retire",
  "abandonne",
] as const;
export type StatutTravail = (typeof STATUTS_TRAVAIL)[number];

const estStatut = (etape: string): etape is StatutTravail =>
  (STATUTS_TRAVAIL as readonly string[]).includes(etape);

/** A workshop job as its latest change and its steps leave it. */
export interface EtatTravail extends Travail {
  statut: StatutTravail;
  /** Order of the sale that it was handed to. */
  commandeId?: string;
  total: number;
  /** First time that the customer collected it. */
  retireLe?: string;
}

/** A field that the change emptied is absent from it, so nothing of the earlier record may show through. */
const appliquerModif = (travail: Travail, modif: ModifTravail | undefined): Travail => {
  if (!modif) return travail;
  const { travailId: _travail, ...champs } = modif;
  const { _id, _rev, numero, creeLe, appareil, parId } = travail;
  return { ...champs, _id, _rev, type: "travail", numero, creeLe, appareil, parId };
};

/** Every workshop job, newest first: a selector of the store. */
export const travauxEtat = memoriserListes(
  ({ travaux, travailModifs, travailEtapes }): readonly EtatTravail[] => {
    const dernieres = new Map(trierParDate(travailModifs).map((modif) => [modif.travailId, modif]));
    const parTravail = indexer(travailEtapes, "travailId");
    return travaux
      .map((origine): EtatTravail => {
        const travail = appliquerModif(origine, dernieres.get(origine._id));
        const suivies = trierParDate(parTravail.get(travail._id) ?? []);
        const commandeId = suivies.findLast(({ etape }) => etape === "vente")?.commandeId;
        const retireLe = suivies.find(({ etape }) => etape === "retire")?.creeLe;
        return {
          ...travail,
          statut: suivies.map(({ etape }) => etape).findLast(estStatut) ?? "recu",
          ...(commandeId && { commandeId }),
          total: sommeDe(travail.lignes, montantLigne),
          ...(retireLe && { retireLe }),
        };
      })
      .sort((a, b) => parCreation(b, a));
  },
);

/** A plate or a reference as it is compared. */
export const normaliserReference = (reference: string): string =>
  reference.replace(/[\s-]/g, "").toUpperCase();

/** Surcharge for a job wanted at once. */
export const ligneExpress = ({ express, produitId, nom }: LigneTravail): boolean =>
  express === true || (!produitId && (nom === "Supplément express" || nom === "Express surcharge"));

export const QUALITES_PIECE = {
  origine: traduire("D’origine"),
  adaptable: traduire("Adaptable"),
  occasion: traduire("Occasion"),
} as const;

/** "Écran (occasion)". */
export function nomAvecQualite({ nom, qualite }: Pick<LigneTravail, "nom" | "qualite">): string {
  const libelle = new Map<string, string>(Object.entries(QUALITES_PIECE)).get(qualite ?? "");
  return libelle ? `${nom} (${libelle.toLowerCase()})` : nom;
}
