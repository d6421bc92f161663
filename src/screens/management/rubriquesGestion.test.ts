/*
 * Checks which management tabs a person finds, depending on the modules, the role and whether the
 * device is paired.
 */
import "@/core/data/navigateurEssai";
import { afterEach, describe, expect, it } from "vitest";
import { POSTE_ESSAI } from "@/core/device/pageEssai";
import { enregistrerPoste, oublierPoste } from "@/core/device/poste";
import { rubriquesGestion } from "./rubriquesGestion";

/**
 * Answers any id with a loader, so no tab is dropped for lack of content. The loader rejects if
 * called: rubriquesGestion only has to look for it, not run it.
 */
const ecrits = new Proxy({}, { get: () => () => Promise.reject(new Error("not opened here")) });

const groupes = (role: string, modules: string[], secteur = "restauration") =>
  rubriquesGestion(role, { modules, secteur }, ecrits).map(({ titre, rubriques }) => [
    titre,
    ...rubriques.map(({ id }) => id),
  ]);

describe("the tabs of the management screen", () => {
  afterEach(oublierPoste);

  it("follow the modules of the establishment", () => {
    expect(groupes("proprietaire", ["epicerie", "atelier"]).map(([titre]) => titre)).not.toContain("Espaces");
    expect(groupes("proprietaire", ["temps", "restauration", "agenda"])).toContainEqual([
      "Espaces",
      "salle",
      "jeux",
      "agenda",
    ]);
  });

  it("keep the rights and the establishment for the owner, except in the demonstration", () => {
    const reserves = ["acces", "etablissement"];
    expect(groupes("gerant", ["restauration"]).flat()).toEqual(expect.arrayContaining(reserves));
    // Until this line the device is unpaired, which is the demonstration case where a manager also
    // finds the reserved tabs. oublierPoste undoes the pairing after each test.
    enregistrerPoste(POSTE_ESSAI);
    expect(groupes("proprietaire", ["restauration"]).flat()).toEqual(expect.arrayContaining(reserves));
    const gerant = groupes("gerant", ["restauration"]).flat();
    for (const id of reserves) expect(gerant).not.toContain(id);
  });
});
