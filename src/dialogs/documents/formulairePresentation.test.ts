/*
 * Checks the way the presentation form's values go out from the settings and back, with both
 * states passed through presentationSaisie and their difference put on the stored documents by
 * reporter.
 */
import { expect, it } from "vitest";
import type { ReglagesDocuments } from "@/core/data/documents/parametres";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import {
  mentionsChangees,
  presentationSaisie,
  valeursPresentation,
  verifierPresentation,
} from "./formulairePresentation";

it("stores what was changed, drops what was emptied, and leaves what the window doesn't show", () => {
  // The form has no field for `ticket`, so finding it again in the result shows that a save leaves
  // foreign settings alone.
  const documents: ReglagesDocuments = {
    couleur: "#157a53",
    slogan: "Tout pour bâtir",
    conditions: "Acompte de 50 %",
    ticket: { message: "Merci" },
  };
  const { fiscalite } = reglagesEtablissement();
  const avant = valeursPresentation({ documents, fiscalite: { ...fiscalite, adresse: "Akwa", niu: "M01" } });
  // A slogan of one space trims to nothing and has to vanish; the e-mail just loses its outer
  // spaces.
  const apres = { ...avant, slogan: " ", email: " contact@exemple.cm ", modele: "bandeau" as const };
  expect(reporter(presentationSaisie(avant), presentationSaisie(apres))(documents)).toEqual({
    couleur: "#157a53",
    modele: "bandeau",
    email: "contact@exemple.cm",
    conditions: "Acompte de 50 %",
    ticket: { message: "Merci" },
  });
  // " Akwa " trims back to the address already held, so it is no change; "m012 " becomes "M012",
  // which differs from "M01".
  expect(mentionsChangees(avant, { ...apres, adresse: " Akwa ", niu: "m012 " })).toEqual({ niu: "M012" });
  expect(mentionsChangees(avant, apres)).toBeUndefined();
  expect(verifierPresentation({ ...avant, email: "contact@exemple" }).email).toBeTruthy();
});
