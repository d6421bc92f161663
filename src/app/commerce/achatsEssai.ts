/** For tests: what a shop asks for, receives, pays and sends back. */

import { nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { jourCourant } from "@/core/settings/dates";
import { facturer, livraisonsDe } from "@/dialogs/purchasing/factureSaisie";
import { bonsAttendus, lignesRecues, valeursReception } from "@/dialogs/purchasing/receptionSaisie";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { depensesValideesAPayer, etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import {
  rendreAuFournisseur,
  verifierRetourFournisseur,
} from "@/screens/purchasing/returns/retourFournisseur";
import { creerBonCommande, marquerBonEnvoye } from "@/writers/purchasing/bonsCommande";
import { enregistrerFactureFournisseur, reglerFournisseur } from "@/writers/purchasing/comptesFournisseurs";
import {
  creerDemandeAchat,
  deciderDemandeAchat,
  payerDepenseDemandee,
} from "@/writers/purchasing/demandesAchat";
import { enregistrerReception } from "@/writers/purchasing/receptions";
import { ARTICLES, type CommerceEssai, PRIX } from "./commerceEssai";

/**
 * The five gestures share the state of `commerce`. Each looks in the lists for something to do,
 * returns without writing when there is nothing, and awaits its write through `presser`. Only
 * after that does it enter what moved, by `especes`, `virer` or `bouger`, so that these totals
 * follow what was written.
 */
export function achatsEssai(commerce: CommerceEssai) {
  const { tirer, parmi, suivant, presser, lire, caisse, tiroir, rayon, numeros, bouger } = commerce;
  const { especes, virer, qui } = commerce;

  async function depenser(): Promise<void> {
    const aPayer = parmi(depensesValideesAPayer(etatsDemandesAchat(lire())));
    const session = caisse();
    // The drawer has to hold the whole expense; with exactly 1,500 in it, an expense of 1,500 is
    // still paid.
    if (!aPayer || !session || tiroir() < aPayer.montant) return;
    await presser("mouvement_caisse", () => payerDepenseDemandee(aPayer, session._id, qui(), ""));
    especes(-aPayer.montant);
  }

  /** What the day needs: goods are ordered, and expenses approved, that any till may pay. */
  async function prevoir(): Promise<void> {
    for (const motif of ["Gaz", "Glace"]) {
      // Drawn outside the closure, so the creation and the decision below name the same request,
      // and running the closure again would not make a second one.
      const _id = tirerId("demande_achat");
      const demande = { nature: "depense", montant: 1_500, motif } as const;
      await presser("demande_achat", () => creerDemandeAchat(demande, qui(), _id));
      await presser("demande_achat_decision", () => deciderDemandeAchat({ _id }, "validee", qui()));
      const bon = tirerId("bon");
      // Four pieces at least are ordered of each article, so a draw of 3 gives 7. The cost is a
      // third of the selling price, not rounded.
      const lignes = ARTICLES.map((nom) => ({
        articleId: `article:${nom}`,
        quantite: 4 + tirer(9),
        cout: PRIX[nom] / 3,
      }));
      await presser("bon", () => creerBonCommande({ fournisseur: "Dépôt", lignes }, qui(), bon));
      await presser("bon_envoi", () => marquerBonEnvoye({ _id: bon, numero: "" }, "autre", qui()));
    }
  }

  async function recevoir(): Promise<void> {
    const bon = parmi(bonsAttendus(lire()));
    if (!bon) return;
    // Deliveries differ from their order: for 6 ordered, a draw of 0 gives 4 and a draw of 4 gives
    // 8. A line without a quantity counts as 1 and may fall to -1, which is why the result goes
    // through `lignesRecues` and may end up empty.
    const lignes = valeursReception(bon).lignes.map((ligne) => ({
      ...ligne,
      quantite: (ligne.quantite ?? 1) + tirer(5) - 2,
      series: [`SN${suivant().toUpperCase()}`],
    }));
    const recues = lignesRecues(lignes).map(({ mouvement }) => mouvement);
    if (!recues.length) return;
    const cle = nouvelId();
    // The supplier of the orders in another spelling; the settlement below uses a third one, and
    // no step here brings them together.
    const reception = { lignes: recues, fournisseur: " dépôt ", bonId: bon.bon._id };
    await presser("mouvement", () => enregistrerReception(reception, [], qui(), cle));
    // Counts `recues`, the lines that were written, and not `lignes`, which may hold more.
    for (const { articleId, quantite, series } of recues) bouger(articleId, quantite, series);
  }

  // One call does one thing: as long as a delivery can be picked it is invoiced, and a payment is
  // made only when there is none.
  async function payerFournisseur(): Promise<void> {
    const cle = nouvelId();
    const livraison = parmi(livraisonsDe("Dépôt"));
    if (livraison) {
      const { montant, receptionId } = facturer(livraison.mouvement._id);
      const facture = { fournisseur: "Dépôt", montant, date: jourCourant(), receptionId };
      await presser("facture_fournisseur", () => enregistrerFactureFournisseur(facture, qui(), cle));
      return;
    }
    const session = caisse();
    const [compte] = comptesFournisseurs(lire(), jourCourant());
    const mode = parmi(["especes", "banque"] as const) ?? "banque";
    // A third of the debt, rounded up so that small debts do end: 1,000 gives 334, and 1 gives 1.
    // Without an account it is 0, which stops the payment below.
    const montant = Math.ceil((compte?.du ?? 0) / 3);
    const reglement = { fournisseur: "DEPOT", montant, mode, reference: "" };
    // A session is needed even for a bank payment, since `tenue` carries its id; the content of
    // the drawer limits cash alone.
    if (!session || montant <= 0 || (mode === "especes" && montant > tiroir())) return;
    const tenue = { sessionId: session._id, valideParId: qui() };
    await presser("reglement_fournisseur", () => reglerFournisseur(reglement, qui(), tenue, cle));
    if (mode === "especes") especes(-reglement.montant);
    else virer(mode, -reglement.montant);
  }

  async function rendreAuDepot(): Promise<void> {
    const cle = nouvelId();
    const nom = parmi(ARTICLES) ?? "lait";
    const series = nom === "telephone" ? ([...numeros][0] ?? "") : "";
    const lignes = [{ cle: "", articleId: `article:${nom}`, quantite: 1, series }];
    const retour = { fournisseur: "Dépôt", lignes, avoir: undefined, motif: "" };
    // The check gets the same key as the write below, and a single filled field in its answer is
    // enough to give up.
    if (!rayon.get(`article:${nom}`) || Object.values(verifierRetourFournisseur(retour, cle)).some(Boolean))
      return;
    await presser("mouvement", () => rendreAuFournisseur(retour, qui(), cle));
    bouger(`article:${nom}`, -1, series ? [series] : []);
  }

  return { prevoir, recevoir, payerFournisseur, rendreAuDepot, depenser };
}
