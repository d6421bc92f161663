import { COLLECTION_PAR_TYPE, COLLECTIONS_VIDES } from "@/core/data/collections";
import type { Audit } from "@/core/data/documents/caisse";
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { IdPersonne, Jour } from "@/core/data/documents/formes";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { JOUR_MS, jourIso } from "@/core/settings/jours";
import { sansVides } from "@/writers/ecriture";
import type { CatalogueDemo } from "./catalogueDemo";
import type { Tirage } from "./generateurAleatoire";
import type { Champs } from "./metier";

/** Oldest day of the history; day 0 is that of the installation. */
export const PREMIER_JOUR = 14;

interface Prevue {
  le: string;
  rang: number;
  faire: (le: string) => void;
}

/** Documents up to an instant, by list of the store. */
export function listesDe(documents: readonly DocumentBase[], jusqua = "9999"): Collections {
  const listes: Record<string, DocumentBase[]> = {};
  for (const document of documents) {
    if (document.creeLe > jusqua) continue;
    const liste = COLLECTION_PAR_TYPE[document.type as keyof typeof COLLECTION_PAR_TYPE];
    listes[liste] ??= [];
    listes[liste].push(document);
  }
  return { ...COLLECTIONS_VIDES, ...listes } as unknown as Collections;
}

/** Puts down what happened before the installation, in the order of the clock. */
export class Recit {
  readonly documents: DocumentBase[] = [];
  readonly debutJour: number;
  readonly catalogue: CatalogueDemo;
  readonly #appareil = nomAppareil();
  readonly #prevues: Prevue[] = [];
  #numero = 0;
  #rang = 0;

  constructor(
    catalogue: (debutJour: number) => CatalogueDemo,
    readonly maintenant: number,
    readonly tirer: Tirage,
  ) {
    this.debutJour = Math.floor(maintenant / JOUR_MS) * JOUR_MS;
    this.catalogue = catalogue(this.debutJour);
  }

  /** Minute `minute` of the UTC day `jour` days before the installation. */
  instant(jour: number, minute: number): string {
    return new Date(this.debutJour - jour * JOUR_MS + minute * 60_000).toISOString();
  }

  jour(jour: number): Jour {
    return jourIso(this.debutJour - jour * JOUR_MS);
  }

  /** The day that an instant falls on where the establishment is. */
  jourDe(le: string): Jour {
    return jourDansFuseau(le, this.catalogue.parametres.parametres?.fuseau ?? "Africa/Douala");
  }

  /** An instant some minutes before the installation. */
  ilYA(minutes: number): string {
    return new Date(this.maintenant - minutes * 60_000).toISOString();
  }

  apres(le: string, secondes: number): string {
    return new Date(Date.parse(le) + secondes * 1000).toISOString();
  }

  /** So many opening hours later: nobody works nor pays while the doors are shut. */
  enOuvrant(le: string, heures: number): string {
    const [ouverture, fermeture] = this.catalogue.metier.activite.horaires;
    const depuis = (Date.parse(le) - this.debutJour) / 60_000;
    const jour = Math.floor(depuis / 1440);
    const journee = fermeture - ouverture - 60;
    const ecoulees = Math.max(0, depuis - jour * 1440 - ouverture - 30) + heures * 60;
    return this.instant(-jour - Math.floor(ecoulees / journee), ouverture + 30 + (ecoulees % journee));
  }

  prevoir(le: string, faire: (le: string) => void): void {
    this.#prevues.push({ le, rang: ++this.#rang, faire });
  }

  /** Everything foreseen up to now, oldest first; what comes later, or takes its last seconds, has not happened yet. */
  derouler(): void {
    const fin = new Date(this.maintenant - 5_000).toISOString();
    for (;;) {
      const suivante = this.#prevues.reduce<Prevue | undefined>(
        (tot, une) => (!tot || une.le < tot.le || (une.le === tot.le && une.rang < tot.rang) ? une : tot),
        undefined,
      );
      if (!suivante || suivante.le > fin) return;
      this.#prevues.splice(this.#prevues.indexOf(suivante), 1);
      suivante.faire(suivante.le);
    }
  }

  noter<D extends DocumentBase>(type: D["type"], cle: string, le: string, champs: Champs<D>): D {
    const document = { ...champs, _id: `${type}:${cle}`, type, creeLe: le, appareil: this.#appareil };
    this.documents.push(sansVides(document));
    return this.documents.at(-1) as D;
  }

  /** The end of an id that nothing else of the history has. */
  cle(): string {
    return `demo-${++this.#numero}`;
  }

  /** What the application's writers say in the journal of what they write. */
  journal(le: string, { action, detail, parId }: Pick<Audit, "action" | "detail" | "parId">): void {
    this.noter<Audit>("audit", `${le}:${this.cle()}`, le, { action, detail, parId });
  }

  /** What the history holds up to an instant, as the application's rules read it. */
  listes(jusqua?: string): Collections {
    return listesDe(this.documents, jusqua);
  }

  membre(role: Role, rang = 0): Utilisateur {
    const { equipe } = this.catalogue;
    const deRole = equipe.filter((un) => un.role === role);
    return (deRole[rang % deRole.length] ?? equipe[0]) as Utilisateur;
  }

  get caissier(): IdPersonne {
    return this.membre("caissier")._id;
  }

  get gerant(): IdPersonne {
    return this.membre("gerant")._id;
  }
}
