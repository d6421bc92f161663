/*
 * Checks who may manage an account or change its role, and which entries a new account is refused
 * for. The first table runs both permission checks over the same team of five and compares the
 * names let through with a list. The second expects the refusal to name one field, or none.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import type { Role } from "@/core/data/documents/catalogue";
import { peutGererMembre, peutModifierFonction, refusNouveauMembre, rolesSousPouvoir } from "./equipe";

const personne = (nom: string, role: Role) => ({ _id: `utilisateur:${nom}` as const, role, actif: true });
const awa = personne("awa", "proprietaire");
const ines = personne("ines", "proprietaire");
const joel = personne("joel", "gerant");
const paul = personne("paul", "gerant");
const zoe = personne("zoe", "caissier");

test.each([
  { qui: "an owner", auteur: awa, relie: true, gere: "joel paul zoe", fonction: "awa ines joel paul zoe" },
  { qui: "a manager", auteur: joel, relie: true, gere: "zoe", fonction: "joel zoe" },
  {
    qui: "a manager without a server",
    auteur: joel,
    relie: false,
    gere: "paul zoe",
    fonction: "joel paul zoe",
  },
])(
  "$qui changes the accounts below their own, and nobody their own role",
  ({ auteur, relie, gere, fonction }) => {
    // The expected names are compared in this order, so the lists in the table must follow it.
    const equipe = [awa, ines, joel, paul, zoe];
    const ceux = (permis: typeof peutModifierFonction) =>
      equipe.filter((membre) => permis(auteur, membre, relie)).map(({ _id }) => _id.split(":")[1]);
    expect(ceux(peutGererMembre)).toEqual(gere.split(" "));
    expect(ceux(peutModifierFonction)).toEqual(fonction.split(" "));
    // Zoe is in every `fonction` list, so only her being inactive can turn the answer to false.
    expect(peutModifierFonction(auteur, { ...zoe, actif: false }, relie)).toBe(false);
    // Paul is the other manager: his name in `gere` tells whether that role is below the author's.
    expect(rolesSousPouvoir(auteur.role, relie).includes("gerant")).toBe(gere.includes("paul"));
  },
);

// Four equal digits pass for a cashier, while a manager is refused five digits and also the six of
// 987654.
test.each([
  [" ", "caissier", "1234", "nom"],
  ["Zoé", "caissier", "123", "pin"],
  ["Zoé", "caissier", "1111", undefined],
  ["Zoé", "gerant", "25801", "pin"],
  ["Zoé", "gerant", "987654", "pin"],
  ["Zoé", "gerant", "258014", undefined],
] as const)("a new account of %j, %s, with the code %s is refused for its %s", (nom, role, pin, champ) => {
  expect(Object.keys(refusNouveauMembre({ nom, role, pin }))).toEqual(champ ? [champ] : []);
});
