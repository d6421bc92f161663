import { sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { Chronique } from "./chronique";
import { remplirPanier } from "./sectors/activitesDemo";
import { servirLignes } from "./tablesDemo";

/** Days on which a sale was corrected at the till. */
const CORRECTIONS: Readonly<Record<number, string>> = {
  9: "Geste commercial",
  4: "Emballage abîmé",
  1: "Client fidèle",
  0: "Geste commercial",
};

/** What a manager hears of: an article cancelled, a discount, a drawer opened without a sale. */
export function incidentsDemo(chronique: Chronique): void {
  const [ouverture] = chronique.catalogue.metier.activite.horaires;
  for (const [jour, motif] of Object.entries(CORRECTIONS))
    chronique.prevoir(chronique.instant(Number(jour), ouverture + 97), (le) =>
      corriger(chronique, le, motif),
    );
  for (const jour of [8, 1])
    chronique.prevoir(chronique.instant(jour, ouverture + 165), (le) =>
      chronique.journal(le, chronique.caissier, "caisse.tiroir", "Monnaie pour un client"),
    );
}

function corriger(chronique: Chronique, le: string, motif: string) {
  const articles = remplirPanier(chronique, le);
  const note = chronique.commander(le, { cle: chronique.cle().slice("demo-".length), articles });
  const double = articles.find(({ series, formule }) => !series && !formule);
  const [enTrop] = double
    ? chronique.ajouter(note, chronique.apres(le, 40), [double], chronique.caissier)
    : [];
  if (enTrop) chronique.annuler(note, enTrop, chronique.apres(le, 60), "Saisi deux fois");
  if (chronique.catalogue.parametres.modules?.includes("restauration"))
    servirLignes(chronique, note.lignes, chronique.tirer);
  const remise = Math.ceil((sommeDe(note.lignes, montantLigne) * 0.15) / 50) * 50;
  if (remise) chronique.remettre(note, chronique.apres(le, 90), remise, motif);
  const paye = chronique.apres(le, 1_500);
  chronique.encaisser(note, paye);
  chronique.solder(note, chronique.apres(paye, 1));
}
