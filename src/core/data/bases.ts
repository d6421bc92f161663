import PouchDB from "pouchdb-browser";
import { lirePoste, secteurDemo } from "@/core/device/poste";
import { effacerTravail } from "@/core/device/travail";
import { ADAPTATEUR_DURABLE } from "./adaptateurDurable";

/** A local or remote database of documents of any type. */
// biome-ignore lint/complexity/noBannedTypes: documents of every type live side by side; each reader names the one it reads.
export type Base = PouchDB.Database<{}>;

/** Records that describe the establishment, changed in place. */
export let baseCatalogue: Base & { readonly contenu?: "catalogue" };
/** Everything that happens: a change is a new document. */
export let baseOperations: Base & { readonly contenu?: "operations" };

function prefixeBases(): string {
  const poste = lirePoste();
  if (poste) return `mavek_${poste.etablissement.id}`;
  const secteur = secteurDemo();
  return secteur === "restauration" ? "mavek" : `mavek_demo_${secteur}`;
}

export function ouvrirBases(): void {
  const prefixe = prefixeBases();
  const options = { adapter: ADAPTATEUR_DURABLE };
  baseCatalogue = new PouchDB(`${prefixe}_catalogue`, options);
  baseOperations = new PouchDB(`${prefixe}_operations`, options);
}

/** Never fails; tells whether nothing is left on the device. */
export async function detruireBases(): Promise<boolean> {
  const fins = await Promise.allSettled([baseCatalogue, baseOperations].map((base) => base?.destroy()));
  return fins.every(({ status }) => status === "fulfilled");
}

/** The same for all that the device holds of its establishment, what people have under way included. */
export async function effacerEtablissement(): Promise<boolean> {
  const [effacees] = await Promise.all([detruireBases(), effacerTravail()]);
  return effacees;
}
