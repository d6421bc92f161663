import { traduire } from "@/core/i18n/traduire";
import { nouvelId } from "./ecrireDocument";

/** What a server was asked to make, by what it is for. */
export type Demandes = Record<string, object>;

interface Cle {
  reprise: boolean;
  demandes: Demandes;
}

/** Those under which the forms of this page write. Only an earlier press can have used one. */
const cles = new Map<string, Cle>();

/** What one form writes takes its ids from such a key, the same until it succeeds. */
export function tirerCle(): string {
  const cle = nouvelId();
  cles.set(cle, { reprise: false, demandes: {} });
  return cle;
}

/** Of a form that goes on after a cut, with what it had asked for until then. */
export function reprendreCle(cle: string, demandes: Demandes = {}): string {
  cles.set(cle, { reprise: true, demandes: cles.get(cle)?.demandes ?? demandes });
  return cle;
}

export const estCleSaisie = (cle: string): boolean => cles.has(cle);
export const estCleReprise = (cle: string): boolean => cles.get(cle)?.reprise ?? false;

/**
 * What the form has asked for under its key. It is kept with what is typed: whoever goes on after a lost answer asks for
 * the same first, and changes what was made of it.
 */
export const demandesSous = (cle: string): Demandes => cles.get(cle)?.demandes ?? {};

/** The first press was recorded after all, and what is typed by now says something else. */
export class DejaEnregistre extends Error {
  /** `quoi`: what is recorded, in a few words. */
  constructor(quoi: string) {
    super(
      traduire("Déjà enregistré : {quoi}. Si cette fenêtre montre autre chose, validez de nouveau.", {
        quoi,
      }),
    );
    this.name = "DejaEnregistre";
  }
}
