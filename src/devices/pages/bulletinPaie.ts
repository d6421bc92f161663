/*
 * Builds two payroll papers as HTML: one employee's payslip and the table of a whole month. Both
 * print amounts already computed in the payroll lines and add only sums and differences for
 * display. Labels for the fund and the tax come from the lines too, and each text is escaped as it
 * enters a cell. The two share the closing notice about rates.
 */
import type { LignePaie } from "@/core/data/documents/personnel";
import { sommeDe, sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import { formaterNombre } from "@/core/settings/nombres";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import {
  gainsPaie,
  joursDAbsence,
  type RangBulletin,
  retenuesPaie,
  texteCharges,
} from "@/domain/staff/bulletin";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { TYPES_CONTRAT } from "@/domain/staff/libellesPersonnel";
import { libellesPaie } from "@/domain/staff/reglagesPaie";
import { cadreRh, enteteRh, signatureRh } from "./documentRh";

const aVerifier = () =>
  traduire("Établi selon les réglages de paie de l’établissement : taux à vérifier avec votre comptable.");

/**
 * Gives an empty string when the line has no attendance, so the payslip simply has no such frame.
 * Absences of zero days are left out, and the justified row appears only when there are some.
 * Lateness always shows: 3 times for 25 minutes reads "3 (25 min)", none reads "0".
 */
function cadrePresence({ presence }: LignePaie): string {
  if (!presence) return "";
  const { joursTravailles, retards, minutesRetard, retardsJustifies, minutesJustifiees = 0 } = presence;
  const compte = (n: number, minutes: number) => traduire("{n} ({minutes} min)", { n, minutes });
  return cadreRh(
    [traduire("Jours pointés"), String(joursTravailles)],
    [traduire("Retards"), retards ? compte(retards, minutesRetard) : "0"],
    ...(retardsJustifies
      ? [[traduire("Dont justifiés"), compte(retardsJustifies, minutesJustifiees)] as const]
      : []),
    ...joursDAbsence(presence)
      .filter(({ jours }) => jours)
      .map(({ libelle, jours }) => [libelle, traduire("{n} j", { n: formaterNombre(jours) })] as const),
  );
}

/**
 * A zero or missing amount leaves the cell blank, in total rows as well. The class attribute is
 * written only when a class is given.
 */
const rangee = ({ libelle, montant }: RangBulletin, classe = "") =>
  `<tr${classe && ` class="${classe}"`}><td>${h(libelle)}</td><td class="r">${montant ? h(formaterMontant(montant)) : ""}</td></tr>`;

interface Bulletin {
  employe: EmployeCourant;
  ligne: LignePaie;
  /** The month in words. */
  periode: string;
  /** Its figures no longer move. */
  valide: boolean;
}

/**
 * Rows follow the calculation: gains, gross, deductions, net. Total deductions are gross less net,
 * not a sum of the rows above: 200,000 gross and 170,000 net give 30,000. Until the payslip is
 * validated, its foot says that it is a draft.
 */
export function htmlBulletinPaie({ employe, ligne, periode, valide }: Bulletin, reglages: Reglages): string {
  const { nom, poste, contrat, cnps, paiement } = employe;
  const { caisse } = libellesPaie(ligne);
  const embauche = traduire("depuis le {date}", { date: dateLongue(contrat.debut) });
  return [
    enteteRh(reglages),
    `<h1>${h(traduire("BULLETIN DE PAIE"))}</h1>`,
    cadreRh(
      [traduire("Employé"), nom],
      [traduire("Période"), periode],
      [traduire("Poste¦emploi"), poste],
      [traduire("Contrat"), joindre(TYPES_CONTRAT[contrat.type], embauche)],
      [traduire("Numéro {caisse}", { caisse }), cnps || "—"],
      [traduire("Versement"), paiement?.numero || "—"],
    ),
    cadrePresence(ligne),
    `<table><thead><tr><th>${h(traduire("Gains"))}</th><th class="r">${h(traduire("Montant"))}</th></tr></thead><tbody>`,
    ...gainsPaie(ligne, (minutes) => `${minutes} min`).map((rang) => rangee(rang)),
    rangee({ libelle: traduire("Salaire brut"), montant: ligne.brut }, "total"),
    `<tr class="section"><td colspan="2">${h(traduire("Retenues"))}</td></tr>`,
    ...retenuesPaie(ligne).map((rang) => rangee(rang)),
    rangee({ libelle: traduire("Total des retenues"), montant: ligne.brut - ligne.net }, "total"),
    rangee({ libelle: traduire("Net à payer"), montant: ligne.net }, "net"),
    "</tbody></table>",
    `<p class="pied">${h(
      [
        texteCharges(ligne, formaterMontant),
        ...(valide ? [] : [traduire("Projet de bulletin, non validé.")]),
        aVerifier(),
      ].join(" "),
    )}</p>`,
    signatureRh(traduire("Signature de l’employé"), nom),
  ].join("\n");
}

/** One row of a month's payroll. */
export interface RangEtatPaie {
  nom: string;
  poste: string;
  ligne: LignePaie;
}

export function htmlEtatPaie(rangs: readonly RangEtatPaie[], periode: string, reglages: Reglages): string {
  const lignes = rangs.map(({ ligne }) => ligne);
  // The first line names the columns for the whole table. The empty object stands in when the
  // month has no rows.
  const { caisse, impot } = libellesPaie(lignes[0] ?? {});
  // The heading mentions CAC as soon as one line has some; the column adds it to the tax in any
  // case.
  const impots = lignes.some(({ cac }) => cac) ? traduire("{impot} et CAC", { impot }) : impot;
  const titres = [
    traduire("Brut"),
    caisse,
    impots,
    traduire("Autres retenues"),
    traduire("Net"),
    traduire("Coût employeur"),
  ].map((titre) => `<th class="r">${h(titre)}</th>`);
  // Only undefined leaves a cell blank here; a zero is printed, unlike on the payslip.
  const cellules = (montants: readonly (number | undefined)[]) =>
    montants
      .map((montant) => `<td class="r">${montant === undefined ? "" : h(formaterMontant(montant))}</td>`)
      .join("");
  // Six cells in the order of the headings. Other deductions are grouped: a cfc of 1,000,
  // deductions of 2,000 and advances of 5,000 show as 8,000.
  const chiffres = ({ brut, cnps, irpp, cac, cfc, retenues, avances, net, coutEmployeur }: LignePaie) =>
    cellules([brut, cnps, irpp + cac, cfc + sommeMontants(retenues) + avances, net, coutEmployeur]);
  const somme = (valeur: (ligne: LignePaie) => number) => sommeDe(lignes, valeur);
  // Same order as the rows. The undefined holds the place of the other deductions, which get no
  // total; without it, net and employer cost would slide one column to the left.
  const total = cellules([
    somme(({ brut }) => brut),
    somme(({ cnps }) => cnps),
    somme(({ irpp, cac }) => irpp + cac),
    undefined,
    somme(({ net }) => net),
    somme(({ coutEmployeur }) => coutEmployeur),
  ]);
  return [
    enteteRh(reglages),
    `<h1>${h(traduire("ÉTAT DE PAIE · {periode}", { periode: periode.toUpperCase() }))}</h1>`,
    `<table><thead><tr><th>${h(traduire("Employé"))}</th>${titres.join("")}</tr></thead><tbody>`,
    ...rangs.map(
      ({ nom, poste, ligne }) =>
        `<tr><td>${h(nom)}<div class="coord">${h(poste)}</div></td>${chiffres(ligne)}</tr>`,
    ),
    `<tr class="total"><td>${h(traduire("Total ({n})", { n: rangs.length }))}</td>${total}</tr>`,
    "</tbody></table>",
    `<p class="pied">${h(aVerifier())}</p>`,
  ].join("\n");
}
