/*
 * Plays random runs of deliveries, sales and returns of one article and checks that two histories
 * which should end alike do so. The first five checks hand `comparer` two histories built on the
 * same facts; the last opens the shop itself and balances the cost by arithmetic. `vivre` walks
 * through the facts in order and calls a hook before each one, which is where a count or a
 * transfer slips in. Writes act on stored state that is read back through `lire`, so they are
 * awaited one after another.
 */
import "@/core/data/navigateurEssai";
import { vi } from "vitest";
import type { Jour } from "@/core/data/documents/formes";
import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { jourCommercial, jourCourant } from "@/core/settings/dates";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { facturer } from "@/dialogs/purchasing/factureSaisie";
import { lireLigneReception } from "@/domain/purchasing/lignesAchat";
import { activitePeriode } from "@/domain/reports/tableauDeBord";
import { coutUnitaire, stockCourant } from "@/domain/stock/niveaux";
import { rendreAuFournisseur } from "@/screens/purchasing/returns/retourFournisseur";
import { enregistrerFactureFournisseur } from "@/writers/purchasing/comptesFournisseurs";
import { enregistrerReception } from "@/writers/purchasing/receptions";
import { enregistrerInventaire } from "@/writers/stock/inventaires";
import {
  enregistrerMouvementStock,
  mouvementConsigne,
  receptionnerTransfert,
} from "@/writers/stock/mouvements";
import {
  FACTEUR,
  faire,
  Impossible,
  lire,
  ouvrir,
  payer,
  QUI,
  rendre,
  ticketDe,
  vendre,
} from "./boutiqueEssai";
import { comparer, ecarts, liste, parmi, relation, type Tirer } from "./relationsEssai";

// Vitest hoists this call above the imports, so the modules loaded there already get the memory
// version of the bases.
vi.mock("@/core/data/bases", () => import("@/core/data/basesMemoireEssai"));

/**
 * `cout` is the cost of one piece, as the last relation multiplies it by `recu`. `revenu` brings
 * back the latest sale and does nothing before a first one.
 */
type Fait = { recu: number; cout: number } | { vendu: number } | { revenu: true };
const PAIN = "article:pain";
const etatPain = () => stockCourant(lire()).get(PAIN)!;

/**
 * With `parLot`, pieces are turned into cartons before entry: 18 pieces become 3 cartons of 6. The
 * quantity should then be a multiple of 6, while `cout` goes in unchanged either way.
 */
async function recevoir(quantite: number, cout: number, parLot = false): Promise<void> {
  const le = { ...etatPain().article, conditionnement: { nom: "Carton", quantite: 6 } };
  const saisie = { cle: "", articleId: PAIN, parLot, cout, peremption: "", lot: "", series: [] } as const;
  const { mouvement } = lireLigneReception({ ...saisie, quantite: quantite / (parLot ? 6 : 1) }, le)!;
  await faire(() => enregistrerReception({ fournisseur: "Dépôt", lignes: [mouvement] }, [], QUI, nouvelId()));
}

/** `recevant`: how goods come in; `avant`: what happens before each fact. */
async function vivre(faits: readonly Fait[], recevant = recevoir, avant = async (_rang: number) => {}) {
  let vente = "";
  for (const [rang, fait] of faits.entries()) {
    await avant(rang);
    if ("recu" in fait) await recevant(fait.recu, fait.cout);
    else if ("vendu" in fait) {
      vente = await vendre([{ quoi: "pain", qte: fait.vendu }]);
      await payer(vente);
    } else if (vente) await rendre(ticketDe(vente));
  }
}

/**
 * `recu` is a multiple of 6, so it divides into whole cartons. `rang` is drawn apart from the
 * length of the list: it may point past the last fact, and then the hook that waits for it does
 * nothing.
 */
const tirerFaits = (tirer: Tirer) => ({
  faits: liste(
    1,
    5,
    (): Fait =>
      parmi<Fait>(
        tirer,
        { recu: 6 * (1 + tirer(9)), cout: 50 * (1 + tirer(12)) * FACTEUR },
        { vendu: 1 + tirer(20) },
        { vendu: 100 },
        { revenu: true },
      ),
    tirer,
  ),
  rang: tirer(5),
});

relation("a count that finds what is there changes nothing", tirerFaits, async ({ faits, rang }) => {
  const compter = async (moment: number) => {
    const { quantite: theorique, coutMoyen } = etatPain();
    // The count repeats the expected quantity, so the gap is nil even when sales took the stock
    // below zero: −4 expected is −4 counted.
    const ligne = {
      articleId: PAIN,
      compte: theorique,
      theorique,
      cout: coutUnitaire(etatPain()),
      coutMoyen,
    };
    if (moment === rang)
      await faire(() => enregistrerInventaire({ lignes: [ligne] }, QUI, tirerId("inventaire")));
  };
  return comparer(
    () => vivre(faits, recevoir, compter),
    () => vivre(faits),
  );
});

