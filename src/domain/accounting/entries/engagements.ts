import { indexer, indexerParId, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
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
  const mouvements = indexerParId(donnees.mouvementsCaisse);
  for (const paie of donnees.paies) {
    const reglement = indexer(donnees.reglementsPaies, "paieId").get(paie._id)?.[0];
    const annulee = indexer(donnees.annulationsPaies, "paieId").has(paie._id);
    const solde = reglement ?? (paie.ligne.net <= 0 && !annulee ? paie : undefined);
    if (!solde) continue;
    const rendues = (paie.ligne.avancesRetenues ?? []).filter(({ id }) => mouvements.has(id));
    yield* ecrire(
      {
        ...datee(solde, contexte),
        id: `421-${paie._id}`,
        journal: "OD",
        libelle: traduire("Avances retenues sur salaire"),
      },
      [["661", sommeDe(rendues, ({ montant }) => montant)]],
      ["421"],
    );
  }
};
