/** For tests: what the manager of a shop does besides buying and selling. */

import type { MouvementTresorerie, NatureCaisse } from "@/core/data/documents/caisse";
import { horodatage, nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { jourCommercial } from "@/core/settings/dates";
import { moisDe } from "@/core/settings/jours";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { paiesDuMois } from "@/domain/staff/paies";
import { projeterPaie, SANS_ELEMENTS } from "@/domain/staff/projeterPaie";
import { coutUnitaire, stockCourant } from "@/domain/stock/niveaux";
import { enregistrerPaie, verserSalaire } from "@/writers/staff/paies";
import { embaucherEmploye } from "@/writers/staff/personnel";
import { enregistrerInventaire, enregistrerStockInitial } from "@/writers/stock/inventaires";
import {
  type ChampsMouvement,
  enregistrerMouvementStock,
  receptionnerTransfert,
} from "@/writers/stock/mouvements";
import { mouvementCaisse } from "@/writers/till/caisse";
import { enregistrerMouvementTresorerie } from "@/writers/till/tresorerie";
import type { CommerceEssai } from "./commerceEssai";

/** Articles without a serial number: a piece may go without a word. */
const EN_VRAC = ["article:biere", "article:lait", "article:ciment"];
/**
 * A fixed id, given at hiring, by which fiche finds him again.
 */
const EMPLOYE = "employe:paul";

/**
 * passerEspeces compares the reason with this text to know that the cash reached the bank. The
 * other "depot" leaves the drawer without crediting any account.
 */
const DEPOT = "Dépôt en banque";
const SORTIES: readonly (readonly [NatureCaisse, string])[] = [
  ["depot", "Remise au coffre"],
  ["depot", DEPOT],
  ["depense", "Gaz"],
  ["achat", "Courses au marché"],
  ["pourboire", ""],
  ["autre", "?"],
];
const ENTREES: readonly NatureCaisse[] = ["apport", "appoint", "caution", "consigne", "autre"];

/**
 * A side that is missing is money that comes from outside the accounts or leaves them: fees only
 * have `de`, a contribution only `vers`.
 */
const TRESORERIE: readonly Pick<MouvementTresorerie, "nature" | "de" | "vers">[] = [
  { nature: "virement", de: "banque", vers: "mtn" },
  { nature: "frais", de: "orange" },
  { nature: "depense", de: "banque" },
  { nature: "apport", vers: "banque" },
  { nature: "apport", vers: "especes" },
];

/**
 * Beside the documents that the writers store, the shop keeps its own tally: `especes` for the
 * drawer, `virer` for the accounts, `bouger` and `rayon` for the shelves. An act that writes must
 * move the tally by the same amount, or the two drift apart. Here the tally mostly moves after the
 * press, so a press that throws leaves it as it was.
 */
export function gestionEssai(commerce: CommerceEssai) {
  const { tirer, parmi, presser, lire, qui, caisse, tiroir, especes, virer, rayon, bouger } = commerce;

  /** What the shop starts with. */
  async function installer(): Promise<void> {
    const contrat = { type: "cdi", debut: "2027-01-01" } as const;
    const salaire = { montant: 60_000, periode: "mois" } as const;
    await embaucherEmploye({ nom: "Paul", poste: "Vendeur", contrat, salaire }, qui(), EMPLOYE);
    // The counts are drawn once and used twice, for the opening stock and for the shelves. A draw
    // of 4 gives 9 pieces at 300 each.
    const lignes = EN_VRAC.map((articleId) => ({ articleId, compte: 5 + tirer(9), cout: 300 }));
    const id = tirerId("inventaire");
    await presser("inventaire", () => enregistrerStockInitial(lignes, qui(), id));
    for (const { articleId, compte } of lignes) bouger(articleId, compte);
  }

  /** Counts the shelves, of which somebody has taken a piece here and there. Nothing that was sold may come back later. */
  async function compter(): Promise<void> {
    // Read before any piece is taken: this is what the books expect, while `rayon` tells what is
    // really there.
    const etats = stockCourant(lire());
    const lignes = EN_VRAC.map((articleId) => {
      // Must come before `compte` is read below, so that the missing piece shows up in the count.
      // With 8 in the books and on the shelf, and one taken, the line says 7 counted for 8
      // expected. An empty shelf loses nothing.
      if (rayon.get(articleId)) bouger(articleId, -tirer(2));
      const etat = etats.get(articleId);
      const couts = { cout: coutUnitaire(etat), coutMoyen: etat?.coutMoyen };
      return { articleId, compte: rayon.get(articleId) ?? 0, theorique: etat?.quantite ?? 0, ...couts };
    });
    const id = tirerId("inventaire");
    await presser("inventaire", () => enregistrerInventaire({ lignes }, qui(), id));
  }

  /** Goods go to another shop, or come from it. */
  async function echanger(): Promise<void> {
    const articleId = parmi(EN_VRAC) ?? "";
    const cout = 200 + tirer(300);
    const cle = nouvelId();
    // One way or the other by chance. Goods that arrive need no condition; a piece leaves only if
    // the shelf has one, otherwise nothing happens.
    if (tirer(2)) {
      const lignes = [{ articleId, quantite: 3, cout }];
      const transfert = { _id: `transfert_stock:${cle}`, numero: "T", lignes, depuis: { nom: "Akwa" } };
      // The same lines serve as what was sent and what was received, so nothing is missing on
      // arrival. The transfer holds just the fields given above, and `as never` silences the
      // compiler: should the writer come to need another field, only a run would tell.
      await presser("mouvement", () => receptionnerTransfert(transfert as never, lignes, undefined, qui()));
      bouger(articleId, 3);
    } else if (rayon.get(articleId)) {
      const envoi: ChampsMouvement = {
        nature: "envoi",
        lignes: [{ articleId, quantite: 1, cout }],
        etablissement: { nom: "Akwa" },
      };
      await presser("mouvement", () => enregistrerMouvementStock(envoi, qui(), `mouvement:${cle}`));
      bouger(articleId, -1);
    }
  }

  // The person at the device both enters the movement and approves it. A function, because the
  // person changes with the device.
  const tiroirDe = (session: { _id: string }) => ({
    sessionId: session._id,
    parId: qui(),
    valideParId: qui(),
  });

  /** Cash that the drawer gives or gets for something else than a sale. */
  async function passerEspeces(): Promise<void> {
    const session = caisse();
    if (!session) return;
    const montant = 500 + tirer(5_000);
    // Cash goes out only if the drawer holds more than the amount, and even then not each time.
    // With 2 500 in the drawer, an amount of 3 000 always comes in, so the drawer can't go below
    // zero.
    const sens = tiroir() > montant && tirer(3) ? "sortie" : "entree";
    const [nature, motif] =
      sens === "sortie" ? (parmi(SORTIES) ?? ["autre", ""]) : [parmi(ENTREES) ?? "autre", "Monnaie"];
    const id = tirerId("mouvement_caisse");
    const mouvement = { ...tiroirDe(session), sens, nature, montant, motif } as const;
    await presser("mouvement_caisse", () => mouvementCaisse(mouvement, id));
    especes(sens === "sortie" ? -montant : montant);
    // A deposit of 2 000 moves twice: 2 000 out of the drawer above, 2 000 into the bank here.
    if (motif === DEPOT) virer("banque", montant);
  }

  async function bougerTresorerie(): Promise<void> {
    const id = tirerId("mouvement_tresorerie");
    const mouvement = {
      jour: jourCommercial(),
      le: horodatage(),
      montant: 100 + tirer(900),
      motif: "Banque",
    };
    // Spread last into the movement, it brings the nature and the accounts.
    const sens = parmi(TRESORERIE) ?? { nature: "frais" };
    await presser("mouvement_tresorerie", () =>
      enregistrerMouvementTresorerie({ ...mouvement, ...sens }, qui(), id),
    );
    // Both sides are called whatever the nature, with undefined for a side that the movement
    // lacks. A transfer of 300 takes 300 from the bank and gives 300 to mtn.
    virer(sens.de, -mouvement.montant);
    virer(sens.vers, mouvement.montant);
  }

  const fiche = () => fichesEmployes(lire()).get(EMPLOYE);

  /** An advance, or the month's salary less those that were given. */
  async function payerEmploye(): Promise<void> {
    const [session, employe] = [caisse(), fiche()];
    const mois = moisDe(jourCommercial());
    // Once the month has a pay, neither an advance nor a second pay follows: an advance given
    // later would no longer be deducted from it.
    if (!session || !employe || paiesDuMois(lire(), mois).size) return;
    if (tirer(3)) {
      // The advance is a fixed 4 000 that the drawer must cover; otherwise the gesture ends
      // without turning to the salary.
      if (tiroir() < 4_000) return;
      const id = tirerId("mouvement_caisse");
      const avance = { sens: "sortie", nature: "avance", montant: 4_000, motif: "Avance" } as const;
      const pour = { ...tiroirDe(session), employeId: employe.id };
      await presser("mouvement_caisse", () => mouvementCaisse({ ...avance, ...pour }, id));
      especes(-4_000);
      return;
    }
    const contexte = { ...reglagesEtablissement(), maintenant: horodatage() };
    // Projected from the lists as they stand now, so that the advances already given this month
    // count.
    const { ligne } = projeterPaie(lire(), employe, { mois, elements: SANS_ELEMENTS }, contexte);
    const cle = nouvelId();
    const paie = await presser("paie", () => enregistrerPaie(ligne, employe.nom, qui(), cle));
    // Without a stored pay there is nothing to settle, and the drawer must not move.
    if (!paie) return;
    // Decided once, before paying, so that the mode written and the cash taken agree. With a net
    // of 52 000 and 30 000 in the drawer, all of it goes by transfer; it is never split.
    const enEspeces = tiroir() >= ligne.net;
    const versement = enEspeces
      ? ({ mode: "especes", caisse: tiroirDe(session) } as const)
      : ({ mode: "virement" } as const);
    await presser("paie_reglement", () => verserSalaire(paie, employe.nom, versement, qui()));
    // What the bank pays of it is for the accountant to enter.
    if (enEspeces) especes(-ligne.net);
  }

  return { installer, compter, echanger, passerEspeces, bougerTresorerie, payerEmploye };
}
