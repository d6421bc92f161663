/*
 * Writes a week's schedule as an HTML heading and table, with a row for each employee, a column
 * for each day and the hours at the end. Rows and columns keep the order of the lists given, and
 * slots are matched to them by employee and by day.
 */
import type { Jour } from "@/core/data/documents/formes";
import type { Creneau } from "@/core/data/documents/personnel";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateLongue, formatDuree, formaterJour } from "@/core/settings/fuseaux";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import type { EmployeCourant } from "@/domain/staff/donneesPersonnel";
import { dureeCreneau } from "@/domain/staff/plannings";

/** The week that hangs on the wall. */
export function htmlPlanning(
  employes: readonly EmployeCourant[],
  jours: readonly Jour[],
  creneaux: readonly Creneau[],
): string {
  // The first day given dates the title, so jours must start with the Monday; an empty list leaves
  // the date blank.
  const [lundi] = jours;
  const titres = jours.map(
    (jour) => `<th>${h(formaterJour(jour, { weekday: "short", day: "numeric" }))}</th>`,
  );
  const rangees = employes.map(({ id, nom, poste }) => {
    const siens = creneaux.filter(({ employeId }) => employeId === id);
    const cases = jours.map((jour) => {
      // A cell shows one slot, the first found for that day.
      const creneau = siens.find((un) => un.jour === jour);
      if (!creneau) return "<td>—</td>";
      const ou = creneau.poste ? `<br>${h(creneau.poste)}` : "";
      return `<td>${h(`${creneau.debut}–${creneau.fin}`)}${ou}</td>`;
    });
    // Adds up the employee's slots whatever their day, so creneaux must hold those of the week
    // shown and no others.
    const total = formatDuree(sommeDe(siens, dureeCreneau));
    return `<tr><td><b>${h(nom)}</b><br>${h(poste)}</td>${cases.join("")}<td class="r">${h(total)}</td></tr>`;
  });
  const titre = traduire("PLANNING DE LA SEMAINE DU {date}", {
    date: lundi ? dateLongue(lundi).toUpperCase() : "",
  });
  return [
    `<h1>${h(titre)}</h1>`,
    `<table><thead><tr><th>${h(traduire("Employé"))}</th>${titres.join("")}<th class="r">${h(traduire("Heures"))}</th></tr></thead>`,
    `<tbody>${rangees.join("")}</tbody></table>`,
  ].join("\n");
}