relation("sent to another shop and back = stayed", tirerFaits, async ({ faits, rang }) => {
  const voyager = async (moment: number) => {
    // Two pieces must be there to send; otherwise the trip is skipped and both runs live the same
    // facts.
    if (moment !== rang || etatPain().quantite < 2) return;
    // Taken before the sending and used for both legs, so the two pieces come back at the unit
    // cost at which they left.
    const lignes = [{ articleId: PAIN, quantite: 2, cout: coutUnitaire(etatPain()) }];
    const [nature, lieu] = ["envoi", { nom: "Akwa" }] as const;
    await faire(() =>
      enregistrerMouvementStock({ nature, lignes, etablissement: lieu }, QUI, tirerId("mouvement")),
    );
    const transfert = { _id: `transfert_stock:${nouvelId()}`, numero: "T", lignes, depuis: lieu };
    await faire(() => receptionnerTransfert(transfert as never, lignes, undefined, QUI));
  };
  return comparer(
    () => vivre(faits, recevoir, voyager),
    () => vivre(faits),
  );
});

relation("two deliveries by the pack = one by the piece", tirerFaits, async ({ faits }) =>
  comparer(
    () =>
      vivre(faits, async (quantite, cout) => {
        // 18 pieces come in as 6 and then 12, that is one carton and two. For a delivery of 6 the
        // second part is 0 and is skipped.
        for (const part of [6, quantite - 6]) if (part > 0) await recevoir(part, cout, part % 6 === 0);
      }),
    () => vivre(faits),
  ),
);

relation("billed and sent back to the supplier = never bought", tirerFaits, async ({ faits }) =>
  comparer(
    async () => {
      for (const fait of faits) {
        if (!("recu" in fait)) continue;
        // At what the shelf is worth: the average cost stays.
        await recevoir(fait.recu, 200 * FACTEUR + (FACTEUR > 1 ? 37 : 0));
        // The invoice is drawn from the last movement written, so this must come right after the
        // delivery, before anything else is recorded.
        const { montant, numero, receptionId } = facturer(lire().mouvements.at(-1)?._id);
        const facture = { fournisseur: "Dépôt", montant, numero, receptionId, date: jourCourant() };
        await faire(() => enregistrerFactureFournisseur(facture, QUI, nouvelId()));
        const lignes = [{ cle: "", articleId: PAIN, quantite: fait.recu, series: "" }];
        const retour = { fournisseur: "Dépôt", lignes, avoir: undefined, motif: "" };
        await faire(() => rendreAuFournisseur(retour, QUI, nouvelId()));
      }
    },
    async () => {},
  ),
);

relation("the deposit of crates that leave and come back", tirerFaits, async ({ faits }) =>
  comparer(
    async () => {
      for (const fait of faits) {
        if (!("recu" in fait)) continue;
        const caisses = { lignes: [{ articleId: PAIN, quantite: fait.recu }], montant: fait.cout };
        const tiroir = { sessionId: "session:1", parId: QUI, valideParId: QUI } as const;
        // Same crates and same amount in both directions, each under a new id, so quantity and
        // deposit should cancel out.
        for (const sens of ["entree", "sortie"] as const)
          await faire(() => mouvementConsigne({ ...caisses, sens }, tiroir, nouvelId()));
      }
    },
    async () => {},
  ),
);

relation("what is left + what was sold = what was bought", tirerFaits, async ({ faits }) => {
  await ouvrir();
  const reglages = reglagesEtablissement();
  // Turnover before tax less profit leaves the cost of what was sold; adding the value on the
  // shelf gives a total that sales alone shouldn't move.
  const cout = () => {
    const periode = { du: "2027-03-30" as Jour, au: jourCommercial(), premier: undefined, maintenant: 0 };
    const { ht, benefice } = activitePeriode(
      lire(),
      { ...periode, taux: tauxTva(reglages) },
      reglages,
    ).totaux;
    return ht - benefice + etatPain().valeur;
  };
  const avant = cout();
  // Sold before it came in, it had no cost of its own yet.
  const vendable = async () => {
    if (etatPain().quantite < 0) throw new Impossible("sold more than there was");
  };
  await vivre(faits, recevoir, vendable);
  // The hook runs before the facts, so a sale that came last still has to be checked here.
  await vendable();
  // 12 pieces at 100 and 6 at 150 make 2100; what the shelf held at the start is taken out through
  // `avant`.
  const achats = sommeDe(faits, (fait) => ("recu" in fait ? fait.recu * fait.cout : 0));
  const ecart = Math.round(cout() - avant - achats);
  return ecarts({ "left + sold − bought": ecart }, {});
});
