/*
 * Chooses the demo of a line of business and has its data built. A table maps each sector key to
 * its catalogue and story; the activity common to all sectors is told first, then whatever the
 * sector adds.
 */
import type { CodeEquipe } from "../catalogueDemo";
import { type DonneesDemo, fonderDemo } from "../fonderDemo";
import { reglementsArdoises, type SecteurDemo, tresorerieDemo, ventesComptoir } from "./activitesDemo";
import { auto } from "./auto";
import { batiment } from "./batiment";
import { beaute } from "./beaute";
import { commerce } from "./commerce";
import { electronique } from "./electronique";
import { evenementiel } from "./evenementiel";
import { hotellerie } from "./hotellerie";
import { loisirs } from "./loisirs";
import { mode } from "./mode";
import { inscrirePassants } from "./passantsDemo";
import { sante } from "./sante";
import { services } from "./services";

const SECTEURS_DEMO: Readonly<Record<string, SecteurDemo>> = {
  commerce,
  mode,
  beaute,
  evenementiel,
  hotellerie,
  sante,
  electronique,
  auto,
  services,
  loisirs,
  batiment,
};

export function installerDemoSecteur(secteur: string, maintenant: number, code: CodeEquipe): DonneesDemo {
  // An unknown key gets the commerce demo, while secteur is passed on unchanged. raconter is
  // called detached from its object, so it can't rely on this.
  const { metier, raconter } = SECTEURS_DEMO[secteur] ?? commerce;
  return fonderDemo(secteur, metier, maintenant, code, (chronique) => {
    inscrirePassants(chronique);
    ventesComptoir(chronique);
    reglementsArdoises(chronique);
    tresorerieDemo(chronique);
    raconter?.(chronique);
  });
}
