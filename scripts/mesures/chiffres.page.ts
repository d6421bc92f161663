/*
 * Writes a sale into the month, then times the functions behind the application's figures, one
 * after another, on the data loaded afterwards. A table of named calculations gives both the work
 * and the labels. A round goes from the state before the sale, through the write and the reload,
 * to the calculations on the new state. Round 0 stands for the opening, and thirty more give the
 * medians after a sale. One stock level is compared before and after, to prove that the sale
 * reached the figures.
 */
import { type DonneesLocales, donneesLocales } from "@/core/data/donneesLocales";
import { ecrireDocuments, tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { debutJourneeCommerciale, finJourneeCommerciale, jourCommercial } from "@/core/settings/dates";
import { decalerJour } from "@/core/settings/jours";
import { deviseEtablissement, reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { comptesClients } from "@/domain/customers/comptesClients";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { rapportClotureJour } from "@/domain/reports/rapportCloture";
import { resumeJournee } from "@/domain/reports/resumeJournee";
import { activitePeriode, stockASurveiller } from "@/domain/reports/tableauDeBord";
import { creancesCourantes } from "@/domain/reports/tresorerie";
import { pointsVigilance } from "@/domain/reports/vigilance";
import { statistiquesStations } from "@/domain/service/quarts";
import { stockCourant } from "@/domain/stock/niveaux";
import { bilanSession, fermetureDe } from "@/domain/till/bilanSession";
import { soldesComptes } from "@/domain/till/soldes";
import { chiffresAFiger } from "@/screens/accounting/closing/journeeVue";
import { type Figure, type MesurePage, mediane } from "./mesure";

const ESSAIS = 30;
/**
 * Read once, so the dashboard receives the same instant in all rounds and its input changes
 * through the data alone.
 */
const OUVERTURE = Date.now();

/**
 * A pair rather than an object, so that it can be spread as the start and end arguments of the
 * reports. jourEnCours gives the same bounds by name to the functions that take an object.
 */
const bornesJour = (): [string, string] => {
  const jour = jourCommercial();
  return [debutJourneeCommerciale(jour).toISOString(), finJourneeCommerciale(jour).toISOString()];
};

const jourEnCours = () => {
  const [debut, fin] = bornesJour();
  return { debut, fin };
};

/**
 * The keys become the labels of the figures, and the entries run in this order in each round. The
 * order counts when comparing them: "what runs out" calls stockCourant again on the data that
 * "stock levels" was just timed on.
 */
const CHIFFRES: Record<string, (donnees: DonneesLocales) => unknown> = {
  "stock levels": stockCourant,
  "open bills": (donnees) => additionsEnCours(donnees).map(({ _id }) => totauxCommande(donnees, _id)),
  "open tills": (donnees) =>
    donnees.sessions
      .filter(({ _id }) => !fermetureDe(donnees, _id))
      .map((session) => bilanSession(donnees, session)),
  "customer accounts": comptesClients,
  "summary of the day": (donnees) => resumeJournee(donnees, ...bornesJour()),
  "closing report of the day": (donnees) =>
    rapportClotureJour(donnees, ...bornesJour(), reglagesEtablissement()),
  "dashboard of the month": (donnees) => {
    const jour = jourCommercial();
    const reglages = reglagesEtablissement();
    return activitePeriode(
      donnees,
      { du: decalerJour(jour, -14), au: jour, premier: undefined, maintenant: OUVERTURE, taux: 0 },
      reglages,
    );
  },
  "what runs out": (donnees) => stockASurveiller(stockCourant(donnees)),
  "balances and debts": (donnees) => [
    soldesComptes(donnees, reglagesEtablissement(), undefined),
    creancesCourantes(donnees, jourCommercial(), reglagesEtablissement().fuseau),
    comptesFournisseurs(donnees, jourCommercial()),
  ],
  "control points of the day": (donnees) => pointsVigilance(donnees, jourEnCours(), deviseEtablissement()),
  "closing of the day": (donnees) => chiffresAFiger(donnees, jourCommercial()),
  "production of the day": (donnees) =>
    statistiquesStations(donnees, { ...jourEnCours(), maintenant: new Date().toISOString() }),
};

/** What a sale costs before every figure on the screens is right again. */
const mesurer: MesurePage = async () => {
  const temps = new Map(Object.keys(CHIFFRES).map((nom) => [nom, [] as number[]]));
  const totaux: number[] = [];
  // The bound is included: 31 rounds, of which round 0 is set apart and 30 are left for the
  // medians.
  for (let essai = 0; essai <= ESSAIS; essai++) {
    const avant = donneesLocales.getState();
    const commande = additionsEnCours(avant)[0];
    // The article must have a composition: its ingredients are what the sale takes out of stock,
    // and the check at the end of the round relies on one of them.
    const produit = avant.produits.find(({ composition }) => composition);
    const conso = produit?.composition;
    const commandeId = commande?._id ?? "";
    // A different client in each round while the month has enough of them, so another account
    // changes each time. Past the end of the list the identifier is empty.
    const { _id: clientId = "" } = avant.clients[essai] ?? {};
    // The three documents of one sale go in a single write: the line that uses stock, the payment
    // on the client's account, and the ticket.
    await ecrireDocuments([
      {
        _id: tirerId("ligne"),
        type: "ligne",
        tableId: "table:1",
        commandeId,
        produitId: produit?._id ?? "",
        nom: "Eru",
        prix: 2500,
        qte: 1,
        station: "cuisine",
        conso,
      },
      {
        _id: tirerId("paiement"),
        type: "paiement",
        commandeId,
        clientId,
        montant: 2500,
        mode: "ardoise",
        caissierId: "",
        sessionId: avant.sessions.at(-1)?._id ?? "",
      },
      {
        _id: tirerId("ticket"),
        type: "ticket",
        numero: `P9-${essai}`,
        commandeId,
        commandes: [commandeId],
        table: "",
        serveur: "",
        caissierId: "",
        lignes: [{ nom: "Eru", prix: 2500, qte: 1 }],
        brut: 2500,
        remise: 0,
        net: 2500,
        paiements: [{ mode: "ardoise", montant: 2500 }],
      },
    ]);
    // The calculations must read the state after this reload. The state kept in avant is from
    // before the sale and serves for the comparison below.
    await charger();
    const donnees = donneesLocales.getState();
    let total = 0;
    for (const [nom, calculer] of Object.entries(CHIFFRES)) {
      // Only the calculation lies between the two readings, so writing and reloading are not
      // counted. The functions are called without await: one that returned a promise would be
      // timed up to its first pause.
      const debut = performance.now();
      calculer(donnees);
      const duree = performance.now() - debut;
      total += duree;
      temps.get(nom)?.push(duree);
    }
    totaux.push(total);
    const { articleId = "" } = conso?.[0] ?? {};
    // Throws if the first ingredient's level did not move, since the times would then describe
    // data without the sale. It comes after the timed loop, so computing the old levels again adds
    // nothing to this round's total.
    if (essai > 0 && stockCourant(donnees).get(articleId) === stockCourant(avant).get(articleId))
      throw new Error("The sale is not in the stock levels");
  }
  // The first round computes everything, as at the opening of the application.
  const [ouverture = 0, ...suivants] = totaux;
  // The pattern drops the first value of each list, the one from round 0.
  const details = [...temps].map(
    ([nom, [, ...valeurs]]): Figure => ({
      quoi: `After a sale: ${nom}`,
      valeur: mediane(valeurs),
      unite: "ms",
    }),
  );
  // The total has its own median over whole rounds, so it need not equal the sum of the medians
  // listed above it.
  return [
    { quoi: "At the opening: all these figures", valeur: ouverture, unite: "ms" },
    ...details,
    { quoi: "After a sale: all these figures", valeur: mediane(suivants), unite: "ms", auPlus: 50 },
  ];
};
export default mesurer;
