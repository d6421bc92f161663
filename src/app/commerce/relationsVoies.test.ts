/*
 * Sells the same articles along one of nine ways, from a quote to joined tables, and checks that
 * the outcome matches a plain sale at the counter. `vendrePar` plays the way drawn: it writes the
 * record, gets its order, takes deposits through `avances`, applies a change of mind where there
 * is one, and settles. `commander` writes the plain order that serves both as the yardstick and as
 * the base of the table and counter ways. Records are read back after a write because later steps
 * need their current state. The last relation follows a visit whose services change up to the
 * till.
 */
import "@/core/data/navigateurEssai";
import { vi } from "vitest";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { jourCommercial, jourCourant } from "@/core/settings/dates";
import { evenementsSuivis } from "@/domain/bookings/evenements";
import { vueRendezVous } from "@/domain/bookings/rendezVous";
import { listeDevis } from "@/domain/documents/devis";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { travauxEtat } from "@/domain/workshop/travaux";
import { vendreDevis } from "@/screens/documents/vendreDevis";
import { enregistrerPanier } from "@/screens/sale/counter/enregistrerPanier";
import { reinitialiserVente } from "@/screens/sale/counter/etatVente";
import { alignerVentes } from "@/writers/bookings/dossiers";
import {
  confirmerEvenement,
  creerEvenement,
  modifierEvenement,
  terminerEvenement,
} from "@/writers/bookings/evenements";
import { arriveeRdv, creerRdv, modifierRdv } from "@/writers/bookings/rendezVous";
import { creerDevis } from "@/writers/documents/devis";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import {
  creerCommandeClient,
  creerEmporter,
  ouvertureCommande,
  reunirCommandes,
  transfererCommande,
} from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { creerTravail, etapeTravail, modifierTravail, ouvrirVenteTravail } from "@/writers/workshop/travaux";
import {
  accorder,
  ajouter,
  avancer,
  enTrop,
  FACTEUR,
  faire,
  Impossible,
  JOUR_MS,
  lire,
  ouvrir,
  payer,
  produitNomme,
  QUI,
  rendre,
  ticketDe,
} from "./boutiqueEssai";
import { comparer, ecarts, liste, parmi, relation } from "./relationsEssai";

vi.mock("@/core/data/bases", () => import("@/core/data/basesMemoireEssai"));

/**
 * `vendrePar` has a branch of its own for the first four; the others share its last part, which
 * picks a table and an order.
 */
const VOIES = [
  "devis",
  "evenement",
  "travail",
  "rdv",
  "cote",
  "emporter",
  "table",
  "deplacee",
  "reunies",
] as const;
interface Voie {
  voie: (typeof VOIES)[number];
  articles: { quoi: string; qte: number }[];
  acomptes: number;
  /** Before the day of a booking. */
  jours: number;
  /** Two breads were asked for besides, and taken off on the day. */
  change: boolean;
  rendu: boolean;
  /** A sum off the whole, which only quotes and events have. */
  remise: number;
}

const PAUL = { nom: "Paul" };
/**
 * Counted from the moment of the call, so it must be called before the clock is moved on.
 * Fractions work: 0.25 is six hours.
 */
const plusTard = (jours: number) => new Date(Date.now() + jours * JOUR_MS).toISOString();
const lignesDe = (articles: Voie["articles"]) =>
  articles.map(({ quoi, qte }) => {
    const { _id: produitId, nom, prix } = produitNomme(quoi);
    return { produitId, nom, prix, qte };
  });

async function commander(articles: Voie["articles"], tableId: string, cle = "x"): Promise<string> {
  // The key makes the order id and the line prefix, so two orders in one run need two keys, like
  // `x` and `y` for joined tables.
  const _id = `commande:${cle}` as const;
  const vendus = lignesDe(articles).map((ligne) => ({
    ...ligne,
    station: "bar",
    composition: indexerParId(lire().produits).get(ligne.produitId)?.composition,
  }));
  // A takeaway order was already created by `creerEmporter` under the same key `x`; other orders
  // are opened along with their first lines.
  const ouverture = tableId.startsWith("emporter:")
    ? undefined
    : ouvertureCommande({ tableId, numero: 1, parId: QUI }, _id);
  await faire(() =>
    envoyerLignes({ _id, tableId }, vendus, { parId: QUI, prefixe: `ligne:${cle}` }, ouverture),
  );
  return _id;
}

async function avances(commandeId: string, combien: number): Promise<void> {
  for (let i = 0; i < combien; i++) {
    // Takes a third of what is left at that time, rounded up: 1000 gives 334, then 222, and 444
    // stays due. At 3 or less nothing is taken.
    const { reste } = totauxCommande(lire(), commandeId);
    if (reste > 3) await payer(commandeId, { montant: Math.ceil(reste / 3) });
  }
}

