/*
 * Drives forms without drawing a screen: `changer` stands for typing, `valider` for a press on the
 * button, `suivre` for stored data that arrives. Results are read from `etat.getState()` or from
 * what `enregistrer` collected. Rules are passed as a function and read again at each use, so a
 * test can flip a variable such as `ouverte` or `panne` between two presses.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { DejaEnregistre } from "@/core/data/clesSaisies";
import { ActionAnnulee } from "@/core/device/notifications";
import { creerFormulaire, type Formulaire } from "./formulaire";

interface Fiche {
  nom: string;
  plafond: number;
  tags: string[];
}
/**
 * Shared by the tests: a form copies its values at each change and never writes into this object.
 */
const VIDE: Fiche = { nom: "", plafond: 0, tags: [] };

test("errors wait for the first press, then follow each key; nothing is written with one of them", async () => {
  const ecrits: Fiche[] = [];
  const fiche = creerFormulaire(VIDE, () => ({
    // A rule that is satisfied yields false, and the form drops such entries, which is why a
    // mended field disappears from `erreurs` altogether.
    verifier: ({ nom, plafond }) => ({ nom: !nom && "Nom ?", plafond: plafond < 0 && "Plafond ?" }),
    enregistrer: (valeurs) => ecrits.push(valeurs),
  }));
  const erreurs = () => fiche.etat.getState().erreurs;
  fiche.changer({ plafond: -1 });
  expect(erreurs()).toEqual({});
  await fiche.valider();
  expect(erreurs()).toEqual({ nom: "Nom ?", plafond: "Plafond ?" });
  fiche.changer({ nom: "Awa" });
  expect(erreurs()).toEqual({ plafond: "Plafond ?" });
  fiche.changer({ plafond: 5 });
  await fiche.valider();
  expect(ecrits).toEqual([{ nom: "Awa", plafond: 5, tags: [] }]);
});

test("a refusal goes once what it asks for is done beside the form, and none comes before the press", async () => {
  let ouverte = false;
  const fiche = creerFormulaire(VIDE, () => ({
    verifier: () => ({ plafond: !ouverte && "Ouvrez la caisse." }),
  }));
  const apres = (ouvrir: boolean) => {
    ouverte = ouvrir;
    fiche.recontroler();
    return fiche.etat.getState().erreurs;
  };
  expect(apres(false)).toEqual({});
  await fiche.valider();
  // The last result stays empty although the rule refuses again: `recontroler` returns early when
  // no error is shown, so it can lift a refusal but not bring one up.
  expect([apres(false), apres(true), apres(false)]).toEqual([{ plafond: "Ouvrez la caisse." }, {}, {}]);
});

test("a double press writes once, a press after a failure completes the same write, the next one is another", async () => {
  const cles: string[] = [];
  let panne = true;
  const fiche = creerFormulaire(VIDE, () => ({
    enregistrer: async (_, cle) => {
      cles.push(cle);
      await Promise.resolve();
      if (panne) throw new Error("Disque plein");
    },
  }));
  // The first call sets `occupe` before it first waits, so the second one finds it set and returns
  // without writing.
  await Promise.all([fiche.valider(), fiche.valider()]);
  expect(cles).toHaveLength(1);
  expect(fiche.etat.getState()).toMatchObject({ occupe: false, echec: "Disque plein" });
  panne = false;
  await fiche.valider();
  await fiche.valider();
  // The failed write kept its key, so `cles[1]` repeats `cles[0]`; the success then drew a new
  // one, seen in `cles[2]`.
  expect(cles[1]).toBe(cles[0]);
  expect(cles[2]).not.toBe(cles[0]);
});

test("what another press has recorded under the key of a form is told, and the next press writes anew", async () => {
  const ecrites: string[] = [];
  const fiche = creerFormulaire(VIDE, () => ({
    enregistrer: (_, cle) => {
      ecrites.push(cle);
      // Unlike an ordinary failure, this error makes the form draw a new key; with the old one,
      // the next press would meet the same record again.
      if (ecrites.length === 1) throw new DejaEnregistre("Glace");
    },
  }));
  await fiche.valider();
  expect(fiche.etat.getState().echec).toContain("Glace");
  await fiche.valider();
  expect(new Set(ecrites).size).toBe(2);
});

test("what was typed before a cut completes the same write, over what is stored since, and keeps neither secret nor file", async () => {
  const cles: string[] = [];
  const ouvrir = (depart: Fiche & { pin?: string; pieces?: { blob: Blob }[] }, bref = false) =>
    creerFormulaire(depart, () => ({ bref, enregistrer: (_, cle) => cles.push(cle) }));
  const coupee = ouvrir(VIDE);
  expect(coupee.saisie()).toBeUndefined();
  // The file is found by going down through the array and the object that hold it. Nothing else
  // has changed, so there is nothing to keep.
  coupee.changer({ pieces: [{ blob: new Blob(["recto"]) }] });
  expect(coupee.saisie()).toBeUndefined();
  coupee.changer({ nom: "Awa", pin: "1234" });
  // Taken before the write, whose success draws another key and makes the typed values the new
  // starting point.
  const gardee = coupee.saisie()!;
  await coupee.valider();

  const reprise = ouvrir({ ...VIDE, plafond: 5 });
  reprise.retablir(gardee);
  // Only `nom` was kept: `pin` is left out as a secret and `plafond` was never touched, so the 5
  // of the new opening stands.
  expect(reprise.etat.getState().valeurs).toEqual({ nom: "Awa", plafond: 5, tags: [] });
  await reprise.valider();
  expect(cles[1]).toBe(cles[0]);
  expect(reprise.saisie()).toBeUndefined();

  const breve = ouvrir(VIDE, true);
  breve.changer({ nom: "Awa" });
  expect(breve.saisie()).toBeUndefined();
});

