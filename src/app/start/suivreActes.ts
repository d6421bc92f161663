import { ajoutsDepuis } from "@/core/data/ajouts";
import { donneesLocales } from "@/core/data/donneesLocales";
import { passeComplet, passeConnu } from "@/core/data/passeConnu";
import { alignerVentes } from "@/writers/bookings/dossiers";
import { classerEvinces } from "@/writers/evinces";
import { suivreComplements } from "@/writers/orders/minimumTable";

/** Where another device's document may take the place of one of this device. A game ends with its line. */
const DISPUTEES = ["tickets", "mouvementsCaisse", "reglementsPaies", "seanceEtapes"] as const;

/**
 * What people, on whichever device, decided of a booking or ordered at a table reaches the bills, once what gave way to other
 * devices' documents has its place: a ticket would sell what isn't there.
 */
function suivreAdditions(): () => void {
  let suite = Promise.resolve();
  const enchainer = (acte: () => Promise<void>) => {
    suite = suite.then(acte).catch(() => {});
  };
  const aligner = (...etats: Parameters<typeof alignerVentes>) =>
    enchainer(async () => {
      await alignerVentes(...etats);
      await suivreComplements(donneesLocales.getState());
    });
  enchainer(classerEvinces);
  aligner(donneesLocales.getState());
  return donneesLocales.subscribe((donnees, avant) => {
    if (DISPUTEES.some((liste) => !ajoutsDepuis<object>(avant[liste], donnees[liste])))
      enchainer(classerEvinces);
    aligner(donnees, avant);
  });
}

/** On a part of the past they would be wrong, and for everybody. Returns what stops it. */
export function suivreActes(): () => void {
  let arrets: (() => void)[] = [];
  const arreter = () => {
    for (const arret of arrets.splice(0)) arret();
  };
  const suivre = () => {
    if (!passeComplet()) arreter();
    else if (!arrets.length) arrets = [suivreAdditions()];
  };
  const cesser = passeConnu.subscribe(suivre);
  suivre();
  return () => {
    cesser();
    arreter();
  };
}
