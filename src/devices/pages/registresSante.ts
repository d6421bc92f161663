/*
 * Builds two printed pages as HTML strings, the monthly statement for an insurer and the register
 * of prescriptions, and holds the A4 styles, one upright and one landscape. Both pages follow the
 * same path: titles, then rows in the order received, then the joined markup. Texts pass through h
 * on their way into the page, mostly by way of cellule, so callers hand over raw text. Dates and
 * amounts are formatted by functions that the caller supplies.
 */
import type { Ordonnance } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import type { Instant } from "@/core/settings/fuseaux";
import { dateAMidi } from "@/core/settings/jours";
import { formaterPourcentage } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import { LISTES_MEDICAMENTS, type ListeMedicament } from "@/domain/catalogue/medicaments";
import type { LigneBordereau } from "@/domain/customers/tiersPayant";
import { BASE_PAPIER } from "./basePapier";

/** Insurer statements. */
export const styleImpressionA4 = `${BASE_PAPIER}
@page { size: A4; margin: 12mm; }
body { margin: 0; font: 9pt/1.35 Inter, Arial, sans-serif; color: #000; }
h1 { margin: 0 0 1mm; font-size: 14pt; }
.sous { margin: 0 0 3mm; color: #444; }
table { width: calc(100% - .2mm); border-collapse: collapse; }
th, td { border: 0.2mm solid #888; padding: 1.2mm 1.5mm; text-align: left; vertical-align: top; }
th { background: #eee; font-size: 8pt; text-transform: uppercase; }
td:nth-child(-n + 2):not([colspan]), td.r { white-space: nowrap; }
.r { text-align: right; }
.total td { font-weight: bold; }
.signature { display: flex; justify-content: space-between; margin-top: 14mm; }
`;

/** Prescriptions register. */
export const styleImpressionA4Paysage = `${BASE_PAPIER}
@page { size: A4 landscape; margin: 10mm; }
body { margin: 0; font: 8.5pt/1.3 Inter, Arial, sans-serif; color: #000; }
h1 { margin: 0 0 1mm; font-size: 13pt; }
.sous { margin: 0 0 3mm; color: #444; }
table { width: calc(100% - .2mm); border-collapse: collapse; }
th, td { border: 0.2mm solid #888; padding: 1mm 1.2mm; text-align: left; vertical-align: top; }
td:first-child { white-space: nowrap; }
th { background: #eee; font-size: 7.5pt; text-transform: uppercase; }
`;

/**
 * Lets the caller decide on currency, time zone and language of dates, and lets tests pass a plain
 * function.
 */
type Formater<T> = (valeur: T) => string;

/**
 * The text is escaped but the class goes in as it is, so classe must stay a fixed word from this
 * code. An empty class leaves out the attribute.
 */
const cellule = (texte: string, classe = "") => `<td${classe && ` class="${classe}"`}>${h(texte)}</td>`;

interface Bordereau {
  etablissement: string;
  assureur: string;
  periode: string;
  lignes: readonly LigneBordereau[];
}

