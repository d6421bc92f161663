/*
 * Builds the HTML body and the style of the sheet that sums up a closed day. The closing record
 * gives the heading, the channels, the stock and the note, while till sessions, points to watch
 * and cash movements come in as separate lists. The data collections are used to turn ids into
 * names and to word the points. Each block is built on its own, then empty ones are filtered out
 * and the rest joined in print order, so moving an entry of the array moves it on paper.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { ClotureJournee, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { sommeChamp } from "@/core/data/listes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterDate, formaterHeure } from "@/core/settings/dates";
import { formaterEcart, formaterMontant } from "@/core/settings/formats";
import { dateLongueCloture } from "@/core/settings/fuseaux";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { auteursVigilance, texteVigilance } from "@/domain/reports/textesVigilance";
import type { PointVigilance } from "@/domain/reports/vigilance";
import type { BilanSession } from "@/domain/till/bilanSession";
import { comptesMouvement, LIBELLES_NATURES_TRESORERIE } from "@/domain/till/mouvementsTresorerie";
import { cadreRh, enteteRh, signatureRh, styleRh, tableauRh } from "./documentRh";

/**
 * The cut keeps the first fifteen in the order received, so the caller's order decides which
 * points reach the paper.
 */
const POINTS_IMPRIMES = 15;

/** An ordinary day has room on one sheet. */
export const styleFicheCloture = (reglages: Reglages): string => `${styleRh(reglages)}
@page { margin: 10mm 12mm 9mm; }
body { font-size: 9pt; line-height: 1.35; }
h1 { margin: 3mm 0; font-size: 13pt; }
.cadre { grid-template-columns: repeat(4, 1fr); margin-bottom: 3mm; padding: 2.5mm 3mm; }
.cadre span, th { font-size: 7pt; }
table { margin-bottom: 3mm; font-size: 8.5pt; }
th, td { padding: .8mm 1.5mm; }
.signature { margin-top: 4mm; }
.trait { margin-top: 14mm; }
`;

export interface FicheCloture {
  cloture: ClotureJournee;
  /**
   * A session that is still open has no closing and no gap: its row then shows "…" for the end
   * time and "—" for the gap.
   */
  bilans: readonly BilanSession[];
  points: readonly PointVigilance[];
  /**
   * Each movement prints its reason and its supporting document together in one cell.
   */
  mouvements: readonly MouvementTresorerie[];
  /** Whoever prints it sees what the stock costs. */
  couts: boolean;
}

/** What the accountant signs: all that was known of a day when it was closed. */
export function htmlFicheCloture(
  { cloture, bilans, points, mouvements, couts }: FicheCloture,
  donnees: Collections,
  reglages: Reglages,
): string {
  // The stock and the note may be missing from a closing; their blocks then drop out of the page.
  const { jour, parId, creeLe, ventes, canaux, stock, note } = cloture;
  const nom = (id: string | undefined) => nomUtilisateur(donnees, id);
  // This is the moment the closing was recorded, printed beside the name of who did it; the day
  // being closed is `jour` and has its own cell.
  const le = formaterDate(creeLe, { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit" });
  // Blocks that don't apply come out as false, undefined or "", and the final filter removes them
  // before joining. Only the title and the note are put into tags here, so only they go through
  // `h`; table and frame cells are handed over as plain text. `droite` lists column positions
  // counted from 0. A session's gap is compared with undefined because 0 is a real result that
  // must print as an amount. The totals add signed gaps, so -500 and +500 give 0.
  return [
    enteteRh(reglages),
    `<h1>${h(traduire("CLÔTURE DE LA JOURNÉE"))}</h1>`,
    cadreRh(
      [traduire("Journée"), dateLongueCloture(jour)],
      [traduire("Clôturée par"), joindre(nom(parId), le)],
      [traduire("Ventes"), formaterMontant(ventes.ttc)],
      [traduire("Ardoises accordées"), formaterMontant(ventes.ardoises)],
    ),
    tableauRh({
      colonnes: [
        traduire("Canal"),
        traduire("Attendu"),
        traduire("Reçu"),
        traduire("Écart"),
        traduire("Justification"),
      ],
      droite: [1, 2, 3],
      lignes: canaux.map(({ canal, attendu, recu, ecart, justification = "" }) => [
        LIBELLES_CANAUX[canal],
        formaterMontant(attendu),
        formaterMontant(recu),
        formaterEcart(ecart),
        traduireStocke(justification),
      ]),
      total: [
        traduire("Total"),
        formaterMontant(sommeChamp(canaux, "attendu")),
        formaterMontant(sommeChamp(canaux, "recu")),
        formaterEcart(sommeChamp(canaux, "ecart")),
        "",
      ],
    }),
    tableauRh({
      colonnes: [traduire("Caisse"), traduire("Horaires"), traduire("Écart"), traduire("Note du caissier")],
      droite: [2],
      lignes: bilans.map(({ session, fermeture, ecart }) => [
        nom(session.caissierId),
        `${formaterHeure(session.creeLe)} → ${fermeture ? formaterHeure(fermeture.creeLe) : "…"}`,
        ecart === undefined ? "—" : formaterEcart(ecart),
        fermeture?.note ?? "",
      ]),
    }),
    couts &&
      stock &&
      cadreRh(
        [traduire("Stock consommé par les ventes"), formaterMontant(stock.vendu)],
        [traduire("Stock reçu"), formaterMontant(stock.recu)],
        [traduire("Pertes déclarées"), formaterMontant(stock.pertes)],
        [traduire("Écart d’inventaire"), formaterEcart(stock.ecartInventaire)],
      ),
    tableauRh({
      colonnes: [traduire("Contrôle¦vigilance"), traduire("Qui")],
      lignes: points
        .slice(0, POINTS_IMPRIMES)
        .map((point) => [
          joindre(formaterHeure(point.creeLe), texteVigilance(point, donnees, reglages.monnaie)),
          auteursVigilance(point, donnees),
        ]),
    }),
    tableauRh({
      colonnes: [traduire("Mouvement"), traduire("Comptes"), traduire("Justification"), traduire("Montant")],
      droite: [3],
      lignes: mouvements.map((mouvement) => [
        LIBELLES_NATURES_TRESORERIE[mouvement.nature],
        comptesMouvement(mouvement),
        joindre(mouvement.motif, mouvement.piece),
        formaterMontant(mouvement.montant),
      ]),
    }),
    note && `<p class="pied">${h(note)}</p>`,
    signatureRh(traduire("Visa du comptable"), nom(parId)),
  ]
    .filter(Boolean)
    .join("\n");
}
