/*
 * Turns cash that moves without a sale into balanced entries: movements of the drawers,
 * differences found when counting, and opening floats. Each generator takes its facts from
 * FAITS_ARGENT, has argentPasse work out the day, journal and money lines, and names the account
 * that ecrire fills with whatever balances. Payments for goods also follow the split of
 * achatsComptant, so that they meet the deliveries on 408.
 */
import type { NatureCaisse } from "@/core/data/documents/caisse";
import { grouper } from "@/core/data/listes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { preciser } from "@/core/settings/textes";
import { nomActuel } from "@/domain/catalogue/nomFournisseur";
import { FAITS_ARGENT } from "@/domain/till/faitsArgent";
import type { Compte } from "../comptes";
import { compteDepense } from "../comptesDepenses";
import { argentPasse, ecrire, type Fait } from "../ecriture";
import { fournisseursComptables, SANS_FOURNISSEUR } from "../tiers";
import { achatsComptant } from "./receptions";

/** Account and wording of the cash movements of each nature; change only goes from one place to another. */
const NATURES: Readonly<Record<NatureCaisse, readonly [Compte, string]>> = {
  appoint: ["571", traduire("Monnaie ajoutée")],
  apport: ["104", traduire("Apport du propriétaire")],
  achat: ["601", traduire("Achat payé en espèces")],
  depense: ["658", traduire("Dépense")],
  avance: ["421", traduire("Avance au personnel")],
  depot: ["521", traduire("Remise en banque")],
  consigne: ["4194", traduire("Consigne")],
  pourboire: ["4286", traduire("Pourboire")],
  caution: ["165", traduire("Caution")],
  remboursement: ["411", traduire("Remboursement au client")],
  autre: ["471", traduire("Autre mouvement")],
};

export const libelleNature = (nature: NatureCaisse): string => NATURES[nature][1];

export const LIBELLE_FOND = traduire("Fond de caisse de départ");

/**
 * 0 is worded as a surplus, but ecrire writes no entry for it.
 */
export const libelleEcartCaisse = (ecart: number): string =>
  ecart < 0 ? traduire("Manquant de caisse à la clôture") : traduire("Excédent de caisse à la clôture");

/** Cash that entered the drawers or left them without a sale. */
export const mouvementsCaisse: Fait = function* (donnees, contexte) {
  // The same split serves achatsSansFournisseur: what is taken off 408 here was put there by an
  // older delivery.
  const parts = achatsComptant(donnees, contexte);
  const { tresorerie, aujourdhui } = contexte;
  const { de } = fournisseursComptables(donnees, aujourdhui);
  for (const [source, faits] of grouper(FAITS_ARGENT.especes(donnees, contexte), (fait) => fait.source)) {
    const { _id: id, nature, motif, clientId } = source;
    const [connu, libelle] = NATURES[nature];
    const { postes, ...entete } = argentPasse(faits);
    const compte = nature === "depense" ? compteDepense(source, { tresorerie, jour: entete.date }) : connu;
    // When 10 000 are paid for goods and 4 000 of it settles older deliveries, 571 is credited 10
    // 000, 408 debited 4 000, and 601 takes the 6 000 left. Without such a part the 408 line is 0
    // and ecrire drops it.
    yield* ecrire(
      { ...entete, id, libelle: motif ? preciser(libelle, traduireStocke(motif)) : libelle },
      [...postes, ["408", parts.get(id) ?? 0, SANS_FOURNISSEUR]],
      [compte, nature === "remboursement" ? clientId : de(nomActuel(donnees.fournisseurs, source))],
    );
  }
};

/** Cash counted more or less than the drawer should have held. */
export const ecartsCaisses: Fait = function* (donnees, contexte) {
  for (const fait of FAITS_ARGENT.ecartsCaisses(donnees, contexte)) {
    const { id, montant } = fait;
    const { postes, ...entete } = argentPasse([fait]);
    const libelle = libelleEcartCaisse(montant);
    // A difference of -500 credits the money account and debits 658 with 500; a surplus debits the
    // money account and credits 758.
    yield* ecrire({ ...entete, id, libelle }, postes, [montant < 0 ? "658" : "758"]);
  }
};

/** What the owner put into the drawers beyond the cash that stood outside of them. */
export const fondsCaisses: Fait = function* (donnees, contexte) {
  for (const fait of FAITS_ARGENT.fonds(donnees, contexte)) {
    const { postes, ...entete } = argentPasse([fait]);
    // The journal has to come after the spread, to replace the one that argentPasse drew from the
    // money account.
    yield* ecrire({ ...entete, id: fait.id, journal: "AN", libelle: LIBELLE_FOND }, postes, ["104"]);
  }
};
