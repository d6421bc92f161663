/*
 * Turns groups of workshop lines into the HTML of a printable statement: a heading, one table per
 * group, then a grand total. Amounts and dates are written by the two formatters the caller passes
 * in, and texts are escaped at the point where they enter the markup. The result is a fragment
 * without a style sheet of its own; the exported style extends the shared A4 one and goes with it.
 */
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import type { Instant } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import { type GroupeReleve, totalGroupe } from "@/domain/workshop/relevesTravaux";
import { styleImpressionA4 } from "./registresSante";

export const STYLE_RELEVE_TRAVAUX = `${styleImpressionA4}
h2 { margin: 5mm 0 1.5mm; font-size: 10pt; }
.general { margin-top: 5mm; text-align: right; font-size: 11pt; font-weight: bold; }
`;

interface Releve {
  titre: string;
  etablissement: string;
  client: string;
  periode: string;
  groupes: readonly GroupeReleve[];
}

/**
 * Serves both the total row of a table and the grand total, so the two count the same lines.
 */
const sommeSurCompte = ({ lignes }: GroupeReleve) => sommeDe(lignes, ({ surCompte }) => surCompte);

/** What a client was billed for in a month, by vehicle or all together. */
export function htmlReleveFlotte(
  { titre, etablissement, client, periode, groupes }: Releve,
  montant: (montant: number) => string,
  date: (le: Instant) => string,
): string {
  const chiffres = (...textes: string[]) => textes.map((texte) => `<td class="r">${h(texte)}</td>`).join("");
  const table = (groupe: GroupeReleve) => {
    const { plaque, objet, lignes } = groupe;
    const rangs = lignes.map(({ date: le, numero, travail, montant: somme, surCompte }) => {
      const textes = [date(le), numero, travail].map((texte) => `<td>${h(texte)}</td>`);
      // A zero `surCompte` leaves its cell blank, while the total row prints its amount even at
      // zero.
      return `<tr>${textes.join("")}${chiffres(montant(somme), surCompte ? montant(surCompte) : "")}</tr>`;
    });
    // Five columns in the head; the total row spans the first three, so its two amounts fall under
    // the amount columns.
    return [
      `<h2>${h(joindre(plaque, objet))}</h2>`,
      `<table><thead><tr><th>${h(traduire("Date"))}</th><th>${h(traduire("Ordre"))}</th>`,
      `<th>${h(traduire("Travaux"))}</th><th class="r">${h(traduire("Montant"))}</th>`,
      `<th class="r">${h(traduire("Sur le compte"))}</th></tr></thead><tbody>${rangs.join("")}`,
      `<tr class="total"><td colspan="3">${h(objet ? traduire("Total du véhicule") : traduire("Total"))}</td>`,
      `${chiffres(montant(totalGroupe(groupe)), montant(sommeSurCompte(groupe)))}</tr></tbody></table>`,
    ].join("");
  };
  const general = traduire("Total du mois : {total} · porté sur le compte : {compte}", {
    total: montant(sommeDe(groupes, totalGroupe)),
    compte: montant(sommeDe(groupes, sommeSurCompte)),
  });
  return [
    `<h1>${h(titre)}</h1>`,
    `<p class="sous">${h(`${etablissement} → ${client} · ${periode}`)}</p>`,
    ...groupes.map(table),
    `<div class="general">${h(general)}</div>`,
  ].join("");
}
