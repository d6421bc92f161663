import type { ClotureJournee, RapportZ } from "@/core/data/documents/caisse";
import { heureLocaleVersIso } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { fluxStockPeriode } from "@/domain/stock/fluxStock";
import { calculerStock } from "@/domain/stock/niveaux";
import { chiffresJournee, lignesCloture } from "@/domain/till/clotureJournee";
import { calculerRapportZ, idRapportZ, resumeAdditionsOuvertes } from "@/domain/till/rapportZ";
import type { Chronique } from "./chronique";
import { PREMIER_JOUR } from "./recit";

/** The Z report of each past day, then its closing in the accounts, the next morning. */
export function cloturesJourneeDemo(chronique: Chronique): void {
  const { parametres, metier } = chronique.catalogue;
  const fiscalite = { tva: false, taux: 19.25, ...parametres.fiscalite };
  const moyens = moyensPaiement(parametres.tresorerie);
  const [, fermeture] = metier.activite.horaires;
  const { gerant } = chronique;
  for (let jour = PREMIER_JOUR; jour > 0; jour--) {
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
    const { numero, ventes } = chiffres;
    chronique.noter<RapportZ>("rapport_z", idRapportZ(numero).slice("rapport_z:".length), le, {
      ...chiffres,
      jour: chronique.jour(jour),
      parId: gerant,
    });
    chronique.journal(le, gerant, "rapport_z", `Z ${numero} · ${formaterMontant(ventes.ttc)}`);

    // The accounts close a day once it is over, which yesterday is not before 6 in the morning.
    const cloture = chronique.apres(fin, 7_800);
    if (Date.parse(cloture) > chronique.maintenant) continue;
    const stock = fluxStockPeriode(donnees, debut, fin, calculerStock(donnees)).valeurs;
    const lignes = lignesDuJour(chiffresJournee(donnees, debut, fin, moyens));
    cloturer(chronique, jour, cloture, { fin, stock }, lignes);
  }
}

type Chiffres = ReturnType<typeof chiffresJournee>;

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
  le: string,
  journee: Pick<ClotureJournee, "fin" | "stock">,
  { chiffres, canaux }: ReturnType<typeof lignesDuJour>,
) {
  const { ttc, ardoises, encaisse } = chiffres.ventes;
  const parId = chronique.gerant;
  const date = chronique.jour(jour);
  chronique.noter<ClotureJournee>("cloture_journee", date, le, {
    ...journee,
    jour: date,
    canaux,
    ventes: { ttc, ardoises, encaisse },
    sessions: chiffres.sessions.length,
    parId,
  });
  chronique.journal(le, parId, "journee.cloture", `${date} · ${chiffres.especes.ecartCaisses} F`);
}
