/*
 * Composes the text of the summary as lines joined by line breaks: a title between asterisks,
 * which WhatsApp shows in bold, the day, the totals, a blank line, then the points one by one.
 * Totals cover all the points received, while the lines stop at a fixed number.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { formaterJour } from "@/core/settings/fuseaux";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { auteursVigilance, texteVigilance } from "@/domain/reports/textesVigilance";
import { montantEnJeu, type PointVigilance } from "@/domain/reports/vigilance";

/**
 * Limits the lines and not the totals: with 20 points, 15 are written out, the first in the order
 * received, and the counts still add up to 20.
 */
const POINTS_ENVOYES = 15;

/** The message that tells the owner how the day went, of the points that deserve a word. */
export function resumeVigilance(
  points: readonly PointVigilance[],
  jour: Jour,
  donnees: Collections,
  { nom, monnaie }: Pick<Reglages, "nom" | "monnaie">,
): string {
  // The rest is counted as alerts and marked in orange, so the caller must leave out mere
  // information beforehand, as PointsDuJour does.
  const graves = points.filter(({ gravite }) => gravite === "danger").length;
  return [
    `*${traduire("Vigilance")} · ${nom}*`,
    traduire("Journée du {date}", {
      date: formaterJour(jour, { weekday: "long", day: "numeric", month: "long" }),
    }),
    [
      traduirePluriel(graves, "{n} point grave", "{n} points graves"),
      traduirePluriel(points.length - graves, "{n} alerte", "{n} alertes"),
      traduire("{montant} en jeu", { montant: formaterMontant(montantEnJeu(points)) }),
    ].join(", "),
    "",
    ...points
      .slice(0, POINTS_ENVOYES)
      .map(
        (point) =>
          `${point.gravite === "danger" ? "🔴" : "🟠"} ${formaterHeure(point.creeLe)} ${texteVigilance(point, donnees, monnaie)} — ${auteursVigilance(point, donnees)}`,
      ),
  ].join("\n");
}
