import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { avancesARetenir } from "@/domain/staff/avances";
import { paiesRetenues } from "@/domain/staff/paies";
import { datee, ecrire, type Fait } from "../ecriture";

/** What was kept of the deposit of an event, once the place was inspected. */
export const cautionsRetenues: Fait = function* (donnees, contexte) {
  for (const etape of donnees.evenementEtapes) {
    if (etape.etape !== "caution_rendue") continue;
    const libelle = traduire("Caution retenue à l’état des lieux");
    const entete = { ...datee(etape, contexte), journal: "OD", libelle } as const;
    yield* ecrire(entete, [["165", etape.retenue ?? 0]], ["758"]);
  }
};

/**
 * Advances that the drawers gave and that a payslip took back: a cost like the salary itself, however it was paid. A
 * payslip that leaves nothing to pay is settled as soon as it is approved.
 */
export const avancesRetenues: Fait = function* (donnees, contexte) {
  for (const { paie, versements } of paiesRetenues(donnees)) {
    const { _id, employeId, mois, ligne } = paie;
    const [solde = ligne.net <= 0 ? paie : undefined] = versements;
    if (!solde) continue;
    const avances = avancesARetenir(donnees, employeId, mois, contexte.fuseau);
    const libelle = traduire("Avances retenues sur salaire");
    yield* ecrire(
      { ...datee({ _id: `421-${_id}`, creeLe: solde.creeLe }, contexte), journal: "OD", libelle },
      [["661", sommeDe(avances, ({ horsCaisse, retenu }) => (horsCaisse ? 0 : retenu))]],
      ["421"],
    );
  }
};
