import { OPERATIONS } from "@/core/data/documents/definitions";
import { type FenetreConservation, type Garde, parmi, type Selecteur } from "@/core/data/documents/gardes";
import { debutJourUtc, JOUR_MS } from "@/core/settings/jours";
import type { Etendue } from "./conservation";

const JOURS_SEJOURS = 365;

/** Steps of the stays of the past year, which tell the orders of stays. */
export const selecteurEtapesSejour = (maintenant: number): Selecteur => ({
  type: "sejour_etape",
  depart: { $gte: debutJourUtc(maintenant - JOURS_SEJOURS * JOUR_MS) },
});

/** The types that share each rule. */
const TYPES_PAR_GARDE = new Map<Garde, string[]>();
for (const [type, { garde }] of Object.entries<{ garde: readonly Garde[] }>(OPERATIONS))
  for (const regle of garde) TYPES_PAR_GARDE.set(regle, [...(TYPES_PAR_GARDE.get(regle) ?? []), type]);

/** What the rules of all types keep, as far as the window is known. */
export function selecteursGardes(connu: Partial<FenetreConservation>): Selecteur[] {
  return [...TYPES_PAR_GARDE].flatMap(([garde, types]) => {
    const condition = typeof garde === "function" ? garde(connu) : garde;
    return condition ? [{ type: types.length > 1 ? parmi(types) : types[0], ...condition }] : [];
  });
}

/** What is kept for these parts of a window alone. */
export function selecteursPropres(connu: Partial<FenetreConservation>): Selecteur[] {
  const communs = new Set(selecteursGardes({}).map((un) => JSON.stringify(un)));
  return selecteursGardes(connu).filter((un) => !communs.has(JSON.stringify(un)));
}

/** Bookings moved into the window, and orders not closed yet with all their documents. */
const selecteursOuverts = ({ bases, misesDeCote }: Partial<FenetreConservation>): Selecteur[] => [
  ...(bases?.length ? [{ _id: parmi(bases) }] : []),
  ...(misesDeCote?.ouvertes.length
    ? [{ commandeId: parmi(misesDeCote.ouvertes) }, { _id: parmi(misesDeCote.ouvertes) }]
    : []),
];

/** What the device asks of the operations database, and keeps. */
export const selecteurReplication = (fenetre: FenetreConservation): { $or: Selecteur[] } => ({
  $or: [
    { creeLe: { $gte: fenetre.historique } },
    ...selecteursGardes(fenetre),
    ...selecteursOuverts(fenetre),
  ],
});

/** How the live pull of an extent asks for it. */
export const optionsTirage = (etendue: Etendue): PouchDB.Replication.ReplicateOptions => ({
  // More would bring nothing for longer than anybody waits, where the network is poor.
  batch_size: 200,
  ...(etendue && { selector: selecteurReplication(etendue) }),
});
