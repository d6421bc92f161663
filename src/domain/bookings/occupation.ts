/** How full a hotel was, and what its rooms brought. */

import type { Collections } from "@/core/data/documents/collections";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { joursEcoules, type Periode } from "@/core/settings/jours";
import { valeurLe } from "@/core/settings/valeursDatees";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { montantTaxeSejour } from "@/domain/orders/contenuTicket";
import { lignesCommande } from "@/domain/orders/partCommande";
import { finOccupation, ligneTaxeSejour, montantSejour, prixParNuit, type SejourSuivi } from "./sejours";

export interface ChiffresOccupation {
  /** Nights that could be sold. */
  chambresNuits: number;
  nuitsVendues: number;
  /** Per cent, with one decimal. */
  occupation: number;
  /**
   * From nights only, without the short stays, which have their own amount in `recettePassages`.
   */
  hebergement: number;
  prixMoyen: number;
  /**
   * The same revenue as `prixMoyen`, but spread over the nights that could be sold, so empty rooms
   * pull it down.
   */
  revpar: number;
  arrivees: number;
  departs: number;
  passages: number;
  recettePassages: number;
  absents: number;
  annulations: number;
}

interface Moment {
  fuseau: string;
  maintenant: string;
}

/** Days of the period that a guest slept in; the night of the departure is nobody's. */
function nuitsDans(sejour: SejourSuivi, { du, au }: Periode, { fuseau, maintenant }: Moment): number {
  // Instants become days of the hotel's zone first, since nights are counted between calendar
  // days.
  const premiere = jourDansFuseau(sejour.arrivee, fuseau);
  // A guest who hasn't left is counted up to the end that `finOccupation` gives for now.
  const fin = jourDansFuseau(sejour.partiLe ?? finOccupation(sejour, maintenant), fuseau);
  const depuis = premiere > du ? premiere : du;
  // The first bound stops at the departure, the second at the end of the period, whose last day
  // counts as a night. For a period from the 1st to the 30th, a stay from the 29th to the 4th of
  // the next month gives min(5, 2) = 2 nights. A stay wholly outside the period would give a
  // negative number, hence the floor at 0.
  return Math.max(0, Math.min(joursEcoules(depuis, fin), joursEcoules(depuis, au) + 1));
}

/**
 * Both ends of the period are included. A missing instant, such as the departure of a guest still
 * there, falls in no period.
 */
function tombeDans(instant: string | undefined, { du, au }: Periode, fuseau: string): boolean {
  const jour = instant && jourDansFuseau(instant, fuseau);
  return !!jour && jour >= du && jour <= au;
}

export function chiffresOccupation(
  sejours: readonly SejourSuivi[],
  chambres: number,
  periode: Periode,
  moment: Moment,
): ChiffresOccupation {
  const { fuseau } = moment;
  const dans = (instant: string | undefined) => tombeDans(instant, periode, fuseau);
  // `arriveLe` only tells that the guest came; the day that counts further down is that of
  // `arrivee`.
  const venus = sejours.filter(({ arriveLe }) => arriveLe);
  const passages = venus.filter((sejour) => sejour.formule === "passage" && dans(sejour.arrivee));
  // A short stay sells no night, so it stays out of the occupancy and of the average price.
  const nuits = venus
    .filter(({ formule }) => formule !== "passage")
    .map((sejour) => ({ nombre: nuitsDans(sejour, periode, moment), prix: prixParNuit(sejour) }));
  const nuitsVendues = sommeDe(nuits, ({ nombre }) => nombre);
  // The price of a night goes with the nights inside the period, so a stay across two months is
  // shared between them. Three nights at 15,000 and two at 20,000 make 85,000: 17,000 on average,
  // and 8,500 per room when ten nights could be sold.
  const recette = sommeDe(nuits, ({ nombre, prix }) => nombre * prix);
  const chambresNuits = chambres * (joursEcoules(periode.du, periode.au) + 1);
  // Divides the revenue before it is rounded, and gives 0 when there is nothing to divide by: no
  // night sold, or no room.
  const par = (diviseur: number) => (diviseur ? Math.round(recette / diviseur) : 0);
  // No-shows, like cancellations, are dated by `annuleLe`, not by the day on which the guest was
  // expected.
  const compter = (statut: SejourSuivi["statut"]) =>
    sejours.filter((sejour) => sejour.statut === statut && dans(sejour.annuleLe)).length;
  return {
    chambresNuits,
    nuitsVendues,
    occupation: chambresNuits ? Math.round((nuitsVendues / chambresNuits) * 1_000) / 10 : 0,
    hebergement: Math.round(recette),
    prixMoyen: par(nuitsVendues),
    revpar: par(chambresNuits),
    // After midnight a guest still takes the night that has begun.
    arrivees: venus.filter(({ arrivee }) => dans(arrivee)).length,
    departs: sejours.filter(({ partiLe }) => dans(partiLe)).length,
    passages: passages.length,
    recettePassages: sommeDe(passages, (sejour) => montantSejour(sejour, fuseau)),
    absents: compter("absent"),
    annulations: compter("annule"),
  };
}

