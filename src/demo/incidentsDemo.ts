/*
 * Adds to the history a handful of sales that went wrong and two openings of the drawer.
 * `incidentsDemo` only foresees them, so it has to run before the queue is played. When its turn
 * comes, `corriger` makes up a whole sale around the correction and foresees the payment in its
 * turn.
 */
import { entree } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { Chronique } from "./chronique";
import { remplirPanier } from "./sectors/activitesDemo";
import { servirLignes } from "./tablesDemo";

interface Correction {
  /**
   * Days before the installation, 0 being the day itself.
   */
  jour: number;
  /** Minutes after the opening. */
  minute: number;
  /** Why an article was cancelled, and what was taken off the rest. */
  annulation?: string;
  remise?: string;
}

const CORRECTIONS: readonly Correction[] = [
  { jour: 11, minute: 260, annulation: "Le client a changé d’avis" },
  { jour: 9, minute: 215, remise: "Geste commercial" },
  { jour: 4, minute: 340, annulation: "Erreur de saisie" },
  { jour: 1, minute: 150, annulation: "Le client a changé d’avis", remise: "Client fidèle" },
  { jour: 0, minute: 97, annulation: "Saisi deux fois", remise: "Geste commercial" },
];

/**
 * Seconds that a corrected sale needs from order to payment, 25 minutes in all; the payment comes
 * 10 seconds before the end.
 */
const DUREE_VENTE = 1_500;

/** What a manager hears of: articles cancelled, discounts, a drawer opened without a sale. */
export function incidentsDemo(chronique: Chronique): void {
  const [ouverture] = chronique.catalogue.metier.activite.horaires;
  for (const correction of CORRECTIONS) {
    const debut = chronique.instant(correction.jour, ouverture + correction.minute);
    // A sale that could not be paid before now is left out, or its note would stay open. With an
    // opening at minute 420, the one of day 0 starts at 517 (08:37 UTC) and is told only after
    // 09:02.
    if (Date.parse(debut) + DUREE_VENTE * 1_000 < chronique.maintenant)
      chronique.prevoir(debut, (le) => corriger(chronique, le, correction));
  }
  for (const jour of [8, 1])
    chronique.prevoir(chronique.instant(jour, ouverture + 165), (le) =>
      chronique.journal(le, entree(chronique.caissier, "caisse.tiroir", "Monnaie pour un client")),
    );
}

function corriger(chronique: Chronique, le: string, { annulation, remise }: Correction) {
  const articles = remplirPanier(chronique, le);
  // `cle()` gives "demo-12", for example, and the note takes "12" as its key.
  const note = chronique.commander(le, { cle: chronique.cle().slice("demo-".length), articles });
  // The article entered twice is the first one that has neither `series` nor `formule`. Without
  // such an article nothing is added, and so nothing is cancelled either.
  const double = annulation && articles.find(({ series, formule }) => !series && !formule);
  const [enTrop] = double
    ? chronique.ajouter(note, chronique.apres(le, 40), [double], chronique.caissier)
    : [];
  if (enTrop && annulation) chronique.annuler(note, enTrop, chronique.apres(le, 60), annulation);
  servirLignes(chronique, note.lignes, chronique.tirer);
  // 15% of the lines as they stand after the cancellation, rounded up to a multiple of 50: 4,300
  // gives 645, then 650.
  const montant = Math.ceil((sommeDe(note.lignes, montantLigne) * 0.15) / 50) * 50;
  if (remise) chronique.remettre(note, chronique.apres(le, 90), montant, remise);
  // Foreseen while the queue is being played: it still gets its turn, since `derouler` looks for
  // the earliest event again after each one.
  chronique.prevoir(chronique.apres(le, DUREE_VENTE - 10), (paye) => {
    chronique.encaisser(note, paye);
    chronique.solder(note, chronique.apres(paye, 1));
  });
}
