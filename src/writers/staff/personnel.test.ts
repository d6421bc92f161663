/*
 * Tests what `./personnel` stores about employees, absences, lateness and plannings, above all
 * when the same act is sent twice. A lost answer is simulated with `panneEcriture`, then the call
 * is repeated under the same id. Results are read as raw documents, as journal lines, or as the
 * employee that `fichesEmployes` puts together from the hiring and its later changes.
 */
import type { Creneau } from "@/core/data/documents/personnel";
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { reprendreCle } from "@/core/data/clesSaisies";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { ficheSaisie, saisieEmploye } from "@/domain/staff/ficheEmploye";
import { journal, lire, panneEcriture } from "../baseEssai";
import {
  annulerAbsence,
  embaucherEmploye,
  enregistrerAbsence,
  enregistrerPlanning,
  enregistrerRetard,
  modifierEmploye,
} from "./personnel";

// Called once for the whole file, yet the tests start apart: each journal below holds only the
// lines of its own test, and ids such as "employe:1" come back.
appareilNeuf();

const GERANT = "utilisateur:joel" as const;

async function fiche(id: string) {
  await charger();
  return fichesEmployes(donneesLocales.getState()).get(id)!;
}

test("people are hired, changed and leave, each told once in the journal", async () => {
  const saisie = ficheSaisie(
    { ...saisieEmploye(undefined, "2026-06-01"), nom: " Awa ", poste: "Cuisine" },
    "2026-06-01",
  );
  panneEcriture("Réponse perdue", "employe", true);
  await expect(embaucherEmploye(saisie, GERANT, "employe:1")).rejects.toThrow("perdue");
  const { _id } = await embaucherEmploye(saisie, GERANT, "employe:1");
  // The id is already taken, so the hiring stays as written and the new post becomes a change of
  // the same employee.
  await embaucherEmploye({ ...saisie, poste: "Plonge" }, GERANT, "employe:1");
  const embauchee = await fiche(_id);
  expect(embauchee).toMatchObject({ nom: "Awa", poste: "Plonge", contrat: { debut: "2026-06-01" } });
  // A field left empty in the form has no key at all in the stored document.
  expect(Object.keys((await lire(`employe`))[0]!)).not.toContain("telephone");

  await modifierEmploye(embauchee, { ...embauchee, poste: "Chef" }, GERANT, "employe_modif:1");
  const sortie = { date: "2026-08-31", motif: "Retraite" } as const;
  await modifierEmploye(await fiche(_id), { ...(await fiche(_id)), sortie }, GERANT, "employe_modif:2");
  const partie = await fiche(_id);
  expect(partie).toMatchObject({ id: _id, poste: "Chef", sortie });
  // The departure is in the record both before and after, so this is told as a plain change and
  // the date of leaving stays.
  await modifierEmploye(partie, { ...partie, telephone: "600" }, GERANT, "employe_modif:3");
  expect((await fiche(_id)).sortie).toEqual(sortie);
  // A change carries the whole record, so that leaving `sortie` out brings the person back. As
  // `partie` still has one, the journal tells a cancelled departure.
  await modifierEmploye(partie, { ...partie, sortie: undefined }, GERANT, "employe_modif:4");
  expect(await fiche(_id)).not.toHaveProperty("sortie");
  // The two changes before the departure are "Plonge" and "Chef": the repeated hiring with the
  // same entries left no line.
  expect(await journal()).toEqual([
    "personnel.embauche | Awa · Cuisine",
    "personnel.modification | Awa",
    "personnel.modification | Awa",
    "personnel.sortie | Awa · Retraite",
    "personnel.modification | Awa",
    "personnel.sortie_annulation | Awa",
  ]);
});

test("a form that comes back after a cut never turns whom it had hired into somebody else", async () => {
  const embaucher = (nom: string, cle: string) => {
    const saisie = ficheSaisie(
      { ...saisieEmploye(undefined, "2026-06-01"), nom, poste: "Bar" },
      "2026-06-01",
    );
    return embaucherEmploye(saisie, GERANT, `employe:${cle}`);
  };
  await embaucher("Awa", "coupe");
  const cle = reprendreCle("coupe");
  await embaucher("Awa", cle);
  // The same name passed as a second try, but another name under that key must be refused before
  // any change is written, or Awa's record would become Paul's.
  await expect(embaucher("Paul", cle)).rejects.toThrow("Déjà enregistré : Awa");
  expect((await fiche("employe:coupe")).nom).toBe("Awa");
});

test("absences and lateness are noted with their words, and cancelled once", async () => {
  const awa = { id: "employe:1", nom: "Awa" };
  const conge = { nature: "conge", du: "2026-06-01", au: "2026-06-02", jours: 2, payee: true } as const;
  const { _id } = await enregistrerAbsence({ ...conge, motif: " " }, awa, GERANT, "absence:1");
  // 12.6 minutes are rounded to 13, in the document as in the journal.
  const retard = { jour: "2026-06-03", minutes: 12.6, justifie: true } as const;
  await enregistrerRetard(retard, awa, GERANT, "retard:1");
  expect(await lire("retard")).toMatchObject([{ minutes: 13 }]);
  await annulerAbsence(_id, GERANT);
  // The cancellation's id derives from the absence, so the second one adds no document. Cancelling
  // writes no journal line either, which is why two lines remain below.
  await annulerAbsence(_id, GERANT);
  expect(await lire("absence_annulation")).toHaveLength(1);
  expect(await journal()).toEqual([
    "personnel.absence | Awa · 2 jours",
    "personnel.retard_justifie | Awa · 2026-06-03 · 13 minutes",
  ]);
});

test("a planning whose answer was lost is saved by the second press, with where people work", async () => {
  const creneaux: Creneau[] = [
    { employeId: "employe:1", jour: "2026-06-01", debut: "08:00", fin: "16:00", poste: "Bar" },
    { employeId: "employe:2", jour: "2026-06-01", debut: "08:00", fin: "16:00", poste: undefined },
  ];
  panneEcriture("Réponse perdue", "planning", true);
  await expect(enregistrerPlanning("2026-06-01", creneaux, GERANT, "1")).rejects.toThrow("perdue");
  // The same week and key give the same id, so this press settles on the planning already written
  // instead of failing.
  await enregistrerPlanning("2026-06-01", creneaux, GERANT, "1");
  await charger();
  const [planning] = donneesLocales.getState().plannings;
  expect(planning?.creneaux.map(({ poste }) => poste)).toEqual(["Bar", undefined]);
});
