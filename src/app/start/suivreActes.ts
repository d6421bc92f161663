import { ajoutsDepuis } from "@/core/data/ajouts";
import { donneesLocales } from "@/core/data/donneesLocales";
import { passeComplet, passeConnu } from "@/core/data/passeConnu";
import { alignerVentes } from "@/writers/bookings/dossiers";
import { classerEvinces } from "@/writers/evinces";
import { reduireComplements } from "@/writers/orders/minimumTable";

/** Where another device's document may take the place of one of this device. A game ends with its line. */
const DISPUTEES = ["tickets", "mouvementsCaisse", "reglementsPaies", "seanceEtapes"] as const;

/** At each start, and whenever a document may have taken the place of one of this device. */
function suivreEvinces(): () => void {
  let classement = Promise.resolve();
  const classer = () => {
    classement = classement.then(classerEvinces).catch(() => {});
  };
  classer();
  return donneesLocales.subscribe((donnees, avant) => {
    if (DISPUTEES.some((liste) => !ajoutsDepuis<object>(avant[liste], donnees[liste]))) classer();
  });
}

/** What people, on whichever device, decided of a booking or ordered at a table reaches the bills. */
function suivreAdditions(): () => void {
  const aligner = async (...etats: Parameters<typeof alignerVentes>) => {
    await alignerVentes(...etats);
    await reduireComplements(donneesLocales.getState());
  };
  let alignement = aligner(donneesLocales.getState()).catch(() => {});
  return donneesLocales.subscribe((donnees, avant) => {
    alignement = alignement.then(() => aligner(donnees, avant)).catch(() => {});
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
    else if (!arrets.length) arrets = [suivreEvinces(), suivreAdditions()];
  };
  const cesser = passeConnu.subscribe(suivre);
  suivre();
  return () => {
    cesser();
    arreter();
  };
}
