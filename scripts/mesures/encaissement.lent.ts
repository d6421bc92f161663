/*
 * Times the payment dialog on a slowed processor, from its first render to its paint, then from
 * the press that pays to the paint after it closes. A cashier is connected and given an open till,
 * and the dialog's preparation gets time to finish. Each round then writes an order of its own,
 * loads it, opens the dialog on it and pays. The first round is reported apart for the opening and
 * left out of both medians.
 */
import "@/ui/theme/theme.css";
import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger, ecouterBases } from "@/core/data/magasin";
import { connecter } from "@/core/device/sessionUtilisateur";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { preparerEncaissement } from "@/dialogs/payments/preparerEncaissement";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { ouvrirCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { ouvrirSession } from "@/writers/till/caisse";
import { type MesurePage, mediane, peinture } from "./mesure";

const ESSAIS = 7;

/** A sale of ten articles: from the press that takes its payment to the dialog, and from the payment to the next sale. */
const mesurer: MesurePage = async () => {
  const { utilisateurs, produits } = donneesLocales.getState();
  const caissier = utilisateurs.find(({ role }) => role === "caissier") ?? utilisateurs[0];
  if (!caissier) throw new Error("The month has no staff");
  connecter(caissier);
  // A till session is opened only when this cashier has none, as the profile may already hold one.
  if (!sessionOuverte(donneesLocales.getState(), caissier._id))
    await ouvrirSession(caissier._id, 10_000, {}, tirerId("session"));
  // As the sale screen does while the seller is at rest.
  preparerEncaissement();
  // The call above is not awaited, so this pause gives what it started time to end before the
  // first dialog is timed.
  await new Promise((suite) => setTimeout(suite, 3_000));
  const arreter = ecouterBases();
  const racine = createRoot(document.body.appendChild(document.createElement("div")));
  const ouvertures: number[] = [];
  const ventes: number[] = [];
  for (let essai = 0; essai <= ESSAIS; essai++) {
    const commande = await ouvrirCommande("comptoir", caissier._id, 1, tirerId("commande"));
    // Ten other articles for each sale: round 2 takes those at positions 20 to 29. The eight
    // rounds need 80 products to be full.
    const articles = produits.slice(essai * 10, essai * 10 + 10).map(({ _id: produitId, nom, prix }) => ({
      produitId,
      nom,
      prix,
      qte: 1,
      station: "bar",
    }));
    await envoyerLignes(commande, articles, { parId: caissier._id, prefixe: tirerId("ligne") });
    // The order and its lines must be in the store before the dialog reads them, and loading them
    // here keeps that out of the opening time.
    await charger();

    const debut = performance.now();
    // The function given to the promise runs at once, so the dialog is rendered here and not at
    // the await below. Only onSolde resolves it: a dialog closed through onFermer would leave the
    // round waiting.
    const soldee = new Promise<number>((suite) => {
      const fermer = () => racine.render(null);
      const onSolde = () => {
        fermer();
        peinture().then(suite);
      };
      const proprietes = { commandeId: commande._id, onFermer: fermer, onSolde, ecranVente: true };
      racine.render(createElement(FenetreEncaissement, proprietes));
    });
    ouvertures.push((await peinture()) - debut);
    // Looked up after the paint, when the dialog's buttons exist. The last one has to be the
    // button that takes the payment, as its press is what leads to onSolde.
    const boutons = [...document.querySelectorAll<HTMLButtonElement>('[role="dialog"] button')];
    const valider = performance.now();
    boutons.at(-1)?.click();
    ventes.push((await soldee) - valider);
  }
  arreter();
  return [
    { quoi: "Payment dialog, first opening", valeur: ouvertures[0] ?? 0, unite: "ms", auPlus: 200 },
    { quoi: "Payment dialog", valeur: mediane(ouvertures.slice(1)), unite: "ms", auPlus: 200 },
    { quoi: "From the payment to the next sale", valeur: mediane(ventes.slice(1)), unite: "ms", auPlus: 500 },
  ];
};
export default mesurer;
