import type { Fermeture, LigneCloture, MouvementCaisse, Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { MoyenPaiement, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { heureLocaleVersIso, plusTardif } from "@/core/settings/fuseaux";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { valeurLe } from "@/core/settings/valeursDatees";
import { fraisCanal } from "@/domain/payments/canaux";
import { bilanSession, fermetureDe } from "./bilanSession";
import { ecartsCloture } from "./clotureJournee";
import { especesHorsTiroirs } from "./especesHorsTiroirs";
import type { CompteTresorerie } from "./mouvementsTresorerie";
import {
  argentDeplace,
  compteDuCanal,
  especesPassees,
  fournisseursPayes,
  type PassageArgent,
  reglementsRecus,
  remboursements,
  ventesPayees,
} from "./passagesArgent";

export interface ContexteArgent {
  tresorerie: ReglagesTresorerie;
  fuseau: string;
  /** Business day of an instant. */
  jourDe: (instant: string) => Jour;
  /** First day whose takings this device still has. */
  premier?: string;
}

export interface FaitArgent<S = unknown, C extends string = string> extends PassageArgent<S, C> {
  /** Its business day. */
  jour: Jour;
  compte: CompteTresorerie;
}

type Faits<S, C extends string = string> = (
  donnees: Collections,
  contexte: ContexteArgent,
) => Iterable<FaitArgent<S, C>>;

/** The passage itself, which was made for this reading: a year has hundreds of thousands. */
const dater = <S, C extends string>(
  { jourDe }: ContexteArgent,
  passage: PassageArgent<S, C>,
): FaitArgent<S, C> =>
  Object.assign(passage, {
    jour: passage.jour ?? jourDe(passage.le),
    compte: compteDuCanal(passage.canal),
  });

const faits = <S, C extends string>(
  lire: (donnees: Collections, moyens: readonly MoyenPaiement[]) => Iterable<PassageArgent<S, C>>,
): Faits<S, C> =>
  function* (donnees, contexte) {
    for (const passage of lire(donnees, moyensPaiement(contexte.tresorerie))) yield dater(contexte, passage);
  };

/** The accounts that keep a balance of their own, each with what it holds. */
export type CompteSuivi = "momo" | "banque";
export const compteSuivi = (compte: CompteTresorerie): CompteSuivi | undefined =>
  compte === "especes" ? undefined : compte === "banque" ? "banque" : "momo";

/**
 * The first day that counts for a balance. Without a declared one, what happened before the day `premier` is left out: a
 * device that keeps some days would count payments to suppliers, which it has for ever, against sales that it has no more.
 */
export const debutSuivi = (compte: CompteSuivi, { tresorerie, premier = "" }: ContexteArgent): string =>
  tresorerie.soldes?.[compte]?.le ?? premier;

/** Every balance that was declared of an account, oldest first. */
export function soldesDeclares(
  { soldes }: ReglagesTresorerie,
  compte: CompteSuivi,
): { montant: number; le: Jour }[] {
  const depart = soldes?.[compte];
  return depart ? [...(depart.avant ?? []), { montant: depart.montant, le: depart.le }] : [];
}

const ventes = faits(ventesPayees);
const reglements = faits(reglementsRecus);

/** What operators and the bank keep of the takings of each day; what is refunded doesn't bring it back. */
const frais: Faits<Canal> = function* (donnees, contexte) {
  const taux = contexte.tresorerie.frais;
  if (!taux) return;
  const recettes = new Map<string, FaitArgent<Canal, Canal>>();
  for (const lire of [ventes, reglements])
    for (const { jour, canal, compte, le, montant } of lire(donnees, contexte)) {
      if (!compteSuivi(compte)) continue;
      const id = `FR-${canal}-${jour}`;
      const connue = recettes.get(id);
      if (!connue) recettes.set(id, { id, source: canal, le, jour, canal, compte, montant });
      else {
        connue.montant += montant;
        connue.le = plusTardif(connue.le, le);
      }
    }
  for (const recette of recettes.values()) {
    const montant = fraisCanal(recette.canal, recette.montant, valeurLe(taux, recette.jour));
    if (montant) yield { ...recette, montant: -montant };
  }
};

/** What the owner put into the drawers beyond the cash that stood outside of them. */
const fonds: Faits<Session | MouvementCaisse> = function* (donnees, contexte) {
  for (const [source, montant] of especesHorsTiroirs(donnees).apports)
    yield dater(contexte, { id: `AN-${source._id}`, source, le: source.creeLe, canal: "especes", montant });
};

/** Cash counted more or less than the drawer should have held. */
const ecartsCaisses: Faits<Fermeture> = function* (donnees, contexte) {
  for (const session of donnees.sessions) {
    const source = fermetureDe(donnees, session._id);
    // Without the sales of its till, a count would look like money found.
    if (!source || contexte.jourDe(source.creeLe) < (contexte.premier ?? "")) continue;
    const { ecart: montant = 0 } = bilanSession(donnees, session);
    yield dater(contexte, { id: source._id, source, le: source.creeLe, canal: "especes", montant });
  }
};

/** What a channel brought more or less than expected, once its day was closed: told in the evening of that day. */
const ecartsJournees: Faits<LigneCloture> = function* (donnees, contexte) {
  const { frais: taux = {} } = contexte.tresorerie;
  for (const cloture of donnees.cloturesJournee) {
    const { _id, jour, canaux } = cloture;
    const ecarts = ecartsCloture(donnees, cloture, moyensPaiement(contexte.tresorerie), valeurLe(taux, jour));
    const le = heureLocaleVersIso(jour, "23:59", contexte.fuseau);
    for (const [rang, source] of canaux.entries()) {
      const { canal } = source;
      const montant = ecarts[rang] ?? 0;
      yield dater(contexte, { id: `${_id}:${canal}`, source, le, jour, canal, montant });
    }
  }
};

/**
 * All that moves the establishment's money, by what it was: the balances, the money that came in and went out, and the
 * books tell the same.
 */
export const FAITS_ARGENT = {
  ventes,
  reglements,
  remboursements: faits(remboursements),
  frais,
  especes: faits(especesPassees),
  fonds,
  ecartsCaisses,
  fournisseurs: faits(fournisseursPayes),
  tresorerie: faits(argentDeplace),
  ecartsJournees,
} as const;

export type NatureArgent = keyof typeof FAITS_ARGENT;