/** What an insurer owes for a month: one row for each purchase it covers. */
export function htmlBordereauTiersPayant(
  { etablissement, assureur, periode, lignes }: Bordereau,
  montant: Formater<number>,
  date: Formater<Instant>,
): string {
  // The titles from rank 5 on are aligned right, over the three figures of each row. A column
  // added before them shifts that limit.
  const titres = [
    traduire("Date"),
    traduire("Ticket"),
    traduire("Assuré"),
    traduire("N° de carte"),
    traduire("Employeur"),
    traduire("Montant"),
    traduire("Taux"),
    traduire("Part assureur"),
  ].map((titre, i) => `<th${i > 4 ? ' class="r"' : ""}>${h(titre)}</th>`);
  const rangs = lignes.map((ligne) => {
    // The row's date is renamed because date is already the formatting function here.
    const { date: le, ticket = "", assure, carte = "", employeur = "", base, taux, part } = ligne;
    // The arrow passes the text alone. Giving cellule directly to map would hand it the rank as
    // its class.
    const textes = [date(le), ticket, assure, carte, employeur].map((texte) => cellule(texte));
    // Without a rate there is no purchase to show, so base and rate stay blank, but the insurer's
    // part is printed and still counts in the total.
    const chiffres = [taux ? montant(base) : "", taux ? formaterPourcentage(taux) : "", montant(part)].map(
      (texte) => cellule(texte, "r"),
    );
    return `<tr>${[...textes, ...chiffres].join("")}</tr>`;
  });
  // Added from the numbers, not the printed amounts. Credit notes have a negative part and so
  // lower the total, though each counts as a row in the label.
  const total = sommeDe(lignes, ({ part }) => part);
  const libelleTotal = traduire("Total dû ({n} ventes)", { n: lignes.length });
  // The total's label spans seven columns and its amount fills the eighth; the span must follow
  // the number of titles. The colspan also exempts it from the no-wrap rule of the style.
  return [
    `<h1>${h(traduire("Bordereau de tiers payant"))}</h1>`,
    `<p class="sous">${h(`${etablissement} → ${assureur} · ${periode}`)}</p>`,
    `<table><thead><tr>${titres.join("")}</tr></thead><tbody>${rangs.join("")}`,
    `<tr class="total"><td colspan="7">${h(libelleTotal)}</td>${cellule(montant(total), "r")}</tr>`,
    "</tbody></table>",
    `<div class="signature"><span>${h(traduire("Cachet et signature de l’établissement"))}</span>`,
    `<span>${h(traduire("Reçu par l’assureur le"))}</span></div>`,
  ].join("");
}

/** A prescription with the name of who delivered it. */
export type OrdonnanceInscrite = Ordonnance & { pharmacien: string };

/**
 * Compared with undefined, so that a baby of age 0 gets its age printed. A missing age gives
 * false, which joindre leaves out.
 */
const textePatient = ({ nom, age, telephone }: Ordonnance["patient"]) =>
  joindre(nom, age !== undefined && traduire("{n} ans¦âge", { n: age }), telephone);

/**
 * A missing or unknown liste finds no label, and the brackets go with it: "2 × Codéine (Liste I)"
 * but "1 × Autre".
 */
const texteMedicament = ({ qte, nom, liste }: Ordonnance["lignes"][number]) => {
  const libelle = LISTES_MEDICAMENTS[liste as ListeMedicament];
  return `${qte} × ${nom}${libelle ? ` (${libelle})` : ""}`;
};

/** The register of prescriptions, in the order given. */
export function htmlOrdonnancier(
  registre: { etablissement: string; periode: string; ordonnances: readonly OrdonnanceInscrite[] },
  date: Formater<Instant>,
): string {
  // Seven titles for the seven texts of each row below, in the same order.
  const titres = [
    traduire("N°"),
    traduire("Délivré le"),
    traduire("Prescripteur"),
    traduire("Patient"),
    traduire("Ordonnance du"),
    traduire("Médicaments délivrés"),
    traduire("Pharmacien"),
  ].map((titre) => `<th>${h(titre)}</th>`);
  const rangs = registre.ordonnances.map((ordonnance) => {
    const { numero, creeLe, prescripteur, patient, dateOrdonnance, lignes, pharmacien } = ordonnance;
    // dateOrdonnance is a day without a time. It is set at noon before formatting, so that a time
    // zone shift of a few hours does not print the day before or after. An empty one stays an
    // empty cell.
    const textes = [
      numero,
      date(creeLe),
      prescripteur,
      textePatient(patient),
      dateOrdonnance && date(dateAMidi(dateOrdonnance)),
      lignes.map(texteMedicament).join(traduire(" ; ")),
      pharmacien,
    ];
    return `<tr>${textes.map((texte) => cellule(texte)).join("")}</tr>`;
  });
  return [
    `<h1>${h(traduire("Ordonnancier"))}</h1>`,
    `<p class="sous">${h(`${registre.etablissement} · ${registre.periode}`)}</p>`,
    `<table><thead><tr>${titres.join("")}</tr></thead><tbody>${rangs.join("")}</tbody></table>`,
  ].join("");
}