test("a code that the person wouldn't give leaves the form as it was, without a word", async () => {
  const fiche = creerFormulaire(VIDE, () => ({
    enregistrer: () => {
      throw new ActionAnnulee();
    },
  }));
  fiche.changer({ nom: "Awa" });
  await fiche.valider();
  // The error is caught like any other and `occupe` is released, but its text is expected to be
  // empty, so nothing shows beside the button.
  expect(fiche.etat.getState()).toMatchObject({ valeurs: { nom: "Awa" }, occupe: false, echec: "" });
});

test("a warning stops the first press only, unless it changed since", async () => {
  let ecrits = 0;
  const fiche = creerFormulaire(VIDE, () => ({
    avertir: ({ nom }) => ({ nom: nom !== "Zoé" && `${nom} existe déjà` }),
    enregistrer: () => ecrits++,
  }));
  fiche.changer({ nom: "Awa" });
  await fiche.valider();
  // The warning about Awa comes out the same after this change, so the form stays warned; the new
  // name below changes its text and asks for another press.
  fiche.changer({ plafond: 1 });
  fiche.changer({ nom: "Joël" });
  expect(fiche.etat.getState()).toMatchObject({ avertissements: { nom: "Joël existe déjà" }, averti: false });
  await fiche.valider();
  expect(ecrits).toBe(0);
  fiche.changer({ plafond: 2 });
  await fiche.valider();
  expect(ecrits).toBe(1);
  // The write cleared the warnings, and this name raises none, so a single press is enough.
  fiche.changer({ nom: "Zoé" });
  await fiche.valider();
  expect(ecrits).toBe(2);
});

test("only what differs from the opening, or from the last write, would be lost", async () => {
  const fiche = creerFormulaire(VIDE, () => ({ enregistrer: () => {} }));
  fiche.changer({ nom: "A", tags: ["vip"] });
  expect(fiche.estModifie()).toBe(true);
  // Fields are compared by content: this new empty array counts as equal to the one of the
  // opening.
  fiche.changer({ nom: "", tags: [] });
  expect(fiche.estModifie()).toBe(false);
  fiche.changer({ nom: "B" });
  await fiche.valider();
  expect(fiche.estModifie()).toBe(false);
});

test("what changes elsewhere reaches the fields that nobody touched, and what was typed stays unsaved", async () => {
  const ecrits: [Fiche, Fiche][] = [];
  const fiche = creerFormulaire(VIDE, () => ({
    enregistrer: (valeurs, _, avant) => ecrits.push([avant, valeurs]),
  }));
  fiche.changer({ nom: "Awa" });
  fiche.suivre({ ...VIDE, plafond: 500 });
  expect(fiche.etat.getState().valeurs).toEqual({ ...VIDE, nom: "Awa", plafond: 500 });
  expect(fiche.estModifie()).toBe(true);
  await fiche.valider();
  expect(ecrits).toEqual([
    [
      { ...VIDE, plafond: 500 },
      { ...VIDE, nom: "Awa", plafond: 500 },
    ],
  ]);
  // Somebody else's change arrives before this one has come back from the server.
  fiche.suivre({ ...VIDE, plafond: 800 });
  // The stored `nom` is still "", as in the previous call, so it isn't taken for a change and
  // "Awa" stays; `plafond` went from 500 to 800 and is followed.
  expect(fiche.etat.getState().valeurs).toEqual({ ...VIDE, nom: "Awa", plafond: 800 });
  // Now `nom` differs from the last stored "", and the field still holds the "Awa" of the last
  // write, so it counts as untouched and follows.
  fiche.suivre({ ...VIDE, nom: "Awa M.", plafond: 800 });
  expect(fiche.etat.getState().valeurs.nom).toBe("Awa M.");
  expect(fiche.estModifie()).toBe(false);
});

test("a form shows what was stored, also when it comes back before the end of the write", async () => {
  // The type is written out because the initial value refers to `fiche` itself, which inference
  // can't resolve.
  const fiche: Formulaire<Fiche> = creerFormulaire(VIDE, () => ({
    // During the write "Awa" still counts as typed, so this call leaves the field alone. Once the
    // write succeeds, the form replays what was stored against the new starting point, and "AWA"
    // gets in.
    enregistrer: ({ nom }) => fiche.suivre({ ...VIDE, nom: nom.toUpperCase() }),
  }));
  fiche.changer({ nom: "Awa" });
  await fiche.valider();
  expect(fiche.etat.getState().valeurs.nom).toBe("AWA");
  expect(fiche.estModifie()).toBe(false);
});