async function vendrePar({ voie, articles, acomptes, jours, change, remise }: Voie): Promise<void> {
  // The two breads are asked for in events, jobs and visits and dropped before the end; the other
  // ways sell `articles` as they are.
  const demandes = change ? [...articles, { quoi: "pain", qte: 2 }] : articles;
  const laJournee = () => avancer((jours * JOUR_MS) / 1_000);
  // Deposits may exceed what is finally due, so the surplus is returned after the payment, on the
  // ticket of the order.
  const finir = async (commandeId: string) => {
    await payer(commandeId);
    if (totauxCommande(lire(), commandeId).enTrop) await rendre(ticketDe(commandeId), enTrop);
  };
  if (voie === "devis") {
    const id = tirerId("proforma");
    const devis = { numero: "D1", client: PAUL, lignes: lignesDe(articles), validiteJours: 30, remise };
    await faire(() => creerDevis(devis, QUI, id));
    // The sale takes the quote as the list shows it, so it is read back under the id chosen before
    // writing.
    const le = listeDevis(lire(), jourCourant(), "Africa/Douala").find(({ _id }) => _id === id)!;
    const commandeId = await faire(() => vendreDevis(le, { numeros: [], approbateurs: new Map() }, QUI));
    await avances(commandeId, acomptes);
    return finir(commandeId);
  }
  if (voie === "evenement") {
    const id = tirerId("evenement");
    const duree = { debut: plusTard(jours), fin: plusTard(jours + 0.25), montage: 0, demontage: 0 };
    const fete = {
      numero: "EV",
      titre: "Fête",
      nature: "autre",
      client: PAUL,
      salleId: "ressource:salle",
      echeancier: [],
      remise,
    };
    await faire(() => creerEvenement({ ...fete, ...duree, lignes: lignesDe(demandes) }, QUI, id));
    // A function and not a value: the event changes with the writes and the passing day, and the
    // later steps need its current state.
    const le = () => evenementsSuivis(lire(), jourCommercial()).find(({ _id }) => _id === id)!;
    const commandeId = await faire(() => confirmerEvenement(le(), QUI, QUI));
    await avances(commandeId, acomptes);
    laJournee();
    // `avant` and `apres` differ by their lines, so the change takes off the two breads and keeps
    // the rest of the event.
    const changes = { avant: le(), apres: { ...le(), lignes: lignesDe(articles) } };
    if (change) await faire(() => modifierEvenement(id, changes, QUI));
    await payer(commandeId);
    // Comes between the payment and the return of the surplus, which is why `finir` isn't used
    // here.
    await faire(() => terminerEvenement(lire(), le(), QUI));
    if (totauxCommande(lire(), commandeId).enTrop) await rendre(ticketDe(commandeId), enTrop);
    return;
  }
  if (voie === "travail") {
    const id = tirerId("travail");
    const depot = { numero: "OT", client: PAUL, objet: "Robe", probleme: "", lignes: lignesDe(demandes) };
    await faire(() => creerTravail(depot, QUI, id));
    const le = () => travauxEtat(lire()).find(({ _id }) => _id === id)!;
    const commandeId = await faire(() => ouvrirVenteTravail(le(), QUI));
    await avances(commandeId, acomptes);
    const changes = { avant: le(), apres: { ...le(), lignes: lignesDe(articles) } };
    if (change) await faire(() => modifierTravail(id, changes, QUI));
    await payer(commandeId);
    // The order is closed with its ticket before the job moves on to "retire"; a surplus is
    // returned last.
    await faire(() => cloturerAvecTicket(lire(), commandeId, QUI));
    await faire(() => etapeTravail(le(), "retire", QUI));
    if (totauxCommande(lire(), commandeId).enTrop) await rendre(ticketDe(commandeId), enTrop);
    return;
  }
  if (voie === "rdv") {
    const id = tirerId("rdv");
    // A visit holds one entry per service, so a quantity is spread out: 3 coupes become three
    // entries with a `duree` of 20.
    const services = (voulus: Voie["articles"]) =>
      lignesDe(voulus).flatMap(({ qte, ...un }) => Array.from({ length: qte }, () => ({ ...un, duree: 20 })));
    const visite = { client: PAUL, debut: plusTard(jours), prestations: services(demandes) };
    await faire(() => creerRdv(visite, QUI, id, { acompte: acomptes > 0 }));
    const le = () => vueRendezVous(lire()).find(({ _id }) => _id === id)!;
    // The booking was made with `acompte` set, so its order exists before the visit and can take
    // the deposits.
    if (acomptes) await avances(le().commandeId ?? "", acomptes);
    laJournee();
    if (change) await faire(() => modifierRdv(id, le(), { ...le(), prestations: services(articles) }, QUI));
    return finir(await faire(() => arriveeRdv(le(), QUI)));
  }
  if (voie === "emporter")
    await faire(() => creerEmporter({ mode: "emporter", numero: "1", client: PAUL }, 0, QUI, "x"));
  // Ways without an entry here start at table 1: plain table, moved and joined.
  const table = { emporter: "emporter:x", cote: "comptoir" }[voie as string] ?? "table:1";
  const commandeId = await commander(voie === "reunies" ? articles.slice(0, 1) : articles, table);
  // With a single article there is nothing to join, and the way amounts to a plain table.
  if (voie === "reunies" && articles.length > 1) {
    const autre = await commander(articles.slice(1), "table:2", "y");
    await faire(() => reunirCommandes(lire(), { commandeId: autre, dans: commandeId, detail: "" }, QUI));
  }
  const fiche = { commandeId, numero: "MC", mode: "retrait", client: PAUL, echeance: "2027-05-01" } as const;
  if (voie === "cote") await faire(() => creerCommandeClient({ ...fiche, parId: QUI }));
  await avances(commandeId, acomptes);
  const trajet = {
    commandeId,
    deTableId: "table:1",
    versTableId: "table:2",
    numero: 1,
    detail: "",
    parId: QUI,
  } as const;
  // Moved after the deposits, so the payments already taken have to follow the order to its new
  // table.
  if (voie === "deplacee") await faire(() => transfererCommande(trajet, tirerId("transfert")));
  await finir(commandeId);
}