/** Tourist tax billed to the guests who left; worked out again from the stay once its bill has left the device. */
export function taxeFacturee(
  donnees: Collections,
  sejours: readonly SejourSuivi[],
  periode: Periode,
  fuseau: string,
): number {
  // The day of departure decides: the tax of a stay across two periods goes whole to the one in
  // which the guest left.
  const partis = sejours.filter(({ partiLe }) => tombeDans(partiLe, periode, fuseau));
  return sommeDe(partis, (sejour) => {
    const { commandeId = "", arriveLe = sejour.arrivee } = sejour;
    // While the order is on the device, its own lines tell what was billed, and nothing is worked
    // out again.
    if (indexerParId(donnees.commandes).has(commandeId))
      return montantTaxeSejour(lignesCommande(donnees, commandeId));
    // The rate is looked up at the arrival, not at the departure that puts the stay in this
    // period. Without a rate or a tax line, the stay adds 0.
    const taxe = donnees.parametres[0]?.taxeSejour;
    const duJour = taxe && valeurLe(taxe, arriveLe);
    const ligne = ligneTaxeSejour(sejour, duJour, fuseau);
    return ligne ? montantLigne(ligne) : 0;
  });
}

interface Rapport {
  etablissement: string;
  periode: string;
  chiffres: ChiffresOccupation;
  taxe: number;
  /**
   * Supplied by the caller, so the report knows nothing of the currency.
   */
  formater: (montant: number) => string;
}

export function texteRapportChambres({ etablissement, periode, chiffres, taxe, formater }: Rapport): string {
  const { nuitsVendues, chambresNuits, passages, arrivees, departs, absents, annulations } = chiffres;
  // Optional lines use comparisons, which leave `false` when they don't apply. A bare `passages
  // &&` would leave 0, which the filter at the end keeps and would print.
  const lignes = [
    traduire("Rapport des chambres — {etablissement}", { etablissement }),
    periode,
    traduire("Occupation : {vendues} nuits sur {total} ({taux} %)", {
      vendues: nuitsVendues,
      total: chambresNuits,
      taux: chiffres.occupation,
    }),
    traduire("Hébergement : {montant} · prix moyen {moyen} · par chambre disponible {revpar}", {
      montant: formater(chiffres.hebergement),
      moyen: formater(chiffres.prixMoyen),
      revpar: formater(chiffres.revpar),
    }),
    passages > 0 &&
      traduire("Passages : {n} · {montant}", { n: passages, montant: formater(chiffres.recettePassages) }),
    traduire("Arrivées : {arrivees} · départs : {departs}", { arrivees, departs }),
    (absents > 0 || annulations > 0) &&
      traduire("Non présentés : {absents} · annulations : {annulations}", { absents, annulations }),
    taxe > 0 && traduire("Taxe de séjour collectée : {montant}", { montant: formater(taxe) }),
  ];
  return lignes.filter((ligne) => ligne !== false).join("\n");
}
