import type { EtapeTravail, LigneTravail, Travail } from "@/core/data/documents/atelier";
import type { Collections } from "@/core/data/documents/collections";
import { parCreation } from "@/core/data/documents/ordres";
import { grouper, memoriserListes, sommeDe } from "@/core/data/listes";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { comparerTextes, sansAccents } from "@/core/settings/textes";
import {
  champsDossier,
  commandeDossier,
  type Dossier,
  derniereParole,
  instantParole,
  plierDossiers,
} from "@/domain/bookings/dossiers";
import type { VenteAttendue } from "@/domain/bookings/ventesDossiers";
import { codeBarreTravail } from "@/domain/catalogue/codesBarres";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { articlesDevis } from "@/domain/documents/venteDevis";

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
  /** Written so far, those that change no state too. */
  nombreEtapes: number;
  /** The work was done once: it stays due, whatever became of it since. */
  fait: boolean;
  /** How it went back as it came, which nobody is billed for. */
  rendu?: EtapeTravail;
  /** The order on which it is sold. */
  commandeId?: string;
  total: number;
  /** First time that the customer collected it. */
  retireLe?: string;
  /** When it left the workshop, collected or given up. */
  finiLe?: string;
}

/** Once collected, it is gone: what other devices, out of touch, say of it later comes too late. */
const retrait = ({ etapes }: Dossier<"travail">): EtapeTravail | undefined =>
  etapes.find(({ etape }) => etape === "retire");

const plierTravail = (dossier: Dossier<"travail">): EtatTravail => {
  const { base, etapes } = dossier;
  const { _id, type, numero, creeLe, appareil, parId } = base;
  const retire = retrait(dossier);
  const rendu = retire?.sansFacturer && retire;
  const champs = champsDossier("travail", dossier, retire && instantParole(retire));
  const suivies = [...etapes].sort((a, b) => comparerTextes(instantParole(a), instantParole(b)));
  const statuts = (retire ? suivies.slice(0, suivies.indexOf(retire) + 1) : suivies)
    .map(({ etape }) => etape)
    .filter(estStatut);
  return {
    ...champs,
    _id,
    type,
    numero,
    creeLe,
    appareil,
    parId,
    statut: statuts.at(-1) ?? "recu",
    nombreEtapes: etapes.length,
    fait: statuts.includes("pret"),
    ...(rendu && { rendu }),
    commandeId: commandeDossier("travail", dossier),
    total: rendu ? 0 : sommeDe(champs.lignes, montantLigne),
    retireLe: retire?.creeLe,
    finiLe: (retire ?? suivies.findLast(({ etape }) => etape === "abandonne"))?.creeLe,
  };
};

const plies = plierDossiers("travail", plierTravail);

/** Every workshop job, newest first: a selector of the store. */
export const travauxEtat = memoriserListes((donnees): readonly EtatTravail[] =>
  [...plies(donnees)].sort((a, b) => parCreation(b, a)),
);

/** Those that are in the house, newest first. */
export const travauxPresents = memoriserListes((donnees) =>
  travauxEtat(donnees).filter(({ statut }) => statut !== "retire" && statut !== "abandonne"),
);

const parReference = (travaux: readonly EtatTravail[]) =>
  grouper(travaux, ({ reference }) => (reference && normaliserReference(reference)) || undefined);

/**
 * The jobs whose label bears a code: those that are still here, or those that are gone. Devices out of touch may have given
 * one number to two clients.
 */
export function travauxDuCode(donnees: Collections, code: string): readonly EtatTravail[] {
  const siens = (travaux: readonly EtatTravail[]) =>
    travaux.filter(({ numero }) => codeBarreTravail(numero) === code);
  const presents = siens(travauxPresents(donnees));
  return presents.length ? presents : siens(travauxEtat(donnees));
}

/** What was done on each vehicle or device, the latest first: a car wash tells nothing of the next repair. */
export const travauxParReference = memoriserListes((donnees) =>
  parReference(travauxEtat(donnees).filter(({ lavage }) => !lavage)),
);

/** The washes of each car, the latest first. */
export const lavagesParReference = memoriserListes((donnees) =>
  parReference(travauxEtat(donnees).filter(({ lavage }) => lavage)),
);

/** What a job expects of its order; nothing while it has none, nor once it is paid. */
export function venteTravail(donnees: Collections, dossier: Dossier<"travail">): VenteAttendue | undefined {
  const { commandeId, lignes, rendu } = plierTravail(dossier);
  const retire = retrait(dossier);
  if (!commandeId) return undefined;
  return {
    commandeId,
    articles: articlesDevis(
      rendu ? [] : lignes.map((ligne) => ({ ...ligne, nom: nomAvecQualite(ligne) })),
      donnees,
    ),
    parole: rendu ?? derniereParole(dossier, ["lignes"], retire && instantParole(retire)),
    motif: enFrancais("Devis modifié"),
    servieDepuis: dossier.base.creeLe,
  };
}

/** Sold on a bill of its own, also when the client owes nothing: parts that are given leave the shelf too. */
export const passeEnCaisse = (donnees: Collections, { total, lignes, commandeId }: EtatTravail): boolean =>
  total > 0 || !!commandeId || articlesDevis(lignes, donnees).some(({ composition }) => composition?.length);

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

/** What is searched of each job, made once for all keys typed. */
const reperes = new WeakMap<EtatTravail, string>();

export function travailCorrespond(travail: EtatTravail, recherche: string): boolean {
  const cherche = sansAccents(recherche);
  if (!cherche) return true;
  let textes = reperes.get(travail);
  if (textes === undefined) {
    const { numero, client, objet, reference = "" } = travail;
    const lus = [numero, client.nom, client.telephone, objet, reference, normaliserReference(reference)];
    textes = sansAccents(lus.filter(Boolean).join("\n"));
    reperes.set(travail, textes);
  }
  return textes.includes(cherche) || textes.includes(cherche.replace(/[\s-]/g, ""));
}