// The same comparison runs twice with opposite exclusions: the first leaves accounts 70 out, the
// second looks at them alone. Goods booked under the wrong one of these accounts then fail under a
// name of their own.
for (const [nom, sauf] of [
  ["whichever way it was sold = sold at the counter", /^account 70/],
  ["goods are booked as goods, whichever way they were sold", /^(?!account 70)/],
] as const)
  relation(
    nom,
    (tirer): Voie => ({
      voie: parmi(tirer, ...VOIES),
      articles: liste(
        1,
        3,
        () => ({
          quoi: parmi(tirer, "pain", "pain", "pain", "coupe", "soin", "eau", "pizza"),
          qte: 1 + tirer(3),
        }),
        tirer,
      ),
      acomptes: tirer(3),
      jours: tirer(3),
      change: !tirer(3),
      rendu: !tirer(3),
      remise: 100 * tirer(4),
    }),
    async (cas) => {
      if (!cas.articles.length) throw new Impossible("nothing sold");
      const aRemise = ["devis", "evenement"].includes(cas.voie) && cas.remise > 0;
      const revenir = async () => {
        // The name alone: one way may have two lines of an article where the other has one.
        const nom = lignesDe(cas.articles)[0]?.nom;
        // The whole quantity of the first article comes back, on the latest ticket.
        if (cas.rendu) await rendre(lire().tickets.at(-1)!, (un, possible) => (un === nom ? possible : 0));
      };
      return comparer(
        async () => {
          await vendrePar(cas);
          await revenir();
        },
        async () => {
          const commandeId = await commander(cas.articles, "comptoir");
          // `accorder` is given the sum in another unit: 300 with a FACTEUR of 1 is passed as 3.
          if (aRemise) await accorder(commandeId, { genre: "somme", valeur: cas.remise / 100 / FACTEUR });
          await payer(commandeId);
          await revenir();
        },
        sauf,
      );
    },
    ({ voie, change, jours, acomptes, remise }) => [voie, change, jours > 0, acomptes > 0, remise > 0],
  );

relation(
  "a visit owes what was served, whatever was booked before",
  (tirer) => ({ reserve: 1 + tirer(3), enMoins: tirer(2), ajout: tirer(3), acompte: !tirer(2) }),
  async ({ reserve, enMoins, ajout, acompte }) => {
    await ouvrir();
    const { _id: produitId, nom, prix, duree = 0 } = produitNomme("coupe");
    const coupes = (nombre: number) =>
      Array.from({ length: nombre }, () => ({ produitId, nom, prix, duree }));
    const gardees = reserve - enMoins;
    // At least one service must be kept: 1 booked and 1 taken off is no visit.
    if (gardees < 1) throw new Impossible("nobody comes");
    const id = tirerId("rdv");
    const visite = { client: PAUL, debut: plusTard(0), prestations: coupes(reserve) };
    await faire(() => creerRdv(visite, QUI, id, { acompte }));
    const le = () => vueRendezVous(lire()).find(({ _id }) => _id === id)!;
    if (acompte) await avances(le().commandeId ?? "", 1);
    if (enMoins) await faire(() => modifierRdv(id, le(), { ...le(), prestations: coupes(gardees) }, QUI));
    const commandeId = await faire(() => arriveeRdv(le(), QUI));
    // « Ajouter des produits » takes the visit to the counter.
    reinitialiserVente(commandeId);
    if (ajout) await ajouter({ quoi: "coupe", qte: ajout });
    // Saved even when nothing was added, so the visit passes through the counter either way.
    await faire(enregistrerPanier);
    await payer(commandeId);
    // What the application does whenever something was written.
    await faire(() => alignerVentes(lire()));
    const { net, reste } = totauxCommande(lire(), commandeId);
    // 3 booked, 1 taken off and 2 added make 4 services at the full price; the deposit counts as
    // paid, so nothing may stay due.
    return ecarts({ net, reste }, { net: (gardees + ajout) * prix, reste: 0 });
  },
);
