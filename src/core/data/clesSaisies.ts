import { traduire } from "@/core/i18n/traduire";
import { nouvelId } from "./ecrireDocument";

/** Those under which the forms of this page write. Only an earlier press can have used one. */
const cles = new Map<string, "tiree" | "reprise">();

/** What one form writes takes its ids from such a key, the same until it succeeds. */
export function tirerCle(): string {
  const cle = nouvelId();
  cles.set(cle, "tiree");
  return cle;
}

/** Of a form that goes on after a cut. */
export function reprendreCle(cle: string): string {
  cles.set(cle, "reprise");
  return cle;
}

export const estCleSaisie = (cle: string): boolean => cles.has(cle);
export const estCleReprise = (cle: string): boolean => cles.get(cle) === "reprise";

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
