import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { creerJourDe, debutJourneeIso, type Journees } from "@/core/settings/fuseaux";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { comparerTextes } from "@/core/settings/textes";
import { coutLe, type EtatsStock, histoireStock } from "@/domain/stock/niveaux";
import { type NatureArgent, soldesDeclares } from "@/domain/till/faitsArgent";
import { argentDe, type Contexte, type Ecriture, ecrire, type Fait, soldeEcritures } from "./ecriture";
import { achats, achatsSansFournisseur, paiementsFournisseurs, transferts } from "./entries/achats";
import { ecartsCaisses, fondsCaisses, mouvementsCaisse } from "./entries/caisse";
import { reglementsClients } from "./entries/clients";
import { avancesRetenues, cautionsRetenues } from "./entries/engagements";
import { stock } from "./entries/stock";
import { ecartsJournees, fraisPaiements, mouvementsTresorerie } from "./entries/tresorerie";
import { retours, ventes } from "./entries/ventes";
import { ouvrirLivre } from "./ouverture";

/** All that makes entries; a new kind of fact is entered here. */
const FAITS: readonly Fait[] = [
  ...Object.values<Fait>({
    ventes,
    reglements: reglementsClients,
    remboursements: retours,
    frais: fraisPaiements,
    especes: mouvementsCaisse,
    fonds: fondsCaisses,
    ecartsCaisses,
    fournisseurs: paiementsFournisseurs,
    tresorerie: mouvementsTresorerie,
    ecartsJournees,
  } satisfies Record<NatureArgent, Fait>),
  achatsSansFournisseur,
  achats,
  transferts,
  cautionsRetenues,
  avancesRetenues,
  stock,
];

const SOLDES_DEPART = {
  banque: traduire("Solde de départ de la banque"),
  momo: traduire("Solde de départ du Mobile Money"),
} as const;

/** Makes the balances of the bank and of Mobile Money those that were declared for some days. */
function* ecrituresSoldes(
  ecritures: readonly Ecriture[],
  { tresorerie, premier }: Contexte,
): Generator<Ecriture> {
  for (const cle of ["banque", "momo"] as const) {
    const [compte] = argentDe(cle);
    const declares = soldesDeclares(tresorerie, cle);
    // What came before the first day isn't in the books, unless the account was followed by then.
    let depuis = premier && declares.every(({ le }) => le >= premier) ? premier : "";
    let solde = 0;
    for (const [rang, { montant, le: date }] of declares.entries()) {
      const passees = ecritures.filter((ecriture) => ecriture.date >= depuis && ecriture.date < date);
      const ecart = montant - solde - soldeEcritures(passees, compte);
      const id = rang ? `AN-${cle}-${date}` : `AN-${cle}`;
      const le = `${date}T00:00:00.000Z`;
      yield* ecrire({ id, date, le, journal: "AN", libelle: SOLDES_DEPART[cle] }, [[compte, ecart]], ["104"]);
      [depuis, solde] = [date, montant];
    }
  }
}

type ReglagesComptables = Pick<Reglages, "tresorerie"> & Journees;
interface Moment {
  aujourdhui: Jour;
  premier?: Jour;
  /** VAT, in percent. */
  taux: number;
}

export interface Livre {
  ecritures: readonly Ecriture[];
  /** What the shelves held at the same moment. */
  stock: EtatsStock;
}

/**
 * Every entry that the documents give, in order. They don't depend on a period. A year of them takes a second: it stops
 * after each, so that the screen can go on.
 */
export function* etablirLivre(
  donnees: Collections,
  reglages: ReglagesComptables,
  moment: Moment,
): Generator<undefined, Livre> {
  const stock = histoireStock(donnees);
  const contexte: Contexte = {
    ...moment,
    tresorerie: reglages.tresorerie,
    fuseau: reglages.fuseau,
    jourDe: creerJourDe(reglages),
    debutDe: (jour) => debutJourneeIso(jour, reglages),
    stock,
    cout: (articleId, instant) => coutLe(stock.etats.get(articleId), instant),
  };
  const ecritures: Ecriture[] = [];
  yield;
  for (const fait of FAITS)
    for (const ecriture of fait(donnees, contexte)) {
      if (ecriture) ecritures.push(ecriture);
      yield;
    }
  const toutes = [...ecritures, ...ecrituresSoldes(ecritures, contexte)];
  const ordonnees = [...ouvrirLivre(toutes, donnees, contexte)].sort(
    (a, b) => comparerTextes(a.date, b.date) || comparerTextes(a.le, b.le) || comparerTextes(a.id, b.id),
  );
  return { ecritures: ordonnees, stock: stock.etats };
}
