/*
 * Checks how rights, modules and stations combine, from the level of a single right up to the
 * screen where a person lands. The first cases call droitDuRole with explicit changes; later ones
 * put settings in place with reglerEssai, because niveauDroit, aDroit and ecranAccueil read the
 * establishment's current settings themselves.
 */
import { beforeEach, describe, expect, test } from "vitest";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { aDroit, champDroit, droitDuRole, droitsEffectifs, ecartsDroits, niveauDroit } from "./droits";
import { ecranAccueil } from "./ecrans";
import { LIBELLES_ROLES } from "./libellesRoles";
import { identifiantNouvelleStation, peutOuvrirStation, stationsPreparation } from "./stationsPreparation";
import { rolesDesModules } from "./tables/modules";

beforeEach(() => reglerEssai());

// The columns are role, right, the owner's choice and the expected level. A choice is ignored for
// the owner and for `admin`, which cannot be set; "gerant" chosen for a manager becomes "oui",
// since they would confirm to themselves. "constructor" guards the own-property test: a plain
// lookup would find an inherited member of Object.
test.each([
  ["proprietaire", "caisse.sortie", "non", "oui"],
  ["gerant", "ligne.annuler", "gerant", "oui"],
  ["gerant", "stock.voir", "non", undefined],
  ["gerant", "admin", "non", "oui"],
  ["caissier", "caisse.sortie", undefined, "gerant"],
  ["caissier", "caisse.sortie", "non", undefined],
  ["caissier", "stock.voir", undefined, undefined],
  ["caissier", "stock.voir", "gerant", "gerant"],
  ["caissier", "admin", "oui", undefined],
  ["constructor", "admin", undefined, undefined],
] as const)("%s and %s, set to %s by the owner: %s", (role, droit, choisi, niveau) =>
  expect(droitDuRole(role, droit, choisi && { [role]: { [droit]: choisi } })).toBe(niveau),
);

test("only what differs from the defaults is stored, and it applies at once", () => {
  // The manager's "gerant" is turned into "oui" here, which is already their default, so only the
  // cashier's change remains in the record.
  const niveaux = droitsEffectifs({
    gerant: { "ligne.annuler": "gerant" },
    caissier: { "caisse.sortie": "oui" },
  });
  expect(ecartsDroits(niveaux)).toEqual({ caissier: { "caisse.sortie": "oui" } });
  const changement = {
    [champDroit("caissier", "stock.voir")]: "oui",
    [champDroit("caissier", "caisse.sortie")]: "gerant",
  } as const;
  // Setting caisse.sortie back to "gerant" restores the cashier's default and removes it from the
  // record; stock.voir defaults to "non", so "oui" is kept.
  const droits = ecartsDroits({ ...niveaux, ...changement });
  expect(droits).toEqual({ caissier: { "stock.voir": "oui" } });
  reglerEssai({ droits });
  expect(niveauDroit("caissier", "stock.voir")).toBe("oui");
  expect(aDroit(undefined, "stock.voir")).toBe(false);
});

test("roles follow the modules, and the waiter's name the sector", () => {
  expect(rolesDesModules(reglagesEtablissement().modules)).toHaveLength(7);
  expect(LIBELLES_ROLES.serveur).toBe("Serveur");
  reglerEssai({ modules: ["agenda"], secteur: "beaute" });
  // Without the restaurant module, barman and cuisinier drop out of the seven roles.
  expect(rolesDesModules(reglagesEtablissement().modules)).toEqual([
    "proprietaire",
    "gerant",
    "caissier",
    "serveur",
    "comptable",
  ]);
  expect(LIBELLES_ROLES.serveur).toBe("Praticienne");
});

describe("preparation stations", () => {
  const chicha = { id: "chicha", nom: "Chicha", icone: "chicha", roles: ["barman" as const] };

  test("an id is made from the name and never taken twice", () => {
    const ids: string[] = [];
    // Each id is made against those before it. "Bar" becomes "bar-2" at its first use because the
    // built-in station already holds "bar", and "***" leaves no usable character, so it falls back
    // to "poste".
    for (const nom of ["Pâtisserie & Glaces", "Pâtisserie & Glaces", "Bar", "***", "***"]) {
      const ajoutes = ids.map((id) => ({ id, nom: id, roles: [] }));
      ids.push(identifiantNouvelleStation(nom, ajoutes));
    }
    expect(ids).toEqual(["patisserie-glaces", "patisserie-glaces-2", "bar-2", "poste", "poste-2"]);
    // An added station cannot replace a built-in one: with the id "bar" it is left out.
    expect(stationsPreparation([{ ...chicha, id: "bar" }]).map(({ nom }) => nom)).toEqual(["Bar", "Cuisine"]);
  });

  // Assigned stations narrow what a barman opens only when their role can open one of them. At
  // chicha they lose the bar; at cuisine, which they have no right to, the assignment counts for
  // nothing and both bar and chicha stay open. A manager is not narrowed at all.
  test.each([
    ["barman", ["chicha"], { bar: false, cuisine: false, chicha: true }],
    ["barman", ["cuisine"], { bar: true, cuisine: false, chicha: true }],
    ["gerant", ["bar"], { bar: true, cuisine: true, chicha: true }],
    ["serveur", [], { bar: false, cuisine: false, chicha: false }],
    [undefined, [], { bar: false, cuisine: false, chicha: false }],
  ])("%s working at %j opens %j", (role, siens, attendu) => {
    const ouverts = Object.keys(attendu).map((id) => [
      id,
      peutOuvrirStation(id, {
        role,
        ajoutes: [chicha],
        detient: (droit) => aDroit(role, droit),
        stationsMembre: siens,
      }),
    ]);
    expect(Object.fromEntries(ouverts)).toEqual(attendu);
  });

  // Covers the three outcomes in turn: an assigned station, the role's preferred screen, or the
  // first open one in order. With hebergement and epicerie a cashier cannot have /salle, and
  // /hebergement is listed before /vente. A role without rights ends at /aucun-acces.
  test.each([
    ["proprietaire", [], ["epicerie"], {}, "/vente"],
    ["caissier", [], ["restauration"], {}, "/salle"],
    ["caissier", [], ["hebergement", "epicerie"], {}, "/hebergement"],
    [
      "comptable",
      [],
      ["restauration"],
      { comptable: { "comptabilite.voir": "non", "comptabilite.cloture": "non" } },
      "/soiree",
    ],
    ["barman", ["chicha"], ["restauration"], {}, "/station/chicha"],
    ["barman", ["chicha"], ["epicerie"], {}, "/stock"],
    ["barman", ["cuisine"], ["restauration"], {}, "/station/bar"],
    ["serveur", ["chicha"], ["restauration"], {}, "/salle"],
    ["cuisinier", [], ["restauration"], { cuisinier: { "station.cuisine": "non" } }, "/stock"],
    ["inconnu", [], ["restauration"], {}, "/aucun-acces"],
  ] as const)("%s at %j with %j lands where they may work", (role, siens, modules, droits, ecran) => {
    reglerEssai({ modules: [...modules], droits, postes: [chicha] });
    expect(ecranAccueil(role, siens)).toBe(ecran);
  });
});
