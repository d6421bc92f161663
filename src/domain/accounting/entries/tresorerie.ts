/*
 * Writes the entries of money outside the tills: movements of the bank and Mobile Money,
 * differences found when a day is closed, and fees on payments. Facts that belong together are
 * grouped first, then argentPasse makes a line of each and takes day, instant and journal from the
 * first one. The account passed last to ecrire receives the opposite of their sum.
 */
import type { MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Canal } from "@/core/data/documents/commun";
import { grouper } from "@/core/data/listes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { joindre, preciser } from "@/core/settings/textes";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { compteSuivi, FAITS_ARGENT } from "@/domain/till/faitsArgent";
import { type CompteTresorerie, LIBELLES_NATURES_TRESORERIE } from "@/domain/till/mouvementsTresorerie";
import type { Compte } from "../comptes";
import { compteDepense } from "../comptesDepenses";
import { argentPasse, type Contexte, ecrire, type Fait } from "../ecriture";
import { SANS_FOURNISSEUR } from "../tiers";
import { achatsComptant } from "./receptions";

/** Where the money went or came from, when it isn't another account of money. */
function autreCompte(mouvement: MouvementTresorerie, { tresorerie }: Contexte): Compte {
  switch (mouvement.nature) {
    case "frais":
      return "631";
    case "depense":
      // achatsComptant asks with the same day, so a movement that it counts as a purchase gets 601
      // here too.
      return compteDepense(mouvement, { tresorerie, jour: mouvement.jour });
    case "apport":
      return "104";
    default:
      return "471";
  }
}

/** Money that moved outside of the tills. */
export const mouvementsTresorerie: Fait = function* (donnees, contexte) {
  const parts = achatsComptant(donnees, contexte);
  for (const [source, faits] of grouper(FAITS_ARGENT.tresorerie(donnees, contexte), (fait) => fait.source)) {
    const { _id: id, nature, motif, piece } = source;
    const { postes, ...entete } = argentPasse(faits);
    const libelle = preciser(LIBELLES_NATURES_TRESORERIE[nature], motif);
    // An expense of 9 000 on 601 that settles 2 500 of older deliveries debits 408 with 2 500 and
    // 601 with 6 500. When the facts of a movement cancel out, as -20 000 and 20 000 do, nothing
    // is left to balance and the account of autreCompte doesn't appear.
    yield* ecrire(
      { ...entete, id, piece, libelle },
      [...postes, ["408", parts.get(id) ?? 0, SANS_FOURNISSEUR]],
      [autreCompte(source, contexte)],
    );
  }
};

export const libelleEcartJournee = (ecart: number, canal: Canal): string =>
  joindre(
    ecart < 0
      ? traduire("Manquant à la clôture de la journée")
      : traduire("Excédent à la clôture de la journée"),
    LIBELLES_CANAUX[canal],
  );

/** What a channel brought more or less than expected, once its day was closed. */
export const ecartsJournees: Fait = function* (donnees, contexte) {
  for (const fait of FAITS_ARGENT.ecartsJournees(donnees, contexte)) {
    const { id, montant, source } = fait;
    const { postes, ...entete } = argentPasse([fait]);
    const libelle = libelleEcartJournee(montant, source.canal);
    // The reference depends on the day alone, so channels closed for the same day share it; the id
    // of the fact tells their entries apart.
    yield* ecrire(
      {
        ...entete,
        id,
        piece: `CJ-${entete.date}`,
        libelle: source.justification ? preciser(libelle, traduireStocke(source.justification)) : libelle,
      },
      postes,
      [montant < 0 ? "658" : "758"],
    );
  }
};

export const libelleFrais = (compte: CompteTresorerie | undefined): string =>
  compte === "banque"
    ? traduire("Frais des paiements par carte de la journée")
    : traduire("Frais Mobile Money de la journée");

/** What operators and the bank keep of the takings of each day: one entry for all phones. */
export const fraisPaiements: Fait = function* (donnees, contexte) {
  const frais = FAITS_ARGENT.frais(donnees, contexte);
  // The id is built from the tracked account and the day, so working the entries out again gives
  // the same one.
  for (const [id, faits] of grouper(frais, ({ compte, jour }) => `FR-${compteSuivi(compte)}-${jour}`)) {
    const { postes, ...entete } = argentPasse(faits);
    const libelle = libelleFrais(faits[0]?.compte);
    // Each fee is rounded before the sum: -120.4 and -79.8 become credits of 120 and 80, and 631
    // is debited 200.
    yield* ecrire({ ...entete, id, piece: `FR-${entete.date}`, libelle }, postes, ["631"]);
  }
};
