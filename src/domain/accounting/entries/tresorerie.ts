import type { MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Canal } from "@/core/data/documents/commun";
import { grouper, sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { decalerJour } from "@/core/settings/jours";
import { joindre, preciser } from "@/core/settings/textes";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { ecartLigneCloture } from "@/domain/till/clotureJournee";
import { LIBELLES_NATURES_TRESORERIE } from "@/domain/till/mouvementsTresorerie";
import { fraisEncaissements } from "@/domain/till/soldes";
import type { Compte } from "../comptes";
import { compteDepense } from "../comptesDepenses";
import { argentDe, type Contexte, ecrire, type Fait } from "../ecriture";
import { SANS_FOURNISSEUR } from "../tiers";
import { achatsComptant } from "./receptions";

/** Where the money went or came from, when it isn't another account of money. */
function autreCompte(mouvement: MouvementTresorerie, { tresorerie }: Contexte): Compte {
  switch (mouvement.nature) {
    case "frais":
      return "631";
    case "depense":
      return compteDepense(mouvement, tresorerie.comptes);
    case "apport":
      return "104";
    default:
      return "471";
  }
}

/** Money that moved outside of the tills. */
export const mouvementsTresorerie: Fait = function* (donnees, contexte) {
  const parts = achatsComptant(donnees, contexte);
  for (const mouvement of donnees.mouvementsTresorerie) {
    const { _id: id, jour: date, le, nature, de, vers, montant, motif, piece } = mouvement;
    const [, journal] = argentDe(de ?? vers);
    const libelle = preciser(LIBELLES_NATURES_TRESORERIE[nature], motif);
    yield* ecrire(
      { id, date, le, journal, piece, libelle },
      [
        [argentDe(de)[0], de ? -montant : 0],
        [argentDe(vers)[0], vers ? montant : 0],
        ["408", parts.get(id) ?? 0, SANS_FOURNISSEUR],
      ],
      [autreCompte(mouvement, contexte)],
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
export const ecartsJournees: Fait = function* ({ cloturesJournee }, { tresorerie }) {
  for (const { _id, jour: date, fin, canaux } of cloturesJournee) {
    const le = new Date(Date.parse(fin) - 1000).toISOString();
    for (const ligne of canaux) {
      const ecart = ecartLigneCloture(ligne, tresorerie.frais);
      const [compte, journal] = argentDe(ligne.canal);
      const libelle = libelleEcartJournee(ecart, ligne.canal);
      const entete = { id: `${_id}:${ligne.canal}`, date, le, journal, piece: `CJ-${date}` };
      yield* ecrire(
        { ...entete, libelle: ligne.justification ? preciser(libelle, ligne.justification) : libelle },
        [[compte, ecart]],
        [ecart < 0 ? "658" : "758"],
      );
    }
  }
};

export const LIBELLES_FRAIS = {
  momo: traduire("Frais Mobile Money de la journée"),
  banque: traduire("Frais des paiements par carte de la journée"),
} as const;

/** What operators and the bank keep of the takings of each day. */
export const fraisPaiements: Fait = function* (donnees, { tresorerie, jourDe, debutDe, premier }) {
  for (const compte of ["momo", "banque"] as const) {
    const depuis = tresorerie.soldes?.[compte]?.le ?? premier;
    const frais = fraisEncaissements(compte, donnees, tresorerie, { jourDe, depuis });
    for (const [date, duJour] of grouper(frais, ({ jour }) => jour)) {
      const [numero, journal] = argentDe(compte);
      const le = new Date(Date.parse(debutDe(decalerJour(date))) - 1).toISOString();
      yield* ecrire(
        {
          id: `FR-${compte}-${date}`,
          date,
          le,
          journal,
          piece: `FR-${date}`,
          libelle: LIBELLES_FRAIS[compte],
        },
        [["631", sommeMontants(duJour)]],
        [numero],
      );
    }
  }
};
