/** For tests: rooms, events and appointments that three devices book, change, cancel and bring to their end. */

import type { Forfait } from "@/core/data/documents/catalogue";
import type { IdDe } from "@/core/data/documents/commun";
import { tirerId } from "@/core/data/ecrireDocument";
import { quantitesParLigne, sommeDe } from "@/core/data/listes";
import { jourCommercial } from "@/core/settings/dates";
import { ajouterMinutes } from "@/core/settings/fuseaux";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import {
  type ChampsEvenement,
  cautionEvenement,
  comptesEvenement,
  evenementsSuivis,
} from "@/domain/bookings/evenements";
import { type RendezVous, vueRendezVous } from "@/domain/bookings/rendezVous";
import { type ChampsSejour, vueSejours } from "@/domain/bookings/sejours";
import { sejoursPresents } from "@/domain/bookings/sejoursPresents";
import {
  appliquerForfait,
  forfaitDeVente,
  forfaitsClients,
  numeroForfait,
  seancesDejaCouvertes,
} from "@/domain/offers/forfaits";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import {
  confirmerEvenement,
  creerEvenement,
  encaisserCaution,
  etapeEvenement,
  modifierEvenement,
  rendreCaution,
  terminerEvenement,
} from "@/writers/bookings/evenements";
import { arriveeRdv, creerRdv, etapeRdv, modifierRdv } from "@/writers/bookings/rendezVous";
import {
  arriveeSejour,
  creerSejour,
  departSejour,
  etapeSejour,
  modifierSejour,
  porterSurLaChambre,
} from "@/writers/bookings/sejours";
import { estReglee, ouvertureCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { seanceForfait } from "@/writers/orders/remises";
import { CLIENT, type CommerceEssai, CREME, SOIN } from "./commerceEssai";
import type { ventesEssai } from "./ventesEssai";

/**
 * The package abonner sells: four sessions for 12,000. Its two services carry the same product ids
 * as those coiffer books, which is what lets a session be matched with the lines of a visit.
 */
const FORFAIT: Forfait = {
  _id: "forfait:soins",
  type: "forfait",
  creeLe: "2027-03-01T05:00:00.000Z",
  nom: "Soins",
  prix: 12_000,
  formule: "choix",
  seances: 4,
  prestations: [{ produitId: SOIN }, { produitId: "coupe" }],
  actif: true,
};

/**
 * Money goes through the encaisser and abandonner handed in, so cash, cards and debts are noted
 * there. Only security deposits, which cautionner handles, call especes from here.
 */
export function reservationsEssai(
  commerce: CommerceEssai,
  { commander, encaisser, abandonner }: ReturnType<typeof ventesEssai>,
) {
  const { tirer, parmi, presser, lire, qui, rayon, tiroir, especes } = commerce;
  const maintenant = () => new Date().toISOString();
  // Takes hours and hands minutes on: dans(6) is 360 minutes from now, and a stay whose draw is 0
  // ends after 24 hours, or 1,440 minutes.
  const dans = (heures: number) => ajouterMinutes(maintenant(), heures * 60);
  const client = { nom: "Inès" };

  // These three lists read the data again at each call, so a step finds what the step before it,
  // or another device, has written.
  const sejours = (statut: string) => vueSejours(lire()).filter((un) => un.statut === statut);
  const evenements = () =>
    evenementsSuivis(lire(), jourCommercial()).filter((un) => un.statut === "confirme");
  const rendezVous = (...statuts: RendezVous["statut"][]) =>
    vueRendezVous(lire()).filter((rdv) => statuts.includes(rdv.statut));

  // Books a stay that starts now, then takes a payment on the bill whose id creerSejour returns
  // through presser. The stay's own id is drawn outside the callback, so running the callback
  // again would keep the same id.
  async function loger(): Promise<void> {
    const id = tirerId("sejour");
    const champs: ChampsSejour = {
      chambreId: "ressource:101",
      client,
      arrivee: maintenant(),
      depart: dans(24 * (1 + tirer(4))),
      formule: "nuit",
      prix: 7_500 + 1_000 * tirer(5),
      source: "direct",
    };
    const ouverture = parmi(["arrivee", "acompte"] as const);
    const commandeId = await presser("sejour", () =>
      creerSejour({ ...champs, numero: "R" }, qui(), id, ouverture),
    );
    // The draw is a divisor: encaisser asks for what is left divided by it, rounded up. With 7,500
    // left, a draw of 0 asks for all of it and a draw of 1 for 3,750.
    await encaisser(commandeId, 1 + tirer(3));
  }

  async function accueillir(): Promise<void> {
    const sejour = parmi(sejours("confirme"));
    const moment = { aujourdhui: jourCommercial(), maintenant: maintenant(), fuseau: fuseauEtablissement() };
    if (sejour) await presser("sejour_etape", () => arriveeSejour(sejour, moment, qui()));
  }

  // Changes a stay that is under way or still expected. The room drawn may be the one it already
  // has, and the price moves by -500, 0 or +500 for draws of 0, 1 and 2.
  async function prolonger(): Promise<void> {
    const sejour = parmi([...sejours("enCours"), ...sejours("confirme")]);
    if (!sejour) return;
    const apres = {
      ...sejour,
      chambreId: parmi(["ressource:101", "ressource:102"]) ?? "",
      depart: dans(24 * (1 + tirer(5))),
      prix: sejour.prix + 500 * (tirer(3) - 1),
    };
    // The writer gets both the stay as it was read and the changed copy, so the copy must be built
    // without touching the original.
    await presser("sejour_modif", () => modifierSejour(sejour._id, { avant: sejour, apres }, qui()));
  }

  // Tries to check out first and pays only when that fails, then tries again. The argument is
  // there for liberer, which names each stay; without it a stay under way is drawn.
  async function partir(sejour = parmi(sejours("enCours"))): Promise<void> {
    if (!sejour) return;
    const moment = { maintenant: maintenant(), fuseau: fuseauEtablissement() };
    // Read again for each try, because the payment in between may have changed the stay. The one
    // first picked serves if the view no longer lists it.
    const actuel = () => vueSejours(lire()).find(({ _id }) => _id === sejour._id) ?? sejour;
    // The first payment may be only half: with 9,000 left it takes 4,500, and the next round asks
    // for the rest. Encaisser can also record nothing, when the drawn way to pay is refused, so
    // nine tries bound the loop.
    for (let essai = 0; essai < 9; essai++) {
      if (await presser("sejour_etape", () => departSejour(actuel(), moment, qui()))) return;
      await encaisser(sejour.commandeId, essai ? 1 : 1 + tirer(2));
      // Its person has no till open.
      if (totauxCommande(lire(), sejour.commandeId ?? "").reste > 0 && !commerce.caisse()) return;
    }
  }

  // Creates an event, confirms it and takes half of what its bill has left: 10,000 for a hall at
  // 20,000.
  async function feter(): Promise<void> {
    const _id = tirerId("evenement");
    const champs: ChampsEvenement = {
      titre: "Fête",
      nature: "autre",
      client,
      salleId: "ressource:salle",
      debut: maintenant(),
      fin: dans(6),
      montage: 0,
      demontage: 0,
      lignes: [{ nom: "Salle", prix: 20_000 + 1_000 * tirer(9), qte: 1 }],
      echeancier: [],
    };
    await presser("evenement", () => creerEvenement({ ...champs, numero: "EV" }, qui(), _id));
    // Confirming takes the event as the followed list gives it, not the fields sent above, so it
    // is looked up after the creation. If it isn't there, nothing is confirmed or paid.
    const evenement = evenementsSuivis(lire(), jourCommercial()).find((un) => un._id === _id);
    if (!evenement) return;
    await encaisser(await presser("evenement_etape", () => confirmerEvenement(evenement, qui(), qui())), 2);
  }

  async function changerDevis(): Promise<void> {
    const evenement = parmi(evenements());
    if (!evenement) return;
    // A draw of 0 keeps all the lines and a draw of 1 drops the first, so a quote with the hall
    // alone may end up with only the sound system. With a quantity of 3 that line is worth 15,000.
    const lignes = [...evenement.lignes.slice(tirer(2)), { nom: "Sono", prix: 5_000, qte: 1 + tirer(3) }];
    await presser("evenement_modif", () =>
      modifierEvenement(evenement._id, { avant: evenement, apres: { ...evenement, lignes } }, qui()),
    );
  }

  /** A security deposit comes in, or goes back less what was broken. */
  async function cautionner(): Promise<void> {
    // Both are needed: the movement is written against the open till session, so a device without
    // one does nothing.
    const [evenement, session] = [parmi(evenements()), commerce.caisse()];
    if (!evenement || !session) return;
    const { recue, etatLieux } = cautionEvenement(lire(), evenement);
    const caisse = { sessionId: session._id, parId: qui(), valideParId: qui() };
    // One event goes through this in two separate visits: the first takes the deposit, a later one
    // gives it back. Once etatLieux is set, neither branch runs.
    if (!recue) {
      await presser("mouvement_caisse", () => encaisserCaution(evenement, { ...caisse, montant: 10_000 }));
      // Noted by hand, as this money doesn't pass through encaisser. The till must follow both
      // movements: 10,000 in, then 7,000 out.
      especes(10_000);
    } else if (!etatLieux && tiroir() > 7_000) {
      // The two amounts add up to the 10,000 taken in: 7,000 goes back and 3,000 is kept. Change
      // one of the three and the others must follow. The branch also needs more than 7,000 in the
      // drawer.
      const casse = { montant: 7_000, retenue: 3_000, motif: "Casse" };
      await presser("mouvement_caisse", () => rendreCaution(evenement, { ...caisse, ...casse }));
      especes(-7_000);
    }
  }

  // Pays an event's bill, then ends the event. liberer names the event; otherwise one of the
  // confirmed ones is drawn.
  async function finir(evenement = parmi(evenements())): Promise<void> {
    if (!evenement) return;
    // One call may not settle the bill, since the way to pay is drawn each time and can be
    // refused. The balance is worked out again before each of the nine tries.
    for (let essai = 0; essai < 9 && comptesEvenement(lire(), evenement).reste > 0; essai++)
      await encaisser(evenement.commandeId);
    // The event stays confirmed while money is owed, for instance when this device has no open
    // till, and a later call can take it up again.
    if (comptesEvenement(lire(), evenement).reste > 0) return;
    await presser("evenement_etape", () => terminerEvenement(lire(), evenement, qui()));
  }

  async function coiffer(): Promise<void> {
    const attendu = parmi(rendezVous("prevu", "confirme"));
    // A draw of 0 falls through to a new booking even when somebody is expected, so the list keeps
    // filling while others arrive.
    if (attendu && tirer(2)) {
      await presser("rdv_etape", () => arriveeRdv(attendu, qui()));
      return;
    }
    const prestations = [
      { produitId: "coupe", nom: "Coupe", prix: 2_000 + 500 * tirer(5), duree: 30 },
      { produitId: SOIN, nom: "Soin", prix: 3_500, duree: 20 },
    ];
    const id = tirerId("rdv");
    const commandeId = await presser("rdv", () =>
      creerRdv({ client, debut: dans(1), prestations }, qui(), id, { acompte: tirer(2) === 0 }),
    );
    // The test matters: encaisser given undefined falls back on its default and pays some other
    // open bill. With 5,500 left, a third rounded up is 1,834.
    if (commandeId) await encaisser(commandeId, 3);
  }

  async function recoiffer(): Promise<void> {
    const rdv = parmi(rendezVous("prevu", "confirme", "encours"));
    if (!rdv) return;
    // A draw of 0 turns a cut and a treatment into a cut and two treatments, a draw of 1 into two
    // treatments. Visits under way are eligible too, so their lines can change after arrival.
    const prestations = [
      ...rdv.prestations.slice(tirer(2)),
      { produitId: SOIN, nom: "Soin", prix: 3_500, duree: 20 },
    ];
    await presser("rdv_modif", () =>
      modifierRdv(rdv._id as IdDe<"rdv">, rdv, { ...rdv, prestations }, qui()),
    );
  }

  /** Bought at the counter, and paid with the room. */
  async function consommer(): Promise<void> {
    // Both checks come before the order, because commander writes a counter bill and takes its
    // articles off the shelf at once. That bill is left unpaid here and joined to the room's.
    const sejour = parmi(sejoursPresents(lire()));
    if (!sejour || (await estReglee(lire(), sejour.commandeId))) return;
    const commandeId = await commander();
    if (commandeId) await presser("fusion", () => porterSurLaChambre(lire(), commandeId, sejour, qui()));
  }

  /** A package of sessions is sold, or one of its sessions pays a visit, on which a deposit may have been left. */
  async function abonner(): Promise<void> {
    const forfait = parmi(
      forfaitsClients(lire(), maintenant(), fuseauEtablissement()).filter(({ etat }) => etat === "active"),
    );
    const rdv = parmi(rendezVous("encours"));
    const { commandeId = "" } = rdv ?? {};
    const lignes = lignesActives(lire(), commandeId);
    // Undefined without an active package, and empty when no line can be covered. Either way the
    // branch below sells a new package instead.
    const prises = forfait && appliquerForfait(forfait, lignes, seancesDejaCouvertes(lire()));
    if (!forfait || !prises?.length) {
      const _id = tirerId("commande");
      const ouverture = ouvertureCommande({ tableId: TABLE_COMPTOIR, numero: 1, parId: qui() }, _id);
      // The same number names the article on the bill and goes into the package sold, so it is
      // worked out once, from the lines that exist before this sale.
      const numero = numeroForfait(lire().lignes);
      const vendu = forfaitDeVente(FORFAIT, String, CLIENT, numero);
      const article = {
        produitId: FORFAIT._id,
        nom: numero,
        prix: FORFAIT.prix,
        qte: 1,
        station: "bar",
        forfait: vendu,
      };
      const ids = { parId: qui(), prefixe: tirerId("ligne") };
      await presser("ligne", () =>
        envoyerLignes({ _id, tableId: TABLE_COMPTOIR }, [article], ids, ouverture),
      );
      await encaisser(_id);
      return;
    }
    const { vente, f, valeurSeance } = forfait;
    const id = tirerId("remise");
    // Only the lines found above are covered, and the sale is named so that the session counts
    // against the right package. No money is noted, as the package was paid when it was sold.
    const seance = {
      commandeId,
      forfait: { venteId: vente._id, numero: f.numero, valeurSeance },
      lignes: prises,
      parId: qui(),
    };
    await presser("remise", () => seanceForfait(seance, id));
  }

  /** Who won't come gets the deposit back, or leaves it. */
  async function decommander(): Promise<void> {
    // One candidate of each kind is drawn before the kind is chosen. If the chosen kind has none,
    // or its booking has no bill, there is no order id and nothing happens.
    const sejour = parmi(sejours("confirme"));
    const evenement = parmi(evenements());
    const rdv = parmi(rendezVous("prevu", "confirme"));
    const fin = parmi(["annule", "absent"] as const) ?? "annule";
    // Each pair holds a bill and the step that ends its booking. The step is a function, so
    // choosing a pair changes nothing; abandonner receives it as apres, along with the deposit to
    // return or keep. Events can only be cancelled, while the other two may also be marked absent.
    const [commandeId, apres] =
      parmi([
        [sejour?.commandeId, () => sejour && etapeSejour(sejour, fin, qui())] as const,
        [
          evenement?.commandeId,
          () => evenement && etapeEvenement(evenement, { etape: "annule", parId: qui() }),
        ] as const,
        [rdv?.commandeId, () => rdv && etapeRdv(rdv, fin, qui())] as const,
      ]) ?? [];
    if (commandeId)
      await abandonner(commandeId, { reference: "", rendu: tirer(2) === 0, apres: async () => apres?.() });
  }

  /** Everybody has come and gone, and paid. */
  async function liberer(): Promise<void> {
    // Payments come first and the shelf is counted last, from what is then recorded.
    for (const sejour of sejours("enCours")) await partir(sejour);
    for (const evenement of evenements()) await finir(evenement);
    for (const { commandeId } of rendezVous("encours")) await encaisser(commandeId);
    // Each service given has used the shelf once, whichever devices noted it; what was given back is there again.
    const rendus = quantitesParLigne(lire().retours.flatMap(({ lignes }) => lignes));
    // Visits that were joined have one bill.
    const servies = new Set(
      rendezVous("encours", "termine").flatMap(({ commandeId = "" }) => lignesActives(lire(), commandeId)),
    );
    // Only treatments use this shelf, and lines that hang from a parent line are left out.
    const donnes = [...servies].filter(({ produitId, parentId }) => produitId === SOIN && !parentId);
    // Worked out from scratch and set, not added, so a second call doesn't subtract twice. Three
    // treatments of quantity 1, one of them given back, leave -1 - 1 + 0 = -2.
    rayon.set(
      CREME,
      sommeDe(donnes, ({ _id, qte }) => (rendus.get(_id) ?? 0) - qte),
    );
  }

  // Listing a step twice gives it twice the weight in an even draw. The wrapper drops whatever the
  // caller passes, so partir and finir pick their own booking instead of taking a stray argument.
  return {
    gestes: [
      loger,
      loger,
      accueillir,
      prolonger,
      partir,
      feter,
      changerDevis,
      cautionner,
      finir,
      coiffer,
      coiffer,
      recoiffer,
      consommer,
      abonner,
      decommander,
    ].map((geste) => () => geste()),
    liberer,
  };
}
