import { beforeEach, expect, test, vi } from "vitest";
import { documentParametres, type Fiscalite } from "@/core/data/documents/parametres";
import type { ConfigurationPoste } from "@/core/device/poste";
import { debutGarde, debutJourneeCourante, formaterHeure, premierJourGarde } from "./dates";
import { reglerEssai } from "./reglagesEssai";
import {
  deviseEtablissement,
  joursHistorique,
  plusPetitBillet,
  reglagesEtablissement,
  sommesRondes,
} from "./reglagesEtablissement";

let poste: ConfigurationPoste | null;
vi.mock("@/core/device/poste", async (original) => ({
  ...(await original<typeof import("@/core/device/poste")>()),
  lirePoste: () => poste,
}));

const relier = (etablissement: object) => {
  poste = { etablissement } as ConfigurationPoste;
};

beforeEach(() => {
  poste = null;
  reglerEssai();
});

test("an establishment without any setting works with the defaults", () => {
  expect(reglagesEtablissement()).toMatchObject({
    nom: "Démonstration",
    pays: "CM",
    devise: "XAF",
    finJournee: 6,
    historique: 30,
    modules: ["restauration"],
    secteur: "restauration",
    fiscalite: { tva: false, taux: 19.25, identifiant: "NIU", registre: "RCCM" },
    fidelite: { actif: false, palier: 1000 },
  });
  expect(joursHistorique()).toBeNull();
});

test.each([{ fuseau: "" }, { fuseau: "Mars/Olympus" }, { finJournee: 1e15 }, { historique: 1e15 }])(
  "%j, received from elsewhere, stops no screen that writes a time",
  (parametres) => {
    relier({});
    reglerEssai(documentParametres.lire({ type: "parametres", parametres }));
    expect(formaterHeure(debutJourneeCourante())).toMatch(/^\d\d:00$/);
    expect(debutGarde()).toMatch(/^\d{4}-/);
  },
);

test("VAT starts at the country's rate, and whoever bills it keeps theirs", () => {
  const taux = (fiscalite?: Partial<Fiscalite>) => {
    reglerEssai({ parametres: { pays: "AO" }, fiscalite });
    return reglagesEtablissement().fiscalite.taux;
  };
  expect([
    taux(),
    taux({ tva: false, taux: 19.25 }),
    taux({ tva: true }),
    taux({ tva: false, taux: 7 }),
  ]).toEqual([14, 14, 19.25, 7]);
});

test("the settings document comes before the device record, whose daily parameters never complete it", () => {
  relier({
    nom: "Du poste",
    ville: "Douala",
    parametres: { pays: "SN", devise: "XOF", finJournee: 4 },
    taxeSejour: { montant: 500, parPersonne: true },
    fidelite: { actif: true },
  });
  expect(reglagesEtablissement()).toMatchObject({
    pays: "SN",
    devise: "XOF",
    finJournee: 4,
    taxeSejour: { montant: 500 },
  });

  reglerEssai({
    nom: "",
    parametres: { finJournee: 0, historique: 0 },
    fiscalite: { identifiant: "", taux: 18 },
  });
  const reglages = reglagesEtablissement();
  expect(reglages).toMatchObject({
    nom: "",
    ville: "Douala",
    pays: "CM",
    devise: "XAF",
    finJournee: 0,
    historique: 0,
    fiscalite: { identifiant: "NIU", taux: 18, mention: "" },
    fidelite: { actif: true, seuil: 100 },
  });
  expect(reglages.taxeSejour).toBeUndefined();
  expect(joursHistorique()).toBeNull();
  // What is kept begins on the 24th at midnight UTC: a day that began before is cut.
  const premiers = [
    ["Africa/Douala", 0, "2027-03-25"],
    ["Africa/Douala", 6, "2027-03-24"],
    ["Atlantic/Cape_Verde", 0, "2027-03-24"],
  ] as const;
  for (const [fuseau, finJournee, premier] of premiers) {
    reglerEssai({ parametres: { historique: 7, fuseau, finJournee } });
    expect(joursHistorique()).toBe(7);
    for (const instant of ["2027-03-31T00:30:00Z", "2027-03-31T23:30:00Z"])
      expect(premierJourGarde(instant)).toBe(premier);
  }
});

test("unknown countries, modules and sectors are passed over", () => {
  reglerEssai({
    parametres: { pays: "FR" },
    modules: ["epicerie", "disparu", "epicerie"],
    secteur: "constructor",
  });
  expect(reglagesEtablissement()).toMatchObject({ pays: "CM", modules: ["epicerie"], secteur: "commerce" });
});

test("the currency record keeps its identity until the settings change, and round sums follow it", () => {
  const parametres = { devise: "MZN" };
  reglerEssai({ parametres });
  const metical = deviseEtablissement();
  reglerEssai({ parametres, nom: "Renommé" });
  expect(deviseEtablissement()).toBe(metical);
  expect(sommesRondes(0, 500)).toEqual([0, 50_000]);
  expect(plusPetitBillet()).toBe(2_000);
  expect(reglagesEtablissement().fidelite).toMatchObject({ palier: 100_000, seuil: 100, valeur: 500_000 });
  reglerEssai({ parametres: { devise: "MZN", formatDevise: { decimales: 0 } } });
  expect(deviseEtablissement()).toMatchObject({ code: "MZN", decimales: 0 });
  expect(sommesRondes(0, 500)).toEqual([0, 500]);
});
