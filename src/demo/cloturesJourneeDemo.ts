/*
 * Writes the end-of-day records of the demonstration's past days into the chronicle it is given.
 * For each day it calculates the Z report from the lists as of shortly after closing time, notes
 * it with its journal entry, then turns the same lists into the lines and stock values of the
 * day's closing. The reports go back into the chronicle that the next turn reads, so the days run
 * from the oldest to yesterday.
 */
import type { ClotureJournee, RapportZ } from "@/core/data/documents/caisse";
import { cleId } from "@/core/data/documents/commun";
import { heureLocaleVersIso } from "@/core/settings/fuseaux";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { fluxStockPeriode } from "@/domain/stock/fluxStock";
import type { EtatsStock } from "@/domain/stock/niveaux";
import { chiffresJournee, lignesCloture } from "@/domain/till/clotureJournee";
import { calculerRapportZ, idRapportZ, resumeAdditionsOuvertes } from "@/domain/till/rapportZ";
import { entreeRapportZ } from "@/writers/till/caisse";
import { entreeClotureJournee } from "@/writers/till/tresorerie";
import type { Chronique } from "./chronique";
import { PREMIER_JOUR } from "./recit";

/** No article ever changed its cost. */
const AU_COUT_DES_FICHES: EtatsStock = new Map();

/** The Z report of each past day, then the closing of its accounts the next morning. */
export function cloturesJourneeDemo(chronique: Chronique): void {
  const { parametres, metier, stocks } = chronique.catalogue;
  const articles = stocks.map(({ article }) => article);
  // The spread comes last, so the settings win and these defaults hold only for fields the
  // settings leave out.
  const fiscalite = { tva: false, taux: 19.25, ...parametres.fiscalite };
  const moyens = moyensPaiement(parametres.tresorerie);
  const [, fermeture] = metier.activite.horaires;
  const { gerant } = chronique;
  for (let jour = PREMIER_JOUR; jour > 0; jour--) {
    // Days count backwards, so the next day is jour - 1: day 3 runs from 06:00 three days ago to
    // 06:00 two days ago, local time. Sales after midnight thus stay with the evening before.
    const [debut, fin] = [jour, jour - 1].map((un) =>
      heureLocaleVersIso(chronique.jour(un), "06:00", parametres.parametres?.fuseau ?? "Africa/Douala"),
    ) as [string, string];
    const le = chronique.instant(jour, fermeture + 4);
    const donnees = chronique.listes(le);
    const chiffres = calculerRapportZ(donnees, {
      maintenant: le,
      debutService: debut,
      fiscalite,
      ouvertes: resumeAdditionsOuvertes(donnees),
    });
    const { numero } = chiffres;
    chronique.noter<RapportZ>("rapport_z", cleId(idRapportZ(numero)), le, {
      ...chiffres,
      jour: chronique.jour(jour),
      parId: gerant,
    });
    chronique.journal(le, entreeRapportZ(chiffres, gerant));

    // Yesterday is left to close by whoever tries it.
    if (jour === 1) return;
    const stock = fluxStockPeriode({ ...donnees, articles }, { debut, fin }, AU_COUT_DES_FICHES).valeurs;
    const lignes = lignesDuJour(chiffresJournee(donnees, debut, fin, moyens));
    cloturer(chronique, jour, { fin, stock }, lignes);
  }
}

type Chiffres = ReturnType<typeof chiffresJournee>;

/**
 * A reason for the cash line is given only when the tills show a difference; a difference of zero
 * leaves the reasons empty.
 */
const lignesDuJour = (chiffres: Chiffres) => ({
  chiffres,
  canaux: lignesCloture(
    chiffres,
    {},
    chiffres.especes.ecartCaisses ? { especes: "Erreur de rendu de monnaie, vue avec la caisse" } : {},
  ),
});

function cloturer(
  chronique: Chronique,
  jour: number,
  journee: Pick<ClotureJournee, "fin" | "stock">,
  { chiffres, canaux }: ReturnType<typeof lignesDuJour>,
) {
  const { ttc, ardoises, encaisse } = chiffres.ventes;
  const le = chronique.apres(journee.fin, 7_800);
  const parId = chronique.gerant;
  const date = chronique.jour(jour);
  // The date of the closed day is the key, so a day has one closing, although the record itself is
  // dated after that day's end.
  chronique.noter<ClotureJournee>("cloture_journee", date, le, {
    ...journee,
    jour: date,
    canaux,
    ventes: { ttc, ardoises, encaisse },
    sessions: chiffres.sessions.length,
    parId,
  });
  chronique.journal(le, entreeClotureJournee({ jour: date, canaux }, parId));
}
